/*
 * Gives the date and time fields and the drum their looks: theme keys come first, then the
 * builders of the templates, and last the Aussehen styles that hand a builder to
 * ControlTemplate::Fuer. A builder such as Zeit creates the elements, names the parts through
 * kontext.Teil, and has kontext.Binde work out properties from the control, often by a Suche for a
 * theme key. The button, the dropped panel and the frame have functions of their own, so the
 * fields share them. Popups come from each control's own Klappe and are added to the root last.
 */
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/textfelder/Fokuslinie.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/controls/zahlen/Drehknopf.h"
#include "ui/controls/zeitfelder/DatePicker.h"
#include "ui/controls/zeitfelder/DateTimePicker.h"
#include "ui/controls/zeitfelder/Segmentfeld.h"
#include "ui/controls/zeitfelder/TimePicker.h"
#include "ui/controls/zeitfelder/Walze.h"
#include "ui/controls/zeitfelder/Zeitfeldthema.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/Validation.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/FluentRand.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;

namespace Zeitfeldthema {

const Farbe SegmentAuswahlFlaeche{u"Theme.SegmentAuswahlFlaeche", Farben::Akzent};
const Farbe SegmentAuswahlText{u"Theme.SegmentAuswahlText", Farben::TextAufAkzent};
const Farbe SegmentPlatzhalterText{u"Theme.SegmentPlatzhalterText", Farben::TextSekundaer};
const Farbe WalzeAuswahlFlaeche{u"Theme.WalzeAuswahlFlaeche", Farben::Akzent};
const Farbe WalzeAuswahlText{u"Theme.WalzeAuswahlText", Farben::TextAufAkzent};
const Farbe WalzeText{u"Theme.WalzeText", Farben::TextPrimaer};
const Farbe WalzeTextAus{u"Theme.WalzeTextAus", Farben::TextAus};
// Seven rows of 40 make a drum 280 high. The number of rows has to be odd, so that one of them
// stands in the middle under the band.
const Mass<double> WalzeZeilenHoehe{u"Theme.WalzeZeilenHoehe", 40};
const Mass<int32_t> WalzeZeilen{u"Theme.WalzeZeilen", 7};
const Mass<bool> ZeitklappeKnopfleiste{u"Theme.ZeitklappeKnopfleiste", true};

} // namespace Zeitfeldthema

