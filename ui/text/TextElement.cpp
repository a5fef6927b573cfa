#include "ui/text/TextElement.h"

#include "ui/core/stil/Theme.h"
#include "ui/media/Brush.h"
#include "ui/media/schrift/Schriftvariationen.h"
#include "ui/text/Systemschriften.h"

namespace Tervan::UI::Controls {

namespace {

constexpr double MaxGroesse = 10'000;
constexpr double Standardgroesse = 14;
constexpr int32_t Normalbreit = 5;

void NeuZeichnen(Visual& element) { element.InvalidateVisual(); }
void NeuSetzen(UIElement& element) {
    element.InvalidateMeasure();
    element.InvalidateVisual(); // other letters may take just as much room
}

} // namespace

TERVAN_DEFINIERE(TextElement, ForegroundProperty, .Changed = NeuZeichnen, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(TextElement, FontFamilyProperty, .Changed = NeuSetzen, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(
    TextElement, FontSizeProperty, .DefaultValue = Unbestimmt, .Changed = NeuSetzen,
    .Validate = [](double wert) { return wert != wert || (wert > 0 && wert <= MaxGroesse); },
    .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(
    TextElement, FontWeightProperty, .DefaultValue = 400, .Changed = NeuSetzen,
    .Validate = [](int32_t wert) { return wert >= 1 && wert <= 1000; }, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(TextElement, FontStyleProperty, .Changed = NeuSetzen,
                 .Validate = IstMitglied<Controls::FontStyle>, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(
    TextElement, FontStretchProperty, .DefaultValue = Normalbreit, .Changed = NeuSetzen,
    .Validate = [](int32_t wert) { return wert >= 1 && wert <= 9; }, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(TextElement, FontVariationsProperty, .Changed = NeuSetzen, .Inherits = true,
                 .Attached = true);
TERVAN_DEFINIERE(TextElement, SchriftbibliothekProperty, .Changed = NeuSetzen, .Inherits = true,
                 .Attached = true);

Ref<Media::Schriftbibliothek> TextElement::WirksameBibliothek(const TervanObject& objekt) {
    auto* eigene = GetSchriftbibliothek(objekt);
    return eigene ? eigene : Systemschriften::Bibliothek();
}

double TextElement::WirksameGroesse(const FrameworkElement& kontext, double groesse) {
    if (groesse != groesse)
        groesse = kontext.TryFindResource(Theme::Schriftgroesse).value_or(Standardgroesse);
    return IstEndlich(groesse) && groesse > 0 ? std::min(groesse, MaxGroesse) : Standardgroesse;
}

Ref<Media::Brush> TextElement::WirksamerVordergrund(const FrameworkElement& element) {
    static const Ref<Media::Brush> schwarz = Neu<Media::SolidColorBrush>(Media::Color{255, 0, 0, 0});
    if (auto* eigener = GetForeground(element))
        return eigener;
    const auto textfarbe = element.TryFindResource(Theme::Textfarbe);
    return textfarbe && *textfarbe ? *textfarbe : schwarz;
}

Ref<Media::Schrift> TextElement::LoeseSchrift(const FrameworkElement& kontext, const std::u16string& familie,
                                              int gewicht, Controls::FontStyle stil, int breite,
                                              const std::u16string& variationen) {
    const auto bibliothek = WirksameBibliothek(kontext);
    const bool kursiv = stil == Controls::FontStyle::Italic;
    const std::u16string gesuchte =
        familie.empty() ? kontext.TryFindResource(Theme::Schriftfamilie).value_or(u"") : familie;
    Ref<Media::Schrift> schrift;
    if (!gesuchte.empty())
        schrift = bibliothek->Finde(gesuchte, gewicht, breite, kursiv);
    if (!schrift)
        schrift = bibliothek->Rueckfall(gewicht, breite, kursiv);
    if (!schrift || variationen.empty() || schrift->Achsen().empty())
        return schrift;
    return schrift->Instanz(Media::Schriftvariationen::Lies(variationen));
}

} // namespace Tervan::UI::Controls
