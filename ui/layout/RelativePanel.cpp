/*
 * Places children by their relations, treating both axes with the same code. Measuring goes
 * through Sammle, which turns the properties into numbered relations, Ordne, which sorts the
 * children so that targets come first and breaks circles, Loese, which measures and places them in
 * that order, and Noetig, which works out the wanted size. Arranging runs Loese again with the
 * final size and the relations, order and wishes kept from the last measure. Betrieb marks a
 * running pass, and findings are reported once an arrange is through.
 */
#include "ui/layout/RelativePanel.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Layout {

// A changed relation asks for a new measure, not just an arrange, because order and wanted size
// are worked out only there.
#define BEZUG(Name)                                                                                          \
    TERVAN_DEFINIERE(RelativePanel, Name##Property, .Changed = &Panel::ElternNeuMessen<RelativePanel>,       \
                     .Attached = true)
BEZUG(LeftOf);
BEZUG(RightOf);
BEZUG(Above);
BEZUG(Below);
BEZUG(AlignLeftWith);
BEZUG(AlignRightWith);
BEZUG(AlignTopWith);
BEZUG(AlignBottomWith);
BEZUG(AlignHorizontalCenterWith);
BEZUG(AlignVerticalCenterWith);
BEZUG(AlignLeftWithPanel);
BEZUG(AlignRightWithPanel);
BEZUG(AlignTopWithPanel);
BEZUG(AlignBottomWithPanel);
BEZUG(AlignHorizontalCenterWithPanel);
BEZUG(AlignVerticalCenterWithPanel);

namespace {

// Children past this number get no Satz: they are measured without bounds, lie at 0, 0 and cannot
// be the target of a relation.
constexpr size_t MaxKinder = 10'000;

// Keeps sums of huge lengths finite. Infinities could cancel out to NaN, which Anker reads as not
// pinned.
double Beschraenkt(double wert) { return Begrenze(wert, -GroessteLaenge, GroessteLaenge); }

} // namespace

// Relations ---------------------------------------------------------------------------------

/// What children say along one axis.
struct RelativePanel::Eigenschaften {
    // The properties of one axis under common names, so that Waehle needs no case for each axis.
    // Hinter and Vor stand beside a sibling, the Wie properties align with one.
    const TervanProperty<Schwach<UIElement>>&Hinter, &Vor, &AnfangWie, &EndeWie, &MitteWie;
    const TervanProperty<bool>&AmAnfang, &AmEnde, &InDerMitte;
};

auto RelativePanel::Satz::operator[](int i) -> Bezug& {
    // Numbers the six relations: 0 to 2 are near edge, far edge and centre along X, 3 to 5 the
    // same along Y. So 4 is the far edge along Y.
    Achse& achse = i < 3 ? X : Y;
    return i % 3 == 0 ? achse.Nah : i % 3 == 1 ? achse.Fern : achse.Mitte;
}

