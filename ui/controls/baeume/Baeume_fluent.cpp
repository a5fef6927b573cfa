#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/listen/Zeilenvorlage.h"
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
    kontext.Binde(*pfeil, FluentGlyphe::FuellungProperty,
                  [](const Control& c) { return Suche(c, Farben::TextSekundaer); });
    return pfeil;
}

bool IstGefuellt(const TreeViewItem& item) { return item.IsChecked() != false; }

/// Shows the state of the node; presses are the row's business.
Ref<UIElement> Haken(VorlagenKontext& kontext) {
    auto haken = Neu<FluentGlyphe>();
    haken->SetMargin({2, 2, 2, 2});
    kontext.Binde(*haken, FluentGlyphe::FormProperty, [](const TreeViewItem& item) {
        return !item.IsChecked()   ? GlyphenForm::Strich
               : *item.IsChecked() ? GlyphenForm::Haken
                                   : GlyphenForm::Keine;
    });
    kontext.Binde(*haken, FluentGlyphe::FuellungProperty, [](const TreeViewItem& item) {
        return Suche(item, item.IsLocked() ? Farben::TextAufAkzentAus : Farben::TextAufAkzent);
    });
    auto kasten = Neu<Border>();
    kasten->SetWidth(18);
    kasten->SetHeight(18);
    kasten->SetCornerRadius(Ecken(4));
    kasten->SetBorderThickness({1, 1, 1, 1});
    kasten->SetChild(haken);
    kontext.Binde(*kasten, Border::BackgroundProperty, [](const TreeViewItem& item) {
        return !IstGefuellt(item) ? Suche(item, Farben::AltFlaeche)
                                  : Suche(item, item.IsLocked() ? Farben::AkzentAus : Farben::Akzent);
    });
    kontext.Binde(*kasten, Border::BorderBrushProperty, [](const TreeViewItem& item) {
        return IstGefuellt(item) ? nullptr
                                 : Suche(item, item.IsLocked() ? Farben::RandStarkAus : Farben::RandStark);
    });
    return kasten;
}

Ref<UIElement> Baumzeile(TreeViewItem&, VorlagenKontext& kontext) {
    return FluentZeile(
        kontext,
        TreeViewItem::Zeile(kontext, Pfeil(kontext), {TreeViewItem::Kaestchen(kontext, Haken(kontext))}),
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
