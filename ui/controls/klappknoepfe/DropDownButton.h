#pragma once

#include "ui/controls/klappknoepfe/Klappteil.h"
#include "ui/controls/knoepfe/Button.h"

namespace Tervan::UI::Controls {

/// A button from which something drops down with each click.
class DropDownButton : public Button {
    TERVAN_KLASSE(DropDownButton, Button, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Content=\"Klappknopf\"")

public:
    /// A ContextMenu, or any other element.
    TERVAN_EIGENSCHAFT(Ref<UIElement>, Flyout)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsFlyoutOpen)
    void OnClick() override;

    /// For templates: the arrow beside some content.
    static Ref<UIElement> MitPfeil(const Ref<UIElement>& inhalt);
    /// The same around PART_Inhalt, inside the padding of the button.
    static Ref<UIElement> MitPfeil(VorlagenKontext& kontext);
    /// The keys that let something drop down.
    static bool OeffnetKlappe(const Eingabe::KeyEventArgs& e);

    const Ref<Klappteil> Klappe = Neu<Klappteil>(*this, Rueckruf<>(this, &DropDownButton::KlappeGewechselt));

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<UIElement> NimmFlyout(UIElement* neu) { return Klappteil::PruefeBesitz(*this, neu), neu; }
    void FlyoutGeaendert(UIElement* alt, UIElement* neu) { Klappe->FlyoutGewechselt(alt, neu); }
    void KlappeGewechselt() { SetIsFlyoutOpen(Klappe->IstOffen()); }
    void BeiTaste(Eingabe::KeyEventArgs& e);
};

} // namespace Tervan::UI::Controls
