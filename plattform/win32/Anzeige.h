#pragma once

#include "basis/aufgaben/Warteereignis.h"
#include "plattform/win32/Ablageziel.h"
#include "plattform/win32/Bildschirm.h"
#include "plattform/win32/Bildtakt.h"
#include "plattform/win32/Eingabefolge.h"
#include "plattform/win32/Erscheinung.h"
#include "plattform/win32/Fenstersprache.h"
#include "plattform/win32/Komposition.h"
#include "plattform/win32/Leinwand.h"
#include "plattform/win32/Tastenschleuse.h"
#include "plattform/win32/Vorgaben.h"
#include "plattform/win32/Zeigerformen.h"
#include "plattform/win32/Zeigergeraete.h"
#include "plattform/win32/Ziehquelle.h"
#include "plattform/win32/Zwischenablage.h"

#include <deque>
#include <map>
#include <memory>
#include <mutex>

namespace Tervan::Win32 {

/// The connection to the display, with all windows and the message queue. What
/// other threads touch is guarded by the lock; all else belongs to the thread
/// that opened it.
class Anzeige {
public:
    /// Null when there is no display.
    static Anzeige* Oeffne();
    /// The open one, or null.
    static Anzeige* Hier();

    // Windows (Fenster.cpp, Anzeige_fensterlage.cpp)
    HWND Erzeuge(const WNDCLASSEXW& klasse, uint32_t exStyle, uint32_t style, const char16_t* titel,
                 void* parameter);
    void Zerstoere(HWND hwnd);
    void Zeige(HWND hwnd, int befehl);
    void Aktiviere(HWND hwnd);
    void Sperre(HWND hwnd);
    void SetzeStil(Fenster& f, uint32_t stil);
    void SetzeBesitzer(Fenster& f, HWND besitzer);
    void Lege(HWND hwnd, RECT flaeche);
    void StelleHer(HWND hwnd, const WINDOWPLACEMENT& lage);
    void Hebe(const Fenster& f);
    void SetzeForm(const Fenster& f, const std::vector<RECT>& teile);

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

    // Messages (Anzeige_nachrichten.cpp)
    bool Nimm(MSG& msg);
    /// Turns an event of the display into messages.
    void Verarbeite(const xcb_generic_event_t& e);
    /// Without a window, it is a decision about a key.
    bool Stelle(const MSG& msg);
    void Beende() { beendet_ = true; }
    uint32_t Warte(Warteereignis& griff, int64_t hoechstens);

    // Painting (Anzeige_malen.cpp)
    RECT BeginneMalen(Fenster& f);
    void BeendeMalen(HWND hwnd);
    void WarteAufTakt();
    void Spuele() { xcb_flush(verbindung_); }

    // Pointer and drags (Anzeige_zeiger.cpp, Ziehquelle.cpp)
    void ZeigeZeiger(HCURSOR zeiger);
    void Fange(HWND hwnd);
    void LasseLos(HWND hwnd);
    void Ziehe(HWND hwnd, Ziehgut gut, uint32_t erlaubt, std::function<void(uint32_t)> ende);

    // Its parts
    const Fenstersprache& Verwalter() const { return *verwalter_; }
    const Vorgaben::Stand& Einstellungen() const { return vorgaben_->Aktuelle(); }
    const Erscheinung::Stand& Aussehen() const { return erscheinung_->Aktuelle(); }
    Win32::Bildschirm& Bildschirm() { return *bildschirm_; }
    Win32::Leinwand& Leinwand() { return *leinwand_; }
    Zeigerformen& Formen() { return *formen_; }
    Eingabefolge& Eingaben() { return eingaben_; }
    Tastenschleuse& Schleuse() { return *schleuse_; }
    Win32::Komposition& Komposition() { return *komposition_; }
    Win32::Zwischenablage& Zwischenablage() { return *zwischenablage_; }
    Win32::Infobereich& Infobereich();
    Win32::Ablageziel& Ablageziel() { return *ablageziel_; }

private:
    using Ereignis = Antwort<xcb_generic_event_t>;

    Anzeige() = default;
    bool Verbinde();

    void FangeAlles(const Fenster& f);
    void SetzeRahmen(Fenster& f);
    void Enthuelle(HWND hwnd, uintptr_t art, bool aktiv = true);
    enum Meldung : bool { Unterschiede, Immer };
    void StelleSelbst(HWND hwnd, uintptr_t art, Meldung meldung, bool aktiv);
    void Verberge(HWND hwnd);
    void Konfiguriere(Fenster& f, const RECT& vorher, const RECT& flaeche);
    bool FolgeVollbild(Fenster& f, bool vollbild);
    RECT Normalplatz(Fenster& f) const;
    void PasseEin(Fenster& f);
    void Uebernimm(HWND hwnd, const RECT& flaeche, uintptr_t art, Meldung meldung = Unterschiede);
    void WechsleAufloesung(HWND hwnd, uint32_t vorher);

