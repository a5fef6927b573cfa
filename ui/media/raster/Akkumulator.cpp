/*
 * Finds how much of each pixel the contours cover and hands it to a Deckungsziel as rows or as
 * blocks of one coverage. Fuelle tries the quick ways first and falls back on FuelleZeilen. That
 * one works in bands: edges wait in a list for the band they begin in, LegeBand adds their signed
 * heights to the cells they pass, and Ernte sums the cells from left to right into coverage.
 * Beginne must come first, and cells must be zero again before the next band. Heights are whole
 * numbers of 1/65536 pixel, so opposite edges cancel exactly.
 */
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
    // The offset makes heights down to -2^25 pixels positive, so truncation rounds down there as
    // well: -0.65536 + 0.5 becomes -1 and not 0.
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
    if (auto rahmen = konturen.AlsRahmen(regel))
        return FuelleRahmen(rahmen->first, rahmen->second, bereich, ziel);
    // FuelleEckiges has handed over nothing when it returns false, so filling the whole area
    // afterwards covers no pixel twice.
    if (!FuelleEckiges(konturen, regel, bereich, ziel))
        FuelleZeilen(konturen, regel, bereich, ziel);
}

void Akkumulator::FuelleZeilen(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                               Deckungsziel& ziel) {
    if (bereich.IstLeer())
        return;
    Beginne(bereich);
    SammleKanten(konturen);
    for (size_t band = 0; band < erste_.size(); band++) {
        LegeBand(static_cast<int32_t>(band), ziel);
        Ernte(regel, ziel);
    }
    // Stays false if an exception leaves the loop, which tells the next Beginne to clear what was
    // left behind.
    fertig_ = true;
}