void RelativePanel::Sammle(const Kinderfolge<UIElement>& kinder) {
    static constexpr Eigenschaften waagrecht{RightOfProperty,
                                             LeftOfProperty,
                                             AlignLeftWithProperty,
                                             AlignRightWithProperty,
                                             AlignHorizontalCenterWithProperty,
                                             AlignLeftWithPanelProperty,
                                             AlignRightWithPanelProperty,
                                             AlignHorizontalCenterWithPanelProperty};
    static constexpr Eigenschaften senkrecht{BelowProperty,
                                             AboveProperty,
                                             AlignTopWithProperty,
                                             AlignBottomWithProperty,
                                             AlignVerticalCenterWithProperty,
                                             AlignTopWithPanelProperty,
                                             AlignBottomWithPanelProperty,
                                             AlignVerticalCenterWithPanelProperty};
    kinder_.clear();
    for (UIElement& kind : kinder)
        kinder_.push_back(&kind);
    zuViele_ = kinder_.size() > MaxKinder;
    // Forgets the report once the number is back within the limit, so that a later excess is
    // reported again.
    zuVieleGemeldet_ &= zuViele_;

    const size_t anzahl = std::min(kinder_.size(), MaxKinder);
    std::unordered_map<const UIElement*, int32_t> nummern;
    for (size_t i = 0; i < anzahl; i++)
        nummern.emplace(kinder_[i], int32_t(i));
    auto nummer = [&](const Schwach<UIElement>& ziel) {
        // A target that is null, gone, in another panel or past the limit is not in the map and
        // becomes Keiner.
        const auto gefunden = nummern.find(ziel.Hole().get());
        return gefunden != nummern.end() ? gefunden->second : Bezug::Keiner;
    };
    // Fresh entries also set every Stand back to Neu, which Ordne relies on.
    saetze_.assign(anzahl, {});
    for (size_t i = 0; i < anzahl; i++) {
        Waehle(saetze_[i].X, *kinder_[i], waagrecht, nummer);
        Waehle(saetze_[i].Y, *kinder_[i], senkrecht, nummer);
    }
}

template <typename F>
void RelativePanel::Waehle(Achse& achse, const UIElement& kind, const Eigenschaften& e, F&& nummer) {
    // Turns one axis into at most three pins. For either edge, the panel goes before a sibling to
    // align with, and that before a sibling to stand beside.
    const int32_t hinter = nummer(kind.GetValue(e.Hinter)), vor = nummer(kind.GetValue(e.Vor));
    const int32_t anfang = kind.GetValue(e.AmAnfang) ? Bezug::Panel : nummer(kind.GetValue(e.AnfangWie));
    const int32_t ende = kind.GetValue(e.AmEnde) ? Bezug::Panel : nummer(kind.GetValue(e.EndeWie));
    const int32_t mitte = nummer(kind.GetValue(e.MitteWie));
    // Centring on a sibling switches off standing beside one: with RightOf and
    // AlignHorizontalCenterWith both set, Nah stays empty and only Mitte is pinned.
    const bool daneben = mitte == Bezug::Keiner;

    achse.Nah = anfang != Bezug::Keiner ? Bezug{anfang} : daneben ? Bezug{hinter, true} : Bezug{};
    achse.Fern = ende != Bezug::Keiner ? Bezug{ende} : daneben ? Bezug{vor, true} : Bezug{};
    // One aligned edge is enough to settle the place, so no centre is kept beside it.
    if (anfang != Bezug::Keiner || ende != Bezug::Keiner)
        return;
    if (!daneben)
        achse.Mitte = {mitte};
    else if (kind.GetValue(e.InDerMitte) && hinter == Bezug::Keiner && vor == Bezug::Keiner)
        achse.Mitte = {Bezug::Panel};
}

// Order -------------------------------------------------------------------------------------

void RelativePanel::Ordne() {
    reihenfolge_.clear();
    kreis_ = 0;
    // A visit also finishes the children it reaches, so many are no longer Neu when their turn
    // comes.
    for (size_t i = 0; i < saetze_.size(); i++)
        if (saetze_[i].Stand == Satz::Neu)
            Besuche(int32_t(i));
    // Without a circle the last reported one is forgotten, and the same circle is reported anew if
    // it returns.
    if (kreis_ != 0)
        kreis_ |= 1;
    else
        gemeldeterKreis_ = 0;
}

