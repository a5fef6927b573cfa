#include "ui/layout/Grid.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Layout {

#define ZELLE(Name, vorgabe, kleinste)                                                                       \
    TERVAN_DEFINIERE(                                                                                        \
        Grid, Name##Property, .DefaultValue = vorgabe, .Changed = &Panel::ElternNeuMessen<Grid>,             \
        .Validate = [](int32_t wert) { return wert >= kleinste; }, .Attached = true)
ZELLE(Row, 0, 0);
ZELLE(Column, 0, 0);
ZELLE(RowSpan, 1, 1);
ZELLE(ColumnSpan, 1, 1);

Spurbereich Grid::SpaltenVon(const UIElement& kind) const {
    return spalten_.Begrenze(GetColumn(kind), GetColumnSpan(kind));
}
Spurbereich Grid::ZeilenVon(const UIElement& kind) const {
    return zeilen_.Begrenze(GetRow(kind), GetRowSpan(kind));
}

// Content makes automatic tracks grow, and shares are what these leave. So children are measured from the
// inside out: first those whose room depends on nobody, then those in shares of one axis, then the rest. Only
// children in an automatic column and a shared row stand in a circle with those in a shared column and an
// automatic row: each needs to know how large the others are. They begin with the most that they can get, and
// only those that don't fit into what is left of it are measured again.
Size Grid::MeasureOverride(Size verfuegbar) {
    Size groesse;
    if (!bewohner_.empty()) { // a child asks for the size of the grid while it is measured itself
        auto spalten = std::exchange(spalten_, {}), zeilen = std::exchange(zeilen_, {});
        auto bewohner = std::exchange(bewohner_, {});
        Endlich([&] { groesse = MeasureOverride(verfuegbar); },
                [&] {
                    spalten_ = std::move(spalten);
                    zeilen_ = std::move(zeilen);
                    bewohner_ = std::move(bewohner);
                });
        return groesse;
    }
    Endlich(
        [&] {
            spalten_.Bereite(ColumnDefinitions, verfuegbar.Width == Unendlich);
            zeilen_.Bereite(RowDefinitions, verfuegbar.Height == Unendlich);
            const auto kinder = Kinder<UIElement>();
            Sammle(kinder);

            Miss(OhneAnteil);
            ErweitereSpalten(OhneAnteil);
            ErweitereZeilen(OhneAnteil);
            if (Hat(HoeheAnteilig)) {
                zeilen_.Verteile(verfuegbar.Height);
                MissAutomatischeSpalten();
                ErweitereSpalten(HoeheAnteilig);
            }
            const int runden = Hat(BreiteAnteilig) && Hat(HoeheAnteilig) ? 2 : 1;
            for (int runde = 0; runde < runden; runde++) {
                spalten_.Verteile(verfuegbar.Width);
                Miss(BreiteAnteilig);
                ErweitereZeilen(BreiteAnteilig);
                zeilen_.Verteile(verfuegbar.Height);
                Miss(HoeheAnteilig);
                ErweitereSpalten(HoeheAnteilig);
            }
            spalten_.Verteile(verfuegbar.Width);
            Miss(BeidesAnteilig);

            ErweitereSpalten(BreiteAnteilig);
            ErweitereSpalten(BeidesAnteilig);
            ErweitereZeilen(HoeheAnteilig);
            ErweitereZeilen(BeidesAnteilig);
            for (const Bewohner& b : bewohner_) {
                if (b.Spalten.Anzahl > 1 && spalten_.HatStern(b.Spalten))
                    spalten_.NotiereWunsch(b.Spalten, b.Kind->DesiredSize().Width);
                if (b.Zeilen.Anzahl > 1 && zeilen_.HatStern(b.Zeilen))
                    zeilen_.NotiereWunsch(b.Zeilen, b.Kind->DesiredSize().Height);
            }
            groesse = {spalten_.SchliesseMessenAb(), zeilen_.SchliesseMessenAb()};
        },
        [&] { bewohner_.clear(); });
    return groesse;
}

