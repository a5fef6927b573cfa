/*
 * Turns display events, input and posted messages into the single stream that the program's loop
 * reads. Nimm looks for posted messages first, then for input, then works through events from the
 * display, and offers a paint when these are used up or a picture is overdue. Stelle adds messages
 * under schloss_ and wakes the loop, while Warte sleeps until one of the sources has something.
 */
#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

namespace {
thread_local uint32_t letzterFehler = 0;
auto& quellen = *new std::vector<Quelle*>; // outlives the display, which closes at the end of the program
} // namespace

Quelle::Quelle() { quellen.push_back(this); }

Quelle::~Quelle() { std::erase(quellen, this); }

uint32_t GetLastError() { return letzterFehler; }

void SetLastError(uint32_t fehler) { letzterFehler = fehler; }

bool Anzeige::Nimm(MSG& msg) {
    while (!IstBildFaellig()) {
        if (NimmGestellte(msg))
            return true;
        if (eingaben_.IstLeer())
            komposition_->Lies();
        if (eingaben_.Nimm(msg)) {
            eingabeSeither_ = true;
            // The window may set its cursor before it sees the input itself. While the mouse is
            // captured, a movement leaves the cursor as it is; a pen asks for it each time.
            if ((msg.message == WM_MOUSEMOVE && !fang_) ||
                eingaben_.Zeiger().pointerInfo.pointerType == PT_PEN)
                Sende(msg.hwnd, WM_SETCURSOR, 0, HTCLIENT | intptr_t(msg.message) << 16);
            return true;
        }
        Ereignis ereignis = NimmEreignis();
        if (!ereignis)
            break;
        Verarbeite(*ereignis);
    }
    if (std::exchange(beendet_, false)) {
        msg = {nullptr, WM_QUIT, 0, 0};
        return true;
    }
    HWND hwnd = NaechstesZuMalen();
    if (!hwnd)
        return false;
    zuletztGemalt_ = hwnd;
    msg = {hwnd, WM_PAINT, 0, 0};
    return true;
}

bool Anzeige::NimmGestellte(MSG& msg) {
    for (;;) {
        {
            std::lock_guard sperre(schloss_);
            if (gestellt_.empty())
                return false;
            msg = gestellt_.front();
            gestellt_.pop_front();
        }
        // A message without a window carries a decision about a key, as EntscheideTaste posts it:
        // the number in wParam, the answer in lParam. It is handled here, after the lock is
        // released, and the program never sees it.
        if (msg.hwnd)
            return true;
        schleuse_->Entscheide(uint32_t(msg.wParam), msg.lParam != 0);
    }
}

// A mouse that never rests would otherwise keep slow programs from ever showing what it does.
bool Anzeige::IstBildFaellig() {
    constexpr int64_t Geduld = 16;
    return eingabeSeither_ && JetztMs() >= letztesBild_ + Geduld && NaechstesZuMalen();
}

// In turns: a window that is always being animated leaves the others their paints.
HWND Anzeige::NaechstesZuMalen() {
    if (xcb_connection_has_error(verbindung_))
        return nullptr;
    auto wartet = [](const auto& eintrag) {
        const Fenster& f = *eintrag.second;
        return f.IstZuSehen() && (f.BildAngefordert || Breite(f.Schaden) > 0);
    };
    // The search starts behind the window painted last and then wraps round. With windows 1, 2 and
    // 3 and 2 painted last, the order is 3, 1, 2.
    auto naechstes = fenster_.upper_bound(zuletztGemalt_);
    auto ort = std::find_if(naechstes, fenster_.end(), wartet);
    if (ort == fenster_.end())
        ort = std::find_if(fenster_.begin(), naechstes, wartet);
    // If the second search finds nothing, it returns its own end, which may be a window that isn't
    // waiting. Therefore the result is tested again.
    return ort != fenster_.end() && wartet(*ort) ? ort->first : nullptr;
}

bool Anzeige::Stelle(const MSG& msg) {
    {
        // Search and insertion share one lock, so the window can't vanish between them for anyone
        // who removes it under the same lock.
        std::lock_guard sperre(schloss_);
        if (msg.hwnd && !Finde(msg.hwnd))
            return false;
        gestellt_.push_back(msg);
    }
    wecker_.Setze();
    return true;
}

uint32_t Anzeige::Warte(Warteereignis& griff, int64_t hoechstens) {
    for (const int64_t ende = JetztMs() + hoechstens;;) {
        Spuele();
        // Reading one source may remove itself or others from the list. Going backwards and
        // testing the index each time keeps the access within bounds.
        for (size_t i = quellen.size(); i-- > 0;)
            if (i < quellen.size()) // one may end others
                quellen[i]->Lies();
        bool gestellt = (std::lock_guard(schloss_), !gestellt_.empty());
        // Events that xcb has already read no longer show on its descriptor, so all queues must be
        // looked at before sleeping.
        if (gestellt || beendet_ || !eingaben_.IstLeer() || LiegtEreignisVor() || NaechstesZuMalen())
            return 0;
        if (xcb_connection_has_error(verbindung_)) {
            SetLastError(ERROR_REQUIRES_INTERACTIVE_WINDOWSTATION);
            return WAIT_FAILED;
        }
        const int64_t rest = hoechstens == Endlos ? Endlos : std::max<int64_t>(ende - JetztMs(), 0);
        // Running out of time returns 0 as well, just like a message or the signalled handle. Only
        // a broken connection gives another result.
        if (rest == 0)
            return 0;
        std::vector<int> deskriptoren{griff.Deskriptor(), wecker_.Deskriptor(),
                                      xcb_get_file_descriptor(verbindung_)};
        for (const Quelle* quelle : quellen)
            deskriptoren.push_back(quelle->Deskriptor());
        WarteAufEinen(deskriptoren, rest);
        wecker_.Warte(0);
        if (griff.Warte(0))
            return 0;
    }
}

bool PeekMessageW(MSG& msg) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige && anzeige->Nimm(msg);
}

void TranslateMessage(const MSG& msg) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Eingaben().Uebersetze(msg);
}

intptr_t DispatchMessageW(const MSG& msg) {
    return Anzeige::Hier()->Sende(msg.hwnd, msg.message, msg.wParam, msg.lParam);
}

bool PostMessageW(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige && anzeige->Stelle({hwnd, message, wParam, lParam});
}

void PostQuitMessage() {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Beende();
}

uint32_t MsgWaitForMultipleObjectsEx(Warteereignis& griff, uint32_t hoechstens) {
    const int64_t dauer = hoechstens == INFINITE ? Endlos : int64_t(hoechstens);
    if (Anzeige* anzeige = Anzeige::Hier())
        return anzeige->Warte(griff, dauer);
    griff.Warte(dauer);
    return 0;
}

int16_t GetKeyState(int taste) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Eingaben().Tastenzustand(taste) : int16_t(0);
}

} // namespace Tervan::Win32
