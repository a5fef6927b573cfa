#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/schrift/Schriftbibliothek.h"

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
    /// Null: the fonts of the system.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<Media::Schriftbibliothek>, Schriftbibliothek)

    static Ref<Media::Schriftbibliothek> WirksameBibliothek(const TervanObject& objekt);
    static double WirksameGroesse(const FrameworkElement& element);
    /// Never null.
    static Ref<Media::Brush> WirksamerVordergrund(const FrameworkElement& element);
    /// Null where there are no fonts at all.
    static Ref<Media::Schrift> LoeseSchrift(const FrameworkElement& element);
};

} // namespace Tervan::UI::Controls
