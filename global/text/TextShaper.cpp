/*
 * Turns a line or a run of text into placed glyphs in visual order. A line is cut by direction,
 * the pieces are put in visual order, and each is cut again by script. Every script run takes the
 * same path: characters become glyphs in a shared buffer, lookups replace them, the result is
 * appended to the output with advances, marks are placed, and invisible glyphs are dropped. Plain
 * Latin text skips the cutting. Right-to-left pieces stay in reading order until they are complete
 * and are then reversed as a whole.
 */
#include "global/text/TextShaper.h"

#include "global/fonts/GlyphKerning.h"
#include "global/fonts/TrueTypeFont.h"
#include "global/text/BidiAlgorithm.h"
#include "global/text/Markenlage.h"
#include "global/text/Satzplan.h"
#include "global/text/ScriptItemizer.h"
#include "global/text/ScriptShaper.h"
#include "global/text/ThaiShaper.h"

#include <algorithm>

namespace Tervan::Global::Text {

using Fonts::Tag;

namespace {

constexpr Tag LigaturenAllgemein[] = {"ccmp", "liga", "clig"};
constexpr Tag MarkenAllgemein[] = {"mark", "mkmk"};
// These constants serve as template arguments of SatzplanFuer, so each stands for one plan in a
// font. They need static storage for that.
constexpr Merkmale Allgemein{LigaturenAllgemein, MarkenAllgemein};
constexpr Tag LigaturenThai[] = {"ccmp", "liga", "clig", "calt"};
constexpr Merkmale Thailaendisch{LigaturenThai, MarkenAllgemein};
constexpr Tag LigaturenHebraeisch[] = {"ccmp", "rlig", "calt"};
constexpr Tag MarkenHebraeisch[] = {"mark", "dist"};
constexpr Merkmale Hebraeisch{LigaturenHebraeisch, MarkenHebraeisch};

/// Working memory of a thread, so that a call allocates nothing once it has grown to the usual size.
struct Arbeitsplatz {
    std::vector<Zeichenart> Arten;
    BidiLevels Ebenen;
    // Where each directional run begins, with the text's length as a last entry, so that run n
    // ends where n + 1 begins.
    std::vector<int> Grenzen;
    std::vector<uint8_t> Laufebenen;
    std::vector<int> Ordnung;
    /// The characters of a run without its directional controls, and their places in the whole text.
    std::u32string Text;
    std::vector<Zeichenart> Textarten;
    std::vector<int> Stellen;
    std::vector<ScriptRun> Schriften;
    // Spans named `herkunft` look into this buffer, so it must not change between Reihe and
    // LassUnsichtbareWeg.
    Glyphenpuffer Puffer;
    std::vector<Zeichen> Normalisiert;
    std::vector<int> Anfaenge;
};

/// Neither marks nor scripts other than Latin nor anything that runs from right to left. Most lines of
/// a program are like this, and need none of the questions that other text raises.
bool IstLatein(std::u32string_view text) {
    // The soft hyphen lies in the range but is invisible, so it needs the longer way. Empty text
    // counts as Latin.
    constexpr char32_t weichesTrennzeichen = 0xAD, ersteAndere = 0x2EA;
    bool latein = true;
    for (char32_t c : text)
        latein &= c < ersteAndere && c != weichesTrennzeichen;
    return latein;
}

/// Embeddings, overrides and isolates: they have done their work once the levels are known.
bool IstSteuerzeichen(Zeichenart art) { return art.Richtung() >= BidiClass::LRE; }

Arbeitsplatz& Platz() {
    // Two calls at work on one thread at the same time would overwrite each other's data;
    // different threads don't meet.
    thread_local Arbeitsplatz platz;
    return platz;
}

/// One call.
class Satz {
public:
    Satz(const Fonts::TrueTypeFont& font, bool applyFeatures, std::vector<ShapedGlyph>& glyphen)
        : font_(font), applyFeatures_(applyFeatures), glyphen_(glyphen) {
        // The vector keeps its capacity, so a caller who passes the same one again saves the
        // allocation.
        glyphen_.clear();
    }
    ~Satz() {
        constexpr size_t ungewoehnlich = 0x10000;
        // After more than 65,536 glyphs the memory is given back, so that one huge text doesn't
        // burden the thread for good.
        if (glyphen_.size() > ungewoehnlich)
            platz_ = {};
    }

