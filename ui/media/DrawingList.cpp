/*
 * Keeps the commands of a recording beside a pool of shapes that are written anew each time.
 * Starting over empties the commands and sets the pool's counter back, so shapes are handed out in
 * the same order as before. Sealing gives up the pool and puts copies in place of what could still
 * change.
 */
#include "ui/media/DrawingList.h"

#include "ui/media/GlyphRun.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Media {

namespace {

bool IstVeraenderlich(const Ref<Brush>& pinsel) {
    auto* farbe = Als<SolidColorBrush>(pinsel);
    return farbe && farbe->Veraenderlich();
}

// Only for brushes that passed IstVeraenderlich: the cast is not checked again.
Ref<Brush> Kopie(const Ref<Brush>& pinsel) {
    return Neu<SolidColorBrush>(Als<SolidColorBrush>(pinsel)->Color());
}

Ref<Pen> Kopie(const Pen& stift) {
    return Neu<Pen>(Kopie(stift.Brush()), stift.Thickness(), stift.LineJoin(), stift.LineCap(),
                    stift.MiterLimit(), std::vector(stift.DashArray().begin(), stift.DashArray().end()),
                    stift.DashOffset());
}

} // namespace

Ref<DrawingList> DrawingList::CreateReusable() {
    auto liste = Neu<DrawingList>();
    liste->wiederverwendbar_ = true;
    return liste;
}

const Ref<DrawingList>& DrawingList::LeereListe() {
    static const Ref<DrawingList> liste = Neu<DrawingList>();
    return liste;
}

void DrawingList::Beginne() {
    befehle_.clear();
    naechste_ = 0;
}

// If the last recording took a rectangle and an ellipse and this one takes a rectangle and a line,
// the first shape is kept and the second replaced.
PathGeometry& DrawingList::EigeneGeometrie(PathGeometry::Form form) {
    if (naechste_ == vorrat_.size())
        vorrat_.emplace_back();
    Ref<PathGeometry>& platz = vorrat_[naechste_++];
    if (!platz || !platz->IstForm(form))
        platz = PathGeometry::Eigene(form);
    return *platz;
}

void DrawingList::Versiegle() {
    // Own shapes are sealed first: they then no longer count as buffers, and the loop below copies
    // just those of others.
    for (const Ref<PathGeometry>& eigene : vorrat_)
        eigene->Versiegle();
    vorrat_.clear();
    for (DrawingCommand& befehl : befehle_) {
        if (befehl.Geometry && befehl.Geometry->IstPuffer())
            befehl.Geometry = befehl.Geometry->Kopie();
        if (IstVeraenderlich(befehl.Brush))
            befehl.Brush = Kopie(befehl.Brush);
        if (befehl.Pen && IstVeraenderlich(befehl.Pen->Brush()))
            befehl.Pen = Kopie(*befehl.Pen);
    }
}

} // namespace Tervan::UI::Media
