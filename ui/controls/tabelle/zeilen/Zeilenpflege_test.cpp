/*
 * Drives a table in a test window with keys, pointer and direct calls, then checks list,
 * selection, clipboard and messages. The expectations rest on four starting rows, in list order
 * Birne, Äpfel, Quitte and Apfelsine, with the columns name, anzahl and preis. Pflege covers
 * adding, deleting, copying, pasting and dragging rows; Zellen covers how ranges of cells are
 * selected and follow changes to rows and columns. A range reads as first row, row behind the
 * last, first column, column behind the last.
 */
#include "ui/controls/listen/Listenziehen.h"
#include "ui/controls/tabelle/Tabellenprobe.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/textfelder/TextBox.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;

class Pflege : public Tabellenprobe {
protected:
    Pflege() {
        // Without a factory or a handler of AddingNewItem, AddNewRow fails, as one test below
        // shows.
        pflege.NewItemFactory = [] { return Neu<Obst>(); };
    }
    // The dash tells a clipboard without text from one that holds an empty text.
    std::u16string Kopiert() { return fenster->Ablagetext.value_or(u"-"); }
    Zeilenpflege& pflege = grid->Pflege;
    Zeilenansicht& ansicht = grid->Ansicht;
};

// Adding and deleting ------------------------------------------------------------------------------------

TEST_F(Pflege, NeueZeilenBleibenNurWennSieAusgefuelltWerden) {
    grid->SetCanUserAddRows(true);
    ansicht.KopfGeklickt(*name, false); // a new row without a name comes first
    // Down in the last row and Tab in its last column both append a row and edit it. Escape takes
    // it back, so the count goes from 5 to 4 in both rounds.
    for (const auto& [taste, spalte] : {std::pair(Key::Down, name), {Key::Tab, preis}}) {
        Gehe(3, spalte);
        fenster->Taste(taste);
        EXPECT_EQ(liste->Count(), 5);
        EXPECT_EQ(grid->Bearbeitung.Zeile(), 0);
        fenster->Taste(Key::Escape);
        EXPECT_EQ(liste->Count(), 4);
    }

    Gehe(3, name);
    fenster->Taste(Key::Down);
    fenster->Tippe(u"Kaki");
    fenster->Taste(Key::Enter);
    // The list appends, so Kaki comes fifth there, whatever place the sorting shows it in.
    EXPECT_EQ(Im(4).Name, u"Kaki");

    name->SetFilterText(u"K");
    EXPECT_TRUE(pflege.AddNewRow()); // though no filter lets it pass
    EXPECT_EQ(Gezeigte(), u" Kaki");
    fenster->Tippe(u"Zimt");
    fenster->Taste(Key::Enter);
    // Zimt neither matches the filter nor sorts before Kaki, yet the row keeps its place after the
    // edit.
    EXPECT_EQ(Gezeigte(), u"Zimt Kaki");

    pflege.NewItemFactory = nullptr;
    EXPECT_FALSE(pflege.AddNewRow());
    EXPECT_EQ(meldungen.size(), 1u);
    grid->SetIsReadOnly(true);
    EXPECT_FALSE(pflege.AddNewRow());
    // Four rows plus Kaki and Zimt: the two failed calls added nothing.
    EXPECT_EQ(liste->Count(), 6);
}

TEST_F(Pflege, LoeschtDieGewaehlten) {
    bool abbruch = true;
    Bei(DataGrid::RowsDeletingEvent, [&](auto& e) { e.Cancel = abbruch; });
    ansicht.KopfGeklickt(*name, false);
    EXPECT_EQ(Gezeigte(), u"Äpfel Apfelsine Birne Quitte");
    Gehe(1, name);
    // Together with row 1 these are Apfelsine and Birne.
    grid->Auswahl.Fuege(2, 3);
    fenster->Taste(Key::Delete);
    // Cancelled: list and selection stay as they were.
    EXPECT_EQ(liste->Count(), 4);
    EXPECT_EQ(grid->Auswahl.AnzahlGewaehlte(), 2);
    abbruch = false;
    fenster->Taste(Key::Delete);
    EXPECT_EQ(Gezeigte(), u"Äpfel Quitte");
    // The deleted rows began at row 1, and of the two left that is now Quitte.
    EXPECT_EQ(grid->SelectedIndex(), 1);
    // Quitte goes, then Äpfel; the third press meets an empty list.
    fenster->Taste(Key::Delete);
    fenster->Taste(Key::Delete);
    fenster->Taste(Key::Delete);
    EXPECT_EQ(liste->Count(), 0);
}

