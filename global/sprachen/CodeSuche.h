#pragma once

#include "basis/text/Ausdruck.h"
#include "global/sprachen/CodeErsetzung.h"
#include "global/sprachen/CodeStellen.h"

namespace Tervan::Global::Sprachen {

struct CodeSuchOptionen {
    bool GrossKlein = false; // case counts
    bool GanzesWort = false;
    bool Regex = false;
    bool operator==(const CodeSuchOptionen&) const = default;
};

struct CodeTreffer {
    int32_t Anfang;
    int32_t Laenge;
    bool operator==(const CodeTreffer&) const = default;
};

/// Searches a text for a term. Hits lie wholly within the range from `von` to `bis`, but what stands around
/// it counts for words and line ends. Empty hits don't count, and a broken expression has none.
///
/// An expression that takes too long has no hits either, and isn't tried again until TextGeaendert().
class CodeSuche {
public:
    CodeSuche(std::u16string begriff, CodeSuchOptionen optionen);

    const std::u16string& Begriff() const { return begriff_; }
    const CodeSuchOptionen& Optionen() const { return optionen_; }
    void TextGeaendert() { aufgegeben_ = false; }
    bool DauertZuLange() const { return aufgegeben_; }

    std::vector<CodeTreffer> Alle(std::u16string_view text, int32_t von, int32_t bis,
                                  size_t hoechstens = SIZE_MAX) const;
    /// The next hit at or behind `ort`, or the last that begins before it; beyond the end of the range it
    /// goes on at the other.
    std::optional<CodeTreffer> Naechster(std::u16string_view text, int32_t ort, bool rueckwaerts, int32_t von,
                                         int32_t bis) const;

    /// What takes the place of a hit. For an expression the template's groups are filled in.
    std::u16string Ersatz(std::u16string_view text, CodeTreffer treffer, std::u16string_view vorlage) const;
    /// All replacements in one, and how many they are. Nothing without hits, after a time-out, or when the
    /// text would grow beyond `hoechstens`.
    struct Ergebnis {
        CodeErsetzung Ersetzung;
        CodeStellen Stellen;
        int32_t Anzahl = 0;
    };
    std::optional<Ergebnis> ErsetzeAlle(std::u16string_view text, std::u16string_view vorlage, int32_t von,
                                        int32_t bis, int64_t hoechstens) const;

private:
    /// Calls `ruf(treffer, gruppen)` for each hit until that answers false; the second is null for plain
    /// terms.
    template <typename F>
    void Gehe(std::u16string_view text, int32_t von, int32_t bis, F&& ruf) const;
    template <typename F>
    void GeheWoertlich(std::u16string_view text, size_t von, size_t bis, F& ruf) const;
    template <typename F>
    void GeheAusdruck(std::u16string_view text, size_t von, size_t bis, F& ruf) const;

    std::u16string begriff_;
    CodeSuchOptionen optionen_;
    std::optional<Ausdruck> ausdruck_;
    mutable bool aufgegeben_ = false;
};

} // namespace Tervan::Global::Sprachen
