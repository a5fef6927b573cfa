/*
 * Supplies the Fluent styles of Expander and GroupBox, with the templates that they carry. The
 * expander's template stacks a header row and a content border in a DockPanel, and its bindings
 * derive corners, edges, arrow and docking from whether it is open and which way it opens. The
 * group box takes the tree from GroupBox::Aufbau and only makes the header heavier.
 */
#include "ui/controls/inhalt/Expander.h"
#include "ui/controls/inhalt/GroupBox.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;

namespace {

// An expander that opens sideways looks like one that opens downwards.
bool NachOben(const Expander& e) { return e.ExpandDirection() == ExpandDirection::Up; }

/// Open, header and content make one card.
CornerRadius Kopfecken(const Expander& e) {
    // Closed, the header stands alone and keeps all its corners. Open, it is rounded just on the
    // side away from the content: an expander that opens upwards has its header below, so the
    // lower corners stay round.
    if (!e.IsExpanded())
        return e.CornerRadius();
    return NachOben(e) ? CornerRadius{0, 0, 4, 4} : CornerRadius{4, 4, 0, 0};
}
CornerRadius Inhaltsecken(const Expander& e) {
    return NachOben(e) ? CornerRadius{4, 4, 0, 0} : CornerRadius{0, 0, 4, 4};
}

Ref<UIElement> Kopfzeile(VorlagenKontext& kontext) {
    auto pfeil = PathIcon::Mit(nullptr, 12);
    pfeil->SetMargin({16, 0, 0, 0});
    pfeil->SetVerticalAlignment(VerticalAlignment::Center);
    DockPanel::SetDock(*pfeil, Dock::Right);
    kontext.Binde(*pfeil, PathIcon::DataProperty, [](const Expander& e) {
        // The arrow points to where the edge of the content will move. Opening downwards, closed
        // is false == false and gives the arrow down, open is true == false and gives the arrow
        // up. Opening upwards, both are reversed.
        return e.IsExpanded() == NachOben(e) ? Symbole::ChevronUnten() : Symbole::ChevronOben();
    });
    // Reads only IsEnabled, so it takes any Control and not an Expander in particular.
    kontext.Binde(*pfeil, TextElement::ForegroundProperty, [](const Control& c) {
        return Suche(c, c.IsEnabled() ? Farben::TextSekundaer : Farben::TextAus);
    });

    auto kopf = HeaderedContentControl::Kopfdarsteller(kontext);
    kopf->SetValue(FrameworkElement::VerticalAlignmentProperty, VerticalAlignment::Center);
    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(pfeil);
    teile->FuegeHinzu(kopf);

    auto zeile = kontext.Teil(u"PART_Kopfzeile", Neu<Border>());
    zeile->SetMinHeight(48);
    zeile->SetPadding({16, 0, 16, 0});
    zeile->SetChild(teile);
    kontext.Binde(*zeile, Border::BackgroundProperty, Control::BackgroundProperty);
    kontext.Binde(*zeile, Border::BorderBrushProperty, Control::BorderBrushProperty);
    kontext.Binde(*zeile, Border::BorderThicknessProperty, Control::BorderThicknessProperty);
    kontext.Binde(*zeile, Border::CornerRadiusProperty, Kopfecken);
    // The dock is set on the row because the row is what Karte puts into its DockPanel; on an
    // inner element it would not move the header.
    kontext.Binde(*zeile, DockPanel::DockProperty,
                  [](const Expander& e) { return NachOben(e) ? Dock::Bottom : Dock::Top; });
    return zeile;
}

Ref<UIElement> Karte(Expander&, VorlagenKontext& kontext) {
    auto inhalt = Neu<Border>();
    inhalt->SetChild(ContentControl::Darsteller(kontext));
    kontext.Binde(*inhalt, Border::BackgroundProperty, Farben::AltFlaeche);
    kontext.Binde(*inhalt, Border::BorderBrushProperty, Control::BorderBrushProperty);
    kontext.Binde(*inhalt, Border::BorderThicknessProperty, [](const Expander& e) {
        // The side that faces the header has no line, as the header's own border already draws one
        // there; a second would make the seam twice as thick. Opening upwards that is the bottom
        // side, otherwise the top.
        return NachOben(e) ? Thickness{1, 1, 1, 0} : Thickness{1, 0, 1, 1};
    });
    kontext.Binde(*inhalt, Border::CornerRadiusProperty, Inhaltsecken);
    // The content stays in the tree while the expander is closed, and only its visibility changes.
    kontext.Binde(*inhalt, Visual::VisibilityProperty,
                  [](const Expander& e) { return WennSichtbar(e.IsExpanded()); });

    auto karte = Neu<DockPanel>();
    karte->FuegeHinzu(Kopfzeile(kontext));
    karte->FuegeHinzu(inhalt);

    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(karte);
    ZeigeFokus(kontext);
    return wurzel;
}

Ref<UIElement> Gruppe(GroupBox&, VorlagenKontext& kontext) {
    auto wurzel = GroupBox::Aufbau(kontext);
    // GroupBox::Aufbau adds the header first, so index 0 is the header. Setting the weight there
    // and not on the panel leaves the content alone.
    TextElement::SetFontWeight(wurzel->Children[0], 600);
    return wurzel;
}

} // namespace

Ref<Style> Expander::Aussehen() {
    return Stil<Expander>({
        {TemplateProperty, ControlTemplate::Fuer<Expander>(Karte)},
        {BackgroundProperty, Farben::Flaeche},
        {BorderBrushProperty, Farben::Rand},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {CornerRadiusProperty, Ecken(4)},
        {PaddingProperty, {16, 16, 16, 16}},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

Ref<Style> GroupBox::Aussehen() {
    return Stil<GroupBox>({
        {TemplateProperty, ControlTemplate::Fuer<GroupBox>(Gruppe)},
        {BorderBrushProperty, Farben::Trennlinie},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {CornerRadiusProperty, Ecken(4)},
        {PaddingProperty, {12, 12, 12, 12}},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

} // namespace Tervan::UI::Controls
