/*
 * Keeps what is selected in a terminal and turns it into columns per line or into text. The raw
 * anchor and end stay as the user set them; Begrenze derives the ordered first and last cell from
 * them after each change and widens these to words or wrapped lines. In cuts that range down to a
 * single line, and Text joins the pieces In returns. Lines are addressed by number, so a selection
 * keeps its place while the buffer scrolls.
 */
#include "ui/controls/terminal/TerminalAuswahl.h"

#include "basis/text/Unicode.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using enum TerminalAuswahlArt;

namespace {

/// Null for lines that have gone.
const TerminalZeile* ZeileMit(const TerminalPuffer& puffer, int64_t nummer) {
    // With 10 lines discarded, number 12 is index 2. Numbers past the end of the screen give null
    // as well.
    const int64_t i = nummer - puffer.Verworfen();
    return i >= 0 && i < puffer.RueckblickLaenge() + puffer.Zeilen() ? puffer.ZeileGesamt(int(i)).get()
                                                                     : nullptr;
}

} // namespace

void TerminalAuswahl::Beginne(const TerminalPuffer& puffer, TerminalStelle stelle, TerminalAuswahlArt art) {
    anker_ = ende_ = stelle;
    art_ = art;
    aktiv_ = art == Wortweise || art == Zeilenweise;
    Begrenze(puffer);
}

void TerminalAuswahl::SetzeEnde(const TerminalPuffer& puffer, TerminalStelle stelle) {
    ende_ = stelle;
    // Once active it stays so: moving back to the anchor leaves that one cell selected.
    aktiv_ = aktiv_ || ende_ != anker_;
    Begrenze(puffer);
}

void TerminalAuswahl::Waehle(const TerminalPuffer& puffer, TerminalStelle von, TerminalStelle bis) {
    Beginne(puffer, von, Zeichenweise);
    SetzeEnde(puffer, bis);
    // Needed where both cells are the same, which SetzeEnde alone would take for a mere click.
    aktiv_ = true;
}

void TerminalAuswahl::Begrenze(const TerminalPuffer& puffer) {
    // Starts again from the raw cells each time, so a word or line selection can shrink when the
    // end moves back.
    std::tie(von_, bis_) = std::minmax(anker_, ende_);
    const TerminalZeile *erste = ZeileMit(puffer, von_.Zeile), *letzte = ZeileMit(puffer, bis_.Zeile);
    if (!erste || !letzte)
        return;
    if (art_ == Wortweise) {
        von_.Spalte = Wortgrenze(*erste, von_.Spalte, -1);
        bis_.Spalte = Wortgrenze(*letzte, bis_.Spalte, 1);
    }
    if (art_ != Zeilenweise)
        return;
    // Umgebrochen means that a line runs on in the next. If 5 and 6 do and 7 does not, a click in
    // 6 selects 5 to 7.
    while (auto* davor = ZeileMit(puffer, von_.Zeile - 1)) {
        if (!davor->Umgebrochen)
            break;
        von_.Zeile--;
    }
    while (letzte->Umgebrochen && ZeileMit(puffer, bis_.Zeile + 1))
        letzte = ZeileMit(puffer, ++bis_.Zeile);
    von_.Spalte = 0;
    bis_.Spalte = letzte->Breite() - 1;
}

bool TerminalAuswahl::IstWortzeichen(const TerminalZelle& zelle) const {
    const auto c = static_cast<char32_t>(zelle.Zeichen);
    if (zelle.Zeichen <= 0)
        return false;
    // Such characters do not fit into a char16_t; the cast below would cut them down to a
    // different one.
    if (c > 0xFFFF)
        return !IstWhiteSpace(c);
    return IstBuchstabe(c) || IstZiffer(c) || Wortzeichen.find(char16_t(c)) != Wortzeichen.npos;
}

/// The last cell of the word in this direction.
int TerminalAuswahl::Wortgrenze(const TerminalZeile& zeile, int spalte, int richtung) const {
    spalte = std::clamp(spalte, 0, zeile.Breite() - 1);
    if (spalte > 0 && zeile.Zellen[spalte].IstFortsetzung())
        spalte--;
    if (!IstWortzeichen(zeile.Zellen[spalte]))
        return spalte;
    auto gehoertDazu = [&](int i) {
        return i >= 0 && i < zeile.Breite() &&
               (zeile.Zellen[i].IstFortsetzung() || IstWortzeichen(zeile.Zellen[i]));
    };
    while (gehoertDazu(spalte + richtung))
        spalte += richtung;
    return spalte;
}

TerminalSpanne TerminalAuswahl::In(const TerminalZeile& zeile, int64_t nummer) const {
    if (!aktiv_ || nummer < von_.Zeile || nummer > bis_.Zeile || zeile.Breite() == 0)
        return {};
    TerminalSpanne spanne{nummer == von_.Zeile ? von_.Spalte : 0,
                          nummer == bis_.Zeile ? bis_.Spalte + 1 : zeile.Breite()};
    // Taken from the raw cells, because the upper corner may lie further right: from column 10
    // down to column 3, each line gets 3 to 10.
    if (art_ == Rechteck)
        spanne = {std::min(anker_.Spalte, ende_.Spalte), std::max(anker_.Spalte, ende_.Spalte) + 1};
    // A line may be narrower than the selection; the span is then cut, if need be to nothing.
    spanne.Bis = std::min(spanne.Bis, zeile.Breite());
    spanne.Von = std::min(spanne.Von, spanne.Bis);
    // A character over two cells is selected whole, even if just one half lies in the range.
    if (spanne.Von > 0 && spanne.Von < spanne.Bis && zeile.Zellen[spanne.Von].IstFortsetzung())
        spanne.Von--;
    if (spanne.Bis < zeile.Breite() && zeile.Zellen[spanne.Bis].IstFortsetzung())
        spanne.Bis++;
    return spanne;
}

std::u16string TerminalAuswahl::Text(const TerminalPuffer& puffer) const {
    std::u16string text;
    if (!aktiv_)
        return text;
    for (int64_t i = std::max(von_.Zeile, puffer.Verworfen()); i <= bis_.Zeile; i++) {
        auto* zeile = ZeileMit(puffer, i);
        if (!zeile)
            break;
        const auto spanne = In(*zeile, i);
        text += zeile->Text(spanne.Von, spanne.Bis);
        // A wrapped line selected up to its edge goes on without a line break, and its trailing
        // blanks stay, as they lie inside the text.
        const bool gehtWeiter =
            art_ != Rechteck && zeile->Umgebrochen && spanne.Bis == zeile->Breite() && i < bis_.Zeile;
        if (gehtWeiter)
            continue;
        // If nothing but blanks is found, npos + 1 is 0 and all goes; otherwise the last line
        // break stops the search.
        text.erase(text.find_last_not_of(u' ') + 1);
        if (i < bis_.Zeile)
            text += u'\n';
    }
    return text;
}

} // namespace Tervan::UI::Controls
