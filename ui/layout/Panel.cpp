/*
 * Children go in and out through Endlich, which pairs each change with InvalidateMeasure.
 * PruefeNeuesKind runs before that pair, so a child it refuses by throwing is never attached.
 * Changes of attached positions are passed on to the parent.
 */
#include "ui/layout/Panel.h"

#include "ui/layout/AnchorPanel.h"
#include "ui/layout/Canvas.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Layout {

TERVAN_DEFINIERE(Panel, BackgroundProperty, .Changed = &Panel::InvalidateVisual);

void Panel::FuegeHinzu(const Ref<UIElement>& kind) {
    PruefeNeuesKind(kind.get());
    Endlich([&] { AddVisualChild(kind); }, [&] { InvalidateMeasure(); });
}

void Panel::FuegeEin(size_t index, const Ref<UIElement>& kind) {
    PruefeNeuesKind(kind.get());
    Endlich([&] { InsertVisualChild(index, kind); }, [&] { InvalidateMeasure(); });
}

void Panel::Entferne(UIElement* kind) {
    Endlich([&] { RemoveVisualChild(kind); }, [&] { InvalidateMeasure(); });
}

void Panel::OnRender(Media::DrawingContext& dc) {
    if (auto* pinsel = Background())
        dc.DrawRectangle(pinsel, nullptr, Kasten());
}

void Panel::ElternNeuAnordnen(Visual& element) {
    Visual* eltern = element.VisualParent();
    // Canvas takes a new position by arranging alone, while AnchorPanel has to measure again.
    if (IstGenau<Canvas>(eltern))
        static_cast<Canvas*>(eltern)->InvalidateArrange();
    else if (IstGenau<AnchorPanel>(eltern))
        static_cast<AnchorPanel*>(eltern)->InvalidateMeasure();
}

} // namespace Tervan::UI::Layout
