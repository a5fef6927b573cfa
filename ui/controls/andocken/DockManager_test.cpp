/*
 * Drives a DockManager through the fixture's manager and window and compares its layout, written
 * as text by Anordnung, with what is expected. In that text round brackets stand for a split side
 * by side and braces for a stacked one; square brackets hold a group of panes, angle brackets one
 * of documents. A star behind a name marks the selected content of a group with several, a number
 * after the colon is a size, and a star there takes what is left. Some tests act from inside event
 * handlers, and one checks the rules in Pruefe after every random step.
 */
#include "ui/controls/andocken/DockManager.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/controls/andocken/DockSplitter.h"
#include "ui/controls/andocken/DockTabStrip.h"
#include "ui/controls/andocken/Dockprobe.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <random>
#include <set>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Layout::Dock;

TEST_F(Dockprobe, ZeigtInhalteWoSieHingehoeren) {
    const auto a = Dokument(u"a"), b = Dokument(u"b"), c = Dokument(u"c");
    const auto ausgabe = Pane(u"ausgabe"), baum = Pane(u"baum"), liste = Pane(u"liste");
    int aktive = 0;
    manager->ActiveContentChanged += [&](DockManager&) { aktive++; };
    manager->Show(a);
    EXPECT_EQ(Anordnung(), "<a>");
    manager->Show(ausgabe, Dock::Bottom);
    manager->Show(baum);
    manager->Show(b);
    EXPECT_EQ(aktive, 4);
    EXPECT_EQ(Anordnung(), "([baum]:250 {<a b*>:* [ausgabe]:160}:*)");
    // 600 less 160 for the lower group and 4 for the splitter leaves the document group 436; the
    // tab strip and 2 more go off before b gets the rest.
    EXPECT_EQ(b->Lage().Height, 600 - 160 - 4 - 2 - manager->DocumentGroup()->Reiterleiste()->Lage().Height);

    manager->MoveTo(b, manager->DocumentGroup(), Dock::Right);
    manager->Show(c);
    EXPECT_EQ(Anordnung(), "([baum]:250 {(<a>:* <b c*>:*):* [ausgabe]:160}:*)")
        << "beside the active document";
    // liste was never shown and has no group, so the condition picks baum.
    manager->MoveTo(liste->Gruppe() ? nullptr : baum, ausgabe->Gruppe());
    EXPECT_EQ(Anordnung(), "{(<a>:* <b c*>:*):* [ausgabe baum*]:160}")
        << "nobody comes back to an empty group";

    // Both panes last stood in the lower group, so it stays in the tree, empty and still 160 high,
    // and ausgabe comes back to it below.
    EXPECT_TRUE(baum->Close() && ausgabe->Close());
    EXPECT_EQ(Anordnung(), "{(<a>:* <b c*>:*):* []:160}") << "they do";
    EXPECT_EQ(manager->ActiveContent(), nullptr);
    manager->Show(ausgabe);
    EXPECT_EQ(Anordnung(), "{(<a>:* <b c*>:*):* [ausgabe]:160}");
    EXPECT_EQ(manager->ActiveDocument(), c.get());

    a->Closing += [](DockContent&, CancelEventArgs& e) { e.Cancel = true; };
    b->SetCanClose(false);
    // The second Close is tried because the first returns false, so one line covers both the
    // cancelled event and CanClose.
    EXPECT_FALSE(a->Close() || b->Close());
    EXPECT_EQ(manager->Find(u"b"), b.get());
    EXPECT_EQ(manager->Find(u"B"), nullptr);
}

TEST_F(Dockprobe, WerVomAktivenInhaltHoertDarfUmbauen) {
    const auto a = Pane(u"a");
    const auto d = Dokument(u"d");
    manager->Show(a);
    manager->Show(d);
    const std::string text = manager->SaveLayout(), vorher = Anordnung();
    // Answers a loss of the active content by showing a again, which may happen in the middle of
    // LoadLayout, Close or AutoHide.
    manager->ActiveContentChanged += [&](DockManager& m) {
        if (!m.ActiveContent())
            m.Show(a);
    };
    manager->LoadLayout(text, [&](const std::u16string& id) {
        return id == u"a" ? Ref<DockContent>(a) : Ref<DockContent>(d);
    });
    EXPECT_EQ(Anordnung(), vorher);
    EXPECT_TRUE(d->Close());
    manager->AutoHide(a->Gruppe());
    // The handler calls Show for the pane just hidden. That must leave it hidden rather than give
    // it a group as well.
    EXPECT_TRUE(!a->Gruppe() && a->VerstecktIn()) << "it stands in one place";
}

