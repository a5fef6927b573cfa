#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/controls/diagramm/DiagrammFlaeche.h"
#include "ui/controls/diagramm/Kantenweg.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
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
}

// What is under the pointer
// -----------------------------------------------------------------------------------

DiagramNode* DiagramSurface::KnotenBei(const Eingabe::PointerEventArgs& e) const {
    for (Visual* v = Als<Visual>(e.Source); v && v != this; v = v->VisualParent())
        if (auto* knoten = Als<DiagramNode>(v); knoten && knoten->Surface() == this)
            return knoten;
    const auto* flaeche = Flaeche();
    if (!flaeche->IstFern())
        return nullptr;
    const Point welt = flaeche->FlaecheZuWelt(e.PositionIn(*flaeche)); // there are only boxes
    for (size_t i = Nodes.Count(); i-- > 0;)
        if (Nodes[i].WorldRect().Contains(welt))
            return &Nodes[i];
    return nullptr;
}

DiagramEdge* DiagramSurface::KanteBei(Point welt) const {
    for (size_t i = Edges.Count(); i-- > 0;)
        if (Kantenweg::Abstand(Weg(Edges[i]), welt) <= 4 / Zoom() + Edges[i].Thickness() / 2)
            return &Edges[i];
    return nullptr;
}

// Presses
// -----------------------------------------------------------------------------------------------------

bool DiagramSurface::Beginne(Modus modus, Eingabe::PointerEventArgs& e) {
    const auto* flaeche = Flaeche();
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (modus_ != Modus::Keiner || !eingabe->Fange(*this, e.ZeigerId))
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
    if (zeiger_ != e.ZeigerId || !flaeche) {
        if (flaeche && modus_ == Modus::Keiner)
            ZeigeHilfe(e);
        return;
    }
    e.Handled = true;
    const Point weg = e.Position - anfang_;
    if (modus_ == Modus::Ansicht)
        return flaeche->SetOffset(anfangsOffset_ - weg);
    bewegt_ |= std::abs(weg.X) + std::abs(weg.Y) >= 3;
    if (!bewegt_)
        return;
    const Point ort = e.PositionIn(*flaeche);
    modus_ == Modus::Rahmen ? SpanneRahmen(ort) : ZieheKnoten(flaeche->FlaecheZuWelt(ort));
}

void DiagramSurface::SpanneRahmen(Point ort) {
    auto* flaeche = Flaeche();
    auto zwischen = [](Point a, Point b) {
        return Rect{std::min(a.X, b.X), std::min(a.Y, b.Y), std::abs(a.X - b.X), std::abs(a.Y - b.Y)};
    };
    const Rect band = zwischen(anfangWelt_, flaeche->FlaecheZuWelt(ort));
    Knotenliste neue = dazu_ ? vorherKnoten_ : Knotenliste();
    for (const auto& knoten : Nodes) {
        const Rect r = knoten->WorldRect();
        const bool ganz =
            r.X >= band.X && r.Y >= band.Y && r.Right() <= band.Right() && r.Bottom() <= band.Bottom();
        if (ganz && (!dazu_ || std::ranges::find(vorherKnoten_, knoten) == vorherKnoten_.end()))
            neue.push_back(knoten);
    }
    Setze(std::move(neue), dazu_ ? vorherKanten_ : Kantenliste());
    flaeche->ZeigeRahmen(zwischen(flaeche->WeltZuFlaeche(anfangWelt_), ort));
}

/// The node under the pointer snaps; the others keep their distance to it.
void DiagramSurface::ZieheKnoten(Point welt) {
    Point weg = welt - anfangWelt_;
    if (const double weite = GridSize(); weite > 0 && !vorherOrte_.empty()) {
        const Point ort = vorherOrte_.back();
        weg = {std::round((ort.X + weg.X) / weite) * weite - ort.X,
               std::round((ort.Y + weg.Y) / weite) * weite - ort.Y};
    }
    for (size_t i = 0; i < vorherOrte_.size(); i++) {
        vorherKnoten_[i]->SetX(vorherOrte_[i].X + weg.X);
        vorherKnoten_[i]->SetY(vorherOrte_[i].Y + weg.Y);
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
    if (const auto zeiger = std::exchange(zeiger_, std::nullopt))
        if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
            eingabe->GibFrei(*this, *zeiger);
    const Modus modus = std::exchange(modus_, Modus::Keiner);
    if (auto* flaeche = Flaeche())
        flaeche->ZeigeRahmen(std::nullopt);
    if (modus != Modus::Knoten)
        return;
    const Knotenliste gezogene = std::exchange(vorherKnoten_, {});
    Point weg;
    for (size_t i = 0; i < gezogene.size(); i++) {
        if (abgebrochen) {
            gezogene[i]->SetX(vorherOrte_[i].X);
            gezogene[i]->SetY(vorherOrte_[i].Y);
        }
        weg = Point{gezogene[i]->X(), gezogene[i]->Y()} - vorherOrte_[i];
    }
    KnotenGeaendert();
    if (weg != Point())
        NodesMoved(*this, {gezogene, weg});
}

/// The tip is that of the edge under the pointer.
void DiagramSurface::ZeigeHilfe(const Eingabe::PointerEventArgs& e) {
    auto* flaeche = Flaeche();
    const auto hat = [](const auto& kante) { return kante->ToolTip() != nullptr; };
    if (std::ranges::none_of(Edges, hat))
        return;
    const auto* kante = KnotenBei(e) ? nullptr : KanteBei(flaeche->FlaecheZuWelt(e.PositionIn(*flaeche)));
    ToolTipService::SetToolTip(*flaeche, kante ? Ref<Objekt>(kante->ToolTip()) : nullptr);
}

// Wheel and keys
// ----------------------------------------------------------------------------------------------

void DiagramSurface::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    if (!Hat(e.Modifikatoren, ModifierKeys::Control) || e.RadY == 0)
        return;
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

void DiagramSurface::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren == ModifierKeys::Control) {
        e.Handled = e.Key == Key::A ? (SelectAll(), true) : Zoomtaste(e.Key);
        return;
    }
    if (e.Modifikatoren != ModifierKeys::None)
        return;
    switch (e.Key) {
    case Key::Space:
        leertaste_ = e.Handled = true;
        return;
    case Key::Escape:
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
