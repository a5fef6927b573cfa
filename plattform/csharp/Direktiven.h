#pragma once

#include "plattform/csharp/SyntaxTree.h"

#include <set>

namespace Tervan::CSharp {

/// Ends of lines are LF, CR, NEL, LS and PS.
constexpr bool IstZeilenende(char16_t c) {
    return c == u'\n' || c == u'\r' || c == u'\u0085' || (c & ~1) == 0x2028;
}

/// The lines of a text that begin with "#". They are read in their order once; after that, reading can begin
/// anywhere in the text and finds the same branches.
class Direktiven {
public:
    Direktiven(std::u16string_view text, const ParseOptions& optionen)
        : text_(text), symbole_(optionen.PreprocessorSymbols.begin(), optionen.PreprocessorSymbols.end()) {}

    /// `ort` is that of a "#" which is the first on its line. Answers where reading goes on.
    int32_t Lies(int32_t ort);
    /// The same when all have been read.
    int32_t Weiter(int32_t ort) const;
    /// At the end of the text.
    void SchliesseAb();

    struct Zeilenangabe {
        int32_t Ort;         // of the line after it
        int32_t Zeile = -1;  // what that line is called, from 0; -1: by its own number again
        int32_t Spalte = -1; // of the form with a span
        int32_t Endzeile = 0, Endspalte = 0, Versatz = 0;
        std::u16string_view Pfad; // empty: the one before
    };
    const std::vector<Zeilenangabe>& Zeilenangaben() const { return zeilen_; }

    /// Whether "?" on reference types is on at a place; nothing where no line says so.
    std::optional<bool> Nullbar(int32_t ort) const;

    struct Fehler {
        TextSpan Ort;
        const char16_t* Id;
        std::u16string Text;
        DiagnosticSeverity Schwere = DiagnosticSeverity::Error;
    };
    const std::vector<Fehler>& AlleFehler() const { return fehler_; }

private:
    int32_t Zeilenschluss(int32_t ort) const;
    int32_t LiesNeue(int32_t ort);
    int32_t Ueberspringe(int32_t ort);
    bool Gilt(std::u16string_view bedingung) const;
    void LiesZeilenangabe(std::u16string_view rest, int32_t naechsteZeile);
    void Melde(int32_t ort, const char16_t* id, std::u16string text);

    struct Sprung {
        int32_t von, nach;
    };
    struct Nullangabe {
        int32_t ort;
        std::optional<bool> an;
    };

    std::u16string_view text_;
    std::set<std::u16string, std::less<>> symbole_;
    std::vector<Sprung> spruenge_;
    std::vector<bool> zweige_; // the open #if: whether one of its branches has been read
    std::vector<Zeilenangabe> zeilen_;
    std::vector<Nullangabe> nullbar_;
    std::vector<Fehler> fehler_;
};

} // namespace Tervan::CSharp
