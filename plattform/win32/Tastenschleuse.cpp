/*
 * Keys queue up behind the one that the Begleiter is deciding about, so they keep their order even
 * when nobody wants the later ones. Oeffne stops at a key that is in question; Entscheide with its
 * number removes it, hands it on unless it was claimed, and lets Oeffne continue. Without a
 * Begleiter the keys pass straight through.
 */
#include "plattform/win32/Tastenschleuse.h"

#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

void Tastenschleuse::Melde(HWND hwnd, Begleiter::Vorgang was) {
    if (begleiter_)
        begleiter_->BeiFenster(hwnd, was);
}

void Tastenschleuse::Nimm(const xcb_key_press_event_t& e, bool gedrueckt) {
    wartende_.push_back({e, gedrueckt});
    // If others wait already, the first may be in question; asking again would raise its number,
    // and the decision under way would no longer match.
    if (wartende_.size() == 1)
        Oeffne();
}

/// Hands the keys out until there is one that somebody else may want.
void Tastenschleuse::Oeffne() {
    while (!wartende_.empty()) {
        const auto [e, gedrueckt] = wartende_.front();
        if (begleiter_ && begleiter_->PruefeTaste({++nummer_, tastatur_.Zeichen(e.detail, e.state), e.detail,
                                                   e.state, e.time, gedrueckt}))
            return;
        wartende_.pop_front();
        verteile_(e, gedrueckt);
    }
}

void Tastenschleuse::Entscheide(uint32_t nummer, bool vergeben) {
    if (wartende_.empty() || nummer != nummer_)
        return; // it comes too late
    const auto [e, gedrueckt] = wartende_.front();
    wartende_.pop_front();
    if (!vergeben)
        verteile_(e, gedrueckt);
    Oeffne();
}

void Tastenschleuse::GibFrei() {
    // The queue is emptied before the first key goes out, so a late decision finds nothing to act
    // on.
    for (const auto& [e, gedrueckt] : std::exchange(wartende_, {}))
        verteile_(e, gedrueckt);
}

// The calls -----------------------------------------------------------------------------

void SetzeBegleiter(Begleiter* begleiter) {
    Tastenschleuse::Setze(begleiter);
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Schleuse().GibFrei();
}

void EntscheideTaste(uint32_t nummer, bool vergeben) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Stelle({nullptr, 0, nummer, vergeben});
}

} // namespace Tervan::Win32
