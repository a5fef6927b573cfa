/*
 * Lays out a child as if it were not transformed and tells the parent the size of the box around
 * the transformed result. TransformGeaendert stores a usable matrix in wirksam_ and asks for a new
 * measure. MeasureOverride and ArrangeOverride then both translate the room outside into room for
 * the child through GroessterPlatz, which rests on the linear limits in Kastenmass. The child sits
 * in traeger_, whose render transform turns it and moves it to the middle.
 */
#include "ui/layout/LayoutTransformControl.h"

#include "ui/core/Anwendung.h"
#include "ui/layout/Richtung.h"

namespace Tervan::UI::Layout {

TERVAN_DEFINIERE(LayoutTransformControl, LayoutTransformProperty,
                 .Changed = &LayoutTransformControl::TransformGeaendert);

namespace {

// A matrix close to singular can have an inverse whose entries overflow, so having one is not
// enough.
bool IstBrauchbar(const Matrix& m) {
    const auto zurueck = m.TryInvert();
    return zurueck && std::isfinite(zurueck->M11) && std::isfinite(zurueck->M12) &&
           std::isfinite(zurueck->M21) && std::isfinite(zurueck->M22);
}

Rect Umschliessendes(const Matrix& m, Size groesse) {
    return Visual::Transformiere({0, 0, groesse.Width, groesse.Height}, m);
}

/// A child of width x and height y has a box of width a·x + b·y and height c·x + d·y.
struct Kastenmass {
    double a, b, c, d;
    double Breite, Hoehe; // the room for the box

    // Absolute values suffice, as a mirrored child has a box of the same size. A quarter turn
    // leaves cosines of about 1e-16 instead of 0; divided by those, a side without a limit would
    // get a huge but finite one.
    Kastenmass(const Matrix& m, Size platz)
        : a(std::abs(m.M11)), b(std::abs(m.M21)), c(std::abs(m.M12)), d(std::abs(m.M22)),
          Breite(Platz(platz.Width)), Hoehe(Platz(platz.Height)) {
        const double nichts = std::max({a, b, c, d}) * 1e-12; // what is left of rounding
        for (double* faktor : {&a, &b, &c, &d})
            if (*faktor < nichts)
                *faktor = 0;
    }
    static double Platz(double laenge) { return std::isnan(laenge) ? Unendlich : std::max(0.0, laenge); }

    // The height that still fits at width x, the tighter of both limits. A limit without an end or
    // with a zero factor doesn't bind, so the result can be infinite.
    double GroessteHoehe(double x) const {
        double y = Unendlich;
        if (Breite < Unendlich && b > 0)
            y = (Breite - a * x) / b;
        if (Hoehe < Unendlich && d > 0)
            y = std::min(y, (Hoehe - c * x) / d);
        return y;
    }
    // The width that fits when the height is zero, so no valid x lies beyond it.
    double GroessteBreite() const {
        double x = Unendlich;
        if (Breite < Unendlich && a > 0)
            x = Breite / a;
        if (Hoehe < Unendlich && c > 0)
            x = std::min(x, Hoehe / c);
        return x;
    }
    double Flaeche(double x) const {
        const double y = std::max(0.0, GroessteHoehe(x));
        // A width of 0 can meet an infinite height, and their product would be NaN.
        return x == 0 ? 0 : y * x;
    }
};

} // namespace

Size LayoutTransformControl::GroessterPlatz(const Matrix& m, Size platz) {
    const Kastenmass k(m, platz);
    const double groesste = k.GroessteBreite();
    double beste = groesste;
    if (groesste < Unendlich) {
        // The area is largest where the box touches both limits, or half way along one of them.
        double flaeche = k.Flaeche(groesste);
        // A determinant near zero can yield any x, even NaN. Only one within range and with a
        // larger area is taken.
        auto versuche = [&](double x) {
            if (x >= 0 && x <= groesste && k.Flaeche(x) > flaeche) {
                flaeche = k.Flaeche(x);
                beste = x;
            }
        };
        const bool breite = k.Breite < Unendlich, hoehe = k.Hoehe < Unendlich;
        // The corner where a·x + b·y is the width of the room and c·x + d·y its height.
        if (const double det = k.d * k.a - k.b * k.c; breite && hoehe && det != 0)
            versuche((k.d * k.Breite - k.b * k.Hoehe) / det);
        // Along the width limit the area is x · (Breite − a·x) / b, largest at half the greatest
        // x. Turned by 45° in a room of 100 by 100, that is 70.7 of 141.4, and the height comes
        // out at 70.7 as well.
        if (breite && k.a > 0 && k.b > 0)
            versuche(k.Breite / (2 * k.a));
        if (hoehe && k.c > 0 && k.d > 0)
            versuche(k.Hoehe / (2 * k.c));
    }
    auto saubere = [](double laenge) { return laenge > 0 ? laenge : 0; };
    // With an infinite width the height is taken at x = 0, because a zero factor times infinity
    // would be NaN.
    return {saubere(beste), saubere(k.GroessteHoehe(groesste < Unendlich ? beste : 0))};
}

void LayoutTransformControl::Aufbau() {
    FrameworkElement::Aufbau();
    AddVisualChild(traeger_);
}

void LayoutTransformControl::TransformGeaendert(Matrix, Matrix neu) {
    // Cleared before the check, so an offset can't make a matrix unusable.
    neu.OffsetX = neu.OffsetY = 0;
    const bool brauchbar = IstBrauchbar(neu);
    wirksam_ = brauchbar ? neu : Matrix();
    InvalidateMeasure();
    // Reported rather than thrown, so the setter carries on. By now the identity is in place and a
    // new measure is asked for.
    if (!brauchbar)
        Anwendung::Melde(std::make_exception_ptr(
            ArgumentException(u"Die LayoutTransform des LayoutTransformControl ist singulär oder nicht "
                              u"endlich; sie wirkt wie die Identität.")));
}

Size LayoutTransformControl::MeasureOverride(Size verfuegbar) {
    traeger_->Measure(GroessterPlatz(wirksam_, verfuegbar));
    const Rect kasten = Umschliessendes(wirksam_, traeger_->DesiredSize());
    return {EndlichOder0(kasten.Width), EndlichOder0(kasten.Height)};
}

Size LayoutTransformControl::ArrangeOverride(Size endgueltig) {
    // A child that fits gets all the room: after a quarter turn, 200 by 100 outside is 100 by 200
    // for it. One that doesn't fit keeps its wanted size and reaches over the edge evenly on both
    // sides.
    Size groesse = traeger_->DesiredSize();
    const Size platz = GroessterPlatz(wirksam_, endgueltig);
    if (std::isfinite(platz.Width) && std::isfinite(platz.Height) && groesse.Width <= platz.Width &&
        groesse.Height <= platz.Height)
        groesse = platz;
    traeger_->Arrange({0, 0, groesse.Width, groesse.Height});
    const Rect kasten = Umschliessendes(wirksam_, groesse);
    // Transforms first and moves afterwards. The box may start below zero, as with M12 = 1 and M21
    // = -1, where a child 200 high lands at x from -200 to 0; subtracting X brings it back before
    // it is centred.
    traeger_->SetRenderTransform(
        wirksam_ *
        Matrix::CreateTranslation(EndlichOder0((endgueltig.Width - kasten.Width) * 0.5 - kasten.X),
                                  EndlichOder0((endgueltig.Height - kasten.Height) * 0.5 - kasten.Y)));
    return endgueltig;
}

} // namespace Tervan::UI::Layout