    void FormeZeile(std::u32string_view text, int richtung);
    void FormeStueck(std::u32string_view text, bool rechtsNachLinks) {
        // No levels are worked out here: the caller vouches that the whole text runs in one
        // direction.
        Zeichenart::Lies(text, platz_.Arten);
        FormeLauf(text, 0, text.size(), rechtsNachLinks);
    }
    /// For text that one glance shows to be plain.
    void FormeLatein(std::u32string_view text) { FormeAllgemein({text, {}, font_.Cmap()}); }

private:
    void FormeLauf(std::u32string_view text, size_t ab, size_t bis, bool rechtsNachLinks);
    void FormeSchrift(const Schriftlauf& lauf, Script schrift);
    template <const Merkmale& M>
    void FormeNach(const Schriftlauf& lauf);
    void FormeAllgemein(const Schriftlauf& lauf);
    void BildeGlyphen(const Schriftlauf& lauf);

    /// Puts the glyphs of a script run behind those that are there, with the font's advances; returns them.
    std::span<ShapedGlyph> Reihe(const Schriftlauf& lauf, std::span<const Zeichenglyphe> glyphen);
    /// Takes away again what had a say in its neighbours' forms and places but isn't drawn.
    std::span<ShapedGlyph> LassUnsichtbareWeg(const Schriftlauf& lauf,
                                              std::span<const Zeichenglyphe> herkunft);
    /// For fonts that have no places for marks.
    void SetzeMarken(const Schriftlauf& lauf, std::span<const Zeichenglyphe> herkunft,
                     std::span<ShapedGlyph> glyphen) const;
    void Kerne(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks) const;
    /// The place in the whole text of a character of the script run at work.
    int Stelle(int32_t quelle) const {
        // Say a run begins at 4 with a control character: stellen_ is then {5, 6, 7}. For a script
        // run starting at 1 in what is left, source 1 gives place 2, which is 7 in the whole text.
        size_t ort = versatz_ + static_cast<size_t>(quelle);
        return stellen_.empty() ? static_cast<int>(ort) : stellen_[ort];
    }

