/*
 * Shapes nine scripts of India syllable by syllable, since their signs are often drawn elsewhere
 * than they are written. Each glyph first gets a role and a position; the text is then cut into
 * syllables, and `Ordne` sorts each by position and marks which features may touch which glyph.
 * The consonant features run next, one after the other. `OrdneNeu` then looks at what the font
 * really made of the glyphs and moves left-hand signs and the R to their final places, before the
 * last features run. The two steps use separate `Silbe` objects, so what passes between them is
 * only what is stored in the glyphs.
 */
#include "global/text/BrahmicShaper.h"

#include "global/text/BrahmicSilben.h"

#include <algorithm>

namespace Tervan::Global::Text {

using namespace Brahmic;

// What the scripts want ----------------------------------------------------------------------------

struct BrahmicShaper::Regeln {
    // The order of the fields is that of the columns in the table below.
    Script Schrift;
    char32_t Virama;
    /// Where an R goes that is spoken first.
    Lage RephLage;
    /// Which vowel signs stand where, seen from the consonants behind and below the first.
    Lage Rechts, Oben, Unten;
    /// How the text asks for it: by itself, with a joiner, or by a character of its own.
    enum { VonSelbst, MitJoiner, AlsZeichen } RephArt = VonSelbst;
    /// Consonants have forms below others only behind them.
    bool UntereNurDahinter = false;

    // The script must be one of those in the table, as the result of the search is used without a
    // test. The rows are static, so the shaper can keep a reference to one.
    static const Regeln& Fuer(Script schrift) {
        static constexpr Regeln alle[] = {
            {Script::Devanagari, 0x94D, VorHinteren, NachUnteren, NachUnteren, NachUnteren},
            {Script::Bengali, 0x9CD, NachUnteren, NachHinteren, NachUnteren, NachUnteren},
            {Script::Gurmukhi, 0xA4D, VorUnteren, NachHinteren, NachHinteren, NachHinteren},
            {Script::Gujarati, 0xACD, VorHinteren, NachHinteren, NachUnteren, NachHinteren},
            {Script::Oriya, 0xB4D, NachBasis, NachHinteren, NachBasis, NachUnteren},
            {Script::Tamil, 0xBCD, NachHinteren, NachHinteren, NachUnteren, NachHinteren},
            {Script::Telugu, 0xC4D, NachHinteren, VorUnteren, VorUnteren, VorUnteren, MitJoiner, true},
            {Script::Kannada, 0xCCD, NachHinteren, VorUnteren, VorUnteren, VorUnteren, VonSelbst, true},
            {Script::Malayalam, 0xD4D, NachBasis, NachHinteren, NachUnteren, NachHinteren, AlsZeichen},
        };
        return *std::find_if(std::begin(alle), std::end(alle), [&](auto& r) { return r.Schrift == schrift; });
    }

