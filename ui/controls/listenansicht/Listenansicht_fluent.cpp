#include "ui/controls/listenansicht/GridView.h"
#include "ui/controls/listenansicht/ListViewPanel.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/TableLayoutPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

Ref<Border> Flaeche(VorlagenKontext& kontext, Thickness linie) {
    auto flaeche = Neu<Border>();
    flaeche->SetBorderThickness(linie);
    kontext.Binde(*flaeche, Border::BorderBrushProperty, Layout::TableLayoutPanel::Gitterlinie);
    return flaeche;
}

Ref<UIElement> Gruppenkopf(ListViewGroupHeader&, VorlagenKontext& kontext) {
    auto pfeil = Neu<FluentGlyphe>();
    pfeil->SetWidth(12);
    pfeil->SetHeight(12);
    pfeil->SetMargin({4, 0, 4, 0});
    kontext.Binde(*pfeil, FluentGlyphe::FormProperty, [](const ListViewGroupHeader& kopf) {
        return kopf.Zu() ? GlyphenForm::PfeilRechts : GlyphenForm::PfeilUnten;
    });
    kontext.Binde(*pfeil, FluentGlyphe::FuellungProperty, Farben::TextPrimaer);
    auto text = Neu<TextBlock>();
    text->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*text, TextBlock::TextProperty, ListViewGroupHeader::TextProperty);
    auto panel = Neu<Layout::DockPanel>();
    panel->FuegeHinzu(pfeil);
    panel->FuegeHinzu(text);
    auto flaeche = Flaeche(kontext, {0, 0, 0, 1});
    kontext.Binde(*flaeche, Border::BackgroundProperty, Farben::GitterKopf);
    flaeche->SetChild(panel);
    return flaeche;
}

Ref<UIElement> Spaltenkopf(GridViewColumnHeader&, VorlagenKontext& kontext) {
    auto flaeche = Flaeche(kontext, {0, 0, 1, 0});
    flaeche->SetChild(ContentControl::Darsteller(kontext));
    return flaeche;
}

} // namespace

Ref<Style> ListViewGroupHeader::Aussehen() {
    return Stil<ListViewGroupHeader>({
        {TemplateProperty, ControlTemplate::Fuer<ListViewGroupHeader>(Gruppenkopf)},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

Ref<Style> GridViewColumnHeader::Aussehen() {
    return Stil<GridViewColumnHeader>({
        {TemplateProperty, ControlTemplate::Fuer<GridViewColumnHeader>(Spaltenkopf)},
        {TextElement::ForegroundProperty, Farben::TextSekundaer},
        {PaddingProperty, Thickness{10, 4, 6, 4}}, // rows begin 4 further right, cells another 6
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

} // namespace Tervan::UI::Controls
