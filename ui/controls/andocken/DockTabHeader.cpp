/*
 * Ties one tab to its content and its group: what the user does with the tab becomes calls on
 * them, and what the content says becomes text, name and close button. Selecting goes from OnClick
 * or the automation peer through Waehle to the group; a press goes through Gedrueckt and may lead
 * on to a drag in the manager. The tab keeps its content alive but holds the group weakly, so the
 * code asks for the group anew and copes when it is null.
 */
#include "ui/controls/andocken/DockTabHeader.h"

#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Automation::Peers {

class DockTabHeaderAutomationPeer final
    : public PeerFuer<Controls::DockTabHeader, Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(DockTabHeaderAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    AutomationZustand GetZustand() const override {
        const auto zustand = PeerFuer::GetZustand();
        return Element().IsSelected() ? zustand | AutomationZustand::Ausgewaehlt : zustand;
    }
    // Counted from one: the content at index 0 gives 1. A tab whose group is gone gives 0, as does
    // the size of the set.
    int32_t GetPositionInSet() const override {
        auto* gruppe = Element().Group();
        return gruppe ? gruppe->Contents.IndexOf(&Element().Item()) + 1 : 0;
    }
    int32_t GetSizeOfSet() const override {
        auto* gruppe = Element().Group();
        return gruppe ? gruppe->Contents.Count() : 0;
    }

    UIElement* SelectionContainer() const override { return Element().Group(); }
    void Select() override { Aktives(u"Auswählen").Waehle(); }
    void AddToSelection() override { Select(); }
    // One tab has to stay selected, so taking the selection off it throws; for a tab that is not
    // selected, nothing changes.
    void RemoveFromSelection() override {
        if (Aktives(u"Auswahl aufheben").IsSelected())
            throw InvalidOperationException(u"Ein Reiter bleibt gewählt.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DockTabHeader, IsSelectedProperty);

DockTabHeader::DockTabHeader(DockTabGroup& gruppe, DockContent& inhalt)
    : gruppe_(&gruppe), inhalt_(&inhalt) {}
DockTabHeader::~DockTabHeader() = default;

void DockTabHeader::RichteKlasseEin() {
    ClickModeProperty.OverrideMetadata(Klasse(), Controls::ClickMode::Press);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DockTabHeader::Gedrueckt);
}

void DockTabHeader::Aufbau() {
    ButtonBase::Aufbau();
    SetMinHeight(0); // as high as the titles beside it, and not as a button
    Automation().SetRolle(Automation::AutomationRolle::Registerkarte);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
}

Ref<Automation::Peers::AutomationPeer> DockTabHeader::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DockTabHeaderAutomationPeer>(*this);
}

void DockTabHeader::OnApplyTemplate() {
    // The handler holds the content weakly, so that the button alone does not keep it alive; once
    // the content is gone, a click has no effect.
    if (auto* knopf = GetTemplateChild<ButtonBase>(u"PART_Schliessen"))
        knopf->AddHandler(ClickEvent,
                          [inhalt = Schwach<DockContent>(inhalt_)](UIElement&, RoutedEventArgs& e) {
                              e.Handled = true; // the tab itself was not clicked
                              if (auto lebt = inhalt.Hole())
                                  lebt->Close();
                          });
    Aktualisiere();
}

// May run before there is a template: the parts are then missing and just the automation name is
// set. That is why OnApplyTemplate calls it again for the new parts.
void DockTabHeader::Aktualisiere() {
    const std::u16string titel = inhalt_->Title();
    Automation().SetName(titel);
    if (auto* text = GetTemplateChild<TextBlock>(u"PART_Text"))
        text->SetText(titel);
    if (auto* knopf = GetTemplateChild<UIElement>(u"PART_Schliessen")) {
        auto* gruppe = Group();
        DockFarben::Benenne(*knopf, DockFarben::Name(Standardtext::InhaltSchliessen, titel));
        knopf->SetVisibility(
            Themes::WennSichtbar(gruppe && gruppe->IsDocumentGroup() && inhalt_->CanClose()));
    }
}

void DockTabHeader::Waehle() {
    if (auto* gruppe = Group())
        gruppe->Aktiviere(*inhalt_);
}

void DockTabHeader::OnClick() {
    SignalArgs::Bereich bereich;
    ButtonBase::OnClick();
    Waehle();
}

// The left button enters the content first and then offers it for dragging, with the same event,
// whose pointer the drag will follow. Presses of other buttons stay unhandled.
void DockTabHeader::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste == Eingabe::ZeigerTasten::Mitte) {
        e.Handled = true;
        inhalt_->Close();
    } else if (e.GeaenderteTaste == Eingabe::ZeigerTasten::Links) {
        e.Handled = true;
        if (auto* gruppe = Group())
            gruppe->Betritt(*inhalt_);
        if (auto* manager = DockManager::Von(*this))
            manager->BeginneZiehen(*inhalt_, e);
    }
}

} // namespace Tervan::UI::Controls