    // The position of a vowel sign by the side on which it is drawn. Signs that are neither left,
    // top, bottom nor struck over fall through to the rules for the right side, where Telugu
    // U+0C43, for instance, becomes NachUnteren instead of the VorUnteren of its row.
    Lage LageVon(const Zeichen& zeichen) const {
        using enum Silbenlage;
        switch (zeichen.Art.Lage()) {
        case Left:
        case Visual_Order_Left:
            return VokalDavor;
        case Top:
        case Top_And_Left:
            return Oben;
        case Bottom:
        case Top_And_Bottom:
            return Unten;
        case Overstruck:
            return NachBasis;
        default:
            break;
        }
        // Long signs of Telugu and Kannada stand behind what is below.
        if ((Schrift == Script::Telugu && zeichen.Wert > 0xC42) ||
            (Schrift == Script::Kannada && zeichen.Wert >= 0xCC3 && zeichen.Wert <= 0xCD6))
            return NachUnteren;
        return Rechts;
    }
};

// A script tag that ends in 2, such as dev2, belongs to the newer kind of font; any other sets
// `alt_`. The five sequences with all mask bits set are never applied to text here: they serve to
// ask whether the font combines two given glyphs.
BrahmicShaper::BrahmicShaper(const Fonts::TrueTypeFont& font, Script schrift)
    : ScriptShaper(font, schrift, Normalform::Zerlege, Markenbreite::Bleibt), regeln_(Regeln::Fuer(schrift)),
      alt_((features_.Schrift().Wert() & 0xFF) != '2'), virama_(Glyphe(regeln_.Virama)),
      rphf_(Folge({{"rphf", ~0u}})), pref_(Folge({{"pref", ~0u}})), blwf_(Folge({{"blwf", ~0u}})),
      pstf_(Folge({{"pstf", ~0u}})), vatu_(Folge({{"vatu", ~0u}})) {
    constexpr uint16_t genau = Lookupfolge::NurInSilbe | Lookupfolge::MitJoiner | Lookupfolge::MitNonJoiner;
    constexpr uint32_t alle = Zeichenglyphe::FuerAlle;
    // Must be the first entry: `Forme` applies it before the syllables are ordered and all the
    // others after that.
    konsonanten_.push_back(
        Folge({{"locl", alle, Lookupfolge::NurInSilbe}, {"ccmp", alle, Lookupfolge::NurInSilbe}}));
    // One sequence for each feature, so each works on the result of those before it and the order
    // counts. Those with a mask of their own touch only glyphs that `Maskiere` has marked.
    constexpr Merkmal einzeln[] = {
        {"nukt", alle, genau}, {"akhn", alle, genau}, {"rphf", Rphf, genau}, {"rkrf", alle, genau},
        {"pref", Pref, genau}, {"blwf", Blwf, genau}, {"abvf", Abvf, genau}, {"half", Half, genau},
        {"pstf", Pstf, genau}, {"vatu", alle, genau}, {"cjct", alle, genau},
    };
    for (auto& merkmal : einzeln)
        konsonanten_.push_back(Folge({merkmal}));
    // These run together, after the final order is known. `Init` is set as late as `OrdneNeu`.
    zeichen_ = Folge({{"init", Init, genau},
                      {"pres", alle, genau},
                      {"abvs", alle, genau},
                      {"blws", alle, genau},
                      {"psts", alle, genau},
                      {"haln", alle, genau},
                      {"calt"},
                      {"clig"},
                      {"rlig"},
                      {"rclt"}});
}

/// Where a consonant goes that follows a virama: the font tells by the forms that it has.
uint8_t BrahmicShaper::LageVon(uint16_t konsonant) const {
    // Asks in both orders, since newer fonts have the virama before the consonant in their rules
    // and old ones behind it.
    auto hat = [&](const Lookupfolge& folge) {
        return folge.Bloecke() > 0 &&
               (Verbindet(folge, virama_, konsonant) || Verbindet(folge, konsonant, virama_));
    };
    // A form below wins over one behind if the font has both.
    if (hat(blwf_) || hat(vatu_))
        return Darunter;
    return hat(pstf_) || hat(pref_) ? Dahinter : Basis;
}

// One syllable ---------------------------------------------------------------------------------------

class BrahmicShaper::Silbe {
public:
    // Works in place on the glyphs of one syllable. They change their order but not their number,
    // so `ende_` holds throughout and also serves as the place of a base that wasn't found.
    Silbe(const BrahmicShaper& shaper, std::span<Zeichenglyphe> glyphen)
        : shaper_(shaper), regeln_(shaper.regeln_), glyphen_(glyphen), ende_(glyphen.size()) {}

    /// Before the consonants join: all in the order in which they are written.
    void Ordne() {
        size_t basis = FindeBasis();
        // Only lowers positions: a glyph that already belongs further to the front stays there.
        for (size_t i = 0; i < basis; i++)
            glyphen_[i].Lage = std::min<uint8_t>(KonsonantDavor, glyphen_[i].Lage);
        if (basis < ende_)
            glyphen_[basis].Lage = Basis;
        // Must come after the two steps above, which would otherwise overwrite the position of the
        // first glyph.
        if (reph_)
            glyphen_[0].Lage = WirdReph;
        // Before `HaengeAn`, so that the virama takes its position from the consonant behind which
        // it now stands.
        if (shaper_.alt_)
            SchiebeVirama(basis);
        HaengeAn(basis);
        // Has to be stable: a consonant and its small signs share one position and stay together
        // only because equal ones keep their order.
        std::stable_sort(glyphen_.begin(), glyphen_.end(), [](auto& a, auto& b) { return a.Lage < b.Lage; });
        WendeLinke();
        // Sorting has moved the base, so it is looked up again. Without one, `basis` ends as
        // `ende_`.
        basis = 0;
        while (basis < ende_ && glyphen_[basis].Lage != Basis)
            basis++;
        Maskiere(basis);
    }

