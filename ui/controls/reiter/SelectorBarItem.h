#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Controls {

class SelectorBar;

/// A name in a selector bar, with a sign before it.
class SelectorBarItem : public ButtonBase {
    TERVAN_KLASSE(SelectorBarItem, ButtonBase, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Icon)
    TERVAN_EIGENSCHAFT(bool, IsSelected)

    void OnClick() override;

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class SelectorBar;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<SelectorBar> Leiste() const;
    void Beschrifte();
    void Gewaehlt();

    Schwach<SelectorBar> leiste_; // the one that it was added to last
};

} // namespace Tervan::UI::Controls
