#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Media {
class Schrift;
class Schriftbibliothek;
} // namespace Tervan::UI::Media

namespace Tervan::UI::Controls {

enum class FontStyle : uint8_t { Normal, Italic };
TERVAN_AUFZAEHLUNG(FontStyle, Normal, Italic)

/// How text looks on an element and everything below it, and what comes of that
/// together with the theme.
class TextElement final : public Objekt {
    TERVAN_KLASSE(TextElement, Objekt, u"Tervan.UI.Controls")

public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<Media::Brush>, Foreground)
    /// Empty: that of the theme.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(std::u16string, FontFamily)
    /// NaN: that of the theme.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, FontSize)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, FontWeight)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Controls::FontStyle, FontStyle)
    /// From 1, very narrow, to 9.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, FontStretch)
    /// Values for the axes of a variable font: "'wght' 650, 'slnt' -10".
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(std::u16string, FontVariations)
    /// Null: the fonts of the system.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<Media::Schriftbibliothek>, Schriftbibliothek)

    static Ref<Media::Schriftbibliothek> WirksameBibliothek(const TervanObject& objekt);
    static double WirksameGroesse(const FrameworkElement& element) {
        return WirksameGroesse(element, GetFontSize(element));
    }
    /// For text on the element with a size of its own, or NaN.
    static double WirksameGroesse(const FrameworkElement& kontext, double groesse);
    /// Never null.
    static Ref<Media::Brush> WirksamerVordergrund(const FrameworkElement& element);

    // The face for text on an element; null where there are no fonts at all.

    static Ref<Media::Schrift> LoeseSchrift(const FrameworkElement& element) {
        return LoeseSchrift(element, GetFontFamily(element), GetFontWeight(element), GetFontStyle(element));
    }
    static Ref<Media::Schrift> LoeseSchrift(const FrameworkElement& kontext, const std::u16string& familie,
                                            int gewicht, Controls::FontStyle stil) {
        return LoeseSchrift(kontext, familie, gewicht, stil, GetFontStretch(kontext),
                            GetFontVariations(kontext));
    }
    static Ref<Media::Schrift> LoeseSchrift(const FrameworkElement& kontext, const std::u16string& familie,
                                            int gewicht, Controls::FontStyle stil, int breite,
                                            const std::u16string& variationen);
};

} // namespace Tervan::UI::Controls
