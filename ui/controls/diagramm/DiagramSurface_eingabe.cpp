/*
 * Turns pointer, wheel and key events into selecting, dragging, panning and zooming. A press
 * chooses a mode, and Beginne captures the pointer and records the state at the start; later moves
 * are reckoned from that record, not from the move before. Release, loss of the capture and Escape
 * all end in Beende. While a band or nodes are dragged near the edge of the view, Takt moves the
 * plane and calls Folge again, so that the drag goes on under a resting pointer. Handlers may run
 * in the middle of a drag, so modus_ is asked again after calls that can reach them.
 */
#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/controls/diagramm/DiagrammFlaeche.h"
#include "ui/controls/diagramm/Kantenweg.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"

/// What the user does on a diagram.
namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

void DiagramSurface::RichteKlasseEin() {
    PaddingProperty.OverrideMetadata(Klasse(), Thickness{20, 20, 20, 20});
    BorderThicknessProperty.OverrideMetadata(Klasse(), Thickness{1, 1, 1, 1});
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DiagramSurface::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &DiagramSurface::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &DiagramSurface::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &DiagramSurface::FangVerloren);
    PreviewPointerWheelChangedEvent.RegisterClassHandler(Klasse(), &DiagramSurface::BeimRad);
    KeyDownEvent.RegisterClassHandler(Klasse(), &DiagramSurface::BeiTaste);
    KeyUpEvent.RegisterClassHandler(Klasse(), &DiagramSurface::TasteLos);
    LostFocusEvent.RegisterClassHandler( // then nobody tells of the key any more
        Klasse(), [](DiagramSurface& flaeche, RoutedEventArgs&) { flaeche.leertaste_ = false; }, true);
}

// What is under the pointer ----------------------------------------------------------------------------

DiagramNode* DiagramSurface::KnotenBei(const Eingabe::PointerEventArgs& e) const {
    // The node may belong to another diagram nested in this one; then the walk goes on upwards to
    // a node of this surface.
    for (auto& knoten : Aufwaerts<DiagramNode>(e.Source, this))
        if (knoten.Surface() == this)
            return &knoten;
    const auto* flaeche = Flaeche();
    if (!flaeche->IstFern())
        return nullptr;
    const Point welt = flaeche->FlaecheZuWelt(e.PositionIn(*flaeche)); // there are only boxes
    // Backwards, so that of overlapping nodes the one added later is found.
    for (size_t i = Nodes.Count(); i-- > 0;)
        if (Nodes[i].WorldRect().Contains(welt))
            return &Nodes[i];
    return nullptr;
}

DiagramEdge* DiagramSurface::KanteBei(Point welt) const {
    // The reach is 4 units of the view at any zoom: at zoom 0.5 that is 8 in the world, and an
    // edge of thickness 2 adds 1 more.
    for (size_t i = Edges.Count(); i-- > 0;)
        if (Kantenweg::Abstand(Weg(Edges[i]), welt) <= 4 / Zoom() + Edges[i].Thickness() / 2)
            return &Edges[i];
    return nullptr;
}

// Presses ----------------------------------------------------------------------------------------------

bool DiagramSurface::Beginne(Modus modus, Eingabe::PointerEventArgs& e) {
    const auto* flaeche = Flaeche();
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this); // none when a handler has removed the surface
    // A second button during a drag fails here before anything is recorded, so the running drag
    // keeps its state.
    if (modus_ != Modus::Keiner || !flaeche || !eingabe || !eingabe->Fange(*this, e.ZeigerId))
        return false;
    zeiger_ = e.ZeigerId;
    taste_ = e.GeaenderteTaste;
    anfang_ = e.Position;
    anfangsOffset_ = flaeche->Offset();
    anfangWelt_ = flaeche->FlaecheZuWelt(e.PositionIn(*flaeche));
    bewegt_ = false;
    vorherKnoten_ = knoten_;
    vorherKanten_ = kanten_;
    if (modus == Modus::Knoten) {
        gehalten_ = Ausdehnung(); // the plane stays under the pointer
        vorherOrte_.clear();
        // Runs parallel to vorherKnoten_: the same index means the same node.
        for (const auto& knoten : knoten_)
            vorherOrte_.push_back({knoten->X(), knoten->Y()});
    }
    modus_ = modus;
    return true;
}

