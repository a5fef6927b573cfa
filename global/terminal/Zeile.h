#pragma once

#include "global/terminal/Zelle.h"

#include <map>
#include <string>
#include <vector>

namespace Tervan::Global::Terminal {

/// One line of a terminal screen.
class Zeile {
public:
    enum Art : uint8_t { Normal, DoppeltBreit, DoppeltHochOben, DoppeltHochUnten };

    explicit Zeile(int breite) : Zellen(breite) {}

    std::vector<Zelle> Zellen;
    /// Zero-width characters that follow the character of a column.
    std::map<int, std::u16string> Zusaetze;
    bool Umgebrochen = false; ///< filled to its end; the text goes on in the next line
    Art Zeilenart = Normal;

    int Breite() const { return static_cast<int>(Zellen.size()); }
    void SetzeBreite(int breite);

    /// Empties the columns from `von` to before `bis`; with `schonend`, protected cells stay.
    void Loesche(int von, int bis, Farbe hintergrund, bool schonend = false);
    /// The line as it enters a screen.
    void Erneuere(Farbe hintergrund);
    /// Pushes what stands from `ort` on to the right and out of the line.
    void FuegeEin(int ort, int anzahl, Farbe hintergrund);
    /// Takes cells out; the rest moves up.
    void Entferne(int ort, int anzahl, Farbe hintergrund);

private:
    void VerschiebeZusaetze(int ab, int um);
};

} // namespace Tervan::Global::Terminal
