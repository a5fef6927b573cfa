#include "ui/controls/tabellendaten/Bereichsauswahl.h"

namespace Tervan::UI::Controls {

using Eingabe::ModifierKeys;

Bereichsauswahl::Bereichsauswahl(std::function<int32_t()> anzahl, int32_t maxBereiche)
    : anzahl_(std::move(anzahl)), maxBereiche_(size_t(maxBereiche)) {}
void Bereichsauswahl::SetModus(SelectionMode modus) { modus_ = modus; }
bool Bereichsauswahl::IstAusgewaehlt(int32_t) const { return false; }
void Bereichsauswahl::SetzeAktuell(int32_t zeile) { aktuell_ = zeile; }
void Bereichsauswahl::SetzeAnker(int32_t zeile) { anker_ = zeile; }
void Bereichsauswahl::Klicke(int32_t, ModifierKeys) {}
void Bereichsauswahl::Navigiere(int32_t, ModifierKeys) {}
void Bereichsauswahl::Leertaste(ModifierKeys) {}
void Bereichsauswahl::AlleAuswaehlen() {}
void Bereichsauswahl::Leere() {}
void Bereichsauswahl::Waehle(int32_t) {}
void Bereichsauswahl::Fuege(int32_t, int32_t) {}
void Bereichsauswahl::Entferne(int32_t, int32_t) {}
void Bereichsauswahl::Verschiebe(int32_t, int32_t) {}
void Bereichsauswahl::Begrenze() {}

} // namespace Tervan::UI::Controls
