/*
 * Tests the pages that hold other pages, together with the app bar and the breadcrumb bar. Most
 * tests put the control into a probe window of a fixed size, drive it with clicks, keys or
 * property changes, and look for text in what the window reads out. Window sizes are chosen to lie
 * on or just beside the limits at which a layout changes. Fixed click points depend on those
 * sizes, so the two have to be changed together.
 */
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/navigation/AppBar.h"
#include "ui/controls/navigation/BreadcrumbBar.h"
#include "ui/controls/navigation/FlyoutPage.h"
#include "ui/controls/navigation/NavigationPage.h"
#include "ui/controls/navigation/Shell.h"
#include "ui/controls/navigation/TabbedPage.h"
#include "ui/controls/reiter/SelectorBar.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/Symbole.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

// The content names the title, so a search for "Inhalt von X" tells which page is on show, apart
// from titles in bars and tabs.
Ref<ContentPage> Seite(std::u16string_view titel) {
    auto seite = Neu<ContentPage>();
    seite->SetTitle(std::u16string(titel));
    seite->SetContent(Verbinde(u"Inhalt von ", titel));
    return seite;
}

// Draws first, so that the text reflects changes made just before. It is a plain substring search:
// where a whole name is meant, the caller puts the quotes into the text.
bool Sieht(const Hosts::Probefenster& fenster, std::string_view text) {
    fenster->Bilder();
    return fenster->Vorgelesen().find(text) != std::string::npos;
}

TEST(NavigationPage, EinStapelMitLeisteDarueber) {
    auto navigation = Neu<NavigationPage>();
    Hosts::Probefenster fenster(navigation, 400, 200);
    std::u16string spur;
    const Ref<ContentPage> erste = Seite(u"Erste"), zweite = Seite(u"Zweite");
    for (const auto& seite : {erste, zweite}) {
        seite->Appearing += [&](ContentPage& s) { spur += u"+" + s.Title(); };
        seite->Disappearing += [&](ContentPage& s) { spur += u"-" + s.Title(); };
    }
    (void)navigation->PushAsync(erste);
    // With a single page on the stack there is nowhere to go back to, so the bar has no back
    // button yet.
    EXPECT_FALSE(Sieht(fenster, "\"Zurück\""));
    (void)navigation->PushAsync(zweite);
    EXPECT_TRUE(Sieht(fenster, "\"Zurück\""));
    // A page can lie on the stack once, and the root cannot be null. Both calls must fail without
    // touching the stack, which the check of CurrentPage and later the trace confirm.
    EXPECT_THROW((void)navigation->PushAsync(erste), InvalidOperationException);
    EXPECT_THROW(navigation->SetzeWurzel(nullptr), ArgumentNullException);
    EXPECT_EQ(navigation->CurrentPage(), zweite.get());

    auto teilen = Neu<ToolbarItem>(), mehr = Neu<ToolbarItem>();
    teilen->SetText(u"Teilen");
    mehr->SetText(u"Als_gelesen");
    mehr->SetOrder(ToolbarItemOrder::Secondary);
    int geteilt = 0, gelesen = 0;
    teilen->Clicked += [&](ToolbarItem&) { geteilt++; };
    mehr->Clicked += [&](ToolbarItem&) { gelesen++; };
    // The page is already on show, so the bar has to follow its collection. An item of default
    // order stands in the bar; the menu button appears with the first secondary one.
    zweite->ToolbarItems.Add(teilen);
    EXPECT_FALSE(Sieht(fenster, "Weitere Optionen"));
    zweite->ToolbarItems.Add(mehr);
    EXPECT_TRUE(Sieht(fenster, "Weitere Optionen"));
    fenster->BehalteBild(u"NavigationPage");
    // The menu button, 25 from the right edge of the 400 wide window. The menu has one row, which
    // Down and Enter choose.
    fenster->Klicke(Point{375, 24});
    fenster->Bilder();
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(gelesen, 1);

    // Neither change touches the stack. The bar must hear of them from the page and from the item.
    zweite->SetTitle(u"Anders");
    teilen->SetText(u"Weitergeben");
    EXPECT_TRUE(Sieht(fenster, "Text \"Anders\"") && Sieht(fenster, "\"Weitergeben\""));
    // The back button at the left end of the bar.
    fenster->Klicke(Point{20, 24});
    EXPECT_EQ(navigation->CurrentPage(), erste.get());
    // The old page disappears before the new one appears. The handlers read the title when they
    // run, hence "-Anders" for the page that came as "Zweite".
    EXPECT_EQ(spur, u"+Erste-Erste+Zweite-Anders+Erste");
    // The root page cannot be left, which is answered with false and not with an exception.
    EXPECT_FALSE(navigation->ZurueckGehen());
    navigation->SetHasNavigationBar(*erste, false);
    EXPECT_FALSE(Sieht(fenster, "Text \"Erste\""));
}