namespace {

const Farbe KlappeFlaeche{u"Theme.DatumsklappeFlaeche", Farben::KlappFlaeche};
const Farbe KlappeRand{u"Theme.DatumsklappeRand", Farben::KlappRand};
const Mass<UI::CornerRadius> KlappeRadius{u"Theme.DatumsklappeRadius", {8, 8, 8, 8}};
const Mass<bool> KlappeSchatten{u"Theme.DatumsklappeSchatten", true};
const Mass<double> KlappeAbstand{u"Theme.DatumsklappeAbstand", 4};
const Mass<double> ZeitklappeBreite{u"Theme.ZeitklappeBreite", 242};
const Mass<double> KnopfBreite{u"Theme.DatumsfeldKnopfBreite", 32};
const Mass<double> DrehknopfBreite{u"Theme.DatumsfeldDrehknopfBreite", 24};
// This key and the next are passed by reference as template arguments to Klappknopfvorlage, which
// needs objects that live as long as the program.
const Mass<Ref<Media::PathGeometry>> Datumssymbol{u"Theme.DatumsfeldKnopfSymbol", Symbole::Kalender()};
const Mass<Ref<Media::PathGeometry>> Zeitsymbol{u"Theme.ZeitfeldKnopfSymbol", Symbole::Uhr()};

// The button takes its width from here, and so does the room that the text, the segments and the
// error symbol leave for it. Change it in one place or they overlap.
double Knopfbreite(const Control& feld) { return Suche(feld, KnopfBreite); }
// Keeps the dropped panel usable whatever the theme says: 242 stays as it is, 50 becomes 120 and
// 5000 becomes 1000.
double Klappenbreite(const Control& feld) { return std::clamp(Suche(feld, ZeitklappeBreite), 120.0, 1000.0); }
bool HatFehler(const Control& feld) { return feld.GetValue(Bindung::Validation::HasErrorProperty); }

// The button --------------------------------------------------------------------------------------

template <const Mass<Ref<Media::PathGeometry>>& symbol, Symbole::Symbol (*standard)()>
const Ref<ControlTemplate>& Klappknopfvorlage() {
    // Each pair of symbol and fallback is an instantiation with a static of its own. The template
    // is built on the first call and then shared by every button with that symbol, so nothing
    // belonging to a single button may be captured in it.
    static const auto vorlage = ControlTemplate::Fuer<Button>([](Button&, VorlagenKontext& kontext) {
        auto flaeche = Neu<Border>();
        flaeche->SetMargin({3, 3, 3, 3});
        flaeche->SetCornerRadius(Ecken(4));
        kontext.Binde(
            *flaeche, Border::BackgroundProperty,
            [](const Button& knopf) {
                // Being pressed is asked first and being hovered second; what remains, disabled
                // included, gets a transparent face.
                return knopf.Bedienzustand() == Bedienzustand::Gedrueckt
                           ? Suche(knopf, Farben::ZeileGewaehltUeber)
                       : knopf.Bedienzustand() == Bedienzustand::Ueber ? Suche(knopf, Farben::ZeileUeber)
                                                                       : Durchsichtig;
            },
            Blende);
        // Begins without a shape, as the binding below supplies it from the theme, with standard()
        // as the fallback.
        auto zeichen = PathIcon::Mit(nullptr, 16);
        zeichen->SetHorizontalAlignment(HorizontalAlignment::Center);
        zeichen->SetVerticalAlignment(VerticalAlignment::Center);
        kontext.Binde(*zeichen, PathIcon::DataProperty,
                      [](const Button& knopf) { return Suche(knopf, symbol, standard()); });
        kontext.Binde(*zeichen, TextElement::ForegroundProperty, [](const Button& knopf) {
            return Suche(knopf, knopf.IsEnabled() ? Farben::TextSekundaer : Farben::TextAus);
        });
        auto wurzel = Neu<Layout::Grid>();
        // The face goes in before the symbol, because later children of the grid lie above earlier
        // ones.
        wurzel->FuegeHinzu(flaeche);
        wurzel->FuegeHinzu(zeichen);
        return wurzel;
    });
    return vorlage;
}

Ref<Button> Klappknopf(VorlagenKontext& kontext, const Ref<ControlTemplate>& vorlage) {
    auto knopf = kontext.Teil(u"PART_Knopf", Neu<Button>());
    knopf->SetTemplate(vorlage);
    // A click must not take the keyboard away from the field, and Tab goes past the button.
    knopf->SetFocusable(false);
    // Without this a minimum height from the button's own style could make the field taller; the
    // button is meant to stretch to the field instead.
    knopf->SetMinHeight(0);
    knopf->SetHorizontalAlignment(HorizontalAlignment::Right);
    knopf->SetVerticalAlignment(VerticalAlignment::Stretch);
    kontext.Binde(*knopf, FrameworkElement::WidthProperty, Knopfbreite);
    return knopf;
}
Ref<Button> Datumsknopf(VorlagenKontext& kontext) {
    return Klappknopf(kontext, Klappknopfvorlage<Datumssymbol, Symbole::Kalender>());
}
Ref<Button> Zeitknopf(VorlagenKontext& kontext) {
    return Klappknopf(kontext, Klappknopfvorlage<Zeitsymbol, Symbole::Uhr>());
}

// What drops down ---------------------------------------------------------------------------------

UI::CornerRadius Radius(const Control& feld) {
    // One corner that IstLaenge refuses discards the whole set and gives 8 all round, so that good
    // and replaced corners never mix. Otherwise each is capped by itself: {4, 2000, 4, 4} becomes
    // {4, 1000, 4, 4}.
    auto ecken = Suche<UI::CornerRadius>(feld, KlappeRadius, Ecken(8));
    for (double* ecke : {&ecken.TopLeft, &ecken.TopRight, &ecken.BottomRight, &ecken.BottomLeft}) {
        if (!IstLaenge(*ecke))
            return Ecken(8);
        *ecke = std::min(*ecke, 1000.0);
    }
    return ecken;
}

Ref<Border> Flaeche(VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Radius);
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, [](const Control& feld) {
        // With KlappeSchatten set, the lower edge is 2 thick instead of 1, which gives the panel
        // some weight below.
        return Thickness{1, 1, 1, Suche<bool>(feld, KlappeSchatten, true) ? 2.0 : 1.0};
    });
    kontext.Binde(*flaeche, Border::BackgroundProperty, KlappeFlaeche);
    kontext.Binde(*flaeche, Border::BorderBrushProperty, KlappeRand);
    return flaeche;
}

