/*
 * Runs edits from end to end: simulated keys, clicks and changes of the list act on a grid, and
 * the tests check the written values, the focus and whether an editor is still open. The fixture
 * records the action of each ended edit in enden, which grows through a whole test, so a
 * comparison at its end also reveals an edit that ended twice or unasked. The cases go from plain
 * typing over dates, templates and refused values to handlers that interfere, rows that move or
 * vanish, scrolling, and writing without an editor.
 */
#include "ui/controls/tabelle/Tabellenprobe.h"
#include "ui/controls/tabelle/spalten/DataGridTemplateColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/Validation.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using enum DataGridEditAction;

class Bearbeitung : public Tabellenprobe {
protected:
    Bearbeitung() {
        Bei(DataGrid::CellEditEndedEvent, [this](auto& e) { enden.push_back(e.Action); });
    }
    Zellbearbeitung& bearbeitung = grid->Bearbeitung;
    TextBox& feld = bearbeitung.TextEditor();
    std::vector<DataGridEditAction> enden;
};

TEST_F(Bearbeitung, SchreibtWasGetipptWird) {
    Gehe(0, name);
    // The first letter opens the editor and the others go into it, so the whole word must arrive.
    fenster->Tippe(u"Feige");
    EXPECT_EQ(fenster.Fokus(), &feld);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Im(0).Name, u"Feige");
    // Enter has committed and also moved one row down, which is where F2 now opens the editor.
    EXPECT_EQ(grid->SelectedIndex(), 1);

    fenster->Taste(Key::F2);
    // Äpfel has five letters; with all of them selected, the x replaces the whole name.
    EXPECT_EQ(feld.SelectionLength(), 5); // all of it
    fenster->Tippe(u"x");
    fenster->Taste(Key::Escape);
    EXPECT_EQ(Im(1).Name, u"Äpfel");
    EXPECT_EQ(fenster.Fokus(), grid.get());

    fenster->Taste(Key::F2);
    // Tab commits the unchanged name, too, and goes on to the number, which takes the 7. That
    // makes the third entry in enden; the click makes the fourth.
    fenster->Taste(Key::Tab);
    fenster->Tippe(u"7");
    fenster->Klicke({50, 50}); // another cell
    EXPECT_EQ(Im(1).Anzahl, 7);
    EXPECT_EQ(enden, (std::vector{Commit, Cancel, Commit, Commit}));
    // A space is no character that begins an edit.
    fenster->Tippe(u" ");
    EXPECT_FALSE(bearbeitung.IstOffen());
}

TEST_F(Bearbeitung, EinDatumBleibtWieEsDasteht) {
    using namespace std::chrono_literals;
    const Kulturwechsel englisch(u"en-US"); // there, the month comes first
    auto ernte = Spalte(u"Ernte", &Obst::Ernte);
    ernte->SetFormat(u"dd.MM.yyyy HH:mm");
    // The editor shows 04.03.2026 05:00. Removing the last digit and typing 7 gives 05:07, and the
    // date must still be the 4th of March, though the culture would read the 3rd of April.
    Im(0).Ernte = DateTime(2026, 3, 4, 5h);
    fenster->Bilder();
    Gehe(0, ernte);
    fenster->Taste(Key::F2);
    fenster->Taste(Key::End);
    fenster->Taste(Key::Back);
    fenster->Tippe(u"7");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Im(0).Ernte, DateTime(2026, 3, 4, 5h + 7min));
    // Enter has moved on to row 1, so the pasted texts go there. With the month first, 4/6/2026 is
    // the 6th of April; 13/4/2026 has no such month and is read with the day first; 05.04.2026
    // 00:00 follows the column's own format.
    const std::pair<const char16_t*, DateTime> eingefuegte[] = {
        {u"4/6/2026", {2026, 4, 6}},   // as everybody writes there
        {u"13/4/2026", {2026, 4, 13}}, // which is no date there
        {u"05.04.2026 00:00", {2026, 4, 5}},
        {u"20260407", {2026, 4, 7}}, // as programs export it
    };
    for (const auto& [text, tag] : eingefuegte) {
        grid->Pflege.PasteText(text);
        EXPECT_EQ(Im(1).Ernte, tag);
    }
    // Row 0 has 05:07 on that day and drops out, while row 1 has the 7th of April by now.
    ernte->SetFilterText(u"> 04.03.2026 23:00");
    EXPECT_EQ(Gezeigte(), u"Äpfel");
    ernte->SetFormat(u"g");
    // With this format the month comes first again. Read as the 4th of January, the filter would
    // let row 0 through as well.
    ernte->SetFilterText(u"> 4/1/2026");
    EXPECT_EQ(Gezeigte(), u"Äpfel");
}

