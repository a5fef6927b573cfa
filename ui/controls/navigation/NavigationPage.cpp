/*
 * Keeps a stack of pages and shows the current one under a bar with its title, buttons and
 * commands. Lege and Nimm do the pushing and popping: they change the stack first, then raise
 * Disappearing, call Zeige, raise Appearing and at last Pushed or Popped. Zeige swaps the content
 * and the listeners, and Aktualisiere brings the bar up to date. A page's navigation_ points
 * weakly to its holder and marks it as taken.
 */
#include "ui/controls/navigation/NavigationPage.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

TERVAN_DEFINIERE(NavigationPage, HasNavigationBarProperty, .DefaultValue = true,
                 .Changed = &NavigationPage::SeiteGeaendert, .Attached = true);
TERVAN_DEFINIERE(NavigationPage, HasBackButtonProperty, .DefaultValue = true,
                 .Changed = &NavigationPage::SeiteGeaendert, .Attached = true);
TERVAN_DEFINIERE(NavigationPage, BarBackgroundProperty, .Changed = &NavigationPage::Aktualisiere);

void NavigationPage::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ZurueckEvent.RegisterClassHandler(Klasse(), &NavigationPage::BeiZurueck);
}

NavigationPage::NavigationPage()
    : leiste_(Neu<Border>()), inhalt_(Neu<Border>()), menue_(Neu<Button>()), zurueck_(Neu<Button>()),
      titel_(Neu<ContentPresenter>()), befehle_(Neu<ToolBar>()) {}

void NavigationPage::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    auto knopf = [](Button& k, Symbole::Symbol symbol, Standardtext name) {
        k.SetContent(PathIcon::Mit(symbol, 16));
        k.Automation().SetName(Standardtexte::Text(name));
        DockPanel::SetDock(k, Dock::Left);
    };
    knopf(*menue_, Symbole::Menue(), Standardtext::Navigation);
    menue_->AddHandler(ButtonBase::ClickEvent, {this, &NavigationPage::MenueGeklickt});
    knopf(*zurueck_, Symbole::PfeilLinks(), Standardtext::Zurueck);
    zurueck_->AddHandler(ButtonBase::ClickEvent, {this, &NavigationPage::ZurueckGeklickt});
    befehle_->SetBackground(nullptr);
    befehle_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    DockPanel::SetDock(*befehle_, Dock::Right);
    titel_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    titel_->SetMargin({8, 0, 8, 0});
    TextElement::SetFontWeight(*titel_, 600);
    TextElement::SetFontSize(*titel_, 18);

    auto zeile = Neu<DockPanel>();
    // The docked parts go in before titel_, which is given no edge; leiste_ and inhalt_ below
    // follow the same order.
    for (const Ref<UIElement>& teil :
         std::initializer_list<Ref<UIElement>>{menue_, zurueck_, befehle_, titel_})
        zeile->FuegeHinzu(teil);
    leiste_->SetMinHeight(48);
    leiste_->SetPadding({4, 4, 4, 4});
    leiste_->SetChild(zeile);
    DockPanel::SetDock(*leiste_, Dock::Top);
    auto wurzel = Neu<DockPanel>();
    wurzel->FuegeHinzu(leiste_);
    wurzel->FuegeHinzu(inhalt_);
    AddVisualChild(wurzel);
    // There is no page yet, but the bar already needs its background, its button styles and the
    // right buttons hidden.
    Aktualisiere();
}

void NavigationPage::OnThemeChanged(UI::Theme& alt, UI::Theme& neu) {
    Control::OnThemeChanged(alt, neu);
    // Background and button styles are looked up and set as plain values, so they have to be
    // fetched again for the new theme.
    Aktualisiere();
}

// The stack ---------------------------------------------------------------------------------

