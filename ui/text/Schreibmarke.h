#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

/// The caret of a text: an element of its own, so that its blinking draws nothing else anew.
class Schreibmarke final : public FrameworkElement {
    TERVAN_KLASSE(Schreibmarke, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// At first it is hidden.
    void Zeige(bool sichtbar);
    void SetzeFarbe(Ref<Media::Brush> farbe);

protected:
    void Aufbau() override;
    bool HitTestCore(Point) override { return false; }
    void OnRender(Media::DrawingContext& ziel) override;

private:
    Ref<Media::Brush> farbe_;
};

} // namespace Tervan::UI::Controls
