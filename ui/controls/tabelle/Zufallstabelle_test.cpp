/*
 * Drives the grid with 2000 random actions while the handlers of nine events throw, swap the
 * source or change rows and columns in the middle of them. An event calls Stoere, which may call
 * Handle, which can raise further events; tiefe_ limits that nesting. After each action the test
 * checks selection and cell ranges against the row count, and at the end it goes through the
 * exceptions that the base class collected in meldungen.
 */
#include "ui/controls/tabelle/Tabellenprobe.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"

#include <random>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;

/// The user does anything, and the handlers of all events do anything in the middle of it.
class Zufallstabelle : public Tabellenprobe {
protected:
    Zufallstabelle() {
        grid->SetCanUserAddRows(true);
        grid->SetHeadersVisibility(DataGridHeadersVisibility::All);
        grid->Pflege.NewItemFactory = [] { return Neu<Obst>(); };
        auto stoere = [this](RoutedEventArgs&) { Stoere(); };
        Bei(DataGrid::BeginningEditEvent, stoere);
        Bei(DataGrid::CellEditEndingEvent, stoere);
        Bei(DataGrid::CellEditEndedEvent, stoere);
        Bei(DataGrid::SortingEvent, stoere);
        Bei(DataGrid::SelectionChangedEvent, stoere);
        Bei(DataGrid::CurrentCellChangedEvent, stoere);
        Bei(DataGrid::RowsDeletingEvent, stoere);
        Bei(DataGrid::AddingNewItemEvent, stoere);
        Bei(DataGrid::ColumnReorderedEvent, stoere);
    }
    int Wuerfle(int seiten) { return int(zufall_() % unsigned(seiten)); }
    template <size_t N>
    void Eines(const std::function<void()> (&taten)[N]) {
        taten[Wuerfle(N)]();
    }
    Ref<DataGridTextColumn> EineSpalte() { return std::array{name, anzahl, preis}[size_t(Wuerfle(3))]; }
    // Gives 0 for an empty grid too, so the actions also ask for a row that doesn't exist.
    int EineZeile() { return Wuerfle(std::max(1, grid->ZaehleZeilen())); }

    /// In one of eight events, and not without end.
    void Stoere() {
        // Up to three disturbances can be nested: with tiefe_ at 2 one more may begin, at 3 the
        // event passes without a draw.
        if (tiefe_ > 2 || Wuerfle(8) != 0)
            return;
        tiefe_++;
        // The count must go down even when the disturbance throws, as the first entry does.
        // Otherwise tiefe_ would stay at 3 before long and no disturbance would run again.
        Endlich([&] { Eines(stoerungen_); }, [&] { tiefe_--; });
    }
    void Handle() { Eines(handlungen_); }
    /// So that there is something to do.
    void Richte() {
        // Undoes what disturbances leave behind: a read-only grid, no source, missing columns, too
        // few rows. Without it, more and more of the actions would find nothing to work on.
        grid->SetIsReadOnly(false);
        grid->SetItemsSource(liste);
        for (const auto& spalte : {name, anzahl, preis})
            if (!spalte->Grid())
                grid->Columns().Add(spalte);
        while (liste->Count() < 5)
            Lege(u"Beere", Wuerfle(3), Wuerfle(20));
    }

private:
    void Spalten() {
        const auto spalte = EineSpalte();
        if (spalte->Grid())
            grid->Columns().RemoveAt(grid->Columns().IndexOf(spalte.get()));
        else
            grid->Columns().Insert(Wuerfle(grid->Columns().Count() + 1), spalte);
    }