TEST(TabbedPage, DieLeisteLiegtWoPlatzIst) {
    auto seiten = Neu<TabbedPage>();
    for (const char16_t* titel : {u"Eins", u"Zwei", u"Drei"})
        seiten->Children.Add(Seite(titel));
    Hosts::Probefenster fenster(seiten, 600, 200);
    // Relies on the tab bar being the first visual child and returns its upper edge.
    auto leiste = [&] {
        fenster->Bilder();
        return static_cast<UIElement&>(seiten->GetVisualChild(0)).Lage().Y;
    };
    // 600 is the smallest width with the bar at the top. At 599 it moves to the bottom, which in a
    // window 200 high means beyond 100.
    EXPECT_EQ(leiste(), 0);
    fenster->SetzeGroesse({599, 200});
    EXPECT_GT(leiste(), 100);
    fenster->BehalteBild(u"TabbedPage_unten");
    fenster->Taste(Key::Tab);
    fenster->Taste(Key::Right);
    EXPECT_EQ(seiten->CurrentPage()->Title(), u"Zwei");
    int gewechselt = 0;
    // Added after the change by key, so that the count covers the removal alone.
    seiten->CurrentPageChanged += [&](TabbedPage&) { gewechselt++; };
    // Removes the page on show: the one before it takes over, with a single event. "Drei" is then
    // at index 1, and its tab must follow the new title.
    seiten->Children.RemoveAt(1);
    EXPECT_EQ(seiten->CurrentPage()->Title(), u"Eins");
    EXPECT_EQ(gewechselt, 1);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Eins"));
    seiten->Children[1].SetTitle(u"Letzte");
    EXPECT_TRUE(Sieht(fenster, "\"Letzte\""));
    // A page that is not among the children cannot become the current one.
    EXPECT_THROW(seiten->SetCurrentPage(Seite(u"Fremd")), ArgumentException);
}

TEST(FlyoutPage, StehtDanebenOderDarueber) {
    auto seite = Neu<FlyoutPage>();
    seite->SetFlyout(Seite(u"Wahl"));
    seite->SetDetail(Seite(u"Gewähltes"));
    Hosts::Probefenster fenster(seite, 720, 200);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Wahl") && seite->IsPresented());
    // At 720 both pages stand side by side, and the flyout stays visible whatever IsPresented
    // says. At 719 it lies over the detail and the property counts, so the false set here takes
    // effect after the resize.
    seite->SetIsPresented(false);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Wahl"));
    fenster->SetzeGroesse({719, 200});
    fenster->Bilder();
    EXPECT_FALSE(Sieht(fenster, "Inhalt von Wahl"));
    seite->SetIsPresented(true);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Wahl"));
    fenster->BehalteBild(u"FlyoutPage");
    // A click beside the open flyout closes it and must also set the property back.
    fenster->Klicke(Point{600, 100});
    EXPECT_FALSE(Sieht(fenster, "Inhalt von Wahl") || seite->IsPresented());
}

