/*
 * Edits, cuts and compares one line of cells, keeping Zusaetze, which is keyed by column, in step
 * with Zellen. Narrowing sets the uncut cells aside in ganze_, and a later SetzeBreite rebuilds
 * Zellen from there. Writes made while ganze_ is filled would be lost that way, so
 * VergissVerdecktes has to go with them; Loesche calls it, also for the methods that insert,
 * remove or renew cells.
 */
#include "global/terminal/Zeile.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <cstring>

namespace Tervan::Global::Terminal {

void Zeile::SetzeBreite(int breite) {
    if (breite == Breite())
        return;
    std::vector<Zelle> ganze = std::exchange(ganze_, {});
    if (ganze.empty())
        ganze = Zellen;
    // From 80 columns to 40 and then to 60, the cells come from the 80 both times; at 80 or more
    // nothing is hidden and ganze_ stays empty.
    Zellen = ganze;
    Zellen.resize(breite);
    if (breite >= int(ganze.size()))
        return;
    // ganze[breite] is the first hidden cell. If it continues a wide character, the last visible
    // cell holds the other half and becomes blank.
    if (breite > 0 && ganze[breite].IstFortsetzung())
        Zellen.back() = {.Hintergrund = Zellen.back().Hintergrund};
    ganze_ = std::move(ganze);
}

void Zeile::VergissVerdecktes() {
    if (ganze_.empty())
        return;
    ganze_ = {};
    Zusaetze.erase(Zusaetze.lower_bound(Breite()), Zusaetze.end());
}

std::u16string Zeile::Text(int von, int bis, bool kurz) const {
    std::u16string text;
    for (int i = std::max(von, 0); i < std::min(bis, Breite()); i++) {
        if (Zellen[i].IstFortsetzung())
            continue;
        HaengeSkalarAn(text, Zellen[i].Zeichen ? char32_t(Zellen[i].Zeichen) : U' ');
        if (auto zusatz = Zusaetze.find(i); zusatz != Zusaetze.end())
            text += zusatz->second;
    }
    // For spaces alone the search gives npos, and npos + 1 is 0, so everything goes.
    if (kurz)
        text.erase(text.find_last_not_of(u' ') + 1);
    return text;
}

void Zeile::Loesche(int von, int bis, Farbe hintergrund, bool schonend) {
    VergissVerdecktes();
    von = std::clamp(von, 0, Breite());
    bis = std::clamp(bis, von, Breite());
    const Zelle leer{.Hintergrund = hintergrund};
    if (!schonend) {
        if (leer == Zelle{}) // a constant is filled in much faster, and hardly anything else occurs
            std::fill(Zellen.begin() + von, Zellen.begin() + bis, Zelle{});
        else
            std::fill(Zellen.begin() + von, Zellen.begin() + bis, leer);
        if (!Zusaetze.empty())
            Zusaetze.erase(Zusaetze.lower_bound(von), Zusaetze.lower_bound(bis));
        return;
    }
    for (int i = von; i < bis; i++)
        if (!Hat(Zellen[i].Merkmale, Merkmal::Geschuetzt)) {
            Zellen[i] = leer;
            Zusaetze.erase(i);
        }
}

void Zeile::LoescheGanze(int von, int bis, Farbe hintergrund) {
    von = std::clamp(von, 0, Breite());
    bis = std::clamp(bis, von, Breite());
    // With a wide character in columns 4 and 5, erasing 5 to 8 becomes 4 to 8, and erasing 2 to 5
    // becomes 2 to 6.
    if (von < bis && Zellen[von].IstFortsetzung())
        von--;
    if (von < bis && bis < Breite() && Zellen[bis].IstFortsetzung())
        bis++;
    Loesche(von, bis, hintergrund);
}

void Zeile::Erneuere(Farbe hintergrund) {
    Loesche(0, Breite(), hintergrund);
    Umgebrochen = false;
    Zeilenart = Normal;
}

void Zeile::FuegeEin(int ort, int anzahl, Farbe hintergrund) {
    anzahl = std::clamp(anzahl, 0, Breite() - ort);
    std::move_backward(Zellen.begin() + ort, Zellen.end() - anzahl, Zellen.end());
    // Must precede Loesche, which would otherwise erase additions that belong to the characters
    // just moved.
    VerschiebeZusaetze(ort, anzahl);
    Loesche(ort, ort + anzahl, hintergrund);
}

void Zeile::Entferne(int ort, int anzahl, Farbe hintergrund) {
    anzahl = std::clamp(anzahl, 0, Breite() - ort);
    std::move(Zellen.begin() + ort + anzahl, Zellen.end(), Zellen.begin() + ort);
    // Additions of the removed cells go first, or the shift would carry them to columns left of
    // `ort`.
    if (!Zusaetze.empty())
        Zusaetze.erase(Zusaetze.lower_bound(ort), Zusaetze.lower_bound(ort + anzahl));
    VerschiebeZusaetze(ort, -anzahl);
    Loesche(Breite() - anzahl, Breite(), hintergrund);
}

bool Zeile::GleicheAn(const Zeile& vorbild) {
    // Equal widths are tested first, so memcmp reads the same length on both sides. Stand is
    // neither compared nor copied.
    if (Breite() == vorbild.Breite() &&
        std::memcmp(Zellen.data(), vorbild.Zellen.data(), Zellen.size() * sizeof(Zelle)) == 0 &&
        Umgebrochen == vorbild.Umgebrochen && Zeilenart == vorbild.Zeilenart && Zusaetze == vorbild.Zusaetze)
        return false;
    Zellen = vorbild.Zellen;
    ganze_ = vorbild.ganze_;
    Zusaetze = vorbild.Zusaetze;
    Umgebrochen = vorbild.Umgebrochen;
    Zeilenart = vorbild.Zeilenart;
    return true;
}

void Zeile::VerschiebeZusaetze(int ab, int um) {
    if (Zusaetze.empty())
        return;
    std::map<int, std::u16string> neu;
    for (auto& [spalte, text] : Zusaetze)
        if (int ziel = spalte < ab ? spalte : spalte + um; ziel < Breite())
            neu[ziel] = std::move(text);
    Zusaetze = std::move(neu);
}

} // namespace Tervan::Global::Terminal
