/*
 * Holds the entries of a shell, whose changes of title, icon, visibility, page or children run
 * through MeldeAenderung to Shell::Aktualisiere. Sections and items repair their current child
 * first when their list changes, so the shell rebuilds from a valid choice. An entry that no shell
 * has connected yet changes silently.
 */
#include "ui/controls/navigation/ShellItem.h"

#include "basis/text/Text.h"
#include "ui/controls/navigation/Shell.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(BaseShellItem, TitleProperty, .Changed = &BaseShellItem::MeldeAenderung);
TERVAN_DEFINIERE(BaseShellItem, IconProperty, .Changed = &BaseShellItem::MeldeAenderung);
TERVAN_DEFINIERE(BaseShellItem, IsVisibleProperty, .DefaultValue = true,
                 .Changed = &BaseShellItem::MeldeAenderung);
TERVAN_DEFINIERE(ShellContent, InhaltsseiteProperty, .Changed = &ShellContent::MeldeAenderung);

std::u16string BaseShellItem::Route() const {
    // The derived route isn't stored, so it follows the title: "My Files" gives "myfiles". Setting
    // an empty route brings this back.
    if (!route_.empty())
        return route_;
    std::u16string route = Title();
    std::erase(route, u' ');
    return NachKlein(route);
}

void BaseShellItem::SetRoute(std::u16string route) { route_ = std::move(route); }

void BaseShellItem::MeldeAenderung() {
    if (const Ref<Shell> shell = shell_.Hole())
        shell->Aktualisiere();
}

namespace {

/// What is shown of a list after a change: the same as before, or else the first.
template <typename T>
Ref<T> Aktueller(const Layout::TeileCollection<T>& liste, const Ref<T>& bisher) {
    // The first entry is taken even if it is hidden; an empty list gives null.
    return liste.Contains(bisher.get()) ? bisher : liste.Count() > 0 ? Ref<T>(&liste[0]) : nullptr;
}

} // namespace

void ShellSection::Aufbau() {
    BaseShellItem::Aufbau();
    Items.Geaendert += {this, &ShellSection::EintraegeGeaendert};
}

void ShellSection::EintraegeGeaendert() {
    aktueller_ = Aktueller(Items, aktueller_);
    const auto inhalte = Items.Stand();
    // The stack survives as long as one of the contents still has its root page. It is emptied
    // before MeldeAenderung, so that the rebuild can set a new root.
    if (std::none_of(inhalte.begin(), inhalte.end(),
                     [&](const auto& inhalt) { return inhalt->Inhaltsseite() == Navigation->RootPage(); }))
        Navigation->Leere(); // another section may show the page
    MeldeAenderung();
}

void ShellSection::SetCurrentItem(const Ref<ShellContent>& value) {
    if (value && !Items.Contains(value.get()))
        throw ArgumentException(u"Der Inhalt gehört nicht zu dieser Sektion.", u"value");
    aktueller_ = value;
    MeldeAenderung();
}

void ShellItem::Aufbau() {
    BaseShellItem::Aufbau();
    Items.Geaendert += {this, &ShellItem::EintraegeGeaendert};
}

void ShellItem::EintraegeGeaendert() {
    aktuelle_ = Aktueller(Items, aktuelle_);
    MeldeAenderung();
}

void ShellItem::SetCurrentItem(const Ref<ShellSection>& value) {
    if (value && !Items.Contains(value.get()))
        throw ArgumentException(u"Die Sektion gehört nicht zu diesem Eintrag.", u"value");
    aktuelle_ = value;
    MeldeAenderung();
}

} // namespace Tervan::UI::Controls
