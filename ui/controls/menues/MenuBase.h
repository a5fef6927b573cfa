#pragma once

#include "ui/controls/listen/ItemsControl.h"

namespace Tervan::UI {
class Fensterwurzel;
}

namespace Tervan::UI::Controls {

/// Base of menu bars and context menus: a list of entries that closes with a press
/// elsewhere. While the focus is on an entry, the keyboard belongs to the menu.
class MenuBase : public ItemsControl {
    TERVAN_KLASSE(MenuBase, ItemsControl, u"Tervan.UI.Controls")

public:
    /// Closes what is open. On request, a focus in the menu goes back to where it was before.
    virtual void SchliesseAlle(bool fokusZurueck);
    /// Whether the keyboard focus is on the menu, on one of its entries, or in a submenu.
    bool HatFokus() const;

    /// Something of the menu opens: other menus close, and from now on a press elsewhere closes this one.
    void Angemeldet();
    /// Closes the menus that are open in a window, except those to which an element belongs. False when there
    /// were none.
    static bool SchliesseOffene(const Fensterwurzel& fenster, const Visual* ausserVon = nullptr);
    /// An entry has taken a key. The character that comes with it is not for the element that has the focus
    /// next.
    static void VerschluckeText();
    /// Whether a release is the end of the click that has opened a menu under the pointer: nothing was
    /// pressed or chosen in there.
    static bool IstOeffnenderKlick(const UIElement& eintrag, const Eingabe::PointerEventArgs& e);

    /// For templates: the panel with the entries, which scrolls where there is no room for all.
    static Ref<UIElement> Eintragsrolle(VorlagenKontext& kontext);

protected:
    /// Whether a press elsewhere has something to close.
    virtual bool IstOffen() const;

    void Aufbau() override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override;
    Ref<UIElement> GetContainerForItemOverride() override;
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;

private:
    static void RichteKlasseEin();
    static void DruckIrgendwo(Fensterwurzel& fenster, Eingabe::PointerEventArgs& e);
};

} // namespace Tervan::UI::Controls
