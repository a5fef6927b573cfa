#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/DataGridRow.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Controls {

using Automation::Peers::AutomationPeer;

Ref<AutomationPeer> DataGrid::OnCreateAutomationPeer() { return Control::OnCreateAutomationPeer(); }
Ref<AutomationPeer> DataGridRow::OnCreateAutomationPeer() { return Control::OnCreateAutomationPeer(); }
Ref<AutomationPeer> DataGridCell::OnCreateAutomationPeer() { return Control::OnCreateAutomationPeer(); }

} // namespace Tervan::UI::Controls
