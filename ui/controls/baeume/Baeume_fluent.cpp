#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/Zeilenvorlage.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Mass<double> Stufe{u"Theme.Einrueckung", 16};
const Mass<Thickness> BaumAbstand{u"Theme.BaumAbstand", {4, 0, 12, 0}};

Ref<UIElement> Pfeil(VorlagenKontext& kontext) {
    auto pfeil = Neu<FluentGlyphe>();
    pfeil->SetWidth(12);
    pfeil->SetHeight(12);
    kontext.Binde(*pfeil, FluentGlyphe::FormProperty, [](const TreeViewItem& item) {
        return item.IsExpanded() ? GlyphenForm::PfeilUnten : GlyphenForm::PfeilRechts;
    });
    kontext.Binde(*pfeil, FluentGlyphe::FuellungProperty, Farben::TextSekundaer);
    return pfeil;
}

/// Shows the state of the node; presses are the row's business.
Ref<UIElement> Haken(VorlagenKontext& kontext) {
    auto haken = Neu<CheckBox>();
    haken->SetIsThreeState(true);
    haken->SetIsHitTestVisible(false);
    haken->SetFocusable(false);
    haken->Automation().SetVerborgen(true); // the row says it
    kontext.Binde(*haken, CheckBox::IsCheckedProperty, TreeViewItem::IsCheckedProperty);
    kontext.Binde(*haken, UIElement::IsEnabledProperty,
                  [](const TreeViewItem& item) { return !item.IsLocked(); });
    return haken;
}

/// Whether the row has the colour of a ticked box.
bool AufAkzent(const TreeViewItem& item) {
    if (!item.IsEnabled() || !item.IsSelected())
        return false;
    const Pinsel zeile = Suche(item, Farben::ZeileGewaehlt), akzent = Suche(item, Farben::Akzent);
    const auto* a = dynamic_cast<const Media::SolidColorBrush*>(zeile.get());
    const auto* b = dynamic_cast<const Media::SolidColorBrush*>(akzent.get());
    return a && b && a->Color() == b->Color();
}

/// Stands out from the row by a frame, which takes no room.
Ref<UIElement> Kaestchen(VorlagenKontext& kontext) {
    const auto rahmen = TreeViewItem::Kaestchen(kontext, Haken(kontext));
    kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const TreeViewItem& item) {
        return AufAkzent(item) ? Suche(item, Farben::ZeileGewaehltText) : nullptr;
    });
    kontext.Binde(*rahmen, Border::BorderThicknessProperty,
                  [](const TreeViewItem& item) { return Thickness(AufAkzent(item) ? 1 : 0); });
    kontext.Binde(*rahmen, Border::CornerRadiusProperty,
                  [](const TreeViewItem& item) { return CornerRadius(AufAkzent(item) ? 5 : 0); });
    kontext.Binde(*rahmen, FrameworkElement::MarginProperty, [](const TreeViewItem& item) {
        return AufAkzent(item) ? Thickness{-1, -1, 3, -1} : Thickness{0, 0, 4, 0};
    });
    return rahmen;
}

Ref<UIElement> Baumzeile(TreeViewItem&, VorlagenKontext& kontext) {
    return FluentZeile(kontext, TreeViewItem::Zeile(kontext, Pfeil(kontext), {Kaestchen(kontext)}),
                       {[](const Control& c) { return static_cast<const TreeViewItem&>(c).IsSelected(); }});
}

} // namespace

Ref<Style> TreeView::Aussehen() {
    return Stil<TreeView>({
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {EinrueckungProperty, Stufe},
        {PaddingProperty, Thickness{0, 2, 0, 2}},
    });
}

Ref<Style> TreeViewItem::Aussehen() {
    return Stil<TreeViewItem>({
        {TemplateProperty, ControlTemplate::Fuer<TreeViewItem>(Baumzeile)},
        {PaddingProperty, BaumAbstand},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {MinHeightProperty, Masse::ZeileHoehe},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

} // namespace Tervan::UI::Controls
