#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {
class Cmap;
class TrueTypeFont;
} // namespace Tervan::Global::Fonts

namespace Tervan::Global::Text {

/// What a font says of its glyphs in its `GDEF` table, so that lookups can pass over some of them:
/// `font.Abgeleitet<Glyphenklassen>()`.
class Glyphenklassen {
public:
    enum Klasse : uint8_t { Keine, Buchstabe, Ligatur, Marke, Bestandteil };

    explicit Glyphenklassen(const Fonts::TrueTypeFont& font);

    Klasse Von(uint16_t glyphe) const { return glyphe < klassen_.size() ? Klasse(klassen_[glyphe]) : Keine; }
    bool IstMarke(uint16_t glyphe) const { return Von(glyphe) == Marke; }
    bool Uebergeht(uint16_t flag, uint16_t markensatz, uint16_t glyphe) const {
        return (flag & 0xFF1E) != 0 && UebergehtNachKlasse(flag, markensatz, glyphe);
    }

private:
    bool UebergehtNachKlasse(uint16_t flag, uint16_t markensatz, uint16_t glyphe) const;
    void Lies(size_t gdef);
    static std::vector<uint8_t> NachZeichen(const Fonts::Cmap& cmap);
    std::vector<uint8_t> LiesKlassen(size_t ort) const;
    void LiesMarkensaetze(size_t ort);

    std::span<const uint8_t> daten_;
    std::vector<uint8_t> klassen_, markenarten_;
    /// Where the coverage of each mark set stands; 0 for a damaged one, which has no marks.
    std::vector<size_t> markensaetze_;
};

} // namespace Tervan::Global::Text
