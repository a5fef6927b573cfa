/*
 * Plays a user's presses, moves, releases and keys on a docking manager and checks where the
 * contents end up. Bedienung gives its tests one starting layout on top of Dockprobe, whose Ziehe
 * plays a whole drag and whose Anordnung writes the docked layout as a line of text. Points have
 * to be taken from the layout as it is at that moment, because a drop, a float or a new title
 * moves tabs and title bars. The last test does without the fixture and builds its own host and
 * main window, since floating windows become windows of the screen there.
 */
#include "ui/controls/andocken/DockZug.h"

#include "ui/controls/andocken/Dockprobe.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Layout::Dock;

/// What the user does with the pointer and the keyboard.
struct Bedienung : Dockprobe {
    // Puts two documents into one group, p to their left and q below. q is shown last and so goes
    // under the whole row, p included. The check is an EXPECT because a constructor can't return
    // early as ASSERT needs.
    Bedienung() {
        for (const auto& inhalt : {a, b})
            manager->Show(inhalt);
        manager->Show(p, Dock::Left);
        manager->Show(q, Dock::Bottom);
        EXPECT_EQ(Anordnung(), "{([p]:250 <a b*>:*):* [q]:160}");
    }
    Point Titel(DockContent& inhalt) {
        return fenster->Mitte(*inhalt.Gruppe()->GetTemplateChild<UIElement>(u"PART_Titel"));
    }
    Point Mitte(DockContent& inhalt) { return fenster->Mitte(*inhalt.Gruppe()); }

    const Ref<DockContent> a = Dokument(u"a"), b = Dokument(u"b"), p = Pane(u"p"), q = Pane(u"q");
};

TEST_F(Bedienung, ZiehtInhalteAnIhrenPlatz) {
    const Point mitteB = Mitte(*b);
    Ziehe(Reiter(*a), {{Reiter(*a).X + 3, Reiter(*a).Y}});
    EXPECT_EQ(Anordnung(), "{([p]:250 <a* b>:*):* [q]:160}") << "too short for a drag: only selected";
    Ziehe(Reiter(*a), {Reiter(*b), {Reiter(*b).X, 300}, Reiter(*b)});
    EXPECT_EQ(Anordnung(), "{([p]:250 <b a*>:*):* [q]:160}") << "along the row of tabs";
    Ziehe(Reiter(*a), {mitteB, {mitteB.X + 36, mitteB.Y}});
    EXPECT_EQ(Anordnung(), "{([p]:250 <b>:0,5* <a>:0,5*):* [q]:160}");
    Ziehe(Reiter(*a), {Mitte(*p)});
    // The window begins 40 to the left of the pointer and ends at 600, the height of the manager.
    // The layout text leaves floating windows out, so a is missing from it below.
    ASSERT_EQ(manager->Fenster().size(), 1u) << "documents don't go among tool windows";
    EXPECT_EQ(manager->Fenster()[0]->FloatingBounds().X, Mitte(*p).X - 40);
    EXPECT_EQ(manager->Fenster()[0]->FloatingBounds().Bottom(), 600) << "as far as there is room";
    EXPECT_EQ(Anordnung(), "{([p]:250 <b>:0,5*):* [q]:160}");
    Ziehe(Titel(*p), {Mitte(*q), Mitte(*q)});
    EXPECT_EQ(Anordnung(), "{<b>:* [q p*]:160}");
    // 976 is 24 in from the right edge and 300 is half the height, which is the target for the
    // manager as a whole. p keeps its 250 but now stands beside everything, q included.
    Ziehe(Titel(*p), {{500, 100}, {1000 - 24, 300}});
    EXPECT_EQ(Anordnung(), "({<b>:* [q]:160}:* [p]:250)") << "at the edge of the whole";
    Ziehe(Reiter(*a), {Mitte(*b), Reiter(*b)});
    EXPECT_EQ(Anordnung(), "({<b a*>:* [q]:160}:* [p]:250)") << "among the tabs of others";
}

