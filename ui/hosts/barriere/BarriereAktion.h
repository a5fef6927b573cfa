#pragma once

#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/barriere/BarriereKnoten.h"

namespace Tervan::UI::Hosts {

/// What assistive programs can have done with an element.
enum class BarriereAktion : uint8_t {
    Aufrufen,
    Umschalten,
    Aufklappen,
    Zuklappen,
    Auswaehlen,
    AuswahlErweitern,
    AuswahlEntfernen,
    WertSetzen,    // to Text
    BereichSetzen, // to Zahl1
    Erhoehen,      // by a small step
    Verringern,
    Rollen, // by the ScrollAmounts Zahl1 and Zahl2
    RollprozentSetzen,
    InSichtRollen,
    Fokussieren,
    TextAuswaehlen, // Zahl2 units from Zahl1 on
    Verschieben,    // to a point of the window
};
TERVAN_AUFZAEHLUNG(BarriereAktion, Aufrufen, Umschalten, Aufklappen, Zuklappen, Auswaehlen, AuswahlErweitern,
                   AuswahlEntfernen, WertSetzen, BereichSetzen, Erhoehen, Verringern, Rollen,
                   RollprozentSetzen, InSichtRollen, Fokussieren, TextAuswaehlen, Verschieben)

/// An action with all that it needs.
struct BarriereAuftrag {
    BarriereAktion Aktion;
    double Zahl1 = 0, Zahl2 = 0;
    std::u16string Text;

    /// Longer texts cannot be set.
    static constexpr size_t MaxText = 65'536;
    bool IstZuLang() const { return Aktion == BarriereAktion::WertSetzen && Text.size() > MaxText; }

    /// Whether nodes with these patterns take it.
    bool Passt(BarriereMuster muster) const;
    /// False when the element doesn't take the focus; every other failure is raised, with a message for the
    /// user.
    bool Fuehre(Automation::Peers::AutomationPeer& peer) const;
};

/// The pattern as its interface. Fails when the peer no longer has it.
template <typename T>
T& Muster(Automation::Peers::AutomationPeer& peer, Automation::PatternInterface muster) {
    if (auto* anbieter = Als<T>(peer.GetPattern(muster)))
        return *anbieter;
    throw InvalidOperationException(u"Das Element bietet diese Aktion nicht mehr an.");
}

} // namespace Tervan::UI::Hosts