TEST(Shell, DreiEbenenUndEinOrt) {
    auto shell = Neu<Shell>();
    // Without entries there is no place, which is an empty string and no error.
    EXPECT_EQ(shell->Ort(), u"");
    auto inhalt = [](std::u16string_view titel) {
        auto neu = Neu<ShellContent>();
        neu->SetTitle(std::u16string(titel));
        neu->SetInhaltsseite(Seite(titel));
        return neu;
    };
    // Two items with two sections of two contents each. Names repeat between the items, so a place
    // is clear only from its full path.
    for (const char16_t* bereich : {u"Mein Tag", u"Archiv"}) {
        auto eintrag = Neu<ShellItem>();
        eintrag->SetTitle(bereich);
        for (const char16_t* name : {u"Post", u"Termine"}) {
            auto sektion = Neu<ShellSection>();
            sektion->SetTitle(name);
            sektion->Items.Add(inhalt(Verbinde(name, u" neu")));
            sektion->Items.Add(inhalt(Verbinde(name, u" alt")));
            eintrag->Items.Add(sektion);
        }
        shell->Items.Add(eintrag);
    }
    std::u16string weg;
    shell->Navigated +=
        [&](Shell&, const ShellNavigatedEventArgs& e) { weg = e.VorherOrt + u" → " + e.JetztOrt; };
    Hosts::Probefenster fenster(shell, 500, 300);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Post neu"));
    // A place is made of the titles on the three levels, in lower case and without spaces: "Mein
    // Tag", "Post", "Post neu" become //meintag/post/postneu.
    EXPECT_EQ(shell->Ort(), u"//meintag/post/postneu");
    fenster->BehalteBild(u"Shell");

    // The tabs keep the focus while the page changes.
    fenster->Taste(Key::Tab);
    fenster->Taste(Key::Right);
    EXPECT_EQ(weg, u"//meintag/post/postneu → //meintag/post/postalt");
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Post alt"));
    fenster->Taste(Key::Left);
    EXPECT_EQ(shell->Ort(), u"//meintag/post/postneu");
    // A section that is chosen for the first time shows its first content.
    shell->CurrentItem()->SetCurrentItem(&shell->CurrentItem()->Items[1]);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Termine neu"));

    auto& sektionen = shell->CurrentItem()->Items;
    // The reference keeps the content alive between its removal from one section and its arrival
    // in the other.
    const Ref<ShellContent> zieht = &sektionen[0].Items[0];
    sektionen[0].Items.Remove(zieht.get());
    sektionen[1].Items.Add(zieht);
    sektionen[1].SetCurrentItem(zieht);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Post neu"));
    // Back to "Termine neu", which the check of weg further down expects as the starting point.
    sektionen[1].SetCurrentItem(&sektionen[1].Items[0]);

    shell->SetFlyoutBehavior(FlyoutBehavior::Locked);
    EXPECT_TRUE(Sieht(fenster, "\"Archiv\""));
    fenster->BehalteBild(u"Shell_fest");
    // The row of "Archiv" in the flyout, which is now fixed beside the content. The item opens
    // with its first section and content.
    fenster->Klicke(Point{100, 65});
    EXPECT_EQ(weg, u"//meintag/termine/termineneu → //archiv/post/postneu");
    // The current item goes, so the shell must fall back to one that is left.
    shell->Items.RemoveAt(1);
    EXPECT_EQ(shell->CurrentItem(), &shell->Items[0]);
    EXPECT_THROW(shell->SetCurrentItem(Neu<ShellItem>()), ArgumentException);
}

/// Markup adds an entry before it says that it is hidden.
TEST(Shell, BeginntMitDemErstenSichtbarenEintrag) {
    auto shell = Neu<Shell>();
    for (int i = 0; i < 3; i++) {
        // Added while still visible and hidden afterwards: the first item may already have been
        // chosen by then and has to give way to the second.
        shell->Items.Add(Neu<ShellItem>());
        shell->Items[i].SetIsVisible(i > 0);
    }
    EXPECT_EQ(shell->CurrentItem(), &shell->Items[1]);
    Hosts::Probefenster fenster(shell, 500, 300);
    fenster->Bilder();
    shell->Items[1].SetIsVisible(false); // only in the list, as somebody may be looking at it
    EXPECT_EQ(shell->CurrentItem(), &shell->Items[1]);
}