TEST_F(Bearbeitung, AuchVorlagenZeigenWasGeschriebenWurde) {
    Ref<TextBlock> text;
    auto spalte = Neu<DataGridTemplateColumn>();
    spalte->SetCellTemplate(Neu<DataTemplate>([&](Objekt* obst) {
        auto block = Neu<TextBlock>();
        // The block copies the name only when its data context is set, so it shows a new name only
        // if the grid sets the context anew.
        block->Abonniere(FrameworkElement::DataContextProperty, [](TervanObject& b, Objekt*, Objekt* neu) {
            static_cast<TextBlock&>(b).SetText(neu ? static_cast<Obst*>(neu)->Name : u"");
        });
        if (obst == liste->Item(0))
            text = block;
        return block;
    }));
    grid->Columns().Add(spalte);
    fenster->Bilder();
    Gehe(0, name);
    fenster->Tippe(u"Feige");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(text->Text(), u"Feige") << "though the item tells nobody";
    for (const bool sortiert : {false, true}) {
        if (sortiert)
            grid->Ansicht.KopfGeklickt(*name, false);
        Im(0).Name = sortiert ? u"Zitrone" : u"Dattel"; // which goes to another place
        // Putting the same item in its own place is how the list reports a change that the item
        // itself doesn't announce.
        liste->Replace(0, liste->Item(0));
        fenster->Bilder();
        EXPECT_EQ(text->Text(), Im(0).Name) << "though it is the same item";
    }
    int male = 0; // as a slider does whose program puts each change into the list
    // The handler replaces the item from within its own notification. The limit of 9 lets an
    // endless cycle fail at the count instead of hanging the test.
    text->Abonniere(FrameworkElement::DataContextProperty, [&](TervanObject&, Objekt*, Objekt*) {
        if (++male < 9)
            liste->Replace(0, liste->Item(0));
    });
    liste->Replace(0, liste->Item(0));
    EXPECT_EQ(male, 2);
}

TEST_F(Bearbeitung, EineVorlageBehaeltWasManDarinTippt) {
    auto spalte = Neu<DataGridTemplateColumn>();
    Ref<TextBox> oberstes;
    spalte->SetCellTemplate(Neu<DataTemplate>([&](Objekt* obst) {
        auto text = Neu<TextBox>();
        // Each new data context empties the box. Its text therefore tells whether the grid has set
        // the context again: "neu" must outlive the move to row 2, and be gone after the move
        // back, when the box is read-only.
        text->Abonniere(FrameworkElement::DataContextProperty,
                        [](TervanObject& b, Objekt*, Objekt*) { static_cast<TextBox&>(b).SetText(u""); });
        if (obst == liste->Item(0))
            oberstes = text;
        return text;
    }));
    grid->Columns().Insert(0, spalte);
    fenster->Bilder();
    oberstes->Focus();
    fenster->Tippe(u"neu");
    liste->Move(0, 2);
    fenster->Bilder();
    EXPECT_EQ(oberstes->Text(), u"neu");
    oberstes->SetIsReadOnly(true); // who only reads there sees what the item has
    liste->Move(2, 0);
    fenster->Bilder();
    EXPECT_EQ(oberstes->Text(), u"");
}

