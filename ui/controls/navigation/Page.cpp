#include "ui/controls/navigation/Page.h"

#include "ui/controls/navigation/Frame.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Page, TitleProperty, .Changed = &Page::TitelGeaendert);
TERVAN_DEFINIERE(Page, NavigationCacheModeProperty, .Validate = IstMitglied<Controls::NavigationCacheMode>);
TERVAN_DEFINIERE(ToolbarItem, TextProperty);
TERVAN_DEFINIERE(ToolbarItem, IconProperty);
TERVAN_DEFINIERE(ToolbarItem, OrderProperty, .Validate = IstMitglied<ToolbarItemOrder>);
TERVAN_DEFINIERE(ToolbarItem, IsEnabledProperty, .DefaultValue = true);
TERVAN_DEFINIERE(ContentPage, IconProperty);

Frame* Page::Frame() const { return Als<Controls::Frame>(frame_.Hole().get()); }

void Page::TitelGeaendert() { Automation().SetName(Title()); }

void ContentPage::Aufbau() {
    Page::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

} // namespace Tervan::UI::Controls
