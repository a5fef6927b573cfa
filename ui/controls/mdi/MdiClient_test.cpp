/*
 * Drives an MdiClient as a user would, with clicks, drags and keys, and checks which window is
 * active, where the focus is and where the windows stand. Each test but the last shares a fixture
 * that puts one client into a probe window of 500 by 400, and the expected rectangles follow from
 * that size. Where focus or places depend on the layout, frames are drawn before they are read.
 * The last test builds its own window on a headless host, because it is about closing from
 * outside.
 */
#include "ui/controls/mdi/MdiClient.h"

#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Hosts::WindowState;

struct MdiTest : testing::Test {
    // The button gives the window something that can take the focus. The client holds the window
    // from here on, so a caller may drop the returned Ref.
    Ref<MdiChildWindow> Neues(std::u16string_view titel) {
        auto knopf = Neu<Button>();
        knopf->SetContent(Verbinde(u"Knopf ", titel));
        auto neu = Neu<MdiChildWindow>();
        neu->SetTitle(std::u16string(titel));
        neu->SetContent(Ref<Objekt>(knopf));
        client->MdiChildren.Add(neu);
        return neu;
    }
    void Ziehe(Point von, Point nach) {
        fenster->Druecke(von);
        fenster->Bewege(nach);
        fenster->Lasse(nach);
        fenster->Bild(fenster->Zeit() + 1000);
    }

    // Must stand before fenster, whose initializer uses it: members are made in the order of their
    // declaration.
    Ref<MdiClient> client = Neu<MdiClient>();
    Hosts::Probefenster fenster{client, 500, 400};
};

// With C gone, B is the last of the tabs, but A was active just before C, and that decides.
TEST_F(MdiTest, NachEinemKleinenKommtWerVorherVornStand) {
    client->SetDarstellung(MdiDarstellung::Fenster);
    auto a = Neues(u"A"), b = Neues(u"B"), c = Neues(u"C");
    for (const auto& kind : {a, c}) {
        client->ActivateMdiChild(kind);
        Als<Button>(kind->Content())->Focus();
        fenster->Bilder();
    }
    c->SetWindowState(WindowState::Minimized);
    fenster->Bilder();
    c->Close();
    fenster->Bilder();
    EXPECT_TRUE(a->IsActive());
    EXPECT_EQ(fenster.Fokus(), Als<Button>(a->Content()));
}

TEST_F(MdiTest, FensterLassenSichSchiebenUndZiehen) {
    client->SetDarstellung(MdiDarstellung::Fenster);
    auto a = Neues(u"A"), b = Neues(u"B");
    fenster->Bilder();
    EXPECT_EQ(b->RestoreBounds(), (Rect{24, 24, 320, 220}));
    fenster->BehalteBild(u"Mdi_Fenster");
    // 50 to the right and 40 up: 24 + 50 = 74, while 24 - 40 = -16 stops at 0.
    Ziehe({100, 40}, {150, 0}); // by its title; not over the edge
    EXPECT_EQ(b->RestoreBounds(), (Rect{74, 0, 320, 220}));
    // By the left edge, while the right one stays at 74 + 320 = 394. Moving by 314 would leave a
    // width of 6; it stops at 120, so the left edge ends at 394 - 120 = 274.
    Ziehe({76, 100}, {390, 100});
    EXPECT_EQ(b->RestoreBounds(), (Rect{274, 0, 120, 220}));
    // By the lower right corner, which is at 394, 220; both sizes grow by 50.
    Ziehe({392, 218}, {442, 268});
    EXPECT_EQ(b->RestoreBounds(), (Rect{274, 0, 170, 270}));

    // A click into another one brings it to the front, and its control gets the focus.
    fenster->Klicke(*Als<Button>(a->Content()));
    EXPECT_TRUE(a->IsActive() && !b->IsActive());
    EXPECT_EQ(fenster.Fokus(), Als<Button>(a->Content()));
    fenster->Taste(Key::Tab, ModifierKeys::Control);
    EXPECT_EQ(fenster.Fokus(), Als<Button>(b->Content()));
    client->ActivateMdiChild(a);
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), Als<Button>(a->Content()));
    // B has to be in front for the clicks at 300, 15, which fall into its title between 274 and
    // 444.
    client->ActivateMdiChild(b);

    // Two clicks at one place count as a double click on the title, and that maximizes.
    for (int i = 0; i < 2; i++)
        fenster->Klicke(Point{300, 15});
    fenster->Bilder();
    EXPECT_EQ(b->WindowState(), WindowState::Maximized);
    EXPECT_EQ(b->Lage(), (Rect{0, 0, 500, 400}));
    for (const auto& kleines : {a, b})
        kleines->SetWindowState(WindowState::Minimized);
    client->SetTheme(&Themes::Fluent::Dunkel());
    fenster->Bilder();
    // Minimized windows are 160 by 30 and stand in a row at the lower edge: B is the second, so it
    // begins at 160, and 400 - 30 = 370.
    EXPECT_EQ(b->Lage(), (Rect{160, 370, 160, 30}));
    fenster->BehalteBild(u"Mdi_klein_dunkel");
    b->SetWindowState(WindowState::Normal);
    fenster->Bilder();
    // Neither maximizing nor minimizing has touched the bounds it had as a normal window.
    EXPECT_EQ(b->Lage(), (Rect{274, 0, 170, 270}));
}

