#include "app/werkzeuge/Werkzeugtabelle.h"

#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"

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
            if (e.Source->Naechstes<UI::Controls::DataGridRow>())
                folge();
        });
    tabelle.AddHandler(UIElement::PreviewKeyDownEvent, [folge](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        if (e.Key == UI::Eingabe::Key::Enter)
            e.Handled = folge();
    });
}

} // namespace Tervan::Studio::App
