#pragma once

#include "basis/aufgaben/Warteereignis.h"
#include "plattform/win32/Ablageziel.h"
#include "plattform/win32/Eingabemethode.h"
#include "plattform/win32/Erscheinung.h"
#include "plattform/win32/Fernbild.h"
#include "plattform/win32/Infobereich.h"
#include "plattform/win32/Pixelformat.h"
#include "plattform/win32/Tastatur.h"
#include "plattform/win32/Vorgaben.h"
#include "plattform/win32/Win32.h"
#include "plattform/win32/Ziehquelle.h"
#include "plattform/win32/Zwischenablage.h"

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include <xcb/xcb_cursor.h>
#include <xcb/xinput.h>

namespace Tervan::Win32 {

/// A window as the layer knows it. Getters answer from here, without asking the
/// display.
struct Fenster {
    xcb_window_t Id;
    WNDPROC Prozedur;
    uint32_t Stil;
    uint32_t ErweiterterStil;
    intptr_t Nutzerdaten = 0;
    HWND Besitzer = nullptr;

    RECT Flaeche;                  // the client area in root pixels
    RECT Normal;                   // the same, as of when it was last neither minimized, maximized nor full
    RECT Gewuenscht{}, Gekuerzt{}; // what Normal would be with more room, and what it became
    uintptr_t Groessenart = SIZE_RESTORED;
    uintptr_t VorVerkleinern = SIZE_RESTORED;
    bool Vollbild = false;
    bool VollbildErbeten = false; // the manager has not come to it yet
    std::optional<RECT> Vorher{}; // the area before that
    bool NormalNeu = false;       // the manager doesn't know that Normal has changed
    bool Sichtbar = false;
    bool Gesperrt = false;
    bool Platziert = false;       // somebody chose its place
    bool Verwaltet = false;       // by a window manager, which then decides on place, size and focus
    bool Gerahmt = true;          // the manager shall draw a frame …
    bool Eingerahmt = false;      // … and it stands in one
    bool ArtOffen = false;        // its state has changed, and the size that goes with it is on its way
    uint32_t LetzteAenderung = 0; // the request that last set place or size

    std::optional<RECT> Aufgeschoben; // the area on the display while it waits for a picture of the new one
    RECT Schaden{};
    bool BildAngefordert = false;
    uint32_t Takt = 0;                  // the tick of the display in which it was last painted
    uint32_t Bildzaehler = 0;           // tells the manager that a new size has been painted
    std::optional<uint64_t> Bildnummer; // that it waits for
    bool MeldetVerlassen = false;       // with the next leave
    bool Verlassen = false;             // by the pointer, while it had the capture
    xcb_cursor_t Zeiger = 0;
    std::unique_ptr<Fernbild> Fernes{}; // on a display that shares no memory

    bool IstZuSehen() const { return Sichtbar && Groessenart != SIZE_MINIMIZED; }
};

/// The connection to the display, with all windows and the message queue. What
/// other threads touch is guarded by the lock; all else belongs to the thread
/// that opened it.
class Anzeige {
public:
    /// Null when there is no display.
    static Anzeige* Oeffne();
    /// The open one, or null.
    static Anzeige* Hier();
    ~Anzeige();

    // Windows (Fenster.cpp, Fensterlage.cpp)
    HWND Erzeuge(const WNDCLASSEXW& klasse, uint32_t exStyle, uint32_t style, const char16_t* titel,
                 void* parameter);
    void Zerstoere(HWND hwnd);
    void Zeige(HWND hwnd, int befehl);
    void Aktiviere(HWND hwnd);
    void Sperre(HWND hwnd);
    void SetzeTitel(const Fenster& f, const char16_t* titel);
    void StelleVor(const Fenster& f, const Bitmap* symbol);
    void SetzeStil(Fenster& f, uint32_t stil);
    void SetzeRahmen(Fenster& f);
    void SetzeBesitzer(Fenster& f, HWND besitzer);
    void Lege(HWND hwnd, RECT flaeche);
    void StelleHer(HWND hwnd, const WINDOWPLACEMENT& lage);
    void Hebe(const Fenster& f);
    void SetzeForm(const Fenster& f, const std::vector<RECT>& teile);
    std::vector<RECT> Monitore() const;
    const Vorgaben::Stand& Einstellungen() const { return vorgaben_->Aktuelle(); }
    const Erscheinung::Stand& Aussehen() const { return erscheinung_->Aktuelle(); }

