#pragma once

#include "basis/objekte/Objekt.h"
#include "global/terminal/Zelle.h"

#include <map>
#include <string>
#include <vector>

namespace Tervan::Global::Terminal {

/// One line of a terminal screen. Lines that have left the screen are shared and don't change any more.
class Zeile final : public Objekt {
public:
    enum Art : uint8_t { Normal, DoppeltBreit, DoppeltHochOben, DoppeltHochUnten };

    explicit Zeile(int breite) : Zellen(breite) {}

    std::vector<Zelle> Zellen;
    /// Zero-width characters that follow the character of a column.
    std::map<int, std::u16string> Zusaetze;
    bool Umgebrochen = false; ///< filled to its end; the text goes on in the next line
    Art Zeilenart = Normal;
    int64_t Stand = 0; ///< for who shows the line: grows with every change

    int Breite() const { return static_cast<int>(Zellen.size()); }
    /// A character of double width that the cut would halve goes away. What is hidden comes back with the
    /// width, unless somebody has written into the line meanwhile.
    void SetzeBreite(int breite);
    void SetzeGanzeBreite() {
        if (!ganze_.empty())
            SetzeBreite(int(ganze_.size()));
    }
    void VergissVerdecktes();

    /// What stands in the columns from `von` to before `bis`, empty cells as spaces; `kurz` leaves out those
    /// at the end.
    std::u16string Text(int von, int bis, bool kurz = false) const;
    std::u16string Text() const { return Text(0, Breite()); }

    /// Empties the columns from `von` to before `bis`; with `schonend`, protected cells stay.
    void Loesche(int von, int bis, Farbe hintergrund, bool schonend = false);
    /// The same, and no character of double width stays by half.
    void LoescheGanze(int von, int bis, Farbe hintergrund);
    /// The line as it enters a screen.
    void Erneuere(Farbe hintergrund);
    /// Pushes what stands from `ort` on to the right and out of the line.
    void FuegeEin(int ort, int anzahl, Farbe hintergrund);
    /// Takes cells out; the rest moves up.
    void Entferne(int ort, int anzahl, Farbe hintergrund);
    /// Takes over what the other line shows. False when that changes nothing.
    bool GleicheAn(const Zeile& vorbild);

private:
    void VerschiebeZusaetze(int ab, int um);

    std::vector<Zelle> ganze_; // the line before it was cut; empty for one that wasn't
};

} // namespace Tervan::Global::Terminal
