/*
 * Draws glyphs into byte masks and keeps them within a budget. Waehle picks the face and scale;
 * Hole then looks in a small direct table, and on a miss Suche tries the map before Rastere draws.
 * Room is made by moving old masks to weg_, where they outlive their place in the cache until the
 * next Waehle. Waehle must therefore come before Hole, also after Leere.
 */
#include "ui/media/raster/Glyphencache.h"

#include "ui/media/raster/Abflacher.h"

namespace Tervan::UI::Raster {

namespace {

constexpr double GroesstesEm = 256;
constexpr int32_t GroessteMaske = 512;

class Maskenschreiber final : public Deckungsziel {
public:
    explicit Maskenschreiber(GlyphMaske& maske) : maske_(maske) {}

    void Block(PixelRechteck r, float deckung) override {
        for (int32_t y = r.Y; y < r.Unten(); y++)
            std::fill_n(Ort(r.X, y), r.Breite, Byte(deckung));
    }
    void Reihe(int32_t x, int32_t y, std::span<const float> deckung) override {
        std::ranges::transform(deckung, Ort(x, y), Byte);
    }

private:
    // Rounds to the nearest: 0.25 becomes 64 and 0.75 becomes 191.
    static uint8_t Byte(float deckung) { return static_cast<uint8_t>(deckung * 255 + 0.5f); }
    uint8_t* Ort(int32_t x, int32_t y) {
        return &maske_.Pixel[size_t(y - maske_.Y) * maske_.Schritt + (x - maske_.X)];
    }

    GlyphMaske& maske_;
};

} // namespace

bool Glyphencache::Fasst(const Media::IGlyphTypeface& schrift, double sx, double sy) {
    // Written so that a scale that isn't a number fails the comparison and is turned away.
    double em = schrift.UnitsPerEm();
    return std::abs(sx) * em <= GroesstesEm && std::abs(sy) * em <= GroesstesEm;
}

void Glyphencache::Waehle(Media::IGlyphTypeface& schrift, double sx, double sy) {
    weg_.clear();
    if (wahl_ && wahl_->Schrift == &schrift && wahl_->Sx == sx && wahl_->Sy == sy)
        return;
    Satzschluessel schluessel{&schrift, sx, sy};
    auto fund = saetze_.find(schluessel);
    if (fund == saetze_.end()) {
        // Sets whose masks are all gone are dropped only here, when a new one comes. The map's
        // nodes don't move, so satz_ and the owners noted in entries stay valid as it grows.
        // Numbers aren't given out twice, so a new set can't meet keys of an old one.
        std::erase_if(saetze_, [](const auto& satz) { return satz.second.Masken == 0; });
        fund = saetze_.emplace(std::move(schluessel), Satz{naechsterSatz_++}).first;
    }
    wahl_ = &fund->first;
    satz_ = &fund->second;
}

Glyphencache::Eintrag& Glyphencache::Suche(uint64_t schluessel, int32_t glyphe, int32_t viertel) {
    Eintrag*& schnell = Schnell(schluessel);
    if (auto fund = masken_.find(schluessel); fund != masken_.end())
        return *(schnell = fund->second.get());

    auto neu = std::make_unique<Eintrag>(Eintrag{schluessel, satz_, 0, Rastere(glyphe, viertel)});
    Eintrag& eintrag = *neu;
    // A mask larger than the whole budget would empty the cache for nothing. It is only lent out
    // and doesn't count in belegt_.
    if (eintrag.Kosten() > budget_) {
        weg_.push_back(std::move(neu));
        return eintrag;
    }
    // A call may remove nothing, if the mask it looked at was used since, hence the loop. It ends
    // because the mask alone fits.
    while (belegt_ + eintrag.Kosten() > budget_)
        EntferneAeltesten();
    masken_.emplace(schluessel, std::move(neu));
    belegt_ += eintrag.Kosten();
    satz_->Masken++;
    return *(schnell = &eintrag);
}

void Glyphencache::EntferneAeltesten() {
    // The order is sorted once and used up over many calls. Entries leave the map only after being
    // taken from this list, so its pointers hold. Masks added meanwhile are younger than all in it
    // and wait for the next list.
    if (alte_.empty()) {
        for (auto& [schluessel, eintrag] : masken_)
            alte_.emplace_back(eintrag->Zuletzt, eintrag.get());
        std::ranges::sort(alte_, std::greater());
    }
    auto [zuletzt, eintrag] = alte_.back();
    alte_.pop_back();
    if (eintrag->Zuletzt != zuletzt)
        return; // used again since, and so younger than all that follow

    auto fund = masken_.find(eintrag->Schluessel);
    weg_.push_back(std::move(fund->second));
    masken_.erase(fund);
    belegt_ -= eintrag->Kosten();
    eintrag->Besitzer->Masken--;
    // Another glyph may have taken the slot since; that one must stay.
    if (Eintrag*& schnell = Schnell(eintrag->Schluessel); schnell == eintrag)
        schnell = nullptr;
}

GlyphMaske Glyphencache::Rastere(int32_t glyphe, int32_t viertel) {
    Media::IGlyphTypeface& schrift = *wahl_->Schrift;
    double sx = wahl_->Sx, sy = wahl_->Sy;
    if (schrift.TryGetFarbebenen(glyphe) ||
        schrift.TryGetFarbbild(glyphe, schrift.UnitsPerEm() * std::sqrt(std::abs(sx * sy))))
        return {GlyphMaske::Form::Farbig};
    const Media::PathGeometry* umriss = schrift.TryGetGlyphOutline(glyphe);
    // The quarter shifts the outline before it is drawn, so each of the four positions has its own
    // mask.
    if (!umriss || !Abflacher::Flache(*umriss, {sx, 0, 0, sy, viertel * 0.25, 0}, konturen_))
        return {};
    if (konturen_.SindBalken() && !schrift.IstRahmen(glyphe))
        konturen_.RichteBalkenAus(); // spread over two rows, an underscore would hardly be seen
    PixelRechteck grenzen = konturen_.Grenzen();
    if (grenzen.Breite > GroessteMaske || grenzen.Hoehe > GroessteMaske)
        return {GlyphMaske::Form::ZuGross};

    // Widths of 1 to 8 give 8, and 9 gives 16. The buffer starts as zeros, so the bytes beyond the
    // width stay 0.
    int32_t schritt = (grenzen.Breite + 7) / 8 * 8;
    GlyphMaske maske{GlyphMaske::Form::Pixel,
                     grenzen.X,
                     grenzen.Y,
                     grenzen.Breite,
                     grenzen.Hoehe,
                     schritt,
                     std::vector<uint8_t>(size_t(schritt) * grenzen.Hoehe)};
    if (!grenzen.IstLeer()) {
        Maskenschreiber schreiber(maske);
        akkumulator_.Fuelle(konturen_, Media::FillRule::Nonzero, grenzen, schreiber);
    }
    return maske;
}

void Glyphencache::Leere() {
    masken_.clear();
    saetze_.clear();
    schnell_.fill(nullptr);
    alte_.clear();
    weg_.clear();
    wahl_ = nullptr;
    satz_ = nullptr;
    belegt_ = 0;
}

} // namespace Tervan::UI::Raster
