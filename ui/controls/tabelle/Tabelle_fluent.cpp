#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/DataGridColumnHeader.h"
#include "ui/controls/tabelle/DataGridKopfzeile.h"
#include "ui/controls/tabelle/DataGridZeilenbereich.h"
#include "ui/layout/Grid.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using namespace Themes;

Ref<Style> DataGridColumnHeader::Aussehen() { return Stil<DataGridColumnHeader>({}); }

Ref<Style> DataGrid::Aussehen() { return Stil<DataGrid>({}); }

} // namespace Tervan::UI::Controls
