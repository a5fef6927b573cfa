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

} // namespace

// Making --------------------------------------------------------------------------

Bildauftrag::Quelle::Quelle(const Bildstufe& stufe, const Matrix& zumEinheitsquadrat)
    : Stufe(&stufe),
      Weg(zumEinheitsquadrat * Matrix{double(stufe.Breite), 0, 0, double(stufe.Hoehe), -0.5, -0.5}) {}

Bildlauf Bildauftrag::Quelle::Lauf(int32_t y) const {
    const Point anfang = Weg.Transform({0.5, y + 0.5});
    return {Stufe->Pixel.data(), Stufe->Breite, Stufe->Hoehe, anfang.X, anfang.Y, Weg.M11, Weg.M12};
}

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
    // In the steps in which two copies are mixed: rounding errors don't ask for a second one.
    verkleinerung = RundeAuf(verkleinerung * 32768) / 32768;
    int32_t stufe = GanzInt(verkleinerung);

    Matrix quadrat = *umkehrung * Matrix::CreateScale(1.0 / bild.PixelWidth(), 1.0 / bild.PixelHeight());
    Bildauftrag auftrag(ziel, {stufen.Hole(stufe), quadrat});
    auftrag.bilinear_ = modus != NearestNeighbor;
    auftrag.anteilDerKleineren_ = static_cast<float>(verkleinerung - stufe);
    if (auftrag.anteilDerKleineren_ > 0)
        auftrag.kleinere_.emplace(stufen.Hole(stufe + 1), quadrat);
    else
        auftrag.gleich_ = auftrag.Deckungsgleich();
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
    PixelRechteck r{-GanzInt(RundeAuf(ort.X)), -GanzInt(RundeAuf(ort.Y)), stufe->Breite, stufe->Hoehe};
    // The nearest pixel is up to half of one away.
    auto trifft = [&](double abstand) {
        return bilinear_ ? std::abs(abstand) < 1e-7 : abstand >= -0.5 && abstand < 0.5;
    };
    auto trifftEcke = [&](int32_t spalte, int32_t zeile) {
        Point p = weg.Transform({r.X + spalte + 0.5, r.Y + zeile + 0.5});
        return trifft(p.X - spalte) && trifft(p.Y - zeile);
    };
    const int32_t rechts = r.Breite - 1, unten = r.Hoehe - 1;
    bool gleich =
        trifftEcke(0, 0) && trifftEcke(rechts, 0) && trifftEcke(0, unten) && trifftEcke(rechts, unten);
    return gleich ? r : PixelRechteck();
}

// Drawing -------------------------------------------------------------------------

/// Null if the pixels aren't just those of the source. Single rows and columns may lie beside it, as where a
/// picture stands between pixels: there its last ones go on.
const uint32_t* Bildauftrag::Unveraendert(const PixelRechteck& r) const {
    if (gleich_.IstLeer())
        return nullptr;
    const int32_t x = std::clamp(r.X, gleich_.X, gleich_.Rechts() - 1),
                  y = std::clamp(r.Y, gleich_.Y, gleich_.Unten() - 1);
    if ((r.Breite > 1 && (x != r.X || r.Rechts() > gleich_.Rechts())) ||
        (r.Hoehe > 1 && (y != r.Y || r.Unten() > gleich_.Unten())))
        return nullptr;
    return &quelle_.Stufe->Pixel[size_t(y - gleich_.Y) * gleich_.Breite + (x - gleich_.X)];
}

void Bildauftrag::Block(PixelRechteck r, float deckung) {
    if (const uint32_t* pixel = Unveraendert(r))
        return reihen_.LegePixel(ziel_.Block(r), pixel, gleich_.Breite, deckung);
    if (aufrecht_)
        return LegeAufrecht(r, deckung);
    for (int32_t y = r.Y; y < r.Unten(); y++)
        Lege(r.X, y, r.Breite, deckung, nullptr);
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

    Lege(x, y, anzahl, 1, deckung.data());
}

/// A part of a row that is covered evenly, or each pixel as the list says.
void Bildauftrag::Lege(int32_t x, int32_t y, int32_t anzahl, float gleich, const float* einzeln) {
    const Bildlauf lauf = quelle_.Lauf(y);
    for (int32_t teil; anzahl > 0; anzahl -= teil, x += teil) {
        teil = std::min(anzahl, Bildlauf::Laenge);
        uint32_t* ziel = ziel_.Ort(x, y);
        if (bilinear_) {
            Bildzeile zeile, kleinere;
            reihen_.LiesDazwischen(lauf, x, teil, einzeln, zeile);
            if (kleinere_)
                reihen_.LiesDazwischen(kleinere_->Lauf(y), x, teil, einzeln, kleinere);
            const Zeilenpaar paar{&zeile, &zeile, 0}, kleineres{&kleinere, &kleinere, 0};
            reihen_.LegeDazwischen(ziel, teil, In32768steln(gleich), paar, kleinere_ ? &kleineres : nullptr,
                                   In32768steln(anteilDerKleineren_));
        } else {
            uint32_t pixel[Bildlauf::Laenge];
            reihen_.LiesNaechste(lauf, x, teil, pixel);
            if (einzeln)
                reihen_.MischePixel(ziel, teil, pixel, einzeln);
            else
                reihen_.LegePixel({ziel, 0, teil, 1}, pixel, 0, gleich);
        }
        if (einzeln)
            einzeln += teil;
    }
}

} // namespace Tervan::UI::Raster
