/*
 * Drives the tree control in a small window with keys, clicks, drags and automation calls, and
 * compares the outcome with a line of text that stands for the rows. The fixture holds a small
 * tree of nodes; the tests change its lists or the control and then call Zeilen(), which draws a
 * picture before it reads, so that rows and containers are up to date. The tests after the fixture
 * bring their own data: one compares the rows with a real folder on disk, one compares the colours
 * of rows in both themes.
 */
#include "ui/controls/baeume/TreeView.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/baeume/Baumprobe.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/listen/ItemsPanelTemplate.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Fluent.h"

#include <filesystem>
#include <random>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

/// Two roots: src with a, b and lib (x, y), and doc.
class TreeViewTest : public testing::Test {
protected:
    // Rows are exactly 20 high and start at the top edge, so tests can name points: row i covers
    // 20 * i to 20 * i + 20, and y = 30 is the middle of row 1.
    TreeViewTest() {
        baum->SetPadding({});
        baum->SetItemContainerStyle(Stil<TreeViewItem>(
            {{FrameworkElement::MinHeightProperty, 0.0}, {FrameworkElement::HeightProperty, 20.0}}));
        baum->SetBaum(Neu<BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; }));
        baum->Items().Add(src);
        baum->Items().Add(Neu<Knoten>(u"doc"));
        baum->AddHandler(TreeView::SelectionChangedEvent,
                         [&](UIElement&, SelectionChangedEventArgs&) { meldungen++; });
    }
    /// The rows, such as "src a b lib* doc": the current one with a star.
    std::string Zeilen() {
        // Without a picture first, the containers asked for below could still belong to the rows
        // as they were before the last change.
        fenster->Bild();
        std::string text;
        for (int32_t i = 0; i < baum->Zeilen().Count(); i++) {
            const auto& [knoten, tiefe] = baum->Zeilen().An(i);
            // One dot for each level: y in lib in src reads "..y".
            text += (i ? " " : "") + std::string(tiefe, '.') + NachUtf8(knoten->ToString());
            if (i == baum->Auswahl.Aktuell())
                text += "*";
            // A row out of sight may have no container, which is accepted. One that exists must
            // hold the node of its row and show the same selection as the model.
            auto* zeile = Als<TreeViewItem>(baum->ItemContainerGenerator.ContainerFromIndex(i));
            EXPECT_TRUE(!zeile || zeile->Knoten() == knoten);
            EXPECT_TRUE(!zeile || zeile->IsSelected() == baum->Auswahl.Enthaelt(knoten));
        }
        return text;
    }
    // Doesn't check for null, so the row must have its container: draw a picture before asking for
    // a row that is new.
    TreeViewItem& Zeile(int32_t i) {
        return *Als<TreeViewItem>(baum->ItemContainerGenerator.ContainerFromIndex(i));
    }

    // Has to be declared before src, whose initializer takes it in; members are initialized in the
    // order of their declaration. The same holds for the tree and its window.
    Ref<Knoten> lib =
        Neu<Knoten>(u"lib", std::initializer_list<Ref<Knoten>>{Neu<Knoten>(u"x"), Neu<Knoten>(u"y")});
    Ref<Knoten> src =
        Neu<Knoten>(u"src", std::initializer_list<Ref<Knoten>>{Neu<Knoten>(u"a"), Neu<Knoten>(u"b"), lib});
    Ref<TreeView> baum = Neu<TreeView>();
    Hosts::Probefenster fenster{baum, 200, 200};
    int meldungen = 0;
};

TEST_F(TreeViewTest, GehtMitDenTasten) {
    fenster->Taste(Key::Tab);
    // The first Right opens src and stays on it; the next one, when src is open, goes to its first
    // child.
    fenster->Taste(Key::Right);
    EXPECT_EQ(Zeilen(), "src* .a .b .lib doc");
    fenster->Taste(Key::Right, Shift);
    EXPECT_EQ(Zeilen(), "src .a* .b .lib doc");
    // On a leaf the key changes nothing, so the two Downs lead from a over b to lib, which the
    // next Right opens.
    fenster->Taste(Key::Right); // a leaf
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Right);
    EXPECT_EQ(Zeilen(), "src .a .b .lib* ..x ..y doc");
    // End goes to doc in row 6, and Up from there to y in row 5. The focus has to be on the
    // container of that same row.
    fenster->Taste(Key::End);
    fenster->Taste(Key::Up);
    EXPECT_EQ(baum->SelectedItem()->ToString(), u"y");
    EXPECT_EQ(fenster.Fokus(), &Zeile(5));
    // The first Left goes from y to its parent lib, the second closes lib.
    fenster->Taste(Key::Left);
    fenster->Taste(Key::Left);
    EXPECT_EQ(Zeilen(), "src .a .b .lib* doc");
    // From right to left the arrow keys change roles, so Left now opens what Right opened before.
    baum->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Taste(Key::Left);
    EXPECT_EQ(Zeilen(), "src .a .b .lib* ..x ..y doc");
}

