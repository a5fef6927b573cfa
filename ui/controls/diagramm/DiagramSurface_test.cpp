/*
 * Drives a diagram surface inside a probe window of 400 by 300 and compares selection, node
 * places, edge paths and view with fixed numbers. The fixture builds four nodes and draws first
 * frames; a test then sends pointer and key input through the window and reads the result from the
 * surface. Changes that need layout are followed by Bilder, since sizes and paths are read only
 * after the nodes were measured. The last test needs no window and checks the geometry of edge
 * paths alone.
 */
#include "ui/controls/diagramm/DiagramSurface.h"

#include "basis/text/Text.h"
#include "ui/controls/diagramm/Kantenweg.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/stil/Theme.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

/// Four nodes, 60 by 30, with the names and places
///
///     A 0,0     B 200,0
///     C 0,100   D 200,100
class DiagramSurfaceTest : public testing::Test {
protected:
    DiagramSurfaceTest() {
        // Only the first element names its type; the list takes its element type from there and
        // the braced ones are converted to it.
        for (const auto& [name, x, y] :
             {std::tuple(u"A", 0, 0), {u"B", 200, 0}, {u"C", 0, 100}, {u"D", 200, 100}}) {
            auto k = Neu<DiagramNode>();
            k->SetContent(name);
            k->SetWidth(60);
            k->SetHeight(30);
            k->SetX(x);
            k->SetY(y);
            diagramm->Nodes.Add(k);
            // The tests address nodes by this index: 0 is A, 1 is B, 2 is C and 3 is D.
            knoten.push_back(k);
        }
        diagramm->SelectionChanged += [this](DiagramSurface&) { meldungen++; };
        // The nodes need a measured size before a click can be aimed at them.
        fenster->Bilder();
    }
    // Runs while the members still exist, so each text gathered during the test becomes a failure
    // of that same test.
    ~DiagramSurfaceTest() override {
        for (const std::u16string& text : layout.Texte)
            ADD_FAILURE() << NachUtf8(text);
    }
    // Takes indices into knoten. Both ends are set before the edge joins the diagram, and the
    // frames after it let a test read its path at once.
    Ref<DiagramEdge> Verbinde(int von, int nach) {
        auto kante = Neu<DiagramEdge>();
        kante->SetSource(knoten[von]);
        kante->SetTarget(knoten[nach]);
        diagramm->Edges.Add(kante);
        fenster->Bilder();
        return kante;
    }
    // Joins the names in the order SelectedNodes has them, so the expected strings depend on that
    // order as well as on the choice. Empty if nothing is selected.
    std::string Gewaehlt() const {
        std::string namen;
        for (const auto& k : diagramm->SelectedNodes())
            namen += NachUtf8(k->Content()->ToString());
        return namen;
    }
    /// Where a point of the world is in the window.
    static Point Bei(double x, double y) { return {x + 21, y + 21}; }

    // Declared first, so it is there before the surface and the window are made and outlives both.
    Layout::Meldungen layout; // that it comes to no end
    Ref<DiagramSurface> diagramm = Neu<DiagramSurface>();
    std::vector<Ref<DiagramNode>> knoten;
    // Must come after diagramm, which its initialiser uses.
    Hosts::Probefenster fenster{diagramm, 400, 300};
    int meldungen = 0;
};

