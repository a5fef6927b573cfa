#include "ui/text/Schreibmarke.h"

#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

void Schreibmarke::Aufbau() {
    FrameworkElement::Aufbau();
    Zeige(false);
}

void Schreibmarke::Zeige(bool sichtbar) {
    SetVisibility(sichtbar ? UI::Visibility::Visible : UI::Visibility::Hidden);
}

void Schreibmarke::SetzeFarbe(Ref<Media::Brush> farbe) {
    if (farbe == farbe_)
        return;
    farbe_ = std::move(farbe);
    InvalidateVisual();
}

void Schreibmarke::OnRender(Media::DrawingContext& ziel) {
    if (farbe_)
        ziel.DrawRectangle(farbe_, nullptr, Kasten());
}

} // namespace Tervan::UI::Controls
