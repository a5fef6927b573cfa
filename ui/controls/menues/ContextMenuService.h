#pragma once

#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/ueberlagerung/FlyoutBase.h"

namespace Tervan::UI::Controls {

/// Opens the menu of an element when the user asks for it: with the right button,
/// with the menu key or Shift+F10, or by holding a finger on it.
class ContextMenuService : public Objekt {
    TERVAN_KLASSE(ContextMenuService, Objekt, u"Tervan.UI.Controls")

public:
    /// A ContextFlyout of the same element goes first.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<Controls::ContextMenu>, ContextMenu)

    /// What belongs to an element or to the nearest one around it that has something.
    struct Fund {
        Ref<UIElement> Element;
        Ref<TervanObject> Menue; // a ContextMenu or a flyout; null when there is nothing to open
    };
    static Fund Finde(Visual* v);
    static void Oeffne(const Fund& fund, PlacementMode modus, Point ort = {});

private:
    class Halten;
    static void RichteKlasseEin();
    static void BeimLoslassen(Fensterwurzel& fenster, Eingabe::PointerEventArgs& e);
    static void BeiTaste(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e);
    static Halten& HaltenVon(Fensterwurzel& fenster);
};

} // namespace Tervan::UI::Controls
