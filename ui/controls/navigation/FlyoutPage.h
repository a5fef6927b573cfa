#pragma once

#include "ui/controls/ansichten/SplitView.h"
#include "ui/controls/navigation/Page.h"

namespace Tervan::UI::Controls {

enum class FlyoutLayoutBehavior : uint8_t {
    Default, // beside each other where there is room
    Split,
    Popover, // the flyout slides over the detail
};
TERVAN_AUFZAEHLUNG(FlyoutLayoutBehavior, Default, Split, Popover)

/// A page to choose from, and what was chosen.
class FlyoutPage : public Control {
    TERVAN_KLASSE(FlyoutPage, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Detail)
    TERVAN_STANDARDEREIGNIS(IsPresentedChanged)

public:
    FlyoutPage();

    TERVAN_EIGENSCHAFT(Ref<ContentPage>, Flyout)
    TERVAN_EIGENSCHAFT(Ref<UIElement>, Detail)
    /// The flyout can be seen.
    TERVAN_EIGENSCHAFT(bool, IsPresented)
    TERVAN_EIGENSCHAFT(Controls::FlyoutLayoutBehavior, FlyoutLayoutBehavior)
    Ereignis<FlyoutPage&> IsPresentedChanged;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    static void RichteKlasseEin();
    bool Nebeneinander() const { return teiler_->DisplayMode() == SplitViewDisplayMode::Inline; }
    void InhaltGeaendert();
    void Gezeigt();
    void BereichGeoeffnet(SplitView&) { SetIsPresented(true); }
    void BereichGeschlossen(SplitView&);

    const Ref<SplitView> teiler_;
};

} // namespace Tervan::UI::Controls