TEST_F(TreeViewTest, WerEinenKnotenOeffnetTipptDanachEinenAnderenNamen) {
    fenster->Taste(Key::Tab);
    fenster->Tippe(u"src");
    // Opening has to end the name typed so far. Otherwise the letters would add up to "srclib",
    // which no node is called, and lib wouldn't become current.
    fenster->Taste(Key::Right);
    fenster->Tippe(u"lib");
    EXPECT_EQ(Zeilen(), "src .a .b .lib* doc");
}

TEST_F(TreeViewTest, HoertAufZeiger) {
    fenster->Bild();
    auto pfeil = [&](int32_t i) -> UIElement& {
        return *Zeile(i).GetTemplateChild<UIElement>(u"PART_Aufklapper");
    };
    fenster->Klicke(pfeil(0));
    EXPECT_EQ(Zeilen().substr(0, 21), "src* .a .b .lib doc");
    // The arrow opens the node and makes its row current, but selects nothing, so no change of the
    // selection is told.
    EXPECT_EQ(meldungen, 0);
    baum->SetSelectionMode(SelectionMode::Extended);
    fenster->Klicke(Zeile(1));
    fenster->Gehalten = Shift;
    fenster->Klicke(Zeile(3));
    fenster->Gehalten = None;
    EXPECT_EQ(baum->Auswahl.Auswahl().size(), 3u);
    // One message for each click, not for each node: the first selects a, the second with Shift
    // adds b and lib at once.
    EXPECT_EQ(meldungen, 2);
    // What is out of sight stays selected, and current is what holds it.
    fenster->Klicke(pfeil(0));
    EXPECT_EQ(Zeilen(), "src* doc");
    EXPECT_EQ(baum->Auswahl.Auswahl().size(), 3u);
    // Makes doc current without touching the selection, so that the next click on the arrow has to
    // bring the current row back to src.
    baum->Auswahl.SetzeAktuell(1);
    fenster->Klicke(pfeil(0));
    EXPECT_EQ(Zeilen(), "src* .a .b .lib doc");
}

TEST_F(TreeViewTest, BleibtBeiDerZeileWennDateienKommen) {
    baum->SetzeAufgeklappt(src, true);
    baum->SetzeAufgeklappt(lib, true);
    fenster->Bild();
    fenster->Klicke(Zeile(2));
    EXPECT_EQ(Zeilen(), "src .a .b* .lib ..x ..y doc");
    // The new node pushes b from row 2 to row 3. Selection, current row and focus have to stay
    // with the node and not with the number.
    src->Kinder->Insert(0, Neu<Knoten>(u"neu"));
    EXPECT_EQ(Zeilen(), "src .neu .a .b* .lib ..x ..y doc");
    EXPECT_EQ(fenster.Fokus(), &Zeile(3));
    fenster->Taste(Key::Down);
    EXPECT_EQ(baum->SelectedItem(), lib);
    // The selected node goes away together with its rows x and y. The selection is then empty, and
    // the parent becomes the current row.
    src->Kinder->Remove(lib);
    EXPECT_EQ(Zeilen(), "src* .neu .a .b doc");
    EXPECT_EQ(baum->SelectedItem(), nullptr);
    lib->Kinder->Clear(); // nobody watches that any more
    EXPECT_EQ(Zeilen(), "src* .neu .a .b doc");
}

