#include "basis/text/Text.h"
#include "ui/controls/eigenschaften/PropertyGridItem.h"
#include "ui/controls/eigenschaften/Spaltenpaar.h"
#include "ui/controls/farben/ColorPicker.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/rollen/Thumb.h"
#include "ui/controls/suche/SearchBox.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/larix/Werteleser.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;
using Art = PropertyGridItem::Art;

namespace {

const Mass<double> Zeilenhoehe{u"Theme.EigenschaftHoehe", 28};

bool IstGewaehlt(const Control& zeile) { return Selector::GetIsSelected(zeile); }

// Rows ----------------------------------------------------------------------------------------------------

Ref<TextBlock> Text() {
    auto text = Neu<TextBlock>();
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    text->SetVerticalAlignment(VerticalAlignment::Center);
    text->Automation().SetVerborgen(true); // the row itself says it
    return text;
}

/// What all rows stand on.
Ref<Layout::Grid> Zeilenflaeche(VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    flaeche->SetBorderThickness({0, 0, 0, 1});
    kontext.Binde(*flaeche, Border::BorderBrushProperty, Farben::Trennlinie);
    kontext.Binde(*flaeche, Border::BackgroundProperty, [](const Control& c) {
        return IstGewaehlt(c)      ? Suche(c, Farben::ZeileGewaehlt)
               : c.IsPointerOver() ? Suche(c, Farben::ZeileUeber)
                                   : Durchsichtig;
    });
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    kontext.Binde(*wurzel, TextElement::ForegroundProperty, [](const Control& c) {
        return c.IsEnabled() ? TextElement::WirksamerVordergrund(c) : Pinsel(Suche(c, Farben::TextAus));
    });
    return wurzel;
}

Ref<UIElement> Kopfzeile(PropertyGridCategory&, VorlagenKontext& kontext) {
    auto pfeil = Neu<FluentGlyphe>();
    pfeil->SetWidth(10);
    pfeil->SetHeight(10);
    pfeil->SetMargin({7, 0, 7, 0});
    pfeil->SetVerticalAlignment(VerticalAlignment::Center);
    DockPanel::SetDock(*pfeil, Dock::Left);
    kontext.Binde(*pfeil, FluentGlyphe::FormProperty, [](const PropertyGridCategory& k) {
        return k.IsExpanded() ? GlyphenForm::PfeilUnten : GlyphenForm::PfeilRechts;
    });
    kontext.Binde(*pfeil, FluentGlyphe::FuellungProperty, Farben::TextSekundaer);
    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(pfeil);
    teile->FuegeHinzu(ContentControl::Darsteller(kontext));
    auto wurzel = Zeilenflaeche(kontext);
    wurzel->FuegeHinzu(teile);
    ZeigeFokus(kontext);
    return wurzel;
}

Pinsel Farbe(const PropertyGridItem& zeile) {
    const auto farbe = Markup::Werteleser::Farbe(zeile.Eintrag().Wert);
    return farbe ? Neu<Media::SolidColorBrush>(*farbe) : nullptr;
}

Ref<UIElement> Farbfeld(VorlagenKontext& kontext) {
    auto feld = Neu<Border>();
    feld->SetWidth(14);
    feld->SetHeight(14);
    feld->SetMargin({0, 0, 6, 0});
    feld->SetCornerRadius(Ecken(3));
    feld->SetBorderThickness({1, 1, 1, 1});
    feld->SetVerticalAlignment(VerticalAlignment::Center);
    DockPanel::SetDock(*feld, Dock::Left);
    kontext.Binde(*feld, Border::BackgroundProperty, Farbe);
    kontext.Binde(*feld, Border::BorderBrushProperty, Farben::RandStark);
    kontext.Binde(*feld, Visual::VisibilityProperty,
                  [](const PropertyGridItem& z) { return WennSichtbar(Farbe(z) != nullptr); });
    return feld;
}

Ref<UIElement> Haken(VorlagenKontext& kontext) {
    auto kasten = Neu<CheckBox>();
    kasten->SetFocusable(false); // the row switches it, too
    kasten->SetMinHeight(0);
    kasten->SetMinWidth(0);
    kasten->SetHorizontalAlignment(HorizontalAlignment::Left);
    kasten->Automation().SetVerborgen(true);
    kontext.Binde(*kasten, CheckBox::IsCheckedProperty,
                  [](const PropertyGridItem& z) { return std::optional(z.Eintrag().Wert == u"True"); });
    kontext.Binde(*kasten, UIElement::IsEnabledProperty,
                  [](const PropertyGridItem& z) { return !z.Eintrag().NurLesbar; });
    return kasten;
}

Ref<Control> Auswahlfeld(VorlagenKontext& kontext, const PropertyGridItem& zeile) {
    auto feld = Neu<ComboBox>();
    feld->SetPadding({5, 0, 0, 0});
    for (std::u16string_view name : Teile(zeile.Eintrag().Werttyp->Mitglieder()->Namen, u','))
        feld->Items().Add(Trimme(name));
    kontext.Binde(*feld, ComboBox::SelectedItemProperty, [](const PropertyGridItem& z) -> Ref<Objekt> {
        return z.Eintrag().Wert.empty() ? nullptr : Verpacke(z.Eintrag().Wert);
    });
    return feld;
}

Ref<Control> Textfeld(VorlagenKontext& kontext) {
    auto feld = Neu<TextBox>();
    feld->SetPadding({5, 2, 5, 2});
    kontext.Binde(*feld, TextBox::TextProperty, [](const PropertyGridItem& z) { return z.Eintrag().Wert; });
    kontext.Binde(*feld, TextBox::IsReadOnlyProperty,
                  [](const PropertyGridItem& z) { return z.Eintrag().NurLesbar; });
    return feld;
}

Ref<UIElement> Farbwaehler(VorlagenKontext& kontext) {
    auto waehler = kontext.Teil(u"PART_Farbe", Neu<ColorPicker>());
    waehler->SetMinHeight(24);
    waehler->SetPadding({4, 1, 4, 1});
    waehler->SetHorizontalAlignment(HorizontalAlignment::Right);
    kontext.Binde(*waehler, ColorPicker::ColorProperty, &PropertyGridItem::Farbe);
    kontext.Binde(*waehler, Visual::VisibilityProperty,
                  [](const Control& c) { return WennSichtbar(IstGewaehlt(c)); });
    return waehler;
}

/// Comes when the row is first selected.
void BaueEditor(VorlagenKontext& kontext) {
    auto& zeile = static_cast<PropertyGridItem&>(kontext.Ziel());
    if (zeile.WertArt() == Art::Schalter)
        return;
    const bool waehlt = zeile.WertArt() == Art::Auswahl && !zeile.Eintrag().NurLesbar;
    auto editor = kontext.Teil(u"PART_Editor", waehlt ? Auswahlfeld(kontext, zeile) : Textfeld(kontext));
    editor->SetMinHeight(0);
    editor->SetHorizontalAlignment(HorizontalAlignment::Stretch);
    editor->SetMargin({-6, 1, 1, 2});
    editor->Automation().SetName(zeile.Eintrag().Name);
    kontext.Binde(*editor, Visual::VisibilityProperty,
                  [](const Control& c) { return WennSichtbar(IstGewaehlt(c)); });
    auto* platz = static_cast<Layout::Panel*>(kontext.FindeTeil(u"PART_Wert"));
    platz->FuegeHinzu(editor);
    if (zeile.WertArt() == Art::Farbe && !zeile.Eintrag().NurLesbar) {
        editor->SetMargin({-6, 1, 62, 2});
        platz->FuegeHinzu(Farbwaehler(kontext));
        zeile.VerbindeFarbwaehler();
    }
}

Ref<UIElement> Wert(PropertyGridItem& zeile, VorlagenKontext& kontext) {
    auto wert = kontext.Teil(u"PART_Wert", Neu<Layout::Grid>());
    wert->SetBackground(Durchsichtig);
    if (zeile.WertArt() == Art::Schalter) {
        wert->FuegeHinzu(Haken(kontext));
        return wert;
    }
    auto text = Text();
    kontext.Binde(*text, TextBlock::TextProperty, [](const PropertyGridItem& z) { return z.Eintrag().Wert; });
    kontext.Binde(*text, TextElement::ForegroundProperty, [](const PropertyGridItem& z) {
        return Suche(z, !z.IsEnabled()          ? Farben::TextAus
                        : z.Eintrag().NurLesbar ? Farben::TextSekundaer
                                                : Farben::TextPrimaer);
    });
    auto anzeige = Neu<DockPanel>();
    if (zeile.WertArt() == Art::Farbe)
        anzeige->FuegeHinzu(Farbfeld(kontext));
    anzeige->FuegeHinzu(text);
    kontext.Binde(*anzeige, Visual::VisibilityProperty,
                  [](const Control& c) { return WennSichtbar(!IstGewaehlt(c), Visibility::Hidden); });
    wert->FuegeHinzu(anzeige);
    return wert;
}

Ref<UIElement> Zeile(PropertyGridItem& zeile, VorlagenKontext& kontext) {
    auto name = Text();
    name->SetText(zeile.Kurzname());
    if (constexpr size_t lang = 16; zeile.Eintrag().Name.size() > lang)
        ToolTipService::SetToolTip(*name, Verpacke(zeile.Eintrag().Name));
    name->SetMargin({24, 0, 8, 0});
    kontext.Binde(*name, TextElement::FontWeightProperty,
                  [](const PropertyGridItem& z) { return z.Eintrag().IstGesetzt ? 600 : 400; });
    auto spalten = Neu<Spaltenpaar>();
    spalten->FuegeHinzu(name);
    spalten->FuegeHinzu(Wert(zeile, kontext));
    auto wurzel = Zeilenflaeche(kontext);
    wurzel->FuegeHinzu(spalten);
    kontext.Spaeter(Selector::IsSelectedProperty, BaueEditor);
    ZeigeFokus(kontext);
    return wurzel;
}

// The grid ------------------------------------------------------------------------------------------------

Ref<UIElement> Kopf(VorlagenKontext& kontext) {
    auto knopf = kontext.Teil(u"PART_Alphabetisch", Neu<ToggleButton>());
    knopf->SetContent(u"A–Z");
    knopf->SetWidth(40);
    knopf->SetPadding({});
    knopf->SetMargin({4, 0, 0, 0});
    knopf->Automation().SetName(Standardtexte::Text(Standardtext::Alphabetisch));
    ToolTipService::SetToolTip(*knopf, Standardtexte::Text(Standardtext::Alphabetisch));
    Layout::Grid::SetColumn(*knopf, 1);
    kontext.Binde(*knopf, ToggleButton::IsCheckedProperty,
                  [](const PropertyGrid& raster) { return std::optional(!raster.IsCategorized()); });

    auto kopf = Neu<Layout::Grid>();
    for (const Layout::GridLength breite : {Layout::GridLength::Star(), Layout::GridLength::Auto()}) {
        auto spalte = Neu<Layout::ColumnDefinition>();
        spalte->SetWidth(breite);
        kopf->ColumnDefinitions.Add(spalte);
    }
    kopf->SetMargin({4, 4, 4, 4});
    kopf->FuegeHinzu(kontext.Teil(u"PART_Suche", Neu<SearchBox>())); // Tab comes here first
    kopf->FuegeHinzu(knopf);
    DockPanel::SetDock(*kopf, Dock::Top);
    return kopf;
}

/// Can be seized over the line between the columns, in all rows.
Ref<UIElement> Teiler(VorlagenKontext& kontext) {
    auto griff = kontext.Teil(u"PART_Teiler", Neu<Thumb>());
    griff->SetTemplate(ControlTemplate::Fuer<Thumb>([](Thumb&, VorlagenKontext&) {
        auto flaeche = Neu<Border>();
        flaeche->SetBackground(Durchsichtig);
        return flaeche;
    }));
    griff->SetWidth(6);
    griff->SetMinWidth(0);
    griff->SetMargin({0, 0, -1, 0});
    griff->SetHorizontalAlignment(HorizontalAlignment::Right);
    griff->SetVerticalAlignment(VerticalAlignment::Stretch);
    griff->SetFocusable(false);
    griff->SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::SizeWE));
    griff->Automation().SetVerborgen(true);
    auto spalten = Neu<Spaltenpaar>();
    spalten->FuegeHinzu(griff);
    return spalten;
}