TEST_F(Pflege, LoeschtNichtsWasEineGruppeVerbirgt) {
    ansicht.GroupColumns().Add(anzahl);
    EXPECT_EQ(Gezeigte(), u"Quitte Birne Apfelsine Äpfel");
    // Collapses the group of Birne and Apfelsine, rows 1 and 2.
    ansicht.SchalteGruppe(0, 1);
    Gehe(0, name);
    fenster->Taste(Key::Down, ModifierKeys::Shift);
    // Down went from row 0 to row 3, but the range spans the hidden rows, too.
    EXPECT_EQ(grid->Auswahl.AnzahlGewaehlte(), 4);
    fenster->Taste(Key::Delete);
    EXPECT_EQ(Gezeigte(), u"Birne Apfelsine");
}

TEST_F(Pflege, LaesstInRuheWasEineGruppeVerbirgt) {
    ansicht.GroupColumns().Add(anzahl); // Quitte | Birne Apfelsine | Äpfel
    ansicht.SchalteGruppe(0, 1);
    Gehe(0, name);
    fenster->Taste(Key::A, ModifierKeys::Control);
    fenster->Taste(Key::C, ModifierKeys::Control);
    EXPECT_EQ(Kopiert(), u"Quitte\t1\t4\r\nÄpfel\t12\t1,2");
    // The two lines go back to Quitte and Äpfel. If hidden rows counted as targets, Birne would
    // get the values of Äpfel.
    fenster->Taste(Key::V, ModifierKeys::Control);
    EXPECT_EQ(Gezeigte(), u"Quitte Birne Apfelsine Äpfel");
    grid->Auswahl.Waehle(0);
    fenster->Taste(Key::Delete);
    // With Quitte gone, rows 0 and 1 are the hidden Birne and Apfelsine, so the selection moves on
    // to Äpfel in row 2.
    EXPECT_EQ(grid->CurrentCell().Zeile, 2);
    fenster->Taste(Key::Delete);
    EXPECT_EQ(Gezeigte(), u"Birne Apfelsine");
}

// Copy and paste -----------------------------------------------------------------------------------------

TEST_F(Pflege, EingefuegtIstWasKopiertWurde) {
    // Names with leading blanks, quotes, semicolons and characters from U+3000 on: the format
    // knows no quoting, so they must pass unchanged.
    for (int i = 0; i < 50; i++)
        Lege(u" \"" + std::u16string(i, u';') + u"'" + char16_t(0x3000 + i), i - 25, i / 7.0);
    Gehe(0, name);
    fenster->Taste(Key::A, ModifierKeys::Control);
    fenster->Taste(Key::C, ModifierKeys::Control);
    const std::u16string alles = Kopiert();
    const int32_t zeilen = liste->Count();
    liste->Clear();
    // Leaves one row to paste into, so 53 of the 54 have to be added.
    Lege(u"", 0, 0);
    Gehe(0, name);
    grid->SetCanUserAddRows(true);
    fenster->Taste(Key::V, ModifierKeys::Control);
    EXPECT_EQ(liste->Count(), zeilen);
    EXPECT_EQ(grid->Auswahl.AnzahlGewaehlte(), zeilen);
    fenster->Taste(Key::C, ModifierKeys::Control);
    EXPECT_EQ(Kopiert(), alles);
    EXPECT_EQ(meldungen, std::vector<std::u16string>());
}

TEST_F(Pflege, LeereZellenBehaltenIhrenPlatz) {
    grid->SetSelectionUnit(DataGridSelectionUnit::Cell);
    // Empty cells at both ends, then nothing but empty ones: a lost line break would shift rows or
    // leave some out.
    const std::vector<std::u16string> namen[] = {{u"", u"b", u"c", u""}, {u"", u"", u"", u""}};
    for (const auto& werte : namen) {
        for (int i = 0; i < 4; i++)
            Im(i).Name = werte[size_t(i)];
        grid->Zellen.Setze({{0, 4, 0, 1}});
        pflege.Kopiere(false);
        // Overwritten first, so that a row the paste misses shows up as "alt".
        for (int i = 0; i < 4; i++)
            Im(i).Name = u"alt";
        grid->Auswahl.SetzeAktuell(0);
        grid->SetzeAktuelleSpalte(name.get());
        pflege.PasteText(Kopiert());
        for (int i = 0; i < 4; i++)
            EXPECT_EQ(Im(i).Name, werte[size_t(i)]) << i;
    }
}

// The new rows stand between the old ones, which must not get their values.
TEST_F(Pflege, FuegtAuchInSortierteZeilenEin) {
    ansicht.KopfGeklickt(*name, false);
    grid->SetCanUserAddRows(true);
    Gehe(3, name);
    // Row 3 shows Quitte and is the last one, so two rows are added. Three lines of two values
    // make 6.
    EXPECT_EQ(pflege.PasteText(u"Dattel\t7\nÄhre\t8\nZwetschge\t9"), 6);
    EXPECT_EQ(meldungen, std::vector<std::u16string>());
    EXPECT_EQ(Im(2).Name, u"Dattel");
    // A line has values for name and anzahl only, so the price of Quitte stays.
    EXPECT_EQ(Im(2).Preis, 4);
    EXPECT_EQ(Im(4).Name, u"Ähre");
    EXPECT_EQ(Im(5).Name, u"Zwetschge");
    EXPECT_EQ(Im(0).Name + Im(1).Name + Im(3).Name, u"BirneÄpfelApfelsine");
    EXPECT_EQ(grid->Auswahl.AnzahlGewaehlte(), 3);
}