void NavigationPage::Pruefe(const Ref<ContentPage>& page) const {
    // Throws before anything has changed, so a refused page leaves the stack as it was. The
    // thousandth page still gets in, the next doesn't.
    constexpr size_t hoechstens = 1000;
    if (!page)
        throw ArgumentNullException(u"page");
    // Also true for a page in this very stack, so a page can't lie in it twice.
    if (page->navigation_.Hole())
        throw InvalidOperationException(u"Die Seite liegt schon in einer Navigation.");
    // inhalt_ is allowed as parent because SetzeWurzel may lay the page that is on show again: it
    // has left the stack by then, but is still the child there.
    if (page->VisualParent() && page->VisualParent() != inhalt_.get())
        throw InvalidOperationException(u"Die Seite wird schon anderswo gezeigt.");
    if (stapel_.size() >= hoechstens)
        throw InvalidOperationException(u"Höchstens 1000 Seiten.");
}

void NavigationPage::Lege(const Ref<ContentPage>& page) {
    SignalArgs::Bereich bereich;
    Pruefe(page);
    const Ref<ContentPage> vorher = CurrentPage();
    page->navigation_ = Schwach<Objekt>(this);
    // The stack is already the new one when the old page hears that it disappears.
    stapel_.push_back(page);
    if (vorher)
        vorher->Disappearing(*vorher);
    Zeige();
    page->Appearing(*page);
    Pushed(*this, {page});
}

Ref<ContentPage> NavigationPage::Nimm() {
    // The first page can't be popped; ZurueckGehen gives false then.
    if (stapel_.size() < 2)
        return nullptr;
    SignalArgs::Bereich bereich;
    // Holds the page past pop_back, for the events and for the caller.
    const Ref<ContentPage> weg = stapel_.back();
    stapel_.pop_back();
    weg->navigation_ = nullptr;
    weg->Disappearing(*weg);
    Zeige();
    // Asked only now, since a handler of Disappearing may have changed the stack.
    if (const Ref<ContentPage> jetzt = CurrentPage())
        jetzt->Appearing(*jetzt);
    Popped(*this, {weg});
    return weg;
}

// The work is done before the call returns, and the task comes back completed. An exception from
// Pruefe therefore reaches the caller directly and not through the task. The bool has no effect.
Aufgabe<> NavigationPage::PushAsync(Ref<ContentPage> page, bool) {
    Lege(page);
    Aufgabenquelle<> fertig;
    fertig.Setze();
    return fertig.HoleAufgabe();
}

Aufgabe<Ref<ContentPage>> NavigationPage::PopAsync(bool) {
    Aufgabenquelle<Ref<ContentPage>> fertig;
    fertig.Setze(Nimm());
    return fertig.HoleAufgabe();
}

bool NavigationPage::ZurueckGehen() { return Nimm() != nullptr; }

void NavigationPage::SetzeWurzel(const Ref<ContentPage>& page) {
    SignalArgs::Bereich bereich;
    // A page already in the stack would be refused here, so it is checked by Lege after its
    // release: with A and B in the stack, B as the new root empties it and is then laid alone. A
    // null page or one from elsewhere is checked before the old pages go.
    if (!page || std::find(stapel_.begin(), stapel_.end(), page) == stapel_.end())
        Pruefe(page); // or the old pages would be lost
    GibSeitenFrei();
    Lege(page);
}

void NavigationPage::Leere() {
    SignalArgs::Bereich bereich;
    GibSeitenFrei();
    Zeige();
}

void NavigationPage::GibSeitenFrei() {
    // Only the page on show gets Disappearing; those beneath had it when they were covered.
    if (const Ref<ContentPage> vorher = CurrentPage())
        vorher->Disappearing(*vorher);
    for (const auto& seite : std::exchange(stapel_, {}))
        seite->navigation_ = nullptr;
}

// What is seen --------------------------------------------------------------------------------

void NavigationPage::SetMenueAktion(Rueckruf<> aktion) {
    menueAktion_ = std::move(aktion);
    Aktualisiere();
}

