#pragma once

#include "ui/controls/klappknoepfe/Klappteil.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class Button;

/// Two buttons in one: the larger part clicks, and from the arrow beside it more
/// drops down.
class SplitButton : public ContentControl {
    TERVAN_KLASSE(SplitButton, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Click)
    TERVAN_ABLAGE(u"Content=\"Teilknopf\"")

public:
    static const RoutedEvent<RoutedEventArgs> ClickEvent;
    TERVAN_EIGENSCHAFT(Ref<Befehle::ICommand>, Command)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, CommandParameter)
    /// A ContextMenu, or any other element.
    TERVAN_EIGENSCHAFT(Ref<UIElement>, Flyout)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsFlyoutOpen)

    virtual void OnClick();
    /// Does what a click on the larger part does.
    void LoeseHauptteilAus();
    /// Shows itself as switched on.
    virtual bool IstHervorgehoben() const { return false; }

    const Ref<Klappteil> Klappe = Neu<Klappteil>(*this, Rueckruf<>(this, &SplitButton::KlappeGewechselt));

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<UIElement> NimmFlyout(UIElement* neu) { return Klappteil::PruefeBesitz(*this, neu), neu; }
    void FlyoutGeaendert(UIElement* alt, UIElement* neu) { Klappe->FlyoutGewechselt(alt, neu); }
    void KlappeGewechselt() { SetIsFlyoutOpen(Klappe->IstOffen()); }
    void ReicheBefehlWeiter();

    void Geklickt(RoutedEventArgs& e);
    void TasteRunter(Eingabe::KeyEventArgs& e);
    void TasteHoch(Eingabe::KeyEventArgs& e);
    void FokusVerloren(RoutedEventArgs& e);

    Ref<Button> hauptteil_, pfeilteil_; // of the template
    bool leertaste_ = false;            // is held
};

/// One that stays on or off.
class ToggleSplitButton : public SplitButton {
    TERVAN_KLASSE(ToggleSplitButton, SplitButton, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(IsCheckedChanged)

public:
    TERVAN_EIGENSCHAFT(bool, IsChecked)
    Ereignis<ToggleSplitButton&> IsCheckedChanged;
    void OnClick() override;
    bool IstHervorgehoben() const override { return IsChecked(); }

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void IsCheckedGeaendert() { IsCheckedChanged(*this); }
};

} // namespace Tervan::UI::Controls
