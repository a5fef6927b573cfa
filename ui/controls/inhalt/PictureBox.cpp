/*
 * Shows a picture in a box with an optional border, and fills plain areas with a brush. A new
 * ImageLocation loads the file and sets Image, whose change asks for new layout and drawing just
 * as the size mode and the border do. Drawing takes the border off the box, lets Bildlage place
 * the picture in what remains, and moves the result back by the border's width.
 */
#include "ui/controls/inhalt/PictureBox.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/media/Bilddatei.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/themes/Farben.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(PictureBox, ImageProperty, .Changed = &PictureBox::Geaendert);
TERVAN_DEFINIERE(PictureBox, SizeModeProperty, .Changed = &PictureBox::Geaendert,
                 .Validate = IstMitglied<PictureBoxSizeMode>);
TERVAN_DEFINIERE(PictureBox, BorderStyleProperty, .Changed = &PictureBox::Geaendert,
                 .Validate = IstMitglied<Controls::BorderStyle>);
TERVAN_DEFINIERE(PictureBox, ImageLocationProperty, .Changed = &PictureBox::Lade);

void PictureBox::Aufbau() {
    FrameworkElement::Aufbau();
    SetClipToBounds(true);
    Automation().SetRolle(Automation::AutomationRolle::Bild);
}

void PictureBox::Geaendert() {
    InvalidateMeasure();
    InvalidateVisual();
}

// Sets Image in every case but an exception of another type: an empty path or a failed load clears
// it, so the picture of the former path doesn't stay.
void PictureBox::Lade() {
    Ref<Media::ImageSource> bild;
    try {
        if (!ImageLocation().empty())
            bild = Media::Bilddatei::Lade(ImageLocation());
    } catch (const Ausnahme&) {
        // The box stays empty, as for a file that isn't there yet.
    }
    SetImage(bild);
}

double PictureBox::Rand() const {
    return BorderStyle() == BorderStyle::Fixed3D ? 2 : BorderStyle() == BorderStyle::FixedSingle ? 1 : 0;
}

// The room on offer plays no part. With AutoSize, a picture of 64 by 32 and a FixedSingle border
// give 66 by 34; without a picture only the border counts.
Size PictureBox::MeasureOverride(Size) {
    if (SizeMode() != PictureBoxSizeMode::AutoSize)
        return {100, 50};
    const Size bild = Image() ? Size{Image()->Width(), Image()->Height()} : Size();
    return {bild.Width + 2 * Rand(), bild.Height + 2 * Rand()};
}

Rect PictureBox::Bildlage(Size kasten) const {
    if (!Image())
        return {};
    const double w = Image()->Width(), h = Image()->Height();
    const auto inDerMitte = [&](double k) {
        return Rect{(kasten.Width - w * k) / 2, (kasten.Height - h * k) / 2, w * k, h * k};
    };
    switch (SizeMode()) {
    case PictureBoxSizeMode::StretchImage:
        return {0, 0, kasten.Width, kasten.Height};
    case PictureBoxSizeMode::CenterImage:
        return inDerMitte(1);
    case PictureBoxSizeMode::Zoom:
        // The smaller factor shows the whole picture: 200 by 100 in a box of 100 by 100 gets 0.5
        // and stands at (0, 25). A picture without width or height would divide by zero, so it
        // takes the default case.
        if (w > 0 && h > 0)
            return inDerMitte(std::min(kasten.Width / w, kasten.Height / h));
        [[fallthrough]];
    // Normal and AutoSize: natural size, from the left top corner.
    default:
        return {0, 0, w, h};
    }
}

void PictureBox::OnRender(Media::DrawingContext& zeichnung) {
    const double b = Rand(), breite = Kasten().Width, hoehe = Kasten().Height;
    // A box narrower than its two borders would otherwise get a negative size.
    const Rect innen{b, b, std::max(0.0, breite - 2 * b), std::max(0.0, hoehe - 2 * b)};
    if (const Rect lage = Bildlage({innen.Width, innen.Height}); !lage.IsEmpty()) {
        zeichnung.PushClip(innen);
        // Bildlage counts from the inner area, hence the border is added again.
        zeichnung.DrawImage(Image(), {lage.X + b, lage.Y + b, lage.Width, lage.Height});
        zeichnung.Pop();
    }
    // A pen draws half its width to each side of the line, so the line lies b / 2 inside: with b =
    // 2 it covers the outer 2 units exactly.
    if (const auto pinsel = TryFindResource(Themes::Farben::RandStark).value_or(nullptr); b > 0 && pinsel)
        zeichnung.DrawRectangle(nullptr, Neu<Media::Pen>(pinsel, b),
                                {b / 2, b / 2, std::max(0.0, breite - b), std::max(0.0, hoehe - b)});
}

// The area ----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(BoxView, ColorProperty, .Changed = &BoxView::InvalidateVisual);
TERVAN_DEFINIERE(
    BoxView, CornerRadiusProperty, .Changed = &BoxView::InvalidateVisual,
    .Validate = [](const UI::CornerRadius& r) { return r.IstGueltig(); });

Size BoxView::MeasureOverride(Size verfuegbar) {
    return {std::min(40.0, verfuegbar.Width), std::min(40.0, verfuegbar.Height)};
}

void BoxView::OnRender(Media::DrawingContext& zeichnung) {
    // At most half the shorter side: in an area of 60 by 20, a radius of 30 becomes 10.
    const double r = std::min(CornerRadius().TopLeft, std::min(Kasten().Width, Kasten().Height) / 2);
    zeichnung.DrawRoundedRectangle(Color(), nullptr, Kasten(), r, r);
}

} // namespace Tervan::UI::Controls
