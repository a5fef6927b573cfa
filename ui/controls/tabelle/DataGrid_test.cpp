/*
 * Tests the grid from outside in a window of 400 by 300: keys, clicks, scrolling, widths, groups,
 * other threads, pictures and what a screen reader gets. The fixture builds grid and window; a
 * test adds columns through Spalte or Spalten, sets a source and compares short texts from Stand,
 * Breiten and Gesehen. Probespalte shows its letter and the number of the item, so a text tells
 * where it comes from. Breiten and Gesehen draw first, because widths and places come from the
 * layout, while Stand reads the state as it is.
 */
#include "ui/controls/tabelle/DataGrid.h"

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <random>
#include <thread>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Layout::GridLength;

/// Shows the item, a number, behind a letter.
class Probespalte : public DataGridColumn {
    TERVAN_KLASSE(Probespalte, DataGridColumn, u"Test")

public:
    explicit Probespalte(std::u16string kopf) : Zeichen(std::move(kopf)) {}
    Ref<UIElement> ErzeugeElement() override { return Neu<Zelltext>(); }
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand) override {
        // Counted for ZeigtWasItemsMelden, which checks how often a cell is refreshed.
        Gezeigt++;
        static_cast<Zelltext&>(element).SetzeText(item ? Zeichen + WertText(Ref<Objekt>(item)) : u"");
    }
    // Compares groups, not numbers: 5 and 9999 are equal, 9999 and 10000 differ by -1. The
    // division keeps the difference far from overflowing. Items must be boxed numbers here, so
    // tests with other items neither sort nor group.
    int Vergleiche(Sortierlauf&, Objekt* a, Objekt* b) override { return Zahl(a) - Zahl(b); }
    size_t FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur&) override {
        // The letter goes to the first place and the digits behind it; the sum is the length. Item
        // 20000 in column a is copied as "a2".
        return Zeichen.copy(ziel.data(), 1) + WertText(Zahl(item)).copy(ziel.data() + 1, 20);
    }
    bool IstBearbeitbar() const override { return false; }
    const std::u16string Zeichen;
    int Gezeigt = 0;

private:
    /// Groups of ten thousand.
    static int Zahl(Objekt* item) { return static_cast<Kiste<int>*>(item)->Wert / 10'000; }
};

/// So many rows that nobody keeps.
class Zahlenquelle : public Zeilenquelle {
    TERVAN_KLASSE(Zahlenquelle, Zeilenquelle, u"Test")

public:
    explicit Zahlenquelle(int32_t anzahl) : Zeilen(anzahl) {}
    int32_t Anzahl() const override { return Zeilen; }
    Zeile Zustand(int32_t index) const override { return {ZeilenZustand::Vorhanden, Verpacke(index)}; }
    // Only passes the message on. Whoever adds rows must change Zeilen first, or the grid finds a
    // number that doesn't fit the message.
    void Melde(const ZeilenAenderung& aenderung) { MeldeAenderung(aenderung); }
    // Atomic because HoertAndereFaeden counts it up from another thread.
    std::atomic<int32_t> Zeilen;
};

