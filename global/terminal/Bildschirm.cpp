/*
 * Carries out what a terminal does to its screen: printing, moving the cursor, scrolling, erasing,
 * switching screens and resizing. Printed characters pass through the character set and the width
 * lookup, get room in the cursor's line and then move the cursor on. A full line does not wrap at
 * once; it leaves umbruchOffen_ set, and the next printed character breaks the line, while setting
 * the cursor drops the flag. Margins, cursor and tab stops must fit the current size, so resizing
 * adjusts them after the storage.
 */
#include "global/terminal/Bildschirm.h"

#include "basis/text/Text.h"
#include "global/terminal/Zeichenbreite.h"

#include <algorithm>
#include <utility>

namespace Tervan::Global::Terminal {
namespace {

// At least two columns, or a double-width character would never fit: Wiederhole divides by
// Spalten() / breite, which would be 1 / 2 = 0 for a single column.
int AlsSpalten(int anzahl) { return std::clamp(anzahl, 2, Zeilenspeicher::MaxSpalten); }
int AlsZeilen(int anzahl) { return std::clamp(anzahl, 1, Zeilenspeicher::MaxZeilen); }

constexpr size_t MaxZusatz = 32;

/// What the bytes from 0x5F on show in the set for line drawing.
constexpr char16_t Liniensatz[] = u"\u00A0\u25C6\u2592\u2409\u240C\u240D\u240A\u00B0\u00B1\u2424\u240B"
                                  u"\u2518\u2510\u250C\u2514\u253C\u23BA\u23BB\u2500\u23BC\u23BD"
                                  u"\u251C\u2524\u2534\u252C\u2502\u2264\u2265\u03C0\u2260\u00A3\u00B7";
// 32 characters for 0x5F to 0x7E and the closing null make 33; a lost entry would shift what
// Uebersetze reads by index.
static_assert(std::size(Liniensatz) == 0x7E - 0x5F + 2);

} // namespace

Bildschirm::Bildschirm(int spalten, int zeilen, int maxRueckblick)
    : speicher_(AlsSpalten(spalten), AlsZeilen(zeilen), maxRueckblick) {
    SetzeZurueck();
}

// Printing --------------------------------------------------------------------

char32_t Bildschirm::Uebersetze(char32_t c) {
    char32_t satz = einzelsatz_ ? saetze_.G[einzelsatz_] : saetze_.Gewaehlt();
    einzelsatz_ = 0;
    if (satz == '0' && c >= 0x5F && c <= 0x7E)
        return Liniensatz[c - 0x5F];
    return satz == 'A' && c == '#' ? 0xA3 : c;
}

void Bildschirm::Drucke(char32_t c) {
    c = Uebersetze(c);
    int breite = Zeichenbreite::Von(c, BreiteMehrdeutig);
    if (breite == 0)
        return Haenge(c);
    // The wrap left over by the previous character comes now. With wrapping off, the flag is just
    // dropped, and a narrow character overwrites the last column.
    if (umbruchOffen_ && modi_.Umbruch)
        BrichUm();
    umbruchOffen_ = false;
    // A double-width character can't be split over two lines. At column 79 of 80 it leaves an
    // empty cell and moves to the next line, or is not printed at all if wrapping is off.
    if (breite == 2 && spalte_ == Spalten() - 1) {
        if (!modi_.Umbruch)
            return;
        Cursorzeile().Loesche(spalte_, Spalten(), stift_.Hintergrund);
        BrichUm();
    }
    Setze(c, breite, 1);
}

/// The same character several times; there is room for them behind the cursor.
void Bildschirm::Setze(char32_t c, int breite, int anzahl) {
    Zelle* zellen = Raeume(anzahl * breite);
    Zelle links = stift_, rechts = stift_;
    links.Zeichen = static_cast<int32_t>(c);
    rechts.Zeichen = -1;
    for (int i = 0; i < anzahl * breite; i += breite) {
        zellen[i] = links;
        if (breite == 2)
            zellen[i + 1] = rechts;
    }
    letztes_ = c;
    RueckeVor(anzahl * breite);
}

/// The cells from the cursor on, for something new.
Zelle* Bildschirm::Raeume(int breite) {
    Zeile& zeile = Cursorzeile();
    // Inserting overwrites nothing, so the range is empty, and only a wide character that the
    // cursor would split is blanked. Both halves go then, as von and bis name the same cell.
    TrenneBreite(zeile, spalte_, modi_.Einfuegen ? spalte_ : spalte_ + breite);
    if (modi_.Einfuegen)
        zeile.FuegeEin(spalte_, breite, stift_.Hintergrund);
    if (!zeile.Zusaetze.empty())
        zeile.Zusaetze.erase(zeile.Zusaetze.lower_bound(spalte_),
                             zeile.Zusaetze.lower_bound(spalte_ + breite));
    return &zeile.Zellen[spalte_];
}

void Bildschirm::Drucke(std::string_view ascii) {
    if (einzelsatz_ || saetze_.Gewaehlt() == '0' || saetze_.Gewaehlt() == 'A') {
        for (char c : ascii)
            Drucke(char32_t(c));
        return;
    }
    while (!ascii.empty()) {
        if (umbruchOffen_ && modi_.Umbruch)
            BrichUm();
        umbruchOffen_ = false;
        // At least 1, since the cursor never stands beyond the last column. With 80 columns, the
        // cursor at 75 and 10 characters, 5 fill the line, and the other 5 follow after the wrap.
        int anzahl = static_cast<int>(std::min<size_t>(ascii.size(), Spalten() - spalte_));
        Zelle* zellen = Raeume(anzahl);
        Zelle neu = stift_;
        for (int i = 0; i < anzahl; i++) {
            neu.Zeichen = ascii[i];
            zellen[i] = neu;
        }
        letztes_ = ascii[anzahl - 1];
        RueckeVor(anzahl);
        ascii.remove_prefix(anzahl);
    }
}

/// A program may ask for very many, again and again: what fits into the rest of a line comes at once, and
/// lines that would only run through the screen are one and the same in the scrollback.
void Bildschirm::Wiederhole(int anzahl) {
    Drucke(letztes_); // which another character set may make another one
    const int breite = Zeichenbreite::Von(letztes_, BreiteMehrdeutig), jeZeile = Spalten() / breite;
    // Keeps a screenful and two lines to be really printed. For 10000 narrow characters on 80 by
    // 24 cells, 125 - 24 - 2 = 99 lines are left out, and 10000 - 1 - 99 * 80 = 2079 characters
    // remain after the one already printed.
    const int durchlaufende = std::max(0, anzahl / jeZeile - Zeilen() - 2);
    anzahl -= 1 + durchlaufende * jeZeile;
    if (!modi_.Umbruch)
        anzahl = std::min(anzahl, Spalten() + 1); // all others come to the last column
    while (anzahl > 0) {
        // 0 when a wrap is pending or a wide character has just one column left; Drucke then
        // breaks the line, which Setze doesn't do.
        const int weitere = umbruchOffen_ ? 0 : std::min(anzahl, (Spalten() - spalte_) / breite);
        if (weitere > 0)
            Setze(letztes_, breite, weitere);
        else
            Drucke(letztes_);
        anzahl -= std::max(weitere, 1);
    }
    // The omitted lines matter only where rows go to the scrollback; there its newest row, filled
    // by the loop above, is appended once for each.
    if (modi_.Umbruch && zeile_ == unten_ && BehaeltZeilen() && speicher_.RueckblickLaenge() > 0)
        for (int i = 0; i < durchlaufende; i++)
            speicher_.HaengeAn(speicher_.Rueckblick().back());
}

/// A character without a width of its own belongs to the one before it.
void Bildschirm::Haenge(char32_t c) {
    // With a wrap pending the cursor still stands on the last character, otherwise one column
    // behind it.
    int spalte = umbruchOffen_ ? spalte_ : spalte_ - 1;
    Zeile& zeile = Cursorzeile();
    if (spalte > 0 && zeile.Zellen[spalte].IstFortsetzung())
        spalte--;
    if (spalte < 0)
        return;
    std::u16string& zusatz = zeile.Zusaetze[spalte];
    if (zusatz.size() >= MaxZusatz)
        return;
    HaengeSkalarAn(zusatz, c);
    // Beyond the basic plane a character takes two units, so 31 can become 33 here.
    zusatz.resize(Kuerze(zusatz, MaxZusatz).size());
}

void Bildschirm::BrichUm() {
    // Must come before the line feed, which may scroll this line away and make Cursorzeile()
    // another one.
    Cursorzeile().Umgebrochen = true;
    Zeilenvorschub();
    spalte_ = 0;
}

/// Whoever overwrites half of a double-width character takes the other half away.
void Bildschirm::TrenneBreite(Zeile& zeile, int von, int bis) {
    zeile.VergissVerdecktes();
    auto leere = [&](int i) { zeile.Loesche(i, i + 1, zeile.Zellen[i].Hintergrund); };
    // The range ends before bis. A right half at von has its left half outside the range, and one
    // at bis loses its left half inside it.
    if (von > 0 && zeile.Zellen[von].IstFortsetzung())
        leere(von - 1);
    if (bis < Spalten() && zeile.Zellen[bis].IstFortsetzung())
        leere(bis);
}

void Bildschirm::RueckeVor(int breite) {
    spalte_ += breite;
    // The cursor stays on the last column, and the flag tells that this column is filled: 79 + 1 =
    // 80 becomes 79 with a wrap pending.
    if (spalte_ >= Spalten()) {
        spalte_ = Spalten() - 1;
        umbruchOffen_ = true;
    }
}

// The cursor ------------------------------------------------------------------

void Bildschirm::SetzeCursor(int spalte, int zeile) {
    GeheZuSpalte(spalte);
    GeheZuZeile(zeile);
}

void Bildschirm::GeheZuSpalte(int spalte) {
    umbruchOffen_ = false;
    spalte_ = std::clamp(spalte, 0, Spalten() - 1);
}

void Bildschirm::GeheZuZeile(int zeile) {
    umbruchOffen_ = false;
    zeile_ = modi_.Ursprung ? std::clamp(oben_ + zeile, oben_, unten_) : std::clamp(zeile, 0, Zeilen() - 1);
}

// From inside the margins the cursor does not leave them.
void Bildschirm::GeheHoch(int anzahl) {
    umbruchOffen_ = false;
    // Only the top margin counts here: a cursor below the bottom margin stops there, too, while
    // one above the top margin reaches row 0.
    zeile_ = std::max(zeile_ - anzahl, zeile_ >= oben_ ? oben_ : 0);
}

void Bildschirm::GeheRunter(int anzahl) {
    umbruchOffen_ = false;
    zeile_ = std::min(zeile_ + anzahl, zeile_ <= unten_ ? unten_ : Zeilen() - 1);
}

void Bildschirm::Zeilenvorschub() {
    umbruchOffen_ = false;
    if (zeile_ == unten_)
        RolleHoch(1);
    else if (zeile_ < Zeilen() - 1)
        zeile_++;
}

void Bildschirm::ZeilenvorschubRueckwaerts() {
    umbruchOffen_ = false;
    if (zeile_ == oben_)
        RolleRunter(1);
    else if (zeile_ > 0)
        zeile_--;
}

void Bildschirm::Tabulator(int anzahl) {
    for (; anzahl > 0 && spalte_ < Spalten() - 1; anzahl--)
        do
            spalte_++;
        while (spalte_ < Spalten() - 1 && !tabulatoren_[spalte_]);
}

void Bildschirm::TabulatorZurueck(int anzahl) {
    umbruchOffen_ = false;
    for (; anzahl > 0 && spalte_ > 0; anzahl--)
        do
            spalte_--;
        while (spalte_ > 0 && !tabulatoren_[spalte_]);
}

void Bildschirm::HoleCursor() {
    const Cursorstand& stand = Merkposten();
    // SetzeMasse shifts only the row saved for the main screen, so a saved position may lie
    // outside a screen that has shrunk since.
    spalte_ = std::min(stand.Spalte, Spalten() - 1);
    zeile_ = std::min(stand.Zeile, Zeilen() - 1);
    uint16_t verweis = stift_.Verweis; // a link is opened and closed, not saved
    stift_ = stand.Stift;
    stift_.Verweis = verweis;
    saetze_ = stand.Saetze;
    modi_.Ursprung = stand.Ursprung;
    umbruchOffen_ = stand.UmbruchOffen;
}

// Changing what is there ------------------------------------------------------

void Bildschirm::RolleHoch(int anzahl) { RolleHoch(oben_, anzahl, BehaeltZeilen()); }
void Bildschirm::RolleRunter(int anzahl) { RolleRunter(oben_, anzahl); }

/// The rows from `oben` to the bottom margin move up; with `behalten`, those that leave go to the scrollback.
void Bildschirm::RolleHoch(int oben, int anzahl, bool behalten) {
    auto erste = speicher_.Schirm().begin() + oben, ende = speicher_.Schirm().begin() + unten_ + 1;
    for (anzahl = std::min(anzahl, unten_ + 1 - oben); anzahl > 0; anzahl--) {
        // The row object is reused: the one that leaves the top, or the one that the storage gives
        // in exchange for it, is wiped and becomes the bottom row.
        auto zeile = std::move(*erste);
        if (behalten)
            zeile = speicher_.Tausche(std::move(zeile));
        zeile->Erneuere(stift_.Hintergrund);
        std::move(erste + 1, ende, erste);
        ende[-1] = std::move(zeile);
    }
}

void Bildschirm::RolleRunter(int oben, int anzahl) {
    auto erste = speicher_.Schirm().begin() + oben, ende = speicher_.Schirm().begin() + unten_ + 1;
    anzahl = std::min(anzahl, unten_ + 1 - oben);
    // The rows that fall out at the bottom come to the top and are wiped there: scrolling rows 0
    // to 4 by 2 gives 3, 4, 0, 1, 2.
    std::rotate(erste, ende - anzahl, ende);
    for (int i = 0; i < anzahl; i++)
        erste[i]->Erneuere(stift_.Hintergrund);
}

void Bildschirm::FuegeZeilenEin(int anzahl) {
    if (zeile_ < oben_ || zeile_ > unten_)
        return;
    RolleRunter(zeile_, anzahl);
    GeheZuSpalte(0);
}

void Bildschirm::LoescheZeilen(int anzahl) {
    if (zeile_ < oben_ || zeile_ > unten_)
        return;
    RolleHoch(zeile_, anzahl, false);
    GeheZuSpalte(0);
}

void Bildschirm::FuegeZellenEin(int anzahl) {
    umbruchOffen_ = false;
    Cursorzeile().FuegeEin(spalte_, anzahl, stift_.Hintergrund);
}

void Bildschirm::LoescheZellen(int anzahl) {
    umbruchOffen_ = false;
    Cursorzeile().Entferne(spalte_, anzahl, stift_.Hintergrund);
}

void Bildschirm::LeereZellen(int anzahl) {
    Cursorzeile().Loesche(spalte_, spalte_ + anzahl, stift_.Hintergrund);
}

void Bildschirm::LeereInZeile(int teil, bool schonend) {
    // Behind a full line there is nothing to clear: compilers and grep do so after each coloured word.
    const bool dahinter = umbruchOffen_ && teil == BisEnde;
    umbruchOffen_ = dahinter;
    if (teil < BisEnde || teil > Alles)
        return;
    Zeile& zeile = Cursorzeile();
    // Clearing to the end with a wrap pending at column 79 of 80 goes from 80 to 80, which is
    // nothing.
    zeile.Loesche(teil == BisEnde ? spalte_ + dahinter : 0, teil == AbAnfang ? spalte_ + 1 : Spalten(),
                  stift_.Hintergrund, schonend);
    // Once its end is cleared, the line no longer goes on in the next.
    if (teil != AbAnfang)
        zeile.Umgebrochen = false;
}

void Bildschirm::LeereBildschirm(int teil, bool schonend) {
    if (teil < BisEnde || teil > Alles)
        return;
    if (teil != Alles)
        LeereInZeile(teil, schonend);
    int von = teil == BisEnde ? zeile_ + 1 : 0;
    int bis = teil == AbAnfang ? zeile_ : Zeilen();
    for (int i = von; i < bis; i++) {
        Zeile& zeile = *speicher_.Schirm()[i];
        zeile.Loesche(0, Spalten(), stift_.Hintergrund, schonend);
        if (teil != AbAnfang)
            zeile.Umgebrochen = false;
        if (!schonend)
            zeile.Zeilenart = Zeile::Normal;
    }
}

void Bildschirm::FuelleMitE() {
    for (auto& zeile : speicher_.Schirm()) {
        zeile->Erneuere({});
        std::fill(zeile->Zellen.begin(), zeile->Zellen.end(), Zelle{.Zeichen = 'E'});
    }
    SetzeRaender(0, Zeilen() - 1);
    umbruchOffen_ = false;
    spalte_ = zeile_ = 0;
}

// The whole -------------------------------------------------------------------

void Bildschirm::SetzeRaender(int oben, int unten) {
    oben_ = oben;
    unten_ = unten;
}

void Bildschirm::WechsleBildschirm(bool alternativ, bool leeren) {
    if (alternativ == speicher_.IstAlternativ())
        return;
    umbruchOffen_ = false;
    // SetzeMasse needs this row while the alternate screen is shown, for zeile_ serves that screen
    // then.
    if (alternativ)
        hauptzeile_ = zeile_;
    speicher_.SetzeAlternativ(alternativ);
    if (alternativ && leeren)
        for (auto& zeile : speicher_.Schirm())
            zeile->Erneuere({});
}

/// The last row that shows something, or the first one.
int Bildschirm::LetzteBeschriebene() const {
    int letzte = Zeilen() - 1;
    while (letzte > 0 && IstLeer(speicher_.Schirm()[letzte]->Text()))
        letzte--;
    return letzte;
}

void Bildschirm::HoleInsHauptbild() {
    if (!speicher_.IstAlternativ())
        return;
    // Both must be read before the switch, after which Schirm() and LetzteBeschriebene() mean the
    // main screen.
    const int ende = LetzteBeschriebene() + 1;
    const Zeilenspeicher::Zeilenfeld zeilen = speicher_.Schirm();
    WechsleBildschirm(false, false);
    // With the margins at the edges, line feeds fill the free rows and then scroll into the
    // scrollback. If the main text ends in row 20 of 24 rows, counted from 0, ten rows take 21 to
    // 23 and scroll 7 times.
    SetzeRaender(0, Zeilen() - 1);
    zeile_ = LetzteBeschriebene();
    for (int i = 0; i < ende; i++) {
        Zeilenvorschub();
        Cursorzeile().GleicheAn(*zeilen[i]);
    }
}

void Bildschirm::SetzeZurueck() {
    for (auto& schirm : speicher_.Schirme())
        for (auto& zeile : schirm)
            zeile->Erneuere({});
    speicher_.SetzeAlternativ(false);
    spalte_ = zeile_ = 0;
    umbruchOffen_ = false;
    VergissEinstellungen();
}

void Bildschirm::VergissEinstellungen() {
    modi_ = {};
    stift_ = {};
    saetze_ = {};
    einzelsatz_ = 0;
    gemerkt_ = {};
    SetzeRaender(0, Zeilen() - 1);
    SetzeTabulatoren(0);
}

void Bildschirm::SetzeTabulatoren(int ab) {
    tabulatoren_.resize(Spalten());
    // Stops before ab stay as programs set them. Widening from 80 to 100 columns adds 80, 88 and
    // 96; narrowing only cuts stops off.
    for (int i = ab; i < Spalten(); i++)
        tabulatoren_[i] = i > 0 && i % 8 == 0;
}

void Bildschirm::SetzeMasse(int spalten, int zeilen) {
    spalten = AlsSpalten(spalten);
    zeilen = AlsZeilen(zeilen);
    if (spalten == Spalten() && zeilen == Zeilen())
        return;
    // A full-screen program has a cursor of its own; the shell's stands where it was left.
    const bool alternativ = speicher_.IstAlternativ();
    const int alteSpalten = Spalten();
    auto verschiebung = speicher_.SetzeMasse(spalten, zeilen, alternativ ? hauptzeile_ : zeile_);
    auto verschiebe = [&](int& zeile) { zeile = std::clamp(verschiebung.Zeile(zeile), 0, zeilen - 1); };
    verschiebe(hauptzeile_);
    verschiebe(gemerkt_[false].Zeile);
    if (!alternativ)
        verschiebe(zeile_);
    zeile_ = std::min(zeile_, zeilen - 1);
    spalte_ = std::min(spalte_, spalten - 1);
    SetzeRaender(0, zeilen - 1);
    umbruchOffen_ = false;
    SetzeTabulatoren(alteSpalten);
}

} // namespace Tervan::Global::Terminal
