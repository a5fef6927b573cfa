/*
 * Writes numbers and composed values as text, independent of the culture.
 */
#include "basis/Wert.h"

#include "basis/Text.h"

#include <charconv>

namespace Tervan {

namespace {

template <typename T>
std::u16string Ziffern(T wert) {
    // Enough for all four types: 64-bit integers need at most 20 characters, the shortest form of
    // a double at most 24.
    char puffer[40];
    auto ende = std::to_chars(puffer, std::end(puffer), wert).ptr;
    return std::u16string(puffer, ende);
}

} // namespace

std::u16string WertText(double wert) { return Ziffern(wert); }
// Not passed on as a double: 0.1f would become 0.10000000149011612.
std::u16string WertText(float wert) { return Ziffern(wert); }
std::u16string WertText(int64_t wert) { return Ziffern(wert); }
std::u16string WertText(uint64_t wert) { return Ziffern(wert); }

std::u16string VerbundText(std::u16string_view name, std::u16string_view feldnamen,
                           std::span<const std::u16string> felder) {
    std::u16string text(name);
    text += u" { ";
    for (size_t i = 0; i < felder.size(); i++) {
        // Takes the next name off the front: "P" with "X, Y" and the fields 1 and 2 gives "P { X =
        // 1, Y = 2 }".
        size_t ende = std::min(feldnamen.find(u", "), feldnamen.size());
        text.append(feldnamen.substr(0, ende)) += u" = ";
        text += felder[i];
        text += i + 1 < felder.size() ? u", " : u" }";
        // No separator follows the last name, hence the limit.
        feldnamen.remove_prefix(std::min(ende + 2, feldnamen.size()));
    }
    return text;
}

} // namespace Tervan