/// A field that wants to be seen when one leaves it, or wants another tool window to be.
TEST_F(Dockprobe, MittenImUmbauDarfManInhalteZeigen) {
    // On losing the keyboard, the field shows its own pane in the first round and b in the second.
    for (const bool sich : {true, false}) {
        manager = Neu<DockManager>();
        Hosts::Probefenster f(manager, 1000, 600);
        auto feld = Neu<Button>();
        auto a = DockPane::Mit(u"a", u"a", feld), b = Pane(u"b");
        manager->Show(Dokument(u"x"));
        manager->Show(b, Layout::Dock::Bottom);
        manager->Show(a, Layout::Dock::Left);
        f->Bilder();
        feld->AddHandler(UIElement::LostFocusEvent,
                         [&](UIElement&, RoutedEventArgs&) { manager->Show(sich ? a : b); });
        // Reads the layout and the active content, then puts the keyboard back into feld, so the
        // next change takes it away again and sets off the handler. The first call below is made
        // just for that focus.
        auto wo = [&] {
            f->Bilder();
            const std::string text =
                AlsText(manager->Root()) + " " + NachUtf8(manager->ActiveContent()->Id());
            feld->Focus();
            return text;
        };
        wo();
        manager->MoveTo(a, nullptr, Layout::Dock::Top);
        // The layout is the same in both rounds; the handler only decides which content ends up
        // active.
        EXPECT_EQ(wo(), sich ? "{[a]:160 {<x>:* [b]:160}:*} a" : "{[a]:160 {<x>:* [b]:160}:*} b");
        manager->MoveTo(a, b->Gruppe());
        EXPECT_EQ(wo(), sich ? "{<x>:* [b a*]:160} a" : "{<x>:* [b* a]:160} b");
        manager->Float(a);
        EXPECT_EQ(wo(), "{<x>:* [b]:160} a");
        a->Close();
        // Leaving the field while a closes shows a again in the first round, so it still belongs
        // to the manager; in the second it is gone.
        EXPECT_EQ(manager->Gehoert(*a), sich);
    }
}

TEST_F(Dockprobe, DasZielDarfMittenImUmbauGehen) {
    auto feld = Neu<Button>();
    auto a = DockPane::Mit(u"a", u"a", feld), b = Pane(u"b");
    manager->Show(Dokument(u"x"));
    manager->Show(b, Dock::Bottom);
    manager->Show(a, Dock::Left);
    fenster->Bilder();
    feld->Focus();
    feld->AddHandler(UIElement::LostFocusEvent, [&](UIElement&, RoutedEventArgs&) {
        // b is alone only as long as a has not arrived, so the target empties its group in the
        // middle of the move. Both contents must still find a place.
        if (b->Gruppe()->Contents.Count() == 1)
            manager->MoveTo(b, nullptr, Dock::Right);
    });
    manager->MoveTo(a, b->Gruppe());
    EXPECT_TRUE(manager->Gehoert(*a));
    EXPECT_TRUE(manager->Gehoert(*b));
}

TEST_F(Dockprobe, DocktNebenAnderemAn) {
    auto teilung = Neu<DockSplitPanel>();
    teilung->FuegeHinzu(Text(u"Karte"));
    teilung->FuegeHinzu(DockManager::NeueGruppe(true));
    manager->SetRoot(teilung);
    // The root is a split made by hand, with an element that is no group, written as a dash. The
    // pane goes in front of both children with the usual width of 250.
    manager->Show(Pane(u"p"), Dock::Left);
    EXPECT_EQ(Anordnung(), "([p]:250 -:* <>:*)");
}

