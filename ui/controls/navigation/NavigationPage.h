#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/controls/navigation/Page.h"

namespace Tervan::UI::Controls {

class Border;
class Button;
class ContentPresenter;
class ToolBar;

struct PageNavigationEventArgs {
    Ref<ContentPage> Seite;
};

/// A stack of pages. The topmost one is seen, under a bar with the way back, its title and its commands.
class NavigationPage : public Control {
    TERVAN_KLASSE(NavigationPage, Control, u"Tervan.UI.Controls")

public:
    NavigationPage();

    // For the pages
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, HasNavigationBar)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, HasBackButton)
    /// With null, that of the theme's bars.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, BarBackground)

    ContentPage* RootPage() const { return stapel_.empty() ? nullptr : stapel_.front().get(); }
    ContentPage* CurrentPage() const { return stapel_.empty() ? nullptr : stapel_.back().get(); }
    bool Hat(const ContentPage& page) const { return page.navigation_ == this; }
    Aufgabe<> PushAsync(Ref<ContentPage> page, bool animated = true);
    /// Nothing while there is only one page.
    Aufgabe<Ref<ContentPage>> PopAsync(bool animated = true);
    /// Begins a new stack.
    void SetzeWurzel(const Ref<ContentPage>& page);
    /// Lets go of all pages.
    void Leere();
    /// False when there is no way back.
    bool ZurueckGehen();
    Ereignis<NavigationPage&, const PageNavigationEventArgs&> Pushed, Popped, PoppedToRoot;

    /// What the menu button does, which is there while this is set and there is no way back.
    void SetMenueAktion(Rueckruf<> aktion);

protected:
    void Aufbau() override;
    void OnThemeChanged(UI::Theme& alt, UI::Theme& neu) override;

private:
    static void RichteKlasseEin();
    static void SeiteGeaendert(ContentPage& seite);
    void BeiZurueck(RoutedEventArgs& e) { e.Handled = ZurueckGehen(); }
    void Pruefe(const Ref<ContentPage>& page) const;
    void MenueGeklickt(UIElement&, RoutedEventArgs&) { menueAktion_(); }
    void ZurueckGeklickt(UIElement&, RoutedEventArgs&) { ZurueckGehen(); }
    void Lege(const Ref<ContentPage>& page);
    void GibSeitenFrei();
    Ref<ContentPage> Nimm();
    void Zeige();
    void Aktualisiere();
    static Ref<Button> Knopf(ToolbarItem& befehl);

    std::vector<Ref<ContentPage>> stapel_;
    Ref<ContentPage> gezeigte_; // the page whose title and commands are watched
    Rueckruf<> menueAktion_;
    const Ref<Border> leiste_, inhalt_;
    const Ref<Button> menue_, zurueck_;
    const Ref<ContentPresenter> titel_;
    const Ref<ToolBar> befehle_;
};

} // namespace Tervan::UI::Controls
