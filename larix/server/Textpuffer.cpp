/*
 * Keeps the text in one string with a gap inside, so an edit moves only what lies between the old
 * and the new place. Ersetze brings the gap to the edit, lets it swallow the removed text and
 * writes the new text into it; line starts from there on are forgotten. Offset finds them again,
 * as far as the asked line needs.
 */
#include "larix/server/Textpuffer.h"

#include "basis/text/Text.h"

namespace Tervan::UI::Larix::Sprachserver {

constexpr size_t Reserve = 64;

Textpuffer::Textpuffer(std::u16string_view text) : luecke_(text.size()), lueckeEnde_(text.size() + Reserve) {
    puffer_.reserve(lueckeEnde_);
    puffer_.append(text).append(Reserve, u'\0');
}

std::u16string Textpuffer::ToString() const {
    std::u16string text;
    text.reserve(Laenge());
    return text.append(puffer_, 0, luecke_).append(puffer_, lueckeEnde_);
}

bool Textpuffer::Ersetze(size_t von, size_t bis, std::u16string_view text) {
    von = std::min(von, Laenge());
    bis = std::clamp(bis, von, Laenge());
    if (Laenge() - (bis - von) + text.size() > Hoechstlaenge)
        return false;
    BewegeLuecke(von);
    lueckeEnde_ += bis - von;
    if (lueckeEnde_ - luecke_ < text.size())
        Vergroessere(text.size());
    std::copy(text.begin(), text.end(), puffer_.begin() + static_cast<ptrdiff_t>(luecke_));
    luecke_ += text.size();
    // A line that starts just here may start elsewhere now: a CR and an LF can have come together.
    zeilen_.erase(std::lower_bound(zeilen_.begin() + 1, zeilen_.end(), von), zeilen_.end());
    vollstaendig_ = false;
    return true;
}

void Textpuffer::BewegeLuecke(size_t ort) {
    const auto an = [&](size_t i) { return puffer_.begin() + static_cast<ptrdiff_t>(i); };
    const size_t weite = lueckeEnde_ - luecke_;
    // The ranges can overlap, hence the copy from the back here. With a gap from 5 to 9 and `ort`
    // 3, the characters 3 and 4 go to 7 and 8, and the gap then lies from 3 to 7.
    if (ort < luecke_)
        std::copy_backward(an(ort), an(luecke_), an(lueckeEnde_));
    else
        std::copy(an(lueckeEnde_), an(ort + weite), an(luecke_));
    luecke_ = ort;
    lueckeEnde_ = ort + weite;
}

void Textpuffer::Vergroessere(size_t bedarf) {
    // A text of 2 starts with a buffer of 66; a need of 100 gives max(132, 166) = 166, so the gap
    // grows from 64 to 164.
    const size_t groesse = std::max(2 * puffer_.size(), bedarf + Laenge() + Reserve);
    const size_t mehr = groesse - puffer_.size();
    puffer_.insert(lueckeEnde_, mehr, u'\0');
    lueckeEnde_ += mehr;
}

/// Finds the starts of so many lines, or of all.
void Textpuffer::Erweitere(size_t zeilen) {
    const size_t laenge = Laenge();
    // A break at the very end gives one more, empty line, which starts at the length of the text.
    for (size_t i = zeilen_.back(); !vollstaendig_ && zeilen_.size() < zeilen; i = zeilen_.back()) {
        while (i < laenge && (*this)[i] != u'\r' && (*this)[i] != u'\n')
            i++;
        vollstaendig_ = i == laenge;
        if (!vollstaendig_)
            zeilen_.push_back(i + ((*this)[i] == u'\r' && i + 1 < laenge && (*this)[i + 1] == u'\n' ? 2 : 1));
    }
}

size_t Textpuffer::ZeilenEnde(size_t zeile) const {
    // Right only once Erweitere has looked for the start after `zeile`, which is why Offset asks
    // for zeile + 2.
    if (zeile + 1 >= zeilen_.size())
        return Laenge();
    const size_t danach = zeilen_[zeile + 1];
    const bool zwei =
        danach >= zeilen_[zeile] + 2 && (*this)[danach - 2] == u'\r' && (*this)[danach - 1] == u'\n';
    return danach - (zwei ? 2 : 1);
}

size_t Textpuffer::Offset(Global::Lsp::Position position) {
    const auto zeile = static_cast<size_t>(std::max(position.Line, 0));
    Erweitere(zeile + 2);
    if (zeile >= zeilen_.size())
        return Laenge();
    const size_t anfang = zeilen_[zeile];
    const size_t ort =
        anfang + std::min(static_cast<size_t>(std::max(position.Character, 0)), ZeilenEnde(zeile) - anfang);
    const bool imPaar =
        ort > 0 && ort < Laenge() && IstTiefeHaelfte((*this)[ort]) && IstHoheHaelfte((*this)[ort - 1]);
    return imPaar ? ort - 1 : ort;
}

} // namespace Tervan::UI::Larix::Sprachserver