TEST_F(Bedienung, ZiehtUeberGruppenOhneReiter) {
    // This template has only the part for the content, so there is no row of tabs to aim at. The
    // drop must still find the targets around the middle.
    a->Gruppe()->SetTemplate(ControlTemplate::Fuer<DockTabGroup>(
        [](DockTabGroup&, VorlagenKontext& kontext) { return kontext.Teil(u"PART_Inhalt", Neu<Border>()); }));
    fenster->Bilder();
    Ziehe(Titel(*p), {{500, 20}, {Mitte(*a).X + 36, Mitte(*a).Y}});
    EXPECT_EQ(Anordnung(), "{(<a b*>:0,5* [p]:0,5*):* [q]:160}");
}

TEST_F(Bedienung, ReiterTauschenNichtHinUndHer) {
    b->SetTitle(u"ein sehr langer Dateiname.cpp");
    const Point von = Reiter(*a);
    fenster->Druecke(von);
    int getauscht = 0;
    // 125 steps of 2, with a frame after each. The tab of b is much wider and may still lie under
    // the pointer after the swap; if that alone counted, the two would change places again at the
    // next step.
    for (double x = 0; x < 250; x += 2) {
        const int32_t vorher = a->Gruppe()->Contents.IndexOf(a.get());
        fenster->Bewege({von.X + x, von.Y});
        fenster->Bilder(1);
        getauscht += a->Gruppe()->Contents.IndexOf(a.get()) != vorher;
    }
    EXPECT_EQ(getauscht, 1);
    fenster->Lasse(von);
}

TEST_F(Bedienung, BewegtSchwebendeFenster) {
    auto& f = manager->Float(p, Rect{300, 100, 250, 200});
    manager->MoveTo(q, p->Gruppe());
    fenster->Bilder();
    const Point titel = fenster->Mitte(*f.GetTemplateChild<UIElement>(u"PART_Titel"));
    Ziehe(titel, {{titel.X + 50, titel.Y + 20}});
    EXPECT_EQ(f.FloatingBounds(), (Rect{350, 120, 250, 200}));
    // 598, 318 is 2 inside the lower right corner, so this drag changes the size. The way to 0, 0
    // asks for less than nothing, and the window stops at 160 by 100 with its upper left corner
    // where it was.
    Ziehe({350 + 250 - 2, 120 + 200 - 2}, {{700, 400}, {0, 0}});
    EXPECT_EQ(f.FloatingBounds(), (Rect{350, 120, 160, 100})) << "not smaller";
    fenster->Druecke(fenster->Mitte(*f.GetTemplateChild<UIElement>(u"PART_Titel")));
    fenster->Bewege(Mitte(*b));
    EXPECT_FALSE(manager->Zug().Ziele().empty());
    fenster->BehalteBild(u"Andocken_Ziele");
    // Escape ends the drag while the button is still down. The release that follows must find no
    // drag, or the window would dock after all.
    fenster->Taste(Key::Escape);
    EXPECT_TRUE(manager->Zug().Ziele().empty() && !manager->Zug().Laeuft());
    fenster->Lasse(Mitte(*b));
    EXPECT_EQ(manager->Fenster().size(), 1u);

    const Point ziel = Mitte(*b), griff = fenster->Mitte(*f.GetTemplateChild<UIElement>(u"PART_Titel"));
    Ziehe(griff, {ziel, {ziel.X, ziel.Y + 36}});
    EXPECT_EQ(Anordnung(), "{<a b*>:* [p q*]:*}") << "all of it, in its order";
    EXPECT_TRUE(manager->Fenster().empty());

    auto& g = manager->Float(p);
    fenster->Bilder();
    const Point oben = fenster->Mitte(*g.GetTemplateChild<UIElement>(u"PART_Titel"));
    fenster->Klicke(oben);
    fenster->Klicke(oben);
    EXPECT_TRUE(manager->Fenster().empty()) << "a double click takes it back";
    EXPECT_EQ(Anordnung(), "{<a b*>:* [q p*]:*}");
}

