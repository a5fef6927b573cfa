/*
 * Checks the tree table at three levels: the sequence of rows alone, the grid with its keys and
 * clicks in a window, and the expander column that wraps another column. Expected rows are written
 * as text in which dots stand for depth, so one comparison covers order, nesting and what is open.
 * Two tests drive the tree with random steps from a fixed seed and compare the rows, kept up to
 * date change by change, with rows worked out anew. The window tests share a fixture with a small
 * tree and click at fixed positions.
 */
#include "ui/controls/baumtabelle/TreeDataGrid.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/baeume/Baumprobe.h"
#include "ui/controls/baumtabelle/DataGridExpanderColumn.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/Anwendung.h"
#include "ui/hosts/Probefenster.h"

#include <random>

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

Ref<Baumdaten> Daten() {
    return Neu<BaumdatenVon<Knoten>>([](Knoten& knoten) { return knoten.Kinder; });
}
Ref<Knoten> K(std::u16string name, std::initializer_list<Ref<Knoten>> kinder = {}) {
    return Neu<Knoten>(std::move(name), kinder);
}

/// As "A .B ..C".
std::string Text(const Baumfolge& folge) {
    std::string text;
    for (int32_t i = 0; i < folge.Count(); i++)
        text += (i ? " " : "") + std::string(size_t(folge.An(i).Tiefe), '.') +
                NachUtf8(folge.Item(i)->ToString());
    return text;
}

// Wurzeln is the same collection that the grid is given, so a test changes the roots of the tree
// by changing it. The columns are left to the tests that need a window.
struct Probe {
    Ref<ObservableCollection> Wurzeln = Neu<ObservableCollection>();
    Ref<TreeDataGrid> Grid = Neu<TreeDataGrid>();
    explicit Probe(std::initializer_list<Ref<Knoten>> wurzeln) {
        for (const auto& wurzel : wurzeln)
            Wurzeln->Add(wurzel);
        Grid->SetBaum(Daten());
        Grid->SetRoots(Wurzeln);
    }
    std::string Zeilen() const { return Text(Grid->Folge()); }
};

TEST(TreeDataGrid, FolgtDemBaum) {
    // The same seed gives the same steps in each run, so the step number printed on failure is
    // enough to get there again.
    std::mt19937 zufall(7);
    std::vector<Ref<Knoten>> alle;
    for (int i = 0; i < 12; i++)
        alle.push_back(K(u"k" + ZahlText(i)));
    // Just the first two nodes are roots. The other ten show up only once a random step has hung
    // them below something that is open.
    Probe probe{alle[0], alle[1]};
    // Whoever follows the changes one by one has the same rows.
    Baumfolge::Knotenliste mitgeschrieben{alle[0], alle[1]};
    auto& folge = const_cast<Baumfolge&>(probe.Grid->Folge());
    folge.CollectionChanged += [&](IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
        using enum NotifyCollectionChangedAction;
        // Taken anew for each change, because insert and erase make older iterators of the vector
        // invalid.
        const auto ort = mitgeschrieben.begin();
        // The copy is corrected by index alone, as a listener would do it. A Replace must name the
        // node that already stands there, and any other action, such as a reset of the whole list,
        // fails the test.
        if (e.Action == Add)
            mitgeschrieben.insert(ort + e.NewStartingIndex, e.NewItems.begin(), e.NewItems.end());
        else if (e.Action == Remove)
            mitgeschrieben.erase(ort + e.OldStartingIndex,
                                 ort + e.OldStartingIndex + ptrdiff_t(e.OldItems.size()));
        else if (e.Action == Replace)
            EXPECT_EQ(mitgeschrieben[size_t(e.NewStartingIndex)], e.NewItems[0]);
        else
            ADD_FAILURE();
    };

    // Works out the expected rows straight from the nodes. The path of ancestors is passed by
    // value, so what one child adds to it isn't seen by its siblings, and its length is the number
    // of dots.
    std::function<void(const Ref<Knoten>&, std::vector<Knoten*>, std::string&)> sammle =
        [&](const Ref<Knoten>& knoten, std::vector<Knoten*> pfad, std::string& text) {
            // A node that is its own ancestor gets no row, which ends the recursion in circles:
            // with A below B below A, the rows stop after "A .B". The same node in two separate
            // branches does appear twice.
            if (std::ranges::find(pfad, knoten.get()) != pfad.end())
                return;
            text += (text.empty() ? "" : " ") + std::string(pfad.size(), '.') + NachUtf8(knoten->Name);
            pfad.push_back(knoten.get());
            // Open or closed is asked of the node and not of its place, so a node that stands in
            // several places is expected to be open in all of them.
            if (folge.IstOffen(knoten))
                for (const Ref<Objekt>& kind : *knoten->Kinder)
                    sammle(Als<Knoten>(kind), pfad, text);
        };
    for (int schritt = 0; schritt < 1500; schritt++) {
        const auto knoten = alle[zufall() % alle.size()], anderer = alle[zufall() % alle.size()];
        // Of six equally likely numbers two add a child, one removes one and three toggle.
        switch (zufall() % 6) {
        case 0:
        case 1:
            if (knoten->Kinder->Count() < 3) // also circles, and nodes in several places
                knoten->Kinder->Add(anderer);
            break;
        case 2:
            // An odd remainder removes the first child, an even one the last. With three children,
            // remainder 1 takes index 0, while 0 and 2 take index 2.
            if (knoten->Kinder->Count() > 0)
                knoten->Kinder->RemoveAt(
                    int32_t(zufall()) % knoten->Kinder->Count() & 1 ? 0 : knoten->Kinder->Count() - 1);
            break;
        default:
            probe.Grid->Toggle(knoten);
        }
        std::string erwartet;
        for (const auto& wurzel : {alle[0], alle[1]})
            sammle(wurzel, {}, erwartet);
        ASSERT_EQ(probe.Zeilen(), erwartet) << schritt;
        // Rows that are right aren't enough: the changes that were announced must lead to the same
        // nodes in the same order.
        ASSERT_EQ(mitgeschrieben.size(), size_t(folge.Count()));
        for (int32_t i = 0; i < folge.Count(); i++)
            ASSERT_EQ(mitgeschrieben[size_t(i)], folge.Item(i));
    }
    for (const auto& knoten : alle) // which hold each other
        knoten->Kinder->Clear();
}

