/*
 * Carries the Win32 window calls over to an X11 connection. Creation looks the class up, makes the
 * X window, introduces it to the window manager and files a Fenster record under its HWND;
 * destruction undoes this in reverse, dropping what still refers to the window before the record
 * goes. The free functions fetch the display first, then reach the record through Mit or Lies.
 * Window procedures can run in the middle of creation and destruction, so records have to be in
 * place before a message goes out and looked up again after it.
 */
#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

namespace {

// The key is a copy of the name, and the transparent comparison lets a string_view be looked up
// without building a string first.
std::map<std::u16string, WNDCLASSEXW, std::less<>> klassen;

// Property changes are among them because the manager reports the state and frame of a window by
// writing properties on it.
constexpr uint32_t Ereignisse =
    XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_PROPERTY_CHANGE |
    XCB_EVENT_MASK_FOCUS_CHANGE | XCB_EVENT_MASK_KEYMAP_STATE | XCB_EVENT_MASK_KEY_PRESS |
    XCB_EVENT_MASK_KEY_RELEASE | XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE |
    XCB_EVENT_MASK_POINTER_MOTION | XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_LEAVE_WINDOW;

} // namespace

bool RegisterClassExW(const WNDCLASSEXW& klasse) {
    // emplace leaves an existing entry alone, so a second registration under the same name fails
    // and the first class stays in force.
    if (klassen.emplace(klasse.lpszClassName, klasse).second)
        return true;
    SetLastError(ERROR_CLASS_ALREADY_EXISTS);
    return false;
}

// Windows that exist already keep working: Erzeuge copied the procedure into their record.
bool UnregisterClassW(const char16_t* name) { return klassen.erase(name) > 0; }

HWND CreateWindowExW(uint32_t exStyle, const char16_t* klasse, const char16_t* titel, uint32_t style,
                     void* parameter) {
    // `klasse` must not be null, since the string_view measures it up to its terminating zero.
    auto ort = klassen.find(std::u16string_view(klasse));
    if (ort == klassen.end()) {
        SetLastError(ERROR_CANNOT_FIND_WND_CLASS);
        return nullptr;
    }
    Anzeige* anzeige = Anzeige::Oeffne();
    if (!anzeige) {
        SetLastError(ERROR_REQUIRES_INTERACTIVE_WINDOWSTATION);
        return nullptr;
    }
    return anzeige->Erzeuge(ort->second, exStyle, style, titel, parameter);
}

HWND Anzeige::Erzeuge(const WNDCLASSEXW& klasse, uint32_t exStyle, uint32_t style, const char16_t* titel,
                      void* parameter) {
    constexpr RECT Anfang{0, 0, 800, 600};
    // Platziert stays false here, so the hints written later leave the choice of a place to the
    // manager.
    auto f = std::make_unique<Fenster>(Fenster{.Id = xcb_generate_id(verbindung_),
                                               .Prozedur = klasse.lpfnWndProc,
                                               .Stil = style,
                                               .ErweiterterStil = exStyle,
                                               .Flaeche = Anfang,
                                               .Normal = Anfang});
    // No background, and what was painted stays where it was: resizing then shows no empty frame in between.
    const uint32_t werte[] = {0, XCB_GRAVITY_NORTH_WEST, Ereignisse, leinwand_->Farben()};
    // The server takes the values in the order of their mask bits, lowest first: border pixel, bit
    // gravity, event mask, colormap. Border pixel and colormap have to be given, because a window
    // whose depth differs from that of the root can't inherit them and would be refused.
    xcb_create_window(verbindung_, leinwand_->Tiefe(), f->Id, schirm_->root, 0, 0, uint16_t(Anfang.right),
                      uint16_t(Anfang.bottom), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, leinwand_->Darstellung(),
                      XCB_CW_BORDER_PIXEL | XCB_CW_BIT_GRAVITY | XCB_CW_EVENT_MASK | XCB_CW_COLORMAP, werte);
    geraete_->Wuensche(f->Id);
    verwalter_->StelleVor(*f, klasse.hIcon);
    verwalter_->SetzeTitel(*f, titel);

    HWND hwnd = AlsHwnd(f->Id);
    {
        // The record must be filed before WM_NCCREATE, whose handler may already look the window
        // up by its handle. The lock ends with this block, so the handler runs without it.
        std::lock_guard sperre(schloss_);
        fenster_.emplace(hwnd, std::move(f));
    }
    CREATESTRUCTW angaben{parameter};
    // A procedure that answers 0 refuses the window. It is then taken down the normal way, so the
    // procedure still gets a WM_DESTROY.
    if (Sende(hwnd, WM_NCCREATE, 0, reinterpret_cast<intptr_t>(&angaben)))
        return hwnd;
    Zerstoere(hwnd);
    return nullptr;
}

