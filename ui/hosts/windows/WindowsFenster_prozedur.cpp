// What the messages of the system mean for a window.

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Uhr.h"
#include "ui/hosts/windows/Uebersetzer.h"
#include "ui/hosts/windows/WindowsFenster.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Win32;
using Eingabe::EingabeArt;
using Eingabe::EingabeEreignis;
using Eingabe::ModifierKeys;

// Finds the object in the user data of the window and lets Behandle answer. DefWindowProcW steps
// in when there is no object, when Behandle has no answer and after an exception.
intptr_t WindowsFenster::Fensterprozedur(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam) {
    try {
        // The object arrives here as the last argument of CreateWindowExW. Messages that come even
        // earlier find null in the user data and get the system's answer.
        if (message == WM_NCCREATE) {
            void* ich = reinterpret_cast<CREATESTRUCTW*>(lParam)->lpCreateParams;
            SetWindowLongPtrW(hwnd, GWLP_USERDATA, reinterpret_cast<intptr_t>(ich));
            static_cast<WindowsFenster*>(ich)->hwnd_ = hwnd; // messages come before CreateWindowExW returns
        }
        // Held until the message is done: closing ends the window in the middle of it.
        Ref<WindowsFenster> fenster(
            reinterpret_cast<WindowsFenster*>(GetWindowLongPtrW(hwnd, GWLP_USERDATA)));
        if (fenster)
            if (std::optional<intptr_t> antwort = fenster->Behandle(message, wParam, lParam))
                return *antwort;
    } catch (...) {
        MerkeAusnahme(std::current_exception());
    }
    return DefWindowProcW(hwnd, message, wParam, lParam);
}

// An empty answer means that DefWindowProcW acts as well, after the window has done its part; a
// value ends the message here.
std::optional<intptr_t> WindowsFenster::Behandle(uint32_t message, uintptr_t wParam, intptr_t lParam) {
    const int64_t zeit = JetztMs();
    switch (message) {
    case WM_DESTROY:
        Schliesse();
        return {};
    case WM_MOVE:
        Melde(FensterAenderungsArt::Lage);
        return {};
    case WM_SIZE:
        VerarbeiteGroesse(wParam, lParam);
        return 0;
    case WM_SETFOCUS:
        Melde(FensterAenderungsArt::Aktiviert);
        return {};
    case WM_KILLFOCUS:
        // Forgets the held keys: one that is still down when the keyboard comes back doesn't count
        // until it is pressed anew.
        tasten_.reset();
        Melde(FensterAenderungsArt::Deaktiviert);
        return {};
    case WM_PAINT:
        Male(zeit);
        return 0;
    case WM_CLOSE:
        VerarbeiteSchliessen();
        return 0;
    case WM_SETTINGCHANGE:
        SystemGeaendert();
        return {};
    case WM_DPICHANGED:
        // The low word of wParam is the new resolution: 0x00900090 gives 144.
        VerarbeiteAufloesung(uint16_t(wParam), *reinterpret_cast<const RECT*>(lParam));
        return 0;
    case WM_SETCURSOR:
        SetCursor(zeiger_.Aktueller());
        // Says that the pointer is set; otherwise DefWindowProcW would go on to choose one.
        return 1;
    case WM_GETOBJECT:
        // Zero, from a missing bridge or as its answer, leaves the request to the system.
        if (const intptr_t antwort = barriere_ ? barriere_->Antworte(wParam, lParam) : 0)
            return antwort;
        return {};
    case WM_KEYDOWN:
        // Escape first ends a running choice of a colour and is then used up. If there was nothing
        // to end, it goes on like other keys.
        if (wParam == VK_ESCAPE && pipette_ && pipette_->Abbrechen())
            return 0;
        [[fallthrough]];
    case WM_KEYUP:
        if (GehoertHierher(lParam))
            Eingabe(*Uebersetzer::Tastatur(message, wParam, lParam, Modifikatoren(), zeit));
        return 0;
    case WM_CHAR:
        if (GehoertHierher(lParam))
            VerarbeiteZeichen(char16_t(wParam), zeit);
        return 0;
    case WM_IME_COMPOSITION:
    case WM_IME_ENDCOMPOSITION:
        VerarbeiteKomposition(message, wParam, lParam, zeit);
        return 0;
    case WM_MOUSEMOVE:
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
    case WM_MBUTTONDOWN:
    case WM_MBUTTONUP:
    case WM_XBUTTONDOWN:
    case WM_XBUTTONUP:
    case WM_MOUSELEAVE:
        VerarbeiteMaus(message, wParam, lParam, zeit);
        return 0;
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL:
        VerarbeiteRad(message, wParam, lParam, zeit);
        return 0;
    case WM_POINTERDOWN:
    case WM_POINTERUPDATE:
    case WM_POINTERUP:
    case WM_POINTERLEAVE:
        // Without data about the pointer the system's own handling applies, which makes mouse
        // messages of it.
        if (VerarbeiteZeiger(message, uint16_t(wParam), zeit))
            return 0;
        return {};
    case ZieheHinaus:
        FuehreZiehenHinausAus();
        return 0;
    case WM_CAPTURECHANGED:
        VerarbeiteFangverlust(zeit);
        return {};
    default:
        return {};
    }
}

