#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"

namespace Tervan::UI::Controls {

/// A button that leads to an address, as a link in a text does.
class HyperlinkButton : public ButtonBase {
    TERVAN_KLASSE(HyperlinkButton, ButtonBase, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, NavigateUri)
    /// Set by the first click.
    TERVAN_EIGENSCHAFT(bool, IsVisited)

    void OnClick() override;

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void Folge(Sammler& fehler);

    int tiefe_ = 0; // of clicks by their own handlers
};

} // namespace Tervan::UI::Controls