void Anzeige::Zerstoere(HWND hwnd) {
    // Who hears of it may want another window in front, which a dialog that is still there would keep back.
    Verberge(hwnd);
    Sende(hwnd, WM_DESTROY);
    // Looked up only now, because the handler of WM_DESTROY may itself have destroyed the window;
    // a pointer from before would dangle.
    Fenster* f = Finde(hwnd);
    if (!f)
        return;
    ablageziel_->Vergiss(hwnd);
    if (ziehquelle_ && ziehquelle_->Besitzer() == hwnd)
        ziehquelle_->BrichAb();
    takt_->Vergiss(f->Id);
    verwalter_->Zerstoere(*f);
    komposition_->Schalte(hwnd, false);
    for (HWND* verweis : {&fokus_, &fang_, &unterZeiger_})
        if (*verweis == hwnd)
            *verweis = nullptr;
    eingaben_.Vergiss(hwnd);
    // Held to the end, so the queue and the map change together. Messages still waiting for this
    // handle are dropped, and windows that it owned live on without an owner.
    std::lock_guard sperre(schloss_);
    std::erase_if(gestellt_, [&](const MSG& m) { return m.hwnd == hwnd; });
    for (auto& [_, anderes] : fenster_)
        if (anderes->Besitzer == hwnd)
            anderes->Besitzer = nullptr;
    // This frees the record; `f` must not be used from here on.
    fenster_.erase(hwnd);
    if (fenster_.empty())
        zwischenablage_->Uebergib();
    Spuele();
}

void Anzeige::SetzeStil(Fenster& f, uint32_t stil) {
    f.Stil = stil;
    // With override-redirect set, the manager leaves the window alone. The server heeds the flag
    // when the window is mapped, so a change made while it is shown counts from the next time.
    const uint32_t frei = (stil & WS_POPUP) != 0;
    xcb_change_window_attributes(verbindung_, f.Id, XCB_CW_OVERRIDE_REDIRECT, &frei);
}

/// Whether the manager shall draw a frame. It knows itself that there is none around a full screen: told so,
/// some take the window out of its frame, which costs it the keyboard, or forget the frame for good.
void Anzeige::SetzeRahmen(Fenster& f) {
    // A single one of the bits in WS_OVERLAPPEDWINDOW is enough to ask for a frame.
    const bool gerahmt = f.Stil & WS_OVERLAPPEDWINDOW || f.Vollbild;
    if (gerahmt == std::exchange(f.Gerahmt, gerahmt))
        return;
    verwalter_->SetzeRahmen(f);
}

void Anzeige::SetzeBesitzer(Fenster& f, HWND besitzer) {
    f.Besitzer = besitzer;
    verwalter_->SetzeBesitzer(f, Finde(besitzer));
}

void DestroyWindow(HWND hwnd) {
    if (Anzeige* anzeige = Anzeige::Hier(); anzeige && anzeige->Finde(hwnd))
        anzeige->Zerstoere(hwnd);
}

intptr_t DefWindowProcW(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t) {
    if (message == WM_NCCREATE)
        return 1;
    // Sent and not queued, so the procedure has dealt with WM_CLOSE before this returns. WM_CLOSE
    // itself gets no default action here: a window goes only when its procedure destroys it.
    if (message == WM_SYSCOMMAND && wParam == SC_CLOSE)
        Anzeige::Hier()->Sende(hwnd, WM_CLOSE);
    return 0;
}

// The calls that only look a window up ----------------------------------------------

namespace {

/// Runs on the owner thread; nothing happens when the window is gone.
template <typename F>
bool Mit(HWND hwnd, F&& tue) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    // The comma makes the result true whatever `tue` returns, so it tells only whether the window
    // was found.
    return f && (tue(*anzeige, *f), true);
}

