/*
 * Answers three geometric questions about a path: its tight bounds, whether its area holds a
 * point, and whether a pen's outline covers a point. Each walks the verbs with a pointer to the
 * points of the current verb and moves it on by PunkteJeVerb, so verbs and points must match.
 * Bounds are solved exactly from where curves turn, while both hit tests replace curves by chords.
 * TrifftStrich first sorts out distant points by the bounds and then lets a Strichpruefer look at
 * each piece, corner and cap.
 */
#include "ui/media/PfadTreffer.h"

#include "global/grafik/Vektoren.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Media {

namespace {

using enum PathVerb;

constexpr Point AufKurve(Point a, Point c, Point b, double t) {
    double u = 1 - t;
    return u * u * a + 2 * u * t * c + t * t * b;
}
constexpr Point AufKurve(Point a, Point c1, Point c2, Point b, double t) {
    double u = 1 - t;
    return u * u * u * a + 3 * u * u * t * c1 + 3 * u * t * t * c2 + t * t * t * b;
}

// Tight bounds ----------------------------------------------------------------

class Umfang {
public:
    void Fuege(Point p) {
        if (!p.IstEndlich())
            return;
        min_ = {std::min(min_.X, p.X), std::min(min_.Y, p.Y)};
        max_ = {std::max(max_.X, p.X), std::max(max_.Y, p.Y)};
    }
    Rect Flaeche() const {
        // The minimum exceeds the maximum only while no point has been added.
        return min_.X > max_.X ? Rect() : Rect{min_.X, min_.Y, max_.X - min_.X, max_.Y - min_.Y};
    }

private:
    Point min_ = {Unendlich, Unendlich}, max_ = {-Unendlich, -Unendlich};
};

// Where one coordinate of a quadratic curve turns round.
template <typename F>
void FuerWende(double a, double c, double b, F&& melde) {
    // The derivative is linear in t. For 0, 20, 0 the divisor is -40 and t = -20 / -40 = 0.5. With
    // a divisor of 0 the quotient is useless, but the next line drops it.
    double nenner = a - 2 * c + b, t = (a - c) / nenner;
    if (nenner != 0 && t > 0 && t < 1)
        melde(t);
}

// Where one coordinate of a cubic curve turns round: the roots of its derivative a + b·t + q·t².
template <typename F>
void FuerWenden(double p0, double c1, double c2, double p1, F&& melde) {
    // The common factor 3 of the derivative is left out, as it does not move the roots. For 0, 10,
    // 10, 0 this gives a = 10, b = -20, q = 0 and so t = 0.5.
    double a = c1 - p0, b = 2 * (c2 - c1 - a), q = a - 2 * (c2 - c1) + (p1 - c2);
    auto melde01 = [&](double t) {
        if (t > 0 && t < 1)
            melde(t);
    };
    // With q close to 0, dividing by 2q would lose all precision, so the equation is solved as
    // linear. The tiny addend lets a constant coordinate, where all three are 0, end here too.
    if (std::abs(q) < 1e-12 * (std::abs(b) + std::abs(a) + 1e-300)) {
        if (b != 0)
            melde01(-a / b);
        return;
    }
    double diskriminante = b * b - 4 * q * a;
    if (diskriminante < 0)
        return;
    double wurzel = std::sqrt(diskriminante);
    melde01((-b + wurzel) / (2 * q));
    melde01((-b - wurzel) / (2 * q));
}

} // namespace