// Called for the attached properties of a page. If it lies in no navigation there is nothing to
// update; the cast relies on Lege having stored a NavigationPage.
void NavigationPage::SeiteGeaendert(ContentPage& seite) {
    if (const Ref<Objekt> navigation = seite.navigation_.Hole())
        static_cast<NavigationPage&>(*navigation).Aktualisiere();
}

void NavigationPage::Zeige() {
    const Ref<ContentPage> seite = CurrentPage();
    // gezeigte_ remembers whose events are hooked, because the stack has moved on by now. Without
    // a page the old one is only unhooked and inhalt_ emptied.
    if (gezeigte_) {
        gezeigte_->ToolbarItems.Geaendert -= {this, &NavigationPage::Aktualisiere};
        gezeigte_->BeschriftungGeaendert -= {this, &NavigationPage::Aktualisiere};
    }
    gezeigte_ = seite;
    if (seite) {
        seite->ToolbarItems.Geaendert += {this, &NavigationPage::Aktualisiere};
        seite->BeschriftungGeaendert += {this, &NavigationPage::Aktualisiere};
    }
    inhalt_->SetChild(seite);
    Aktualisiere();
}

void NavigationPage::Aktualisiere() {
    using Themes::WennSichtbar;
    const Ref<ContentPage> seite = CurrentPage();
    // The test of the size comes first: with more than one page there is a current one to
    // dereference. The root thus has no back button, whatever its property says.
    const bool zurueck = stapel_.size() > 1 && GetHasBackButton(*seite);
    titel_->SetContent(seite ? Verpacke(seite->Title()) : nullptr);
    leiste_->SetVisibility(WennSichtbar(!seite || GetHasNavigationBar(*seite)));
    zurueck_->SetVisibility(WennSichtbar(zurueck));
    // The menu button gives way to the back button, so the two aren't seen together.
    menue_->SetVisibility(WennSichtbar(menueAktion_ && !zurueck));
    const Ref<Media::Brush> eigener = BarBackground();
    leiste_->SetBackground(eigener ? eigener : Themes::Suche(*this, Themes::Farben::LeisteFlaeche));
    for (Button* knopf : {menue_.get(), zurueck_.get()})
        GibLeistenstil(*knopf, *this, ToolBar::Knopfstil);

    // The commands are built anew each time, so that changes of text, icon, order or state need no
    // handling of their own.
    befehle_->Items().Clear();
    if (seite)
        for (const auto& befehl : seite->ToolbarItems.Stand()) {
            befehle_->Items().Add(Knopf(*befehl));
            // This runs again and again for the same commands; without taking the callback off
            // first, it would be added once more each time.
            befehl->Geaendert -= {this, &NavigationPage::Aktualisiere};
            befehl->Geaendert += {this, &NavigationPage::Aktualisiere};
        }
    befehle_->SetVisibility(WennSichtbar(befehle_->Items().Count() > 0));
}

Ref<Button> NavigationPage::Knopf(ToolbarItem& befehl) {
    auto knopf = Neu<Button>();
    if (befehl.Icon())
        knopf->SetContent(PathIcon::Mit(befehl.Icon(), 16));
    else
        knopf->SetContent(befehl.Text());
    // The text is the name for automation even when only the icon is seen.
    knopf->Automation().SetName(befehl.Text());
    knopf->SetIsEnabled(befehl.IsEnabled());
    if (befehl.Order() == ToolbarItemOrder::Secondary)
        ToolBar::SetOverflowMode(*knopf, OverflowMode::Always);
    // The handler holds a reference, so the command lives as long as its button does.
    knopf->AddHandler(ButtonBase::ClickEvent,
                      [b = Ref<ToolbarItem>(&befehl)](UIElement&, RoutedEventArgs&) { b->Clicked(*b); });
    return knopf;
}

} // namespace Tervan::UI::Controls
