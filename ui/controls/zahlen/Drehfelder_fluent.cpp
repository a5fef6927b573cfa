/*
 * Builds the visual trees of ButtonSpinner and DomainUpDown and the default look of the former.
 * Drehfeld lays out a grid of five columns with the content in the middle, and Lage decides from
 * the theme and the chosen side which cell each button gets. Auswahlfeld puts a text box without a
 * frame into such a spinner and adds a line that shows while the box has the focus. The part names
 * set here are the ones the controls look up later, so both sides must agree on them.
 */
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/ButtonSpinner.h"
#include "ui/controls/zahlen/DomainUpDown.h"
#include "ui/controls/zahlen/Drehknopf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Grid;

namespace {

const Mass<double> DrehknopfBreite{u"Theme.DrehknopfBreite", 28};
const Masswert geteilt{ButtonSpinner::Geteilt, false}, uebereinander{ButtonSpinner::Uebereinander, false};
const Farbe DrehknopfTrenner{u"Theme.DrehknopfTrenner", Farben::Rand};

struct Platz {
    int32_t Spalte, Zeile, Zeilen;
};
/// At both ends of the content, or at one: above each other or side by side, the upper one outside.
Platz Lage(const ButtonSpinner& feld, bool mehr) {
    const bool rechts = feld.ButtonSpinnerLocation() == Location::Right;
    // Asked first, so a theme that sets both keys gets the buttons at both ends, and the side
    // chosen on the control has no effect.
    if (Suche(feld, ButtonSpinner::Geteilt))
        return {mehr ? 4 : 0, 0, 2};
    if (Suche(feld, ButtonSpinner::Uebereinander))
        return {rechts ? 3 : 1, mehr ? 0 : 1, 1};
    // Columns 0 and 1 lie left of the content, 3 and 4 right of it. On the right, Increase gets 4
    // and Decrease 3; on the left, 0 and 1.
    return {rechts ? (mehr ? 4 : 3) : (mehr ? 0 : 1), 0, 2};
}

template <bool Mehr>
Ref<UIElement> Knopf(VorlagenKontext& kontext) {
    auto knopf = kontext.Teil(Mehr ? u"PART_IncreaseButton" : u"PART_DecreaseButton", Neu<Drehknopf>(Mehr));
    kontext.Binde(*knopf, Control::BorderBrushProperty, DrehknopfTrenner);
    kontext.Binde(*knopf, Control::BorderThicknessProperty, [](const ButtonSpinner& feld) {
        // The separator is drawn on the side that faces the content: left for columns 3 and 4,
        // right for 0 and 1.
        return Lage(feld, Mehr).Spalte > 1 ? Thickness{1, 0, 0, 0} : Thickness{0, 0, 1, 0};
    });
    kontext.Binde(*knopf, FrameworkElement::WidthProperty,
                  [](const ButtonSpinner& feld) { return Suche(feld, DrehknopfBreite, 24); });
    kontext.Binde(*knopf, Visual::VisibilityProperty,
                  [](const ButtonSpinner& feld) { return WennSichtbar(feld.ShowButtonSpinner()); });
    kontext.Binde(*knopf, Grid::ColumnProperty,
                  [](const ButtonSpinner& feld) { return Lage(feld, Mehr).Spalte; });
    kontext.Binde(*knopf, Grid::RowProperty,
                  [](const ButtonSpinner& feld) { return Lage(feld, Mehr).Zeile; });
    kontext.Binde(*knopf, Grid::RowSpanProperty,
                  [](const ButtonSpinner& feld) { return Lage(feld, Mehr).Zeilen; });
    return knopf;
}

Ref<UIElement> Drehfeld(ButtonSpinner&, VorlagenKontext& kontext) {
    auto teile = Neu<Grid>();
    // Only the middle column takes the spare width. The others are as wide as their button, so
    // those without one, or with a hidden one, take no room.
    for (const bool anteil : {false, false, true, false, false}) {
        auto spalte = Neu<Layout::ColumnDefinition>();
        spalte->SetWidth(anteil ? Layout::GridLength::Star(1) : Layout::GridLength::Auto());
        teile->ColumnDefinitions.Add(spalte);
    }
    // Two rows serve buttons above each other; whatever isn't stacked spans both.
    for (int i = 0; i < 2; i++)
        teile->RowDefinitions.Add(Neu<Layout::RowDefinition>());
    auto inhalt = ContentControl::Darsteller(kontext);
    Grid::SetColumn(*inhalt, 2);
    Grid::SetRowSpan(*inhalt, 2);
    teile->FuegeHinzu(inhalt);
    teile->FuegeHinzu(Knopf<true>(kontext));
    teile->FuegeHinzu(Knopf<false>(kontext));
    auto rahmen = Border::Fuer(kontext);
    rahmen->SetChild(teile);
    return rahmen;
}

Ref<UIElement> Auswahlfeld(DomainUpDown&, VorlagenKontext& kontext) {
    auto text = kontext.Teil(u"PART_Text", Neu<TextBox>());
    // Background, border and minimum height are dropped because the spinner around the field draws
    // the frame and sets the height.
    text->SetTemplate(TextBoxBase::PlatzhalterVorlage());
    text->SetBackground(nullptr);
    text->SetBorderThickness({});
    kontext.Binde(*text, Control::PaddingProperty, Control::PaddingProperty);
    text->SetMinHeight(0);
    text->SetVerticalAlignment(VerticalAlignment::Center);

    // SperreEnden opens and closes its directions, and Gedreht accepts Spin from this part alone.
    auto spinner = kontext.Teil(u"PART_Spinner", Neu<ButtonSpinner>());
    spinner->Automation().SetRolle(Automation::AutomationRolle::Keine); // the control says it
    // The style of ButtonSpinner aligns it to the left; inside this control it has to fill the
    // width.
    spinner->SetHorizontalAlignment(HorizontalAlignment::Stretch);
    spinner->SetContent(text);

    auto linie = Neu<Border>(); // as other fields have it while one types
    linie->SetHeight(2);
    linie->SetVerticalAlignment(VerticalAlignment::Bottom);
    // The line lies over the bottom edge of the field, so a press there must go through to what is
    // below.
    linie->SetIsHitTestVisible(false);
    linie->SetCornerRadius({0, 0, 4, 4});
    linie->SetVisibility(Visibility::Hidden);
    kontext.Binde(*linie, Border::BackgroundProperty, Farben::Akzent);
    // One handler serves both events by reading the present focus. It holds the line weakly and so
    // doesn't keep it alive on its own.
    for (const auto* fokus : {&UIElement::GotFocusEvent, &UIElement::LostFocusEvent})
        text->AddHandler(*fokus,
                         [linie = Schwach<UIElement>(linie.get())](UIElement& feld, RoutedEventArgs&) {
                             if (const auto halt = linie.Hole())
                                 halt->SetVisibility(WennSichtbar(feld.IsFocused(), Visibility::Hidden));
                         });
    auto wurzel = Neu<Grid>();
    wurzel->FuegeHinzu(spinner);
    wurzel->FuegeHinzu(linie);
    return wurzel;
}

} // namespace

ControlTemplate* ButtonSpinner::StandardVorlage() const {
    // Created at the first call and shared by all instances, so Drehfeld must take what differs
    // between them from bindings.
    static const auto vorlage = ControlTemplate::Fuer<ButtonSpinner>(Drehfeld);
    return vorlage.get();
}
Ref<Style> ButtonSpinner::Aussehen() {
    return Stil<ButtonSpinner>({
        {BackgroundProperty, Farben::Flaeche},
        {BorderBrushProperty, Farben::Rand},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {CornerRadiusProperty, Masse::FeldRadius},
        {PaddingProperty, Masse::FeldAbstand},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
        {MinHeightProperty, Masse::FeldHoehe},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
    });
}
ControlTemplate* DomainUpDown::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<DomainUpDown>(Auswahlfeld);
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
