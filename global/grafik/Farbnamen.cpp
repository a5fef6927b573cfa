/*
 * Looks up colours by name and reads them from hexadecimal text. One sorted table serves both
 * kinds of name: markup gets its values as they stand, with alpha in the top byte, while CSS gets
 * them without alpha and with a few rules of its own laid on top. Unknown names and malformed text
 * give an empty optional, not an error. Black is 0 for CSS, so callers must test the optional and
 * not the number.
 */
#include "global/grafik/Farbnamen.h"

#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::Global {

namespace {

// One row of the table below. The rows must stay sorted without regard to ASCII case, because
// Versuche searches by halves: a row out of place can hide itself and others. A name that begins
// another comes first, as Blue before BlueViolet. Values may repeat, as with Aqua and Cyan or
// Fuchsia and Magenta, so a value does not lead back to a single name.
struct Farbe {
    std::u16string_view Name;
    // Opaque colours have 0xFF in the top byte. Transparent alone has 0 there, and VersucheCss
    // tells it apart by that.
    uint32_t Argb;
};

// The colours of CSS with the spelling "gray" alone, in the order of their names.
constexpr Farbe Farben[] = {{u"AliceBlue", 0xFFF0F8FF},
                            {u"AntiqueWhite", 0xFFFAEBD7},
                            {u"Aqua", 0xFF00FFFF},
                            {u"Aquamarine", 0xFF7FFFD4},
                            {u"Azure", 0xFFF0FFFF},
                            {u"Beige", 0xFFF5F5DC},
                            {u"Bisque", 0xFFFFE4C4},
                            {u"Black", 0xFF000000},
                            {u"BlanchedAlmond", 0xFFFFEBCD},
                            {u"Blue", 0xFF0000FF},
                            {u"BlueViolet", 0xFF8A2BE2},
                            {u"Brown", 0xFFA52A2A},
                            {u"BurlyWood", 0xFFDEB887},
                            {u"CadetBlue", 0xFF5F9EA0},
                            {u"Chartreuse", 0xFF7FFF00},
                            {u"Chocolate", 0xFFD2691E},
                            {u"Coral", 0xFFFF7F50},
                            {u"CornflowerBlue", 0xFF6495ED},
                            {u"Cornsilk", 0xFFFFF8DC},
                            {u"Crimson", 0xFFDC143C},
                            {u"Cyan", 0xFF00FFFF},
                            {u"DarkBlue", 0xFF00008B},
                            {u"DarkCyan", 0xFF008B8B},
                            {u"DarkGoldenrod", 0xFFB8860B},
                            {u"DarkGray", 0xFFA9A9A9},
                            {u"DarkGreen", 0xFF006400},
                            {u"DarkKhaki", 0xFFBDB76B},
                            {u"DarkMagenta", 0xFF8B008B},
                            {u"DarkOliveGreen", 0xFF556B2F},
                            {u"DarkOrange", 0xFFFF8C00},
                            {u"DarkOrchid", 0xFF9932CC},
                            {u"DarkRed", 0xFF8B0000},
                            {u"DarkSalmon", 0xFFE9967A},
                            {u"DarkSeaGreen", 0xFF8FBC8F},
                            {u"DarkSlateBlue", 0xFF483D8B},
                            {u"DarkSlateGray", 0xFF2F4F4F},
                            {u"DarkTurquoise", 0xFF00CED1},
                            {u"DarkViolet", 0xFF9400D3},
                            {u"DeepPink", 0xFFFF1493},
                            {u"DeepSkyBlue", 0xFF00BFFF},
                            {u"DimGray", 0xFF696969},
                            {u"DodgerBlue", 0xFF1E90FF},
                            {u"Firebrick", 0xFFB22222},
                            {u"FloralWhite", 0xFFFFFAF0},
                            {u"ForestGreen", 0xFF228B22},
                            {u"Fuchsia", 0xFFFF00FF},
                            {u"Gainsboro", 0xFFDCDCDC},
                            {u"GhostWhite", 0xFFF8F8FF},
                            {u"Gold", 0xFFFFD700},
                            {u"Goldenrod", 0xFFDAA520},
                            {u"Gray", 0xFF808080},
                            {u"Green", 0xFF008000},
                            {u"GreenYellow", 0xFFADFF2F},
                            {u"Honeydew", 0xFFF0FFF0},
                            {u"HotPink", 0xFFFF69B4},
                            {u"IndianRed", 0xFFCD5C5C},
                            {u"Indigo", 0xFF4B0082},
                            {u"Ivory", 0xFFFFFFF0},
                            {u"Khaki", 0xFFF0E68C},
                            {u"Lavender", 0xFFE6E6FA},
                            {u"LavenderBlush", 0xFFFFF0F5},
                            {u"LawnGreen", 0xFF7CFC00},
                            {u"LemonChiffon", 0xFFFFFACD},
                            {u"LightBlue", 0xFFADD8E6},
                            {u"LightCoral", 0xFFF08080},
                            {u"LightCyan", 0xFFE0FFFF},
                            {u"LightGoldenrodYellow", 0xFFFAFAD2},
                            {u"LightGray", 0xFFD3D3D3},
                            {u"LightGreen", 0xFF90EE90},
                            {u"LightPink", 0xFFFFB6C1},
                            {u"LightSalmon", 0xFFFFA07A},
                            {u"LightSeaGreen", 0xFF20B2AA},
                            {u"LightSkyBlue", 0xFF87CEFA},
                            {u"LightSlateGray", 0xFF778899},
                            {u"LightSteelBlue", 0xFFB0C4DE},
                            {u"LightYellow", 0xFFFFFFE0},
                            {u"Lime", 0xFF00FF00},
                            {u"LimeGreen", 0xFF32CD32},
                            {u"Linen", 0xFFFAF0E6},
                            {u"Magenta", 0xFFFF00FF},
                            {u"Maroon", 0xFF800000},
                            {u"MediumAquamarine", 0xFF66CDAA},
                            {u"MediumBlue", 0xFF0000CD},
                            {u"MediumOrchid", 0xFFBA55D3},
                            {u"MediumPurple", 0xFF9370DB},
                            {u"MediumSeaGreen", 0xFF3CB371},
                            {u"MediumSlateBlue", 0xFF7B68EE},
                            {u"MediumSpringGreen", 0xFF00FA9A},
                            {u"MediumTurquoise", 0xFF48D1CC},
                            {u"MediumVioletRed", 0xFFC71585},
                            {u"MidnightBlue", 0xFF191970},
                            {u"MintCream", 0xFFF5FFFA},
                            {u"MistyRose", 0xFFFFE4E1},
                            {u"Moccasin", 0xFFFFE4B5},
                            {u"NavajoWhite", 0xFFFFDEAD},
                            {u"Navy", 0xFF000080},
                            {u"OldLace", 0xFFFDF5E6},
                            {u"Olive", 0xFF808000},
                            {u"OliveDrab", 0xFF6B8E23},
                            {u"Orange", 0xFFFFA500},
                            {u"OrangeRed", 0xFFFF4500},
                            {u"Orchid", 0xFFDA70D6},
                            {u"PaleGoldenrod", 0xFFEEE8AA},
                            {u"PaleGreen", 0xFF98FB98},
                            {u"PaleTurquoise", 0xFFAFEEEE},
                            {u"PaleVioletRed", 0xFFDB7093},
                            {u"PapayaWhip", 0xFFFFEFD5},
                            {u"PeachPuff", 0xFFFFDAB9},
                            {u"Peru", 0xFFCD853F},
                            {u"Pink", 0xFFFFC0CB},
                            {u"Plum", 0xFFDDA0DD},
                            {u"PowderBlue", 0xFFB0E0E6},
                            {u"Purple", 0xFF800080},
                            {u"Red", 0xFFFF0000},
                            {u"RosyBrown", 0xFFBC8F8F},
                            {u"RoyalBlue", 0xFF4169E1},
                            {u"SaddleBrown", 0xFF8B4513},
                            {u"Salmon", 0xFFFA8072},
                            {u"SandyBrown", 0xFFF4A460},
                            {u"SeaGreen", 0xFF2E8B57},
                            {u"SeaShell", 0xFFFFF5EE},
                            {u"Sienna", 0xFFA0522D},
                            {u"Silver", 0xFFC0C0C0},
                            {u"SkyBlue", 0xFF87CEEB},
                            {u"SlateBlue", 0xFF6A5ACD},
                            {u"SlateGray", 0xFF708090},
                            {u"Snow", 0xFFFFFAFA},
                            {u"SpringGreen", 0xFF00FF7F},
                            {u"SteelBlue", 0xFF4682B4},
                            {u"Tan", 0xFFD2B48C},
                            {u"Teal", 0xFF008080},
                            {u"Thistle", 0xFFD8BFD8},
                            {u"Tomato", 0xFFFF6347},
                            {u"Transparent", 0x00FFFFFF},
                            {u"Turquoise", 0xFF40E0D0},
                            {u"Violet", 0xFFEE82EE},
                            {u"Wheat", 0xFFF5DEB3},
                            {u"White", 0xFFFFFFFF},
                            {u"WhiteSmoke", 0xFFF5F5F5},
                            {u"Yellow", 0xFFFFFF00},
                            {u"YellowGreen", 0xFF9ACD32}};

} // namespace

