#pragma once

#include "ui/vorlagen/HeaderedContentControl.h"

namespace Tervan::UI::Controls {

enum class ExpandDirection : uint8_t { Down, Up, Left, Right };
TERVAN_AUFZAEHLUNG(ExpandDirection, Down, Up, Left, Right)

/// A header that shows and hides the content beside it, by a click on it or with
/// Enter and Space.
class Expander : public HeaderedContentControl {
    TERVAN_KLASSE(Expander, HeaderedContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Expanded)

public:
    TERVAN_EIGENSCHAFT(bool, IsExpanded)
    /// Where the content appears, seen from the header.
    TERVAN_EIGENSCHAFT(Controls::ExpandDirection, ExpandDirection)
    static const RoutedEvent<RoutedEventArgs> ExpandedEvent, CollapsedEvent;

protected:
    void Aufbau() override;
    /// A press counts in PART_Kopfzeile, or anywhere when the template has none.
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void IsExpandedGeaendert(bool alt, bool neu);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void SchalteUm() { SetIsExpanded(!IsExpanded()); }
};

} // namespace Tervan::UI::Controls
