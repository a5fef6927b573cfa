/*
 * Carries the framework's wishes about title, place, state, clipboard and picture over to one
 * window of the system. The windows share one window class, registered for the first of them and
 * given back when a count says that the last is gone. While the system's window lives, the object
 * holds a reference to itself, which closing releases. Many calls first check the thread and do
 * nothing once the handle is null, since handlers may close the window in the middle of things. A
 * frame is first requested and then made during the paint message, which also restores lost areas
 * from the last surface.
 */
#include "ui/hosts/windows/WindowsFenster.h"

#include "basis/aufgaben/Faden.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "ui/core/SignalArgs.h"
#include "ui/hosts/windows/Programmsymbol.h"
#include "ui/hosts/windows/Uebersetzer.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Win32;

namespace {

constexpr size_t LaengsterText = 16'777'216; // that the clipboard takes and gives
constexpr const char16_t* Klassenname = u"Tervan.UI.Fenster";
// Windows that still need the class. The flag below tells whether it is registered; both have to
// agree before it is given back.
int klassenbenutzer = 0;
bool klasseAngemeldet = false;
// One for each thread, because a failure has to come out in the message loop of the thread whose
// window caused it.
thread_local std::exception_ptr ausstehende;

[[noreturn]] void WirfGescheitert(std::u16string_view aufruf, uint32_t fehler) {
    throw InvalidOperationException(Verbinde(aufruf, u" ist gescheitert (Fehler ", fehler, u")."));
}

} // namespace

// Life ------------------------------------------------------------------------------

WindowsFenster::WindowsFenster(FensterOptionen optionen)
    : optionen_(std::move(optionen)), besitzerfaden_(FadenId()) {}

void WindowsFenster::Aufbau() {
    IHostWindow::Aufbau();
    ReserviereKlasse();
    // Held before the creation, as messages already reach the object while CreateWindowExW runs.
    Innen::Halte(this); // on behalf of the window
    // Cleared so that the code read after the call doesn't stem from an older failure.
    Win32::SetLastError(0);
    hwnd_ = CreateWindowExW(optionen_.ImTaskleiste ? WS_EX_APPWINDOW : WS_EX_TOOLWINDOW, Klassenname,
                            optionen_.Titel.c_str(), WS_OVERLAPPEDWINDOW, this);
    const uint32_t fehler = GetLastError();
    if (!hwnd_) {
        // No window came into being that could release the reference later, so it is undone here
        // together with the count. The class goes too if nobody else uses it.
        Innen::Lasse(this);
        ZaehleAb();
        GibKlasseFrei();
        // An unreachable display gets a message of its own, which names the value of DISPLAY, or
        // an empty text if the variable isn't set.
        if (const char* anzeige = std::getenv("DISPLAY"); fehler == ERROR_REQUIRES_INTERACTIVE_WINDOWSTATION)
            throw InvalidOperationException(
                Verbinde(u"Die Anzeige „", VonUtf8(anzeige ? anzeige : ""), u"“ ist nicht zu erreichen."));
        WirfGescheitert(u"CreateWindowExW", fehler);
    }
    try {
        // The scale comes before the size, which is converted to pixels with it.
        SetzeSkalierung(GetDpiForWindow(hwnd_));
        SetzeClientGroesse(optionen_.BegrenzteGroesse());
        RegisterDragDrop(hwnd_, ablage_);
    } catch (...) {
        // Destroying the window also releases the reference held for it, by way of WM_DESTROY.
        Dispose();
        throw;
    }
}

void WindowsFenster::ReserviereKlasse() {
    if (!klasseAngemeldet) {
        // Made once and used again if the class is registered anew later.
        static const HBITMAP symbol = Programmsymbol();
        Win32::SetLastError(0);
        const bool neu = RegisterClassExW({&Fensterprozedur, Klassenname, symbol});
        const uint32_t fehler = GetLastError();
        // A class that is already there serves as well, so that error is none.
        if (!neu && fehler != ERROR_CLASS_ALREADY_EXISTS)
            WirfGescheitert(u"RegisterClassExW", fehler);
        klasseAngemeldet = true;
    }
    // Counted last: when the registration throws, there is nothing to take back.
    klassenbenutzer++;
}

// Counts a window out at most once, however often it is called; klasseFrei_ remembers that it has
// happened.
void WindowsFenster::ZaehleAb() {
    if (!std::exchange(klasseFrei_, true))
        klassenbenutzer--;
}

