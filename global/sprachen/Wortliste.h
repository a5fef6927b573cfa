#pragma once

#include "basis/text/Text.h"
#include "global/sprachen/CodeSprache.h"

#include <initializer_list>

namespace Tervan::Global::Sprachen {

/// The fixed words of a language with their colours, looked up without a copy of the word.
class Wortliste {
public:
    struct Gruppe {
        std::u16string_view Woerter; // separated by spaces
        CodeArt Art;
    };
    struct Eintrag {
        std::u16string_view Wort;
        CodeArt Art = CodeArt::Text;
    };

    Wortliste() = default;
    /// The texts of the words have to outlive the list. Of equal words the first counts.
    Wortliste(std::initializer_list<Gruppe> gruppen, GrossKlein schreibung = GrossKlein::Zaehlt);
    Wortliste(std::vector<Eintrag> woerter, GrossKlein schreibung);

    /// CodeArt::Text for a word that is not in the list.
    CodeArt Art(std::u16string_view wort) const;
    bool Enthaelt(std::u16string_view wort) const { return Art(wort) != CodeArt::Text; }

    GrossKlein Schreibung() const { return schreibung_; }
    /// In the order given, each word once.
    const std::vector<Eintrag>& Alle() const { return woerter_; }

private:
    void Baue(std::vector<Eintrag> woerter);
    uint32_t Streuwert(std::u16string_view wort) const;
    bool Gleicht(std::u16string_view a, std::u16string_view b) const;

    GrossKlein schreibung_ = GrossKlein::Zaehlt;
    size_t laengstes_ = 0;
    std::vector<Eintrag> woerter_, tafel_; // the second by hash, a power of two long, at most half full
};

} // namespace Tervan::Global::Sprachen
