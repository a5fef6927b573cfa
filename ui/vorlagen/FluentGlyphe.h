#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

enum class GlyphenForm : uint8_t { Keine, Haken, Strich, PfeilOben, PfeilUnten, PfeilLinks, PfeilRechts };
TERVAN_AUFZAEHLUNG(GlyphenForm, Keine, Haken, Strich, PfeilOben, PfeilUnten, PfeilLinks, PfeilRechts)

/// A small sign in the templates of controls, as large as its place. Pointers reach
/// what lies behind it. In a disabled control, arrows are pale, as texts are.
class FluentGlyphe : public FrameworkElement {
    TERVAN_KLASSE(FluentGlyphe, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(GlyphenForm, Form)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Fuellung)

protected:
    void Aufbau() override;
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point) override { return false; }
    /// A check mark is the same everywhere; an arrow points to where the text goes.
    bool BleibtUngespiegelt() const override { return Form() == GlyphenForm::Haken; }
};

} // namespace Tervan::UI::Controls
