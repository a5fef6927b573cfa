/*
 * Turns drawing calls into commands appended to one list. Single draw commands pass through Fuege,
 * pushes through Lege, which also counts the open depth in tiefe_; Pop lowers it again. A
 * recording starts with Open for a reusable list, or by itself when Liste first needs one, and
 * Close hands the list out once each push has its pop. SichereRaum keeps room for the pops still
 * owed, and spiegelungen_ notes which open transforms mirror, for the sake of DrawImage.
 */
#include "ui/media/DrawingContext.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/media/GlyphRun.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Media {

using Form = PathGeometry::Form;

// Drawing ---------------------------------------------------------------------

void DrawingContext::DrawRectangle(Ref<Brush> brush, Ref<Pen> pen, const Rect& flaeche) {
    // Asked before Rechteck, which would otherwise begin a list and take a geometry from it for
    // nothing.
    if (brush || pen)
        DrawGeometry(std::move(brush), std::move(pen), Rechteck(flaeche));
}

void DrawingContext::DrawRoundedRectangle(Ref<Brush> brush, Ref<Pen> pen, const Rect& flaeche, double radiusX,
                                          double radiusY) {
    Size radien = PathGeometry::Radien(flaeche, radiusX, radiusY);
    // Negated so that NaN would land here too. One radius of zero is enough to make the corners
    // square.
    if (!(radien.Width > 0 && radien.Height > 0))
        DrawRectangle(std::move(brush), std::move(pen), flaeche);
    else if (brush || pen)
        DrawGeometry(std::move(brush), std::move(pen),
                     &Eigene(Form::RundesRechteck).AlsRundesRechteck(flaeche, radien));
}

void DrawingContext::DrawEllipse(Ref<Brush> brush, Ref<Pen> pen, Point mitte, double radiusX,
                                 double radiusY) {
    if (brush || pen)
        DrawGeometry(std::move(brush), std::move(pen),
                     &Eigene(Form::Ellipse).AlsEllipse(mitte, radiusX, radiusY));
}

void DrawingContext::DrawLine(Ref<Pen> pen, Point von, Point bis) {
    if (pen)
        DrawGeometry(nullptr, std::move(pen), &Eigene(Form::Linie).AlsLinie(von, bis));
}

void DrawingContext::DrawGeometry(Ref<Brush> brush, Ref<Pen> pen, Ref<PathGeometry> geometry) {
    if (!geometry)
        throw ArgumentNullException(u"geometry");
    if (!brush && !pen)
        return;
    DrawingCommand& befehl = Fuege(DrawingCommandKind::DrawGeometry);
    befehl.Brush = std::move(brush);
    befehl.Pen = std::move(pen);
    befehl.Geometry = std::move(geometry);
}

void DrawingContext::DrawGlyphRun(Ref<Brush> brush, Ref<Media::GlyphRun> glyphRun) {
    if (!brush)
        throw ArgumentNullException(u"brush");
    if (!glyphRun)
        throw ArgumentNullException(u"glyphRun");
    DrawingCommand& befehl = Fuege(DrawingCommandKind::DrawGlyphRun);
    befehl.Brush = std::move(brush);
    befehl.GlyphRun = std::move(glyphRun);
}

void DrawingContext::DrawImage(Ref<ImageSource> imageSource, const Rect& flaeche,
                               BitmapScalingMode scalingMode) {
    if (!imageSource)
        throw ArgumentNullException(u"imageSource");
    if (scalingMode > BitmapScalingMode::HighQuality)
        throw ArgumentOutOfRangeException(u"scalingMode");
    if (flaeche.IsEmpty() || !flaeche.IstEndlich())
        return;

    // Geometry and mirror state come first: making the geometry may fail, and PushTransform below
    // changes what IstGespiegelt answers.
    Ref<PathGeometry> ziel = Rechteck(flaeche);
    bool spiegeln = IstGespiegelt();
    SichereRaum(3); // all of it or nothing
    // A second mirroring about the middle of the target cancels the first. With X = 10 and Width =
    // 30 the offset is 50, so 10 and 40 change places.
    if (spiegeln)
        PushTransform({-1, 0, 0, 1, 2 * flaeche.X + flaeche.Width, 0});
    DrawingCommand& befehl = Fuege(DrawingCommandKind::DrawImage);
    befehl.Geometry = std::move(ziel);
    befehl.Image = std::move(imageSource);
    befehl.Scaling = scalingMode;
    // Carries the unit square onto the target: (0, 0) goes to X, Y and (1, 1) to the opposite
    // corner.
    befehl.Transform = {flaeche.Width, 0, 0, flaeche.Height, flaeche.X, flaeche.Y};
    if (spiegeln)
        Pop();
}

void DrawingContext::DrawDrawing(const DrawingList& drawing) {
    // A vector must not have its own range inserted into itself.
    if (&drawing == liste_.get())
        throw ArgumentException(u"Eine Liste kann nicht in sich selbst gezeichnet werden.", u"drawing");
    if (drawing.befehle_.empty())
        return;
    SichereRaum(drawing.befehle_.size());
    auto& befehle = Liste().befehle_;
    // The commands are copied as they stand. Pictures among them were set upright for the mirror
    // state known at their recording, which is why Open has to be told it.
    befehle.insert(befehle.end(), drawing.befehle_.begin(), drawing.befehle_.end());
}

