/*
 * Shows a part of the diagram's world, scrolled and zoomed, and keeps the offset within its
 * limits. Edges are painted on a plane that carries the zoom as a transform, and the nodes are
 * elements on a layer inside it; the rubber band and the overview lie beside the plane and keep
 * the scale of the screen. A new offset only asks for another arrange, which works out the visible
 * world, sets the transform, places the nodes that can be seen and has the plane painted again.
 * When zoomed far out, the node layer is hidden and the plane paints plain rectangles in its
 * place. Aufbau makes these children and has to run before the other methods use them.
 */
#include "ui/controls/diagramm/DiagrammFlaeche.h"

#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/controls/diagramm/Diagrammthema.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/Pen.h"
#include "ui/themes/Farben.h"

namespace Tervan::UI::Controls {

using namespace Media;
using Themes::Suche;

namespace {

// Shared borders count as touching: a rectangle that ends at 10 touches one that begins at 10.
// Rectangles without width or height can touch too.
bool Beruehren(const Rect& a, const Rect& b) {
    return a.X <= b.Right() && b.X <= a.Right() && a.Y <= b.Bottom() && b.Y <= a.Bottom();
}

/// Everything of one colour is one shape: thousands of lines cost little more than their pixels.
class Farbstapel {
public:
    // Finds the path for this brush and thickness or begins one. The reference points into the
    // vector, and a later call that adds an entry may move it, so use it up before asking the same
    // stack again.
    PathBuilder& Zu(const Ref<Brush>& pinsel, double dicke = 0) {
        for (auto& [p, d, pfad] : teile_)
            if (p == pinsel && d == dicke)
                return pfad;
        return std::get<2>(teile_.emplace_back(pinsel, dicke, PathBuilder()));
    }
    void Fuelle(DrawingContext& zeichnung) const {
        // Nonzero keeps overlapping figures filled, as those added here all turn the same way
        // round and their windings add up. By the even-odd rule, overlaps would become holes.
        for (const auto& [pinsel, dicke, pfad] : teile_)
            zeichnung.DrawGeometry(pinsel, nullptr, pfad.Build(FillRule::Nonzero));
    }
    void Umreisse(DrawingContext& zeichnung) const {
        for (const auto& [pinsel, dicke, pfad] : teile_)
            zeichnung.DrawGeometry(nullptr, Themes::Stift(pinsel, dicke), pfad.Build(FillRule::Nonzero));
    }

private:
    // In order of first use. That is also the order of painting, so one colour lies wholly above
    // another, whichever edge or node came later.
    std::vector<std::tuple<Ref<Brush>, double, PathBuilder>> teile_;
};

void FuegeRechteck(PathBuilder& pfad, const Rect& r) {
    pfad.MoveTo(r.X, r.Y)
        .LineTo(r.Right(), r.Y)
        .LineTo(r.Right(), r.Bottom())
        .LineTo(r.X, r.Bottom())
        .Close();
}

} // namespace

// The edges, and nodes from far away -------------------------------------------------------------------

/// Everything below it has the coordinates of the world.
class DiagrammFlaeche::Ebene final : public FrameworkElement {
    TERVAN_KLASSE(Ebene, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit Ebene(DiagrammFlaeche& flaeche) : flaeche_(flaeche) {}

protected:
    // Edges are only painted here and are no elements, so a hit on one cannot be found this way.
    bool HitTestCore(Point) override { return false; }
    bool BleibtUngespiegelt() const override { return true; }
    // What is painted has world coordinates and may lie far outside the rectangle this element was
    // arranged in. ArrangeOverride of the area sets the value before it arranges the plane.
    Rect Zeichenbereich() const override { return flaeche_.gezeigt_; }

    Size MeasureOverride(Size) override {
        for (UIElement& kind : Kinder<UIElement>())
            kind.Measure({Unendlich, Unendlich});
        return {};
    }
    // The node layer asks for no size and so gets an empty rectangle at the origin of the world.
    // Its own children are placed by Ordne.
    Size ArrangeOverride(Size endgueltig) override {
        for (UIElement& kind : Kinder<UIElement>())
            kind.Arrange({0, 0, kind.DesiredSize().Width, kind.DesiredSize().Height});
        return endgueltig;
    }

    void OnRender(DrawingContext& zeichnung) override {
        DiagramSurface& diagramm = flaeche_.Diagramm;
        const Rect sicht = flaeche_.SichtbareWelt();
        const bool fern = flaeche_.IstFern();
        const auto farbe = Suche(diagramm, Diagrammthema::Kante),
                   auswahl = Suche(diagramm, Diagrammthema::Auswahl);
        Farbstapel linien, spitzen;
        for (const auto& kante : diagramm.Edges) {
            const auto& weg = diagramm.Weg(*kante);
            // An edge that lacks a node has an empty path. The length is tested first, as Sieht
            // reads the first point.
            if (weg.size() < 2 || !Sieht(sicht, weg))
                continue;
            // Selection goes before the edge's own colour, and that before the theme's.
            const Ref<Brush> pinsel = kante->IstGewaehlt() ? auswahl
                                      : kante->Stroke()    ? kante->Stroke()
                                                           : farbe;
            const double dicke = kante->Thickness() + (kante->IstGewaehlt() ? 1 : 0);
            const bool pfeil = !fern && kante->ArrowHead() == EdgeArrowHead::End;
            // With an arrowhead the line stops at its foot; drawn on to the tip, a thick line
            // would stick out beside the point.
            const Point ende = pfeil ? Pfeilspitze(spitzen.Zu(pinsel), weg, dicke) : weg.back();
            // Far away a line keeps at least 0.7 pixels on the screen: at zoom 0.1 that is 7 units
            // of the world.
            auto& pfad = linien.Zu(pinsel, fern ? std::max(dicke, 0.7 / diagramm.Zoom()) : dicke);
            pfad.MoveTo(weg[0].X, weg[0].Y);
            // Leaves out the last point, which ende replaces below. A path of two points does not
            // enter the loop.
            for (size_t i = 1; i + 1 < weg.size(); i++)
                pfad.LineTo(weg[i].X, weg[i].Y);
            pfad.LineTo(ende.X, ende.Y);
        }
        // The order makes the layers: heads over lines, and nodes over both.
        linien.Umreisse(zeichnung);
        spitzen.Fuelle(zeichnung);
        if (fern)
            ZeichneKnoten(zeichnung, sicht);
    }

private:
    // Tests the box around the path. A bent path may pass round the view and still be drawn, which
    // costs only time.
    static bool Sieht(const Rect& sicht, const std::vector<Point>& weg) {
        double links = weg[0].X, rechts = links, oben = weg[0].Y, unten = oben;
        for (const Point p : weg) {
            links = std::min(links, p.X), rechts = std::max(rechts, p.X);
            oben = std::min(oben, p.Y), unten = std::max(unten, p.Y);
        }
        constexpr double spitze = 16;
        // The margin also gives a level line some height: from 0,0 to 100,0 the box is -16, -16,
        // 132, 32.
        return Beruehren(
            sicht, {links - spitze, oben - spitze, rechts - links + 2 * spitze, unten - oben + 2 * spitze});
    }

    /// Answers where the line ends behind it.
    static Point Pfeilspitze(PathBuilder& pfad, const std::vector<Point>& weg, double dicke) {
        const Point spitze = weg.back(), d = spitze - weg[weg.size() - 2];
        // The head grows with the line but is never longer than the last piece of the path: at
        // thickness 1 it is 9 long, on a piece of 5 only 5.
        const double laenge = std::hypot(d.X, d.Y), lang = std::min(7 + 2 * dicke, laenge);
        // Written this way round, it also catches a length that is no number. Without a direction
        // there is no head, and the line goes to its end.
        if (!(laenge > 0))
            return spitze;
        // r points along the last piece with length 1. For a line from 60,11 to 200,11 with
        // thickness 1 the foot is at 191,11 and the corners are at 191,15 and 191,7.
        const Point r{d.X / laenge, d.Y / laenge}, fuss{spitze.X - r.X * lang, spitze.Y - r.Y * lang};
        const double breit = 3 + dicke;
        pfad.MoveTo(spitze.X, spitze.Y)
            .LineTo(fuss.X - r.Y * breit, fuss.Y + r.X * breit)
            .LineTo(fuss.X + r.Y * breit, fuss.Y - r.X * breit)
            .Close();
        return fuss;
    }

    void ZeichneKnoten(DrawingContext& zeichnung, const Rect& sicht) const {
        const DiagramSurface& diagramm = flaeche_.Diagramm;
        const auto flaeche = Suche(diagramm, Themes::Farben::Flaeche);
        const auto rand = Suche(diagramm, Diagrammthema::Kante),
                   auswahl = Suche(diagramm, Diagrammthema::Auswahl);
        Farbstapel flaechen, raender;
        for (const auto& knoten : diagramm.Nodes) {
            const Rect r = knoten->WorldRect();
            if (!Beruehren(sicht, r))
                continue;
            FuegeRechteck(flaechen.Zu(knoten->Background() ? knoten->Background() : flaeche.get()), r);
            // Unlike with edges, the node's own colour goes before the selection here; such a node
            // shows that it is selected only by its thicker border. Dividing by the zoom keeps the
            // border at 1 or 2 pixels: at zoom 0.25, 2 becomes 8 in the world.
            FuegeRechteck(raender.Zu(knoten->BorderBrush()  ? knoten->BorderBrush()
                                     : knoten->IsSelected() ? auswahl.get()
                                                            : rand.get(),
                                     (knoten->IsSelected() ? 2 : 1) / diagramm.Zoom()),
                          r);
        }
        // All faces come before all borders, so where nodes overlap, the covered one's border
        // still shows.
        flaechen.Fuelle(zeichnung);
        raender.Umreisse(zeichnung);
    }

    DiagrammFlaeche& flaeche_;
};

/// Holds the nodes. Those that nobody sees stay where they were.
class DiagrammFlaeche::Knotenebene final : public FrameworkElement {
    TERVAN_KLASSE(Knotenebene, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit Knotenebene(DiagramSurface& diagramm) : diagramm_(diagramm) {}

    /// With every arrange of the area, as other nodes may be seen then.
    void Ordne(const Rect& sicht) {
        for (UIElement& kind : Kinder<UIElement>()) {
            const auto* knoten = Als<DiagramNode>(&kind);
            // A child that is no node is taken for an edge label without a test, so nothing else
            // may be added to this layer.
            const Rect platz = knoten ? knoten->WorldRect() : static_cast<const Kantenschild&>(kind).Platz();
            // The old place counts as well: a node that has just left the view must be moved once
            // more, or it would stay visible where it was.
            if (Beruehren(sicht, platz) || Beruehren(sicht, kind.Lage()))
                kind.Arrange(platz);
        }
    }

protected:
    bool HitTestCore(Point) override { return false; }
    // Measures all children, seen or not, because edges and the extent need the size of nodes
    // outside the view too.
    Size MeasureOverride(Size) override {
        bool geaendert = false;
        for (UIElement& kind : Kinder<UIElement>()) {
            const Size vorher = kind.DesiredSize();
            kind.Measure({Unendlich, Unendlich});
            // Labels are left out, since no edge begins or ends at them. The surface is told once
            // after the loop, not for each node.
            geaendert |= Als<DiagramNode>(&kind) && kind.DesiredSize() != vorher;
        }
        if (geaendert) // the edges begin elsewhere
            diagramm_.KnotenGeaendert();
        return {};
    }
    // Places nothing; the area calls Ordne for that, as only it knows the visible world.
    Size ArrangeOverride(Size endgueltig) override { return endgueltig; }

private:
    DiagramSurface& diagramm_;
};

/// The rubber band.
class DiagrammFlaeche::RahmenBild final : public FrameworkElement {
    TERVAN_KLASSE(RahmenBild, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit RahmenBild(DiagramSurface& diagramm) : diagramm_(diagramm) {}
    // Asks for painting on both sides of the change, first while the old frame is still set and
    // then with the new one. Without a value the band disappears.
    void Zeige(const std::optional<Rect>& rahmen) {
        InvalidateVisual();
        rahmen_ = rahmen;
        InvalidateVisual();
    }

protected:
    bool HitTestCore(Point) override { return false; }
    void OnRender(DrawingContext& zeichnung) override {
        if (!rahmen_)
            return;
        // The theme may have no such colour; the band then takes a fixed blue.
        Ref<Brush> pinsel = Suche(diagramm_, Diagrammthema::Auswahl);
        if (!pinsel)
            pinsel = Neu<SolidColorBrush>(Color{255, 0, 0x78, 0xD4});
        // Only the filling is translucent, at about 19 percent. The outline follows after Pop and
        // has full strength.
        zeichnung.PushOpacity(48 / 255.0);
        zeichnung.DrawRectangle(pinsel, nullptr, *rahmen_);
        zeichnung.Pop();
        zeichnung.DrawRectangle(nullptr, Neu<Pen>(pinsel, 1), *rahmen_);
    }

private:
    DiagramSurface& diagramm_;
    std::optional<Rect> rahmen_;
};

/// The whole diagram in small, in a corner of the view. The view goes where it is pressed.
class DiagrammFlaeche::Uebersicht final : public FrameworkElement {
    TERVAN_KLASSE(Uebersicht, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit Uebersicht(DiagrammFlaeche& flaeche) : flaeche_(flaeche) {}

    /// Empty while everything can be seen anyway, or there is no room.
    Rect Platz() const {
        constexpr double breit = 180, hoch = 120, abstand = 12;
        const Size ganz = flaeche_.ExtentSize(), sicht = flaeche_.ansicht_;
        // One pixel of excess still counts as fitting, so rounding does not bring up the overview.
        const bool passt = ganz.Width <= sicht.Width + 1 && ganz.Height <= sicht.Height + 1;
        if (!flaeche_.Diagramm.IsOverviewVisible() || passt || sicht.Width < 2 * breit ||
            sicht.Height < 2 * hoch)
            return {};
        // The smaller ratio keeps the proportions. An extent of 1200 by 680 in a view of 398 by
        // 298 gives 0.15, so 180 by 102 pixels at 206,184.
        const double teil = std::min(breit / ganz.Width, hoch / ganz.Height);
        // A very long or flat diagram is widened to at least 24 pixels. The two directions then
        // have different scales, which is why Massstab answers one for each.
        const double b = std::max(std::round(ganz.Width * teil), 24.0),
                     h = std::max(std::round(ganz.Height * teil), 24.0);
        return {sicht.Width - b - abstand, sicht.Height - h - abstand, b, h};
    }

protected:
    void Aufbau() override {
        FrameworkElement::Aufbau();
        SetClipToBounds(true);
        // Marked as handled even if the pointer cannot be taken, so that the surface does not
        // begin a selection or a drag with the same press.
        AddHandler(PointerPressedEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) {
            e.Handled = true;
            if (zeiger_.Nimm(e))
                Gehe(e);
        });
        // While the pointer is held, each move centres the view anew, also when it has left the
        // small picture.
        AddHandler(PointerMovedEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) {
            e.Handled = true;
            if (zeiger_.Haelt(e))
                Gehe(e);
        });
        AddHandler(PointerReleasedEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) {
            e.Handled = true;
            if (zeiger_.Endet(e))
                zeiger_.Lasse();
        });
        // The hold can end without a release; without this, later moves would go on steering the
        // view.
        AddHandler(PointerCaptureLostEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) {
            if (zeiger_.Haelt(e))
                zeiger_.Lasse();
        });
    }
    void OnRender(DrawingContext& zeichnung) override {
        const DiagramSurface& diagramm = flaeche_.Diagramm;
        const Rect alles{0, 0, Lage().Width, Lage().Height};
        // Platz answered that there is nothing to show. The scale would be 0 as well.
        if (alles.Width <= 0)
            return;
        zeichnung.DrawRectangle(Suche(diagramm, Diagrammthema::Hintergrund), nullptr, alles);
        PathBuilder knoten;
        for (const auto& k : diagramm.Nodes) {
            constexpr double kleinster = 1.5;
            Rect r = InsKleine(k->WorldRect());
            // Keeps small nodes visible in a large diagram.
            r.Width = std::max(r.Width, kleinster), r.Height = std::max(r.Height, kleinster);
            FuegeRechteck(knoten, r);
        }
        zeichnung.DrawGeometry(Suche(diagramm, Diagrammthema::Kante), nullptr,
                               knoten.Build(FillRule::Nonzero));
        const auto auswahl = Suche(diagramm, Diagrammthema::Auswahl);
        const Rect sicht = InsKleine(flaeche_.SichtbareWelt());
        zeichnung.PushOpacity(32 / 255.0);
        zeichnung.DrawRectangle(auswahl, nullptr, sicht);
        zeichnung.Pop();
        zeichnung.DrawRectangle(nullptr, Themes::Stift(auswahl, 1), sicht);
        // Half a pixel further in, the line of width 1 fills whole pixels and is not cut off by
        // the clipping at the border.
        zeichnung.DrawRectangle(nullptr, Themes::Stift(Suche(diagramm, Themes::Farben::RandStark), 1),
                                {0.5, 0.5, alles.Width - 1, alles.Height - 1});
    }

private:
    /// Pixels here for one of the world.
    Point Massstab() const {
        const Size ganz = flaeche_.ExtentSize();
        const double zoom = flaeche_.Diagramm.Zoom();
        return {Lage().Width * zoom / ganz.Width, Lage().Height * zoom / ganz.Height};
    }
    Rect InsKleine(const Rect& welt) const {
        const Point ecke = flaeche_.Ursprung(), m = Massstab();
        return {(welt.X - ecke.X) * m.X, (welt.Y - ecke.Y) * m.Y, welt.Width * m.X, welt.Height * m.Y};
    }
    // The reverse of InsKleine for one point. With the origin at -20 and a scale of 0.6, a press
    // 163 pixels from the left centres the view on about 251.7.
    void Gehe(const Eingabe::PointerEventArgs& e) {
        const Point ort = e.PositionIn(*this), ecke = flaeche_.Ursprung(), m = Massstab();
        flaeche_.Diagramm.CenterOn({ecke.X + ort.X / m.X, ecke.Y + ort.Y / m.Y});
    }