/// Such as the page that was looked at last, which the program puts on top.
TEST_F(TreeViewTest, DieTastaturFolgtDerAuswahlAuchWennDarueberZeilenKommen) {
    baum->SetzeAufgeklappt(src, true);
    fenster->Bild();
    fenster->Klicke(Zeile(4));
    // Each Up now puts a row above while the selection is still being told. From doc in row 4 the
    // first Up selects lib, which moves from 3 to 4; the second selects b, which moves from 2 to 3
    // and then, counting both new rows, stands in row 4.
    baum->AddHandler(TreeView::SelectionChangedEvent, [&](UIElement&, SelectionChangedEventArgs&) {
        src->Kinder->Insert(0, Neu<Knoten>(u"neu"));
    });
    fenster->Taste(Key::Up);
    fenster->Taste(Key::Up);
    EXPECT_EQ(Zeilen(), "src .neu .neu .a .b* .lib doc");
    EXPECT_EQ(fenster.Fokus(), &Zeile(4));
}

TEST_F(TreeViewTest, EinKlickTrifftDieZeileDieManSieht) {
    baum->SetzeAufgeklappt(src, true);
    fenster->Bild();
    // Runs before the tree handles the press. By then row 2 is a in the data, but the container
    // under the pointer still shows b, and b has to be selected.
    baum->AddHandler(UIElement::PreviewPointerPressedEvent, [&](UIElement&, Eingabe::PointerEventArgs&) {
        src->Kinder->Insert(0, Neu<Knoten>(u"neu")); // before the next frame
    });
    fenster->Klicke(Zeile(2));
    EXPECT_EQ(Zeilen(), "src .neu .a .b* .lib doc");
    EXPECT_EQ(baum->SelectedItem()->ToString(), u"b");
}

TEST_F(TreeViewTest, WerBeimOeffnenVerschwindetIstWeg) {
    auto daten = Neu<BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; });
    // Reads as closed at all times, and writing it removes the first root: a node that disappears
    // in the middle of its own opening.
    daten->Aufgeklappt = Bindung::BindingPath::Stufe<Knoten, bool>(
        u"Offen", [](Knoten&) { return false; }, [&](Knoten&, bool) { baum->Items().RemoveAt(0); });
    baum->SetBaum(daten);
    baum->SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<Layout::StackPanel>(); }));
    fenster->Bild();
    // The container that is being opened loses its node during this call; what remains must be doc
    // alone.
    Zeile(0).SetIsExpanded(true);
    EXPECT_EQ(Zeilen(), "doc");
}

TEST_F(TreeViewTest, EinGeschlossenerKnotenZeigtObErKinderHat) {
    const Ref<Knoten> doc = Als<Knoten>(baum->Items().Item(1)), brief = Neu<Knoten>(u"brief");
    // The first check of the second round covers the Clear of the first. It also shows that a
    // closed node is still watched after its children came and went.
    for (int i = 0; i < 2; i++) {
        fenster->Bild();
        EXPECT_FALSE(Zeile(1).HatKinder());
        doc->Kinder->Add(brief);
        fenster->Bild();
        EXPECT_TRUE(Zeile(1).HatKinder());
        doc->Kinder->Clear();
    }
}

TEST_F(TreeViewTest, WirdErWiederGezeigtGiltDieGewaehlteZeile) {
    // The point lies in the middle of row 0, so src is selected and gets the focus.
    fenster->Klicke(Point{100, 10});
    baum->SetVisibility(Visibility::Collapsed);
    fenster->Bilder();
    // The selection changes while the tree is hidden. Shown again, the focus has to go to doc, and
    // the arrow keys have to start from there and not from src.
    baum->Auswahl.Waehle(baum->Items().Item(1), 1);
    baum->SetVisibility(Visibility::Visible);
    fenster->Bilder();
    EXPECT_EQ(fenster.Fokus(), &Zeile(1));
    fenster->Taste(Key::Up);
    EXPECT_EQ(Zeilen(), "src* doc");
    fenster->Taste(Key::Down);
    EXPECT_EQ(Zeilen(), "src doc*");
}

