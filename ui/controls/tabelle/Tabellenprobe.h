/*
 * Gives the grid tests a window with a table of four fruits in three bound columns, and helpers to
 * add rows, read them and listen to events. The constructor fills columns and list before it binds
 * the list to the grid. From its end until the destructor, unhandled exceptions are collected in
 * meldungen, where a test can look at them.
 */
#pragma once

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/core/Anwendung.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {

struct Obst : Objekt {
    std::u16string Name;
    int Anzahl = 0;
    double Preis = 0;
    DateTime Ernte;
};

/// A table of fruit in a window. For tests.
class Tabellenprobe : public testing::Test {
protected:
    Tabellenprobe() {
        name = Spalte(u"Name", &Obst::Name);
        anzahl = Spalte(u"Anzahl", &Obst::Anzahl);
        preis = Spalte(u"Preis", &Obst::Preis);
        Lege(u"Birne", 3, 2.5);
        Lege(u"Äpfel", 12, 1.2);
        Lege(u"Quitte", 1, 4);
        Lege(u"Apfelsine", 3, 0.8);
        grid->SetItemsSource(liste);
        fenster->Bilder();
        Anwendung::UnhandledException += gemeldet_;
    }
    // The event is static and outlives the test, while the callback holds this; it must be taken
    // off again.
    ~Tabellenprobe() override { Anwendung::UnhandledException -= gemeldet_; }

    // T follows from the member pointer, so one function serves text, whole numbers and decimals.
    // The path reads and writes the field directly, and the header also names the path.
    template <typename T>
    Ref<DataGridTextColumn> Spalte(std::u16string kopf, T Obst::*feld) {
        auto spalte = Neu<DataGridTextColumn>();
        spalte->SetHeader(kopf);
        // Three columns take 330 of the window's 400, so all of them can be clicked.
        spalte->SetWidth(Layout::GridLength::Pixel(110));
        spalte->SetBinding(Zellbindung::Aus(Bindung::BindingPath::Stufe<Obst, T>(
                                                kopf, [feld](Obst& obst) { return obst.*feld; },
                                                [feld](Obst& obst, const T& wert) { obst.*feld = wert; }),
                                            true));
        grid->Columns().Add(spalte);
        return spalte;
    }
    Ref<Obst> Lege(std::u16string_view was, int wieViele, double kosten) {
        auto obst = Neu<Obst>();
        obst->Name = was;
        obst->Anzahl = wieViele;
        obst->Preis = kosten;
        liste->Add(obst);
        return obst;
    }
    // Counts in the list, not in the grid: after sorting or filtering, the same number can mean
    // another fruit there.
    Obst& Im(int zeile) { return *Als<Obst>(liste->Item(zeile)); }
    /// The names as the rows stand in the grid.
    std::u16string Gezeigte() {
        std::u16string namen;
        for (int32_t i = 0; i < grid->ZaehleZeilen(); i++)
            namen += (i ? u" " : u"") + Als<Obst>(grid->ZeileBei(i))->Name;
        return namen;
    }
    void Gehe(int zeile, const Ref<DataGridTextColumn>& spalte) {
        grid->SetSelectedIndex(zeile);
        grid->SetzeAktuelleSpalte(spalte.get());
        grid->Focus();
        grid->Bearbeitung.SetRuht(false);
        grid->Auffrischen();
    }
    template <typename TArgs, typename F>
    void Bei(const RoutedEvent<TArgs>& ereignis, F handler) {
        grid->AddHandler(ereignis, [handler](UIElement&, TArgs& e) { handler(e); });
    }

    // Members are built in this order: the German culture before the grid, so that 2.5 is shown as
    // 2,5, and the grid before the window that takes it.
    Kulturwechsel deutsch{u"de-DE"};
    Ref<ObservableCollection> liste = Neu<ObservableCollection>();
    Ref<DataGrid> grid = Neu<DataGrid>();
    Ref<DataGridTextColumn> name, anzahl, preis;
    Hosts::Probefenster fenster{grid, 400, 240};
    std::vector<std::u16string> meldungen; // what the application was told

private:
    Rueckruf<UnbehandelteAusnahmeEventArgs&> gemeldet_ = [this](UnbehandelteAusnahmeEventArgs& e) {
        meldungen.push_back(Beschreibe(e.Ausnahme).Nachricht);
        e.Handled = true;
    };
};

} // namespace Tervan::UI::Controls
