#include "ui/media/raster/Akkumulator.h"

#include "ui/media/raster/Rundung.h"

namespace Tervan::UI::Raster {

namespace {

constexpr int32_t Eins = Pixelreihen::VolleZelle; // a whole pixel, in height as in area
constexpr int32_t Gruppe = 8;                     // cells that share a mark
constexpr int32_t SchmaleBreite = 64;             // up to here, looking for marks costs more than it saves
constexpr int32_t KleineSeite = 8;                // of a rectangle: shorter ones are quicker in rows
constexpr int32_t HoechsteZellenzahl = 1 << 17;   // of a band, unless it is very wide

int64_t Hoehenmass(float y) {
    // Truncation rounds down only what is positive.
    constexpr int64_t versatz = int64_t{1} << 41;
    return static_cast<int64_t>(double{y} * Eins + 0.5 + versatz) - versatz;
}

/// The row that a height lies in; also above 0.
int32_t ZeileVon(int64_t y) { return static_cast<int32_t>(y >> 16); }
static_assert(Eins == 1 << 16);

int32_t Runden(double positiv) { return static_cast<int32_t>(positiv + 0.5); }

} // namespace

void Akkumulator::Fuelle(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                         Deckungsziel& ziel) {
    if (auto ecken = konturen.AlsRechteck())
        return FuelleRechteck(ecken->first, ecken->second, bereich, ziel);
    Beginne(bereich);
    SammleKanten(konturen);
    for (size_t band = 0; band < erste_.size(); band++) {
        LegeBand(static_cast<int32_t>(band));
        Ernte(regel, ziel);
    }
    fertig_ = true;
}

/// What its four edges would come to, in up to nine blocks.
void Akkumulator::FuelleRechteck(Konturen::Punkt von, Konturen::Punkt bis, const PixelRechteck& bereich,
                                 Deckungsziel& ziel) {
    int32_t links = Abgerundet(von.X), rechts = Abgerundet(bis.X);
    auto block = [&](int32_t x, int32_t ende, int32_t y, int32_t unten, int32_t deckung) {
        PixelRechteck r = PixelRechteck::AusKanten(x, y, ende, unten).Schnitt(bereich);
        if (!r.IstLeer() && deckung > 0)
            ziel.Block(r, static_cast<float>(deckung) * (1.f / Eins));
    };
    auto zeilen = [&](int32_t y, int32_t unten, int32_t hoehe) {
        auto anteil = [&](int32_t pixel, float x) { return Runden(hoehe * (pixel + 1 - double{x})); };
        int32_t nachLinks = anteil(links, von.X), nachRechts = anteil(rechts, bis.X);
        if (links == rechts)
            return block(links, links + 1, y, unten, nachLinks - nachRechts);
        if (rechts - links < KleineSeite && unten - y < KleineSeite) {
            float deckung[KleineSeite];
            std::fill_n(deckung, rechts - links, static_cast<float>(hoehe) * (1.f / Eins));
            deckung[0] = static_cast<float>(nachLinks) * (1.f / Eins);
            deckung[rechts - links] = static_cast<float>(hoehe - nachRechts) * (1.f / Eins);
            PixelRechteck r = PixelRechteck::AusKanten(links, y, rechts + 1, unten).Schnitt(bereich);
            for (int32_t zeile = r.Y; !r.IstLeer() && zeile < r.Unten(); zeile++)
                ziel.Reihe(r.X, zeile, {&deckung[r.X - links], size_t(r.Breite)});
            return;
        }
        block(links, links + 1, y, unten, nachLinks);
        block(links + 1, rechts, y, unten, hoehe);
        block(rechts, rechts + 1, y, unten, hoehe - nachRechts);
    };

    int64_t oben = Hoehenmass(von.Y), unten = Hoehenmass(bis.Y);
    int32_t erste = ZeileVon(oben), letzte = ZeileVon(unten);
    auto inZeile = [](int64_t y) { return static_cast<int32_t>(y & (Eins - 1)); };
    if (erste == letzte)
        return zeilen(erste, erste + 1, static_cast<int32_t>(unten - oben));
    if (inZeile(oben) > 0)
        zeilen(erste, erste + 1, Eins - inZeile(oben));
    zeilen(erste + (inZeile(oben) > 0), letzte, Eins);
    zeilen(letzte, letzte + 1, inZeile(unten));
}

void Akkumulator::Beginne(const PixelRechteck& bereich) {
    if (!std::exchange(fertig_, false)) { // an error ended the last use
        std::ranges::fill(zellen_, 0);
        std::ranges::fill(marken_, 0);
    }
    bereich_ = bereich;
    schmal_ = bereich.Breite <= SchmaleBreite;
    // Two cells more take what begins just right of the area.
    int32_t gruppen = (bereich.Breite + 1) / Gruppe + 1;
    schritt_ = gruppen * Gruppe;
    worte_ = (gruppen + 63) / 64;
    bandhoehe_ = std::min(bereich.Hoehe, std::max(HoechsteZellenzahl / schritt_, 16));
    auto reichtFuer = [](auto& feld, size_t anzahl) {
        if (feld.size() < anzahl)
            feld.resize(anzahl);
    };
    reichtFuer(zellen_, size_t(schritt_) * bandhoehe_);
    reichtFuer(marken_, size_t(worte_) * bandhoehe_);
    reichtFuer(deckung_, schritt_);
    neu_.assign(bandhoehe_ + 1, 0);
    kanten_.clear();
    erste_.assign((bereich.Hoehe + bandhoehe_ - 1) / bandhoehe_, -1);
}

// Edges -------------------------------------------------------------------------

void Akkumulator::SammleKanten(const Konturen& konturen) {
    for (const Kontur& teil : konturen.Teile()) {
        auto punkte = konturen.Punkte(teil);
        Konturen::Punkt vorher = punkte.back();
        for (Konturen::Punkt punkt : punkte)
            FuegeKante(std::exchange(vorher, punkt), punkt);
    }
}

void Akkumulator::FuegeKante(Konturen::Punkt von, Konturen::Punkt bis) {
    int64_t oben = Hoehenmass(von.Y), unten = Hoehenmass(bis.Y);
    int32_t vorzeichen = 1;
    if (oben > unten) {
        std::swap(von, bis);
        std::swap(oben, unten);
        vorzeichen = -1;
    }
    int64_t anfang = std::max(oben, int64_t{bereich_.Y} * Eins);
    if (oben == unten || anfang >= std::min(unten, int64_t{bereich_.Unten()} * Eins) ||
        std::min(von.X, bis.X) >= static_cast<float>(bereich_.Rechts()))
        return;

    double steigung = (double{bis.X} - von.X) / static_cast<double>(unten - oben);
    int32_t& erste = erste_[(ZeileVon(anfang) - bereich_.Y) / bandhoehe_];
    kanten_.push_back({oben, unten, von.X, steigung, vorzeichen, erste});
    erste = static_cast<int32_t>(kanten_.size()) - 1;
}

void Akkumulator::LegeBand(int32_t band) {
    band_ = PixelRechteck{bereich_.X, bereich_.Y + band * bandhoehe_, bereich_.Breite, bandhoehe_}.Schnitt(
        bereich_);
    neu_[0] = 1;
    for (int32_t i = erste_[band]; i >= 0; i = kanten_[i].Naechste)
        MerkeZeilen(kanten_[i]);
    for (int32_t i = erste_[band], naechste; i >= 0; i = naechste) {
        Kante& kante = kanten_[i];
        naechste = kante.Naechste;
        LegeKante(kante);
        if (kante.Unten > int64_t{band_.Unten()} * Eins && band_.Unten() < bereich_.Unten())
            kante.Naechste = std::exchange(erste_[band + 1], i);
    }
}

/// A row differs from the one above it where an edge begins, ends or leans.
void Akkumulator::MerkeZeilen(const Kante& kante) {
    auto zeile = [&](int64_t y) { return std::clamp(ZeileVon(y) - band_.Y, 0, band_.Hoehe); };
    auto danach = [&](int64_t y) { return zeile(y + Eins - 1); }; // the first row that begins at y or below
    if (kante.Steigung != 0)
        std::fill(&neu_[zeile(kante.Oben)], &neu_[danach(kante.Unten)] + 1, 1);
    else
        for (int64_t ende : {kante.Oben, kante.Unten})
            neu_[zeile(ende)] = neu_[danach(ende)] = 1;
}

void Akkumulator::LegeKante(const Kante& kante) {
    int64_t y = std::max(kante.Oben, int64_t{band_.Y} * Eins);
    int64_t ende = std::min(kante.Unten, int64_t{band_.Unten()} * Eins);
    int32_t zeile = ZeileVon(y) - band_.Y;
    bool lehnt = kante.Steigung != 0;
    for (double x = kante.Bei(y); y < ende; zeile++) {
        int64_t naechstes = std::min((y | (Eins - 1)) + 1, ende);
        double bis = lehnt ? kante.Bei(naechstes) : x;
        if (neu_[zeile])
            LegeStueck(zeile, x, bis, static_cast<int32_t>(naechstes - y), kante.Vorzeichen);
        x = bis;
        y = naechstes;
    }
}

/// What a piece of an edge leaves in one row: the cells add up to its height.
void Akkumulator::LegeStueck(int32_t zeile, double von, double bis, int32_t hoehe, int32_t vorzeichen) {
    double links = std::min(von, bis), rechts = std::max(von, bis), mitte = (links + rechts) / 2;
    if (links >= bereich_.Rechts())
        return;
    if (rechts <= bereich_.X) {
        *Zellen(zeile, bereich_.X, bereich_.X) += vorzeichen * hoehe;
        return;
    }

    int32_t erstes = Abgerundet(links), letztes = Abgerundet(rechts);
    if (erstes == letztes) {
        int32_t anteil = vorzeichen * Runden(hoehe * (erstes + 1 - mitte));
        uint32_t* zellen = Zellen(zeile, erstes, erstes + 1);
        zellen[0] += anteil;
        zellen[1] += vorzeichen * hoehe - anteil;
        return;
    }

    // The area between the piece and the left side of pixel x, for each unit of height.
    auto flaecheBis = [&, faktor = 0.5 / (rechts - links)](int32_t x) {
        return x <= links ? 0 : x < rechts ? (x - links) * (x - links) * faktor : x - mitte;
    };
    erstes = std::max(erstes, bereich_.X);
    letztes = std::min(letztes, bereich_.Rechts() - 1);
    uint32_t* zelle = Zellen(zeile, erstes, letztes + 1);
    double bisher = flaecheBis(erstes);
    int32_t vorher = 0;
    for (int32_t x = erstes; x <= letztes; x++) {
        double flaeche = flaecheBis(x + 1);
        int32_t anteil = vorzeichen * Runden(hoehe * (flaeche - std::exchange(bisher, flaeche)));
        *zelle++ += anteil - std::exchange(vorher, anteil);
    }
    *zelle += vorzeichen * hoehe - vorher;
}

/// The cells of a row from pixel `von` on; marks those up to `bis`.
uint32_t* Akkumulator::Zellen(int32_t zeile, int32_t von, int32_t bis) {
    int32_t spalte = von - bereich_.X;
    if (!schmal_) {
        uint64_t* marken = &marken_[size_t(zeile) * worte_];
        for (int32_t gruppe = spalte / Gruppe; gruppe <= (bis - bereich_.X) / Gruppe; gruppe++)
            marken[gruppe / 64] |= uint64_t{1} << gruppe % 64;
    }
    return &zellen_[size_t(zeile) * schritt_ + spalte];
}

// Rows --------------------------------------------------------------------------

void Akkumulator::Ernte(Media::FillRule regel, Deckungsziel& ziel) {
    for (int32_t zeile = 0, ende; zeile < band_.Hoehe; zeile = ende) {
        ende = zeile + 1;
        while (ende < band_.Hoehe && !neu_[ende])
            ende++;
        ErnteZeile(zeile, ende - zeile, regel, ziel);
    }
    std::fill_n(neu_.begin(), band_.Hoehe + 1, 0);
}

void Akkumulator::ErnteZeile(int32_t zeile, int32_t hoehe, Media::FillRule regel, Deckungsziel& ziel) {
    uint32_t* zellen = &zellen_[size_t(zeile) * schritt_];
    uint64_t* marken = &marken_[size_t(zeile) * worte_];
    int32_t y = band_.Y + zeile;
    bool gerade = regel == Media::FillRule::EvenOdd;

    uint32_t summe = 0;
    int32_t anfang = 0, bis = 0; // what lies in deckung_ reaches from anfang to bis
    if (schmal_) {
        reihen_.Summiere(zellen, schritt_, 0, gerade, deckung_.data());
        return Liefere(0, bereich_.Breite, y, hoehe, ziel);
    }
    auto fuelleBis = [&](int32_t ende) {
        Liefere(anfang, bis, y, hoehe, ziel);
        uint32_t leer[4]{};
        float deckung[4];
        if (summe != 0 && bis < ende) {
            reihen_.Summiere(leer, 4, summe, gerade, deckung);
            if (deckung[0] > 0)
                ziel.Block({bereich_.X + bis, y, ende - bis, hoehe}, deckung[0]);
        }
        anfang = bis = ende;
    };

    for (int32_t wort = 0; wort < worte_; wort++) {
        uint64_t offen = std::exchange(marken[wort], 0);
        while (offen) {
            int32_t gruppe = std::countr_zero(offen), anzahl = std::countr_one(offen >> gruppe);
            offen = gruppe + anzahl < 64 ? offen >> (gruppe + anzahl) << (gruppe + anzahl) : 0;
            int32_t x = (wort * 64 + gruppe) * Gruppe;
            if (x > bis)
                fuelleBis(x);
            summe = reihen_.Summiere(zellen + x, anzahl * Gruppe, summe, gerade, &deckung_[x]);
            bis = x + anzahl * Gruppe;
        }
    }
    fuelleBis(bereich_.Breite);
}

void Akkumulator::Liefere(int32_t von, int32_t bis, int32_t y, int32_t hoehe, Deckungsziel& ziel) const {
    bis = std::min(bis, bereich_.Breite);
    if (von >= bis)
        return;
    if (hoehe == 1)
        return ziel.Reihe(bereich_.X + von, y, {&deckung_[von], size_t(bis - von)});
    for (int32_t x = von, ende; x < bis; x = ende) {
        ende = x + 1;
        while (ende < bis && deckung_[ende] == deckung_[x])
            ende++;
        if (deckung_[x] > 0)
            ziel.Block({bereich_.X + x, y, ende - x, hoehe}, deckung_[x]);
    }
}

} // namespace Tervan::UI::Raster