template <typename F>
bool Lies(HWND hwnd, F&& lies) {
    // When there is no display or no such window, `lies` doesn't run and the caller's variables
    // keep their values.
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige && anzeige->Lies(hwnd, lies);
}

} // namespace

void ShowWindow(HWND hwnd, int befehl) {
    Mit(hwnd, [&](Anzeige& a, Fenster&) { a.Zeige(hwnd, befehl); });
}

bool IsWindowVisible(HWND hwnd) {
    bool sichtbar = false;
    Lies(hwnd, [&](const Fenster& f) { sichtbar = f.Sichtbar; });
    return sichtbar;
}

void SetWindowTextW(HWND hwnd, const char16_t* titel) {
    Mit(hwnd, [&](Anzeige& a, Fenster& f) { a.Verwalter().SetzeTitel(f, titel); });
}

void EnableWindow(HWND hwnd, bool frei) {
    Mit(hwnd, [&](Anzeige& a, Fenster& f) {
        f.Gesperrt = !frei;
        if (!frei)
            a.Sperre(hwnd);
    });
}

void SetForegroundWindow(HWND hwnd) {
    Mit(hwnd, [&](Anzeige& a, Fenster&) { a.Aktiviere(hwnd); });
}

intptr_t GetWindowLongPtrW(HWND hwnd, int feld) {
    intptr_t wert = 0;
    Mit(hwnd, [&](Anzeige&, const Fenster& f) {
        // Whatever is neither user data nor style reads as the owner, whereas SetWindowLongPtrW
        // ignores fields it doesn't know. A window that is gone gives 0.
        wert = feld == GWLP_USERDATA ? f.Nutzerdaten
               : feld == GWL_STYLE   ? intptr_t(f.Stil)
                                     : reinterpret_cast<intptr_t>(f.Besitzer);
    });
    return wert;
}

void SetWindowLongPtrW(HWND hwnd, int feld, intptr_t wert) {
    Mit(hwnd, [&](Anzeige& a, Fenster& f) {
        switch (feld) {
        case GWLP_USERDATA:
            f.Nutzerdaten = wert;
            break;
        case GWL_STYLE:
            a.SetzeStil(f, uint32_t(wert));
            break;
        case GWLP_HWNDPARENT:
            a.SetzeBesitzer(f, reinterpret_cast<HWND>(wert));
            break;
        }
    });
}

void SetWindowRgn(HWND hwnd, const std::vector<RECT>& teile) {
    Mit(hwnd, [&](Anzeige& a, const Fenster& f) { a.SetzeForm(f, teile); });
}

bool GetClientRect(HWND hwnd, RECT& rect) {
    return Lies(hwnd, [&](const Fenster& f) { rect = {0, 0, Breite(f.Flaeche), Hoehe(f.Flaeche)}; });
}

bool GetWindowRect(HWND hwnd, RECT& rect) {
    // Flaeche is the client area, so the frame is not included: GetClientRect gives the same size,
    // moved to 0, 0.
    return Lies(hwnd, [&](const Fenster& f) { rect = f.Flaeche; });
}

bool ClientToScreen(HWND hwnd, POINT& punkt) {
    // With the client area at 100, 50, the point 10, 20 becomes 110, 70; ScreenToClient takes it
    // back.
    return Lies(hwnd, [&](const Fenster& f) { punkt = {punkt.x + f.Flaeche.left, punkt.y + f.Flaeche.top}; });
}

bool ScreenToClient(HWND hwnd, POINT& punkt) {
    return Lies(hwnd, [&](const Fenster& f) { punkt = {punkt.x - f.Flaeche.left, punkt.y - f.Flaeche.top}; });
}

bool SetClipboardData(std::u16string_view text) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige && anzeige->Zwischenablage().Schreibe(text);
}

std::optional<std::u16string> GetClipboardData() {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Zwischenablage().Lies() : std::nullopt;
}

// The resolution belongs to the display, so the handle plays no part. 0 means that there is no
// display.
uint32_t GetDpiForWindow(HWND) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Einstellungen().Dpi : 0;
}

} // namespace Tervan::Win32
