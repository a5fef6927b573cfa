/*
 * Lays children out in lines and lets them grow or shrink to the room. Measuring gathers the
 * visible children in teile_, sorted by Order, and cuts them into zeilen_, which are index ranges
 * into teile_. Arranging reuses both: it doesn't break lines anew, but shares out the length of
 * each line again for the final size. So it needs a measure before it, and teile_ and zeilen_ must
 * always change together.
 */
#include "ui/layout/FlexLayout.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Layout {

#define WAHL(T, Name)                                                                                        \
    TERVAN_DEFINIERE(FlexLayout, Name##Property, .Changed = &FlexLayout::InvalidateMeasure,                  \
                     .Validate = IstMitglied<T>)
WAHL(FlexDirection, Direction);
WAHL(FlexWrap, Wrap);
WAHL(FlexJustify, JustifyContent);
WAHL(FlexAlignItems, AlignItems);
WAHL(FlexAlignContent, AlignContent);

#define ANTEIL(Name, vorgabe)                                                                                \
    TERVAN_DEFINIERE(FlexLayout, Name##Property, .DefaultValue = vorgabe,                                    \
                     .Changed = &Panel::ElternNeuMessen<FlexLayout>, .Validate = IstLaenge,                  \
                     .Attached = true)
ANTEIL(Grow, 0);
// By default children give way when room is short, but don't take what is left over.
ANTEIL(Shrink, 1);
TERVAN_DEFINIERE(FlexLayout, OrderProperty, .Changed = &Panel::ElternNeuMessen<FlexLayout>, .Attached = true);
TERVAN_DEFINIERE(FlexLayout, AlignSelfProperty, .Changed = &Panel::ElternNeuMessen<FlexLayout>,
                 .Validate = IstMitglied<FlexAlignSelf>, .Attached = true);
TERVAN_DEFINIERE(FlexLayout, BasisProperty, .Changed = &Panel::ElternNeuMessen<FlexLayout>,
                 .Validate = &FlexBasis::IstGueltig, .Attached = true);

// NaN means auto and passes first. A relative length is a fraction of the panel, so 0.5 is half
// and more than 1 is refused.
bool FlexBasis::IstGueltig() const { return IsAuto() || (IstLaenge(Length) && (!IsRelative || Length <= 1)); }

std::u16string FlexBasis::ToString() const {
    return Verbinde(u"FlexBasis { Length = ", Length, u", IsRelative = ", IsRelative, u", IsAuto = ",
                    IsAuto(), u" }");
}

// Measure -----------------------------------------------------------------------------------

Size FlexLayout::MeasureOverride(Size verfuegbar) {
    const Richtung richtung(Waagrecht());
    const Laengen platz = richtung.Teile(verfuegbar);
    Sammle(platz);
    BildeZeilen(platz.Entlang);
    Laengen wunsch;
    for (Zeile& zeile : zeilen_) {
        // In finite room a line with a growing child comes out as long as the room, so the panel
        // then wishes for all of it.
        wunsch.Entlang = std::max(wunsch.Entlang, Verteile(zeile, platz.Entlang));
        for (size_t i = zeile.Anfang; i < zeile.Ende; i++)
            zeile.Dicke = std::max(zeile.Dicke, teile_[i].Quer);
        wunsch.Quer = Endliche(wunsch.Quer + zeile.Dicke);
    }
    return richtung.Groesse(wunsch);
}

void FlexLayout::Sammle(Laengen verfuegbar) {
    const Richtung richtung(Waagrecht());
    std::vector<Teil> teile; // a child may have the panel measured again
    for (UIElement& kind : Kinder<UIElement>()) {
        if (kind.Visibility() == UI::Visibility::Collapsed)
            continue;
        // No limit along the line, so that the child tells its own length before any growing or
        // shrinking; only across is it bound to the room.
        kind.Measure(richtung.Groesse({Unendlich, verfuegbar.Quer}));
        const auto [entlang, quer] = richtung.Teile(kind.DesiredSize());
        const FlexBasis basis = GetBasis(kind);
        double laenge = entlang;
        // A share of unlimited room means nothing, so a relative basis then falls back to the
        // length the child wants, like auto.
        if (!basis.IsAuto() && !basis.IsRelative)
            laenge = basis.Length;
        else if (!basis.IsAuto() && std::isfinite(verfuegbar.Entlang))
            laenge = basis.Length * verfuegbar.Entlang;
        teile.push_back({Ref<UIElement>(&kind), GetOrder(kind), laenge, laenge, quer, {}});
    }
    auto vorher = [](const Teil& a, const Teil& b) { return a.Order < b.Order; };
    // Stable, so that children with the same Order keep their child order.
    if (!std::is_sorted(teile.begin(), teile.end(), vorher))
        std::stable_sort(teile.begin(), teile.end(), vorher);
    teile_ = std::move(teile);
}

