/*
 * Shapes text syllable by syllable, running the font's substitutions in stages and putting signs
 * into display order in between. The constructor builds the lookup sequences, and Forme runs them
 * in a fixed order. Each character first gets a Rolle, from which Silbenende finds the syllables
 * and Ordne moves rephs and signs that come first. Wandle corrects the role where a lookup has
 * made such a glyph. Masks on the glyphs decide which features reach them, so they must be set
 * before the stage that reads them.
 */
#include "global/text/UniversalShaper.h"

#include "global/text/ArabicShaper.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

// The order of the values counts. Silbenende skips whatever is Joiner or above, and takes the rest
// from Virama on as signs that continue a syllable. A new role has to go on the right side of both
// borders.
enum Rolle : uint8_t {
    Sonstiges,
    Buchstabe,
    /// Stands before its letter and goes behind it.
    Reph,
    /// Joins the next letter to this one, in sight or not.
    Virama,
    /// Signs that come first, wherever they are written.
    VokalDavor,
    /// Signs behind which a reph does not go.
    Zusatz,
    // Ordne stops a reph in front of this role, whereas it carries the reph past Zusatz.
    Marke,
    Joiner,
    NonJoiner,
};
// Lies in the low eight bits of the mask, which WaehleFormen keeps when it replaces the form.
constexpr uint32_t Rphf = 2;

// Where this holds, ArabicJoiner::Join picks a form for each character; elsewhere WaehleFormen
// picks one for each syllable.
bool Fliesst(Script schrift) {
    switch (schrift) {
    case Script::Adlam:
    case Script::Hanifi_Rohingya:
    case Script::Mandaic:
    case Script::Manichaean:
    case Script::Mongolian:
    case Script::Nko:
    case Script::Phags_Pa:
    case Script::Psalter_Pahlavi:
    case Script::Sogdian:
        return true;
    default:
        return false;
    }
}

Rolle RolleVon(const Zeichen& zeichen) {
    using enum Silbenrolle;
    auto art = zeichen.Art;
    bool links = art.Lage() == Silbenlage::Left || art.Lage() == Silbenlage::Visual_Order_Left ||
                 art.Lage() == Silbenlage::Top_And_Left;
    switch (art.Rolle()) {
    case Consonant:
    case Consonant_Head_Letter:
    case Consonant_Placeholder:
    case Consonant_Dead:
    case Consonant_With_Stacker:
    case Vowel:
    case Vowel_Independent:
    case Avagraha:
    case Number:
    case Brahmi_Joining_Number:
    case Tone_Letter:
        return Buchstabe;
    case Consonant_Preceding_Repha:
    case Consonant_Prefixed:
        return Reph;
    case Silbenrolle::Virama:
    case Invisible_Stacker:
    case Number_Joiner:
        return Text::Virama;
    case Silbenrolle::Joiner:
        return Text::Joiner;
    case Non_Joiner:
        return NonJoiner;
    case Nukta:
    case Consonant_Subjoined:
    case Gemination_Mark:
        return Zusatz;
    case Vowel_Dependent:
    case Bindu:
    case Visarga:
    case Tone_Mark:
    case Cantillation_Mark:
        return links ? VokalDavor : Marke;
    case Other:
        break;
    default:
        return art.IstKombinierend() ? Marke : Buchstabe;
    }
    if (art.IstKombinierend())
        return Zusatz;
    // The dotted circle counts as a letter although it belongs to no one script, so signs typed
    // behind it join its syllable.
    return art.IstUnsichtbar() || art.Schrift() == Script::Common
               ? zeichen.Wert == 0x25CC ? Buchstabe : Sonstiges
               : Buchstabe;
}

// Returns the index behind the syllable that starts at `ab`, and sets `lose` if a sign in it has
// no letter to stand on.
size_t Silbenende(std::span<const Zeichenglyphe> glyphen, size_t ab, bool& lose) {
    size_t i = ab;
    while (i < glyphen.size() && glyphen[i].Rolle == Reph)
        i++;
    if (i == glyphen.size())
        return i;
    if (glyphen[i].Rolle == Buchstabe)
        i++;
    else if (glyphen[i].Rolle == Sonstiges || glyphen[i].Rolle >= Joiner)
        return i + (i == ab);
    else
        lose = true;
    for (; i < glyphen.size(); i++) {
        // A joiner is as good as nothing; so is a non-joiner in front of a mark.
        size_t weiter = i;
        bool getrennt = false;
        while (weiter < glyphen.size() && glyphen[weiter].Rolle >= Joiner)
            getrennt |= glyphen[weiter++].Rolle == NonJoiner;
        if (weiter == glyphen.size())
            return weiter;
        bool marke = glyphen[weiter].Rolle >= Virama;
        // A letter continues the syllable just behind a virama. Letter, virama, joiner, letter is
        // one syllable of 4; with a non-joiner instead it ends at 3, and the non-joiner stays with
        // the first part.
        if (!marke &&
            (getrennt || glyphen[weiter].Rolle != Buchstabe || i == ab || glyphen[i - 1].Rolle != Virama))
            return weiter;
        i = weiter;
    }
    return i;
}