/// What its four edges would come to, in up to nine blocks.
void Akkumulator::FuelleRechteck(Konturen::Punkt von, Konturen::Punkt bis, const PixelRechteck& bereich,
                                 Deckungsziel& ziel) {
    if (ziel.Rechteck(von, bis, bereich))
        return;
    int32_t links = Abgerundet(von.X), rechts = Abgerundet(bis.X);
    auto block = [&](int32_t x, int32_t ende, int32_t y, int32_t unten, int32_t deckung) {
        PixelRechteck r = PixelRechteck::AusKanten(x, y, ende, unten).Schnitt(bereich);
        if (!r.IstLeer() && deckung > 0)
            ziel.Block(r, static_cast<float>(deckung) * (1.f / Eins));
    };
    auto zeilen = [&](int32_t y, int32_t unten, int32_t hoehe) {
        // The part of the pixel to the right of x, in 1/65536: x = 2.25 in pixel 2 leaves 49152 of
        // a full row, that is 0.75.
        auto anteil = [&](int32_t pixel, float x) { return Runden(hoehe * (pixel + 1 - double{x})); };
        int32_t nachLinks = anteil(links, von.X), nachRechts = anteil(rechts, bis.X);
        // Both edges run through one pixel: from 2.25 to 2.75 it gets 49152 - 16384 = 32768, one
        // half.
        if (links == rechts)
            return block(links, links + 1, y, unten, nachLinks - nachRechts);
        // Fewer than 8 columns between the edges also keep the index rechts - links inside the
        // array.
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
    // Top and bottom share a row; taking their parts separately would count it twice.
    if (erste == letzte)
        return zeilen(erste, erste + 1, static_cast<int32_t>(unten - oben));
    // From 1.25 to 4.5, row 1 gets 0.75, rows 2 and 3 are full and row 4 gets 0.5. A top exactly
    // on a row boundary makes its row a full one.
    if (inZeile(oben) > 0)
        zeilen(erste, erste + 1, Eins - inZeile(oben));
    zeilen(erste + (inZeile(oben) > 0), letzte, Eins);
    zeilen(letzte, letzte + 1, inZeile(unten));
}

/// Between the pixels that its edges run through, all rows and all columns are alike.
void Akkumulator::FuelleRahmen(const Konturen::Ecken& aussen, const Konturen::Ecken& innen,
                               const PixelRechteck& bereich, Deckungsziel& ziel) {
    // A vertical edge. Spalte is the pixel it runs through, Danach the first one that lies wholly
    // to its right; for a whole X both are the same.
    struct Seite {
        double X;
        int32_t Spalte = Abgerundet(X), Danach = Aufgerundet(X);
        /// How much of such a row of pixel x lies to its right.
        int32_t Rest(int32_t x, int32_t hoehe) const {
            return x < Spalte ? 0 : x >= Danach ? hoehe : Runden(hoehe * (x + 1 - X));
        }
    };
    struct Hoehe {
        int64_t Y;
        int32_t Zeile = ZeileVon(Y), Danach = ZeileVon(Y + Eins - 1);
        int32_t Rest(int32_t y) const {
            return y < Zeile ? 0 : y >= Danach ? Eins : static_cast<int32_t>(int64_t{y + 1} * Eins - Y);
        }
    };
    const Seite seiten[]{{aussen.first.X}, {innen.first.X}, {innen.second.X}, {aussen.second.X}};
    const Hoehe hoehen[]{{Hoehenmass(aussen.first.Y)},
                         {Hoehenmass(innen.first.Y)},
                         {Hoehenmass(innen.second.Y)},
                         {Hoehenmass(aussen.second.Y)}};
    auto zeilen = [&](int32_t y, int32_t unten) {
        const int32_t hoehe = hoehen[0].Rest(y) - hoehen[3].Rest(y),
                      loch = hoehen[1].Rest(y) - hoehen[2].Rest(y);
        int32_t anfang = seiten[0].Spalte, deckung = 0;
        auto beende = [&](int32_t ende) {
            const auto r = PixelRechteck::AusKanten(anfang, y, ende, unten).Schnitt(bereich);
            if (deckung > 0 && !r.IstLeer())
                ziel.Block(r, static_cast<float>(deckung) * (1.f / Eins));
            anfang = ende;
        };
        for (const Seite& seite : seiten)
            for (int32_t x : {seite.Spalte, seite.Danach}) {
                // The outer rectangle minus the hole. With a hole from 2.5 to 7.5 in full rows,
                // pixel 2 gets 65536 - 32768, one half. At the right outer edge all terms cancel
                // to 0, which closes the last stretch.
                const int32_t neue = seiten[0].Rest(x, hoehe) - seiten[3].Rest(x, hoehe) -
                                     seiten[1].Rest(x, loch) + seiten[2].Rest(x, loch);
                // Sides that share a pixel bring columns out of order: 2.2 and 2.6 give 2, 3, 2,
                // 3. Columns before anfang are done.
                if (neue != deckung && x >= anfang) {
                    beende(x);
                    deckung = neue;
                }
            }
    };
    // The limits of the four heights cut the frame into strips of equal rows. Limits at or above y
    // are passed over, so no strip is empty or comes twice.
    int32_t y = hoehen[0].Zeile;
    for (const Hoehe& hoehe : hoehen)
        for (int32_t ende : {hoehe.Zeile, hoehe.Danach})
            if (ende > y)
                zeilen(std::exchange(y, ende), ende);
}

/// Between the heights of two corners the edges are the same in all rows. Where these are two that don't
/// cross, what lies between them is filled; the other rows go the common way. False for shapes for which that
/// is no gain.
bool Akkumulator::FuelleEckiges(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                                Deckungsziel& ziel) {
    constexpr int32_t hoechsteEckenzahl = 8, mindesteHoehe = 8;
    if (konturen.Teile().empty() || konturen.Anzahl() > hoechsteEckenzahl)
        return false;
    Kante kanten[hoechsteEckenzahl];
    int64_t hoehen[hoechsteEckenzahl];
    int32_t anzahl = 0;
    for (const Kontur& teil : konturen.Teile()) {
        auto punkte = konturen.Punkte(teil);
        Konturen::Punkt vorher = punkte.back();
        for (Konturen::Punkt punkt : punkte) {
            hoehen[anzahl] = Hoehenmass(punkt.Y);
            kanten[anzahl++] = Kante::Von(std::exchange(vorher, punkt), punkt);
        }
    }
    std::sort(hoehen, hoehen + anzahl);

    int32_t offen = ZeileVon(hoehen[0]); // from here on the rows are not filled yet
    auto fuelleOffene = [&](int32_t bis) {
        FuelleZeilen(konturen, regel,
                     PixelRechteck::AusKanten(bereich.X, offen, bereich.Rechts(), bis).Schnitt(bereich),
                     ziel);
    };
    bool gelungen = false;
    for (int32_t i = 1; i < anzahl; i++) {
        // The whole rows between two heights: corners at 0.5 and 20.25 leave rows 1 to 19. Rows
        // with corners in them go to FuelleZeilen.
        const int32_t von = ZeileVon(hoehen[i - 1] + Eins - 1), bis = ZeileVon(hoehen[i]);
        if (bis - von < mindesteHoehe)
            continue;
        const int64_t oben = int64_t{von} * Eins, unten = int64_t{bis} * Eins;
        const Kante* seiten[2];
        int32_t gefunden = 0;
        // Counts on past 2 without storing more, so that crowded strips are told from those with
        // two edges.
        for (const Kante& kante : std::span(kanten, anzahl))
            if (kante.Oben <= oben && kante.Unten >= unten && gefunden++ < 2)
                seiten[gefunden - 1] = &kante;
        // In closed contours, two edges alone in a strip run in opposite directions, so the space
        // between them is filled under either rule.
        if (gefunden != 2)
            continue;
        // Ordered by the sum of both ends, the left one comes first unless they cross, which the
        // next check finds.
        if (seiten[0]->Bei(oben) + seiten[0]->Bei(unten) > seiten[1]->Bei(oben) + seiten[1]->Bei(unten))
            std::swap(seiten[0], seiten[1]);
        if (seiten[0]->Bei(oben) > seiten[1]->Bei(oben) || seiten[0]->Bei(unten) > seiten[1]->Bei(unten))
            continue;
        // The open rows above go first, then offen moves past this strip, so no row is handed over
        // twice.
        fuelleOffene(von);
        FuelleZwischen(*seiten[0], *seiten[1],
                       PixelRechteck::AusKanten(bereich.X, von, bereich.Rechts(), bis).Schnitt(bereich),
                       ziel);
        offen = bis;
        gelungen = true;
    }
    if (gelungen)
        fuelleOffene(ZeileVon(hoehen[anzahl - 1] + Eins - 1));
    return gelungen;
}

// Gives each row a soft left end, a full middle and a soft right end. Both edges must span the
// rows of r, and links must not lie right of rechts; FuelleEckiges has checked this.
void Akkumulator::FuelleZwischen(const Kante& links, const Kante& rechts, const PixelRechteck& r,
                                 Deckungsziel& ziel) {
    if (r.IstLeer())
        return;
    if (deckung_.size() < size_t(r.Breite))
        deckung_.resize(r.Breite);
    const int64_t oben = int64_t{r.Y} * Eins;
    double vonLinks = links.Bei(oben), vonRechts = rechts.Bei(oben);
    for (int32_t y = r.Y; y < r.Unten(); y++) {
        const int64_t unten = int64_t{y + 1} * Eins, voraus = unten + 4 * Eins;
        if (voraus <= int64_t{r.Unten()} * Eins)
            for (const Kante* kante : {&links, &rechts})
                ziel.HoleVoraus(Abgerundet(kante->Bei(voraus)), ZeileVon(voraus) - 1);

        const double bisLinks = links.Bei(unten), bisRechts = rechts.Bei(unten);
        const Stueck linkes = Stueck::Von(std::exchange(vonLinks, bisLinks), bisLinks),
                     rechtes = Stueck::Von(std::exchange(vonRechts, bisRechts), bisRechts);
        const int32_t anfang = std::max(Abgerundet(linkes.Links), r.X),
                      ende = std::min(Abgerundet(rechtes.Rechts) + 1, r.Rechts());
        if (anfang >= ende)
            continue;
        auto reihe = [&](int32_t von, int32_t bis, auto&& deckung) {
            for (int32_t x = von; x < bis; x++)
                deckung_[x - von] = static_cast<float>(deckung(x));
            if (von < bis)
                ziel.Reihe(von, y, {deckung_.data(), size_t(bis - von)});
        };
        // Whole pixels lie from `innen` to `aussen`.
        const int32_t innen = std::clamp(Abgerundet(linkes.Rechts) + 1, anfang, ende),
                      aussen = std::clamp(Abgerundet(rechtes.Links), anfang, ende);
        // With no whole pixel in between, both edges may run through the same one, so the share
        // right of the second is taken off that of the first.
        if (innen >= aussen) {
            reihe(anfang, ende, [&](int32_t x) { return linkes.Anteil(x) - rechtes.Anteil(x); });
            continue;
        }
        // With the left edge from 2.2 to 3.6 and the right one at 9.5, pixels 2 and 3 go as a row,
        // 4 to 8 as a block and 9 as a row again.
        reihe(anfang, innen, [&](int32_t x) { return linkes.Anteil(x); });
        ziel.Block({innen, y, aussen - innen, 1}, 1);
        reihe(aussen, ende, [&](int32_t x) { return 1 - rechtes.Anteil(x); });
    }
}

void Akkumulator::Beginne(const PixelRechteck& bereich) {
    // After a completed use, cells and marks count as zero already, and clearing them all is
    // spared.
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
    // An area of 1920 by 1080 has 241 groups, so 1928 cells and 4 words of marks in a row. That
    // gives 67 rows to a band and 17 bands.
    bandhoehe_ = std::min(bereich.Hoehe, std::max(HoechsteZellenzahl / schritt_, 16));
    auto reichtFuer = [](auto& feld, size_t anzahl) {
        if (feld.size() < anzahl)
            feld.resize(anzahl);
    };
    reichtFuer(zellen_, size_t(schritt_) * bandhoehe_);
    reichtFuer(marken_, size_t(worte_) * bandhoehe_);
    reichtFuer(deckung_, schritt_);
    // One entry more than the band has rows: edges that end on its lower border mark the row after
    // it.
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

// Turns the edge so that it runs downwards and keeps its direction as the sign. From (10, 4) to
// (0, 2) it starts at X = 0, with sign -1 and a slope of 10 / 131072 pixels per unit of height.
Akkumulator::Kante Akkumulator::Kante::Von(Konturen::Punkt von, Konturen::Punkt bis) {
    int64_t oben = Hoehenmass(von.Y), unten = Hoehenmass(bis.Y);
    int32_t vorzeichen = 1;
    if (oben > unten) {
        std::swap(von, bis);
        std::swap(oben, unten);
        vorzeichen = -1;
    }
    const double steigung = oben < unten ? (double{bis.X} - von.X) / static_cast<double>(unten - oben) : 0;
    return {oben, unten, von.X, steigung, vorzeichen, -1};
}

void Akkumulator::FuegeKante(Konturen::Punkt von, Konturen::Punkt bis) {
    Kante kante = Kante::Von(von, bis);
    int64_t anfang = std::max(kante.Oben, int64_t{bereich_.Y} * Eins);
    // Level edges and those above, below or right of the area change no pixel in it. Those to its
    // left must stay, since they count for all that lies to their right.
    if (kante.Oben == kante.Unten || anfang >= std::min(kante.Unten, int64_t{bereich_.Unten()} * Eins) ||
        std::min(von.X, bis.X) >= static_cast<float>(bereich_.Rechts()))
        return;

    // An edge from above the area starts in the first band. Lists link by index, because kanten_
    // moves its elements when it grows.
    int32_t& erste = erste_[(ZeileVon(anfang) - bereich_.Y) / bandhoehe_];
    kante.Naechste = std::exchange(erste, static_cast<int32_t>(kanten_.size()));
    kanten_.push_back(kante);
}

void Akkumulator::LegeBand(int32_t band, const Deckungsziel& ziel) {
    band_ = PixelRechteck{bereich_.X, bereich_.Y + band * bandhoehe_, bereich_.Breite, bandhoehe_}.Schnitt(
        bereich_);
    neu_[0] = 1;
    // All edges must mark their rows before the first is laid: LegeKante passes over unmarked
    // rows, and a later edge could still mark them.
    for (int32_t i = erste_[band]; i >= 0; i = kanten_[i].Naechste)
        MerkeZeilen(kanten_[i]);
    for (int32_t i = erste_[band], naechste; i >= 0; i = naechste) {
        Kante& kante = kanten_[i];
        naechste = kante.Naechste;
        LegeKante(kante, ziel);
        // The edge moves to the next band's list, which overwrites Naechste; that is why naechste
        // was read before.
        if (kante.Unten > int64_t{band_.Unten()} * Eins && band_.Unten() < bereich_.Unten())
            kante.Naechste = std::exchange(erste_[band + 1], i);
    }
}

/// A row differs from the one above it where an edge begins, ends or leans.
void Akkumulator::MerkeZeilen(const Kante& kante) {
    auto zeile = [&](int64_t y) { return std::clamp(ZeileVon(y) - band_.Y, 0, band_.Hoehe); };
    auto danach = [&](int64_t y) { return zeile(y + Eins - 1); }; // the first row that begins at y or below
    // A vertical edge from 2.5 to 6.5 marks rows 2, 3, 6 and 7, as 4 and 5 repeat row 3. A leaning
    // one marks all from its first row to the one after its end.
    if (kante.Steigung != 0)
        std::fill(&neu_[zeile(kante.Oben)], &neu_[danach(kante.Unten)] + 1, 1);
    else
        for (int64_t ende : {kante.Oben, kante.Unten})
            neu_[zeile(ende)] = neu_[danach(ende)] = 1;
}

void Akkumulator::LegeKante(const Kante& kante, const Deckungsziel& ziel) {
    int64_t y = std::max(kante.Oben, int64_t{band_.Y} * Eins);
    int64_t ende = std::min(kante.Unten, int64_t{band_.Unten()} * Eins);
    int32_t zeile = ZeileVon(y) - band_.Y;
    bool lehnt = kante.Steigung != 0;
    for (double x = kante.Bei(y); y < ende; zeile++) {
        // Setting the lower 16 bits and adding 1 leads to the next row boundary, also from a
        // boundary itself: 2 and 2.25 both lead to 3.
        int64_t naechstes = std::min((y | (Eins - 1)) + 1, ende);
        double bis = lehnt ? kante.Bei(naechstes) : x;
        if (neu_[zeile]) {
            ziel.HoleVoraus(Abgerundet(x), band_.Y + zeile);
            LegeStueck(zeile, x, bis, static_cast<int32_t>(naechstes - y), kante.Vorzeichen);
        }
        x = bis;
        y = naechstes;
    }
}

/// What a piece of an edge leaves in one row: the cells add up to its height.
void Akkumulator::LegeStueck(int32_t zeile, double von, double bis, int32_t hoehe, int32_t vorzeichen) {
    const Stueck stueck = Stueck::Von(von, bis);
    if (stueck.Links >= bereich_.Rechts())
        return;
    // Left of the area, the edge counts in full for all pixels of the row, so its whole height
    // goes into the first cell.
    if (stueck.Rechts <= bereich_.X) {
        *Zellen(zeile, bereich_.X, bereich_.X) += vorzeichen * hoehe;
        return;
    }

    int32_t erstes = Abgerundet(stueck.Links), letztes = Abgerundet(stueck.Rechts);
    if (erstes == letztes) {
        // From 3.25 to 3.75 in a full row the middle is 3.5: cells 3 and 4 get 32768 each, and the
        // running sum is 0.5 in pixel 3 and 1 from pixel 4 on.
        int32_t anteil = vorzeichen * Runden(hoehe * (erstes + 1 - stueck.Mitte));
        uint32_t* zellen = Zellen(zeile, erstes, erstes + 1);
        zellen[0] += anteil;
        // Taking the rest instead of rounding again keeps the total at exactly hoehe; an error
        // here would run on to the end of the row.
        zellen[1] += vorzeichen * hoehe - anteil;
        return;
    }

    erstes = std::max(erstes, bereich_.X);
    letztes = std::min(letztes, bereich_.Rechts() - 1);
    uint32_t* zelle = Zellen(zeile, erstes, letztes + 1);
    double bisher = stueck.FlaecheBis(erstes);
    int32_t vorher = 0;
    for (int32_t x = erstes; x <= letztes; x++) {
        double flaeche = stueck.FlaecheBis(x + 1);
        // A cell holds the step from one pixel's coverage to the next. An edge from 2 to 4 in a
        // full row covers 0.25, 0.75 and then 1, so the cells get 0.25, 0.5 and 0.25.
        int32_t anteil = vorzeichen * Runden(hoehe * (flaeche - std::exchange(bisher, flaeche)));
        *zelle++ += anteil - std::exchange(vorher, anteil);
    }
    *zelle += vorzeichen * hoehe - vorher;
}

/// The cells of a row from pixel `von` on; marks those up to `bis`.
uint32_t* Akkumulator::Zellen(int32_t zeile, int32_t von, int32_t bis) {
    int32_t spalte = von - bereich_.X;
    // Narrow rows are summed whole and need no marks. In others one bit stands for 8 cells: column
    // 17 sets bit 2.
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
        // Unmarked rows repeat the one above, so they are summed once and handed over together.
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

    // Unsigned, so negative heights wrap around and cancel again modulo 2^32.
    uint32_t summe = 0;
    int32_t anfang = 0, bis = 0; // what lies in deckung_ reaches from anfang to bis
    if (schmal_) {
        reihen_.Summiere(zellen, schritt_, 0, gerade, deckung_.data());
        return Liefere(0, bereich_.Breite, y, hoehe, ziel);
    }
    // Hands over what waits in deckung_, then fills the unmarked gap up to ende. The cells there
    // are empty, so the sum, and with it the coverage, stays the same throughout.
    auto fuelleBis = [&](int32_t ende) {
        Liefere(anfang, bis, y, hoehe, ziel);
        uint32_t leer[4]{};
        float deckung[4];
        if (summe != 0 && bis < ende) {
            reihen_.Summiere(leer, 4, summe, gerade, deckung);
            // Under the even-odd rule a sum other than 0 can still cover nothing, as inside two
            // windings.
            if (deckung[0] > 0)
                ziel.Block({bereich_.X + bis, y, ende - bis, hoehe}, deckung[0]);
        }
        anfang = bis = ende;
    };

    for (int32_t wort = 0; wort < worte_; wort++) {
        uint64_t offen = std::exchange(marken[wort], 0);
        while (offen) {
            // Takes neighbouring groups in one go: marks 2, 3, 5 and 6 give 2 groups from 2 on,
            // then 2 groups from 5 on.
            int32_t gruppe = std::countr_zero(offen), anzahl = std::countr_one(offen >> gruppe);
            // A shift by 64 bits is undefined, so a run that reaches the last bit ends the word
            // here.
            offen = gruppe + anzahl < 64 ? offen >> (gruppe + anzahl) << (gruppe + anzahl) : 0;
            int32_t x = (wort * 64 + gruppe) * Gruppe;
            // Runs that meet at the border of two words go on in deckung_ without a break.
            if (x > bis)
                fuelleBis(x);
            summe = reihen_.Summiere(zellen + x, anzahl * Gruppe, summe, gerade, &deckung_[x]);
            bis = x + anzahl * Gruppe;
        }
    }
    // Also carries the coverage from the last marked group to the right border.
    fuelleBis(bereich_.Breite);
}

void Akkumulator::Liefere(int32_t von, int32_t bis, int32_t y, int32_t hoehe, Deckungsziel& ziel) const {
    // The last group may reach past the area into cells that belong to no pixel.
    bis = std::min(bis, bereich_.Breite);
    if (von >= bis)
        return;
    if (hoehe == 1)
        return ziel.Reihe(bereich_.X + von, y, {&deckung_[von], size_t(bis - von)});
    // In several equal rows, neighbours of the same coverage become one block, and uncovered ones
    // are left out.
    for (int32_t x = von, ende; x < bis; x = ende) {
        ende = x + 1;
        while (ende < bis && deckung_[ende] == deckung_[x])
            ende++;
        if (deckung_[x] > 0)
            ziel.Block({bereich_.X + x, y, ende - x, hoehe}, deckung_[x]);
    }
}

} // namespace Tervan::UI::Raster