class DataGridTest : public testing::Test {
protected:
    // Runs before the members are destroyed, so the dispatcher ends while grid and window still
    // exist.
    ~DataGridTest() override { dispatcher->Dispose(); }
    DataGridColumn& Spalte(std::u16string kopf, GridLength breite = GridLength::Pixel(100)) {
        auto spalte = Neu<Probespalte>(std::move(kopf));
        // Reads Zeichen, as kopf has been moved from by now.
        spalte->SetHeader(spalte->Zeichen);
        spalte->SetWidth(breite);
        grid->Columns().Add(spalte);
        return *spalte;
    }
    void Spalten(std::u16string_view koepfe) {
        for (const char16_t kopf : koepfe)
            Spalte(std::u16string(1, kopf));
    }
    // Widths are cut to whole numbers, and each is followed by a blank, which the expected texts
    // need at the end too.
    std::string Breiten() {
        fenster->Bilder();
        std::string text;
        for (int i = 0; i < grid->Columns().Count(); i++)
            text += std::to_string(int(grid->Anordnung.SpaltenBreite(i))) + " ";
        return text;
    }
    /// The current cell and the selected rows: "b3 0-4 7".
    std::string Stand() {
        const DataGridCellInfo zelle = grid->CurrentCell();
        std::string text =
            zelle.Spalte ? NachUtf8(Als<Probespalte>(zelle.Spalte)->Zeichen) + std::to_string(zelle.Zeile)
                         : "-";
        // bis lies behind the last row: 0 to 5 reads "0-4", and 7 to 8 just "7".
        for (const auto& [von, bis] : grid->Auswahl.Bereiche())
            text += " " + std::to_string(von) + (bis > von + 1 ? "-" + std::to_string(bis - 1) : "");
        return text;
    }
    /// What the first cells show, from top to bottom, with their places: "a0@0 a1@32".
    std::string Gesehen(int hoechstens = 100) {
        fenster->Bilder();
        std::string text;
        // There may be rows outside the view. hoechstens is counted down last in the condition, so
        // that those don't use it up.
        for (const auto& zeile : flaeche.Zeilen())
            if (zeile->Lage().Bottom() > 0 && zeile->Lage().Y < flaeche.ActualHeight() && hoechstens-- > 0)
                text += (text.empty() ? "" : " ") +
                        NachUtf8(static_cast<Zelltext&>(zeile->Zellen()[0]->Element()).Text()) + "@" +
                        std::to_string(int(zeile->Lage().Y));
        return text;
    }

    // Built in this order: the dispatcher comes before the grid, flaeche refers into the grid, and
    // the window takes the grid.
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    Ref<DataGrid> grid = Neu<DataGrid>();
    DataGridZeilenbereich& flaeche = grid->Flaeche();
    Hosts::Probefenster fenster{grid, 400, 300};
};

TEST_F(DataGridTest, FuehrtMitTastenUndZeiger) {
    Spalten(u"abcd");
    grid->SetDatenquelle(Neu<Zahlenquelle>(1000));
    EXPECT_EQ(Stand(), "-");
    // Tab brings the focus by keyboard, and FokusErhalten then makes a0 current without selecting
    // it.
    fenster->Taste(Key::Tab);
    EXPECT_EQ(Stand(), "a0");

    using enum ModifierKeys;
    // Each step starts from where the one before it ended, which is why the loop stops at the
    // first failure. Up to End only the column changes, so nothing is selected before the first
    // Down. Control+Down moves without selecting, Control+Space adds row 999, and Shift extends
    // from the row where the selection began.
    const struct {
        Key Taste;
        ModifierKeys Dazu;
        const char* Danach;
    } tasten[] = {
        {Key::Right, None, "b0"},
        {Key::Left, None, "a0"},
        {Key::Left, None, "a0"},
        {Key::End, None, "d0"},
        {Key::Down, None, "d1 1"},
        {Key::Down, Shift, "d2 1-2"},
        {Key::Down, Control, "d999 1-2"},
        {Key::Space, Control, "d999 1-2 999"},
        {Key::Home, Control, "a0 1-2 999"},
        {Key::PageDown, None, "a7 7"}, // 8 rows are in sight, the last one below the scroll bar
        {Key::PageDown, Shift, "a13 7-13"},
        {Key::Tab, None, "b13 7-13"},
        {Key::End, None, "d13 7-13"},
        {Key::Tab, None, "a14 14"},
        {Key::Tab, Shift, "d13 13"},
        {Key::End, Control, "d999 13"},
        {Key::Up, None, "d998 998"},
        {Key::A, Control, "d998 0-999"},
        {Key::Escape, None, "d998 0-999"},
    };
    for (const auto& [taste, dazu, danach] : tasten) {
        fenster->Taste(taste, dazu);
        ASSERT_EQ(Stand(), danach) << NachUtf8(WertText(taste));
    }

    grid->SetSelectedIndex(0);
    flaeche.RolleInsBild(0, 0);
    // Columns are 100 wide, so 150 lies in b and 50 in a.
    fenster->Klicke({150, 110});
    EXPECT_EQ(Stand(), "b2 2");
    fenster->Gehalten = Shift;
    fenster->Klicke({50, 180});
    EXPECT_EQ(Stand(), "a4 2-4");
    fenster->Gehalten = None;
    fenster->Klicke({150, 145}, Eingabe::ZeigerTasten::Rechts); // what is selected stays so
    EXPECT_EQ(Stand(), "b3 2-4");
    // There are only 1000 rows, so the index goes back to the first one selected, out of 2 to 4.
    grid->SetSelectedIndex(5000);
    EXPECT_EQ(grid->SelectedIndex(), 2);
}

