/*
 * Shows a context menu as a flyout and keeps the radio entries in it exclusive. `OeffneAn` tidies
 * the groups, places and opens the menu, and then focuses its first entry. `wirdGezeigt_` tells
 * the two ways of closing apart: through `SchliesseInhalt`, or by the menu itself, which is then
 * reported with `SelbstGeschlossen`.
 */
#include "ui/controls/menues/MenuFlyout.h"

#include "ui/controls/menues/Menuefolge.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(RadioMenuFlyoutItem, GroupNameProperty);

void MenuFlyout::Aufbau() {
    FlyoutBase::Aufbau();
    menue_->Closed += {this, &MenuFlyout::MenueGeschlossen};
}

namespace {

PlacementMode Seite(FlyoutPlacementMode modus) {
    switch (modus) {
    case FlyoutPlacementMode::Top:
        return PlacementMode::Top;
    case FlyoutPlacementMode::Left:
        return PlacementMode::Left;
    case FlyoutPlacementMode::Right:
        return PlacementMode::Right;
    // Any mode not named above opens below the target.
    default:
        return PlacementMode::Bottom;
    }
}

} // namespace

bool MenuFlyout::OeffneAn(UIElement& ziel, std::optional<Point> punkt) {
    RadioMenuFlyoutItem::Bereinige(Items());
    menue_->SetPlacementTarget(&ziel);
    menue_->SetPlacement(punkt ? PlacementMode::Absolute : Seite(Placement()));
    // The same menu is used each time, so without a point the offsets go back to 0; otherwise
    // those of the last point would remain.
    menue_->SetHorizontalOffset(punkt ? punkt->X : 0);
    menue_->SetVerticalOffset(punkt ? punkt->Y : 0);
    menue_->SetIsOpen(true);
    // Asked for again rather than assumed, as the menu may not have opened.
    wirdGezeigt_ = menue_->IsOpen();
    if (!wirdGezeigt_)
        return false;
    menue_->Measure({Unendlich, Unendlich}); // makes the entries
    Menuefolge(*menue_).FokussiereErsten();
    // Read anew: if the menu closes while the focus moves, `MenueGeschlossen` has cleared it.
    return wirdGezeigt_;
}

void MenuFlyout::SchliesseInhalt() {
    // Must come before the closing, or `MenueGeschlossen` would report it as the menu's own.
    wirdGezeigt_ = false;
    menue_->SetIsOpen(false);
}

void MenuFlyout::MenueGeschlossen(ContextMenu&) {
    if (std::exchange(wirdGezeigt_, false))
        SelbstGeschlossen();
}

// Entries -------------------------------------------------------------------------------------

namespace {

std::u16string TextVon(const Objekt* kopf) {
    const auto* text = Entpacke<std::u16string>(kopf);
    // A header that holds something other than a string yields an empty text.
    return text ? *text : u"";
}

} // namespace

std::u16string MenuFlyoutItem::Text() const { return TextVon(Header()); }
std::u16string MenuFlyoutSubItem::Text() const { return TextVon(Header()); }

void ToggleMenuFlyoutItem::RichteKlasseEin() { IsCheckableProperty.OverrideMetadata(Klasse(), true); }
void RadioMenuFlyoutItem::RichteKlasseEin() { IsCheckableProperty.OverrideMetadata(Klasse(), true); }

void RadioMenuFlyoutItem::OnClick() {
    if (!IsEnabled())
        return;
    SignalArgs::Bereich bereich;
    MenuFlyoutItem::OnClick();
    SetIsChecked(true); // also when it was already
    // An entry outside any list has nobody to uncheck.
    if (const auto* besitzer = ItemsControl::ItemsControlFromItemContainer(*this))
        WaehleAllein(besitzer->Items());
}

void RadioMenuFlyoutItem::WaehleAllein(const ItemCollection& eintraege) {
    for (int32_t i = 0; i < eintraege.Count(); i++)
        if (auto* anderer = Als<RadioMenuFlyoutItem>(eintraege.Item(i));
            anderer && anderer != this && anderer->GroupName() == GroupName())
            anderer->SetIsChecked(false);
}

// The first checked entry of a group wins. With A, B and C in one group and B and C checked, B
// unchecks C, and the loop then finds C unchecked and leaves B alone.
void RadioMenuFlyoutItem::Bereinige(const ItemCollection& eintraege) {
    for (int32_t i = 0; i < eintraege.Count(); i++)
        if (auto* eintrag = Als<RadioMenuFlyoutItem>(eintraege.Item(i)); eintrag && eintrag->IsChecked())
            eintrag->WaehleAllein(eintraege);
}

} // namespace Tervan::UI::Controls
