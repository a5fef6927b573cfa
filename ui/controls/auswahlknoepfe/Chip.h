#pragma once

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Controls {

class ChipGroup;

/// A small button for a keyword or a filter, alone or in a ChipGroup:
///
///     auto chip = Neu<Chip>();
///     chip->SetContent(u"Entwurf");
///     chip->SetIsCloseIconVisible(true);
///     chip->AddHandler(Chip::CloseIconClickEvent, …); // takes it away; it doesn't do so itself
class Chip : public ToggleButton {
    TERVAN_KLASSE(Chip, ToggleButton, u"Tervan.UI.Controls")

public:
    /// Clicks switch it on and off. Those in a group all can be.
    TERVAN_EIGENSCHAFT(bool, IsCheckable)
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Icon)
    /// While it is on, a check mark takes the place of the icon.
    TERVAN_EIGENSCHAFT(bool, IsCheckedIconVisible)
    TERVAN_LESBARE_EIGENSCHAFT(bool, HakenSichtbar)
    /// A cross at its end; Delete and Backspace do the same.
    TERVAN_EIGENSCHAFT(bool, IsCloseIconVisible)
    static const RoutedEvent<RoutedEventArgs> CloseIconClickEvent;

    void OnToggle() override;
    bool IstGewaehlt() const { return IsCheckable() && IsChecked() == true; }
    bool IstHervorgehoben() const override { return IstGewaehlt(); }
    /// What it is for assistive programs.
    Automation::AutomationRolle WirksameRolle() const;

protected:
    bool PruefeDreiZustaende(bool wert) const override;
    void OnIsCheckedChanged(std::optional<bool> wert) override;
    void Aufbau() override;
    void OnApplyTemplate() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class ChipGroup;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    ChipGroup* Gruppe() const;
    void Nachfuehren();
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void Schliesse(UIElement&, RoutedEventArgs& e);
};

/// The cross on a chip. Easier to hit than it is large, most of all for fingers.
class Schliessknopf : public Button {
    TERVAN_KLASSE(Schliessknopf, Button, u"Tervan.UI.Controls")

protected:
    bool HitTestCore(Point lokal) override;
    bool ImKlickbereich(Point punkt, Eingabe::ZeigerArt art) const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

} // namespace Tervan::UI::Controls
