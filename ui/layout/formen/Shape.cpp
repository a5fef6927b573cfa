/*
 * Measures, stretches, draws and hit-tests a geometry with its outline. Three kept values carry
 * the data: the defining form, the form rendered for the arranged size, and the pen; each change
 * handler discards those it affects. Drawing and hit testing read the rendered form but don't
 * build it, so arranging has to come first. Changes to a list from another thread are only noted
 * in fremd_ and worked off by a posted call or by the next measure, whichever comes first.
 */
#include "ui/layout/formen/Shape.h"

#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Shapes {

namespace {

// NaN fails the comparison and is refused as well.
bool IstDicke(double wert) { return wert >= 0 && wert <= 10'000; }
// Infinity would pass the comparison alone, and Tinte multiplies by this limit.
bool IstGehrungsgrenze(double wert) { return std::isfinite(wert) && wert >= 1; }

} // namespace

// The fill affects neither the extent nor any kept value, so a redraw is enough.
TERVAN_DEFINIERE(Shape, FillProperty, .Changed = &Shape::InvalidateVisual);
TERVAN_DEFINIERE(Shape, StrokeProperty, .Changed = &Shape::StrokeGeaendert);
TERVAN_DEFINIERE(Shape, StrokeThicknessProperty, .DefaultValue = 1, .Changed = &Shape::DickeGeaendert,
                 .Validate = IstDicke);
TERVAN_DEFINIERE(Shape, StrokeDashArrayProperty, .Changed = &Shape::MusterGeaendert);
TERVAN_DEFINIERE(
    Shape, StrokeDashOffsetProperty, .Changed = &Shape::StiftGeaendert,
    .Validate = [](double wert) { return std::isfinite(wert); });
TERVAN_DEFINIERE(Shape, StrokeLineJoinProperty, .Changed = &Shape::StiftGeaendert,
                 .Validate = IstMitglied<Media::PenLineJoin>);
TERVAN_DEFINIERE(Shape, StrokeMiterLimitProperty, .DefaultValue = 10, .Changed = &Shape::StiftGeaendert,
                 .Validate = IstGehrungsgrenze);
TERVAN_DEFINIERE(Shape, StrokeLineCapProperty, .Changed = &Shape::StiftGeaendert,
                 .Validate = IstMitglied<Media::PenLineCap>);
TERVAN_DEFINIERE(Shape, StretchProperty, .Changed = &Shape::GeometrieGeaendert,
                 .Validate = IstMitglied<Media::Stretch>);

Shape::Shape() : dispatcher_(Dispatcher::Aktuell()) {}

void Shape::Aufbau() {
    FrameworkElement::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Bild);
}

// Changes -------------------------------------------------------------------------------

void Shape::GeometrieGeaendert() {
    // The rendered form is derived from the defining one, so both go together; the pen doesn't
    // depend on them and stays.
    definierend_.Verwirf();
    gerendert_.Verwirf();
    InvalidateMeasure();
    InvalidateVisual();
}

void Shape::StiftGeaendert() {
    stift_.Verwirf();
    InvalidateVisual();
    // Join and mitre limit alter how far the outline reaches, though not the measured size.
    NeueTinte();
}

// The rendered form needs no discarding here: ArrangeOverride compares the thickness it was built
// with, and renews the ink extent too.
void Shape::DickeGeaendert() {
    stift_.Verwirf();
    InvalidateMeasure();
    InvalidateVisual();
}

void Shape::MusterGeaendert(Media::DoubleCollection* alt, Media::DoubleCollection* neu) {
    // Set before the new list is observed, because WertelisteGeaendert recognises the pattern by
    // this pointer and takes any other list for the points.
    muster_ = neu;
    Beobachte(alt, neu);
    StiftGeaendert();
}