TEST_F(Bearbeitung, GehtMitIhrerZeile) {
    for (const bool sortiert : {false, true}) {
        if (sortiert)
            grid->Ansicht.KopfGeklickt(*name, false);
        Gehe(1, anzahl);
        // Held by reference, because its index changes with each insertion and move below.
        const Ref<Obst> obst = Als<Obst>(grid->ZeileBei(1));
        // Rows are inserted, moved and replaced between the digits. Only one edit that lives
        // through all of it gives 456; a new one would start over with the digit just typed.
        for (const auto* ziffer : {u"4", u"5", u"6"}) {
            fenster->Tippe(ziffer);
            liste->Insert(0, Neu<Obst>());
            Lege(u"Zwetschge", 0, 0);
            fenster->Bilder();
            liste->Move(0, liste->Count() - 1);
            fenster->Bilder();
            for (int32_t i = 0; i < liste->Count(); i++) // they have other values by now
                liste->Replace(i, liste->Item(i));
            fenster->Bilder();
        }
        EXPECT_EQ(fenster.Fokus(), &feld);
        fenster->Taste(Key::Enter);
        EXPECT_EQ(obst->Anzahl, 456);
    }
    // One commit for each of the two passes, and nothing in between.
    EXPECT_EQ(enden.size(), 2u);
    Gehe(1, anzahl);
    fenster->Tippe(u"7");
    // Without its row, an edit has nowhere to write and must close.
    liste->Remove(grid->ZeileBei(1));
    EXPECT_FALSE(bearbeitung.IstOffen());
}

TEST_F(Bearbeitung, EinAbgelehnterWertBleibtStehen) {
    Gehe(0, anzahl);
    fenster->Tippe(u"viele");
    // Both keys try to commit and must leave the focus in the editor, with the current cell
    // unmoved.
    for (const Key taste : {Key::Enter, Key::Tab}) {
        fenster->Taste(taste);
        EXPECT_EQ(fenster.Fokus(), &feld);
    }
    // A click on another row is refused as well: the text stays, and so does the selection of row
    // 0.
    fenster->Klicke({50, 110});
    EXPECT_EQ(feld.Text(), u"viele");
    EXPECT_EQ(feld.Automation().Name(), u"Anzahl");
    // The same message serves the validation and the help text for assistive technology.
    EXPECT_EQ(feld.GetValue(Bindung::Validation::FehlerProperty), feld.Automation().HelpText());
    EXPECT_EQ(feld.Automation().HelpText(), u"„viele“ ist keine ganze Zahl von -2147483648 bis 2147483647.");
    fenster->BehalteBild(u"tabelle-fehler");
    grid->SetTheme(&Themes::Fluent::Dunkel());
    fenster->BehalteBild(u"tabelle-fehler-dunkel");
    EXPECT_EQ(grid->SelectedIndex(), 0);
    fenster->Taste(Key::Escape);
    EXPECT_EQ(Im(0).Anzahl, 3);
    EXPECT_FALSE(feld.GetValue(Bindung::Validation::HasErrorProperty));
    // The refused attempts count as no end, so Escape leaves the only entry.
    EXPECT_EQ(enden, std::vector{Cancel});
}

// Each handler does something else in the middle of an edit.
TEST_F(Bearbeitung, HandlerDuerfenAlles) {
    std::function<void()> stoere;
    // Exchanged before it is called, so that each disturbance runs once, even if it leads to
    // another edit.
    Bei(DataGrid::BeginningEditEvent, [&](auto&) { std::exchange(stoere, [] {})(); });
    // Undoes what the previous case has broken (read-only, source, column), then begins an edit
    // with the given disturbance and tells whether it is open after a layout.
    auto beginne = [&](std::function<void()> stoerung) {
        grid->SetIsReadOnly(false);
        grid->SetItemsSource(liste);
        if (!name->Grid())
            grid->Columns().Insert(0, name);
        Gehe(0, name);
        stoere = std::move(stoerung);
        fenster->Taste(Key::F2);
        fenster->Bilder();
        return bearbeitung.IstOffen();
    };
    EXPECT_FALSE(beginne([&] { grid->SetIsReadOnly(true); }));
    EXPECT_FALSE(beginne([&] { grid->SetItemsSource(Neu<ObservableCollection>()); }));
    EXPECT_FALSE(beginne([&] { grid->SetItemsSource(nullptr); }));
    EXPECT_FALSE(beginne([&] { grid->Columns().RemoveAt(0); }));
    EXPECT_FALSE(beginne([&] { liste->RemoveAt(0); }));
    // An exception is no refusal: the edit begins all the same, and the message turns up in
    // meldungen.
    EXPECT_TRUE(beginne([&] { throw InvalidOperationException(u"Nein."); })); // the application takes that
    EXPECT_EQ(meldungen, std::vector<std::u16string>{u"Nein."});
}

