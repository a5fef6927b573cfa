/*
 * Keeps the coverage of a clip as one byte per pixel, with four marks for each row. Nothing
 * outside Links to Rechts is covered; from OffenLinks to OffenRechts everything is covered fully,
 * and the bytes there may be unwritten, so they must not be read. Erzeuge fills the mask through
 * Schreiber, which takes each row from left to right. Afterwards IstOffen and Begrenze use the
 * marks to pass coverage on unchanged where they can and multiply by the bytes elsewhere.
 */
#include "ui/media/raster/Schnittmaske.h"

namespace Tervan::UI::Raster {

/// Writes a mask row by row, each from the left.
class Schnittmaske::Schreiber final : public Deckungsziel {
public:
    explicit Schreiber(Schnittmaske& maske) : maske_(maske) {}

    void Block(PixelRechteck r, float deckung) override {
        for (int32_t y = r.Y; y < r.Unten(); y++)
            Strecke(r.X, y, r.Breite, deckung);
    }
    // The first run of full coverage may become the open run, the rest goes into bytes: {0.5, 1,
    // 1, 0.25, 1} gives 128, a run of two, then 64 and 255.
    void Reihe(int32_t x, int32_t y, std::span<const float> deckung) override {
        auto voll = std::ranges::find(deckung, 1.f);
        auto danach = std::find_if(voll, deckung.end(), [](float d) { return d != 1; });
        Einzelne(x, y, {deckung.begin(), voll});
        int32_t vollAb = x + static_cast<int32_t>(voll - deckung.begin());
        if (voll != danach)
            Strecke(vollAb, y, static_cast<int32_t>(danach - voll), 1);
        Einzelne(vollAb + static_cast<int32_t>(danach - voll), y, {danach, deckung.end()});
    }

private:
    static uint8_t Byte(float deckung) { return static_cast<uint8_t>(deckung * 255 + 0.5f); }

    void Strecke(int32_t x, int32_t y, int32_t anzahl, float deckung) {
        Zeile& zeile = Verlaengere(x, y, anzahl);
        // One full run per row stays open, the longest passed here. When a longer one comes, the
        // bytes of the old one have to be written after all: with 2 to 5 open, a run from 8 to 20
        // first sets bytes 2 to 4 to 255.
        if (deckung == 1 && anzahl > zeile.OffenRechts - zeile.OffenLinks) {
            Fuelle(zeile.OffenLinks, y, zeile.OffenRechts - zeile.OffenLinks, 255);
            zeile.OffenLinks = x;
            zeile.OffenRechts = x + anzahl;
        } else {
            Fuelle(x, y, anzahl, Byte(deckung));
        }
    }
    void Einzelne(int32_t x, int32_t y, std::span<const float> deckung) {
        if (deckung.empty())
            return;
        Verlaengere(x, y, static_cast<int32_t>(deckung.size()));
        std::ranges::transform(deckung, &maske_.werte_[maske_.Stelle(x, y)], Byte);
    }
    // x must not lie left of zeile.Rechts. The gap between them is filled with 0, since werte_ may
    // still hold bytes of an earlier mask.
    Zeile& Verlaengere(int32_t x, int32_t y, int32_t anzahl) {
        Zeile& zeile = maske_.zeilen_[y - maske_.bereich_.Y];
        if (zeile.Links == zeile.Rechts)
            zeile = {x, x, x, x};
        Fuelle(zeile.Rechts, y, x - zeile.Rechts, 0);
        zeile.Rechts = x + anzahl;
        return zeile;
    }
    void Fuelle(int32_t x, int32_t y, int32_t anzahl, uint8_t wert) {
        if (anzahl > 0)
            std::fill_n(&maske_.werte_[maske_.Stelle(x, y)], anzahl, wert);
    }

    Schnittmaske& maske_;
};

void Schnittmaske::Erzeuge(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                           const Schnittmaske* aeussere, Akkumulator& akkumulator) {
    bereich_ = bereich;
    // The rows are emptied before the filling starts, so aeussere must be another mask than this
    // one.
    zeilen_.assign(bereich.Hoehe, {});
    if (std::cmp_less(werte_.size(), bereich.Flaeche()))
        werte_ = Feld<uint8_t>(bereich.Flaeche());
    Schreiber schreiber(*this);
    if (!aeussere)
        return akkumulator.Fuelle(konturen, regel, bereich, schreiber);
    Maskierung maskierung(*aeussere, schreiber);
    akkumulator.Fuelle(konturen, regel, bereich, maskierung);
}

bool Schnittmaske::IstOffen(const PixelRechteck& r) const {
    for (int32_t y = r.Y; y < r.Unten(); y++)
        if (r.X < Bei(y).OffenLinks || r.Rechts() > Bei(y).OffenRechts)
            return false;
    return true;
}

void Schnittmaske::Begrenze(const PixelRechteck& r, float deckung, Deckungsziel& ziel) const {
    if (IstOffen(r))
        return ziel.Block(r, deckung);
    float gleich[64];
    std::ranges::fill(gleich, deckung);
    for (int32_t y = r.Y; y < r.Unten(); y++) {
        const Zeile& zeile = Bei(y);
        auto einzeln = [&](int32_t von, int32_t bis) {
            for (int32_t x = von; x < bis; x += 64)
                Begrenze(x, y, std::span(gleich).first(std::min(bis - x, 64)), ziel);
        };
        // The clamps keep links <= rechts within r. For r from 0 to 10 and an open run from 12 to
        // 20 both become 10, and no block is drawn.
        int32_t links = std::clamp(zeile.OffenLinks, r.X, r.Rechts());
        int32_t rechts = std::clamp(zeile.OffenRechts, links, r.Rechts());
        einzeln(std::max(r.X, zeile.Links), links);
        if (links < rechts)
            ziel.Block({links, y, rechts - links, 1}, deckung);
        einzeln(rechts, std::min(r.Rechts(), zeile.Rechts));
    }
}

void Schnittmaske::Begrenze(int32_t x, int32_t y, std::span<const float> deckung, Deckungsziel& ziel) const {
    const Zeile& zeile = Bei(y);
    int32_t rechts = x + static_cast<int32_t>(deckung.size());
    if (x >= zeile.OffenLinks && rechts <= zeile.OffenRechts)
        return ziel.Reihe(x, y, deckung);

    // Pixels outside the row's marks are dropped rather than passed on as 0, so ziel may get a
    // shorter row than came in, or none.
    int32_t von = std::max(x, zeile.Links), bis = std::min(rechts, zeile.Rechts);
    float rest[64];
    for (int32_t anfang = von; anfang < bis; anfang += 64) {
        int32_t ende = std::min(anfang + 64, bis);
        for (int32_t i = anfang; i < ende; i++) {
            bool offen = i >= zeile.OffenLinks && i < zeile.OffenRechts;
            rest[i - anfang] = offen ? deckung[i - x] : deckung[i - x] * (werte_[Stelle(i, y)] * JeByte);
        }
        ziel.Reihe(anfang, y, {rest, size_t(ende - anfang)});
    }
}

} // namespace Tervan::UI::Raster
