#include "global/text/BrahmicShaper.h"

#include "global/fonts/TrueTypeFont.h"

#include <algorithm>

namespace Tervan::Global::Text {

using Fonts::Tag;

namespace {

// Forms behind a consonant come before half forms: a sign that could take either joins the consonant in
// front of it. "abvf" is for Devanagari alone.
constexpr Tag Konsonanten[] = {"ccmp", "locl", "nukt", "akhn", "rkrf",
                               "blwf", "pstf", "half", "vatu", "cjct"};
constexpr Tag KonsonantenDevanagari[] = {"ccmp", "locl", "nukt", "akhn", "rkrf", "blwf",
                                         "abvf", "pstf", "half", "vatu", "cjct"};
constexpr Tag Zeichen[] = {"pres", "abvs", "blws", "psts", "haln", "calt", "clig"};
constexpr Tag Platz[] = {"dist", "abvm", "blwm", "mark", "mkmk"};

/// Vowel signs that stand on several sides of their consonant, and their parts.
constexpr char32_t GeteilteVokale[][4] = {
    {0x9CB, 0x9C7, 0x9BE},
    {0x9CC, 0x9C7, 0x9D7},
    {0xBCA, 0xBC6, 0xBBE},
    {0xBCB, 0xBC7, 0xBBE},
    {0xBCC, 0xBC6, 0xBD7},
    {0xC48, 0xC46, 0xC56},
    {0xCC0, 0xCBF, 0xCD5},
    {0xCC7, 0xCC6, 0xCD5},
    {0xCC8, 0xCC6, 0xCD6},
    {0xCCA, 0xCC6, 0xCC2},
    {0xCCB, 0xCC6, 0xCC2, 0xCD5},
    {0xD4A, 0xD46, 0xD3E},
    {0xD4B, 0xD47, 0xD3E},
    {0xD4C, 0xD46, 0xD57},
    // Khmer fonts draw the rest with the sign's own glyph.
    {0x17BE, 0x17C1, 0x17BE},
    {0x17BF, 0x17C1, 0x17BF},
    {0x17C0, 0x17C1, 0x17C0},
    {0x17C4, 0x17C1, 0x17C4},
    {0x17C5, 0x17C1, 0x17C5},
};

/// Stands between a consonant and a virama that stays visible, so that they do not join. No font has
/// this glyph.
constexpr uint16_t Sperre = 0xFFFF;

// What the characters are -----------------------------------------------------------------------

bool IstKonsonant(Zeichenart art) {
    using enum Silbenrolle;
    switch (art.Rolle()) {
    case Consonant:
    case Consonant_Dead:
    case Consonant_Placeholder:
    case Consonant_Subjoined:
    case Consonant_Medial:
        return true;
    default:
        return false;
    }
}
bool IstVerbinder(Zeichenart art) {
    return art.Rolle() == Silbenrolle::Joiner || art.Rolle() == Silbenrolle::Non_Joiner;
}
bool IstVirama(Zeichenart art) {
    return art.Rolle() == Silbenrolle::Virama || art.Rolle() == Silbenrolle::Invisible_Stacker;
}
/// Vowel signs, and the R that wraps around a consonant of Myanmar from its left.
bool StehtLinks(Zeichenart art) {
    return (art.Rolle() == Silbenrolle::Vowel_Dependent && art.Lage() == Silbenlage::Left) ||
           (art.Rolle() == Silbenrolle::Consonant_Medial &&
            art.Lage() == Silbenlage::Top_And_Bottom_And_Left);
}
bool StehtRechts(Zeichenart art) {
    return art.Lage() == Silbenlage::Right || art.Lage() == Silbenlage::Left_And_Right;
}
/// Signs that close a syllable, such as the dot of a nasal.
bool IstSchlusszeichen(Zeichenart art) {
    return art.Rolle() >= Silbenrolle::Bindu && art.Rolle() <= Silbenrolle::Tone_Mark;
}
/// Telugu and Kannada: vowel signs that join the first consonant, whatever is written below it.
bool GreiftAnErsten(char32_t zeichen) {
    char32_t stelle = zeichen & 0x7F;
    return (stelle >= 0x3E && stelle <= 0x42) || (stelle >= 0x46 && stelle <= 0x4C);
}

/// Behind the syllable that begins at `ab`.
size_t Silbenende(std::span<const Zeichenart> arten, size_t ab) {
    size_t i = ab + 1;
    if (!IstKonsonant(arten[ab]) && arten[ab].Rolle() != Silbenrolle::Vowel_Independent)
        return i;
    while (i < arten.size() && (arten[i].IstKombinierend() || IstVerbinder(arten[i]))) {
        if (!IstVirama(arten[i++]))
            continue;
        size_t naechster = i;
        while (naechster < arten.size() && IstVerbinder(arten[naechster]))
            naechster++;
        if (naechster < arten.size() && IstKonsonant(arten[naechster]))
            i = naechster + 1;
    }
    return i;
}

} // namespace

// What the scripts want ----------------------------------------------------------------------------

struct BrahmicShaper::Regeln {
    /// Where signs go that stand on the left.
    enum Links {
        VorSilbe,
        /// Before the last consonant and all that has joined it.
        HinterVirama,
        /// Before the last consonant; others do not join it, even if they show no virama.
        VorLetztem,
    };
    /// Where an R goes that is spoken first.
    enum Reph { Keiner, VorRechten, AmEnde };