TEST_F(Bedienung, SchwebendesFolgtVonWoEsZuSehenIst) {
    auto& f = manager->Float(p, Rect{1600, 900, 250, 200}); // the manager was larger once
    fenster->Bilder();
    // Counted from the stored bounds, 200 to the left and up would give 1400, 700, outside the
    // manager of 1000 to 600. The drag has to start from where the window is shown instead.
    Ziehe({975, 575}, {{775, 375}});
    EXPECT_EQ(f.FloatingBounds(), (Rect{760, 360, 250, 200}));
}

TEST_F(Bedienung, SchwebendesSpringtNichtNebenEinemRand) {
    manager->AutoHide(p->Gruppe());
    auto& f = manager->Float(q, Rect{300, 100, 250, 200});
    fenster->Bilder();
    const Point titel = fenster->Mitte(*f.GetTemplateChild<UIElement>(u"PART_Titel"));
    Ziehe(titel, {{titel.X + 50, titel.Y + 20}});
    EXPECT_EQ(f.FloatingBounds(), (Rect{350, 120, 250, 200}));
}

TEST_F(Bedienung, InhalteNehmenDemRandNichts) {
    p->SetContent(Neu<Button>()); // takes all presses
    auto& f = manager->Float(p, Rect{300, 100, 250, 200});
    fenster->Bilder();
    // The press is 2 inside the left edge, over the button. 50 to the left moves X from 300 to 250
    // and widens 250 to 300, so the right edge stays at 550.
    Ziehe({302, 200}, {{252, 200}});
    EXPECT_EQ(f.FloatingBounds(), (Rect{250, 100, 300, 200}));
}

TEST_F(Bedienung, SchwebendesKommtGanzAufEinenKleinerenSchirm) {
    auto& f = manager->Float(p, Rect{700, 350, 300, 200});
    fenster->SetzeGroesse({600, 400});
    fenster->Bilder();
    // Measures where the window is seen rather than asking FloatingBounds. In 600 to 400 it has to
    // move to 600 - 300 = 300 and 400 - 200 = 200; with room again it goes back to 700, 350.
    const auto lage = [&] {
        return Visual::Transformiere({0, 0, f.ActualWidth(), f.ActualHeight()}, f.LokalZuWurzel());
    };
    EXPECT_EQ(lage(), (Rect{300, 200, 300, 200}));
    fenster->SetzeGroesse({1000, 600});
    fenster->Bilder();
    EXPECT_EQ(lage(), (Rect{700, 350, 300, 200})) << "and back";
}

TEST_F(Bedienung, ZielKannVerschwinden) {
    manager->Float(p, Rect{300, 100, 250, 200});
    // The comma runs the frames first, so that the floating group has its size before its middle
    // is taken.
    const Point ziel = Mitte(*(fenster->Bilder(), p));
    fenster->Druecke(Titel(*q));
    fenster->Bewege(ziel);
    ASSERT_TRUE(manager->Zug().Getroffenes());
    // The group goes while the drag still points at it. The release must then leave q where it
    // was.
    p->Close();
    fenster->Lasse(ziel);
    EXPECT_EQ(Anordnung(), "{([]:250 <a b*>:*):* [q]:160}");
}

TEST_F(Bedienung, FokusGehtMit) {
    const Ref<Button> inA = Neu<Button>(), inB = Neu<Button>();
    a->SetContent(inA);
    b->SetContent(inB);
    fenster->Bilder();
    inB->Focus();
    fenster->Druecke(Key::LeftCtrl, ModifierKeys::Control);
    fenster->Taste(Key::Tab, ModifierKeys::Control);
    fenster->Taste(Key::Tab, ModifierKeys::Control);
    fenster->Taste(Key::Tab, ModifierKeys::Control);
    ASSERT_EQ(manager->NavigatorSelection(), a.get());
    fenster->Lasse(Key::LeftCtrl);
    EXPECT_TRUE(inA->IsFocused()) << "though it was never seen before";
    manager->MoveTo(a, b->Gruppe(), Dock::Right);
    EXPECT_TRUE(inA->IsFocused());
    manager->Float(a);
    EXPECT_TRUE(inA->IsFocused());
    manager->MoveTo(a, b->Gruppe());
    fenster->Taste(Key::F4, ModifierKeys::Control);
    EXPECT_TRUE(inB->IsFocused()) << "so that the next Ctrl+F4 is heard";
}

