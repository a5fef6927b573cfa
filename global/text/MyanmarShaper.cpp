/*
 * Shapes Burmese text: gives each glyph a role, cuts the run into syllables, sorts each syllable
 * into the order in which it is drawn and applies the font's substitutions. The roles decide both
 * where a syllable ends and where its glyphs go. The first stage of substitutions runs before the
 * sorting, the others after it, in the order in which the constructor added them.
 */
#include "global/text/MyanmarShaper.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

// The order matters: Silbenende takes a role below Stapler as the start of the next syllable, and
// one from Stapler to Marke as lacking a base when it comes first.
enum Rolle : uint8_t {
    Sonstiges,
    Konsonant,
    /// Those that stand above the next consonant.
    Kinzi,
    Stapler,
    Asat,
    MittleresR,
    VokalDavor,
    VokalDarunter,
    Anusvara,
    Variante,
    Marke,
    Verbinder,
};
enum Lage : uint8_t { VokalLinks, KonsonantDavor, Basis, NachBasis, VorUnteren, Darunter, NachUnteren };

Rolle RolleVon(const Zeichen& zeichen) {
    switch (zeichen.Wert) {
    case 0x1004:
    case 0x101B:
    case 0x105A:
        return Kinzi;
    case 0x1039:
        return Stapler;
    case 0x103A:
        return Asat;
    case 0x103C:
        return MittleresR;
    case 0x1031:
    case 0x1084:
        return VokalDavor;
    case 0x102F:
    case 0x1030:
    case 0x1058:
    case 0x1059:
        return VokalDarunter;
    case 0x1032:
    case 0x1036:
        return Anusvara;
    case 0x200C:
    case 0x200D:
        return Verbinder;
    }
    if (zeichen.Wert >= 0xFE00 && zeichen.Wert <= 0xFE0F)
        return Variante;
    switch (zeichen.Art.Rolle()) {
    case Silbenrolle::Consonant:
    case Silbenrolle::Consonant_Placeholder:
    case Silbenrolle::Vowel_Independent:
    case Silbenrolle::Number:
        return Konsonant;
    default:
        return zeichen.Art.IstKombinierend() ? Marke : zeichen.Wert == 0x25CC ? Konsonant : Sonstiges;
    }
}
bool IstKonsonant(const Zeichenglyphe& glyphe) { return glyphe.Rolle == Konsonant || glyphe.Rolle == Kinzi; }

// The three glyphs count only with a consonant behind them, because Ordne takes the fourth as the
// base.
bool HatKinzi(std::span<const Zeichenglyphe> glyphen, size_t ab) {
    return ab + 3 < glyphen.size() && glyphen[ab].Rolle == Kinzi && glyphen[ab + 1].Rolle == Asat &&
           glyphen[ab + 2].Rolle == Stapler && IstKonsonant(glyphen[ab + 3]);
}

size_t Silbenende(std::span<const Zeichenglyphe> glyphen, size_t ab, bool& lose) {
    lose = glyphen[ab].Rolle >= Stapler && glyphen[ab].Rolle <= Marke;
    size_t i = HatKinzi(glyphen, ab) ? ab + 4 : ab + 1;
    if (glyphen[ab].Rolle == Sonstiges || glyphen[ab].Rolle == Verbinder)
        return i;
    // A syllable that opens with a Stapler is read from that glyph on, so that the loop also takes
    // in the consonant after it.
    i -= glyphen[ab].Rolle == Stapler;
    for (; i < glyphen.size(); i++) {
        if (glyphen[i].Rolle == Verbinder)
            return i + 1;
        if (glyphen[i].Rolle < Stapler)
            return i;
        if (glyphen[i].Rolle == Stapler && i + 1 < glyphen.size() && IstKonsonant(glyphen[i + 1]))
            i++;
    }
    return i;
}

// 0x1000 0x103C 0x1031 get the places Basis, KonsonantDavor and VokalLinks, and so become 0x1031
// 0x103C 0x1000.
void Ordne(std::span<Zeichenglyphe> silbe) {
    size_t basis = HatKinzi(silbe, 0) ? 3 : 0;
    // 0x1004 0x103A 0x1039 0x1000 becomes 0x1000 0x1004 0x103A 0x1039: the first three go behind
    // their base.
    for (size_t i = 0; i < basis; i++)
        silbe[i].Lage = NachBasis;
    silbe[basis].Lage = Basis;
    uint8_t lage = NachBasis;
    for (size_t i = basis + 1; i < silbe.size(); i++) {
        auto& glyphe = silbe[i];
        if (glyphe.Rolle == MittleresR) {
            glyphe.Lage = KonsonantDavor;
        } else if (glyphe.Rolle == VokalDavor) {
            glyphe.Lage = VokalLinks;
        } else if (glyphe.Rolle == Variante) {
            glyphe.Lage = silbe[i - 1].Lage;
        } else if (lage == Darunter && glyphe.Rolle == Anusvara) {
            // 0x1000 0x102F 0x1036 becomes 0x1000 0x1036 0x102F. Once another mark has moved
            // `lage` on to NachUnteren, an Anusvara gets that place too.
            glyphe.Lage = VorUnteren;
        } else {
            if (glyphe.Rolle == VokalDarunter)
                lage = lage == NachUnteren ? NachUnteren : Darunter;
            else if (lage == Darunter)
                lage = NachUnteren;
            glyphe.Lage = lage;
        }
    }
    // Has to be stable: glyphs of equal place, such as the three of a Kinzi, must keep their
    // order.
    std::stable_sort(silbe.begin(), silbe.end(), [](auto& a, auto& b) { return a.Lage < b.Lage; });
}

} // namespace

MyanmarShaper::MyanmarShaper(const Fonts::TrueTypeFont& font)
    : ScriptShaper(font, Script::Myanmar, Normalform::Zerlege, Markenbreite::Vorher) {
    constexpr uint16_t silbe = Lookupfolge::NurInSilbe, joiner = Lookupfolge::MitJoiner;
    constexpr uint32_t alle = Zeichenglyphe::FuerAlle;
    stufen_.push_back(Folge({{"locl", alle, silbe}, {"ccmp", alle, silbe}}));
    // A stage for each feature, so that the next one sees the whole run with the glyphs that the
    // one before has put in.
    for (Fonts::Tag feature :
         {Fonts::Tag("rphf"), Fonts::Tag("pref"), Fonts::Tag("blwf"), Fonts::Tag("pstf")})
        stufen_.push_back(Folge({{feature, alle, silbe | joiner}}));
    stufen_.push_back(Folge({{"pres", alle, joiner},
                             {"abvs", alle, joiner},
                             {"blws", alle, joiner},
                             {"psts", alle, joiner},
                             {"calt"},
                             {"clig"},
                             {"liga"},
                             {"rlig"},
                             {"rclt"}}));
}

void MyanmarShaper::Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const {
    auto alle = glyphen.Alle();
    // Has to come before the first Ersetze, while glyph i still belongs to character i.
    for (size_t i = 0; i < alle.size(); i++)
        alle[i].Rolle = RolleVon(zeichen[i]);
    Zeichenglyphe kreis;
    kreis.Rolle = Konsonant;
    Teile(glyphen, kreis, Silbenende);
    Ersetze(glyphen, stufen_[0]);
    FuerSilben(glyphen, [](auto silbe, size_t) { Ordne(silbe); });
    for (size_t i = 1; i < stufen_.size(); i++)
        Ersetze(glyphen, stufen_[i]);
}

} // namespace Tervan::Global::Text
