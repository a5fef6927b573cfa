/*
 * Shapes Khmer text by sorting each syllable into the order in which it is drawn and then
 * replacing glyphs. Forme gives each glyph a role from its character, has the text split by
 * Silbenende and lets Ordne move glyphs and set their feature masks. The substitutions come last,
 * in two passes, because the first depends on those masks and on the new order.
 */
#include "global/text/KhmerShaper.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

// The order matters: Silbenende takes everything below Coeng as the start of something new, and
// Coeng to Marke as signs that need a base.
enum Rolle : uint8_t { Sonstiges, Konsonant, Ra, Coeng, VokalDavor, Marke, Verbinder };
enum Maske : uint32_t { Pref = 2, Blwf = 4, Abvf = 8, Pstf = 16, Cfar = 32 };

Rolle RolleVon(const Zeichen& zeichen) {
    if (zeichen.Wert == 0x179A)
        return Ra;
    if (zeichen.Wert == 0x17D2)
        return Coeng;
    if (zeichen.Wert >= 0x17C1 && zeichen.Wert <= 0x17C3)
        return VokalDavor;
    if (zeichen.Wert == U'\u200C' || zeichen.Wert == U'\u200D')
        return Verbinder;
    switch (zeichen.Art.Rolle()) {
    case Silbenrolle::Consonant:
    case Silbenrolle::Consonant_Placeholder:
    case Silbenrolle::Vowel_Independent:
        return Konsonant;
    default:
        return zeichen.Art.IstKombinierend() ? Marke : zeichen.Wert == 0x25CC ? Konsonant : Sonstiges;
    }
}

// Returns the place behind the syllable that begins at `ab`, at least one glyph on. `lose` tells
// that it begins with a sign and has no base.
size_t Silbenende(std::span<const Zeichenglyphe> glyphen, size_t ab, bool& lose) {
    lose = glyphen[ab].Rolle >= Coeng && glyphen[ab].Rolle <= Marke;
    size_t i = ab + 1;
    if (glyphen[ab].Rolle == Sonstiges || glyphen[ab].Rolle == Verbinder)
        return i;
    // A leading Coeng goes through the loop itself, so that it takes its consonant along;
    // otherwise the syllable would end in front of that consonant.
    i -= glyphen[ab].Rolle == Coeng;
    for (; i < glyphen.size(); i++) {
        size_t weiter = i;
        while (weiter < glyphen.size() && glyphen[weiter].Rolle == Verbinder)
            weiter++;
        // Joiners belong to the syllable only if a sign follows. Consonant, joiner, mark is one
        // syllable of three glyphs; with a consonant in place of the mark it ends after the first.
        if (weiter == glyphen.size() || glyphen[weiter].Rolle < Coeng)
            return i;
        i = weiter;
        if (glyphen[i].Rolle == Coeng && i + 1 < glyphen.size() &&
            (glyphen[i + 1].Rolle == Konsonant || glyphen[i + 1].Rolle == Ra))
            i++;
    }
    return i;
}

// The syllable must not be empty, as `subspan(1)` needs a first glyph. That one gets none of these
// masks, being the base.
void Ordne(std::span<Zeichenglyphe> silbe) {
    for (auto& glyphe : silbe.subspan(1))
        glyphe.Maske |= Blwf | Abvf | Pstf;
    const auto istVokal = [](auto& glyphe) { return glyphe.Rolle == VokalDavor; };
    // Looks at no more than two Coeng, and the first that has a Ra behind it ends the search.
    for (size_t i = 1, untere = 0; i + 1 < silbe.size() && untere < 2; i++) {
        if (silbe[i].Rolle != Coeng)
            continue;
        untere++;
        if (silbe[i + 1].Rolle != Ra)
            continue;
        silbe[i].Maske |= Pref;
        silbe[i + 1].Maske |= Pref;
        const auto rest = silbe.subspan(i + 2);
        for (auto& glyphe : rest)
            glyphe.Maske |= Cfar;
        // What is moved later stands further in front.
        ScriptShaper::NachVorn(silbe.first(i), istVokal);
        const size_t vokale = ScriptShaper::NachVorn(rest, istVokal);
        // With consonant, Coeng, Ra, vowel, `i` is 1 and `vokale` 1. The first rotation gives
        // Coeng, Ra, vowel, consonant, the second puts the vowel in front of Coeng and Ra.
        std::rotate(silbe.begin(), silbe.begin() + ptrdiff_t(i), silbe.begin() + ptrdiff_t(i + 2 + vokale));
        std::rotate(silbe.begin(), silbe.begin() + 2, silbe.begin() + ptrdiff_t(2 + vokale));
        return;
    }
    ScriptShaper::NachVorn(silbe, istVokal);
}

} // namespace

KhmerShaper::KhmerShaper(const Fonts::TrueTypeFont& font)
    : ScriptShaper(font, Script::Khmer, Normalform::Zerlege, Markenbreite::Bleibt) {
    constexpr uint16_t silbe = Lookupfolge::NurInSilbe;
    constexpr uint16_t verbinder = Lookupfolge::MitJoiner | Lookupfolge::MitNonJoiner;
    constexpr uint16_t genau = silbe | verbinder;
    constexpr uint32_t alle = Zeichenglyphe::FuerAlle;
    // The masked features begin only at glyphs that Ordne has marked, and with `genau` they match
    // within one syllable and do not skip unnamed joiners.
    konsonanten_ = Folge({{"locl", alle, silbe},
                          {"ccmp", alle, silbe},
                          {"pref", Pref, genau},
                          {"blwf", Blwf, genau},
                          {"abvf", Abvf, genau},
                          {"pstf", Pstf, genau},
                          {"cfar", Cfar, genau}});
    zeichen_ = Folge({{"pres", alle, verbinder},
                      {"abvs", alle, verbinder},
                      {"blws", alle, verbinder},
                      {"psts", alle, verbinder},
                      {"clig"},
                      {"calt"},
                      {"rlig"},
                      {"rclt"}});
}

void KhmerShaper::Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const {
    // Glyph and character are paired by index, so this must happen before anything adds, removes
    // or moves glyphs.
    auto alle = glyphen.Alle();
    for (size_t i = 0; i < alle.size(); i++)
        alle[i].Rolle = RolleVon(zeichen[i]);
    Zeichenglyphe kreis;
    kreis.Rolle = Konsonant;
    Teile(glyphen, kreis, Silbenende);
    FuerSilben(glyphen, [](auto silbe, size_t) { Ordne(silbe); });
    Ersetze(glyphen, konsonanten_);
    Ersetze(glyphen, zeichen_);
}

} // namespace Tervan::Global::Text