TEST_F(Dockprobe, LehntAbBevorSichEtwasAendert) {
    const auto a = Dokument(u"a"), b = Dokument(u"b");
    const auto p = Pane(u"p"), fremdes = Pane(u"f"), verstecktes = Pane(u"v");
    auto anderer = Neu<DockManager>();
    Hosts::Probefenster anderes(anderer, 400, 300);
    anderer->Show(fremdes);
    anderer->Show(verstecktes, Dock::Right);
    anderer->AutoHide(verstecktes->Gruppe());
    manager->Show(a);
    manager->Show(b);
    manager->Show(p);
    manager->Float(b);
    const std::string vorher = Anordnung();
    auto* gruppe = p->Gruppe();
    const std::pair<std::function<void()>, std::string> faelle[] = {
        {[&] { manager->Show(nullptr); }, "ArgumentNullException content"},
        {[&] { manager->Show(fremdes); }, "„f“ steht in einem anderen Andock-Bereich."},
        {[&] { manager->Show(verstecktes); }, "„v“ steht in einem anderen Andock-Bereich."},
        {[&] { manager->MoveTo(p, nullptr); }, "Eine Gruppe, eine Seite oder beides."},
        {[&] { manager->MoveTo(fremdes, gruppe); }, "„f“ steht nicht in diesem Andock-Bereich."},
        {[&] { manager->MoveTo(p, fremdes->Gruppe()); }, "Die Gruppe steht nicht in diesem Andock-Bereich."},
        {[&] { manager->MoveTo(a, gruppe); }, "„a“ kann dort nicht andocken."},
        {[&] { manager->MoveTo(a, nullptr, Dock::Left); }, "„a“ kann dort nicht andocken."},
        {[&] { manager->MoveTo(p, b->Gruppe(), Dock::Left); }, "„p“ kann dort nicht andocken."},
        {[&] { manager->SetActiveContent(fremdes); }, "„f“ steht nicht in diesem Andock-Bereich."},
        {[&] { gruppe->Contents.Add(a); }, "„a“ steht schon in einer Gruppe; zuerst dort entfernen."},
        {[&] { gruppe->Contents.Move(0, 1); }, "ArgumentOutOfRangeException von"},
        {[&] { manager->AutoHide(manager->DocumentGroup()); },
         "Der Dokumentbereich lässt sich nicht ausblenden."},
        {[&] { manager->Restore(p.get()); }, "„p“ ist nicht ausgeblendet."},
    };
    for (const auto& [tat, meldung] : faelle)
        EXPECT_NE(Fehlertext(tat).find(meldung), std::string::npos) << Fehlertext(tat) << "\n" << meldung;
    // The layout is compared once after the whole table, so a refused call that changed it would
    // show here.
    EXPECT_EQ(Anordnung(), vorher);
}

/// What must hold whatever the user does.
void Pruefe(DockManager& manager, const std::vector<Ref<DockContent>>& inhalte) {
    std::set<const DockContent*> gesehen;
    const auto gruppen = manager.Groups();
    for (const DockTabGroup* gruppe : gruppen) {
        for (const auto& inhalt : gruppe->Contents.Stand()) {
            ASSERT_TRUE(gesehen.insert(inhalt.get()).second) << "in two places";
            ASSERT_EQ(inhalt->Gruppe(), gruppe);
            ASSERT_TRUE(!Als<DockDocument>(inhalt) || gruppe->IsDocumentGroup());
        }
        ASSERT_TRUE(gruppe->Contents.Count() == 0 || gruppe->Contents.Contains(gruppe->SelectedContent()));
        // An empty group of panes may stay in the tree as a place to come back to, but must not be
        // visible; a group of documents is visible even when empty.
        ASSERT_EQ(gruppe->Visibility() == Visibility::Visible,
                  gruppe->IsDocumentGroup() || gruppe->Contents.Count());
        ASSERT_TRUE(!gruppe->Fenster() || gruppe->Contents.Count()) << "an empty window";
    }
    // A content belongs to the manager exactly when it stands in a group or is hidden at the edge.
    for (const auto& inhalt : inhalte)
        ASSERT_EQ(manager.Gehoert(*inhalt), inhalt->Gruppe() || inhalt->VerstecktIn());
    // A split with one child left has to be dissolved into its parent.
    for (const DockSplitPanel* teilung : DockManager::TeilungenIn(manager.Root()))
        ASSERT_GE(teilung->Children.Count(), 2u);
    ASSERT_TRUE(!manager.ActiveContent() || manager.Gehoert(*manager.ActiveContent()));
    ASSERT_TRUE(!manager.ActiveDocument() || manager.Gehoert(*manager.ActiveDocument()));
}

