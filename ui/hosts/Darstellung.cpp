#include "ui/hosts/Darstellung.h"

#include "ui/core/LayoutManager.h"
#include "ui/core/SignalArgs.h"
#include "ui/media/raster/Rasterisierer.h"

namespace Tervan::UI::Hosts {

Darstellung::Darstellung(UIElement& wurzel)
    : wurzel_(wurzel), rasterisierer_(std::make_unique<Raster::Rasterisierer>()) {}

Darstellung::~Darstellung() = default;

PixelRechteck Darstellung::Pixelmass(double breite, double hoehe) {
    auto seite = [](double pixel) { return Ganz<int32_t>(RundeGerade(Begrenze(pixel, 0.0, 65'536.0))); };
    const int32_t b = seite(breite), h = seite(hoehe);
    const int64_t hoechste = PixelFlaeche::HoechstePixelzahl / std::max(b, 1);
    return {0, 0, b, int32_t(std::min<int64_t>(h, hoechste))};
}

PixelRechteck Darstellung::InPixel(const Rect& r, double skalierung) {
    if (r.IsEmpty())
        return {};
    constexpr int32_t Weit = 1'048'576;
    const double kanten[] = {std::floor(r.X * skalierung) - 1, std::floor(r.Y * skalierung) - 1,
                             std::ceil(r.Right() * skalierung) + 1, std::ceil(r.Bottom() * skalierung) + 1};
    for (double kante : kanten)
        if (std::isnan(kante))
            return {-Weit, -Weit, 2 * Weit, 2 * Weit};
    auto ganz = [](double kante) { return Ganz<int32_t>(Begrenze(kante, double(-Weit), double(Weit))); };
    return PixelRechteck::AusKanten(ganz(kanten[0]), ganz(kanten[1]), ganz(kanten[2]), ganz(kanten[3]));
}

PixelRechteck Darstellung::Zeichne(Size groesse, double skalierung) {
    wurzel_.PruefeZugriff();
    skalierung = std::isfinite(skalierung) && skalierung > 0 ? Begrenze(skalierung, 0.25, 16.0) : 1;
    if (wurzel_.Skalierung() != skalierung) {
        wurzel_.SetSkalierung(skalierung);
        allesNeu_ = true;
    }
    auto laenge = [](double x) { return std::min(AlsLaenge(x), 100'000.0); };
    groesse = {laenge(groesse.Width), laenge(groesse.Height)};
    layoutFertig_ = LayoutManager::Aktualisiere(wurzel_, groesse);

    const PixelRechteck mass = Pixelmass(skalierung * groesse.Width, skalierung * groesse.Height);
    if (!flaeche_) {
        flaeche_ = Neu<PixelFlaeche>(mass.Breite, mass.Hoehe);
        allesNeu_ = true;
    } else if (flaeche_->Gesamt() != mass) {
        flaeche_->Bemiss(mass.Breite, mass.Hoehe);
        allesNeu_ = true;
    }
    const PixelRechteck schmutzig = InPixel(wurzel_.NimmSchmutzBereich(), skalierung).Schnitt(mass);
    const PixelRechteck bereich = std::exchange(allesNeu_, false) ? mass : schmutzig;
    if (bereich.IstLeer())
        return {};
    SignalArgs::Bereich signal; // a failure that was reported on its way here isn't reported again
    const Ref<PixelFlaeche> flaeche = flaeche_; // elements that draw may hide the window
    try {
        Male(*flaeche, bereich, skalierung);
    } catch (...) {
        allesNeu_ = true;
        zeichnung_ = std::make_unique<Media::DrawingContext>();
        if (!SignalArgs::MeldeEinmal(std::current_exception()))
            throw;
        if (!std::exchange(gescheitert_, true))
            wurzel_.InvalidateVisual(); // once more; then it waits until something changes
        return {};
    }
    gescheitert_ = false;
    return flaeche_ ? bereich : PixelRechteck();
}

void Darstellung::Male(PixelFlaeche& flaeche, const PixelRechteck& bereich, double skalierung) {
    static const auto weiss = Neu<Media::SolidColorBrush>(Media::Color{255, 255, 255, 255});
    const Rect sichtbar{bereich.X / skalierung, bereich.Y / skalierung, bereich.Breite / skalierung,
                        bereich.Hoehe / skalierung};
    zeichnung_->Open(liste_);
    zeichnung_->DrawRectangle(weiss, nullptr,
                              {sichtbar.X - 1, sichtbar.Y - 1, sichtbar.Width + 2, sichtbar.Height + 2});
    wurzel_.Zeichne(*zeichnung_, &sichtbar);
    rasterisierer_->Zeichne(*zeichnung_->Close(), flaeche, skalierung, bereich);
}

void Darstellung::Entlaste() {
    wurzel_.PruefeZugriff();
    rasterisierer_->GibVorraeteFrei();
}

void Darstellung::GibFrei() {
    Entlaste();
    flaeche_ = nullptr;
    allesNeu_ = true;
}

} // namespace Tervan::UI::Hosts
