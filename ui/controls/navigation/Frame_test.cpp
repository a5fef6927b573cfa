/*
 * Tests Frame in a small window: the way back and forth with pages kept or made anew, navigations
 * that are cancelled or fail, and the limit of the stack.
 */
#include "ui/controls/navigation/Frame.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/navigation/Page.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

Ref<Page> Seite(std::u16string_view titel) {
    auto seite = Neu<Page>();
    seite->SetTitle(std::u16string(titel));
    return seite;
}

struct FrameTest : testing::Test {
    std::string Titel() { return NachUtf8(static_cast<Page&>(*rahmen->Content()).Title()); }

    // Has to stand before fenster, which takes it on construction; members are initialised in the
    // order of their declaration.
    Ref<Frame> rahmen = Neu<Frame>();
    Hosts::Probefenster fenster{rahmen, 200, 100};
};

TEST_F(FrameTest, FindetZurueckUndVor) {
    EXPECT_FALSE(rahmen->GoBack());
    const Ref<Page> erste = Seite(u"Eins");
    int gemacht = 0;
    rahmen->Navigate(Ref<Objekt>(erste));
    // The comma counts each call of the factory, which shows later whether the page was kept or
    // made again.
    rahmen->Navigate([&]() -> Ref<Objekt> { return gemacht++, Seite(u"Zwei"); }, Verpacke(7));
    rahmen->Navigate(Ref<Objekt>(Seite(u"Drei")));
    EXPECT_FALSE(erste->Frame());
    EXPECT_TRUE(rahmen->GoBack());
    EXPECT_EQ(Titel(), "Zwei");
    EXPECT_EQ(gemacht, 2); // made anew, as the page doesn't ask to be kept
    // Set while the page is on show. Leaving it then keeps this instance, which GoForward must
    // bring back below.
    static_cast<Page&>(*rahmen->Content()).SetNavigationCacheMode(NavigationCacheMode::Enabled);
    const Ref<Objekt> zweite = rahmen->Content();

    RoutedEventArgs zurueck(UIElement::ZurueckEvent);
    rahmen->RaiseEvent(zurueck);
    EXPECT_TRUE(zurueck.Handled);
    EXPECT_EQ(erste->Frame(), rahmen.get());
    EXPECT_FALSE(rahmen->CanGoBack());
    // With nothing left behind it, the frame leaves the event unhandled.
    RoutedEventArgs nochmal(UIElement::ZurueckEvent);
    rahmen->RaiseEvent(nochmal);
    EXPECT_FALSE(nochmal.Handled);

    int64_t parameter = 0;
    rahmen->Navigated +=
        [&](Frame&, const NavigationEventArgs& e) { parameter = PackeAus<int>(e.Parameter).value(); };
    EXPECT_TRUE(rahmen->GoForward());
    EXPECT_EQ(rahmen->Content(), zweite);
    EXPECT_EQ(parameter, 7);
    EXPECT_TRUE(rahmen->CanGoForward());
    // A new page cuts off the way forward. It passes a number because the handler above unpacks
    // one from each navigation.
    rahmen->Navigate(Ref<Objekt>(Seite(u"Vier")), Verpacke(0));
    EXPECT_FALSE(rahmen->CanGoForward());
    fenster->Bilder();
    EXPECT_TRUE(rahmen->Enthaelt(Als<Page>(rahmen->Content())));
}

TEST_F(FrameTest, WerNavigiertWirdNichtUnterbrochen) {
    rahmen->Navigate(Ref<Objekt>(Seite(u"Eins")));
    // Kept in a variable, since the same callback must be named to take it off again.
    const auto verbieten = Rueckruf<Frame&, NavigatingCancelEventArgs&>(
        [](Frame&, NavigatingCancelEventArgs& e) { e.Cancel = true; });
    rahmen->Navigating += verbieten;
    EXPECT_FALSE(rahmen->Navigate(Ref<Objekt>(Seite(u"Zwei"))));
    rahmen->Navigating -= verbieten;
    EXPECT_EQ(Titel(), "Eins");
    EXPECT_FALSE(rahmen->CanGoBack());

    std::u16string meldung;
    rahmen->NavigationFailed += [&](Frame&, NavigationFailedEventArgs& e) {
        e.Handled = true;
        try {
            std::rethrow_exception(e.Exception);
        } catch (const Ausnahme& ausnahme) {
            meldung = ausnahme.Nachricht();
        }
    };
    // The nested GoBack throws inside Navigated. As the failure handler sets Handled, the outer
    // Navigate returns false instead of throwing.
    rahmen->Navigated += [&](Frame& f, const NavigationEventArgs&) { f.GoBack(); };
    EXPECT_FALSE(rahmen->Navigate(Ref<Objekt>(Seite(u"Drei"))));
    EXPECT_EQ(meldung, u"Navigieren aus einem Navigationsereignis heraus ist nicht erlaubt.");
}

TEST_F(FrameTest, MerktSichHundertSeiten) {
    // Pages 0 to 101: the last is on show, and of the 101 left behind, page 0 drops out. So there
    // are 100 steps back, ending at page 1.
    for (int i = 0; i < 102; i++)
        rahmen->Navigate(Ref<Objekt>(Seite(Verbinde(i))));
    int zurueck = 0;
    while (rahmen->GoBack())
        zurueck++;
    EXPECT_EQ(zurueck, 100);
    EXPECT_EQ(Titel(), "1");
}

} // namespace
} // namespace Tervan::UI::Controls