void WindowsFenster::VerarbeiteGroesse(uintptr_t art, intptr_t lParam) {
    const WindowState vorher = gemeldet_;
    if (art == SIZE_MINIMIZED) { // keeps its size for when it comes back
        // A repeated message about the same state isn't reported again.
        if (vorher == WindowState::Minimized)
            return;
        gemeldet_ = gewuenscht_ = WindowState::Minimized;
        return Melde(FensterAenderungsArt::Minimiert);
    }
    // Stored before the report, which carries the size along.
    groesse_ = Uebersetzer::GroesseAusWmSize(lParam, skalierung_);
    // The message has no kind of its own for full screen, so the style is asked first.
    const WindowState neu = IstVollbild()           ? WindowState::FullScreen
                            : art == SIZE_MAXIMIZED ? WindowState::Maximized
                                                    : WindowState::Normal;
    // In the same state only the size has changed. With a new state, one report tells of both.
    if (neu == vorher)
        return Melde(FensterAenderungsArt::Groesse);
    Wechsle(neu, neu == WindowState::FullScreen  ? FensterAenderungsArt::Vollbild
                 : neu == WindowState::Maximized ? FensterAenderungsArt::Maximiert
                                                 : FensterAenderungsArt::Wiederhergestellt);
}

/// First tells of the new scale, still with the old size; the place that the system suggests brings the new
/// one.
void WindowsFenster::VerarbeiteAufloesung(uint32_t dpi, const RECT& vorschlag) {
    SetzeSkalierung(dpi);
    Endlich([&] { Melde(FensterAenderungsArt::Skalierung); },
            [&] {
                const auto& [links, oben, rechts, unten] = vorschlag;
                // The suggestion holds edges, while SetWindowPos wants a width and a height: from
                // 100 to 900 makes 800. The size message that follows updates groesse_.
                SetWindowPos(hwnd_, links, oben, rechts - links, unten - oben, SWP_NOZORDER | SWP_NOACTIVATE);
            });
}

void WindowsFenster::VerarbeiteSchliessen() {
    CancelEventArgs anfrage;
    Endlich([&] { SchliessenAngefragt(anfrage); },
            [&] {
                // Asked only after the handlers have run, since any of them may set Cancel and
                // keep the window.
                if (!anfrage.Cancel)
                    Dispose();
            });
}

// Input ---------------------------------------------------------------------------------

ModifierKeys WindowsFenster::Modifikatoren() {
    ModifierKeys unten = ModifierKeys::None;
    // GetKeyState has the top bit set for a held key, so the value is negative; a lock that is
    // merely switched on gives 1. Both Windows keys stand for the same modifier.
    for (auto [taste, m] : {std::pair(VK_SHIFT, ModifierKeys::Shift),
                            {VK_CONTROL, ModifierKeys::Control},
                            {VK_MENU, ModifierKeys::Alt},
                            {VK_LWIN, ModifierKeys::Windows},
                            {VK_RWIN, ModifierKeys::Windows}})
        if (GetKeyState(taste) < 0)
            unten = unten | m;
    return unten;
}

/// A key that was already held when the window got the keyboard means the window before: held a little too
/// long, Enter would confirm the question that it has just opened.
bool WindowsFenster::GehoertHierher(intptr_t lParam) {
    // The system sets this bit when the key was already down before the message, thus for repeats
    // and for releases.
    constexpr intptr_t SchonUnten = 1 << 30;
    // Eight bits of scan code and the extended bit make 512 values, as many as tasten_ holds. The
    // right Control key, scan code 0x1D and extended, becomes 0x11D.
    const auto taste = size_t(lParam >> 16 & 0x1FF); // with the bit that tells right keys from left ones
    // Only a fresh press claims the key; repeats and releases are looked up. WM_CHAR carries the
    // lParam of its key, so characters of a foreign key drop out too.
    if (!(lParam & SchonUnten))
        tasten_.set(taste);
    return tasten_[taste];
}

