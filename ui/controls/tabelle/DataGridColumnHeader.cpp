/*
 * Fills a column header with the content its column names, or with nothing once the column is
 * gone, and leaves clicks to the button base.
 */
#include "ui/controls/tabelle/DataGridColumnHeader.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DataGridColumnHeader, SortDirectionPropertyKey);

void DataGridColumnHeader::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void DataGridColumnHeader::Aktualisiere() { SetContent(spalte_.Hole() ? spalte_.Hole()->Header() : nullptr); }

void DataGridColumnHeader::OnClick() { ButtonBase::OnClick(); }

} // namespace Tervan::UI::Controls