// The area the outline may reach, or an empty one where there is no form or the numbers overflow.
Rect Shape::Tinte() const {
    const PathGeometry* form = gerendert_.Wert().get();
    if (!form || Stretch() == Media::Stretch::UniformToFill) // which is clipped to the place
        return {};
    constexpr double ecken = 1.4142135623730951;
    // A square corner reaches the root of 2 times half the thickness, a mitre up to its limit
    // times that. With thickness 2 and limit 10 the margin is 10, without mitres about 1.41.
    const double spitzen =
        StrokeLineJoin() == Media::PenLineJoin::Miter ? std::max(ecken, StrokeMiterLimit()) : ecken;
    const double rand = spitzen * Wirksam() / 2;
    const Rect& b = form->Grenzen();
    const Rect tinte{b.X - rand, b.Y - rand, b.Width + 2 * rand, b.Height + 2 * rand};
    return tinte.IstEndlich() ? tinte : Rect();
}

void Shape::NeueTinte() {
    const Rect neu = Tinte();
    if (neu == tinte_)
        return;
    InvalidateVisual(); // where it reached before
    tinte_ = neu;
    InvalidateVisual();
}

Rect Shape::Zeichenbereich() const { return FrameworkElement::Zeichenbereich().Union(tinte_); }

// Geometry and pen ----------------------------------------------------------------------

namespace {

// The bounds are checked besides the points because finite points can still overflow together:
// from -1e308 to 1e308 the width is infinite.
bool IstEndlich(const PathGeometry& form) {
    return form.Grenzen().IstEndlich() &&
           std::all_of(form.Punkte().begin(), form.Punkte().end(), [](Point p) { return p.IstEndlich(); });
}

/// Coordinates that are infinite or no numbers count as 0.
Ref<PathGeometry> Saeubere(const PathGeometry& form) {
    // Works on a copy and keeps the number of points, so the verbs still match them.
    std::vector<Point> punkte(form.Punkte().begin(), form.Punkte().end());
    for (Point& p : punkte)
        p = {EndlichOder0(p.X), EndlichOder0(p.Y)};
    return Neu<PathGeometry>(std::vector(form.Verben().begin(), form.Verben().end()), std::move(punkte),
                             form.FillRule());
}

} // namespace

Ref<PathGeometry> Shape::HoleDefinierend() {
    return definierend_.Hole([this] { return BaueDefinierend(); });
}

Ref<PathGeometry> Shape::BaueDefinierend() {
    // DefiningGeometry belongs to derived classes and may throw. If the application accepts the
    // report, the shape counts as having no geometry; otherwise the exception goes on.
    try {
        Ref<PathGeometry> form = DefiningGeometry();
        return form && !IstEndlich(*form) ? Saeubere(*form) : form;
    } catch (...) {
        if (!Anwendung::Melde(std::current_exception()))
            throw;
        return nullptr;
    }
}

Ref<Media::Pen> Shape::HoleStift() {
    return stift_.Hole([this] { return BaueStift(); });
}

Ref<Media::Pen> Shape::BaueStift() const {
    // Written as a negation so that NaN also gives no pen. Callers take null to mean that there is
    // no outline.
    if (!(Wirksam() > 0))
        return nullptr;
    std::vector<double> muster;
    if (auto* liste = StrokeDashArray())
        muster = liste->Werte();
    // One unfit length drops the whole pattern, but the pen is still made, with a solid line.
    if (!std::all_of(muster.begin(), muster.end(),
                     [](double laenge) { return std::isfinite(laenge) && laenge >= 0; })) {
        muster.clear();
        Anwendung::Melde(std::make_exception_ptr(
            ArgumentException(u"Das Strichmuster (StrokeDashArray) enthält einen negativen Wert und wird "
                              u"übergangen; die Kontur ist durchgezogen.")));
    }
    return Neu<Media::Pen>(Stroke(), StrokeThickness(), StrokeLineJoin(), StrokeLineCap(), StrokeMiterLimit(),
                           std::move(muster), StrokeDashOffset());
}