    Script Schrift;
    char32_t Ra, Virama;
    Links Linke;
    Reph R = Keiner;
    /// Vowel signs join the first consonant, even if others are written below it.
    bool VokaleAmErsten = false;

    static const Regeln& Fuer(Script schrift) {
        static constexpr Regeln alle[] = {
            {Script::Devanagari, 0x930, 0x94D, HinterVirama, AmEnde},
            {Script::Bengali, 0x9B0, 0x9CD, HinterVirama, VorRechten},
            {Script::Tamil, 0xBB0, 0xBCD, VorLetztem},
            {Script::Telugu, 0xC30, 0xC4D, HinterVirama, Keiner, true},
            {Script::Kannada, 0xCB0, 0xCCD, HinterVirama, AmEnde, true},
            {Script::Malayalam, 0xD30, 0xD4D, VorLetztem},
            {Script::Myanmar, 0x101B, 0x1039, VorSilbe},
            {Script::Khmer, 0x179A, 0x17D2, VorSilbe},
        };
        return *std::find_if(std::begin(alle), std::end(alle), [&](auto& r) { return r.Schrift == schrift; });
    }
};

BrahmicShaper::BrahmicShaper(const Fonts::TrueTypeFont& font, Script schrift)
    : regeln_(Regeln::Fuer(schrift)), gsub_(font.Abgeleitet<GsubEngine>()),
      gpos_(font.Abgeleitet<GposEngine>()),
      konsonanten_(schrift == Script::Devanagari ? gsub_.FolgeNacheinander(KonsonantenDevanagari)
                                                 : gsub_.FolgeNacheinander(Konsonanten)),
      zeichen_(gsub_.FolgeNacheinander(Zeichen)), platzieren_(gpos_.Folge(Platz)),
      virama_(static_cast<uint16_t>(font.GidForCodepoint(regeln_.Virama))) {
    auto ra = static_cast<uint16_t>(font.GidForCodepoint(regeln_.Ra));
    if (regeln_.R != Regeln::Keiner)
        reph_ = Verbindung(ra, virama_, "rphf");
    linkesRa_ = Verbindung(virama_, ra, "pref");
}

/// The one glyph that a feature makes of two; 0 if it doesn't.
uint16_t BrahmicShaper::Verbindung(uint16_t erste, uint16_t zweite, Tag feature) const {
    Glyphenpuffer glyphen;
    auto beide = glyphen.Beginne(2);
    beide[0].Glyphe = erste;
    beide[1].Glyphe = zweite;
    gsub_.ApplyTracked(glyphen, gsub_.Folge({&feature, 1}));
    return glyphen.size() == 1 ? glyphen[0].Glyphe : 0;
}

// One syllable ---------------------------------------------------------------------------------------

class BrahmicShaper::Silbe {
public:
    Silbe(const BrahmicShaper& shaper, const Schriftlauf& lauf, Glyphenpuffer& glyphen)
        : shaper_(shaper), regeln_(shaper.regeln_), lauf_(lauf), glyphen_(glyphen) {}

