#pragma once

#include "global/lsp/Lsp.h"

namespace Tervan::UI::Larix::Sprachserver {

/// A text that is changed much, mostly where it was changed last: there lies a gap, so typing moves nothing.
/// The starts of lines are known only as far as somebody has asked.
class Textpuffer {
public:
    explicit Textpuffer(std::u16string_view text = {});

    size_t Laenge() const { return puffer_.size() - (lueckeEnde_ - luecke_); }
    char16_t operator[](size_t ort) const {
        return puffer_[ort < luecke_ ? ort : ort + lueckeEnde_ - luecke_];
    }
    std::u16string ToString() const;

    /// The place of a position, or the nearest one there is; never between the halves of a pair.
    size_t Offset(Global::Lsp::Position position);
    /// False when the text would get longer than Hoechstlaenge; nothing has changed then.
    bool Ersetze(size_t von, size_t bis, std::u16string_view text);

    static constexpr size_t Hoechstlaenge = 8'388'608;

private:
    void BewegeLuecke(size_t ort);
    void Vergroessere(size_t bedarf);
    void Erweitere(size_t zeilen);
    size_t ZeilenEnde(size_t zeile) const;

    std::u16string puffer_;
    size_t luecke_, lueckeEnde_;
    std::vector<size_t> zeilen_{0};
    bool vollstaendig_ = false; // zeilen_ covers the whole text
};

} // namespace Tervan::UI::Larix::Sprachserver
