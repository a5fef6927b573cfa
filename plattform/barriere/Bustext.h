#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tervan::Barriere {

/// A text as assistive programs see it: they count characters, the windows UTF-16 units. Places beyond it
/// count as its ends.
class Bustext {
public:
    explicit Bustext(std::u16string inhalt = {});

    const std::u16string& Inhalt() const { return inhalt_; }
    /// How many characters it has.
    int32_t Anzahl() const { return Zeichen(int32_t(inhalt_.size())); }
    int32_t Zeichen(int32_t einheit) const;
    int32_t Einheit(int32_t zeichen) const;
    /// From one character to another.
    std::string Teil(int32_t von, int32_t bis) const;

    struct Spanne {
        int32_t Von, Bis;
        bool operator==(const Spanne&) const = default;
    };
    /// A word and what follows up to the next one, or to the end of the line. Words are of letters, digits
    /// and underscores.
    Spanne WortBei(int32_t zeichen) const;
    /// What has to be taken away, and what to be put in its place, to make `neuer` of it: in characters of
    /// each.
    struct Wechsel {
        Spanne Alt, Neu;
    };
    Wechsel Nach(const Bustext& neuer) const;

private:
    std::u16string inhalt_;
    std::vector<int32_t> paare_; // where the characters of two units begin
};

} // namespace Tervan::Barriere