TEST_F(Dockprobe, SchliesstEinmalAuchAusClosing) {
    const auto a = Dokument(u"a");
    manager->Show(a);
    int geschlossen = 0;
    bool gefragt = false;
    a->Closed += [&](DockContent&) { geschlossen++; };
    a->Closing += [&](DockContent& inhalt, CancelEventArgs& e) {
        // At the first question the handler closes the content itself; the inner Close raises
        // Closing again, finds gefragt true and succeeds. Its true then cancels the outer Close,
        // which has to report true all the same, since the content is closed, and must not raise
        // Closed a second time.
        if (!std::exchange(gefragt, true))
            e.Cancel = inhalt.Close();
    };
    EXPECT_TRUE(a->Close());
    EXPECT_EQ(geschlossen, 1);
}

TEST_F(Dockprobe, HaeltDieRegelnBeiAllemWasGeschieht) {
    std::vector<Ref<DockContent>> inhalte;
    for (const char16_t c : std::u16string_view(u"abcdef"))
        inhalte.push_back(Dokument({c}));
    for (const char16_t c : std::u16string_view(u"uvwxyz"))
        inhalte.push_back(Pane({c}));
    // The fixed seed gives the same random numbers on each run, so a failing step can be reached
    // again.
    std::mt19937 zufall(7);
    auto zahl = [&](size_t grenze) { return std::uniform_int_distribution<size_t>(0, grenze - 1)(zufall); };
    // No side in one of three cases on average, as zahl(3) is then 0.
    auto seite = [&] { return zahl(3) ? std::optional(Dock(zahl(4))) : std::nullopt; };
    size_t tiefste = 0;
    for (int schritt = 0; schritt < 3000; schritt++) {
        const auto inhalt = inhalte[zahl(inhalte.size())];
        const auto gruppen = manager->Groups();
        auto* gruppe = gruppen.empty() || !zahl(4) ? nullptr : gruppen[zahl(gruppen.size())];
        try {
            // zahl(8) also gives 6 and 7, which fall to default, so MoveTo is drawn twice as often
            // as each other case.
            switch (zahl(8)) {
            case 0:
                inhalt->Close();
                break;
            case 1:
                manager->Float(inhalt);
                break;
            case 2:
                manager->AutoHide(gruppe);
                break;
            case 3:
                manager->Restore(Als<DockPane>(inhalt));
                break;
            case 4:
                if (!manager->Fenster().empty())
                    manager->Redock(manager->Fenster()[0].get());
                break;
            case 5:
                manager->Show(inhalt, seite());
                break;
            default:
                manager->MoveTo(inhalt, gruppe, seite());
            }
        } catch (const Ausnahme&) {
            // refused, as it should be
        }
        // Layout runs in about one step of twenty, so changes also pile up on a tree that has not
        // been arranged.
        if (!zahl(20))
            fenster->Bilder();
        ASSERT_NO_FATAL_FAILURE(Pruefe(*manager, inhalte)) << schritt << " " << AlsText(manager->Root());
        size_t tiefe = 0;
        // Counts the levels from the group up to the manager; a content without a group counts 0.
        for (Visual* v = inhalt->Gruppe(); v && v != manager.get(); v = v->VisualParent())
            tiefe++;
        tiefste = std::max(tiefste, tiefe);
    }
    EXPECT_LT(tiefste, 30u) << "moving to and fro must not leave levels behind";
}