void DiagramSurface::Gedrueckt(Eingabe::PointerEventArgs& e) {
    auto* flaeche = Flaeche();
    const bool links = e.GeaenderteTaste == ZeigerTasten::Links;
    if (!flaeche || (!links && e.GeaenderteTaste != ZeigerTasten::Mitte))
        return;
    // Comes before focus and selection, so that panning leaves both as they are.
    if (!links || leertaste_) {
        e.Handled = Beginne(Modus::Ansicht, e);
        return;
    }
    Focus();
    const bool strg = Hat(e.Modifikatoren, ModifierKeys::Control);
    if (auto* knoten = KnotenBei(e)) {
        DrueckeKnoten(*knoten, strg, e);
        e.Handled = true;
        return;
    }
    if (auto* kante = KanteBei(flaeche->FlaecheZuWelt(e.PositionIn(*flaeche)))) {
        Kantenliste kanten = strg ? kanten_ : Kantenliste();
        // With Control the edge is toggled: erase returns 0 if it was not selected, and only then
        // is it added.
        if (!strg || !std::erase(kanten, kante))
            kanten.push_back(kante);
        Setze(strg ? knoten_ : Knotenliste(), std::move(kanten));
        e.Handled = true;
        return;
    }
    if (!strg)
        ClearSelection();
    dazu_ = strg;
    e.Handled = Beginne(Modus::Rahmen, e);
}

// The pressed node ends up last in the selection, and ZieheKnoten relies on that for snapping.
// With A, B, C selected, a press on A gives B, C, A and drags all three; a press on an unselected
// D gives D alone. Control only toggles the node and starts no drag. Setze must come before
// Beginne, which copies the selection as the set to be dragged.
void DiagramSurface::DrueckeKnoten(DiagramNode& knoten, bool strg, Eingabe::PointerEventArgs& e) {
    Knotenliste neue = knoten_;
    const bool war = std::erase(neue, &knoten) > 0;
    if (strg) {
        if (!war)
            neue.push_back(&knoten);
        return Setze(std::move(neue), {});
    }
    if (!war || !CanMoveNodes())
        neue.clear();
    neue.push_back(&knoten);
    Setze(std::move(neue), war && CanMoveNodes() ? kanten_ : Kantenliste());
    if (CanMoveNodes())
        Beginne(Modus::Knoten, e);
}

void DiagramSurface::Bewegt(Eingabe::PointerEventArgs& e) {
    auto* flaeche = Flaeche();
    // During a drag other pointers are ignored; with no drag, a move only looks for a tip.
    if (zeiger_ != e.ZeigerId || !flaeche) {
        if (flaeche && modus_ == Modus::Keiner)
            ZeigeHilfe(e);
        return;
    }
    e.Handled = true;
    const Point weg = e.Position - anfang_;
    if (modus_ == Modus::Ansicht)
        return flaeche->SetOffset(anfangsOffset_ - weg);
    // A press that trembles is no drag: (1, 1) is too little, (2, 1) is enough. Once set, it stays
    // set, so the pointer may come back to where it began.
    bewegt_ |= std::abs(weg.X) + std::abs(weg.Y) >= 3;
    if (!bewegt_)
        return;
    zeigerort_ = e.Position;
    Folge();
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this); eingabe && Randzug() != Point())
        eingabe->MeldeAnimation(*this);
}

/// The band, or the nodes, come to the pointer, but not out of the view.
void DiagramSurface::Folge() {
    const auto* flaeche = Flaeche();
    if (!flaeche)
        return;
    const auto [breite, hoehe] = flaeche->Ansicht();
    // Kept in window coordinates and converted afresh, because the same place lies over another
    // point of the world once Takt has moved the plane.
    Point ort = Eingabe::VomFensterIn(*flaeche, zeigerort_);
    ort = {Begrenze(ort.X, 0.0, breite), Begrenze(ort.Y, 0.0, hoehe)};
    if (modus_ == Modus::Rahmen)
        SpanneRahmen(ort);
    else if (ZiehtKnoten()) // a handler may have ended the drag
        ZieheKnoten(flaeche->FlaecheZuWelt(ort));
}

