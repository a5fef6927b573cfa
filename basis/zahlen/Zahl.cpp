/*
 * Turns numbers into text and text into numbers, through to_chars and from_chars, which know no
 * culture. The separator and the sign for infinity are exchanged on the way, and signs are handled
 * here. Floating-point values get the shortest digits that read back as the same value. Reading
 * gives nothing for malformed text; a floating-point number out of range becomes infinity or zero,
 * while a whole number that is too large gives nothing.
 */
#include "basis/zahlen/Zahl.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Tervan {

// To text -------------------------------------------------------------------

namespace {

/// Whether to_chars' "1.2345678901234567e+16" has a digit for each place before the point.
bool IstAusgefuellt(std::string_view zeichen) {
    // For "1.2345678901234567e+16" e is 18 and hoch 16: 17 digits for 17 places, so it is filled.
    // For "1e+16" e is 1, and zeros would have to be made up.
    size_t e = zeichen.find('e');
    int hoch = 0;
    // Skips "e+", since from_chars takes no plus. The caller asks only for large amounts, so no
    // minus can stand there.
    std::from_chars(zeichen.begin() + e + 2, zeichen.end(), hoch);
    return hoch + 2 <= static_cast<int>(e);
}

template <typename F>
void HaengeGleitzahlAn(std::u16string& text, F wert, const Kultur& kultur) {
    if (std::isnan(wert)) {
        text += u"NaN";
        return;
    }
    // signbit also finds the minus of -0, which a comparison with 0 would miss.
    if (std::signbit(wert))
        text += u'-';
    if (std::isinf(wert)) {
        text += kultur.Unendlich;
        return;
    }

    F betrag = std::abs(wert);
    char puffer[40];
    auto schreibe = [&](std::chars_format form) {
        return std::string_view(puffer, std::to_chars(puffer, std::end(puffer), betrag, form).ptr);
    };
    constexpr F gross = std::is_same_v<F, float> ? 1e7 : 1e15;
    bool ohneExponent = betrag == 0 || (betrag >= F(1e-4) && betrag < gross);
    std::string_view zeichen =
        schreibe(ohneExponent ? std::chars_format::fixed : std::chars_format::scientific);
    // 1234567890123456 is written in full although it is above 1e15, because its digits are all
    // known; 2e15 becomes 2E+15.
    if (betrag >= gross && IstAusgefuellt(zeichen))
        zeichen = schreibe(std::chars_format::fixed);
    for (char c : zeichen)
        if (c == '.')
            text += kultur.Dezimal;
        else
            text += c == 'e' ? u'E' : static_cast<char16_t>(c);
}

template <typename I>
std::u16string Ziffern(I wert, int stellen = 0, int basis = 10) {
    char puffer[24];
    std::string_view ziffern(puffer, std::to_chars(puffer, std::end(puffer), wert, basis).ptr);
    // Pads with zeros but cuts nothing. With more digits than stellen the unsigned difference
    // wraps and turns negative as an int, so max gives 0.
    std::u16string text(std::max<int>(stellen - ziffern.size(), 0), u'0');
    return text.append(ziffern.begin(), ziffern.end());
}

} // namespace

void HaengeZahlAn(std::u16string& text, double wert, const Kultur& kultur) {
    HaengeGleitzahlAn(text, wert, kultur);
}
void HaengeZahlAn(std::u16string& text, float wert, const Kultur& kultur) {
    HaengeGleitzahlAn(text, wert, kultur);
}

std::u16string ZahlText(double wert, const Kultur& kultur) {
    std::u16string text;
    HaengeZahlAn(text, wert, kultur);
    return text;
}
std::u16string ZahlText(float wert, const Kultur& kultur) {
    std::u16string text;
    HaengeZahlAn(text, wert, kultur);
    return text;
}

std::u16string ZahlText(int64_t wert) { return Ziffern(wert); }
std::u16string ZahlText(uint64_t wert) { return Ziffern(wert); }

std::u16string DezimalText(uint64_t wert, int stellen) { return Ziffern(wert, stellen); }
// to_chars writes hex digits in lower case.
std::u16string HexText(uint64_t wert, int stellen) { return NachGross(Ziffern(wert, stellen, 16)); }

