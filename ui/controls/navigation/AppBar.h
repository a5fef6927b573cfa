#pragma once

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/layout/TeileCollection.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class ContentPresenter;
class ToolBar;

enum class AppBarGroesse : uint8_t { Klein, Mittel, Gross };
TERVAN_AUFZAEHLUNG(AppBarGroesse, Klein, Mittel, Gross)

/// What the bar does when the content below it scrolls.
enum class AppBarVerhalten : uint8_t {
    Fest,
    Einfaerben,      // it takes another background
    Zusammenklappen, // the large title gives way to a small one
    Verbergen,       // it goes with the content, and comes back as soon as that returns
};
TERVAN_AUFZAEHLUNG(AppBarVerhalten, Fest, Einfaerben, Zusammenklappen, Verbergen)

/// The title of a view, with a button before it and commands behind it.
class AppBar : public Control {
    TERVAN_KLASSE(AppBar, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(NavigationClick)

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Title)
    /// On the button; without one, there is none.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, NavigationIcon)
    static const RoutedEvent<RoutedEventArgs> NavigationClickEvent;
    Layout::TeileCollection<UIElement> Aktionen;

    TERVAN_EIGENSCHAFT(AppBarGroesse, Groesse)
    TERVAN_EIGENSCHAFT(AppBarVerhalten, Verhalten)
    double VolleHoehe() const;
    /// The view that the bar follows.
    Layout::ScrollViewer* ScrollZiel() const { return ziel_.Hole().get(); }
    void SetScrollZiel(Layout::ScrollViewer* ziel);
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsGerollt)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, GerolltHintergrund)

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void FuelleAktionen();
    void Gerollt(UIElement&, Layout::ScrollChangedEventArgs& e);
    double Hergabe() const;
    void Stelle();
    void ZeigeTitel(ContentPresenter& hier, ContentPresenter& nichtHier);
    void NavigationGeklickt(UIElement&, RoutedEventArgs&);

    Schwach<Layout::ScrollViewer> ziel_;
    Ref<ToolBar> leiste_;  // shows the actions
    double versatz_ = 0;   // how far the view has scrolled
    double versteckt_ = 0; // so much of the bar has slid away
};

} // namespace Tervan::UI::Controls
