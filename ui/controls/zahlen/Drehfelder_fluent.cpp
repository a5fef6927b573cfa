#include "ui/controls/knoepfe/RepeatButton.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/ButtonSpinner.h"
#include "ui/controls/zahlen/DomainUpDown.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Grid;

namespace {

const Mass<double> DrehknopfBreite{u"Theme.DrehknopfBreite", 28};
const Farbe DrehknopfTrenner{u"Theme.DrehknopfTrenner", Farben::Rand};

/// To the right of the content the lower one comes first, to its left the upper one.
template <bool Mehr>
int32_t Spalte(const ButtonSpinner& feld) {
    const bool rechts = feld.ButtonSpinnerLocation() == Location::Right;
    return rechts ? (Mehr ? 4 : 3) : (Mehr ? 0 : 1);
}

template <bool Mehr>
Ref<UIElement> Drehknopf(VorlagenKontext& kontext) {
    auto knopf = kontext.Teil(Mehr ? u"PART_IncreaseButton" : u"PART_DecreaseButton", Neu<RepeatButton>());
    knopf->SetContent(PathIcon::Mit(Mehr ? Symbole::ChevronOben() : Symbole::ChevronUnten(), 12));
    knopf->SetBackground(nullptr);
    knopf->SetCornerRadius({});
    knopf->SetPadding({});
    knopf->SetMinHeight(0);
    knopf->SetHorizontalAlignment(HorizontalAlignment::Stretch);
    knopf->SetVerticalAlignment(VerticalAlignment::Stretch);

    auto platz = Neu<Border>();
    platz->SetChild(knopf);
    kontext.Binde(*platz, Border::BorderBrushProperty,
                  [](const ButtonSpinner& feld) { return Suche(feld, DrehknopfTrenner); });
    kontext.Binde(*platz, Border::BorderThicknessProperty, [](const ButtonSpinner& feld) {
        return Spalte<Mehr>(feld) > 1 ? Thickness{1, 0, 0, 0} : Thickness{0, 0, 1, 0};
    });
    kontext.Binde(*platz, FrameworkElement::WidthProperty,
                  [](const ButtonSpinner& feld) { return Suche(feld, DrehknopfBreite, 24); });
    kontext.Binde(*platz, Visual::VisibilityProperty,
                  [](const ButtonSpinner& feld) { return WennSichtbar(feld.ShowButtonSpinner()); });
    kontext.Binde(*platz, Grid::ColumnProperty, Spalte<Mehr>);
    return platz;
}

Ref<UIElement> Drehfeld(ButtonSpinner&, VorlagenKontext& kontext) {
    auto teile = Neu<Grid>();
    for (const bool anteil : {false, false, true, false, false}) {
        auto spalte = Neu<Layout::ColumnDefinition>();
        spalte->SetWidth(anteil ? Layout::GridLength::Star(1) : Layout::GridLength::Auto());
        teile->ColumnDefinitions.Add(spalte);
    }
    auto inhalt = ContentControl::Darsteller(kontext);
    Grid::SetColumn(*inhalt, 2);
    teile->FuegeHinzu(inhalt);
    teile->FuegeHinzu(Drehknopf<true>(kontext));
    teile->FuegeHinzu(Drehknopf<false>(kontext));
    auto rahmen = Border::Fuer(kontext);
    rahmen->SetChild(teile);
    return rahmen;
}

Ref<UIElement> Auswahlfeld(DomainUpDown&, VorlagenKontext& kontext) {
    auto text = kontext.Teil(u"PART_Text", Neu<TextBox>());
    text->SetTemplate(TextBoxBase::PlatzhalterVorlage());
    text->SetBackground(nullptr);
    text->SetBorderThickness({});
    text->SetPadding({});
    text->SetMinHeight(0);
    text->SetVerticalAlignment(VerticalAlignment::Center);

    auto spinner = kontext.Teil(u"PART_Spinner", Neu<ButtonSpinner>());
    spinner->SetHorizontalAlignment(HorizontalAlignment::Stretch);
    spinner->SetContent(text);
    return spinner;
}

} // namespace

Ref<Style> ButtonSpinner::Aussehen() {
    return Stil<ButtonSpinner>({
        {TemplateProperty, ControlTemplate::Fuer<ButtonSpinner>(Drehfeld)},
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
Ref<Style> DomainUpDown::Aussehen() {
    return Stil<DomainUpDown>({{TemplateProperty, ControlTemplate::Fuer<DomainUpDown>(Auswahlfeld)}});
}

} // namespace Tervan::UI::Controls
