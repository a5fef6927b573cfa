/*
 * Answers requests to add, delete, copy, paste or drag rows without changing any: null for a list
 * or a new item, false for success, 0 from PasteText. Only the character limit for copying is
 * stored.
 */
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::UI::Controls {

Ref<IList> Zeilenpflege::VeraenderbareListe() const { return nullptr; }
bool Zeilenpflege::AddNewRow() { return false; }
Ref<Objekt> Zeilenpflege::HaengeAn() { return nullptr; }
bool Zeilenpflege::DeleteSelectedRows() { return false; }
void Zeilenpflege::NeueZeileBeendet(const Ref<Objekt>&, DataGridEditAction) {}
void Zeilenpflege::NachZeilenAnordnen() {}
void Zeilenpflege::Kopiere(bool) {}
void Zeilenpflege::FuegeEin() {}
int32_t Zeilenpflege::PasteText(const std::u16string&) { return 0; }
void Zeilenpflege::SetKopierZeichenGrenze(int32_t zeichen) { kopierZeichenGrenze_ = zeichen; }
bool Zeilenpflege::ZiehtVielleicht(int32_t) const { return false; }
void Zeilenpflege::BeginneZeilenZiehen() {}

} // namespace Tervan::UI::Controls
