/*
 * Shapes Arabic and Syriac text: it works out how each character joins its neighbours and has the
 * font put in the matching glyphs. The constructor turns the font's features into stages and notes
 * whether any of them deals with joining shapes. `Forme` gets one form per character from `Join`,
 * then either marks the glyphs with the bit of their form or, if the font has no such rules, puts
 * in glyphs of ready-made shape characters. Only after that do the stages run, in the order in
 * which they were added.
 */
#include "global/text/ArabicShaper.h"

#include "global/text/Schreibformen.h"

#include <algorithm>

namespace Tervan::Global::Text {

using enum JoiningType;

namespace {

// Behind and before follow the order of the text, not the line. JoinCausing is in neither group,
// so `Join` tests for it separately.
bool VerbindetNachHinten(JoiningType art) { return art == LeftJoining || art == DualJoining; }
bool VerbindetNachVorn(JoiningType art) { return art == RightJoining || art == DualJoining; }

bool IstAlaph(char32_t zeichen) { return zeichen == 0x710; }
bool IstDalathOderRish(char32_t zeichen) {
    return zeichen == 0x715 || zeichen == 0x716 || zeichen == 0x72A || zeichen == 0x72F;
}
/// Chooses how the letter before it has its shape.
bool IstVariante(char32_t zeichen) { return (zeichen >= 0x180B && zeichen <= 0x180D) || zeichen == 0x180F; }

/// An Alaph that its neighbour doesn't reach out to.
JoiningForm FormDesAlaph(char32_t davor) {
    // 0 stands for the start of the text or a neighbour that never joins.
    if (davor == 0)
        return JoiningForm::Isolated;
    return IstDalathOderRish(davor) ? JoiningForm::Final3 : JoiningForm::Final2;
}

} // namespace

// Each character gets the form that its predecessor allows, and the next one may still change it.
// Of three dual-joining letters the second starts as Final and turns the first into Initial; the
// third then turns the second into Medial. Transparent marks are skipped, so letters join across
// them.
std::vector<JoiningForm> ArabicJoiner::Join(std::span<const Zeichen> zeichen) {
    std::vector<JoiningForm> formen(zeichen.size());
    auto vorige = NonJoining;
    size_t vorigerOrt = 0;
    for (size_t i = 0; i < zeichen.size(); i++) {
        auto art = zeichen[i].Art.Verbindung();
        if (art == Transparent)
            continue;
        auto& davor = formen[vorigerOrt];
        bool buchstabe = art != NonJoining && art != JoinCausing;
        if (VerbindetNachHinten(vorige) && (VerbindetNachVorn(art) || art == JoinCausing))
            davor = davor == JoiningForm::Final ? JoiningForm::Medial : JoiningForm::Initial;
        else if (buchstabe && vorige != NonJoining && IstAlaph(zeichen[vorigerOrt].Wert))
            davor = davor == JoiningForm::Final ? JoiningForm::Medial2 : JoiningForm::Isolated;
        // A join-causing character keeps None, yet as `vorige` it makes the next letter a joined
        // one.
        if (art != JoinCausing) {
            bool verbunden = VerbindetNachVorn(art) && (VerbindetNachHinten(vorige) || vorige == JoinCausing);
            formen[i] = verbunden ? JoiningForm::Final : JoiningForm::Isolated;
            if (!verbunden && IstAlaph(zeichen[i].Wert))
                formen[i] = FormDesAlaph(vorige == NonJoining ? 0 : zeichen[vorigerOrt].Wert);
        }
        vorige = art;
        vorigerOrt = i;
    }
    // Going forward hands the form on through several selectors in a row.
    for (size_t i = 1; i < zeichen.size(); i++)
        if (IstVariante(zeichen[i].Wert))
            formen[i] = formen[i - 1];
    return formen;
}

Fonts::Tag ArabicJoiner::Feature(JoiningForm form) {
    // Indexed by the form, so the order must be that of `JoiningForm`.
    constexpr Fonts::Tag features[] = {{}, "isol", "init", "medi", "fina", "fin2", "fin3", "med2"};
    return features[size_t(form)];
}

ArabicShaper::ArabicShaper(const Fonts::TrueTypeFont& font, Script schrift)
    : ScriptShaper(font, schrift, Normalform::LassGanz, Markenbreite::Nachher) {
    constexpr uint32_t alle = Zeichenglyphe::FuerAlle;
    constexpr uint16_t joiner = Lookupfolge::MitJoiner;
    auto nimm = [&](std::initializer_list<Merkmal> merkmale) {
        // Features that the font lacks leave no stage; `ohneFormen_` depends on that.
        if (auto folge = Folge(merkmale); folge.Bloecke() > 0)
            stufen_.push_back(std::move(folge));
    };
    nimm({{"ccmp", alle, joiner}, {"locl", alle, joiner}});
    using enum JoiningForm;
    size_t davor = stufen_.size();
    for (auto form : {Isolated, Final, Final2, Final3, Medial, Medial2, Initial})
        nimm({{ArabicJoiner::Feature(form), ArabicJoiner::Maske(form), joiner}});
    ohneFormen_ = stufen_.size() == davor;
    nimm({{"rlig", alle, joiner}});
    nimm({{"rclt", alle, joiner}, {"calt", alle, joiner}});
    nimm({{"liga"}, {"clig"}, {"mset"}});
}

void ArabicShaper::Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const {
    auto formen = ArabicJoiner::Join(zeichen);
    if (ohneFormen_)
        FormeMitZeichen(zeichen, formen, glyphen);
    auto alle = glyphen.Alle();
    // The fallback may have removed glyphs, so that indices no longer match the characters.
    for (size_t i = 0; i < alle.size() && !ohneFormen_; i++)
        // Letters that never join have no other shape.
        if (zeichen[i].Art.Verbindung() != NonJoining)
            alle[i].Maske |= ArabicJoiner::Maske(formen[i]);
    for (auto& stufe : stufen_)
        Ersetze(glyphen, stufe);
}

/// Old fonts have a character for each shape of a letter, as files once had them.
void ArabicShaper::FormeMitZeichen(std::span<const Zeichen> zeichen, std::span<const JoiningForm> formen,
                                   Glyphenpuffer& glyphen) const {
    constexpr char32_t lam = 0x644, nachLam = 0x10000;
    auto glyphe = [&](char32_t buchstabe, JoiningForm form) -> uint16_t {
        // Column of the table for each form. Column 0 holds the letter itself, so 0 means that
        // there is no such shape; Final, with the value 4, leads to column 2.
        constexpr int spalten[] = {0, 1, 3, 4, 2, 0, 0, 0};
        auto* reihe = std::lower_bound(std::begin(schreibformen), std::end(schreibformen), buchstabe,
                                       [](auto& eintrag, char32_t c) { return eintrag[0] < c; });
        int spalte = spalten[size_t(form)];
        bool da = spalte != 0 && reihe != std::end(schreibformen) && (*reihe)[0] == buchstabe;
        return da ? Glyphe((*reihe)[spalte]) : uint16_t(0);
    };
    // From the end: where two become one, what stands before them keeps its place.
    for (size_t i = zeichen.size(); i-- > 0;) {
        if (i + 1 < zeichen.size() && zeichen[i].Wert == lam) {
            // A lam that is Medial joins what stands before it, so the pair as a whole is Final.
            // With U+0627 behind the lam, the row sought is 0x10627.
            auto form = formen[i] == JoiningForm::Medial ? JoiningForm::Final : JoiningForm::Isolated;
            if (uint16_t beide = glyphe(zeichen[i + 1].Wert | nachLam, form)) {
                glyphen.Ersetze(i + 1, 1, 0);
                glyphen[i].Glyphe = beide;
                continue;
            }
        }
        // Glyph 0 means that the table or the font has nothing; the ordinary glyph stays.
        if (uint16_t andere = glyphe(zeichen[i].Wert, formen[i]);
            andere != 0 && zeichen[i].Art.Verbindung() != NonJoining)
            glyphen[i].Glyphe = andere;
    }
}

} // namespace Tervan::Global::Text