/// Nothing in it takes the keyboard, and nobody types into what it covers.
TEST_F(MdiTest, EinBildKommtNachVorn) {
    client->SetDarstellung(MdiDarstellung::Fenster);
    const auto a = Neues(u"A"), b = Neues(u"B");
    const auto liste = Neu<ListBox>();
    b->SetContent(Ref<Objekt>(liste));
    // Now the list has the focus, which it must lose when bild covers it.
    fenster->Klicke(*liste);
    const auto bild = Neu<MdiChildWindow>();
    const auto eintrag = Neu<MenuItem>(); // which takes it only when somebody goes there
    eintrag->SetIsTabStop(false);
    bild->SetContent(Ref<Objekt>(eintrag));
    client->MdiChildren.Add(bild);
    fenster->Bilder();
    EXPECT_EQ(client->ActiveMdiChild(), bild.get());
    // bild is active and the last one, so Control+Tab starts over at A and comes round to bild.
    for (const auto& kind : {a, b, bild}) {
        fenster->Taste(Key::Tab, ModifierKeys::Control);
        fenster->Bilder();
        EXPECT_EQ(client->ActiveMdiChild(), kind.get());
    }
    EXPECT_EQ(fenster.Fokus(), nullptr);
    const auto c = Neues(u"C");
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), Als<Button>(c->Content()));
}

TEST_F(MdiTest, WerZurueckkommtGehtWeiterWoErWar) {
    client->SetDarstellung(MdiDarstellung::Fenster);
    const auto a = Neues(u"A");
    const auto knoepfe = Neu<Layout::StackPanel>();
    const auto erster = Neu<Button>(), zweiter = Neu<Button>();
    knoepfe->FuegeHinzu(erster);
    knoepfe->FuegeHinzu(zweiter);
    a->SetContent(Ref<Objekt>(knoepfe));
    fenster->Bilder();
    zweiter->Focus();
    // Being added makes B active and takes the focus from zweiter, which A has to remember.
    const auto b = Neues(u"B");
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), Als<Button>(b->Content()));
    fenster->Taste(Key::Tab, ModifierKeys::Control);
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), zweiter.get());
    client->ActivateMdiChild(b);
    fenster->Bilder();
    // Closing is another way back to A, and it too must lead to the second button instead of the
    // first.
    b->Close();
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), zweiter.get());
}

TEST_F(MdiTest, TitelSagenWieGrossDieFensterSind) {
    client->SetDarstellung(MdiDarstellung::Fenster);
    for (const char16_t* titel : {u"A", u"B", u"C"}) {
        MdiChildWindow& kind = *Neues(titel);
        // Each layout sets a title, and that may ask for another layout; it has to settle all the
        // same. The plain reference is enough, since the handler belongs to the window it refers
        // to.
        kind.Angeordnet += [&kind] { kind.SetTitle(ZahlText(int64_t(kind.Lage().Width))); };
    }
    fenster->Bilder();
    for (const auto& kind : client->MdiChildren.Stand())
        EXPECT_EQ(kind->Title(), u"320");
}