TEST_F(DiagramSurfaceTest, WaehltMitZeigerUndTasten) {
    fenster->Klicke(Bei(30, 15));
    EXPECT_EQ(Gewaehlt(), "A");
    fenster->Gehalten = Control;
    fenster->Klicke(Bei(230, 115));
    EXPECT_EQ(Gewaehlt(), "AD");
    // A second click with Control takes A out again and leaves D alone.
    fenster->Klicke(Bei(30, 15));
    EXPECT_EQ(Gewaehlt(), "D");
    fenster->Gehalten = None;
    // From D at 200,100 the way up leads to B at 200,0. To the right of B there is no node, so the
    // next key leaves the selection as it is.
    fenster->Taste(Key::Up);
    EXPECT_EQ(Gewaehlt(), "B");
    fenster->Taste(Key::Right);
    EXPECT_EQ(Gewaehlt(), "B");
    fenster->Taste(Key::A, Control);
    EXPECT_EQ(Gewaehlt(), "ABCD");

    // The first click on the empty place clears four nodes and reports it; the second finds
    // nothing to clear and must stay silent.
    meldungen = 0;
    fenster->Klicke(Bei(120, 60));
    fenster->Klicke(Bei(120, 60));
    EXPECT_EQ(meldungen, 1);
    fenster->Druecke(Bei(-10, -10));
    fenster->Bewege(Bei(-9, -9)); // too short to be a drag
    EXPECT_EQ(Gewaehlt(), "");
    // The frame now reaches from -10 to 100 and from -10 to 131. It holds A whole, and C too,
    // whose lower edge is at 130.
    fenster->Bewege(Bei(100, 131)); // B and D lie only partly inside
    EXPECT_EQ(Gewaehlt(), "AC");
    fenster->BehalteBild(u"DiagramSurface_Rahmen");
    fenster->Lasse(Bei(100, 131));

    // With Control the frame adds to A and C. It touches no node itself, so C must be what
    // remains, and the removed A must not come back from a selection remembered at the press.
    fenster->Gehalten = Control;
    fenster->Druecke(Bei(120, 60));
    fenster->Bewege(Bei(130, 70));
    diagramm->Nodes.Remove(knoten[0].get()); // while the frame is spanned
    fenster->Bewege(Bei(140, 80));
    fenster->Lasse(Bei(140, 80));
    EXPECT_EQ(Gewaehlt(), "C");
}

TEST_F(DiagramSurfaceTest, FolgtDerGroesseDerKnoten) {
    const Ref<DiagramEdge> kante = Verbinde(0, 1);
    // The edge leaves A at its right side: 0 + 60, and 0 + 100 once A is wider.
    EXPECT_EQ(diagramm->Weg(*kante)[0].X, 60);
    knoten[0]->SetWidth(100);
    knoten[3]->SetWidth(900);
    fenster->Bilder();
    EXPECT_EQ(diagramm->Weg(*kante)[0].X, 100);
    // D begins at 200 and is now 900 wide.
    EXPECT_EQ(diagramm->Ausdehnung().Right(), 1100);
}

TEST_F(DiagramSurfaceTest, NeueKnotenHabenIhreGroesseAuchAusserSicht) {
    diagramm->SetZoom(2);
    fenster->Bilder();
    // At zoom 2 the window shows about 199 units of the world. To show D up to 260, the view must
    // begin at about 61 or later, so a node from 0 to 60 lies outside.
    diagramm->ScrollIntoView(knoten[3].get());
    fenster->Bilder();
    auto neuer = Neu<DiagramNode>();
    neuer->SetWidth(60);
    neuer->SetHeight(30);
    neuer->SetY(50);
    diagramm->Nodes.Add(neuer);
    fenster->Bilder();
    // X was never set and counts as 0. The size has to come from measuring, as nodes out of view
    // are not arranged.
    EXPECT_EQ(neuer->WorldRect(), (Rect{0, 50, 60, 30}));
}

TEST_F(DiagramSurfaceTest, ZiehtKnoten) {
    std::string gezogen;
    diagramm->NodesMoved += [&](DiagramSurface&, const DiagramNodesMovedEventArgs& e) {
        gezogen += std::to_string(e.Nodes.size()) + ":" + std::to_string(int(e.Delta.X)) + " ";
    };
    // Both are selected, so dragging A takes C along, and one event reports two nodes.
    diagramm->SelectNodes({knoten[0], knoten[2]}, false);
    fenster->Druecke(Bei(30, 15));
    fenster->Bewege(Bei(47, 15));
    fenster->Lasse(Bei(47, 15));
    EXPECT_EQ(knoten[0]->X(), 17);
    EXPECT_EQ(knoten[2]->X(), 17);
    EXPECT_EQ(diagramm->VisibleWorldRect().X, -20) << "the others stay where they are";
    diagramm->SetGridSize(10);
    fenster->Druecke(Bei(30, 15));
    fenster->Bewege(Bei(42, 15));
    // The place snaps, not the distance: 17 + 12 = 29 becomes 30, while a snapped distance of 10
    // would give 27.
    EXPECT_EQ(knoten[0]->X(), 30);
    fenster->Taste(Key::Escape);
    EXPECT_EQ(knoten[0]->X(), 17);
    fenster->Lasse(Bei(42, 15));
    // The cancelled drag had already moved A to 30 but adds no entry, so the event belongs to the
    // release and not to each move.
    EXPECT_EQ(gezogen, "2:17 ");
    diagramm->SetCanMoveNodes(false);
    fenster->Druecke(Bei(230, 15));
    fenster->Bewege(Bei(260, 15));
    EXPECT_EQ(knoten[1]->X(), 200);
}

