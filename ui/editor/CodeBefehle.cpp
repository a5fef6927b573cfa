/*
 * Works out what the line commands put into a document and where the selection stands afterwards.
 * Indenting and commenting take their range from `AuswahlZeilen`, have `Umgebaut` build the new
 * lines and hand them to `ErsetzeZeilen`, so that one replacement does it all; breaking, doubling
 * and moving lines build their own text. Offsets hold for the text of the moment, so what the
 * selection needs is read before the change and set after it.
 */
#include "ui/editor/CodeBefehle.h"

#include "ui/editor/CodeFaltung.h"

#include <algorithm>

namespace Tervan::UI::Controls {

size_t Einzug(std::u16string_view zeile) { return std::min(zeile.find_first_not_of(u"\t "), zeile.size()); }

// Places ----------------------------------------------------------------------------------------

CodeBefehle::Zeilen CodeBefehle::AuswahlZeilen() const {
    const int32_t ende = puffer_.AuswahlEnde();
    Zeilen z{dokument_.ZeileVon(puffer_.AuswahlAnfang()), dokument_.ZeileVon(ende)};
    if (z.Erste < z.Letzte && dokument_.Anfang(z.Letzte) == ende)
        z.Letzte--;
    return z;
}

Textbereich CodeBefehle::GanzeZeile(int32_t ort) const {
    const int32_t zeile = dokument_.ZeileVon(ort);
    const bool letzte = zeile == dokument_.Zeilenzahl() - 1;
    return {dokument_.Anfang(zeile), letzte ? dokument_.Laenge() : dokument_.Anfang(zeile + 1)};
}

int32_t CodeBefehle::KlugerAnfang(int32_t ort) const {
    const int32_t zeile = dokument_.ZeileVon(ort), anfang = dokument_.Anfang(zeile);
    const int32_t text = anfang + int32_t(Einzug(dokument_.Zeile(zeile)));
    return ort == text ? anfang : text;
}

std::u16string CodeBefehle::Tabulator(int32_t ort) const {
    const auto [zeile, spalte] = dokument_.Position(ort);
    return TabulatorAb(dokument_.SichtSpalte(zeile, spalte, tabSize_));
}

std::u16string CodeBefehle::TabulatorAb(int32_t sichtSpalte) const {
    // Spaces reach to the next tab stop: with a tab size of 4, column 6 gets two and column 8 gets
    // four.
    return leerzeichen_ ? std::u16string(size_t(tabSize_ - sichtSpalte % tabSize_), u' ') : u"\t";
}

// Lines -----------------------------------------------------------------------------------------

bool CodeBefehle::NeueZeile() {
    const int32_t von = puffer_.AuswahlAnfang(), zeile = dokument_.ZeileVon(von);
    const auto text = dokument_.Zeile(zeile);
    // No more is repeated than stands left of the selection: with the caret at column 2 of four
    // spaces, the new line gets two.
    const size_t einzug = std::min(Einzug(text), size_t(von - dokument_.Anfang(zeile)));
    const std::u16string neu = dokument_.Zeilenumbruch() + std::u16string(text.substr(0, einzug));
    int32_t bis = puffer_.AuswahlEnde();
    const bool schiebtNur = bis == dokument_.Anfang(zeile); // the line goes down as it is
    // Blanks behind the selection go as well, or they would add to the repeated indentation. At
    // the very start of a line nothing is repeated, and its own blanks stay.
    while (!schiebtNur && bis < dokument_.Laenge() && (puffer_[bis] == u'\t' || puffer_[bis] == u' '))
        bis++;
    return dokument_.Ersetze(von, bis, neu, AenderungsArt::Ersetzen);
}

/// The text of some lines with their breaks, where each line is what `baue(nummer, text)` makes of it.
template <typename F>
std::u16string CodeBefehle::Umgebaut(Zeilen zeilen, F&& baue) const {
    // Breaks are copied as they stand, so mixed line ends survive. The last line's is left out, as
    // `ErsetzeZeilen` replaces up to its end.
    std::u16string neu;
    for (int32_t z = zeilen.Erste; z <= zeilen.Letzte; z++) {
        neu += baue(z, dokument_.Zeile(z));
        if (z < zeilen.Letzte)
            neu += dokument_.Text(dokument_.ZeilenEnde(z), dokument_.Anfang(z + 1));
    }
    return neu;
}

/// Whether a text fits in whole in place of so many characters.
bool CodeBefehle::HatRaum(int32_t ersetzt, std::u16string_view neu) const {
    return int64_t(dokument_.Laenge()) - ersetzt + int64_t(neu.size()) <= TextPuffer::HoechsteLaenge;
}

/// False when that changes nothing, or when there is no room for it.
bool CodeBefehle::ErsetzeZeilen(Zeilen zeilen, std::u16string_view neu) {
    const int32_t von = dokument_.Anfang(zeilen.Erste), bis = dokument_.ZeilenEnde(zeilen.Letzte);
    return HatRaum(bis - von, neu) && dokument_.Text(von, bis) != neu &&
           dokument_.Ersetze(von, bis, neu, AenderungsArt::Ersetzen);
}

// Takes away one tab, or at most a tab's width of spaces. With a tab size of 4, two spaces and a
// tab lose the spaces and keep the tab.
std::u16string CodeBefehle::Ausgerueckt(std::u16string_view zeile) const {
    if (zeile.starts_with(u'\t'))
        return std::u16string(zeile.substr(1));
    const size_t leer = std::min(zeile.find_first_not_of(u' '), zeile.size());
    return std::u16string(zeile.substr(std::min(leer, size_t(tabSize_))));
}

bool CodeBefehle::Ruecke(bool aus) {
    const int32_t von = puffer_.AuswahlAnfang(), bis = puffer_.AuswahlEnde(), caret = puffer_.Caret();
    // A selection up to the start of the next line counts as several, though `AuswahlZeilen` gives
    // one line: Tab then indents that line instead of replacing it.
    const bool mehrere = dokument_.ZeileVon(von) != dokument_.ZeileVon(bis);
    if (!mehrere && !aus)
        return puffer_.Ersetze(Tabulator(von), AenderungsArt::Ersetzen);

    const Zeilen zeilen = AuswahlZeilen();
    const int32_t anfang = dokument_.Anfang(zeilen.Erste), alt = dokument_.Laenge();
    const std::u16string einzug = leerzeichen_ ? std::u16string(size_t(tabSize_), u' ') : u"\t";
    const auto neu = Umgebaut(zeilen, [&](int32_t, std::u16string_view zeile) {
        if (aus)
            return Ausgerueckt(zeile);
        return zeile.empty() ? std::u16string() : einzug + std::u16string(zeile);
    });
    if (!ErsetzeZeilen(zeilen, neu))
        return false;
    if (mehrere) {
        puffer_.Waehle(anfang, anfang + int32_t(neu.size()));
    } else {
        // The caret moves left with its text, but not onto the line above: at 12 on a line that
        // starts at 10, losing four would give 8, so it goes to 10.
        const int32_t ziel = std::max(caret - (alt - dokument_.Laenge()), anfang);
        puffer_.Waehle(ziel, ziel);
    }
    return true;
}

bool CodeBefehle::Kommentiere(Kommentar art, std::u16string_view marke) {
    const Zeilen zeilen = AuswahlZeilen();
    size_t spalte = std::u16string_view::npos;
    bool alle = true;
    // Finds the smallest indentation, where new markers line up, and whether each line with text
    // has its marker already. Blank lines don't count; if there are no others, nothing is done.
    for (int32_t z = zeilen.Erste; z <= zeilen.Letzte; z++) {
        const auto text = dokument_.Zeile(z);
        const size_t einzug = Einzug(text);
        if (einzug == text.size())
            continue;
        spalte = std::min(spalte, einzug);
        alle = alle && text.substr(einzug).starts_with(marke);
    }
    if (spalte == std::u16string_view::npos)
        return false;
    // A mixed selection gets a marker on each line with text, also where one is. Toggling again
    // then takes off one from each and gives back what was there.
    const bool weg = art == Kommentar::Ab || (art == Kommentar::Umschalten && alle);

    const bool auswahl = puffer_.HatAuswahl();
    const Textstelle caret = dokument_.Position(puffer_.Caret());
    int32_t verschoben = 0; // of the caret, while it keeps its place in the line
    const auto neu = Umgebaut(zeilen, [&](int32_t z, std::u16string_view text) {
        std::u16string zeile(text);
        const size_t einzug = Einzug(text), laenge = marke.size();
        const size_t ort = weg ? einzug : spalte;
        if (einzug == text.size() || (weg && !text.substr(einzug).starts_with(marke)))
            return zeile;
        if (weg)
            zeile.erase(ort, laenge);
        else
            zeile.insert(ort, marke);
        // When a marker of two characters goes from column 4, a caret at 5 moves back by one, to
        // where the marker was, and a caret at 8 by two.
        if (z == caret.Zeile && caret.Spalte >= int32_t(ort))
            verschoben = weg ? -std::min(int32_t(laenge), caret.Spalte - int32_t(ort)) : int32_t(laenge);
        return zeile;
    });
    const int32_t anfang = dokument_.Anfang(zeilen.Erste);
    if (!ErsetzeZeilen(zeilen, neu))
        return false;
    if (auswahl) {
        puffer_.Waehle(anfang, anfang + int32_t(neu.size()));
    } else {
        const int32_t ziel = dokument_.Index({caret.Zeile, caret.Spalte + verschoben});
        puffer_.Waehle(ziel, ziel);
    }
    return true;
}

bool CodeBefehle::Verdopple() {
    const int32_t von = puffer_.AuswahlAnfang(), bis = puffer_.AuswahlEnde();
    if (bis - von > TextPuffer::HoechsteLaenge - dokument_.Laenge())
        return false; // half a copy helps nobody
    if (von < bis) {
        const auto kopie = dokument_.Text(von, bis);
        if (!dokument_.Ersetze(bis, bis, kopie, AenderungsArt::Ersetzen))
            return false;
        puffer_.Waehle(bis, puffer_.Caret());
        return true;
    }
    const auto [zeile, spalte] = dokument_.Position(puffer_.Caret());
    // The break goes in front of the copy, so this also works on the last line, which has none
    // behind it.
    const auto kopie = dokument_.Zeilenumbruch() + std::u16string(dokument_.Zeile(zeile));
    const int32_t ende = dokument_.ZeilenEnde(zeile);
    if (!dokument_.Ersetze(ende, ende, kopie, AenderungsArt::Ersetzen))
        return false;
    const int32_t ziel = dokument_.Index({zeile + 1, spalte});
    puffer_.Waehle(ziel, ziel);
    return true;
}

/// Folded lines move, and are passed, as a whole.
bool CodeBefehle::Verschiebe(int richtung, const CodeVerborgen& verborgen) {
    const Zeilen zeilen = AuswahlZeilen();
    auto ende = [&](int32_t zeile) {
        while (verborgen.Enthaelt(zeile + 1))
            zeile++;
        return zeile;
    };
    const int32_t letzte = ende(zeilen.Letzte);
    // The lines from `ab` to `mitte` and those behind them change places.
    const int32_t ab = richtung < 0 ? verborgen.ZeileVon(verborgen.ReiheVon(zeilen.Erste - 1)) : zeilen.Erste,
                  mitte = richtung < 0 ? zeilen.Erste : letzte + 1,
                  bis = richtung < 0 ? letzte : ende(letzte + 1);
    if (zeilen.Erste + richtung < 0 || mitte >= dokument_.Zeilenzahl())
        return false;
    const int32_t anfang = dokument_.Anfang(zeilen.Erste);
    const int32_t anker = puffer_.Anker() - anfang, caret = puffer_.Caret() - anfang;
    const int32_t von = dokument_.Anfang(ab), oben = dokument_.ZeilenEnde(mitte - 1),
                  unten = dokument_.Anfang(mitte), schluss = dokument_.ZeilenEnde(bis);
    // The break between the two parts stays between them, so the last line of the text needs none.
    // The length stays the same, which `CodeDokument::VorTausch` asks for to recognise the
    // exchange.
    const auto neu = dokument_.Text(unten, schluss) + dokument_.Text(oben, unten) + dokument_.Text(von, oben);
    // Equal lines change places, too.
    dokument_.Ersetze(von, schluss, neu, AenderungsArt::Ersetzen);
    // When "ab" moves down past "cdef", with a break of one character, `oben` is 2, `unten` 3 and
    // `schluss` 7: "ab" now starts at 0 + 4 + 1 = 5.
    const int32_t ziel = richtung < 0 ? von : von + schluss - unten + unten - oben;
    puffer_.Waehle(ziel + anker, ziel + caret);
    return true;
}

} // namespace Tervan::UI::Controls