    /// After that: signs on the left and the R find their final place.
    void OrdneNeu(bool amWortanfang) {
        // A virama that came out of a ligature again is one.
        for (auto& glyphe : glyphen_)
            if (glyphe.Glyphe == shaper_.virama_ && glyphe.Ist(Zeichenglyphe::IstLigatur) &&
                glyphe.Ist(Zeichenglyphe::Vervielfacht)) {
                // The searches below go by role, and this one must count as a virama that is still
                // seen. Without its flags it no longer passes for a form that the font has made.
                glyphe.Rolle = Virama;
                glyphe.Zustand &=
                    static_cast<uint8_t>(~(Zeichenglyphe::IstLigatur | Zeichenglyphe::Vervielfacht));
            }
        bool rechtesR = shaper_.pref_.Bloecke() > 0;
        // The first two moves correct `basis` when a glyph passes it, so their order matters.
        // `FindeFertigeBasis` clears `rechtesR` if the font didn't make the form after all.
        size_t basis = FindeFertigeBasis(rechtesR);
        SetzeLinke(basis);
        SetzeReph(basis);
        if (rechtesR)
            SetzeVorBasis(basis);
        if (glyphen_[0].Lage == VokalDavor && amWortanfang)
            glyphen_[0].Maske |= Init;
    }

private:
    // False beyond the end, so callers may ask for the next glyph without a test.
    bool Ist(size_t ort, uint32_t rollen) const { return ort < ende_ && IstVon(glyphen_[ort], rollen); }

    // Finds the consonant around which the others are arranged and notes in `reph_` whether the
    // syllable starts with an R that becomes a sign. `grenze` is the first place behind that R and
    // its joiners; the search never goes below it. Returns `ende_` if there is no consonant.
    size_t FindeBasis() {
        size_t grenze = 0, basis = ende_;
        if (regeln_.RephArt == Regeln::AlsZeichen) {
            if (Ist(0, Menge(Reph))) {
                reph_ = true;
                basis = 0;
                for (grenze = 1; Ist(grenze, Verbinder);)
                    grenze++;
            }
        } else if (ende_ >= 3 && Ist(0, Menge(Ra)) && Ist(1, Menge(Virama)) &&
                   (regeln_.RephArt == Regeln::VonSelbst ? !Ist(2, Verbinder) : Ist(2, Menge(Joiner))) &&
                   shaper_.Verbindet(shaper_.rphf_, glyphen_[0].Glyphe, glyphen_[1].Glyphe)) {
            reph_ = true;
            basis = 0;
            for (grenze = 2; Ist(grenze, Verbinder);)
                grenze++;
        }
        // The last consonant that has no form below or behind others.
        bool untere = false;
        // Backwards, each consonant is a candidate until one has to be the base. In Ka, Virama, Ra
        // with a form below for Ra, the Ra is taken first, then replaced by Ka, which ends the
        // search. A form behind counts only while no form below has been seen further back in the
        // text; otherwise that consonant is the base. If all have such forms, the first one
        // remains.
        for (size_t i = ende_; i-- > grenze;) {
            if (Ist(i, Konsonanten)) {
                basis = i;
                if (glyphen_[i].Lage != Darunter && (glyphen_[i].Lage != Dahinter || untere))
                    break;
                untere |= glyphen_[i].Lage == Darunter;
            } else if (i > 0 && Ist(i, Menge(Joiner)) && Ist(i - 1, Menge(Virama))) {
                // A joiner asks for a half form: what stands before it is no base.
                break;
            }
        }
        // With no other consonant the R itself is the base. If a joiner follows its virama,
        // `grenze` is above 2 and it becomes a sign all the same.
        if (reph_ && basis == 0 && grenze <= 2)
            reph_ = false;
        return basis;
    }