TEST_F(DiagramSurfaceTest, DieEbeneGehtAmRandMit) {
    diagramm->SetZoom(4);
    fenster->Bilder();
    // At zoom 4 this is about 17,10 in the world, which is inside A.
    const Point griff{150, 120};
    fenster->Druecke(griff); // A
    fenster->Bewege({430, 120});
    fenster->Bilder(60);
    EXPECT_GT(diagramm->VisibleWorldRect().X, 50);
    // The pointer went 280 pixels, which is 70 in the world at zoom 4. More than 100 is reached
    // only if the view moved along under the resting pointer.
    EXPECT_GT(knoten[0]->X(), 100);
    fenster->Bewege({-50, 120});
    fenster->Bilder(100);
    EXPECT_LT(knoten[0]->X(), -50) << "where there was nothing yet";
    const Rect sicht = diagramm->VisibleWorldRect();
    fenster->Lasse({-50, 120});
    fenster->Bilder();
    // Letting go must not make the view jump, although the plane has grown to the left.
    EXPECT_NEAR(diagramm->VisibleWorldRect().X, sicht.X, 1e-9);

    diagramm->SetScrollOffset({0, 0});
    fenster->Bilder();
    // About 50 down in the world, between the upper row that ends at 30 and the lower one that
    // begins at 100, so no node is taken hold of.
    fenster->Druecke({20, 280});
    fenster->Bewege({395, 290});
    fenster->Bilder(1000);
    EXPECT_EQ(fenster->Bilder(), 0) << "at the end of the plane nothing moves any more";
    fenster->Lasse({395, 290});
}

TEST_F(DiagramSurfaceTest, WerVonDerAnsichtHoertDarfDasZiehenBeenden) {
    diagramm->SetZoom(4);
    fenster->Bilder();
    fenster->Druecke({150, 120}); // A
    fenster->Bewege({430, 120});
    // Read before the listener is added and before any frame scrolls. Disabling the surface from
    // within ViewChanged must end the drag there, without carrying the node one step further.
    const double ort = knoten[0]->X();
    diagramm->ViewChanged += [](DiagramSurface& d) { d.SetIsEnabled(false); };
    fenster->Bilder(60);
    EXPECT_EQ(knoten[0]->X(), ort);
}

TEST_F(DiagramSurfaceTest, DieUebersichtFuehrtDieAnsicht) {
    diagramm->SetIsOverviewVisible(true);
    diagramm->SetZoom(4);
    fenster->Bilder();
    // At zoom 4 the small picture is 180 by 102 pixels and ends 12 pixels before the corner of the
    // area, so this point lies in it.
    fenster->Druecke({370, 270}); // its right lower corner
    fenster->Bilder();
    EXPECT_TRUE(diagramm->VisibleWorldRect().Contains({259, 129}));
    fenster->BehalteBild(u"DiagramSurface_Uebersicht");
    // Left of and above the small picture. The pointer is still held, so the view follows and
    // stops at the beginning of the plane.
    fenster->Bewege({200, 170});
    fenster->Bilder();
    EXPECT_TRUE(diagramm->VisibleWorldRect().Contains({0, 0}));
    fenster->Lasse({200, 170});
    // Presses on the overview must not reach the nodes that lie beneath it.
    EXPECT_EQ(Gewaehlt(), "");
    // Nothing is put into this theme; the frame after it has to get through with whatever the
    // colour lookups answer.
    diagramm->SetTheme(Neu<Theme>(u"farblos"));
    fenster->Bilder();
}

TEST_F(DiagramSurfaceTest, EinFeldImKnotenNimmtLeerzeichen) {
    auto feld = Neu<TextBox>();
    knoten[0]->SetContent(feld);
    fenster->Bilder();
    feld->Focus();
    // The field sits inside the surface, which handles keys too. The space must arrive as text and
    // not be used up there.
    fenster->Tippe(u"a b");
    EXPECT_EQ(feld->Text(), u"a b");
}

