/*
 * Chooses the display's pixel format and brings pictures into windows by one of three ways. Where
 * no memory can be shared and the format is the framework's own, a Fernbild sends only what is
 * new. Otherwise large pictures go through shared memory, and small ones, or those for which there
 * is none, through the socket in strips. The first picture decides about sharing; once an attempt
 * fails, it stays off.
 */
#include "plattform/win32/Leinwand.h"

#include "plattform/win32/Umrechnung.h"

#include <algorithm>

#include <sys/mman.h>
#include <unistd.h>
#include <xcb/shm.h>

namespace Tervan::Win32 {

// One that takes the framework's pixels as they are, else that of the desktop.
Leinwand::Leinwand(xcb_connection_t* verbindung, const xcb_screen_t& schirm) : verbindung_(verbindung) {
    int besteNote = 0;
    for (auto tiefen = xcb_screen_allowed_depths_iterator(&schirm); tiefen.rem; xcb_depth_next(&tiefen))
        for (auto d = xcb_depth_visuals_iterator(tiefen.data); d.rem; xcb_visualtype_next(&d)) {
            const Pixelformat format(*xcb_get_setup(verbindung_), tiefen.data->depth, *d.data);
            // The framework's own format counts more than the desktop's: both give 7, only the
            // first 5, only the second 3, and neither 1. Among equals the first one found stays.
            const int note = 1 + 4 * format.IstUnseres() + 2 * (d.data->visual_id == schirm.root_visual);
            if (!format.IstMoeglich() || note <= besteNote)
                continue;
            besteNote = note;
            format_ = format;
            darstellung_ = d.data->visual_id;
            tiefe_ = tiefen.data->depth;
        }
    if (!darstellung_)
        return;
    farben_ = xcb_generate_id(verbindung_);
    // A window whose visual differs from its parent's can't inherit the colormap and needs one
    // that fits.
    xcb_create_colormap(verbindung_, XCB_COLORMAP_ALLOC_NONE, farben_, schirm.root, darstellung_);
    // So far this says only that the extension exists; whether memory can be attached shows with
    // the first picture.
    ablage_.Moeglich = Kann(verbindung_, xcb_shm_id);
}

void Leinwand::BereiteStiftVor(xcb_window_t fenster) {
    if (stift_)
        return;
    stift_ = xcb_generate_id(verbindung_);
    const uint32_t stumm = 0;
    xcb_create_gc(verbindung_, stift_, fenster, XCB_GC_GRAPHICS_EXPOSURES, &stumm);
}

void Leinwand::Male(xcb_window_t fenster, std::unique_ptr<Fernbild>& fernes, const RECT& ort,
                    const uint32_t* bits, int zeile) {
    BereiteStiftVor(fenster);
    const int x = ort.left, y = ort.top, breite = Breite(ort), hoehe = Hoehe(ort);
    const size_t laenge = format_.Laenge(breite);
    if (format_.IstUnseres() && !TeiltSpeicher(laenge * size_t(hoehe))) {
        // The store of pieces serves all windows, so a letter sent for one is there for the next,
        // while each window has its own Fernbild.
        if (!stuecke_)
            stuecke_.emplace(verbindung_, fenster, tiefe_, stift_);
        if (!fernes)
            fernes = std::make_unique<Fernbild>(verbindung_, fenster, tiefe_, stift_, *stuecke_);
        return fernes->Male(ort, bits, zeile);
    }
    // Rows in the target are `laenge` bytes apart, those in the source `zeile` pixels, which may
    // be more than the width.
    auto kopiere = [&](uint8_t* ziel, int ab, int zeilen) {
        for (int i = 0; i < zeilen; i++)
            format_.Schreibe(ziel + size_t(i) * laenge, bits + size_t(ab + i) * size_t(zeile), breite);
    };
    constexpr size_t Klein = 16 * 1024; // goes through the socket as fast as through shared memory
    // At 4 bytes per pixel, 64 by 64 is exactly this much and still takes the socket.
    if (laenge * size_t(hoehe) > Klein)
        if (uint8_t* ablage = Ablage(laenge * size_t(hoehe))) {
            kopiere(ablage, 0, hoehe);
            xcb_shm_put_image(verbindung_, fenster, stift_, uint16_t(breite), uint16_t(hoehe), 0, 0,
                              uint16_t(breite), uint16_t(hoehe), int16_t(x), int16_t(y), tiefe_,
                              XCB_IMAGE_FORMAT_Z_PIXMAP, false, ablage_.Id, uint32_t(ablage - ablage_.Bytes));
            return;
        }
    constexpr size_t Kopf = 64;
    // The limit is counted in units of 4 bytes. With 65535 units, 262076 bytes remain beside the
    // head, which is 65 rows of 4000 bytes.
    const size_t hoechstens = size_t(xcb_get_maximum_request_length(verbindung_)) * 4 - Kopf;
    const int streifen = int(std::clamp<size_t>(hoechstens / laenge, 1, size_t(hoehe)));
    std::vector<uint8_t> puffer(laenge * size_t(streifen));
    for (int ab = 0; ab < hoehe; ab += streifen) {
        int zeilen = std::min(streifen, hoehe - ab);
        kopiere(puffer.data(), ab, zeilen);
        xcb_put_image(verbindung_, XCB_IMAGE_FORMAT_Z_PIXMAP, fenster, stift_, uint16_t(breite),
                      uint16_t(zeilen), int16_t(x), int16_t(y + ab), 0, tiefe_,
                      uint32_t(laenge * size_t(zeilen)), puffer.data());
    }
}

// Known from the first picture on.
bool Leinwand::TeiltSpeicher(size_t bytes) {
    // Twice the size leaves room for a second picture of this kind before Ablage has to wait.
    return ablage_.Moeglich && (ablage_.Bytes || VergroessereAblage(2 * bytes));
}

// Room in the shared memory, or null. The display reads it later: what was given out is used again only after
// it has answered a question asked behind all those pictures.
uint8_t* Leinwand::Ablage(size_t bytes) {
    if (!ablage_.Moeglich)
        return nullptr;
    // Places are given out one behind the other. With room for 8 MB and pictures of 3 MB, the
    // third doesn't fit behind the others, so it waits for the display and begins at the front
    // again.
    if (ablage_.Belegt + bytes > ablage_.Groesse) {
        if (ablage_.Belegt > 0)
            Besitze(xcb_get_input_focus_reply(verbindung_, xcb_get_input_focus(verbindung_), nullptr));
        ablage_.Belegt = 0;
        if (bytes > ablage_.Groesse && !VergroessereAblage(2 * bytes))
            return nullptr;
    }
    uint8_t* platz = ablage_.Bytes + ablage_.Belegt;
    ablage_.Belegt += bytes;
    return platz;
}

// The display gets the memory itself, not a number by which it would have to find it: outside of a container
// that number may mean another program's.
bool Leinwand::VergroessereAblage(size_t bytes) {
    // This must come before the flag is cleared, since the flag tells it whether to detach. From
    // there on every early return leaves sharing switched off.
    GibAblageFrei();
    ablage_.Moeglich = false;
    const int stueck = memfd_create("Bild", MFD_CLOEXEC);
    if (stueck < 0)
        return false;
    // A new memfd is empty; without the length set first, touching the mapping would raise a
    // signal.
    void* ort = ftruncate(stueck, off_t(bytes)) == 0
                    ? mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED, stueck, 0)
                    : MAP_FAILED;
    if (ort == MAP_FAILED) {
        close(stueck);
        return false;
    }
    ablage_ = {.Id = xcb_generate_id(verbindung_), .Bytes = static_cast<uint8_t*>(ort), .Groesse = bytes};
    // The last argument lets the display only read.
    const auto frage = xcb_shm_attach_fd_checked(verbindung_, ablage_.Id, stueck, true); // which closes it
    // The check waits for the display and returns null when there was no error.
    ablage_.Moeglich = !Besitze(xcb_request_check(verbindung_, frage)); // one on another machine can't
    if (!ablage_.Moeglich)
        GibAblageFrei();
    return ablage_.Moeglich;
}

void Leinwand::GibAblageFrei() {
    if (!ablage_.Bytes)
        return;
    // Memory that the display has refused was never attached and is only unmapped.
    if (ablage_.Moeglich)
        xcb_shm_detach(verbindung_, ablage_.Id);
    munmap(std::exchange(ablage_.Bytes, nullptr), std::exchange(ablage_.Groesse, 0));
}

} // namespace Tervan::Win32
