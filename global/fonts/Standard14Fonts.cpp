/*
 * Looks up the measures of the standard fonts in constant tables, so no font file is needed.
 * Measure adds up what GlyphWidth says for each UTF-16 unit, and GlyphWidth falls back on
 * DefaultGlyphWidth where the tables have no width.
 */
#include "global/fonts/Standard14Fonts.h"

#include "global/fonts/Standardbreiten.h"
#include "global/fonts/WinAnsiEncoding.h"

namespace Tervan::Global::Fonts {

namespace {

// The rows must stand in the order of StandardFont, whose value is the index. Upright and oblique
// Helvetica share their widths; the four faces of Times each have their own.
constexpr struct {
    int Ascent, Descent;         // thousandths of an em
    int ExtentBottom, ExtentTop; // 2048ths of an em
    int Breiten;                 // place in the table, -1 for Courier
    const char* Name;
} Schriften[] = {
    {718, -207, -434, 1854, 0, "Helvetica"},         {718, -207, -434, 1854, 1, "Helvetica-Bold"},
    {718, -207, -434, 1854, 0, "Helvetica-Oblique"}, {718, -207, -434, 1854, 1, "Helvetica-BoldOblique"},
    {683, -217, -443, 1825, 2, "Times-Roman"},       {676, -205, -443, 1825, 3, "Times-Bold"},
    {683, -205, -443, 1825, 4, "Times-Italic"},      {699, -205, -443, 1825, 5, "Times-BoldItalic"},
    {629, -157, -615, 1705, -1, "Courier"},          {626, -142, -615, 1705, -1, "Courier-Bold"},
    {629, -157, -615, 1705, -1, "Courier-Oblique"},  {626, -142, -615, 1705, -1, "Courier-BoldOblique"},
};

auto& Von(StandardFont font) { return Schriften[size_t(font)]; }

} // namespace

double Standard14Fonts::Ascent(StandardFont font) { return Von(font).Ascent / 1000.0; }
double Standard14Fonts::Descent(StandardFont font) { return Von(font).Descent / 1000.0; }
double Standard14Fonts::ExtentTop(StandardFont font) { return Von(font).ExtentTop / 2048.0; }
double Standard14Fonts::ExtentBottom(StandardFont font) { return Von(font).ExtentBottom / 2048.0; }
const char* Standard14Fonts::BaseFontName(StandardFont font) { return Von(font).Name; }

int Standard14Fonts::DefaultGlyphWidth(StandardFont font) { return Von(font).Breiten < 0 ? 600 : 556; }

int Standard14Fonts::GlyphWidth(StandardFont font, char16_t zeichen) {
    if (Von(font).Breiten < 0)
        return DefaultGlyphWidth(font);
    auto& breiten = standardbreiten[Von(font).Breiten];
    // Direct access for printable ASCII: 'A' is 65 and reads place 33.
    if (zeichen >= 32 && zeichen <= 126)
        return breiten.Ascii[zeichen - 32];
    auto code = WinAnsiEncoding::TryEncode(zeichen);
    // The upper half goes by WinAnsi code: the euro sign, 0x80, reads place 0. Control characters,
    // characters without a code and negative entries get the default width.
    int breite = code && *code >= 128 ? breiten.Obere[*code - 128] : -1;
    return breite >= 0 ? breite : DefaultGlyphWidth(font);
}

double Standard14Fonts::Measure(StandardFont font, std::u16string_view text, double size) {
    // Whole thousandths are added without rounding; the conversion to floating point comes once,
    // at the end.
    int64_t summe = 0;
    for (char16_t zeichen : text)
        summe += GlyphWidth(font, zeichen);
    return static_cast<double>(summe) / 1000 * size;
}

} // namespace Tervan::Global::Fonts
