/*
 * Keeps a group of chips in step with one selection, moves the focus among them and lays them out
 * in lines. The selection decides and IsChecked follows it: a click or a direct change of
 * IsChecked goes through ChipGeschaltet to the shared Schalte, and Gleiche then copies the outcome
 * back to the chip. The flag gleicht_ marks that copying, so that it isn't taken for a new
 * request. For the focus the group remembers the last focused chip and finds a successor when that
 * one is removed. Chipreihe is the panel that breaks the lines.
 */
#include "ui/controls/auswahlknoepfe/ChipGroup.h"

#include "ui/controls/auswahlknoepfe/Auswahlknopfgruppe.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

class ChipGroupAutomationPeer final : public SelectorAutomationPeer {
    TERVAN_KLASSE(ChipGroupAutomationPeer, SelectorAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SelectorAutomationPeer::SelectorAutomationPeer;
    bool IsSelectionRequired() const override {
        return static_cast<Controls::ChipGroup&>(Owner()).IsSelectionRequired();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

TERVAN_DEFINIERE(ChipGroup, SelectionModeProperty, .Changed = &ChipGroup::ModusGewechselt,
                 .Validate = IstMitglied<Controls::SelectionMode>);
TERVAN_DEFINIERE(ChipGroup, IsSelectionRequiredProperty);
TERVAN_DEFINIERE(ChipGroup, IsSingleLineProperty, .Changed = &ChipGroup::MissNeu);
// Values that aren't finite become 0, and the rest is held between 0 and 1000: -5 gives 0, 5000
// gives 1000.
TERVAN_DEFINIERE(
    ChipGroup, ChipSpacingProperty, .DefaultValue = 8, .Changed = &ChipGroup::MissNeu,
    .Coerce = [](double wert) { return IstEndlich(wert) ? std::clamp(wert, 0.0, 1000.0) : 0; });

void ChipGroup::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ItemsPanelProperty.OverrideMetadata(Klasse(), Neu<ItemsPanelTemplate>([] { return Neu<Chipreihe>(); }));
    FocusableProperty.OverrideMetadata(Klasse(), true); // for when the last chip has gone
    // Tab is to reach the chips and not stop at the group as well.
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
    GotFocusEvent.RegisterClassHandler(Klasse(), &ChipGroup::BeimFokus, true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &ChipGroup::BeiTaste);
}

void ChipGroup::Aufbau() {
    Selector::Aufbau();
    ModusGewechselt();
}

Ref<Automation::Peers::AutomationPeer> ChipGroup::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ChipGroupAutomationPeer>(*this);
}

void ChipGroup::MissNeu() {
    // The panel reads these properties, so it is the panel that has to be measured again. Before
    // there is one, nothing needs to be done.
    if (Host())
        Host()->InvalidateMeasure();
}

// The selection; the chips show it ----------------------------------------------------------------

void ChipGroup::ModusGewechselt() {
    Auswahlknopfgruppe::SetzeModus(*this, SelectionMode());
    // The role of a chip depends on the mode, which doesn't touch the chip's own properties.
    FuerContainer([](UIElement& chip) { static_cast<Chip&>(chip).Nachfuehren(); });
}

void ChipGroup::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    auto& chip = static_cast<Chip&>(container);
    // A chip that was checked before it came here joins the selection first. Otherwise Gleiche
    // below would find it unselected and switch it off.
    if (item == &chip && chip.IsChecked() == true)
        Auswahl.Fuege(item);
    Selector::PrepareContainerForItemOverride(container, item);
    chip.SetIsCheckable(true);
    Gleiche(chip);
}

void ChipGroup::ChipGeschaltet(Chip& chip) {
    Auswahlknopfgruppe::Schalte(*this, chip, IsSelectionRequired());
    // Needed even if Schalte has refused. When code unchecks the last required chip, IsChecked is
    // already false while the selection still holds it; this sets it back to true.
    Gleiche(chip);
}

void ChipGroup::ChipGesetzt(Chip& chip, bool an) {
    // ChipGeschaltet flips the selection, so it may run only when chip and selection differ. The
    // flag stops the group from answering its own writing.
    if (!gleicht_ && GetIsSelected(chip) != an)
        ChipGeschaltet(chip);
}

void ChipGroup::Gleiche(Chip& chip) {
    // The earlier value is put back rather than false, so that a nested call doesn't end the
    // protection of the outer one.
    const bool vorher = std::exchange(gleicht_, true);
    Endlich([&] { chip.SetIsChecked(GetIsSelected(chip)); }, [&] { gleicht_ = vorher; });
    // IsChecked may not have changed, but the chip may have joined a group and need another role.
    chip.Nachfuehren();
}

