#include "ui/hosts/windows/Zeichenpuffer.h"

#include "basis/Text.h"

namespace Tervan::UI::Hosts::Windows {

int Zeichenpuffer::Nimm(char16_t einheit, char32_t& erstes, char32_t& zweites) {
    constexpr char32_t Kaputt = 0xFFFD;
    int anzahl = 0;
    auto gib = [&](char32_t c) { (anzahl++ ? zweites : erstes) = c; };
    if (char16_t hohe = std::exchange(hohe_, 0)) {
        if (IstTiefeHaelfte(einheit)) {
            gib(0x10000 + ((hohe - 0xD800u) << 10) + (einheit - 0xDC00u));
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