void Ordne(std::span<Zeichenglyphe> silbe) {
    // A virama that has become part of a ligature is no longer visible as such and doesn't divide
    // the syllable.
    auto istVirama = [](auto& glyphe) {
        return glyphe.Rolle == Virama && !glyphe.Ist(Zeichenglyphe::IstLigatur);
    };
    auto anfang = silbe.begin();
    // Reph, Buchstabe, Zusatz, Marke gives a `ziel` of 3 and becomes Buchstabe, Zusatz, Reph,
    // Marke.
    if (silbe[0].Rolle == Reph && silbe.size() > 1) {
        size_t ziel = 1;
        while (ziel < silbe.size() && silbe[ziel].Rolle != VokalDavor && silbe[ziel].Rolle != Marke &&
               !istVirama(silbe[ziel]))
            ziel++;
        std::rotate(anfang, anfang + 1, anfang + ptrdiff_t(ziel));
    }
    // Signs move to the front of their own section, behind the last free virama: Buchstabe,
    // Virama, Buchstabe, VokalDavor becomes Buchstabe, Virama, VokalDavor, Buchstabe. Since the
    // reph has moved already, they pass it too.
    for (auto ab = anfang; ab != silbe.end();) {
        const auto bis = std::find_if(ab, silbe.end(), istVirama);
        ScriptShaper::NachVorn({ab, bis},
                               [](auto& glyphe) { return glyphe.Rolle == VokalDavor && glyphe.Teil == 0; });
        ab = bis == silbe.end() ? bis : bis + 1;
    }
}

/// Forms for the place in the word, in scripts whose letters don't join by themselves.
void WaehleFormen(Glyphenpuffer& glyphen) {
    auto alle = glyphen.Alle();
    size_t vorige = alle.size();
    auto form = JoiningForm::None;
    auto setze = [&](size_t ab, JoiningForm neu) {
        for (size_t i = ab; i < alle.size() && alle[i].Silbe == alle[ab].Silbe; i++)
            alle[i].Maske = (alle[i].Maske & 0xFF) | ArabicJoiner::Maske(neu);
    };
    for (size_t ab = 0, bis = 0; ab < alle.size(); ab = bis) {
        while (bis < alle.size() && alle[bis].Silbe == alle[ab].Silbe)
            bis++;
        // Anything that is no part of a word breaks the chain, and the next syllable starts anew
        // as Isolated.
        if (alle[ab].Rolle == Sonstiges || alle[ab].Rolle >= Joiner) {
            form = JoiningForm::None;
            continue;
        }
        // Each syllable is first taken for the last of its word and corrected when another
        // follows. Three in a row end as Initial, Medial, Final.
        if (form != JoiningForm::None)
            setze(vorige, form == JoiningForm::Final ? JoiningForm::Medial : JoiningForm::Initial);
        form = form == JoiningForm::None ? JoiningForm::Isolated : JoiningForm::Final;
        setze(ab, form);
        vorige = ab;
    }
}

} // namespace

