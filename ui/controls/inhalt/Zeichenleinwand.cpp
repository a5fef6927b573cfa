/*
 * Passes drawing calls on to a DrawingContext, with the colours and sizes that are set at the
 * moment of the call. Transforms and clips are pushed onto the target and counted in lagen_;
 * SaveState stores that count with the colours and sizes, and RestoreState pops just the pushes
 * made since. The destructor takes back the rest, so the target ends with the layers it had
 * before.
 */
#include "ui/controls/inhalt/Zeichenleinwand.h"

#include "ui/media/ImageSource.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/media/schrift/TextZeichner.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

// RestoreState undoes the saved levels from the newest to the oldest. The second loop then pops
// what was pushed before the first SaveState. The target must still exist here, as it is held by
// reference.
Zeichenleinwand::~Zeichenleinwand() {
    while (RestoreState()) {
    }
    for (; lagen_ > 0; lagen_--)
        ziel_.Pop();
}

void Zeichenleinwand::SaveState() {
    // The count starts again at 0 for the new level. After Translate, SaveState, Scale and
    // ClipRectangle, RestoreState pops two layers and lagen_ is 1 again.
    gespeicherte_.push_back(
        {FillColor, StrokeColor, FontColor, StrokeSize, FontSize, std::exchange(lagen_, 0)});
}

bool Zeichenleinwand::RestoreState() {
    if (gespeicherte_.empty())
        return false;
    for (; lagen_ > 0; lagen_--)
        ziel_.Pop();
    // A reference into the vector: everything must be copied out before pop_back ends its life.
    const Zustand& z = gespeicherte_.back();
    FillColor = z.Fuellung, StrokeColor = z.Strich, FontColor = z.Schrift;
    StrokeSize = z.Strichdicke, FontSize = z.Schriftgroesse;
    lagen_ = z.Lagen;
    gespeicherte_.pop_back();
    return true;
}

void Zeichenleinwand::Transformiere(const Media::Matrix& matrix) {
    ziel_.PushTransform(matrix);
    lagen_++;
}

void Zeichenleinwand::ClipRectangle(const Rect& r) {
    ziel_.PushClip(r);
    lagen_++;
}

Ref<Media::Pen> Zeichenleinwand::Strich() const {
    // Made anew for each call, so a later change of StrokeColor or StrokeSize can't reach a pen
    // that the target already has.
    return Neu<Media::Pen>(Neu<Media::SolidColorBrush>(StrokeColor), StrokeSize);
}

void Zeichenleinwand::DrawLine(Point from, Point to) { ziel_.DrawLine(Strich(), from, to); }
void Zeichenleinwand::DrawRectangle(const Rect& r) { ziel_.DrawRectangle(nullptr, Strich(), r); }
void Zeichenleinwand::FillRectangle(const Rect& r) { ziel_.DrawRectangle(Fuellung(), nullptr, r); }
void Zeichenleinwand::DrawRoundedRectangle(const Rect& r, double radius) {
    ziel_.DrawRoundedRectangle(nullptr, Strich(), r, radius, radius);
}
void Zeichenleinwand::FillRoundedRectangle(const Rect& r, double radius) {
    ziel_.DrawRoundedRectangle(Fuellung(), nullptr, r, radius, radius);
}
void Zeichenleinwand::DrawEllipse(const Rect& r) {
    // Radii of half the sides turn the rounded rectangle into an ellipse that fills r.
    ziel_.DrawRoundedRectangle(nullptr, Strich(), r, r.Width / 2, r.Height / 2);
}
void Zeichenleinwand::FillEllipse(const Rect& r) {
    ziel_.DrawRoundedRectangle(Fuellung(), nullptr, r, r.Width / 2, r.Height / 2);
}
void Zeichenleinwand::DrawPath(const Ref<Media::PathGeometry>& path) {
    ziel_.DrawGeometry(nullptr, Strich(), path);
}
void Zeichenleinwand::FillPath(const Ref<Media::PathGeometry>& path) {
    ziel_.DrawGeometry(Fuellung(), nullptr, path);
}
void Zeichenleinwand::DrawImage(const Ref<Media::ImageSource>& image, const Rect& r) {
    ziel_.DrawImage(image, r);
}

void Zeichenleinwand::DrawString(std::u16string_view text, Point at) {
    const auto schrift = TextElement::LoeseSchrift(element_);
    if (!schrift)
        return;
    // The unlimited width keeps the text from being wrapped to fit.
    const auto satz = Media::TextFormatierer{TextElement::WirksameBibliothek(element_)}.Formatiere(
        text, schrift, TextElement::WirksameGroesse(element_, FontSize), Unendlich,
        Media::TextAusrichtung::Anfang);
    Media::TextZeichner::DrawTextLayout(ziel_, Neu<Media::SolidColorBrush>(FontColor), *satz, at);
}

} // namespace Tervan::UI::Controls