// Stands apart from the count, which already falls during WM_DESTROY: the system gives a class
// back only when its last window is really gone, after DestroyWindow. The flag falls along with
// it, so the next window registers the class again.
void WindowsFenster::GibKlasseFrei() {
    if (klassenbenutzer < 1 && std::exchange(klasseAngemeldet, false))
        UnregisterClassW(Klassenname);
}

void WindowsFenster::PruefeThread() const {
    if (FadenId() != besitzerfaden_)
        throw InvalidOperationException(u"Ein Fenster gehört dem Thread, der es erzeugt hat.");
}

void WindowsFenster::Dispose() {
    PruefeThread();
    // DestroyWindow sends WM_DESTROY before it returns, and Schliesse then clears hwnd_. A second
    // Dispose finds no handle and destroys nothing.
    if (hwnd_)
        DestroyWindow(hwnd_);
    // Touches no member, since closing may have released the last reference to this object.
    GibKlasseFrei();
}

// Runs within WM_DESTROY, while the handle is still valid, and ends all that hangs on it before
// the handle is cleared.
void WindowsFenster::Schliesse() {
    if (!hwnd_)
        return;
    // Whoever waits for the end of a drag out of the window gets None as the answer; otherwise the
    // wait would have no end.
    if (zug_)
        zug_->Ende.Setze(Eingabe::DragDropEffects::None);
    zug_.reset();
    if (pipette_)
        pipette_->Dispose();
    RevokeDragDrop(hwnd_);
    SetzeBarriere(nullptr);
    zeiger_.Dispose();
    if (wecker_)
        wecker_->Stop();
    ZaehleAb();
    // Later messages, such as WM_NCDESTROY, find no object any more and go to DefWindowProcW.
    SetWindowLongPtrW(hwnd_, GWLP_USERDATA, 0);
    hwnd_ = nullptr;
    // Takes over the reference that Aufbau has held for the window. As a local it lets go only
    // after the report below, so handlers still meet a living object.
    Ref<WindowsFenster> letzte = Ref<WindowsFenster>::Uebernimm(this);
    Melde(FensterAenderungsArt::Geschlossen);
}

// The first failure waits for WirfAusstehende. Later ones don't replace it but are reported at
// once.
void WindowsFenster::MerkeAusnahme(const std::exception_ptr& ausnahme) {
    if (!ausstehende) {
        ausstehende = ausnahme;
        return;
    }
    SignalArgs::Bereich bereich;
    try {
        SignalArgs::MeldeEinmal(ausnahme);
    } catch (...) { // the first failure is on its way; those of reports about others are of no use
    }
}

void WindowsFenster::WirfAusstehende() {
    // The slot is emptied before the throw, so the same failure isn't raised twice and the next
    // one finds room.
    if (ausstehende)
        std::rethrow_exception(std::exchange(ausstehende, nullptr));
}

// Showing and arranging ---------------------------------------------------------------

void WindowsFenster::Zeige() {
    PruefeThread();
    if (hwnd_)
        ShowWindow(hwnd_, optionen_.NimmtTastatur ? Befehl(gewuenscht_) : SW_SHOWNOACTIVATE);
}

int WindowsFenster::Befehl(WindowState zustand) {
    switch (zustand) {
    case WindowState::Minimized:
        return SW_SHOWMINIMIZED;
    case WindowState::Maximized:
        return SW_SHOWMAXIMIZED;
    // Full screen is a matter of style and size, not of a show command, and so is shown like a
    // normal window.
    default:
        return SW_SHOW;
    }
}

void WindowsFenster::SetzeTitel(std::u16string_view titel) {
    PruefeThread();
    if (hwnd_)
        SetWindowTextW(hwnd_, std::u16string(titel).c_str());
}

void WindowsFenster::SetzeBesitzer(IHostWindow* besitzer) {
    PruefeThread();
    // Null, or a host of another kind, gives a null pointer here, and the window then has no
    // owner.
    auto* fenster = dynamic_cast<WindowsFenster*>(besitzer);
    if (hwnd_)
        SetWindowLongPtrW(hwnd_, GWLP_HWNDPARENT,
                          reinterpret_cast<intptr_t>(fenster ? fenster->hwnd_ : nullptr));
}

void WindowsFenster::SetzeAktivierbar(bool aktivierbar) {
    PruefeThread();
    if (hwnd_)
        EnableWindow(hwnd_, aktivierbar);
}

void WindowsFenster::Aktiviere() {
    PruefeThread();
    if (hwnd_ && IsWindowVisible(hwnd_))
        SetForegroundWindow(hwnd_);
}

