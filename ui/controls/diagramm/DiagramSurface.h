#pragma once

#include "ui/controls/diagramm/DiagramSammlungen.h"
#include "ui/core/daten/IList.h"
#include "ui/core/eingabe/EingabeEreignis.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"

#include <functional>
#include <unordered_map>

namespace Tervan::UI::Controls {

class DiagrammFlaeche;

struct DiagramNodesMovedEventArgs {
    /// Those that the user has dragged.
    const std::vector<Ref<DiagramNode>> Nodes;
    const Point Delta;
};

/// Nodes and edges on a plane without end, which the user zooms and moves, and on which he selects and drags
/// nodes:
///
///     auto start = Neu<DiagramNode>(), ende = Neu<DiagramNode>();
///     ende->SetX(200);
///     diagramm->Nodes.Add(start);
///     diagramm->Nodes.Add(ende);
///     auto kante = Neu<DiagramEdge>();
///     kante->SetSource(start);
///     kante->SetTarget(ende);
///     diagramm->Edges.Add(kante);
class DiagramSurface : public Control, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(DiagramSurface, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Nodes)
    TERVAN_STANDARDEREIGNIS(SelectionChanged)
    TERVAN_ABLAGE(u"Height=\"240\"")

public:
    ~DiagramSurface() override;

    DiagramNodeCollection Nodes{*this};
    DiagramEdgeCollection Edges{*this};

