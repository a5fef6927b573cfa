/*
 * Edits a text buffer so that removed or moved text is overwritten before its memory is let go.
 * The rule behind it: units beyond laenge_ hold no text, so wiping up to laenge_ is enough.
 */
#include "basis/text/Zeichenfeld.h"

#include <algorithm>
#include <string.h>

namespace Tervan {
namespace {

void Kopiere(char16_t* ziel, const char16_t* quelle, size_t laenge) {
    // An empty field has a null pointer, which memmove may not be given even for length 0.
    if (laenge > 0)
        memmove(ziel, quelle, laenge * sizeof(char16_t));
}

/// As the compiler may not leave it out.
void Wische(char16_t* ab, size_t laenge) {
    if (laenge > 0)
        explicit_bzero(ab, laenge * sizeof(char16_t));
}

} // namespace

void Wische(std::u16string& text) {
    Wische(text.data(), text.size());
    text.clear();
}

Zeichenfeld::~Zeichenfeld() { Wische(zeichen_.get(), laenge_); }

void Zeichenfeld::Reserviere(size_t platz) {
    if (platz <= platz_)
        return;
    std::unique_ptr<char16_t[]> neue(new char16_t[platz]);
    Kopiere(neue.get(), zeichen_.get(), laenge_);
    Wische(zeichen_.get(), laenge_);
    zeichen_ = std::move(neue);
    platz_ = platz;
}

void Zeichenfeld::Tausche(size_t von, size_t bis, std::u16string_view neu) {
    size_t vorher = laenge_, laenge = vorher - (bis - von) + neu.size();
    // Doubling keeps repeated appending from copying the text each time.
    if (laenge > platz_)
        Reserviere(std::max({laenge, 2 * platz_, size_t{16}}));
    // The rest moves first, or the new text could overwrite it: putting "xy" for "b" in "abcd"
    // shifts "cd" from 2 to 3.
    Kopiere(begin() + von + neu.size(), begin() + bis, vorher - bis);
    Kopiere(begin() + von, neu.data(), neu.size());
    laenge_ = laenge;
    if (laenge < vorher)
        Wische(end(), vorher - laenge);
}

void Zeichenfeld::Vertausche(Zeichenfeld& andere) noexcept {
    std::swap(zeichen_, andere.zeichen_);
    std::swap(laenge_, andere.laenge_);
    std::swap(platz_, andere.platz_);
}

} // namespace Tervan
