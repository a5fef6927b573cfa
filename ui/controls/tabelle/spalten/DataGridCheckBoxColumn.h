#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Controls {

class CheckBox;

/// What a cell shows of a truth value. Clicks go to the cell.
class DataGridKaestchen : public FrameworkElement {
    TERVAN_KLASSE(DataGridKaestchen, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit DataGridKaestchen(bool dreiZustaende) : dreiZustaende_(dreiZustaende) {}
    ~DataGridKaestchen() override;

    void Zeige(KaestchenZustand zustand);
    KaestchenZustand Zustand() const { return zustand_; }

protected:
    bool HitTestCore(Point) override { return false; }

private:
    Ref<CheckBox> NeuesKaestchen(KaestchenZustand zustand) const;

    const bool dreiZustaende_;
    KaestchenZustand zustand_ = KaestchenZustand::Keins;
    /// One for each state, as boxes that change move; made when first seen.
    std::array<Ref<CheckBox>, 4> kaestchen_;
};

/// A column of truth values. A click on the current cell turns its value round.
class DataGridCheckBoxColumn : public DataGridBoundColumn {
    TERVAN_KLASSE(DataGridCheckBoxColumn, DataGridBoundColumn, u"Tervan.UI.Controls")

public:
    /// Clicks lead to "neither", too, where the value may be absent.
    TERVAN_EIGENSCHAFT(bool, IsThreeState)

    Ref<UIElement> ErzeugeElement() override { return Neu<DataGridKaestchen>(IsThreeState()); }
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) override;
    bool IstSofortSchalter() const override { return true; }
    bool Schalte(Objekt* item, std::u16string& fehler) override;
};

} // namespace Tervan::UI::Controls
