#include "ui/controls/rollen/TickBar.h"

#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

namespace {

constexpr double MaxStriche = 1000;

} // namespace

TERVAN_DEFINIERE(TickBar, MinimumProperty, .Changed = &TickBar::InvalidateVisual, .Validate = IstEndlich);
TERVAN_DEFINIERE(TickBar, MaximumProperty, .DefaultValue = 1, .Changed = &TickBar::InvalidateVisual,
                 .Validate = IstEndlich);
TERVAN_DEFINIERE(TickBar, TickFrequencyProperty, .DefaultValue = 1, .Changed = &TickBar::InvalidateVisual,
                 .Validate = IstLaenge);
TERVAN_DEFINIERE(TickBar, ReservedSpaceProperty, .Changed = &TickBar::InvalidateVisual,
                 .Validate = IstLaenge);
TERVAN_DEFINIERE(TickBar, OrientationProperty, .Changed = &TickBar::InvalidateVisual,
                 .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(TickBar, IsDirectionReversedProperty, .Changed = &TickBar::InvalidateVisual);
TERVAN_DEFINIERE(TickBar, FillProperty, .Changed = &TickBar::InvalidateVisual);

void TickBar::OnRender(Media::DrawingContext& zeichnung) {
    const Ref<Media::Brush> farbe = Fill();
    const double abstand = TickFrequency(), spanne = Maximum() - Minimum();
    if (!farbe || !(abstand > 0) || !(spanne > 0))
        return;
    const double abstaende = std::floor(spanne / abstand + 1e-9);
    if (!(abstaende + 1 <= MaxStriche))
        return;
    const Layout::Richtung richtung(Orientation());
    const auto [laenge, quer] = richtung.Teile({Lage().Width, Lage().Height});
    const double rand = std::min(ReservedSpace(), laenge) / 2;
    for (int i = 0; i <= int(abstaende); i++) {
        const double anteil = i * abstand / spanne;
        const double stelle =
            (IsDirectionReversed() ? 1 - anteil : anteil) * (laenge - 2 * rand) + rand - 0.5;
        zeichnung.DrawRectangle(farbe, nullptr, richtung.Flaeche({stelle, 0}, {1, quer}));
    }
}

} // namespace Tervan::UI::Controls
