/*
 * Chooses a shaper for a script and font, and holds what all shapers share. Fuer asks a store kept
 * by the font, which makes each shaper on first request and remembers a null answer too.
 * BildeGlyphen then normalises the run into glyphs and hands them to the derived class's Forme;
 * placing is a later, separate step. The helpers at the end insert circles under loose marks and
 * try out whether a font joins two glyphs.
 */
#include "global/text/ScriptShaper.h"

#include "global/fonts/TrueTypeFont.h"
#include "global/text/ArabicShaper.h"
#include "global/text/BrahmicShaper.h"
#include "global/text/KhmerShaper.h"
#include "global/text/MyanmarShaper.h"
#include "global/text/Schriftnamen.h"
#include "global/text/UniversalShaper.h"

#include <array>
#include <memory>
#include <mutex>

namespace Tervan::Global::Text {

using Fonts::Tag;

namespace {

constexpr Tag FuerAlleSchriften[] = {"DFLT", "dflt", "latn"};
/// Pair kerning is not among them.
constexpr Tag Platz[] = {"abvm", "blwm", "curs", "dist", "mark", "mkmk"};

// A font without the script's own tags can still answer under a general one, which is why Erzeuge
// checks what kind of tag was found.
std::vector<Tag> Namen(Script schrift) {
    auto eigene = Schriftnamen(schrift);
    std::vector<Tag> namen(eigene.begin(), eigene.end());
    namen.insert(namen.end(), std::begin(FuerAlleSchriften), std::end(FuerAlleSchriften));
    return namen;
}

std::unique_ptr<ScriptShaper> Erzeuge(const Fonts::TrueTypeFont& font, Script schrift) {
    auto eigene = Schriftnamen(schrift);
    // Hebrew has a tag but needs no shaper: the caller treats it with feature lists of its own or
    // as general text.
    if (eigene.empty() || schrift == Script::Hebrew)
        return {};
    // These two get their shaper before the font is asked, thus even when it has no rules under
    // their tags.
    if (schrift == Script::Arabic || schrift == Script::Syriac)
        return std::make_unique<ArabicShaper>(font, schrift);
    // Without rules for the script the designer wants its characters as they come.
    Tag gefunden = font.Abgeleitet<GsubEngine>().Features(Namen(schrift)).Schrift();
    if (std::find(eigene.begin(), eigene.end(), gefunden) == eigene.end())
        return {};
    switch (schrift) {
    case Script::Khmer:
        return std::make_unique<KhmerShaper>(font);
    case Script::Myanmar:
        // The older Myanmar tag counts as plain text; "mym2" gets the shaper.
        if (gefunden == Tag("mymr"))
            return {};
        return std::make_unique<MyanmarShaper>(font);
    case Script::Devanagari:
    case Script::Bengali:
    case Script::Gurmukhi:
    case Script::Gujarati:
    case Script::Oriya:
    case Script::Tamil:
    case Script::Telugu:
    case Script::Kannada:
    case Script::Malayalam:
        // The lowest byte of a tag is its last letter: "dev2" and "deva" go to BrahmicShaper,
        // "dev3" falls through to UniversalShaper.
        if ((gefunden.Wert() & 0xFF) != '3')
            return std::make_unique<BrahmicShaper>(font, schrift);
        [[fallthrough]];
    default:
        return std::make_unique<UniversalShaper>(font, schrift);
    }
}

/// Those of one font, each made when its script first appears.
class Vorrat {
public:
    explicit Vorrat(const Fonts::TrueTypeFont& font) : font_(font) {}
    const ScriptShaper* Hole(Script schrift) const {
        auto& fach = faecher_[size_t(schrift)];
        // One flag for each script, so that threads wait only for the shaper they ask for. If
        // making it throws, the flag stays unset and the next call tries again.
        std::call_once(fach.Einmal, [&] { fach.Shaper = Erzeuge(font_, schrift); });
        return fach.Shaper.get();
    }

private:
    struct Fach {
        std::once_flag Einmal;
        std::unique_ptr<const ScriptShaper> Shaper;
    };
    const Fonts::TrueTypeFont& font_;
    mutable std::array<Fach, 256> faecher_;
};

} // namespace

const ScriptShaper* ScriptShaper::Fuer(const Fonts::TrueTypeFont& font, Script schrift) {
    return font.Abgeleitet<Vorrat>().Hole(schrift);
}

// Members are set in the order of their declaration: the engines must come before the features and
// lookups taken from them, and font_ before Glyphe reads it for the circle.
ScriptShaper::ScriptShaper(const Fonts::TrueTypeFont& font, Script schrift, Normalform::Regel regel,
                           Markenbreite markenbreite)
    : font_(font), schrift_(schrift), gsub_(font.Abgeleitet<GsubEngine>()),
      gpos_(font.Abgeleitet<GposEngine>()), features_(gsub_.Features(Namen(schrift))), regel_(regel),
      markenbreite_(markenbreite), platzieren_(gpos_.Folge(Platz, Namen(schrift))),
      kreis_(Glyphe(U'\u25CC')) {}

uint16_t ScriptShaper::Glyphe(char32_t zeichen) const { return static_cast<uint16_t>(font_.Cmap()[zeichen]); }

void ScriptShaper::BildeGlyphen(const Schriftlauf& lauf, std::vector<Zeichen>& zeichen,
                                Glyphenpuffer& glyphen) const {
    Normalform::BildeGlyphen(lauf, regel_, zeichen, glyphen);
    Forme(zeichen, glyphen);
}

void ScriptShaper::SetzeKreise(Glyphenpuffer& glyphen, Zeichenglyphe kreis,
                               std::span<const size_t> orte) const {
    kreis.Glyphe = kreis_;
    // From the back, so that places still to come stay right: with 2 and 5, inserting at 2 first
    // would move the second to 6. A font without the circle's glyph gets none.
    for (size_t i = orte.size(); kreis_ != 0 && i-- > 0;) {
        kreis.Silbe = glyphen[orte[i]].Silbe;
        kreis.Quelle = glyphen[orte[i]].Quelle;
        *glyphen.Ersetze(orte[i], 0, 1) = kreis;
    }
}

bool ScriptShaper::Verbindet(const Lookupfolge& folge, uint16_t erste, uint16_t zweite) const {
    Glyphenpuffer glyphen;
    auto beide = glyphen.Beginne(2);
    beide[0] = {erste, 0};
    beide[1] = {zweite, 1};
    // With all mask bits set, no lookup is held back by its feature's mask. A lookup that merely
    // changes the two shapes leaves two glyphs and so doesn't count.
    beide[0].Maske = beide[1].Maske = ~0u;
    Ersetze(glyphen, folge);
    return glyphen.size() == 1;
}

} // namespace Tervan::Global::Text