    // The number must match the entries: a larger one leaves empty functions, which throw
    // std::bad_function_call when drawn. The entries hold only this, so they can use zufall_
    // although it is declared further down.
    const std::function<void()> stoerungen_[12] = {
        [] { throw InvalidOperationException(u"Nein."); },
        [&] { Spalten(); },
        [&] { grid->SetItemsSource(nullptr); },
        [&] { grid->SetItemsSource(liste); },
        [&] { liste->Clear(); },
        [&] { Lege(u"Neu", Wuerfle(9), 1); },
        [&] { liste->Count() ? liste->RemoveAt(Wuerfle(liste->Count())) : void(); },
        [&] { grid->Bearbeitung.Beende(DataGridEditAction(Wuerfle(2))); },
        [&] { grid->Bearbeitung.Beginne(); },
        [&] { grid->SetIsReadOnly(Wuerfle(2)); },
        [&] { grid->SetSelectionUnit(DataGridSelectionUnit(Wuerfle(3))); },
        [&] { Handle(); },
    };
    const std::function<void()> handlungen_[16] = {
        [&] {
            // Covers the whole window of the base class, 400 by 240, headers and empty space
            // included.
            fenster->Klicke({Wuerfle(400) * 1.0, Wuerfle(240) * 1.0});
        },
        [&] {
            // Pressing, moving and letting go are drawn singly, so a drag can last over many other
            // actions, and a release can come without a press.
            fenster->Druecke({Wuerfle(400) * 1.0, Wuerfle(240) * 1.0});
        },
        [&] {
            fenster->Bewege({Wuerfle(400) * 1.0, Wuerfle(240) * 1.0});
        },
        [&] {
            fenster->Lasse({Wuerfle(400) * 1.0, Wuerfle(240) * 1.0});
        },
        [&] {
            // 7 is a number, x is not, and - is only the beginning of one.
            fenster->Tippe(std::array{u"7", u"x", u"-"}[size_t(Wuerfle(3))]);
        },
        [&] {
            constexpr Key tasten[] = {Key::Up,    Key::Down,   Key::Left,   Key::Right, Key::Tab, Key::F2,
                                      Key::Enter, Key::Escape, Key::Delete, Key::Space, Key::End};
            constexpr ModifierKeys dazu[] = {ModifierKeys::None, ModifierKeys::Shift, ModifierKeys::Alt};
            fenster->Taste(tasten[Wuerfle(int(std::size(tasten)))], dazu[Wuerfle(3)]);
        },
        [&] {
            fenster->Taste(std::array{Key::A, Key::C, Key::V}[size_t(Wuerfle(3))], ModifierKeys::Control);
        },
        [&] { grid->Ansicht.KopfGeklickt(*EineSpalte(), Wuerfle(2)); },
        [&] {
            // Half of the draws clear the filter, so the table doesn't stay nearly empty.
            EineSpalte()->SetFilterText(std::array{u"", u"", u">2", u"e"}[size_t(Wuerfle(4))]);
        },
        [&] {
            // The void cast gives both branches the same type.
            grid->Ansicht.GroupColumns().Count() ? grid->Ansicht.GroupColumns().Clear()
                                                 : void(grid->Ansicht.GroupColumns().Add(EineSpalte()));
        },
        [&] { grid->Ansicht.SchalteGruppe(0, EineZeile()); },
        [&] { grid->Pflege.PasteText(u"a\t1\t2\nb\n3"); },
        [&] { grid->Pflege.AddNewRow(); },
        [&] { grid->Pflege.DeleteSelectedRows(); },
        [&] { grid->SetSelectedIndex(EineZeile()); },
        [&] { grid->SetShowFilterRow(Wuerfle(2)); },
    };
    // A fixed seed, so that each run draws the same numbers.
    std::mt19937 zufall_{7};
    int tiefe_ = 0;
};

TEST_F(Zufallstabelle, Uebersteht) {
    for (int i = 0; i < 2000; i++) {
        Anwendung::Versuche([&] { Handle(); });
        if (Wuerfle(3) == 0)
            fenster->Bilder(5);
        if (Wuerfle(8) == 0)
            Anwendung::Versuche([&] { Richte(); });
        ASSERT_LE(grid->Auswahl.AnzahlGewaehlte(), grid->ZaehleZeilen()) << i;
        // Without rows the bound is 1, so that -1 and 0 both pass.
        ASSERT_LT(grid->SelectedIndex(), std::max(1, grid->ZaehleZeilen())) << i;
        // BisZeile lies one past the last row of the range, so it may equal the row count.
        for (const DataGridCellRange& bereich : grid->Zellen.Bereiche())
            ASSERT_LE(bereich.BisZeile, grid->ZaehleZeilen()) << i;
    }
    // Nein. comes from the first disturbance, and two more kinds of message are accepted by a part
    // of their text. Any other one fails the test.
    for (const auto& meldung : meldungen)
        ASSERT_TRUE(meldung == u"Nein." || meldung.find(u"einfügen") != meldung.npos ||
                    meldung.find(u"passen nicht") != meldung.npos)
            << NachUtf8(meldung);
}

} // namespace
} // namespace Tervan::UI::Controls