    DiagrammFlaeche& flaeche_;
    Eingabe::Zeigerfang zeiger_{*this};
};

// The area ---------------------------------------------------------------------------------------------

void DiagrammFlaeche::Aufbau() {
    FrameworkElement::Aufbau();
    SetClipToBounds(true);
    ebene_ = Neu<Ebene>(*this);
    knoten_ = Neu<Knotenebene>(Diagramm);
    rahmen_ = Neu<RahmenBild>(Diagramm);
    // The nodes hang below the plane and so share its transform. The band and the overview hang
    // beside it and are not zoomed.
    ebene_->AddVisualChild(knoten_);
    AddVisualChild(ebene_);
    AddVisualChild(rahmen_);
    uebersicht_ = Neu<Uebersicht>(*this);
    AddVisualChild(uebersicht_);
}

// At exactly Lesbar the nodes are still shown as elements.
bool DiagrammFlaeche::IstFern() const { return Diagramm.Zoom() < Lesbar; }

// The point of the world at offset 0. The padding is in units of the world and zooms along: 20
// become 80 pixels at zoom 4. If the diagram grows to the left or upwards, this point moves, and
// the same offset then shows another place.
Point DiagrammFlaeche::Ursprung() const {
    const Rect& alles = Diagramm.Ausdehnung();
    return {alles.X - Diagramm.Padding().Left, alles.Y - Diagramm.Padding().Top};
}
Point DiagrammFlaeche::WeltZuFlaeche(Point welt) const {
    const Point p = welt - Ursprung();
    return {p.X * Diagramm.Zoom() - offset_.X, p.Y * Diagramm.Zoom() - offset_.Y};
}
// The reverse of WeltZuFlaeche. Both must stay in step with the transform in ArrangeOverride, or
// clicks would miss what is painted.
Point DiagrammFlaeche::FlaecheZuWelt(Point ort) const {
    const Point u = Ursprung();
    return {(ort.X + offset_.X) / Diagramm.Zoom() + u.X, (ort.Y + offset_.Y) / Diagramm.Zoom() + u.Y};
}
Rect DiagrammFlaeche::SichtbareWelt() const {
    const Point ecke = FlaecheZuWelt({0, 0});
    return {ecke.X, ecke.Y, ansicht_.Width / Diagramm.Zoom(), ansicht_.Height / Diagramm.Zoom()};
}

Size DiagrammFlaeche::ExtentSize() const {
    const Rect& alles = Diagramm.Ausdehnung();
    return {(alles.Width + Diagramm.Padding().Waagrecht()) * Diagramm.Zoom(),
            (alles.Height + Diagramm.Padding().Senkrecht()) * Diagramm.Zoom()};
}

// Keeps the offset between 0 and what the extent has beyond the view: 1200 wide in a view of 398
// allows 0 to 802. ArrangeOverride takes offset_ as it stands, so the limits hold as of the last
// call here and not by themselves after a change of zoom or extent.
void DiagrammFlaeche::SetOffset(Point neu) {
    const Size ganz = ExtentSize();
    auto grenze = [](double neu, double alt, double laenge, double sicht) {
        // A coordinate that is no number leaves its old value. The inner max keeps the upper limit
        // from falling below the lower one, which clamp does not allow, if the diagram is smaller
        // than the view.
        return std::isnan(neu) ? alt : std::clamp(neu, 0.0, std::max(0.0, laenge - sicht));
    };
    neu = {grenze(neu.X, offset_.X, ganz.Width, ansicht_.Width),
           grenze(neu.Y, offset_.Y, ganz.Height, ansicht_.Height)};
    // An offset that is already in force raises no event, so a listener that sets the same one
    // again does not call itself without end.
    if (neu == offset_)
        return;
    offset_ = neu;
    InvalidateArrange();
    // Comes last, so a listener already reads the new offset, though the elements move only with
    // the next arrange.
    Diagramm.ViewChanged(Diagramm);
}

void DiagrammFlaeche::FuegeKnoten(const Ref<UIElement>& knoten) {
    if (Visual* vorige = knoten->VisualParent()) // the area of a template that was given up
        vorige->RemoveVisualChild(knoten.get());
    knoten_->AddVisualChild(knoten);
    knoten_->InvalidateMeasure(); // the area alone would not ask it again
}
void DiagrammFlaeche::EntferneKnoten(UIElement& knoten) {
    // The node may meanwhile hang in another area, which must keep it.
    if (knoten.VisualParent() == knoten_.get())
        knoten_->RemoveVisualChild(&knoten);
}
void DiagrammFlaeche::ZeichneKanten() { ebene_->InvalidateVisual(); }
void DiagrammFlaeche::ZeigeRahmen(const std::optional<Rect>& rahmen) { rahmen_->Zeige(rahmen); }

Size DiagrammFlaeche::MeasureOverride(Size verfuegbar) {
    for (UIElement& kind : Kinder<UIElement>())
        kind.Measure(verfuegbar);
    const Size ganz = ExtentSize();
    // Never asks for more than the diagram needs; with endless room it asks for the whole extent.
    return {std::min(ganz.Width, verfuegbar.Width), std::min(ganz.Height, verfuegbar.Height)};
}

Size DiagrammFlaeche::ArrangeOverride(Size endgueltig) {
    // Stores the new size first, since SichtbareWelt and Platz below work with ansicht_.
    const bool neueAnsicht = std::exchange(ansicht_, endgueltig) != endgueltig;
    gezeigt_ = SichtbareWelt();
    const double zoom = Diagramm.Zoom();
    const Point ursprung = Ursprung();
    // The same sum as in WeltZuFlaeche: at zoom 4, origin -20 and offset 0 the shift is 80, so the
    // world's 0 lies 80 pixels in.
    ebene_->SetRenderTransform(
        {zoom, 0, 0, zoom, -ursprung.X * zoom - offset_.X, -ursprung.Y * zoom - offset_.Y});
    // Far away the plane paints the nodes itself; hiding the elements keeps them from being drawn
    // twice.
    knoten_->SetVisibility(IstFern() ? UI::Visibility::Hidden : UI::Visibility::Visible);
    ebene_->InvalidateVisual();
    ebene_->Arrange({0, 0, endgueltig.Width, endgueltig.Height});
    // Places can be out of date after a time far away; the first arrange nearer by puts the
    // visible nodes right.
    if (!IstFern())
        knoten_->Ordne(gezeigt_);
    rahmen_->Arrange({0, 0, endgueltig.Width, endgueltig.Height});
    uebersicht_->Arrange(uebersicht_->Platz());
    uebersicht_->InvalidateVisual();
    // Only for a new size, as SetOffset reports a new offset itself. At the end, so that a
    // listener finds everything arranged.
    if (neueAnsicht)
        Diagramm.ViewChanged(Diagramm);
    return endgueltig;
}

} // namespace Tervan::UI::Controls
