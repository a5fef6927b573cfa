/*
 * Converts between UTF-16 units and characters, and finds words and differences in characters. The
 * constructor notes where each surrogate pair begins, in rising order, and both conversions search
 * that list by halving instead of walking the text. The other methods go through these two, so
 * they never cut a pair.
 */
#include "plattform/barriere/Bustext.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <algorithm>
#include <ranges>

namespace Tervan::Barriere {

Bustext::Bustext(std::u16string inhalt) : inhalt_(std::move(inhalt)) {
    for (size_t i = 1; i < inhalt_.size(); i++)
        if (IstImPaar(inhalt_, i))
            paare_.push_back(int32_t(i) - 1);
}

// Takes off one for each pair that begins before the unit. In "a😀b" unit 3 gives 3 - 1 = 2; unit
// 2, inside the pair, gives 1 like its beginning.
int32_t Bustext::Zeichen(int32_t einheit) const {
    einheit = std::clamp(einheit, 0, int32_t(inhalt_.size()));
    return einheit - int32_t(std::ranges::lower_bound(paare_, einheit) - paare_.begin());
}

// Pair i begins at character paare_[i] - i, which rises with i and so allows the search. With
// pairs at units 1, 4 and 6, they are characters 1, 3 and 4; character 4 has two before it and is
// unit 6.
int32_t Bustext::Einheit(int32_t zeichen) const {
    zeichen = std::clamp(zeichen, 0, Anzahl());
    const auto paare = std::views::iota(0, int32_t(paare_.size()));
    auto liegtDavor = [&](int32_t i) { return paare_[size_t(i)] - i < zeichen; };
    return zeichen + int32_t(std::ranges::partition_point(paare, liegtDavor) - paare.begin());
}

std::string Bustext::Teil(int32_t von, int32_t bis) const {
    const int32_t anfang = Einheit(von);
    return NachUtf8(
        std::u16string_view(inhalt_).substr(size_t(anfang), size_t(std::max(Einheit(bis), anfang) - anfang)));
}

auto Bustext::WortBei(int32_t zeichen) const -> Spanne {
    constexpr int32_t Reichweite = 1'000; // data can be one word without end
    const int32_t anzahl = Anzahl();
    auto zeichenBei = [&](int32_t z) {
        size_t ort = size_t(Einheit(z));
        // Both ends of the text act as line breaks, so the steps below need no special case there.
        return z >= 0 && z < anzahl ? NimmSkalar(inhalt_, ort) : U'\n';
    };
    auto istWort = [](char32_t c) { return c == U'_' || IstBuchstabe(c) || IstZiffer(c); };
    auto beginnt = [&](int32_t z) {
        const char32_t davor = zeichenBei(z - 1);
        return davor == U'\n' || (istWort(zeichenBei(z)) && !istWort(davor));
    };
    const int32_t hier = std::clamp(zeichen, 0, anzahl);
    int32_t von = hier, bis = std::min(hier + 1, anzahl);
    while (von > std::max(0, hier - Reichweite) && !beginnt(von))
        von--;
    while (bis < std::min(anzahl, hier + Reichweite) && !beginnt(bis))
        bis++;
    return {von, bis};
}

auto Bustext::Nach(const Bustext& neuer) const -> Wechsel {
    const std::u16string &a = inhalt_, &b = neuer.inhalt_;
    size_t vorn = size_t(std::ranges::mismatch(a, b).in1 - a.begin());
    // Two different characters can share their first half; the start then moves back to take in
    // the whole pair. The end below does the same for equal second halves.
    vorn -= IstImPaar(a, vorn) || IstImPaar(b, vorn);
    // Keeps the common end from overlapping the common beginning: "aaa" to "aa" has 2 in front,
    // leaving 0 for the end.
    const size_t hoechstens = std::min(a.size(), b.size()) - vorn;
    size_t hinten = 0;
    while (hinten < hoechstens && a[a.size() - 1 - hinten] == b[b.size() - 1 - hinten])
        hinten++;
    hinten -= hinten > 0 && (IstImPaar(a, a.size() - hinten) || IstImPaar(b, b.size() - hinten));
    auto in = [&](const Bustext& t) {
        return Spanne{t.Zeichen(int32_t(vorn)), t.Zeichen(int32_t(t.inhalt_.size() - hinten))};
    };
    return {in(*this), in(neuer)};
}

} // namespace Tervan::Barriere