    /// Null when the window is gone.
    Fenster* Finde(HWND hwnd);
    /// For other threads: calls `lies` under the lock if the window exists.
    template <typename F>
    bool Lies(HWND hwnd, F&& lies) {
        std::lock_guard sperre(schloss_);
        Fenster* f = Finde(hwnd);
        return f && (lies(*f), true);
    }
    /// Calls the window procedure now.
    intptr_t Sende(HWND hwnd, uint32_t message, uintptr_t wParam = 0, intptr_t lParam = 0);

    // Messages (Nachrichten.cpp)
    bool Nimm(MSG& msg);
    /// Turns an event of the display into messages.
    void Verarbeite(const xcb_generic_event_t& e);
    void Uebersetze(const MSG& msg);
    /// Without a window, it is a decision about a key.
    bool Stelle(const MSG& msg);
    void Beende() { beendet_ = true; }
    uint32_t Warte(Warteereignis& griff, bool schlaeft);
    int16_t Tastenzustand(int taste) const;

    // Painting (Malen.cpp)
    void Male(Fenster& f, int x, int y, int breite, int hoehe, const uint32_t* bits, int zeile);
    RECT BeginneMalen(Fenster& f);
    void BeendeMalen(HWND hwnd);
    void WarteAufTakt();
    void Spuele() { xcb_flush(verbindung_); }

    // Pointer (Zeiger.cpp)
    HCURSOR Systemzeiger(int idc);
    HCURSOR Bildzeiger(const Bitmap& bild, uint32_t x, uint32_t y);
    void Loesche(HCURSOR zeiger);
    void ZeigeZeiger(HCURSOR zeiger);
    void Fange(HWND hwnd);
    void LasseLos(HWND hwnd);
    bool Zeigerort(POINT& punkt) const;
    bool HakeEin(HOOKPROC prozedur);
    void HakeAus();
    uint32_t Bildpunkt(POINT ort) const;

    // Fingers and pens (Zeigergeraete.cpp, Beruehrung.cpp)
    const POINTER_PEN_INFO& Zeigerangaben() const { return zeigerangaben_; }

    // Input methods (Komposition.cpp)
    void SchalteKomposition(HWND hwnd, bool an);
    void SetzeKompositionsort(HWND hwnd, RECT ort);
    const std::u16string& Kompositionstext() const { return text_; }

    // Assistive programs (Begleitung.cpp)
    void GibTastenFrei();

    // What programs share
    Win32::Infobereich& Infobereich();
    bool SchreibeText(std::u16string_view text) { return zwischenablage_->Schreibe(text); }
    std::optional<std::u16string> LiesText() { return zwischenablage_->Lies(); }
    Win32::Ablageziel& Ablageziel() { return *ablageziel_; }
    void Ziehe(HWND hwnd, Ziehgut gut, uint32_t erlaubt, std::function<void(uint32_t)> ende);

private:
    struct Eingabe {
        MSG Nachricht;
        uint8_t Umschalter;
        std::u16string Text;
        POINTER_PEN_INFO Zeiger{};
    };
    /// Tells how far a device has scrolled since it was plugged in.
    struct Rollachse {
        uint32_t Nachricht = 0;
        uint16_t Nummer = 0;
        double Raste = 0;            // what one notch of a wheel is; the sign tells the direction
        std::optional<double> Ort{}; // up to which the window knows of it
    };
    /// What moves the display's pointer: a pen, with the axis that tells how hard it presses, or a mouse or
    /// touchpad.
    struct Zeigergeraet {
        bool IstStift = false;
        uint16_t Nummer = 0, Druckachse = 0;
        double Leicht = 0, Fest = 0;
        std::vector<Rollachse> Rollachsen{};
    };
    using Ereignis = Antwort<xcb_generic_event_t>;

    Anzeige() = default;
    bool Verbinde();
    bool WaehleDarstellung(int nummer);

    bool HatFensterverwalter() const;
    void FangeAlles(const Fenster& f);
    void SchreibeHinweise(const Fenster& f, uintptr_t art);
    uint32_t BitteUmZustand(const Fenster& f, bool an, xcb_atom_t erster, xcb_atom_t zweiter = 0);
    uint32_t BitteVerwalter(const Fenster& f, xcb_atom_t was, const std::array<uint32_t, 5>& daten);
    void Enthuelle(HWND hwnd, uintptr_t art);
    enum Meldung : bool { Unterschiede, Immer };
    void StelleSelbst(HWND hwnd, uintptr_t art, Meldung meldung);
    void Verberge(HWND hwnd);
    void Konfiguriere(Fenster& f, const RECT& vorher, const RECT& flaeche);
    struct Zustand {
        uintptr_t Art;
        bool Vollbild;
    };
    Zustand LiesZustand(const Fenster& f) const;
    bool FolgeVollbild(Fenster& f, bool vollbild);
    RECT Normalplatz(Fenster& f) const;
    void Uebernimm(HWND hwnd, const RECT& flaeche, uintptr_t art, Meldung meldung = Unterschiede);
    void WechsleAufloesung(HWND hwnd, uint32_t vorher);
    RECT Platz(const Fenster& f, const RECT& flaeche) const;

