#include "ui/media/PfadLeser.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <numbers>

namespace Tervan::UI::Media {

namespace {

constexpr size_t LaengsterText = 1'000'000;
constexpr std::u16string_view ZuGross = u"Koordinate wird zu gross (nicht endlich)";

/// Part of an ellipse, whose axes are turned by `grad`, from `von` to `ziel` as Bézier curves.
void FuegeBogen(PathBuilder& pfad, Point von, Point ziel, Size radien, double grad, bool gross,
                bool vorwaerts) {
    if (von == ziel)
        return;
    double bogen = grad * std::numbers::pi / 180, c = std::cos(bogen), s = std::sin(bogen);
    auto gedreht = [&](Point p) { return Point{c * p.X - s * p.Y, s * p.X + c * p.Y}; };

    // The center, first in the frame of the axes and seen from the middle between the ends.
    Point halb = 0.5 * (von - ziel), h = {c * halb.X + s * halb.Y, c * halb.Y - s * halb.X};
    double rx = radien.Width, ry = radien.Height;
    double zuKlein = h.X * h.X / (rx * rx) + h.Y * h.Y / (ry * ry);
    if (zuKlein > 1) {
        rx *= std::sqrt(zuKlein);
        ry *= std::sqrt(zuKlein);
    }
    double nenner = rx * rx * h.Y * h.Y + ry * ry * h.X * h.X;
    double faktor = std::sqrt(Max(0.0, (rx * rx * ry * ry - nenner) / nenner));
    if (gross == vorwaerts)
        faktor = -faktor;
    Point m = {faktor * rx * h.Y / ry, -faktor * ry * h.X / rx};
    Point mitte = gedreht(m) + 0.5 * (von + ziel);

    double anfang = std::atan2((h.Y - m.Y) / ry, (h.X - m.X) / rx);
    double weite = std::atan2((-h.Y - m.Y) / ry, (-h.X - m.X) / rx) - anfang;
    if (vorwaerts && weite < 0)
        weite += 2 * std::numbers::pi;
    if (!vorwaerts && weite > 0)
        weite -= 2 * std::numbers::pi;
    if (!std::isfinite(faktor) || !mitte.IstEndlich() || !std::isfinite(weite)) {
        pfad.LineTo(ziel.X, ziel.Y); // as without radii
        return;
    }

    int stuecke = std::max(1, GanzInt(std::ceil(std::abs(weite) / (std::numbers::pi / 2) - 1e-9)));
    double schritt = weite / stuecke, k = 4.0 / 3 * std::tan(schritt / 4);
    auto stelle = [&](double x, double y) { return mitte + gedreht({rx * x, ry * y}); };
    for (int i = 0; i < stuecke; i++) {
        double a = anfang + i * schritt, b = a + schritt;
        Point c1 = stelle(std::cos(a) - k * std::sin(a), std::sin(a) + k * std::cos(a));
        Point c2 = stelle(std::cos(b) + k * std::sin(b), std::sin(b) - k * std::cos(b));
        Point ende = i + 1 < stuecke ? stelle(std::cos(b), std::sin(b)) : ziel;
        pfad.CubicTo(c1.X, c1.Y, c2.X, c2.Y, ende.X, ende.Y);
    }
}

} // namespace

Ref<PathGeometry> PfadLeser::Lies() {
    if (text_.size() > LaengsterText)
        Wirf(u"Pfad zu lang (" + ZahlText(text_.size()) + u" Zeichen, erlaubt 1000000)", 0);
    UeberspringeLeerraum();
    FillRule regel = LiesFuellregel();
    while (ort_ < text_.size())
        LiesBefehl();
    Ref<PathGeometry> pfad = pfad_.Build(regel);
    if (!std::ranges::all_of(pfad->Punkte(), [](Point p) { return p.IstEndlich(); }))
        Wirf(ZuGross, ort_);
    return pfad;
}

FillRule PfadLeser::LiesFuellregel() {
    if (!IstEines(u"Ff"))
        return FillRule::Nonzero;
    ort_++;
    UeberspringeLeerraum();
    if (!IstEines(u"01"))
        Wirf(u"Nach F muss 0 oder 1 stehen", ort_);
    auto regel = text_[ort_++] == u'0' ? FillRule::EvenOdd : FillRule::Nonzero;
    UeberspringeLeerraum();
    return regel;
}

// Commands --------------------------------------------------------------------

void PfadLeser::LiesBefehl() {
    char16_t befehl = text_[ort_], art = befehl & ~0x20;
    if (art < u'A' || art > u'Z')
        Wirf(u"Befehl erwartet, nicht „" +
                 std::u16string(text_.substr(ort_, IstImPaar(text_, ort_ + 1) ? 2 : 1)) + u"“",
             ort_);
    ort_++;
    UeberspringeLeerraum();

    if (art == u'Z') {
        if (figur_ != Offen)
            Wirf(u"Z ohne offene Teilfigur", ort_);
        pfad_.Close();
        figur_ = Geschlossen;
        punkt_ = start_;
        kurve_ = 0;
        return;
    }
    if (std::u16string_view(u"MLHVCSQTA").find(art) == std::u16string_view::npos)
        Wirf(u"Unbekannter Befehl „" + std::u16string(1, befehl) + u"“", ort_);
    if (art != u'M' && figur_ == Keine)
        Wirf(u"Der Pfad muss mit M beginnen", ort_);
    if (art != u'M' && figur_ == Geschlossen)
        Beginne(start_);

    bool relativ = befehl != art;
    do {
        size_t anfang = ort_;
        LiesGruppe(art, relativ);
        if (!punkt_.IstEndlich() || (kurve_ && !kontrolle_.IstEndlich()))
            Wirf(ZuGross, anfang);
        if (art == u'M')
            art = u'L';
    } while (BeginntZahl());
}

void PfadLeser::LiesGruppe(char16_t art, bool relativ) {
    Point von = punkt_, bezug = relativ ? von : Point();
    // A smooth curve mirrors the last control point of its predecessor, if that was of its kind.
    auto gespiegelt = [&](char16_t kurve) { return kurve_ == kurve ? 2 * von - kontrolle_ : von; };
    char16_t kurve = 0;
    switch (art) {
    case u'M':
        Beginne(LiesPunkt(bezug));
        break;
    case u'L':
        LinieNach(LiesPunkt(bezug));
        break;
    case u'H':
        LinieNach({bezug.X + LiesZahl(), von.Y});
        break;
    case u'V':
        LinieNach({von.X, bezug.Y + LiesZahl()});
        break;
    case u'C':
    case u'S': {
        kurve = u'C';
        Point c = art == kurve ? LiesPunkt(bezug) : gespiegelt(kurve);
        kontrolle_ = LiesPunkt(bezug);
        punkt_ = LiesPunkt(bezug);
        pfad_.CubicTo(c.X, c.Y, kontrolle_.X, kontrolle_.Y, punkt_.X, punkt_.Y);
        break;
    }
    case u'Q':
    case u'T':
        kurve = u'Q';
        kontrolle_ = art == kurve ? LiesPunkt(bezug) : gespiegelt(kurve);
        punkt_ = LiesPunkt(bezug);
        pfad_.QuadraticTo(kontrolle_.X, kontrolle_.Y, punkt_.X, punkt_.Y);
        break;
    case u'A': {
        Size radien = {std::abs(LiesZahl()), std::abs(LiesZahl())};
        double grad = LiesZahl();
        bool gross = LiesFlagge(), vorwaerts = LiesFlagge();
        punkt_ = LiesPunkt(bezug);
        FuegeBogen(pfad_, von, punkt_, radien, grad, gross, vorwaerts);
        break;
    }
    }
    kurve_ = kurve;
}

void PfadLeser::Beginne(Point start) {
    start_ = punkt_ = start;
    figur_ = Offen;
    pfad_.MoveTo(start.X, start.Y);
}

void PfadLeser::LinieNach(Point ziel) {
    punkt_ = ziel;
    pfad_.LineTo(ziel.X, ziel.Y);
}

// Values ----------------------------------------------------------------------

Point PfadLeser::LiesPunkt(Point bezug) {
    double x = LiesZahl(), y = LiesZahl();
    return bezug + Point{x, y};
}

double PfadLeser::LiesZahl() {
    size_t anfang = ort_;
    ort_ += IstEines(u"+-");
    uint64_t wert = 0; // all digits, as one whole number
    int ganze = LiesZiffern(wert), stellen = 0;
    if (IstEines(u".")) {
        ort_++;
        stellen = LiesZiffern(wert);
    }
    if (ganze + stellen == 0)
        Wirf(u"Zahl erwartet", anfang);

    double zahl;
    if (!UeberspringeExponent() && ganze + stellen <= 15) {
        // Both are exact, so their quotient is the nearest number.
        constexpr double Zehner[] = {1,   1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                     1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
        zahl = static_cast<double>(wert) / Zehner[stellen];
        if (text_[anfang] == u'-')
            zahl = -zahl;
    } else {
        zahl = *Tervan::LiesZahl(text_.substr(anfang, ort_ - anfang), Kultur::Invariant());
        if (!std::isfinite(zahl))
            Wirf(u"Zahl ausserhalb des Bereichs", anfang);
    }
    UeberspringeTrenner();
    return zahl;
}

int PfadLeser::LiesZiffern(uint64_t& wert) {
    size_t anfang = ort_;
    for (; IstZiffer(); ort_++)
        wert = wert * 10 + (text_[ort_] - u'0');
    return static_cast<int>(ort_ - anfang);
}

/// An "e" without digits behind it is none.
bool PfadLeser::UeberspringeExponent() {
    size_t anfang = ort_;
    if (!IstEines(u"eE"))
        return false;
    ort_++;
    ort_ += IstEines(u"+-");
    if (!IstZiffer()) {
        ort_ = anfang;
        return false;
    }
    while (IstZiffer())
        ort_++;
    return true;
}

bool PfadLeser::LiesFlagge() {
    if (!IstEines(u"01"))
        Wirf(u"Bogenflagge 0 oder 1 erwartet", ort_);
    bool wert = text_[ort_++] == u'1';
    UeberspringeTrenner();
    return wert;
}

void PfadLeser::UeberspringeTrenner() {
    UeberspringeLeerraum();
    if (!IstEines(u","))
        return;
    ort_++;
    UeberspringeLeerraum();
    if (!BeginntZahl())
        Wirf(u"Nach dem Komma fehlt eine Zahl", ort_);
}

void PfadLeser::UeberspringeLeerraum() {
    while (IstEines(u" \t\n\f\r"))
        ort_++;
}

void PfadLeser::Wirf(std::u16string_view meldung, size_t stelle) {
    throw FormatException(std::u16string(meldung) + u"; Stelle " + ZahlText(stelle) + u".");
}

} // namespace Tervan::UI::Media
