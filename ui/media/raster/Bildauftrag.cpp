#include "ui/media/raster/Bildauftrag.h"

#include "ui/media/raster/Bildstreifen.h"
#include "ui/media/raster/Rundung.h"

namespace Tervan::UI::Raster {

using Media::Matrix;
using Media::Point;

namespace {

/// The logarithm to base 2 of how many pixels of a picture go into one of the frame, if there are more than
/// one.
double Halbierungen(const Matrix& umkehrung) {
    double x = std::sqrt(umkehrung.M11 * umkehrung.M11 + umkehrung.M12 * umkehrung.M12);
    double y = std::sqrt(umkehrung.M21 * umkehrung.M21 + umkehrung.M22 * umkehrung.M22);
    return std::log2(std::max({x, y, 1.0}));
}

/// The place from 0 to `ende` that is nearest; -1 for what lies before.
double Halte(double x, int32_t ende) { return x > -1 ? std::min<double>(x, ende) : -1; }

Farbwert Pixel(const Bildstufe& stufe, int32_t spalte, int32_t zeile) {
    spalte = std::clamp(spalte, 0, stufe.Breite - 1);
    zeile = std::clamp(zeile, 0, stufe.Hoehe - 1);
    return Farbwert::AusPixel(stufe.Pixel[size_t(zeile) * stufe.Breite + spalte]);
}

Farbwert Naechster(const Bildstufe& stufe, double x, double y) {
    return Pixel(stufe, Abgerundet(Halte(x + 0.5, stufe.Breite)), Abgerundet(Halte(y + 0.5, stufe.Hoehe)));
}

/// Between the centres of four pixels; beyond the edges, the last ones go on.
Farbwert Dazwischen(const Bildstufe& stufe, double x, double y) {
    x = Halte(x, stufe.Breite);
    y = Halte(y, stufe.Hoehe);
    int32_t links = Abgerundet(x), oben = Abgerundet(y);
    float nachRechts = static_cast<float>(x - links), nachUnten = static_cast<float>(y - oben);
    return (1 - nachRechts) * (1 - nachUnten) * Pixel(stufe, links, oben) +
           nachRechts * (1 - nachUnten) * Pixel(stufe, links + 1, oben) +
           (1 - nachRechts) * nachUnten * Pixel(stufe, links, oben + 1) +
           nachRechts * nachUnten * Pixel(stufe, links + 1, oben + 1);
}

} // namespace

// Making --------------------------------------------------------------------------

Bildauftrag::Quelle::Quelle(const Bildstufe& stufe, const Matrix& zumEinheitsquadrat)
    : Stufe(&stufe),
      Weg(zumEinheitsquadrat * Matrix{double(stufe.Breite), 0, 0, double(stufe.Hoehe), -0.5, -0.5}) {}

std::optional<Bildauftrag> Bildauftrag::Erzeuge(const Ebene& ziel, const Media::BitmapSource& bild,
                                                const Matrix& matrix, Media::BitmapScalingMode modus) {
    using enum Media::BitmapScalingMode;
    auto umkehrung = matrix.TryInvert();
    if (!umkehrung)
        return {};
    const auto& stufen = bild.Abgeleitet<Bildstufen>();
    double verkleinerung = 0; // how often the picture is halved
    if (modus == Unspecified || modus == HighQuality)
        verkleinerung = std::min(Halbierungen(*umkehrung), stufen.Anzahl() - 1.0);
    int32_t stufe = GanzInt(verkleinerung);

    Matrix quadrat = *umkehrung * Matrix::CreateScale(1.0 / bild.PixelWidth(), 1.0 / bild.PixelHeight());
    Bildauftrag auftrag(ziel, {stufen.Hole(stufe), quadrat});
    auftrag.anteilDerKleineren_ = static_cast<float>(verkleinerung - stufe);
    if (auftrag.anteilDerKleineren_ > 0)
        auftrag.kleinere_.emplace(stufen.Hole(stufe + 1), quadrat);
    else
        auftrag.gleich_ = auftrag.Deckungsgleich();
    auftrag.bilinear_ = modus != NearestNeighbor;
    auftrag.aufrecht_ = auftrag.bilinear_ && Bildstreifen::Kann(auftrag.quelle_.Weg) &&
                        (!auftrag.kleinere_ || Bildstreifen::Kann(auftrag.kleinere_->Weg));
    return auftrag;
}

/// Where each pixel of the source is just one of the frame. Empty if they lie otherwise.
PixelRechteck Bildauftrag::Deckungsgleich() const {
    const Bildstufe* stufe = quelle_.Stufe;
    const Matrix& weg = quelle_.Weg;
    Point ort = weg.Transform({0.5, 0.5});
    if (!(std::abs(ort.X) < 1e9 && std::abs(ort.Y) < 1e9))
        return {};
    PixelRechteck r{-GanzInt(std::round(ort.X)), -GanzInt(std::round(ort.Y)), stufe->Breite, stufe->Hoehe};
    auto trifft = [&](int32_t spalte, int32_t zeile) {
        Point p =
            weg.Transform({r.X + spalte + 0.5, r.Y + zeile + 0.5}) - Point{double(spalte), double(zeile)};
        return std::abs(p.X) < 1e-7 && std::abs(p.Y) < 1e-7;
    };
    bool gleich = trifft(0, 0) && trifft(r.Breite - 1, 0) && trifft(0, r.Hoehe - 1);
    return gleich ? r : PixelRechteck();
}

// Drawing -------------------------------------------------------------------------

const uint32_t* Bildauftrag::Unveraendert(const PixelRechteck& r) const {
    if (!gleich_.Enthaelt(r))
        return nullptr;
    return &quelle_.Stufe->Pixel[size_t(r.Y - gleich_.Y) * gleich_.Breite + (r.X - gleich_.X)];
}

void Bildauftrag::Block(PixelRechteck r, float deckung) {
    if (const uint32_t* pixel = deckung == 1 ? Unveraendert(r) : nullptr)
        return reihen_.LegePixel(ziel_.Block(r), pixel, gleich_.Breite);
    if (aufrecht_)
        return LegeAufrecht(r, deckung);
    float gleich[Farbreihe::Laenge];
    std::ranges::fill(gleich, deckung);
    for (int32_t y = r.Y; y < r.Unten(); y++)
        for (int32_t x = r.X; x < r.Rechts(); x += Farbreihe::Laenge)
            Reihe(x, y, std::span(gleich).first(std::min(r.Rechts() - x, Farbreihe::Laenge)));
}

/// Small pictures, such as icons, in one go: in up to nine pieces, each would be stretched anew.
bool Bildauftrag::Rechteck(Konturen::Punkt von, Konturen::Punkt bis, const PixelRechteck& bereich) {
    constexpr int32_t klein = 128;
    const auto ganz = PixelRechteck::AusKanten(Abgerundet(von.X), Abgerundet(von.Y), Aufgerundet(bis.X),
                                               Aufgerundet(bis.Y)),
               r = ganz.Schnitt(bereich);
    if (!aufrecht_ || !gleich_.IstLeer() || ganz.Breite > klein)
        return false;
    if (r.IstLeer())
        return true;
    // How much of a column or row lies between two edges.
    auto deckung = [](int32_t pixel, double anfang, double ende) {
        return std::min(ende, pixel + 1.0) - std::max<double>(anfang, pixel);
    };
    const Quelle& zweite = kleinere_ ? *kleinere_ : quelle_; // without a smaller copy, it isn't read
    Bildstreifen streifen(*quelle_.Stufe, quelle_.Weg, r.X, r.Breite),
        kleinerer(*zweite.Stufe, zweite.Weg, r.X, kleinere_ ? r.Breite : 0);
    if (von.X != static_cast<float>(ganz.X) || bis.X != static_cast<float>(ganz.Rechts()))
        for (Bildstreifen* s : {&streifen, &kleinerer})
            s->Beschneide(deckung(r.X, von.X, bis.X), deckung(r.Rechts() - 1, von.X, bis.X));
    for (int32_t y = r.Y; y < r.Unten(); y++) {
        Zeilenpaar paar = streifen.Bei(y), kleineres = kleinere_ ? kleinerer.Bei(y) : paar;
        reihen_.LegeDazwischen(ziel_.Ort(r.X, y), r.Breite, In32768steln(deckung(y, von.Y, bis.Y)), paar,
                               kleinere_ ? &kleineres : nullptr, In32768steln(anteilDerKleineren_));
    }
    return true;
}

void Bildauftrag::LegeAufrecht(const PixelRechteck& r, float deckung) {
    const uint32_t anteil = In32768steln(anteilDerKleineren_), teil = In32768steln(deckung);
    for (int32_t x = r.X, anzahl; x < r.Rechts(); x += anzahl) {
        anzahl = std::min(r.Rechts() - x, Bildstreifen::Breite);
        Bildstreifen streifen(*quelle_.Stufe, quelle_.Weg, x, anzahl);
        const Quelle& zweite = kleinere_ ? *kleinere_ : quelle_; // without a smaller copy, it isn't read
        Bildstreifen kleinerer(*zweite.Stufe, zweite.Weg, x, kleinere_ ? anzahl : 0);
        for (int32_t y = r.Y; y < r.Unten(); y++) {
            Zeilenpaar paar = streifen.Bei(y), kleineres = kleinere_ ? kleinerer.Bei(y) : paar;
            reihen_.LegeDazwischen(ziel_.Ort(x, y), anzahl, teil, paar, kleinere_ ? &kleineres : nullptr,
                                   anteil);
        }
    }
}

void Bildauftrag::Reihe(int32_t x, int32_t y, std::span<const float> deckung) {
    while (!deckung.empty() && deckung.back() == 0)
        deckung = deckung.first(deckung.size() - 1);
    for (; !deckung.empty() && deckung.front() == 0; x++)
        deckung = deckung.subspan(1);
    int32_t anzahl = static_cast<int32_t>(deckung.size());
    if (const uint32_t* pixel = Unveraendert({x, y, anzahl, 1}))
        return reihen_.MischePixel(ziel_.Ort(x, y), anzahl, pixel, deckung.data());

    Farbreihe werte;
    for (int32_t i = 0; i < anzahl; i += Farbreihe::Laenge) {
        int32_t teil = std::min(anzahl - i, Farbreihe::Laenge);
        Lies(quelle_, x + i, y, teil, 1 - anteilDerKleineren_, false, werte);
        if (kleinere_)
            Lies(*kleinere_, x + i, y, teil, anteilDerKleineren_, true, werte);
        reihen_.MischeWerte(ziel_.Ort(x + i, y), teil, &deckung[i], werte);
    }
}

/// Along the edges of the picture pixel by pixel, between them all at once.
void Bildauftrag::Lies(const Quelle& quelle, int32_t x, int32_t y, int32_t anzahl, float anteil, bool dazu,
                       Farbreihe& werte) const {
    const Bildstufe* stufe = quelle.Stufe;
    const Matrix& m = quelle.Weg;
    Point anfang = m.Transform({0.5, y + 0.5});
    const Bildlauf lauf{stufe->Pixel.data(), stufe->Breite, anfang.X, anfang.Y, m.M11, m.M12};
    auto innen = [&](int32_t i) {
        Point p = lauf.Bei(x + i);
        return p.X >= 0 && p.Y >= 0 && p.X < stufe->Breite - 1 && p.Y < stufe->Hoehe - 1;
    };
    auto einzeln = [&](int32_t i) {
        Point p = lauf.Bei(x + i);
        Farbwert wert = anteil * (bilinear_ ? Dazwischen(*stufe, p.X, p.Y) : Naechster(*stufe, p.X, p.Y));
        if (dazu)
            wert = Farbwert{werte.R[i], werte.G[i], werte.B[i], werte.A[i]} + wert;
        werte.R[i] = wert.R;
        werte.G[i] = wert.G;
        werte.B[i] = wert.B;
        werte.A[i] = wert.A;
    };

    int32_t von = 0, bis = anzahl;
    for (; von < bis && !(bilinear_ && innen(von)); von++)
        einzeln(von);
    for (; von < bis && !innen(bis - 1); bis--)
        einzeln(bis - 1);
    if (von < bis)
        reihen_.LiesBild(lauf, x + von, bis - von, anteil, dazu, von, werte);
}

} // namespace Tervan::UI::Raster