    // Events of the display (Ereignisse.cpp)
    Ereignis NimmEreignis();
    bool LiegtEreignisVor();
    bool IstUeberholt(const xcb_generic_event_t& e);
    bool KommtNeueLage(const Fenster& f, int64_t geduld = 50);
    void BeiTaste(const xcb_key_press_event_t& e, bool gedrueckt);
    void VerteileTaste(const xcb_key_press_event_t& e, bool gedrueckt);
    void ReiheTaste(HWND hwnd, uint32_t code, uint16_t zustand, bool gedrueckt);
    void FrageBegleiter();
    void NimmEntscheidung(uint32_t nummer, bool vergeben);
    static void MeldeBegleiter(HWND hwnd, Begleiter::Vorgang was);
    bool NimmtMethode(const xcb_key_press_event_t& e, bool gedrueckt);
    void LiesMethode();
    void BeiKnopf(const xcb_button_press_event_t& e, bool gedrueckt);
    bool NimmtHaken(const xcb_generic_event_t& e);
    void BeiBetreten(const xcb_enter_notify_event_t& e);
    void Bewege(xcb_window_t id, int x, int y, uint16_t zustand);
    void BeiVerlassen(const xcb_leave_notify_event_t& e);
    void MeldeVerlassen(HWND hwnd, uint16_t zustand);
    void BeiGeraet(const xcb_generic_event_t& e);
    void BeiBeruehrung(const xcb_input_touch_begin_event_t& e);
    void BeiFokus(const xcb_focus_in_event_t& e, bool erhalten);
    /// The one that a locked window waits for; it may wait for one of its own.
    HWND DialogVor(HWND hwnd) const;
    void BeiSchaden(const xcb_expose_event_t& e);
    void BeiVorgaben(uint32_t vorherigeDpi);
    void BeiLage(const xcb_configure_notify_event_t& e, uint32_t folge);
    void BeiEigenschaft(const xcb_property_notify_event_t& e);
    void BeiBitte(const xcb_client_message_event_t& e);
    void Reihe(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam, uint16_t zustand);
    uintptr_t Maustasten(uint16_t zustand) const;
    void GleicheTastenAb(uint16_t zustand);
    bool NimmGestellte(MSG& msg);
    HWND NaechstesZuMalen();
    /// Whether a paint has waited long enough for the input before it.
    bool IstBildFaellig();

    void BereiteGeraeteVor();
    void WuenscheGeraete(xcb_window_t fenster);
    std::optional<Zeigergeraet> Deute(xcb_input_device_class_iterator_t teile) const;
    void Wechsle(const Zeigergeraet& neues);
    uint32_t Fingernummer(uint32_t finger, bool neu);
    void MerkeDruck(const xcb_input_motion_event_t& e);
    void Rolle(const xcb_input_motion_event_t& e);
    void ReiheStift(Fenster& f, uint32_t message, POINT ort, uint16_t zustand);
    bool BereiteTaktVor();
    void VergissTakt();
    bool TeiltSpeicher(size_t bytes);
    uint8_t* Ablage(size_t bytes);
    bool VergroessereAblage(size_t bytes);
    void GibAblageFrei();

    xcb_connection_t* verbindung_ = nullptr;
    xcb_screen_t* schirm_ = nullptr;
    xcb_visualid_t darstellung_ = 0;
    uint8_t tiefe_ = 0;
    Pixelformat format_;
    xcb_colormap_t farben_ = 0;
    xcb_gcontext_t stift_ = 0;
    bool zaehltBilder_ = false;
    struct {
        xcb_atom_t WM_PROTOCOLS, WM_DELETE_WINDOW, WM_STATE, WM_CHANGE_STATE, UTF8_STRING, _MOTIF_WM_HINTS,
            _NET_WM_NAME, _NET_WM_STATE, _NET_WM_STATE_MAXIMIZED_VERT, _NET_WM_STATE_MAXIMIZED_HORZ,
            _NET_WM_STATE_FULLSCREEN, _NET_WM_STATE_MODAL, _NET_WM_SYNC_REQUEST, _NET_WM_SYNC_REQUEST_COUNTER,
            _NET_WM_STATE_SKIP_TASKBAR, _NET_ACTIVE_WINDOW, _NET_SUPPORTING_WM_CHECK, _NET_WM_PING,
            _NET_WM_PID, _NET_WM_USER_TIME, _NET_WM_ICON, _NET_WORKAREA, _NET_FRAME_EXTENTS, AbsPressure;
    } atome_{};
    std::unique_ptr<Win32::Vorgaben> vorgaben_;
    std::unique_ptr<Erscheinung> erscheinung_;
    std::unique_ptr<Tastatur> tastatur_;
    std::unique_ptr<Zwischenablage> zwischenablage_;
    std::unique_ptr<Win32::Infobereich> infobereich_; // once there is an icon
    std::optional<Ziehsprache> ziehsprache_;
    std::optional<Win32::Ablageziel> ablageziel_;
    std::unique_ptr<Ziehquelle> ziehquelle_; // while something is dragged out of a window
    int schirmnummer_ = 0;

