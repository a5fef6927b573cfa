#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Tervan::Global::Sprachen {

/// Sets of characters, joined with |.
namespace Zeichen {
enum Menge : uint16_t {
    Buchstabe = 1,
    Ziffer = 2,
    Leerraum = 4,
    Hexziffer = 8,
    Rechenzeichen = 16, // +-*/%=<>!&|^~?:.,;
    Unterstrich = 32,
    Dollar = 64,
    Raute = 128,
    Strich = 256,
    Punkt = 512,
    Doppelpunkt = 1024,

    Wort = Buchstabe | Ziffer | Unterstrich,
};
} // namespace Zeichen

namespace Zeichentafel {

constexpr std::array<uint16_t, 128> Ascii = [] {
    std::array<uint16_t, 128> tafel{};
    auto setze = [&](std::string_view zeichen, uint16_t menge) {
        for (char c : zeichen)
            tafel[static_cast<size_t>(c)] |= menge;
    };
    setze("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz", Zeichen::Buchstabe);
    setze("0123456789", Zeichen::Ziffer);
    setze("\t\n\v\f\r ", Zeichen::Leerraum);
    setze("0123456789ABCDEFabcdef", Zeichen::Hexziffer);
    setze("+-*/%=<>!&|^~?:.,;", Zeichen::Rechenzeichen);
    setze("_", Zeichen::Unterstrich);
    setze("$", Zeichen::Dollar);
    setze("#", Zeichen::Raute);
    setze("-", Zeichen::Strich);
    setze(".", Zeichen::Punkt);
    setze(":", Zeichen::Doppelpunkt);
    return tafel;
}();

uint16_t Andere(char16_t c);

} // namespace Zeichentafel

/// Whether a character is in one of the sets.
inline bool Ist(char16_t c, int menge) {
    return ((c < 128 ? Zeichentafel::Ascii[c] : Zeichentafel::Andere(c)) & menge) != 0;
}

/// The end of the run from `ab` of characters in the sets.
inline size_t Laufende(std::u16string_view text, size_t ab, int menge) {
    while (ab < text.size() && Ist(text[ab], menge))
        ab++;
    return ab;
}
/// The start of the run that ends at `bis`.
inline size_t Laufanfang(std::u16string_view text, size_t bis, int menge) {
    while (bis > 0 && Ist(text[bis - 1], menge))
        bis--;
    return bis;
}

} // namespace Tervan::Global::Sprachen
