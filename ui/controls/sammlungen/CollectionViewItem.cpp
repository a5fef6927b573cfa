#include "ui/controls/sammlungen/CollectionViewItem.h"

#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/listen/Zeilenvorlage.h"
#include "ui/controls/sammlungen/CollectionView.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Automation::Peers {

class CollectionViewItemAutomationPeer final
    : public PeerFuer<Controls::CollectionViewItem, Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(CollectionViewItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override { return SelectorItemAutomationPeer::Zeilenname(*this); }
    Objekt* GetPattern(PatternInterface muster) override {
        return Als<Controls::Gruppenteil>(Element().DataContext()) ? nullptr : PeerFuer::GetPattern(muster);
    }
    UIElement* SelectionContainer() const override { return Element().Besitzer(); }
    void Select() override { Ansicht(u"Wählen").SetSelectedItem(Element().DataContext()); }
    void AddToSelection() override {
        if (!Element().IsSelected())
            Select();
    }
    void RemoveFromSelection() override {
        if (Element().IsSelected())
            Ansicht(u"Aus der Auswahl entfernen").SetSelectedItem(nullptr);
    }

private:
    Controls::CollectionView& Ansicht(std::u16string_view aktion) const {
        auto* ansicht = Aktives(aktion).Besitzer();
        if (!ansicht)
            throw InvalidOperationException(u"Die Liste gibt es nicht mehr.");
        return *ansicht;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

bool Gruppenteil::Equals(const Objekt& anderes) const {
    const auto* teil = dynamic_cast<const Gruppenteil*>(&anderes);
    return teil && teil->Kopf == Kopf &&
           (teil->Gruppe == Gruppe || (Gruppe && teil->Gruppe && Gruppe->Equals(*teil->Gruppe)));
}

size_t Gruppenteil::GetHashCode() const { return (Gruppe ? Gruppe->GetHashCode() : 0) * 2 + Kopf; }

std::u16string Gruppenteil::ToString() const {
    return u"Gruppenteil { Gruppe = " + (Gruppe ? Gruppe->ToString() : std::u16string()) + u", Kopf = " +
           (Kopf ? u"True" : u"False") + u" }";
}

TERVAN_DEFINIERE(CollectionViewItem, IsSelectedPropertyKey,
                 .Changed = &CollectionViewItem::GewaehltGeaendert);
TERVAN_DEFINIERE(CollectionViewItem, IsCurrentPropertyKey);

void CollectionViewItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // the list has the keyboard
    PointerPressedEvent.RegisterClassHandler(Klasse(), &CollectionViewItem::BeimDruck);
}

void CollectionViewItem::Aufbau() {
    ContentControl::Aufbau();
    SetHorizontalContentAlignment(UI::HorizontalAlignment::Stretch);
    Abonniere(DataContextProperty, Rueckruf<>(this, &CollectionViewItem::Zeige));
    Zeige();
}

ControlTemplate* CollectionViewItem::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<CollectionViewItem>([](CollectionViewItem&, VorlagenKontext& kontext) {
            auto zeile = Neu<Border>();
            zeile->SetChild(Darsteller(kontext));
            return FluentZeile(
                kontext, zeile,
                {[](const Control& c) { return static_cast<const CollectionViewItem&>(c).IsSelected(); },
                 [](const Control& c) { return static_cast<const CollectionViewItem&>(c).IsCurrent(); }});
        });
    return vorlage.get();
}

Ref<Style> CollectionViewItem::Aussehen() {
    using namespace Themes;
    return Stil<CollectionViewItem>({
        {PaddingProperty, Masse::ZeileAbstand},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {MinHeightProperty, Masse::ZeileHoehe},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Automation::Peers::AutomationPeer> CollectionViewItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::CollectionViewItemAutomationPeer>(*this);
}

void CollectionViewItem::Zeige() {
    const Ref<CollectionView> ansicht = besitzer_.Hole();
    if (!ansicht)
        return;
    const Ref<Objekt> eintrag = DataContext();
    const auto* teil = Als<Gruppenteil>(eintrag);
    SetContentTemplate(!teil        ? ansicht->ItemTemplate()
                       : teil->Kopf ? ansicht->GroupHeaderTemplate()
                                    : ansicht->GroupFooterTemplate());
    SetContent(teil ? teil->Gruppe : eintrag);
    Automation().SetRolle(teil ? Automation::AutomationRolle::Text
                               : Automation::AutomationRolle::Listeneintrag);
    SetIsSelected(ansicht->auswahl_.Enthaelt(eintrag));
}

void CollectionViewItem::GewaehltGeaendert() {
    Automation().SetZustand(Automation::AutomationZustand::Ausgewaehlt, IsSelected());
}

void CollectionViewItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    const Ref<CollectionView> ansicht = besitzer_.Hole();
    if (!ansicht || e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    e.Handled = true;
    ansicht->Geklickt(*this);
}

} // namespace Tervan::UI::Controls
