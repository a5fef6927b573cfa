#include "ui/controls/andocken/DockContent.h"

#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/ueberlagerung/FokusHilfe.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/PointerEventArgs.h"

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
void DockContent::RichteKlasseEin() {
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
    // Who has the keyboard already gets no focus, but the program may have shown another one meanwhile.
    // First of all, as what is pressed may show another one, too.
    PreviewPointerPressedEvent.RegisterClassHandler(
        Klasse(),
        [](DockContent& inhalt, Eingabe::PointerEventArgs&) {
            auto* gruppe = inhalt.Gruppe();
            auto* manager = gruppe ? DockManager::Von(*gruppe) : inhalt.VerstecktIn();
            if (manager && DockManager::HatFokus(inhalt))
                manager->SetActiveContent(&inhalt);
        },
        true);
}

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
    const Ref<DockTabGroup> davor(Gruppe()); // lives until the end
    const bool fokus = HatTastatur();
    CancelEventArgs frage;
    const uint32_t vorher = schliessungen_;
    Closing(*this, frage);
    if (schliessungen_ != vorher)
        return true; // a handler has closed it itself, say after saving
    if (frage.Cancel)
        return false;
    schliessungen_++;
    auto* gruppe = Gruppe();
    if (auto* manager = gruppe ? DockManager::Von(*gruppe) : VerstecktIn())
        manager->BaueUm([&] {
            if (gruppe)
                gruppe->Contents.Remove(this);
            else
                manager->VerstecktGeschlossen(*this);
            manager->MerkeGeschlossen(*this);
            if (fokus)
                manager->GibTastaturWeiter();
        });
    else if (gruppe)
        gruppe->Contents.Remove(this);
    Closed(*this);
    return true;
}

bool DockContent::NimmTastatur() {
    // It is in the window only once there are templates around it.
    if (auto* gruppe = Gruppe()) {
        if (auto* fenster = gruppe->Fenster()) {
            if (auto* nativ = fenster->Nativ())
                nativ->Measure({nativ->Width(), nativ->Height()});
            fenster->ApplyTemplate();
        }
        gruppe->ApplyTemplate();
    }
    ApplyTemplate();
    if (const Ref<UIElement> inhalt = Als<UIElement>(Content()); inhalt && !inhalt->VisualParent())
        Measure({ActualWidth(), ActualHeight()});
    return Fokussiere() || DockManager::HatFokus(*this);
}

bool DockContent::Fokussiere() {
    const Ref<UIElement> letzter = letzterFokus_.Hole();
    if (letzter && letzter.get() != this && Enthaelt(letzter.get()) && letzter->Focus())
        return true;
    const Ref<UIElement> inhalt = Als<UIElement>(Content());
    if (UIElement* erstes = inhalt ? FokusHilfe::Suche(*inhalt) : nullptr)
        erstes->Focus(); // may hand it on to one of its parts
    return DockManager::HatFokus(*this) || Focus();
}

bool DockContent::HatTastatur() const {
    const auto* gruppe = Gruppe();
    const UIElement* fenster = gruppe ? gruppe->Fenster() : nullptr;
    return DockManager::HatFokus(fenster  ? *fenster
                                 : gruppe ? static_cast<const UIElement&>(*gruppe)
                                          : *this);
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
