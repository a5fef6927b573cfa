/*
 * Drives a small grid of fruit through header clicks, keys, filters and groups, and compares the
 * rows shown and selected with lists of names. The source order is Birne, Äpfel, Quitte,
 * Apfelsine, to which some tests add a row. Two sources of their own cover what a plain list
 * can't: one whose changes are reported by hand from another thread, and one that brings its rows
 * only after they were asked for.
 */
#include "ui/controls/tabelle/Tabellenprobe.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/themes/Fluent.h"

#include <thread>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

class Ansicht : public Tabellenprobe {
protected:
    Zeilenansicht& ansicht = grid->Ansicht;
    // Names come in the order shown, each followed by a space, so expected texts end in one and an
    // empty text means no selection. The ranges are half-open.
    std::u16string Gewaehlte() {
        std::u16string namen;
        for (const auto& [von, bis] : grid->Auswahl.Bereiche())
            for (int32_t i = von; i < bis; i++)
                namen += Als<Obst>(grid->ZeileBei(i))->Name + u" ";
        return namen;
    }
};

TEST_F(Ansicht, GewaehltBleibtWasGewaehltWar) {
    // Picks Birne and Äpfel, rows 0 and 1 of the source. Sorted by price they stand at 2 and 1, so
    // keeping the row numbers would select the wrong fruit.
    grid->Auswahl.Fuege(0, 2);
    ansicht.KopfGeklickt(*preis, false);
    EXPECT_EQ(Gezeigte(), u"Apfelsine Äpfel Birne Quitte");
    EXPECT_EQ(Gewaehlte(), u"Äpfel Birne ");
    Lege(u"Dattel", 9, 0.1);
    EXPECT_EQ(Gewaehlte(), u"Äpfel Birne ");
    name->SetFilterText(u"e");
    // Äpfel is filtered out here and leaves the selection, while Birne stays in it.
    name->SetFilterText(u"birne");
    EXPECT_EQ(Gewaehlte(), u"Birne ");
    grid->SetItemsSource(Neu<ObservableCollection>());
    EXPECT_FALSE(preis->SortDirection());
}

TEST_F(Ansicht, ZellenDuerfenBeimSortierenDieListeWechseln) {
    bool wechselt = false;
    name->SetBinding(Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Obst, std::u16string>(u"",
                                                          [&](Obst& obst) {
                                                              // Runs in the middle of the sort, when the cells are
                                                              // read for comparison. The exchange makes the switch
                                                              // happen once, and the flag is set after the
                                                              // binding, so that setting it up doesn't trigger it.
                                                              if (std::exchange(wechselt, false))
                                                                  grid->SetItemsSource(nullptr);
                                                              return obst.Name;
                                                          }),
        false));
    wechselt = true;
    ansicht.KopfGeklickt(*name, false);
    // Ordne finds another source bound than the one it started with and drops the view it has just
    // sorted. The arrow that was set before the sort must be gone as well.
    EXPECT_EQ(grid->ZaehleZeilen(), 0);
    EXPECT_FALSE(name->SortDirection());
}

/// Doesn't tell of its changes.
class StilleListe final : public IList {
    TERVAN_KLASSE(StilleListe, IList, u"Test")
public:
    int32_t Count() const override { return int32_t(Elemente.size()); }
    Ref<Objekt> Item(int32_t i) const override { return Elemente.at(size_t(i)); }
    // Open to the test, which changes it directly and then reports each change through the source.
    std::vector<Ref<Objekt>> Elemente;
};

TEST_F(Ansicht, WasAndereThreadsMeldenKommtVorDerNaechstenTaste) {
    auto still = Neu<StilleListe>();
    for (int i = 0; i < 4; i++)
        still->Elemente.push_back(liste->Item(i));
    const auto quelle = Neu<Listenquelle>(still);
    grid->SetDatenquelle(quelle);
    ansicht.KopfGeklickt(*name, false);
    // By name the rows are Äpfel, Apfelsine, Birne, Quitte, so row 1 is Apfelsine.
    Gehe(1, name);
    EXPECT_EQ(Gewaehlte(), u"Apfelsine ");
    // The thread is joined before the key is pressed, so both messages are there by then and the
    // list is not touched from two sides. Each one counts from the list as the removal before left
    // it, hence index 0 twice.
    std::thread([&] {
        still->Elemente.erase(still->Elemente.begin()); // Birne
        quelle->Geaendert({ZeilenAenderungsArt::Entfernt, 0, 1});
        still->Elemente.erase(still->Elemente.begin()); // Äpfel
        quelle->Geaendert({ZeilenAenderungsArt::Entfernt, 0, 1});
    }).join();
    // With both removals processed first, Down leads from Apfelsine to Quitte. Had the key come
    // first, it would have gone to Birne.
    fenster->Taste(Key::Down);
    EXPECT_EQ(Gezeigte(), u"Apfelsine Quitte");
    EXPECT_EQ(Gewaehlte(), u"Quitte ");
}