TEST_F(Dockprobe, EinKlickWaehltAuchWerDieTastaturSchonHat) {
    const auto a = Dokument(u"a"), b = Dokument(u"b");
    manager->Show(a);
    manager->Show(b);
    manager->MoveTo(b, a->Gruppe(), Dock::Right);
    fenster->Bilder();
    fenster->Klicke(*a);
    manager->Show(b); // which leaves the keyboard where it is
    ASSERT_TRUE(DockManager::HatFokus(*a));
    // This click moves no focus, so activating a must not hang on a change of focus.
    fenster->Klicke(*a);
    EXPECT_EQ(manager->ActiveDocument(), a.get());
    EXPECT_THROW(manager->SetActiveDocument(Dokument(u"c")), InvalidOperationException) << "not docked";
    EXPECT_EQ(manager->ActiveDocument(), a.get());

    const auto eintrag = Neu<Button>(); // of a list that shows what is clicked
    // With Press the click handler runs within the same press that activates a, and its Show(b)
    // has to win.
    eintrag->SetClickMode(ClickMode::Press);
    eintrag->AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) { manager->Show(b); });
    a->SetContent(Ref<Objekt>(eintrag));
    fenster->Bilder();
    eintrag->Focus();
    fenster->Klicke(*eintrag);
    EXPECT_EQ(manager->ActiveDocument(), b.get());
}

TEST_F(Dockprobe, ReiterUndTitelLassenSichBedienen) {
    const auto a = Dokument(u"a"), b = Dokument(u"b"), c = Dokument(u"c");
    const auto p = Pane(u"p"), q = Pane(u"q");
    for (const auto& dokument : {a, b, c})
        manager->Show(dokument);
    manager->Show(p);
    manager->Show(q, Dock::Right);
    manager->MoveTo(q, p->Gruppe());
    fenster->Klicke(Reiter(*a));
    EXPECT_EQ(Anordnung(), "([p q*]:250 <a* b c>:*)");
    EXPECT_EQ(manager->ActiveContent(), a.get());
    EXPECT_TRUE(a->Gruppe()->IsActive() && !p->Gruppe()->IsActive());

    EXPECT_TRUE(DockManager::HatFokus(*a)) << "who clicks on a name goes on in the content";

    // Keys wrap around: Left from a, the first, reaches c, the last; Home goes back to a and Right
    // on to b.
    a->Gruppe()->Koepfe()[0]->Focus();
    fenster->Taste(Key::Left);
    EXPECT_EQ(manager->ActiveContent(), c.get());
    fenster->Taste(Key::Home);
    fenster->Taste(Key::Right);
    EXPECT_EQ(manager->ActiveContent(), b.get());
    fenster->Taste(Key::F4, ModifierKeys::Control);
    EXPECT_EQ(Anordnung(), "([p q*]:250 <a c*>:*)") << "the next one takes its place";
    fenster->Klicke(Reiter(*a), Eingabe::ZeigerTasten::Mitte);
    EXPECT_EQ(Anordnung(), "([p q*]:250 <c>:*)");
    manager->Show(b);
    fenster->Bilder();
    fenster->Klicke(*b->Gruppe()->Koepfe()[1]->GetTemplateChild<UIElement>(u"PART_Schliessen"));
    EXPECT_EQ(Anordnung(), "([p q*]:250 <c>:*)");

    auto* gruppe = p->Gruppe();
    // The title's button closes the selected q alone; a group with one content left hides its tab
    // strip.
    fenster->Klicke(*gruppe->GetTemplateChild<UIElement>(u"PART_TitelSchliessen"));
    EXPECT_EQ(Anordnung(), "([p]:250 <c>:*)");
    EXPECT_EQ(gruppe->Reiterleiste()->Visibility(), Visibility::Collapsed);
    p->SetTitle(u"Neuer Titel");
    EXPECT_EQ(gruppe->GetTemplateChild<TextBlock>(u"PART_Titel")->Text(), u"Neuer Titel");

    // Whatever takes the focus makes its content the active one.
    auto knopf = Neu<Button>();
    p->SetContent(knopf);
    fenster->Bilder();
    c->Focus();
    EXPECT_EQ(manager->ActiveContent(), c.get());
    knopf->Focus();
    EXPECT_EQ(manager->ActiveContent(), p.get());
    manager->MoveTo(p, nullptr, Dock::Top);
    manager->Show(Pane(u"neu"), Dock::Left);
    EXPECT_EQ(Anordnung(), "([neu]:250 {[p]:160 ([]:250 <c>:*):*}:*)") << "q would come back";
}