UniversalShaper::UniversalShaper(const Fonts::TrueTypeFont& font, Script schrift)
    : ScriptShaper(font, schrift, Normalform::Zerlege, Markenbreite::Vorher), fliesst_(Fliesst(schrift)) {
    constexpr uint16_t silbe = Lookupfolge::NurInSilbe | Lookupfolge::MitJoiner;
    constexpr uint16_t joiner = Lookupfolge::MitJoiner;
    constexpr uint32_t alle = Zeichenglyphe::FuerAlle;
    vorbereitung_ =
        Folge({{"locl", alle, silbe}, {"ccmp", alle, silbe}, {"nukt", alle, silbe}, {"akhn", alle, silbe}});
    // "rphf" and "pref" have sequences of their own because Wandle must look at the result of each
    // by itself.
    rphf_ = Folge({{"rphf", Rphf, silbe}});
    pref_ = Folge({{"pref", alle, silbe}});
    verbindungen_ = Folge({{"rkrf", alle, silbe},
                           {"abvf", alle, silbe},
                           {"blwf", alle, silbe},
                           {"half", alle, silbe},
                           {"pstf", alle, silbe},
                           {"vatu", alle, silbe},
                           {"cjct", alle, silbe}});
    // Each form feature is tied to the mask of its form, so a glyph needs that bit to be changed
    // by it.
    std::vector<Merkmal> formen;
    for (auto form : {JoiningForm::Isolated, JoiningForm::Initial, JoiningForm::Medial, JoiningForm::Final})
        formen.push_back({ArabicJoiner::Feature(form), ArabicJoiner::Maske(form)});
    formen_ = Folge(formen);
    // Without NurInSilbe, unlike the stages before ordering, so these lookups aren't held to one
    // syllable.
    zeichen_ = Folge({{"abvs", alle, joiner},
                      {"blws", alle, joiner},
                      {"haln", alle, joiner},
                      {"pres", alle, joiner},
                      {"psts", alle, joiner},
                      {"calt"},
                      {"clig"},
                      {"liga"},
                      {"rlig"},
                      {"rclt"}});
}

void UniversalShaper::Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const {
    // Glyphs and characters match by index just here, before lookups change the number of glyphs.
    // Whatever needs `zeichen` has to come first.
    auto alle = glyphen.Alle();
    for (size_t i = 0; i < alle.size(); i++)
        alle[i].Rolle = RolleVon(zeichen[i]);
    if (fliesst_) {
        auto formen = ArabicJoiner::Join(zeichen);
        for (size_t i = 0; i < alle.size(); i++)
            if (zeichen[i].Art.Verbindung() != JoiningType::NonJoining)
                alle[i].Maske |= ArabicJoiner::Maske(formen[i]);
    }
    Zeichenglyphe kreis;
    kreis.Rolle = Buchstabe;
    Teile(glyphen, kreis, Silbenende);
    FuerSilben(glyphen, [](auto silbe, size_t) {
        // A reph written as such is one glyph. Otherwise three leave room for letter, virama and
        // joiner; a shorter syllable is marked whole.
        for (size_t i = 0; i < std::min<size_t>(silbe.size(), silbe[0].Rolle == Reph ? 1 : 3); i++)
            silbe[i].Maske |= Rphf;
    });
    // Needs the syllable numbers, so it comes after Teile.
    if (!fliesst_)
        WaehleFormen(glyphen);
    Ersetze(glyphen, vorbereitung_);
    Wandle(glyphen, rphf_, Rphf, Reph);
    Wandle(glyphen, pref_, Zeichenglyphe::FuerAlle, VokalDavor);
    Ersetze(glyphen, verbindungen_);
    // Runs after the conjunct lookups, which thus see the glyphs in written order, and after both
    // calls of Wandle, whose roles it goes by. The form and presentation lookups then see the
    // display order.
    FuerSilben(glyphen, [](auto silbe, size_t) { Ordne(silbe); });
    Ersetze(glyphen, formen_);
    Ersetze(glyphen, zeichen_);
}

/// Runs the lookups. What they make out of a syllable's glyphs has a new role.
void UniversalShaper::Wandle(Glyphenpuffer& glyphen, const Lookupfolge& folge, uint32_t maske,
                             uint8_t rolle) const {
    if (folge.Bloecke() == 0)
        return;
    // Clears the traces of earlier stages. Otherwise a glyph changed by "locl" would be taken for
    // a reph.
    for (auto& glyphe : glyphen.Alle())
        glyphe.Zustand &= static_cast<uint8_t>(~Zeichenglyphe::Ersetzt);
    Ersetze(glyphen, folge);
    FuerSilben(glyphen, [&](auto silbe, size_t) {
        // One glyph in each syllable gets the role, the first that was replaced and carries the
        // mask.
        auto neu = std::find_if(silbe.begin(), silbe.end(), [&](auto& glyphe) {
            return (glyphe.Maske & maske) != 0 && glyphe.Ist(Zeichenglyphe::Ersetzt);
        });
        if (neu != silbe.end())
            neu->Rolle = rolle;
    });
}

} // namespace Tervan::Global::Text
