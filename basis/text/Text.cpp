/*
 * Converts between UTF-8 and UTF-16 and compares, searches, trims and splits UTF-16 text. The
 * converters take runs of ASCII in blocks and single characters in between. Comparisons are
 * written once for a form, a type that gives the unit at an index as the comparison sees it, and
 * Mit chooses the form. A form maps unit to unit and never changes the length, on which comparing
 * and searching by index rely.
 */
#include "basis/text/Text.h"

#include "basis/text/Unicode.h"

#include <algorithm>
#include <cstdint>

namespace Tervan {

// UTF-8 ---------------------------------------------------------------------

namespace {

/// Appends the ASCII characters from `i` on: most texts are little else. False at the text's end.
template <typename Von, typename Nach>
bool NimmAscii(std::basic_string_view<Von> text, size_t& i, std::basic_string<Nach>& aus) {
    constexpr size_t block = 32;
    constexpr auto andere = static_cast<Von>(~0x7F);
    const size_t ab = i;
    // Gathers the bits of 32 units and tests them once, which needs no branch per unit. A block
    // with anything else in it is left to the loop below, which finds the exact place.
    for (; text.size() - i >= block; i += block) {
        Von alle = 0;
        for (size_t k = 0; k < block; k++)
            alle |= text[i + k];
        if (alle & andere)
            break;
    }
    while (i < text.size() && !(text[i] & andere))
        i++;
    const size_t bisher = aus.size();
    aus.resize(bisher + i - ab);
    std::copy(text.begin() + ab, text.begin() + i, aus.begin() + bisher);
    // True means that a unit beyond ASCII stands at `i`. The converters rely on this and have no
    // case for a single byte.
    return i < text.size();
}

} // namespace

std::string NachUtf8(std::u16string_view text) {
    std::string aus;
    aus.reserve(text.size());
    for (size_t i = 0; NimmAscii(text, i, aus);) {
        char32_t c = NimmSkalar(text, i);
        if (c < 0x800) {
            // For "ä", U+00E4, this gives C3, from C0 and the upper bits 3, and then A4, from 80
            // and the lower bits 24.
            aus += static_cast<char>(0xC0 | c >> 6);
            aus += static_cast<char>(0x80 | (c & 0x3F));
        } else if (c < 0x10000) {
            aus += static_cast<char>(0xE0 | c >> 12);
            aus += static_cast<char>(0x80 | (c >> 6 & 0x3F));
            aus += static_cast<char>(0x80 | (c & 0x3F));
        } else {
            aus += static_cast<char>(0xF0 | c >> 18);
            aus += static_cast<char>(0x80 | (c >> 12 & 0x3F));
            aus += static_cast<char>(0x80 | (c >> 6 & 0x3F));
            aus += static_cast<char>(0x80 | (c & 0x3F));
        }
    }
    return aus;
}

namespace {

/// The scalar value at `ort`, which moves behind it; nothing for an ill-formed part.
std::optional<char32_t> NimmUtf8(std::string_view text, size_t& ort) {
    uint8_t erstes = text[ort++];
    if (erstes < 0x80)
        return erstes;
    int folge = erstes >= 0xF0 ? 3 : erstes >= 0xE0 ? 2 : 1;
    // 80 to BF only continue a character, C0 and C1 could only begin overlong forms, and from F5
    // on everything lies beyond U+10FFFF.
    if (erstes < 0xC2 || erstes > 0xF4)
        return std::nullopt;
    // Keeps the payload of the first byte: five, four or three bits for one, two or three bytes to
    // follow.
    char32_t c = erstes & (0x3F >> folge);
    // The second byte's range excludes overlong forms, surrogates and what lies beyond U+10FFFF.
    uint8_t unten = erstes == 0xE0 ? 0xA0 : erstes == 0xF0 ? 0x90 : 0x80;
    uint8_t oben = erstes == 0xED ? 0x9F : erstes == 0xF4 ? 0x8F : 0xBF;
    for (; folge > 0; folge--) {
        // At the end of the text the 0 lies below any lower bound, so a cut-off character fails
        // like a wrong byte. The offending byte isn't consumed: C3 41 yields one ill-formed part
        // and then an A.
        uint8_t b = ort < text.size() ? text[ort] : 0;
        if (b < unten || b > oben)
            return std::nullopt;
        c = c << 6 | (b & 0x3F);
        unten = 0x80;
        oben = 0xBF;
        ort++;
    }
    return c;
}

} // namespace

std::u16string VonUtf8(std::string_view text) {
    std::u16string aus;
    aus.reserve(text.size());
    // One U+FFFD stands for each ill-formed part. The loop always moves on, since NimmUtf8
    // consumes at least the first byte.
    for (size_t i = 0; NimmAscii(text, i, aus);)
        HaengeSkalarAn(aus, NimmUtf8(text, i).value_or(0xFFFD));
    return aus;
}

std::optional<std::u16string> VonUtf8Streng(std::string_view text) {
    std::u16string aus;
    aus.reserve(text.size());
    for (size_t i = 0; NimmAscii(text, i, aus);) {
        auto c = NimmUtf8(text, i);
        if (!c)
            return std::nullopt;
        HaengeSkalarAn(aus, *c);
    }
    return aus;
}

// Comparison ----------------------------------------------------------------

namespace {

// The unit that stands at `i` once the text is written as the comparison sees it.

struct Genau {
    static char16_t Einheit(std::u16string_view text, size_t i) { return text[i]; }
};

struct GrossAscii {
    static char16_t Einheit(std::u16string_view text, size_t i) {
        char16_t c = text[i];
        return c >= u'a' && c <= u'z' ? c - 32 : c;
    }
};

template <char32_t (*Schreibung)(char32_t)>
char16_t EinheitNach(std::u16string_view text, size_t i) {
    if (!IstImPaar(text, i))
        return static_cast<char16_t>(Schreibung(text[i]));
    // The other case of a pair has the same first half.
    size_t paar = i - 1;
    // Only the lower ten bits of the other case are needed: U+10428 becomes U+10400, so the second
    // half DC28 turns into DC00.
    return static_cast<char16_t>(0xDC00 | (Schreibung(NimmSkalar(text, paar)) & 0x3FF));
}

struct Gross {
    static char16_t Einheit(std::u16string_view text, size_t i) {
        return text[i] < 0x80 ? GrossAscii::Einheit(text, i) : EinheitNach<NachGross>(text, i);
    }
};

struct Klein {
    static char16_t Einheit(std::u16string_view text, size_t i) { return EinheitNach<NachKlein>(text, i); }
};

// Passes the form as a type, so the choice is made once per call and not for each unit, and each
// form gets its own loop.
template <typename F>
auto Mit(GrossKlein schreibung, F&& arbeit) {
    switch (schreibung) {
    case GrossKlein::Egal:
        return arbeit(Gross{});
    case GrossKlein::EgalAscii:
        return arbeit(GrossAscii{});
    default:
        return arbeit(Genau{});
    }
}

// Goes by the length of `a` alone; callers must pass a `b` of the same length.
template <typename Form>
bool SindGleich(Form, std::u16string_view a, std::u16string_view b) {
    for (size_t i = 0; i < a.size(); i++)
        if (a[i] != b[i] && Form::Einheit(a, i) != Form::Einheit(b, i))
            return false;
    return true;
}

template <typename Form>
std::u16string Schreibe(Form, std::u16string_view text) {
    std::u16string aus(text);
    for (size_t i = 0; i < text.size(); i++)
        aus[i] = Form::Einheit(text, i);
    return aus;
}

} // namespace

bool Gleich(std::u16string_view a, std::u16string_view b, GrossKlein schreibung) {
    return a.size() == b.size() && Mit(schreibung, [&](auto form) { return SindGleich(form, a, b); });
}

int Vergleiche(std::u16string_view a, std::u16string_view b, GrossKlein schreibung) {
    return Mit(schreibung, [&]<typename Form>(Form) {
        // The first unit that differs in the chosen form decides, otherwise the length. Without
        // regard to case, letters count as capitals: "a" against "_" gives 65 - 95 and so comes
        // first.
        for (size_t i = 0; i < std::min(a.size(), b.size()); i++)
            if (int abstand = a[i] == b[i] ? 0 : Form::Einheit(a, i) - Form::Einheit(b, i))
                return abstand;
        return (a.size() > b.size()) - (a.size() < b.size());
    });
}

bool Beginnt(std::u16string_view text, std::u16string_view anfang, GrossKlein schreibung) {
    // A text that is too short yields a shorter piece, which Gleich refuses by its length.
    return Gleich(text.substr(0, anfang.size()), anfang, schreibung);
}

bool Endet(std::u16string_view text, std::u16string_view ende, GrossKlein schreibung) {
    // The length is tested first because the subtraction would wrap around.
    return text.size() >= ende.size() && Gleich(text.substr(text.size() - ende.size()), ende, schreibung);
}

size_t Finde(std::u16string_view text, std::u16string_view gesucht, GrossKlein schreibung, size_t ab) {
    if (schreibung == GrossKlein::Zaehlt || gesucht.empty())
        return text.find(gesucht, ab);
    return Mit(schreibung, [&](auto form) {
        // Worked out once; comparing it first rules out most places before a whole window is
        // compared.
        char16_t erste = form.Einheit(gesucht, 0);
        for (size_t i = ab; i + gesucht.size() <= text.size(); i++)
            if (form.Einheit(text, i) == erste && SindGleich(form, text.substr(i, gesucht.size()), gesucht))
                return i;
        return std::u16string_view::npos;
    });
}

size_t FindeLetztes(std::u16string_view text, std::u16string_view gesucht, GrossKlein schreibung) {
    // A longer search text must not reach the loop, where the difference of the lengths would
    // wrap; rfind answers npos for it.
    if (schreibung == GrossKlein::Zaehlt || gesucht.empty() || gesucht.size() > text.size())
        return text.rfind(gesucht);
    return Mit(schreibung, [&](auto form) {
        // The test precedes the decrement, so the unsigned index reaches 0 and stops. With lengths
        // 5 and 2 it tries 3, 2, 1 and 0.
        for (size_t i = text.size() - gesucht.size() + 1; i-- > 0;)
            if (SindGleich(form, text.substr(i, gesucht.size()), gesucht))
                return i;
        return std::u16string_view::npos;
    });
}

size_t SchreibungEgal::operator()(std::u16string_view text) const {
    uint64_t summe = 14695981039346656037u;
    // Hashes the same form that GrossKlein::Egal compares, so texts equal under it get equal
    // hashes.
    for (size_t i = 0; i < text.size(); i++)
        summe = (summe ^ Gross::Einheit(text, i)) * 1099511628211u;
    return summe ^ summe >> 32;
}

std::u16string NachGross(std::u16string_view text) { return Schreibe(Gross{}, text); }
std::u16string NachKlein(std::u16string_view text) { return Schreibe(Klein{}, text); }

// Trimming and splitting ----------------------------------------------------

std::u16string_view Trimme(std::u16string_view text) {
    while (!text.empty() && IstWhiteSpace(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && IstWhiteSpace(text.back()))
        text.remove_suffix(1);
    return text;
}

std::vector<std::u16string_view> Teile(std::u16string_view text, char16_t trenner) {
    std::vector<std::u16string_view> teile;
    size_t anfang = 0;
    // Each separator closes a part, even an empty one, and the rest follows behind the loop.
    // "a,,b" gives three parts, an empty text one empty part.
    for (size_t ende; (ende = text.find(trenner, anfang)) != text.npos; anfang = ende + 1)
        teile.push_back(text.substr(anfang, ende - anfang));
    teile.push_back(text.substr(anfang));
    return teile;
}

// Surrogate pairs -----------------------------------------------------------

void HaengeSkalarAn(std::u16string& text, char32_t skalar) {
    if (skalar >= 0x10000 && skalar < 0x110000) {
        // D7C0 is D800 less the 40 that 10000 leaves after the shift. For U+1F600 the halves are
        // D7C0 + 7D = D83D and DC00 + 200 = DE00.
        text += static_cast<char16_t>(0xD7C0 + (skalar >> 10));
        text += static_cast<char16_t>(0xDC00 + (skalar & 0x3FF));
    } else {
        // The mask catches D800 to DFFF. Such halves and values beyond U+10FFFF become U+FFFD, so
        // no lone surrogate is appended.
        text +=
            skalar >= 0x110000 || (skalar & 0xFFFFF800) == 0xD800 ? u'\xFFFD' : static_cast<char16_t>(skalar);
    }
}

} // namespace Tervan
