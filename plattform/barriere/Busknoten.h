#pragma once

#include "plattform/barriere/Bustext.h"
#include "plattform/barriere/Uia.h"

#include <optional>

namespace Tervan::Barriere {

/// What can be asked of an object. The bus has an interface for each.
enum class Schnittstelle : uint16_t {
    Keine = 0,
    Application = 1,
    Component = 2,
    Action = 4,
    Selection = 8,
    Text = 16,
    EditableText = 32,
    Value = 64,
    Table = 128,
    TableCell = 256,
};
constexpr Schnittstelle operator|(Schnittstelle a, Schnittstelle b) {
    return Schnittstelle(uint16_t(a) | uint16_t(b));
}
constexpr bool Hat(Schnittstelle menge, Schnittstelle eine) { return uint16_t(menge) & uint16_t(eine); }

/// The states have numbers on the bus; these are their bits.
namespace Zustand {
constexpr uint64_t Bit(int nummer) { return uint64_t(1) << nummer; }
constexpr uint64_t Aktiv = Bit(1), Angekreuzt = Bit(4), Editierbar = Bit(7), Freigegeben = Bit(8) | Bit(24),
                   Aufklappbar = Bit(9), Aufgeklappt = Bit(10), Fokussierbar = Bit(11), Fokussiert = Bit(12),
                   Waagrecht = Bit(14), Modal = Bit(16), Mehrzeilig = Bit(17), Mehrfachauswahl = Bit(18),
                   Gedrueckt = Bit(20), Waehlbar = Bit(22), Gewaehlt = Bit(23), Gezeigt = Bit(25),
                   Einzeilig = Bit(26), Senkrecht = Bit(29), Sichtbar = Bit(30), Unbestimmt = Bit(32),
                   TextWaehlbar = Bit(38), Ankreuzbar = Bit(41);
/// As signals name them; empty for those that never change.
std::string_view Name(int nummer);
} // namespace Zustand

/// The numbers of the roles that matter besides their table.
enum Rolle : uint32_t {
    RolleKombinationsfeld = 11,
    RolleDialog = 16,
    RolleFenster = 23,
    RolleText = 29,
    RolleListe = 31,
    RolleListeneintrag = 32,
    RolleStatusleiste = 54,
    RolleProgramm = 75,
    RolleMeldung = 101,
};

/// What an object says of itself, as the bus puts it.
struct Busangaben {
    uint32_t Rolle = 0;
    uint64_t Zustand = 0;
    Schnittstelle Schnittstellen = Schnittstelle::Keine;
    std::string Name, Beschreibung;
    double Zahl = 0;   // of what has a range
    int32_t Ebene = 0; // in a tree, from 1 on

    /// `feld` may be null.
    static Busangaben Lies(Uia::IRawElementProviderSimple& element, Uia::IRawElementProviderSimple* feld);
};

/// Where somebody writes in a text, in characters.
struct Busmarke {
    int32_t Caret = 0;
    Bustext::Spanne Auswahl{};
};

/// An object as the bus was told it: readers keep what they have heard, so every change has to be told, too.
struct Busknoten : Busangaben {
    int32_t Id = 0, Eltern = 0;
    std::vector<int32_t> Kinder;
    Uia::Element Quelle; // null for the program itself, and for messages
    Uia::Element Feld;   // in which the text of a number, search or combo box is written: one with it here
    std::optional<Bustext> Text;
    Busmarke Marke;

    template <typename T>
    T* Muster(int32_t muster) const {
        auto* eigenes = Quelle ? dynamic_cast<T*>(Quelle->GetPatternProvider(muster)) : nullptr;
        return eigenes || !Feld ? eigenes : dynamic_cast<T*>(Feld->GetPatternProvider(muster));
    }
    Uia::IRawElementProviderFragment& Fragment() const {
        return dynamic_cast<Uia::IRawElementProviderFragment&>(*Quelle);
    }
    /// Where the keys go.
    Uia::IRawElementProviderFragment& Eingabe() const {
        return dynamic_cast<Uia::IRawElementProviderFragment&>(Feld ? *Feld : *Quelle);
    }
    /// All but what stands around it. Fails when the element goes meanwhile.
    static Busknoten Lies(const Uia::Element& element, int32_t id);
    /// The field in an element that has no text of its own; null for most.
    static Uia::Element SucheFeld(const Uia::Element& element);
    /// As the element has it now; nothing when it has none.
    std::optional<Bustext> LiesText() const;
    Busmarke LiesMarke() const;
    /// Readers tell new names of what has the focus, but not of lists and their entries.
    bool IstUeberhoert() const;
};

} // namespace Tervan::Barriere
