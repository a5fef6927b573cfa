#pragma once

#include "ui/core/CornerRadius.h"
#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

class VorlagenKontext;

/// A box around one child: a background, a border whose sides and corners may
/// differ, and room inside. What reaches into a round corner is cut off there.
class Border : public FrameworkElement {
    TERVAN_KLASSE(Border, FrameworkElement, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")
    TERVAN_INHALT(Child)

public:
    Border();
    ~Border() override;

    /// Also lies under the border.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Background)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, BorderBrush)
    TERVAN_EIGENSCHAFT(Thickness, BorderThickness)
    TERVAN_EIGENSCHAFT(UI::CornerRadius, CornerRadius)
    TERVAN_EIGENSCHAFT(Thickness, Padding)

    UIElement* Child() const { return kind_.get(); }
    void SetChild(Ref<UIElement> kind) { TauscheKind(kind_, std::move(kind)); }

    /// For templates: one whose background, border and corners are the control's.
    static Ref<Border> Fuer(VorlagenKontext& kontext);

    /// What borders and paddings must be: finite and nowhere negative.
    static bool IstRand(Thickness t);

protected:
    Size MeasureOverride(Size verfuegbar) override;
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    /// Also by a transparent brush.
    bool HitTestCore(Point lokal) override;
    void KindEntfernt(Visual& kind, Visual& wurzel) override;

private:
    Thickness Abstand() const;
    void FormGeaendert();
    void RandGeaendert();
    void SchneideEcken(Size groesse);
    Media::PathGeometry* Flaeche();
    Media::PathGeometry* Ring();

    Ref<UIElement> kind_;
    // Made when they are needed, dropped when the border takes another shape.
    Ref<Media::PathGeometry> flaeche_, ring_;
    /// The clip of a child that reaches into a round corner.
    struct Eckenschnitt;
    std::unique_ptr<Eckenschnitt> schnitt_;
};

} // namespace Tervan::UI::Controls
