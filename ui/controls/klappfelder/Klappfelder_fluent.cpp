/*
 * Gives the box and its items their Fluent look. The style of the box carries a template that
 * stacks a drawn surface, the content with its arrow, and the popup in one grid. Colours that
 * depend on the state are bound as functions of the control, while the styles supply the values a
 * user may replace.
 */
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/listen/Zeilenvorlage.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/FluentRand.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

// The first state that applies wins: an open box under the pointer gets FlaecheGedrueckt, not
// FlaecheUeber. The box's own Background therefore shows only while it is enabled, closed and
// without the pointer.
Pinsel Fuellung(const ComboBox& feld) {
    return !feld.IsEnabled()       ? Suche(feld, Farben::FlaecheAus)
           : feld.IsDropDownOpen() ? Suche(feld, Farben::FlaecheGedrueckt)
           : feld.IsPointerOver()  ? Suche(feld, Farben::FlaecheUeber)
                                   : Pinsel(feld.Background());
}

// A BorderBrush set on the box replaces the colour of both the edge and its lower part, as both
// bindings come through here. The style sets none, so normally the theme's colour is used.
Pinsel Rand(const ComboBox& feld, const Farbschluessel& sonst) {
    const Pinsel eigener = feld.BorderBrush();
    return eigener ? eigener : Suche(feld, sonst);
}

Ref<UIElement> Klappfeld(ComboBox&, VorlagenKontext& kontext) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<FluentRand>());
    kontext.Binde(*flaeche, FluentRand::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*flaeche, FluentRand::BackgroundProperty, Fuellung, Blende);
    kontext.Binde(*flaeche, FluentRand::RandProperty,
                  [](const ComboBox& feld) { return Rand(feld, Farben::Rand); });
    kontext.Binde(*flaeche, FluentRand::UntenProperty,
                  [](const ComboBox& feld) { return Rand(feld, Farben::RandUnten); });
    auto pfeil = PathIcon::Mit(Symbole::ChevronUnten(), 12);
    pfeil->SetMargin({0, 0, 11, 0});
    pfeil->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*pfeil, TextElement::ForegroundProperty, [](const Control& c) {
        return Suche(c, c.IsEnabled() ? Farben::TextSekundaer : Farben::TextAus);
    });
    // The arrow is docked and added before the box, so it takes its strip at the right first and
    // the box gets what is left.
    Layout::DockPanel::SetDock(*pfeil, Layout::Dock::Right);
    auto teile = Neu<Layout::DockPanel>();
    teile->FuegeHinzu(pfeil);
    teile->FuegeHinzu(ComboBox::Box(kontext));
    // Applies only while the box is disabled; otherwise the content keeps the Foreground it
    // inherits. The arrow has a binding of its own and is not affected.
    kontext.BindeWenn(
        *teile, TextElement::ForegroundProperty, [](const Control& c) { return !c.IsEnabled(); },
        [](const Control& c) { return Suche(c, Farben::TextAus); });
    auto popup = ComboBox::Klappe(kontext, Klappflaeche(kontext));
    popup->SetVerticalOffset(4);

    // Later children lie over earlier ones, so the surface has to come first or it would cover
    // text and arrow.
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(teile);
    wurzel->FuegeHinzu(popup);
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

// The colours are keys and not finished brushes, so one style serves the light and the dark theme.
Ref<Style> ComboBox::Aussehen() {
    return Stil<ComboBox>({
        {TemplateProperty, ControlTemplate::Fuer<ComboBox>(Klappfeld)},
        {BackgroundProperty, Farben::Flaeche},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {PaddingProperty, Masse::Innenabstand},
        {CornerRadiusProperty, Masse::Eckenradius},
        {BorderThicknessProperty, Thickness{1, 1, 1, 1}},
        {MinHeightProperty, Masse::Schaltflaechenhoehe},
        {MinWidthProperty, 64},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Style> ComboBoxItem::Aussehen() {
    return Stil<ComboBoxItem>({
        {TemplateProperty, ControlTemplate::Fuer<ComboBoxItem>([](ComboBoxItem&, VorlagenKontext& kontext) {
             auto zeile = Neu<Border>();
             zeile->SetChild(Darsteller(kontext));
             // Selected and highlighted are separate states: while the list is open, the keyboard
             // moves the highlight and the selected row stays marked. The cast holds because this
             // template is made for ComboBoxItem.
             return FluentZeile(
                 kontext, zeile,
                 {[](const Control& c) { return Selector::GetIsSelected(c); },
                  [](const Control& c) { return static_cast<const ComboBoxItem&>(c).IsHighlighted(); }});
         })},
        {PaddingProperty, Masse::ZeileAbstand},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {MinHeightProperty, Masse::ZeileHoehe},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

} // namespace Tervan::UI::Controls
