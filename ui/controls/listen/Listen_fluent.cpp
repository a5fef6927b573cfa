#include "ui/controls/listen/CheckedListBox.h"
#include "ui/controls/listen/Zeilenvorlage.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

double Markenbreite(const Control& c) { return Suche(c, Masse::MarkeBreite); }

Ref<Border> Marke(VorlagenKontext& kontext, Zeilenfragen fragen) {
    auto marke = kontext.Teil(u"PART_Auswahl", Neu<Border>());
    marke->SetHorizontalAlignment(HorizontalAlignment::Left);
    marke->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*marke, FrameworkElement::WidthProperty, Markenbreite);
    kontext.Binde(*marke, FrameworkElement::HeightProperty,
                  [](const Control& c) { return Suche(c, Masse::MarkeHoehe); });
    kontext.Binde(*marke, Border::CornerRadiusProperty,
                  [](const Control& c) { return Ecken(Markenbreite(c) / 2); });
    kontext.Binde(*marke, Border::BackgroundProperty, Farben::ZeileMarke);
    kontext.Binde(*marke, Visual::VisibilityProperty, [fragen](const Control& c) {
        return WennSichtbar(fragen.Gewaehlt(c) && Markenbreite(c) > 0, Visibility::Hidden);
    });
    return marke;
}

Pinsel Zeilenflaeche(const Control& c, Zeilenfragen fragen) {
    if (!c.IsEnabled())
        return nullptr;
    const bool hervor = fragen.Hervorgehoben(c);
    if (fragen.Gewaehlt(c))
        return Suche(c, c.IsPointerOver() || hervor ? Farben::ZeileGewaehltUeber : Farben::ZeileGewaehlt);
    return hervor              ? Suche(c, Farben::ZeileFokus)
           : c.IsPointerOver() ? Suche(c, Farben::ZeileUeber)
                               : Durchsichtig;
}

Pinsel Zeilenschrift(const Control& c, Zeilenfragen fragen) {
    if (c.IsEnabled() && fragen.Gewaehlt(c))
        return Suche(c, Farben::ZeileGewaehltText);
    if (c.IsEnabled() && fragen.Hervorgehoben(c))
        return Suche(c, Farben::ZeileFokusText);
    return TextElement::WirksamerVordergrund(c);
}

} // namespace

Ref<UIElement> FluentZeile(VorlagenKontext& kontext, const Ref<Border>& zeile, Zeilenfragen fragen) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(
        *flaeche, Border::BackgroundProperty, [fragen](const Control& c) { return Zeilenflaeche(c, fragen); },
        Blende);

    kontext.Binde(*zeile, TextElement::ForegroundProperty,
                  [fragen](const Control& c) { return Zeilenschrift(c, fragen); });

    auto wurzel = Neu<Layout::Grid>();
    wurzel->SetMargin({4, 3, 4, 3}); // the frame of the focus stands there, where no list cuts it off
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(Marke(kontext, fragen));
    wurzel->FuegeHinzu(zeile);
    for (FrameworkElement* teil : {flaeche.get(), zeile.get()})
        teil->SetMargin({0, -1, 0, -1});
    ZeigeFokus(kontext);
    return wurzel;
}

namespace {

Ref<UIElement> Kastenzeile(CheckedListBoxItem&, VorlagenKontext& kontext) {
    auto kasten = Neu<CheckBox>();
    kasten->SetIsThreeState(true);
    kasten->SetIsHitTestVisible(false); // presses are the list's business
    kasten->SetFocusable(false);
    kasten->SetMargin({8, 0, 0, 0}); // beside the mark of selected rows
    kasten->SetWidth(CheckedListBox::Kastenbreite);
    kasten->SetVerticalAlignment(VerticalAlignment::Center);
    kasten->Automation().SetVerborgen(true);
    Layout::DockPanel::SetDock(*kasten, Layout::Dock::Left);
    kontext.Binde(*kasten, CheckBox::IsCheckedProperty, [](const CheckedListBoxItem& zeile) {
        return zeile.Zustand() == CheckState::Indeterminate
                   ? std::optional<bool>()
                   : std::optional(zeile.Zustand() == CheckState::Checked);
    });
    auto panel = Neu<Layout::DockPanel>();
    panel->FuegeHinzu(kasten);
    panel->FuegeHinzu(ContentControl::Darsteller(kontext));
    auto zeile = Neu<Border>();
    zeile->SetChild(panel);
    return FluentZeile(kontext, zeile, {[](const Control& c) { return Selector::GetIsSelected(c); }});
}

} // namespace

Ref<Style> CheckedListBoxItem::Aussehen() {
    return Stil<CheckedListBoxItem>({
        {TemplateProperty, ControlTemplate::Fuer<CheckedListBoxItem>(Kastenzeile)},
        {PaddingProperty, Masse::ZeileAbstand},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {MinHeightProperty, Masse::ZeileHoehe},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Style> ListBox::Aussehen() {
    return Stil<ListBox>({
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {PaddingProperty, Thickness{0, 2, 0, 2}},
    });
}

Ref<Style> ListBoxItem::Aussehen() {
    return Stil<ListBoxItem>({
        {TemplateProperty, ControlTemplate::Fuer<ListBoxItem>([](ListBoxItem&, VorlagenKontext& kontext) {
             auto zeile = Neu<Border>();
             zeile->SetChild(Darsteller(kontext));
             return FluentZeile(kontext, zeile,
                                {[](const Control& c) { return Selector::GetIsSelected(c); }});
         })},
        {PaddingProperty, Masse::ZeileAbstand},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {MinHeightProperty, Masse::ZeileHoehe},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

} // namespace Tervan::UI::Controls
