/*
 * Orders and finds words by the rules of a culture, with the collators of ICU. OrdnungVon supplies
 * the collator, and comparison, search and sort keys build on it. Where there is none, comparison
 * falls back to the UTF-16 units and keys to the UTF-8 bytes.
 */
#include "basis/text/Kollation.h"

#include "basis/text/Text.h"

#include <map>

#include <unicode/ucol.h>
#include <unicode/usearch.h>

namespace Tervan {

namespace {

using Ordnung = std::unique_ptr<UCollator, decltype(&ucol_close)>;

/// Null when the library has no data; then the units decide.
const UCollator* OrdnungVon(const Kultur& kultur, bool mitZahlen = false) {
    // One cache per thread needs no lock. It goes by the address of the culture, not its name, so
    // a culture has to stay where it is while the thread uses it. A failed opening is kept as null
    // and not tried again.
    thread_local std::map<std::pair<const Kultur*, bool>, Ordnung> ordnungen;
    auto gefunden = ordnungen.find({&kultur, mitZahlen});
    if (gefunden == ordnungen.end()) {
        UErrorCode fehler = U_ZERO_ERROR;
        Ordnung neu(ucol_open(NachUtf8(kultur.Name).c_str(), &fehler), &ucol_close);
        if (neu && mitZahlen)
            ucol_setAttribute(neu.get(), UCOL_NUMERIC_COLLATION, UCOL_ON, &fehler);
        gefunden = ordnungen.emplace(std::pair(&kultur, mitZahlen), std::move(neu)).first;
    }
    return gefunden->second.get();
}

std::string Schluessel(std::u16string_view text, const UCollator* ordnung) {
    if (!ordnung)
        return NachUtf8(text);
    // A guess that spares a second call if it suffices. ICU returns the length needed even when
    // the buffer is too small; then the string grows to it and the key is written anew.
    std::string schluessel(text.size() * 4 + 16, '\0');
    auto schreibe = [&] {
        return ucol_getSortKey(ordnung, text.data(), static_cast<int32_t>(text.size()),
                               reinterpret_cast<uint8_t*>(schluessel.data()),
                               static_cast<int32_t>(schluessel.size()));
    };
    const auto laenge = static_cast<size_t>(schreibe());
    // Has to be settled before resize, which makes both lengths equal.
    const bool passte = laenge <= schluessel.size();
    schluessel.resize(laenge);
    if (!passte)
        schreibe();
    return schluessel;
}

} // namespace

int VergleicheWoerter(std::u16string_view a, std::u16string_view b, const Kultur& kultur) {
    const UCollator* ordnung = OrdnungVon(kultur);
    if (!ordnung)
        return a.compare(b);
    return ucol_strcoll(ordnung, a.data(), static_cast<int32_t>(a.size()), b.data(),
                        static_cast<int32_t>(b.size()));
}

bool EnthaeltWort(std::u16string_view text, std::u16string_view wort, const Kultur& kultur) {
    auto istAscii = [](std::u16string_view t) {
        return std::ranges::all_of(t, [](char16_t c) { return c < 0x80; });
    };
    // The cheap search comes first and also answers for an empty word, which is found at 0.
    if (Finde(text, wort, GrossKlein::Egal) != text.npos)
        return true;
    const UCollator* ordnung = OrdnungVon(kultur);
    if (!ordnung || text.empty() || wort.empty() || (istAscii(text) && istAscii(wort)))
        return false;
    // Lower case on both sides, because a collator tells cases apart by default. The search keeps
    // pointers into both strings, so they are declared before it and outlive it.
    const std::u16string wo = NachKlein(text), was = NachKlein(wort);
    UErrorCode fehler = U_ZERO_ERROR;
    const std::unique_ptr<UStringSearch, decltype(&usearch_close)> suche(
        usearch_openFromCollator(was.data(), static_cast<int32_t>(was.size()), wo.data(),
                                 static_cast<int32_t>(wo.size()), ordnung, nullptr, &fehler),
        &usearch_close);
    return suche && usearch_first(suche.get(), &fehler) != USEARCH_DONE && U_SUCCESS(fehler);
}

std::string Wortschluessel(std::u16string_view wort, const Kultur& kultur) {
    return Schluessel(wort, OrdnungVon(kultur));
}
std::string Namensschluessel(std::u16string_view name, const Kultur& kultur) {
    return Schluessel(name, OrdnungVon(kultur, true));
}

} // namespace Tervan