void Grid::Sammle(const Kinderfolge<UIElement>& kinder) {
    bewohner_.clear();
    for (UIElement& kind : kinder) {
        const Spurbereich spalten = SpaltenVon(kind), zeilen = ZeilenVon(kind);
        const int gruppe = (spalten_.HatStern(spalten) ? BreiteAnteilig : 0) |
                           (zeilen_.HatStern(zeilen) ? HoeheAnteilig : 0);
        bewohner_.push_back({&kind, spalten, zeilen, Gruppe(gruppe), false});
    }
}

bool Grid::Hat(Gruppe gruppe) const {
    return std::any_of(bewohner_.begin(), bewohner_.end(),
                       [&](const Bewohner& b) { return b.Gruppe == gruppe; });
}

void Grid::Miss(Bewohner& bewohner, Size platz) {
    const Size wunsch = bewohner.Kind->DesiredSize();
    if (bewohner.Gemessen && wunsch.Width <= platz.Width && wunsch.Height <= platz.Height)
        return;
    bewohner.Kind->Measure(platz);
    bewohner.Gemessen = true;
}

void Grid::Miss(Gruppe gruppe) {
    for (Bewohner& b : bewohner_)
        if (b.Gruppe == gruppe)
            Miss(b, {spalten_.Platz(b.Spalten), zeilen_.Platz(b.Zeilen)});
}

void Grid::MissAutomatischeSpalten() {
    for (Bewohner& b : bewohner_)
        if (b.Gruppe == HoeheAnteilig && spalten_.HatAutomatische(b.Spalten))
            Miss(b, {spalten_.Platz(b.Spalten), zeilen_.Platz(b.Zeilen)});
}

void Grid::ErweitereSpalten(Gruppe gruppe) { Erweitere(spalten_, gruppe, &Bewohner::Spalten, &Size::Width); }
void Grid::ErweitereZeilen(Gruppe gruppe) { Erweitere(zeilen_, gruppe, &Bewohner::Zeilen, &Size::Height); }

/// Tracks grow first with the children that they have for themselves, then with those that share them.
void Grid::Erweitere(GridAchse& achse, Gruppe gruppe, Spurbereich Bewohner::*bereich, double Size::*laenge) {
    breitere_.clear();
    for (const Bewohner& b : bewohner_) {
        if (b.Gruppe != gruppe || !b.Gemessen)
            continue;
        if ((b.*bereich).Anzahl == 1)
            achse.Erweitere(b.*bereich, b.Kind->DesiredSize().*laenge);
        else if (!achse.HatStern(b.*bereich))
            breitere_.push_back(&b);
    }
    std::sort(breitere_.begin(), breitere_.end(), [&](const Bewohner* a, const Bewohner* b) {
        return std::pair((a->*bereich).Anzahl, a) < std::pair((b->*bereich).Anzahl, b);
    });
    for (const Bewohner* b : breitere_)
        achse.Erweitere(b->*bereich, b->Kind->DesiredSize().*laenge);
}

Size Grid::ArrangeOverride(Size endgueltig) {
    spalten_.Ordne(endgueltig.Width);
    zeilen_.Ordne(endgueltig.Height);
    spalten_.Schreibe(ColumnDefinitions);
    zeilen_.Schreibe(RowDefinitions);
    const auto kinder = Kinder<UIElement>();
    std::vector<Rect> plaetze; // of all, before one of them has the grid measured again
    for (UIElement& kind : kinder) {
        const Spurbereich spalten = SpaltenVon(kind), zeilen = ZeilenVon(kind);
        plaetze.push_back({spalten_.Offset(spalten.Anfang), zeilen_.Offset(zeilen.Anfang),
                           spalten_.Summe(spalten), zeilen_.Summe(zeilen)});
    }
    auto platz = plaetze.begin();
    for (UIElement& kind : kinder)
        kind.Arrange(*platz++);
    return endgueltig;
}

} // namespace Tervan::UI::Layout
