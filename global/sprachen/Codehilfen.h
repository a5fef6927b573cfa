#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "global/sprachen/CodeErsetzung.h"
#include "global/sprachen/Wortliste.h"

/// What a language or a language server can offer beside colours. All of them get the whole text; views of it
/// die with the next change, so an answer that comes later copies what it needs first.
namespace Tervan::Global::Sprachen {

// Completion ----------------------------------------------------------------

enum class CodeVorschlagArt : uint8_t {
    Text,
    Schluesselwort,
    Funktion,
    Typ,
    Tabelle,
    Spalte,
    Variable,
    Ausschnitt,
};

struct CodeVorschlag {
    std::u16string Text; // shown; also inserted and matched where the fields for that are missing
    CodeVorschlagArt Art = CodeVorschlagArt::Text;
    std::optional<std::u16string> Beschreibung;
    std::optional<std::u16string> Einfuegen;
    std::optional<std::u16string> Sortierung; // those with a key stand first, in its order
    std::optional<std::u16string> Filter;
    int32_t Davor = 0;                   // so much in front of the word is replaced, too
    std::vector<CodeErsetzung> Zusaetze; // what else it changes, all of it further up: "#include"
    bool operator==(const CodeVorschlag&) const = default;
};

struct Vorschlagsantwort {
    std::vector<CodeVorschlag> Liste;
    bool Unvollstaendig = false; // with more letters there will be others
};

class ICodeVorschlaege {
public:
    virtual ~ICodeVorschlaege() = default;

    /// Whether typing this character opens the list at once.
    virtual bool IstAusloeser(char16_t zeichen) const = 0;
    /// Appends what fits at an offset.
    virtual void Vorschlaege(std::u16string_view text, size_t ort,
                             std::vector<CodeVorschlag>& ziel) const = 0;
    /// The same for those who answer later. `weiter`: the last answer was incomplete, and the user types on.
    virtual Aufgabe<Vorschlagsantwort> VorschlaegeAsync(std::u16string_view text, size_t ort, bool weiter,
                                                        CancellationToken abbruch);
    virtual bool IstWortzeichen(char16_t zeichen) const { return IstStandardWortzeichen(zeichen); }

    /// Letters, digits, "#", "$", "@" and "_".
    static bool IstStandardWortzeichen(char16_t zeichen);
};

class Vorschlagshilfe {
public:
    /// The words of a list in its order, each of the kind that goes with its colour.
    static void AusListe(const Wortliste& woerter, std::vector<CodeVorschlag>& ziel);
    /// The same in alphabetical order.
    static std::vector<CodeVorschlag> Sortiert(const Wortliste& woerter);
    /// The words of the text but the one at `ort` and the fixed ones, each once, at most 800.
    static void Dokumentwoerter(std::u16string_view text, size_t ort, bool (*istWortzeichen)(char16_t),
                                std::vector<CodeVorschlag>& ziel, const Wortliste* ausser, size_t mindestens);
};

// Signatures ----------------------------------------------------------------

struct CodeSignatur {
    std::u16string Name;
    std::vector<std::u16string> Parameter;
    std::optional<std::u16string> Beschreibung;
    bool operator==(const CodeSignatur&) const = default;
    /// "Name(a, b)"
    std::u16string ToString() const;
};

struct CodeSignaturHilfe {
    std::vector<CodeSignatur> Signaturen;
    int32_t Aktiv = 0;
    int32_t Parameter = -1; // below 0 the editor counts itself
    bool operator==(const CodeSignaturHilfe&) const = default;
};

class ICodeParameterhilfe {
public:
    virtual ~ICodeParameterhilfe() = default;

    virtual void Signaturen(std::u16string_view funktion, std::vector<CodeSignatur>& ziel) const = 0;
    /// The same for those who answer later; `name` is what stands in front of the parenthesis.
    virtual Aufgabe<std::optional<CodeSignaturHilfe>> SignaturenAsync(std::u16string_view text, size_t ort,
                                                                      std::u16string_view name,
                                                                      CancellationToken abbruch);
};

// Folding and comments ------------------------------------------------------

/// Lines from 0; folded, the first one stays.
struct CodeFaltbereich {
    int32_t ErsteZeile;
    int32_t LetzteZeile;
    bool operator==(const CodeFaltbereich&) const = default;
};

class ICodeFaltung {
public:
    virtual ~ICodeFaltung() = default;
    /// On any thread.
    virtual void Faltbereiche(std::u16string_view text, std::vector<CodeFaltbereich>& ziel) const = 0;
};

class ICodeKommentar {
public:
    virtual ~ICodeKommentar() = default;
    /// What makes the rest of a line a comment.
    virtual std::u16string_view Zeilenkommentar() const = 0;
};

} // namespace Tervan::Global::Sprachen
