#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "basis/objekte/Aufzaehlung.h"
#include "ui/editor/CodeDokument.h"

#include <span>

/// What others have to say about a text: faults, marks beside lines, explanations.
namespace Tervan::UI::Controls {

enum class CodeSchwere : uint8_t { Hinweis, Warnung, Fehler };
TERVAN_AUFZAEHLUNG(CodeSchwere, Hinweis, Warnung, Fehler)

/// Something about a part of a text; a length of 0 marks a point.
struct CodeDiagnose {
    int32_t Anfang;
    int32_t Laenge;
    CodeSchwere Schwere;
    std::u16string Meldung;
    bool operator==(const CodeDiagnose&) const = default;
};

enum class CodeMarkenArt : uint8_t {
    Haltepunkt,
    HaltepunktBedingt,
    HaltepunktInaktiv,
    HaltepunktUnbestaetigt,
    Ausfuehrung, // where the program stands
    Aufrufer,
};
TERVAN_AUFZAEHLUNG(CodeMarkenArt, Haltepunkt, HaltepunktBedingt, HaltepunktInaktiv, HaltepunktUnbestaetigt,
                   Ausfuehrung, Aufrufer)

/// A sign beside a line, from 0.
struct CodeZeilenmarke {
    int32_t Zeile;
    CodeMarkenArt Art;
    std::u16string Hinweis = {}; ///< for the pointer that rests on it
    bool operator==(const CodeZeilenmarke&) const = default;
};

/// Explains what stands at a place of a text.
class ICodeKurzinfo {
public:
    virtual ~ICodeKurzinfo() = default;
    /// Empty where there is nothing to say. May end on any thread.
    virtual Aufgabe<std::u16string> KurzinfoAsync(CodeDokument& dokument, int32_t ort,
                                                  CancellationToken abbruch) = 0;
};

/// The diagnostics of a text, which move with it.
class Diagnoseliste {
public:
    /// Keeps the first 10,000, cut to the text.
    void Setze(std::span<const CodeDiagnose> diagnosen, int32_t textlaenge);
    void Folge(const CodeStellen& stellen);

    /// By their starts.
    const std::vector<CodeDiagnose>& Alle() const { return diagnosen_; }
    std::vector<CodeDiagnose> Bei(int32_t ort) const;
    /// Those that may touch a part of the text.
    std::span<const CodeDiagnose> Zwischen(int32_t von, int32_t bis) const;
    /// The worst of those that begin in a part of the text.
    std::optional<CodeSchwere> Schwerste(int32_t von, int32_t bis) const;
    /// The next one behind a place, or before it; from the end it goes on at the other one.
    const CodeDiagnose* Naechste(int32_t ort, bool rueckwaerts) const;

private:
    std::vector<CodeDiagnose> diagnosen_;
    int32_t laengste_ = 0; // none is longer
};

} // namespace Tervan::UI::Controls
