/*
 * Lays groups over what is below them and keeps their surfaces for reuse. The outer Verschmelze
 * cuts an area into runs of at most 256 pixels and works out a factor for each pixel; the inner
 * one blends a run. Ebenenvorrat hands out the smallest kept surface that is large enough, and is
 * bounded in both number and size.
 */
#include "ui/media/raster/Ebene.h"

#include "ui/media/raster/Mischmodi.h"

namespace Tervan::UI::Raster {

// Groups ------------------------------------------------------------------------

namespace {

void Verschmelze(uint32_t* unten, const uint32_t* oben, std::span<const float> faktoren,
                 Media::BlendMode modus) {
    if (modus == Media::BlendMode::Normal)
        return Pixelreihen::Beste().MischePixel(unten, static_cast<int32_t>(faktoren.size()), oben,
                                                faktoren.data());
    // The other modes go pixel by pixel. An empty pixel of the group leaves the one below as it
    // is.
    for (size_t i = 0; i < faktoren.size(); i++)
        if (oben[i] != 0)
            unten[i] = Mische(unten[i], faktoren[i] * Farbwert::AusPixel(oben[i]), modus);
}

} // namespace

void Verschmelze(const Ebene& gruppe, const Ebene& ziel, const PixelRechteck& r, float deckkraft,
                 Media::BlendMode modus, std::span<const float> anteile) {
    float faktoren[256];
    std::ranges::fill(faktoren, deckkraft);
    for (int32_t y = r.Y; y < r.Unten(); y++)
        for (int32_t x = r.X; x < r.Rechts(); x += std::size(faktoren)) {
            int32_t anzahl = std::min<int32_t>(r.Rechts() - x, std::size(faktoren));
            // Without shares the factors stay at the plain opacity they were filled with. The
            // shares are packed by the width of r, not by that of a surface.
            if (!anteile.empty())
                std::ranges::transform(anteile.subspan(size_t(y - r.Y) * r.Breite + (x - r.X), anzahl),
                                       faktoren, [&](float anteil) { return deckkraft * anteil; });
            Verschmelze(ziel.Ort(x, y), gruppe.Ort(x, y), {faktoren, size_t(anzahl)}, modus);
        }
}

// Surfaces at rest ------------------------------------------------------------------

namespace {

constexpr size_t HoechsteAnzahl = 8;
// A surface of 4096 by 2048 is just small enough to be kept.
constexpr int64_t GroessteFlaeche = 8'388'608; // pixels

int64_t Groesse(const Ref<PixelFlaeche>& flaeche) { return flaeche->Gesamt().Flaeche(); }

} // namespace

Ref<PixelFlaeche> Ebenenvorrat::Hole(int32_t breite, int32_t hoehe) {
    auto beste = flaechen_.end();
    for (auto i = flaechen_.begin(); i != flaechen_.end(); i++)
        if ((*i)->Breite() >= breite && (*i)->Hoehe() >= hoehe &&
            (beste == flaechen_.end() || Groesse(*i) < Groesse(*beste)))
            beste = i;
    if (beste == flaechen_.end())
        return Neu<PixelFlaeche>(breite, hoehe);
    // It leaves the store, so no two groups get the same surface; GibFrei has to bring it back.
    Ref<PixelFlaeche> flaeche = std::move(*beste);
    flaechen_.erase(beste);
    return flaeche;
}

void Ebenenvorrat::GibFrei(Ref<PixelFlaeche> flaeche) {
    if (Groesse(flaeche) > GroessteFlaeche)
        return;
    if (flaechen_.size() < HoechsteAnzahl)
        return flaechen_.push_back(std::move(flaeche));
    // A full store gives up its smallest surface for a larger one. If the new one is no larger, it
    // is dropped instead.
    auto kleinste = std::ranges::min_element(flaechen_, {}, Groesse);
    if (Groesse(*kleinste) < Groesse(flaeche))
        *kleinste = std::move(flaeche);
}

} // namespace Tervan::UI::Raster
