/*
 * Brings a window's picture to a display over the wire with few bytes. Male compares the new
 * picture with kopie_, the local copy of what the server's pixmap holds, and Teile cuts the places
 * that differ along single-coloured lines. Plain parts become fills, gathered by colour; small
 * remaining parts go through Stueckvorrat, which keeps pieces on the server so that a repeat costs
 * just a copy. All drawing goes to the pixmap, and one copy at the end shows it in the window.
 * Each part sent must also be entered into kopie_, or later comparisons go wrong.
 */
#include "plattform/win32/Fernbild.h"

#include "plattform/win32/Anzeige.h"

#include <algorithm>
#include <cstring>

namespace Tervan::Win32 {

namespace {

xcb_pixmap_t NeueFlaeche(xcb_connection_t* verbindung, xcb_drawable_t wie, uint8_t tiefe, int breite,
                         int hoehe) {
    const xcb_pixmap_t flaeche = xcb_generate_id(verbindung);
    xcb_create_pixmap(verbindung, tiefe, flaeche, wie, uint16_t(breite), uint16_t(hoehe));
    return flaeche;
}

constexpr int Vorratsseite = 1024;

} // namespace

// Pieces ----------------------------------------------------------------------------

Stueckvorrat::Stueckvorrat(xcb_connection_t* verbindung, xcb_drawable_t wie, uint8_t tiefe,
                           xcb_gcontext_t stift)
    : verbindung_(verbindung), tiefe_(tiefe), stift_(stift),
      flaeche_(NeueFlaeche(verbindung, wie, tiefe, Vorratsseite, Vorratsseite)) {}

/// In rows. When there is no room any more, all begins anew.
Stueckvorrat::Ort Stueckvorrat::FindePlatz(int breite, int hoehe) {
    // With x_ at 1000, a piece 40 wide would end at 1040, so it opens a new row, below the tallest
    // piece of the last one.
    if (x_ + breite > Vorratsseite) {
        x_ = 0;
        y_ += std::exchange(zeile_, 0);
    }
    // The old pieces may be overwritten at once: the server works in order, so copies requested
    // earlier are already done by then.
    if (y_ + hoehe > Vorratsseite) {
        orte_.clear();
        x_ = y_ = zeile_ = 0;
    }
    zeile_ = std::max(zeile_, hoehe);
    return {int16_t(std::exchange(x_, x_ + breite)), int16_t(y_)};
}

void Stueckvorrat::Lege(xcb_drawable_t ziel, int x, int y, int breite, int hoehe, const std::string& pixel) {
    // The width is part of the key, because the same bytes can be a piece of 4 by 2 or of 2 by 4
    // pixels.
    std::string schluessel = pixel + char(breite);
    auto ort = orte_.find(schluessel);
    if (ort == orte_.end()) {
        const Ort platz = FindePlatz(breite, hoehe);
        xcb_put_image(verbindung_, XCB_IMAGE_FORMAT_Z_PIXMAP, flaeche_, stift_, uint16_t(breite),
                      uint16_t(hoehe), platz.X, platz.Y, 0, tiefe_, uint32_t(pixel.size()),
                      reinterpret_cast<const uint8_t*>(pixel.data()));
        ort = orte_.emplace(std::move(schluessel), platz).first;
    }
    xcb_copy_area(verbindung_, flaeche_, ziel, stift_, ort->second.X, ort->second.Y, int16_t(x), int16_t(y),
                  uint16_t(breite), uint16_t(hoehe));
}

// The picture -----------------------------------------------------------------------

Fernbild::~Fernbild() {
    if (flaeche_)
        xcb_free_pixmap(verbindung_, flaeche_);
}

void Fernbild::Vergroessere(int breite, int hoehe) {
    if (breite <= breite_ && hoehe <= hoehe_)
        return;
    constexpr int Stufe = 128; // while a window is being sized
    // Rounds up to whole steps: 800 by 600 becomes 896 by 640. Taking the old size into account
    // keeps one side from shrinking while the other grows.
    breite = (std::max(breite, breite_) + Stufe - 1) / Stufe * Stufe;
    hoehe = (std::max(hoehe, hoehe_) + Stufe - 1) / Stufe * Stufe;
    const xcb_pixmap_t neue = NeueFlaeche(verbindung_, fenster_, tiefe_, breite, hoehe);
    // The new pixmap's content is undefined at first, so the zeros make sure that IstDa finds a
    // difference there and the area gets sent.
    std::vector<uint32_t> kopie(size_t(breite) * size_t(hoehe)); // no picture has pixels that are 0
    if (flaeche_) {
        xcb_copy_area(verbindung_, flaeche_, neue, stift_, 0, 0, 0, 0, uint16_t(breite_), uint16_t(hoehe_));
        xcb_free_pixmap(verbindung_, flaeche_);
        // Rows are moved one by one because they lie further apart in the wider copy. Alt still
        // needs the old width, so the members change only afterwards.
        for (int y = 0; y < hoehe_; y++)
            std::copy_n(Alt(0, y), breite_, &kopie[size_t(y) * size_t(breite)]);
    }
    flaeche_ = neue;
    breite_ = breite;
    hoehe_ = hoehe;
    kopie_ = std::move(kopie);
}

void Fernbild::Male(const RECT& ort, const uint32_t* bits, int zeile) {
    Vergroessere(ort.right, ort.bottom);
    ort_ = ort;
    bits_ = bits;
    zeile_ = zeile;
    Teile(ort, Zeilen, true, false);
    // The fills have only been gathered so far and must reach the pixmap before it is copied to
    // the window. They don't overlap the pieces sent before, so their order doesn't matter.
    SendeFlaechen();
    xcb_copy_area(verbindung_, flaeche_, fenster_, stift_, int16_t(ort.left), int16_t(ort.top),
                  int16_t(ort.left), int16_t(ort.top), uint16_t(Breite(ort)), uint16_t(Hoehe(ort)));
}

bool Fernbild::IstDa(const RECT& r) {
    for (int y = r.top; y < r.bottom; y++)
        if (std::memcmp(Neu(r.left, y), Alt(r.left, y), size_t(Breite(r)) * 4) != 0)
            return false;
    return true;
}

void Fernbild::Uebernimm(const RECT& r) {
    for (int y = r.top; y < r.bottom; y++)
        std::copy_n(Neu(r.left, y), Breite(r), Alt(r.left, y));
}

/// Cuts a place along lines of one colour, by rows and by columns in turn, down to single letters: these look
/// the same wherever they stand. `geteilt`: the cuts before have parted something.
void Fernbild::Teile(const RECT& r, Richtung richtung, bool geteilt, bool halbiert) {
    if (IstDa(r))
        return;
    const int anfang = richtung == Zeilen ? r.top : r.left, ende = richtung == Zeilen ? r.bottom : r.right;
    const std::vector<char> einfarbig = EinfarbigeLinien(r, richtung);
    const auto farbe = [&](int i) { return richtung == Zeilen ? *Neu(r.left, i) : *Neu(i, r.top); };
    // Joins neighbouring lines into runs, plain ones only while the colour stays the same: rows of
    // white, white, text, text, grey give the parts 0 to 2, 2 to 4 and 4 to 5.
    for (int i = anfang, bis; i < ende; i = bis) {
        const bool glatt = einfarbig[size_t(i - anfang)];
        for (bis = i + 1; bis < ende && einfarbig[size_t(bis - anfang)] == glatt; bis++)
            if (glatt && farbe(bis) != farbe(i))
                break;
        const RECT teil = richtung == Zeilen ? RECT{r.left, i, r.right, bis} : RECT{i, r.top, bis, r.bottom};
        // False when the run is the whole place, so nothing was cut. The other direction is then
        // tried once more; if that doesn't cut either, the part is sent, which ends the recursion.
        const bool echter = i > anfang || bis < ende;
        if (glatt)
            Fuelle(teil, farbe(i));
        else if (echter || geteilt)
            Teile(teil, Richtung(!richtung), echter, halbiert && !echter);
        else
            Sende(teil, halbiert);
    }
}

// A row is plain when it equals itself shifted by one pixel; one pixel wide, it compares nothing
// and counts as plain. Columns are checked against the top row, one row at a time.
std::vector<char> Fernbild::EinfarbigeLinien(const RECT& r, Richtung richtung) const {
    std::vector<char> einfarbig(size_t(richtung == Zeilen ? Hoehe(r) : Breite(r)), true);
    if (richtung == Zeilen)
        for (int y = r.top; y < r.bottom; y++)
            einfarbig[size_t(y - r.top)] =
                std::memcmp(Neu(r.left, y), Neu(r.left, y) + 1, size_t(Breite(r) - 1) * 4) == 0;
    else
        for (int y = r.top + 1; y < r.bottom; y++)
            for (int x = 0; x < Breite(r); x++)
                einfarbig[size_t(x)] &= Neu(r.left, r.top)[x] == Neu(r.left, y)[x];
    return einfarbig;
}

void Fernbild::Fuelle(const RECT& r, uint32_t farbe) {
    if (IstDa(r))
        return;
    flaechen_[farbe].push_back({int16_t(r.left), int16_t(r.top), uint16_t(Breite(r)), uint16_t(Hoehe(r))});
    // Entered now although the request goes out later, so SendeFlaechen has to run before the
    // pixmap is used.
    Uebernimm(r);
}

/// What no line cuts any more. Parts of pictures will hardly come again.
void Fernbild::Sende(const RECT& r, bool halbiert) {
    const int breite = Breite(r), hoehe = Hoehe(r);
    // Too large for the stock: halved across its longer side, 300 by 100 into two of 150 by 100.
    // Each half is searched for lines again, and halved again if needed.
    if (breite > Stueckvorrat::Seite || hoehe > Stueckvorrat::Seite) {
        RECT a = r, b = r;
        if (breite > hoehe)
            a.right = b.left = r.left + breite / 2;
        else
            a.bottom = b.top = r.top + hoehe / 2;
        Teile(a, Zeilen, true, true);
        return Teile(b, Zeilen, true, true);
    }
    // The rows are packed without gaps, as the picture's own lines may be longer than the piece.
    std::string pixel;
    for (int y = r.top; y < r.bottom; y++)
        pixel.append(reinterpret_cast<const char*>(Neu(r.left, y)), size_t(breite) * 4);
    // Goes straight into the pixmap, so it takes no room in the stock from pieces that may repeat.
    if (halbiert)
        xcb_put_image(verbindung_, XCB_IMAGE_FORMAT_Z_PIXMAP, flaeche_, stift_, uint16_t(breite),
                      uint16_t(hoehe), int16_t(r.left), int16_t(r.top), 0, tiefe_, uint32_t(pixel.size()),
                      reinterpret_cast<const uint8_t*>(pixel.data()));
    else
        vorrat_.Lege(flaeche_, r.left, r.top, breite, hoehe, pixel);
    Uebernimm(r);
}

void Fernbild::SendeFlaechen() {
    for (const auto& [farbe, teile] : flaechen_) {
        xcb_change_gc(verbindung_, stift_, XCB_GC_FOREGROUND, &farbe);
        // 20000 rectangles go out as 8000, 8000 and 4000. At 8 bytes each, a full request carries
        // 64000 bytes.
        constexpr size_t Hoechstens = 8000; // in one request
        for (size_t i = 0; i < teile.size(); i += Hoechstens)
            xcb_poly_fill_rectangle(verbindung_, flaeche_, stift_,
                                    uint32_t(std::min(Hoechstens, teile.size() - i)), &teile[i]);
    }
    flaechen_.clear();
}

} // namespace Tervan::Win32
