/*
 * Builds the looks of the colour slider, the palette tile, the colour view and the colour picker
 * as trees of elements. A builder gets its control and a context, through which it registers named
 * parts and binds their properties to the control. View and picker share one content builder: the
 * view puts the result into a border, the picker into the flyout of a button. Bound values follow
 * the control, but what is read directly while building, such as the layout, holds until the tree
 * is built anew. The style functions at the end tie the builders to their classes.
 */
#include "ui/controls/farben/ColorSlider.h"
#include "ui/controls/farben/Farbfeld.h"
#include "ui/controls/farben/Farbknopf.h"
#include "ui/controls/farben/Farbthema.h"
#include "ui/controls/reiter/TabControl.h"
#include "ui/controls/rollen/ScrollBar.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/controls/zahlen/NumericUpDown.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;
using Layout::StackPanel;

namespace {

// The key brings its own default of 340, so Waehler looks it up without a fallback, unlike the
// sizes of the palette tiles.
const Mass<double> KlappeBreite{u"Theme.FarbwahlKlappeBreite", 340};

std::u16string Text(Standardtext text) { return Standardtexte::Text(text); }

// The slider ------------------------------------------------------------------------------------------------

const Ref<ControlTemplate>& Ring() {
    // One template serves all sliders. It must not hold on to a single thumb, which is why the
    // radius is bound and not computed here.
    static const auto vorlage = ControlTemplate::Fuer<Thumb>([](Thumb&, VorlagenKontext& kontext) {
        auto ring = [&](double dicke, Media::Color farbe) {
            auto rahmen = Neu<Border>();
            rahmen->SetBorderThickness({dicke, dicke, dicke, dicke});
            rahmen->SetBorderBrush(Neu<Media::SolidColorBrush>(farbe));
            // Half of the width as the radius makes a circle, because Farbregler binds width and
            // height to the same function. A thumb 20 wide gets a radius of 10.
            kontext.Binde(*rahmen, Border::CornerRadiusProperty,
                          [](const Thumb& griff) { return Ecken(griff.Width() / 2); });
            return rahmen;
        };
        // A white ring inside a thin, half transparent black one stands out on light and on dark
        // colours alike. The middle stays transparent, so the colour under the thumb can be seen.
        auto innen = ring(2, {255, 255, 255, 255});
        innen->SetBackground(Durchsichtig);
        auto aussen = ring(1, {160, 0, 0, 0});
        aussen->SetChild(innen);
        return aussen;
    });
    return vorlage;
}

/// The parts of the track beside the thumb take clicks, but show nothing.
Ref<RepeatButton> Schienenknopf() {
    static const auto vorlage = ControlTemplate::Fuer<RepeatButton>([](RepeatButton&, VorlagenKontext&) {
        auto flaeche = Neu<Border>();
        flaeche->SetBackground(Durchsichtig);
        return flaeche;
    });
    // The button comes from the scroll bar's own factory and only its template is replaced, so
    // that it keeps whatever else is set up there.
    auto knopf = ScrollBar::Schaltflaeche();
    knopf->SetTemplate(vorlage);
    return knopf;
}

// Direction and orientation each turn the track once, and two turns cancel out. A horizontal
// slider that is not reversed gives false, a vertical one gives true, and a vertical one that is
// reversed gives false again.
bool IstUmgekehrt(const Slider& regler) {
    return regler.IsDirectionReversed() != (regler.Orientation() == Layout::Orientation::Vertical);
}
// The thumb is 8 larger than the track is thick, so it stands out by 4 on either side: a track of
// 12 gets a thumb of 20.
double Griffgroesse(const Slider& regler) { return Farbthema::Reglerdicke(regler) + 8; }

Ref<UIElement> Farbregler(ColorSlider& regler, VorlagenKontext& kontext) {
    auto griff = Neu<Thumb>();
    griff->SetTemplate(Ring());
    kontext.Binde(*griff, FrameworkElement::WidthProperty, Griffgroesse);
    kontext.Binde(*griff, FrameworkElement::HeightProperty, Griffgroesse);

    // The track is a named part that the slider can look up, so the name has to match the one that
    // the control asks for.
    auto bahn = kontext.Teil(u"PART_Track", Neu<Track>());
    bahn->SetThumb(griff);
    bahn->SetDecreaseRepeatButton(Schienenknopf());
    bahn->SetIncreaseRepeatButton(Schienenknopf());
    kontext.Binde(*bahn, Track::OrientationProperty, Slider::OrientationProperty);
    // The track does not get the slider's own flag but the combined one, since a vertical slider
    // needs the opposite direction.
    kontext.Binde(*bahn, Track::IsDirectionReversedProperty, IstUmgekehrt);
    Track::FolgeZahlen(kontext, *bahn);

    // The opacity is bound on the root, so that a disabled slider fades as a whole, with its
    // colours and its thumb.
    auto wurzel = Neu<Layout::Grid>();
    kontext.Binde(*wurzel, Visual::OpacityProperty,
                  [](const Control& c) { return c.IsEnabled() ? 1 : Farbthema::DeckkraftAus; });
    // The painted colours go in first and the track second. Both share the one cell of the grid,
    // so the thumb lies above the colours; the other way round they would cover it.
    wurzel->FuegeHinzu(kontext.Teil(u"PART_Farbbahn", Neu<Farbbahn>(regler)));
    wurzel->FuegeHinzu(bahn);
    ZeigeFokus(kontext);
    return wurzel;
}

// The palette -----------------------------------------------------------------------------------------------

double Kachelgroesse(const Control& kachel) {
    // The limits keep a theme from making tiles that vanish or burst the palette: 2 becomes 4, and
    // 500 becomes 128.
    return std::clamp(Suche<double>(kachel, Farbthema::FeldGroesse, 24), 4.0, 128.0);
}

Ref<UIElement> Kachel(Farbkachel& kachel, VorlagenKontext& kontext) {
    auto feld = Neu<Farbfeld>();
    // Setting the colour once is enough, as the colour of a tile is const.
    feld->Zeige(kachel.Farbe);
    kontext.Binde(*feld, FrameworkElement::WidthProperty, Kachelgroesse);
    kontext.Binde(*feld, FrameworkElement::HeightProperty, Kachelgroesse);
    // Half of the gap goes on each side, so that two neighbours make up the whole: a gap of 4
    // gives margins of 2 and 2.
    kontext.Binde(*feld, FrameworkElement::MarginProperty, [](const Control& c) {
        const double abstand = Suche<double>(c, Farbthema::FeldAbstand, 4) / 2;
        return Thickness{abstand, abstand, abstand, abstand};
    });
    // The ring has no margin and so surrounds the field. With the defaults the cell is 24 + 2 + 2
    // = 28 wide, and the ring of 2 fills just the margin without covering the colour.
    auto ring = Neu<Border>();
    ring->SetBorderThickness({2, 2, 2, 2});
    ring->SetCornerRadius(Ecken(6));
    // Selection is asked first, so a selected tile keeps its accent under the pointer. Without a
    // brush the ring still takes its room, and nothing moves when it appears.
    kontext.Binde(*ring, Border::BorderBrushProperty, [](const Control& c) {
        return Selector::GetIsSelected(c) ? Suche(c, Farben::Akzent)
               : c.IsPointerOver()        ? Suche(c, Farben::RandStark)
                                          : nullptr;
    });
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(feld);
    wurzel->FuegeHinzu(ring);
    ZeigeFokus(kontext);
    return wurzel;
}

// The view --------------------------------------------------------------------------------------------------

bool ZeigtAlpha(const ColorView& view) { return view.IsAlphaEnabled() && view.IsAlphaVisible(); }

/// Shows a part while a function says so.
template <typename F>
void Zeige(VorlagenKontext& kontext, UIElement& teil, F wann) {
    // The function is copied into the binding, which is evaluated after this call has returned.
    // Through std::invoke it may be a lambda, a plain function or a pointer to a member function
    // of the view.
    kontext.Binde(teil, Visual::VisibilityProperty,
                  [wann](const ColorView& view) { return WennSichtbar(std::invoke(wann, view)); });
}

Ref<StackPanel> Stapel(double abstand) {
    auto stapel = Neu<StackPanel>();
    stapel->SetSpacing(abstand);
    return stapel;
}

// The part for choosing on a surface: the spectrum, a slider for what the spectrum leaves over,
// and alpha. Only the alpha slider gets its component here, because the others have none that is
// fixed at this point.
Ref<UIElement> Flaeche(VorlagenKontext& kontext) {
    auto spektrum = kontext.Teil(u"PART_Spektrum", Neu<ColorSpectrum>());
    spektrum->SetHeight(180);
    auto alpha = kontext.Teil(u"PART_AlphaFlaeche", Neu<ColorSlider>());
    alpha->SetColorComponent(ColorComponent::Alpha);
    alpha->Automation().SetName(Text(Standardtext::Deckkraft));
    Zeige(kontext, *alpha, ZeigtAlpha);

    auto teil = kontext.Teil(u"PART_TeilFlaeche", Stapel(8));
    teil->FuegeHinzu(spektrum);
    teil->FuegeHinzu(kontext.Teil(u"PART_Dritter", Neu<ColorSlider>()));
    teil->FuegeHinzu(alpha);
    return teil;
}

// The fixed width lines up the sliders and fields of all rows; a longer name is cut with an
// ellipsis. The text is left to the caller.
Ref<TextBlock> Zeilenname() {
    auto name = Neu<TextBlock>();
    name->SetWidth(76);
    name->SetTextTrimming(TextTrimming::CharacterEllipsis);
    name->SetVerticalAlignment(VerticalAlignment::Center);
    name->Automation().SetVerborgen(true); // the fields have it
    DockPanel::SetDock(*name, Dock::Left);
    return name;
}

// Names, number field and slider are registered under names made from the index, so the view can
// find the parts of row i again. The slider is added last, after both docked parts, and takes the
// width between them.
Ref<UIElement> Zahlenzeile(VorlagenKontext& kontext, size_t i) {
    auto zahl = kontext.Teil(ColorView::Zahlteil(i), Neu<NumericUpDown>());
    zahl->SetWidth(124);
    zahl->SetMargin({8, 0, 0, 0});
    DockPanel::SetDock(*zahl, Dock::Right);
    auto zeile = Neu<DockPanel>();
    zeile->FuegeHinzu(kontext.Teil(ColorView::Nameteil(i), Zeilenname()));
    zeile->FuegeHinzu(zahl);
    zeile->FuegeHinzu(kontext.Teil(ColorView::Reglerteil(i), Neu<ColorSlider>()));
    return zeile;
}

Ref<UIElement> Kanaele(VorlagenKontext& kontext) {
    auto teil = kontext.Teil(u"PART_TeilKanaele", Stapel(8));
    // Stops one before the last channel, which is alpha. With four channels the loop builds rows 0
    // to 2, and row 3 follows below. Adding 1 on the left avoids a subtraction that would wrap
    // round at zero.
    for (size_t i = 0; i + 1 < ColorView::Kanalzahl; i++)
        teil->FuegeHinzu(Zahlenzeile(kontext, i));
    // The alpha row is a part of its own, so that name, slider and number disappear together when
    // the view shows no alpha.
    auto alpha = kontext.Teil(u"PART_ZeileAlpha", Zahlenzeile(kontext, ColorView::Kanalzahl - 1));
    Zeige(kontext, *alpha, ZeigtAlpha);
    teil->FuegeHinzu(alpha);

    auto name = Zeilenname();
    name->SetText(Text(Standardtext::Hexwert));
    auto feld = kontext.Teil(u"PART_Hex", Neu<TextBox>());
    // The label is hidden from automation by Zeilenname, so the field has to carry the same text
    // as its own name.
    feld->Automation().SetName(Text(Standardtext::Hexwert));
    auto hex = kontext.Teil(u"PART_ZeileHex", Neu<DockPanel>());
    hex->FuegeHinzu(name);
    hex->FuegeHinzu(feld);
    Zeige(kontext, *hex, &ColorView::IsHexInputVisible);
    teil->FuegeHinzu(hex);
    return teil;
}

Ref<UIElement> Palette(VorlagenKontext& kontext) {
    auto liste = kontext.Teil(u"PART_Palette", Neu<Farbkachelliste>());
    liste->SetHorizontalAlignment(HorizontalAlignment::Center);
    // Limits the height, so that a long palette does not stretch the view or the flyout.
    liste->SetMaxHeight(240);
    liste->Automation().SetName(Text(Standardtext::Farbpalette));
    auto teil = kontext.Teil(u"PART_TeilPalette", Stapel(0));
    teil->FuegeHinzu(liste);
    return teil;
}

Ref<UIElement> Fuss(VorlagenKontext& kontext) {
    // The outline is drawn in a box of 16 units, the size at which the icon is shown, and is
    // parsed only once.
    static const auto symbol = Media::PathGeometry::Parse(
        u"M11,1.5 L14.5,5 L12.5,7 L13.5,8 L12.5,9 L7,3.5 L8,2.5 L9,3.5 Z M7.5,5 L11,8.5 L4.5,15 L2,15 L1,14 "
        u"L1,11.5 Z");
    auto pipette = kontext.Teil(u"PART_Pipette", Neu<Button>());
    pipette->SetContent(PathIcon::Mit(symbol, 16));
    pipette->SetWidth(32);
    pipette->SetPadding({});
    pipette->SetMargin({8, 0, 0, 0});
    // The button shows only an icon, so its meaning has to be given as text twice: to automation
    // and in the tool tip.
    pipette->Automation().SetName(Text(Standardtext::Pipette));
    ToolTipService::SetToolTip(*pipette, Text(Standardtext::Pipette));
    DockPanel::SetDock(*pipette, Dock::Right);
    // Wanting the eyedropper is not enough; without a service to pick with, the button stays
    // hidden.
    Zeige(kontext, *pipette,
          [](const ColorView& view) { return view.IsEyedropperVisible() && view.Pipettendienst(); });

    auto vorschau = kontext.Teil(u"PART_Vorschau", Neu<Farbfeld>());
    vorschau->Automation().SetName(Text(Standardtext::Vorschau));
    kontext.Binde(*vorschau, FrameworkElement::HeightProperty,
                  [](const Control& c) { return Suche<double>(c, Farbthema::VorschauHoehe, 24); });
    Zeige(kontext, *vorschau, &ColorView::IsColorPreviewVisible);

    auto fuss = Neu<DockPanel>();
    // The button is docked before the preview is added, so the preview fills the rest, and the
    // whole row when the button is hidden.
    fuss->FuegeHinzu(pipette);
    fuss->FuegeHinzu(vorschau);
    return fuss;
}

/// All that a colour is chosen with.
Ref<UIElement> Inhalt(ColorView& view, VorlagenKontext& kontext) {
    struct Teil {
        const char16_t* Reiter;
        Standardtext Titel;
        Ref<UIElement> Inhalt;
        bool (*IstSichtbar)(const ColorView&);
    };
    // Not static, since the contents belong to this one view. All three parts are built in either
    // layout, also those that are hidden, so they can be shown later without a new tree.
    const Teil teile[] = {
        {u"PART_ReiterFlaeche", Standardtext::Farbflaeche, Flaeche(kontext),
         [](const ColorView& v) { return v.IsColorSpectrumVisible(); }},
        {u"PART_ReiterKanaele", Standardtext::Farbkanaele, Kanaele(kontext),
         [](const ColorView& v) { return v.IsColorComponentsVisible(); }},
        {u"PART_ReiterPalette", Standardtext::Farbpalette, Palette(kontext),
         [](const ColorView& v) { return v.IsColorPaletteVisible(); }},
    };
    auto alles = Stapel(12);
    // Decided once per tree. Without tabs the pointer stays null, and the loop stacks the parts
    // one below the other.
    auto reiter = view.Layout() == ColorViewLayout::Tabs ? Neu<TabControl>() : nullptr;
    if (reiter)
        alles->FuegeHinzu(kontext.Teil(u"PART_Reiter", reiter));
    for (const Teil& teil : teile) {
        Zeige(kontext, *teil.Inhalt, teil.IstSichtbar);
        if (!reiter) {
            alles->FuegeHinzu(teil.Inhalt);
            continue;
        }
        auto tab = kontext.Teil(teil.Reiter, Neu<TabItem>());
        tab->SetHeader(Text(teil.Titel));
        tab->SetContent(teil.Inhalt);
        // With tabs the rule applies to the header as well as to the content. If only the content
        // were hidden, an empty tab would remain.
        Zeige(kontext, *tab, teil.IstSichtbar);
        reiter->Items().Add(tab);
    }
    // The foot goes in last and outside of the tabs, so it stays in sight whichever tab is open.
    alles->FuegeHinzu(Fuss(kontext));
    return alles;
}

// The view standing in the page: the shared content inside a border that takes its padding from
// the control.
Ref<UIElement> Ansicht(ColorView& view, VorlagenKontext& kontext) {
    auto rahmen = Border::Fuer(kontext);
    kontext.Binde(*rahmen, Border::PaddingProperty, Control::PaddingProperty);
    rahmen->SetChild(Inhalt(view, kontext));
    return rahmen;
}

Ref<UIElement> Waehler(ColorPicker& waehler, VorlagenKontext& kontext) {
    auto feld = kontext.Teil(u"PART_Farbfeld", Neu<Farbfeld>());
    feld->SetWidth(32);
    feld->SetHeight(20);
    feld->SetVerticalAlignment(VerticalAlignment::Center);
    feld->Automation().SetName(Text(Standardtext::Farbe));
    auto klappe = Neu<Border>();
    kontext.Binde(*klappe, FrameworkElement::WidthProperty,
                  [](const Control& c) { return Suche(c, KlappeBreite); });
    klappe->SetPadding({8, 8, 8, 8});
    // The picker passes itself as the view, so the parts in the flyout get the same names and
    // bindings as in a ColorView.
    klappe->SetChild(Inhalt(waehler, kontext));
    auto knopf = kontext.Teil(u"PART_Knopf", Neu<Farbknopf>(waehler));
    knopf->SetContent(feld);
    knopf->SetFlyout(klappe);
    // Takes away the button's own lower limit, which could otherwise override the bound height.
    // The height follows the picker's MinHeight, so a picker with a MinHeight of 20 gets a button
    // of 20.
    knopf->SetMinHeight(0);
    kontext.Binde(*knopf, Control::PaddingProperty, Control::PaddingProperty);
    kontext.Binde(*knopf, FrameworkElement::HeightProperty,
                  [](const ColorPicker& w) { return w.MinHeight(); });
    return knopf;
}

} // namespace

