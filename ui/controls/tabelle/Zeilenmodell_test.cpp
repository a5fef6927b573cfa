/*
 * Runs random list changes and user actions on the grid and, after each, works out from the list
 * alone what the grid should show. Schritt does the same to the grid and to the small model:
 * mindestens_ for the filter, gewaehlte_ for the selection. Vergleiche then filters and sorts all
 * fruits anew and compares count, order and selection row by row. A failure names seed, step and
 * action through spur_.
 */
#include "ui/controls/tabelle/Tabellenprobe.h"

#include <random>
#include <set>

namespace Tervan::UI::Controls {
namespace {

/// The user sorts, filters, groups and selects while the list changes. A plain model does the same: it sorts
/// all rows anew after each step, and knows the selected ones by name.
class Zeilenmodell : public Tabellenprobe {
protected:
    void Laufe(uint32_t saat, int schritte) {
        zufall_.seed(saat);
        // Only list and selection start afresh. Filter, sorting and groups carry over from the
        // seed before, as do mindestens_ and sortierte_, so a later seed run alone may behave
        // differently.
        liste->Clear();
        gewaehlte_.clear();
        for (int i = 0; i < schritte && !HasFailure(); i++) {
            spur_ = "seed " + std::to_string(saat) + ", step " + std::to_string(i) + ", action ";
            Schritt();
            Vergleiche();
        }
    }

private:
    // With nothing to choose from it gives 0 instead of dividing by zero; callers must check for
    // rows before they use that as an index.
    int Wuerfle(int seiten) { return int(zufall_() % unsigned(std::max(seiten, 1))); }
    Ref<DataGridTextColumn> EineSpalte() { return std::array{name, anzahl, preis}[size_t(Wuerfle(3))]; }
    int EineZeile() { return Wuerfle(grid->ZaehleZeilen()); }
    Ref<Obst> Neues() {
        auto obst = Neu<Obst>();
        // Few different values, so that many rows compare equal and the order among equals is
        // tested too.
        obst->Name = std::u16string(1, char16_t(u'a' + Wuerfle(4)));
        obst->Anzahl = Wuerfle(4);
        obst->Preis = Wuerfle(3);
        return obst;
    }

    void Schritt() {
        const int was = Wuerfle(15), zahl = liste->Count(), eine = Wuerfle(zahl);
        spur_ += std::to_string(was);
        switch (was) {
        case 0:
        case 1:
            return liste->Insert(Wuerfle(zahl + 1), Neues());
        case 2:
            return liste->Add(Neues()), void();
        case 3:
        case 4:
            return zahl ? Entferne(eine) : void();
        case 5:
            if (zahl)
                Ersetze(eine, Neues());
            return;
        case 6:
            if (zahl) { // its values are others, and the list tells of that
                // Replacing the fruit by itself sends the notice. It stays in gewaehlte_, so the
                // grid must keep it selected, unlike in Ersetze, where another fruit takes the
                // place.
                Im(eine).Anzahl = Wuerfle(4);
                liste->Replace(eine, liste->Item(eine));
            }
            return;
        case 7:
        case 8:
            return zahl ? liste->Move(eine, Wuerfle(zahl)) : void();
        case 9:
            return grid->Ansicht.KopfGeklickt(*EineSpalte(), Wuerfle(2));
        case 10:
            // Gives -1, 0 or 1. No Anzahl is below 0, so -1 lets all pass and stands for no
            // filter; 1 becomes >1 and keeps 2 and 3.
            mindestens_ = Wuerfle(3) - 1;
            return anzahl->SetFilterText(mindestens_ < 0 ? u"" : u">" + WertText(mindestens_));
        case 11:
            return Gruppiere();
        case 12:
            return Waehle();
        case 13:
            // About one step in 300, so many changes pile up between two calls.
            if (Wuerfle(20) == 0)
                fenster->Bilder(2);
            return;
        default:
            if (grid->ZaehleZeilen()) {
                const int zeile = EineZeile();
                grid->FuegeZeileZurAuswahl(zeile);
                gewaehlte_.insert(grid->ZeileBei(zeile).get());
            }
        }
    }
    void Entferne(int index) {
        // Must come first: after RemoveAt the index means another fruit or none.
        gewaehlte_.erase(liste->Item(index).get());
        liste->RemoveAt(index);
    }
    void Ersetze(int index, const Ref<Obst>& neues) {
        gewaehlte_.erase(liste->Item(index).get());
        liste->Replace(index, neues);
    }
    void Gruppiere() {
        auto& gruppen = grid->Ansicht.GroupColumns();
        if (gruppen.Count() || Wuerfle(2))
            gruppen.Clear();
        else
            gruppen.Add(EineSpalte());
    }
    void Waehle() {
        if (!grid->ZaehleZeilen())
            return;
        const int zeile = EineZeile();
        // By way of -1, the second call sets a different index even when this row was the selected
        // one before.
        grid->SetSelectedIndex(-1);
        grid->SetSelectedIndex(zeile);
        gewaehlte_ = {grid->ZeileBei(zeile).get()};
    }

