#include "ui/media/raster/Strichzieher.h"

#include "global/grafik/Vektoren.h"

#include <numbers>

namespace Tervan::UI::Raster {

using Media::Pen;
using Media::PenLineCap;
using Media::PenLineJoin;
using Media::Point;

namespace {

constexpr double GroessteBreite = 1e7;
constexpr double WeitesterOrt = 1e9; // sharp corners reach far
constexpr int32_t HoechsteStrichzahl = 1'000'000;
constexpr double Zusammen = 1e-9; // points that are nearer to each other are one
constexpr double Toleranz = 0.1;  // pixels between a circle and its polygon

/// A quarter turn, clockwise on the screen.
Point Quer(Point p) { return {-p.Y, p.X}; }

/// Cosine and sine of the angle between the corners of a polygon that stands for a circle.
Point Kreisschritt(double radius) {
    double ecken = 0;
    if (radius > Toleranz)
        ecken = std::ceil(std::numbers::pi / std::acos(1 - Toleranz / radius));
    // A power series is the same to the last bit on every machine.
    double winkel = 2 * std::numbers::pi / Begrenze(ecken, 8.0, 256.0), glied = 1;
    Point schritt{1, 0};
    for (int32_t i = 1; i < 20; i++) {
        glied *= winkel / i;
        (i % 2 == 0 ? schritt.X : schritt.Y) += i / 2 % 2 == 0 ? glied : -glied;
    }
    return schritt;
}

void Entdopple(std::vector<Point>& punkte) {
    auto ende = std::unique(punkte.begin(), punkte.end(),
                            [](Point letzter, Point p) { return !(Laenge(p - letzter) > Zusammen); });
    punkte.erase(ende, punkte.end());
}

} // namespace

void Strichzieher::Erzeuge(const Konturen& quelle, const Pen& stift, double breite, Konturen& ziel) {
    ziel.Leere();
    ziel_ = &ziel;
    stift_ = &stift;
    voll_ = false;
    stuecke_ = 0;
    kreisschritt_ = {};
    links_.clear();
    rechts_.clear();
    halbeBreite_ = std::min(breite, GroessteBreite) / 2;
    if (!(halbeBreite_ > 0))
        return;

    double muster = 0;
    for (double laenge : stift.DashArray())
        muster += laenge;
    for (const Kontur& teil : quelle.Teile()) {
        punkte_.clear();
        for (Konturen::Punkt p : quelle.Punkte(teil))
            punkte_.push_back({p.X, p.Y});
        Entdopple(punkte_);
        if (teil.Geschlossen && punkte_.size() > 1 && Laenge(punkte_.back() - punkte_.front()) <= Zusammen)
            punkte_.pop_back();
        if (muster * breite >= Toleranz)
            Stricheln(teil.Geschlossen, breite);
        else
            Polylinie(punkte_, teil.Geschlossen);
        if (voll_)
            return ziel.Leere();
    }
}

void Strichzieher::Stricheln(bool geschlossen, double breite) {
    auto muster = stift_->DashArray();
    double gesamt = 0;
    for (double laenge : muster)
        gesamt += breite * laenge;
    if (muster.size() % 2 != 0)
        gesamt *= 2; // the second time, dashes and gaps change places

    double versatz = std::fmod(breite * stift_->DashOffset(), gesamt);
    if (versatz < 0)
        versatz += gesamt;
    size_t stelle = 0, schritte = 0;
    // A dash without length is a dot, also where the line begins.
    auto istVorbei = [&] { return versatz > 0 && versatz >= breite * muster[stelle]; };
    for (; schritte < 2 * muster.size() && istVorbei(); schritte++) {
        versatz -= breite * muster[stelle];
        stelle = (stelle + 1) % muster.size();
    }
    bool an = schritte % 2 == 0;
    double rest = breite * muster[stelle] - versatz;

    auto zeichne = [&] {
        Entdopple(strich_);
        Polylinie(strich_, false);
    };
    strich_.clear();
    if (an)
        strich_.push_back(punkte_[0]);
    size_t strecken = geschlossen ? punkte_.size() : punkte_.size() - 1;
    for (size_t i = 0; i < strecken && !voll_; i++) {
        Point von = punkte_[i], bis = punkte_[(i + 1) % punkte_.size()];
        double laenge = Laenge(bis - von), ort = 0;
        while (rest < laenge - ort) {
            if (++stuecke_ > HoechsteStrichzahl)
                voll_ = true;
            if (voll_)
                return;
            ort += rest;
            Point grenze = von + ort / laenge * (bis - von);
            if (an) {
                strich_.push_back(grenze);
                zeichne();
            }
            strich_.clear();
            if (!an)
                strich_.push_back(grenze);
            an = !an;
            stelle = (stelle + 1) % muster.size();
            rest = breite * muster[stelle];
        }
        rest -= laenge - ort;
        if (an)
            strich_.push_back(bis);
    }
    if (an && !strich_.empty())
        zeichne();
}

// Outlines ----------------------------------------------------------------------

/// No point may lie on the one before it.
void Strichzieher::Polylinie(std::span<const Point> punkte, bool geschlossen) {
    size_t anzahl = punkte.size();
    if (anzahl == 0 || (anzahl == 1 && (geschlossen || stift_->LineCap() == PenLineCap::Flat)))
        return;
    if (anzahl == 1) { // a dot has no direction: its square stands upright
        Anfang(punkte[0], {1, 0});
        Ende(punkte[0], {1, 0});
        return SchliesseBand();
    }

    strecken_.clear();
    for (size_t i = 0; i < (geschlossen ? anzahl : anzahl - 1); i++) {
        Point weg = punkte[(i + 1) % anzahl] - punkte[i];
        strecken_.push_back({1 / Laenge(weg) * weg, Laenge(weg)});
    }
    if (!geschlossen) {
        Anfang(punkte[0], strecken_[0].Richtung);
        for (size_t i = 1; i < strecken_.size() && !voll_; i++)
            Ecke(punkte[i], strecken_[i - 1], strecken_[i]);
        Ende(punkte[anzahl - 1], strecken_.back().Richtung);
        return SchliesseBand();
    }

    // Begin where the outline is interrupted anyway. If it nowhere is, there are two, one inside the other.
    auto vorige = [&](size_t i) -> const Strecke& { return strecken_[(i + anzahl - 1) % anzahl]; };
    size_t erste = 0;
    while (erste < anzahl && IstGlatt(vorige(erste), strecken_[erste]))
        erste++;
    bool ring = erste == anzahl;
    if (!ring)
        Quere(punkte[erste], strecken_[erste].Richtung);
    for (size_t i = 0; i < anzahl && !voll_; i++) {
        size_t ecke = (erste + i + !ring) % anzahl;
        Ecke(punkte[ecke], vorige(ecke), strecken_[ecke]);
    }
    if (ring)
        SchliesseRing();
    links_.clear();
    rechts_.clear();
}

/// Whether the two sides can go round a corner in one go: on the inner side they meet on both lines.
bool Strichzieher::IstGlatt(const Strecke& hin, const Strecke& weg) const {
    const double offen = 1 + Skalar(hin.Richtung, weg.Richtung);
    if (offen < 1e-9) // back along the same line, but for rounding
        return false;
    const double verkuerzung = halbeBreite_ * std::abs(Kreuz(hin.Richtung, weg.Richtung)) / offen;
    return verkuerzung <= std::min(hin.Laenge, weg.Laenge) / 2;
}

void Strichzieher::Ecke(Point punkt, const Strecke& hin, const Strecke& weg) {
    double drehung = Kreuz(hin.Richtung, weg.Richtung), gleichlauf = Skalar(hin.Richtung, weg.Richtung);
    if (std::abs(drehung) < 1e-9 && gleichlauf > 0)
        return;
    bool nachRechts = drehung > 0;
    if (IstGlatt(hin, weg)) {
        Point innen = halbeBreite_ / (1 + gleichlauf) * (Quer(hin.Richtung) + Quer(weg.Richtung));
        (nachRechts ? rechts_ : links_).push_back(nachRechts ? punkt + innen : punkt - innen);
        return Verbinde(punkt, hin.Richtung, weg.Richtung, nachRechts ? links_ : rechts_);
    }
    Quere(punkt, hin.Richtung);
    SchliesseBand();
    const double aussen = nachRechts ? -halbeBreite_ : halbeBreite_;
    keil_.assign({punkt, punkt + aussen * Quer(hin.Richtung)});
    Verbinde(punkt, hin.Richtung, weg.Richtung, keil_);
    keil_.push_back(punkt + aussen * Quer(weg.Richtung));
    if (!nachRechts)
        std::ranges::reverse(keil_);
    Polygon(keil_);
    Quere(punkt, weg.Richtung);
}

/// Leads the outer side of a corner from one line to the next.
void Strichzieher::Verbinde(Point ecke, Point hin, Point weg, std::vector<Point>& seite) {
    double aussen = Kreuz(hin, weg) > 0 ? -halbeBreite_ : halbeBreite_;
    Point a = aussen * Quer(hin), b = aussen * Quer(weg);
    double kosinus = std::sqrt(std::max(0.0, (1 + Skalar(hin, weg)) / 2)); // of half the angle
    if (stift_->LineJoin() == PenLineJoin::Miter && kosinus > 1e-12 && stift_->MiterLimit() >= 1 / kosinus)
        return seite.push_back(ecke + 0.5 / (kosinus * kosinus) * (a + b)); // both sides go on up to here
    seite.push_back(ecke + a);
    if (stift_->LineJoin() == PenLineJoin::Round)
        Bogen(ecke, a, b, Kreuz(hin, weg) > 0 ? 1 : -1, seite);
    seite.push_back(ecke + b);
}

void Strichzieher::Anfang(Point punkt, Point richtung) {
    Point vorn = halbeBreite_ * richtung;
    if (stift_->LineCap() == PenLineCap::Round)
        Bogen(punkt, Quer(vorn), Point() - Quer(vorn), 1, links_);
    Quere(stift_->LineCap() == PenLineCap::Square ? punkt - vorn : punkt, richtung);
}

void Strichzieher::Ende(Point punkt, Point richtung) {
    Point vorn = halbeBreite_ * richtung;
    Quere(stift_->LineCap() == PenLineCap::Square ? punkt + vorn : punkt, richtung);
    if (stift_->LineCap() == PenLineCap::Round)
        Bogen(punkt, Point() - Quer(vorn), Quer(vorn), 1, links_);
}

/// Puts both sides beside a point of the line.
void Strichzieher::Quere(Point punkt, Point richtung) {
    Point seite = halbeBreite_ * Quer(richtung);
    links_.push_back(punkt - seite);
    rechts_.push_back(punkt + seite);
}

/// What lies between the ends of an arc of up to half a circle; `drehung` is 1 for clockwise and -1 for the
/// other way.
void Strichzieher::Bogen(Point mitte, Point von, Point bis, double drehung, std::vector<Point>& seite) {
    if (kreisschritt_ == Point())
        kreisschritt_ = Kreisschritt(halbeBreite_);
    double c = kreisschritt_.X, s = kreisschritt_.Y * drehung;
    for (Point p = von;;) {
        p = {p.X * c - p.Y * s, p.X * s + p.Y * c};
        if (!(Kreuz(p, bis) * drehung > 0))
            return;
        seite.push_back(mitte + p);
    }
}

void Strichzieher::SchliesseBand() {
    links_.insert(links_.end(), rechts_.rbegin(), rechts_.rend());
    Polygon(links_);
    links_.clear();
    rechts_.clear();
}

void Strichzieher::SchliesseRing() {
    std::ranges::reverse(rechts_);
    Polygon(links_);
    Polygon(rechts_);
}

void Strichzieher::Polygon(std::span<const Point> punkte) {
    int32_t start = ziel_->Anzahl();
    auto fassbar = [](double x) { return static_cast<float>(Begrenze(x, -WeitesterOrt, WeitesterOrt)); };
    for (Point p : punkte)
        ziel_->Fuege({fassbar(p.X), fassbar(p.Y)});
    ziel_->BeendeKontur(start, true);
    voll_ |= ziel_->Anzahl() > Konturen::HoechstePunktzahl;
}

} // namespace Tervan::UI::Raster
