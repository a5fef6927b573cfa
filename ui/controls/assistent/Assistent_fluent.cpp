/*
 * Builds the Fluent look of the wizard and of its steps as element trees, with bindings that work
 * out colours, texts and visibility from the control. Vorlage joins the step column, the page area
 * and the footer; Schrittvorlage joins background, mark, circle and text of one step. The two
 * Aussehen methods at the end put these trees into styles. The wizard's code finds its parts by
 * their PART_ names and fills them, so a name changed here must change there too.
 */
#include "ui/controls/assistent/Wizard.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Tastaturfokus.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/WrapPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;
using Layout::StackPanel;

namespace {

const Farbe SchrittFlaeche{u"Theme.AssistentSchritte", Farben::AltFlaeche};
const Farbe FussFlaeche{u"Theme.AssistentFuss", Farben::AltFlaeche};
const Masswert kreise{WizardStepItem::Kreise, false};

// The wizard --------------------------------------------------------------------------------------

/// The way on has the accent colour.
class Hauptknopf final : public Button {
    TERVAN_KLASSE(Hauptknopf, Button, u"Tervan.UI.Controls")

public:
    bool IstHervorgehoben() const override { return true; }
};

Ref<TextBlock> Text(VorlagenKontext& kontext, std::u16string_view name, const Farbschluessel& farbe) {
    auto text = kontext.Teil(name, Neu<TextBlock>());
    text->SetTextWrapping(TextWrapping::Wrap);
    // Only a starting value: Seite docks the error text to the bottom afterwards.
    DockPanel::SetDock(*text, Dock::Top);
    kontext.Binde(*text, TextElement::ForegroundProperty, farbe);
    return text;
}

// From outside in: the border that can be hidden as a whole, the scroller, the list and the panel
// that Wizard::FuelleSchritte fills.
Ref<UIElement> Schrittleiste(VorlagenKontext& kontext) {
    auto liste = Neu<WizardSchrittliste>();
    liste->SetChild(kontext.Teil(u"PART_Schrittliste", Neu<StackPanel>()));
    auto roller = Neu<Layout::ScrollViewer>();
    roller->SetFocusable(false);
    // Without sideways scrolling a long title has to fit the column, and Schrittvorlage cuts it
    // off with an ellipsis.
    roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
    roller->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    roller->SetContent(liste);
    auto leiste = kontext.Teil(u"PART_Schritte", Neu<Border>());
    leiste->SetWidth(200);
    leiste->SetPadding({8, 16, 8, 16});
    leiste->SetBorderThickness({0, 0, 1, 0});
    leiste->SetChild(roller);
    kontext.Binde(*leiste, Border::BackgroundProperty, SchrittFlaeche);
    kontext.Binde(*leiste, Border::BorderBrushProperty, Control::BorderBrushProperty);
    return leiste;
}

// The buttons have no captions here; Wizard::ZeigeKnoepfe sets text, enabled state and visibility
// at each refresh. In a narrow window they wrap onto a further line.
Ref<UIElement> Fuss(VorlagenKontext& kontext) {
    auto knoepfe = Neu<Layout::WrapPanel>();
    knoepfe->SetHorizontalAlignment(HorizontalAlignment::Right);
    // The arrow keys go round among the buttons, from the last one back to the first.
    Eingabe::KeyboardNavigation::SetDirectionalNavigation(*knoepfe, Eingabe::KeyboardNavigationMode::Cycle);
    const auto nimm = [&](std::u16string_view name, const Ref<Button>& knopf) {
        knopf->SetMinWidth(96);
        knopf->SetMargin({8, 4, 0, 4});
        knoepfe->FuegeHinzu(kontext.Teil(name, knopf));
    };
    nimm(u"PART_Zurueck", Neu<Button>());
    nimm(u"PART_Weiter", Neu<Hauptknopf>());
    nimm(u"PART_Fertig", Neu<Button>());
    nimm(u"PART_Abbrechen", Neu<Button>());

    auto fuss = Neu<Border>();
    fuss->SetPadding({16, 8, 24, 8});
    fuss->SetBorderThickness({0, 1, 0, 0});
    fuss->SetChild(knoepfe);
    kontext.Binde(*fuss, Border::BackgroundProperty, FussFlaeche);
    kontext.Binde(*fuss, Border::BorderBrushProperty, Control::BorderBrushProperty);
    return fuss;
}

Ref<UIElement> Seite(VorlagenKontext& kontext) {
    auto titel = Text(kontext, u"PART_Titel", Farben::TextPrimaer);
    TextElement::SetFontSize(*titel, 20);
    TextElement::SetFontWeight(*titel, 600);
    auto beschreibung = Text(kontext, u"PART_Beschreibung", Farben::TextSekundaer);
    beschreibung->SetMargin({0, 4, 0, 0});
    auto fehler = Text(kontext, u"PART_Fehler", Farben::Kritisch);
    fehler->SetMargin({0, 12, 0, 0});
    // Replaces the Dock::Top that Text has set, so that the error stands below the content.
    DockPanel::SetDock(*fehler, Dock::Bottom);
    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<Border>());
    inhalt->SetMargin({0, 16, 0, 0});

