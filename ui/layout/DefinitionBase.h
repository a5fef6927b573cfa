#pragma once

#include "ui/layout/GridLength.h"
#include "ui/layout/Spurliste.h"

namespace Tervan::UI::Layout {

/// A row or a column of a grid.
class DefinitionBase : public Spurangabe {
    TERVAN_KLASSE(DefinitionBase, Spurangabe, u"Tervan.UI.Layout")

public:
    GridLength Laenge() const { return laenge_; }
    void SetLaenge(GridLength wert) { Setze(laenge_, wert); }
    double Min() const { return min_; }
    void SetMin(double wert);
    /// Below Min it counts as Min.
    double Max() const { return max_; }
    void SetMax(double wert);

    // Where the track lies since the last layout.
    double ActualSize() const { return groesse_; }
    double Offset() const { return offset_; }
    /// For who has just set a length and knows what will come of it.
    void NimmVorweg(double groesse) { groesse_ = groesse; }

    // For errors.
    static constexpr const char16_t* Parametername = u"definition";
    static constexpr const char16_t* SchonVergeben =
        u"Die Definition gehört schon zu einem Grid; zuerst dort entfernen.";

private:
    friend class GridAchse;
    void Geloest() override { groesse_ = offset_ = 0; }

    GridLength laenge_ = GridLength::Star();
    double min_ = 0, max_ = Unendlich;
    double groesse_ = 0, offset_ = 0;
};

class RowDefinition : public DefinitionBase {
    TERVAN_KLASSE(RowDefinition, DefinitionBase, u"Tervan.UI.Layout")

public:
    GridLength Height() const { return Laenge(); }
    void SetHeight(GridLength wert) { SetLaenge(wert); }
    double MinHeight() const { return Min(); }
    void SetMinHeight(double wert) { SetMin(wert); }
    double MaxHeight() const { return Max(); }
    void SetMaxHeight(double wert) { SetMax(wert); }
};

class ColumnDefinition : public DefinitionBase {
    TERVAN_KLASSE(ColumnDefinition, DefinitionBase, u"Tervan.UI.Layout")

public:
    GridLength Width() const { return Laenge(); }
    void SetWidth(GridLength wert) { SetLaenge(wert); }
    double MinWidth() const { return Min(); }
    void SetMinWidth(double wert) { SetMin(wert); }
    double MaxWidth() const { return Max(); }
    void SetMaxWidth(double wert) { SetMax(wert); }
};

template <typename T>
using DefinitionCollection = Spurliste<T>;

} // namespace Tervan::UI::Layout
