#include "ui/controls/andocken/DockContent.h"

#include "ui/controls/andocken/DockManager.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

class DockContentAutomationPeer final : public PeerFuer<Controls::DockContent> {
    TERVAN_KLASSE(DockContentAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override {
        const std::u16string name = PeerFuer::GetName();
        return name.empty() ? Element().Title() : name;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DockContent, TitleProperty, .Changed = &DockContent::KopfGeaendert);
TERVAN_DEFINIERE(DockContent, IdProperty);
TERVAN_DEFINIERE(DockContent, CanCloseProperty, .DefaultValue = true, .Changed = &DockContent::KopfGeaendert);

/// A press on what takes no focus itself gives it to the content, and so makes that the active one.
void DockContent::RichteKlasseEin() { IsTabStopProperty.OverrideMetadata(Klasse(), false); }

void DockContent::KopfGeaendert() {
    if (auto* gruppe = Gruppe())
        gruppe->TitelGeaendert(*this);
    else if (auto* manager = VerstecktIn())
        manager->Rand().TitelGeaendert();
}

bool DockContent::Close() {
    PruefeZugriff();
    if (!CanClose())
        return false;
    SignalArgs::Bereich bereich;
    CancelEventArgs frage;
    Closing(*this, frage);
    if (frage.Cancel)
        return false;
    auto* gruppe = Gruppe();
    auto* manager = gruppe ? DockManager::Von(*gruppe) : VerstecktIn();
    if (gruppe)
        gruppe->Contents.Remove(this);
    else if (manager)
        manager->VerstecktGeschlossen(*this);
    if (manager)
        manager->MerkeGeschlossen(*this);
    Closed(*this);
    return true;
}

Ref<Automation::Peers::AutomationPeer> DockContent::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DockContentAutomationPeer>(*this);
}

namespace {

template <typename T>
Ref<T> Fertige(const std::u16string& id, const std::u16string& titel, Ref<Objekt> inhalt) {
    auto neu = Neu<T>();
    neu->SetId(id);
    neu->SetTitle(titel);
    neu->SetContent(std::move(inhalt));
    return neu;
}

} // namespace

Ref<DockPane> DockPane::Mit(const std::u16string& id, const std::u16string& titel, Ref<Objekt> inhalt) {
    return Fertige<DockPane>(id, titel, std::move(inhalt));
}

Ref<DockDocument> DockDocument::Mit(const std::u16string& id, const std::u16string& titel,
                                    Ref<Objekt> inhalt) {
    return Fertige<DockDocument>(id, titel, std::move(inhalt));
}

} // namespace Tervan::UI::Controls
