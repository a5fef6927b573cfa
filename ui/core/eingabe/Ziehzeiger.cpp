/*
 * Draws the pointers for dragging pixel by pixel and hands them out by effect. The first call of
 * Ziehzeiger has Zeichne make one picture each for moving, copying and linking, whichever is asked
 * for; later calls return the same three. An effect with none of these flags gets the No cursor.
 */
#include "ui/core/eingabe/Ziehzeiger.h"

#include "ui/media/ImageSource.h"

namespace Tervan::UI::Eingabe {

namespace {

constexpr int Seite = 32;
constexpr uint32_t Schwarz = 0xFF00'0000, Weiss = 0xFFFF'FFFF;

// These 19 rows lie at y 0 to 18, so the arrow ends just above the box, which starts at y 19. A #
// is black and a dot white; a space leaves the pixel at 0, which is transparent.
constexpr std::string_view Pfeil[] = {
    "#",         "##",        "#.#",        "#..#",        "#...#",        "#....#",   "#.....#",
    "#......#",  "#.......#", "#........#", "#.........#", "#......#####", "#...#..#", "#..##..#",
    "#.#  #..#", "##   #..#", "#     #..#", "      #..#",  "       ##",
};

/// An arrow with a box at its foot: dotted for moving, with a plus sign for copying, with an arrow for
/// linking.
Ref<Cursor> Zeichne(DragDropEffects wirkung) {
    std::vector<uint32_t> pixel(Seite * Seite);
    auto setze = [&](int x, int y, uint32_t farbe) { pixel[size_t(y) * Seite + x] = farbe; };
    for (size_t y = 0; y < std::size(Pfeil); y++)
        for (size_t x = 0; x < Pfeil[y].size(); x++)
            if (Pfeil[y][x] != ' ')
                setze(int(x), int(y), Pfeil[y][x] == '#' ? Schwarz : Weiss);
    for (int y = 19; y <= 31; y++)
        for (int x = 12; x <= 24; x++) {
            const bool rand = x == 12 || x == 24 || y == 19 || y == 31;
            const bool luecke = wirkung == DragDropEffects::Move && (x + y) % 3 == 0;
            setze(x, y, rand && !luecke ? Schwarz : Weiss);
        }
    for (int k = -3; k <= 3; k++) {
        if (wirkung == DragDropEffects::Copy) {
            setze(18 + k, 25, Schwarz);
            setze(18, 25 + k, Schwarz);
        } else if (wirkung == DragDropEffects::Link) {
            // The shaft runs from (15,28) up to (21,22). Clamping k at 0 limits each stroke of the
            // head to four pixels: y 22 to 25 and x 18 to 21.
            setze(18 + k, 25 - k, Schwarz);
            setze(21, 25 - std::max(k, 0), Schwarz);
            setze(18 + std::max(k, 0), 22, Schwarz);
        }
    }
    return Cursor::AusBild(Media::BitmapSource::Create(Seite, Seite, pixel, 96, 96), 0, 0);
}

} // namespace

Cursor& Ziehzeiger(DragDropEffects wirkung) {
    static Cursor& verschieben = *Zeichne(DragDropEffects::Move).Gib();
    static Cursor& kopieren = *Zeichne(DragDropEffects::Copy).Gib();
    static Cursor& verknuepfen = *Zeichne(DragDropEffects::Link).Gib();
    // With several flags set, Move wins over Copy and Copy over Link.
    return Hat(wirkung, DragDropEffects::Move)   ? verschieben
           : Hat(wirkung, DragDropEffects::Copy) ? kopieren
           : Hat(wirkung, DragDropEffects::Link) ? verknuepfen
                                                 : Cursor::Von(CursorArt::No);
}

} // namespace Tervan::UI::Eingabe