TEST(TreeDataGrid, KlapptAufUndZu) {
    auto a = K(u"A", {K(u"B", {K(u"C")}), K(u"D")});
    Probe probe{a, K(u"E")};
    EXPECT_EQ(probe.Zeilen(), "A E");
    probe.Grid->ExpandSubtree(a);
    EXPECT_EQ(probe.Zeilen(), "A .B ..C .D E");
    EXPECT_EQ(probe.Grid->GetLevel(a->Kinder->Item(0)), 1);
    probe.Grid->Collapse(a);
    EXPECT_EQ(probe.Grid->GetLevel(a->Kinder->Item(0)), -1);
    probe.Wurzeln->RemoveAt(1);
    EXPECT_EQ(probe.Zeilen(), "A");
    EXPECT_THROW(probe.Grid->Expand(nullptr), ArgumentNullException);
    EXPECT_EQ(Fehlertext([&] { probe.Grid->ItemsSource()->Add(u"x"); }),
              "NotSupportedException: Die Zeilen eines Baums ändern sich über den Baum.");

    // A chain of 300 nodes with one child each, so the number of rows is the number of levels
    // shown. The expected 257 are the levels 0 to 256; what lies deeper stays away even when
    // everything is expanded.
    Ref<Knoten> tief = K(u"0"), oben = tief;
    for (int i = 1; i < 300; i++)
        oben = K(u"0", {oben});
    Probe schacht{oben};
    schacht.Grid->ExpandSubtree(oben);
    EXPECT_EQ(schacht.Grid->Folge().Count(), 257);
}

TEST(TreeDataGrid, DerBaumDarfSichBeimLesenAendern) {
    auto a = K(u"A", {K(u"1")});
    Probe probe{a, K(u"B")};
    // Reading has side effects here. Each time the children of "1" are asked for, A gets one more
    // child until it has four, so the list changes while the grid is going through it.
    probe.Grid->SetBaum(Neu<BaumdatenVon<Knoten>>([&](Knoten& knoten) {
        if (knoten.Name == u"1" && a->Kinder->Count() < 4)
            a->Kinder->Add(K(ZahlText(a->Kinder->Count() + 1)));
        if (knoten.Name == u"Ende")
            probe.Wurzeln->Clear();
        return knoten.Kinder;
    }));
    probe.Grid->Expand(a);
    EXPECT_EQ(probe.Zeilen(), "A .1 .2 .3 .4 B");
    // Asking "Ende" for its children empties the roots in the middle of this insertion. No row may
    // be left over from the node that was just being added.
    a->Kinder->Add(K(u"Ende"));
    EXPECT_EQ(probe.Zeilen(), "");
}

