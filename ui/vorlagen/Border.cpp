#include "ui/vorlagen/Border.h"

#include "ui/media/DrawingContext.h"
#include "ui/vorlagen/Randdicke.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

using Media::PathGeometry;

TERVAN_DEFINIERE(Border, BackgroundProperty, .Changed = &Border::InvalidateVisual);
TERVAN_DEFINIERE(Border, BorderBrushProperty, .Changed = &Border::InvalidateVisual);
TERVAN_DEFINIERE(Border, BorderThicknessProperty, .Changed = &Border::RandGeaendert, .Validate = IstRand);
TERVAN_DEFINIERE(
    Border, CornerRadiusProperty, .Changed = &Border::FormGeaendert,
    .Validate = [](UI::CornerRadius r) { return r.IstGueltig(); });
TERVAN_DEFINIERE(Border, PaddingProperty, .Changed = &Border::InvalidateMeasure, .Validate = IstRand);

Ref<Border> Border::Fuer(VorlagenKontext& kontext) {
    auto rahmen = Neu<Border>();
    kontext.Binde(*rahmen, BackgroundProperty, Control::BackgroundProperty);
    kontext.Binde(*rahmen, BorderBrushProperty, Control::BorderBrushProperty);
    kontext.Binde(*rahmen, BorderThicknessProperty, Control::BorderThicknessProperty);
    kontext.Binde(*rahmen, CornerRadiusProperty, Control::CornerRadiusProperty);
    return rahmen;
}

bool Border::IstRand(Thickness t) {
    return t.IstEndlich() && t.Left >= 0 && t.Top >= 0 && t.Right >= 0 && t.Bottom >= 0;
}

void Border::FormGeaendert() {
    flaeche_ = ring_ = nullptr;
    InvalidateVisual();
    InvalidateArrange();
}
void Border::RandGeaendert() {
    FormGeaendert();
    InvalidateMeasure();
}

// Layout ------------------------------------------------------------------------------

namespace {

Thickness Summe(Thickness a, Thickness b) {
    return {a.Left + b.Left, a.Top + b.Top, a.Right + b.Right, a.Bottom + b.Bottom};
}

Thickness Gezeichnet(const Border& rahmen) { return InGanzenPixeln(rahmen, rahmen.BorderThickness()); }

} // namespace

Thickness Border::Abstand() const { return Summe(Gezeichnet(*this), Padding()); }

Size Border::MeasureOverride(Size verfuegbar) {
    const Thickness abstand = Abstand();
    Size wunsch{abstand.Waagrecht(), abstand.Senkrecht()};
    if (const Ref<UIElement> kind = kind_) {
        kind->Measure(
            {Max(0.0, verfuegbar.Width - wunsch.Width), Max(0.0, verfuegbar.Height - wunsch.Height)});
        wunsch.Width += kind->DesiredSize().Width;
        wunsch.Height += kind->DesiredSize().Height;
    }
    return Genuegt(wunsch, !kind_ || kind_->IstGenuegsam());
}

Size Border::ArrangeOverride(Size endgueltig) {
    ring_ = nullptr; // there may be another scale
    if (kind_)
        kind_->Arrange(CornerRadius::Eingerueckt({0, 0, endgueltig.Width, endgueltig.Height}, Abstand()));
    SchneideEcken(endgueltig);
    return endgueltig;
}

// Round corners -------------------------------------------------------------------------

struct Border::Eckenschnitt {
    UI::CornerRadius::Figur Figur; // in the coordinates of the child
};

Border::Border() = default;
Border::~Border() = default;

namespace {

using Figur = UI::CornerRadius::Figur;

bool Gleich(const Figur& a, const Figur& b) {
    return a.Left == b.Left && a.Top == b.Top && a.Right == b.Right && a.Bottom == b.Bottom &&
           a.Ecken == b.Ecken;
}

/// Whether a box with the given radii leaves the outline at one of its corners.
bool RagtHinaus(const Rect& kasten, const UI::CornerRadius& radien, const Figur& umriss) {
    constexpr double kaum = 0.5;
    const double links = kasten.X - umriss.Left, oben = kasten.Y - umriss.Top;
    const double rechts = umriss.Right - kasten.Right(), unten = umriss.Bottom - kasten.Bottom();
    const struct {
        double X, Y, Radius;
    } ecken[] = {{links, oben, radien.TopLeft},
                 {rechts, oben, radien.TopRight},
                 {rechts, unten, radien.BottomRight},
                 {links, unten, radien.BottomLeft}};
    for (size_t i = 0; i < 4; i++) {
        // How far the ellipse is from the corner of its box, along both edges.
        const double a = umriss.Ecken[i].Width - ecken[i].X, b = umriss.Ecken[i].Height - ecken[i].Y;
        if (a <= kaum || b <= kaum || ecken[i].Radius + kaum >= std::max(a, b))
            continue;
        const double x = a / umriss.Ecken[i].Width, y = b / umriss.Ecken[i].Height;
        if (x * x + y * y > 1)
            return true;
    }
    return false;
}

} // namespace