    /// Less than 0, 0 or more, as the grid's columns say.
    int Reihenfolge(const Obst& a, const Obst& b) const {
        auto nach = [&](const Objekt* spalte) {
            auto zeichen = [](auto x, auto y) { return int(x > y) - int(x < y); };
            return spalte == name.get()     ? zeichen(a.Name, b.Name)
                   : spalte == anzahl.get() ? zeichen(a.Anzahl, b.Anzahl)
                                            : zeichen(a.Preis, b.Preis);
        };
        // Group columns decide first and ascending, whatever their arrow says. Only the sort
        // columns after them turn the sign for Descending: a result of 1 becomes -1.
        for (const Ref<Objekt>& spalte : grid->Ansicht.GroupColumns())
            if (const int ergebnis = nach(spalte.get()))
                return ergebnis;
        for (const auto* spalte : sortierte_)
            if (const int ergebnis = nach(spalte))
                return spalte->SortDirection() == ListSortDirection::Descending ? -ergebnis : ergebnis;
        return 0;
    }
    /// Which columns sort is seen by their arrows; those that come last decide last.
    void LiesPfeile() {
        // The order in sortierte_ lasts from step to step. A column that only changes direction
        // keeps its rank; one that lost its arrow goes to the end when it gets one again.
        std::erase_if(sortierte_, [](const auto* spalte) { return !spalte->SortDirection(); });
        for (const auto& spalte : {name, anzahl, preis})
            if (spalte->SortDirection() && std::ranges::find(sortierte_, spalte.get()) == sortierte_.end())
                sortierte_.push_back(spalte.get());
    }

    void Vergleiche() {
        LiesPfeile();
        std::vector<const Obst*> soll;
        for (int32_t i = 0; i < liste->Count(); i++)
            if (const Obst& obst = Im(i); obst.Anzahl > mindestens_)
                soll.push_back(&obst);
        // Stable, because rows that compare equal must stand in the grid as they do in the list.
        std::ranges::stable_sort(soll, [&](auto* a, auto* b) { return Reihenfolge(*a, *b) < 0; });
        std::set<const Objekt*> sichtbare(soll.begin(), soll.end());
        // A row that the filter hides loses its selection for good and comes back unselected.
        std::erase_if(gewaehlte_, [&](auto* obst) { return !sichtbare.contains(obst); });

        // Comes before the loop, so that each index in it exists in the grid. It holds with groups
        // too, which add no rows of their own to the count.
        ASSERT_EQ(grid->ZaehleZeilen(), int32_t(soll.size())) << spur_;
        int32_t gewaehlte = 0;
        for (int32_t i = 0; i < int32_t(soll.size()); i++) {
            ASSERT_EQ(grid->ZeileBei(i).get(), soll[size_t(i)]) << spur_ << ", row " << i;
            ASSERT_EQ(grid->Auswahl.IstAusgewaehlt(i), gewaehlte_.contains(soll[size_t(i)]))
                << spur_ << ", row " << i;
            gewaehlte += gewaehlte_.contains(soll[size_t(i)]);
        }
        // Finds selected rows that the grid counts beyond those it shows.
        ASSERT_EQ(grid->Auswahl.AnzahlGewaehlte(), gewaehlte) << spur_;
    }

    std::mt19937 zufall_;
    std::string spur_;
    int mindestens_ = -1; // what the filter wants more of
    std::vector<DataGridTextColumn*> sortierte_;
    // Known by address, since names repeat.
    std::set<const Objekt*> gewaehlte_;
};

TEST_F(Zeilenmodell, StimmtNachJedemSchritt) {
    for (uint32_t saat = 1; saat <= 10; saat++)
        Laufe(saat, 300);
    // Filled by the base class; no step may cause an unhandled exception.
    EXPECT_TRUE(meldungen.empty());
}

} // namespace
} // namespace Tervan::UI::Controls