    const Fonts::TrueTypeFont& font_;
    // Consulted in FormeAllgemein alone: scripts with a shaper or a feature list of their own are
    // shaped in full regardless.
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
    // The kinds come first, since both the levels and every later cut read them.
    Zeichenart::Lies(text, platz_.Arten);
    platz_.Ebenen.Resolve(text, platz_.Arten, richtung);
    auto& ebenen = platz_.Ebenen.Levels();
    platz_.Grenzen.clear();
    platz_.Laufebenen.clear();
    // Levels 0 0 1 1 0 give the borders 0, 2, 4 and, from the line after the loop, 5, with the run
    // levels 0, 1, 0. Empty text leaves one border and no run.
    for (size_t i = 0; i < ebenen.size(); i++)
        if (i == 0 || ebenen[i] != ebenen[i - 1]) {
            platz_.Grenzen.push_back(static_cast<int>(i));
            platz_.Laufebenen.push_back(ebenen[i]);
        }
    platz_.Grenzen.push_back(static_cast<int>(text.size()));
    // Ordnung lists the runs from left to right: levels 1, 2, 1 give 2, 1, 0. Odd levels run from
    // right to left.
    BidiAlgorithm::Reorder(platz_.Laufebenen, platz_.Ordnung);
    for (int lauf : platz_.Ordnung)
        FormeLauf(text, size_t(platz_.Grenzen[lauf]), size_t(platz_.Grenzen[lauf + 1]),
                  platz_.Laufebenen[lauf] & 1);
}

void Satz::FormeLauf(std::u32string_view text, size_t ab, size_t bis, bool rechtsNachLinks) {
    auto teil = text.substr(ab, bis - ab);
    auto arten = std::span<const Zeichenart>(platz_.Arten).subspan(ab, bis - ab);
    // Must be reset, or a run without controls would look up its places in those of an earlier
    // run.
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
        // The views are taken after the loop because growing vectors may move their contents.
        teil = platz_.Text;
        arten = platz_.Textarten;
        stellen_ = platz_.Stellen;
        // From here on places count from the start of the shortened copy, and Stelle leads back to
        // the whole text.
        ab = 0;
    }
    // Glyphs before this belong to earlier runs and must stay out of the reversal below.
    size_t erste = glyphen_.size();
    ScriptItemizer::Itemize(teil, arten, platz_.Schriften);
    for (auto& schrift : platz_.Schriften) {
        size_t anfang = size_t(schrift.Start), laenge = size_t(schrift.Length);
        versatz_ = ab + anfang;
        FormeSchrift(
            {teil.substr(anfang, laenge), arten.subspan(anfang, laenge), font_.Cmap(), rechtsNachLinks},
            schrift.Script);
    }
    // One reversal for the whole run also puts its script runs in visual order. Placing and
    // kerning have finished by now, and both counted on reading order.
    if (rechtsNachLinks)
        std::reverse(glyphen_.begin() + static_cast<ptrdiff_t>(erste), glyphen_.end());
}

// What each script needs ------------------------------------------------------------------------

void Satz::FormeSchrift(const Schriftlauf& lauf, Script schrift) {
    switch (schrift) {
    case Script::Thai:
    case Script::Lao:
        ThaiShaper::BildeGlyphen(lauf, platz_.Puffer);
        return FormeNach<Thailaendisch>(lauf);
    case Script::Arabic:
    case Script::Syriac:
        // Against its direction it is not joined.
        if (!lauf.RechtsNachLinks)
            return FormeAllgemein(lauf);
        break;
    case Script::Hebrew:
        // Hebrew from left to right leaves the switch, gets no shaper and ends in FormeAllgemein.
        if (!lauf.RechtsNachLinks)
            break;
        BildeGlyphen(lauf);
        return FormeNach<Hebraeisch>(lauf);
    default:
        break;
    }
    auto* shaper = ScriptShaper::Fuer(font_, schrift);
    if (!shaper)
        return FormeAllgemein(lauf);
    shaper->BildeGlyphen(lauf, platz_.Normalisiert, platz_.Puffer);
    // Taken after shaping, as lookups change the number of glyphs. Reihe adds one output glyph for
    // each entry, and placing relies on the two rows matching. Invisible glyphs go last, since
    // placing still has to see them.
    auto herkunft = platz_.Puffer.Alle();
    shaper->Platziere(Reihe(lauf, herkunft), herkunft, lauf.RechtsNachLinks);
    LassUnsichtbareWeg(lauf, herkunft);
}

template <const Merkmale& M>
void Satz::FormeNach(const Schriftlauf& lauf) {
    auto& plan = font_.Abgeleitet<SatzplanFuer<M>>();
    plan.Ersetze(platz_.Puffer);
    auto herkunft = platz_.Puffer.Alle();
    auto glyphen = Reihe(lauf, herkunft);
    // A font without lookups for marks gets them placed by Markenlage instead.
    if (plan.KenntMarken())
        plan.Platziere(glyphen, herkunft, lauf.RechtsNachLinks);
    else
        SetzeMarken(lauf, herkunft, glyphen);
    LassUnsichtbareWeg(lauf, herkunft);
}

void Satz::SetzeMarken(const Schriftlauf& lauf, std::span<const Zeichenglyphe> herkunft,
                       std::span<ShapedGlyph> glyphen) const {
    // Runs without nonspacing marks return at once, and the font need not derive a Markenlage for
    // them.
    if (std::ranges::any_of(lauf.Arten, [](auto art) { return art.Richtung() == BidiClass::NSM; }))
        font_.Abgeleitet<Markenlage>().Setze(lauf, herkunft, glyphen);
}

void Satz::BildeGlyphen(const Schriftlauf& lauf) {
    if (Normalform::IstNoetig(lauf))
        Normalform::BildeGlyphen(lauf, Normalform::LassGanz, platz_.Normalisiert, platz_.Puffer);
    else
        lauf.BildeGlyphen(platz_.Puffer);
}

// There are three ways. A font with positioning rules gets the full plan. One without gets
// substitution, marks set by Markenlage, and pair kerning. With features off, the characters'
// glyphs stand side by side with their plain advances.
void Satz::FormeAllgemein(const Schriftlauf& lauf) {
    BildeGlyphen(lauf);
    if (applyFeatures_ && font_.Abgeleitet<GposEngine>().HasAny())
        return FormeNach<Allgemein>(lauf);
    if (applyFeatures_)
        font_.Abgeleitet<SatzplanFuer<Allgemein>>().Ersetze(platz_.Puffer);
    auto herkunft = platz_.Puffer.Alle();
    auto glyphen = Reihe(lauf, herkunft);
    if (applyFeatures_)
        SetzeMarken(lauf, herkunft, glyphen);
    auto gesehene = LassUnsichtbareWeg(lauf, herkunft);
    // Kerning comes after the invisible glyphs are gone, so that two letters with a joiner between
    // them count as neighbours.
    if (applyFeatures_)
        Kerne(gesehene, lauf.RechtsNachLinks);
}

// Where kinds are known, clusters never fall within the run: 3, 2, 4 becomes 2, 2, 4. The returned
// span holds until glyphen_ grows again.
std::span<ShapedGlyph> Satz::Reihe(const Schriftlauf& lauf, std::span<const Zeichenglyphe> glyphen) {
    size_t erste = glyphen_.size();
    if (lauf.Arten.empty()) {
        glyphen_.resize(erste + glyphen.size());
        for (size_t i = 0; i < glyphen.size(); i++)
            glyphen_[erste + i] = {glyphen[i].Glyphe, font_.AdvanceWidth(glyphen[i].Glyphe), 0, 0,
                                   Stelle(glyphen[i].Quelle)};
        return std::span(glyphen_).subspan(erste);
    }
    // Marks and joiners belong to what they stand on.
    auto& anfaenge = platz_.Anfaenge;
    anfaenge.resize(lauf.Text.size());
    for (size_t i = 0; i < anfaenge.size(); i++) {
        // For "A", U+0301, "B" at places 0, 1, 2 the clusters are 0, 0, 2. A mark that opens the
        // run has nothing to stand on and keeps its own place.
        bool haengtAn = i > 0 && (lauf.Arten[i].IstKombinierend() || lauf.Text[i] == U'\u200D');
        anfaenge[i] = haengtAn ? anfaenge[i - 1] : Stelle(static_cast<int32_t>(i));
    }
    for (auto& glyphe : glyphen)
        glyphen_.push_back(
            {glyphe.Glyphe, font_.AdvanceWidth(glyphe.Glyphe), 0, 0, anfaenge[size_t(glyphe.Quelle)]});
    // What has changed places belongs to what it has passed.
    for (size_t i = glyphen_.size(); i-- > erste + 1;)
        glyphen_[i - 1].Cluster = std::min(glyphen_[i - 1].Cluster, glyphen_[i].Cluster);
    return std::span(glyphen_).subspan(erste);
}

std::span<ShapedGlyph> Satz::LassUnsichtbareWeg(const Schriftlauf& lauf,
                                                std::span<const Zeichenglyphe> herkunft) {
    // Counts back from the end, so the run's glyphs must be the last ones in the output and match
    // `herkunft` one for one.
    size_t erste = glyphen_.size() - herkunft.size(), anzahl = erste;
    if (!lauf.Arten.empty()) {
        // Closes the gaps in place: the writing index never overtakes the reading one. Spans over
        // the old row no longer fit afterwards.
        for (size_t i = 0; i < herkunft.size(); i++)
            if (!herkunft[i].Ist(Zeichenglyphe::Unsichtbar))
                glyphen_[anzahl++] = glyphen_[erste + i];
        glyphen_.resize(anzahl);
    }
    return std::span(glyphen_).subspan(erste);
}

void Satz::Kerne(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks) const {
    auto& kerning = font_.Abgeleitet<Fonts::GlyphKerning>();
    if (kerning.IsEmpty())
        return;
    // Written as i + 1 < size, because size - 1 would wrap around for an empty row.
    for (size_t i = 0; i + 1 < glyphen.size(); i++) {
        auto &vorn = glyphen[i], &hinten = glyphen[i + 1];
        // The row is still in reading order here, so `hinten` will stand to the left of `vorn`.
        // The pair is looked up as it will be seen, and the left glyph's advance takes the
        // correction.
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
    // With direction 1 even plain Latin needs the levels: in a right-to-left line the full stop of
    // "abc." moves to the left end.
    if (direction != 1 && IstLatein(codepoints))
        satz.FormeLatein(codepoints);
    else
        satz.FormeZeile(codepoints, direction);
}

void TextShaper::ShapeRun(std::u32string_view codepoints, const Fonts::TrueTypeFont& font,
                          bool rechtsNachLinks, std::vector<ShapedGlyph>& glyphs) {
    // Unlike ShapeVisual, a single run is shaped with features on in every case.
    Satz satz(font, true, glyphs);
    if (!rechtsNachLinks && IstLatein(codepoints))
        satz.FormeLatein(codepoints);
    else
        satz.FormeStueck(codepoints, rechtsNachLinks);
}

bool TextShaper::ResolveParagraphBaseDirection(std::u32string_view codepoints) {
    // Level 1 is a paragraph from right to left.
    return BidiAlgorithm::ParagraphLevel(codepoints) == 1;
}

} // namespace Tervan::Global::Text