TEST_F(Dockprobe, ZweihundertDokumenteHabenEinMenue) {
    for (int i = 0; i < 200; i++)
        manager->Show(Dokument(Verbinde(u"Datei", i)));
    auto& gruppe = *manager->DocumentGroup();
    fenster->Bilder();
    int sichtbare = 0;
    for (const auto& kopf : gruppe.Koepfe())
        sichtbare += kopf->Visibility() == Visibility::Visible;
    EXPECT_TRUE(sichtbare > 5 && sichtbare < 30) << sichtbare;
    auto& ueberlauf = *gruppe.GetTemplateChild<UIElement>(u"PART_Ueberlauf");
    EXPECT_EQ(ueberlauf.Visibility(), Visibility::Visible);
    // Up in the newly opened menu reaches its end, Datei199, and Enter moves it from the last
    // place to the first, where its tab has room.
    fenster->Klicke(ueberlauf);
    fenster->Taste(Key::Up);
    fenster->Taste(Key::Enter);
    fenster->Bilder();
    EXPECT_EQ(gruppe.Contents[0].Id(), u"Datei199");
    EXPECT_EQ(gruppe.Koepfe()[0]->Visibility(), Visibility::Visible);
    manager->Show(Dokument(u"neu"));
    auto reihe = [&] {
        std::u16string namen;
        for (const auto& inhalt : gruppe.Contents.Stand())
            namen += inhalt->Id();
        return namen;
    };
    const std::u16string vorher = reihe();
    // Arranges first, then returns the index of the selected tab and checks that it ends within
    // the strip.
    auto gewaehlter = [&] {
        fenster->Bilder();
        const auto kopf = std::ranges::find_if(gruppe.Koepfe(), &DockTabHeader::IsSelected);
        EXPECT_EQ((*kopf)->Visibility(), Visibility::Visible) << "its name is in sight";
        EXPECT_LE((*kopf)->Lage().Right(), gruppe.Reiter()->Lage().Width);
        return kopf - gruppe.Koepfe().begin();
    };
    // 200 documents and the new one make 201, the last with index 200.
    EXPECT_EQ(gewaehlter(), 200);
    manager->Show(Ref(&gruppe.Contents[99]));
    EXPECT_EQ(gewaehlter(), 99);
    gruppe.Koepfe()[99]->Focus();
    // From 99, Right gives 100, Home 0, Left wraps to 200 and Left again gives 199.
    for (const Key taste : {Key::Right, Key::Home, Key::Left, Key::Left})
        fenster->Taste(taste);
    EXPECT_EQ(gewaehlter(), 199);
    // Fifteen steps to the left of 199 is 184.
    for (int i = 0; i < 15; i++)
        fenster->Taste(Key::Left);
    EXPECT_EQ(gewaehlter(), 184);
    EXPECT_EQ(reihe(), vorher) << "all stay where they were";
    // A weak reference does not keep the document alive, so it is empty once the last strong one
    // has gone.
    const Schwach<DockContent> eines = &gruppe.Contents[0];
    while (gruppe.Contents.Count() > 2)
        gruppe.Contents[0].Close();
    fenster->Bilder();
    EXPECT_EQ(eines.Hole(), nullptr) << "nobody keeps a closed document";
    EXPECT_EQ(ueberlauf.Visibility(), Visibility::Hidden);
}

TEST_F(Dockprobe, TrennerFolgenDenLuecken) {
    manager->Show(Dokument(u"a"));
    manager->Show(Pane(u"p"));
    manager->Show(Pane(u"q"), Dock::Bottom);
    manager->Show(Pane(u"r"), Dock::Right);
    fenster->Bilder();
    auto& ebene = *manager->GetTemplateChild<DockTrennerEbene>(u"PART_Trenner");
    std::vector<Rect> lagen;
    for (const auto& trenner : ebene.Kinder<DockSplitter>())
        lagen.push_back(trenner.Lage());
    // From the outside in: r leaves 1000 - 250 - 4 = 746 in width, q leaves 600 - 160 - 4 = 436 in
    // height, and p takes 250 in front of the last splitter.
    EXPECT_EQ(lagen, (std::vector<Rect>{{746, 0, 4, 600}, {0, 436, 746, 4}, {250, 0, 4, 436}}));
    auto& erster = static_cast<DockSplitter&>(ebene.Children[0]);
    erster.Focus();
    // Both presses together move it by 10, so r grows from 250 to 260; the last 8 characters hold
    // just that part.
    fenster->Taste(Key::Left);
    fenster->Taste(Key::Left, ModifierKeys::Control);
    EXPECT_EQ(Anordnung().substr(Anordnung().size() - 8), "[r]:260)");
    EXPECT_EQ(&ebene.Children[0], &erster) << "it keeps its focus";
}