TEST_F(Bedienung, BlendetAmRandAusUndWiederEin) {
    manager->SetActiveContent(b);
    fenster->Klicke(*p->Gruppe()->GetTemplateChild<UIElement>(u"PART_TitelAnheften"));
    EXPECT_EQ(Anordnung(), "{([]:250 <a b*>:*):* [q]:160}");
    EXPECT_EQ(manager->ActiveContent(), b.get());
    auto& leiste = static_cast<Layout::Panel&>(*manager->GetTemplateChild<UIElement>(u"PART_LeisteLinks"));
    ASSERT_EQ(leiste.Children.Count(), 1u);
    auto& reiter = leiste.Children[0];
    fenster->Klicke(reiter);
    fenster->Bild(1000);
    fenster->Bild(1075);
    const double unterwegs = p->LokalZuWurzel().Transform({0, 0}).X;
    fenster->Bilder();
    const double da = p->LokalZuWurzel().Transform({0, 0}).X;
    EXPECT_TRUE(unterwegs < da) << unterwegs << " " << da;
    EXPECT_EQ(manager->ActiveContent(), p.get());
    fenster->Klicke(*p);
    EXPECT_EQ(manager->ActiveContent(), p.get()) << "a press inside keeps it";
    fenster->Klicke(reiter);
    EXPECT_EQ(manager->ActiveContent(), b.get());
    fenster->Klicke(reiter);
    fenster->Klicke(Point{700, 300});
    EXPECT_EQ(manager->Rand().Ausgefahrene(), nullptr) << "a press elsewhere slides it in";
    fenster->Klicke(reiter);
    p->Focus();
    fenster->Taste(Key::Escape);
    EXPECT_EQ(manager->Rand().Ausgefahrene(), nullptr);
    manager->Show(p);
    manager->Show(a);
    EXPECT_EQ(manager->Rand().Ausgefahrene(), nullptr) << "nothing covers what is shown";
    manager->Show(b);
    manager->Show(p);
    fenster->Bilder();
    fenster->Klicke(*manager->GetTemplateChild<UIElement>(u"PART_AusklappPin"));
    EXPECT_EQ(Anordnung(), "{([p]:250 <a b*>:*):* [q]:160}");
    // Closed from the strip, p leaves it empty, and the strip disappears. Shown again, p goes back
    // to its docked place with the old 250, not to the strip.
    manager->AutoHide(p->Gruppe());
    EXPECT_TRUE(p->Close());
    EXPECT_EQ(leiste.Visibility(), Visibility::Collapsed);
    manager->Show(p);
    EXPECT_EQ(Anordnung(), "{([p]:250 <a b*>:*):* [q]:160}");
}

TEST_F(Bedienung, WechseltMitStrgTab) {
    manager->SetActiveContent(a);
    manager->SetActiveContent(b);
    b->Focus();
    // Leaves Ctrl down on purpose: the navigator stays open until Ctrl is released, so a later
    // call goes on from the selection it finds.
    auto halte = [&](std::initializer_list<Key> tasten) {
        fenster->Druecke(Key::LeftCtrl, ModifierKeys::Control);
        for (const Key taste : tasten)
            fenster->Taste(taste, ModifierKeys::Control);
    };
    halte({Key::Tab});
    EXPECT_EQ(manager->NavigatorSelection(), a.get());
    fenster->Bilder();
    fenster->BehalteBild(u"Andocken_Navigator");
    fenster->Lasse(Key::LeftCtrl);
    EXPECT_EQ(manager->ActiveContent(), a.get());
    EXPECT_EQ(manager->NavigatorSelection(), nullptr);
    halte({Key::Tab, Key::Left, Key::Down, Key::Down});
    EXPECT_EQ(manager->NavigatorSelection(), p.get()) << "the one that was used least";
    halte({Key::Right, Key::Up});
    EXPECT_EQ(manager->NavigatorSelection(), a.get());
    fenster->Taste(Key::Escape);
    fenster->Lasse(Key::LeftCtrl);
    EXPECT_EQ(manager->ActiveContent(), a.get());
    manager->SetActiveContent(q);
    manager->SetActiveContent(a);
    manager->Float(a);
    halte({Key::Tab});
    EXPECT_EQ(manager->NavigatorSelection(), q.get()) << "nobody has used the document that a left behind";
}

