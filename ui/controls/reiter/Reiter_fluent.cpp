#include "ui/controls/reiter/TabControl.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Mass<double> ReiterHoehe{u"Theme.ReiterHoehe", 0}, ReiterStrich{u"Theme.ReiterStrich", 3};

double Strich(const Control& tab) { return Suche(tab, ReiterStrich, 3); }
/// Else the stroke runs along the whole header.
bool IstKurz(const Control& tab) { return Suche(tab, Masse::MarkeBreite, 3) > 0; }
double Laenge(const Control& tab) { return IstKurz(tab) ? Suche(tab, Masse::MarkeHoehe, 16) : Unbestimmt; }
bool Senkrecht(const TabItem& tab) { return tab.TabStripPlacement() >= TabStripPlacement::Left; }
bool Gewaehlt(const TabItem& tab) { return Selector::GetIsSelected(tab); }

Pinsel Fuellung(const TabItem& tab) {
    if (tab.IsEnabled() && Gewaehlt(tab) && Strich(tab) == 0)
        return Suche(tab, Farben::ZeileGewaehlt);
    return tab.IsEnabled() && tab.IsPointerOver() ? Suche(tab, Farben::ZeileUeber) : Durchsichtig;
}

Pinsel Schrift(const TabItem& tab) {
    if (!tab.IsEnabled())
        return Suche(tab, Farben::TextAus);
    if (!Gewaehlt(tab))
        return Suche(tab, Farben::TextSekundaer);
    return Suche(tab, Strich(tab) == 0 ? Farben::ZeileGewaehltText : Farben::TextPrimaer);
}

/// The stroke of the selected tab, at the side of the content.
Ref<UIElement> Auswahlstrich(VorlagenKontext& kontext) {
    auto strich = Neu<Border>();
    kontext.Binde(*strich, FrameworkElement::WidthProperty,
                  [](const TabItem& tab) { return Senkrecht(tab) ? Strich(tab) : Laenge(tab); });
    kontext.Binde(*strich, FrameworkElement::HeightProperty,
                  [](const TabItem& tab) { return Senkrecht(tab) ? Laenge(tab) : Strich(tab); });
    kontext.Binde(*strich, Border::CornerRadiusProperty,
                  [](const Control& tab) { return Ecken(Strich(tab) / 2); });
    kontext.Binde(*strich, FrameworkElement::HorizontalAlignmentProperty, [](const TabItem& tab) {
        if (Senkrecht(tab))
            return tab.TabStripPlacement() == TabStripPlacement::Left ? HorizontalAlignment::Left
                                                                      : HorizontalAlignment::Right;
        return IstKurz(tab) ? HorizontalAlignment::Center : HorizontalAlignment::Stretch;
    });
    kontext.Binde(*strich, FrameworkElement::VerticalAlignmentProperty, [](const TabItem& tab) {
        if (!Senkrecht(tab))
            return tab.TabStripPlacement() == TabStripPlacement::Top ? VerticalAlignment::Bottom
                                                                     : VerticalAlignment::Top;
        return IstKurz(tab) ? VerticalAlignment::Center : VerticalAlignment::Stretch;
    });
    kontext.Binde(*strich, Border::BackgroundProperty,
                  [](const Control& tab) { return Suche(tab, Farben::Akzent); });
    kontext.Binde(*strich, Visual::VisibilityProperty, [](const TabItem& tab) {
        return WennSichtbar(Gewaehlt(tab) && Strich(tab) > 0, Visibility::Hidden);
    });
    return strich;
}

Ref<UIElement> Reiter(TabItem&, VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*flaeche, Border::BackgroundProperty, Fuellung, Blende);
    auto kopf = HeaderedContentControl::Kopfdarsteller(kontext);
    kontext.Binde(*kopf, FrameworkElement::MarginProperty, Control::PaddingProperty);
    kontext.Binde(*kopf, TextElement::ForegroundProperty, Schrift, Blende);

    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(kopf);
    wurzel->FuegeHinzu(Auswahlstrich(kontext));
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

Ref<Style> TabItem::Aussehen() {
    return Stil<TabItem>({
        {TemplateProperty, ControlTemplate::Fuer<TabItem>(Reiter)},
        {PaddingProperty, {12, 6, 12, 9}},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {MinHeightProperty, ReiterHoehe},
    });
}

Ref<Style> TabControl::Aussehen() {
    return Stil<TabControl>({
        {BackgroundProperty, Farben::Flaeche},
        {BorderBrushProperty, Farben::Trennlinie},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {CornerRadiusProperty, Ecken(4)},
        {PaddingProperty, {12, 12, 12, 12}},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

} // namespace Tervan::UI::Controls