/// Goes from child to child along the relations, without recursion: chains may be as long as the panel has
/// children.
void RelativePanel::Besuche(int32_t wurzel) {
    auto betritt = [&](int32_t kind) {
        saetze_[kind].Stand = Satz::AufDemWeg;
        weg_.push_back({kind, 0});
    };
    betritt(wurzel);
    while (!weg_.empty()) {
        // These refer into weg_, and betritt may move its storage. The counter is therefore
        // advanced before the call, and neither name is used after it.
        auto& [kind, naechster] = weg_.back();
        Satz& satz = saetze_[kind];
        // All six relations are followed, so every target is already in the list. If a stands
        // right of b, the visit to a enters b first and the order becomes b, a.
        if (naechster == 6) {
            satz.Stand = Satz::Fertig;
            reihenfolge_.push_back(kind);
            weg_.pop_back();
            continue;
        }
        const Bezug bezug = satz[naechster++];
        if (!bezug.IstKind())
            continue;
        if (saetze_[bezug.Ziel].Stand == Satz::Neu)
            betritt(bezug.Ziel);
        else if (saetze_[bezug.Ziel].Stand == Satz::AufDemWeg)
            LoeseKreis(bezug.Ziel);
    }
}

/// The way leads back to a child on it: from there on, all lose their relations to other children.
void RelativePanel::LoeseKreis(int32_t anfang) {
    // The search backwards must end, since a child that is AufDemWeg has an entry in weg_. A child
    // that refers to itself is a circle of one.
    auto schritt = weg_.end();
    do
        --schritt;
    while (schritt->Kind != anfang);
    for (; schritt != weg_.end(); ++schritt) {
        // Relations on both axes go, even if only one of them closed the circle; pins to the panel
        // stay.
        for (int i = 0; i < 6; i++)
            if (Bezug& bezug = saetze_[schritt->Kind][i]; bezug.IstKind())
                bezug = {};
        // Folds the members into one number. The 1 keeps a single hash code of zero from looking
        // like no circle.
        kreis_ = kreis_ * 1'000'003 + kinder_[schritt->Kind]->GetHashCode() + 1;
    }
}

// Places ------------------------------------------------------------------------------------

auto RelativePanel::AnkerVon(const Achse& achse, Achse Satz::*richtung, double panel) const -> Anker {
    // An unbounded panel counts as 0 here: infinity times 0 would be NaN, and the pin would be
    // lost.
    if (!std::isfinite(panel))
        panel = 0;
    auto ort = [&](const Bezug& bezug, double anteil) {
        if (bezug.Ziel == Bezug::Keiner)
            return Unbestimmt;
        if (bezug.Ziel == Bezug::Panel)
            return panel * anteil;
        const Achse& ziel = saetze_[bezug.Ziel].*richtung;
        // The target has its place already, thanks to the order. For RightOf, the share 0 is
        // turned into 1: a target at 0 with length 50 gives 0 + 50 * 1 = 50.
        return Beschraenkt(ziel.Stelle + ziel.Laenge * (bezug.Gegenueber ? 1 - anteil : anteil));
    };
    return {ort(achse.Nah, 0), ort(achse.Fern, 1), ort(achse.Mitte, 0.5)};
}

/// The room for the child.
double RelativePanel::Anker::Rest(double panel) const {
    if (!std::isfinite(panel))
        return Unendlich;
    const bool nah = !std::isnan(Nah), fern = !std::isnan(Fern);
    // A missing edge is replaced by the panel's border: pinned at 50 in a panel of 300, the child
    // has 250. Edges that cross leave 0.
    if (nah || fern)
        return std::max(0.0, (fern ? Fern : panel) - (nah ? Nah : 0));
    // A centred child grows to both sides, so the nearer border decides: a centre at 25 in 300
    // gives 2 * 25 = 50.
    return std::isnan(Mitte) ? panel : std::max(0.0, 2 * std::min(Mitte, panel - Mitte));
}

void RelativePanel::Loese(Size panel, bool messen) {
    for (const int32_t i : reihenfolge_) {
        Satz& satz = saetze_[i];
        const Anker x = AnkerVon(satz.X, &Satz::X, panel.Width), y = AnkerVon(satz.Y, &Satz::Y, panel.Height);
        // Arranging skips this and works with the stored wishes, so each child is measured once in
        // a measure pass and not again afterwards.
        if (messen) {
            kinder_[i]->Measure({x.Rest(panel.Width), y.Rest(panel.Height)});
            satz.X.Wunsch = kinder_[i]->DesiredSize().Width;
            satz.Y.Wunsch = kinder_[i]->DesiredSize().Height;
        }
        Lege(satz.X, x, panel.Width, messen);
        Lege(satz.Y, y, panel.Height, messen);
    }
}

