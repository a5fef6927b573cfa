// What assistive programs hear of windows and keys. Keys are theirs first: they have commands of their own,
// and know by the key why a caret has moved.

#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

namespace {
Begleiter* begleiter = nullptr;
}

void SetzeBegleiter(Begleiter* neuer) {
    begleiter = neuer;
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->GibTastenFrei();
}

void EntscheideTaste(uint32_t nummer, bool vergeben) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Stelle({nullptr, 0, nummer, vergeben});
}

void Anzeige::MeldeBegleiter(HWND hwnd, Begleiter::Vorgang was) {
    if (begleiter)
        begleiter->BeiFenster(hwnd, was);
}

/// Hands the keys out until there is one that somebody else may want.
void Anzeige::FrageBegleiter() {
    while (!gepruefte_.empty()) {
        const auto [e, gedrueckt] = gepruefte_.front();
        if (begleiter && begleiter->PruefeTaste({++tastennummer_, tastatur_->Zeichen(e.detail, e.state),
                                                 e.detail, e.state, e.time, gedrueckt}))
            return;
        gepruefte_.pop_front();
        VerteileTaste(e, gedrueckt);
    }
}

void Anzeige::NimmEntscheidung(uint32_t nummer, bool vergeben) {
    if (gepruefte_.empty() || nummer != tastennummer_)
        return; // it comes too late
    const auto [e, gedrueckt] = gepruefte_.front();
    gepruefte_.pop_front();
    if (!vergeben)
        VerteileTaste(e, gedrueckt);
    FrageBegleiter();
}

void Anzeige::GibTastenFrei() {
    for (const auto& [e, gedrueckt] : std::exchange(gepruefte_, {}))
        VerteileTaste(e, gedrueckt);
}

} // namespace Tervan::Win32