TEST_F(TreeViewTest, LaesstSichUmordnen) {
    baum->SetCanReorderItems(true);
    baum->SetzeAufgeklappt(src, true);
    fenster->Bild();
    // The first move of 5 gets the drag going while the pointer is still near where it was
    // pressed; the second goes to the target. A row of 20 takes a drop into itself from 5 to 15,
    // in front of it above that and behind it below.
    auto ziehe = [&](double von, double nach) {
        fenster->Druecke({60, von});
        fenster->Bewege({60, von + 5});
        fenster->Bewege({60, nach});
        fenster->Lasse({60, nach});
    };
    // y = 70 is the middle of row 3, so a goes to the end of lib's children.
    ziehe(30, 70); // a into lib, which opens
    EXPECT_EQ(Zeilen(), "src .b .lib ..x ..y ..a* doc");
    // y = 122 is 2 below the top of row 6. Since doc is a root, b leaves src and becomes a root
    // too, which makes three.
    ziehe(30, 122); // b in front of doc
    EXPECT_EQ(baum->Items().Count(), 3);
    EXPECT_EQ(Zeilen(), "src .lib ..x ..y ..a b* doc");
    // Both drops are refused, as the target lies below the dragged node. The press of the second
    // one still selects src, hence its star.
    ziehe(30, 50); // lib into its own x
    ziehe(10, 70);
    EXPECT_EQ(Zeilen(), "src* .lib ..x ..y ..a b doc");
    // y = 18 is in the lowest quarter of src, and the row after it is deeper, so b becomes the
    // first child instead of a root behind src.
    ziehe(110, 18); // b between src and its first child
    EXPECT_EQ(Zeilen(), "src .b* .lib ..x ..y ..a doc");

    // A folder comes with its children, selected or not; the press on one of the rows leaves all selected.
    baum->SetSelectionMode(SelectionMode::Extended);
    fenster->Klicke({60, 50}); // lib
    fenster->Gehalten = Eingabe::ModifierKeys::Shift;
    fenster->Klicke({60, 90}); // y
    fenster->Gehalten = Eingabe::ModifierKeys::None;
    // The press is on x, one of the three selected rows, and the release is below the last row,
    // which means the end of the roots. Only lib moves by itself; x, y and the unselected a come
    // with it.
    ziehe(70, 158);
    EXPECT_EQ(Zeilen(), "src .b doc lib* .x .y .a");
    baum->SetSelectionMode(SelectionMode::Single);

    fenster->Druecke({60, 30});
    fenster->Bewege({60, 35});
    fenster->Bewege({60, 122});
    // The dragged node leaves its list before the button is released. The drop must not bring it
    // back anywhere.
    src->Kinder->RemoveAt(0); // which is on its way
    fenster->Lasse({60, 122});
    fenster->Bilder();
    EXPECT_EQ(Zeilen().substr(0, 3), "src");
    EXPECT_EQ(Zeilen().find(" .b"), std::string::npos);
}

/// A press with a hand that isn't steady drags only the row that it has selected.
TEST_F(TreeViewTest, EinWackligerKlickVerschiebtNichts) {
    baum->SetCanReorderItems(true);
    baum->SetSelectionMode(SelectionMode::Extended);
    baum->SetzeAufgeklappt(src, true);
    fenster->Bild();
    // Moves by 5, as much as starts a drag elsewhere in these tests, and lets go at once.
    auto druecke = [&](Point ort) {
        fenster->Druecke(ort);
        fenster->Bewege({ort.X, ort.Y + 5});
        fenster->Lasse({ort.X, ort.Y + 5});
    };
    fenster->Klicke(Zeile(1));
    fenster->Gehalten = Control;
    fenster->Klicke(Zeile(4));
    druecke({100, 90}); // takes doc out of the selection
    fenster->Gehalten = None;
    // The press on the arrow doesn't select lib, while a is still selected. It must open lib and
    // not drag a along.
    druecke(fenster->Mitte(*Zeile(3).GetTemplateChild<UIElement>(u"PART_Aufklapper")));
    EXPECT_EQ(Zeilen(), "src .a .b .lib* ..x ..y doc");
    EXPECT_EQ(baum->SelectedItem()->ToString(), u"a");
}

TEST_F(TreeViewTest, WasEinOrdnerGleichWegwirftIstWeg) {
    baum->SetCanReorderItems(true);
    baum->SetSelectionMode(SelectionMode::Extended);
    baum->SetzeAufgeklappt(src, true);
    // The folder throws away whatever is put into it, while the drop is still at work. The check
    // for Add keeps the handler from answering its own Clear.
    lib->Kinder->CollectionChanged += [this](IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
        if (e.Action == NotifyCollectionChangedAction::Add)
            lib->Kinder->Clear();
    };
    fenster->Bild();
    fenster->Klicke(Zeile(1));
    fenster->Gehalten = Shift;
    fenster->Klicke(Zeile(2));
    fenster->Gehalten = None;
    fenster->Druecke({60, 30});
    fenster->Bewege({60, 40});
    fenster->Bewege({60, 70});
    fenster->Lasse({60, 70});
    // Both nodes have left src and don't stand in lib either, so there is nothing that the drop
    // could select afterwards.
    EXPECT_EQ(Zeilen(), "src* .lib doc");
    EXPECT_EQ(baum->SelectedItem(), nullptr);
}