TEST(TreeDataGrid, MeldetJedenKaputtenKnotenEinmal) {
    auto grid = Neu<TreeDataGrid>();
    auto wurzeln = Neu<ObservableCollection>();
    wurzeln->Add(K(u"A"));
    int gemeldet = 0;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> zaehler = [&](auto&) { gemeldet++; };
    Anwendung::UnhandledException += zaehler;
    // Opening the node fails whenever its children are read. Neither of the two calls below may
    // throw at the caller; together they lead to a single report, and the row of A stays.
    grid->SetBaum(Neu<BaumdatenVon<Knoten>>([](Knoten&) -> Ref<IList> { throw IOException(); }));
    grid->SetRoots(wurzeln);
    grid->Expand(wurzeln->Item(0));
    grid->ExpandSubtree(wurzeln->Item(0));
    // The event is static and the handler refers to a local counter, so it has to go before the
    // test ends.
    Anwendung::UnhandledException -= zaehler;
    EXPECT_EQ(gemeldet, 1);
    EXPECT_EQ(grid->Folge().Count(), 1);
}

class TreeDataGridFenster : public testing::Test {
protected:
    static Ref<DataGridTextColumn> NeueSpalte() {
        auto spalte = Neu<DataGridTextColumn>();
        spalte->SetHeader(Verpacke(u"Name"));
        spalte->SetBinding(Zellbindung::Aus(
            Bindung::BindingPath::Stufe<Knoten, std::u16string>(u"Name", [](Knoten& k) { return k.Name; }),
            false));
        return spalte;
    }
    // The body runs after all members are initialised, although they are declared further down, so
    // column and window can be used here. The first frame gives the rows their places for the
    // clicks.
    TreeDataGridFenster() {
        probe.Grid->Columns().Add(baumspalte);
        fenster->Bild();
    }
    // The order of these members counts: probe is built from a, and fenster from the grid of
    // probe. At the start the rows are Z and A, both closed.
    const Ref<Knoten> a = K(u"A", {K(u"C"), K(u"B", {K(u"X")})});
    Probe probe{K(u"Z"), a};
    const Ref<DataGridExpanderColumn> baumspalte = Neu<DataGridExpanderColumn>(NeueSpalte());
    Hosts::Probefenster fenster{probe.Grid, 300, 220};
};

TEST_F(TreeDataGridFenster, DieAuswahlBleibtBeiIhremKnoten) {
    probe.Grid->ExpandSubtree(a);
    EXPECT_EQ(probe.Zeilen(), "Z A .C .B ..X");
    // Index 3 is B in Z, A, C, B, X. From here on the index may change with every step, but the
    // selected node must not.
    probe.Grid->SetSelectedIndex(3);
    auto gewaehlter = [&] {
        const Ref<Objekt> knoten = probe.Grid->ZeileBei(probe.Grid->SelectedIndex());
        return knoten ? NachUtf8(knoten->ToString()) + " in " + probe.Zeilen() : "-";
    };
    probe.Wurzeln->Insert(0, K(u"D"));
    EXPECT_EQ(gewaehlter(), "B in D Z A .C .B ..X");
    a->Kinder->Insert(0, K(u"E"));
    // The children are E, C, B by now, so moving index 2 to 0 puts B first, and X comes along with
    // it.
    a->Kinder->Move(2, 0);
    EXPECT_EQ(gewaehlter(), "B in D Z A .B ..X .E .C");
    probe.Grid->Ansicht.KopfGeklickt(*baumspalte, false);
    EXPECT_EQ(gewaehlter(), "B in A .B ..X .C .E D Z");
    // The filter hides rows of the grid and not of the tree, so Zeilen() below still lists all of
    // them. Bb goes in as the first root but stands behind A, because the tree is sorted by now.
    baumspalte->SetFilterText(u"b");
    probe.Wurzeln->Insert(0, K(u"Bb"));
    EXPECT_EQ(gewaehlter(), "B in A .B ..X .C .E Bb D Z");
}

TEST_F(TreeDataGridFenster, DieTastaturKlapptUndWandert) {
    fenster->Klicke({60, 80}); // A
    EXPECT_EQ(probe.Grid->SelectedIndex(), 1);
    // On a closed node Right only opens it and the selection stays. A second Right goes to the
    // first child, and Left on a childless node goes back to the parent.
    fenster->Taste(Key::Right);
    EXPECT_EQ(probe.Zeilen(), "Z A .C .B");
    EXPECT_EQ(probe.Grid->SelectedIndex(), 1);
    fenster->Taste(Key::Right);
    EXPECT_EQ(probe.Grid->SelectedIndex(), 2);
    fenster->Taste(Key::Left);
    EXPECT_EQ(probe.Grid->SelectedIndex(), 1);
    fenster->Taste(Key::Down, Eingabe::ModifierKeys::Shift); // C, too
    // Two rows are selected now. Left starts from C, the current cell, and leaves its parent A as
    // the only selected row.
    fenster->Taste(Key::Left);
    EXPECT_EQ(probe.Grid->CurrentCell().Zeile, 1);
    EXPECT_EQ(probe.Grid->Auswahl.AnzahlGewaehlte(), 1);
    // Opens A with everything below it, so X appears although B was never opened by itself.
    fenster->Taste(Key::Multiply);
    EXPECT_EQ(probe.Zeilen(), "Z A .C .B ..X");
    fenster->BehalteBild(u"baumtabelle");
    fenster->Taste(Key::Left);
    EXPECT_EQ(probe.Zeilen(), "Z A");
}

