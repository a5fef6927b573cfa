#include "ui/controls/reiter/SelectorBar.h"

#include "ui/controls/knoepfe/ButtonBaseAutomationPeer.h"
#include "ui/controls/reiter/Reiterleiste.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Automation::Peers {

class SelectorBarItemAutomationPeer final
    : public PeerFuer<Controls::SelectorBarItem, Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(SelectorBarItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    UIElement* SelectionContainer() const override { return Element().Naechstes<Controls::SelectorBar>(); }
    void Select() override { Aktives(u"Wählen").OnClick(); }
    void AddToSelection() override {
        if (!Element().IsSelected())
            throw InvalidOperationException(u"Die Leiste erlaubt nur eine Auswahl.");
    }
    void RemoveFromSelection() override {
        if (Element().IsSelected())
            throw InvalidOperationException(u"Hier muss ein Eintrag gewählt bleiben.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

// An item ---------------------------------------------------------------------------------

TERVAN_DEFINIERE(SelectorBarItem, TextProperty, .Changed = &SelectorBarItem::Beschrifte);
TERVAN_DEFINIERE(SelectorBarItem, IconProperty, .Changed = &SelectorBarItem::Beschrifte);
TERVAN_DEFINIERE(SelectorBarItem, IsSelectedProperty, .Changed = &SelectorBarItem::Gewaehlt);

void SelectorBarItem::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void SelectorBarItem::Aufbau() {
    ButtonBase::Aufbau();
    HoereMit();
    Automation().SetRolle(Automation::AutomationRolle::Registerkarte);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
}

Ref<Automation::Peers::AutomationPeer> SelectorBarItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SelectorBarItemAutomationPeer>(*this);
}

void SelectorBarItem::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    ButtonBase::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty || &eigenschaft == &VisibilityProperty)
        if (const auto leiste = Leiste())
            leiste->SetzeTabHalt();
}

Ref<SelectorBar> SelectorBarItem::Leiste() const {
    const Ref<SelectorBar> leiste = leiste_.Hole();
    return leiste && leiste->Items.Contains(this) ? leiste : nullptr;
}

void SelectorBarItem::Beschrifte() {
    auto reihe = Neu<Layout::HorizontalStackLayout>();
    reihe->SetSpacing(6);
    if (Icon())
        reihe->FuegeHinzu(PathIcon::Mit(Icon(), 16));
    auto text = Neu<TextBlock>();
    text->SetText(Text());
    text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    reihe->FuegeHinzu(text);
    SetContent(reihe);
    Automation().SetName(Text());
}

void SelectorBarItem::Gewaehlt() {
    Automation().SetZustand(Automation::AutomationZustand::Ausgewaehlt, IsSelected());
    if (const auto leiste = IsSelected() ? Leiste() : nullptr)
        leiste->Waehle(this);
}

void SelectorBarItem::OnClick() {
    SignalArgs::Bereich bereich;
    SetIsSelected(true);
    ButtonBase::OnClick();
}

// The bar ---------------------------------------------------------------------------------

void SelectorBar::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false); // the items can have the focus
    KeyDownEvent.RegisterClassHandler(Klasse(), &SelectorBar::BeiTaste);
}

SelectorBar::SelectorBar() : leiste_(Neu<Reiterleiste>()), reihe_(Neu<Layout::HorizontalStackLayout>()) {}

void SelectorBar::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerliste);
    reihe_->SetMargin({3, 3, 3, 3}); // for the frame of the focus
    leiste_->SetKoepfe(reihe_);
    AddVisualChild(leiste_);
    Items.Geaendert += {this, &SelectorBar::EintraegeGeaendert};
}

void SelectorBar::SetSelectedItem(const Ref<SelectorBarItem>& wert) {
    if (!wert)
        return Waehle(nullptr);
    if (!Items.Contains(wert.get()))
        throw ArgumentException(u"Der Eintrag gehört nicht zu dieser Leiste.", u"value");
    wert->SetIsSelected(true);
    Waehle(wert);
}

void SelectorBar::Beschrifte(const std::vector<Name>& namen, int32_t gewaehlter) {
    while (Items.Count() > int32_t(namen.size()))
        Items.RemoveAt(Items.Count() - 1);
    for (int32_t i = 0; i < int32_t(namen.size()); i++) {
        if (i == Items.Count())
            Items.Add(Neu<SelectorBarItem>());
        Items[i].SetText(namen[size_t(i)].Text);
        Items[i].SetIcon(namen[size_t(i)].Icon);
    }
    SetSelectedItem(gewaehlter < 0 ? nullptr : &Items[gewaehlter]);
}

void SelectorBar::EintraegeGeaendert() {
    Layout::StelleIn(*reihe_, Items.Stand());
    for (const auto& eintrag : Items.Stand())
        eintrag->leiste_ = Schwach<SelectorBar>(this);
    if (gewaehlt_ && !Items.Contains(gewaehlt_.get()))
        Waehle(nullptr);
    for (const auto& eintrag : Items.Stand())
        if (eintrag->IsSelected()) // as a new one may be
            Waehle(eintrag);
    SetzeTabHalt();
}

void SelectorBar::Waehle(Ref<SelectorBarItem> eintrag) {
    if (eintrag == gewaehlt_)
        return;
    if (const Ref<SelectorBarItem> alter = std::exchange(gewaehlt_, std::move(eintrag)))
        alter->SetIsSelected(false);
    SetzeTabHalt();
    leiste_->Zeige(gewaehlt_.get());
    SelectionChanged(*this);
}

static bool IstErreichbar(const SelectorBarItem& eintrag) {
    return eintrag.IsEnabled() && eintrag.Visibility() == Visibility::Visible;
}

/// Tab stops at the selected item, or else at the first that can be selected.
void SelectorBar::SetzeTabHalt() {
    const auto eintraege = Items.Stand();
    const SelectorBarItem* halt = nullptr;
    for (const auto& eintrag : eintraege)
        if (IstErreichbar(*eintrag) && (!halt || eintrag == gewaehlt_))
            halt = eintrag.get();
    for (const auto& eintrag : eintraege)
        eintrag->SetValue(IsTabStopProperty, eintrag == halt, Vorrang::Theme);
}

void SelectorBar::BeiTaste(Eingabe::KeyEventArgs& e) {
    const int32_t hier = Items.IndexOf(Als<SelectorBarItem>(e.Source));
    if (hier < 0 || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    int32_t ziel, schritt = 1;
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::Home:
        ziel = 0;
        break;
    case Key::End:
        ziel = Items.Count() - 1;
        schritt = -1;
        break;
    case Key::Left:
        ziel = hier - 1;
        schritt = -1;
        break;
    case Key::Right:
        ziel = hier + 1;
        break;
    default:
        return;
    }
    while (ziel >= 0 && ziel < Items.Count() && !IstErreichbar(Items[ziel]))
        ziel += schritt;
    if (ziel < 0 || ziel >= Items.Count())
        return;
    e.Handled = true;
    const Ref<SelectorBarItem> eintrag = &Items[ziel];
    eintrag->SetIsSelected(true);
    eintrag->Focus();
}

} // namespace Tervan::UI::Controls
