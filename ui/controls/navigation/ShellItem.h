#pragma once

#include "ui/controls/navigation/NavigationPage.h"

namespace Tervan::UI::Controls {

class Shell;

/// What every level of a shell has.
class BaseShellItem : public TervanObject {
    TERVAN_KLASSE(BaseShellItem, TervanObject, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Icon)
    TERVAN_EIGENSCHAFT(bool, IsVisible)
    /// Its part of the address; without one, the title in small letters without blanks.
    std::u16string Route() const;
    void SetRoute(std::u16string route);

protected:
    /// The shell shows itself anew.
    void MeldeAenderung();

private:
    friend class Shell;
    Schwach<Shell> shell_;
    std::u16string route_;
};

/// A page in a shell.
class ShellContent : public BaseShellItem {
    TERVAN_KLASSE(ShellContent, BaseShellItem, u"Tervan.UI.Controls")
    TERVAN_INHALT(Inhaltsseite)

public:
    TERVAN_EIGENSCHAFT(Ref<ContentPage>, Inhaltsseite)
};

/// Pages that belong together, with a stack of those that lead on from them.
class ShellSection : public BaseShellItem {
    TERVAN_KLASSE(ShellSection, BaseShellItem, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)

public:
    Layout::TeileCollection<ShellContent> Items;
    ShellContent* CurrentItem() const { return aktueller_.get(); }
    void SetCurrentItem(const Ref<ShellContent>& value);
    const Ref<NavigationPage> Navigation = Neu<NavigationPage>();

protected:
    void Aufbau() override;

private:
    void EintraegeGeaendert();
    Ref<ShellContent> aktueller_;
};

/// An area of the program.
class ShellItem : public BaseShellItem {
    TERVAN_KLASSE(ShellItem, BaseShellItem, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)

public:
    Layout::TeileCollection<ShellSection> Items;
    ShellSection* CurrentItem() const { return aktuelle_.get(); }
    void SetCurrentItem(const Ref<ShellSection>& value);

protected:
    void Aufbau() override;

private:
    void EintraegeGeaendert();
    Ref<ShellSection> aktuelle_;
};

} // namespace Tervan::UI::Controls
