#pragma once

#include "global/text/Glyphenpuffer.h"

namespace Tervan::Global::Text {

/// Walks through the roles of glyphs: what the grammars of syllables are written with.
class Silbenleser {
public:
    explicit Silbenleser(std::span<const Zeichenglyphe> glyphen) : glyphen_(glyphen) {}

    size_t Ort() const { return ort_; }
    void Gehe(size_t ort) { ort_ = ort; }
    /// Whether the glyph here, or some places further, has one of the roles: a set of bits.
    bool Ist(uint64_t rollen, size_t weiter = 0) const {
        return ort_ + weiter < glyphen_.size() && (rollen >> glyphen_[ort_ + weiter].Rolle & 1);
    }
    bool Nimm(uint64_t rollen) {
        bool passt = Ist(rollen);
        ort_ += passt;
        return passt;
    }

private:
    std::span<const Zeichenglyphe> glyphen_;
    size_t ort_ = 0;
};

} // namespace Tervan::Global::Text
