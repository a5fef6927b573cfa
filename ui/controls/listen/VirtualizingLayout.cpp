/*
 * Lays out a long row of items by measuring just those near the view and estimating the rest.
 * StackLayout::Miss takes the view and the item count from the LayoutKontext, measures and places
 * elements through it, and writes back the total length and a corrected offset. What it learns
 * about lengths lives in a Zustand object, not in the layout, so that several repeaters can share
 * one layout. ElementeGeaendert marks that state, and the next Miss then holds on to the topmost
 * item.
 */
#include "ui/controls/listen/VirtualizingLayout.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/listen/ItemsRepeater.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(StackLayout, OrientationProperty, .DefaultValue = Layout::Orientation::Vertical,
                 .Changed = &StackLayout::MeldeGeaendert, .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(
    StackLayout, SpacingProperty, .Changed = &StackLayout::MeldeGeaendert,
    .Validate = [](double wert) { return std::isfinite(wert) && wert >= 0; });

// The end is brought in first and the beginning last, so the beginning wins where the part is
// longer than the view. With a view of 100 at offset 0 and a part from 150 to 300, the offset
// becomes 200 and then 150.
void LayoutKontext::Zeige(double von, double bis) {
    if (!std::isfinite(Fenster))
        return;
    Versatz = std::max(Versatz, bis - Fenster);
    Versatz = std::min(Versatz, von);
}

void LayoutKontext::BegrenzeVersatz() {
    Versatz = std::isfinite(Fenster) ? Begrenze(Versatz, 0.0, std::max(0.0, Laenge - Fenster)) : 0;
}

// Swaps the axes for horizontal layouts: in the result, Width is across and Height is along, which
// is how Miss reads it in both directions.
Size LayoutKontext::MissElement(int32_t index, double quer, double laenge) {
    const Size platz = Waagrecht ? Size{laenge, quer} : Size{quer, laenge};
    const Size wunsch = repeater_.MissElement(index, platz);
    return Waagrecht ? Size{wunsch.Height, wunsch.Width} : wunsch;
}

void LayoutKontext::PlatziereElement(int32_t index, double anfang, double quer, double laenge) {
    repeater_.PlatziereElement(index,
                               Waagrecht ? Rect{anfang, 0, laenge, quer} : Rect{0, anfang, quer, laenge});
}

// The estimate survives a change of single items. When all are others, it is dropped too, and the
// next Miss measures the first item anew.
void StackLayout::ElementeGeaendert(Objekt& zustand, int32_t index) const {
    auto& merk = static_cast<Zustand&>(zustand);
    merk.Laengen.Leere();
    merk.Vergessen = true;
    if (index < 0)
        merk.Schaetzung = Unbestimmt;
}

void StackLayout::Miss(LayoutKontext& kontext) const {
    constexpr int32_t MaxElemente = 2000;
    kontext.Laenge = kontext.Breite = 0;
    kontext.Nochmal = false;
    if (kontext.Anzahl == 0) {
        kontext.Versatz = 0;
        return;
    }
    auto& merk = static_cast<Zustand&>(*kontext.Zustand);
    auto& laengen = merk.Laengen;
    const double abstand = Spacing();
    if (std::isnan(merk.Schaetzung))
        merk.Schaetzung = std::max(1.0, kontext.MissElement(0, kontext.Quer, Unendlich).Height);
    // Each stored length includes the gap behind its item, so totals take one gap off again: three
    // items of 20 with a spacing of 5 make 75 - 5 = 70.
    laengen.SetGrundhoehe(merk.Schaetzung + abstand);
    laengen.SetAnzahl(kontext.Anzahl);
    const int32_t fokus = kontext.Fokusindex;
    if (fokus >= 0)
        laengen.Setze(fokus, kontext.MissElement(fokus, kontext.Quer, Unendlich).Height + abstand);
    // The exchange stands first so that the mark is used up even when the other conditions fail.
    // The old place is kept only if nobody has moved the view since the last measure and no item
    // is to be shown.
    const bool bleibt =
        std::exchange(merk.Vergessen, false) && kontext.Versatz == merk.Versatz && kontext.ZeigeIndex < 0;
    auto zeige = [&] {
        kontext.Laenge = std::max(0.0, laengen.Oben(kontext.Anzahl) - abstand);
        if (const int32_t ziel = kontext.ZeigeIndex; ziel >= 0)
            kontext.Zeige(laengen.Oben(ziel),
                          laengen.Oben(ziel) + std::max(0.0, laengen.Hoehe(ziel) - abstand));
        kontext.BegrenzeVersatz();
    };
    kontext.Nochmal = bleibt;
    if (bleibt)
        kontext.Versatz = laengen.Oben(merk.Oberstes) + merk.Rest;
    else
        zeige();
    const double gesucht = kontext.Versatz;

    const bool amEnde = !bleibt && std::isfinite(kontext.Fenster) && kontext.Versatz > 0 &&
                        kontext.Versatz >= kontext.Laenge - kontext.Fenster - 0.5;
    const int32_t sichtbare =
        bleibt ? std::min(merk.Oberstes, kontext.Anzahl - 1) : laengen.IndexBei(kontext.Versatz);
    const double oben = laengen.Oben(sichtbare);
    const int32_t erste = laengen.IndexBei(std::max(0.0, kontext.Versatz - kontext.Vorrat));
    // Each length that gets known moves what follows, and the view with it.
    auto liegtImFenster = [&](int32_t index) {
        // Both sides are distances from the first visible item. A row above it that proves 5
        // longer than estimated moves both positions alike and so does not cut the range short.
        return laengen.Oben(index) - laengen.Oben(sichtbare) < kontext.FensterBis() - oben;
    };
    int32_t ende = erste;
    for (; ende < std::min(kontext.Anzahl, erste + MaxElemente) && liegtImFenster(ende); ende++) {
        const Size wunsch = kontext.MissElement(ende, kontext.Quer, Unendlich);
        laengen.Setze(ende, wunsch.Height + abstand);
        kontext.Breite = std::max(kontext.Breite, wunsch.Width);
    }
    if (std::isfinite(kontext.Quer))
        kontext.Breite = kontext.Quer;
    for (int32_t i = erste; i < ende; i++)
        kontext.PlatziereElement(i, laengen.Oben(i), kontext.Breite,
                                 std::max(0.0, laengen.Hoehe(i) - abstand));
    if (fokus >= 0 && (fokus < erste || fokus >= ende))
        kontext.PlatziereElement(fokus, laengen.Oben(fokus), kontext.Breite,
                                 std::max(0.0, laengen.Hoehe(fokus) - abstand));
    // What is seen stays where it is, and so does the end.
    kontext.Laenge = std::max(0.0, laengen.Oben(kontext.Anzahl) - abstand);
    // Keeps the first visible item in place: with an offset of 260 and its top moving from 250 to
    // 256, the offset becomes 266, and 10 of it stay out of sight.
    kontext.Versatz =
        amEnde ? kontext.Laenge - kontext.Fenster : kontext.Versatz - oben + laengen.Oben(sichtbare);
    zeige();
    if (std::abs(kontext.Versatz - gesucht) >= 0.5)
        kontext.Nochmal = true; // even where the view is back at its old place
    merk.Versatz = kontext.Versatz;
    merk.Oberstes = laengen.IndexBei(kontext.Versatz);
    merk.Rest = kontext.Versatz - laengen.Oben(merk.Oberstes);
}

} // namespace Tervan::UI::Controls