    auto seite = Neu<DockPanel>();
    seite->SetMargin({24, 16, 24, 16});
    // The order counts: a DockPanel gives its last child the room that is left, so the content
    // must come after the error text. The list type is spelled out because the parts have
    // different Ref types.
    for (const Ref<UIElement>& teil :
         std::initializer_list<Ref<UIElement>>{titel, beschreibung, fehler, inhalt})
        seite->FuegeHinzu(teil);
    return seite;
}

/// The steps and what stands beside them. Where both have too little room, the steps stay away.
class Wizardteile final : public DockPanel {
    TERVAN_KLASSE(Wizardteile, DockPanel, u"Tervan.UI.Controls")

protected:
    // Counts on the first child being the border with the steps, as Vorlage adds it. The
    // visibility is set before the base class measures, so the page gets the freed width in the
    // same pass.
    Size MeasureOverride(Size verfuegbar) override {
        // The steps take 200 of the 560, which leaves 360. Less the footer's padding of 16 and 24
        // that is 320, and three buttons of 96 with a margin of 8 need 312.
        constexpr double genug = 560; // for the usual buttons
        Children[0].SetVisibility(WennSichtbar(verfuegbar.Width >= genug));
        return DockPanel::MeasureOverride(verfuegbar);
    }
};

Ref<UIElement> Vorlage(Wizard&, VorlagenKontext& kontext) {
    auto rechts = Neu<Layout::Grid>(); // in the order in which Tab goes through it
    // The footer takes the height it needs and the page gets the rest.
    for (const auto& hoehe : {Layout::GridLength::Star(), Layout::GridLength::Auto()}) {
        auto zeile = Neu<Layout::RowDefinition>();
        zeile->SetHeight(hoehe);
        rechts->RowDefinitions.Add(zeile);
    }
    const auto fuss = Fuss(kontext);
    Layout::Grid::SetRow(*fuss, 1);
    rechts->FuegeHinzu(Seite(kontext));
    rechts->FuegeHinzu(fuss);
    // Two borders, because two sides decide: Wizardteile sets the visibility of this one by width,
    // and FuelleSchritte sets that of PART_Schritte by ShowStepList. On a single element each
    // would overwrite the other.
    auto links = Neu<Border>(); // shown where there is room; the wizard decides about the steps in it
    links->SetChild(Schrittleiste(kontext));
    DockPanel::SetDock(*links, Dock::Left);
    auto teile = Neu<Wizardteile>();
    teile->FuegeHinzu(links);
    teile->FuegeHinzu(rechts);
    auto rahmen = Border::Fuer(kontext);
    rahmen->SetChild(teile);
    return rahmen;
}

// A step ------------------------------------------------------------------------------------------

bool IstJetzt(const WizardStepItem& schritt) { return schritt.State() == WizardStepState::Current; }
bool MitKreis(const Control& c) { return Suche(c, WizardStepItem::Kreise); }

// Being disabled wins over the state, so a disabled step looks the same whether it is done,
// current or still to come.
Pinsel Schrift(const WizardStepItem& schritt) {
    if (!schritt.IsEnabled())
        return Suche(schritt, Farben::TextAus);
    return schritt.State() == WizardStepState::Upcoming ? Suche(schritt, Farben::TextSekundaer)
                                                        : Suche(schritt, Farben::TextPrimaer);
}

// The current step keeps its colour under the pointer. Among the others only those that lead back
// react to it, so the user isn't invited to click on a step that lies ahead.
Pinsel Zeilenflaeche(const WizardStepItem& schritt) {
    if (IstJetzt(schritt))
        return Suche(schritt, Farben::ZeileGewaehlt);
    return schritt.FuehrtZurueck() && schritt.IsPointerOver() ? Suche(schritt, Farben::ZeileUeber)
                                                              : Durchsichtig;
}

Ref<UIElement> Marke(VorlagenKontext& kontext) {
    auto marke = Neu<Border>();
    marke->SetHorizontalAlignment(HorizontalAlignment::Left);
    marke->SetVerticalAlignment(VerticalAlignment::Center);
    marke->SetWidth(3);
    marke->SetHeight(16);
    // Half the width of 3, which makes the ends of the bar round.
    marke->SetCornerRadius(Ecken(1.5));
    kontext.Binde(*marke, Border::BackgroundProperty, Farben::ZeileMarke);
    kontext.Binde(*marke, Visual::VisibilityProperty, [](const WizardStepItem& schritt) {
        return WennSichtbar(IstJetzt(schritt), Visibility::Hidden);
    });
    return marke;
}