std::optional<uint32_t> Farbnamen::Versuche(std::u16string_view name) {
    // Finds the first row that does not sort before the name, which is the match only if there is
    // one. "Grey" stops at Honeydew, and the empty name stops at AliceBlue.
    const Farbe* farbe = std::lower_bound(std::begin(Farben), std::end(Farben), name,
                                          [](const Farbe& f, std::u16string_view n) {
                                              return Vergleiche(f.Name, n, GrossKlein::EgalAscii) < 0;
                                          });
    // A name behind YellowGreen, such as "zebra", leads to the end, where there is no row to read;
    // hence this test comes first.
    if (farbe == std::end(Farben) || !Gleich(farbe->Name, name, GrossKlein::EgalAscii))
        return std::nullopt;
    return farbe->Argb;
}

std::optional<uint32_t> Farbnamen::VersucheCss(std::u16string_view name) {
    // Hides the struct of the same name within this method. It serves both as the mask for the
    // colour bits and as the bound that tells opaque values from Transparent.
    constexpr uint32_t Farbe = 0xFFFFFF;
    // Known to CSS only. It is missing from the table, so neither Versuche nor Alle offers it. The
    // value is returned without alpha, like the others here.
    if (Gleich(name, u"rebeccapurple", GrossKlein::EgalAscii))
        return 0x663399;
    std::optional<uint32_t> argb;
    // The table knows "gray" alone, so the first "grey" is exchanged before the search:
    // "LightSlateGREY" becomes "LightSlategray" and gives 0x778899. Whatever surrounds it stays,
    // so "greyred" and "grey " are still unknown. Names of 20 characters or more skip the exchange
    // and stay without a result; the longest gray in the table, LightSlateGray, has 14.
    const size_t grey = Finde(name, u"grey", GrossKlein::EgalAscii);
    if (grey == name.npos)
        argb = Versuche(name);
    else if (name.size() < 20)
        argb =
            Versuche(std::u16string(name.substr(0, grey)) + u"gray" + std::u16string(name.substr(grey + 4)));
    // An opaque value is at least 0xFF000000 and passes; Transparent is exactly 0xFFFFFF and does
    // not. Black passes and becomes 0.
    return argb && *argb > Farbe ? std::optional(*argb & Farbe) : std::nullopt; // none is transparent
}

