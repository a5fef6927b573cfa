/*
 * Rewrites a run of text into a form for which the font has glyphs. Nimm takes characters apart
 * where the rule and the font allow it, Ordne sorts the marks that follow each other, and Verbinde
 * joins letters and marks again where the font has the whole. The last two change the caller's
 * vector in place and must run in this order, since joining compares the ranks of neighbours.
 * Normalwerte holds the rank in its low eight bits and flags above them.
 */
#include "global/text/Normalform.h"

#include "global/text/Normaltabellen.h"

#include <algorithm>

namespace Tervan::Global::Text {

namespace {

// A binary search, so `zerlegungen` must be sorted by its first column. The result points at the
// two parts inside the entry.
const char32_t* Teile(char32_t zeichen) {
    auto* stelle = std::lower_bound(std::begin(zerlegungen), std::end(zerlegungen), zeichen,
                                    [](auto& eintrag, char32_t c) { return eintrag[0] < c; });
    return stelle != std::end(zerlegungen) && (*stelle)[0] == zeichen ? *stelle + 1 : nullptr;
}

/// Vowels and final consonants of Korean, which join what is before them to a syllable.
constexpr char32_t ErsteSilbe = 0xAC00, ErsterKonsonant = 0x1100, ErsterVokal = 0x1161, VorSchluss = 0x11A7;
constexpr char32_t Vokale = 21, Schluesse = 28;
bool IstHangulTeil(char32_t zeichen) {
    // The subtraction is unsigned: a character below 0x1161 wraps to a huge number and fails the
    // test. 0x11A7 is no final consonant itself but the zero from which they are counted.
    return zeichen - ErsterVokal < Vokale || (zeichen > VorSchluss && zeichen < VorSchluss + Schluesse);
}
// 0x1112 and 0x1161 give 0xAC00 + (18 * 21 + 0) * 28 = 0xD558. That is a multiple of 28 above
// 0xAC00, so it has no final consonant yet, and 0x11AB adds 4 to make 0xD55C.
char32_t Hangul(char32_t erstes, char32_t zweites) {
    constexpr char32_t konsonanten = 19, silben = konsonanten * Vokale * Schluesse;
    if (zweites < VorSchluss)
        return erstes - ErsterKonsonant < konsonanten
                   ? ErsteSilbe + ((erstes - ErsterKonsonant) * Vokale + zweites - ErsterVokal) * Schluesse
                   : 0;
    bool offen = erstes - ErsteSilbe < silben && (erstes - ErsteSilbe) % Schluesse == 0;
    return offen ? erstes + zweites - VorSchluss : 0;
}

/// 0 if they don't make one character.
char32_t Verbindung(char32_t erstes, char32_t zweites) {
    if (IstHangulTeil(zweites))
        return Hangul(erstes, zweites);
    auto paar = std::pair(erstes, zweites);
    auto* stelle = std::lower_bound(
        std::begin(verbindungen), std::end(verbindungen), paar,
        [](auto& eintrag, auto& gesucht) { return std::pair(eintrag[0], eintrag[1]) < gesucht; });
    return stelle != std::end(verbindungen) && std::pair((*stelle)[0], (*stelle)[1]) == paar ? (*stelle)[2]
                                                                                             : 0;
}

class Umformung {
public:
    Umformung(const Schriftlauf& lauf, Normalform::Regel regel, std::vector<Zeichen>& ziel)
        : lauf_(lauf), regel_(regel), ziel_(ziel) {}