Ref<Style> ColorSlider::Aussehen() {
    return Stil<ColorSlider>({{TemplateProperty, ControlTemplate::Fuer<ColorSlider>(Farbregler)}});
}
Ref<Style> Farbkachel::Aussehen() {
    return Stil<Farbkachel>({{TemplateProperty, ControlTemplate::Fuer<Farbkachel>(Kachel)}});
}
// The foreground is set on the view itself, from where the texts inside can inherit it.
Ref<Style> ColorView::Aussehen() {
    return Stil<ColorView>({{TemplateProperty, ControlTemplate::Fuer<ColorView>(Ansicht)},
                            {TextElement::ForegroundProperty, Farben::TextPrimaer}});
}
// The MinHeight set here is more than a limit: Waehler binds the height of the button to it. The
// alignments keep the picker from being stretched by its container.
Ref<Style> ColorPicker::Aussehen() {
    return Stil<ColorPicker>({{TemplateProperty, ControlTemplate::Fuer<ColorPicker>(Waehler)},
                              {PaddingProperty, Masse::Innenabstand},
                              {MinHeightProperty, Masse::Schaltflaechenhoehe},
                              {HorizontalAlignmentProperty, HorizontalAlignment::Left},
                              {VerticalAlignmentProperty, VerticalAlignment::Center}});
}

} // namespace Tervan::UI::Controls
