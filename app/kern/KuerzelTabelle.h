#pragma once

#include "app/kern/KontextWerte.h"
#include "basis/objekte/Wert.h"

#include <set>

namespace Tervan::Studio {

enum class Modifikator : uint8_t { Keine = 0, Strg = 1, Umschalt = 2, Alt = 4, Meta = 8 };
TERVAN_FLAGGEN(Modifikator, Keine, Strg, Umschalt, Alt, Meta)

/// One stroke: a key with what is held down.
struct Taste {
    Modifikator Mod = Modifikator::Keine;
    std::u16string Name; ///< "P", "F5", "Entf", "+": as Tastenkuerzel::Lies gives it
    TERVAN_VERBUND(Taste, Mod, Name)
};

/// Chords of one or two strokes as text: "Strg+Umschalt+P", "Strg+K Strg+O".
namespace Tastenkuerzel {

/// German and English words in any case; nothing if the text is no chord.
std::vector<Taste> Lies(std::u16string_view text);
std::u16string Text(const Taste& taste);
std::u16string Text(const std::vector<Taste>& kuerzel);

} // namespace Tastenkuerzel

/// The answer to one key press.
struct KuerzelErgebnis {
    enum Art : uint8_t {
        Keines,
        Wartet, ///< for the second stroke; `Erste` was the first
        Befehl, ///< `Id` is to be run
    };
    Art Art = Keines;
    Taste Erste;
    std::u16string Id;
};

/// Which command a chord runs. Belongs to the UI thread.
class KuerzelTabelle {
public:
    /// `wenn` is a condition or empty. False if the chord or the condition can't be read, if both are taken
    /// together already, or if one stroke would be a command and the beginning of a longer chord.
    bool Belege(std::u16string_view befehl, std::u16string_view kuerzel, std::u16string_view wenn = {});

    /// The command of a chord, written as Tastenkuerzel::Text does it: of those whose condition holds, the
    /// one that came last.
    std::optional<std::u16string> Waehle(std::u16string_view kuerzel, const KontextWerte& kontext) const;
    /// `erste` is the stroke that waits for this one, if there is one.
    KuerzelErgebnis Druecke(const Taste& taste, const KontextWerte& kontext,
                            const std::optional<Taste>& erste = {}) const;

    /// The first chord of a command, for menus; empty if it has none.
    std::u16string KuerzelVon(std::u16string_view befehl) const;

private:
    struct Belegung {
        std::u16string befehl;
        std::optional<WennAusdruck> wenn;
    };
    std::map<std::u16string, std::vector<Belegung>, std::less<>> belegungen_;
    std::map<std::u16string, std::u16string, std::less<>> anzeige_; // by command
    std::set<std::u16string> anfaenge_;                             // first strokes of two
};

} // namespace Tervan::Studio
