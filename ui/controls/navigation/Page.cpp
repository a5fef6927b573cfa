/*
 * Registers the properties of Page, ToolbarItem and ContentPage and ties their changes to events,
 * so that whoever shows a title, an icon or a command can follow it.
 */
#include "ui/controls/navigation/Page.h"

#include "ui/controls/navigation/Frame.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Page, TitleProperty, .Changed = &Page::TitelGeaendert);
TERVAN_DEFINIERE(Page, NavigationCacheModeProperty, .Validate = IstMitglied<Controls::NavigationCacheMode>);
TERVAN_DEFINIERE(ToolbarItem, TextProperty, .Changed = &ToolbarItem::MeldeAenderung);
TERVAN_DEFINIERE(ToolbarItem, IconProperty, .Changed = &ToolbarItem::MeldeAenderung);
TERVAN_DEFINIERE(ToolbarItem, OrderProperty, .Changed = &ToolbarItem::MeldeAenderung,
                 .Validate = IstMitglied<ToolbarItemOrder>);
TERVAN_DEFINIERE(ToolbarItem, IsEnabledProperty, .DefaultValue = true,
                 .Changed = &ToolbarItem::MeldeAenderung);
TERVAN_DEFINIERE(ContentPage, IconProperty, .Changed = &ContentPage::IconGeaendert);

// Page holds its frame weakly, so the result is null once the frame is gone. The bare pointer does
// not keep the frame alive.
Frame* Page::Frame() const { return Als<Controls::Frame>(frame_.Hole().get()); }

void Page::TitelGeaendert() {
    // The automation name is set first, so listeners to the event already find the new one.
    Automation().SetName(Title());
    BeschriftungGeaendert();
}

void ContentPage::Aufbau() {
    Page::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

} // namespace Tervan::UI::Controls