// Layout --------------------------------------------------------------------------------

Size Shape::MeasureOverride(Size verfuegbar) {
    // Must come before measuring, or the size would be worked out from a form that a noted list
    // change has made stale.
    VerarbeiteFremde();
    return MesseForm(verfuegbar, Wirksam());
}

Size Shape::ArrangeOverride(Size endgueltig) {
    const double dicke = Wirksam();
    // Compares with the size that was asked for, not with angeordnet_, which BaueGerendert may
    // shrink. A form of 10 by 5 without outline, stretched uniformly into 100 by 100, yields 100
    // by 50; comparing with that would rebuild it on every pass.
    if (!gerendert_.Gilt() || dicke != gerenderteDicke_ || endgueltig != gerendertFuer_) {
        gerenderteDicke_ = dicke;
        gerendertFuer_ = angeordnet_ = endgueltig;
        // A form that overflows while being stretched is replaced by null, so it is neither drawn
        // nor hit.
        gerendert_.Erneuere([&] {
            Ref<PathGeometry> form = BaueGerendert(angeordnet_, dicke);
            return form && IstEndlich(*form) ? form : nullptr;
        });
    }
    NeueTinte();
    return angeordnet_;
}

/// An axis along which the geometry has no extent, or the room no end, isn't stretched by itself.
Layout::Streckung Shape::Faktoren(const Rect& grenzen, Size groesse, double dicke) const {
    auto faktor = [&](double platz, double laenge) {
        platz = Max(0.0, platz - dicke);
        return laenge > 0 && platz != Unendlich ? platz / laenge : 1;
    };
    Layout::Streckung s{faktor(groesse.Width, grenzen.Width), faktor(groesse.Height, grenzen.Height)};
    if (Stretch() != Media::Stretch::Fill) {
        if (!(grenzen.Width > 0))
            s.X = s.Y;
        else if (!(grenzen.Height > 0))
            s.Y = s.X;
        else
            s.X = s.Y = Stretch() == Media::Stretch::Uniform ? Min(s.X, s.Y) : Max(s.X, s.Y);
    }
    // Dividing by a tiny extent can overflow; such an axis stays unstretched.
    return {std::isfinite(s.X) ? s.X : 1, std::isfinite(s.Y) ? s.Y : 1};
}

Size Shape::MesseForm(Size verfuegbar, double dicke) {
    const Ref<PathGeometry> form = HoleDefinierend();
    if (!form || form->Punkte().empty())
        return {};
    const Rect grenzen = form->EngeGrenzen();
    // Without stretching, the size counts from the origin and not from the left edge of the form:
    // one from 20 to 50 with thickness 4 needs 52. A form wholly on the negative side needs 0.
    if (Stretch() == Media::Stretch::None)
        return {Max(0.0, grenzen.Right() + dicke / 2), Max(0.0, grenzen.Bottom() + dicke / 2)};
    const auto [x, y] = Faktoren(grenzen, verfuegbar, dicke);
    const Size gestreckt{x * grenzen.Width + dicke, y * grenzen.Height + dicke};
    if (Stretch() != Media::Stretch::UniformToFill)
        return gestreckt;
    // The form may be larger than the room, but asks for no more than that: 50 by 50 in 200 by 100
    // grows to 200 by 200 and asks for 200 by 100. OnRender clips the rest.
    return {Min(gestreckt.Width, verfuegbar.Width), Min(gestreckt.Height, verfuegbar.Height)};
}

