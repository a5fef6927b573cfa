/*
 * Gives tables a compact look and turns raw input on them into callbacks. BeiWahl reports taps on
 * rows and the Enter key. BeiEingabe follows one cell edit through four handlers that share a
 * flag: the start clears it, typing or Enter sets it, and the end of the edit reads it.
 */
#include "app/werkzeuge/Werkzeugtabelle.h"

#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::Studio::App {

using UI::UIElement;
using UI::Controls::DataGrid;

void MacheNiedrig(DataGrid& tabelle) {
    tabelle.SetRowHeight(26);
    tabelle.Resources().Setze(UI::Themes::Tabelle::ZellAbstand, {6, 0, 6, 0});
}

void BeiWahl(DataGrid& tabelle, std::function<bool()> folge) {
    // Of a double click, the second press would bring the keyboard back to the table.
    for (const auto* klick : {&UIElement::TappedEvent, &UIElement::DoubleTappedEvent})
        tabelle.Flaeche().AddHandler(*klick, [folge](UIElement&, UI::Eingabe::TappedEventArgs& e) {
            // Taps for whose source no row is found call nothing.
            if (e.Source->Naechstes<UI::Controls::DataGridRow>())
                folge();
        });
    // Enter counts as handled only if folge had something to do; without a selected row, the typed
    // BeiWahl answers false here.
    tabelle.AddHandler(UIElement::PreviewKeyDownEvent, [folge](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        if (e.Key == UI::Eingabe::Key::Enter)
            e.Handled = folge();
    });
}

void BeiEingabe(DataGrid& tabelle, const UI::Controls::DataGridColumn& spalte,
                std::function<void(Objekt& zeile)> folge) {
    using namespace UI::Controls;
    // Shared, because each handler is a closure of its own and all must see the same flag.
    const auto gemeint = std::make_shared<bool>(false);
    tabelle.AddHandler(DataGrid::BeginningEditEvent,
                       [gemeint](UIElement&, DataGridBeginningEditEventArgs&) { *gemeint = false; });
    tabelle.AddHandler(
        UIElement::TextInputEvent,
        [gemeint](UIElement&, UI::Eingabe::TextInputEventArgs&) { *gemeint = true; }, true);
    tabelle.AddHandler(UIElement::PreviewKeyDownEvent, [gemeint](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        *gemeint |= e.Key == UI::Eingabe::Key::Enter;
    });
    // The column is captured by address and only compared, never read.
    tabelle.AddHandler(DataGrid::CellEditEndedEvent, [=, gemeinte = &spalte, t = &tabelle](
                                                         UIElement&, DataGridCellEditEndingEventArgs& e) {
        // The reference holds the row while folge runs, whatever folge does to the table.
        const Ref<Objekt> zeile(t->ZeileBei(e.Row));
        if (*gemeint && e.Action == DataGridEditAction::Commit && e.Column.get() == gemeinte && zeile)
            folge(*zeile);
    });
}

} // namespace Tervan::Studio::App
