#include "basis/objekte/Wert.h"

#include "basis/zahlen/Zahl.h"

namespace Tervan {

std::u16string WertText(double wert) { return ZahlText(wert, Kultur::Aktuell()); }
std::u16string WertText(float wert) { return ZahlText(wert, Kultur::Aktuell()); }
std::u16string WertText(int64_t wert) { return ZahlText(wert); }
std::u16string WertText(uint64_t wert) { return ZahlText(wert); }

std::u16string VerbundText(std::u16string_view name, std::u16string_view feldnamen,
                           std::span<const std::u16string> felder) {
    std::u16string text(name);
    text += u" { ";
    for (size_t i = 0; i < felder.size(); i++) {
        size_t ende = std::min(feldnamen.find(u", "), feldnamen.size());
        text.append(feldnamen.substr(0, ende)) += u" = ";
        text += felder[i];
        text += i + 1 < felder.size() ? u", " : u" }";
        feldnamen.remove_prefix(std::min(ende + 2, feldnamen.size()));
    }
    return text;
}

} // namespace Tervan
