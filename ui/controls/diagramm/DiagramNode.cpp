/*
 * Makes a node known to assistive technology and tells the surface when the node moves. The peer
 * reads the edges of the surface for its help text and passes requests to select or scroll on to
 * it. A new X or Y goes through OrtGeaendert to the surface, which then lays out anew and forgets
 * its stored routes.
 */
#include "ui/controls/diagramm/DiagramNode.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Automation::Peers {

class DiagramNodeAutomationPeer final
    : public PeerFuer<Controls::DiagramNode, Provider::ISelectionItemProvider,
                      Provider::IScrollItemProvider> {
    TERVAN_KLASSE(DiagramNodeAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    /// Where its edges lead, and whence they come.
    std::u16string GetHelpText() const override {
        std::u16string text = PeerFuer::GetHelpText();
        auto fuege = [&](Controls::Standardtext muster, Controls::DiagramNode& anderer) {
            const std::u16string name = UIElementAutomationPeer::CreatePeerForElement(anderer).GetName();
            text += (text.empty() ? u"" : u", ") + Formatiere(Controls::Standardtexte::Text(muster), name);
        };
        // Goes through all edges of the diagram. One that leads from the node back to itself meets
        // the first case and is told once; one with an open end is left out.
        if (const auto* diagramm = Element().Surface())
            for (const auto& kante : diagramm->Edges) {
                if (kante->Source() == &Element() && kante->Target())
                    fuege(Controls::Standardtext::KanteNach, *kante->Target());
                else if (kante->Target() == &Element() && kante->Source())
                    fuege(Controls::Standardtext::KanteVon, *kante->Source());
            }
        return text;
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = PeerFuer::GetZustand();
        return Element().IsSelected() ? zustand | AutomationZustand::Ausgewaehlt : zustand;
    }

    UIElement* SelectionContainer() const override { return Element().Surface(); }
    // Without adding, SelectNodes also drops the selected edges.
    void Select() override { Aktive(u"Wählen").SelectNodes({&Element()}, false); }
    void AddToSelection() override { Aktive(u"Zur Auswahl hinzufügen").SelectNodes({&Element()}, true); }
    void RemoveFromSelection() override { Aktive(u"Aus der Auswahl entfernen").AusAuswahl(Element()); }
    void ScrollIntoView() override { Flaeche().ScrollIntoView(&Element()); }

private:
    Controls::DiagramSurface& Flaeche() const {
        if (auto* flaeche = Element().Surface())
            return *flaeche;
        throw InvalidOperationException(u"Der Knoten gehört zu keiner Diagrammfläche.");
    }
    // The test for a disabled element comes before the search for the surface. ScrollIntoView
    // calls Flaeche directly and so does without that test.
    Controls::DiagramSurface& Aktive(std::u16string_view aktion) const {
        ElementNotEnabledException::WennInaktiv(Owner(), aktion);
        return Flaeche();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

// Finite values only: a NaN or an infinity would spoil the extent that the surface works out from
// WorldRect.
TERVAN_DEFINIERE(DiagramNode, XProperty, .Changed = &DiagramNode::OrtGeaendert, .Validate = IstEndlich);
TERVAN_DEFINIERE(DiagramNode, YProperty, .Changed = &DiagramNode::OrtGeaendert, .Validate = IstEndlich);
// Needs no callback, since the surface sets this together with its own list of selected nodes.
TERVAN_DEFINIERE(DiagramNode, IsSelectedPropertyKey);

void DiagramNode::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false); // the diagram has the keyboard
    BorderThicknessProperty.OverrideMetadata(Klasse(), Thickness{1, 1, 1, 1});
    PaddingProperty.OverrideMetadata(Klasse(), Thickness{6, 4, 6, 4});
}

void DiagramNode::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Listeneintrag);
}

Ref<Automation::Peers::AutomationPeer> DiagramNode::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DiagramNodeAutomationPeer>(*this);
}

void DiagramNode::OrtGeaendert() {
    // A place set before the node joins a diagram isn't lost: KnotenDazu calls KnotenGeaendert
    // when it is put in.
    if (flaeche_)
        flaeche_->KnotenGeaendert();
}

} // namespace Tervan::UI::Controls