// The circle is always built and only hidden when the theme wants none, so a change of theme needs
// no other template.
Ref<UIElement> Kreis(VorlagenKontext& kontext) {
    auto nummer = kontext.Teil(u"PART_Nummer", Neu<TextBlock>());
    nummer->SetHorizontalAlignment(HorizontalAlignment::Center);
    nummer->SetVerticalAlignment(VerticalAlignment::Center);
    TextElement::SetFontSize(*nummer, 12);
    kontext.Binde(*nummer, TextBlock::TextProperty,
                  [](const WizardStepItem& schritt) { return WertText(schritt.Nummer()); });
    // The current number stands on the accent fill and needs the colour made for it; the others
    // share the text's colour.
    kontext.Binde(*nummer, TextElement::ForegroundProperty, [](const WizardStepItem& schritt) {
        return IstJetzt(schritt) ? Suche(schritt, Farben::TextAufAkzent) : Schrift(schritt);
    });
    auto kreis = Neu<Border>();
    kreis->SetWidth(24);
    kreis->SetHeight(24);
    kreis->SetMargin({0, 0, 8, 0});
    // Half of 24, which turns the square into a circle.
    kreis->SetCornerRadius(Ecken(12));
    kreis->SetBorderThickness({1, 1, 1, 1});
    kreis->SetChild(nummer);
    // Fill and outline exclude each other: the current step has a fill and no outline, the others
    // an outline and no fill. Null means that nothing is painted.
    kontext.Binde(*kreis, Border::BackgroundProperty, [](const WizardStepItem& schritt) {
        return IstJetzt(schritt) ? Suche(schritt, Farben::Akzent) : nullptr;
    });
    kontext.Binde(*kreis, Border::BorderBrushProperty, [](const WizardStepItem& schritt) {
        return IstJetzt(schritt) ? nullptr : Suche(schritt, Farben::RandStark);
    });
    kontext.Binde(*kreis, Visual::VisibilityProperty,
                  [](const Control& c) { return WennSichtbar(MitKreis(c)); });
    return kreis;
}

Ref<UIElement> Schrittvorlage(WizardStepItem&, VorlagenKontext& kontext) {
    auto text = kontext.Teil(u"PART_Text", Neu<TextBlock>());
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    text->SetVerticalAlignment(VerticalAlignment::Center);
    text->Automation().SetVerborgen(true); // the step says it
    // Without the circle the number moves into the text, so step 2 with the title "Vorlage" reads
    // "2  Vorlage". With it the number would be there twice.
    kontext.Binde(*text, TextBlock::TextProperty, [](const WizardStepItem& schritt) {
        return MitKreis(schritt) ? schritt.Titel() : WertText(schritt.Nummer()) + u"  " + schritt.Titel();
    });
    kontext.Binde(*text, TextElement::ForegroundProperty, Schrift);
    kontext.Binde(*text, TextElement::FontWeightProperty,
                  [](const WizardStepItem& schritt) { return IstJetzt(schritt) ? 600 : 400; });
    auto teile = Neu<DockPanel>();
    teile->SetMargin({12, 0, 8, 0});
    // The text follows the circle as the last child and so gets the remaining width, which is also
    // where trimming starts.
    teile->FuegeHinzu(Kreis(kontext));
    teile->FuegeHinzu(text);

    auto flaeche = Neu<Border>();
    flaeche->SetCornerRadius(Ecken(4));
    kontext.Binde(*flaeche, Border::BackgroundProperty, Zeilenflaeche, Blende);
    auto wurzel = Neu<Layout::Panel>();
    // The background goes in first so that the mark and the text lie over it.
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(Marke(kontext));
    wurzel->FuegeHinzu(teile);
    return wurzel;
}

} // namespace

// The border brush set here colours more than the frame: the line beside the steps and the one
// above the footer are bound to it as well.
Ref<Style> Wizard::Aussehen() {
    return Stil<Wizard>({
        {TemplateProperty, ControlTemplate::Fuer<Wizard>(Vorlage)},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {BorderBrushProperty, Farben::Trennlinie},
        {CornerRadiusProperty, Ecken(8)},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

Ref<Style> WizardStepItem::Aussehen() {
    return Stil<WizardStepItem>({
        {TemplateProperty, ControlTemplate::Fuer<WizardStepItem>(Schrittvorlage)},
        {MinHeightProperty, 36},
        {MarginProperty, {0, 0, 0, 2}},
    });
}

} // namespace Tervan::UI::Controls
