/*
 * Works out sizes and offsets for the tracks along one axis in two stages. While children are
 * measured, their needs go into Groesse or, for shares of a finite room, into Sternwunsch;
 * SchliesseMessenAb turns both into one wanted length, and Ordne later settles the final sizes and
 * offsets. All of it lives in spuren_, which Bereite must fill first, and unendlich_ decides
 * whether star tracks behave as shares or as automatic ones. Schreibe copies the result out, so it
 * belongs after Ordne.
 */
#include "ui/layout/GridAchse.h"

#include "ui/layout/Richtung.h"

namespace Tervan::UI::Layout {

// A maximum below the minimum is raised to it, so the minimum wins and later clamps can rely on
// Min ≤ Max. Fixed tracks have their size from here on; the others start at Min.
GridAchse::Spur::Spur(const DefinitionBase& definition)
    : Einheit(definition.Laenge().GridUnitType), Wert(definition.Laenge().Value), Min(definition.Min()),
      Max(std::max(definition.Min(), definition.Max())),
      Groesse(Einheit == GridUnitType::Pixel ? Tervan::Begrenze(Wert, Min, Max) : Min), Untergrenze(Min) {}

void GridAchse::Schreibe(DefinitionBase& definition, size_t spur) const {
    if (spur >= spuren_.size())
        return;
    definition.groesse_ = spuren_[spur].Groesse;
    definition.offset_ = spuren_[spur].Offset;
}

// With three tracks, a child at 7 lands on the last one, index 2, and a span of 5 from 0 is cut to
// 3. Bereite leaves at least one track, so there is a last index.
Spurbereich GridAchse::Begrenze(int32_t anfang, int32_t anzahl) const {
    const auto vorhandene = int32_t(spuren_.size());
    anfang = std::min(anfang, vorhandene - 1);
    return {anfang, std::min(anzahl, vorhandene - anfang)};
}

bool GridAchse::WieAuto(const Spur& spur) const {
    return spur.Einheit == GridUnitType::Auto || (spur.Einheit == GridUnitType::Star && unendlich_);
}

bool GridAchse::HatStern(Spurbereich bereich) const {
    const auto spuren = Spuren(bereich);
    return !unendlich_ && std::any_of(spuren.begin(), spuren.end(),
                                      [](const Spur& s) { return s.Einheit == GridUnitType::Star; });
}

bool GridAchse::HatAutomatische(Spurbereich bereich) const {
    const auto spuren = Spuren(bereich);
    return std::any_of(spuren.begin(), spuren.end(), [&](const Spur& s) { return WieAuto(s); });
}

// Shares count with their current size, so Verteile has to run before a child over them is
// measured. Without shares, an automatic track counts with its maximum: one limited to 100 beside
// a fixed 20 gives 120.
double GridAchse::Platz(Spurbereich bereich) const {
    if (HatStern(bereich))
        return Summe(bereich);
    double platz = 0;
    for (const Spur& spur : Spuren(bereich))
        platz += WieAuto(spur) ? spur.Max : spur.Groesse;
    return platz;
}

double GridAchse::Summe(Spurbereich bereich) const {
    double summe = 0;
    for (const Spur& spur : Spuren(bereich))
        summe = Endliche(summe + spur.Groesse);
    return summe;
}

void GridAchse::Erweitere(Spurbereich bereich, double groesse) {
    if (bereich.Anzahl == 1) {
        Spur& spur = spuren_[bereich.Anfang];
        // Without an end to the room a star track does both: it notes the need here and grows
        // below.
        if (spur.Einheit == GridUnitType::Star)
            spur.Sternwunsch = Max(spur.Sternwunsch, groesse);
        if (WieAuto(spur))
            spur.Groesse = Tervan::Begrenze(Max(spur.Groesse, groesse), spur.Min, spur.Max);
        return;
    }
    // Each round spreads the excess evenly; where a track reaches its maximum, the next one goes on.
    double fehlt = groesse - Summe(bereich);
    // Two tracks at 0 that need 50, the first limited to 10: 25 each leaves 10 and 25, then the
    // second round gives the missing 15 to the second track alone, which ends at 40.
    for (int runde = 0; runde < bereich.Anzahl && fehlt > 0; runde++) {
        auto waechst = [&](const Spur& s) { return WieAuto(s) && s.Groesse < s.Max; };
        const auto spuren = Spuren(bereich);
        const auto anzahl = std::count_if(spuren.begin(), spuren.end(), waechst);
        if (anzahl == 0)
            return;
        const double anteil = fehlt / double(anzahl);
        for (Spur& spur : spuren)
            if (waechst(spur)) {
                const double vorher = spur.Groesse;
                spur.Groesse = std::min(Endliche(vorher + anteil), spur.Max);
                // Only real growth counts, so what a maximum cut off is left for the next round.
                fehlt -= spur.Groesse - vorher;
            }
    }
}

double GridAchse::Wunsch(const Spur& spur) {
    return spur.Einheit == GridUnitType::Star ? Tervan::Begrenze(spur.Sternwunsch, spur.Min, spur.Max)
                                              : spur.Groesse;
}

// Spreads by weight what the wishes noted so far don't cover. Two equal shares wishing for 50 and
// 0 under content of 200 lack 150 and end at 125 and 75.
void GridAchse::NotiereWunsch(Spurbereich bereich, double groesse) {
    double fehlt = groesse, gewichte = 0;
    for (const Spur& spur : Spuren(bereich)) {
        fehlt -= Wunsch(spur);
        gewichte += spur.Einheit == GridUnitType::Star ? spur.Wert : 0;
    }
    if (!(fehlt > 0) || !(gewichte > 0))
        return;
    for (Spur& spur : Spuren(bereich))
        if (spur.Einheit == GridUnitType::Star)
            spur.Sternwunsch = Endliche(Wunsch(spur) + spur.Wert / gewichte * fehlt);
}

void GridAchse::Verteile(double verfuegbar) {
    if (!unendlich_)
        VerteileAnteile(verfuegbar);
}

void GridAchse::VerteileAnteile(double verfuegbar) {
    for (Spur& spur : spuren_)
        spur.Fest = spur.Einheit != GridUnitType::Star;
    // A round that asks for another has settled at least one more share, so the rounds come to an
    // end.
    for (size_t runde = 0; runde <= spuren_.size() && VerteileRunde(verfuegbar); runde++) {
    }
}

/// Gives each free track its share, within its limits. Where the limits take more than they give, those held
/// up by them keep their size and the others share the rest in another round; and the other way round.
bool GridAchse::VerteileRunde(double verfuegbar) {
    double belegt = 0, gewichte = 0;
    for (const Spur& spur : spuren_)
        if (spur.Fest)
            belegt = Endliche(belegt + spur.Groesse);
        else
            gewichte = Endliche(gewichte + spur.Wert);
    const double rest = Max(verfuegbar - belegt, 0.0);
    auto anteil = [&](const Spur& spur) { return gewichte > 0 ? spur.Wert / gewichte * rest : 0; };

    // Three equal shares of 300, the first at least 200, the second at most 20: the limits add 100
    // and take 80, so the first is settled at 200. Next, 50 each takes 30 from the second, which
    // is settled at 20, and the third gets 80.
    double darueber = 0, darunter = 0;
    for (Spur& spur : spuren_) {
        if (spur.Fest)
            continue;
        spur.Groesse = Tervan::Begrenze(anteil(spur), spur.Untergrenze, spur.Max);
        (spur.Groesse > anteil(spur) ? darueber : darunter) += std::abs(spur.Groesse - anteil(spur));
    }
    // Where both are equal, the limits cost nothing on balance and the sizes can stay.
    if (darueber == darunter)
        return false;
    bool weiter = false;
    for (Spur& spur : spuren_)
        if (!spur.Fest && (darueber > darunter ? spur.Groesse > anteil(spur) : spur.Groesse < anteil(spur)))
            spur.Fest = weiter = true;
    return weiter;
}

double GridAchse::SchliesseMessenAb() {
    double summe = 0;
    for (Spur& spur : spuren_) {
        // Content over several tracks grew only Groesse, so the wish is taken from there. Ordne
        // needs it, because sharing out overwrites Groesse.
        if (spur.Einheit == GridUnitType::Star && unendlich_)
            spur.Sternwunsch = spur.Groesse;
        summe = Endliche(summe + Wunsch(spur));
    }
    // Children that overlap in shares have each noted there what they lack; together that may be too much.
    return unendlich_ ? summe : std::min(summe, Summe({0, int32_t(spuren_.size())}));
}

// After a measure without an end, shares don't fall below their content: needs of 40 and 10 in a
// room of 60 give 40 and 20, not 30 each. It goes past Verteile, which would do nothing in that
// case.
void GridAchse::Ordne(double endgueltig) {
    for (Spur& spur : spuren_)
        spur.Untergrenze =
            unendlich_ && spur.Einheit == GridUnitType::Star ? Max(spur.Sternwunsch, spur.Min) : spur.Min;
    VerteileAnteile(endgueltig);
    double offset = 0;
    for (Spur& spur : spuren_) {
        spur.Offset = offset;
        offset = Endliche(offset + spur.Groesse);
    }
}

} // namespace Tervan::UI::Layout