    std::unique_ptr<Eingabemethode> methode_; // looked for when a text field gets the focus
    bool komponiert_ = false;
    HWND schreibt_ = nullptr; // whose keys go to the input method first
    RECT kompositionsort_{};

    mutable std::mutex schloss_;
    std::map<HWND, std::unique_ptr<Fenster>> fenster_;
    std::deque<MSG> gestellt_; // by PostMessageW
    Warteereignis wecker_{Warteereignis::SelbstLoeschend};

    std::deque<Ereignis> vorrat_; // events read ahead
    std::deque<Eingabe> eingaben_;
    struct Tastendruck {
        xcb_key_press_event_t Ereignis;
        bool Gedrueckt;
    };
    std::deque<Tastendruck> gepruefte_; // keys that wait for the decision about the first of them
    uint32_t tastennummer_ = 0;
    std::u16string text_;                     // what the key just taken types, or the input method writes
    uint8_t umschalter_ = 0;                  // as of the message just taken
    POINTER_PEN_INFO zeigerangaben_{};        // of the message just taken
    uint16_t tasten_ = 0;                     // buttons held, as MK_*
    xcb_timestamp_t zeit_ = XCB_CURRENT_TIME; // of the user's last key or click
    bool beendet_ = false;
    HWND zuletztGemalt_ = nullptr;
    int64_t letztesBild_ = 0;
    bool eingabeSeither_ = false;
    HWND fokus_ = nullptr;
    HWND fang_ = nullptr; // has the capture
    HWND unterZeiger_ = nullptr;
    HOOKPROC haken_;

    uint8_t geraete_ = 0; // the number of the extension that tells devices apart
    Zeigergeraet zeigergeraet_;
    bool gerollt_ = false; // by the axes, so the buttons that stand for the same say nothing new
    std::vector<std::optional<uint32_t>> finger_; // on the screen, by their numbers here
    POINTER_PEN_INFO eingabestift_{{PT_PEN, 2}};  // as last seen; the mouse is 1

    struct {
        bool Moeglich = false;
        uint32_t Id = 0;
        uint8_t* Bytes = nullptr;
        size_t Groesse = 0, Belegt = 0;
    } ablage_;                            // memory shared with the display
    std::optional<Stueckvorrat> stuecke_; // for one that shares none
    struct {
        bool Moeglich = false;
        xcb_window_t Fenster = 0;
        uint32_t Id = 0, Nummer = 0;
        xcb_special_event_t* Meldungen = nullptr;
    } takt_;

    xcb_cursor_context_t* zeigerthema_ = nullptr;
    std::map<int, std::unique_ptr<Zeigerform>> systemzeiger_;
    std::unique_ptr<Zeigerform> leererZeiger_;
};

/// The one that shows most of the area, else the nearest.
size_t WaehleMonitor(const std::vector<RECT>& monitore, const RECT& flaeche);

inline HWND AlsHwnd(xcb_window_t id) { return reinterpret_cast<HWND>(uintptr_t(id)); }
inline xcb_window_t AlsFenster(HWND hwnd) { return xcb_window_t(reinterpret_cast<uintptr_t>(hwnd)); }
inline intptr_t Packe(int x, int y) { return intptr_t(uint32_t(uint16_t(x)) | uint32_t(uint16_t(y)) << 16); }
inline int Breite(const RECT& r) { return r.right - r.left; }
inline int Hoehe(const RECT& r) { return r.bottom - r.top; }

struct Zeigerform {
    xcb_cursor_t Id;
};
/// Further shapes of the desktop's theme, for drags.
enum { ZeigerKopieren = 1, ZeigerVerschieben, ZeigerVerknuepfen };

} // namespace Tervan::Win32
