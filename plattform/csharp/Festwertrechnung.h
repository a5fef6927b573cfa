#pragma once

#include "plattform/csharp/Welt.h"

namespace Tervan::CSharp {

/// The value as one of another type; what doesn't fit stays as it is.
Festwert WandleWert(Festwert wert, const Typ& ziel);
/// Of enumerations, that of their numbers; None for what is no number.
SpecialType Zahlentyp(const Typ* typ);

/// What operators make of constants. They yield nothing where the result is not constant.
class Festwertrechnung {
public:
    using Inhalt = decltype(Festwert::Wert);
    using Ergebnis = std::optional<Festwert>;

    explicit Festwertrechnung(const CSharp::Welt& welt) : welt_(welt) {}

    Festwert Neuer(SpecialType typ, Inhalt wert) const;
    /// "a + b"
    Ergebnis Rechne(std::u16string_view zeichen, const Festwert& a, const Festwert& b) const;
    /// "-a"
    Ergebnis Rechne(char16_t zeichen, Festwert wert) const;
    /// "0xFFul"
    Festwert Zahl(std::u16string_view text) const;

private:
    Ergebnis RechneTexte(std::u16string_view zeichen, const Festwert& a, const Festwert& b) const;
    Ergebnis RechneZahlen(std::u16string_view zeichen, const Festwert& a, const Festwert& b) const;

    const CSharp::Welt& welt_;
};

} // namespace Tervan::CSharp
