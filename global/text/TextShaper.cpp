#include "global/text/TextShaper.h"

#include "global/fonts/GlyphKerning.h"
#include "global/fonts/TrueTypeFont.h"
#include "global/text/ArabicShaper.h"
#include "global/text/BidiAlgorithm.h"
#include "global/text/BrahmicShaper.h"
#include "global/text/ScriptItemizer.h"
#include "global/text/ThaiShaper.h"

#include <algorithm>

namespace Tervan::Global::Text {

using Fonts::Tag;

namespace {

constexpr Tag LigaturenAllgemein[] = {"ccmp", "liga", "clig"};
constexpr Tag MarkenAllgemein[] = {"kern", "mark", "mkmk"};
constexpr Merkmale Allgemein{LigaturenAllgemein, MarkenAllgemein};
constexpr Tag LigaturenHebraeisch[] = {"ccmp", "rlig", "calt"};
constexpr Tag MarkenHebraeisch[] = {"mark", "dist", "kern"};
constexpr Merkmale Hebraeisch{LigaturenHebraeisch, MarkenHebraeisch};

/// Working memory of a thread, so that a call allocates nothing once it has grown to the usual size.
struct Arbeitsplatz {
    std::vector<Zeichenart> Arten;
    BidiLevels Ebenen;
    std::vector<int> Grenzen;
    std::vector<uint8_t> Laufebenen;
    std::vector<int> Ordnung;
    /// The characters of a run without its directional controls, and their places in the whole text.
    std::u32string Text;
    std::vector<Zeichenart> Textarten;
    std::vector<int> Stellen;
    std::vector<ScriptRun> Schriften;
    Glyphenpuffer Puffer;
    std::vector<Zeichenglyphe> Glyphen;
    std::vector<JoiningForm> Formen;
};

/// Neither marks nor scripts other than Latin nor anything that runs from right to left. Most lines of
/// a program are like this, and need none of the questions that other text raises.
bool IstLatein(std::u32string_view text) {
    constexpr char32_t weichesTrennzeichen = 0xAD, ersteAndere = 0x2EA;
    bool latein = true;
    for (char32_t c : text)
        latein &= c < ersteAndere && c != weichesTrennzeichen;
    return latein;
}

/// Embeddings, overrides and isolates: they have done their work once the levels are known.
bool IstSteuerzeichen(Zeichenart art) { return art.Richtung() >= BidiClass::LRE; }

Arbeitsplatz& Platz() {
    thread_local Arbeitsplatz platz;
    return platz;
}

/// One call.
class Satz {
public:
    Satz(const Fonts::TrueTypeFont& font, bool applyFeatures, std::vector<ShapedGlyph>& glyphen)
        : font_(font), applyFeatures_(applyFeatures), glyphen_(glyphen) {
        glyphen_.clear();
    }
    ~Satz() {
        constexpr size_t ungewoehnlich = 0x10000;
        if (glyphen_.size() > ungewoehnlich)
            platz_ = {};
    }

    void FormeZeile(std::u32string_view text, int richtung);
    void FormeStueck(std::u32string_view text, bool rechtsNachLinks) {
        Zeichenart::Lies(text, platz_.Arten);
        FormeLauf(text, 0, text.size(), rechtsNachLinks);
    }
    /// For text that one glance shows to be plain.
    void FormeLatein(std::u32string_view text) { FormeAllgemein({text, {}, font_.Cmap()}); }

private:
    void FormeLauf(std::u32string_view text, size_t ab, size_t bis, bool rechtsNachLinks);
    void FormeSchrift(const Schriftlauf& lauf, Script schrift);
    template <Script S>
    void FormeBrahmisch(const Schriftlauf& lauf);
    template <const Merkmale& M>
    void FormeNach(const Schriftlauf& lauf);
    void FormeAllgemein(const Schriftlauf& lauf);

    /// Puts the glyphs of a script run behind those that are there, with the font's advances; returns them.
    std::span<ShapedGlyph> Reihe(const Schriftlauf& lauf, std::span<const Zeichenglyphe> glyphen);
    void Kerne(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks) const;
    /// The place in the whole text of a character of the script run at work.
    int Stelle(int32_t quelle) const {
        size_t ort = versatz_ + static_cast<size_t>(quelle);
        return stellen_.empty() ? static_cast<int>(ort) : stellen_[ort];
    }