void FlexLayout::BildeZeilen(double laenge) {
    zeilen_.clear();
    double belegt = 0;
    for (size_t i = 0; i < teile_.size(); i++) {
        // The first child always opens a line, so no line is ever empty, and a child longer than
        // the room gets one too. With room for 250 and three children of 100, the third would
        // reach 300 and opens the second line.
        if (i == 0 || (Wrap() != FlexWrap::NoWrap && laenge < belegt + teile_[i].Basis)) {
            zeilen_.push_back({i, i, 0});
            belegt = 0;
        }
        belegt = Endliche(belegt + teile_[i].Basis);
        zeilen_.back().Ende = i + 1;
    }
}

/// Gives out what is left over, or takes what is missing, and tells how long the line has become.
double FlexLayout::Verteile(const Zeile& zeile, double laenge) {
    const std::span teile(&teile_[zeile.Anfang], zeile.Ende - zeile.Anfang);
    double belegt = 0, wachsen = 0, schrumpfen = 0;
    for (Teil& teil : teile) {
        // Start from the basis each time: this runs in measuring and again in arranging, and would
        // otherwise add to the earlier result.
        teil.Laenge = teil.Basis;
        belegt = Endliche(belegt + teil.Basis);
        // Only the ratio of the weights counts: a single child with Grow 0.5 still takes all that
        // is left.
        wachsen = Endliche(wachsen + GetGrow(*teil.Kind));
        // Shrinking is weighted by the basis, so long children give more. Bases 200 and 100 in a
        // room of 240 lack 60: they give 40 and 20 and end at 160 and 80.
        schrumpfen = Endliche(schrumpfen + GetShrink(*teil.Kind) * teil.Basis);
    }
    const double frei = laenge - belegt;
    const bool waechst = frei > 0 && wachsen > 0, schrumpft = frei < 0 && schrumpfen > 0;
    if (!std::isfinite(laenge) || (!waechst && !schrumpft))
        return belegt;
    double summe = 0;
    for (Teil& teil : teile) {
        if (waechst)
            teil.Laenge += frei * (GetGrow(*teil.Kind) / wachsen);
        else
            teil.Laenge =
                std::max(0.0, teil.Laenge + frei * (GetShrink(*teil.Kind) * teil.Basis / schrumpfen));
        // A child stops at 0 and the others don't make up for it, so the sum can exceed the length
        // asked for.
        summe = Endliche(summe + teil.Laenge);
    }
    return summe;
}

// Arrange -----------------------------------------------------------------------------------

namespace {

/// Room before the first of several things, and between them.
struct Abstand {
    double Anfang = 0, Zwischen = 0;
};

// With 30 free and three things, SpaceBetween puts 15 between them, SpaceAround 5 before and 10
// between, SpaceEvenly 7.5 in both places. A single thing under SpaceBetween stands at the start,
// which also avoids dividing by zero.
Abstand Verteilt(FlexJustify art, double frei, size_t anzahl) {
    const auto n = double(anzahl);
    switch (art) {
    case FlexJustify::Start:
        return {};
    case FlexJustify::Center:
        return {frei / 2, 0};
    case FlexJustify::End:
        return {frei, 0};
    case FlexJustify::SpaceBetween:
        return {0, anzahl > 1 ? frei / (n - 1) : 0};
    case FlexJustify::SpaceAround:
        return {frei / n / 2, frei / n};
    case FlexJustify::SpaceEvenly:
        return {frei / (n + 1), frei / (n + 1)};
    }
    return {};
}

/// Lines know the same ways to stand as the children in them, and one more.
FlexJustify AlsJustify(FlexAlignContent art) {
    switch (art) {
    case FlexAlignContent::Center:
        return FlexJustify::Center;
    case FlexAlignContent::End:
        return FlexJustify::End;
    case FlexAlignContent::SpaceBetween:
        return FlexJustify::SpaceBetween;
    case FlexAlignContent::SpaceAround:
        return FlexJustify::SpaceAround;
    case FlexAlignContent::SpaceEvenly:
        return FlexJustify::SpaceEvenly;
    // Start, and Stretch, which ArrangeOverride deals with before it asks here.
    default:
        return FlexJustify::Start;
    }
}

} // namespace

