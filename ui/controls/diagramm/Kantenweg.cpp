/*
 * Computes the lines that diagram edges take and measures them, from rectangles and points alone.
 * Gerade, Rechtwinklig and Schleife each write a fresh way into weg; Umgehe takes an existing way
 * along the axes and tries to lead it past obstacles, testing each attempt with Kreuzt. Vertical
 * cases are solved by exchanging the axes, running the sideways code and exchanging back. Nothing
 * is kept between calls.
 */
#include "ui/controls/diagramm/Kantenweg.h"

#include <algorithm>
#include <cmath>

namespace Tervan::UI::Controls::Kantenweg {

namespace {

constexpr double Luft = 12; // between a way and what it goes around

Point MitteVon(const Rect& r) { return {r.X + r.Width / 2, r.Y + r.Height / 2}; }

/// Where a line that begins inside of the rectangle leaves it, as a part of its length.
double Austritt(const Rect& r, Point a, Point richtung) {
    // Starts at infinity so that the nearer side ahead wins; an axis without movement is left out.
    // From (50, 20) in a box 100 wide and 40 high at the origin, the direction (200, 0) gives 50 /
    // 200 = 0.25.
    double t = INFINITY;
    if (richtung.X != 0)
        t = std::min(t, ((richtung.X > 0 ? r.Right() : r.X) - a.X) / richtung.X);
    if (richtung.Y != 0)
        t = std::min(t, ((richtung.Y > 0 ? r.Bottom() : r.Y) - a.Y) / richtung.Y);
    return t;
}

bool IstFrei(const Weg& weg, const std::vector<Rect>& hindernisse) {
    return std::none_of(hindernisse.begin(), hindernisse.end(),
                        [&](const Rect& r) { return Kreuzt(weg, r); });
}

/// The same diagram with its axes exchanged: ways down are ways to the right there.
Point Gekippt(Point p) { return {p.Y, p.X}; }
Rect Gekippt(const Rect& r) { return {r.Y, r.X, r.Height, r.Width}; }

bool IstSenkrecht(const Rect& von, const Rect& nach) {
    // Gaps between the boxes on each axis, negative where they overlap; a tie counts as sideways.
    // Exchanging the axes swaps dx and dy, which is why Umgehe calls itself at most once.
    const double dx = std::max(nach.X - von.Right(), von.X - nach.Right());
    const double dy = std::max(nach.Y - von.Bottom(), von.Y - nach.Bottom());
    return dy > dx;
}

/// Out at one side, across, and in at the other.
void Seitwaerts(const Rect& von, const Rect& nach, double versatz, Weg& weg) {
    const bool rechts = MitteVon(nach).X >= MitteVon(von).X;
    const Point a{rechts ? von.Right() : von.X, MitteVon(von).Y + versatz};
    const Point b{rechts ? nach.X : nach.Right(), MitteVon(nach).Y + versatz};
    if (std::abs(a.Y - b.Y) < 0.5) {
        weg = {a, {b.X, a.Y}};
        return;
    }
    // The shift moves the crossing too, so parallel edges stay apart there. From (100, 20) to
    // (200, 120) without a shift it lies at x = 150.
    const double mitte = (a.X + b.X) / 2 + versatz;
    weg = {a, {mitte, a.Y}, {mitte, b.Y}, b};
}

} // namespace

void Gerade(const Rect& von, const Rect& nach, double versatz, Weg& weg) {
    weg.clear();
    Point a = MitteVon(von), b = MitteVon(nach);
    Point d = b - a;
    const double laenge = std::hypot(d.X, d.Y);
    if (!(laenge > 0))
        return;
    const Point quer{-d.Y / laenge * versatz, d.X / laenge * versatz};
    a = {a.X + quer.X, a.Y + quer.Y};
    b = {b.X + quer.X, b.Y + quer.Y};
    // Both are parts of d. Boxes 100 wide at x = 0 and x = 200, on one height, give 0.25 and 0.75:
    // a line from x = 100 to x = 200. Where they touch or overlap, anfang isn't below ende and weg
    // stays empty.
    const double anfang = std::max(0.0, Austritt(von, a, d));
    const double ende = 1 - std::max(0.0, Austritt(nach, b, {-d.X, -d.Y}));
    if (anfang < ende)
        weg = {{a.X + d.X * anfang, a.Y + d.Y * anfang}, {a.X + d.X * ende, a.Y + d.Y * ende}};
}

void Rechtwinklig(const Rect& von, const Rect& nach, double versatz, Weg& weg) {
    if (!IstSenkrecht(von, nach))
        return Seitwaerts(von, nach, versatz, weg);
    Seitwaerts(Gekippt(von), Gekippt(nach), versatz, weg);
    for (Point& p : weg)
        p = Gekippt(p);
}

void Schleife(const Rect& r, double versatz, Weg& weg) {
    const double weite = 20 + std::abs(versatz), x = r.Right() + weite, y = r.Y - weite;
    const Point mitte = MitteVon(r);
    weg = {{r.Right(), mitte.Y}, {x, mitte.Y}, {x, y}, {mitte.X, y}, {mitte.X, r.Y}};
}

bool Umgehe(const Rect& von, const Rect& nach, const std::vector<Rect>& hindernisse, Weg& weg) {
    if (IstSenkrecht(von, nach)) {
        std::vector<Rect> gekippte;
        for (const Rect& r : hindernisse)
            gekippte.push_back(Gekippt(r));
        Weg versuch;
        for (const Point p : weg)
            versuch.push_back(Gekippt(p));
        // There the nodes lie side by side.
        if (!Umgehe(Gekippt(von), Gekippt(nach), gekippte, versuch))
            return false;
        weg.clear();
        for (const Point p : versuch)
            weg.push_back(Gekippt(p));
        return true;
    }
    // Needs a way with at least one point. Its ends stay fixed in every attempt, and weg is
    // replaced only once an attempt is free.
    const Point a = weg.front(), b = weg.back();
    const double seite = b.X >= a.X ? Luft : -Luft;
    std::vector<double> spalten, reihen;
    for (const Rect& r : hindernisse) {
        spalten.insert(spalten.end(), {r.X - Luft, r.Right() + Luft});
        reihen.insert(reihen.end(), {r.Y - Luft, r.Bottom() + Luft});
    }
    auto naechsteZuerst = [](std::vector<double>& stellen, double ziel) {
        std::sort(stellen.begin(), stellen.end(),
                  [&](double x, double y) { return std::abs(x - ziel) < std::abs(y - ziel); });
    };
    auto nimm = [&](Weg versuch) {
        const bool frei = IstFrei(versuch, hindernisse);
        if (frei)
            weg = std::move(versuch);
        return frei;
    };
    // Another column for the way across …
    naechsteZuerst(spalten, (a.X + b.X) / 2);
    for (const double x : spalten)
        if ((x - a.X) * seite > 0 && (b.X - x) * seite > 0 && nimm({a, {x, a.Y}, {x, b.Y}, b}))
            return true;
    // … or a row above or below everything that is in the way.
    naechsteZuerst(reihen, (a.Y + b.Y) / 2);
    // Leaves a by 12, follows the row and turns in 12 before b. From (100, 20) to (300, 120) past
    // a box over x 180 to 220 and y 0 to 200, both columns fail and the row y = -12 is free.
    for (const double y : reihen)
        if (nimm({a, {a.X + seite, a.Y}, {a.X + seite, y}, {b.X - seite, y}, {b.X - seite, b.Y}, b}))
            return true;
    return false;
}

bool Kreuzt(const Weg& weg, const Rect& r) {
    for (size_t i = 1; i < weg.size(); i++) {
        // Cut the piece to the rectangle, side by side.
        const Point a = weg[i - 1], d = weg[i] - weg[i - 1];
        double von = 0, bis = 1;
        auto schneide = [&](double p, double q) { // p·t <= q
            if (p == 0)
                bis = q < 0 ? -1 : bis;
            else if (p < 0)
                von = std::max(von, q / p);
            else
                bis = std::min(bis, q / p);
        };
        schneide(-d.X, a.X - r.X);
        schneide(d.X, r.Right() - a.X);
        schneide(-d.Y, a.Y - r.Y);
        schneide(d.Y, r.Bottom() - a.Y);
        // Strict, so a way that merely ends on a side or touches a corner doesn't cross, while one
        // running along a side does. A level way from x = 0 to 100 through a box from 40 to 60
        // keeps 0.4 to 0.6.
        if (von < bis)
            return true;
    }
    return false;
}

double Abstand(const Weg& weg, Point p) {
    double naechster = INFINITY;
    for (size_t i = 1; i < weg.size(); i++) {
        const Point a = weg[i - 1], d = weg[i] - a, zu = p - a;
        const double quadrat = d.X * d.X + d.Y * d.Y;
        // Clamped so that the nearest point stays on the piece; a piece without length counts as
        // its point. With fewer than two points the distance stays infinite.
        const double t = quadrat > 0 ? std::clamp((zu.X * d.X + zu.Y * d.Y) / quadrat, 0.0, 1.0) : 0;
        naechster = std::min(naechster, std::hypot(zu.X - t * d.X, zu.Y - t * d.Y));
    }
    return naechster;
}

Point Mitte(const Weg& weg) {
    double ganz = 0;
    for (size_t i = 1; i < weg.size(); i++)
        ganz += std::hypot(weg[i].X - weg[i - 1].X, weg[i].Y - weg[i - 1].Y);
    double rest = ganz / 2;
    for (size_t i = 1; i < weg.size(); i++) {
        const Point d = weg[i] - weg[i - 1];
        const double laenge = std::hypot(d.X, d.Y);
        if (laenge > 0 && rest <= laenge)
            return {weg[i - 1].X + d.X * rest / laenge, weg[i - 1].Y + d.Y * rest / laenge};
        rest -= laenge;
    }
    // Reached when no piece has a length or rounding leaves a remainder.
    return weg.empty() ? Point() : weg.back();
}

} // namespace Tervan::UI::Controls::Kantenweg
