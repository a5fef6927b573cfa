#pragma once

#include "global/text/Satzplan.h"
#include "global/text/Schriftlauf.h"

namespace Tervan::Global::Text {

/// Shapes the scripts of India and its neighbours, syllable by syllable: signs that are written
/// behind their consonant but stand before it change places, and consonants join.
class BrahmicShaper {
public:
    BrahmicShaper(const Fonts::TrueTypeFont& font, Script schrift);

    /// `silbe` is working memory.
    void BildeGlyphen(const Schriftlauf& lauf, Glyphenpuffer& silbe,
                      std::vector<Zeichenglyphe>& glyphen) const;
    void Platziere(std::span<ShapedGlyph> glyphen) const { gpos_.Apply(glyphen, false, platzieren_); }

    struct Regeln;

private:
    class Silbe;

    uint16_t Verbindung(uint16_t erste, uint16_t zweite, Fonts::Tag feature) const;

    const Regeln& regeln_;
    const GsubEngine& gsub_;
    const GposEngine& gpos_;
    /// Features that form the consonants, and those that fit the signs to them.
    Lookupfolge konsonanten_;
    Lookupfolge zeichen_;
    Lookupfolge platzieren_;
    uint16_t virama_ = 0;
    /// The sign for an R that is spoken before the syllable's other consonants, and the one for an R
    /// behind a consonant that is written in front of it; 0 when the font has none.
    uint16_t reph_ = 0;
    uint16_t linkesRa_ = 0;
};

/// The font keeps one for each script: `font.Abgeleitet<BrahmicShaperFuer<Script::Tamil>>()`.
template <Script S>
struct BrahmicShaperFuer : BrahmicShaper {
    explicit BrahmicShaperFuer(const Fonts::TrueTypeFont& font) : BrahmicShaper(font, S) {}
};

} // namespace Tervan::Global::Text
