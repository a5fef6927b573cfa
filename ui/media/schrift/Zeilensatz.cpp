/*
 * Turns the visible pieces of one line into glyph runs, ordered from left to right, and gives the
 * UTF-16 units of the line their left and right edges. Edges start as NaN; glyphs fill those of
 * the characters they belong to, then the gaps are shared out, second halves of surrogate pairs
 * follow, and overhanging white space and line breaks go behind the end. The line's width grows as
 * pieces are set, so the steps that need the final width run after them.
 */
#include "ui/media/schrift/Zeilensatz.h"

#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/Zeilenumbruch.h"

namespace Tervan::UI::Media {

using Global::Text::ShapedGlyph;
using Zeichenlage = TextLayout::Zeichenlage;

// Comparisons with NaN are false, which lets the first glyph of a character set its edges without
// a case of its own.
constexpr double NochNirgends = std::numeric_limits<double>::quiet_NaN();

void Zeilensatz::Setze(double zusatz) {
    BeginneKanten();
    auto stuecke = absatz_.Stuecke(teil_.Ab, teil_.Sichtbar);
    platz_.Ebenen.clear();
    for (auto& stueck : stuecke)
        platz_.Ebenen.push_back(stueck.Ebene);
    Global::Text::BidiAlgorithm::Reorder(platz_.Ebenen, platz_.Ordnung);
    zeile_.ErsterLauf = static_cast<uint32_t>(inhalt_.Laeufe.size());
    for (int i : platz_.Ordnung)
        SetzeStueck(stuecke[size_t(i)], zusatz);
    zeile_.Laeufe = static_cast<uint32_t>(inhalt_.Laeufe.size()) - zeile_.ErsterLauf;
    ErgaenzeKanten();
    SetzeZweiteHaelften();
    SetzeUeberhang();
}

void Zeilensatz::BeginneKanten() {
    inhalt_.Zeichen.resize(size_t(absatz_.Ort(teil_.Bis)),
                           {NochNirgends, NochNirgends, absatz_.RechtsNachLinks(), false});
    for (int i = teil_.Ab; i < teil_.Bis; i++)
        Lage(i).GraphemAnfang = absatz_.IstGraphemAnfang(i);
}

// Glyphs ----------------------------------------------------------------------------------

void Zeilensatz::SetzeStueck(const Absatz::Stueck& stueck, double zusatz) {
    int ab = std::max(stueck.Ab, teil_.Ab), bis = std::min(stueck.Bis, teil_.Sichtbar);
    std::span<const ShapedGlyph> glyphen = stueck.Glyphen;
    if (bis - ab < stueck.Bis - stueck.Ab) {
        // Letters at the end of a line may look different from those within.
        absatz_.Forme(stueck, ab, bis, platz_.Glyphen);
        // This memory is overwritten by the next piece that is shaped anew, so the glyphs are
        // copied out below.
        glyphen = platz_.Glyphen;
    }
    for (int i = ab; i < bis; i++)
        Lage(i).RechtsNachLinks = stueck.RechtsNachLinks();

    const TextAbschnitt& abschnitt = *stueck.Abschnitt;
    double einheit = abschnitt.Groesse / stueck.Schrift->UnitsPerEm(), x = 0;
    uint32_t erste = static_cast<uint32_t>(inhalt_.Glyphen.size());
    int letztes = -1;
    for (auto& glyphe : glyphen) {
        int zeichen = ab + glyphe.Cluster;
        double vorschub = glyphe.XAdvance * einheit;
        // A character may have several glyphs in a row; the first one gets the extra width. At
        // size 12 with 1000 units per em, a space of 500 is 6 wide, and 8 with `zusatz` 2.
        if (zusatz > 0 && zeichen != letztes &&
            Zeilenumbruch::IstLeerraum(absatz_.Zeichen()[size_t(zeichen)]))
            vorschub += zusatz;
        letztes = zeichen;
        inhalt_.Glyphen.push_back(glyphe.Glyph);
        // Positions count from the start of the run. Fonts have y pointing up, the layout down,
        // hence the signs.
        inhalt_.Positionen.push_back(
            {x + glyphe.XOffset * einheit, -glyphe.YOffset * einheit - abschnitt.Hebung});

        Zeichenlage& lage = Lage(zeichen);
        double links = zeile_.Breite + x, rechts = links + vorschub;
        if (!(lage.Links <= links))
            lage.Links = links;
        if (!(lage.Rechts >= rechts))
            lage.Rechts = rechts;
        x += vorschub;
    }
    // A placeholder takes its given width, whatever its glyphs measure.
    if (abschnitt.Platz) {
        x = abschnitt.Platz->Width;
        Lage(ab).Links = zeile_.Breite;
        Lage(ab).Rechts = zeile_.Breite + x;
    }
    if (!glyphen.empty())
        inhalt_.Laeufe.push_back({stueck.Schrift, abschnitt.Groesse, abschnitt.Kennung, zeile_.Breite, x,
                                  erste, static_cast<uint32_t>(glyphen.size()), absatz_.Ort(ab),
                                  absatz_.Ort(bis) - absatz_.Ort(ab), stueck.RechtsNachLinks()});
    zeile_.Breite += x;
}

// Edges -----------------------------------------------------------------------------------

/// Characters without a glyph of their own share that of a ligature, or are invisible.
void Zeilensatz::ErgaenzeKanten() {
    auto fehlt = [&](int i) { return i < teil_.Sichtbar && std::isnan(Lage(i).Links); };
    int i = teil_.Ab;
    // Nothing stands in front of these to share with, so they get no width, at the edge where
    // reading begins.
    for (; fehlt(i); i++)
        Lage(i).Links = Lage(i).Rechts = absatz_.RechtsNachLinks() ? zeile_.Breite : 0;
    while (i < teil_.Sichtbar) {
        int ab = i++;
        while (fehlt(i))
            i++;
        if (i > ab + 1)
            Teile(ab, i);
    }
}

/// Gives each visible grapheme its part of what the first character covers, and all others no width.
void Zeilensatz::Teile(int ab, int bis) {
    auto hatBreite = [&](int i) {
        return i == ab || (absatz_.IstGraphemAnfang(i) &&
                           !Global::Text::Zeichenart::Von(absatz_.Zeichen()[size_t(i)]).IstUnsichtbar());
    };
    int teile = 0;
    for (int i = ab; i < bis; i++)
        teile += hatBreite(i);

    // A copy, since the loop overwrites the entry of `ab`. That character counts itself, so
    // `teile` is at least 1. A ligature of three letters from 0 to 12 becomes 0 to 4, 4 to 8 and 8
    // to 12.
    const Zeichenlage ganz = Lage(ab);
    double schritt = (ganz.Hinten() - ganz.Vorn()) / teile;
    double vorn = ganz.Vorn();
    for (int i = ab; i < bis; i++) {
        double hinten = hatBreite(i) ? vorn + schritt : vorn;
        Lage(i).Links = std::min(vorn, hinten);
        Lage(i).Rechts = std::max(vorn, hinten);
        vorn = hinten;
    }
}

// The overhang lies outside the line's width. With width 100 and one space of 5, it spans 100 to
// 105, or -5 to 0 where the paragraph runs from right to left.
void Zeilensatz::SetzeUeberhang() {
    double x = absatz_.RechtsNachLinks() ? 0 : zeile_.Breite;
    for (int i = teil_.Sichtbar; i < teil_.Bis; i++) {
        double vorn = x;
        x += absatz_.RechtsNachLinks() ? -absatz_.Vorschub(i) : absatz_.Vorschub(i);
        Lage(i).Links = std::min(vorn, x);
        Lage(i).Rechts = std::max(vorn, x);
    }
    // Only the first character of a break begins a grapheme, so CR and LF make one caret stop.
    for (int i = 0; i < zeile_.Umbruch; i++)
        inhalt_.Zeichen.push_back({x, x, absatz_.RechtsNachLinks(), i == 0});
}

/// A caret never stands between the halves of a surrogate pair.
void Zeilensatz::SetzeZweiteHaelften() {
    // As many units as characters means that there is no pair.
    if (absatz_.Ort(teil_.Bis) - absatz_.Ort(teil_.Ab) == teil_.Bis - teil_.Ab)
        return;
    for (int i = teil_.Ab; i < teil_.Bis; i++)
        if (int ort = absatz_.Ort(i); absatz_.Ort(i + 1) > ort + 1) {
            Zeichenlage& zweite = inhalt_.Zeichen[size_t(ort) + 1];
            zweite = inhalt_.Zeichen[size_t(ort)];
            zweite.Links = zweite.Rechts = zweite.Hinten();
            zweite.GraphemAnfang = false;
        }
}

} // namespace Tervan::UI::Media
