#include "ui/controls/listen/CheckedListBox.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/themes/Fluent.h"

#include <unordered_set>

namespace Tervan::UI::Automation::Peers {

class CheckedListBoxItemAutomationPeer final : public SelectorItemAutomationPeer,
                                               public Provider::IToggleProvider {
    TERVAN_KLASSE(CheckedListBoxItemAutomationPeer, SelectorItemAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SelectorItemAutomationPeer::SelectorItemAutomationPeer;

    AutomationZustand GetZustand() const override {
        using enum AutomationZustand;
        const auto zustand = SelectorItemAutomationPeer::GetZustand();
        return ToggleState() == Automation::ToggleState::On              ? zustand | Angekreuzt
               : ToggleState() == Automation::ToggleState::Indeterminate ? zustand | Unbestimmt
                                                                         : zustand;
    }
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Toggle ? this : SelectorItemAutomationPeer::GetPattern(muster);
    }
    Automation::ToggleState ToggleState() const override {
        switch (static_cast<Controls::CheckedListBoxItem&>(Owner()).Zustand()) {
        case Controls::CheckState::Checked:
            return Automation::ToggleState::On;
        case Controls::CheckState::Indeterminate:
            return Automation::ToggleState::Indeterminate;
        default:
            return Automation::ToggleState::Off;
        }
    }
    void Toggle() override {
        if (auto* liste = Als<Controls::CheckedListBox>(&Aktive(u"Umschalten")))
            liste->Schalte(Row());
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(CheckedListBoxItem, ZustandPropertyKey, .Changed = &CheckedListBoxItem::ZustandGeaendert);
TERVAN_DEFINIERE(CheckedListBox, CheckOnClickProperty);

void CheckedListBoxItem::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void CheckedListBoxItem::Aufbau() {
    ListBoxItem::Aufbau();
    using enum Automation::AutomationAktionen;
    Automation().SetAktionen(Auswaehlen | Umschalten);
}

Ref<Automation::Peers::AutomationPeer> CheckedListBoxItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::CheckedListBoxItemAutomationPeer>(*this);
}

void CheckedListBoxItem::ZustandGeaendert() { Automation::AutomationBeobachtung::Geaendert(this); }

void CheckedListBox::RichteKlasseEin() {
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &CheckedListBox::VorDruck);
}

// States -----------------------------------------------------------------------------------------------

Ref<Objekt> CheckedListBox::Element(int32_t index) const {
    if (index < 0 || index >= Items().Count())
        throw ArgumentOutOfRangeException(u"index", u"An dieser Stelle steht kein Eintrag.", WertText(index));
    return Items().Item(index);
}

CheckState CheckedListBox::ZustandVon(const Ref<Objekt>& element) const {
    const auto ort = zustaende_.find(element);
    return ort != zustaende_.end() ? ort->second : CheckState::Unchecked;
}

CheckState CheckedListBox::GetItemCheckState(int32_t index) const { return ZustandVon(Element(index)); }

void CheckedListBox::SetItemCheckState(int32_t index, CheckState zustand) {
    const Ref<Objekt> element = Element(index);
    if (!IstMitglied(zustand))
        throw ArgumentOutOfRangeException(u"zustand", u"Das ist kein Zustand.", WertText(int(zustand)));
    ItemCheckEventArgs e{index, ZustandVon(element), zustand};
    ItemCheck(*this, e);
    if (!IstMitglied(e.NewValue) || e.NewValue == e.CurrentValue)
        return;
    if (e.NewValue == CheckState::Unchecked)
        zustaende_.erase(element);
    else
        zustaende_[element] = e.NewValue;
    FuerContainer([&](UIElement& container) {
        if (auto* zeile = Als<CheckedListBoxItem>(&container);
            zeile && ElementDesContainers(*zeile) == element)
            zeile->ZeigeZustand(e.NewValue);
    });
}

void CheckedListBox::Schalte(int32_t index) {
    SetItemCheckState(index, GetItemCheckState(index) == CheckState::Checked ? CheckState::Unchecked
                                                                             : CheckState::Checked);
}

void CheckedListBox::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    ListBox::PrepareContainerForItemOverride(container, item);
    if (auto* zeile = Als<CheckedListBoxItem>(&container))
        zeile->ZeigeZustand(ZustandVon(item));
}

void CheckedListBox::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    ListBox::OnItemsChanged(e);
    if (!legtAb_ && e.Action != NotifyCollectionChangedAction::Add)
        VergissFehlende();
}

void CheckedListBox::BeimAblegen(Eingabe::DragEventArgs& e) {
    const auto* eintraege = Listenziehen::Eintraege(e, *this);
    const bool eigene = eintraege && eintraege->Quelle == this;
    Solange(legtAb_, [&] { ListBox::BeimAblegen(e); });
    // Who drags an item doesn't mean its check box, which the press may have switched.
    if (const int32_t index = eigene ? IndexInAnzeige(gedrueckt_.Element.Hole()) : -1; index >= 0)
        SetItemCheckState(index, gedrueckt_.Vorher);
    VergissFehlende();
}

/// The states of items that are gone must not meet new ones.
void CheckedListBox::VergissFehlende() {
    if (zustaende_.empty())
        return;
    std::unordered_set<Ref<Objekt>> alle;
    for (int32_t i = 0; i < Items().Count(); i++)
        alle.insert(Items().Item(i));
    std::erase_if(zustaende_, [&](const auto& eintrag) { return !alle.contains(eintrag.first); });
}

// Input ---------------------------------------------------------------------------------------------------

void CheckedListBox::VorDruck(Eingabe::PointerEventArgs& e) {
    const auto* zeile = ZeileVon(e.Source);
    const Ref<Objekt> element = zeile ? ElementDesContainers(*zeile) : nullptr;
    gedrueckt_ = {Schwach<Objekt>(element.get()), ZustandVon(element)};
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    if (zeile && (!TrifftZeile(*zeile, e) || CheckOnClick() || GetIsSelected(*zeile)))
        Schalte(ItemContainerGenerator.IndexFromContainer(*zeile));
}

bool CheckedListBox::TrifftZeile(const ListBoxItem& zeile, const Eingabe::PointerEventArgs& e) const {
    return e.PositionIn(zeile).X >= Kastenspalte;
}

void CheckedListBox::OnLeertaste(int32_t index, Eingabe::ModifierKeys tasten) {
    if (tasten == Eingabe::ModifierKeys::None)
        Schalte(index);
    else
        ListBox::OnLeertaste(index, tasten);
}

} // namespace Tervan::UI::Controls
