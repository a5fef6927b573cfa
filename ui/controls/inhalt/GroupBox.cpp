/*
 * Puts a header above a border with the content, and presents the whole to automation as a group
 * that is named by NameOderKopf. The group itself takes no focus and is no tab stop. The static
 * Aufbau makes the element tree for the standard template and can serve other templates, too.
 */
#include "ui/controls/inhalt/GroupBox.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Automation::Peers {

class GroupBoxAutomationPeer final : public UIElementAutomationPeer {
    TERVAN_KLASSE(GroupBoxAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;
    std::u16string GetName() const override {
        // The cast holds because OnCreateAutomationPeer passes a GroupBox as the owner.
        return static_cast<Controls::GroupBox&>(Owner()).NameOderKopf();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

void GroupBox::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

void GroupBox::Aufbau() {
    HeaderedContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

ControlTemplate* GroupBox::StandardVorlage() const {
    // Made at the first call and then shared by the group boxes that ask for it, so it must not
    // keep anything of a single one.
    static const auto vorlage =
        ControlTemplate::Fuer<GroupBox>([](GroupBox&, VorlagenKontext& kontext) { return Aufbau(kontext); });
    return vorlage.get();
}

Ref<Layout::DockPanel> GroupBox::Aufbau(VorlagenKontext& kontext) {
    auto kopf = Kopfdarsteller(kontext);
    Layout::DockPanel::SetDock(*kopf, Layout::Dock::Top);
    kopf->SetValue(MarginProperty, {0, 0, 0, 4});

    auto rahmen = Border::Fuer(kontext);
    rahmen->SetChild(Darsteller(kontext));

    auto panel = Neu<Layout::DockPanel>();
    // The header has to stay the first child: the Fluent template sets its font weight through
    // Children[0].
    panel->Children.Add(kopf);
    panel->Children.Add(rahmen);
    return panel;
}

Ref<Automation::Peers::AutomationPeer> GroupBox::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::GroupBoxAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
