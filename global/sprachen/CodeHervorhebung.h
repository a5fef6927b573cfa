#pragma once

#include "global/sprachen/CodeSprache.h"
#include "global/sprachen/CodeStellen.h"
#include "global/sprachen/Zeilentafel.h"

#include <functional>
#include <span>

namespace Tervan::Global::Sprachen {

/// A text by lines, as the highlighting asks for it.
class ICodeZeilen {
public:
    virtual ~ICodeZeilen() = default;
    virtual int32_t Zeilenzahl() const = 0;
    virtual int32_t Anfang(int32_t zeile) const = 0;
    virtual std::u16string_view Zeile(int32_t zeile) const = 0; // without its break
};

/// A colour that a language server gave; the offset counts from the start of the text.
struct CodeFarbAbschnitt {
    int32_t Anfang;
    int32_t Laenge;
    CodeArt Art;
    bool operator==(const CodeFarbAbschnitt&) const = default;
};

/// The colours of a text that changes. Lines are read when they are asked for, and after a change only until
/// the states are again what they were. A server's colours lie over those of the lexer and move with the
/// text.
class CodeHervorhebung {
public:
    /// Starts over, with a language or without.
    void Setze(Ref<ICodeSprache> sprache, int32_t zeilenzahl);
    /// Asked when a language fails: true goes on with that line uncoloured, else the error comes out.
    void SetzeFehlermelder(std::function<bool(const std::exception_ptr&)> melder) {
        melder_ = std::move(melder);
    }

    /// Follows a change at these places; `letzteZeile` is where the inserted text ends.
    void Geaendert(const CodeAenderung& aenderung, const CodeStellen& stellen, int32_t letzteZeile);

    /// The state that a line begins in.
    int32_t ZustandVor(const ICodeZeilen& text, int32_t zeile);
    /// Fills `ziel` with the sections of a line.
    void Abschnitte(const ICodeZeilen& text, int32_t zeile, std::vector<CodeAbschnitt>& ziel);

    /// In place of those before. What overlaps an earlier one or lies outside the text falls away.
    void SetzeFarben(std::span<const CodeFarbAbschnitt> farben, int32_t textlaenge);
    /// Tells one set of the server's colours on a line from another; empty without any.
    std::u16string Farbschluessel(const ICodeZeilen& text, int32_t zeile) const;

private:
    int32_t Zerlege(std::u16string_view zeile, int32_t zustand, std::vector<CodeAbschnitt>& ziel);
    void VerschiebeFarben(const CodeStellen& stellen);
    void NimmFarben(const ICodeZeilen& text, int32_t zeile, std::vector<CodeAbschnitt>& ziel) const;

    Ref<ICodeSprache> sprache_;
    std::function<bool(const std::exception_ptr&)> melder_;
    std::vector<int32_t> zustaende_{0}; // of each line's start
    int32_t gueltig_ = 1;               // so many of them are right
    int32_t grenze_ = 0;                // from here on one that is right proves all behind it
    std::vector<CodeFarbAbschnitt> farben_;
    std::vector<CodeAbschnitt> vorrat_, eigene_; // reused
};

} // namespace Tervan::Global::Sprachen
