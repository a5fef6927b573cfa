/*
 * Turns enumeration values into names and names back into values. Namen, a list separated by
 * commas, and Werte run in parallel: the name at position i belongs to Werte[i], so both need the
 * same order and length. Both directions split their lists with FuerTeile.
 */
#include "basis/Aufzaehlung.h"

#include "basis/Wert.h"

namespace Tervan {

namespace {

// Folds only A to Z; Ä and ä stay different.
constexpr char16_t Klein(char16_t c) { return c >= u'A' && c <= u'Z' ? c + 32 : c; }

bool GleicherName(std::u16string_view a, std::u16string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char16_t x, char16_t y) { return Klein(x) == Klein(y); });
}

/// Calls f(part) for each part between commas, without the blanks around it.
template <typename F>
void FuerTeile(std::u16string_view text, F&& f) {
    // The <= gives an empty text one empty part, and "a," a second, empty one.
    for (size_t start = 0; start <= text.size();) {
        size_t ende = std::min(text.find(u',', start), text.size());
        std::u16string_view teil = text.substr(start, ende - start);
        size_t von = teil.find_first_not_of(u" \t\r\n");
        size_t bis = teil.find_last_not_of(u" \t\r\n");
        f(von == teil.npos ? std::u16string_view() : teil.substr(von, bis - von + 1));
        start = ende + 1;
    }
}

} // namespace

std::u16string Aufzaehlung::Text(int64_t wert) const {
    std::vector<std::u16string_view> namen;
    FuerTeile(Namen, [&](std::u16string_view name) { namen.push_back(name); });
    for (size_t i = 0; i < Werte.size(); i++)
        if (Werte[i] == wert)
            return std::u16string(namen[i]);
    if (!Flaggen)
        return WertText(wert);

    // Combined members come later in the list and cover several flags: they are taken first.
    std::u16string text;
    int64_t rest = wert;
    // With the values 1, 2, 3, 4 and wert 7, 4 is taken first, then 3, and nothing is left. Each
    // name goes in front, so the text keeps the order of the list. A member of value 0 would fit
    // always and is skipped.
    for (size_t i = Werte.size(); i-- > 0;)
        if (Werte[i] != 0 && (rest & Werte[i]) == Werte[i]) {
            rest &= ~Werte[i];
            text = text.empty() ? std::u16string(namen[i]) : std::u16string(namen[i]) + u", " + text;
        }
    // If bits without a name remain, the whole value is written as a number, not just the rest.
    return rest == 0 && !text.empty() ? text : WertText(wert);
}

std::optional<int64_t> Aufzaehlung::Lies(std::u16string_view text) const {
    int64_t wert = 0;
    size_t teile = 0;
    bool bekannt = true;
    FuerTeile(text, [&](std::u16string_view teil) {
        size_t i = 0;
        std::optional<int64_t> treffer;
        FuerTeile(Namen, [&](std::u16string_view name) {
            // The first matching name wins, but i must count on for all of them.
            if (!treffer && GleicherName(name, teil))
                treffer = Werte[i];
            i++;
        });
        bekannt = bekannt && treffer;
        wert |= treffer.value_or(0);
        teile++;
    });
    // One unknown part spoils the whole text, and several parts are accepted only for flags.
    return bekannt && (teile == 1 || Flaggen) ? std::optional(wert) : std::nullopt;
}

} // namespace Tervan
