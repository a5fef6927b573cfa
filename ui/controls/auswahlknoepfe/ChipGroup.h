#pragma once

#include "ui/controls/auswahlknoepfe/Chip.h"
#include "ui/controls/listen/Selector.h"
#include "ui/layout/Zeilenfluss.h"

namespace Tervan::UI::Controls {

/// Chips of which one or several are selected:
///
///     <ChipGroup SelectionMode="Multiple">
///       <Chip>Rot</Chip>
///       <Chip>Blau</Chip>
///     </ChipGroup>
class ChipGroup : public Selector {
    TERVAN_KLASSE(ChipGroup, Selector, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Controls::SelectionMode, SelectionMode)
    /// The last selected chip stays so.
    TERVAN_EIGENSCHAFT(bool, IsSelectionRequired)
    /// In one line that scrolls, instead of several.
    TERVAN_EIGENSCHAFT(bool, IsSingleLine)
    TERVAN_EIGENSCHAFT(double, ChipSpacing)

protected:
    void Aufbau() override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override { return IstGenau<Chip>(item); }
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<Chip>(); }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void OnSelectionChanged(const SelectionChangedEventArgs&) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class Chip;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void ModusGewechselt();
    void MissNeu();
    void ChipGeschaltet(Chip& chip);
    void ChipGesetzt(Chip& chip, bool an);
    void Gleiche(Chip& chip);
    void BeimFokus(RoutedEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    Schwach<Chip> fokussierter_; // the last one that got the focus
    bool gleicht_ = false;       // IsChecked is being written after the selection
};

/// Lays out the chips of a group.
class Chipreihe : public Layout::Panel {
    TERVAN_KLASSE(Chipreihe, Panel, u"Tervan.UI.Controls")

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    using Zeile = Layout::Zeilenfluss::Zeile;
    Layout::Zeilenfluss Fluss(double breite, std::function<void(const Zeile&)> fertig = {}) const;
    double Abstand() const;
};

} // namespace Tervan::UI::Controls