TEST(DockManager, SchwebtInFensternDesBildschirms) {
    auto host = Neu<Hosts::HeadlessHost>();
    auto haupt = Neu<Window>();
    auto manager = Neu<DockManager>();
    haupt->SetContent(manager);
    haupt->SetWidth(800);
    haupt->SetHeight(600);
    haupt->SetLeft(100);
    haupt->SetTop(50);
    haupt->Show(host);
    const Ref<DockContent> a = Dockprobe::Dokument(u"a"), p = Dockprobe::Pane(u"p");
    manager->Show(a);
    manager->Show(p);
    host->Fenster()[0]->Bilder();
    manager->Float(p, Rect{20, 30, 300, 200});
    ASSERT_EQ(host->Fenster().size(), 1u);

    manager->SetFloatingWindowMode(DockFloatingWindowMode::Native);
    ASSERT_EQ(host->Fenster().size(), 2u);
    const Ref<Hosts::HeadlessFenster> nativ = host->Fenster()[1];
    nativ->Bilder();
    EXPECT_EQ(nativ->Titel(), u"p");
    // The native window lies in coordinates of the screen: 100 + 20 and 50 + 30. The other way
    // round, 300 - 100 and 200 - 50 give the bounds of 200, 150 in the manager further down.
    EXPECT_EQ(nativ->Lage(), (Point{120, 80}));
    nativ->BehalteBild(u"Andocken_Nativ");
    nativ->SetzeLage({300, 200});
    nativ->Melde(Hosts::FensterAenderungsArt::Lage);
    EXPECT_EQ(manager->Fenster()[0]->FloatingBounds(), (Rect{200, 150, 300, 200}));

    // Dragged out of it by its title bar, onto the middle of the documents.
    const auto griff = nativ->Mitte(*p->Gruppe()->GetTemplateChild<UIElement>(u"PART_Titel"));
    const Point ziel = host->Fenster()[0]->Mitte(*a->Gruppe());
    nativ->Druecke(griff);
    // The events come to the native window in its own coordinates. It lies 200, 150 from the
    // corner of the main window, so that much is taken off a point there.
    nativ->Bewege({ziel.X - 200, ziel.Y - 150});
    nativ->Lasse({ziel.X - 200, ziel.Y - 150});
    EXPECT_EQ(p->Gruppe(), a->Gruppe());
    EXPECT_EQ(host->Fenster().size(), 1u);

    const auto knopf = Neu<Button>();
    p->SetContent(knopf);
    host->Fenster()[0]->Bilder();
    knopf->Focus();
    manager->Float(p);
    EXPECT_TRUE(knopf->IsFocused());
    manager->Float(a);
    ASSERT_EQ(host->Fenster().size(), 3u);
    a->Closing += [](DockContent&, CancelEventArgs& e) { e.Cancel = true; };
    EXPECT_FALSE(host->Fenster()[2]->FrageSchliessen()) << "its content wants to stay";
    EXPECT_TRUE(host->Fenster()[1]->FrageSchliessen());
    EXPECT_EQ(p->Gruppe(), nullptr) << "closed with its window";
    // Closing the main window doesn't ask the contents: it succeeds though a still refuses, and a
    // stays with the manager.
    EXPECT_TRUE(haupt->Close());
    EXPECT_TRUE(host->Fenster().empty());
    EXPECT_TRUE(manager->Gehoert(*a)) << "the whole goes: nothing is closed";
}

} // namespace
} // namespace Tervan::UI::Controls
