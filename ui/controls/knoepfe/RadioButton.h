#pragma once

#include "ui/controls/knoepfe/ToggleButton.h"

namespace Tervan::UI::Controls {

/// One of several choices. Checking it takes the check from the others of its
/// group: those of the same group name in the whole window; without a name, its
/// neighbours. Tab leads to the checked one, arrow keys move the check. Classes
/// derived from it belong to no group.
class RadioButton : public ToggleButton {
    TERVAN_KLASSE(RadioButton, ToggleButton, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, GroupName)
    void OnToggle() override { SetIsChecked(true); }

protected:
    void Aufbau() override;
    void OnIsCheckedChanged(std::optional<bool> wert) override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Size ArrangeOverride(Size endgueltig) override;
    void SichtbarWieder() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    static void NachAbgang(Visual& teilbaum, UIElement& eltern);
    void NameGeaendert(const std::u16string& alt, const std::u16string& neu);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    std::u16string WirksamerName() const;
    using Gruppe = std::vector<RadioButton*>;
    Gruppe EigeneGruppe();
    /// For a name, those in the whole tree; without one, the children of the parent.
    static Gruppe GruppeBei(Visual* imBaum, Visual* eltern, std::u16string_view name);
    static void SetzeTabHalte(const Gruppe& gruppe);

    const Visual* wurzel_ = nullptr; // where the button was last arranged; only compared
};

/// The group of all radio buttons below an element that name none themselves.
class RadioButtonGroup final : public Objekt {
    TERVAN_KLASSE(RadioButtonGroup, Objekt, u"Tervan.UI.Controls")

public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(std::u16string, GroupName)
};

} // namespace Tervan::UI::Controls
