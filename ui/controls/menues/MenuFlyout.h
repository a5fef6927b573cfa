#pragma once

#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/ueberlagerung/FlyoutBase.h"

namespace Tervan::UI::Controls {

/// A menu beside an element, mostly a button.
class MenuFlyout : public FlyoutBase {
    TERVAN_KLASSE(MenuFlyout, FlyoutBase, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)

public:
    ItemCollection& Items() const { return menue_->Items(); }

protected:
    void Aufbau() override;
    bool OeffneAn(UIElement& ziel, std::optional<Point> punkt) override;
    void SchliesseInhalt() override;

private:
    void MenueGeschlossen(ContextMenu&);

    const Ref<ContextMenu> menue_ = Neu<ContextMenu>();
    bool wirdGezeigt_ = false;
};

class MenuFlyoutItem : public MenuItem {
    TERVAN_KLASSE(MenuFlyoutItem, MenuItem, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Text=\"Eintrag\"")

public:
    /// The header, if it is a text.
    std::u16string Text() const;
    void SetText(const std::u16string& text) { SetHeader(text); }
};

/// An entry that can be checked.
class ToggleMenuFlyoutItem : public MenuFlyoutItem {
    TERVAN_KLASSE(ToggleMenuFlyoutItem, MenuFlyoutItem, u"Tervan.UI.Controls")

private:
    static void RichteKlasseEin();
};

/// Of the entries of a menu with the same group name, one is checked.
class RadioMenuFlyoutItem : public MenuFlyoutItem {
    TERVAN_KLASSE(RadioMenuFlyoutItem, MenuFlyoutItem, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, GroupName)

    void OnClick() override;
    /// The first checked entry of each group stays checked, the others do not.
    static void Bereinige(const ItemCollection& eintraege);

private:
    static void RichteKlasseEin();
    void WaehleAllein(const ItemCollection& eintraege);
};

/// An entry with a menu of its own.
class MenuFlyoutSubItem : public MenuItem {
    TERVAN_KLASSE(MenuFlyoutSubItem, MenuItem, u"Tervan.UI.Controls")

public:
    std::u16string Text() const;
};

class MenuFlyoutSeparator : public Separator {
    TERVAN_KLASSE(MenuFlyoutSeparator, Separator, u"Tervan.UI.Controls")
};

} // namespace Tervan::UI::Controls