    /// Old fonts want the first virama behind the last consonant.
    void SchiebeVirama(size_t basis) {
        bool keineZwei = regeln_.Schrift == Script::Kannada;
        for (size_t i = basis + 1; i < ende_; i++) {
            if (!Ist(i, Menge(Virama)))
                continue;
            size_t ziel = ende_ - 1;
            while (ziel > i && !Ist(ziel, Konsonanten) && !(keineZwei && Ist(ziel, Menge(Virama))))
                ziel--;
            if (ziel > i && !Ist(ziel, Menge(Virama)))
                std::rotate(glyphen_.begin() + ptrdiff_t(i), glyphen_.begin() + ptrdiff_t(i) + 1,
                            glyphen_.begin() + ptrdiff_t(ziel) + 1);
            return;
        }
    }

    /// Small signs go with what they stand on.
    void HaengeAn(size_t basis) {
        // The position of the last glyph that small signs can follow. Signs with AmSchluss don't
        // change it, so a nukta or joiner behind them still goes with what stood before.
        uint8_t letzte = Anfang;
        for (size_t i = 0; i < ende_; i++) {
            auto& glyphe = glyphen_[i];
            if (Ist(i, Verbinder | Menge(Nukta, Registerzeichen, Mittlerer, Virama))) {
                glyphe.Lage = letzte;
                // A virama does not follow a vowel sign to the left.
                for (size_t k = i; glyphe.Rolle == Virama && glyphe.Lage == VokalDavor && k-- > 0;)
                    if (glyphen_[k].Lage != VokalDavor) {
                        glyphe.Lage = glyphen_[k].Lage;
                        break;
                    }
            } else if (glyphe.Lage != AmSchluss) {
                // Gives the final sign the position of the vowel behind it; otherwise sorting
                // would part them.
                if (glyphe.Rolle == SpaeterVokal && i > 0 && Ist(i - 1, Menge(Schlusszeichen)))
                    glyphen_[i - 1].Lage = glyphe.Lage;
                letzte = glyphe.Lage;
            }
        }
        // Consonants behind the base own what stands between them.
        size_t letzter = basis;
        for (size_t i = basis + 1; i < ende_; i++) {
            if (Ist(i, Konsonanten)) {
                for (size_t k = letzter + 1; k < i; k++)
                    if (glyphen_[k].Lage < AmSchluss)
                        glyphen_[k].Lage = glyphen_[i].Lage;
                letzter = i;
            } else if (Ist(i, Vokalzeichenarten)) {
                letzter = i;
            }
        }
    }

    /// Of several signs on the left the last written stands outermost.
    void WendeLinke() {
        // Relies on sorting, which has put all signs on the left side by side.
        auto links = [](auto& glyphe) { return glyphe.Lage == VokalDavor; };
        auto ab = std::find_if(glyphen_.begin(), glyphen_.end(), links);
        auto bis = std::find_if_not(ab, glyphen_.end(), links);
        if (bis - ab < 2)
            return;
        // Reversing everything also puts small signs in front of their vowel, so each group is
        // turned back. A, its nukta, B becomes B, nukta, A and then B, A, nukta.
        std::reverse(ab, bis);
        // Each keeps its own small signs behind it.
        for (auto i = ab; ab != bis; ++ab)
            if (IstVon(*ab, Vokalzeichenarten)) {
                std::reverse(i, ab + 1);
                i = ab + 1;
            }
    }