    void Forme(size_t ab, size_t bis) {
        ab_ = ab;
        bis_ = bis;
        bool hatReph = shaper_.reph_ != 0 && bis - ab > 2 && lauf_.Text[ab] == regeln_.Ra &&
                       lauf_.Text[ab + 1] == regeln_.Virama && IstKonsonant(lauf_.Arten[ab + 2]);
        Sammle(hatReph ? ab + 2 : ab);
        if (regeln_.Linke == Regeln::VorSilbe)
            SetzeLinke();
        shaper_.gsub_.ApplyTracked(glyphen_, shaper_.konsonanten_);
        Entsperre();
        if (regeln_.Linke != Regeln::VorSilbe)
            SetzeLinke();
        for (size_t i = 0; i < vokale_.Anzahl; i++)
            *glyphen_.Ersetze(std::min(glyphen_.size(), 1 + i), 0, 1) = vokale_.Glyphen[i];
        if (hatReph)
            SetzeReph();
        shaper_.gsub_.ApplyTracked(glyphen_, shaper_.zeichen_);
    }

private:
    /// Signs that wait for the consonants to join. Sound syllables have one or two.
    struct Wartende {
        std::array<Zeichenglyphe, 4> Glyphen;
        size_t Anzahl = 0;

        bool Nimm(Zeichenglyphe glyphe) {
            if (Anzahl == Glyphen.size())
                return false;
            Glyphen[Anzahl++] = glyphe;
            return true;
        }
    };

    /// Puts the glyphs of all characters in their order, apart from those that wait.
    void Sammle(size_t ab) {
        linke_.Anzahl = vokale_.Anzahl = 0;
        letzter_ = ab;
        ziel_ = glyphen_.Beginne(4 * (bis_ - ab)); // room for the parts of vowels
        anzahl_ = 0;
        for (size_t i = ab; i < bis_; i++) {
            auto art = lauf_.Arten[i];
            if (i > ab && IstVirama(art) && i + 1 < bis_ && lauf_.Text[i + 1] == regeln_.Ra &&
                shaper_.linkesRa_ != 0 && linke_.Nimm({shaper_.linkesRa_, static_cast<int32_t>(i)})) {
                i++;
                continue;
            }
            if (IstKonsonant(art))
                letzter_ = i;
            if (BleibtSichtbar(i))
                ziel_[anzahl_++] = {Sperre, static_cast<int32_t>(i)};
            if (auto* teil = Teile(lauf_.Text[i]))
                for (int k = 0; k < 3 && teil[k] != 0; k++)
                    Nimm(teil[k], Zeichenart::Von(teil[k]), i);
            else
                Nimm(lauf_.Text[i], art, i);
        }
        glyphen_.Ersetze(anzahl_, glyphen_.size() - anzahl_, 0);
    }

    void Nimm(char32_t zeichen, Zeichenart art, size_t quelle) {
        Zeichenglyphe glyphe{lauf_.Glyphe(zeichen, art), static_cast<int32_t>(quelle)};
        if ((glyphe.Glyphe == 0 && art.IstUnsichtbar()) || (StehtLinks(art) && linke_.Nimm(glyphe)) ||
            (regeln_.VokaleAmErsten && GreiftAnErsten(zeichen) && vokale_.Nimm(glyphe)))
            return;
        ziel_[anzahl_++] = glyphe;
    }

    /// Null for characters of one part, and where the font has no glyphs for the parts.
    const char32_t* Teile(char32_t zeichen) const {
        for (auto& vokal : GeteilteVokale)
            if (vokal[0] == zeichen && lauf_.Cmap[vokal[1]] && lauf_.Cmap[vokal[2]])
                return vokal + 1;
        return nullptr;
    }