/// Brings its rows when they are asked for, with the largest numbers first.
class Ferne final : public Zeilenquelle {
    TERVAN_KLASSE(Ferne, Zeilenquelle, u"Test")
public:
    int32_t Anzahl() const override { return int32_t(da_.size()); }
    Zeile Zustand(int32_t i) const override {
        return {da_[size_t(i)] ? ZeilenZustand::Vorhanden : ZeilenZustand::Ausstehend, da_[size_t(i)]};
    }
    // A new request replaces one that has not been served yet.
    void Fordere(int32_t von, int32_t anzahl) override { verlangt_ = {von, von + anzahl}; }
    void Liefere() {
        // Taking the request leaves an empty one behind, so a second call without a new request
        // delivers no rows.
        const auto [von, bis] = std::exchange(verlangt_, {});
        for (int32_t i = von; i < bis; i++)
            if (auto& zeile = da_[size_t(i)]; !zeile) {
                const auto obst = Neu<Obst>();
                // Row 0 gets 1000 and row 99 gets 901, so sorting upwards reverses the order in
                // which the rows lie in the source.
                obst->Anzahl = 1000 - i;
                zeile = obst;
            }
        MeldeAenderung({ZeilenAenderungsArt::Geladen, von, bis - von});
    }

private:
    std::vector<Ref<Objekt>> da_ = std::vector<Ref<Objekt>>(100);
    std::pair<int32_t, int32_t> verlangt_;
};

TEST_F(Ansicht, LaedtAuchSortiertWasZuSehenIst) {
    const auto quelle = Neu<Ferne>();
    grid->SetDatenquelle(quelle);
    // Alternates frames, in which the grid can ask for rows, with deliveries. A delivery can move
    // other pending rows into sight, which is why one round is not enough.
    auto warte = [&] {
        for (int i = 0; i < 20; i++) {
            fenster->Bilder();
            quelle->Liefere();
        }
        return std::ranges::all_of(grid->Flaeche().Zeilen(),
                                   [](const auto& zeile) { return bool(zeile->Inhalt().Element); });
    };
    EXPECT_TRUE(warte());
    // The first click sorts upwards, the second downwards. Loaded rows must come first both times,
    // as missing ones are put last whatever the direction.
    for (int richtung = 0; richtung < 2; richtung++) {
        ansicht.KopfGeklickt(*anzahl, false);
        EXPECT_TRUE(grid->ZeileBei(0)); // what is there comes first
        Gehe(0, name);
        fenster->Tippe(u"x");
        // Scrolls to 1000 in the first round and to 2000 in the second, so each has to load rows
        // that were out of sight.
        grid->Flaeche().SetOffset({0, 1000. + richtung * 1000});
        EXPECT_TRUE(warte());
    }
}

TEST_F(Ansicht, Gruppiert) {
    Lege(u"Beere", 12, 9);
    ansicht.GroupColumns().Add(anzahl);
    // The counts form the groups Quitte, Birne with Apfelsine, and Äpfel with Beere. Sorting by
    // name afterwards changes the order just inside of these.
    EXPECT_EQ(Gezeigte(), u"Quitte Birne Apfelsine Äpfel Beere");
    ansicht.KopfGeklickt(*name, false);
    EXPECT_EQ(Gezeigte(), u"Quitte Apfelsine Birne Äpfel Beere");
    fenster->BehalteBild(u"tabelle-gruppen");

    Gehe(0, name);
    fenster->Klicke({60, 112}); // the header of the second group
    fenster->Bilder();
    // Rows 1 and 2 are closed now, so Down leads from 0 to 3 and Up back to 0.
    EXPECT_FALSE(ansicht.ZeigtZellen(1) || ansicht.ZeigtZellen(2));
    fenster->Taste(Key::Down);
    EXPECT_EQ(grid->SelectedIndex(), 3);
    fenster->Taste(Key::Up);
    EXPECT_EQ(grid->SelectedIndex(), 0);
    grid->SetHeadersVisibility(DataGridHeadersVisibility::All);
    grid->SetShowRowNumbers(true);
    fenster->BehalteBild(u"tabelle-gruppe-zu");
    grid->SetTheme(&Themes::Fluent::Dunkel());
    fenster->BehalteBild(u"tabelle-gruppe-zu-dunkel");

    // The sort by name outlives the groups and now orders all rows. Once its column is removed
    // too, the order of the source returns.
    ansicht.GroupColumns().Clear();
    EXPECT_EQ(Gezeigte(), u"Äpfel Apfelsine Beere Birne Quitte");
    grid->Columns().RemoveAt(0); // by which the rows were sorted
    EXPECT_EQ(Gezeigte(), u"Birne Äpfel Quitte Apfelsine Beere");
}