// Hands back the popup it was given, so that a builder can wrap the call to Klappe and add the
// result in one go.
Ref<Popup> MitAbstand(VorlagenKontext& kontext, Ref<Popup> popup) {
    kontext.Binde(*popup, Popup::VerticalOffsetProperty,
                  [](const Control& feld) { return Suche(feld, KlappeAbstand); });
    return popup;
}

// A field of one piece with a text ----------------------------------------------------------------

Thickness Textabstand(const Control& feld) {
    // The text box runs under the button and the error symbol, so its right padding has to keep
    // the text clear of both. With the fallback of 6 and a button of 32 that is 38, and 60 while
    // there is an error. The cap of 1000 applies to the theme's part alone, before the other two
    // are added.
    const Thickness abstand = Suche<Thickness>(feld, Masse::FeldAbstand, {10, 5, 6, 6});
    auto seite = [](double laenge) { return std::min(AlsLaenge(laenge), 1000.0); };
    return {seite(abstand.Left), seite(abstand.Top),
            seite(abstand.Right) + Knopfbreite(feld) + (HatFehler(feld) ? 22 : 0), seite(abstand.Bottom)};
}

Ref<UIElement> Fehlersymbol(VorlagenKontext& kontext) {
    auto symbol = kontext.Teil(u"PART_Fehlersymbol", PathIcon::Mit(Symbole::Fehler(), 14));
    symbol->SetHorizontalAlignment(HorizontalAlignment::Right);
    symbol->SetVerticalAlignment(VerticalAlignment::Center);
    // Clicks on the symbol go through to the text box below it.
    symbol->SetIsHitTestVisible(false);
    // Sits 4 to the left of the button: with a width of 32 the symbol, 14 large, covers 36 to 50
    // from the right, inside the 60 that Textabstand keeps free.
    kontext.Binde(*symbol, FrameworkElement::MarginProperty, [](const Control& feld) {
        return Thickness{0, 0, Knopfbreite(feld) + 4, 0};
    });
    kontext.Binde(*symbol, TextElement::ForegroundProperty, Farben::Kritisch);
    kontext.Binde(*symbol, Visual::VisibilityProperty,
                  [](const Control& feld) { return WennSichtbar(HatFehler(feld)); });
    return symbol;
}

// Unlike the other two fields this one has no Rahmen: the text box fills the grid and brings its
// own frame. The symbol and the button are added after it and so lie over its right end.
Ref<UIElement> Datum(DatePicker&, VorlagenKontext& kontext) {
    auto text = kontext.Teil(u"PART_Text", Neu<TextBox>());
    kontext.Binde(*text, Control::PaddingProperty, Textabstand);
    kontext.Binde(*text, TextBoxBase::PlaceholderTextProperty,
                  [](const DatePicker& feld) { return feld.PlatzhalterAnzeige(); });
    auto knopf = Datumsknopf(kontext);
    // Ends the button above the focus line, which would otherwise be covered by it.
    kontext.Binde(*knopf, FrameworkElement::MarginProperty, [](const Control& feld) {
        return Thickness{0, 0, 0, Fokuslinie(feld)};
    });
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(text);
    wurzel->FuegeHinzu(Fehlersymbol(kontext));
    wurzel->FuegeHinzu(knopf);
    wurzel->FuegeHinzu(MitAbstand(kontext, DatePicker::Klappe(kontext, Flaeche(kontext))));
    return wurzel;
}