/// Near the edge of the view, and beyond, the plane moves along: how far in a second.
Point DiagramSurface::Randzug() const {
    constexpr double saum = 16, weiteste = 60, tempo = 12;
    auto zug = [&](double ort, double laenge) {
        // In a view 400 long nothing happens between 16 and 384. At 6 the result is -10 * 12 =
        // -120 a second, at 390 it is 6 * 12 = 72, and far outside it stops at 720.
        const double drueber = ort < saum ? ort - saum : std::max(ort - (laenge - saum), 0.0);
        return std::clamp(drueber, -weiteste, weiteste) * tempo;
    };
    const auto* flaeche = Flaeche();
    if (!flaeche || !bewegt_ || (modus_ != Modus::Rahmen && modus_ != Modus::Knoten))
        return {};
    const Point ort = Eingabe::VomFensterIn(*flaeche, zeigerort_);
    return {zug(ort.X, flaeche->Ansicht().Width), zug(ort.Y, flaeche->Ansicht().Height)};
}

bool DiagramSurface::Takt(int64_t zeit) {
    constexpr int64_t laengstes = 100; // a frame that took longer shall not jump
    const Point zug = Randzug();
    // In the first frame there is no earlier time, so seit equals zeit and nothing moves yet; the
    // return below still gives true, and the next frame has a span to reckon with.
    const int64_t seit = std::exchange(wandertAb_, zeit).value_or(zeit);
    const Rect vorher = VisibleWorldRect();
    if (zug != Point() && zeit > seit) {
        const double dauer = double(std::min(zeit - seit, laengstes)) / 1000;
        Wandere({zug.X * dauer, zug.Y * dauer});
        Folge();
    }
    // Ends once the pointer has left the edge or the view could not move any further. The reset
    // keeps the pause from counting as elapsed time when it starts again.
    if (zug != Point() && (zeit == seit || VisibleWorldRect() != vorher))
        return true;
    wandertAb_.reset();
    return false;
}

/// Dragged nodes may go where there is nothing yet.
void DiagramSurface::Wandere(Point weg) {
    auto* flaeche = Flaeche();
    // The way comes in units of the view: 72 at zoom 0.5 are 144 in the world.
    Rect sicht = flaeche->SichtbareWelt();
    sicht.X += weg.X / Zoom();
    sicht.Y += weg.Y / Zoom();
    if (ZiehtKnoten()) {
        const Thickness rand = Padding();
        // Only the side towards which the plane moves may grow, and it never shrinks. With an
        // extent from 0 to 500 and a view that now needs 520 on the right, the length becomes 520
        // and the start stays 0.
        auto dehne = [](double& anfang, double& laenge, double weg, double von, double bis) {
            const double ende = weg > 0 ? std::max(anfang + laenge, bis) : anfang + laenge;
            anfang = weg < 0 ? std::min(anfang, von) : anfang;
            laenge = ende - anfang;
        };
        dehne(ausdehnung_.X, ausdehnung_.Width, weg.X, sicht.X + rand.Left, sicht.Right() - rand.Right);
        dehne(ausdehnung_.Y, ausdehnung_.Height, weg.Y, sicht.Y + rand.Top, sicht.Bottom() - rand.Bottom);
        gehalten_ = ausdehnung_;
        flaeche->InvalidateMeasure();
    }
    ZeigeAb({sicht.X, sicht.Y});
}

void DiagramSurface::ZeigeAb(Point ecke) {
    if (auto* flaeche = Flaeche()) {
        // The offset counts from the origin of the plane, in units of the view: corner 150, origin
        // 50 and zoom 2 give 200. So Wandere has to widen the extent before it calls this.
        const Point weg = ecke - flaeche->Ursprung();
        flaeche->SetOffset({weg.X * Zoom(), weg.Y * Zoom()});
    }
}

