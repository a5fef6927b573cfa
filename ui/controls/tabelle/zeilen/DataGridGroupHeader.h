#pragma once

#include "ui/controls/tabellendaten/Zelltext.h"

namespace Tervan::UI::Controls {

class DataGrid;

/// The band above the first row of a group. A press collapses the group, or expands it again.
class DataGridGroupHeader : public FrameworkElement {
    TERVAN_KLASSE(DataGridGroupHeader, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit DataGridGroupHeader(DataGrid& grid) : grid_(grid) {}

    /// `zeile`: the first one of the group.
    void Zeige(int32_t stufe, int32_t zeile, std::u16string_view text, bool zu);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point lokal) override;
    void SchreibrichtungGeaendert() override;
    void StelleVor(UI::Automation::AutomationDaten& daten) override;

private:
    static void RichteKlasseEin();
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    double Einzug() const { return (stufe_ + 1) * 16; }

    DataGrid& grid_; // holds the row that holds this
    const Ref<Zelltext> schrift_ = Neu<Zelltext>();
    int32_t stufe_ = 0, zeile_ = 0;
    bool zu_ = false;
};

} // namespace Tervan::UI::Controls