/// Each section gets the page when it is chosen, also when pages of another one have led there.
TEST(Shell, ZweiEintraegeZeigenEineSeite) {
    auto shell = Neu<Shell>();
    const auto hilfe = Seite(u"Hilfe"), start = Seite(u"Start");
    // The first item shows "Start", the other two share one and the same page object.
    for (const auto& seite : {start, hilfe, hilfe}) {
        auto inhalt = Neu<ShellContent>();
        inhalt->SetInhaltsseite(seite);
        auto sektion = Neu<ShellSection>();
        sektion->Items.Add(inhalt);
        auto eintrag = Neu<ShellItem>();
        eintrag->Items.Add(sektion);
        shell->Items.Add(eintrag);
    }
    Hosts::Probefenster fenster(shell, 500, 300);
    (void)shell->Items[0].CurrentItem()->Navigation->PushAsync(hilfe);
    // The way back from 2 to 1 shows that the page is fetched again on each choice. At the end the
    // first section shows "Start", as the pushed page has gone to another one.
    for (const int32_t i : {1, 2, 1, 0}) {
        shell->SetCurrentItem(&shell->Items[i]);
        EXPECT_TRUE(Sieht(fenster, i == 0 ? "Inhalt von Start" : "Inhalt von Hilfe")) << i;
    }
}

TEST(Shell, EineSeiteFuehrtBeimErscheinenWeiter) {
    auto shell = Neu<Shell>();
    for (const char16_t* titel : {u"Start", u"Konto", u"Anmeldung"}) {
        auto inhalt = Neu<ShellContent>();
        inhalt->SetInhaltsseite(Seite(titel));
        auto sektion = Neu<ShellSection>();
        sektion->Items.Add(inhalt);
        auto eintrag = Neu<ShellItem>();
        eintrag->Items.Add(sektion);
        shell->Items.Add(eintrag);
    }
    // The handler runs in the middle of the change to "Konto" and starts another. The inner change
    // must win, and the outer one must not put its own page back when it goes on.
    shell->Items[1].Items[0].Items[0].Inhaltsseite()->Appearing +=
        [&](ContentPage&) { shell->SetCurrentItem(&shell->Items[2]); };
    Hosts::Probefenster fenster(shell, 500, 300);
    fenster->Bilder();
    shell->SetCurrentItem(&shell->Items[1]);
    EXPECT_TRUE(Sieht(fenster, "Inhalt von Anmeldung"));
}

// The button is added before the template changes, so the bar must take it out of the old part and
// hand it to the new one.
TEST(AppBar, GibtIhreAktionenDerNeuenVorlage) {
    auto leiste = Neu<AppBar>();
    leiste->Aktionen.Add(Neu<Button>());
    Hosts::Probefenster fenster(leiste, 400, 100);
    EXPECT_TRUE(Sieht(fenster, "Schaltflaeche"));
    leiste->SetTemplate(ControlTemplate::Fuer<AppBar>(
        [](AppBar&, VorlagenKontext& kontext) { return kontext.Teil(u"PART_Aktionen", Neu<ToolBar>()); }));
    EXPECT_TRUE(Sieht(fenster, "Schaltflaeche"));
}

