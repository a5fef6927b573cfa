#include "global/terminal/Bildschirm.h"

#include "basis/Text.h"
#include "global/terminal/Zeichenbreite.h"

#include <algorithm>
#include <utility>

namespace Tervan::Global::Terminal {
namespace {

constexpr int MaxSpalten = 2000;
constexpr int MaxZeilen = 1000;
constexpr size_t MaxZusatz = 32;

/// What the bytes from 0x5F on show in the set for line drawing.
constexpr char16_t Liniensatz[] = u"\u00A0\u25C6\u2592\u2409\u240C\u240D\u240A\u00B0\u00B1\u2424\u240B"
                                  u"\u2518\u2510\u250C\u2514\u253C\u23BA\u23BB\u2500\u23BC\u23BD"
                                  u"\u251C\u2524\u2534\u252C\u2502\u2264\u2265\u03C0\u2260\u00A3\u00B7";
static_assert(std::size(Liniensatz) == 0x7E - 0x5F + 2);

} // namespace

Bildschirm::Bildschirm(int spalten, int zeilen, int maxRueckblick)
    : spalten_(std::clamp(spalten, 2, MaxSpalten)), zeilen_(std::clamp(zeilen, 1, MaxZeilen)),
      maxRueckblick_(std::max(maxRueckblick, 0)) {
    for (auto& schirm : schirme_)
        for (int i = 0; i < zeilen_; i++)
            schirm.push_back(NeueZeile());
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
    if (umbruchOffen_ && modi_.Umbruch)
        BrichUm();
    umbruchOffen_ = false;
    if (breite == 2 && spalte_ == spalten_ - 1) {
        if (!modi_.Umbruch)
            return;
        Cursorzeile().Loesche(spalte_, spalten_, stift_.Hintergrund);
        BrichUm();
    }
    Zeile& zeile = Cursorzeile();
    TrenneBreite(zeile, spalte_, spalte_ + breite);
    if (modi_.Einfuegen)
        zeile.FuegeEin(spalte_, breite, stift_.Hintergrund);
    if (!zeile.Zusaetze.empty())
        zeile.Zusaetze.erase(zeile.Zusaetze.lower_bound(spalte_),
                             zeile.Zusaetze.lower_bound(spalte_ + breite));
    Zelle* zellen = &zeile.Zellen[spalte_];
    zellen[0] = stift_;
    zellen[0].Zeichen = static_cast<int32_t>(c);
    if (breite == 2) {
        zellen[1] = stift_;
        zellen[1].Zeichen = -1;
    }
    letztes_ = c;
    RueckeVor(breite);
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
        int anzahl = static_cast<int>(std::min<size_t>(ascii.size(), spalten_ - spalte_));
        Zeile& zeile = Cursorzeile();
        TrenneBreite(zeile, spalte_, spalte_ + anzahl);
        if (modi_.Einfuegen)
            zeile.FuegeEin(spalte_, anzahl, stift_.Hintergrund);
        if (!zeile.Zusaetze.empty())
            zeile.Zusaetze.erase(zeile.Zusaetze.lower_bound(spalte_),
                                 zeile.Zusaetze.lower_bound(spalte_ + anzahl));
        Zelle* zellen = &zeile.Zellen[spalte_];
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

void Bildschirm::Wiederhole(int anzahl) {
    if (letztes_ < 0x7F)
        return Drucke(std::string(anzahl, static_cast<char>(letztes_)));
    for (; anzahl > 0; anzahl--)
        Drucke(letztes_);
}

/// A character without a width of its own belongs to the one before it.
void Bildschirm::Haenge(char32_t c) {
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
    zusatz.resize(Kuerze(zusatz, MaxZusatz).size());
}

void Bildschirm::BrichUm() {
    Cursorzeile().Umgebrochen = true;
    Zeilenvorschub();
    spalte_ = 0;
}

/// Whoever overwrites half of a double-width character takes the other half away.
void Bildschirm::TrenneBreite(Zeile& zeile, int von, int bis) {
    auto leere = [&](int i) { zeile.Loesche(i, i + 1, zeile.Zellen[i].Hintergrund); };
    if (von > 0 && zeile.Zellen[von].IstFortsetzung())
        leere(von - 1);
    if (bis < spalten_ && zeile.Zellen[bis].IstFortsetzung())
        leere(bis);
}

void Bildschirm::RueckeVor(int breite) {
    spalte_ += breite;
    if (spalte_ >= spalten_) {
        spalte_ = spalten_ - 1;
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
    spalte_ = std::clamp(spalte, 0, spalten_ - 1);
}

void Bildschirm::GeheZuZeile(int zeile) {
    umbruchOffen_ = false;
    zeile_ = modi_.Ursprung ? std::clamp(oben_ + zeile, oben_, unten_) : std::clamp(zeile, 0, zeilen_ - 1);
}

// From inside the margins the cursor does not leave them.
void Bildschirm::GeheHoch(int anzahl) {
    umbruchOffen_ = false;
    zeile_ = std::max(zeile_ - anzahl, zeile_ >= oben_ ? oben_ : 0);
}

void Bildschirm::GeheRunter(int anzahl) {
    umbruchOffen_ = false;
    zeile_ = std::min(zeile_ + anzahl, zeile_ <= unten_ ? unten_ : zeilen_ - 1);
}

void Bildschirm::Zeilenvorschub() {
    umbruchOffen_ = false;
    if (zeile_ == unten_)
        RolleHoch(1);
    else if (zeile_ < zeilen_ - 1)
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
    umbruchOffen_ = false;
    for (; anzahl > 0 && spalte_ < spalten_ - 1; anzahl--)
        do
            spalte_++;
        while (spalte_ < spalten_ - 1 && !tabulatoren_[spalte_]);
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
    spalte_ = std::min(stand.Spalte, spalten_ - 1);
    zeile_ = std::min(stand.Zeile, zeilen_ - 1);
    uint16_t verweis = stift_.Verweis; // a link is opened and closed, not saved
    stift_ = stand.Stift;
    stift_.Verweis = verweis;
    saetze_ = stand.Saetze;
    modi_.Ursprung = stand.Ursprung;
    umbruchOffen_ = stand.UmbruchOffen;
}

// Changing what is there ------------------------------------------------------

void Bildschirm::RolleHoch(int anzahl) { RolleHoch(oben_, anzahl, oben_ == 0 && !alternativ_); }
void Bildschirm::RolleRunter(int anzahl) { RolleRunter(oben_, anzahl); }

/// The rows from `oben` to the bottom margin move up; with `behalten`, those that leave go to the scrollback.
void Bildschirm::RolleHoch(int oben, int anzahl, bool behalten) {
    auto erste = Aktuell().begin() + oben, ende = Aktuell().begin() + unten_ + 1;
    for (anzahl = std::min(anzahl, unten_ + 1 - oben); anzahl > 0; anzahl--) {
        auto zeile = std::move(*erste);
        if (behalten)
            zeile = NimmInRueckblick(std::move(zeile));
        zeile->Erneuere(stift_.Hintergrund);
        std::move(erste + 1, ende, erste);
        ende[-1] = std::move(zeile);
    }
}

void Bildschirm::RolleRunter(int oben, int anzahl) {
    auto erste = Aktuell().begin() + oben, ende = Aktuell().begin() + unten_ + 1;
    anzahl = std::min(anzahl, unten_ + 1 - oben);
    std::rotate(erste, ende - anzahl, ende);
    for (int i = 0; i < anzahl; i++)
        erste[i]->Erneuere(stift_.Hintergrund);
}

/// Gives a line for further use in exchange.
std::unique_ptr<Zeile> Bildschirm::NimmInRueckblick(std::unique_ptr<Zeile> zeile) {
    if (maxRueckblick_ == 0)
        return zeile;
    rueckblickZugang_++;
    rueckblick_.push_back(std::move(zeile));
    if (RueckblickLaenge() <= maxRueckblick_)
        return NeueZeile();
    auto aelteste = std::move(rueckblick_.front());
    rueckblick_.pop_front();
    aelteste->SetzeBreite(spalten_);
    return aelteste;
}

Bildschirm::Zeilenfeld Bildschirm::HoleAusRueckblick(int anzahl) {
    if (anzahl > 0)
        rueckblickNeu_++;
    Zeilenfeld geholt(std::make_move_iterator(rueckblick_.end() - anzahl),
                      std::make_move_iterator(rueckblick_.end()));
    rueckblick_.resize(rueckblick_.size() - anzahl);
    for (auto& zeile : geholt)
        zeile->SetzeBreite(spalten_);
    return geholt;
}

void Bildschirm::LeereRueckblick() {
    rueckblick_.clear();
    rueckblickNeu_++;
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
    umbruchOffen_ = false;
    if (teil < BisEnde || teil > Alles)
        return;
    Zeile& zeile = Cursorzeile();
    zeile.Loesche(teil == BisEnde ? spalte_ : 0, teil == AbAnfang ? spalte_ + 1 : spalten_,
                  stift_.Hintergrund, schonend);
    if (teil != AbAnfang)
        zeile.Umgebrochen = false;
}

void Bildschirm::LeereBildschirm(int teil, bool schonend) {
    if (teil < BisEnde || teil > Alles)
        return;
    if (teil != Alles)
        LeereInZeile(teil, schonend);
    int von = teil == BisEnde ? zeile_ + 1 : 0;
    int bis = teil == AbAnfang ? zeile_ : zeilen_;
    for (int i = von; i < bis; i++) {
        Zeile& zeile = *Aktuell()[i];
        zeile.Loesche(0, spalten_, stift_.Hintergrund, schonend);
        if (teil != AbAnfang)
            zeile.Umgebrochen = false;
        if (!schonend)
            zeile.Zeilenart = Zeile::Normal;
    }
}

void Bildschirm::FuelleMitE() {
    for (auto& zeile : Aktuell()) {
        zeile->Erneuere({});
        std::fill(zeile->Zellen.begin(), zeile->Zellen.end(), Zelle{.Zeichen = 'E'});
    }
    SetzeRaender(0, zeilen_ - 1);
    umbruchOffen_ = false;
    spalte_ = zeile_ = 0;
}

// The whole -------------------------------------------------------------------

void Bildschirm::SetzeRaender(int oben, int unten) {
    oben_ = oben;
    unten_ = unten;
}

void Bildschirm::WechsleBildschirm(bool alternativ, bool leeren) {
    if (alternativ == alternativ_)
        return;
    umbruchOffen_ = false;
    if (alternativ)
        hauptzeile_ = zeile_;
    alternativ_ = alternativ;
    if (alternativ && leeren)
        for (auto& zeile : Aktuell())
            zeile->Erneuere({});
}

void Bildschirm::SetzeZurueck() {
    for (auto& schirm : schirme_)
        for (auto& zeile : schirm)
            zeile->Erneuere({});
    alternativ_ = false;
    modi_ = {};
    stift_ = {};
    saetze_ = {};
    einzelsatz_ = 0;
    gemerkt_ = {};
    spalte_ = zeile_ = 0;
    umbruchOffen_ = false;
    SetzeRaender(0, zeilen_ - 1);
    SetzeTabulatoren(0);
}

void Bildschirm::SetzeTabulatoren(int ab) {
    tabulatoren_.resize(spalten_);
    for (int i = ab; i < spalten_; i++)
        tabulatoren_[i] = i > 0 && i % 8 == 0;
}

void Bildschirm::SetzeMasse(int spalten, int zeilen) {
    spalten = std::clamp(spalten, 2, MaxSpalten);
    zeilen = std::clamp(zeilen, 1, MaxZeilen);
    if (spalten == spalten_ && zeilen == zeilen_)
        return;
    int alteSpalten = std::exchange(spalten_, spalten);
    int alteZeilen = std::exchange(zeilen_, zeilen);
    for (auto& schirm : schirme_)
        for (auto& zeile : schirm)
            zeile->SetzeBreite(spalten_);

    // The main screen keeps the row of its cursor: what no longer fits above it goes to the scrollback, and
    // what fits again comes back. A full-screen program in front of it has a cursor of its own.
    Zeilenfeld& haupt = schirme_[false];
    int hinaus = std::max(0, (alternativ_ ? hauptzeile_ : zeile_) - (zeilen_ - 1));
    for (int i = 0; i < hinaus; i++)
        NimmInRueckblick(std::move(haupt[i]));
    haupt.erase(haupt.begin(), haupt.begin() + hinaus);
    int herein = alternativ_ ? 0 : std::clamp(zeilen_ - alteZeilen, 0, RueckblickLaenge());
    Zeilenfeld geholt = HoleAusRueckblick(herein);
    haupt.insert(haupt.begin(), std::make_move_iterator(geholt.begin()),
                 std::make_move_iterator(geholt.end()));
    for (auto& schirm : schirme_) {
        schirm.resize(zeilen_);
        for (auto& zeile : schirm)
            if (!zeile)
                zeile = NeueZeile();
    }

    auto verschiebe = [&](int& zeile) { zeile = std::clamp(zeile - hinaus + herein, 0, zeilen_ - 1); };
    verschiebe(hauptzeile_);
    verschiebe(gemerkt_[false].Zeile);
    if (!alternativ_)
        verschiebe(zeile_);
    zeile_ = std::min(zeile_, zeilen_ - 1);
    spalte_ = std::min(spalte_, spalten_ - 1);
    SetzeRaender(0, zeilen_ - 1);
    umbruchOffen_ = false;
    SetzeTabulatoren(alteSpalten);
}

} // namespace Tervan::Global::Terminal
