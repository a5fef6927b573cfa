/*
 * Turns UTF-16 text into characters that have a one-byte code, and tells which ones do. TryEncode
 * decides for a single character, and the other two methods rely on its answer. Substitute keeps
 * what can be encoded and looks up the rest in a table of likenesses.
 */
#include "global/fonts/WinAnsiEncoding.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <iterator>

namespace Tervan::Global::Fonts {

namespace {

/// The codes from 128 to 159; 0 where there is none.
constexpr char16_t Mittlere[] = {
    0x20AC, 0,      0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0,      0x017D, 0,      0,      0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0,      0x017E, 0x0178,
};

// The replacements are themselves encodable, so text from Substitute passes IsRepresentable. An
// empty one makes the character vanish.
constexpr struct {
    std::u32string_view Zeichen;
    const char16_t* Ersatz;
} Aehnliche[] = {
    {U"\u2002\u2003\u2009\u200A\u202F", u" "},
    {U"\u200B\u200C\u200D\uFEFF", u""},
    {U"\u2010\u2011\u2012\u2015\u2212", u"-"},
    {U"\u2032", u"'"},
    {U"\u2033", u"\""},
    {U"\u2190\u27F5", u"<-"},
    {U"\u2191", u"^"},
    {U"\u2192\u2794\u279C\u27F6", u"->"},
    {U"\u2193\u2611\u2713\u2714", u"v"},
    {U"\u2194", u"<->"},
    {U"\u21D0\u2264", u"<="},
    {U"\u21D2\u27F9", u"=>"},
    {U"\u2219\u25CF", u"\u2022"},
    {U"\u223C\u2243\u2248", u"~"},
    {U"\u2260", u"!="},
    {U"\u2265", u">="},
    {U"\u23F8", u"||"},
    {U"\u25CB\u25D0\u25D1\u25D4\u25D5\u25E6\u25EF", u"o"},
    {U"\u2605\u2606", u"*"},
    {U"\u2612\u2715\u2716\u2717\u2718", u"x"},
};

} // namespace

std::optional<uint8_t> WinAnsiEncoding::TryEncode(char16_t zeichen) {
    // In these two ranges the code equals the character's number.
    if (zeichen < 128 || (zeichen >= 160 && zeichen <= 255))
        return static_cast<uint8_t>(zeichen);
    // The zeros that mark gaps can't be hit, because small characters have already returned above.
    auto* stelle = std::find(std::begin(Mittlere), std::end(Mittlere), zeichen);
    if (stelle == std::end(Mittlere))
        return {};
    // The euro sign at place 0 gets 128, the trade mark sign at place 25 gets 153.
    return static_cast<uint8_t>(128 + (stelle - Mittlere));
}

bool WinAnsiEncoding::IsRepresentable(std::u16string_view text) {
    return std::all_of(text.begin(), text.end(), [](char16_t c) { return TryEncode(c).has_value(); });
}

std::u16string WinAnsiEncoding::Substitute(std::u16string_view text) {
    std::u16string neu;
    for (size_t ort = 0; ort < text.size();) {
        // NimmSkalar moves `ort` on, so the loop has no step of its own. A surrogate pair comes
        // out as one character and yields one "?" at most.
        char32_t zeichen = NimmSkalar(text, ort);
        // The range must be checked before the cast, or U+10041 would shrink to "A".
        if (zeichen <= 0xFFFF && TryEncode(static_cast<char16_t>(zeichen))) {
            neu += static_cast<char16_t>(zeichen);
            continue;
        }
        auto* aehnlich = std::find_if(std::begin(Aehnliche), std::end(Aehnliche), [&](auto& eintrag) {
            return eintrag.Zeichen.find(zeichen) != std::u32string_view::npos;
        });
        neu += aehnlich != std::end(Aehnliche) ? aehnlich->Ersatz : u"?";
    }
    return neu;
}

} // namespace Tervan::Global::Fonts