// Fields of several parts -------------------------------------------------------------------------

template <typename T>
Pinsel Fuellung(const T& feld) {
    // The order decides: a disabled field looks disabled even under the pointer, and one with the
    // focus keeps the colour for input while it is hovered. T has to offer SegmentFokus, as the
    // focus is on a segment inside the field.
    return Suche(feld, !feld.IsEnabled()      ? Farben::FlaecheAus
                       : feld.SegmentFokus()  ? Farben::EingabeAktiv
                       : feld.IsPointerOver() ? Farben::FlaecheUeber
                                              : Farben::Flaeche);
}

/// The field itself, with `inhalt` on it and the line that shows the focus.
template <typename T>
Ref<Layout::Grid> Rahmen(VorlagenKontext& kontext, const std::vector<Ref<UIElement>>& inhalt) {
    auto flaeche = Neu<FluentRand>();
    kontext.Binde(*flaeche, FluentRand::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*flaeche, FluentRand::BackgroundProperty, Fuellung<T>, Blende);
    kontext.Binde(*flaeche, FluentRand::RandProperty, Farben::Rand);
    // The lower edge is stronger only while the field is enabled; a disabled one has the same edge
    // all round.
    kontext.Binde(*flaeche, FluentRand::UntenProperty, [](const Control& feld) {
        return Suche(feld, feld.IsEnabled() ? Farben::RandStark : Farben::Rand);
    });
    auto linie = Neu<Border>();
    linie->SetVerticalAlignment(VerticalAlignment::Bottom);
    linie->SetIsHitTestVisible(false);
    kontext.Binde(*linie, FrameworkElement::HeightProperty, Fokuslinie);
    // Takes over just the two lower corners of the field, so that the line follows its rounding at
    // the bottom and stays straight on top.
    kontext.Binde(*linie, Border::CornerRadiusProperty, [](const Control& feld) {
        const UI::CornerRadius ecken = feld.CornerRadius();
        return UI::CornerRadius{0, 0, ecken.BottomRight, ecken.BottomLeft};
    });
    kontext.Binde(*linie, Border::BackgroundProperty, Farben::Akzent);
    // A theme without a focus line gives a height of 0, and then it stays hidden even with the
    // focus.
    kontext.Binde(*linie, Visual::VisibilityProperty, [](const T& feld) {
        return WennSichtbar(feld.SegmentFokus() && Fokuslinie(feld) > 0, Visibility::Hidden);
    });
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    // The content lies above the face and below the line. What callers add to the returned grid,
    // the popup, comes after these.
    for (const auto& teil : inhalt)
        wurzel->FuegeHinzu(teil);
    wurzel->FuegeHinzu(linie);
    return wurzel;
}

Ref<Segmentfeld> Segmente(VorlagenKontext& kontext) {
    auto segmente = kontext.Teil(u"PART_Segmente", Neu<Segmentfeld>());
    // Aligned left, the segments take just the width they need, and the rest of the field remains
    // free for clicks beside the text.
    segmente->SetHorizontalAlignment(HorizontalAlignment::Left);
    segmente->SetVerticalAlignment(VerticalAlignment::Center);
    return segmente;
}
// The left padding of the field. If the theme holds something that is not finite, the key's own
// value takes its place, since NaN would otherwise reach the margins.
double Links(const Control& feld) {
    const double links = Suche(feld, Masse::FeldAbstand).Left;
    return IstEndlich(links) ? links : Masse::FeldAbstand.Wert().Left;
}

