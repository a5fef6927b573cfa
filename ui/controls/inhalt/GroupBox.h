#pragma once

#include "ui/layout/DockPanel.h"
#include "ui/vorlagen/HeaderedContentControl.h"

namespace Tervan::UI::Controls {

/// A border around content that belongs together, under a header that says why.
class GroupBox : public HeaderedContentControl {
    TERVAN_KLASSE(GroupBox, HeaderedContentControl, u"Tervan.UI.Controls")

public:
    /// For templates: the header, and below it a border with the content.
    static Ref<Layout::DockPanel> Aufbau(VorlagenKontext& kontext);

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

} // namespace Tervan::UI::Controls