TEST_F(DataGridTest, EinKlickRolltNichtUeberBreiteSpalten) {
    Spalte(u"a");
    Spalte(u"b", GridLength::Pixel(500));
    grid->SetDatenquelle(Neu<Zahlenquelle>(3));
    fenster->Bilder();
    fenster->Klicke({300, 60});
    EXPECT_EQ(Stand(), "b0 0");
    // b is 500 wide in a view of 400 and can't fit, so the click leaves the view where it is.
    EXPECT_EQ(flaeche.Offset().X, 0);
    fenster->Taste(Key::Down);
    // The key does scroll, by the width of a, to where b begins.
    EXPECT_EQ(flaeche.Offset().X, 100);
}

TEST_F(DataGridTest, TeiltDieBreiteAuf) {
    DataGridColumn &a = Spalte(u"a", GridLength::Star()), &b = Spalte(u"b", GridLength::Star(2)),
                   &c = Spalte(u"c", GridLength::Pixel(98));
    // The columns share 398: 98 go to c, and the other 300 are split 1 to 2.
    EXPECT_EQ(Breiten(), "100 200 98 ");
    a.SetMaxWidth(80);
    // a stops at 80, and b gets the 20 it gives up.
    EXPECT_EQ(Breiten(), "80 220 98 ");
    b.SetMaxWidth(50);
    b.SetMinWidth(60); // wins
    // No star column can grow any more, so 398 - 80 - 60 - 98 = 160 stay empty.
    EXPECT_EQ(Breiten(), "80 60 98 ");
    c.SetWidth(GridLength::Pixel(5));
    a.SetVisibility(Visibility::Collapsed);
    // c asks for 5 and gets 20, the least width until SetMinWidth(0) lifts it. A collapsed column
    // counts as 0.
    EXPECT_EQ(Breiten(), "0 60 20 ");
    c.SetMinWidth(0);
    c.SetWidth(GridLength::Auto()); // as wide as the header, until there are rows
    const std::string leer = Breiten();
    grid->SetDatenquelle(Neu<Zahlenquelle>(1'000'000));
    const std::string erste = Breiten();
    EXPECT_NE(erste, leer);
    flaeche.RolleInsBild(900'000, -1);
    // Scrolling alone doesn't change the width, so measuring has to be asked for.
    grid->Anordnung.MesseSpalteNeu(2);
    EXPECT_NE(Breiten(), erste); // a900000 takes more room than a0
}

/// Columns as wide as their content grow with what comes later, but not while one scrolls.
TEST_F(DataGridTest, WaechstMitDenZeilen) {
    auto spalte = Neu<DataGridTextColumn>();
    spalte->SetBinding(Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Objekt, std::u16string>(u"", [](Objekt& o) { return o.ToString(); }),
        false));
    grid->Columns().Add(spalte);
    auto liste = Neu<ObservableCollection>();
    // The long rows begin at 40, far below what a window of 300 shows, so the first width comes
    // from the short ones.
    for (int i = 0; i < 50; i++)
        liste->Add(i < 40 ? u"kurz" : u"eine längere Zeile");
    grid->SetItemsSource(liste);
    auto breite = [&] {
        fenster->Bilder();
        return grid->Anordnung.SpaltenBreite(0);
    };
    const double erste = breite();
    flaeche.RolleInsBild(49, -1);
    EXPECT_EQ(breite(), erste);
    liste->Add(u"eine noch längere Zeile");
    const double laengere = breite();
    EXPECT_GT(laengere, erste + 50);
    spalte->SetHeader(u"Ein Kopf, der breiter ist als all seine Zeilen");
    EXPECT_GT(breite(), laengere);
    liste->Clear();
    // With all rows gone, the header still holds the width.
    EXPECT_GT(breite(), laengere);
}

