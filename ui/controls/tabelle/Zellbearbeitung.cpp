/*
 * Answers for a grid in which no cell is being edited. Beginning an edit and asking whether one is
 * possible give false, while ending one gives true, so a caller that must close an edit before it
 * goes on is not held up. Key, text and focus events are left as they came.
 */
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

bool Zellbearbeitung::Beginne(const std::optional<std::u16string>&) { return false; }
bool Zellbearbeitung::Beende(DataGridEditAction, bool) { return true; }
bool Zellbearbeitung::UebernimmOderBleibe() { return true; }
void Zellbearbeitung::BearbeitenErzwungenBeenden() {}
void Zellbearbeitung::BearbeitenBeenden(bool) {}
void Zellbearbeitung::BearbeitenBeimWegrollen() {}
void Zellbearbeitung::BeginneDurchDoppelklick() {}
bool Zellbearbeitung::KannBearbeiten(int32_t, DataGridColumn&, Ref<Objekt>*) const { return false; }
bool Zellbearbeitung::KannZelleBearbeiten(const DataGridRow&, DataGridColumn&) const { return false; }
bool Zellbearbeitung::KannAktuelleSchalten() const { return false; }
// The string taken by reference is left as it was; the result alone tells that nothing was
// written.
bool Zellbearbeitung::SchreibeSofort(int32_t, DataGridColumn&, const std::optional<std::u16string>&,
                                     std::u16string&) {
    return false;
}
void Zellbearbeitung::PruefeZelle(const DataGridCellInfo&) {}
void Zellbearbeitung::PruefeNachAenderung(const ZeilenAenderung&) {}
void Zellbearbeitung::SpalteSchreibschutz(DataGridColumn&) {}
void Zellbearbeitung::EditorNachLayoutFokussieren(DataGridCell&) {}
void Zellbearbeitung::EditorFokus() {}
void Zellbearbeitung::Taste(Eingabe::KeyEventArgs&) {}
void Zellbearbeitung::ZeichenGetippt(Eingabe::TextInputEventArgs&) {}
void Zellbearbeitung::FokusVerloren(RoutedEventArgs&) {}
// A reference can't be null, so without an editor this throws.
TextBox& Zellbearbeitung::TextEditor() { throw InvalidOperationException(u"Noch kein Editor."); }
// Empty, and WachsePuffer refuses to enlarge it, so callers must heed both answers before they
// write.
std::span<char16_t> Zellbearbeitung::EditPuffer() { return {}; }
bool Zellbearbeitung::WachsePuffer() { return false; }

} // namespace Tervan::UI::Controls
