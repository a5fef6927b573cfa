/*
 * Splits a glyph run into groups of glyphs and gives each the stretch of text it stands for. The
 * run's own text is shaped again with the given font, and only if that yields exactly the run's
 * glyphs are the clusters used to cut the text. Otherwise the result is empty.
 */
#include "ui/hosts/druck/Wortteil.h"

#include "basis/text/Text.h"

namespace Tervan::UI::Hosts::Drucken {

std::vector<Wortteil> Wortteil::Finde(const Media::GlyphRun& lauf, const Media::Schrift& schrift) {
    auto& [text, rechtsNachLinks] = lauf.Sagt();
    std::u32string zeichen;
    std::vector<size_t> orte;
    for (size_t ort = 0; ort < text.size();) {
        orte.push_back(ort);
        zeichen.push_back(NimmSkalar(text, ort));
    }
    // One entry more than there are characters, so that a part reaching to the end finds its end
    // here too.
    orte.push_back(text.size());
    std::vector<Global::Text::ShapedGlyph> glyphen;
    schrift.Forme(zeichen, rechtsNachLinks, glyphen);
    if (!std::ranges::equal(glyphen, lauf.GlyphIds(), {}, &Global::Text::ShapedGlyph::Glyph))
        return {};
    std::vector<Wortteil> teile;
    std::vector<size_t> anfaenge;
    for (size_t i = 0; i < glyphen.size(); i++)
        if (i > 0 && glyphen[i].Cluster == glyphen[i - 1].Cluster) {
            teile.back().Anzahl++;
        } else {
            teile.push_back({i, 1, {}});
            anfaenge.push_back(size_t(glyphen[i].Cluster));
        }
    // Each reaches to the next one in the text. What stands before all of them goes with the first.
    for (size_t i = 0; i < teile.size(); i++) {
        // Right to left, the neighbour in the text is the group before. For i = 0 the subtraction
        // wraps to the largest size_t, fails the bound below and so means the end of the text.
        size_t danach = rechtsNachLinks ? i - 1 : i + 1;
        bool erster = i == (rechtsNachLinks ? teile.size() - 1 : 0);
        size_t ab = erster ? 0 : anfaenge[i], bis = danach < teile.size() ? anfaenge[danach] : zeichen.size();
        if (ab < bis)
            teile[i].Text = text.substr(orte[ab], orte[bis] - orte[ab]);
    }
    return teile;
}

} // namespace Tervan::UI::Hosts::Drucken