TEST_F(DiagramSurfaceTest, ZoomtUndVerschiebt) {
    diagramm->SetZoom(10);
    // Too large a zoom is cut to 4, but a value that is no number is refused, as it cannot be
    // brought into a range.
    EXPECT_EQ(diagramm->Zoom(), 4);
    EXPECT_THROW(diagramm->SetZoom(std::nan("")), ArgumentException);
    fenster->Bilder();
    diagramm->CenterOn({130, 65});
    const Point ort{150, 100}, vorher = diagramm->ViewToWorld(ort);
    fenster->Gehalten = Control;
    fenster->Rolle(ort, -2);
    fenster->Bilder();
    // Two steps of the wheel divide by 1.1 twice, which is 1.21. The world under the pointer must
    // keep its place meanwhile.
    EXPECT_NEAR(diagramm->Zoom(), 4 / 1.21, 1e-9);
    EXPECT_NEAR(diagramm->ViewToWorld(ort).X, vorher.X, 1e-9);
    fenster->Gehalten = None;
    const Point offset = diagramm->ScrollOffset();
    fenster->Druecke({100, 100}, Eingabe::ZeigerTasten::Mitte);
    fenster->Bewege({90, 120});
    // The plane follows the hand: 10 to the left raises the offset by 10, and 20 down lowers it by
    // 20, though not below 0.
    EXPECT_EQ(diagramm->ScrollOffset(), (Point{offset.X + 10, std::max(0.0, offset.Y - 20)}));
    fenster->Lasse({90, 120});
    diagramm->ScrollIntoView(knoten[3].get());
    fenster->Bilder();
    const Rect sicht = diagramm->VisibleWorldRect();
    // The corners are taken one unit inside D, which ends at 260 and 130.
    EXPECT_TRUE(sicht.Contains({200, 100}) && sicht.Contains({259, 129}));
    diagramm->Focus();
    fenster->Taste(Key::D0, Control);
    EXPECT_EQ(diagramm->Zoom(), 1);
}

TEST_F(DiagramSurfaceTest, ZeichnetKanten) {
    const auto ab = Verbinde(0, 1), ba = Verbinde(1, 0), ad = Verbinde(0, 3), dd = Verbinde(3, 3);
    // Two edges between the same nodes are drawn apart, 4 to each side of the middle at 15, so
    // they do not cover each other.
    EXPECT_EQ(diagramm->Weg(*ab), (std::vector<Point>{{60, 11}, {200, 11}}));
    EXPECT_EQ(diagramm->Weg(*ba), (std::vector<Point>{{200, 19}, {60, 19}}));
    ad->SetRouting(EdgeRouting::Orthogonal);
    ad->SetLabel(u"Label");
    ad->SetThickness(2);
    for (const double schlechte : {0.0, -1.0, 64.5})
        EXPECT_THROW(ad->SetThickness(schlechte), ArgumentException);
    fenster->Bilder();
    // One unit from the first edge at 11 and seven from its counterpart at 19.
    fenster->Klicke(Bei(170, 12));
    EXPECT_EQ(diagramm->SelectedEdges(), std::vector{ab});
    fenster->BehalteBild(u"DiagramSurface_Kanten");
    diagramm->Edges.Remove(ad.get());
    diagramm->Edges.Add(ad); // as for undo, with its label
    diagramm->Nodes.Remove(knoten[1].get());
    // Without its target the edge has no path, yet it stays in the collection, so the count is
    // still four.
    EXPECT_TRUE(diagramm->Weg(*ab).empty());
    EXPECT_EQ(diagramm->Edges.Count(), 4u);
    // The label must be read out once although its edge was taken out and added again. B is gone
    // with its node.
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Liste "Diagramm" Fokussiert
    Listeneintrag "A" [Auswaehlen]
      Text "A"
    Listeneintrag "C" [Auswaehlen]
      Text "C"
    Listeneintrag "D" [Auswaehlen]
      Text "D"
    Text "Label"
)");
}