    // Marks which of the features may work on which glyph; the base itself gets none of the marks
    // for what stands before or behind it. Without a base all glyphs count as standing before it.
    void Maskiere(size_t basis) {
        size_t i = 0;
        // The virama behind the R is included, as `HaengeAn` gave it the same position.
        for (; i < ende_ && glyphen_[i].Lage == WirdReph; i++)
            glyphen_[i].Maske |= Rphf;
        uint32_t davor = Half;
        if (!shaper_.alt_ && !regeln_.UntereNurDahinter)
            davor |= Blwf;
        for (i = 0; i < basis && i < ende_; i++)
            glyphen_[i].Maske |= davor;
        for (i = basis + 1; i < ende_; i++)
            glyphen_[i].Maske |= Blwf | Abvf | Pstf;
        // Old fonts draw the R of Devanagari below the consonant before it.
        if (shaper_.alt_ && regeln_.Schrift == Script::Devanagari)
            for (i = 0; i + 1 < basis; i++)
                if (Ist(i, Menge(Ra)) && Ist(i + 1, Menge(Virama)) &&
                    (i + 2 == basis || !Ist(i + 2, Menge(Joiner)))) {
                    glyphen_[i].Maske |= Blwf;
                    glyphen_[i + 1].Maske |= Blwf;
                }
        // Only the first pair that the font combines is marked, so at most one R is drawn in front
        // of the base.
        if (shaper_.pref_.Bloecke() > 0)
            for (i = basis + 1; i + 1 < ende_; i++)
                if (shaper_.Verbindet(shaper_.pref_, glyphen_[i].Glyphe, glyphen_[i + 1].Glyphe)) {
                    glyphen_[i].Maske |= Pref;
                    glyphen_[i + 1].Maske |= Pref;
                    break;
                }
        // A non-joiner keeps the consonant before it whole.
        for (i = 1; i < ende_; i++)
            for (size_t k = i; Ist(i, Menge(NonJoiner)) && k-- > 0;) {
                glyphen_[k].Maske &= ~uint32_t{Half};
                if (Ist(k, Konsonanten))
                    break;
            }
    }

    // Finds the base again after the consonant features, which may have joined or replaced glyphs.
    // The result can be `ende_` if nothing in the syllable serves as one.
    size_t FindeFertigeBasis(bool& rechtesR) {
        size_t basis = 0;
        while (basis < ende_ && glyphen_[basis].Lage < Basis)
            basis++;
        if (basis < ende_) {
            // Only the first marked glyph decides. If the font has made the form, the base stays
            // as it was found.
            if (rechtesR)
                for (size_t i = basis + 1; i < ende_; i++)
                    if (glyphen_[i].Maske & Pref) {
                        if (!(glyphen_[i].Ist(Zeichenglyphe::Ersetzt) && glyphen_[i].IstVerbunden())) {
                            // The form did not come about: the consonant is the base.
                            basis = i;
                            while (Ist(basis, Menge(Virama)))
                                basis++;
                            if (basis < ende_)
                                glyphen_[basis].Lage = Basis;
                            rechtesR = false;
                        }
                        break;
                    }
            if (basis < ende_ && regeln_.Schrift == Script::Malayalam)
                UebergeheUntere(basis);
            // The base has merged into the glyph before it, so that one takes its place.
            if (basis > 0 && basis < ende_ && glyphen_[basis].Lage > Basis)
                basis--;
        }
        if (basis == ende_ && basis > 0 && Ist(basis - 1, Menge(Joiner)))
            basis--;
        // A nukta or virama can't be the base; go back to what it belongs to.
        while (basis > 0 && basis < ende_ && Ist(basis, Menge(Nukta, Virama)))
            basis--;
        return basis;
    }
    /// Consonants that could have gone below the first but have not.
    void UebergeheUntere(size_t& basis) {
        // Each round expects a virama and then a consonant, with joiners allowed around the
        // virama. With a base at 0, a virama at 1 and a consonant meant for below at 2, the base
        // becomes 2. Where the font has joined the two, no virama is found and the search ends.
        for (size_t i = basis + 1; i < ende_; i++) {
            while (Ist(i, Verbinder))
                i++;
            if (!Ist(i, Menge(Virama)))
                return;
            i++;
            while (Ist(i, Verbinder))
                i++;
            if (Ist(i, Konsonanten) && glyphen_[i].Lage == Darunter) {
                basis = i;
                glyphen_[basis].Lage = Basis;
            }
        }
    }

