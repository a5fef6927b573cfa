#pragma once

#include "basis/objekte/Wert.h"

namespace Tervan::UI::Designer::Protokoll {

/// What the host gets in place of an assembly, and runs: the sources that were made of the project's pages.
struct Abbild {
    bool Ergaenzt = false; // what isn't here stays as it was in the one before
    struct Quelle {
        std::u16string Klasse, Text;
        TERVAN_VERBUND(Quelle, Klasse, Text)
    };
    /// A control that is written in C# alone: the class of the framework that stands for it.
    struct Klasse {
        std::u16string Name, Basis;
        TERVAN_VERBUND(Klasse, Name, Basis)
    };
    std::vector<Quelle> Quellen;
    std::optional<std::vector<Klasse>> Klassen;
    TERVAN_VERBUND(Abbild, Ergaenzt, Quellen, Klassen)

    std::vector<uint8_t> Schreibe() const;
    /// A VorschauProtokollFehler for anything else, such as a real assembly.
    static Abbild Lies(std::span<const uint8_t> bytes);
};

} // namespace Tervan::UI::Designer::Protokoll