    const Fonts::TrueTypeFont& font_;
    bool applyFeatures_;
    Arbeitsplatz& platz_ = Platz();
    std::vector<ShapedGlyph>& glyphen_;
    /// Where the script run at work begins: in the whole text, or in `stellen_`, which knows the
    /// places of the characters in a run that has lost some.
    size_t versatz_ = 0;
    std::span<const int> stellen_;
};

// From the line to runs of one script ---------------------------------------------------------

void Satz::FormeZeile(std::u32string_view text, int richtung) {
    Zeichenart::Lies(text, platz_.Arten);
    platz_.Ebenen.Resolve(text, platz_.Arten, richtung);
    auto& ebenen = platz_.Ebenen.Levels();
    platz_.Grenzen.clear();
    platz_.Laufebenen.clear();
    for (size_t i = 0; i < ebenen.size(); i++)
        if (i == 0 || ebenen[i] != ebenen[i - 1]) {
            platz_.Grenzen.push_back(static_cast<int>(i));
            platz_.Laufebenen.push_back(ebenen[i]);
        }
    platz_.Grenzen.push_back(static_cast<int>(text.size()));
    BidiAlgorithm::Reorder(platz_.Laufebenen, platz_.Ordnung);
    for (int lauf : platz_.Ordnung)
        FormeLauf(text, size_t(platz_.Grenzen[lauf]), size_t(platz_.Grenzen[lauf + 1]),
                  platz_.Laufebenen[lauf] & 1);
}

void Satz::FormeLauf(std::u32string_view text, size_t ab, size_t bis, bool rechtsNachLinks) {
    auto teil = text.substr(ab, bis - ab);
    auto arten = std::span<const Zeichenart>(platz_.Arten).subspan(ab, bis - ab);
    stellen_ = {};
    if (std::any_of(arten.begin(), arten.end(), IstSteuerzeichen)) {
        platz_.Text.clear();
        platz_.Textarten.clear();
        platz_.Stellen.clear();
        for (size_t i = 0; i < teil.size(); i++) {
            if (IstSteuerzeichen(arten[i]))
                continue;
            platz_.Text.push_back(teil[i]);
            platz_.Textarten.push_back(arten[i]);
            platz_.Stellen.push_back(static_cast<int>(ab + i));
        }
        teil = platz_.Text;
        arten = platz_.Textarten;
        stellen_ = platz_.Stellen;
        ab = 0;
    }
    size_t erste = glyphen_.size();
    ScriptItemizer::Itemize(teil, arten, platz_.Schriften);
    for (auto& schrift : platz_.Schriften) {
        size_t anfang = size_t(schrift.Start), laenge = size_t(schrift.Length);
        versatz_ = ab + anfang;
        FormeSchrift(
            {teil.substr(anfang, laenge), arten.subspan(anfang, laenge), font_.Cmap(), rechtsNachLinks},
            schrift.Script);
    }
    if (rechtsNachLinks)
        std::reverse(glyphen_.begin() + static_cast<ptrdiff_t>(erste), glyphen_.end());
}

// What each script needs ------------------------------------------------------------------------

void Satz::FormeSchrift(const Schriftlauf& lauf, Script schrift) {
    switch (schrift) {
    case Script::Devanagari:
        return FormeBrahmisch<Script::Devanagari>(lauf);
    case Script::Bengali:
        return FormeBrahmisch<Script::Bengali>(lauf);
    case Script::Tamil:
        return FormeBrahmisch<Script::Tamil>(lauf);
    case Script::Malayalam:
        return FormeBrahmisch<Script::Malayalam>(lauf);
    case Script::Telugu:
        return FormeBrahmisch<Script::Telugu>(lauf);
    case Script::Kannada:
        return FormeBrahmisch<Script::Kannada>(lauf);
    case Script::Khmer:
        return FormeBrahmisch<Script::Khmer>(lauf);
    case Script::Myanmar:
        return FormeBrahmisch<Script::Myanmar>(lauf);
    case Script::Thai:
        ThaiShaper::BildeGlyphen(lauf, platz_.Puffer);
        return FormeNach<Allgemein>(lauf);
    case Script::Arabic: {
        if (!lauf.RechtsNachLinks)
            break;
        auto& shaper = font_.Abgeleitet<ArabicShaper>();
        shaper.BildeGlyphen(lauf, platz_.Formen, platz_.Puffer);
        return shaper.Platziere(Reihe(lauf, platz_.Puffer.Alle()));
    }
    case Script::Hebrew:
        if (!lauf.RechtsNachLinks)
            break;
        lauf.BildeGlyphen(platz_.Puffer);
        return FormeNach<Hebraeisch>(lauf);
    default:
        break;
    }
    FormeAllgemein(lauf);
}

template <Script S>
void Satz::FormeBrahmisch(const Schriftlauf& lauf) {
    auto& shaper = font_.Abgeleitet<BrahmicShaperFuer<S>>();
    shaper.BildeGlyphen(lauf, platz_.Puffer, platz_.Glyphen);
    shaper.Platziere(Reihe(lauf, platz_.Glyphen));
}

template <const Merkmale& M>
void Satz::FormeNach(const Schriftlauf& lauf) {
    auto& plan = font_.Abgeleitet<SatzplanFuer<M>>();
    plan.Ersetze(platz_.Puffer);
    plan.Platziere(Reihe(lauf, platz_.Puffer.Alle()), lauf.RechtsNachLinks);
}

void Satz::FormeAllgemein(const Schriftlauf& lauf) {
    lauf.BildeGlyphen(platz_.Puffer);
    if (!applyFeatures_) {
        Reihe(lauf, platz_.Puffer.Alle());
    } else if (font_.Abgeleitet<GposEngine>().HasAny()) {
        FormeNach<Allgemein>(lauf);
    } else {
        font_.Abgeleitet<SatzplanFuer<Allgemein>>().Ersetze(platz_.Puffer);
        Kerne(Reihe(lauf, platz_.Puffer.Alle()), lauf.RechtsNachLinks);
    }
}

std::span<ShapedGlyph> Satz::Reihe(const Schriftlauf& lauf, std::span<const Zeichenglyphe> glyphen) {
    size_t erste = glyphen_.size();
    int cluster = 0;
    for (auto& glyphe : glyphen) {
        // Marks and joiners belong to what they stand on.
        bool haengtAn = !lauf.Arten.empty() && (lauf.Arten[size_t(glyphe.Quelle)].IstKombinierend() ||
                                                lauf.Text[size_t(glyphe.Quelle)] == U'\u200D');
        if (!haengtAn || glyphen_.size() == erste)
            cluster = Stelle(glyphe.Quelle);
        glyphen_.push_back({glyphe.Glyphe, font_.AdvanceWidth(glyphe.Glyphe), 0, 0, cluster});
    }
    return std::span(glyphen_).subspan(erste);
}

void Satz::Kerne(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks) const {
    auto& kerning = font_.Abgeleitet<Fonts::GlyphKerning>();
    if (kerning.IsEmpty())
        return;
    for (size_t i = 0; i + 1 < glyphen.size(); i++) {
        auto &vorn = glyphen[i], &hinten = glyphen[i + 1];
        if (rechtsNachLinks)
            hinten.XAdvance += kerning.Between(hinten.Glyph, vorn.Glyph);
        else
            vorn.XAdvance += kerning.Between(vorn.Glyph, hinten.Glyph);
    }
}

} // namespace

void TextShaper::ShapeVisual(std::u32string_view codepoints, const Fonts::TrueTypeFont& font, int direction,
                             bool applyFeatures, std::vector<ShapedGlyph>& glyphs) {
    Satz satz(font, applyFeatures, glyphs);
    if (direction != 1 && IstLatein(codepoints))
        satz.FormeLatein(codepoints);
    else
        satz.FormeZeile(codepoints, direction);
}

void TextShaper::ShapeRun(std::u32string_view codepoints, const Fonts::TrueTypeFont& font,
                          bool rechtsNachLinks, std::vector<ShapedGlyph>& glyphs) {
    Satz satz(font, true, glyphs);
    if (!rechtsNachLinks && IstLatein(codepoints))
        satz.FormeLatein(codepoints);
    else
        satz.FormeStueck(codepoints, rechtsNachLinks);
}

bool TextShaper::ResolveParagraphBaseDirection(std::u32string_view codepoints) {
    return BidiAlgorithm::ParagraphLevel(codepoints) == 1;
}

} // namespace Tervan::Global::Text
