/*
 * Compares texts and makes sort keys with the ICU collator of a culture. Both functions take the
 * collator from OrdnungVon and fall back to the order of the UTF-16 units under the same
 * condition, so that comparisons and keys agree.
 */
#include "basis/Kollation.h"

#include "basis/Text.h"

#include <map>

#include <unicode/ucol.h>

namespace Tervan {

namespace {

using Ordnung = std::unique_ptr<UCollator, decltype(&ucol_close)>;

/// Null when the library has no data; then the units decide.
const UCollator* OrdnungVon(const Kultur& kultur) {
    // One map per thread needs no lock. The key is the address, so a Kultur must stay where it is.
    // A failed opening is kept as null too and not tried again.
    thread_local std::map<const Kultur*, Ordnung> ordnungen;
    auto gefunden = ordnungen.find(&kultur);
    if (gefunden == ordnungen.end()) {
        UErrorCode fehler = U_ZERO_ERROR;
        Ordnung neu(ucol_open(NachUtf8(kultur.Name).c_str(), &fehler), &ucol_close);
        gefunden = ordnungen.emplace(&kultur, std::move(neu)).first;
    }
    return gefunden->second.get();
}

} // namespace

int VergleicheWoerter(std::u16string_view a, std::u16string_view b, const Kultur& kultur) {
    const UCollator* ordnung = OrdnungVon(kultur);
    if (!ordnung)
        return a.compare(b);
    return ucol_strcoll(ordnung, a.data(), static_cast<int32_t>(a.size()), b.data(),
                        static_cast<int32_t>(b.size()));
}

void HaengeWortschluesselAn(std::string& ziel, std::u16string_view text, const Kultur& kultur) {
    const UCollator* ordnung = OrdnungVon(kultur);
    if (!ordnung) {
        // High byte first: std::string compares bytes as unsigned, which then gives the order of
        // the units.
        for (char16_t c : text)
            (ziel += static_cast<char>(c >> 8)) += static_cast<char>(c);
        return;
    }
    // What already stands in ziel is kept; the key begins behind it.
    const size_t anfang = ziel.size();
    auto schreibe = [&](size_t platz) {
        ziel.resize(anfang + platz);
        return static_cast<size_t>(ucol_getSortKey(ordnung, text.data(), static_cast<int32_t>(text.size()),
                                                   reinterpret_cast<uint8_t*>(ziel.data() + anfang),
                                                   static_cast<int32_t>(platz)));
    };
    const size_t platz = 3 * text.size() + 16, laenge = schreibe(platz); // enough for most
    // ICU returns the length it needs even if the buffer was too small, so a second call is
    // enough.
    if (laenge > platz)
        schreibe(laenge);
    ziel.resize(anfang + laenge - 1); // without the zero at the end
}

} // namespace Tervan