Ref<PathGeometry> Shape::BaueGerendert(Size& groesse, double dicke) {
    const Ref<PathGeometry> form = HoleDefinierend();
    if (!form || form->Punkte().empty() || Stretch() == Media::Stretch::None)
        return form;
    const Rect grenzen = form->EngeGrenzen();
    const auto [x, y] = Faktoren(grenzen, groesse, dicke);
    // A uniformly stretched shape takes no more room than it fills.
    const Size gestreckt{x * grenzen.Width + dicke, y * grenzen.Height + dicke};
    if (Stretch() == Media::Stretch::Uniform && std::isfinite(gestreckt.Width) &&
        std::isfinite(gestreckt.Height))
        groesse = gestreckt;
    // The order matters: to the origin, then scale, then inwards by half the outline, which must
    // not be scaled itself. From 10 to 60 with factor 2 and thickness 2, the ends land at 1 and
    // 101 in a place of 102.
    return form->Transformiert(Matrix::CreateTranslation(-grenzen.X, -grenzen.Y) * Matrix::CreateScale(x, y) *
                               Matrix::CreateTranslation(dicke / 2, dicke / 2));
}

// Drawing -------------------------------------------------------------------------------

void Shape::OnRender(Media::DrawingContext& zeichnung) {
    const Ref<PathGeometry> form = gerendert_.Wert();
    const Ref<Media::Pen> stift = form ? HoleStift() : nullptr;
    if (!form || (!Fill() && !stift))
        return;
    const bool beschnitten = Stretch() == Media::Stretch::UniformToFill;
    // Clips to the plain element area, without the ink extent; the Pop below must run under the
    // same condition.
    if (beschnitten)
        zeichnung.PushClip(FrameworkElement::Zeichenbereich());
    zeichnung.DrawGeometry(Fill(), stift, form);
    if (beschnitten)
        zeichnung.Pop();
}

bool Shape::HitTestCore(Point lokal) {
    const Ref<PathGeometry> form = gerendert_.Wert();
    if (!form)
        return false;
    // The inside counts only when there is a fill; without one, just the outline can be hit.
    if (Fill() && form->Contains(lokal))
        return true;
    const Ref<Media::Pen> stift = HoleStift();
    return stift && form->StrokeContains(*stift, lokal);
}

// Lists ---------------------------------------------------------------------------------

void Shape::MeldeVoll() {
    Anwendung::Melde(std::make_exception_ptr(InvalidOperationException(
        u"Die Liste wird schon von 1024 Elementen beobachtet; diese Form folgt ihren Änderungen nicht.")));
}

void Shape::WertelisteGeaendert(Objekt& liste) {
    const Listenart art = &liste == muster_ ? Muster : Punkte;
    if (FadenId() == Heimatfaden())
        return Verarbeite(art);
    // fetch_or returns the earlier bits. The first change finds Bestellt unset and posts; those
    // that follow before the work is done only add their bit, so a burst leads to one call.
    // Without a dispatcher the bits wait for the next measure.
    if (fremd_.fetch_or(art | Bestellt) & Bestellt || !dispatcher_)
        return;
    try {
        // The Ref in the lambda keeps the shape alive until the call has run.
        dispatcher_->Post(DispatcherPrioritaet::Normal,
                          [form = Ref<Shape>(this)] { form->VerarbeiteFremde(); });
    } catch (const InvalidOperationException&) { // it has ended or is full; the next measure does it
        // Takes back only the order: the bit for the list stays noted, and the next change tries
        // to post again.
        fremd_.fetch_and(uint8_t(~Bestellt));
    }
}

void Shape::Verarbeite(Listenart art) {
    try {
        if (art == Muster)
            StiftGeaendert();
        else
            GeometrieGeaendert();
    } catch (...) {
        if (!Anwendung::Melde(std::current_exception()))
            throw;
    }
}

void Shape::VerarbeiteFremde() {
    // Taken and cleared in one step before the work, so a change that arrives meanwhile sets its
    // bit anew and posts again. If a measure was faster than the posted call, that call finds 0
    // and does nothing.
    const uint8_t offen = fremd_.exchange(0);
    if (offen & Muster)
        Verarbeite(Muster);
    if (offen & Punkte)
        Verarbeite(Punkte);
}

} // namespace Tervan::UI::Shapes
