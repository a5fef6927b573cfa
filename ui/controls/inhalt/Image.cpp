/*
 * Measures, places, draws and hit-tests a picture, all from one calculation of its scaled size.
 * Skaliert gives that size for some room, MeasureOverride limits it to what is available, and Ziel
 * centres it in the room that layout has given. Drawing and hit testing both use Ziel, so clicks
 * match what is seen.
 */
#include "ui/controls/inhalt/Image.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Image, SourceProperty, .Changed = &Image::GroesseGeaendert);
TERVAN_DEFINIERE(Image, StretchProperty, .DefaultValue = Media::Stretch::Uniform,
                 .Changed = &Image::GroesseGeaendert, .Validate = IstMitglied<Media::Stretch>);
TERVAN_DEFINIERE(Image, StretchDirectionProperty, .DefaultValue = Layout::StretchDirection::Both,
                 .Changed = &Image::GroesseGeaendert, .Validate = IstMitglied<Layout::StretchDirection>);
// The scaling mode does not enter into Skaliert, so a new drawing is enough and layout stays as it
// is.
TERVAN_DEFINIERE(Image, BitmapScalingModeProperty, .Changed = &Image::InvalidateVisual,
                 .Validate = IstMitglied<Media::BitmapScalingMode>);

void Image::Aufbau() {
    FrameworkElement::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Bild);
}

void Image::GroesseGeaendert() {
    InvalidateMeasure();
    InvalidateVisual();
}

// A picture of 40 x 20 in 100 x 100 with Uniform gets the factor 2.5 and becomes 100 x 50. Without
// a source the size is empty.
Size Image::Skaliert(Size platz) const {
    auto* bild = Source();
    if (!bild)
        return {};
    const Size eigene{bild->Width(), bild->Height()};
    const auto [x, y] = Layout::Streckung::Faktor(eigene, platz, Stretch(), StretchDirection());
    return {x * eigene.Width, y * eigene.Height};
}

/// No more than there is: otherwise a picture that is too large would get a place that is, too, and cover
/// its neighbours.
Size Image::MeasureOverride(Size verfuegbar) {
    const auto [breite, hoehe] = Skaliert(verfuegbar);
    return {Min(breite, verfuegbar.Width), Min(hoehe, verfuegbar.Height)};
}

Rect Image::Ziel() const {
    const auto [breite, hoehe] = Skaliert({Lage().Width, Lage().Height});
    // The offsets turn negative when the picture is larger than its room: 40 wide in 30 gives X =
    // -5.
    return {(Lage().Width - breite) / 2, (Lage().Height - hoehe) / 2, breite, hoehe};
}

void Image::OnRender(Media::DrawingContext& zeichnung) {
    const Rect kasten = Zeichenbereich(), ziel = Ziel();
    if (!Source() || kasten.IsEmpty())
        return;
    const bool ragtHinaus =
        ziel.X < 0 || ziel.Y < 0 || ziel.Right() > kasten.Width || ziel.Bottom() > kasten.Height;
    if (ragtHinaus)
        zeichnung.PushClip(kasten);
    zeichnung.DrawImage(Source(), ziel, BitmapScalingMode());
    if (ragtHinaus)
        zeichnung.Pop();
}

bool Image::HitTestCore(Point lokal) {
    // Both areas are needed, since Ziel may reach into parts that the clip has cut off.
    return Source() && Zeichenbereich().Contains(lokal) && Ziel().Contains(lokal);
}

} // namespace Tervan::UI::Controls
