/*
 * Declares a panel that lines its children up along one axis, vertically by default, and two
 * variants of it: one turns the orientation to horizontal as it is set up, the other keeps the
 * defaults.
 */
#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

/// One child behind the other, each as wide as the panel.
class StackPanel : public Panel {
    TERVAN_KLASSE(StackPanel, Panel, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    TERVAN_EIGENSCHAFT(double, Spacing)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    // Neither derived layout overrides this, so both give the same answer.
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    Size ArrangeOverride(Size endgueltig) override;
};

class HorizontalStackLayout : public StackPanel {
    TERVAN_KLASSE(HorizontalStackLayout, StackPanel, u"Tervan.UI.Layout")

protected:
    void Aufbau() override;
};

class VerticalStackLayout : public StackPanel {
    TERVAN_KLASSE(VerticalStackLayout, StackPanel, u"Tervan.UI.Layout")
};

} // namespace Tervan::UI::Layout