TEST_F(Pflege, SagtWasNichtPasst) {
    Gehe(2, anzahl);
    // Two columns remain from anzahl on. "x" is no number, 5 goes to preis, and "zu viel" finds no
    // column and is dropped without a message. 7 fits the last row, 8 and 9 find none: two values
    // written.
    EXPECT_EQ(pflege.PasteText(u"x\t5\tzu viel\r\n7\r\n8\r\n9\r\n"), 2);
    EXPECT_EQ(meldungen,
              std::vector<std::u16string>{
                  u"1 Werte liessen sich nicht einfügen: Zeile 3, Anzahl: „x“ ist keine ganze Zahl von "
                  u"-2147483648 bis 2147483647. 2 Zeilen passen nicht mehr in die Tabelle (CanUserAddRows "
                  u"ist aus)."});
    EXPECT_EQ(Im(2).Anzahl, 1);
    EXPECT_EQ(Im(2).Preis, 5);
    EXPECT_EQ(Im(3).Anzahl, 7);

    // Where nothing may be changed, nothing is.
    const std::u16string vorher = Gezeigte();
    // Three obstacles in turn: a read-only grid, a read-only column and an open edit.
    grid->SetIsReadOnly(true);
    EXPECT_EQ(pflege.PasteText(u"9\n9"), 0);
    grid->SetIsReadOnly(false);
    anzahl->SetIsReadOnly(true);
    EXPECT_EQ(pflege.PasteText(u"9\n9"), 0);
    Gehe(0, name);
    fenster->Tippe(u"Offen");
    EXPECT_EQ(pflege.PasteText(u"9\n9"), 0);
    fenster->Taste(Key::Escape);
    EXPECT_EQ(Gezeigte(), vorher);
    EXPECT_EQ(Im(2).Anzahl, 1);

    // One line that is too long is no reason to leave out those behind it.
    Gehe(0, name);
    // 1000 tabs make 1001 values, one more than a row may have.
    pflege.PasteText(u"A" + std::u16string(1000, u'\t') + u"\nB\nC");
    EXPECT_EQ(Im(1).Name + Im(2).Name, u"BC");
}

TEST_F(Pflege, KopiertNichtMehrAlsErlaubt) {
    grid->SelectAll();
    pflege.SetKopierZeichenGrenze(25);
    pflege.Kopiere(false);
    // The first line has 13 characters with its break, the second 12: just the 25 allowed.
    EXPECT_EQ(Kopiert(), u"Birne\t3\t2,5\r\nÄpfel\t12\t1,2");
    pflege.SetKopierZeichenGrenze(3);
    pflege.Kopiere(true);
    // Still the earlier text, as not even one row fitted.
    EXPECT_EQ(Kopiert(), u"Birne\t3\t2,5\r\nÄpfel\t12\t1,2");
    EXPECT_EQ(
        meldungen,
        (std::vector<std::u16string>{
            u"Die Auswahl ist zu gross für die Zwischenablage (höchstens 100000 Zeilen und 25 Zeichen); "
            u"kopiert werden nur die ersten 2 Zeilen.",
            u"Schon die erste gewählte Zeile ist länger als 3 Zeichen (KopierZeichenGrenze); es wurde "
            u"nichts kopiert."}));
    EXPECT_THROW(pflege.SetKopierZeichenGrenze(0), ArgumentOutOfRangeException);
}

// Dragging -----------------------------------------------------------------------------------------------

TEST_F(Pflege, GewaehlteZeilenLassenSichZiehen) {
    Ref<Eingabe::DataObject> daten;
    // The event comes before the drag itself, so the data can be checked without a drop.
    pflege.ZiehenBeginnt += [&](DataGrid&, Eingabe::ZiehenBeginntEventArgs& e) { daten = e.Daten; };
    grid->SetCanUserDragRows(true);
    grid->Auswahl.Fuege(0, 2);
    // Presses on a selected row; ZiehtVielleicht refuses others.
    fenster->Druecke({50, 50});
    fenster->Bewege({60, 90});
    fenster->Bewege({60, 100});
    ASSERT_TRUE(daten);
    EXPECT_EQ(daten->GetText(), u"Birne\t3\t2,5\r\nÄpfel\t12\t1,2");
    EXPECT_EQ(Als<ListenEintraege>(daten->GetData(Listenziehen::Format))->Eintraege[1].Element,
              liste->Item(1));
    fenster->Lasse({60, 100});
}