TEST(AppBar, FolgtDemBildlauf) {
    auto hoch = Neu<Border>();
    hoch->SetHeight(1000);
    auto rolle = Neu<Layout::ScrollViewer>();
    rolle->SetContent(hoch);
    auto leiste = Neu<AppBar>();
    auto titel = Neu<TextBlock>();
    titel->SetText(u"Posteingang");
    leiste->SetTitle(Ref<Objekt>(titel));
    leiste->SetNavigationIcon(Ref<Objekt>(Neu<TextBlock>()));
    leiste->SetGroesse(AppBarGroesse::Gross);
    leiste->SetVerhalten(AppBarVerhalten::Zusammenklappen);
    leiste->SetScrollZiel(rolle.get());
    leiste->Aktionen.Add(Neu<Button>());
    leiste->SetVerticalAlignment(VerticalAlignment::Top);
    // Bar and scroll area lie over each other in a plain panel, so the height of the bar does not
    // change the visible height of the content.
    auto flaeche = Neu<Layout::Panel>();
    flaeche->FuegeHinzu(rolle);
    flaeche->FuegeHinzu(leiste);
    Hosts::Probefenster fenster(flaeche, 400, 300);
    auto hoehe = [&](double versatz) {
        rolle->ScrolleZu({0, versatz});
        fenster->Bilder();
        return leiste->ActualHeight();
    };
    // The large bar shrinks by the offset down to the small height: 152 - 44 = 108, 152 - 66 = 86,
    // and from 88 on it stays at 64.
    EXPECT_EQ(hoehe(0), 152);
    fenster->BehalteBild(u"AppBar_gross");
    EXPECT_EQ(hoehe(44), 108);
    int zurueck = 0;
    leiste->AddHandler(AppBar::NavigationClickEvent, [&](UIElement&, RoutedEventArgs&) { zurueck++; });
    EXPECT_EQ(hoehe(66), 86);
    fenster->Klicke(*leiste->GetTemplateChild<UIElement>(u"PART_Navigation"));
    EXPECT_EQ(zurueck, 1) << "although the large title is still there";
    EXPECT_EQ(hoehe(200), 64);
    // The title is one element and can hang in one place at a time, so it has to move when the
    // large row goes, and must not get lost.
    EXPECT_TRUE(leiste->Enthaelt(titel.get()));
    fenster->BehalteBild(u"AppBar_klein");
    leiste->SetGroesse(AppBarGroesse::Klein);
    leiste->SetVerhalten(AppBarVerhalten::Verbergen);
    // Hiding counts the distance since the last offset, not the offset itself. From 200 to 230
    // takes 30 off 64 and leaves 34, 100 more leave 0, and 20 back up bring 20 into view at once.
    EXPECT_EQ(hoehe(230), 34);
    EXPECT_EQ(hoehe(330), 0);
    EXPECT_EQ(hoehe(310), 20);
    leiste->SetVerhalten(AppBarVerhalten::Fest);
    EXPECT_EQ(hoehe(310), 64);
    // From 310 to 400 are 90, more than the 64 there are, so the height stops at 0.
    leiste->SetVerhalten(AppBarVerhalten::Verbergen);
    EXPECT_EQ(hoehe(400), 0);
    flaeche->Entferne(rolle.get());
    // The scroll area is given up while the bar still has it as its target, and drawing must cope
    // with that. The lambda hoehe uses rolle and must not be called from here on.
    rolle = nullptr;
    fenster->Bilder();
    leiste->SetScrollZiel(nullptr);
    fenster->Bilder();
    EXPECT_EQ(leiste->ActualHeight(), 64) << "with nothing to follow any more";
}

TEST(AppBar, DasEndeDesInhaltsIstErreichbar) {
    // The short content is the hard case. In a window of 400 the large bar leaves 248 for 308, so
    // there is something to scroll; a bar of 64 would leave 336, and there would be nothing any
    // more.
    for (const double hoehe : {308, 2000})
        for (const auto verhalten : {AppBarVerhalten::Zusammenklappen, AppBarVerhalten::Verbergen}) {
            auto inhalt = Neu<Border>();
            inhalt->SetHeight(hoehe);
            auto rolle = Neu<Layout::ScrollViewer>();
            rolle->SetContent(inhalt);
            auto leiste = Neu<AppBar>();
            leiste->SetGroesse(AppBarGroesse::Gross);
            leiste->SetVerhalten(verhalten);
            leiste->SetScrollZiel(rolle.get());
            Layout::DockPanel::SetDock(*leiste, Layout::Dock::Top);
            // Here the bar takes its height away from the scroll area, so whatever it gives up
            // makes the viewport grow while scrolling.
            auto seite = Neu<Layout::DockPanel>();
            seite->FuegeHinzu(leiste);
            seite->FuegeHinzu(rolle);
            Hosts::Probefenster fenster(seite, 300, 400);
            auto rolleUm = [&](double rasten) {
                // Single steps with drawing in between, because the bar gets a new height each
                // time and the next step has to start from there.
                for (int i = 0; i < 50; i++) {
                    fenster->Rolle({150, 300}, rasten);
                    fenster->Bilder();
                }
            };
            rolleUm(-1);
            // The lower edge of the viewport must meet the end of the content. For 308 this means
            // that the bar may not go below 400 - 308 = 92.
            EXPECT_NEAR(rolle->Offset().Y + rolle->ViewportSize().Height, hoehe, 0.5);
            rolleUm(1);
            EXPECT_EQ(leiste->ActualHeight(), 152);
            rolleUm(-1);
            // Even under the large bar 2500 - 152 = 2348 remain, more than the 2000 of the longer
            // content. The bar was made smaller just before and has to grow again without a
            // scroll.
            fenster->SetzeGroesse({300, 2500}); // now nothing can be scrolled to bring it back
            fenster->Bilder();
            EXPECT_EQ(leiste->ActualHeight(), 152);
        }
}

