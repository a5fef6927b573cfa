#pragma once

#include "ui/controls/menues/MenuItem.h"

namespace Tervan::UI::Controls {

/// The entries of one menu as they stand, without separators, and the ways among
/// them:
///
///     for (MenuItem* eintrag : Menuefolge(menue))
class Menuefolge {
public:
    explicit Menuefolge(const ItemsControl& menue);
    auto begin() const { return eintraege_.begin(); }
    auto end() const { return eintraege_.end(); }

    /// The next entry that can be chosen, or with -1 the previous one; from the end it goes on at the
    /// beginning. Null when there is no other.
    MenuItem* Nachbar(const MenuItem& eintrag, int richtung) const;
    /// Goes to the entry with the access key, the next one when there are several. A single one is chosen at
    /// once. False when there is none.
    bool ZugriffstasteDruecken(char16_t zeichen) const;
    /// False when no entry can have the focus.
    bool FokussiereErsten() const;
    bool FokussiereLetzten() const;
    /// Of all entries but one.
    void SchliesseUntermenues(const MenuItem* ausser = nullptr) const;
    bool HatOffenes() const;

private:
    Lebensbereich leben_; // of the entries, whatever closing and choosing them does
    std::vector<MenuItem*> eintraege_;
};

} // namespace Tervan::UI::Controls