Ref<UIElement> Zeit(TimePicker&, VorlagenKontext& kontext) {
    auto segmente = Segmente(kontext);
    // Segments and button share one grid cell, so the right margin has to reserve the button's
    // width. A left padding of 10 gives a margin of 8.
    kontext.Binde(*segmente, FrameworkElement::MarginProperty, [](const Control& feld) {
        return Thickness{Links(feld) - 2, 0, Knopfbreite(feld), 0};
    });
    auto knopf = Zeitknopf(kontext);
    kontext.Binde(*knopf, FrameworkElement::MarginProperty, [](const Control& feld) {
        return Thickness{0, 0, 0, Fokuslinie(feld)};
    });
    auto flaeche = Flaeche(kontext);
    kontext.Binde(*flaeche, FrameworkElement::WidthProperty, Klappenbreite);
    auto wurzel = Rahmen<TimePicker>(kontext, {segmente, knopf});
    wurzel->FuegeHinzu(MitAbstand(kontext, TimePicker::Klappe(kontext, flaeche)));
    return wurzel;
}

// The arrows use Wenn<true> and the drop-down button Wenn<false>, so one kind or the other is
// visible, never both. As a template argument the choice needs no capture, and Binde gets a plain
// function.
template <bool Drehbar>
Visibility Wenn(const DateTimePicker& feld) {
    return WennSichtbar(feld.ShowUpDown() == Drehbar);
}

Ref<UIElement> Drehpfeil(VorlagenKontext& kontext, bool mehr) {
    auto knopf = Pfeilknopf(kontext, mehr);
    // Only the button that lowers the value keeps 2 on its right; the one that raises it has none.
    knopf->SetMargin({0, 2, mehr ? 0.0 : 2.0, 4});
    knopf->SetMinHeight(0);
    knopf->SetVerticalAlignment(VerticalAlignment::Stretch);
    kontext.Binde(*knopf, FrameworkElement::WidthProperty,
                  [](const Control& feld) { return std::clamp(Suche(feld, DrehknopfBreite), 12.0, 64.0); });
    kontext.Binde(*knopf, Visual::VisibilityProperty, Wenn<true>);
    // The arrows and the drop-down button hang on the same condition. The check box is not bound
    // to it, so it can still be ticked while they are off.
    kontext.Binde(*knopf, UIElement::IsEnabledProperty, &DateTimePicker::IstOffen);
    return knopf;
}

Ref<UIElement> DatumUndZeit(DateTimePicker&, VorlagenKontext& kontext) {
    auto haken = kontext.Teil(u"PART_Haken", Neu<CheckBox>());
    // The box has no caption, so this name is what a screen reader says.
    haken->Automation().SetName(u"Wert angeben");
    // Without minimum width and padding the box takes no more room than its tick needs, and the
    // segments can follow closely.
    haken->SetMinWidth(0);
    haken->SetPadding({});
    haken->SetVerticalAlignment(VerticalAlignment::Center);
    DockPanel::SetDock(*haken, Dock::Left);
    kontext.Binde(*haken, FrameworkElement::MarginProperty, [](const Control& feld) {
        return Thickness{Links(feld) - 2, 0, 0, 0};
    });
    kontext.Binde(*haken, Visual::VisibilityProperty,
                  [](const DateTimePicker& feld) { return WennSichtbar(feld.ShowCheckBox()); });
    auto knopf = Datumsknopf(kontext);
    DockPanel::SetDock(*knopf, Dock::Right);
    kontext.Binde(*knopf, Visual::VisibilityProperty, Wenn<false>);
    kontext.Binde(*knopf, UIElement::IsEnabledProperty, &DateTimePicker::IstOffen);
    auto segmente = Segmente(kontext);
    kontext.Binde(*segmente, FrameworkElement::MarginProperty, [](const Control& feld) {
        return Thickness{Links(feld) - 2, 0, 4, 0};
    });

    auto teile = Neu<DockPanel>();
    // The order is the layout: a DockPanel places each child in what the earlier ones left over,
    // and the last one, the segments, gets the remainder. The fields are read aloud in this order
    // too.
    for (const Ref<UIElement>& teil :
         {Ref<UIElement>(haken), Ref<UIElement>(knopf), Drehpfeil(kontext, false), Drehpfeil(kontext, true),
          Ref<UIElement>(segmente)})
        teile->FuegeHinzu(teil);
    auto flaeche = Flaeche(kontext);
    // A minimum here, where Zeit sets a fixed width: this panel also holds a calendar and may grow
    // with it.
    kontext.Binde(*flaeche, FrameworkElement::MinWidthProperty, Klappenbreite);
    auto wurzel = Rahmen<DateTimePicker>(kontext, {teile});
    wurzel->FuegeHinzu(MitAbstand(kontext, DateTimePicker::Klappe(kontext, flaeche)));
    return wurzel;
}

