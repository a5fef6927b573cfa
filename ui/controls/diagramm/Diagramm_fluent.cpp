/*
 * Builds the default looks of a diagram's nodes, edge labels and surface, and defines the theme
 * colours they fall back on. Each StandardVorlage makes its template once in a local static,
 * shares it among all controls of the type and hands out a plain pointer that the static keeps
 * alive. The lambda inside is given the control and builds a tree of parts for it. Where a control
 * may have brushes of its own, the bindings take those first and look up a theme colour otherwise.
 */
#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/controls/diagramm/DiagrammFlaeche.h"
#include "ui/controls/diagramm/Diagrammthema.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace Diagrammthema {
const Farbe Kante{u"Theme.DiagrammKante", Farben::TextSekundaer};
const Farbe Auswahl{u"Theme.DiagrammAuswahl", Farben::Akzent};
const Farbe Hintergrund{u"Theme.DiagrammHintergrund", Farben::FensterHintergrund};
} // namespace Diagrammthema

ControlTemplate* DiagramNode::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<DiagramNode>([](DiagramNode&, VorlagenKontext& kontext) {
            auto rahmen = Neu<Border>();
            rahmen->SetChild(Darsteller(kontext));
            kontext.Binde(*rahmen, Border::BackgroundProperty, [](const DiagramNode& k) {
                return k.Background() ? Pinsel(k.Background()) : Suche(k, Farben::Flaeche);
            });
            // The node's own BorderBrush comes first, even while it is selected, so the selection
            // colour shows only on nodes without one. Those change between Auswahl and Rand with
            // IsSelected.
            kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const DiagramNode& k) {
                return k.BorderBrush() ? Pinsel(k.BorderBrush())
                                       : Suche(k, k.IsSelected() ? Diagrammthema::Auswahl : Farben::Rand);
            });
            kontext.Binde(*rahmen, Border::BorderThicknessProperty, BorderThicknessProperty);
            kontext.Binde(*rahmen, Border::CornerRadiusProperty, Masse::Eckenradius);
            return rahmen;
        });
    return vorlage.get();
}

ControlTemplate* Kantenschild::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<Kantenschild>([](Kantenschild&, VorlagenKontext& kontext) {
            auto rahmen = Neu<Border>();
            rahmen->SetPadding({4, 0, 4, 0});
            rahmen->SetChild(Darsteller(kontext));
            // The same theme colour as a surface without a Background, so the label blends with
            // the plane around it. A Background set on the surface isn't passed on here.
            kontext.Binde(*rahmen, Border::BackgroundProperty, Diagrammthema::Hintergrund);
            return rahmen;
        });
    return vorlage.get();
}

ControlTemplate* DiagramSurface::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<DiagramSurface>([](DiagramSurface& diagramm, VorlagenKontext& kontext) {
            auto rolle = kontext.Teil(u"PART_Bildlauf", Neu<Layout::ScrollViewer>());
            rolle->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
            rolle->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
            // The area keeps a reference to the diagram, so this tree belongs to one surface and
            // must not outlive it.
            rolle->SetContent(kontext.Teil(u"PART_Flaeche", Neu<DiagrammFlaeche>(diagramm)));
            auto rahmen = Neu<Border>();
            rahmen->SetChild(rolle);
            kontext.Binde(*rahmen, Border::BackgroundProperty, [](const Control& d) {
                return d.Background() ? Pinsel(d.Background()) : Suche(d, Diagrammthema::Hintergrund);
            });
            kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const Control& d) {
                return d.BorderBrush() ? Pinsel(d.BorderBrush()) : Suche(d, Farben::Rand);
            });
            kontext.Binde(*rahmen, Border::BorderThicknessProperty, BorderThicknessProperty);
            return rahmen;
        });
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
