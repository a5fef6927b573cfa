#pragma once

#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/ListBox.h"

#include <unordered_map>

namespace Tervan::UI::Controls {

enum class CheckState : uint8_t { Unchecked, Checked, Indeterminate };
TERVAN_AUFZAEHLUNG(CheckState, Unchecked, Checked, Indeterminate)

/// Before the state of an item changes. Handlers may put another one into NewValue.
struct ItemCheckEventArgs {
    const int32_t Index;
    const CheckState CurrentValue;
    CheckState NewValue;
};

class CheckedListBoxItem : public ListBoxItem {
    TERVAN_KLASSE(CheckedListBoxItem, ListBoxItem, u"Tervan.UI.Controls")

public:
    TERVAN_LESBARE_EIGENSCHAFT(CheckState, Zustand)
    void ZeigeZustand(CheckState zustand) { SetZustand(zustand); }

protected:
    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void ZustandGeaendert();
};

/// A list with a check box in front of each item. What is checked has nothing to do
/// with what is selected.
class CheckedListBox : public ListBox {
    TERVAN_KLASSE(CheckedListBox, ListBox, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")
    TERVAN_STANDARDEREIGNIS(ItemCheck)

public:
    /// Otherwise the first click on an item only selects it.
    TERVAN_EIGENSCHAFT(bool, CheckOnClick)
    Ereignis<CheckedListBox&, ItemCheckEventArgs&> ItemCheck;

    CheckState GetItemCheckState(int32_t index) const;
    void SetItemCheckState(int32_t index, CheckState zustand);
    void Schalte(int32_t index);

    /// Of the check box with what keeps it from the text.
    static constexpr double Kastenbreite = 28;
    /// From the left edge of an item to the end of the box; there a press always means the check box.
    static constexpr double Kastenspalte = 32;

protected:
    bool IsItemItsOwnContainerOverride(Objekt* item) const override {
        return IstGenau<CheckedListBoxItem>(item);
    }
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<CheckedListBoxItem>(); }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void BeimAblegen(Eingabe::DragEventArgs& e) override;

private:
    static void RichteKlasseEin();
    void VorDruck(Eingabe::PointerEventArgs& e);
    void OnLeertaste(int32_t index, Eingabe::ModifierKeys tasten) override;
    bool TrifftZeile(const ListBoxItem& zeile, const Eingabe::PointerEventArgs& e) const override;
    Ref<Objekt> Element(int32_t index) const;
    CheckState ZustandVon(const Ref<Objekt>& element) const;
    void VergissFehlende();

    std::unordered_map<Ref<Objekt>, CheckState> zustaende_; // of all but the unchecked ones
    struct {
        Schwach<Objekt> Element;
        CheckState Vorher = CheckState::Unchecked;
    } gedrueckt_;
    bool legtAb_ = false;
};

} // namespace Tervan::UI::Controls
