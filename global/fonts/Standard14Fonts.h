#pragma once

#include <cstdint>
#include <string_view>

namespace Tervan::Global::Fonts {

/// The fonts for text that every reader of PDF files brings along.
enum class StandardFont : uint8_t {
    Helvetica,
    HelveticaBold,
    HelveticaOblique,
    HelveticaBoldOblique,
    TimesRoman,
    TimesBold,
    TimesItalic,
    TimesBoldItalic,
    Courier,
    CourierBold,
    CourierOblique,
    CourierBoldOblique,
};

/// Their measures. They need not be installed.
class Standard14Fonts {
public:
    // In em, negative below the baseline.

    static double Ascent(StandardFont font);
    static double Descent(StandardFont font);
    static double ExtentTop(StandardFont font);
    static double ExtentBottom(StandardFont font);

    /// In thousandths of an em; a usual width for what the font lacks.
    static int GlyphWidth(StandardFont font, char16_t zeichen);
    static int DefaultGlyphWidth(StandardFont font);
    /// Width of the text, in the unit of `size`.
    static double Measure(StandardFont font, std::u16string_view text, double size);

    static const char* BaseFontName(StandardFont font);
};

} // namespace Tervan::Global::Fonts