TEST_F(MdiTest, ReiterMenueUndTastenWechseln) {
    std::vector<Ref<MdiChildWindow>> alle;
    for (const char16_t* titel : {u"eins", u"zwei_a", u"drei"})
        alle.push_back(Neues(titel));
    auto menue = Neu<MenuItem>();
    menue->Items().Add(Neu<MenuItem>());
    client->SetWindowListMenuItem(menue);
    // One entry of its own, one in between and three windows, so the windows begin at index 2 and
    // index 3 is the second of them.
    EXPECT_EQ(menue->Items().Count(), 5);
    auto eintrag = [&](int i) { return static_cast<MenuItem*>(menue->Items().Item(i).get()); };
    // A single underscore marks the access key, here the number; the one in the title is doubled
    // to be shown as a character.
    EXPECT_EQ(eintrag(3)->Header()->ToString(), u"_2 zwei__a");
    eintrag(3)->OnClick();
    EXPECT_EQ(client->ActiveMdiChild(), alle[1].get());
    EXPECT_TRUE(eintrag(3)->IsChecked());
    fenster->Bilder();
    fenster->BehalteBild(u"Mdi_Reiter");

    fenster->Klicke(*Als<Button>(alle[1]->Content()));
    fenster->Taste(Key::Tab, ModifierKeys::Control | ModifierKeys::Shift);
    EXPECT_EQ(client->ActiveMdiChild(), alle[0].get());
    const auto bleibe = Rueckruf<MdiChildWindow&, CancelEventArgs&>(
        [](MdiChildWindow&, CancelEventArgs& e) { e.Cancel = true; });
    alle[0]->Closing += bleibe;
    fenster->Taste(Key::F4, ModifierKeys::Control);
    EXPECT_EQ(client->MdiChildren.Count(), 3);
    alle[0]->Closing -= bleibe;
    fenster->Taste(Key::F4, ModifierKeys::Control);
    EXPECT_EQ(client->ActiveMdiChild(), alle[1].get()); // that was active before
    EXPECT_EQ(menue->Items().Count(), 4);
    // Once closed, a window no longer belongs to the client and can't be activated there.
    EXPECT_THROW(client->ActivateMdiChild(alle[0]), ArgumentException);
    const auto zurueck =
        Rueckruf<MdiChildWindow&>([&](MdiChildWindow& fenster) { client->ActivateMdiChild(&fenster); });
    // Asks for its own window again in the middle of the change to another. The later wish wins,
    // and never are both active.
    alle[1]->Deactivate += zurueck;
    client->ActivateMdiChild(alle[2]);
    EXPECT_TRUE(alle[1]->IsActive() && !alle[2]->IsActive());
    alle[1]->Deactivate -= zurueck;
    client->MdiChildren.Clear();
    fenster->Bilder();
    EXPECT_FALSE(client->ActiveMdiChild());
    EXPECT_EQ(menue->Items().Count(), 1);
}

TEST(MdiClient, SchliesstNichtMitDemFensterOhneZuFragen) {
    const auto host = Neu<Hosts::HeadlessHost>();
    auto client = Neu<MdiClient>();
    auto text = Neu<MdiChildWindow>();
    client->MdiChildren.Add(text);
    text->SetWidth(300); // for when it stands free
    auto fenster = Neu<Window>();
    fenster->SetContent(Ref<Objekt>(client));
    fenster->Show(host);
    host->Fenster()[0]->Bilder();
    // As a tab it fills the client, while the width set above waits in RestoreBounds.
    EXPECT_GT(text->ActualWidth(), 300);
    EXPECT_EQ(text->RestoreBounds().Width, 300);
    const Rueckruf<MdiChildWindow&, CancelEventArgs&> bleibe(
        [](MdiChildWindow&, CancelEventArgs& e) { e.Cancel = true; });
    text->Closing += bleibe;
    // Closing the outer window asks the children too, and one that cancels keeps it open.
    EXPECT_FALSE(fenster->Close());
    text->Closing -= bleibe;
    EXPECT_TRUE(fenster->Close());
}

} // namespace
} // namespace Tervan::UI::Controls
