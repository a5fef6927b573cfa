#pragma once

#include "ui/controls/fenster/Window.h"
#include "ui/layout/TeileCollection.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Controls {

class Frame;
class NavigationPage;

/// Whether a page lives on while the user is elsewhere.
enum class NavigationCacheMode : uint8_t { Disabled, Enabled, Required };
TERVAN_AUFZAEHLUNG(NavigationCacheMode, Disabled, Enabled, Required)

/// One of the views between which a program moves.
class Page : public UserControl {
    TERVAN_KLASSE(Page, UserControl, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    TERVAN_EIGENSCHAFT(Controls::NavigationCacheMode, NavigationCacheMode)
    /// The title or the icon. For those who show them.
    Ereignis<> BeschriftungGeaendert;
    /// The frame that shows the page at present, or null.
    Controls::Frame* Frame() const;

protected:
    void OnContentChanged(Objekt*) override {} // the title names the page

private:
    friend class Controls::Frame;
    void TitelGeaendert();
    Schwach<Objekt> frame_;
};

enum class ToolbarItemOrder : uint8_t {
    Default,
    Primary,
    Secondary, // in the menu behind "…"
};
TERVAN_AUFZAEHLUNG(ToolbarItemOrder, Default, Primary, Secondary)

/// A command that a page brings along for the bar over it.
class ToolbarItem : public TervanObject {
    TERVAN_KLASSE(ToolbarItem, TervanObject, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Clicked)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    /// Shown instead of the text.
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Icon)
    TERVAN_EIGENSCHAFT(ToolbarItemOrder, Order)
    TERVAN_EIGENSCHAFT(bool, IsEnabled)
    Ereignis<ToolbarItem&> Clicked;
    /// One of its properties.
    Ereignis<> Geaendert;

private:
    void MeldeAenderung() { Geaendert(); }
};

/// A page for those that hold several: a stack, tabs, a shell.
class ContentPage : public Page {
    TERVAN_KLASSE(ContentPage, Page, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Icon)
    Layout::TeileCollection<ToolbarItem> ToolbarItems;
    Ereignis<ContentPage&> Appearing, Disappearing;

protected:
    void Aufbau() override;

private:
    friend class NavigationPage;
    void IconGeaendert() { BeschriftungGeaendert(); }
    Schwach<Objekt> navigation_; // in whose stack it lies
};

} // namespace Tervan::UI::Controls