Rect BerechneEngeGrenzen(const PathGeometry& pfad) {
    Umfang umfang;
    const Point* p = pfad.Punkte().data();
    Point start, a;
    for (PathVerb verb : pfad.Verben()) {
        // Between its ends a curve reaches its extremes where X or Y turns, so these points and
        // the ends suffice. A curve with a point that is not finite adds at most its end.
        if (verb == QuadraticTo && a.IstEndlich() && p[0].IstEndlich() && p[1].IstEndlich()) {
            auto fuege = [&](double t) { umfang.Fuege(AufKurve(a, p[0], p[1], t)); };
            FuerWende(a.X, p[0].X, p[1].X, fuege);
            FuerWende(a.Y, p[0].Y, p[1].Y, fuege);
        }
        if (verb == CubicTo && a.IstEndlich() && p[0].IstEndlich() && p[1].IstEndlich() &&
            p[2].IstEndlich()) {
            auto fuege = [&](double t) { umfang.Fuege(AufKurve(a, p[0], p[1], p[2], t)); };
            FuerWenden(a.X, p[0].X, p[1].X, p[2].X, fuege);
            FuerWenden(a.Y, p[0].Y, p[1].Y, p[2].Y, fuege);
        }
        // Close has no points of its own; p[-1] would be the end of the last piece and not the
        // start, where the next piece begins.
        if (verb == Close) {
            a = start;
            continue;
        }
        p += PunkteJeVerb(verb);
        a = p[-1];
        if (verb == MoveTo)
            start = a;
        umfang.Fuege(a);
    }
    return umfang.Flaeche();
}

// Areas -----------------------------------------------------------------------

bool TrifftFlaeche(const PathGeometry& pfad, Point treffer) {
    int windung = 0;
    // Counts edges on one side of the point, plus for growing Y and minus for falling. Each edge
    // includes its smaller Y and excludes its larger one, so a corner between two edges is not
    // counted twice and level edges do not count at all. A NaN in the point fails the comparisons
    // and leaves 0.
    auto kante = [&](Point a, Point b) {
        if (a.Y <= treffer.Y && treffer.Y < b.Y)
            windung += Kreuz(b - a, treffer - a) > 0;
        else if (b.Y <= treffer.Y && treffer.Y < a.Y)
            windung -= Kreuz(b - a, treffer - a) < 0;
    };
    // Takes a by value and moves this copy along the chords. The caller's a must stay put, since
    // stelle still computes the curve from it.
    auto kurve = [&](Point a, auto&& stelle) {
        constexpr int Sehnen = 16;
        for (int i = 1; i <= Sehnen; i++) {
            Point b = stelle(static_cast<double>(i) / Sehnen);
            kante(a, b);
            a = b;
        }
    };

    const Point* p = pfad.Punkte().data();
    Point start, a;
    for (PathVerb verb : pfad.Verben()) {
        switch (verb) {
        case MoveTo:
        case Close:
            kante(a, start); // every figure is closed
            // For the first MoveTo both points are still equal, so the edge above has no length
            // and adds nothing.
            a = start = verb == MoveTo ? p[0] : start;
            break;
        case LineTo:
            kante(a, p[0]);
            break;
        case QuadraticTo:
            kurve(a, [&](double t) { return AufKurve(a, p[0], p[1], t); });
            break;
        case CubicTo:
            kurve(a, [&](double t) { return AufKurve(a, p[0], p[1], p[2], t); });
            break;
        }
        p += PunkteJeVerb(verb);
        if (verb != Close)
            a = p[-1];
    }
    // Closes the last figure, which no further MoveTo or Close does.
    kante(a, start);
    // Compared with 0 and not with 1, because the remainder of a negative odd number is -1.
    return pfad.FillRule() == FillRule::Nonzero ? windung != 0 : windung % 2 != 0;
}

// Outlines --------------------------------------------------------------------

namespace {

bool ImDreieck(Point p, Point a, Point b, Point c) {
    double flaeche = Kreuz(b - a, c - a);
    // A triangle without area holds nothing. Without this test, points along its line would pass
    // all three comparisons with 0.
    if (!(flaeche != 0))
        return false;
    // The sign makes the test work for corners in either turning direction; the border counts as
    // inside.
    double s = flaeche > 0 ? 1 : -1;
    return s * Kreuz(b - a, p - a) >= 0 && s * Kreuz(c - b, p - b) >= 0 && s * Kreuz(a - c, p - c) >= 0;
}

/// Walks along the figures and asks whether the outline of each piece covers the point.
class Strichpruefer {
public:
    Strichpruefer(const Pen& stift, Point treffer)
        : stift_(stift), p_(treffer), halb_(stift.Thickness() / 2) {}