void WindowsFenster::SetzeCursor(Eingabe::Cursor& cursor) {
    PruefeThread();
    if (!hwnd_)
        return;
    // Handed over even while the pointer is elsewhere, because WM_SETCURSOR asks zeiger_ for the
    // current one later.
    HCURSOR zeiger = zeiger_.Setze(cursor);
    if (mausVerfolgt_) // elsewhere the pointer shows what others want
        SetCursor(zeiger);
}

void WindowsFenster::SetzeBarriere(Barrierebaum* baum) {
    PruefeThread();
    // The old bridge is cut off before its reference goes. A null tree leaves the window without a
    // bridge, which is how closing ends it.
    if (barriere_)
        barriere_->Trenne();
    barriere_ = baum && hwnd_ ? Neu<UiaBruecke>(hwnd_, *baum) : nullptr;
    if (barriere_)
        barriere_->Skalierung = skalierung_;
}

// Clipboard -----------------------------------------------------------------------------

std::optional<std::u16string> WindowsFenster::LeseText() {
    PruefeThread();
    std::optional<std::u16string> text = GetClipboardData();
    if (!text)
        return text;
    // Too long a text is shortened when read, whereas SchreibeText refuses it.
    text->resize(std::min(text->size(), LaengsterText));
    if (text->ends_with(u'\0')) // some programs send the end of their text along
        text->pop_back();
    return text;
}

bool WindowsFenster::SchreibeText(std::u16string_view text) {
    PruefeThread();
    // Refused as a whole, before the clipboard is touched; exactly 16,777,216 units still pass.
    return text.size() <= LaengsterText && SetClipboardData(text);
}

// Eyedropper ----------------------------------------------------------------------------

Aufgabe<std::optional<Media::Color>> WindowsFenster::WaehleAsync(CancellationToken abbruch) {
    PruefeThread();
    if (!hwnd_)
        co_return std::nullopt;
    if (!pipette_)
        pipette_ = Neu<WindowsPipette>();
    co_return co_await pipette_->WaehleAsync(std::move(abbruch));
}

// Size and place ----------------------------------------------------------------------

void WindowsFenster::SetzeSkalierung(uint32_t dpi) {
    skalierung_ = Uebersetzer::SkalierungAusDpi(dpi);
    if (barriere_)
        barriere_->Skalierung = skalierung_;
}

void WindowsFenster::SetzeGroesse(Size groesse) {
    PruefeThread();
    // Takes the way over FensterOptionen so that the same limits hold as for the first size.
    if (hwnd_)
        SetzeClientGroesse(FensterOptionen{{}, groesse.Width, groesse.Height, true}.BegrenzteGroesse());
}

