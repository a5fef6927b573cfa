#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/Fokuslinie.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/core/daten/Validation.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/FluentRand.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;

const Mass<double> FokuslinieDicke{u"Theme.FokuslinieDicke", 2};

namespace {

const Farbwert auswahl{TextBoxBase::Auswahlfarbe, Farben::Akzent};
const Farbwert auswahltext{TextBoxBase::Auswahltextfarbe, Farben::TextAufAkzent};
const Farbwert caret{TextBoxBase::Caretfarbe, Farben::TextPrimaer};
const Farbwert platzhalter{TextBoxBase::Platzhalterfarbe, 0x9E000000, 0xC5FFFFFF};
/// Empty: a theme may give focused fields a border of their own.
const Farbe FeldRandFokus{u"Theme.FeldRandFokus", nullptr};

bool HatFehler(const TextBoxBase& feld) { return feld.GetValue(Bindung::Validation::HasErrorProperty); }

Pinsel Fuellung(const TextBoxBase& feld) {
    if (!feld.IsEnabled())
        return Suche(feld, Farben::FlaecheAus);
    if (feld.IsFocused())
        return Suche(feld, Farben::EingabeAktiv);
    return feld.IsPointerOver() ? Suche(feld, Farben::FlaecheUeber) : feld.Background();
}

Pinsel Rand(const TextBoxBase& feld, const Farbschluessel& sonst) {
    if (HatFehler(feld))
        return Suche(feld, Farben::Kritisch);
    const Pinsel fokus = feld.IsFocused() ? Suche(feld, FeldRandFokus) : nullptr;
    return fokus ? fokus : Suche(feld, sonst);
}

/// What is typed stands in the middle of a field of one line, and at the top of others.
VerticalAlignment Hoehenlage(const TextBoxBase& feld, VerticalAlignment mehrzeilig) {
    return feld.IstMehrzeilig() ? mehrzeilig : VerticalAlignment::Center;
}

Ref<UIElement> Platzhalter(VorlagenKontext& kontext) {
    auto text = TextBoxBase::Platzhalter(kontext);
    kontext.Binde(*text, TextBlock::TextAlignmentProperty, TextBoxBase::TextAlignmentProperty);
    kontext.Binde(*text, FrameworkElement::MarginProperty, Control::PaddingProperty);
    kontext.Binde(*text, FrameworkElement::VerticalAlignmentProperty,
                  [](const TextBoxBase& feld) { return Hoehenlage(feld, VerticalAlignment::Top); });
    kontext.Binde(
        *text, Visual::VisibilityProperty, [](const TextBoxBase& feld) { // hidden, it keeps its room
            return WennSichtbar(feld.PlatzhalterSichtbar(),
                                feld.PlaceholderText().empty() ? Visibility::Collapsed : Visibility::Hidden);
        });
    return text;
}

Ref<UIElement> Fokuslinie(VorlagenKontext& kontext) {
    auto linie = kontext.Teil(u"PART_Fokuslinie", Neu<Border>());
    linie->SetVerticalAlignment(VerticalAlignment::Bottom);
    linie->SetIsHitTestVisible(false);
    kontext.Binde(*linie, FrameworkElement::HeightProperty,
                  [](const TextBoxBase& feld) { return Fokuslinie(feld); });
    kontext.Binde(*linie, Border::CornerRadiusProperty, [](const TextBoxBase& feld) {
        const UI::CornerRadius ecken = feld.CornerRadius();
        return UI::CornerRadius{0, 0, ecken.BottomRight, ecken.BottomLeft};
    });
    kontext.Binde(*linie, Border::BackgroundProperty, [](const TextBoxBase& feld) {
        return Suche(feld, HatFehler(feld) ? Farben::Kritisch : Farben::Akzent);
    });
    kontext.Binde(*linie, Visual::VisibilityProperty, [](const TextBoxBase& feld) {
        return WennSichtbar((feld.IsFocused() || HatFehler(feld)) && Fokuslinie(feld) > 0,
                            Visibility::Hidden);
    });
    return linie;
}

Ref<UIElement> Feld(TextBoxBase&, VorlagenKontext& kontext) {
    auto flaeche = Neu<FluentRand>();
    kontext.Binde(*flaeche, FluentRand::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*flaeche, FluentRand::BackgroundProperty, Fuellung, Blende);
    kontext.Binde(*flaeche, FluentRand::RandProperty,
                  [](const TextBoxBase& feld) { return Rand(feld, Farben::Rand); });
    kontext.Binde(*flaeche, FluentRand::UntenProperty, [](const TextBoxBase& feld) {
        return Rand(feld, feld.IsEnabled() ? Farben::RandStark : Farben::Rand);
    });

    auto traeger = kontext.Teil(u"PART_ContentHost", Neu<Layout::ScrollViewer>());
    kontext.Binde(*traeger, FrameworkElement::MarginProperty, Control::PaddingProperty);
    kontext.Binde(*traeger, FrameworkElement::VerticalAlignmentProperty,
                  [](const TextBoxBase& feld) { return Hoehenlage(feld, VerticalAlignment::Stretch); });

    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(Platzhalter(kontext));
    wurzel->FuegeHinzu(traeger);
    wurzel->FuegeHinzu(Fokuslinie(kontext));
    return wurzel;
}

} // namespace

Ref<Style> TextBoxBase::Aussehen() {
    return Stil<TextBoxBase>({
        {TemplateProperty, ControlTemplate::Fuer<TextBoxBase>(Feld)},
        {BackgroundProperty, Farben::Flaeche},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {PaddingProperty, Masse::FeldAbstand},
        {CornerRadiusProperty, Masse::FeldRadius},
        {BorderThicknessProperty, Masse::Randdicke},
        {MinHeightProperty, Masse::FeldHoehe},
    });
}

} // namespace Tervan::UI::Controls