    bool Pruefe(const PathGeometry& pfad) {
        const Point* p = pfad.Punkte().data();
        for (PathVerb verb : pfad.Verben()) {
            if (Pruefe(verb, p))
                return true;
            p += PunkteJeVerb(verb);
        }
        return BeendeOffene();
    }

private:
    bool Pruefe(PathVerb verb, const Point* p) {
        // A copy, because Strecke moves ort_ while the curve is still being computed from its
        // start.
        Point a = ort_;
        switch (verb) {
        case MoveTo: {
            // The caps of the previous figure must be asked for before Beginne clears its state.
            bool trifft = BeendeOffene();
            Beginne(p[0]);
            return trifft;
        }
        case LineTo:
            gezeichnet_ = true;
            return Strecke(p[0]);
        case QuadraticTo:
            // This number of pieces keeps the chords within a quarter of a unit of the curve, as
            // long as the cap of 1024 does not apply. The cubic below has the same bound: for
            // (0,0), (0,10), (10,10), (10,0) both differences are 14.14 long, √(3 · 14.14) = 6.5,
            // so 7 pieces.
            return Kurve(std::sqrt(Laenge(a - 2 * p[0] + p[1])), p[1],
                         [&](double t) { return AufKurve(a, p[0], p[1], t); });
        case CubicTo:
            return Kurve(std::sqrt(3 * std::max(Laenge(a - 2 * p[0] + p[1]), Laenge(p[0] - 2 * p[1] + p[2]))),
                         p[2], [&](double t) { return AufKurve(a, p[0], p[1], p[2], t); });
        case Close: {
            // After the line back to the start, the corner between the last and the first
            // direction is still due. Beginne then clears gezeichnet_, so a closed figure gets no
            // caps.
            bool trifft = Strecke(start_) || (hatStrecke_ && Ecke(start_, letzte_, erste_));
            Beginne(start_);
            return trifft;
        }
        }
        return false;
    }

    void Beginne(Point start) {
        start_ = ort_ = start;
        hatStrecke_ = gezeichnet_ = false;
    }

    template <typename F>
    bool Kurve(double stuecke, Point ende, F&& stelle) {
        gezeichnet_ = true;
        int n = Begrenze(GanzInt(std::ceil(stuecke)), 1, 1024);
        // The last piece runs to the given end, free of rounding. The first one meets its
        // predecessor with the pen's own corner, the others with round ones.
        for (int i = 1; i <= n; i++)
            if (Strecke(i < n ? stelle(static_cast<double>(i) / n) : ende, i > 1))
                return true;
        return false;
    }

    /// A straight piece to `b` with the corner before it; inside a curve, corners are round.
    bool Strecke(Point b, bool inKurve = false) {
        Point a = std::exchange(ort_, b), weg = b - a;
        double groesste = std::max(std::abs(weg.X), std::abs(weg.Y));
        // A piece without length has no direction. Leaving here keeps letzte_ for the next corner,
        // while ort_ has already moved on.
        if (!(groesste > 0 && std::isfinite(groesste)))
            return false;
        double laenge = Laenge(weg);
        Point richtung = 1 / laenge * weg;
        // Must be asked before letzte_ is replaced, as the corner lies between the old direction
        // and the new.
        if (hatStrecke_ && (inKurve ? ImKreis(a) : Ecke(a, letzte_, richtung)))
            return true;
        if (!hatStrecke_)
            erste_ = richtung;
        letzte_ = richtung;
        hatStrecke_ = true;
        return ImStreifen(a, richtung, laenge);
    }