    // `nach` is the place where the glyph stands afterwards; all between shift by one. From A, B,
    // C, moving 0 to 2 gives B, C, A and moving 2 to 0 gives C, A, B.
    void Versetze(size_t von, size_t nach) {
        auto anfang = glyphen_.begin();
        if (von < nach)
            std::rotate(anfang + ptrdiff_t(von), anfang + ptrdiff_t(von) + 1, anfang + ptrdiff_t(nach) + 1);
        else
            std::rotate(anfang + ptrdiff_t(nach), anfang + ptrdiff_t(von), anfang + ptrdiff_t(von) + 1);
    }

    /// Vowel signs on the left stand before the base, behind half forms that still show their virama.
    void SetzeLinke(size_t& basis) {
        if (ende_ < 2 || basis == 0)
            return;
        // The place in front of the base; if there is no base, the last glyph but one.
        size_t ziel = basis == ende_ ? basis - std::min<size_t>(2, basis) : basis - 1;
        // In these scripts the signs pass only a virama that is still visible. In Sign, Ka,
        // Virama, Ta with Ta as base, the sign goes to place 2 and stands right before Ta. If Ka
        // and its virama have become one half form, `ziel` ends at 0 and the sign stays in front.
        if (regeln_.Schrift != Script::Malayalam && regeln_.Schrift != Script::Tamil) {
            while (true) {
                while (ziel > 0 && !Ist(ziel, Vokalzeichenarten | Menge(Virama)))
                    ziel--;
                if (!Ist(ziel, Menge(Virama)) || glyphen_[ziel].Lage == VokalDavor) {
                    ziel = 0;
                    break;
                }
                // A joiner behind the virama asks for a half form, so this virama doesn't count
                // and the search goes on.
                if (Ist(ziel + 1, Menge(Joiner)) && ziel > 0) {
                    ziel--;
                    continue;
                }
                ziel += Ist(ziel + 1, Menge(NonJoiner));
                break;
            }
        }
        if (ziel == 0 || glyphen_[ziel].Lage == VokalDavor)
            return;
        // From the back, and each sign goes in front of the one moved before it, so their order is
        // kept.
        for (size_t i = ziel; i > 0; i--)
            if (glyphen_[i - 1].Lage == VokalDavor) {
                if (i - 1 < basis && basis <= ziel)
                    basis--;
                Versetze(i - 1, ziel--);
            }
    }

    // An R written with a virama moves only if the font has joined the two; one that is a
    // character of its own moves only if it hasn't been joined to anything. Otherwise the glyph
    // stays at the start.
    void SetzeReph(size_t& basis) {
        if (ende_ < 2 || glyphen_[0].Lage != WirdReph ||
            (glyphen_[0].Rolle == Reph) == glyphen_[0].IstVerbunden())
            return;
        size_t ziel = Rephziel(basis);
        Versetze(0, ziel);
        if (basis > 0 && basis <= ziel)
            basis--;
    }
    // Returns the place that the R has after the move, which is the present place of the glyph
    // that it will stand behind.
    size_t Rephziel(size_t basis) const {
        // Behind the first virama that is still seen before the base.
        auto hinterVirama = [&](size_t& ziel) {
            for (ziel = 1; ziel < basis && !Ist(ziel, Menge(Virama));)
                ziel++;
            if (ziel >= basis || !Ist(ziel, Menge(Virama)))
                return false;
            ziel += ziel + 1 < basis && Ist(ziel + 1, Verbinder);
            return true;
        };
        size_t ziel;
        if (hinterVirama(ziel))
            return ziel;
        // The inner tests on `ende_` fail only when there is no base; then the end of the syllable
        // is used below.
        if (regeln_.RephLage == NachBasis) {
            for (ziel = basis; ziel + 1 < ende_ && glyphen_[ziel + 1].Lage <= NachBasis;)
                ziel++;
            if (ziel < ende_)
                return ziel;
        }
        if (regeln_.RephLage == NachUnteren) {
            auto hinten = Menge(Dahinter, NachHinteren, AmSchluss);
            for (ziel = basis; ziel + 1 < ende_ && !(hinten >> glyphen_[ziel + 1].Lage & 1);)
                ziel++;
            if (ziel < ende_)
                return ziel;
        }
        // For the other values of `RephLage`: the end of the syllable, but in front of the final
        // signs.
        ziel = ende_ - 1;
        while (ziel > 0 && glyphen_[ziel].Lage == AmSchluss)
            ziel--;
        // A virama behind a vowel sign belongs to the sign.
        if (Ist(ziel, Menge(Virama)))
            for (size_t i = basis + 1, ende = ziel; i < ende; i++)
                if (Ist(i, Vokalzeichenarten))
                    ziel--;
        return ziel;
    }