Size FlexLayout::ArrangeOverride(Size endgueltig) {
    // Also keeps the division by the number of lines below from meeting zero.
    if (zeilen_.empty())
        return endgueltig;
    const Laengen platz = Richtung(Waagrecht()).Teile(endgueltig);
    double frei = platz.Quer;
    for (const Zeile& zeile : zeilen_)
        frei -= zeile.Dicke;
    frei = std::max(0.0, frei);

    const bool einzeilig = Wrap() == FlexWrap::NoWrap;
    Abstand abstand;
    double zuwachs = 0;
    if (!einzeilig && AlignContent() == FlexAlignContent::Stretch)
        zuwachs = frei / double(zeilen_.size());
    else if (!einzeilig)
        abstand = Verteilt(AlsJustify(AlignContent()), frei, zeilen_.size());

    double quer = abstand.Anfang;
    for (size_t i = 0; i < zeilen_.size(); i++) {
        // A copy, so that the measured thickness in zeilen_ stays as it was and a second arrange
        // without a measure doesn't thicken the lines again.
        Zeile zeile = zeilen_[Wrap() == FlexWrap::Reverse ? zeilen_.size() - 1 - i : i];
        zeile.Dicke = einzeilig ? platz.Quer : zeile.Dicke + zuwachs;
        OrdneZeile(zeile, platz, quer);
        quer = Endliche(quer + zeile.Dicke + abstand.Zwischen);
    }
    // Over a copy, since a child may have the panel measured again, which replaces teile_ during
    // the loop.
    for (const Teil& teil : std::vector(teile_))
        teil.Kind->Arrange(teil.Platz);
    return endgueltig;
}

void FlexLayout::OrdneZeile(const Zeile& zeile, Laengen endgueltig, double quer) {
    const Richtung richtung(Waagrecht());
    const bool vomEnde =
        Direction() == FlexDirection::RowReverse || Direction() == FlexDirection::ColumnReverse;
    // Must come before the loop, as Verteile also writes the Laenge that each child gets there. A
    // line that is too long has 0 free and so begins at its start whatever JustifyContent says.
    const double frei = std::max(0.0, endgueltig.Entlang - Verteile(zeile, endgueltig.Entlang));
    const Abstand abstand = Verteilt(JustifyContent(), frei, zeile.Ende - zeile.Anfang);
    double stelle = abstand.Anfang;
    for (size_t i = zeile.Anfang; i < zeile.Ende; i++) {
        Teil& teil = teile_[i];
        const FlexAlignSelf eigene = GetAlignSelf(*teil.Kind);
        // FlexAlignSelf is FlexAlignItems moved up by one to make room for Auto: Center is 2 here
        // and 1 there. Both enums must keep the same order.
        const auto ausrichtung =
            eigene == FlexAlignSelf::Auto ? AlignItems() : FlexAlignItems(uint8_t(eigene) - 1);
        const double dicke =
            ausrichtung == FlexAlignItems::Stretch ? zeile.Dicke : std::min(zeile.Dicke, teil.Quer);
        const double versatz = ausrichtung == FlexAlignItems::Center ? (zeile.Dicke - dicke) / 2
                               : ausrichtung == FlexAlignItems::End  ? zeile.Dicke - dicke
                                                                     : 0;
        // From the end, the place is mirrored within the length: in 200, a first child of 50
        // stands at 150.
        teil.Platz =
            richtung.Flaeche({vomEnde ? endgueltig.Entlang - stelle - teil.Laenge : stelle, quer + versatz},
                             {teil.Laenge, dicke});
        stelle = Endliche(stelle + abstand.Zwischen + teil.Laenge);
    }
}

} // namespace Tervan::UI::Layout