void ChipGroup::OnSelectionChanged(const SelectionChangedEventArgs&) {
    // Selecting one chip can switch another one off, so they are all brought into line.
    FuerContainer([this](UIElement& chip) { Gleiche(static_cast<Chip&>(chip)); });
}

// The focus ---------------------------------------------------------------------------------------

void ChipGroup::BeimFokus(RoutedEventArgs& e) {
    // A chip of another group nested inside this one is not remembered.
    if (auto* chip = Als<Chip>(e.Source); chip && chip->Gruppe() == this)
        fokussierter_ = chip;
}

void ChipGroup::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    Selector::OnItemsChanged(e);
    const Ref<Chip> chip = fokussierter_.Hole();
    // The base class has dealt with the change by now, so a chip that still finds this group as
    // its owner wasn't removed and keeps the focus.
    if (!chip || chip->Gruppe() == this)
        return;
    fokussierter_ = nullptr;
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // Steps in only if the focus is nowhere or has fallen back to the group. If it is on another
    // element by now, it stays there.
    if (auto* fokus = eingabe ? eingabe->FokusElement() : nullptr; !fokus || fokus == this)
        Auswahlknopfgruppe::FokusNachEntfernen(
            *this, e.Action == NotifyCollectionChangedAction::Remove ? e.OldStartingIndex : 0);
}

void ChipGroup::BeiTaste(Eingabe::KeyEventArgs& e) {
    const auto* chip = Als<Chip>(e.Source);
    if (!chip || chip->Gruppe() != this || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    // Compare this key from here on and not e.Key.
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    const int32_t schritt = taste == Key::Right || taste == Key::Down ? 1
                            : taste == Key::Left || taste == Key::Up  ? -1
                                                                      : 0;
    if (!schritt)
        return;
    // Goes to the direct neighbour or nowhere: there is no wrapping, and one that can't take the
    // focus isn't skipped. The key then stays unhandled and can serve an element further out.
    const int32_t ziel = ItemContainerGenerator.IndexFromContainer(*chip) + schritt;
    UIElement* nachbar =
        ziel >= 0 && ziel < AnzeigeAnzahl() ? ItemContainerGenerator.ContainerFromIndex(ziel) : nullptr;
    e.Handled = nachbar && nachbar->Focus();
}

// Layout ------------------------------------------------------------------------------------------

double Chipreihe::Abstand() const {
    const auto* gruppe = Als<ChipGroup>(ItemsControl::GetItemsOwner(*this));
    // Without a group the panel uses the default of ChipSpacing.
    return gruppe ? gruppe->ChipSpacing() : 8;
}

Layout::Zeilenfluss Chipreihe::Fluss(double breite, std::function<void(const Zeile&)> fertig) const {
    const auto* gruppe = Als<ChipGroup>(ItemsControl::GetItemsOwner(*this));
    // With no limit to the width, a line never gets full and all chips stay in one.
    return {Layout::Richtung(true), gruppe && gruppe->IsSingleLine() ? Unendlich : breite, std::move(fertig),
            Abstand()};
}

Size Chipreihe::MeasureOverride(Size verfuegbar) {
    auto fluss = Fluss(verfuegbar.Width);
    for (UIElement& chip : Kinder<UIElement>()) {
        // The width is left open so that a chip reports its natural width, whatever the space.
        chip.Measure({Unendlich, verfuegbar.Height});
        // A collapsed chip is kept out, or it would leave a gap behind.
        if (chip.Visibility() != UI::Visibility::Collapsed)
            fluss.Nimm(chip);
    }
    return fluss.Beende();
}

Size Chipreihe::ArrangeOverride(Size endgueltig) {
    // Runs once a line is complete, when its height is known; every chip in it gets that height.
    // With widths 50 and 60 and a spacing of 10, the chips start at 0 and 60.
    auto fluss = Fluss(endgueltig.Width, [abstand = Abstand()](const Zeile& zeile) {
        double x = 0;
        for (UIElement* chip : zeile.Kinder) {
            chip->Arrange({x, zeile.Stelle, chip->DesiredSize().Width, zeile.Dicke});
            x += chip->DesiredSize().Width + abstand;
        }
    });
    const auto chips = Kinder<UIElement>();
    for (UIElement& chip : chips)
        if (chip.Visibility() == UI::Visibility::Collapsed)
            chip.Arrange({});
        else
            fluss.Nimm(chip);
    // Hands over the last line, which no further chip has closed.
    fluss.Beende();
    return endgueltig;
}

} // namespace Tervan::UI::Controls
