#include "ui/controls/knoepfe/RadioButton.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using enum Bedienzustand;

namespace {

const Mass<double> Kaestchen{u"Theme.Kaestchen", 20}, Punkt{u"Theme.Punkt", 12};
const Mass<UI::CornerRadius> KaestchenRadius{u"Theme.KaestchenRadius", {4, 4, 4, 4}};
const Mass<UI::CornerRadius> KreisRadius{u"Theme.KreisRadius", {10, 10, 10, 10}};
const Mass<Thickness> KaestchenRand{u"Theme.KaestchenRand", {1, 1, 1, 1}};
const Mass<Thickness> AuswahlAbstand{u"Theme.AuswahlAbstand", {8, 0, 0, 0}};
const Mass<double> KippBreite{u"Theme.KippBreite", 40}, KippHoehe{u"Theme.KippHoehe", 20},
    KippKnopf{u"Theme.KippKnopf", 12};

bool IstAn(const ToggleButton& knopf) { return knopf.IsChecked() == true; }
bool IstAus(const ToggleButton& knopf) { return !knopf.IsEnabled(); }

Pinsel Marke(const ToggleButton& knopf) {
    return Suche(knopf, IstAus(knopf) ? Farben::TextAufAkzentAus : Farben::TextAufAkzent);
}

/// What is switched, and the content beside it.
Ref<UIElement> MitBeschriftung(VorlagenKontext& kontext, const Ref<UIElement>& schalter,
                               const Ref<UIElement>& inhalt) {
    auto zeile = Neu<Layout::DockPanel>(); // a text that is too long ends where the control does
    Layout::DockPanel::SetDock(*schalter, Layout::Dock::Left);
    zeile->FuegeHinzu(schalter);
    zeile->FuegeHinzu(inhalt);
    kontext.Binde(*zeile, FrameworkElement::MarginProperty, [](const ToggleButton& knopf) {
        return Thickness{0, 0, knopf.Content() ? 4.0 : 0.0, 0}; // between a text and the frame of the focus
    });
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(zeile);
    ZeigeFokus(kontext);
    return wurzel;
}

// Check boxes and radio buttons -------------------------------------------------------------------

Pinsel Kastenflaeche(const ToggleButton& knopf) {
    const bool markiert = knopf.IsChecked() != false;
    switch (knopf.Bedienzustand()) {
    case Ueber:
        return Suche(knopf, markiert ? Farben::AkzentUeber : Farben::AltUeber);
    case Gedrueckt:
        return Suche(knopf, markiert ? Farben::AkzentGedrueckt : Farben::AltGedrueckt);
    case Aus:
        return markiert ? Suche(knopf, Farben::AkzentAus) : nullptr;
    default:
        return Suche(knopf, markiert ? Farben::Akzent : Farben::AltFlaeche);
    }
}

Pinsel Kastenrand(const ToggleButton& knopf) {
    if (knopf.IsChecked() != false)
        return nullptr;
    return Suche(knopf, IstAus(knopf) ? Farben::RandStarkAus : Farben::RandStark);
}

Pinsel Beschriftungsfarbe(const ToggleButton& knopf) {
    return IstAus(knopf) ? Suche(knopf, Farben::TextAus) : TextElement::WirksamerVordergrund(knopf);
}

Ref<UIElement> Haken(VorlagenKontext& kontext) {
    auto haken = Neu<FluentGlyphe>();
    kontext.Binde(*haken, FluentGlyphe::FormProperty, [](const ToggleButton& knopf) {
        const auto an = knopf.IsChecked();
        return !an ? GlyphenForm::Strich : *an ? GlyphenForm::Haken : GlyphenForm::Keine;
    });
    kontext.Binde(*haken, FluentGlyphe::FuellungProperty, Marke);
    return haken;
}

/// It grows under the pointer and shrinks under the press.
double Punktgroesse(const ToggleButton& knopf) {
    const double d = Suche(knopf, Punkt);
    const auto zustand = knopf.Bedienzustand();
    return zustand == Ueber ? d + 2 : zustand == Gedrueckt ? std::max(0.0, d - 2) : d;
}

Ref<UIElement> Mittelpunkt(VorlagenKontext& kontext) {
    auto punkt = Neu<Border>();
    punkt->SetHorizontalAlignment(HorizontalAlignment::Center);
    punkt->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*punkt, FrameworkElement::WidthProperty, Punktgroesse);
    kontext.Binde(*punkt, FrameworkElement::HeightProperty, Punktgroesse);
    kontext.Binde(*punkt, Border::CornerRadiusProperty,
                  [](const ToggleButton& knopf) { return Ecken(Punktgroesse(knopf) / 2); });
    kontext.Binde(*punkt, Border::BackgroundProperty, Marke);
    kontext.Binde(*punkt, Visual::VisibilityProperty,
                  [](const ToggleButton& knopf) { return WennSichtbar(IstAn(knopf)); });
    return punkt;
}