void WindowsFenster::SetzeClientGroesse(Size groesse) {
    const auto [breite, hoehe] = Uebersetzer::InPixel(groesse, skalierung_);
    SetWindowPos(hwnd_, 0, 0, breite, hoehe, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    // Reads back what the window really got: 600 pixels at a scale of 1.5 count as 400 units. The
    // handle is tested again, as SetWindowPos sends messages whose handlers may close the window.
    RECT innen{};
    if (hwnd_ && GetClientRect(hwnd_, innen))
        groesse_ = {innen.right / skalierung_, innen.bottom / skalierung_};
}

void WindowsFenster::SetzeTexteingabe(const Eingabe::TexteingabeZustand& zustand) {
    PruefeThread();
    if (!hwnd_)
        return;
    const bool an = zustand.Aktiv && zustand.ImeErlaubt;
    ImmAssociateContextEx(hwnd_, an ? IACE_DEFAULT : 0);
    if (!an)
        return;
    const auto& caret = zustand.Caret;
    // The candidate window wants pixels of the client area, so the edges of the caret are scaled
    // first.
    auto pixel = [&](double ort) { return Uebersetzer::Ort(ort * skalierung_); };
    ImmSetCandidateWindow(hwnd_,
                          {{pixel(caret.X), pixel(caret.Y), pixel(caret.Right()), pixel(caret.Bottom())}});
}

std::optional<Point> WindowsFenster::Lage() const {
    POINT ecke{};
    if (!hwnd_ || !ClientToScreen(hwnd_, ecke))
        return {};
    return Uebersetzer::InEinheiten({double(ecke.x), double(ecke.y)}, skalierung_);
}

void WindowsFenster::SetzeLage(Point ort) {
    PruefeThread();
    auto pixel = [&](double wert) {
        // Limited before the conversion, which could overflow an int otherwise: 20,000,000 at a
        // scale of 1 becomes 10,000,000.
        constexpr double Weiteste = 10'000'000;
        return GanzInt(RundeGerade(Begrenze(wert * skalierung_, -Weiteste, Weiteste)));
    };
    if (hwnd_)
        SetWindowPos(hwnd_, pixel(ort.X), pixel(ort.Y), 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// Takes a place in pixels of the screen, covers the monitor there and returns the same place in
// units of the window.
Point WindowsFenster::BedeckeSchirm(Point ort) {
    PruefeThread();
    SetWindowLongPtrW(hwnd_, GWL_STYLE, WS_POPUP);
    MONITORINFO monitor{};
    // A single pixel at the place is enough for MonitorFromWindow to find the right monitor.
    SetWindowPos(hwnd_, int(ort.X), int(ort.Y), 1, 1, SWP_NOZORDER | SWP_NOACTIVATE);
    GetMonitorInfoW(MonitorFromWindow(hwnd_), monitor);
    const RECT& r = monitor.rcMonitor;
    SetWindowPos(hwnd_, r.left, r.top, r.right - r.left, r.bottom - r.top, SWP_NOZORDER | SWP_NOACTIVATE);
    // On a monitor that begins at 1920, a place at 2220 with a scale of 1.5 gives (2220 - 1920) /
    // 1.5 = 200.
    return {(ort.X - r.left) / skalierung_, (ort.Y - r.top) / skalierung_};
}

void WindowsFenster::SetzeForm(std::span<const Media::Rect> teile) {
    PruefeThread();
    std::vector<RECT> pixel;
    // Converts edges rather than widths: parts that share an edge in units share it in pixels too,
    // without a gap.
    auto runde = [this](double ort) { return Uebersetzer::Ort(ort * skalierung_); };
    for (const Media::Rect& r : teile)
        pixel.push_back({runde(r.X), runde(r.Y), runde(r.Right()), runde(r.Bottom())});
    SetWindowRgn(hwnd_, pixel);
}

// State -------------------------------------------------------------------------------

void WindowsFenster::SetzeZustand(WindowState zustand) {
    PruefeThread();
    if (!hwnd_ || zustand > WindowState::FullScreen)
        return;
    if (zustand == WindowState::FullScreen)
        return BetreteVollbild();
    VerlasseVollbild(zustand);
    // Set only after full screen is left, because that can report another state on the way, and
    // Wechsle would overwrite the wish.
    gewuenscht_ = zustand;
    if (hwnd_ && IsWindowVisible(hwnd_)) // a hidden one remembers it until it is shown
        ShowWindow(hwnd_, zustand == WindowState::Normal ? SW_RESTORE : Befehl(zustand));
}

/// Such a window has no decorations; the user may also have chosen it with the desktop's own means.
bool WindowsFenster::IstVollbild() const {
    // One remaining bit of the mask is enough to say no. A window that BedeckeSchirm has made a
    // popup counts as full screen as well.
    return !(GetWindowLongPtrW(hwnd_, GWL_STYLE) & WS_OVERLAPPEDWINDOW);
}

void WindowsFenster::BetreteVollbild() {
    if (IstVollbild())
        return;
    const bool sichtbar = IsWindowVisible(hwnd_);
    // Restored first, as a new size alone doesn't bring a minimized window back.
    if (sichtbar && gemeldet_ == WindowState::Minimized)
        ShowWindow(hwnd_, SW_RESTORE);
    MONITORINFO monitor;
    if (!GetMonitorInfoW(MonitorFromWindow(hwnd_), monitor))
        return;
    // The style changes before the size: the WM_SIZE that follows asks IstVollbild and then
    // already reports full screen.
    SetWindowLongPtrW(hwnd_, GWL_STYLE, GetWindowLongPtrW(hwnd_, GWL_STYLE) & ~intptr_t(WS_OVERLAPPEDWINDOW));
    const RECT& r = monitor.rcMonitor;
    SetWindowPos(hwnd_, r.left, r.top, r.right - r.left, r.bottom - r.top, sichtbar ? 0 : SWP_NOACTIVATE);
    // Needed when no size message has reported it, for instance because the window was already as
    // large as the monitor.
    if (gemeldet_ != WindowState::FullScreen)
        Wechsle(WindowState::FullScreen, FensterAenderungsArt::Vollbild);
}

void WindowsFenster::VerlasseVollbild(WindowState ziel) {
    if (!IstVollbild())
        return;
    const bool sichtbar = IsWindowVisible(hwnd_);
    SetWindowLongPtrW(hwnd_, GWL_STYLE, GetWindowLongPtrW(hwnd_, GWL_STYLE) | WS_OVERLAPPEDWINDOW);
    WINDOWPLACEMENT lage{};
    // The placement is set again with a fitting command: a hidden window stays hidden, Maximized
    // maximizes and a minimized one is restored. If the goal is Minimized, SetzeZustand sees to it
    // afterwards.
    GetWindowPlacement(hwnd_, lage);
    if (!sichtbar)
        lage.showCmd = SW_HIDE;
    else if (ziel == WindowState::Maximized)
        lage.showCmd = SW_SHOWMAXIMIZED;
    else if (lage.showCmd == SW_SHOWMINIMIZED)
        lage.showCmd = SW_RESTORE;
    SetWindowPlacement(hwnd_, lage);
    if (!sichtbar && gemeldet_ == WindowState::FullScreen) // nothing else says so
        Wechsle(WindowState::Normal, FensterAenderungsArt::Wiederhergestellt);
}

// Moves both fields together, so a state that the user chose is also the one that the next Zeige
// asks for. They change before the report, so handlers see the new state.
void WindowsFenster::Wechsle(WindowState zustand, FensterAenderungsArt art) {
    gemeldet_ = gewuenscht_ = zustand;
    Melde(art);
}

void WindowsFenster::Melde(FensterAenderungsArt art) { Geaendert({art, groesse_, skalierung_}); }

// Painting ------------------------------------------------------------------------------

void WindowsFenster::FordereBildAn() {
    PruefeThread();
    // A frame asked for now makes the delayed one needless. As the timer's tick ends here too, it
    // fires once for each start.
    if (wecker_)
        wecker_->Stop();
    // Several requests before the next paint make a single frame.
    if (bildAngefordert_ || !hwnd_)
        return;
    // Set before the call, in case the paint message comes within it.
    bildAngefordert_ = true;
    RedrawWindow(hwnd_);
}

void WindowsFenster::FordereBildAnIn(int64_t ms) {
    if (!hwnd_)
        return;
    if (!wecker_) {
        wecker_ = Neu<DispatcherTimer>();
        wecker_->Tick += {this, &WindowsFenster::BeiWecker};
    }
    // A negative delay counts as none.
    wecker_->SetInterval(std::chrono::milliseconds(std::max<int64_t>(ms, 0)));
    wecker_->Start();
}

void WindowsFenster::ZeigeBereiche(std::span<const PixelRechteck> bereiche,
                                   const Ref<PixelFlaeche>& flaeche) {
    if (!flaeche)
        throw ArgumentNullException(u"flaeche");
    PruefeThread();
    // Kept even when the window is gone or no area is given; Male restores lost areas from it.
    flaeche_ = flaeche;
    if (!hwnd_)
        return;
    HDC dc = GetDC(hwnd_);
    for (const PixelRechteck& bereich : bereiche) {
        Blitte(dc, *flaeche_, bereich);
        // An area that covers all that was lost spares Male the second copy. One that covers just
        // a part leaves it as it was.
        if (bereich.Enthaelt(fehlt_))
            fehlt_ = {};
    }
    ReleaseDC(dc);
}

void WindowsFenster::Male(int64_t zeit) {
    PAINTSTRUCT paint{};
    // Kept apart, because a handler may close the window during the frame and clear hwnd_, while
    // EndPaint still needs the handle.
    HWND hwnd = hwnd_;
    HDC dc = BeginPaint(hwnd, paint);
    const RECT& r = paint.rcPaint;
    // Noted before the frame, so that ZeigeBereiche can strike it out if it is called meanwhile.
    fehlt_ = {r.left, r.top, r.right - r.left, r.bottom - r.top};
    Endlich(
        [&] {
            // Cleared before the frame: a request made during it stays and is seen below.
            if (std::exchange(bildAngefordert_, false))
                BildTakt(zeit);
            if (bildAngefordert_) // something moves: go on with the display's next tick
                DwmFlush();
            if (flaeche_ && hwnd_)
                Blitte(dc, *flaeche_, fehlt_);
        },
        [&] { EndPaint(hwnd); });
}

void WindowsFenster::Blitte(HDC dc, const PixelFlaeche& flaeche, PixelRechteck bereich) {
    // A window may have outgrown its last surface. Of 40 rows from row 990 on, a surface with 1000
    // rows gives only 10.
    bereich = bereich.Schnitt(flaeche.Gesamt());
    // Copying starts at the surface's row for the upper edge; the negative height says that the
    // rows run from top to bottom.
    if (!bereich.IstLeer())
        SetDIBitsToDevice(dc, bereich.X, bereich.Y, bereich.Breite, bereich.Hoehe, bereich.X,
                          flaeche.Zeile(bereich.Y), {flaeche.Breite(), -bereich.Hoehe});
}

} // namespace Tervan::UI::Hosts::Windows