TEST_F(Bearbeitung, HandlerDuerfenAllesAmEnde) {
    std::function<void(DataGridCellEditEndingEventArgs&)> stoere;
    Bei(DataGrid::CellEditEndingEvent,
        [&](DataGridCellEditEndingEventArgs& e) { std::exchange(stoere, [](auto&) {})(e); });
    // Escape comes after the state is read. It closes an editor that stayed open, so the next case
    // doesn't begin inside of it.
    auto beende = [&](auto stoerung) {
        grid->SetItemsSource(liste);
        Gehe(0, name);
        fenster->Tippe(u"Neu");
        stoere = stoerung;
        fenster->Taste(Key::Enter);
        fenster->Bilder();
        const bool offen = bearbeitung.IstOffen();
        fenster->Taste(Key::Escape);
        return offen;
    };
    EXPECT_TRUE(beende([](auto& e) { e.Cancel = true; }));
    // The handler ends the edit itself while it is being committed; the outer commit must notice
    // and write nothing.
    EXPECT_FALSE(beende([&](auto&) { bearbeitung.Beende(Cancel); }));
    EXPECT_FALSE(beende([&](auto&) { grid->SetItemsSource(nullptr); }));
    EXPECT_FALSE(beende([&](auto&) { grid->Columns().Clear(); }));
    // The case before has cleared the columns, and the next one needs this cell again.
    grid->Columns().Add(name);
    // None of the four cases so far may have written its text.
    EXPECT_EQ(Im(0).Name, u"Birne");
    // A nested commit returns false while the outer one is under way, and the exception after it
    // doesn't stop the outer one from writing.
    EXPECT_FALSE(beende([&](auto&) {
        EXPECT_FALSE(bearbeitung.Beende(Commit)); // it is ending
        throw InvalidOperationException(u"Nein.");
    }));
    EXPECT_EQ(Im(0).Name, u"Neu");
}

TEST_F(Bearbeitung, FolgtDenZeilen) {
    auto tippe = [&](int zeile) {
        Gehe(zeile, name);
        fenster->Tippe(u"Neu");
    };
    tippe(1);
    // The edited row goes from 1 to 2, and the value must follow it there.
    liste->Insert(0, Neu<Obst>());
    fenster->Taste(Key::Enter); // the value goes to the row that it was typed for
    EXPECT_EQ(Im(2).Name, u"Neu");
    tippe(0);
    // Removing the edited row cancels its edit. Birne, which the insertion had pushed to row 1, is
    // first again.
    liste->RemoveAt(0);
    EXPECT_EQ(Im(0).Name, u"Birne");
    EXPECT_EQ(enden, (std::vector{Commit, Cancel}));
}

TEST_F(Bearbeitung, BleibtWennSichAnderesAendert) {
    Gehe(1, anzahl);
    // None of these changes concerns the edited cell itself, so the editor must keep its text
    // through each of them.
    const std::function<void()> aenderungen[] = {
        [&] { preis->SetFormat(u"0.00"); }, [&] { grid->Columns().RemoveAt(0); },
        [&] { grid->Columns().Insert(0, name); }, [&] { preis->SetFilterText(u"<4"); },
        [&] { grid->Ansicht.VerwerfeSortierung(); }};
    for (const auto& aendere : aenderungen) {
        fenster->Tippe(u"1");
        aendere();
        fenster->Bilder();
    }
    preis->SetFilterText(u">4"); // hides the row
    fenster->Tippe(u"2");        // meant for it, and for no other
    fenster->Bilder();
    // Five changes with a 1 before each give 11111. Hiding the row commits that, and the 2 typed
    // afterwards must not be added or open another edit.
    EXPECT_EQ(Im(1).Anzahl, 11111);
    EXPECT_EQ(enden, std::vector{Commit});
}