TEST_F(TreeDataGridFenster, DieTastaturTrifftAuchGefilterteZeilen) {
    baumspalte->SetFilterText(u"<Z");
    fenster->Bild();
    // Z is hidden, so row 0 of the grid is A, which is row 1 of the tree. If the two were mixed
    // up, the keys would act on Z.
    probe.Grid->SetSelectedIndex(0);
    probe.Grid->Focus();
    fenster->Taste(Key::Right);
    EXPECT_EQ(probe.Zeilen(), "Z A .C .B");
    fenster->Taste(Key::Right);
    EXPECT_EQ(probe.Grid->SelectedIndex(), 1);
    fenster->Taste(Key::Left);
    EXPECT_EQ(probe.Grid->SelectedIndex(), 0);
}

TEST_F(TreeDataGridFenster, EinKlickAufDasDreieckKlappt) {
    fenster->Klicke({14, 80});
    EXPECT_EQ(probe.Zeilen(), "Z A .C .B");
    fenster->Klicke({30, 145}); // of B, one level further in
    EXPECT_EQ(probe.Zeilen(), "Z A .C .B ..X");
}

TEST_F(TreeDataGridFenster, ZuklappenUebernimmtWasGetipptWurde) {
    std::u16string geschrieben;
    // The setter notes the node's name together with the text, so "Cneu" shows that the input
    // reached C, even though the click that ends it also takes the row of C away.
    baumspalte->SetBinding(
        Zellbindung::Aus(Bindung::BindingPath::Stufe<Knoten, std::u16string>(
                             u"Name", [](Knoten& k) { return k.Name; },
                             [&](Knoten& k, const std::u16string& name) { geschrieben = k.Name + name; }),
                         true));
    probe.Grid->Expand(a);
    fenster->Bild();
    fenster->Klicke({60, 110}); // C
    fenster->Tippe(u"neu");
    fenster->Klicke({14, 80});
    EXPECT_EQ(probe.Zeilen(), "Z A");
    EXPECT_EQ(geschrieben, u"Cneu");
}

TEST_F(TreeDataGridFenster, WirdVorgelesen) {
    probe.Grid->Expand(a);
    fenster->Bild();
    // Only nodes with children offer to be opened or closed: A is open and offers to close, B is
    // closed and offers to open, Z and C offer neither.
    EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n"
                                     "  Tabelle Mehrfachauswahl\n"
                                     "    Spaltenkopf \"Name\" [Aufrufen]\n"
                                     "    Tabellenzeile \"Z\" [Auswaehlen]\n"
                                     "      Tabellenzelle \"Z\" = \"Z\" Schreibgeschuetzt\n"
                                     "    Tabellenzeile \"A\" Aufgeklappt [Zuklappen, Auswaehlen]\n"
                                     "      Tabellenzelle \"A\" = \"A\" Schreibgeschuetzt\n"
                                     "    Tabellenzeile \"C\" [Auswaehlen]\n"
                                     "      Tabellenzelle \"C\" = \"C\" Schreibgeschuetzt\n"
                                     "    Tabellenzeile \"B\" [Aufklappen, Auswaehlen]\n"
                                     "      Tabellenzelle \"B\" = \"B\" Schreibgeschuetzt\n");
}

/// So a program shows new values of a node, and what the user is doing in the row goes on.
TEST_F(TreeDataGridFenster, ZeigtNeuWerSichSelbstErsetzt) {
    probe.Grid->Expand(a);
    fenster->Bild();
    std::u16string zusatz;
    static_cast<DataGridTextColumn&>(baumspalte->Inner())
        .SetBinding(Zellbindung::Aus(Bindung::BindingPath::Stufe<Knoten, std::u16string>(
                                         u"Name", [&](Knoten& k) { return k.Name + zusatz; }),
                                     false));
    fenster->Bild();
    // Nobody is told of this change. Only A is replaced by itself below, so only its row is
    // expected to show the new text, while Z, C and B keep the old one.
    zusatz = u" neu";
    probe.Wurzeln->Replace(1, a);
    fenster->Bild();
    std::u16string gezeigt;
    for (const auto& zeile : probe.Grid->Flaeche().Zeilen()) {
        auto& zelle = static_cast<DataGridExpanderCell&>(zeile->ZelleBei(0)->Element());
        gezeigt += static_cast<Zelltext&>(zelle.Inhalt()).Text() + u"|";
    }
    EXPECT_EQ(gezeigt, u"Z|A neu|C|B|");
}

