/*
 * Shows the steps of a wizard and lets pointer and automation clients go back through them. A
 * press and the peer's Select both end in WizardStepItem::Gehe, which asks the wizard to return to
 * the step's page. Neither the list nor its peers store a selection: it is read from the State of
 * the steps each time. The wizard is looked up among the ancestors at each call, so a step outside
 * of one answers with empty values instead of failing.
 */
#include "ui/controls/assistent/WizardStepItem.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/assistent/Wizard.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

using Controls::Standardtext;
using Controls::Standardtexte;
using Controls::WizardStepState;

class WizardStepListAutomationPeer final
    : public PeerFuer<Controls::WizardSchrittliste, Provider::ISelectionProvider> {
    TERVAN_KLASSE(WizardStepListAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override {
        const std::u16string eigener = PeerFuer::GetName();
        return eigener.empty() ? Standardtexte::Text(Standardtext::Schritte) : eigener;
    }
    bool CanSelectMultiple() const override { return false; }
    bool IsSelectionRequired() const override { return true; }
    // Gathers the steps whose State is Current. Without a wizard above the list the result is
    // empty.
    std::vector<UIElement*> GetSelection() const override {
        std::vector<UIElement*> gewaehlte;
        if (const auto* assistent = Element().Naechstes<Controls::Wizard>())
            for (const auto& schritt : assistent->Schritte())
                if (schritt->State() == WizardStepState::Current)
                    gewaehlte.push_back(schritt.get());
        return gewaehlte;
    }
};

class WizardStepItemAutomationPeer final
    : public PeerFuer<Controls::WizardStepItem, Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(WizardStepItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override { return Element().Titel(); }
    std::u16string GetHelpText() const override {
        const std::u16string eigener = PeerFuer::GetHelpText();
        // A help text set on the step wins. Otherwise the text is made from number and count, for
        // instance 2 and 5 for the second of five steps.
        return eigener.empty() ? Formatiere(Standardtexte::Text(Standardtext::SchrittVon), Element().Nummer(),
                                            GetSizeOfSet())
                               : eigener;
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = PeerFuer::GetZustand();
        return IstJetzt() ? zustand | AutomationZustand::Ausgewaehlt : zustand;
    }
    int32_t GetPositionInSet() const override { return Element().Nummer(); }
    int32_t GetSizeOfSet() const override {
        const auto* assistent = Element().Assistent();
        return assistent ? int32_t(assistent->Schritte().size()) : 0;
    }

    UIElement* SelectionContainer() const override {
        return Element().Naechstes<Controls::WizardSchrittliste>();
    }
    // Tries to go first and asks for the state afterwards, so a refusal on the step that is
    // already current is no error. Otherwise FuehrtZurueck tells the two failures apart: a step
    // that leads back was held up by its page, any other lies ahead and can't be reached from the
    // list.
    void Select() override {
        if (!Aktives(u"Wählen").Gehe() && !IstJetzt())
            throw InvalidOperationException(Element().FuehrtZurueck() ? u"Die Seite wird nicht verlassen."
                                                                      : u"Vorwärts geht es nur über Weiter.");
    }
    // One step at a time is selected and one is required, so a step can be neither added nor taken
    // away by itself.
    void AddToSelection() override { WirfEinzig(); }
    void RemoveFromSelection() override { WirfEinzig(); }

private:
    bool IstJetzt() const { return Element().State() == WizardStepState::Current; }
    [[noreturn]] static void WirfEinzig() {
        throw InvalidOperationException(u"Die Schrittliste hat genau einen gewählten Schritt.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

void WizardSchrittliste::Aufbau() {
    Border::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Liste);
}

Ref<Automation::Peers::AutomationPeer> WizardSchrittliste::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::WizardStepListAutomationPeer>(*this);
}

TERVAN_DEFINIERE(WizardStepItem, StatePropertyKey);
TERVAN_DEFINIERE(WizardStepItem, NummerPropertyKey);
TERVAN_DEFINIERE(WizardStepItem, TitelPropertyKey);
TERVAN_DEFINIERE(WizardStepItem, FuehrtZurueckPropertyKey);

// The page owns its step through schritt_, so the step refers to it weakly. A Ref here would close
// a circle that keeps both alive.
WizardStepItem::WizardStepItem(WizardPage& seite) : seite_(&seite) {}

void WizardStepItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &WizardStepItem::Gedrueckt);
}

void WizardStepItem::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Listeneintrag);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
}

Ref<Automation::Peers::AutomationPeer> WizardStepItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::WizardStepItemAutomationPeer>(*this);
}

bool WizardStepItem::Gehe() {
    // Empty once the page is gone. Otherwise the local Ref keeps the page alive during GoBackTo,
    // even if a handler removes it from the wizard meanwhile.
    const Ref<WizardPage> seite = seite_.Hole();
    Wizard* assistent = Assistent();
    return seite && assistent && assistent->GoBackTo(*seite);
}

void WizardStepItem::Gedrueckt(Eingabe::PointerEventArgs& e) {
    // Only a press that really led back counts as handled; one on a step ahead is left unhandled,
    // as are the other buttons.
    if (e.GeaenderteTaste == Eingabe::ZeigerTasten::Links)
        e.Handled = Gehe();
}

} // namespace Tervan::UI::Controls
