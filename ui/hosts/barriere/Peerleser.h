#pragma once

#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/barriere/BarriereKnoten.h"
#include "ui/media/Matrix.h"

#include <unordered_set>

namespace Tervan::UI::Hosts {

/// Turns the answers of peers into nodes. Peers belong to the controls and may
/// fail; then only that answer is missing. A peer that fails in one reading after
/// the other is reported once.
class Peerleser {
public:
    using AutomationPeer = Automation::Peers::AutomationPeer;

    /// One answer, or `ersatz` when the peer fails and the application takes the failure.
    template <typename T, typename F>
    T Sicher(const AutomationPeer& peer, T ersatz, F&& lies) {
        try {
            return lies();
        } catch (...) {
            NimmFehler(peer);
            return ersatz;
        }
    }
    /// The same with what the data of the element say: `Sicher(peer, &AutomationDaten::Name, …)`.
    template <typename T, typename F>
    std::decay_t<T> Sicher(const AutomationPeer& peer, T (Automation::AutomationDaten::*ersatz)() const,
                           F&& lies) {
        try {
            return lies();
        } catch (...) {
            NimmFehler(peer);
            return (std::as_const(peer.Owner()).Automation().*ersatz)();
        }
    }

    Automation::AutomationRolle Rolle(const AutomationPeer& peer);
    std::u16string Name(const AutomationPeer& peer);
    std::u16string Hilfetext(const AutomationPeer& peer);

    /// Everything but name, role and the place among the other nodes. The matrix takes the element's own
    /// coordinates to those of the window.
    void Lies(BarriereKnoten& ziel, AutomationPeer& peer, const Media::Matrix& zuFenster);

    /// All peers have been read once more.
    void BeendeLesung() {
        std::swap(frueher_, jetzt_);
        jetzt_.clear();
    }

    static constexpr size_t MaxName = 4'096;
    static constexpr size_t MaxWert = 65'536;
    /// Longer texts end with "…".
    static std::u16string Begrenze(std::u16string text, size_t hoechstens);
    /// Where a part of an element stands in the window; nowhere if that can't be told.
    static Media::Rect ImFenster(const Media::Rect& r, const Media::Matrix& zuFenster);

private:
    void NimmFehler(const AutomationPeer& peer);
    void LiesAuswahl(BarriereKnoten& ziel, AutomationPeer& peer);
    void LiesWert(BarriereKnoten& ziel, AutomationPeer& peer, const Media::Matrix& zuFenster);
    void LiesGitter(BarriereKnoten& ziel, AutomationPeer& peer);

    template <typename T>
    T* Nimm(BarriereKnoten& ziel, AutomationPeer& peer, Automation::PatternInterface muster,
            BarriereMuster bit);

    std::unordered_set<int32_t> frueher_, jetzt_; // the peers that failed in the last reading, and in this
};

} // namespace Tervan::UI::Hosts
