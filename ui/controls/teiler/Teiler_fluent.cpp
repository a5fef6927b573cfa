/*
 * Gives the two splitters and the split container their default look. GridSplitter and Splitter
 * share one template body, Balken, which lays a centred grip over a filled surface and takes from
 * each class only the answer whether its bar is vertical. Colours and sizes are bound to theme
 * entries or to small functions of the control. The container gets no template here, just the
 * width of its bar.
 */
#include "ui/controls/teiler/SplitContainer.h"
#include "ui/controls/teiler/Splitter.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Farbe TeilerFlaeche{u"Theme.TeilerFlaeche", Farben::Trennlinie};
const Farbe TeilerGriff{u"Theme.TeilerGriff", 0x66000000, 0x80FFFFFF};
const Farbe TeilerUeber{u"Theme.TeilerUeber", 0x29000000, 0x33FFFFFF};
const Farbe TeilerGedrueckt{u"Theme.TeilerGedrueckt", Akzentfarbe, uint8_t(0x99)};
const Farbwert vorschaufarbe{GridSplitter::Vorschaufarbe, 0x55000000, 0x55FFFFFF};
const Mass<double> TeilerBreite{u"Theme.TeilerBreite", 4};
const Mass<double> GriffLaenge{u"Theme.TeilerGriffLaenge", 16};
const Masswert trefferbreite{GridSplitter::Trefferbreite, 8};

// The order decides: disabled beats dragging, and dragging beats hovering, so a dragged bar keeps
// its pressed colour while the pointer is over it.
Pinsel Fuellung(const Thumb& teiler) {
    if (!teiler.IsEnabled())
        return Suche(teiler, TeilerFlaeche);
    if (teiler.IsDragging())
        return Suche(teiler, TeilerGedrueckt);
    return Suche(teiler, teiler.IsPointerOver() ? TeilerUeber : TeilerFlaeche);
}

// Follows the theme's bar width up to 4: a width of 2 gives 2, a width of 10 still gives 4.
double GriffDicke(const Control& teiler) { return std::min(4.0, Suche(teiler, TeilerBreite)); }
/// Along the bar the grip is longer than across it.
double Griffmass(const Control& teiler, bool quer) {
    return quer ? GriffDicke(teiler) : Suche(teiler, GriffLaenge, 0);
}

// The member pointer is a template argument, so the lambdas below can call it without a capture.
template <typename T, bool (T::*istSenkrecht)() const>
Ref<UIElement> Balken(VorlagenKontext& kontext, bool runderGriff) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    kontext.Binde(*flaeche, Border::BackgroundProperty, Fuellung);

    auto griff = Neu<Border>();
    griff->SetHorizontalAlignment(HorizontalAlignment::Center);
    griff->SetVerticalAlignment(VerticalAlignment::Center);
    // The pointer passes through the grip to what lies under it.
    griff->SetIsHitTestVisible(false);
    kontext.Binde(*griff, Border::BackgroundProperty, TeilerGriff);
    // A vertical bar has its short side here: 4 wide and 16 high with the default sizes, and the
    // reverse when it lies flat.
    kontext.Binde(*griff, FrameworkElement::WidthProperty,
                  [](const T& teiler) { return Griffmass(teiler, (teiler.*istSenkrecht)()); });
    kontext.Binde(*griff, FrameworkElement::HeightProperty,
                  [](const T& teiler) { return Griffmass(teiler, !(teiler.*istSenkrecht)()); });
    // A theme length of 0 hides the grip altogether.
    kontext.Binde(*griff, Visual::VisibilityProperty,
                  [](const Control& teiler) { return WennSichtbar(Suche(teiler, GriffLaenge, 0) > 0); });
    if (runderGriff)
        kontext.Binde(*griff, Border::CornerRadiusProperty,
                      [](const Control& teiler) { return Ecken(GriffDicke(teiler) / 2); });

    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    // Comes after the surface in the same cell, so it is drawn on top.
    wurzel->FuegeHinzu(griff);
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

Ref<Style> GridSplitter::Aussehen() {
    return Stil<GridSplitter>({
        {TemplateProperty, ControlTemplate::Fuer<GridSplitter>([](GridSplitter&, VorlagenKontext& kontext) {
             return Balken<GridSplitter, &GridSplitter::IstSpaltenTeiler>(kontext, true);
         })},
    });
}

Ref<Style> Splitter::Aussehen() {
    return Stil<Splitter>({
        {TemplateProperty, ControlTemplate::Fuer<Splitter>([](Splitter&, VorlagenKontext& kontext) {
             return Balken<Splitter, &Splitter::IsVertical>(kontext, false);
         })},
        {SplitterWidthProperty, TeilerBreite},
    });
}

Ref<Style> SplitContainer::Aussehen() {
    return Stil<SplitContainer>({{SplitterWidthProperty, TeilerBreite}});
}

} // namespace Tervan::UI::Controls
