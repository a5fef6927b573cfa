#include "ui/controls/reiter/SelectorBarItem.h"
#include "ui/controls/reiter/TabControl.h"
#include "ui/controls/reiter/TabStrip.h"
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

double Strich(const Control& tab) { return Suche(tab, ReiterStrich); }
/// Else the stroke runs along the whole header.
bool IstKurz(const Control& tab) { return Suche(tab, Masse::MarkeBreite) > 0; }
double Laenge(const Control& tab) { return IstKurz(tab) ? Suche(tab, Masse::MarkeHoehe) : Unbestimmt; }
bool Senkrecht(const TabItem& tab) { return tab.TabStripPlacement() >= TabStripPlacement::Left; }
bool Gewaehlt(const Control& tab) { return Selector::GetIsSelected(tab); }
bool Gewaehlt(const SelectorBarItem& eintrag) { return eintrag.IsSelected(); }

Pinsel Fuellung(const Control& tab, bool gewaehlt) {
    if (tab.IsEnabled() && gewaehlt && Strich(tab) == 0)
        return Suche(tab, Farben::ZeileGewaehlt);
    return tab.IsEnabled() && tab.IsPointerOver() ? Suche(tab, Farben::ZeileUeber) : Durchsichtig;
}

Pinsel Schrift(const Control& tab, bool gewaehlt) {
    if (!tab.IsEnabled())
        return Suche(tab, Farben::TextAus);
    if (!gewaehlt)
        return Suche(tab, Farben::TextSekundaer);
    return Suche(tab, Strich(tab) == 0 ? Farben::ZeileGewaehltText : Farben::TextPrimaer);
}

Pinsel Strichfarbe(const Control& tab) {
    return Suche(tab, tab.IsEnabled() ? Farben::Akzent : Farben::AkzentAus);
}

/// A header: a surface that shows the pointer, what stands on it, and the frame of the focus. `T` tells
/// whether it is selected.
template <typename T>
Ref<Layout::Panel> Kopf(VorlagenKontext& kontext, const Ref<UIElement>& inhalt) {
    auto flaeche = Neu<Border>();
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(
        *flaeche, Border::BackgroundProperty, [](const T& tab) { return Fuellung(tab, Gewaehlt(tab)); },
        Blende);
    kontext.Binde(
        *inhalt, TextElement::ForegroundProperty, [](const T& tab) { return Schrift(tab, Gewaehlt(tab)); },
        Blende);
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(inhalt);
    ZeigeFokus(kontext);
    return wurzel;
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
    kontext.Binde(*strich, Border::BackgroundProperty, Strichfarbe);
    kontext.Binde(*strich, Visual::VisibilityProperty, [](const TabItem& tab) {
        return WennSichtbar(Gewaehlt(tab) && Strich(tab) > 0, Visibility::Hidden);
    });
    return strich;
}

Ref<UIElement> Reiter(TabItem&, VorlagenKontext& kontext) {
    auto kopf = HeaderedContentControl::Kopfdarsteller(kontext);
    kontext.Binde(*kopf, FrameworkElement::MarginProperty, Control::PaddingProperty);
    auto wurzel = Kopf<TabItem>(kontext, kopf);
    wurzel->FuegeHinzu(Auswahlstrich(kontext));
    return wurzel;
}

Ref<UIElement> Streifenreiter(TabStripItem& tab, VorlagenKontext& kontext) {
    return Kopf<TabStripItem>(kontext, tab.Zeile(kontext));
}

Ref<UIElement> Leisteneintrag(SelectorBarItem&, VorlagenKontext& kontext) {
    auto strich = Neu<Border>();
    strich->SetHeight(3);
    strich->SetCornerRadius(Ecken(1.5));
    strich->SetVerticalAlignment(VerticalAlignment::Bottom);
    kontext.Binde(*strich, FrameworkElement::MarginProperty, [](const Control& eintrag) {
        return Thickness{eintrag.Padding().Left, 0, eintrag.Padding().Right, 0};
    });
    kontext.Binde(*strich, Border::BackgroundProperty, Strichfarbe);
    kontext.Binde(*strich, Visual::VisibilityProperty, [](const SelectorBarItem& eintrag) {
        return WennSichtbar(eintrag.IsSelected(), Visibility::Hidden);
    });
    auto wurzel = Kopf<SelectorBarItem>(kontext, ContentControl::Darsteller(kontext));
    wurzel->FuegeHinzu(strich);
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

Ref<Style> TabStripItem::Aussehen() {
    return Stil<TabStripItem>({
        {TemplateProperty, ControlTemplate::Fuer<TabStripItem>(Streifenreiter)},
        {PaddingProperty, {12, 6, 12, 6}},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Style> TabStrip::Aussehen() {
    return Stil<TabStrip>({
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {UnterstrichProperty, Farben::Akzent},
        {PaddingProperty, {3, 3, 3, 0}}, // for the frame of the focus
    });
}

Ref<Style> SelectorBarItem::Aussehen() {
    return Stil<SelectorBarItem>({
        {TemplateProperty, ControlTemplate::Fuer<SelectorBarItem>(Leisteneintrag)},
        {PaddingProperty, {12, 6, 12, 8}},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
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
