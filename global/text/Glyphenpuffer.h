#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::Global::Text {

/// A glyph on its way to the line, and the character that it stands for.
struct Zeichenglyphe {
    uint16_t Glyphe = 0;
    int32_t Quelle = 0;

    friend bool operator==(const Zeichenglyphe&, const Zeichenglyphe&) = default;
};

/// Glyphs in text order. Whoever works through them from front to back may replace, join and
/// split them at little cost: behind the last change lies a gap, so that nothing has to move up.
class Glyphenpuffer {
public:
    /// Starts anew with this many glyphs, for the caller to fill.
    std::span<Zeichenglyphe> Beginne(size_t anzahl) {
        glyphen_.resize(anzahl);
        luecke_ = anzahl;
        breite_ = 0;
        return glyphen_;
    }

    size_t size() const { return glyphen_.size() - breite_; }
    Zeichenglyphe& operator[](size_t ort) { return glyphen_[ort < luecke_ ? ort : ort + breite_]; }

    /// Makes `neue` glyphs out of `alte` ones at `ort`; returns the first for the caller to fill.
    /// Those that remain keep their content.
    Zeichenglyphe* Ersetze(size_t ort, size_t alte, size_t neue) {
        size_t bleiben = std::min(alte, neue);
        Schiebe(ort + bleiben);
        breite_ += alte - bleiben;
        Weite(neue - bleiben);
        breite_ -= neue - bleiben;
        luecke_ += neue - bleiben;
        return &glyphen_[ort];
    }
    /// All glyphs in one piece.
    std::span<Zeichenglyphe> Alle() {
        Schiebe(size());
        return {glyphen_.data(), size()};
    }

private:
    void Schiebe(size_t ort) {
        auto* daten = glyphen_.data();
        if (breite_ > 0 && ort < luecke_)
            std::move_backward(daten + ort, daten + luecke_, daten + luecke_ + breite_);
        else if (breite_ > 0)
            std::move(daten + luecke_ + breite_, daten + ort + breite_, daten + luecke_);
        luecke_ = ort;
    }
    void Weite(size_t mindestens) {
        if (breite_ >= mindestens)
            return;
        size_t mehr = std::max(mindestens, size() / 2 + 16);
        glyphen_.insert(glyphen_.begin() + static_cast<ptrdiff_t>(luecke_), mehr, {});
        breite_ += mehr;
    }

    std::vector<Zeichenglyphe> glyphen_;
    size_t luecke_ = 0;
    size_t breite_ = 0;
};

} // namespace Tervan::Global::Text