// Cells --------------------------------------------------------------------------------------------------

class Zellen : public Tabellenprobe {
protected:
    Zellen() { grid->SetSelectionUnit(DataGridSelectionUnit::CellOrRowHeader); }
    using Bereiche = std::vector<DataGridCellRange>;
    Bereiche Gewaehlte() { return {grid->Zellen.Bereiche().begin(), grid->Zellen.Bereiche().end()}; }
};

TEST_F(Zellen, WerdenMitZeigerUndTastenGewaehlt) {
    fenster->Druecke({50, 50});
    fenster->Bewege({160, 110});
    fenster->Lasse({160, 110});
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 3, 0, 2}}));
    fenster->BehalteBild(u"tabelle-zellen");
    EXPECT_EQ(grid->Auswahl.AnzahlGewaehlte(), 3);
    fenster->Gehalten = ModifierKeys::Control;
    fenster->Klicke({260, 145});
    // Control adds a range and leaves the first one alone.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 3, 0, 2}, {3, 4, 2, 3}}));
    fenster->Gehalten = ModifierKeys::None;
    fenster->Taste(Key::Up, ModifierKeys::Shift);
    fenster->Taste(Key::Left, ModifierKeys::Shift);
    // Shift moves only the end of the last range; its start stays at row 3, column 2.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 3, 0, 2}, {2, 4, 1, 3}}));

    liste->Insert(1, Neu<Obst>());
    liste->RemoveAt(4);
    // The insert falls inside the first range, which grows to four rows, and pushes the second to
    // rows 3 and 4. Removing row 4 leaves that one a single row.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 4, 0, 2}, {3, 4, 1, 3}}));
    grid->Anordnung.VerschiebeSpalte(*name, 2); // the cells go with their columns
    // The order is now anzahl, preis, name, so the first range, over name and anzahl, splits in
    // two.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 4, 0, 1}, {0, 4, 2, 3}, {3, 4, 0, 2}}));
    grid->Anordnung.VerschiebeSpalte(*name, 0);
    grid->Columns().RemoveAt(2);
    // Back in the old order the split ranges stay split, and the last one loses preis.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 4, 1, 2}, {0, 4, 0, 1}, {3, 4, 1, 2}}));
    fenster->Klicke({50, 50});
    fenster->Taste(Key::Tab);
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 1, 1, 2}}));
    fenster->Taste(Key::Tab);
    // Only two columns are left, so the second Tab goes on in the next row.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{1, 2, 0, 1}}));
}

TEST_F(Zellen, BleibenWasGewaehltWar) {
    auto waehle = [&](int32_t zeile, ModifierKeys tasten) {
        grid->KlickeZelle(zeile, 0, false, tasten, true);
    };
    waehle(3, ModifierKeys::None);
    Lege(u"Kaki", 1, 1);
    // A row appended behind the selection doesn't change it.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{3, 4, 0, 1}}));
    liste->Insert(0, Neu<Obst>());
    waehle(5, ModifierKeys::Shift);
    // The insert at 0 moved the selected row to 4 and the start of the range with it, so Shift
    // reaches from 4 to 5.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{4, 6, 0, 1}}));

    grid->SetSelectionMode(SelectionMode::Single);
    // Single cuts the range down to its first row, and SelectAll doesn't widen it again.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{4, 5, 0, 1}}));
    grid->SelectAll();
    EXPECT_EQ(Gewaehlte(), (Bereiche{{4, 5, 0, 1}}));
    grid->SetSelectedIndex(2);
    EXPECT_EQ(Gewaehlte(), (Bereiche{{2, 3, 0, 1}}));
    grid->SetSelectedIndex(-1);
    EXPECT_EQ(Gewaehlte(), Bereiche());
}

TEST_F(Zellen, ZeilenkoepfeWaehlenGanzeZeilen) {
    grid->SetHeadersVisibility(DataGridHeadersVisibility::All);
    fenster->Bilder();
    fenster->Druecke({10, 80});
    fenster->Bewege({10, 140});
    fenster->Lasse({10, 140});
    // Dragging over the headers of rows 1 to 3 takes in all three columns.
    EXPECT_EQ(Gewaehlte(), (Bereiche{{1, 4, 0, 3}}));
    fenster->Klicke({10, 10}); // the corner
    EXPECT_EQ(Gewaehlte(), (Bereiche{{0, 4, 0, 3}}));
    grid->SetSelectionUnit(DataGridSelectionUnit::FullRow);
    fenster->Klicke({10, 80});
    EXPECT_EQ(grid->SelectedIndex(), 1);
    // With whole rows as the unit, the row is selected but no range of cells.
    EXPECT_EQ(Gewaehlte(), Bereiche());
}

} // namespace
} // namespace Tervan::UI::Controls
