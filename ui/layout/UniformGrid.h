#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// Equal cells, filled row by row.
class UniformGrid : public Panel {
    TERVAN_KLASSE(UniformGrid, Panel, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"Rows=\"2\" Columns=\"2\"")

public:
    // 0: as many as it takes; with neither, as many rows as columns.
    TERVAN_EIGENSCHAFT(int32_t, Rows)
    TERVAN_EIGENSCHAFT(int32_t, Columns)
    /// Where the first row begins.
    TERVAN_EIGENSCHAFT(int32_t, FirstColumn)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    struct Raster {
        int64_t Zeilen, Spalten, Erste;
        bool Begrenzt;
    };
    Raster Berechne() const;
    void ZahlGeaendert();

    bool gemeldet_ = false; // that there would be too many cells
};

} // namespace Tervan::UI::Layout