TEST_F(TreeViewTest, WirdVorgelesen) {
    baum->SetzeAufgeklappt(src, true);
    const std::string vorgelesen = fenster->Vorgelesen();
    // Cut off in front of b, so the text covers the window, the tree, an open folder with its
    // actions and a leaf, which offers no opening.
    EXPECT_EQ(vorgelesen.substr(0, vorgelesen.find("    Baumeintrag \"b")), R"(Fenster
  Baum
    Baumeintrag "src" Aufgeklappt [Zuklappen, Auswaehlen]
      Text "src"
    Baumeintrag "a" [Auswaehlen]
      Text "a"
)");
    using namespace Automation;
    auto& peer = Peers::UIElementAutomationPeer::CreatePeerForElement(Zeile(3));
    // Row 3 is lib. Levels and positions count from 1 here: depth 1 is level 2, and it is the
    // third of three children.
    EXPECT_EQ(peer.GetLevel(), 2);
    EXPECT_EQ(peer.GetPositionInSet(), 3);
    EXPECT_EQ(peer.GetSizeOfSet(), 3);
    dynamic_cast<Provider::IExpandCollapseProvider&>(peer).Expand();
    EXPECT_TRUE(baum->IstAufgeklappt(lib));
    dynamic_cast<Provider::ISelectionItemProvider&>(peer).Select();
    EXPECT_EQ(baum->SelectedItem(), lib);
    auto& blatt = Peers::UIElementAutomationPeer::CreatePeerForElement(Zeile(1));
    // A leaf can't be opened, and with lib selected in the mode that the tree starts with, a
    // second node can't be added.
    EXPECT_THROW(dynamic_cast<Provider::IExpandCollapseProvider&>(blatt).Expand(), InvalidOperationException);
    EXPECT_THROW(dynamic_cast<Provider::ISelectionItemProvider&>(blatt).AddToSelection(),
                 InvalidOperationException);
}

/// A folder that is read when somebody looks into it.
class Ordner : public TervanObject {
    TERVAN_KLASSE(Ordner, TervanObject, u"Test")
public:
    explicit Ordner(std::filesystem::path pfad, bool istOrdner)
        : Pfad(std::move(pfad)), IstOrdner(istOrdner) {}
    // Reads the folder at the first call and keeps the list. Later calls give the same collection,
    // so what the test inserts or removes stays, and the tree can watch it.
    const Ref<ObservableCollection>& Kinder() {
        if (!kinder_) {
            kinder_ = Neu<ObservableCollection>();
            // With an error code, a folder that can't be opened gives an empty list instead of an
            // exception. Links to folders count as files, as `find` doesn't follow them either.
            std::error_code fehler;
            if (IstOrdner)
                for (const auto& eintrag : std::filesystem::directory_iterator(Pfad, fehler))
                    kinder_->Add(Neu<Ordner>(eintrag.path(),
                                             !eintrag.is_symlink(fehler) && eintrag.is_directory(fehler)));
        }
        return kinder_;
    }
    const std::filesystem::path Pfad;
    const bool IstOrdner;

private:
    Ref<ObservableCollection> kinder_;
};

