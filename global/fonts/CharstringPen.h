#pragma once

#include "global/fonts/Festkomma.h"

#include <cmath>
#include <span>

namespace Tervan::Global::Fonts {

/// The numbers and the drawing operators that the charstrings of `CFF ` and `CFF2` have
/// in common. `Ziel` receives absolute points by MoveTo, LineTo and CubicTo.
template <typename Ziel>
class CharstringPen {
public:
    explicit CharstringPen(Ziel& ziel) : ziel_(ziel) {}

    void MoveBy(double dx, double dy) {
        x_ += dx;
        y_ += dy;
        ziel_.MoveTo(x_, y_);
    }

    /// Draws with all operands of a path operator. What is left of an incomplete group
    /// is ignored; other operators draw nothing.
    void Draw(int op, std::span<const double> s) {
        size_t i = 0;
        switch (op) {
        case 5: // rlineto
            for (; i + 2 <= s.size(); i += 2)
                Line(s[i], s[i + 1]);
            return;
        case 6: // hlineto
        case 7: // vlineto
            for (bool waagerecht = op == 6; i < s.size(); waagerecht = !waagerecht, i++)
                waagerecht ? Line(s[i], 0) : Line(0, s[i]);
            return;
        case 8: // rrcurveto
            for (; i + 6 <= s.size(); i += 6)
                Curve(&s[i]);
            return;
        case 24: // rcurveline
            for (; i + 8 <= s.size(); i += 6)
                Curve(&s[i]);
            Verlange(s.size() >= i + 2);
            return Line(s[i], s[i + 1]);
        case 25: // rlinecurve
            for (; i + 8 <= s.size(); i += 2)
                Line(s[i], s[i + 1]);
            Verlange(s.size() >= i + 6);
            return Curve(&s[i]);
        case 26: // vvcurveto
        case 27: // hhcurveto
            return GleicheKurven(op == 27, s);
        case 30: // vhcurveto
        case 31: // hvcurveto
            return WechselndeKurven(op == 31, s);
        }
    }

    /// Two curves in one operator of two bytes; the second byte is given.
    void DrawFlex(int op, std::span<const double> s) {
        if (op == 34 && s.size() >= 7) { // hflex
            Curve(s[0], 0, s[1], s[2], s[3], 0);
            Curve(s[4], 0, s[5], -s[2], s[6], 0);
        } else if (op == 35 && s.size() >= 12) { // flex
            Curve(&s[0]);
            Curve(&s[6]);
        } else if (op == 36 && s.size() >= 9) { // hflex1
            Curve(s[0], s[1], s[2], s[3], s[4], 0);
            Curve(s[5], 0, s[6], s[7], s[8], -(s[1] + s[3] + s[7]));
        } else if (op == 37 && s.size() >= 11) { // flex1
            double dx = s[0] + s[2] + s[4] + s[6] + s[8];
            double dy = s[1] + s[3] + s[5] + s[7] + s[9];
            bool waagerecht = std::abs(dx) > std::abs(dy);
            Curve(&s[0]);
            Curve(s[6], s[7], s[8], s[9], waagerecht ? s[10] : -dx, waagerecht ? -dy : s[10]);
        }
    }

private:
    static void Verlange(bool genugOperanden) {
        if (!genugOperanden)
            WirfLesenJenseits();
    }

    void Line(double dx, double dy) {
        x_ += dx;
        y_ += dy;
        ziel_.LineTo(x_, y_);
    }
    void Curve(double dx1, double dy1, double dx2, double dy2, double dx3, double dy3) {
        double x1 = x_ + dx1, y1 = y_ + dy1;
        double x2 = x1 + dx2, y2 = y1 + dy2;
        x_ = x2 + dx3;
        y_ = y2 + dy3;
        ziel_.CubicTo(x1, y1, x2, y2, x_, y_);
    }
    void Curve(const double* d) { Curve(d[0], d[1], d[2], d[3], d[4], d[5]); }

    /// Curves that begin and end in the same direction.
    void GleicheKurven(bool waagerecht, std::span<const double> s) {
        size_t i = s.size() % 4 == 1;
        double quer = i == 1 ? s[0] : 0;
        for (; i + 4 <= s.size(); i += 4, quer = 0)
            waagerecht ? Curve(s[i], quer, s[i + 1], s[i + 2], s[i + 3], 0)
                       : Curve(quer, s[i], s[i + 1], s[i + 2], 0, s[i + 3]);
    }
    /// Curves that begin in one direction and end in the other, in turns.
    void WechselndeKurven(bool waagerecht, std::span<const double> s) {
        for (size_t i = 0; i + 4 <= s.size(); i += 4, waagerecht = !waagerecht) {
            double quer = s.size() - i == 5 ? s[i + 4] : 0;
            waagerecht ? Curve(s[i], 0, s[i + 1], s[i + 2], quer, s[i + 3])
                       : Curve(0, s[i], s[i + 1], s[i + 2], s[i + 3], quer);
        }
    }

    Ziel& ziel_;
    double x_ = 0;
    double y_ = 0;
};

/// Reads the number that begins with `b`, a byte from 32 on or 28; `ort` stands behind
/// that byte and moves on.
inline double CharstringZahl(int b, std::span<const uint8_t> daten, size_t& ort) {
    if (b >= 32 && b <= 246)
        return b - 139;
    if (b == 28) {
        ort += 2;
        return BigEndian::S16(daten, ort - 2);
    }
    if (b == 255) {
        ort += 4;
        return Fixed(daten, ort - 4);
    }
    int folge = BigEndian::U8(daten, ort++);
    return b <= 250 ? (b - 247) * 256 + folge + 108 : -(b - 251) * 256 - folge - 108;
}

} // namespace Tervan::Global::Fonts
