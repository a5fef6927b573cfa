#pragma once

#include "ui/controls/leisten/Leistenstil.h"
#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/rollen/Thumb.h"
#include "ui/layout/Grid.h"

namespace Tervan::UI::Controls {

class ButtonBase;
class MenuItem;

/// Where an item of a tool bar stands.
enum class OverflowMode : uint8_t {
    AsNeeded, // in the bar, as long as it has room
    Always,   // in the menu behind "…"
    Never,    // in the bar; so do all items that are neither buttons nor separators
};
TERVAN_AUFZAEHLUNG(OverflowMode, AsNeeded, Always, Never)

/// Buttons and other items in a row or a column. What finds no room moves into a
/// menu behind the button "…".
class ToolBar : public ItemsControl {
    TERVAN_KLASSE(ToolBar, ItemsControl, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinHeight=\"32\"")

public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Controls::OverflowMode, OverflowMode)
    /// The header in the menu; otherwise the button's text or name.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(std::u16string, OverflowText)

private:
    static const TervanPropertyKey<bool> IsOverflowItemPropertyKey;

public:
    static constexpr const TervanProperty<bool>& IsOverflowItemProperty = IsOverflowItemPropertyKey.Property;
    static bool GetIsOverflowItem(const UIElement& element) {
        return element.GetValue(IsOverflowItemProperty);
    }

    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    TERVAN_LESBARE_EIGENSCHAFT(bool, HasOverflowItems)
    TERVAN_EIGENSCHAFT(bool, IsOverflowOpen)

    // In a ToolBarTray: the row, and the place in it.
    TERVAN_EIGENSCHAFT(int32_t, Band)
    TERVAN_EIGENSCHAFT(int32_t, BandIndex)
    /// With everything in the menu.
    double Mindestlaenge() const;
    /// By which the user drags the bar; null before there is a template.
    Thumb* Griff() const { return griff_.get(); }

    static constexpr Leistenstil Knopfstil{u"ToolBar.Button"}, Schalterstil{u"ToolBar.ToggleButton"},
        Trennerstil{u"ToolBar.Separator"}, SenkrechterTrennerstil{u"ToolBar.VerticalSeparator"};

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    friend class ToolBarPanel;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    static void MesseLeiste(UIElement& element);
    bool IstWaagrecht() const { return Orientation() == Layout::Orientation::Horizontal; }
    void AusrichtungGewechselt();
    void MesseAblage();
    void GibStil(FrameworkElement& element) const;

    // The room, as the panel needs it to decide what overflows.
    void MissTeile(Size verfuegbar);
    bool WirdGefragt() const;
    void SetzeUeberlauf(bool hat);
    static void SetzeIstUeberlauf(UIElement& element, bool wert) {
        element.SetValue(IsOverflowItemPropertyKey, wert);
    }

    void UeberlaufGewechselt(bool alt, bool neu);
    void UeberlaufGeklickt(RoutedEventArgs& e);
    void MenueGeschlossen(ContextMenu&) { SetIsOverflowOpen(false); }
    void FuelleMenue();
    static Ref<MenuItem> Stellvertreter(ButtonBase& knopf);

    const Ref<ContextMenu> menue_ = Neu<ContextMenu>();
    // The template's parts
    Ref<Layout::Grid> raster_;
    Ref<Layout::Panel> panel_;
    Ref<Thumb> griff_;
    Ref<ButtonBase> knopf_;
    double knopflaenge_ = 32;  // of the button "…", also while it is hidden
    double platz_ = Unendlich; // for the items together with that button
};

/// Lays out the items of a tool bar and decides which of them overflow.
class ToolBarPanel : public Layout::Panel {
    TERVAN_KLASSE(ToolBarPanel, Panel, u"Tervan.UI.Controls")

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    Layout::Richtung Richtung() const;
    void VerteileUeberlauf(double grenze, double laenge);
};

} // namespace Tervan::UI::Controls
