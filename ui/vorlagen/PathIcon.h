#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

/// A sign in the colour of the text around it, as large as its place.
class PathIcon : public FrameworkElement {
    TERVAN_KLASSE(PathIcon, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Data)
    /// Left open, only signs that point somewhere turn round with the direction of the text.
    TERVAN_EIGENSCHAFT(std::optional<bool>, MirrorInRightToLeft)
    /// The side of the square in which Data is drawn.
    TERVAN_EIGENSCHAFT(double, Entwurfsgroesse)

    static Ref<PathIcon> Mit(const Ref<Media::PathGeometry>& symbol, double groesse = Unbestimmt);

    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Farbe{u"Theme.Icon"}, FarbeAus{u"Theme.IconAus"};
    static constexpr RessourcenSchluessel<double> Groesse{u"Theme.IconGroesse"};

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    Rect Zeichenbereich() const override;
    Size MeasureOverride(Size verfuegbar) override;
    bool BleibtUngespiegelt() const override;

private:
    Ref<Media::Brush> Pinsel() const;
    Matrix Abbildung() const;
    void GroesseGeaendert();
};

} // namespace Tervan::UI::Controls