    bool ImKreis(Point mitte) const { return Laenge(p_ - mitte) <= halb_; }
    bool ImStreifen(Point a, Point richtung, double laenge) const {
        double laengs = Skalar(p_ - a, richtung);
        return laengs >= 0 && laengs <= laenge && std::abs(Kreuz(richtung, p_ - a)) <= halb_;
    }

    bool Ecke(Point v, Point hin, Point weg) const {
        if (stift_.LineJoin() == PenLineJoin::Round)
            return ImKreis(v);
        double kreuz = Kreuz(hin, weg), skalar = Skalar(hin, weg);
        if (std::abs(kreuz) < 1e-12) // straight on, or back
            return false;
        // Both points lie half a width off the corner, at right angles to the pieces. Going right
        // and then down at (10, 0) with half width 1, s is -1 and they are (10, -1) and (11, 0);
        // the triangle with the corner is the bevel.
        double s = kreuz > 0 ? -halb_ : halb_; // the outer side
        Point a = v + s * Point{-hin.Y, hin.X}, b = v + s * Point{-weg.Y, weg.X};
        if (ImDreieck(p_, v, a, b))
            return true;
        // One plus the cosine of the turn. √(2/k) is the miter's length over the line's width: a
        // right angle has k = 1 and the ratio 1.414. Near a reversal k approaches 0, and the lower
        // bound keeps the division below from blowing up.
        double k = 1 + skalar;
        if (stift_.LineJoin() != PenLineJoin::Miter || k < 1e-9 || std::sqrt(2 / k) > stift_.MiterLimit())
            return false;
        // In the example above the offsets (0, -1) and (1, 0) add up to (1, -1), so the tip is at
        // (11, -1).
        Point spitze = v + 1 / k * ((a - v) + (b - v));
        return ImDreieck(p_, v, a, spitze) || ImDreieck(p_, v, spitze, b);
    }

    /// The caps of a figure that was not closed.
    bool BeendeOffene() const {
        // A figure that is only a MoveTo, or was just closed, has no ends to cap.
        if (!gezeichnet_)
            return false;
        switch (stift_.LineCap()) {
        case PenLineCap::Flat:
            return false;
        case PenLineCap::Round:
            return ImKreis(start_) || ImKreis(ort_);
        case PenLineCap::Square:
            // Each cap is a strip half a width long that continues the line outwards, hence the
            // reversed first direction at the start.
            if (hatStrecke_)
                return ImStreifen(start_, -1 * erste_, halb_) || ImStreifen(ort_, letzte_, halb_);
            // A figure without length has no direction, so its square stands parallel to the axes.
            return std::abs(p_.X - start_.X) <= halb_ && std::abs(p_.Y - start_.Y) <= halb_;
        }
        return false;
    }

    const Pen& stift_;
    const Point p_;
    const double halb_;
    Point start_, ort_;       // of the figure
    Point erste_, letzte_;    // directions of its first and last piece
    bool hatStrecke_ = false; // whether it has a piece of any length
    bool gezeichnet_ = false; // whether it has more than its start
};

} // namespace

bool TrifftStrich(const PathGeometry& pfad, const Pen& stift, Point p) {
    Rect r = pfad.EngeGrenzen();
    // The corner of a square cap is 1.414 half widths from the line's end, so 1.5 covers caps and
    // the shorter joins. Miter tips reach up to the limit: width 2 and limit 10 give a margin of
    // 10. A smaller margin would turn away points that the pen covers.
    double spitzen = stift.LineJoin() == PenLineJoin::Miter ? std::max(1.5, stift.MiterLimit()) : 1.5;
    double rand = stift.Thickness() / 2 * spitzen;
    if (p.X < r.Left() - rand || p.X > r.Right() + rand || p.Y < r.Top() - rand || p.Y > r.Bottom() + rand)
        return false;
    return Strichpruefer(stift, p).Pruefe(pfad);
}

} // namespace Tervan::UI::Media
