/*
 * Registers the attached, inherited properties for fonts and colour, and works out what is in
 * effect on an element. For size, foreground and family the property comes first, then the theme,
 * then a fallback. LoeseSchrift joins family, weight and slant into one font from the library in
 * effect.
 */
#include "ui/controls/text/TextElement.h"

#include "ui/core/stil/Theme.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

namespace {

constexpr double MaxGroesse = 10'000;
constexpr double Standardgroesse = 14;

// A font changes the room that text takes, so its properties ask for a new measure; a new
// foreground needs only painting.
void NeuMessen(UIElement& element) { element.InvalidateMeasure(); }
void NeuZeichnen(Visual& element) { element.InvalidateVisual(); }

/// All fonts of the system. The first text of the process waits for them.
const Ref<Media::Schriftbibliothek>& Systembibliothek() {
    // Initialised once, on first use; other threads that get here meanwhile wait until the search
    // is done.
    static const auto bibliothek = [] {
        auto neue = Neu<Media::Schriftbibliothek>(128 << 20, 10'000, 20'000);
        neue->DurchsucheSystemschriften();
        return neue;
    }();
    return bibliothek;
}

} // namespace

TERVAN_DEFINIERE(TextElement, ForegroundProperty, .Changed = NeuZeichnen, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(TextElement, FontFamilyProperty, .Changed = NeuMessen, .Inherits = true, .Attached = true);
// Only NaN differs from itself, and it has to pass because it stands for no size of its own. Zero,
// negative sizes and infinity are refused.
TERVAN_DEFINIERE(
    TextElement, FontSizeProperty, .DefaultValue = std::numeric_limits<double>::quiet_NaN(),
    .Changed = NeuMessen,
    .Validate = [](double wert) { return wert != wert || (wert > 0 && wert <= MaxGroesse); },
    .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(
    TextElement, FontWeightProperty, .DefaultValue = 400, .Changed = NeuMessen,
    .Validate = [](int32_t wert) { return wert >= 1 && wert <= 1000; }, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(TextElement, FontStyleProperty, .Changed = NeuMessen,
                 .Validate = IstMitglied<Controls::FontStyle>, .Inherits = true, .Attached = true);
TERVAN_DEFINIERE(TextElement, SchriftbibliothekProperty, .Changed = NeuMessen, .Inherits = true,
                 .Attached = true);

Ref<Media::Schriftbibliothek> TextElement::WirksameBibliothek(const TervanObject& objekt) {
    auto* eigene = GetSchriftbibliothek(objekt);
    return eigene ? eigene : Systembibliothek();
}

double TextElement::WirksameGroesse(const FrameworkElement& element) {
    double groesse = GetFontSize(element);
    if (groesse != groesse)
        groesse = element.TryFindResource(Theme::Schriftgroesse).value_or(Standardgroesse);
    // A size from the theme has not gone through Validate, so it is limited here: 20,000 becomes
    // 10,000, while 0 or infinity becomes 14.
    return std::isfinite(groesse) && groesse > 0 ? std::min(groesse, MaxGroesse) : Standardgroesse;
}

Ref<Media::Brush> TextElement::WirksamerVordergrund(const FrameworkElement& element) {
    static const Ref<Media::Brush> schwarz = Neu<Media::SolidColorBrush>(Media::Color{255, 0, 0, 0});
    if (auto* eigener = GetForeground(element))
        return eigener;
    const auto textfarbe = element.TryFindResource(Theme::Textfarbe);
    // The resource can be found and still hold null, hence two checks before black steps in.
    return textfarbe && *textfarbe ? *textfarbe : schwarz;
}

Ref<Media::Schrift> TextElement::LoeseSchrift(const FrameworkElement& element) {
    const auto bibliothek = WirksameBibliothek(element);
    constexpr int breite = 5; // neither narrow nor wide
    const int gewicht = GetFontWeight(element);
    const bool kursiv = GetFontStyle(element) == Controls::FontStyle::Italic;
    std::u16string familie = GetFontFamily(element);
    if (familie.empty())
        familie = element.TryFindResource(Theme::Schriftfamilie).value_or(u"");
    // Stays null if Finde has no such family; then Rueckfall chooses by weight and slant alone.
    Ref<Media::Schrift> schrift;
    if (!familie.empty())
        schrift = bibliothek->Finde(familie, gewicht, breite, kursiv);
    return schrift ? schrift : bibliothek->Rueckfall(gewicht, breite, kursiv);
}

} // namespace Tervan::UI::Controls
