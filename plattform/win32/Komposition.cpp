// Keys on their way through the desktop's input method, and what it makes of them.

#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

/// Only one window has the keys; the one that writes last decides.
void Anzeige::SchalteKomposition(HWND hwnd, bool an) {
    if (an == (schreibt_ == hwnd))
        return;
    if (methode_)
        methode_->Schalte(false);
    if (an && (!methode_ || !methode_->Laeuft()))
        methode_ = Eingabemethode::Suche();
    if (std::exchange(komponiert_, false))
        eingaben_.push_back({{schreibt_, WM_IME_ENDCOMPOSITION, 0, 0}, umschalter_, {}});
    schreibt_ = an ? hwnd : nullptr;
    if (methode_ && an)
        methode_->Schalte(true);
}

void Anzeige::SetzeKompositionsort(HWND hwnd, RECT ort) {
    const Fenster* f = Finde(hwnd);
    if (!methode_ || !f || schreibt_ != hwnd)
        return;
    ort = {ort.left + f->Flaeche.left, ort.top + f->Flaeche.top, ort.right + f->Flaeche.left,
           ort.bottom + f->Flaeche.top};
    if (ort != std::exchange(kompositionsort_, ort))
        methode_->SetzeCaret(ort);
}

bool Anzeige::NimmtMethode(const xcb_key_press_event_t& e, bool gedrueckt) {
    if (!methode_ || schreibt_ != AlsHwnd(e.event))
        return false;
    const bool genommen =
        methode_->Nimm({tastatur_->Zeichen(e.detail, e.state), e.detail, e.state, gedrueckt, e.time});
    LiesMethode(); // what it says of this key comes before the next one
    return genommen;
}

void Anzeige::LiesMethode() {
    if (!methode_ || !methode_->Laeuft())
        return;
    for (auto& meldung : methode_->NimmMeldungen()) {
        auto reihe = [&](uint32_t message, intptr_t lParam) {
            eingaben_.push_back({{schreibt_, message, uintptr_t(meldung.Cursor), lParam},
                                 umschalter_,
                                 std::move(meldung.Inhalt)});
        };
        switch (meldung.Art) {
        case Eingabemethode::Meldung::Text:
            komponiert_ = false;
            reihe(WM_IME_COMPOSITION, GCS_RESULTSTR);
            break;
        case Eingabemethode::Meldung::Entwurf:
            if (!meldung.Inhalt.empty() && (komponiert_ = true))
                reihe(WM_IME_COMPOSITION, GCS_COMPSTR);
            else if (std::exchange(komponiert_, false))
                reihe(WM_IME_ENDCOMPOSITION, 0);
            break;
        case Eingabemethode::Meldung::Taste:
            if (const auto& taste = meldung.Anschlag;
                taste.Code || (meldung.Anschlag.Code = tastatur_->Code(taste.Zeichen)))
                ReiheTaste(schreibt_, taste.Code, uint16_t(taste.Zustand), taste.Gedrueckt);
            break;
        }
    }
}

void ImmAssociateContextEx(HWND hwnd, uint32_t art) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->SchalteKomposition(hwnd, art == IACE_DEFAULT);
}

void ImmSetCandidateWindow(HWND hwnd, const CANDIDATEFORM& form) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->SetzeKompositionsort(hwnd, form.rcArea);
}

std::u16string ImmGetCompositionStringW() {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Kompositionstext() : std::u16string();
}

} // namespace Tervan::Win32