void RelativePanel::Lege(Achse& achse, const Anker& anker, double panel, bool messen) {
    achse.Laenge = std::min(anker.Rest(panel), achse.Wunsch);
    const bool nah = !std::isnan(anker.Nah), fern = !std::isnan(anker.Fern);
    // Two pinned edges set the length whatever the wish. While measuring without bounds the
    // panel's far edge counts as 0, which would squash the child, so the wish stands.
    if (nah && fern && (!messen || std::isfinite(panel)))
        achse.Laenge = Beschraenkt(std::max(0.0, anker.Fern - anker.Nah));
    // The near edge goes first, then the far one, then the centre: a child of 30 pinned to the far
    // edge at 300 starts at 270.
    achse.Stelle = Beschraenkt(nah                        ? anker.Nah
                               : fern                     ? anker.Fern - achse.Laenge
                               : !std::isnan(anker.Mitte) ? anker.Mitte - achse.Laenge / 2
                                                          : 0);
}

/// The smallest panel in which all children have room. Each edge is a linear function of the panel's size, so
/// each child sets a few lower bounds.
double RelativePanel::Noetig(Achse Satz::*richtung) {
    // Gives an edge as Faktor * size + Rest, so the panel's far edge is {1, 0}. A sibling's centre
    // is the mean of its two edges.
    auto kante = [&](const Bezug& bezug, double anteil) -> Gerade {
        if (bezug.Ziel == Bezug::Panel)
            return {anteil, 0};
        const Achse& ziel = saetze_[bezug.Ziel].*richtung;
        if (anteil == 0.5)
            return {(ziel.Anfang.Faktor + ziel.Ende.Faktor) / 2, (ziel.Anfang.Rest + ziel.Ende.Rest) / 2};
        // An aligned near edge takes the target's near edge; with Gegenueber it is the other one,
        // so RightOf yields Ende.
        return (anteil == 0) != bezug.Gegenueber ? ziel.Anfang : ziel.Ende;
    };
    double noetig = 0;
    for (const int32_t i : reihenfolge_) {
        Achse& a = saetze_[i].*richtung;
        const bool nah = a.Nah.Ziel != Bezug::Keiner, fern = a.Fern.Ziel != Bezug::Keiner;
        if (nah || fern) {
            // If just one edge is pinned, both lines start there and the free one is then moved by
            // the wish.
            a.Anfang = kante(nah ? a.Nah : a.Fern, nah ? 0 : 1);
            a.Ende = kante(fern ? a.Fern : a.Nah, fern ? 1 : 0);
            if (!nah)
                a.Anfang.Rest -= a.Wunsch;
            if (!fern)
                a.Ende.Rest += a.Wunsch;
        } else if (a.Mitte.Ziel != Bezug::Keiner) {
            a.Anfang = a.Ende = kante(a.Mitte, 0.5);
            a.Anfang.Rest -= a.Wunsch / 2;
            a.Ende.Rest += a.Wunsch / 2;
        } else {
            a.Anfang = {};
            a.Ende = {0, a.Wunsch};
        }
        // The near edge must not fall below 0. A child of 30 at the far edge has {1, -30} and
        // needs 30. With a factor of 0 no panel size would help.
        if (a.Anfang.Faktor > 0)
            noetig = Max(noetig, -a.Anfang.Rest / a.Anfang.Faktor);
        // The far edge must stay inside the panel: a centred child of 100 ends at {0.5, 50} and
        // needs 50 / 0.5 = 100.
        if (a.Ende.Faktor < 1)
            noetig = Max(noetig, a.Ende.Rest / (1 - a.Ende.Faktor));
        // Between two pinned edges the wish must fit: right of a sibling that ends at 50 and
        // aligned with the panel's far edge, a child of 30 needs (30 + 50 - 0) / (1 - 0) = 80.
        if (nah && fern && a.Anfang.Faktor < a.Ende.Faktor)
            noetig =
                Max(noetig, (a.Wunsch + a.Anfang.Rest - a.Ende.Rest) / (a.Ende.Faktor - a.Anfang.Faktor));
    }
    return Endliche(noetig);
}

