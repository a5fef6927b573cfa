/*
 * Handles the keyboard and the focus for editing a cell: typing or a double click begins an edit,
 * Enter and Tab commit it and go on, Escape gives it up. A focus that wanders off is dealt with in
 * two ways. A text editor is committed by FokusVerloren, any other by FokusGewandert, which
 * HoereFokus registers on the topmost element around the grid. Both do nothing while meldetBeginn_
 * or meldetEnde_ is set, so that a focus change caused by a handler doesn't end the edit a second
 * time.
 */
#include "basis/text/Text.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Anwendung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

// The focus ----------------------------------------------------------------------------------------------

/// Perhaps inside of something else, as in a tree.
bool Zellbearbeitung::IstText() const {
    return Als<TextBox>(editor_) || (editor_ && textEditor_ && editor_->Enthaelt(textEditor_.get()));
}

/// Also in what the editor has dropped down.
bool Zellbearbeitung::HatFokus() const {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(grid_);
    return eingabe && editor_ && eingabe->FokusElement() && editor_->Umfasst(eingabe->FokusElement());
}

void Zellbearbeitung::Fokussiere(bool allesWaehlen) {
    // The column's code may end this edit or begin another. The Ref keeps the editor alive during
    // the call, and only if stand_ is still the same is the focus asked for again after the
    // layout.
    const int32_t stand = stand_;
    const Ref<UIElement> editor = editor_;
    Anwendung::Versuche([&] { spalte_->FokussiereEditor(*editor, allesWaehlen); });
    if (stand == stand_ && !HatFokus())
        zelle_->FokussiereNachLayout();
}

void Zellbearbeitung::EditorFokus() {
    if (IstOffen() && !HatFokus())
        Fokussiere(false);
}

void Zellbearbeitung::EditorNachLayoutFokussieren(DataGridCell& zelle) {
    // The layout comes later, when another cell may be the one in editing; a late call from the
    // former cell is ignored.
    if (zelle_ == &zelle)
        EditorFokus();
}

/// A text is taken over when the user goes elsewhere.
void Zellbearbeitung::FokusVerloren(RoutedEventArgs& e) {
    // HatFokus is asked last: a focus that went from the text into the editor's own drop-down
    // leaves the edit open.
    if (IstOffen() && !meldetEnde_ && !meldetBeginn_ && IstText() && editor_->Enthaelt(e.Source) &&
        !HatFokus())
        Beende(DataGridEditAction::Commit);
}

/// Any other editor ends when the focus leaves the grid with all that it has dropped down, or goes to another
/// field there. That one doesn't get it while the value is refused.
void Zellbearbeitung::FokusGewandert() {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(grid_);
    const UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    if (!IstOffen() || meldetEnde_ || meldetBeginn_ || !fokus || fokus == &grid_ || HatFokus())
        return;
    // A text isn't committed here, as that belongs to FokusVerloren. If it is still open, it takes
    // the focus back just like a refused value, but only from inside the grid.
    const bool bleibt = !IstText() && !Beende(DataGridEditAction::Commit);
    if ((bleibt || IstText()) && grid_.Umfasst(fokus))
        EditorFokus();
}

void Zellbearbeitung::HoereFokus(bool an) {
    // The old registration is removed first, so calling this twice with true doesn't lead to two
    // calls per focus change.
    const RoutedEventHandler<RoutedEventArgs> horcher(&grid_, &DataGrid::FokusGewandert);
    if (const Ref<UIElement> bisher = std::exchange(fenster_, {}).Hole())
        bisher->RemoveHandler(UIElement::GotFocusEvent, horcher);
    if (!an)
        return;
    UIElement* oben = &grid_;
    while (auto* eltern = Als<UIElement>(oben->VisualParent()))
        oben = eltern;
    // Remembered because the grid may hang in another tree by the time the handler is removed;
    // weakly, so as not to keep that tree alive.
    fenster_ = Schwach<UIElement>(oben);
    oben->AddHandler(UIElement::GotFocusEvent, horcher, true);
}

// Keys ---------------------------------------------------------------------------------------------------

void Zellbearbeitung::Taste(Eingabe::KeyEventArgs& e) {
    const bool strg = Hat(e.Modifikatoren, ModifierKeys::Control),
               umschalt = Hat(e.Modifikatoren, ModifierKeys::Shift);
    if (Hat(e.Modifikatoren, ModifierKeys::Alt))
        return;
    if (e.Key == Key::Tab && !strg) {
        TabTaste(e);
    } else if (e.Key == Key::Enter && !strg) {
        e.Handled = true;
        // A refused value keeps the row. So does an edit that is open again after the commit, as a
        // handler may have begun one.
        if (UebernimmOderBleibe() && !IstOffen())
            BewegeZeile(umschalt ? -1 : 1);
    } else if (e.Key == Key::Escape && e.Modifikatoren == ModifierKeys::None) {
        e.Handled = true;
        Beende(DataGridEditAction::Cancel);
    } else {
        grid_.ScrolleZurAktuellen(true); // who types should see it
    }
}

/// Past the last cell, the focus leaves the grid.
void Zellbearbeitung::TabTaste(Eingabe::KeyEventArgs& e) {
    // Set before the commit, so that a refused value also keeps Tab from carrying the focus away.
    e.Handled = true;
    if (!UebernimmOderBleibe() || IstOffen())
        return;
    e.Handled = grid_.Tab(Hat(e.Modifikatoren, ModifierKeys::Shift), grid_.ZaehleZeilen());
    if (!e.Handled)
        return;
    grid_.Auffrischen();
    grid_.ScrolleZurAktuellen(true);
}

void Zellbearbeitung::BewegeZeile(int32_t um) {
    const int32_t anzahl = grid_.ZaehleZeilen(), jetzt = grid_.Auswahl.Aktuell();
    if (anzahl == 0 || jetzt < 0)
        return;
    // The clamp holds the wish within the rows: from row 4 of 5, one further down stays 4.
    const int32_t ziel = grid_.Ansicht.SichtbareZeile(std::clamp(jetzt + um, 0, anzahl - 1), um, jetzt);
    if (ziel == jetzt)
        return;
    grid_.SichereSpalte();
    grid_.Navigiere(ziel, ModifierKeys::None);
    grid_.Auffrischen();
    grid_.ScrolleZurAktuellen(true);
}

/// Typing on a cell replaces its value.
void Zellbearbeitung::ZeichenGetippt(Eingabe::TextInputEventArgs& e) {
    const char32_t c = e.Zeichen;
    // Space and control characters begin nothing. The source must be the grid itself, since a
    // character typed into a text box of a cell template belongs to that box.
    if (IstOffen() || ruht_ || e.Source != &grid_ || c <= U' ' || (c >= 0x7F && c <= 0x9F) || c > 0x10FFFF)
        return;
    std::u16string text;
    HaengeSkalarAn(text, c);
    e.Handled |= Beginne(text);
}

void Zellbearbeitung::BeginneDurchDoppelklick() {
    if (!IstOffen())
        Beginne();
}

} // namespace Tervan::UI::Controls
