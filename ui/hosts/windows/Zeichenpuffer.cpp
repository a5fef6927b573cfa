#include "ui/hosts/windows/Zeichenpuffer.h"

#include "basis/text/Text.h"

namespace Tervan::UI::Hosts::Windows {

int Zeichenpuffer::Nimm(char16_t einheit, char32_t& erstes, char32_t& zweites) {
    constexpr char32_t Kaputt = 0xFFFD;
    int anzahl = 0;
    auto gib = [&](char32_t c) { (anzahl++ ? zweites : erstes) = c; };
    if (char16_t hohe = std::exchange(hohe_, 0)) {
        if (IstTiefeHaelfte(einheit)) {
            const char16_t paar[] = {hohe, einheit};
            size_t ort = 0;
            gib(NimmSkalar({paar, 2}, ort));
            return anzahl;
        }
        gib(Kaputt);
    }
    if (IstHoheHaelfte(einheit))
        hohe_ = einheit;
    else if (einheit >= 0x20 && einheit != 0x7F) // what controls the text arrives as a key
        gib(IstTiefeHaelfte(einheit) ? Kaputt : einheit);
    return anzahl;
}

} // namespace Tervan::UI::Hosts::Windows
