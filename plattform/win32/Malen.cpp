/*
 * Brings pixels into windows and paces the painting by the display's refresh. BeginPaint hands out
 * the damage, SetDIBitsToDevice sends pixels through Anzeige::Male, EndPaint reports the picture
 * as done, and DwmFlush waits for the next tick. Male has three routes: a Fernbild of the window,
 * memory shared with the display, or strips through the socket. The shared memory is given out
 * front to back, and takt_.Nummer tells which windows have had their turn in the current tick.
 */
#include "plattform/win32/Anzeige.h"

#include <thread>

#include <sys/mman.h>
#include <unistd.h>
#include <xcb/present.h>
#include <xcb/shm.h>
#include <xcb/sync.h>

namespace Tervan::Win32 {

void Anzeige::Male(Fenster& f, int x, int y, int breite, int hoehe, const uint32_t* bits, int zeile) {
    const size_t laenge = format_.Laenge(breite);
    // Fernbild gets the pixels as they are, without format_, so this is only for displays that
    // take them unchanged. Others go on below, where kopiere converts.
    if (format_.IstUnseres() && !TeiltSpeicher(laenge * size_t(hoehe))) {
        if (!stuecke_)
            stuecke_.emplace(verbindung_, f.Id, tiefe_, stift_);
        if (!f.Fernes)
            f.Fernes = std::make_unique<Fernbild>(verbindung_, f.Id, tiefe_, stift_, *stuecke_);
        return f.Fernes->Male({x, y, x + breite, y + hoehe}, bits, zeile);
    }
    auto kopiere = [&](uint8_t* ziel, int ab, int zeilen) {
        for (int i = 0; i < zeilen; i++)
            format_.Schreibe(ziel + size_t(i) * laenge, bits + size_t(ab + i) * size_t(zeile), breite);
    };
    constexpr size_t Klein = 16 * 1024; // goes through the socket as fast as through shared memory
    if (laenge * size_t(hoehe) > Klein)
        if (uint8_t* ablage = Ablage(laenge * size_t(hoehe))) {
            kopiere(ablage, 0, hoehe);
            xcb_shm_put_image(verbindung_, f.Id, stift_, uint16_t(breite), uint16_t(hoehe), 0, 0,
                              uint16_t(breite), uint16_t(hoehe), int16_t(x), int16_t(y), tiefe_,
                              XCB_IMAGE_FORMAT_Z_PIXMAP, false, ablage_.Id, uint32_t(ablage - ablage_.Bytes));
            return;
        }
    constexpr size_t Kopf = 64;
    // The limit comes in units of four bytes. With 65535 of them, 262076 bytes remain beside the
    // header: rows of 7680 bytes go in strips of 34, and 100 rows as 34, 34 and 32.
    const size_t hoechstens = size_t(xcb_get_maximum_request_length(verbindung_)) * 4 - Kopf;
    const int streifen = int(std::clamp<size_t>(hoechstens / laenge, 1, size_t(hoehe)));
    std::vector<uint8_t> puffer(laenge * size_t(streifen));
    for (int ab = 0; ab < hoehe; ab += streifen) {
        int zeilen = std::min(streifen, hoehe - ab);
        kopiere(puffer.data(), ab, zeilen);
        xcb_put_image(verbindung_, XCB_IMAGE_FORMAT_Z_PIXMAP, f.Id, stift_, uint16_t(breite),
                      uint16_t(zeilen), int16_t(x), int16_t(y + ab), 0, tiefe_,
                      uint32_t(laenge * size_t(zeilen)), puffer.data());
    }
}

// Known from the first picture on.
bool Anzeige::TeiltSpeicher(size_t bytes) {
    // Attached on first use, with room for two such pictures. A failure leaves Moeglich false,
    // which ends further attempts here.
    return ablage_.Moeglich && (ablage_.Bytes || VergroessereAblage(2 * bytes));
}

// Room in the shared memory, or null. The display reads it later: what was given out is used again only after
// it has answered a question asked behind all those pictures.
uint8_t* Anzeige::Ablage(size_t bytes) {
    if (!ablage_.Moeglich)
        return nullptr;
    // Two pictures of 8 MB fill 16 MB; the third waits for the answer and starts again at the
    // front. Only a picture larger than the whole memory makes it grow.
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
bool Anzeige::VergroessereAblage(size_t bytes) {
    // Must come before Moeglich is cleared, since the old memory is detached only while that is
    // set.
    GibAblageFrei();
    ablage_.Moeglich = false;
    const int stueck = memfd_create("Bild", MFD_CLOEXEC);
    if (stueck < 0)
        return false;
    void* ort = ftruncate(stueck, off_t(bytes)) == 0
                    ? mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED, stueck, 0)
                    : MAP_FAILED;
    if (ort == MAP_FAILED) {
        close(stueck);
        return false;
    }
    ablage_ = {.Id = xcb_generate_id(verbindung_), .Bytes = static_cast<uint8_t*>(ort), .Groesse = bytes};
    const auto frage = xcb_shm_attach_fd_checked(verbindung_, ablage_.Id, stueck, true); // which closes it
    ablage_.Moeglich = !Besitze(xcb_request_check(verbindung_, frage)); // one on another machine can't
    // With Moeglich false this only unmaps: there is nothing to detach that the display never
    // took.
    if (!ablage_.Moeglich)
        GibAblageFrei();
    return ablage_.Moeglich;
}

void Anzeige::GibAblageFrei() {
    if (!ablage_.Bytes)
        return;
    if (ablage_.Moeglich)
        xcb_shm_detach(verbindung_, ablage_.Id);
    munmap(std::exchange(ablage_.Bytes, nullptr), std::exchange(ablage_.Groesse, 0));
}

// Request and damage are taken at the start, so what comes in during the painting counts for the
// next picture. f.Takt shows WarteAufTakt that this window has had its turn.
RECT Anzeige::BeginneMalen(Fenster& f) {
    f.BildAngefordert = false;
    f.Takt = takt_.Nummer;
    letztesBild_ = JetztMs();
    eingabeSeither_ = false;
    return std::exchange(f.Schaden, RECT{});
}

void Anzeige::BeendeMalen(HWND hwnd) {
    Fenster* f = Finde(hwnd);
    if (f && f->Bildnummer) {
        // Set behind the pixels in the same stream of requests, so the display gets to it after
        // them. The counter takes the number in halves: 0x100000005 becomes 1 and 5.
        const uint64_t nummer = *std::exchange(f->Bildnummer, std::nullopt);
        xcb_sync_set_counter(verbindung_, f->Bildzaehler, {int32_t(nummer >> 32), uint32_t(nummer)});
    }
    if (f && f->Aufgeschoben)
        Konfiguriere(*f, *std::exchange(f->Aufgeschoben, std::nullopt), f->Flaeche);
    Spuele();
}

bool Anzeige::BereiteTaktVor() {
    Fenster* f = Finde(zuletztGemalt_);
    if (!takt_.Moeglich || !f)
        return false;
    if (takt_.Fenster == f->Id)
        return true;
    VergissTakt();
    takt_.Fenster = f->Id;
    takt_.Id = xcb_generate_id(verbindung_);
    // Registered before the events are selected, so that even the first goes to its own queue and
    // not among the ordinary ones.
    takt_.Meldungen = xcb_register_for_special_xge(verbindung_, &xcb_present_id, takt_.Id, nullptr);
    xcb_present_select_input(verbindung_, takt_.Id, takt_.Fenster, XCB_PRESENT_EVENT_MASK_COMPLETE_NOTIFY);
    return true;
}

void Anzeige::VergissTakt() {
    if (takt_.Meldungen)
        xcb_unregister_for_special_event(verbindung_, std::exchange(takt_.Meldungen, nullptr));
    takt_.Fenster = 0;
}

void Anzeige::WarteAufTakt() {
    // All windows share a tick: who is painted last in it waits for the next.
    const auto fehlt = [&](const auto& eintrag) {
        // With A and B due in tick 7, the call after A returns at once, as B still carries 6; the
        // call after B begins tick 8 and waits.
        const Fenster& f = *eintrag.second;
        return f.BildAngefordert && f.Takt != takt_.Nummer && f.IstZuSehen();
    };
    if (std::any_of(fenster_.begin(), fenster_.end(), fehlt))
        return;
    takt_.Nummer++;
    // Displays slow the ticks of hidden windows down or stop them: then this is the pace.
    constexpr int64_t Laengstens = 100;
    if (!BereiteTaktVor()) {
        constexpr auto Bild = std::chrono::microseconds(16'667);
        Spuele();
        std::this_thread::sleep_for(Bild);
        return;
    }
    // Target 0 with divisor 1 means the next refresh. The number comes back in the answer.
    xcb_present_notify_msc(verbindung_, takt_.Fenster, takt_.Nummer, 0, 1, 0);
    Spuele();
    WarteAufAnzeige(verbindung_, Laengstens, [&] {
        // First these: looking for them also brings in the ticks. Who presses something sees its effect at
        // once, even while a caret blinks.
        bool gedrueckt = false;
        while (auto ereignis = Besitze(xcb_poll_for_event(verbindung_))) {
            gedrueckt |=
                ereignis->response_type == XCB_KEY_PRESS || ereignis->response_type == XCB_BUTTON_PRESS;
            vorrat_.push_back(std::move(ereignis));
        }
        if (gedrueckt)
            return true;
        // A wait cut short by a press or the limit leaves its tick behind; that one carries an
        // older number and is dropped here.
        while (auto meldung = Besitze(xcb_poll_for_special_event(verbindung_, takt_.Meldungen)))
            if (Als<xcb_present_complete_notify_event_t>(*meldung).serial == takt_.Nummer)
                return true;
        return false;
    });
}

void RedrawWindow(HWND hwnd) {
    if (Anzeige* anzeige = Anzeige::Hier())
        if (Fenster* f = anzeige->Finde(hwnd))
            f->BildAngefordert = true;
}

// A device context is the window itself.
HDC GetDC(HWND hwnd) { return reinterpret_cast<HDC>(hwnd); }

void ReleaseDC(HDC) { Anzeige::Hier()->Spuele(); }

HDC BeginPaint(HWND hwnd, PAINTSTRUCT& paint) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    if (!f)
        return nullptr;
    paint.rcPaint = anzeige->BeginneMalen(*f);
    return GetDC(hwnd);
}

void EndPaint(HWND hwnd) { Anzeige::Hier()->BeendeMalen(hwnd); }

void SetDIBitsToDevice(HDC dc, int x, int y, int breite, int hoehe, int quelleX, const void* bits,
                       const BITMAPINFOHEADER& kopf) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(reinterpret_cast<HWND>(dc)) : nullptr;
    // Rows are kopf.biWidth pixels apart, so moving the start by quelleX skips as much in each:
    // with 800 and 100, row 1 begins at pixel 900.
    if (f && breite > 0 && hoehe > 0)
        anzeige->Male(*f, x, y, breite, hoehe, static_cast<const uint32_t*>(bits) + quelleX, kopf.biWidth);
}

void DwmFlush() {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->WarteAufTakt();
}

} // namespace Tervan::Win32
