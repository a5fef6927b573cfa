#pragma once

#include "larix/uebersetzer/Befunde.h"

namespace Tervan::UI::Larix {

/// Makes C# of the paths of bindings: "Nachbar.Name" is two steps from the source's type.
class Bindungspfade {
public:
    explicit Bindungspfade(Befunde& befunde) : befunde_(befunde) {}

    struct Pfadtext {
        std::u16string_view Text;
        Larix::Ort Ort;
    };
    /// The one path of a binding, empty without one. Faults get this `id`, and are as long as the binding's
    /// name.
    std::optional<Pfadtext> Lies(const Erweiterung& erweiterung, const LxAttribut& attribut,
                                 std::u16string_view id, size_t laenge);

    enum class Schreibt : uint8_t { Nein, WennMoeglich, Ja };
    struct Stufen {
        std::u16string Ausdruck;
        const Steckbrief* Typ = nullptr; // at the end
        bool Schreibt = false;
    };
    /// `zieltyp` is what the end must turn into; without one its own type counts.
    std::optional<Stufen> Baue(const Pfadtext& pfad, const Steckbrief& quelltyp, const Steckbrief* zieltyp,
                               Schreibt schreibt, std::u16string_view modus);

private:
    const Pfadglied* SucheStufe(std::u16string_view name, Ort ort, const Steckbrief& typ);
    bool BaueLetzte(const Pfadglied& glied, std::u16string_view name, Ort ort, const Steckbrief& typ,
                    const Steckbrief& wert, Schreibt schreibt, std::u16string_view modus, Stufen& stufen);
    static const std::u16string& Stufe(const Pfadglied& glied, std::u16string_view name,
                                       const Steckbrief& typ, const Steckbrief& wert, bool schreibt);

    Befunde& befunde_;
};

} // namespace Tervan::UI::Larix
