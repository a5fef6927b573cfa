#pragma once

#include "ui/core/eingabe/DragDrop.h"
#include "ui/vorlagen/HeaderedContentControl.h"

namespace Tervan::UI::Controls {

class TabControl;

/// The edge at which the headers stand.
enum class TabStripPlacement : uint8_t { Top, Bottom, Left, Right };
TERVAN_AUFZAEHLUNG(TabStripPlacement, Top, Bottom, Left, Right)

/// A tab: shows its header in the strip. The TabControl shows its content.
class TabItem : public HeaderedContentControl {
    TERVAN_KLASSE(TabItem, HeaderedContentControl, u"Tervan.UI.Controls")

public:
    /// That of the TabControl.
    TERVAN_LESBARE_EIGENSCHAFT(Controls::TabStripPlacement, TabStripPlacement)

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class TabControl;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    TabControl* Besitzer() const;
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeimFokus(RoutedEventArgs& e);
    void BeimFokusverlust(RoutedEventArgs& e);
    void BeimZiehen(Eingabe::DragEventArgs& e);
    void BeimZiehenWeg(Eingabe::DragEventArgs& e);
    void BeimAblegen(Eingabe::DragEventArgs& e);
};

} // namespace Tervan::UI::Controls