Ref<UIElement> Raster(PropertyGrid&, VorlagenKontext& kontext) {
    auto liste = kontext.Teil(u"PART_Liste", Neu<ListBox>());
    liste->SetPadding({});
    liste->SetBorderThickness({});
    auto inhalt = Neu<Layout::Grid>();
    inhalt->FuegeHinzu(liste);
    inhalt->FuegeHinzu(Teiler(kontext));

    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(Kopf(kontext));
    teile->FuegeHinzu(inhalt);
    auto rahmen = Border::Fuer(kontext);
    rahmen->SetChild(teile);
    return rahmen;
}

} // namespace

Ref<Style> PropertyGridCategory::Aussehen() {
    return Stil<PropertyGridCategory>({
        {TemplateProperty, ControlTemplate::Fuer<PropertyGridCategory>(Kopfzeile)},
        {MinHeightProperty, Zeilenhoehe},
        {TextElement::FontWeightProperty, 600},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Style> PropertyGridItem::Aussehen() {
    return Stil<PropertyGridItem>({
        {TemplateProperty, ControlTemplate::Fuer<PropertyGridItem>(Zeile)},
        {MinHeightProperty, Zeilenhoehe},
    });
}

Ref<Style> PropertyGrid::Aussehen() {
    return Stil<PropertyGrid>({
        {TemplateProperty, ControlTemplate::Fuer<PropertyGrid>(Raster)},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

} // namespace Tervan::UI::Controls
