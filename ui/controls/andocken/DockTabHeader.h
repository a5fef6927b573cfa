#pragma once

#include "ui/controls/andocken/DockContent.h"
#include "ui/controls/knoepfe/ButtonBase.h"

namespace Tervan::UI::Controls {

/// The tab of one content. Pressed with the middle button, it closes the content.
class DockTabHeader : public ButtonBase {
    TERVAN_KLASSE(DockTabHeader, ButtonBase, u"Tervan.UI.Controls")

public:
    DockTabHeader(DockTabGroup& gruppe, DockContent& inhalt);
    ~DockTabHeader() override;

    TERVAN_EIGENSCHAFT(bool, IsSelected)

    /// Null once it is gone.
    DockTabGroup* Group() const { return gruppe_.Hole().get(); }
    DockContent& Item() const { return *inhalt_; }

    /// Selects the content in its group and makes it the active one.
    void Waehle();
    /// The content's title has changed, or whether it can be closed.
    void Aktualisiere();
    void OnClick() override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    void Gedrueckt(Eingabe::PointerEventArgs& e);

    const Schwach<DockTabGroup> gruppe_;
    const Ref<DockContent> inhalt_;
};

} // namespace Tervan::UI::Controls
