/*
 * Works out how far a number of a variable font moves at given axis coordinates. The constructor
 * checks the format and keeps the position of the region list and the counts; the deltas
 * themselves stay in the bytes. Delta finds one row and adds up its deltas, each weighted by
 * SupportScalar, while Scalars returns the weights of a whole list. The object holds a span and no
 * copy, so the font's bytes must outlive it.
 */
#include "global/fonts/ItemVariationStore.h"

#include "basis/zahlen/Zahl.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/Festkomma.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::S16;
using BigEndian::S32;
using BigEndian::S8;
using BigEndian::U16;
using BigEndian::U32;
using BigEndian::U8;

ItemVariationStore::ItemVariationStore(std::span<const uint8_t> daten, size_t ort, size_t karte,
                                       const char16_t* meldung)
    : daten_(daten), ort_(ort), karte_(karte) {
    if (int format = U16(daten, ort); format != 1)
        throw InvalidDataException(meldung + ZahlText(format) + u".");
    dataCount_ = U16(daten, ort + 6);
    regionen_ = ort + U32(daten, ort + 2);
    axisCount_ = U16(daten, regionen_);
    regionCount_ = U16(daten, regionen_ + 2);
}

double ItemVariationStore::Delta(uint32_t index, std::span<const double> koordinaten,
                                 Arbeitsvorrat& vorrat) const {
    if (index == NoVariation)
        return 0;
    size_t aussen = index >> 16;
    size_t innen = index & 0xFFFF;
    // With a map, the whole index counts and its two halves are not used. An index past the end
    // takes the last entry: of 10 entries, index 12 reads entry 9.
    if (karte_ != 0) {
        bool lang = U8(daten_, karte_) != 0;
        int form = U8(daten_, karte_ + 1);
        size_t anzahl = lang ? U32(daten_, karte_ + 2) : U16(daten_, karte_ + 2);
        if (anzahl == 0)
            return 0;
        // Bits 4 and 5 of `form` give the bytes per entry less one, the low four bits the width of
        // the inner index less one. With 0x11 an entry has 2 bytes and 2 inner bits, so 0x0007
        // means list 1, row 3.
        size_t breite = size_t(form >> 4 & 3) + 1;
        size_t stelle = karte_ + (lang ? 6 : 4) + breite * std::min<size_t>(index, anzahl - 1);
        size_t eintrag = 0;
        for (uint8_t byte : Ausschnitt(daten_, stelle, breite))
            eintrag = eintrag << 8 | byte;
        int bits = (form & 15) + 1;
        aussen = eintrag >> bits;
        innen = eintrag & ((size_t{1} << bits) - 1);
    }
    // DatenOrt does not check its argument, so this must come first.
    if (aussen >= dataCount_)
        return 0;

    size_t liste = DatenOrt(aussen);
    if (innen >= U16(daten_, liste))
        return 0;
    bool lang = U16(daten_, liste + 2) & 0x8000;
    size_t spalten = U16(daten_, liste + 4);
    size_t breite = std::min<size_t>(U16(daten_, liste + 2) & 0x7FFF, spalten);
    size_t schmal = lang ? 2 : 1;
    // Each row starts with its wide deltas, and a wide one takes twice the bytes of a narrow one.
    // With 3 columns, 1 of them wide, and `lang` unset, a row has 1 * (3 + 1) = 4 bytes.
    size_t stelle = liste + 6 + 2 * spalten + innen * schmal * (spalten + breite);
    vorrat.Nimm(spalten * (axisCount_ + 1));
    double summe = 0;
    for (size_t k = 0; k < spalten; k++) {
        bool weit = k < breite;
        int64_t delta = weit ? (lang ? S32(daten_, stelle) : S16(daten_, stelle))
                             : (lang ? S16(daten_, stelle) : S8(daten_, stelle));
        stelle += weit ? 2 * schmal : schmal;
        summe += SupportScalar(U16(daten_, liste + 6 + 2 * k), koordinaten) * static_cast<double>(delta);
    }
    return summe;
}

std::vector<double> ItemVariationStore::Scalars(size_t liste, std::span<const double> koordinaten,
                                                Arbeitsvorrat& vorrat) const {
    if (liste >= dataCount_)
        return {};
    size_t ort = DatenOrt(liste);
    auto regionen = Ausschnitt(daten_, ort + 6, 2 * size_t{U16(daten_, ort + 4)});
    vorrat.Nimm(regionen.size() / 2 * (axisCount_ + 1));
    std::vector<double> faktoren;
    for (size_t i = 0; i < regionen.size(); i += 2)
        faktoren.push_back(SupportScalar(U16(regionen, i), koordinaten));
    return faktoren;
}

double ItemVariationStore::SupportScalar(size_t region, std::span<const double> koordinaten) const {
    if (region >= regionCount_)
        return 0;
    double faktor = 1;
    for (size_t i = 0; i < axisCount_; i++) {
        size_t tripel = regionen_ + 4 + 6 * (region * axisCount_ + i);
        double anfang = F2Dot14(daten_, tripel);
        double gipfel = F2Dot14(daten_, tripel + 2);
        double ende = F2Dot14(daten_, tripel + 4);
        double hier = i < koordinaten.size() ? koordinaten[i] : 0;
        bool gueltig = anfang <= gipfel && gipfel <= ende && !(anfang < 0 && ende > 0);
        // Such an axis leaves the factor alone. The test for the peak must precede the one for the
        // borders, or a region whose start or end is its peak would give 0 there.
        if (gipfel == 0 || !gueltig || hier == gipfel)
            continue;
        if (hier <= anfang || hier >= ende)
            return 0;
        // Rises from start to peak and falls from there to the end: for (0, 0.5, 1), both 0.25 and
        // 0.75 give 0.5. Neither divisor can be 0, as `hier` lies strictly between a border and
        // the peak.
        faktor *= hier < gipfel ? (hier - anfang) / (gipfel - anfang) : (ende - hier) / (ende - gipfel);
    }
    return faktor;
}

} // namespace Tervan::Global::Fonts
