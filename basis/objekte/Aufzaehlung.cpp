/*
 * Turns enumeration values into member names and back. Both directions split the comma-separated
 * names afresh and rely on the i-th name belonging to the i-th value. A number that Text writes
 * for lack of a fitting name is not read back by Lies.
 */
#include "basis/objekte/Aufzaehlung.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>

namespace Tervan {

namespace {

std::vector<std::u16string_view> Glieder(std::u16string_view text) {
    auto teile = Teile(text, u',');
    for (auto& teil : teile)
        teil = Trimme(teil);
    return teile;
}

} // namespace

std::u16string Aufzaehlung::Text(int64_t wert) const {
    const auto namen = Glieder(Namen);
    for (size_t i = 0; i < Werte.size(); i++)
        if (Werte[i] == wert)
            return std::u16string(namen[i]);
    if (!Flaggen)
        return ZahlText(wert);

    // Combined members come later in the list and cover several flags: they are taken first.
    std::u16string text;
    int64_t rest = wert;
    // With values 1, 2, 4, 3 and wert 7, 3 is taken first and leaves 4, then 4 leaves 0.
    // Prepending restores the declared order. Zero members are skipped, as they would fit every
    // value.
    for (size_t i = Werte.size(); i-- > 0;)
        if (Werte[i] != 0 && (rest & Werte[i]) == Werte[i]) {
            rest &= ~Werte[i];
            text = text.empty() ? std::u16string(namen[i]) : std::u16string(namen[i]) + u", " + text;
        }
    return rest == 0 && !text.empty() ? text : ZahlText(wert);
}

std::optional<int64_t> Aufzaehlung::Lies(std::u16string_view text) const {
    const auto namen = Glieder(Namen), gesucht = Glieder(text);
    if (gesucht.size() > 1 && !Flaggen)
        return std::nullopt;
    int64_t wert = 0;
    for (std::u16string_view teil : gesucht) {
        auto name = std::find_if(namen.begin(), namen.end(), [&](std::u16string_view n) {
            return Gleich(n, teil, GrossKlein::EgalAscii);
        });
        if (name == namen.end())
            return std::nullopt;
        // A plain enumeration gets here once, so the OR yields the value itself.
        wert |= Werte[name - namen.begin()];
    }
    return wert;
}

} // namespace Tervan