// From text -----------------------------------------------------------------

namespace {

/// Whether a number that fits no floating-point type is too large rather than too small.
bool IstZuGross(std::string_view zahl) {
    // Without an exponent e is the end of the text, and hoch stays 0.
    size_t e = std::min(zahl.find_first_of("eE"), zahl.size());
    int64_t hoch = 0;
    std::string_view exponent = zahl.substr(std::min(e + 1, zahl.size()));
    if (exponent.starts_with('+'))
        exponent.remove_prefix(1);
    // An exponent too long even for int64_t decides by its sign alone.
    if (std::from_chars(exponent.begin(), exponent.end(), hoch).ec == std::errc::result_out_of_range)
        return exponent[0] != '-';
    auto punkt = static_cast<int64_t>(std::min(zahl.find('.'), e));
    auto erste = static_cast<int64_t>(zahl.find_first_of("123456789"));
    // Weighs the exponent against the place of the first digit that isn't 0. "0.001e400" gives 400
    // + 1 - 4, too large; "123e-400" gives -400 + 3 - 0, too small.
    return hoch + punkt - erste > 0;
}

/// Takes a sign off the front; whether it was a minus.
bool NimmVorzeichen(std::u16string_view& text) {
    bool minus = text.starts_with(u'-');
    if (minus || text.starts_with(u'+'))
        text.remove_prefix(1);
    return minus;
}

} // namespace

template <std::floating_point F>
std::optional<F> LiesZahl(std::u16string_view text, const Kultur& kultur) {
    text = Trimme(text);
    bool minus = NimmVorzeichen(text);
    std::string zahl;
    while (!text.empty()) {
        bool komma = text.starts_with(kultur.Dezimal);
        char16_t c = text[0];
        // Exponent letters and signs may not come first, so "--5" fails here. Misplaced ones
        // further on, as in "1-2", make from_chars stop early. A group separator isn't accepted,
        // nor are words such as "inf".
        if (!komma && !(c >= u'0' && c <= u'9') &&
            (zahl.empty() || (c != u'e' && c != u'E' && c != u'-' && c != u'+')))
            return std::nullopt;
        zahl += komma ? '.' : static_cast<char>(c);
        text.remove_prefix(komma ? kultur.Dezimal.size() : 1);
    }
    F wert = 0;
    auto [ende, fehler] = std::from_chars(zahl.data(), zahl.data() + zahl.size(), wert);
    // A number followed by leftovers counts as no number.
    if (fehler == std::errc::invalid_argument || ende != zahl.data() + zahl.size())
        return std::nullopt;
    // from_chars leaves wert alone when out of range, so the result is chosen here.
    if (fehler == std::errc::result_out_of_range)
        wert = IstZuGross(zahl) ? std::numeric_limits<F>::infinity() : 0;
    // The sign comes last, so "-0" keeps its minus and a huge negative number becomes minus
    // infinity.
    return minus ? -wert : wert;
}
// The template's body is in this file, so these two types are made here for other files to link
// to.
template std::optional<double> LiesZahl(std::u16string_view, const Kultur&);
template std::optional<float> LiesZahl(std::u16string_view, const Kultur&);

// Gives minus and amount apart, so the full range of uint64_t fits and the caller can apply the
// limits of its own type.
std::optional<std::pair<bool, uint64_t>> LiesBetrag(std::u16string_view text) {
    text = Trimme(text);
    bool minus = NimmVorzeichen(text);
    uint64_t betrag = 0;
    if (text.empty())
        return std::nullopt;
    for (char16_t c : text) {
        uint64_t ziffer = c - u'0';
        // Tests before multiplying. After 1844674407370955161 a 5 still fits, giving the largest
        // uint64_t; a 6 lowers the bound to …160 and is refused.
        if (c < u'0' || c > u'9' || betrag > (std::numeric_limits<uint64_t>::max() - ziffer) / 10)
            return std::nullopt;
        betrag = betrag * 10 + ziffer;
    }
    return std::pair(minus, betrag);
}

} // namespace Tervan
