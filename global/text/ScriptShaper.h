#pragma once

#include "global/text/GposEngine.h"
#include "global/text/GsubEngine.h"
#include "global/text/Normalform.h"

#include <algorithm>

namespace Tervan::Global::Text {

/// Shapes the text of one script in one font. Scripts whose letters change with their neighbours have one
/// each; the others need none.
class ScriptShaper {
public:
    /// Null if the script needs none, or if the font's designer did without.
    static const ScriptShaper* Fuer(const Fonts::TrueTypeFont& font, Script schrift);
    virtual ~ScriptShaper() = default;

    /// `zeichen` is working memory.
    void BildeGlyphen(const Schriftlauf& lauf, std::vector<Zeichen>& zeichen, Glyphenpuffer& glyphen) const;
    void Platziere(std::span<ShapedGlyph> glyphen, std::span<const Zeichenglyphe> herkunft,
                   bool rechtsNachLinks) const {
        gpos_.Apply(glyphen, rechtsNachLinks, platzieren_, herkunft, markenbreite_);
    }

    /// Brings the glyphs that `gehoert` names to the front, the last one first.
    template <typename F>
    static size_t NachVorn(std::span<Zeichenglyphe> glyphen, F&& gehoert) {
        const auto rest = std::stable_partition(glyphen.begin(), glyphen.end(), gehoert);
        std::reverse(glyphen.begin(), rest);
        return static_cast<size_t>(rest - glyphen.begin());
    }

protected:
    using Markenbreite = GposEngine::Markenbreite;

    ScriptShaper(const Fonts::TrueTypeFont& font, Script schrift, Normalform::Regel regel,
                 Markenbreite markenbreite);

    /// The glyphs are those of the characters, one for each.
    virtual void Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const = 0;

    /// What the font has for this script under the features.
    Lookupfolge Folge(std::span<const Merkmal> merkmale) const { return gsub_.Folge(features_, merkmale); }
    Lookupfolge Folge(std::initializer_list<Merkmal> merkmale) const {
        return Folge(std::span(merkmale.begin(), merkmale.size()));
    }
    void Ersetze(Glyphenpuffer& glyphen, const Lookupfolge& folge) const {
        gsub_.ApplyTracked(glyphen, folge);
    }
    /// Whether the lookups make one glyph of these two.
    bool Verbindet(const Lookupfolge& folge, uint16_t erste, uint16_t zweite) const;
    /// Numbers the syllables: `ende(glyphs, begin, loose)` finds where each ends, and says whether it lacks
    /// a letter. Such marks get a circle to stand on, which is a glyph like `kreis`.
    template <typename F>
    void Teile(Glyphenpuffer& glyphen, Zeichenglyphe kreis, F&& ende) const {
        auto alle = glyphen.Alle();
        std::vector<size_t> lose;
        uint8_t nummer = 0;
        for (size_t ab = 0, bis = 0; ab < alle.size(); ab = bis) {
            bool ist = false;
            bis = ende(std::span<const Zeichenglyphe>(alle), ab, ist);
            nummer = static_cast<uint8_t>(nummer % 255 + 1);
            for (size_t i = ab; i < bis; i++)
                alle[i].Silbe = nummer;
            if (ist)
                lose.push_back(ab);
        }
        SetzeKreise(glyphen, kreis, lose);
    }
    /// Calls `was(glyphs, begin)` for each syllable.
    template <typename F>
    static void FuerSilben(Glyphenpuffer& glyphen, F&& was) {
        auto alle = glyphen.Alle();
        for (size_t ab = 0, bis = 0; ab < alle.size(); ab = bis) {
            while (bis < alle.size() && alle[bis].Silbe == alle[ab].Silbe)
                bis++;
            was(alle.subspan(ab, bis - ab), ab);
        }
    }
    uint16_t Glyphe(char32_t zeichen) const;

    const Fonts::TrueTypeFont& font_;
    const Script schrift_;
    const GsubEngine& gsub_;
    const GposEngine& gpos_;
    const Featureliste features_;

private:
    void SetzeKreise(Glyphenpuffer& glyphen, Zeichenglyphe kreis, std::span<const size_t> orte) const;

    const Normalform::Regel regel_;
    const Markenbreite markenbreite_;
    const Lookupfolge platzieren_;
    const uint16_t kreis_;
};

} // namespace Tervan::Global::Text