TEST_F(Ansicht, TastenErreichenAlleGruppen) {
    using enum Eingabe::ModifierKeys;
    Lege(u"Beere", 12, 9);
    ansicht.GroupColumns().Add(anzahl); // Quitte | Birne Apfelsine | Äpfel Beere
    Gehe(2, name);
    auto nach = [&](Key taste, Eingabe::ModifierKeys dazu) {
        fenster->Taste(taste, dazu);
        fenster->Bilder();
        return std::pair(grid->CurrentCell().Zeile, Gewaehlte());
    };
    using P = std::pair<int32_t, std::u16string>;
    // Collapsing from row 2 moves the current cell to row 1, which carries the header, and leaves
    // nothing selected.
    EXPECT_EQ(nach(Key::Left, Alt), P(1, u""));
    EXPECT_NE(fenster->Vorgelesen().find(R"-(
    Tabellenzeile "Birne" [Auswaehlen]
      Schaltflaeche "Anzahl: 3 (2)" [Aufklappen]
    Tabellenzeile "Äpfel" [Auswaehlen]
      Schaltflaeche "Anzahl: 12 (2)" Aufgeklappt [Zuklappen]
      Tabellenzelle)-"),
              std::string::npos)
        << fenster->Vorgelesen();
    fenster->BehalteBild(u"tabelle-gruppe-aktuell");
    fenster->Klicke({60, 112}, Eingabe::ZeigerTasten::Rechts);
    // Neither typing nor Delete may reach the rows behind the collapsed header, so all five must
    // still be there.
    fenster->Tippe(u"x"); // where nobody would see it
    fenster->Taste(Key::Delete);
    EXPECT_EQ(Gezeigte(), u"Quitte Birne Apfelsine Äpfel Beere");
    EXPECT_EQ(nach(Key::Tab, Shift), P(0, u"Quitte "));
    // From the first group there is no way further back, so the current row stays.
    EXPECT_EQ(nach(Key::Up, Alt), P(0, u"Quitte "));
    EXPECT_EQ(nach(Key::Tab, None), P(3, u"Äpfel "));
    // From row 3 the way back looks at row 2, which lies in the collapsed group, and ends at that
    // group's first row, 1.
    EXPECT_EQ(nach(Key::Up, Alt), P(1, u""));
    EXPECT_EQ(nach(Key::Space, None), P(1, u"Birne "));
    EXPECT_EQ(nach(Key::Left, Alt), P(1, u""));
    EXPECT_EQ(nach(Key::Right, Alt), P(1, u"Birne "));
    EXPECT_EQ(nach(Key::Down, Alt), P(3, u"Äpfel "));
    // The last group ends where the rows end, so the second step stays at 3.
    EXPECT_EQ(nach(Key::Down, Alt), P(3, u"Äpfel "));

    Gehe(1, preis);
    fenster->Tippe(u"teuer"); // can't be taken over
    // The text is no price and the edit can't be finished, so SchalteGruppe returns before it
    // collapses anything.
    ansicht.SchalteGruppe(0, 1);
    EXPECT_TRUE(ansicht.ZeigtZellen(1) && grid->Bearbeitung.IstOffen());
}

TEST_F(Ansicht, HandlerEntscheidenUeberDasSortieren) {
    // Registered once and then exchanged through this variable, which the registered function
    // refers to.
    std::function<void(DataGridSortingEventArgs&)> handler = [](auto& e) { e.Handled = true; };
    Bei(DataGrid::SortingEvent, [&](DataGridSortingEventArgs& e) { handler(e); });
    auto klicke = [&] {
        ansicht.KopfGeklickt(*name, false);
        fenster->Bilder();
        return name->SortDirection().has_value();
    };
    EXPECT_FALSE(klicke());
    // The event leaves the column without a grid, so the check after RaiseEvent must stop the
    // sort. The next case does the same with the source.
    handler = [&](auto&) { grid->Columns().RemoveAt(0); };
    EXPECT_FALSE(klicke());
    grid->Columns().Insert(0, name);
    handler = [&](auto&) { grid->SetItemsSource(nullptr); };
    EXPECT_FALSE(klicke());
    grid->SetItemsSource(liste);
    handler = [&](auto&) {};
    Gehe(0, anzahl);
    fenster->Tippe(u"viele"); // can't be taken over
    EXPECT_FALSE(klicke());
    // Escape drops the edit that blocked the sort, and the same click then goes through.
    fenster->Taste(Key::Escape);
    EXPECT_TRUE(klicke());
}

} // namespace
} // namespace Tervan::UI::Controls
