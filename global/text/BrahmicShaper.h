#pragma once

#include "global/text/ScriptShaper.h"

namespace Tervan::Global::Text {

/// Shapes the scripts of India, syllable by syllable: consonants join, and signs that are written behind
/// their consonant but stand before it change places.
class BrahmicShaper : public ScriptShaper {
public:
    BrahmicShaper(const Fonts::TrueTypeFont& font, Script schrift);

private:
    struct Regeln;
    class Silbe;

    void Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const override;
    void Bestimme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const;
    uint8_t LageVon(uint16_t konsonant) const;

    const Regeln& regeln_;
    /// The font has rules only for the order in which old shapers handed over the glyphs.
    const bool alt_;
    const uint16_t virama_;
    Lookupfolge rphf_, pref_, blwf_, pstf_, vatu_;
    /// One feature after the other for the consonants, then all that fit the signs to them.
    std::vector<Lookupfolge> konsonanten_;
    Lookupfolge zeichen_;
};

} // namespace Tervan::Global::Text