// The views point at the literals of the table and stay valid as long as the program runs. The
// list includes Transparent and both names of colours that have two.
std::vector<std::u16string_view> Farbnamen::Alle() {
    std::vector<std::u16string_view> namen;
    for (const Farbe& farbe : Farben)
        namen.push_back(farbe.Name);
    return namen;
}

std::optional<uint32_t> LiesHexfarbe(std::u16string_view text) {
    // With nine characters at most there are no more than eight digits, which just fill the 32
    // bits of zahl. Nothing is shifted out at the top.
    if (text.empty() || text[0] != u'#' || text.size() > 9)
        return std::nullopt;
    uint32_t zahl = 0;
    for (char16_t c : text.substr(1)) {
        // Sets the bit that turns "A" (0x41) into "a" (0x61). No other characters than the letters
        // A to F and a to f end up in the range tested below.
        char16_t klein = c | 0x20;
        if (c >= u'0' && c <= u'9')
            zahl = zahl << 4 | (c - u'0');
        else if (klein >= u'a' && klein <= u'f')
            zahl = zahl << 4 | (klein - u'a' + 10);
        else
            return std::nullopt;
    }
    // A single digit stands for two of them.
    uint32_t doppelt = 0;
    // Goes from the highest of four digits to the lowest; times 17 turns 0xA into 0xAA. "#1AF"
    // gives 0, 0x11, 0xAA and 0xFF, together 0x0011AAFF. The result counts only for the two short
    // forms; with six or eight digits it is left unused.
    for (int stelle = 3; stelle >= 0; stelle--)
        doppelt = doppelt << 8 | (zahl >> 4 * stelle & 15) * 17;
    // The length includes the "#", so 4 means three digits. Only now are wrong lengths sorted out:
    // a lone "#" or five digits pass the loop and end in the default.
    switch (text.size()) {
    case 4:
        // Without an alpha digit the colour is opaque: "#1AF" becomes 0xFF11AAFF.
        return doppelt | 0xFF000000;
    case 5:
        // Alpha is the first digit, unlike in CSS, where it comes last: "#81AF" gives 0x8811AAFF.
        return doppelt;
    case 7:
        return zahl | 0xFF000000;
    case 9:
        return zahl;
    default:
        return std::nullopt;
    }
}

} // namespace Tervan::Global
