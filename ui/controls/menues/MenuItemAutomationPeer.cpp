#include "basis/fehler/Meldung.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/vorlagen/Kopfname.h"

namespace Tervan::UI::Automation::Peers {

class MenuItemAutomationPeer final
    : public PeerFuer<Controls::MenuItem, Provider::IInvokeProvider, Provider::IToggleProvider,
                      Provider::IExpandCollapseProvider> {
    TERVAN_KLASSE(MenuItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override {
        const std::u16string name = PeerFuer::GetName();
        return name.empty() ? Controls::Kopfname(Element().Header()) : name;
    }
    /// The keys that do the same are read behind the name.
    std::u16string GetHelpText() const override {
        const std::u16string hilfe = PeerFuer::GetHelpText(), tasten = Element().InputGestureText();
        return hilfe.empty() ? tasten : tasten.empty() ? hilfe : Verbinde(tasten, u", ", hilfe);
    }
    Objekt* GetPattern(PatternInterface muster) override {
        const bool hatMenue = Element().HasItems();
        switch (muster) {
        case PatternInterface::Invoke:
            return hatMenue ? nullptr : this;
        case PatternInterface::ExpandCollapse:
            return hatMenue ? this : nullptr;
        case PatternInterface::Toggle:
            return Element().IsCheckable() && !hatMenue ? this : nullptr;
        default:
            return UIElementAutomationPeer::GetPattern(muster);
        }
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = UIElementAutomationPeer::GetZustand();
        return Element().HasItems() ? zustand | AutomationZustand::HatPopup : zustand;
    }

    Automation::ToggleState ToggleState() const override {
        return Element().IsChecked() ? Automation::ToggleState::On : Automation::ToggleState::Off;
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return !Element().HasItems()       ? Automation::ExpandCollapseState::LeafNode
               : Element().IsSubmenuOpen() ? Automation::ExpandCollapseState::Expanded
                                           : Automation::ExpandCollapseState::Collapsed;
    }

    void Invoke() override { Aktives(u"Auslösen").Betaetige(false); }
    void Toggle() override {
        auto& eintrag = Aktives(u"Umschalten");
        eintrag.SetIsChecked(!eintrag.IsChecked());
    }
    void Expand() override {
        auto& eintrag = Aktives(u"Aufklappen");
        if (!eintrag.HasItems())
            throw InvalidOperationException(u"Der Eintrag hat kein Untermenü.");
        eintrag.Betaetige(false);
    }
    void Collapse() override { Aktives(u"Zuklappen").SetIsSubmenuOpen(false); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

Ref<Automation::Peers::AutomationPeer> MenuItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::MenuItemAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