TEST_F(Dockprobe, UeberstehtAndereVorlagen) {
    const auto a = Dokument(u"a"), b = Dokument(u"b");
    const auto p = Pane(u"p");
    for (const Ref<DockContent>& inhalt : {Ref<DockContent>(a), Ref<DockContent>(b), Ref<DockContent>(p)})
        manager->Show(inhalt);
    manager->Float(b);
    fenster->Bilder();
    manager->AutoHide(p->Gruppe());
    manager->Show(p);

    // This template has none of the named parts, so Show, Redock and Restore must work on the
    // layout without the parts that normally display it.
    manager->SetTemplate(ControlTemplate::Fuer<DockManager>(
        [](DockManager&, VorlagenKontext&) -> Ref<UIElement> { return Neu<TextBlock>(); }));
    fenster->Bilder();
    manager->Show(p);
    manager->Redock(manager->Fenster()[0].get());
    manager->Restore(p.get());
    EXPECT_EQ(Anordnung(), "([p]:250 <a b*>:*)");
    manager->Float(b);
    manager->AutoHide(p->Gruppe());
    // With the usual template back, the window floated and the pane hidden in the meantime must
    // turn up in the new parts.
    manager->ClearValue(Control::TemplateProperty);
    fenster->Bilder();
    EXPECT_TRUE(a->ActualWidth() > 0 && b->ActualWidth() > 0);
    manager->Show(p);
    fenster->Bilder();
    EXPECT_GT(p->ActualWidth(), 0);
    EXPECT_EQ(manager->ActiveContent(), p.get());
}

TEST_F(Dockprobe, SiehtHellUndDunkelNachEtwasAus) {
    for (const auto* name : {u"Hauptfenster.cpp", u"Notizen.md", u"Farben.larix"})
        manager->Show(Dokument(name));
    manager->Show(Pane(u"Arbeitsbereich"));
    manager->Show(Pane(u"Ausgabe"), Dock::Bottom);
    const auto fehler = Pane(u"Fehlerliste"), eigenschaften = Pane(u"Eigenschaften");
    manager->Show(fehler, Dock::Right);
    manager->MoveTo(fehler, manager->Find(u"Ausgabe")->Gruppe());
    manager->Show(eigenschaften, Dock::Right);
    fenster->Bilder();
    manager->AutoHide(eigenschaften->Gruppe());
    manager->Float(manager->Find(u"Notizen.md")->Gruppe() ? Ref<DockContent>(manager->Find(u"Notizen.md"))
                                                          : nullptr,
                   Rect{420, 120, 320, 180});
    fenster->Bilder();
    fenster->BehalteBild(u"Andocken_hell");
    // Set on the manager while a window floats and a pane is hidden, so the picture shows whether
    // both follow.
    manager->SetTheme(&Themes::Fluent::Dunkel());
    manager->Show(eigenschaften);
    fenster->Bilder();
    fenster->BehalteBild(u"Andocken_dunkel");
    const std::string gelesen = fenster->Vorgelesen();
    // Roles, names, states and actions as assistive technology gets them. The splitter's 436 is
    // 600 - 160 - 4, the height above the lower group.
    for (const char* zeile :
         {"Registerkarte \"Eigenschaften\" Aufgeklappt [Zuklappen]", "Registerliste \"Fehlerliste\"",
          "Registerkarte \"Farben.larix\" Ausgewaehlt [Auswaehlen]",
          "Schaltflaeche \"Fehlerliste schliessen\"", "Teiler \"Teiler\" = 436 [BereichSetzen]",
          "Fenster \"Notizen.md\"", "Schaltflaeche \"Notizen.md andocken\" [Aufrufen]"})
        EXPECT_NE(gelesen.find(zeile), std::string::npos) << zeile << gelesen;
}

} // namespace
} // namespace Tervan::UI::Controls
