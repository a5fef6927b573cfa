#include "ui/controls/menues/MenuItem.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

class MenuItemAutomationPeer final : public UIElementAutomationPeer,
                                     public Provider::IInvokeProvider,
                                     public Provider::IToggleProvider,
                                     public Provider::IExpandCollapseProvider {
    TERVAN_KLASSE(MenuItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    Objekt* GetPattern(PatternInterface muster) override {
        const bool hatMenue = Eintrag().HasItems();
        switch (muster) {
        case PatternInterface::Invoke:
            return hatMenue ? nullptr : this;
        case PatternInterface::ExpandCollapse:
            return hatMenue ? this : nullptr;
        case PatternInterface::Toggle:
            return Eintrag().IsCheckable() && !hatMenue ? this : nullptr;
        default:
            return UIElementAutomationPeer::GetPattern(muster);
        }
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = UIElementAutomationPeer::GetZustand();
        return Eintrag().HasItems() ? zustand | AutomationZustand::HatPopup : zustand;
    }

    Automation::ToggleState ToggleState() const override {
        return Eintrag().IsChecked() ? Automation::ToggleState::On : Automation::ToggleState::Off;
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return !Eintrag().HasItems()       ? Automation::ExpandCollapseState::LeafNode
               : Eintrag().IsSubmenuOpen() ? Automation::ExpandCollapseState::Expanded
                                           : Automation::ExpandCollapseState::Collapsed;
    }

    void Invoke() override { Aktiver(u"Auslösen").Betaetige(false); }
    void Toggle() override {
        auto& eintrag = Aktiver(u"Umschalten");
        eintrag.SetIsChecked(!eintrag.IsChecked());
    }
    void Expand() override {
        auto& eintrag = Aktiver(u"Aufklappen");
        if (!eintrag.HasItems())
            throw InvalidOperationException(u"Der Eintrag hat kein Untermenü.");
        eintrag.Betaetige(false);
    }
    void Collapse() override { Aktiver(u"Zuklappen").SetIsSubmenuOpen(false); }

private:
    Controls::MenuItem& Eintrag() const { return static_cast<Controls::MenuItem&>(Owner()); }
    Controls::MenuItem& Aktiver(std::u16string_view aktion) const {
        ElementNotEnabledException::WennInaktiv(Owner(), aktion);
        return Eintrag();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

Ref<Automation::Peers::AutomationPeer> MenuItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::MenuItemAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