TEST_F(DataGridTest, EineSeiteFolgtDerAktuellenZeile) {
    auto tabelle = Neu<DataGrid>();
    tabelle->Columns().Add(Neu<Probespalte>(u"z"));
    auto liste = Neu<ObservableCollection>();
    for (int i = 0; i < 20; i++)
        liste->Add(i);
    tabelle->SetItemsSource(liste);
    auto seite = Neu<Layout::ScrollViewer>();
    seite->SetContent(tabelle);
    // Hides the fixture's window of the same name. 20 rows of 32 make 640, so in a height of 200
    // the page has to scroll rather than the grid.
    const Hosts::Probefenster fenster(seite, 200, 200);
    fenster->Bilder();
    tabelle->Focus();
    fenster->Taste(Key::End, ModifierKeys::Control);
    fenster->Bilder();
    // The lower edge of the page must come within 10 of the grid's end, where the last row is.
    EXPECT_GE(seite->Offset().Y + 200, tabelle->ActualHeight() - 10);
    fenster->Taste(Key::Home, ModifierKeys::Control);
    fenster->Bilder();
    // Row 0 lies below the header, so the page need not go back all the way to 0.
    EXPECT_LT(seite->Offset().Y, 40);
}

TEST_F(DataGridTest, FesteSpaltenBleibenStehen) {
    Spalten(u"abcdefgh");
    grid->SetDatenquelle(Neu<Zahlenquelle>(100));
    grid->SetFrozenColumnCount(1);
    grid->SetGridLinesVisibility(DataGridGridLinesVisibility::All);
    fenster->Bilder();
    flaeche.SetOffset({150, 0});
    fenster->Klicke({230, 60}); // d reaches from 150 to 250
    EXPECT_EQ(Stand(), "d0 0");
    // Place as seen in the view: less the offset of 150 set above.
    auto lage = [&](int spalte) { return flaeche.Zeilen()[0]->ZelleBei(spalte)->Lage().X - 150; };
    EXPECT_EQ(lage(0), 0);
    EXPECT_EQ(lage(2), 50);
    // c lies from 50 to 150 in the view, and the fixed a covers it up to 100. So the first 50 of
    // the cell are cut off.
    EXPECT_EQ(flaeche.Zeilen()[0]->ZelleBei(2)->Clip()->Grenzen().X, 50);
    fenster->BehalteBild(u"gitter-fest");
    fenster->Klicke({90, 60});
    EXPECT_EQ(Stand(), "a0 0");
    fenster->Taste(Key::Right); // comes out from under a
    fenster->Bilder();
    EXPECT_EQ(Stand(), "b0 0");
    EXPECT_EQ(flaeche.Offset().X, 0);
    grid->Anordnung.VerschiebeSpalte(grid->Columns()[7], 0);
    fenster->Bilder();
    EXPECT_EQ(grid->Columns()[0].DisplayIndex(), 1);
    // The offset is 0 by now, but lage still subtracts 150. -150 thus means X = 0: h is now the
    // fixed column at the left edge.
    EXPECT_EQ(lage(7), -150);
    fenster->Taste(Key::End, ModifierKeys::Control);
    fenster->Bilder();
    EXPECT_EQ(flaeche.Zeilen().back()->Lage().Bottom(), flaeche.ActualHeight() - 12)
        << "above the scroll bar";
}

