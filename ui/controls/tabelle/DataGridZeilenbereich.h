#pragma once

#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/controls/tabelle/DataGridColumn.h"
#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Controls {

class DataGridCell;
class DataGridRow;

/// The scrolling rows of a grid. Only those in sight exist; it draws what lies behind their cells itself.
class DataGridZeilenbereich : public FrameworkElement, public Layout::IScrollInhalt {
    TERVAN_KLASSE(DataGridZeilenbereich, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit DataGridZeilenbereich(DataGrid& grid) : grid_(grid) {}

    Size ExtentSize() const override;
    Point Offset() const override;
    void SetOffset(Point offset) override;
    Size Ausschnitt() const { return ausschnitt_; }
    void RolleInsBild(int32_t zeile, int32_t spalte);

    /// In order; the one with an open editor may stand before or behind the others.
    std::span<const Ref<DataGridRow>> Zeilen() const { return zeilen_; }
    /// Null where none exists now.
    DataGridCell* ZelleBei(int32_t zeile, const DataGridColumn& spalte) const;
    int32_t ZeileBei(double y) const;
    struct Streifen {
        double Oben, Hoehe;
    };
    Streifen ZeileLage(int32_t zeile) const;
    /// Of row details and group headers.
    double DetailsBreite() const;
    /// Cells exist for these columns only.
    bool ImFenster(int32_t spalte) const;
    /// -1 while all rows are equally high.
    int32_t GanzSichtbareZeilen() const;

    void Aendere(const ZeilenAenderung& aenderung);
    void ZeigeZeileNeu(int32_t zeile);
    void AktualisiereAuswahl();
    void SpaltenNeuAufbauen();

private:
    DataGrid& grid_;
    Size ausschnitt_;
    std::vector<Ref<DataGridRow>> zeilen_;
};

} // namespace Tervan::UI::Controls
