#pragma once

#include "ui/controls/listen/Selector.h"

namespace Tervan::UI::Controls {

/// What groups of chips and rows of segments do alike with the buttons that are their items.
struct Auswahlknopfgruppe {
    /// Of the modes, only one or several matter: there are no ranges.
    static void SetzeModus(Selector& gruppe, SelectionMode modus);
    /// Turns the item of a container on or off.
    static void Schalte(Selector& gruppe, const UIElement& container, bool pflicht);
    /// False when the last one has to stay on.
    static bool WaehleAb(Selector& gruppe, const Ref<Objekt>& element, bool pflicht);
    /// After an item has gone: the focus goes to the one in its place, the one before that, or the group.
    static void FokusNachEntfernen(Selector& gruppe, int32_t index);
};

} // namespace Tervan::UI::Controls