    void Nimm(char32_t zeichen, Zeichenart art, int32_t quelle) {
        bool ganz = !(Normalwerte[zeichen] & 256) || (regel_ == Normalform::LassGanz && Hat(zeichen));
        // Zerlege appends nothing when it fails, so the character can still go in whole.
        if (ganz || !Zerlege(zeichen, quelle, 0))
            ziel_.push_back({zeichen, quelle, art});
    }
    void Ordne() {
        for (size_t i = 0; i < ziel_.size(); i++) {
            size_t ab = i;
            while (i < ziel_.size() && Normalform::Rang(ziel_[i].Wert) != 0)
                i++;
            // Marks of equal rank keep their order; one of rank 230 before one of 220 changes
            // places with it.
            if (i - ab > 1)
                std::stable_sort(
                    ziel_.begin() + ptrdiff_t(ab), ziel_.begin() + ptrdiff_t(i),
                    [](auto& a, auto& b) { return Normalform::Rang(a.Wert) < Normalform::Rang(b.Wert); });
        }
    }
    void Verbinde() {
        size_t anzahl = std::min<size_t>(ziel_.size(), 1), buchstabe = 0;
        for (size_t i = 1; i < ziel_.size(); i++) {
            auto zeichen = ziel_[i];
            // The marks are sorted, so the last one kept has the highest rank. After a kept 220 a
            // 230 can still reach the letter, after a kept 230 it can't.
            bool frei = buchstabe + 1 == anzahl ||
                        Normalform::Rang(ziel_[anzahl - 1].Wert) < Normalform::Rang(zeichen.Wert);
            bool fuegtSich = ((Normalwerte[zeichen.Wert] & 512) && zeichen.Art.IstKombinierend()) ||
                             IstHangulTeil(zeichen.Wert);
            if (fuegtSich && frei && Verbinde(ziel_[buchstabe], zeichen.Wert))
                continue;
            // `anzahl` is never greater than i, so this overwrites only what has been read.
            ziel_[anzahl++] = zeichen;
            if (Normalform::Rang(zeichen.Wert) == 0)
                buchstabe = anzahl - 1;
        }
        ziel_.resize(anzahl);
    }

private:
    bool Hat(char32_t zeichen) const { return lauf_.Cmap[zeichen] != 0; }

    // Say 0x1EA4 splits into 0x00C2 0x0301, and 0x00C2 into 0x0041 0x0302, and the font lacks only
    // 0x1EA4. LassGanz then stops at 0x00C2 0x0301, while the rule Zerlege goes on to 0x0041
    // 0x0302 0x0301.
    bool Zerlege(char32_t zeichen, int32_t quelle, int tiefe) {
        auto* teile = Teile(zeichen);
        if (!teile || !Hat(teile[1]) || tiefe > 4)
            return false;
        bool hatErstes = Hat(teile[0]);
        if ((regel_ == Normalform::LassGanz && hatErstes) || teile[1] == zeichen ||
            !Zerlege(teile[0], quelle, tiefe + 1)) {
            if (!hatErstes)
                return false;
            ziel_.push_back({teile[0], quelle, Zeichenart::Von(teile[0])});
        }
        ziel_.push_back({teile[1], quelle, Zeichenart::Von(teile[1])});
        return true;
    }
    bool Verbinde(Zeichen& buchstabe, char32_t marke) const {
        // Without this, two combining parts of a vowel sign would be joined again right after they
        // were split.
        if (regel_ == Normalform::Zerlege && buchstabe.Art.IstKombinierend())
            return false;
        char32_t ganzes = Verbindung(buchstabe.Wert, marke);
        if (ganzes == 0 || !Hat(ganzes))
            return false;
        buchstabe.Wert = ganzes;
        buchstabe.Art = Zeichenart::Von(ganzes);
        return true;
    }

    const Schriftlauf& lauf_;
    Normalform::Regel regel_;
    std::vector<Zeichen>& ziel_;
};

} // namespace

void Normalform::Bilde(const Schriftlauf& lauf, Regel regel, std::vector<Zeichen>& zeichen) {
    zeichen.clear();
    Umformung umformung(lauf, regel, zeichen);
    int merkmale = 0;
    for (size_t i = 0; i < lauf.Text.size(); i++) {
        merkmale |= Normalwerte[lauf.Text[i]];
        umformung.Nimm(lauf.Text[i], lauf.Arten[i], static_cast<int32_t>(i));
    }
    // The run must hold at least one character, as Arten[0] is read. Korean is asked for
    // separately because its parts are known by their range, not by a flag.
    if (merkmale == 0 && lauf.Arten[0].Schrift() != Script::Hangul)
        return;
    umformung.Ordne();
    umformung.Verbinde();
}

void Normalform::BildeGlyphen(const Schriftlauf& lauf, Regel regel, std::vector<Zeichen>& zeichen,
                              Glyphenpuffer& glyphen) {
    Bilde(lauf, regel, zeichen);
    auto ziel = glyphen.Beginne(zeichen.size());
    for (size_t i = 0; i < zeichen.size(); i++)
        ziel[i] = lauf.Stelle(zeichen[i].Wert, zeichen[i].Art, zeichen[i].Quelle);
}

bool Normalform::IstNoetig(const Schriftlauf& lauf) {
    for (size_t i = 0; i < lauf.Arten.size(); i++)
        if (lauf.Arten[i].IstKombinierend() || IstHangulTeil(lauf.Text[i]))
            return true;
    return false;
}

int Normalform::Rang(char32_t zeichen) { return Normalwerte[zeichen] & 255; }

} // namespace Tervan::Global::Text