TEST_F(DiagramSurfaceTest, HaeltSeineGrenzen) {
    // Answers the message of the exception, or an empty text if the step went through. Exceptions
    // of other kinds pass on.
    auto fehler = [](auto&& schritt) {
        try {
            schritt();
        } catch (const Ausnahme& e) {
            return NachUtf8(e.Nachricht());
        }
        return std::string();
    };
    EXPECT_EQ(fehler([&] { diagramm->Nodes.Add(knoten[0]); }),
              "Der Knoten steht schon in einer Diagrammfläche.");
    diagramm->SelectNodes({knoten[1]}, false);
    meldungen = 0;
    diagramm->Nodes.Remove(knoten[1].get());
    // Removing a selected node changes the selection too, so it is reported, and just once.
    EXPECT_EQ(meldungen, 1);
    EXPECT_FALSE(knoten[1]->IsSelected());

    auto daten = Neu<ObservableCollection>();
    for (const char16_t* text : {u"Eins", u"Zwei"})
        daten->Add(text);
    auto kanten = Neu<ObservableCollection>();
    kanten->Add(u"Eins–Zwei");
    diagramm->SetNodePosition([&](const Ref<Objekt>& e) { return Point{daten->IndexOf(e) * 100.0, 0}; });
    // The edge item is only a text; these two functions find its ends, here the first and the
    // second item.
    diagramm->SetEdgeItems([&](const Ref<Objekt>&) { return daten->Item(0); },
                           [&](const Ref<Objekt>&) { return daten->Item(1); });
    diagramm->SetNodesSource(daten);
    diagramm->SetEdgesSource(kanten);
    // The three nodes that were still there have given way to one for each item.
    ASSERT_EQ(diagramm->Nodes.Count(), 2u);
    EXPECT_EQ(diagramm->Nodes[1].X(), 100);
    EXPECT_EQ(diagramm->Edges[0].Target(), &diagramm->Nodes[1]);
    EXPECT_EQ(fehler([&] { diagramm->Nodes.Clear(); }), "Mit NodesSource sind die Knoten nur zu lesen.");
    // The reference keeps the node alive, so a newly made one could not have the same address by
    // chance.
    const Ref<DiagramNode> erster = &diagramm->Nodes[0];
    daten->Add(u"Drei");
    EXPECT_EQ(&diagramm->Nodes[0], erster.get());
    daten->RemoveAt(0);
    EXPECT_EQ(diagramm->Nodes.Count(), 2u);
}

TEST_F(DiagramSurfaceTest, WerVonDerAuswahlHoertDarfDasFensterSchliessen) {
    // Something must be selected first, or the press on the empty place would change nothing and
    // the listener would not run. The window then goes away in the middle of its own input
    // handling.
    fenster->Klicke(Bei(30, 15));
    diagramm->SelectionChanged += [this](DiagramSurface&) { fenster->Dispose(); };
    fenster->Druecke(Bei(120, 60));
    EXPECT_TRUE(fenster->IstGeschlossen());
}

TEST(Kantenweg, GehtUmHindernisseHerum) {
    using namespace Kantenweg;
    // The block stands from 100 to 150 and reaches from -30 to 50, across both heights at which
    // the path starts and ends, 10 and 15.
    const Rect a{0, 0, 40, 20}, b{300, 5, 40, 20}, klotz{100, -30, 50, 80};
    Kantenweg::Weg weg;
    Rechtwinklig(a, b, 0, weg);
    EXPECT_TRUE(Kreuzt(weg, klotz));
    ASSERT_TRUE(Umgehe(a, b, {klotz}, weg));
    EXPECT_FALSE(Kreuzt(weg, klotz));
    EXPECT_EQ(weg.front(), (Point{40, 10}));
    EXPECT_EQ(weg.back(), (Point{300, 15}));
    // Each piece must run level or upright, also on the way round.
    for (size_t i = 1; i < weg.size(); i++)
        EXPECT_TRUE(weg[i].X == weg[i - 1].X || weg[i].Y == weg[i - 1].Y);
    // The point lies beyond the end at 10,0, so the distance to that end counts, from 3 and 4, and
    // not the 4 to the prolonged line.
    EXPECT_EQ(Abstand({{0, 0}, {10, 0}}, {13, 4}), 5);
}

} // namespace
} // namespace Tervan::UI::Controls