void DiagramSurface::SpanneRahmen(Point ort) {
    auto* flaeche = Flaeche();
    auto zwischen = [](Point a, Point b) {
        return Rect{std::min(a.X, b.X), std::min(a.Y, b.Y), std::abs(a.X - b.X), std::abs(a.Y - b.Y)};
    };
    // The first corner is fixed in the world, so the band grows when the plane moves beneath it.
    const Rect band = zwischen(anfangWelt_, flaeche->FlaecheZuWelt(ort));
    // Starts from the selection at the press each time, so that nodes which the band no longer
    // encloses drop out again.
    Knotenliste neue = dazu_ ? vorherKnoten_ : Knotenliste(), innen;
    for (const auto& knoten : Nodes) {
        const Rect r = knoten->WorldRect();
        if (r.X >= band.X && r.Y >= band.Y && r.Right() <= band.Right() && r.Bottom() <= band.Bottom())
            innen.push_back(knoten);
    }
    FuegeFehlende(neue, innen);
    Kantenliste kanten = dazu_ ? vorherKanten_ : Kantenliste();
    // The recorded lists may still hold what has been taken off the surface during the drag; that
    // must not be selected again.
    const auto entfernt = [this](const auto& teil) { return teil->Surface() != this; };
    std::erase_if(neue, entfernt);
    std::erase_if(kanten, entfernt);
    Setze(std::move(neue), std::move(kanten));
    if (modus_ == Modus::Rahmen)
        flaeche->ZeigeRahmen(zwischen(flaeche->WeltZuFlaeche(anfangWelt_), ort));
}

/// The node under the pointer snaps; the others keep their distance to it.
void DiagramSurface::ZieheKnoten(Point welt) {
    Point weg = welt - anfangWelt_;
    if (const double weite = GridSize(); weite > 0 && !vorherOrte_.empty()) {
        // The last one is the pressed node. With a grid of 10, a start at 13 and a pull of 9, it
        // goes to 20 and not 22, so all nodes move by 7.
        const Point ort = vorherOrte_.back();
        weg = {std::round((ort.X + weg.X) / weite) * weite - ort.X,
               std::round((ort.Y + weg.Y) / weite) * weite - ort.Y};
    }
    // Setting a position can reach a handler that ends the drag. Beende then empties vorherKnoten_
    // but not vorherOrte_, so the mode is checked before each access, and the node is held by a
    // Ref of its own.
    for (size_t i = 0; ZiehtKnoten() && i < vorherOrte_.size(); i++) {
        const Ref<DiagramNode> knoten = vorherKnoten_[i];
        knoten->SetX(vorherOrte_[i].X + weg.X);
        knoten->SetY(vorherOrte_[i].Y + weg.Y);
    }
}

void DiagramSurface::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (zeiger_ != e.ZeigerId || e.GeaenderteTaste != taste_)
        return;
    e.Handled = true;
    Beende(false);
}
void DiagramSurface::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_ == e.ZeigerId)
        Beende(false);
}

void DiagramSurface::Beende(bool abgebrochen) {
    // Emptied before the release, so that a FangVerloren arising from it finds no pointer and does
    // not end the drag twice.
    if (const auto zeiger = std::exchange(zeiger_, std::nullopt))
        if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
            eingabe->GibFrei(*this, *zeiger);
    const Rect sicht = VisibleWorldRect();
    const Modus modus = std::exchange(modus_, Modus::Keiner);
    if (auto* flaeche = Flaeche())
        flaeche->ZeigeRahmen(std::nullopt);
    // Band and panning have already taken effect with each move and stay so even after Escape;
    // only dragged nodes are put back.
    if (modus != Modus::Knoten)
        return;
    const Knotenliste gezogene = std::exchange(vorherKnoten_, {});
    Point weg;
    for (size_t i = 0; i < gezogene.size(); i++) {
        if (abgebrochen) {
            gezogene[i]->SetX(vorherOrte_[i].X);
            gezogene[i]->SetY(vorherOrte_[i].Y);
        }
        // All nodes move by the same way, so the last one's will do. After a cancel, or a press
        // without a drag, it is zero and NodesMoved is not raised.
        weg = Point{gezogene[i]->X(), gezogene[i]->Y()} - vorherOrte_[i];
    }
    KnotenGeaendert();
    ZeigeAb({sicht.X, sicht.Y}); // the plane may begin elsewhere now
    if (weg != Point())
        NodesMoved(*this, {gezogene, weg});
}

/// The tip is that of the edge under the pointer.
void DiagramSurface::ZeigeHilfe(const Eingabe::PointerEventArgs& e) {
    auto* flaeche = Flaeche();
    const auto hat = [](const auto& kante) { return kante->ToolTip() != nullptr; };
    // Spares the search along all edges at each move when no edge has a tip.
    if (std::ranges::none_of(Edges, hat))
        return;
    const auto* kante = KnotenBei(e) ? nullptr : KanteBei(flaeche->FlaecheZuWelt(e.PositionIn(*flaeche)));
    ToolTipService::SetToolTip(*flaeche, kante ? Ref<Objekt>(kante->ToolTip()) : nullptr);
}