/// What comes and goes in a sorted tree stands where a new sort would put it, equal nodes included.
TEST_F(TreeDataGridFenster, SortiertAuchWasDazukommt) {
    std::mt19937 zufall(5);
    auto zahl = [&](int grenze) { return int32_t(zufall() % unsigned(grenze)); };
    probe.Grid->Ansicht.KopfGeklickt(*baumspalte, false);
    std::vector<Ref<Knoten>> alle{a};
    for (int schritt = 0; schritt < 300; schritt++) {
        // Half of the steps change the roots, the others the children of some node made so far,
        // which may already have left the tree.
        auto& liste = zahl(2) ? *probe.Wurzeln : *alle[size_t(zahl(int(alle.size())))]->Kinder;
        // A list with fewer than two entries always grows; longer ones grow in two of three steps,
        // so the tree gets bigger on the whole.
        if (const int32_t anzahl = liste.Count(); anzahl < 2 || zahl(3)) {
            // Just five names, a to e, so equal siblings are frequent and their order among each
            // other is tested as well.
            alle.push_back(K(std::u16string(1, char16_t(u'a' + zahl(5)))));
            liste.Insert(zahl(anzahl + 1), alle.back());
            probe.Grid->Expand(alle.back());
        } else {
            liste.RemoveAt(zahl(anzahl));
        }
        auto& folge = const_cast<Baumfolge&>(probe.Grid->Folge());
        Baumfolge::Knotenliste vorher;
        for (const Ref<Objekt>& knoten : folge)
            vorher.push_back(knoten);
        // The rows that came about change by change are noted first. Then everything is read and
        // sorted from scratch, which must not move a single row.
        folge.LiesNeu();
        Baumfolge::Knotenliste neu;
        for (const Ref<Objekt>& knoten : folge)
            neu.push_back(knoten);
        ASSERT_EQ(vorher, neu) << schritt;
    }
}

TEST_F(TreeDataGridFenster, SortiertGeschwister) {
    probe.Grid->ExpandSubtree(a);
    // Sorting stays within siblings: B comes before C below A, and X remains under B instead of
    // being ranked among the roots.
    fenster->Klicke(*baumspalte->Kopf());
    EXPECT_EQ(probe.Zeilen(), "A .B ..X .C Z");
    fenster->Klicke(*baumspalte->Kopf());
    EXPECT_EQ(probe.Zeilen(), "Z A .C .B ..X");
    EXPECT_EQ(baumspalte->SortDirection(), ListSortDirection::Descending);
}

TEST_F(TreeDataGridFenster, DieBaumspalteUebernimmtIhreInnere) {
    EXPECT_EQ(baumspalte->Header()->ToString(), u"Name");
    auto& innere = static_cast<DataGridTextColumn&>(baumspalte->Inner());
    EXPECT_EQ(innere.Grid(), probe.Grid.get());
    EXPECT_EQ(baumspalte->Binding(), innere.Binding());
    // The binding is handed through in both directions: cleared on the inner column it is gone
    // from the outer one, and set on the outer one it arrives at the inner.
    innere.SetBinding(nullptr);
    EXPECT_FALSE(baumspalte->Binding());
    baumspalte->SetBinding(NeueSpalte()->Binding());
    EXPECT_EQ(baumspalte->Binding(), innere.Binding());

    EXPECT_EQ(Fehlertext([&] { Neu<DataGridExpanderColumn>(Ref<DataGridColumn>(&innere)); }),
              "ArgumentException inner: Die innere Spalte steht schon in einem Grid.");
    EXPECT_EQ(Fehlertext([&] { baumspalte->SetInner(Neu<DataGridExpanderColumn>(NeueSpalte())); }),
              "ArgumentException inner: Eine Baumspalte lässt sich nicht verschachteln.");
    // Holds the old inner column beyond the exchange, so that it can still be asked whether it has
    // left the grid.
    const Ref<DataGridColumn> alte = &innere;
    baumspalte->SetInner(NeueSpalte());
    EXPECT_TRUE(!alte->Grid() && baumspalte->Inner().Grid());
}

} // namespace
} // namespace Tervan::UI::Controls
