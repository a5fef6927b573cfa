/*
 * Shows a flyout and a detail in a SplitView, beside each other or with the flyout on top.
 * MeasureOverride picks the mode from FlyoutLayoutBehavior and the width. IsPresented and the pane
 * follow each other: Gezeigt hands the property to the pane, and the pane's events hand its state
 * back.
 */
#include "ui/controls/navigation/FlyoutPage.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(FlyoutPage, FlyoutProperty, .Changed = &FlyoutPage::InhaltGeaendert);
TERVAN_DEFINIERE(FlyoutPage, DetailProperty, .Changed = &FlyoutPage::InhaltGeaendert);
TERVAN_DEFINIERE(FlyoutPage, IsPresentedProperty, .Changed = &FlyoutPage::Gezeigt);
TERVAN_DEFINIERE(FlyoutPage, FlyoutLayoutBehaviorProperty, .Changed = &FlyoutPage::InvalidateMeasure,
                 .Validate = IstMitglied<Controls::FlyoutLayoutBehavior>);

void FlyoutPage::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

FlyoutPage::FlyoutPage() : teiler_(Neu<SplitView>()) {}

void FlyoutPage::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    teiler_->SetOpenPaneLength(280);
    teiler_->PaneOpened += {this, &FlyoutPage::BereichGeoeffnet};
    teiler_->PaneClosed += {this, &FlyoutPage::BereichGeschlossen};
    AddVisualChild(teiler_);
}

void FlyoutPage::InhaltGeaendert() {
    teiler_->SetPane(Ref<Objekt>(Flyout()));
    teiler_->SetContent(Ref<Objekt>(Detail()));
}

// Side by side, false doesn't close the pane, but the event is raised all the same.
void FlyoutPage::Gezeigt() {
    if (IsPresented() || !Nebeneinander())
        teiler_->SetIsPaneOpen(IsPresented());
    IsPresentedChanged(*this);
}

void FlyoutPage::BereichGeschlossen(SplitView&) {
    if (!Nebeneinander())
        SetIsPresented(false);
}

Size FlyoutPage::MeasureOverride(Size verfuegbar) {
    constexpr double breit = 720;
    // With Default, a width of 720 puts them beside each other and 719 doesn't.
    const bool neben = FlyoutLayoutBehavior() == FlyoutLayoutBehavior::Split ||
                       (FlyoutLayoutBehavior() == FlyoutLayoutBehavior::Default && verfuegbar.Width >= breit);
    teiler_->SetPaneBackground(Themes::Suche(*this, Themes::Farben::KlappFlaeche));
    if (neben != Nebeneinander()) {
        // Read before the switch, as the pane's events can change IsPresented during it.
        const bool gezeigt = IsPresented();
        teiler_->SetDisplayMode(neben ? SplitViewDisplayMode::Inline : SplitViewDisplayMode::Overlay);
        teiler_->SetIsPaneOpen(neben || gezeigt);
    }
    return Control::MeasureOverride(verfuegbar);
}

} // namespace Tervan::UI::Controls
