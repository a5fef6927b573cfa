/*
 * Runs a diagram: it keeps the selection, the extent of the world and the routes of the edges,
 * converts between view and world, and fills the collections from data sources. Collections and
 * properties report changes here; stored values are then marked as stale and worked out again when
 * next read, while the panel in the template is asked to lay out or draw. Sources are matched
 * nodes first, then edges, because an edge finds its ends through the elements of the nodes.
 */
#include "ui/controls/diagramm/DiagramSurface.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/diagramm/DiagrammFlaeche.h"
#include "ui/controls/diagramm/Kantenweg.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/text/Standardtexte.h"

#include <unordered_set>

namespace Tervan::UI::Automation::Peers {

class DiagramSurfaceAutomationPeer final
    : public PeerFuer<Controls::DiagramSurface, Provider::ISelectionProvider> {
    TERVAN_KLASSE(DiagramSurfaceAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override {
        const std::u16string& name = Element().Automation().Name();
        return name.empty() ? Controls::Standardtexte::Text(Controls::Standardtext::Diagramm) : name;
    }
    bool CanSelectMultiple() const override { return true; }
    bool IsSelectionRequired() const override { return false; }
    // Selected edges are missing here, since they are no UI elements.
    std::vector<UIElement*> GetSelection() const override {
        std::vector<UIElement*> gewaehlte;
        for (const auto& knoten : Element().SelectedNodes())
            gewaehlte.push_back(knoten.get());
        return gewaehlte;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DiagramSurface, NodesSourceProperty, .Changed = &DiagramSurface::KnotenquelleGeaendert);
TERVAN_DEFINIERE(DiagramSurface, EdgesSourceProperty, .Changed = &DiagramSurface::KantenquelleGeaendert);
TERVAN_DEFINIERE(DiagramSurface, NodeTemplateProperty, .Changed = &DiagramSurface::VorlageDerKnoten);
TERVAN_DEFINIERE(
    DiagramSurface, ZoomProperty, .DefaultValue = 1, .Changed = &DiagramSurface::ZoomGeaendert,
    .Coerce = [](double zoom) { return Begrenze(zoom, KleinsterZoom, GroessterZoom); },
    .Validate = IstEndlich);
TERVAN_DEFINIERE(DiagramSurface, IsOverviewVisibleProperty, .Changed = &DiagramSurface::UebersichtGeaendert);
TERVAN_DEFINIERE(DiagramSurface, CanMoveNodesProperty, .DefaultValue = true);
// Zero is allowed. NaN fails the comparison and is refused like negative and infinite widths.
TERVAN_DEFINIERE(
    DiagramSurface, GridSizeProperty,
    .Validate = [](double weite) { return weite >= 0 && IstEndlich(weite); });

DiagramSurface::~DiagramSurface() = default;

void DiagramSurface::Aufbau() {
    Control::Aufbau();
    SetValue(FlowDirectionProperty, FlowDirection::LeftToRight, Vorrang::Theme);
    Automation().SetRolle(Automation::AutomationRolle::Liste);
    // A new padding is treated like a new zoom: the held rectangle goes, the panel measures again
    // and ViewChanged is raised.
    Abonniere(PaddingProperty, Rueckruf<>(this, &DiagramSurface::ZoomGeaendert));
}

Ref<Automation::Peers::AutomationPeer> DiagramSurface::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DiagramSurfaceAutomationPeer>(*this);
}

// Null before the template is applied or when it lacks this part, so callers test the answer.
DiagrammFlaeche* DiagramSurface::Flaeche() const {
    return GetTemplateChild<DiagrammFlaeche>(u"PART_Flaeche");
}

// Nodes and edges --------------------------------------------------------------------------------------

void DiagramSurface::KnotenDazu(DiagramNode& knoten) {
    if (auto* flaeche = Flaeche())
        flaeche->FuegeKnoten(&knoten);
    // Ausdehnung adds the held rectangle to the nodes; letting it go makes the extent fit them
    // again.
    gehalten_.reset();
    KnotenGeaendert();
}

void DiagramSurface::KnotenWeg(DiagramNode& knoten) {
    // The node's own pointer to the surface is already cleared at this point, which is why the
    // panel is reached through this object.
    AusAuswahl(knoten);
    if (auto* flaeche = Flaeche())
        flaeche->EntferneKnoten(knoten);
    gehalten_.reset();
    KnotenGeaendert();
}

void DiagramSurface::KnotenGeaendert() {
    ausdehnungGilt_ = false;
    // Any node may stand in the way of any edge, so all routes around nodes go.
    umwege_.clear();
    // During a drag the extent stands still and arranging is enough; otherwise it may have changed
    // and the panel must measure.
    if (auto* flaeche = Flaeche())
        ZiehtKnoten() ? flaeche->InvalidateArrange() : flaeche->InvalidateMeasure();
}

void DiagramSurface::KanteGeaendert(DiagramEdge& kante) {
    // Another source or target can change which edges run side by side. That shifts the neighbours
    // as well, so the routes of all edges are dropped, not just this one's.
    paralleleGezaehlt_ = false;
    umwege_.clear();
    auto* flaeche = Flaeche();
    if (!kante.Label() && kante.schild_) {
        if (flaeche)
            flaeche->EntferneKnoten(*kante.schild_);
        kante.schild_ = nullptr;
    }
    if (kante.Label() && !kante.schild_) {
        kante.schild_ = Neu<Kantenschild>(kante);
        // The label takes neither pointer nor keyboard.
        kante.schild_->SetIsHitTestVisible(false);
        kante.schild_->SetFocusable(false);
    }
    if (kante.schild_) {
        kante.schild_->SetContent(Ref<Objekt>(kante.Label()));
        if (flaeche && !kante.schild_->VisualParent()) // it is new, or the edge has been put back
            flaeche->FuegeKnoten(kante.schild_);
    }
    if (flaeche)
        flaeche->InvalidateArrange();
}

void DiagramSurface::KanteWeg(DiagramEdge& kante) {
    AusAuswahl(kante);
    paralleleGezaehlt_ = false;
    umwege_.erase(&kante);
    auto* flaeche = Flaeche();
    if (!flaeche)
        return;
    // The edge keeps its label element, so KanteGeaendert can put the same one back if the edge
    // returns.
    if (kante.schild_)
        flaeche->EntferneKnoten(*kante.schild_);
    flaeche->ZeichneKanten();
}

const Rect& DiagramSurface::Ausdehnung() const {
    // While a node is dragged the last extent is answered, even a stale one, so the bounds don't
    // shift under the drag.
    if (ausdehnungGilt_ || ZiehtKnoten())
        return ausdehnung_;
    ausdehnungGilt_ = true;
    // Starting from opposite infinities leaves links above rechts when there is nothing to
    // measure, and the answer is an empty rectangle. Nodes at (10, 10) and (100, 50), both 30 by
    // 20, give (10, 10) with a size of 120 by 60.
    double links = Unendlich, oben = Unendlich, rechts = -Unendlich, unten = -Unendlich;
    auto nimm = [&](const Rect& r) {
        links = std::min(links, r.X), rechts = std::max(rechts, r.Right());
        oben = std::min(oben, r.Y), unten = std::max(unten, r.Bottom());
    };
    for (const auto& knoten : Nodes)
        nimm(knoten->WorldRect());
    if (gehalten_)
        nimm(*gehalten_);
    return ausdehnung_ = links <= rechts ? Rect{links, oben, rechts - links, unten - oben} : Rect();
}

// The lines of the edges -------------------------------------------------------------------------------

/// Edges between the same two nodes stand beside each other, whichever way they go.
void DiagramSurface::ZaehleParallele() const {
    if (std::exchange(paralleleGezaehlt_, true))
        return;
    struct Paar {
        const DiagramNode *Erster, *Zweiter;
        bool operator==(const Paar&) const = default;
    };
    struct Hash {
        size_t operator()(const Paar& p) const { return Mische(size_t(p.Erster), size_t(p.Zweiter)); }
    };
    std::unordered_map<Paar, std::vector<DiagramEdge*>, Hash> paare;
    for (const auto& kante : Edges) {
        kante->versatz_ = 0;
        const DiagramNode *a = kante->Source(), *b = kante->Target();
        // Ordering the two by address puts A to B and B to A under one key. Loops and edges with
        // an open end keep the offset 0.
        if (a && b && a != b)
            paare[a < b ? Paar{a, b} : Paar{b, a}].push_back(kante.get());
    }
    for (const auto& [paar, kanten] : paare)
        for (size_t i = 0; i < kanten.size(); i++) {
            // Spreads the edges evenly about the direct line, 8 apart: one edge gets 0, two get -4
            // and 4, three get -8, 0 and 8.
            const double versatz = (double(i) - double(kanten.size() - 1) / 2) * 8;
            // An edge that runs against the first one sees its sides swapped, so its sign is
            // turned. Of two opposite edges both end up with -4, each from its own direction, and
            // so lie on different sides.
            kanten[i]->versatz_ = kanten[i]->Source() == kanten[0]->Source() ? versatz : -versatz;
        }
}

// Finds the nodes that a route may have to go around. The answer is a shared buffer, which the
// next call overwrites.
const std::vector<Rect>& DiagramSurface::Hindernisse(const DiagramEdge& kante, const Rect& von,
                                                     const Rect& nach) const {
    constexpr double umkreis = 300;
    constexpr size_t hoechstens = 120;
    const Rect beide = von.Union(nach);
    // Ends that together span (0, 0) to (500, 100) give a range from (-300, -300) to (800, 400).
    // Nodes that jut out of it don't count.
    const Rect bereich{beide.X - umkreis, beide.Y - umkreis, beide.Width + 2 * umkreis,
                       beide.Height + 2 * umkreis};
    hindernisse_.clear();
    for (const auto& knoten : Nodes) {
        const Rect r = knoten->WorldRect();
        if (knoten != kante.Source() && knoten != kante.Target() && r.X >= bereich.X && r.Y >= bereich.Y &&
            r.Right() <= bereich.Right() && r.Bottom() <= bereich.Bottom())
            hindernisse_.push_back(r);
    }
    const Point mitte{beide.X + beide.Width / 2, beide.Y + beide.Height / 2};
    auto weite = [&](const Rect& r) {
        return std::abs(r.X + r.Width / 2 - mitte.X) + std::abs(r.Y + r.Height / 2 - mitte.Y);
    };
    // Only the nearest nodes are kept, which bounds the work of the search. Distance is taken
    // between the middles, across plus down: 30 to the right and 40 below makes 70. nth_element
    // splits off the nearest without sorting them all.
    if (hindernisse_.size() > hoechstens) {
        std::ranges::nth_element(hindernisse_, hindernisse_.begin() + hoechstens, {}, weite);
        hindernisse_.resize(hoechstens);
    }
    return hindernisse_;
}

// Answers the line in world coordinates, or no points when it can't be drawn. The reference leads
// into a shared buffer or into umwege_, so use or copy it before the next call or change.
const std::vector<Point>& DiagramSurface::Weg(const DiagramEdge& kante) const {
    weg_.clear();
    const DiagramNode *a = kante.Source(), *b = kante.Target();
    // Removing a node leaves its edges in the collection; this test is what gives them an empty
    // line from then on.
    if (kante.Surface() != this || !a || !b || a->Surface() != this || b->Surface() != this)
        return weg_;
    // Must come before the first use of Versatz, which it may set anew.
    ZaehleParallele();
    const Rect von = a->WorldRect(), nach = b->WorldRect();
    if (a == b) {
        Kantenweg::Schleife(von, kante.Versatz(), weg_);
        return weg_;
    }
    if (kante.Routing() == EdgeRouting::Straight) {
        Kantenweg::Gerade(von, nach, kante.Versatz(), weg_);
        return weg_;
    }
    // Only right-angled routes are stored. Straight lines and loops are worked out each time.
    if (const auto ort = umwege_.find(&kante); ort != umwege_.end())
        return ort->second;
    Kantenweg::Rechtwinklig(von, nach, kante.Versatz(), weg_);
    // Leaves before anything is stored, so the search runs at the first call after the drag.
    if (ZiehtKnoten())
        return weg_; // the ways around come when all stands still
    const auto& hindernisse = Hindernisse(kante, von, nach);
    // The search for a way around is made only when the simple route crosses a nearby node.
    if (std::ranges::any_of(hindernisse, [&](const Rect& r) { return Kantenweg::Kreuzt(weg_, r); }))
        Kantenweg::Umgehe(von, nach, hindernisse, weg_);
    return umwege_[&kante] = weg_;
}

// The view ---------------------------------------------------------------------------------------------

void DiagramSurface::OnApplyTemplate() {
    auto* flaeche = Flaeche();
    if (!flaeche)
        return;
    // Nodes and labels that came before the template found no panel to enter, so they are put in
    // now.
    for (const auto& knoten : Nodes)
        flaeche->FuegeKnoten(knoten);
    for (const auto& kante : Edges)
        if (kante->schild_)
            flaeche->FuegeKnoten(kante->schild_);
}

void DiagramSurface::ZoomGeaendert() {
    gehalten_.reset();
    ausdehnungGilt_ = false;
    if (auto* flaeche = Flaeche())
        flaeche->InvalidateMeasure();
    ViewChanged(*this);
}

void DiagramSurface::UebersichtGeaendert() {
    if (auto* flaeche = Flaeche())
        flaeche->InvalidateArrange();
}

Point DiagramSurface::ScrollOffset() const {
    const auto* flaeche = Flaeche();
    return flaeche ? flaeche->Offset() : Point();
}
void DiagramSurface::SetScrollOffset(Point offset) {
    if (auto* flaeche = Flaeche())
        flaeche->SetOffset(offset);
}
Rect DiagramSurface::VisibleWorldRect() const {
    const auto* flaeche = Flaeche();
    return flaeche ? flaeche->SichtbareWelt() : Rect();
}

Point DiagramSurface::ViewToWorld(Point viewPoint) const {
    const auto* flaeche = Flaeche();
    if (!flaeche)
        return viewPoint;
    // The panel has its own origin within the template, so the point goes through the window: from
    // here to the root, into the panel and then into the world.
    const Point fenster = LokalZuWurzel().Transform(viewPoint);
    return flaeche->FlaecheZuWelt(Eingabe::VomFensterIn(*flaeche, fenster));
}

void DiagramSurface::ZoomAt(double zoom, Point viewPoint) {
    auto* flaeche = Flaeche();
    if (!flaeche)
        return SetZoom(zoom);
    // The world point under viewPoint must be found with the old zoom, so that it can be put back
    // under the same spot.
    const Point p = Eingabe::VomFensterIn(*flaeche, LokalZuWurzel().Transform(viewPoint));
    const Point welt = flaeche->FlaecheZuWelt(p);
    SetZoom(zoom);
    // Origin and zoom are read again, since the origin may have moved and Coerce may have limited
    // the zoom. With a zoom of 2, a world X of 150, an origin of 0 and the spot at 200, the new
    // offset is 2 * 150 - 200 = 100.
    const Point ursprung = flaeche->Ursprung();
    flaeche->SetOffset({Zoom() * (welt.X - ursprung.X) - p.X, Zoom() * (welt.Y - ursprung.Y) - p.Y});
}

void DiagramSurface::CenterOn(Point world) {
    auto* flaeche = Flaeche();
    if (!flaeche)
        return;
    const Point u = flaeche->Ursprung();
    const auto [breite, hoehe] = flaeche->Ansicht();
    // Half the view is taken off after scaling, as it is in view units. With a zoom of 2, a view
    // 800 wide, an origin of 0 and a world X of 500, the offset is 1000 - 400 = 600.
    flaeche->SetOffset({Zoom() * (world.X - u.X) - breite / 2, Zoom() * (world.Y - u.Y) - hoehe / 2});
}

void DiagramSurface::ScrollIntoView(DiagramNode* node) {
    if (!node)
        throw ArgumentNullException(u"node");
    auto* flaeche = Flaeche();
    if (!flaeche || node->Surface() != this)
        return;
    const Point ursprung = flaeche->Ursprung();
    const Thickness rand = Padding();
    // Moves one axis as little as it can. With a zoom of 1, an offset of 0 and 400 in sight, a
    // span from 500 to 560 gives 160. One from 500 to 1000 doesn't fit, so the smaller value, 500,
    // wins and its beginning shows.
    auto ziel = [this](double offset, double anfang, double ende, double sicht) {
        const double nah = anfang * Zoom(), fern = ende * Zoom();
        return offset > nah ? nah : fern > offset + sicht ? std::min(nah, fern - sicht) : offset;
    };
    const Rect r = node->WorldRect();
    const Point offset = flaeche->Offset();
    const auto [breite, hoehe] = flaeche->Ansicht();
    // The padding is added before scaling, so the margin around the node grows with the zoom.
    flaeche->SetOffset(
        {ziel(offset.X, r.X - rand.Left - ursprung.X, r.Right() + rand.Right - ursprung.X, breite),
         ziel(offset.Y, r.Y - rand.Top - ursprung.Y, r.Bottom() + rand.Bottom - ursprung.Y, hoehe)});
}

// The selection ----------------------------------------------------------------------------------------

void DiagramSurface::Setze(Knotenliste knoten, Kantenliste kanten) {
    // The comparison heeds the order, so the same nodes in another order count as a change.
    if (knoten == knoten_ && kanten == kanten_)
        return;
    SignalArgs::Bereich bereich;
    // Both lists are replaced before any mark changes, so whoever reacts to IsSelected already
    // reads the new selection.
    const Knotenliste alteKnoten = std::exchange(knoten_, std::move(knoten));
    const Kantenliste alteKanten = std::exchange(kanten_, std::move(kanten));
    const std::unordered_set<const DiagramNode*> gewaehlte = [&] {
        std::unordered_set<const DiagramNode*> menge;
        for (const auto& k : knoten_)
            menge.insert(k.get());
        return menge;
    }();
    // Nodes in both lists aren't unmarked in between, which would signal changes that don't last.
    for (const auto& k : alteKnoten)
        if (!gewaehlte.contains(k.get()))
            k->SetIsSelected(false);
    // Walks a copy, because a reaction to IsSelected may change knoten_ during the loop.
    for (const auto& k : Knotenliste(knoten_))
        k->SetIsSelected(true);
    // Edges have a plain flag that signals nothing, so all old ones can be cleared first and the
    // new ones marked after.
    for (const auto& k : alteKanten)
        k->gewaehlt_ = false;
    for (const auto& k : kanten_)
        k->gewaehlt_ = true;
    AuswahlGeaendert();
}

void DiagramSurface::AuswahlGeaendert() {
    if (auto* flaeche = Flaeche())
        flaeche->ZeichneKanten();
    SelectionChanged(*this);
}

// Keeps the order of the list and appends the rest. The set spares a search through the list for
// each node and also drops repeats within neue.
void DiagramSurface::FuegeFehlende(Knotenliste& liste, const Knotenliste& neue) {
    std::unordered_set<const DiagramNode*> schon;
    for (const auto& k : liste)
        schon.insert(k.get());
    for (const auto& k : neue)
        if (schon.insert(k.get()).second)
            liste.push_back(k);
}

void DiagramSurface::SelectNodes(const std::vector<Ref<DiagramNode>>& nodes, bool add) {
    Knotenliste neue = add ? knoten_ : Knotenliste(), eigene = nodes;
    // Nulls and nodes of other diagrams are passed over without an error.
    std::erase_if(eigene, [this](const auto& k) { return !k || k->Surface() != this; });
    FuegeFehlende(neue, eigene);
    Setze(std::move(neue), add ? kanten_ : Kantenliste());
}

void DiagramSurface::SelectAll() { Setze({Nodes.begin(), Nodes.end()}, {Edges.begin(), Edges.end()}); }

void DiagramSurface::AusAuswahl(DiagramNode& knoten) {
    SignalArgs::Bereich bereich;
    // After Clear has emptied the selection through Setze, this returns at once for each node, so
    // SelectionChanged isn't raised again. The erase drops a reference; the caller must hold its
    // own.
    if (!knoten.IsSelected() || !std::erase(knoten_, &knoten))
        return;
    knoten.SetIsSelected(false);
    AuswahlGeaendert();
}
void DiagramSurface::AusAuswahl(DiagramEdge& kante) {
    SignalArgs::Bereich bereich;
    if (!kante.IstGewaehlt() || !std::erase(kanten_, &kante))
        return;
    kante.gewaehlt_ = false;
    AuswahlGeaendert();
}

// Sources -----------------------------------------------------------------------------------------

void DiagramSurface::HoereAuf(IEnumerable* alt, IEnumerable* neu) {
    if (alt)
        alt->CollectionChanged -= {this, &DiagramSurface::QuelleMeldet};
    if (neu)
        neu->CollectionChanged += {this, &DiagramSurface::QuelleMeldet};
}

void DiagramSurface::KnotenquelleGeaendert(IEnumerable* alt, IEnumerable* neu) {
    HoereAuf(alt, neu);
    // A first source replaces the nodes put in by hand. Between two sources nothing is cleared, so
    // nodes of elements found in both can stay. erzeugt_ is needed because the list is already
    // read-only here.
    if (!alt)
        Solange(erzeugt_, [&] { Nodes.Clear(); });
    GleicheKnotenAb();
}

void DiagramSurface::KantenquelleGeaendert(IEnumerable* alt, IEnumerable* neu) {
    HoereAuf(alt, neu);
    if (!alt)
        Solange(erzeugt_, [&] { Edges.Clear(); });
    GleicheKantenAb();
}

void DiagramSurface::QuelleMeldet(IEnumerable& quelle, const NotifyCollectionChangedEventArgs& e) {
    if (&quelle != NodesSource())
        return GleicheKantenAb();
    // Only additions that fit take the short way. With 99,990 nodes, 20 new elements would pass
    // the limit of 100,000, so everything is matched anew and reading stops at the limit.
    if (!e.Passt() || e.Action != NotifyCollectionChangedAction::Add ||
        ausKnotenquelle_.size() + e.NewItems.size() > DiagramNodeCollection::Hoechstens)
        return GleicheKnotenAb();
    Solange(erzeugt_, [&] {
        for (const Ref<Objekt>& element : e.NewItems)
            if (element && !ausKnotenquelle_.contains(element.get()))
                Nodes.Add(ausKnotenquelle_[element.get()] = KnotenFuer(element));
    });
    // Elements of the edge source whose ends were missing may find them now.
    GleicheKantenAb();
}

namespace {

// Leaves out nulls and repeats, because the pointer to an element is the key to its node or edge.
// Reading ends once the limit is reached.
std::vector<Ref<Objekt>> Lies(const IEnumerable* quelle, size_t hoechstens) {
    std::vector<Ref<Objekt>> alle;
    std::unordered_set<const Objekt*> schon;
    if (quelle)
        quelle->Durchlaufe([&](const Ref<Objekt>& element) {
            if (element && schon.insert(element.get()).second)
                alle.push_back(element);
            return alle.size() < hoechstens;
        });
    return alle;
}

} // namespace

Ref<DiagramNode> DiagramSurface::KnotenFuer(const Ref<Objekt>& element) const {
    auto knoten = Neu<DiagramNode>();
    knoten->SetDataContext(element);
    knoten->SetContentTemplate(NodeTemplate());
    knoten->SetContent(element);
    // Without a function for places, the node starts at (0, 0).
    const Point wo = ort_ ? ort_(element) : Point();
    knoten->SetX(wo.X);
    knoten->SetY(wo.Y);
    return knoten;
}

// Matches the nodes to the source and keeps those whose element is still there, with their place
// and selection. If A, B, C becomes B, C, D, then B and C keep their nodes, that of A goes and D
// gets a new one at the end of the list. Whatever is left in `alte` has lost its element.
void DiagramSurface::GleicheKnotenAb() {
    auto alte = std::exchange(ausKnotenquelle_, {});
    Solange(erzeugt_, [&] {
        const auto elemente = Lies(NodesSource(), DiagramNodeCollection::Hoechstens);
        std::vector<Ref<DiagramNode>> neue;
        for (const Ref<Objekt>& element : elemente) {
            const auto ort = alte.find(element.get());
            Ref<DiagramNode> knoten = ort == alte.end() ? nullptr : ort->second;
            if (knoten)
                alte.erase(ort);
            else
                neue.push_back(knoten = KnotenFuer(element));
            ausKnotenquelle_[element.get()] = knoten;
        }
        // The old ones leave first, so that a full collection has room for the new ones.
        for (const auto& [element, knoten] : alte)
            Nodes.Remove(knoten.get());
        for (const auto& knoten : neue)
            Nodes.Add(knoten);
    });
    GleicheKantenAb();
}

void DiagramSurface::GleicheKantenAb() {
    // Edges put in by hand stay untouched while no source is or was in use.
    if (!EdgesSource() && ausKantenquelle_.empty())
        return;
    auto alte = std::exchange(ausKantenquelle_, {});
    Solange(erzeugt_, [&] {
        // Without both functions no ends can be found, so nothing is read and the edges made
        // earlier are removed.
        const bool kann = quelle_ && ziel_;
        // The function answers the element of a node, not the node. Nodes put in by hand have no
        // entry in the map and can't be found this way.
        auto knotenZu = [&](const Elementfrage& frage, const Ref<Objekt>& element) -> Ref<DiagramNode> {
            const auto ort = ausKnotenquelle_.find(frage(element).get());
            return ort == ausKnotenquelle_.end() ? nullptr : ort->second;
        };
        for (const auto& element : Lies(kann ? EdgesSource() : nullptr, DiagramEdgeCollection::Hoechstens)) {
            const Ref<DiagramNode> von = knotenZu(quelle_, element), nach = knotenZu(ziel_, element);
            // An edge made earlier for this element stays in `alte` and is removed below. The
            // element gets another chance at the next match.
            if (!von || !nach)
                continue;
            const auto ort = alte.find(element.get());
            Ref<DiagramEdge> kante = ort == alte.end() ? nullptr : ort->second;
            if (kante && (kante->Source() != von || kante->Target() != nach))
                kante = nullptr; // it goes with the old ones
            else if (kante)
                alte.erase(ort);
            const bool neu = !kante;
            if (neu) {
                kante = Neu<DiagramEdge>();
                kante->SetSource(von);
                kante->SetTarget(nach);
            }
            // Set on kept edges as well, so they follow a changed label. On a new edge it comes
            // before Add, which then builds the label element.
            kante->SetLabel(beschriftung_ ? beschriftung_(element) : nullptr);
            if (neu)
                Edges.Add(kante);
            ausKantenquelle_[element.get()] = kante;
        }
        for (const auto& [element, kante] : alte)
            Edges.Remove(kante.get());
    });
}

void DiagramSurface::VorlageDerKnoten() {
    // Nodes put in by hand aren't in this map and keep their own template.
    for (const auto& [element, knoten] : ausKnotenquelle_)
        knoten->SetContentTemplate(NodeTemplate());
}

void DiagramSurface::SetNodePosition(std::function<Point(const Ref<Objekt>&)> ort) {
    ort_ = std::move(ort);
    GleicheKnotenAb();
}

// Stores all three before matching once, as an edge needs both ends. An empty `beschriftung` gives
// edges without labels.
void DiagramSurface::SetEdgeItems(Elementfrage quelle, Elementfrage ziel, Elementfrage beschriftung) {
    quelle_ = std::move(quelle);
    ziel_ = std::move(ziel);
    beschriftung_ = std::move(beschriftung);
    GleicheKantenAb();
}

} // namespace Tervan::UI::Controls