// Wheel and keys ---------------------------------------------------------------------------------------

void DiagramSurface::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    if (!Hat(e.Modifikatoren, ModifierKeys::Control) || e.RadY == 0)
        return;
    // A power, so that steps up and down cancel out: 2 gives 1.21 times the zoom, -2 divides by
    // the same.
    ZoomAt(Zoom() * std::pow(1.1, e.RadY), e.PositionIn(*this));
    e.Handled = true;
}

bool DiagramSurface::Zoomtaste(Key taste) {
    double zoom = 1;
    switch (taste) {
    case Key::D0:
    case Key::NumPad0:
        break;
    case Key::Add:
    case Key::OemPlus:
        zoom = Zoom() * 1.1;
        break;
    case Key::Subtract:
    case Key::OemMinus:
        zoom = Zoom() / 1.1;
        break;
    default:
        return false;
    }
    ZoomAt(zoom, {ActualWidth() / 2, ActualHeight() / 2});
    return true;
}

/// A field inside a node has the focus.
bool DiagramSurface::SchreibtJemand() const {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    return eingabe && eingabe->Texteingabe().Aktiv;
}

void DiagramSurface::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren == ModifierKeys::Control) {
        e.Handled = e.Key == Key::A ? (SelectAll(), true) : Zoomtaste(e.Key);
        return;
    }
    if (e.Modifikatoren != ModifierKeys::None)
        return;
    switch (e.Key) {
    case Key::Space:
        // While someone is typing, the space belongs to the text and must not switch to panning.
        leertaste_ = e.Handled = !SchreibtJemand();
        return;
    case Key::Escape:
        // One press does one thing: it ends the drag, or else clears the selection. With neither,
        // the key stays unhandled.
        if (modus_ != Modus::Keiner) {
            Beende(true);
            e.Handled = true;
        } else if (!knoten_.empty() || !kanten_.empty()) {
            ClearSelection();
            e.Handled = true;
        }
        return;
    case Key::Left:
        e.Handled = GeheZumNachbarn({-1, 0});
        return;
    case Key::Right:
        e.Handled = GeheZumNachbarn({1, 0});
        return;
    case Key::Up:
        e.Handled = GeheZumNachbarn({0, -1});
        return;
    case Key::Down:
        e.Handled = GeheZumNachbarn({0, 1});
        return;
    default:
        return;
    }
}

void DiagramSurface::TasteLos(Eingabe::KeyEventArgs& e) {
    // Modifiers are not asked for, since one may have been pressed while the space was held.
    if (e.Key == Key::Space)
        leertaste_ = false;
}

bool DiagramSurface::GeheZumNachbarn(Point richtung) {
    auto mitte = [](const DiagramNode& k) {
        const Rect r = k.WorldRect();
        return Point{r.X + r.Width / 2, r.Y + r.Height / 2};
    };
    DiagramNode* naechster = nullptr;
    if (knoten_.empty()) {
        // With nothing selected, it begins at the topmost node, and at the leftmost of those
        // equally high.
        for (const auto& k : Nodes)
            if (!naechster || std::pair(k->Y(), k->X()) < std::pair(naechster->Y(), naechster->X()))
                naechster = k.get();
    } else {
        double kleinste = Unendlich;
        const DiagramNode& letzter = *knoten_.back();
        for (const auto& k : Nodes) {
            const Point v = mitte(*k) - mitte(letzter);
            const double entlang = v.X * richtung.X + v.Y * richtung.Y;
            const double quer = std::abs(v.X * richtung.Y - v.Y * richtung.X), weite = v.X * v.X + v.Y * v.Y;
            // Only centres less than 45 degrees off the direction count, and the nearest wins.
            // Going right, (100, 40) qualifies with 100 > 40, while (50, 60) is nearer but lies
            // more below than beside. Squared distances are enough for comparing.
            if (k != &letzter && entlang > quer && weite < kleinste) {
                kleinste = weite;
                naechster = k.get();
            }
        }
    }
    if (!naechster)
        return false;
    Setze({naechster}, {});
    ScrollIntoView(naechster);
    return true;
}

} // namespace Tervan::UI::Controls
