/*
 * Turns the raw size and time of an entry into the text of a row, and gives an empty string as
 * long as the value is unknown.
 */
#include "ui/controls/dateidialog/Dateieintrag.h"

#include "basis/text/Kollation.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahlformat.h"

#include <array>
#include <ctime>

namespace Tervan::UI::Controls {

Dateieintrag::Dateieintrag(std::u16string_view name, bool istOrdner)
    : Name(name), Schluessel(Namensschluessel(name)), IstOrdner(istOrdner) {}

std::u16string Dateieintrag::Groessentext() const {
    if (IstOrdner || Groesse < 0)
        return {};
    constexpr const char16_t* Einheiten[] = {u" Byte", u" KB", u" MB", u" GB", u" TB", u" PB", u" EB"};
    auto wert = static_cast<double>(Groesse);
    size_t einheit = 0;
    // Steps are of 1000, not 1024: 1,234,567 becomes 1.234567 after two of them and shows as 1.2
    // MB, with the decimal sign of the culture. From 10 on, and for bytes, there are no decimals.
    for (; wert >= 1000 && einheit + 1 < std::size(Einheiten); einheit++)
        wert /= 1000;
    return ZahlText(wert, einheit > 0 && wert < 10 ? u"0.0" : u"0", Kultur::Aktuell()) + Einheiten[einheit];
}

std::u16string Dateieintrag::Zeittext() const {
    const std::time_t zeit = Geaendert;
    std::tm ort{};
    if (!zeit || !localtime_r(&zeit, &ort))
        return {};
    std::array<char, 64> text;
    return VonUtf8({text.data(), std::strftime(text.data(), text.size(), "%d.%m.%Y %H:%M", &ort)});
}

} // namespace Tervan::UI::Controls