/// All of it opened, as `find` lists it, while the user scrolls and folders change.
TEST(TreeViewOrdner, ZeigtWasFindFindet) {
    auto baum = Neu<TreeView>();
    // Every folder reads as open, so the first picture already needs the whole tree as rows.
    auto offen = Bindung::BindingPath::Stufe<Ordner, bool>(u"", [](Ordner& o) { return o.IstOrdner; });
    auto daten = Neu<BaumdatenVon<Ordner>>([](Ordner& o) { return o.Kinder(); });
    daten->Aufgeklappt = offen;
    baum->SetBaum(daten);
    auto wurzel = Neu<Ordner>("/usr/share", true);
    baum->Items().Add(wurzel);
    Hosts::Probefenster fenster(baum, 300, 300);
    fenster->Bild();

    std::vector<std::string> gezeigt, gefunden;
    for (int32_t i = 0; i < baum->Zeilen().Count(); i++)
        gezeigt.push_back(Als<Ordner>(baum->Zeilen().Item(i))->Pfad);
    if (FILE* find = popen("find /usr/share 2>/dev/null", "r")) {
        char puffer[4096];
        // Each line ends with a line break, which is cut off. The two lists come in different
        // orders, so they are sorted before they are compared.
        while (fgets(puffer, sizeof puffer, find))
            gefunden.push_back(std::string(puffer, strlen(puffer) - 1));
        pclose(find);
    }
    std::sort(gezeigt.begin(), gezeigt.end());
    std::sort(gefunden.begin(), gefunden.end());
    // Keeps the comparison from passing with two lists that are almost empty.
    EXPECT_GT(gezeigt.size(), 1000u);
    EXPECT_EQ(gezeigt, gefunden);

    // A fixed seed gives the same numbers in each run, so a failure can be repeated as long as the
    // folders are the same.
    std::mt19937 zufall(1);
    for (int i = 0; i < 40; i++) {
        const int32_t ziel = zufall() % baum->Zeilen().Count();
        const Ref<Objekt> knoten = baum->Zeilen().Item(ziel);
        baum->BringIndexIntoView(ziel);
        fenster->Bild();
        auto* zeile = Als<TreeViewItem>(baum->ItemContainerGenerator.ContainerFromIndex(ziel));
        ASSERT_TRUE(zeile);
        EXPECT_EQ(zeile->Knoten(), knoten);
        // Checks the rows around the target against the data: in round 5 with target 100 these are
        // rows 95 to 102. Row 0 is left out, as it has no parent.
        for (int32_t j = std::max(1, ziel - i); j < std::min(ziel + 3, baum->Zeilen().Count()); j++) {
            const auto [eltern, stelle] = baum->Zeilen().PlatzVon(j);
            const auto& geschwister = *Als<Ordner>(baum->Zeilen().Item(eltern))->Kinder();
            EXPECT_EQ(geschwister.Item(stelle), baum->Zeilen().Item(j));
        }
        auto& kinder = *Als<Ordner>(knoten)->Kinder();
        // Odd rounds remove a child at random, if there is one. The others put a new file in
        // front, and a row that is itself a file is left as it is.
        if (kinder.Count() && i % 2)
            kinder.RemoveAt(zufall() % kinder.Count());
        else if (Als<Ordner>(knoten)->IstOrdner)
            kinder.Insert(0, Neu<Ordner>("neu", false));
    }
}

TEST(TreeViewAussehen, InHellUndDunkel) {
    for (const bool dunkel : {false, true}) {
        auto baum = Neu<TreeView>();
        baum->SetTheme(&(dunkel ? Themes::Fluent::Dunkel() : Themes::Fluent::Hell()));
        baum->SetBackground(Neu<Media::SolidColorBrush>(dunkel ? Media::Color{255, 32, 32, 32}
                                                               : Media::Color{255, 255, 255, 255}));
        baum->SetBaum(Neu<BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; }));
        auto ui = Neu<Knoten>(
            u"ui", std::initializer_list<Ref<Knoten>>{Neu<Knoten>(u"core"), Neu<Knoten>(u"README.md")});
        baum->Items().Add(Neu<Knoten>(
            u"studio", std::initializer_list<Ref<Knoten>>{Neu<Knoten>(u"basis"), ui, Neu<Knoten>(u"test")}));
        Hosts::Probefenster fenster(baum, 240, 220);
        baum->SetzeAufgeklappt(baum->Zeilen().Item(0), true);
        baum->SetzeAufgeklappt(ui, true);
        // The keys go from studio over basis to ui in row 2, so the row after it, core, is there
        // for the comparison and not selected.
        fenster->Taste(Key::Tab);
        fenster->Taste(Key::Down);
        fenster->Taste(Key::Down);
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"baum-dunkel" : u"baum-hell");
        const auto amEnde = [&](int32_t zeile) { // where no text stands
            return fenster->Farbe(
                200, int(fenster->Mitte(*baum->ItemContainerGenerator.ContainerFromIndex(zeile)).Y));
        };
        // The colours are taken at x = 200 of 240, beside the text. If they were the same, nobody
        // could see which row is selected.
        const int32_t gewaehlt = baum->Zeilen().IndexOf(baum->SelectedItem());
        EXPECT_NE(amEnde(gewaehlt), amEnde(gewaehlt + 1));
    }
}

} // namespace
} // namespace Tervan::UI::Controls
