#pragma once

#include "basis/objekte/Aufzaehlung.h"
#include "basis/zahlen/Kultur.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tervan::UI::Controls {

/// Why a mask takes something, or not.
enum class Maskenhinweis : uint8_t {
    Erfolg,
    KeinPlatz, // there is no place for input from there on
    OrtAusserhalb,
    ZifferErwartet,
    BuchstabeErwartet,
    BuchstabeOderZifferErwartet,
    VorzeichenOderZifferErwartet,
    ZeichenUngueltig, // nowhere allowed
    NurAscii,
    PlatzhalterUngueltig,
};
TERVAN_AUFZAEHLUNG(Maskenhinweis, Erfolg, KeinPlatz, OrtAusserhalb, ZifferErwartet, BuchstabeErwartet,
                   BuchstabeOderZifferErwartet, VorzeichenOderZifferErwartet, ZeichenUngueltig, NurAscii,
                   PlatzhalterUngueltig)

/// Text that keeps to a form such as "00/00/0000" (a date) or "(999) 000-0000":
///
///     0 digit     9 digit, may stay empty     # digit or sign, may stay empty
///     L letter    ? letter, may stay empty
///     A letter or digit     a the same, may stay empty
///     & any character       C the same, may stay empty
///     . , : / $   the signs of the culture
///     < > |       from here on lower case, upper case, as typed
///     \           the next character stands for itself, as all others do
class Maske {
public:
    struct Regeln {
        char16_t Platzhalter = u'_';
        bool PlatzhalterErlaubt = true; // as something that is typed
        bool NurAscii = false;
        bool Ueberspringe = true;     // typing a sign of the mask goes past it
        bool PlatzhalterLeert = true; // typing them empties the place
        bool LeerzeichenLeert = true;
    };
    /// Nothing when the mask has no place for input, or ends in the middle of an escape.
    static std::optional<Maske> Lies(std::u16string_view maske, const Kultur& kultur, const Regeln& regeln);
    static bool IstEingabezeichen(char16_t c);

    /// Places of the text, with the signs of the mask.
    int32_t Laenge() const { return int32_t(stellen_.size()); }
    /// Editable, and empty as yet.
    bool IstFrei(int32_t ort) const { return stellen_[size_t(ort)].Art && !stellen_[size_t(ort)].Zeichen; }
    /// The first place for input from there on, or -1.
    int32_t Eingabestelle(int32_t ab) const;

    enum Teile : uint8_t { NurEingabe = 0, MitPlatzhaltern = 1, MitMaske = 2, Alles = 3 };
    std::u16string Text(int32_t von, int32_t laenge, Teile teile) const;
    std::u16string Text(Teile teile) const { return Text(0, Laenge(), teile); }

    /// What became of a change, and the last place it reached or the one where it failed. One that fails
    /// changes nothing.
    struct Ergebnis {
        Maskenhinweis Hinweis;
        int32_t Ort;
        explicit operator bool() const { return Hinweis == Maskenhinweis::Erfolg; }
    };
    void Leere();
    /// Later characters move on.
    Ergebnis FuegeEin(std::u16string_view text, int32_t ort);
    /// Over what is there.
    Ergebnis Schreibe(char16_t zeichen, int32_t ort);
    /// Removes [von, bis]; later characters move back if each of them fits there.
    Ergebnis Entferne(int32_t von, int32_t bis);
    Ergebnis Ersetze(std::u16string_view text, int32_t von, int32_t bis);

    Regeln Regel;

private:
    enum class Schreibung : uint8_t { WieGetippt, Klein, Gross };
    struct Stelle {
        char16_t Art;     // as in the mask; 0 for its signs
        char16_t Zeichen; // 0 while empty
        Schreibung Form = Schreibung::WieGetippt;
    };
    explicit Maske(const Regeln& regeln) : Regel(regeln) {}

    Maskenhinweis Pruefe(char16_t zeichen, const Stelle& stelle) const;
    void Setze(int32_t ort, char16_t zeichen);
    bool Leert(char16_t zeichen) const;
    /// The place that a typed character goes to; negative when it only goes past a sign.
    Ergebnis Ziel(char16_t zeichen, int32_t ort, bool& uebersprungen) const;
    Maskenhinweis Schiebe(int32_t ort);

    std::vector<Stelle> stellen_;
};

} // namespace Tervan::UI::Controls
