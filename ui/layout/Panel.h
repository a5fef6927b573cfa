#pragma once

#include "ui/layout/Richtung.h"
#include "ui/layout/UIElementCollection.h"

namespace Tervan::UI::Media {
class Brush;
}

namespace Tervan::UI::Layout {

/// Base of all elements that lay out any number of children.
class Panel : public FrameworkElement {
    TERVAN_KLASSE(Panel, FrameworkElement, u"Tervan.UI.Layout")
    TERVAN_INHALT(Children)

public:
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Background)

    UIElementCollection Children{*this};
    void FuegeHinzu(const Ref<UIElement>& kind);
    void FuegeEin(size_t index, const Ref<UIElement>& kind);
    void Entferne(UIElement* kind);

protected:
    /// Throws when the panel cannot take the child, which may be null.
    virtual void PruefeNeuesKind(UIElement*) {}
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    void OnRender(Media::DrawingContext& dc) override;

    // What attached properties do when they change on a child ------------------------------

    template <typename TPanel>
    static void ElternNeuMessen(Visual& element) {
        if (auto* panel = Als<TPanel>(element.VisualParent()))
            panel->InvalidateMeasure();
    }
    /// For positions, which Canvas and AnchorPanel share. Panels derived from these are not told.
    static void ElternNeuAnordnen(Visual& element);
};

} // namespace Tervan::UI::Layout
