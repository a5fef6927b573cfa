#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::Global::Text {

/// A glyph on its way to the line, and the character that it stands for.
struct Zeichenglyphe {
    /// What has become of a glyph, and what its character is. A substitution clears the last four.
    enum : uint8_t {
        Ersetzt = 1,
        IstLigatur = 2,
        Vervielfacht = 4,
        /// Is not drawn.
        Unsichtbar = 8,
        /// Lookups pass over it if they must.
        Verzichtbar = 16,
        Joiner = 32,
        NonJoiner = 64,
    };
    /// Features that are for all glyphs of a text.
    static constexpr uint32_t FuerAlle = 1;

    Zeichenglyphe() = default;
    Zeichenglyphe(uint16_t glyphe, int32_t quelle) : Glyphe(glyphe), Quelle(quelle) {}

    uint16_t Glyphe = 0;
    /// What the shaper of a script knows: the number of the syllable, role and place in it.
    uint8_t Silbe = 0;
    uint8_t Rolle = 0;
    int32_t Quelle = 0;
    /// The features that may change it, as bits.
    uint32_t Maske = FuerAlle;
    uint8_t Lage = 0;
    uint8_t Zustand = 0;
    /// The ligature that it is or stands on, and for marks the part of it, from 1.
    uint8_t Ligatur = 0;
    uint8_t Teil = 0;

    bool Ist(uint8_t zustand) const { return Zustand & zustand; }
    /// Came from several glyphs and is still one.
    bool IstVerbunden() const { return (Zustand & (IstLigatur | Vervielfacht)) == IstLigatur; }

    friend bool operator==(const Zeichenglyphe& a, const Zeichenglyphe& b) {
        return a.Glyphe == b.Glyphe && a.Quelle == b.Quelle;
    }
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
        ligaturen_ = 0;
        // Letters may come apart, but what a font makes of a text must not grow beyond all measure.
        hoechstens_ = 16 * anzahl + 64;
        return glyphen_;
    }
    bool HatPlatzFuer(size_t weitere) const { return size() + weitere <= hoechstens_; }

    size_t size() const { return glyphen_.size() - breite_; }
    Zeichenglyphe& operator[](size_t ort) { return glyphen_[ort < luecke_ ? ort : ort + breite_]; }
    const Zeichenglyphe& operator[](size_t ort) const {
        return glyphen_[ort < luecke_ ? ort : ort + breite_];
    }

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

    /// A number for a new ligature, never 0.
    uint8_t NeueLigatur() {
        ligaturen_ = static_cast<uint8_t>(ligaturen_ % 255 + 1);
        return ligaturen_;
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
    size_t hoechstens_ = 0;
    uint8_t ligaturen_ = 0;
};

} // namespace Tervan::Global::Text
