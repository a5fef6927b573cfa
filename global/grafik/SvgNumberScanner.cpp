/*
 * Reads numbers from SVG text without needing separators between them. NimmZahl first finds where
 * the number ends while gathering its digits, then either divides two exact values or hands the
 * passage to the general LiesZahl. The scanner adds the skipping of separators and turns infinite
 * or absent numbers into exceptions. The position moves only when a number was found.
 */
#include "global/grafik/SvgNumberScanner.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::Global::Grafik {

namespace {

constexpr bool IstZiffer(std::u16string_view text, size_t ort) {
    return ort < text.size() && text[ort] >= u'0' && text[ort] <= u'9';
}

constexpr bool IstVorzeichen(std::u16string_view text, size_t ort) {
    return ort < text.size() && (text[ort] == u'+' || text[ort] == u'-');
}

/// Passes digits, adds them to `wert` and tells how many there were.
size_t LiesZiffern(std::u16string_view text, size_t& ort, uint64_t& wert) {
    const size_t anfang = ort;
    // Long runs of digits wrap around in `wert`. NimmZahl uses the value only for up to 18 digits,
    // which always fit.
    for (; IstZiffer(text, ort); ort++)
        wert = wert * 10 + (text[ort] - u'0');
    return ort - anfang;
}

/// An "e" without digits behind it is none.
bool UeberspringeExponent(std::u16string_view text, size_t& ort) {
    if (ort == text.size() || (text[ort] != u'e' && text[ort] != u'E'))
        return false;
    // The sign test counts as 0 or 1, so this is the place of the first digit with or without a
    // sign.
    const size_t ziffern = ort + 1 + IstVorzeichen(text, ort + 1);
    if (!IstZiffer(text, ziffern))
        return false;
    uint64_t wert = 0;
    // Sets `ort` to the first digit and lets LiesZiffern move it on; the value itself is dropped,
    // since LiesZahl reads the exponent again from the text.
    LiesZiffern(text, ort = ziffern, wert);
    return true;
}

} // namespace

std::optional<double> NimmZahl(std::u16string_view text, size_t& ort) {
    const size_t anfang = ort;
    size_t ende = anfang + IstVorzeichen(text, anfang);
    uint64_t wert = 0; // all digits, as one whole number
    const size_t ganze = LiesZiffern(text, ende, wert);
    size_t stellen = 0;
    if (ende < text.size() && text[ende] == u'.') {
        ende++;
        stellen = LiesZiffern(text, ende, wert);
    }
    // A sign or a point alone is no number, but "5." and ".5" are. `ort` has not been touched yet.
    if (ganze + stellen == 0)
        return std::nullopt;
    const bool hatExponent = UeberspringeExponent(text, ende);
    ort = ende;

    // Where both are exact, their quotient is the nearest number.
    constexpr double Zehner[] = {1,    1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8, 1e9,
                                 1e10, 1e11, 1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18};
    // A double holds whole numbers exactly up to 2 to the 53rd. "-1.25" arrives here as 125 with
    // two places: 125 / 100, then the sign.
    if (!hatExponent && ganze + stellen < std::size(Zehner) && wert <= uint64_t{1} << 53) {
        const double zahl = static_cast<double>(wert) / Zehner[stellen];
        return text[anfang] == u'-' ? -zahl : zahl;
    }
    return LiesZahl(text.substr(anfang, ende - anfang), Kultur::Invariant());
}

std::optional<double> SvgNumberScanner::TryReadNumber() {
    SkipSeparators();
    // Taken after the separators, so that the message quotes the number only.
    const size_t anfang = ort_;
    auto zahl = NimmZahl(text_, ort_);
    if (zahl && !std::isfinite(*zahl))
        throw InvalidDataException(
            Verbinde(u"SVG: '", text_.substr(anfang, ort_ - anfang), u"' ist keine brauchbare Zahl."));
    return zahl;
}

double SvgNumberScanner::ReadNumberOrThrow(std::u16string_view what) {
    if (auto zahl = TryReadNumber())
        return *zahl;
    throw InvalidDataException(Verbinde(u"SVG: in '", what, u"' fehlt eine Zahl."));
}

} // namespace Tervan::Global::Grafik
