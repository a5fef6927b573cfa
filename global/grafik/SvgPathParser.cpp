/*
 * Turns SVG path data into absolute moves, lines, cubic curves and closings. Pfadleser runs a loop
 * that takes one command at a time: LiesBefehl settles the letter and the reference point, then
 * FuehreAus reads the numbers and appends segments. The current point, the start of the figure and
 * the last control point carry over from one command to the next. The first fault ends the reading
 * with an exception, so no partial path is returned.
 */
#include "global/grafik/SvgPathParser.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "global/grafik/Ellipsenbogen.h"
#include "global/grafik/SvgNumberScanner.h"

namespace Tervan::Global::Grafik {

namespace {

// Serves for one reading: Lies uses up the scanner and moves the result out. It keeps only a view,
// so the text must outlive it.
class Pfadleser {
public:
    // A negative limit becomes 0; cast directly it would turn into a huge one.
    Pfadleser(std::u16string_view data, int32_t maxSegments)
        : daten_(data), leser_(data), hoechstens_(static_cast<size_t>(std::max(maxSegments, 0))) {}

    std::vector<SvgPathSegment> Lies() {
        while (const char16_t c = leser_.PeekNonSeparator()) {
            LiesBefehl(c);
            // Checked after each command, so an arc may exceed the limit by a few segments before
            // this stops it.
            if (segmente_.size() > hoechstens_)
                throw InvalidDataException(
                    Verbinde(u"SVG: die Pfaddaten haben mehr als ", hoechstens_,
                             u" Segmente — das ueberschreitet die eingestellte Grenze."));
        }
        return std::move(segmente_);
    }

private:
    /// What the last control point can be mirrored for.
    enum class Kurve : uint8_t { Keine, Kubisch, Quadratisch };

    static constexpr bool IstBuchstabe(char16_t c) {
        return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z');
    }

    void LiesBefehl(char16_t c) {
        if (IstBuchstabe(c)) {
            befehl_ = c;
            leser_.Skip();
        } else {
            // The character stays unread, as it belongs to the number. The loop still ends: a
            // repeated command must read a number or throw.
            befehl_ = Wiederholung();
        }
        // Clearing this bit makes a letter upper case: 'l' is 0x6C and becomes 0x4C, 'L'.
        // Comparing both forms then tells relative from absolute.
        art_ = static_cast<char16_t>(befehl_ & ~0x20);
        if (segmente_.empty() && art_ != u'M')
            Wirf(u"SVG: die Pfaddaten '", u"' beginnen nicht mit 'M'.");
        // The first point has nothing to be relative to.
        bezug_ = befehl_ != art_ && !segmente_.empty() ? punkt_ : Point();
        // Reset before the command runs, so that only a curve directly before S or T gets
        // mirrored. An L in between leaves Keine behind.
        const Kurve zuvor = std::exchange(kurve_, Kurve::Keine);
        FuehreAus(zuvor);
    }

    // Further pairs after a move are lines: "M0 0 5 5" reads as "M0 0L5 5". The result is stored
    // in befehl_, so the third pair already repeats the 'L'.
    char16_t Wiederholung() const {
        switch (befehl_) {
        case u'\0':
            Wirf(u"SVG: die Pfaddaten '", u"' beginnen nicht mit einem Befehl.");
        case u'Z':
        case u'z':
            Wirf(u"SVG: nach 'Z' stehen in '", u"' Zahlen ohne Befehl.");
        case u'M':
            return u'L';
        case u'm':
            return u'l';
        default:
            return befehl_;
        }
    }

