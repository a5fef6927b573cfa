/*
 * Gives the flat spin button its template and builds a second, raised arrow button for the
 * templates of other fields. In the flat one, fill, sign and colours are bound to functions of the
 * button and its theme, while the border comes from properties that the surrounding template sets.
 * Pfeilknopf makes a plain RepeatButton with a glyph and shares only the accessible names with it.
 */
#include "ui/controls/zahlen/Drehknopf.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/FluentGlyphe.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Mass<double> SymbolGroesse{u"Theme.DrehknopfSymbolGroesse", 12};
const Masswert plusMinus{Drehknopf::PlusMinus, false};
const Farbe FlaecheUeber{u"Theme.DrehknopfFlaecheUeber", Farben::FlaecheUeber};

Pinsel Fuellung(const Drehknopf& knopf) {
    switch (knopf.Bedienzustand()) {
    case Bedienzustand::Ueber:
        return Suche(knopf, FlaecheUeber);
    case Bedienzustand::Gedrueckt:
        return Suche(knopf, Farben::FlaecheGedrueckt);
    default:
        // Disabled buttons end up here as well as idle ones; the background of the field shows
        // through, and only the colour of the sign tells them apart.
        return Durchsichtig;
    }
}

Ref<Media::PathGeometry> Symbol(const Drehknopf& knopf) {
    // The theme picks the kind of sign, Mehr the direction.
    if (Suche(knopf, Drehknopf::PlusMinus))
        return knopf.Mehr ? Symbole::Plus() : Symbole::Minus();
    return knopf.Mehr ? Symbole::ChevronOben() : Symbole::ChevronUnten();
}

Ref<UIElement> Vorlage(Drehknopf&, VorlagenKontext& kontext) {
    auto symbol = Neu<PathIcon>();
    symbol->SetHorizontalAlignment(HorizontalAlignment::Center);
    symbol->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*symbol, PathIcon::DataProperty, Symbol);
    for (const auto* seite : {&FrameworkElement::WidthProperty, &FrameworkElement::HeightProperty})
        kontext.Binde(*symbol, *seite, [](const Drehknopf& knopf) { return Suche(knopf, SymbolGroesse); });
    kontext.Binde(*symbol, TextElement::ForegroundProperty, [](const Drehknopf& knopf) {
        return Suche(knopf, knopf.IsEnabled() ? Farben::TextSekundaer : Farben::TextAus);
    });

    auto rahmen = Neu<Border>();
    kontext.Binde(*rahmen, Border::BackgroundProperty, Fuellung, Blende);
    // These three are set from outside: the ButtonSpinner template uses brush and thickness to
    // draw the separator towards its content.
    kontext.Binde(*rahmen, Border::BorderBrushProperty, Control::BorderBrushProperty);
    kontext.Binde(*rahmen, Border::BorderThicknessProperty, Control::BorderThicknessProperty);
    kontext.Binde(*rahmen, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    rahmen->SetChild(symbol);
    return rahmen;
}

} // namespace

Ref<Style> Drehknopf::Aussehen() {
    // The template comes with the style here, not from an override of StandardVorlage.
    return Stil<Drehknopf>({{TemplateProperty, ControlTemplate::Fuer<Drehknopf>(Vorlage)}});
}

Ref<RepeatButton> Pfeilknopf(VorlagenKontext& kontext, bool mehr) {
    auto glyphe = Neu<FluentGlyphe>();
    glyphe->SetWidth(24);
    glyphe->SetHeight(24);
    glyphe->SetForm(mehr ? GlyphenForm::PfeilOben : GlyphenForm::PfeilUnten);
    kontext.Binde(*glyphe, FluentGlyphe::FuellungProperty, Farben::TextSekundaer);
    auto knopf = kontext.Teil(mehr ? u"PART_Hoch" : u"PART_Runter", Neu<RepeatButton>());
    // A click leaves the focus where it is, so typing in the field can go on.
    knopf->SetFocusable(false);
    knopf->SetPadding({});
    knopf->SetContent(glyphe);
    // The content is a drawing without text, so assistive tools need a name.
    knopf->Automation().SetName(
        Standardtexte::Text(mehr ? Standardtext::Erhoehen : Standardtext::Verringern));
    // Takes effect only if the caller puts the button into a DockPanel.
    Layout::DockPanel::SetDock(*knopf, Layout::Dock::Right);
    return knopf;
}

} // namespace Tervan::UI::Controls
