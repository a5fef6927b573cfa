#include "ui/controls/knoepfe/Button.h"
#include "ui/layout/Panel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/FluentRand.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/themes/Wahlfarbe.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using enum Bedienzustand;

namespace {

const Wahlfarbe TextGedrueckt{u"Theme.TextGedrueckt"};

Pinsel Fuellung(const ButtonBase& knopf) {
    const bool hervor = knopf.IstHervorgehoben();
    switch (knopf.Bedienzustand()) {
    case Ueber:
        return Suche(knopf, hervor ? Farben::AkzentUeber : Farben::FlaecheUeber);
    case Gedrueckt:
        return Suche(knopf, hervor ? Farben::AkzentGedrueckt : Farben::FlaecheGedrueckt);
    case Aus:
        return Suche(knopf, hervor ? Farben::AkzentAus : Farben::FlaecheAus);
    default:
        return hervor ? Suche(knopf, Farben::Akzent) : knopf.Background();
    }
}

Pinsel Rand(const ButtonBase& knopf) {
    if (knopf.IstHervorgehoben())
        return Suche(knopf, Farben::AkzentRand);
    return Suche(knopf, knopf.Bedienzustand() == Ueber ? Farben::RandUeber : Farben::Rand);
}

/// A raised button has a darker lower edge, unless the border shows the pointer already.
Pinsel Unterkante(const ButtonBase& knopf) {
    const auto zustand = knopf.Bedienzustand();
    if (zustand == Gedrueckt || zustand == Aus)
        return Suche(knopf, knopf.IstHervorgehoben() ? Farben::AkzentRand : Farben::Rand);
    if (knopf.IstHervorgehoben())
        return Suche(knopf, Farben::AkzentRandUnten);
    if (zustand == Ueber) {
        const Pinsel ueber = Suche(knopf, Farben::RandUeber), sonst = Suche(knopf, Farben::Rand);
        auto *a = Als<Media::SolidColorBrush>(ueber), *b = Als<Media::SolidColorBrush>(sonst);
        if (a && b && a->Color() != b->Color())
            return ueber;
    }
    return Suche(knopf, Farben::RandUnten);
}

Pinsel Schrift(const ButtonBase& knopf) {
    const bool hervor = knopf.IstHervorgehoben();
    if (knopf.Bedienzustand() == Aus)
        return hervor ? Suche(knopf, Farben::TextAufAkzentAus) : Suche(knopf, Farben::TextAus);
    if (hervor)
        return Suche(knopf, Farben::TextAufAkzent);
    if (knopf.Bedienzustand() != Gedrueckt)
        return TextElement::WirksamerVordergrund(knopf);
    const Pinsel eigene = Suche(knopf, TextGedrueckt);
    return eigene ? eigene : Suche(knopf, Farben::TextSekundaer);
}

/// A breath of a colour.
Pinsel Hauch(const Pinsel& pinsel, uint8_t alpha) {
    const auto* farbe = Als<Media::SolidColorBrush>(pinsel.get());
    if (!farbe)
        return nullptr;
    const auto [a, r, g, b] = farbe->Color();
    return Neu<Media::SolidColorBrush>(Media::Color{alpha, r, g, b});
}

Pinsel Textfarbe(const ButtonBase& knopf) {
    if (!knopf.HasLocalValue(TextElement::ForegroundProperty))
        return Suche(knopf, knopf.IsEnabled() ? Farben::Akzent : Farben::TextAus);
    const Pinsel eigene = TextElement::GetForeground(knopf);
    return knopf.IsEnabled() ? eigene : Hauch(eigene, 93);
}

Pinsel Textflaeche(const ButtonBase& knopf) {
    const auto zustand = knopf.Bedienzustand();
    return zustand == Ueber       ? Hauch(Textfarbe(knopf), 20)
           : zustand == Gedrueckt ? Hauch(Textfarbe(knopf), 31)
                                  : nullptr;
}

Ref<UIElement> Textknopf(ButtonBase&, VorlagenKontext& kontext) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*flaeche, Border::BackgroundProperty, Textflaeche);
    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, Textfarbe);
    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(inhalt);
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

Ref<UIElement> FluentKnopf(VorlagenKontext& kontext, const Ref<UIElement>& inhalt) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<FluentRand>());
    kontext.Binde(*flaeche, FluentRand::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*flaeche, FluentRand::BackgroundProperty, Fuellung, Blende);
    kontext.Binde(*flaeche, FluentRand::DickeProperty,
                  [](const ButtonBase& knopf) { return knopf.BorderThickness().Top; });
    kontext.Binde(*flaeche, FluentRand::RandProperty, Rand);
    kontext.Binde(*flaeche, FluentRand::UntenProperty, Unterkante);

    kontext.Binde(*inhalt, TextElement::ForegroundProperty, Schrift, Blende);
    flaeche->FuegeHinzu(inhalt);
    ZeigeFokus(kontext);
    return flaeche;
}

Ref<Style> FluentKnopfstil() {
    static const Ref<Style> stil = Stil<ButtonBase>({
        {ButtonBase::TemplateProperty,
         ControlTemplate::Fuer<ButtonBase>([](ButtonBase&, VorlagenKontext& kontext) {
             return FluentKnopf(kontext, ContentControl::Darsteller(kontext));
         })},
        {ButtonBase::BackgroundProperty, Farben::Flaeche},
        {TextElement::ForegroundProperty, Farben::SchaltflaecheText},
        {ButtonBase::PaddingProperty, Masse::Innenabstand},
        {ButtonBase::CornerRadiusProperty, Masse::Eckenradius},
        {ButtonBase::BorderThicknessProperty, Masse::Randdicke},
        {ButtonBase::MinHeightProperty, Masse::Schaltflaechenhoehe},
        {ButtonBase::HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {ButtonBase::VerticalAlignmentProperty, VerticalAlignment::Center},
        {ButtonBase::HorizontalContentAlignmentProperty, HorizontalAlignment::Center},
        {ButtonBase::VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
    return stil;
}

Ref<Style> FluentTextknopfstil() {
    static const Ref<Style> stil =
        Stil<ButtonBase>({{ButtonBase::TemplateProperty, ControlTemplate::Fuer<ButtonBase>(Textknopf)}});
    return stil;
}

Ref<Style> ButtonBase::Aussehen() { return FluentKnopfstil(); }

} // namespace Tervan::UI::Controls
