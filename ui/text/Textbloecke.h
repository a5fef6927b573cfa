#pragma once

#include "basis/text/Zeichenfeld.h"

#include <cstdint>
#include <vector>

namespace Tervan::UI::Controls {

/// A text in blocks, so that a change moves no more than one of them. Texts of up to 64 Ki units lie in a
/// single block. All views hold until the next change.
class Textbloecke {
public:
    int32_t Laenge() const { return anfaenge_.back(); }
    char16_t operator[](int32_t ort) const { return StueckAb(ort)[0]; }

    /// All of it in one piece. Of a long text, what lies behind the first change is copied together anew.
    std::u16string_view Text() const;
    /// A part, which lies in `ablage` if it spans blocks.
    std::u16string_view Teil(int32_t von, int32_t bis, Zeichenfeld& ablage) const;
    Zeichenfeld Kopie(int32_t von, int32_t bis) const;
    /// As much as lies in one block from a place on, or before it. Nothing only at the text's end or start.
    std::u16string_view StueckAb(int32_t ort) const;
    std::u16string_view StueckVor(int32_t ort) const;

    /// Replaces [von, bis) by a text from elsewhere; only all may be replaced by a part of itself.
    void Tausche(int32_t von, int32_t bis, std::u16string_view neu);

private:
    void Kopiere(int32_t von, int32_t bis, Zeichenfeld& ziel) const;
    size_t BlockBei(int32_t ort) const;
    void Setze(size_t erster, size_t ende, std::u16string_view text);

    std::vector<Zeichenfeld> bloecke_{1};
    std::vector<int32_t> anfaenge_{0, 0}; // of the blocks, and the text's length
    mutable Zeichenfeld ganz_;            // a copy in one piece, right up to `ganzBis_`
    mutable int32_t ganzBis_ = 0;
};

} // namespace Tervan::UI::Controls
