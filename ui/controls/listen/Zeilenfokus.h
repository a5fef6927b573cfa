#pragma once

#include "ui/controls/listen/Auswahlmodell.h"
#include "ui/controls/listen/Tippsuche.h"

#include <optional>

namespace Tervan::UI {
class UIElement;
}
namespace Tervan::UI::Eingabe {
class KeyEventArgs;
}

namespace Tervan::UI::Controls {

class ItemsControl;

/// The keyboard in a list whose rows mostly don't exist. The current row of the
/// selection has the focus; while it is out of sight, the list has it instead. So
/// the focus stays with its row, whatever becomes of the rows around it, and Tab
/// finds one stop in the list.
class Zeilenfokus {
public:
    Zeilenfokus(ItemsControl& liste, Auswahlmodell& auswahl) : liste_(liste), auswahl_(auswahl) {}

    /// The row that has the focus or would get it; -1 in an empty list.
    int32_t Index() const;
    /// Where up, down, a page, the start and the end are. May lie beyond the list.
    std::optional<int32_t> Ziel(Eingabe::Key taste) const;

    /// The keys lead to a row: the selection follows, and so does the focus.
    void Navigiere(int32_t index, Eingabe::ModifierKeys tasten);
    /// Typed letters lead to the row that begins with them.
    void Tippe(Eingabe::TextInputEventArgs& e);
    const std::u16string& Getippt() const { return tippsuche_.Getippt(); }
    void VergissGetipptes() { tippsuche_ = {}; }
    /// Whether the key is a letter of them, although it could mean something else.
    bool GehoertZumTippen(const Eingabe::KeyEventArgs& e) const;
    /// Whether a key that has reached the list is meant for it. What stands in a row keeps what it may have a
    /// use for, taken or not; only the keys that lead from row to row go on doing that.
    static bool GehoertDerListe(const UIElement& liste, const Eingabe::KeyEventArgs& e);
    /// The list itself has got the focus, and hands it on.
    void ReicheWeiter();
    /// A row has got it.
    void Uebernimm(UIElement& zeile);
    /// Call after each arrange: rows have come and gone.
    void NachOrdnen();

private:
    int32_t ZeilenJeSeite() const;
    void Fokussiere(int32_t index);
    void SetzeTabHalte();

    ItemsControl& liste_; // both have this as a member
    Auswahlmodell& auswahl_;
    Tippsuche tippsuche_;
    Schwach<UIElement> letzte_; // the row that had the focus last
    bool haelt_ = false;        // the list takes the focus and shall not hand it on
};

} // namespace Tervan::UI::Controls