void WindowsFenster::VerarbeiteMaus(uint32_t message, uintptr_t wParam, intptr_t lParam, int64_t zeit) {
    // The system's tracking ends with each WM_MOUSELEAVE and has to be asked for again with the
    // next mouse message. If that fails, the flag stays false and the following message tries
    // anew.
    if (message == WM_MOUSELEAVE)
        mausVerfolgt_ = false;
    else if (!mausVerfolgt_)
        mausVerfolgt_ = TrackMouseEvent(hwnd_);
    const EingabeEreignis e = *Uebersetzer::Maus(message, wParam, lParam, skalierung_, Modifikatoren(), zeit);
    // Remembered for VerarbeiteFangverlust, whose message brings no place.
    mausort_ = e.Position;
    // With the capture, moves and the release still arrive when the pointer is dragged out of the
    // window. It lasts until no button is down: with left and right held, letting go of the left
    // one keeps it.
    if (e.Art == EingabeArt::ZeigerGedrueckt) {
        tasteGefangen_ = true;
        SetCapture(hwnd_);
    } else if (e.Art == EingabeArt::ZeigerLosgelassen && e.Tasten == Eingabe::ZeigerTasten::Keine &&
               std::exchange(tasteGefangen_, false)) { // cleared first: this is no loss of the capture
        ReleaseCapture();
    }
    Eingabe(e);
}

bool WindowsFenster::VerarbeiteZeiger(uint32_t message, uint32_t id, int64_t zeit) {
    POINTER_INFO info{};
    if (!GetPointerInfo(id, info))
        return false;
    // The system gives the place on the screen; events need it within the client area.
    POINT ort = info.ptPixelLocation;
    ScreenToClient(hwnd_, ort);
    POINTER_PEN_INFO stift{};
    GetPointerPenInfo(id, stift); // fingers have no pressure to tell
    const float druck = Uebersetzer::Stiftdruck(stift.penMask, stift.pressure,
                                                (info.pointerFlags & POINTER_FLAG_INCONTACT) != 0);
    Eingabe(*Uebersetzer::Zeiger(message, info, {double(ort.x), double(ort.y)}, skalierung_, Modifikatoren(),
                                 zeit, druck));
    return true;
}

void WindowsFenster::VerarbeiteRad(uint32_t message, uintptr_t wParam, intptr_t lParam, int64_t zeit) {
    // Unlike moves and buttons, the wheel messages carry a place on the screen.
    const Media::Point schirm = Uebersetzer::LageAusLParam(lParam);
    POINT ort{int32_t(schirm.X), int32_t(schirm.Y)};
    ScreenToClient(hwnd_, ort);
    Eingabe(*Uebersetzer::Rad(message, wParam, {double(ort.x), double(ort.y)}, skalierung_, Modifikatoren(),
                              zeit));
}

void WindowsFenster::VerarbeiteZeichen(char16_t einheit, int64_t zeit) {
    char32_t zeichen[2];
    // WM_CHAR brings UTF-16 units, so a character above U+FFFF takes two messages. The buffer
    // lives in the window to join them, and one call yields at most two characters.
    const int anzahl = zeichen_.Nimm(einheit, zeichen[0], zeichen[1]);
    for (int i = 0; i < anzahl; i++)
        Eingabe(EingabeEreignis::Text(zeichen[i], Modifikatoren(), zeit));
}

void WindowsFenster::VerarbeiteKomposition(uint32_t message, uintptr_t wParam, intptr_t lParam,
                                           int64_t zeit) {
    const std::u16string text = message == WM_IME_COMPOSITION ? ImmGetCompositionStringW() : u"";
    // GCS_COMPSTR alone means that the text is still being composed. Any other combination, such
    // as one with a result, ends the composition below.
    if (message == WM_IME_COMPOSITION && lParam == GCS_COMPSTR) {
        // The beginning is reported once, ahead of the first change.
        if (!std::exchange(komponiert_, true))
            Eingabe(EingabeEreignis::Komposition(EingabeArt::KompositionBeginn, {}, -1, zeit));
        Eingabe(EingabeEreignis::Komposition(EingabeArt::KompositionAenderung, text, int32_t(wParam), zeit));
    } else if (std::exchange(komponiert_, false) || !text.empty()) {
        // An empty text ends a composition without a result. When a result has already ended it,
        // the WM_IME_ENDCOMPOSITION after it finds the flag cleared and no text, and reports
        // nothing more.
        Eingabe(EingabeEreignis::Komposition(EingabeArt::KompositionEnde, text, -1, zeit));
    }
}

// Also runs after the window's own ReleaseCapture, but VerarbeiteMaus has cleared the flag by
// then. Only a capture lost with a button still held cancels the pointer, at its last known place.
void WindowsFenster::VerarbeiteFangverlust(int64_t zeit) {
    if (std::exchange(tasteGefangen_, false))
        Eingabe(EingabeEreignis::Zeiger(EingabeArt::ZeigerAbgebrochen, 1, Eingabe::ZeigerArt::Maus, mausort_,
                                        Eingabe::ZeigerTasten::Keine, Eingabe::ZeigerTasten::Keine,
                                        Modifikatoren(), zeit));
}

} // namespace Tervan::UI::Hosts::Windows
