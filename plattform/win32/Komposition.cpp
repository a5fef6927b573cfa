/*
 * Leads the keys of the writing window through an input method and passes the results on to the
 * Abnehmer. Schalte chooses the window and, if no method runs, has one looked for in the
 * background; BeendeSuche puts it to use. Nimm offers it each key, and Lies fetches its answers,
 * both after a key and when the descriptor reports something.
 */
#include "plattform/win32/Komposition.h"

#include "basis/aufgaben/Hintergrund.h"
#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

void Komposition::Schalte(HWND hwnd, bool an) {
    // Switching off a window that is not the one writing has no effect, so a late farewell can't
    // take the keys from its successor.
    if (an == (schreibt_ == hwnd))
        return;
    if (methode_)
        methode_->Schalte(false);
    if (an && !Laeuft())
        Suche();
    // The draft belongs to the window before, so it must be ended while schreibt_ still names that
    // one.
    if (std::exchange(komponiert_, false))
        abnehmer_.Nachricht({schreibt_, WM_IME_ENDCOMPOSITION, 0, 0}, {});
    schreibt_ = an ? hwnd : nullptr;
    if (methode_ && an)
        methode_->Schalte(true);
}

void Komposition::Suche() {
    methode_.reset();
    // A second search never runs beside the first; it is noted, and begins only if the first finds
    // nothing.
    nochmals_ = suche_ != nullptr;
    if (suche_)
        return;
    gesuchtSeit_ = JetztMs();
    BeginneSuche();
}

/// The services of the desktop may hang.
void Komposition::BeginneSuche() {
    suche_ = std::make_shared<Suchlauf>();
    // The task shares ownership of the Suchlauf. Fund is written before Fertig is set, and is read
    // only after that.
    ImHintergrund([suche = suche_] {
        suche->Fund = Eingabemethode::Suche();
        suche->Fertig.Setze();
    });
}

/// However late it is found, it gets the field that is being written in.
void Komposition::BeendeSuche() {
    methode_ = std::move(std::exchange(suche_, nullptr)->Fund);
    if (!methode_ && std::exchange(nochmals_, false))
        BeginneSuche();
    if (!methode_ || !schreibt_)
        return;
    methode_->Schalte(true);
    methode_->SetzeCaret(ort_);
}

void Komposition::SetzeOrt(HWND hwnd, const RECT& ort) {
    // The place is stored even without a method, so that BeendeSuche can hand it over later.
    if (schreibt_ == hwnd && ort != std::exchange(ort_, ort) && methode_)
        methode_->SetzeCaret(ort);
}

bool Komposition::Nimm(const xcb_key_press_event_t& e, bool gedrueckt) {
    constexpr int64_t Geduld = 500; // of who types as soon as the field is there
    if (schreibt_ != AlsHwnd(e.event))
        return false;
    // A key 200 ms after the start waits up to 300 ms more, one after 700 ms not at all. A
    // repeated search keeps the old starting time, so the loop can't extend the patience.
    while (suche_ && suche_->Fertig.Warte(std::max<int64_t>(gesuchtSeit_ + Geduld - JetztMs(), 0)))
        BeendeSuche();
    if (!methode_)
        return false;
    const bool genommen =
        methode_->Nimm({tastatur_.Zeichen(e.detail, e.state), e.detail, e.state, gedrueckt, e.time});
    Lies(); // what it says of this key comes before the next one
    return genommen;
}

void Komposition::Lies() {
    if (suche_ && suche_->Fertig.Warte(0))
        BeendeSuche();
    for (auto& meldung : Laeuft() ? methode_->NimmMeldungen() : std::vector<Eingabemethode::Meldung>()) {
        auto melde = [&](uint32_t message, intptr_t lParam) {
            abnehmer_.Nachricht({schreibt_, message, uintptr_t(meldung.Cursor), lParam},
                                std::move(meldung.Inhalt));
        };
        switch (meldung.Art) {
        case Eingabemethode::Meldung::Text:
            komponiert_ = false;
            melde(WM_IME_COMPOSITION, GCS_RESULTSTR);
            break;
        case Eingabemethode::Meldung::Entwurf:
            // The assignment is meant: a draft with text opens the composition, an empty one ends
            // it if it was open.
            if (!meldung.Inhalt.empty() && (komponiert_ = true))
                melde(WM_IME_COMPOSITION, GCS_COMPSTR);
            else if (std::exchange(komponiert_, false))
                melde(WM_IME_ENDCOMPOSITION, 0);
            break;
        case Eingabemethode::Meldung::Taste:
            // A key that comes with a character only gets its code from the keyboard; without one
            // it is dropped.
            if (auto& taste = meldung.Anschlag; taste.Code || (taste.Code = tastatur_.Code(taste.Zeichen)))
                abnehmer_.Taste(schreibt_, taste);
            break;
        }
    }
    if (!Laeuft() && std::exchange(komponiert_, false)) // nobody is left to finish the draft
        abnehmer_.Nachricht({schreibt_, WM_IME_ENDCOMPOSITION, 0, 0}, {});
}

// The calls -----------------------------------------------------------------------------

void ImmAssociateContextEx(HWND hwnd, uint32_t art) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Komposition().Schalte(hwnd, art == IACE_DEFAULT);
}

void ImmSetCandidateWindow(HWND hwnd, const CANDIDATEFORM& form) {
    Anzeige* anzeige = Anzeige::Hier();
    const Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    if (!f)
        return;
    // The area counts from the window's inner corner: a left of 10 in one at 300 becomes 310.
    const RECT &r = form.rcArea, &innen = f->Flaeche;
    anzeige->Komposition().SetzeOrt(
        hwnd, {r.left + innen.left, r.top + innen.top, r.right + innen.left, r.bottom + innen.top});
}

std::u16string ImmGetCompositionStringW() {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Eingaben().Text() : std::u16string();
}

} // namespace Tervan::Win32