    /// An R behind the base that is drawn in front of it.
    void SetzeVorBasis(size_t basis) {
        // Only the first marked glyph is looked at; if the font didn't join it, nothing moves.
        for (size_t i = basis + 1; i < ende_; i++) {
            if (!(glyphen_[i].Maske & Pref))
                continue;
            if (!glyphen_[i].IstVerbunden())
                return;
            size_t ziel = basis;
            // Back to just behind the nearest virama or vowel sign, or to the start if there is
            // none. A joiner that follows the virama stays with it.
            if (regeln_.Schrift != Script::Malayalam && regeln_.Schrift != Script::Tamil) {
                while (ziel > 0 && !Ist(ziel - 1, Vokalzeichenarten | Menge(Virama)))
                    ziel--;
                if (ziel > 0 && Ist(ziel - 1, Menge(Virama)) && Ist(ziel, Verbinder))
                    ziel++;
            }
            Versetze(i, ziel);
            return;
        }
    }

    const BrahmicShaper& shaper_;
    const Regeln& regeln_;
    std::span<Zeichenglyphe> glyphen_;
    size_t ende_;
    // Set by `FindeBasis` for `Ordne`: the syllable's first glyph becomes the sign for R.
    bool reph_ = false;
};

// The text ---------------------------------------------------------------------------------------------

void BrahmicShaper::Bestimme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const {
    // There is still one glyph for each character here, so both share an index. For consonants
    // that can take other forms the font decides the position, for vowel signs the rules of the
    // script.
    auto alle = glyphen.Alle();
    for (size_t i = 0; i < zeichen.size(); i++) {
        auto& glyphe = alle[i];
        glyphe.Rolle = RolleVon(zeichen[i]);
        if (IstVon(glyphe, Menge(Konsonant, Ra, Stapler)))
            glyphe.Lage = LageVon(glyphe.Glyphe);
        else if (IstVon(glyphe, Konsonanten))
            glyphe.Lage = Basis;
        else if (IstVon(glyphe, Vokalzeichenarten))
            glyphe.Lage = regeln_.LageVon(zeichen[i]);
        else if (IstVon(glyphe, Menge(Schlusszeichen, Betonung, Symbol)))
            glyphe.Lage = zeichen[i].Wert == 0xB01 ? VorUnteren : AmSchluss;
        else
            glyphe.Lage = Ende;
    }
    Zeichenglyphe kreis;
    kreis.Rolle = Kreis;
    kreis.Lage = Basis;
    Teile(glyphen, kreis, [](auto glyphen, size_t ab, bool& lose) { return Leser(glyphen).Ende(ab, lose); });
}

// The order of these steps is fixed: masks must be set before the consonant features, and
// `OrdneNeu` needs their results.
void BrahmicShaper::Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const {
    Bestimme(zeichen, glyphen);
    Ersetze(glyphen, konsonanten_[0]);
    FuerSilben(glyphen, [&](auto silbe, size_t) { Silbe(*this, silbe).Ordne(); });
    for (size_t i = 1; i < konsonanten_.size(); i++)
        Ersetze(glyphen, konsonanten_[i]);
    // A syllable starts a word if it is the first or if the glyph before it is a placeholder or
    // belongs to no syllable's letters or signs.
    auto istWort = [&](size_t ort) { return !IstVon(glyphen[ort], Menge(Sonstiges, Platzhalter)); };
    FuerSilben(glyphen,
               [&](auto silbe, size_t ab) { Silbe(*this, silbe).OrdneNeu(ab == 0 || !istWort(ab - 1)); });
    Ersetze(glyphen, zeichen_);
}

} // namespace Tervan::Global::Text