/// A box with its mark, the content beside it.
template <Ref<UIElement> (*BaueMarke)(VorlagenKontext&)>
Ref<UIElement> Auswahl(ToggleButton&, VorlagenKontext& kontext) {
    auto seite = [](const ToggleButton& knopf) { return Suche(knopf, Kaestchen); };
    auto kaestchen = kontext.Teil(u"PART_Kaestchen", Neu<Border>());
    kontext.Binde(*kaestchen, FrameworkElement::WidthProperty, seite);
    kontext.Binde(*kaestchen, FrameworkElement::HeightProperty, seite);
    kontext.Binde(*kaestchen, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*kaestchen, Border::BorderThicknessProperty, Control::BorderThicknessProperty);
    kontext.Binde(*kaestchen, Border::BackgroundProperty, Kastenflaeche, Blende);
    kontext.Binde(*kaestchen, Border::BorderBrushProperty, Kastenrand, Blende);

    auto feld = Neu<Layout::Grid>();
    feld->SetVerticalAlignment(VerticalAlignment::Center);
    feld->FuegeHinzu(kaestchen);
    feld->FuegeHinzu(BaueMarke(kontext));

    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, Beschriftungsfarbe, Blende);

    return MitBeschriftung(kontext, feld, inhalt);
}

template <typename T>
Ref<Style> Auswahlstil(const Ref<ControlTemplate>& vorlage, const Mass<UI::CornerRadius>& radius) {
    return Stil<T>({
        {Control::TemplateProperty, vorlage},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {Control::PaddingProperty, AuswahlAbstand},
        {Control::CornerRadiusProperty, radius},
        {Control::BorderThicknessProperty, KaestchenRand},
        {FrameworkElement::MinHeightProperty, Masse::Schaltflaechenhoehe},
        {FrameworkElement::HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {Control::HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
        {Control::VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

// Switches ----------------------------------------------------------------------------------------

double Hoehe(const ToggleSwitch& schalter) { return Suche(schalter, KippHoehe); }
double Knopfgroesse(const ToggleSwitch& schalter) { return Suche(schalter, KippKnopf); }

Pinsel Pillenflaeche(const ToggleSwitch& schalter) {
    const bool an = IstAn(schalter);
    if (IstAus(schalter))
        return Suche(schalter, an ? Farben::AkzentAus : Farben::FlaecheAus);
    if (schalter.IsPointerOver())
        return Suche(schalter, an ? Farben::AkzentUeber : Farben::AltUeber);
    return Suche(schalter, an ? Farben::Akzent : Farben::AltFlaeche);
}

Pinsel Knopffarbe(const ToggleSwitch& schalter) {
    if (IstAn(schalter))
        return Marke(schalter);
    return IstAus(schalter) ? Suche(schalter, Farben::TextAus) : Suche(schalter, Farben::TextSekundaer);
}

/// As far from the end of the pill as from its edges.
Thickness Knopfrand(const ToggleSwitch& schalter) {
    const double d = Knopfgroesse(schalter), luft = std::max((Hoehe(schalter) - d) / 2, 0.0);
    return {IstAn(schalter) ? std::max(Suche(schalter, KippBreite) - d - luft, 0.0) : luft, 0, 0, 0};
}

Ref<Objekt> Beschriftung(const ToggleSwitch& schalter) {
    const Ref<Objekt> eigene = IstAn(schalter) ? schalter.OnContent() : schalter.OffContent();
    return eigene ? eigene : schalter.Content();
}

Ref<UIElement> Kippschalter(ToggleSwitch&, VorlagenKontext& kontext) {
    static const Animation::Uebergang<Thickness> gleiten(std::chrono::milliseconds(167),
                                                         Animation::Interpolationen::Dicke,
                                                         Animation::Beschleunigungen::Abbremsend);
    auto pille = kontext.Teil(u"PART_Pille", Neu<Border>());
    pille->SetBorderThickness({1, 1, 1, 1});
    pille->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*pille, FrameworkElement::WidthProperty,
                  [](const ToggleSwitch& schalter) { return Suche(schalter, KippBreite); });
    kontext.Binde(*pille, FrameworkElement::HeightProperty, Hoehe);
    kontext.Binde(*pille, Border::CornerRadiusProperty,
                  [](const ToggleSwitch& schalter) { return Ecken(Hoehe(schalter) / 2); });
    kontext.Binde(*pille, Border::BackgroundProperty, Pillenflaeche, Blende);
    kontext.Binde(*pille, Border::BorderBrushProperty, [](const ToggleSwitch& schalter) {
        return IstAn(schalter) ? nullptr : Kastenrand(schalter);
    });

    auto knopf = kontext.Teil(u"PART_Knopf", Neu<Border>());
    knopf->SetHorizontalAlignment(HorizontalAlignment::Left);
    knopf->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*knopf, FrameworkElement::WidthProperty, Knopfgroesse);
    kontext.Binde(*knopf, FrameworkElement::HeightProperty, Knopfgroesse);
    kontext.Binde(*knopf, Border::CornerRadiusProperty,
                  [](const ToggleSwitch& schalter) { return Ecken(Knopfgroesse(schalter) / 2); });
    kontext.Binde(*knopf, FrameworkElement::MarginProperty, Knopfrand, gleiten);
    kontext.Binde(*knopf, Border::BackgroundProperty, Knopffarbe);

    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<ContentPresenter>());
    inhalt->SetMargin({12, 0, 0, 0});
    inhalt->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*inhalt, ContentPresenter::ContentProperty, Beschriftung);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, [](const ToggleSwitch& schalter) {
        return IstAus(schalter) ? Suche(schalter, Farben::TextAus) : Suche(schalter, Farben::TextPrimaer);
    });

    auto schalter = Neu<Layout::Grid>();
    schalter->SetVerticalAlignment(VerticalAlignment::Center);
    schalter->FuegeHinzu(pille);
    schalter->FuegeHinzu(knopf);
    return MitBeschriftung(kontext, schalter, inhalt);
}

} // namespace

Ref<Style> CheckBox::Aussehen() {
    return Auswahlstil<CheckBox>(ControlTemplate::Fuer<ToggleButton>(Auswahl<Haken>), KaestchenRadius);
}
Ref<Style> RadioButton::Aussehen() {
    return Auswahlstil<RadioButton>(ControlTemplate::Fuer<ToggleButton>(Auswahl<Mittelpunkt>), KreisRadius);
}
Ref<Style> ToggleSwitch::Aussehen() {
    return Stil<ToggleSwitch>({
        {TemplateProperty, ControlTemplate::Fuer<ToggleSwitch>(Kippschalter)},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {CornerRadiusProperty, Masse::Eckenradius},
        {MinHeightProperty, Masse::Schaltflaechenhoehe},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
    });
}

} // namespace Tervan::UI::Controls
