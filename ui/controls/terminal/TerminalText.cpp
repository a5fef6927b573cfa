/*
 * Flattens scrollback and screen into one string and converts between offsets and cells. Call Lies
 * before the conversions, under the same hold of the lock: they use line starts from there and
 * lines from the buffer.
 */
#include "ui/controls/terminal/TerminalText.h"

#include <algorithm>

namespace Tervan::UI::Controls {

void TerminalText::Lies(const TerminalPuffer& puffer) {
    if (std::exchange(puffer_, &puffer) == &puffer && stand_ == puffer.Stand())
        return;
    stand_ = puffer.Stand();
    text_.clear();
    anfaenge_.clear();
    for (int i = 0; i < puffer.RueckblickLaenge() + puffer.Zeilen(); i++) {
        if (i > 0)
            text_ += u'\n';
        anfaenge_.push_back(static_cast<int32_t>(text_.size()));
        text_ += puffer.ZeileGesamt(i)->Text();
        // Drops trailing blanks; a blank line keeps only its break.
        text_.erase(std::max<size_t>(text_.find_last_not_of(u' ') + 1, anfaenge_.back()));
    }
}

int32_t TerminalText::OrtVon(const TerminalPuffer& puffer, Zelle zelle) const {
    const int letzte = static_cast<int>(anfaenge_.size()) - 1;
    const int zeile = std::clamp(zelle.Zeile, 0, letzte);
    const int32_t ende = zeile < letzte ? anfaenge_[zeile + 1] - 1 : static_cast<int32_t>(text_.size());
    const auto davor = puffer.ZeileGesamt(zeile)->Text(0, zelle.Spalte).size();
    // A column in the dropped blanks maps to the end of the line's text.
    return std::min(anfaenge_[zeile] + static_cast<int32_t>(davor), ende);
}

TerminalText::Zelle TerminalText::ZelleBei(const TerminalPuffer& puffer, int32_t ort) const {
    auto danach = std::upper_bound(anfaenge_.begin() + 1, anfaenge_.end(), ort);
    Zelle zelle{static_cast<int>(danach - anfaenge_.begin()) - 1, 0};
    const TerminalZeile& zeile = *puffer.ZeileGesamt(zelle.Zeile);
    ort -= anfaenge_[zelle.Zeile];
    // An offset within a cell's text, as 1 in a letter with a combining mark, makes ort negative
    // and stays at that cell.
    while (zelle.Spalte < zeile.Breite() - 1 && (ort > 0 || zeile.Zellen[zelle.Spalte].IstFortsetzung())) {
        ort -= static_cast<int32_t>(zeile.Text(zelle.Spalte, zelle.Spalte + 1).size());
        if (ort >= 0)
            zelle.Spalte++;
    }
    return zelle;
}

} // namespace Tervan::UI::Controls