TEST_F(DataGridTest, ZeigtDetailsUndGruppen) {
    Spalten(u"ab");
    auto quelle = Neu<Zahlenquelle>(1'000'000);
    grid->SetDatenquelle(quelle);
    grid->SetRowDetailsTemplate(Neu<DataTemplate>([](Objekt* item) {
        auto text = Neu<TextBlock>();
        text->SetText(u"Mehr zu " + WertText(Ref<Objekt>(item)));
        text->SetHeight(50);
        return text;
    }));
    grid->SetSelectedIndex(1);
    // Row 1 is selected and shows its details: 32 + 32 + 50 puts row 2 at 114.
    EXPECT_EQ(Gesehen(4), "a0@0 a1@32 a2@114 a3@146");
    fenster->BehalteBild(u"gitter-details");
    grid->SetRowDetailsTemplate(nullptr);
    EXPECT_EQ(Gesehen(3), "a0@0 a1@32 a2@64");

    grid->Ansicht.GroupColumns().Add(&grid->Columns()[0]);
    // The header of a group belongs to the place of its first row, so row 1 begins at 32 + 32.
    EXPECT_EQ(Gesehen(2), "a0@0 a1@64");
    for (int gruppe = 0; gruppe < 99; gruppe++) // of ten thousand rows each
        grid->Ansicht.SchalteGruppe(0, gruppe * 10'000);
    // Of a collapsed group only the header of 32 is left, so the first rows of the groups follow
    // at that distance.
    EXPECT_EQ(Gesehen(3), "a0@0 a10000@32 a20000@64");
    EXPECT_LT(flaeche.Zeilen().size(), 20u);
    flaeche.RolleInsBild(999'999, -1);
    EXPECT_EQ(Gesehen().substr(0, 8), "a999991@");
    flaeche.SetOffset({0, 97 * 32});
    // Groups 0 to 98 are collapsed, so 97 * 32 is where the header of group 97 begins. Group 99 is
    // open: its header and row 990000 fill 64 to 128, and row 990001 comes after them.
    EXPECT_EQ(Gesehen(4), "a970000@0 a980000@32 a990000@64 a990001@128");
    fenster->BehalteBild(u"gitter-gruppen");
}

TEST_F(DataGridTest, ZeilenkoepfeStehenNebenZellenUndDetails) {
    Spalten(u"ab");
    grid->SetDatenquelle(Neu<Zahlenquelle>(10));
    grid->SetHeadersVisibility(DataGridHeadersVisibility::All);
    grid->SetShowRowNumbers(true);
    grid->SetRowDetailsTemplate(Neu<DataTemplate>([](Objekt*) {
        auto kasten = Neu<Border>();
        kasten->SetHeight(50);
        return kasten;
    }));
    grid->Ansicht.GroupColumns().Add(&grid->Columns()[0]);
    grid->SetSelectedIndex(0);
    // Header of the group, row and details: 32 + 32 + 50 = 114.
    EXPECT_EQ(Gesehen(2), "a0@0 a1@114");
    fenster->BehalteBild(u"gitter-zeilenkoepfe");
    // Mitte gives the centre of the rows in the window; less half their height it is their top
    // edge.
    const double oben = fenster->Mitte(flaeche).Y - flaeche.ActualHeight() / 2;
    auto farbe = [&](int y) { return fenster->Farbe(2, int(oben) + y); };
    EXPECT_NE(farbe(16), farbe(48)) << "the header of the group";
    // From the top, 0 to 32 is the header of the group, 32 to 64 row 0, and up to 114 its details.
    // At x = 2 the colour is that of the row header, which must run on beside the details.
    EXPECT_EQ(farbe(48), farbe(100)) << "the details";
}

TEST_F(DataGridTest, HatNurWasManSieht) {
    for (int i = 0; i < 50; i++)
        Spalte(u"s" + WertText(i) + u" ", i % 2 ? GridLength::Auto() : GridLength::Pixel(80));
    grid->SetDatenquelle(Neu<Zahlenquelle>(10'000'000));
    // A fixed seed, so that a failure comes back the same way.
    std::mt19937 zufall(2);
    for (int i = 0; i < 40; i++) {
        // Ten million rows of 32 are 320'000'000 high, so places from the whole table are tried.
        flaeche.SetOffset({double(zufall() % 4000), zufall() % 320'000'000 * 1.0});
        fenster->Bilder();
        // 300 at 32 a row shows about ten rows; 14 allows a few more, but not a number that grows
        // with the table.
        ASSERT_LE(flaeche.Zeilen().size(), 14u);
        ASSERT_LE(flaeche.VisualChildrenCount(), 14u + 8);
        for (const auto& zeile : flaeche.Zeilen()) {
            ASSERT_LE(zeile->Zellen().size(), 15u);
            // Checks each cell against its own column and row, as one taken over from another
            // place could still show its old text.
            for (const auto& zelle : zeile->Zellen())
                ASSERT_EQ(static_cast<Zelltext&>(zelle->Element()).Text(),
                          Als<Probespalte>(&zelle->Spalte())->Zeichen + WertText(zeile->Index()));
        }
    }
}

/// Headers, filter fields and rows go from one template to the next.
TEST_F(DataGridTest, UeberstehtAndereVorlagen) {
    Spalten(u"ab");
    grid->SetShowFilterRow(true);
    grid->SetDatenquelle(Neu<Zahlenquelle>(3));
    // The comma makes sure that the layout is done before the text is read.
    const std::string vorher = (fenster->Bilder(), fenster->Vorgelesen());
    grid->SetTemplate(ControlTemplate::Fuer<DataGrid>([](DataGrid&, VorlagenKontext& kontext) {
        // The panel of the new template, not the rows of the fixture, which have the same name.
        auto flaeche = Neu<Layout::StackPanel>();
        flaeche->FuegeHinzu(kontext.Teil(u"PART_Kopf", Neu<DataGridKopfzeile>()));
        flaeche->FuegeHinzu(kontext.Teil(u"PART_ScrollViewer", Neu<Layout::ScrollViewer>()));
        return flaeche;
    }));
    fenster->Bilder();
    EXPECT_TRUE(fenster->Vorgelesen().starts_with(vorher)); // then come the bars
}

/// Random changes of rows, columns and selection, against a plain table.
TEST_F(DataGridTest, BleibtEineTabelle) {
    struct Zeile {
        int Wert;
        bool Gewaehlt = false;
    };
    std::vector<Zeile> tabelle;
    std::mt19937 zufall(3);
    // Gives 0 to n - 1; n must not be 0, which is why sizes get + 1 where they may be empty.
    auto bis = [&](size_t n) { return int(zufall() % n); };
    auto liste = Neu<ObservableCollection>();
    grid->SetItemsSource(liste);
    Spalten(u"abc");
    for (int schritt = 0; schritt < 1500; schritt++) {
        // ort may equal anzahl. That is a valid place to insert at, but there is no row to remove,
        // replace or select, hence the tests below.
        const int ort = bis(tabelle.size() + 1), anzahl = int(tabelle.size());
        switch (bis(9)) {
        // Three of nine cases insert and one removes, so the table tends to grow.
        case 0:
        case 1:
        case 2:
            tabelle.insert(tabelle.begin() + ort, {schritt});
            liste->Insert(ort, schritt);
            break;
        case 3:
            if (ort < anzahl) {
                tabelle.erase(tabelle.begin() + ort);
                liste->RemoveAt(ort);
            }
            break;
        case 4:
            if (ort < anzahl) {
                // A new row in the old place is not selected, just as FolgeAuswahl drops replaced
                // rows from the selection.
                tabelle[ort] = {schritt};
                liste->Replace(ort, schritt);
            }
            break;
        case 5:
            if (ort < anzahl) {
                tabelle[ort].Gewaehlt = true;
                grid->FuegeZeileZurAuswahl(ort);
            }
            break;
        case 6:
            flaeche.SetOffset({double(bis(300)), double(bis(anzahl * 32 + 1))});
            break;
        case 7:
            // Keeps between one and six columns: above five one is always removed, at one always
            // added, and in between chance decides. Case 8 can therefore count on a column.
            if (const int n = grid->Columns().Count(); n > 5 || (n > 1 && bis(2)))
                grid->Columns().RemoveAt(bis(n));
            else
                Spalte(std::u16string(1, char16_t('a' + bis(26))));
            break;
        case 8:
            grid->Anordnung.VerschiebeSpalte(grid->Columns()[bis(grid->Columns().Count())], bis(5));
            break;
        }
        // Draws at every third step only, so that several changes meet in one picture.
        if (schritt % 3)
            continue;
        fenster->Bild();
        ASSERT_EQ(grid->ZaehleZeilen(), int(tabelle.size()));
        for (const auto& zeile : flaeche.Zeilen()) {
            const auto& soll = tabelle.at(zeile->Index());
            ASSERT_EQ(zeile->IsSelected(), soll.Gewaehlt) << schritt;
            for (const auto& zelle : zeile->Zellen())
                ASSERT_EQ(static_cast<Zelltext&>(zelle->Element()).Text(),
                          Als<Probespalte>(&zelle->Spalte())->Zeichen + WertText(soll.Wert));
        }
        const double unten = flaeche.Zeilen().empty() ? 0 : flaeche.Zeilen().back()->Lage().Bottom();
        // No gap may stay below the rows: they reach down to the scroll bar of 12 or, if there are
        // few, to their own end, as 96 for 3 rows.
        ASSERT_GE(unten, std::min(flaeche.ActualHeight() - 12, tabelle.size() * 32.0));
    }
}

TEST_F(DataGridTest, HoertAndereFaeden) {
    Spalten(u"a");
    auto quelle = Neu<Zahlenquelle>(100);
    grid->SetDatenquelle(quelle);
    grid->SetSelectedIndex(1);
    grid->Focus();
    // Joined before it returns, so all messages have been sent when the test goes on.
    auto melde = [&](int wieOft) {
        std::thread([&] {
            for (int i = 0; i < wieOft; i++) {
                quelle->Zeilen++;
                quelle->Melde({ZeilenAenderungsArt::Eingefuegt, 0, 1});
            }
        }).join();
    };
    melde(1);
    fenster->Taste(Key::Down); // what was told before the key comes before it
    // The row inserted at 0 moves the selected 1 to 2, and Down then goes to 3.
    EXPECT_EQ(Stand(), "a3 3");
    melde(2000); // too many to follow
    EXPECT_EQ(Gesehen(1), "a0@0");
    // 100 at first, then 1 and 2000 more.
    EXPECT_EQ(grid->ZaehleZeilen(), 2101);
    // One row stays selected. Which one is not asked, as the single insertions were no longer
    // followed.
    EXPECT_EQ(grid->Auswahl.AnzahlGewaehlte(), 1);
}

TEST_F(DataGridTest, ZeigtWasItemsMelden) {
    struct Ding : Objekt, INotifyPropertyChanged {};
    auto& spalte = static_cast<Probespalte&>(Spalte(u"a"));
    auto ding = Neu<Ding>();
    auto liste = Neu<ObservableCollection>();
    liste->Add(ding);
    grid->SetItemsSource(liste);
    fenster->Bilder();
    spalte.Gezeigt = 0;
    ding->PropertyChanged(*ding, u"Farbe");
    // On the grid's own thread the cell is refreshed at once.
    EXPECT_EQ(spalte.Gezeigt, 1);
    std::thread([&] {
        for (int i = 0; i < 100; i++)
            ding->PropertyChanged(*ding, u"Farbe");
    }).join();
    // From another thread nothing is touched until the dispatcher works, and then the 100 messages
    // make a single refresh.
    EXPECT_EQ(spalte.Gezeigt, 1);
    dispatcher->Abarbeiten();
    EXPECT_EQ(spalte.Gezeigt, 2);
    liste->Clear();
    fenster->Bilder();
    // An empty event converts to false: the grid must have unsubscribed from an item that has left
    // the list.
    EXPECT_FALSE(ding->PropertyChanged);
}

TEST_F(DataGridTest, WirdVorgelesen) {
    auto zahl = Neu<DataGridTextColumn>();
    zahl->SetHeader(u"Zahl");
    zahl->SetBinding(Zellbindung::Aus(Bindung::BindingPath::Stufe<Kiste<int32_t>, int>(
                                          u"", [](const Kiste<int32_t>& zeile) { return zeile.Wert; }),
                                      false));
    grid->Columns().Add(zahl);
    grid->SetDatenquelle(Neu<Zahlenquelle>(2));
    fenster->Bilder();
    using namespace Automation;
    auto& peer = Peers::UIElementAutomationPeer::CreatePeerForElement(*flaeche.Zeilen()[1]);
    // Selects as a screen reader would, through the peer, without key or pointer.
    Als<Provider::ISelectionItemProvider>(peer.GetPattern(PatternInterface::SelectionItem))->Select();
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Tabelle Mehrfachauswahl
    Spaltenkopf "Zahl" [Aufrufen]
    Tabellenzeile "0" [Auswaehlen]
      Tabellenzelle "0" = "0" Schreibgeschuetzt
    Tabellenzeile "1" Ausgewaehlt [Auswaehlen]
      Tabellenzelle "1" = "1" Schreibgeschuetzt
)");
    grid->SetSelectionMode(SelectionMode::Single);
    auto& erste = Peers::UIElementAutomationPeer::CreatePeerForElement(*flaeche.Zeilen()[0]);
    // Row 1 is still selected, and a single selection can't take a second row.
    EXPECT_THROW(Als<Provider::ISelectionItemProvider>(erste.GetPattern(PatternInterface::SelectionItem))
                     ->AddToSelection(),
                 InvalidOperationException);
}

/// Nobody has chosen a column yet, as when a screen reader has selected the row.
TEST_F(DataGridTest, UmschalttabZeigtWoErHinausfuehrt) {
    Spalten(u"ab");
    grid->SetDatenquelle(Neu<Zahlenquelle>(2));
    grid->Focus();
    fenster->Bilder();
    // Goes past the grid and sets a row only, so aktuelleSpalte_ is still empty.
    grid->Auswahl.Waehle(0);
    grid->Auffrischen();
    fenster->Taste(Key::Tab, ModifierKeys::Shift);
    // Shift+Tab first settles on column a, finds nothing to the left or above and lets the focus
    // go. Tab calls Auffrischen before it returns false, and without that the cell would not be
    // shown as current.
    EXPECT_TRUE(flaeche.ZelleBei(0, grid->Columns()[0])->IsCurrent());
}

TEST_F(DataGridTest, SiehtGutAus) {
    Spalten(u"abcd");
    grid->SetDatenquelle(Neu<Zahlenquelle>(1000));
    fenster->Klicke({150, 110});
    fenster->Gehalten = ModifierKeys::Shift;
    fenster->Taste(Key::Down, ModifierKeys::Shift);
    fenster->Bewege({50, 250});
    fenster->BehalteBild(u"gitter-hell");
    grid->SetTheme(&Themes::Fluent::Dunkel());
    fenster->BehalteBild(u"gitter-dunkel");
    // The two points are 32 apart, so they lie in rows next to each other.
    EXPECT_NE(fenster->Farbe(380, 80), fenster->Farbe(380, 112)); // every second row, and a selected one
    grid->SetFlowDirection(FlowDirection::RightToLeft);
    grid->SetHeadersVisibility(DataGridHeadersVisibility::All);
    grid->SetShowRowNumbers(true);
    grid->SetFrozenColumnCount(1);
    fenster->Bilder();
    // Scrolls with a fixed column and row headers in place, so that the picture shows all of them
    // mirrored together.
    flaeche.SetOffset({60, 0});
    fenster->BehalteBild(u"gitter-von-rechts");
}

} // namespace
} // namespace Tervan::UI::Controls