void Border::SchneideEcken(Size groesse) {
    const Rect kasten{0, 0, groesse.Width, groesse.Height};
    std::optional<Figur> figur;
    if (kind_ && !CornerRadius().IstEckig()) {
        const Thickness rand = Gezeichnet(*this);
        Figur umriss = UI::CornerRadius::Berechne(UI::CornerRadius::Eingerueckt(kasten, rand),
                                                  CornerRadius().Innen(kasten, rand));
        const Rect kind = kind_->Lage();
        const auto* rahmen = Als<Border>(kind_);
        if (!kind.IsEmpty() &&
            RagtHinaus(kind, rahmen ? rahmen->CornerRadius() : UI::CornerRadius(), umriss)) {
            umriss.Top -= kind.Y;
            umriss.Bottom -= kind.Y;
            const double links = umriss.Left - kind.X, rechts = umriss.Right - kind.X;
            const bool gespiegelt = kind_->Gespiegelt();
            umriss.Left = gespiegelt ? kind.Width - rechts : links;
            umriss.Right = gespiegelt ? kind.Width - links : rechts;
            if (gespiegelt) {
                std::swap(umriss.Ecken[0], umriss.Ecken[1]);
                std::swap(umriss.Ecken[2], umriss.Ecken[3]);
            }
            figur = umriss;
        }
    }
    if (!figur) {
        if (std::exchange(schnitt_, nullptr) && kind_)
            kind_->ClearValue(ClipProperty, Vorrang::Theme);
        return;
    }
    if (schnitt_ && Gleich(schnitt_->Figur, *figur))
        return;
    schnitt_ = std::make_unique<Eckenschnitt>(Eckenschnitt{*figur});
    auto form = PathGeometry::EigenerPuffer(true, 1, Media::FillRule::Nonzero);
    UI::CornerRadius::Setze(*form, 0, *figur, true);
    kind_->SetValue(ClipProperty, form->Fertig().Versiegle(), Vorrang::Theme);
}

void Border::KindEntfernt(Visual& kind, Visual& wurzel) {
    if (std::exchange(schnitt_, nullptr))
        kind.ClearValue(ClipProperty, Vorrang::Theme);
    FrameworkElement::KindEntfernt(kind, wurzel);
}

// Drawing -------------------------------------------------------------------------------

PathGeometry* Border::Flaeche() {
    if (!flaeche_ || flaeche_->Grenzen() != Kasten())
        flaeche_ = CornerRadius().Flaeche(Kasten());
    return flaeche_.get();
}

PathGeometry* Border::Ring() {
    const Thickness dicke = Gezeichnet(*this);
    if (!(dicke.Waagrecht() + dicke.Senkrecht() > 0))
        return nullptr;
    if (!ring_ || ring_->Grenzen() != Kasten()) {
        const bool rund = !CornerRadius().IstEckig();
        ring_ = PathGeometry::EigenerPuffer(rund, 2, Media::FillRule::EvenOdd);
        CornerRadius().FuelleRing(*ring_, Kasten(), dicke, rund);
        ring_ = ring_->Versiegle();
    }
    return ring_.get();
}

namespace {

bool IstSichtbar(const Media::Brush* pinsel) {
    auto* einfarbig = Als<Media::SolidColorBrush>(pinsel);
    return pinsel && !(einfarbig && einfarbig->Color().A == 0);
}

} // namespace

void Border::OnRender(Media::DrawingContext& zeichnung) {
    if (IstSichtbar(Background())) {
        if (CornerRadius().IstEckig())
            zeichnung.DrawRectangle(Background(), nullptr, Kasten());
        else
            zeichnung.DrawGeometry(Background(), nullptr, Flaeche());
    }
    if (IstSichtbar(BorderBrush()))
        if (PathGeometry* ring = Ring())
            zeichnung.DrawGeometry(BorderBrush(), nullptr, ring);
}

bool Border::HitTestCore(Point lokal) {
    if (!Kasten().Contains(lokal))
        return false;
    if (Background() && (CornerRadius().IstEckig() || Flaeche()->Contains(lokal)))
        return true;
    PathGeometry* ring = BorderBrush() ? Ring() : nullptr;
    return ring && ring->Contains(lokal);
}

} // namespace Tervan::UI::Controls