// State -----------------------------------------------------------------------

void DrawingContext::PushTransform(const Matrix& transform) {
    // Room is made before the depth is noted, so that a failed allocation leaves no entry in
    // spiegelungen_ without its push. The noted tiefe_ + 1 is the depth Lege is about to reach.
    SichereRaum(2);
    if (transform.Determinant() < 0)
        spiegelungen_.push_back(tiefe_ + 1);
    Lege(DrawingCommandKind::PushTransform).Transform = transform;
}

void DrawingContext::PushClip(Ref<PathGeometry> clip) {
    if (!clip)
        throw ArgumentNullException(u"clip");
    Lege(DrawingCommandKind::PushClip).Geometry = std::move(clip);
}

void DrawingContext::PushClip(const Rect& clip) { PushClip(Rechteck(clip)); }

void DrawingContext::PushOpacity(double opacity) {
    // NaN fails the comparison and becomes 0, as negative values do.
    Lege(DrawingCommandKind::PushOpacity).Opacity = opacity > 0 ? std::min(opacity, 1.0) : 0;
}

void DrawingContext::PushBlendMode(BlendMode mode) {
    if (mode > BlendMode::Luminosity)
        throw ArgumentOutOfRangeException(u"mode");
    Lege(DrawingCommandKind::PushBlendMode).Blend = mode;
}

void DrawingContext::PushOpacityMask(OpacityMask mask) {
    if (!mask.Drawing)
        throw ArgumentNullException(u"mask.Drawing");
    Lege(DrawingCommandKind::PushOpacityMask).Mask = std::move(mask);
}

void DrawingContext::Pop() {
    if (tiefe_ == 0)
        throw InvalidOperationException(u"Pop ohne vorheriges Push.");
    Fuege(DrawingCommandKind::Pop);
    // Compared before tiefe_ falls, since the entry holds the depth of the very push that ends
    // here.
    if (!spiegelungen_.empty() && spiegelungen_.back() == tiefe_)
        spiegelungen_.pop_back();
    tiefe_--;
}

// The recording ---------------------------------------------------------------

void DrawingContext::Open(Ref<DrawingList> reusable, bool gespiegelt) {
    if (!reusable)
        throw ArgumentNullException(u"reusable");
    if (!reusable->wiederverwendbar_)
        throw ArgumentException(u"Nur eine Liste aus DrawingList.CreateReusable ist wiederverwendbar.",
                                u"reusable");
    if (liste_)
        throw InvalidOperationException(u"Die laufende Aufnahme ist noch nicht mit Close abgeschlossen.");
    liste_ = std::move(reusable);
    liste_->Beginne();
    grundGespiegelt_ = gespiegelt;
}

Ref<DrawingList> DrawingContext::Close() {
    if (tiefe_ > 0)
        throw InvalidOperationException(WertText(tiefe_) + u" Push ohne passendes Pop.");
    // Snapshots are sealed, reusable lists are not, as they will be recorded over. If nothing was
    // drawn, Liste makes an empty list here, so that there is one to return.
    if (!Liste().wiederverwendbar_)
        liste_->Versiegle();
    grundGespiegelt_ = false;
    return std::move(liste_);
}

DrawingList& DrawingContext::Liste() {
    if (!liste_)
        liste_ = Neu<DrawingList>();
    return *liste_;
}

/// Room for so many commands and for the pops of all that is open: whoever leaves early can always end what
/// was begun.
void DrawingContext::SichereRaum(size_t anzahl) {
    auto& befehle = Liste().befehle_;
    // Ten commands with three open and one more to come need 14 places. Growing to at least double
    // keeps long recordings from reallocating at almost each command, as exact sizes would.
    size_t noetig = befehle.size() + anzahl + tiefe_;
    if (befehle.capacity() < noetig)
        befehle.reserve(std::max(noetig, 2 * befehle.capacity()));
}

DrawingCommand& DrawingContext::Fuege(DrawingCommandKind art) {
    // The place of a pop is already counted in tiefe_. The call also makes sure that liste_ is set
    // for the next line. The returned reference holds only until the list reallocates.
    SichereRaum(art == DrawingCommandKind::Pop ? 0 : 1);
    DrawingCommand& befehl = liste_->befehle_.emplace_back();
    befehl.Kind = art;
    return befehl;
}

DrawingCommand& DrawingContext::Lege(DrawingCommandKind art) {
    // One place for the push and one for its pop, reserved before tiefe_ rises so that a failure
    // leaves the depth as it was. Fuege then asks for the same sum: with 10 commands at depth 3,
    // 10 + 2 + 3 here and 10 + 1 + 4 there.
    SichereRaum(2);
    tiefe_++;
    return Fuege(art);
}

PathGeometry& DrawingContext::Eigene(Form form) { return Liste().EigeneGeometrie(form); }

Ref<PathGeometry> DrawingContext::Rechteck(const Rect& flaeche) {
    return &Eigene(Form::Rechteck).AlsRechteck(flaeche);
}

} // namespace Tervan::UI::Media