    // Events of the display (Anzeige_ereignisse.cpp)
    Ereignis NimmEreignis();
    bool LiegtEreignisVor();
    bool IstUeberholt(const xcb_generic_event_t& e);
    bool KommtNeueLage(const Fenster& f, int64_t geduld = 50);
    /// Whether the display reports such a thing in time; it is still to be taken.
    bool Kommt(const std::function<bool(const xcb_generic_event_t&)>& passt, int64_t geduld);
    void VerteileTaste(const xcb_key_press_event_t& e, bool gedrueckt);
    void ReiheTaste(HWND hwnd, uint32_t code, uint16_t zustand, bool gedrueckt);
    void BeiKnopf(const xcb_button_press_event_t& e, bool gedrueckt);
    void BeiBetreten(const xcb_enter_notify_event_t& e);
    void Bewege(xcb_window_t id, int x, int y, uint16_t zustand);
    void BeiVerlassen(const xcb_leave_notify_event_t& e);
    void BeiGriff(HWND hwnd);
    void MeldeVerlassen(HWND hwnd, uint16_t zustand);
    void BeiGeraet(const xcb_ge_generic_event_t& e);
    void BeiGeraetewechsel(const xcb_input_device_changed_event_t& e);
    void BeiBeruehrung(const xcb_input_touch_begin_event_t& e);
    void ReiheStift(Fenster& f, uint32_t message, POINT ort, uint16_t zustand);
    void BeiFokus(const xcb_focus_in_event_t& e, bool erhalten);
    /// The one that a locked window waits for; it may wait for one of its own.
    HWND DialogVor(HWND hwnd) const;
    void BeiSchaden(const xcb_expose_event_t& e);
    void BeiVorgaben(uint32_t vorherigeDpi);
    void BeiLage(const xcb_configure_notify_event_t& e, uint32_t folge);
    void BeiEigenschaft(const xcb_property_notify_event_t& e);
    void BeiBitte(const xcb_client_message_event_t& e);
    void Reihe(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam, uint16_t zustand,
               const POINTER_PEN_INFO& zeiger = {});
    void MerkeBenutzer(xcb_timestamp_t zeit) { zeit_ = zeit, woanders_ = false; }
    uintptr_t Maustasten(uint16_t zustand) const;
    void GleicheTastenAb(uint16_t zustand);
    bool NimmGestellte(MSG& msg);
    HWND NaechstesZuMalen();
    /// Whether a paint has waited long enough for the input before it.
    bool IstBildFaellig();

    std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> leitung_{nullptr, &xcb_disconnect};
    xcb_connection_t* verbindung_ = nullptr; // the same
    xcb_screen_t* schirm_ = nullptr;
    int schirmnummer_ = 0;
    std::deque<Ereignis> vorrat_; // events read ahead

    std::optional<Fenstersprache> verwalter_;
    std::optional<Vorgaben> vorgaben_;
    std::optional<Erscheinung> erscheinung_;
    std::optional<Win32::Bildschirm> bildschirm_;
    std::optional<Win32::Leinwand> leinwand_;
    std::optional<Bildtakt> takt_;
    std::optional<Zeigerformen> formen_;
    std::optional<Zeigergeraete> geraete_;
    std::optional<Tastatur> tastatur_;
    std::optional<Tastenschleuse> schleuse_;
    std::optional<Win32::Komposition> komposition_;
    std::optional<Win32::Zwischenablage> zwischenablage_;
    std::unique_ptr<Win32::Infobereich> infobereich_; // once there is an icon
    std::optional<Ziehsprache> ziehsprache_;
    std::optional<Win32::Ablageziel> ablageziel_;
    std::unique_ptr<Ziehquelle> ziehquelle_; // while something is dragged out of a window

    mutable std::mutex schloss_;
    std::map<HWND, std::unique_ptr<Fenster>> fenster_;
    std::deque<MSG> gestellt_; // by PostMessageW
    Warteereignis wecker_{Warteereignis::SelbstLoeschend};

    Eingabefolge eingaben_;
    uint16_t tasten_ = 0;                     // buttons held, as MK_*
    xcb_timestamp_t zeit_ = XCB_CURRENT_TIME; // of the user's last key or click
    bool woanders_ = false;                   // the user has gone to another program since
    HWND fokus_ = nullptr;
    HWND fang_ = nullptr; // has the capture
    HWND unterZeiger_ = nullptr;
    HWND zuletztGemalt_ = nullptr;
    int64_t letztesBild_ = 0;
    bool eingabeSeither_ = false;
    bool beendet_ = false;
};

} // namespace Tervan::Win32