    void FuehreAus(Kurve zuvor) {
        // Without a fitting curve before it, the control point is the current point. Otherwise a
        // point at (20, 0) with control (10, 10) gives (30, -10).
        auto gespiegelt = [&](Kurve art) { return zuvor == art ? 2 * punkt_ - kontrolle_ : punkt_; };
        switch (art_) {
        case u'M':
            segmente_.push_back(SvgPathSegment::Move(punkt_ = start_ = LiesPunkt()));
            break;
        case u'L':
            LinieNach(LiesPunkt());
            break;
        case u'H':
            // For 'h' bezug_ is the current point, for 'H' the origin. The other coordinate comes
            // from punkt_ in both cases.
            LinieNach({bezug_.X + LiesZahl(), punkt_.Y});
            break;
        case u'V':
            LinieNach({punkt_.X, bezug_.Y + LiesZahl()});
            break;
        case u'C':
        case u'S': {
            // Must come before kontrolle_ and punkt_ are overwritten, as the mirroring needs their
            // old values. Relative points are unaffected: bezug_ stays at the start of the
            // command.
            const Point c = art_ == u'C' ? LiesPunkt() : gespiegelt(Kurve::Kubisch);
            kontrolle_ = LiesPunkt();
            punkt_ = LiesPunkt();
            kurve_ = Kurve::Kubisch;
            segmente_.push_back(SvgPathSegment::Curve(c, kontrolle_, punkt_));
            break;
        }
        case u'Q':
        case u'T': {
            const Point q = art_ == u'Q' ? LiesPunkt() : gespiegelt(Kurve::Quadratisch), p = LiesPunkt();
            // The same curve as a cubic one, with control points two thirds of the way to q: from
            // (0, 0) by (3, 3) to (6, 0) they are (2, 2) and (4, 2).
            segmente_.push_back(
                SvgPathSegment::Curve(punkt_ + 2.0 / 3 * (q - punkt_), p + 2.0 / 3 * (q - p), p));
            // Keeps the quadratic point, not the cubic ones, because a following T mirrors this
            // one.
            kontrolle_ = q;
            punkt_ = p;
            kurve_ = Kurve::Quadratisch;
            break;
        }
        case u'A':
            LiesBogen();
            break;
        case u'Z':
            segmente_.push_back(SvgPathSegment::Closing());
            // A closed figure ends where it began, so "zm1 1" counts from there.
            punkt_ = start_;
            break;
        default:
            Wirf(Verbinde(u"SVG: '", befehl_, u"' ist kein Pfadbefehl (in '"), u"').");
        }
    }

    void LiesBogen() {
        const double rx = LiesZahl(), ry = LiesZahl(), drehung = LiesZahl();
        const bool gross = LiesFlagge(), vorwaerts = LiesFlagge();
        // The new end is read first; the exchange then stores it and yields the old point as the
        // start of the arc.
        const Point von = std::exchange(punkt_, LiesPunkt());
        // An arc to its own start draws nothing and adds no segment.
        if (von == punkt_)
            return;
        const auto kurven = Ellipsenbogen{von, punkt_, {rx, ry}, drehung, gross, vorwaerts}.AlsKurven();
        for (const auto& kurve : kurven)
            segmente_.push_back(SvgPathSegment::Curve(kurve.C1, kurve.C2, kurve.Bis));
        // An arc that yields no curves, as with a radius of 0, becomes a straight line.
        if (kurven.Anzahl == 0)
            LinieNach(punkt_);
    }

    void LinieNach(Point ziel) { segmente_.push_back(SvgPathSegment::Line(punkt_ = ziel)); }

    // A view of the one character in art_, so messages show the command in upper case even for a
    // relative one.
    double LiesZahl() { return leser_.ReadNumberOrThrow({&art_, 1}); }
    Point LiesPunkt() {
        const double x = LiesZahl(), y = LiesZahl();
        return bezug_ + Point{x, y};
    }

    /// A single character: what follows may be the next flag.
    bool LiesFlagge() {
        // At the end of the data this is 0, which fails the test below like any other wrong
        // character.
        const char16_t c = leser_.PeekNonSeparator();
        if (c != u'0' && c != u'1')
            throw InvalidDataException(
                Verbinde(u"SVG: '", leser_.Rest().substr(0, 1),
                         u"' ist kein gueltiges Bogen-Flag (erlaubt sind nur 0 und 1)."));
        leser_.Skip();
        return c == u'1';
    }

    /// Shows the beginning of the data between the two texts.
    [[noreturn]] void Wirf(std::u16string_view davor, std::u16string_view danach) const {
        constexpr size_t Gezeigte = 60;
        throw InvalidDataException(
            Verbinde(davor, Kuerze(daten_, Gezeigte), daten_.size() > Gezeigte ? u"…" : u"", danach));
    }

    const std::u16string_view daten_;
    SvgNumberScanner leser_;
    const size_t hoechstens_;
    std::vector<SvgPathSegment> segmente_;
    char16_t befehl_ = 0, art_ = 0; // as written, and in upper case
    Point start_, punkt_;           // of the figure; where the next segment begins
    Point bezug_;                   // what the coordinates of the command add to
    Point kontrolle_;               // the last control point, after a curve
    Kurve kurve_ = Kurve::Keine;
};

} // namespace

std::vector<SvgPathSegment> SvgPathParser::Parse(std::u16string_view data, int32_t maxSegments) {
    // Blank data is an empty path, not a fault.
    if (IstLeer(data))
        return {};
    return Pfadleser(data, maxSegments).Lies();
}

} // namespace Tervan::Global::Grafik