// The drum ----------------------------------------------------------------------------------------

Ref<UIElement> Trommel(Walze&, VorlagenKontext& kontext) {
    // The band stays in the middle while the rows move over it, so it is added before them and
    // lets the pointer through to the drum.
    auto band = Neu<Border>();
    band->SetVerticalAlignment(VerticalAlignment::Center);
    band->SetIsHitTestVisible(false);
    band->SetCornerRadius(Ecken(4));
    band->SetMargin({2, 0, 2, 0});
    kontext.Binde(*band, FrameworkElement::HeightProperty, &Walze::Zeilenhoehe);
    kontext.Binde(*band, Border::BackgroundProperty, Zeitfeldthema::WalzeAuswahlFlaeche);
    auto wurzel = Neu<Layout::Grid>();
    // The drum keeps one row more above and below than are visible; without clipping they would
    // show outside it.
    wurzel->SetClipToBounds(true);
    // Transparent is not the same as no background: it lets the pointer hit the drum between the
    // rows as well.
    wurzel->SetBackground(Durchsichtig);
    wurzel->FuegeHinzu(band);
    wurzel->FuegeHinzu(kontext.Teil(u"PART_Zeilen", Neu<Border>()));
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

Ref<Style> DatePicker::Aussehen() {
    return Stil<DatePicker>({{TemplateProperty, ControlTemplate::Fuer<DatePicker>(Datum)},
                             {TextElement::ForegroundProperty, Farben::TextPrimaer},
                             {MinHeightProperty, Masse::FeldHoehe}});
}
Ref<Style> Segmentfeld::Aussehen() {
    // No template here, just the colour of the text.
    return Stil<Segmentfeld>({{TextElement::ForegroundProperty, Farben::TextPrimaer}});
}
Ref<Style> TimePicker::Aussehen() {
    // Rahmen draws with the control's CornerRadius, so this style and the next have to set it;
    // DatePicker has no Rahmen and does without.
    return Stil<TimePicker>({{TemplateProperty, ControlTemplate::Fuer<TimePicker>(Zeit)},
                             {TextElement::ForegroundProperty, Farben::TextPrimaer},
                             {CornerRadiusProperty, Masse::FeldRadius},
                             {MinHeightProperty, Masse::FeldHoehe}});
}
Ref<Style> DateTimePicker::Aussehen() {
    return Stil<DateTimePicker>({{TemplateProperty, ControlTemplate::Fuer<DateTimePicker>(DatumUndZeit)},
                                 {TextElement::ForegroundProperty, Farben::TextPrimaer},
                                 {CornerRadiusProperty, Masse::FeldRadius},
                                 {MinHeightProperty, Masse::FeldHoehe}});
}
Ref<Style> Walze::Aussehen() {
    // Centred, so that the drum keeps its own height instead of being stretched to that of its
    // parent.
    return Stil<Walze>({{TemplateProperty, ControlTemplate::Fuer<Walze>(Trommel)},
                        {VerticalAlignmentProperty, VerticalAlignment::Center}});
}

} // namespace Tervan::UI::Controls
