/*
 * Makes the gaps of split panels reachable by arrow keys and by automation.
 * DockTrennerEbene::Gleiche matches one splitter to each gap of the panels it is given, and
 * arranging the layer puts each over its gap. A splitter holds no length itself: its key handler
 * and its peer both read the state with LiesTrenner and write it with SetzeTrenner. It knows its
 * panel weakly and its gap by number, so either may be gone by the time it is used.
 */
#include "ui/controls/andocken/DockSplitter.h"

#include "ui/controls/teiler/TeilerAutomationPeer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"

namespace Tervan::UI {

namespace {
// Shared by the arrow keys and the peer's step, so both move a splitter equally far.
constexpr double Schrittweite = 10;
} // namespace

namespace Automation::Peers {

class DockSplitterAutomationPeer final : public TeilerAutomationPeer {
    TERVAN_KLASSE(DockSplitterAutomationPeer, TeilerAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit DockSplitterAutomationPeer(Controls::DockSplitter& owner) : TeilerAutomationPeer(owner) {}
    // A splitter without a panel or a gap has no value to write; otherwise the base class decides.
    bool IsReadOnly() const override { return !LiesStand() || TeilerAutomationPeer::IsReadOnly(); }

private:
    Controls::DockSplitter& Teiler() const { return static_cast<Controls::DockSplitter&>(Owner()); }
    // The bar stands across the row: children side by side have upright splitters.
    bool IstSenkrecht() const override {
        auto* panel = Teiler().Panel();
        return panel && panel->Orientation() == Layout::Orientation::Horizontal;
    }
    double Schritt() const override { return Schrittweite; }
    std::optional<Stand> LiesStand() const override {
        auto* panel = Teiler().Panel();
        const auto stand = panel ? panel->LiesTrenner(Teiler().Nummer()) : std::nullopt;
        return stand ? std::optional<Stand>({stand->Wert, stand->Minimum, stand->Maximum}) : std::nullopt;
    }
    std::u16string_view Hindernis() const override { return u"Der Trenner hat keine Nachbarn."; }
    void Schreibe(double wert) override { Teiler().Panel()->SetzeTrenner(Teiler().Nummer(), wert); }
};

} // namespace Automation::Peers

namespace Controls {

// Keys reach the handler only through focus, hence the override of the default.
void DockSplitter::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &DockSplitter::BeiTaste);
}

void DockSplitter::Aufbau() {
    Control::Aufbau();
    // Otherwise the splitter, lying on top, would catch the presses with which the panel starts a
    // drag.
    SetIsHitTestVisible(false);
    Automation().SetRolle(Automation::AutomationRolle::Teiler);
    Automation().SetAktionen(Automation::AutomationAktionen::WertSetzen);
}

Ref<Automation::Peers::AutomationPeer> DockSplitter::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DockSplitterAutomationPeer>(*this);
}

void DockSplitter::BeiTaste(Eingabe::KeyEventArgs& e) {
    using Eingabe::Key;
    auto* panel = Panel();
    const auto stand = panel ? panel->LiesTrenner(nummer_) : std::nullopt;
    if (!stand || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    const bool waagrecht = panel->Orientation() == Layout::Orientation::Horizontal;
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    // Only keys along the panel's axis count. In a row, Up and Down are left unhandled for others.
    const bool zurueck = taste == (waagrecht ? Key::Left : Key::Up);
    if (!zurueck && taste != (waagrecht ? Key::Right : Key::Down))
        return;
    // Set even if the child already stands at its limit, so the key doesn't wander on to an outer
    // element.
    e.Handled = true;
    panel->SetzeTrenner(nummer_, stand->Wert + (zurueck ? -Schrittweite : Schrittweite));
}

// All of them -----------------------------------------------------------------------------

void DockTrennerEbene::Gleiche(const std::vector<DockSplitPanel*>& panels) {
    std::vector<Ref<DockSplitter>> neue;
    for (DockSplitPanel* panel : panels)
        for (int k = 0; k < panel->TrennerAnzahl(); k++) {
            // A splitter taken over leaves a null behind, which the search has to skip and which
            // spares it from the removal below.
            auto alter = std::find_if(trenner_.begin(), trenner_.end(),
                                      [&](auto& t) { return t && t->Panel() == panel && t->Nummer() == k; });
            neue.push_back(alter != trenner_.end() ? std::exchange(*alter, nullptr)
                                                   : Neu<DockSplitter>(*panel, k));
        }
    // The new list is in place before anything is removed, so the emptied slots are never seen
    // through trenner_.
    const auto alte = std::exchange(trenner_, neue);
    for (const auto& alter : alte)
        if (alter)
            Entferne(alter.get());
    for (const auto& neuer : neue)
        if (!neuer->VisualParent())
            FuegeHinzu(neuer);
    // Kept splitters may have to move as well.
    InvalidateArrange();
}

Size DockTrennerEbene::MeasureOverride(Size verfuegbar) {
    for (const auto& trenner : trenner_)
        trenner->Measure(verfuegbar);
    // The layer asks for no room of its own.
    return {};
}

Size DockTrennerEbene::ArrangeOverride(Size endgueltig) {
    // A gap can vanish before the next call of Gleiche; its splitter is then not arranged.
    for (const auto& trenner : trenner_)
        if (auto* panel = trenner->Panel(); panel && trenner->Nummer() < panel->TrennerAnzahl())
            trenner->Arrange(Uebertrage(panel->TrennerLage(trenner->Nummer()), *panel, *this));
    return endgueltig;
}

// Goes through the window: the area is transformed to the root, then two opposite corners are
// brought into the target. A mirroring transform swaps them, so corners at 300 and 296 must still
// give X 296 and width 4.
Rect DockTrennerEbene::Uebertrage(const Rect& r, const Visual& von, const Visual& nach) {
    const Rect imFenster = Transformiere(r, von.LokalZuWurzel());
    const Point a = Eingabe::VomFensterIn(nach, {imFenster.X, imFenster.Y}),
                b = Eingabe::VomFensterIn(nach, {imFenster.Right(), imFenster.Bottom()});
    // One infinite or undefined coordinate spoils the sum, so a single test covers all four.
    if (!IstEndlich(a.X + a.Y + b.X + b.Y))
        return {};
    return {std::min(a.X, b.X), std::min(a.Y, b.Y), std::abs(b.X - a.X), std::abs(b.Y - a.Y)};
}

} // namespace Controls
} // namespace Tervan::UI
