#include "ui/media/raster/Bildauftrag.h"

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

int32_t Begrenze(double x, int32_t letztes) {
    return x > 0 ? static_cast<int32_t>(std::min<double>(x, letztes)) : 0;
}

} // namespace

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

    Bildauftrag auftrag;
    auftrag.ziel_ = ziel;
    auftrag.stufe_ = &stufen.Hole(stufe);
    auftrag.anteilDerKleineren_ = static_cast<float>(verkleinerung - stufe);
    if (auftrag.anteilDerKleineren_ > 0)
        auftrag.kleinere_ = &stufen.Hole(stufe + 1);
    auftrag.bilinear_ = modus != NearestNeighbor;
    auftrag.umkehrung_ = *umkehrung * Matrix::CreateScale(1.0 / bild.PixelWidth(), 1.0 / bild.PixelHeight());
    Matrix verschiebung = Matrix::CreateTranslation(std::round(matrix.OffsetX), std::round(matrix.OffsetY));
    if (matrix == verschiebung && std::abs(matrix.OffsetX) < 1e9 && std::abs(matrix.OffsetY) < 1e9)
        auftrag.ort_ = {matrix.OffsetX, matrix.OffsetY};
    return auftrag;
}

void Bildauftrag::Block(const PixelRechteck& r, float deckung) {
    float gleich[Farbreihe::Laenge];
    std::ranges::fill(gleich, deckung);
    for (int32_t y = r.Y; y < r.Unten(); y++)
        for (int32_t x = r.X; x < r.Rechts(); x += Farbreihe::Laenge)
            Reihe(x, y, std::span(gleich).first(std::min(r.Rechts() - x, Farbreihe::Laenge)));
}

void Bildauftrag::Reihe(int32_t x, int32_t y, std::span<const float> deckung) {
    const Pixelreihen& reihen = Pixelreihen::Beste();
    int32_t anzahl = static_cast<int32_t>(deckung.size());
    if (const uint32_t* pixel = Unveraendert(x, y, anzahl))
        return reihen.MischePixel(ziel_.Ort(x, y), anzahl, pixel, deckung.data());

    Farbreihe werte;
    for (int32_t i = 0; i < anzahl; i += Farbreihe::Laenge) {
        int32_t teil = std::min(anzahl - i, Farbreihe::Laenge);
        for (int32_t j = 0; j < teil; j++) {
            Farbwert wert = Bei(x + i + j + 0.5, y + 0.5);
            werte.R[j] = wert.R;
            werte.G[j] = wert.G;
            werte.B[j] = wert.B;
            werte.A[j] = wert.A;
        }
        reihen.MischeWerte(ziel_.Ort(x + i, y), teil, &deckung[i], werte);
    }
}

/// The picture's own pixels, where they are all that is to be drawn.
const uint32_t* Bildauftrag::Unveraendert(int32_t x, int32_t y, int32_t anzahl) const {
    if (!ort_)
        return nullptr;
    double spalte = x - ort_->X, zeile = y - ort_->Y;
    if (spalte < 0 || zeile < 0 || spalte + anzahl > stufe_->Breite || zeile >= stufe_->Hoehe)
        return nullptr;
    return &stufe_->Pixel[size_t(zeile) * stufe_->Breite + size_t(spalte)];
}

Farbwert Bildauftrag::Bei(double x, double y) const {
    Point p = umkehrung_.Transform({x, y});
    Farbwert farbe = Lies(*stufe_, p);
    if (!kleinere_)
        return farbe;
    return (1 - anteilDerKleineren_) * farbe + anteilDerKleineren_ * Lies(*kleinere_, p);
}

Farbwert Bildauftrag::Lies(const Bildstufe& stufe, Point p) const {
    double x = p.X * stufe.Breite, y = p.Y * stufe.Hoehe;
    auto pixel = [&](int32_t spalte, int32_t zeile) {
        return Farbwert::AusPixel(stufe.Pixel[size_t(zeile) * stufe.Breite + spalte]);
    };
    if (!bilinear_)
        return pixel(Begrenze(x, stufe.Breite - 1), Begrenze(y, stufe.Hoehe - 1));

    // Between the centres of four pixels; beyond the edges, the last ones go on.
    auto halte = [](double x, int32_t ende) { return x > -1 ? std::min<double>(x, ende) : -1; };
    x = halte(x - 0.5, stufe.Breite);
    y = halte(y - 0.5, stufe.Hoehe);
    int32_t links = Abgerundet(x), oben = Abgerundet(y);
    float nachRechts = static_cast<float>(x - links), nachUnten = static_cast<float>(y - oben);
    int32_t x0 = std::clamp(links, 0, stufe.Breite - 1), x1 = std::clamp(links + 1, 0, stufe.Breite - 1);
    int32_t y0 = std::clamp(oben, 0, stufe.Hoehe - 1), y1 = std::clamp(oben + 1, 0, stufe.Hoehe - 1);
    return (1 - nachRechts) * (1 - nachUnten) * pixel(x0, y0) + nachRechts * (1 - nachUnten) * pixel(x1, y0) +
           (1 - nachRechts) * nachUnten * pixel(x0, y1) + nachRechts * nachUnten * pixel(x1, y1);
}

} // namespace Tervan::UI::Raster