    // Data that nodes and edges are made of ------------------------------------------------------------

    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, NodesSource)
    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, EdgesSource)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, NodeTemplate)
    using Elementfrage = std::function<Ref<Objekt>(const Ref<Objekt>&)>;
    /// Where the node of an item stands; without it, at the origin.
    void SetNodePosition(std::function<Point(const Ref<Objekt>&)> ort);
    /// The items of NodesSource that an item of EdgesSource joins, and its label, if there are any.
    void SetEdgeItems(Elementfrage quelle, Elementfrage ziel, Elementfrage beschriftung = nullptr);

    // What is seen -------------------------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(double, Zoom)
    static constexpr double KleinsterZoom = 0.1, GroessterZoom = 4;
    /// The point under `viewPoint` stays where it is.
    void ZoomAt(double zoom, Point viewPoint);
    Point ScrollOffset() const;
    void SetScrollOffset(Point offset);
    Rect VisibleWorldRect() const;
    Point ViewToWorld(Point viewPoint) const;
    void CenterOn(Point world);
    void ScrollIntoView(DiagramNode* node);
    Ereignis<DiagramSurface&> ViewChanged;
    /// The whole diagram in small, in a corner of the view, while there is more than the view shows.
    TERVAN_EIGENSCHAFT(bool, IsOverviewVisible)

    // What is selected ---------------------------------------------------------------------------------

    /// In the order of their selection; the keys go on from the last one.
    const std::vector<Ref<DiagramNode>>& SelectedNodes() const { return knoten_; }
    const std::vector<Ref<DiagramEdge>>& SelectedEdges() const { return kanten_; }
    void SelectNodes(const std::vector<Ref<DiagramNode>>& nodes, bool add);
    void SelectAll();
    void ClearSelection() { Setze({}, {}); }
    void AusAuswahl(DiagramNode& knoten);
    void AusAuswahl(DiagramEdge& kante);
    Ereignis<DiagramSurface&> SelectionChanged;

    // What the user may do -----------------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(bool, CanMoveNodes)
    /// Dragged nodes snap to multiples of it; 0 for none.
    TERVAN_EIGENSCHAFT(double, GridSize)
    /// Raised when a drag has ended.
    Ereignis<DiagramSurface&, const DiagramNodesMovedEventArgs&> NodesMoved;

    // For the drawing area -----------------------------------------------------------------------------

    /// Around all nodes.
    const Rect& Ausdehnung() const;
    /// The line of an edge, or an empty one. It holds until the next call.
    const std::vector<Point>& Weg(const DiagramEdge& kante) const;
    bool ZiehtKnoten() const { return modus_ == Modus::Knoten; }
    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class DiagramNode;
    friend class DiagramNodeCollection;
    friend class DiagramEdge;
    friend class DiagramEdgeCollection;
    friend class DiagrammFlaeche;
    static void RichteKlasseEin();

    using Knotenliste = std::vector<Ref<DiagramNode>>;
    using Kantenliste = std::vector<Ref<DiagramEdge>>;
    DiagrammFlaeche* Flaeche() const;
    void Setze(Knotenliste knoten, Kantenliste kanten);
    void AuswahlGeaendert();
    static void FuegeFehlende(Knotenliste& liste, const Knotenliste& neue);
    void ZoomGeaendert();
    void UebersichtGeaendert();
    void KnotenDazu(DiagramNode& knoten);
    void KnotenWeg(DiagramNode& knoten);
    void KnotenGeaendert();
    void KanteGeaendert(DiagramEdge& kante);
    void KanteWeg(DiagramEdge& kante);
    void ZaehleParallele() const;
    const std::vector<Rect>& Hindernisse(const DiagramEdge& kante, const Rect& von, const Rect& nach) const;

    // Sources
    void HoereAuf(IEnumerable* alt, IEnumerable* neu);
    void KnotenquelleGeaendert(IEnumerable* alt, IEnumerable* neu);
    void KantenquelleGeaendert(IEnumerable* alt, IEnumerable* neu);
    void QuelleMeldet(IEnumerable& quelle, const NotifyCollectionChangedEventArgs&);
    Ref<DiagramNode> KnotenFuer(const Ref<Objekt>& element) const;
    void GleicheKnotenAb();
    void GleicheKantenAb();
    void VorlageDerKnoten();

    // Input
    enum class Modus : uint8_t { Keiner, Ansicht, Knoten, Rahmen };
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void BeimRad(Eingabe::PointerWheelEventArgs& e);
    bool SchreibtJemand() const;
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void TasteLos(Eingabe::KeyEventArgs& e);
    bool Beginne(Modus modus, Eingabe::PointerEventArgs& e);
    void Beende(bool abgebrochen);
    void Folge();
    Point Randzug() const;
    void Wandere(Point weg);
    void ZeigeAb(Point ecke);
    void SpanneRahmen(Point ort);
    void ZieheKnoten(Point ort);
    void DrueckeKnoten(DiagramNode& knoten, bool strg, Eingabe::PointerEventArgs& e);
    DiagramNode* KnotenBei(const Eingabe::PointerEventArgs& e) const;
    DiagramEdge* KanteBei(Point welt) const;
    void ZeigeHilfe(const Eingabe::PointerEventArgs& e);
    bool GeheZumNachbarn(Point richtung);
    bool Zoomtaste(Eingabe::Key taste);

    Knotenliste knoten_; // selected
    Kantenliste kanten_;

    mutable Rect ausdehnung_;
    mutable bool ausdehnungGilt_ = false;
    std::optional<Rect> gehalten_; // a drag shall not shift the plane under the pointer
    mutable bool paralleleGezaehlt_ = false;
    mutable std::vector<Point> weg_;
    mutable std::vector<Rect> hindernisse_;
    mutable std::unordered_map<const DiagramEdge*, std::vector<Point>> umwege_; // as long as nothing changes

    std::function<Point(const Ref<Objekt>&)> ort_;
    Elementfrage quelle_, ziel_, beschriftung_;
    std::unordered_map<Objekt*, Ref<DiagramNode>> ausKnotenquelle_;
    std::unordered_map<Objekt*, Ref<DiagramEdge>> ausKantenquelle_;
    bool erzeugt_ = false; // the surface itself changes its collections

    Modus modus_ = Modus::Keiner;
    std::optional<uint32_t> zeiger_; // the captured one, and the button that it holds
    Eingabe::ZeigerTasten taste_{};
    Point anfang_, anfangsOffset_, anfangWelt_;
    Point zeigerort_;                  // in the window
    std::optional<int64_t> wandertAb_; // the last frame in which the plane moved along
    bool dazu_ = false, bewegt_ = false, leertaste_ = false;
    Knotenliste vorherKnoten_; // as the drag found them
    Kantenliste vorherKanten_;
    std::vector<Point> vorherOrte_;
};

} // namespace Tervan::UI::Controls
