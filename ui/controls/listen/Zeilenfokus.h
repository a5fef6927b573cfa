#pragma once

#include "ui/controls/listen/Auswahlmodell.h"

#include <optional>

namespace Tervan::UI {
class UIElement;
}

namespace Tervan::UI::Controls {

class ItemsControl;

/// The keyboard in a list whose rows mostly don't exist: one row can have the
/// focus, and it comes into being when the keys lead there. Tab stops at that row
/// only, or at the list while the row is out of sight.
class Zeilenfokus {
public:
    Zeilenfokus(ItemsControl& liste, Auswahlmodell& auswahl) : liste_(liste), auswahl_(auswahl) {}

    /// The row that has the focus or would get it; -1 in an empty list.
    int32_t Index() const;
    /// Where up, down, a page, the start and the end are. May lie beyond the list.
    std::optional<int32_t> Ziel(Eingabe::Key taste) const;

    /// The keys lead to a row: the selection follows, and so does the focus.
    void Navigiere(int32_t index, Eingabe::ModifierKeys tasten);
    void Fokussiere(int32_t index);
    /// The list itself has got the focus, and hands it on.
    void ReicheWeiter();
    /// A row has got it.
    void Uebernimm(const UIElement& zeile);
    /// Call after each arrange: rows have come and gone.
    void NachOrdnen();

private:
    int32_t ZeilenJeSeite() const;
    void SetzeTabHalte();

    ItemsControl& liste_; // both have this as a member
    Auswahlmodell& auswahl_;
    int32_t ausstehend_ = -1; // a row that gets the focus as soon as it exists
};

} // namespace Tervan::UI::Controls