TEST_F(Bearbeitung, WerTipptTrifftKeineAndereZeile) {
    auto vorlage = Neu<DataGridTemplateColumn>();
    vorlage->SetWidth(Layout::GridLength::Pixel(64));
    vorlage->SetCellTemplate(Neu<DataTemplate>([](Objekt*) { return Neu<TextBox>(); }));
    grid->Columns().Insert(0, vorlage);
    // Four cases: the click goes into the template's text box (x = 30 in a column of 64) or onto
    // an ordinary cell (x = 100), and then either all rows go and return or only the first one is
    // removed.
    for (const bool imFeld : {true, false})
        for (const bool alles : {true, false}) {
            fenster->Bilder();
            fenster->Klicke({imFeld ? 30. : 100., 50});
            fenster->Tippe(u"a");
            EXPECT_TRUE(Als<TextBox>(fenster.Fokus()));
            std::vector<Ref<Objekt>> zeilen;
            for (const Ref<Objekt>& zeile : *liste)
                zeilen.push_back(zeile);
            if (alles)
                liste->Clear();
            else
                liste->RemoveAt(0);
            for (const auto& zeile : zeilen)
                if (alles)
                    liste->Insert(0, zeile);
            // Taken after the change of the list: from here on, neither b nor Delete may alter a
            // row that has slid into the place.
            const std::u16string vorher = Gezeigte();
            fenster->Bilder();
            EXPECT_EQ(fenster.Fokus(), grid.get());
            fenster->Tippe(u"b");
            fenster->Taste(Key::Delete);
            EXPECT_FALSE(bearbeitung.IstOffen());
            EXPECT_EQ(Gezeigte(), vorher);
            // Down is a deliberate choice of a row, after which typing opens an editor again.
            fenster->Taste(Key::Down);
            fenster->Tippe(u"c");
            EXPECT_TRUE(bearbeitung.IstOffen());
            fenster->Taste(Key::Escape);
        }
}

TEST_F(Bearbeitung, AuchAusserSicht) {
    for (int i = 0; i < 500; i++)
        Lege(u"Beere", i, 0);
    Gehe(0, name);
    // The current cell is far out of sight now; typing must bring it back, down to offset 0.
    grid->Flaeche().SetOffset({0, 5000});
    fenster->Bilder();
    fenster->Tippe(u"Kiwi");
    EXPECT_EQ(grid->Flaeche().Offset().Y, 0);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Im(0).Name, u"Kiwi");

    int gefragt = 0; // for a value that is refused only when the row goes out of sight, not as long as it is
    Bei(DataGrid::CellEditEndingEvent, [&](auto&) { gefragt++; });
    Gehe(0, anzahl);
    fenster->Tippe(u"viele");
    for (int i = 1; i <= 2; i++) {
        // Three offsets out of sight in each round, but only one question: gefragt is 1 after the
        // first round and 2 after the second.
        for (const double y : {5000, 5100, 5200}) {
            grid->Flaeche().SetOffset({0, y});
            fenster->Bilder();
        }
        EXPECT_EQ(gefragt, i);
        grid->Flaeche().SetOffset({0, 0});
        fenster->Bilder();
    }
    // Refused both times, the edit is still there.
    EXPECT_TRUE(bearbeitung.IstOffen());
}

TEST_F(Bearbeitung, SchreibtSofort) {
    std::u16string meldung;
    // Writes to a cell without opening an editor; on refusal the reason arrives in meldung.
    EXPECT_TRUE(bearbeitung.SchreibeSofort(1, *anzahl, u"40", meldung));
    EXPECT_EQ(Im(1).Anzahl, 40);
    EXPECT_FALSE(bearbeitung.SchreibeSofort(1, *anzahl, u"x", meldung));
    EXPECT_EQ(meldung, u"„x“ ist keine ganze Zahl von -2147483648 bis 2147483647.");
    EXPECT_FALSE(bearbeitung.SchreibeSofort(1, *anzahl, std::nullopt, meldung));
    EXPECT_EQ(meldung, u"Die Zelle ist schreibgeschützt.");
    // Of the three calls so far, only two have left an entry.
    EXPECT_EQ(enden, (std::vector{Commit, Cancel}));
    const auto ernte = Spalte(u"Ernte", &Obst::Ernte);
    ernte->SetFormat(u"MM/dd/yyyy");
    // The column's format puts the month first, which makes this the 4th of March.
    EXPECT_TRUE(bearbeitung.SchreibeSofort(1, *ernte, u"03/04/2026", meldung));
    EXPECT_EQ(Im(1).Ernte, DateTime(2026, 3, 4)) << "as the column writes it";
}

} // namespace
} // namespace Tervan::UI::Controls
