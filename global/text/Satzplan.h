#pragma once

#include "global/text/GposEngine.h"
#include "global/text/GsubEngine.h"

namespace Tervan::Global::Text {

/// The font features that a kind of text asks for.
struct Merkmale {
    std::span<const Fonts::Tag> Gsub;
    std::span<const Fonts::Tag> Gpos;
};

/// What these features amount to in one font.
class Satzplan {
public:
    Satzplan(const Fonts::TrueTypeFont& font, const Merkmale& merkmale);

    void Ersetze(Glyphenpuffer& glyphen) const { gsub_.ApplyTracked(glyphen, ersetzen_); }
    void Platziere(std::span<ShapedGlyph> glyphen, std::span<const Zeichenglyphe> herkunft,
                   bool rechtsNachLinks) const {
        gpos_.Apply(glyphen, rechtsNachLinks, platzieren_, herkunft, GposEngine::Markenbreite::Nachher);
    }

    /// Whether the font says where marks stand.
    bool KenntMarken() const { return platzieren_.Bloecke() > 0; }

private:
    const GsubEngine& gsub_;
    const GposEngine& gpos_;
    Lookupfolge ersetzen_;
    Lookupfolge platzieren_;
};

/// The font keeps one for each list of features: `font.Abgeleitet<SatzplanFuer<liste>>()`.
template <const Merkmale& M>
struct SatzplanFuer : Satzplan {
    explicit SatzplanFuer(const Fonts::TrueTypeFont& font) : Satzplan(font, M) {}
};

} // namespace Tervan::Global::Text