TEST(BreadcrumbBar, WasKeinenPlatzHatStehtImMenue) {
    auto weg = Neu<ObservableCollection>();
    for (const char16_t* ort : {u"Rechner", u"mein_ordner", u"Bilder", u"Urlaub"})
        weg->Add(ort);
    auto leiste = Neu<BreadcrumbBar>();
    leiste->SetItemsSource(weg);
    leiste->SetHorizontalAlignment(HorizontalAlignment::Left);
    std::vector<int32_t> geklickt;
    leiste->ItemClicked +=
        [&](BreadcrumbBar&, const BreadcrumbBarItemClickedEventArgs& e) { geklickt.push_back(e.Index); };
    Hosts::Probefenster fenster(leiste, 600, 40);
    fenster->Bilder();
    fenster->BehalteBild(u"BreadcrumbBar");
    EXPECT_FALSE(Sieht(fenster, "Weitere Optionen"));
    // Too narrow for four entries, so the second one moves into the menu and is not read out until
    // that is open.
    fenster->SetzeGroesse({190, 200});
    EXPECT_TRUE(Sieht(fenster, "Weitere Optionen"));
    EXPECT_FALSE(Sieht(fenster, "mein_ordner"));
    fenster->BehalteBild(u"BreadcrumbBar_schmal");
    // Tab reaches the menu button, and Enter opens the menu.
    fenster->Taste(Key::Tab);
    fenster->Taste(Key::Enter);
    fenster->Bilder();
    EXPECT_TRUE(Sieht(fenster, "mein_ordner"));
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Enter);
    fenster->Taste(Key::Right);
    fenster->Taste(Key::Enter);
    // The index counts along the whole path, wherever an entry is shown: "mein_ordner" from the
    // menu is 1, "Bilder" from the bar is 2.
    EXPECT_EQ(geklickt, (std::vector<int32_t>{1, 2}));
    // An empty path leaves no menu button behind either, hence the width of 0.
    weg->Clear();
    fenster->Bilder();
    EXPECT_EQ(leiste->DesiredSize().Width, 0);
}

TEST(BreadcrumbBar, BehaeltDenFokusWennDerWegSichAendert) {
    auto weg = Neu<ObservableCollection>();
    for (const char16_t* ort : {u"Rechner", u"Bilder", u"Urlaub", u"Meer"})
        weg->Add(ort);
    auto leiste = Neu<BreadcrumbBar>();
    leiste->SetItemsSource(weg);
    leiste->ItemClicked += [&](BreadcrumbBar&, const BreadcrumbBarItemClickedEventArgs& e) {
        // Cuts the path behind the clicked entry, as a program would. This changes the collection
        // while the bar is still reporting the click: index 2 of four entries removes "Meer".
        while (weg->Count() > e.Index + 1)
            weg->RemoveAt(weg->Count() - 1);
    };
    auto seite = Neu<Layout::DockPanel>();
    seite->FuegeHinzu(leiste);
    seite->FuegeHinzu(Neu<Button>()); // would be the next one
    Hosts::Probefenster fenster(seite, 600, 200);
    // Gives the text of the focused button. The button beside the bar has no content, so it yields
    // an empty string, as does a focus on something else.
    auto fokus = [&] {
        fenster->Bilder();
        const auto* knopf = Als<Button>(fenster.Fokus());
        return knopf && knopf->Content() ? NachUtf8(knopf->Content()->ToString()) : "";
    };
    fenster->Bilder();
    for (const Key taste : {Key::Tab, Key::Right, Key::Right, Key::Enter})
        fenster->Taste(taste);
    EXPECT_EQ(fokus(), "Urlaub");
    // Takes away the entry that has the focus. It must go to the new last entry and not leave the
    // bar.
    weg->RemoveAt(2);
    EXPECT_EQ(fokus(), "Bilder");
    leiste->SetWidth(80);
    fenster->Taste(Key::Left);
    EXPECT_EQ(fokus(), "…");
    // With enough room the menu button goes while it has the focus, which then passes to the first
    // entry of the path.
    leiste->SetWidth(400);
    EXPECT_EQ(fokus(), "Rechner");
}

} // namespace
} // namespace Tervan::UI::Controls