    /// A virama at the end, or one that is kept from joining by the character behind it.
    bool BleibtSichtbar(size_t ort) const {
        return IstVirama(lauf_.Arten[ort]) &&
               (ort + 1 == bis_ ||
                !(IstKonsonant(lauf_.Arten[ort + 1]) || lauf_.Arten[ort + 1].Rolle() == Silbenrolle::Joiner));
    }
    void Entsperre() {
        for (size_t i = glyphen_.size(); i-- > 0;)
            if (glyphen_[i].Glyphe == Sperre)
                glyphen_.Ersetze(i, 1, 0);
    }

    /// The last consonant that has not gone below or behind another one: such a form comes from a virama.
    size_t LetzterKonsonant() const {
        size_t ort = 0;
        for (size_t i = 1; i < glyphen_.size() && glyphen_[i].Quelle <= static_cast<int32_t>(letzter_); i++)
            if (!IstVirama(lauf_.Arten[size_t(glyphen_[i].Quelle)]))
                ort = i;
        return ort;
    }

    void SetzeLinke() {
        if (linke_.Anzahl == 0)
            return;
        size_t ort = regeln_.Linke == Regeln::VorSilbe ? 0 : LetzterKonsonant();
        if (regeln_.Linke == Regeln::HinterVirama)
            while (ort > 0 && glyphen_[ort - 1].Glyphe != shaper_.virama_)
                ort--;
        // What is written later stands further out. All belong to the glyph behind them.
        int32_t quelle = ort < glyphen_.size() ? glyphen_[ort].Quelle : static_cast<int32_t>(ab_);
        for (size_t i = 0; i < linke_.Anzahl; i++)
            *glyphen_.Ersetze(ort, 0, 1) = {linke_.Glyphen[i].Glyphe, quelle};
    }

    void SetzeReph() {
        auto art = [&](size_t ort) { return lauf_.Arten[size_t(glyphen_[ort].Quelle)]; };
        size_t ort = glyphen_.size();
        if (regeln_.R == Regeln::AmEnde) {
            while (ort > 0 && IstSchlusszeichen(art(ort - 1)))
                ort--;
        } else {
            ort = std::min(ort, LetzterKonsonant() + 1);
            while (ort < glyphen_.size() && !StehtRechts(art(ort)) && !IstSchlusszeichen(art(ort)))
                ort++;
        }
        *glyphen_.Ersetze(ort, 0, 1) = {shaper_.reph_, static_cast<int32_t>(ab_)};
        // It was spoken first: all that it has passed belongs together.
        for (size_t i = 0; i < ort; i++)
            if (!IstVerbinder(art(i)))
                glyphen_[i].Quelle = static_cast<int32_t>(ab_);
    }

    const BrahmicShaper& shaper_;
    const Regeln& regeln_;
    const Schriftlauf& lauf_;
    Glyphenpuffer& glyphen_;
    std::span<Zeichenglyphe> ziel_;
    size_t anzahl_ = 0;
    size_t ab_ = 0, bis_ = 0;
    size_t letzter_ = 0;
    Wartende linke_, vokale_;
};

void BrahmicShaper::BildeGlyphen(const Schriftlauf& lauf, Glyphenpuffer& silbe,
                                 std::vector<Zeichenglyphe>& glyphen) const {
    glyphen.clear();
    Silbe arbeit(*this, lauf, silbe);
    for (size_t ab = 0; ab < lauf.Text.size();) {
        size_t bis = Silbenende(lauf.Arten, ab);
        arbeit.Forme(ab, bis);
        // Joiners have done their work; marks must not come to stand on them.
        for (auto& glyphe : silbe.Alle())
            if (!IstVerbinder(lauf.Arten[size_t(glyphe.Quelle)]))
                glyphen.push_back(glyphe);
        ab = bis;
    }
}

} // namespace Tervan::Global::Text