// Layout ------------------------------------------------------------------------------------

/// While a pass runs, a child's layout that comes back to the panel finds it busy.
class RelativePanel::Betrieb {
public:
    explicit Betrieb(RelativePanel& panel) : panel_(panel) { panel_.imGang_ = true; }
    // Also runs when a child throws, so the panel does not stay busy. The relations and their
    // order are left for the arrange.
    ~Betrieb() {
        panel_.imGang_ = false;
        panel_.kinder_.clear();
        panel_.weg_.clear();
    }

private:
    RelativePanel& panel_;
};

Size RelativePanel::MeasureOverride(Size verfuegbar) {
    // A nested pass would rewrite the lists that the outer one is walking through.
    if (imGang_)
        return {};
    // Declared before betrieb and so destroyed after it, when the bare pointers taken from it are
    // already cleared.
    const auto kinder = Kinder<UIElement>();
    Betrieb betrieb(*this);
    Sammle(kinder);
    Ordne();
    Loese(verfuegbar, true);
    for (size_t i = saetze_.size(); i < kinder_.size(); i++)
        kinder_[i]->Measure({Unendlich, Unendlich});
    // Needs the wishes that Loese has stored. Children past the limit do not count towards the
    // size.
    return {Noetig(&Satz::X), Noetig(&Satz::Y)};
}

Size RelativePanel::ArrangeOverride(Size endgueltig) {
    if (imGang_)
        return endgueltig;
    {
        const auto kinder = Kinder<UIElement>();
        Betrieb betrieb(*this);
        for (UIElement& kind : kinder)
            kinder_.push_back(&kind);
        // The stored relations and order speak of children by number. If the count has changed
        // since the measure, the numbers no longer fit, and all children go to 0, 0 with their
        // wanted size.
        const bool gelten = std::min(kinder_.size(), MaxKinder) == saetze_.size();
        if (gelten)
            Loese(endgueltig, false);
        for (size_t i = 0; i < kinder_.size(); i++)
            if (gelten && i < saetze_.size()) {
                const auto& [x, y, stand] = saetze_[i];
                kinder_[i]->Arrange({x.Stelle, y.Stelle, x.Laenge, y.Laenge});
            } else
                kinder_[i]->Arrange(
                    {0, 0, kinder_[i]->DesiredSize().Width, kinder_[i]->DesiredSize().Height});
    }
    // Comes after the block, when betrieb has ended, so a layout set off by a report does not find
    // the panel busy.
    MeldeBefunde();
    return endgueltig;
}

void RelativePanel::MeldeBefunde() {
    auto melde = [](std::u16string befund) {
        // The exception is handed over and not thrown, so layout goes on.
        Anwendung::Melde(std::make_exception_ptr(InvalidOperationException(std::move(befund))));
    };
    // Remembers the current circle and reports it only if it differs from the one before.
    if (kreis_ != 0 && std::exchange(gemeldeterKreis_, kreis_) != kreis_)
        melde(u"Die Bezüge im RelativePanel bilden einen Kreis; die Kinder im Kreis werden ohne Bezüge zu "
              u"Geschwistern angeordnet.");
    if (zuViele_ && !std::exchange(zuVieleGemeldet_, true))
        melde(Verbinde(u"Das RelativePanel hat mehr als ", MaxKinder,
                       u" Kinder; die weiteren liegen ohne Bezüge links oben."));
}

} // namespace Tervan::UI::Layout
