/*
 * Gives the two buttons their Fluent look. Each Aussehen builds a style whose template creates the
 * visual parts and binds their properties to the button, partly through functions that look up
 * theme values with Suche. The DropDownButton reuses the ordinary Fluent button around its content
 * and arrow; the SplitButton gets a grid of two Knopfhaelfte parts with a divider between them.
 * The names of these parts are a contract, since SplitButton::OnApplyTemplate finds them by name
 * and its click handling rests on that.
 */
#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/klappknoepfe/SplitButton.h"
#include "ui/controls/knoepfe/Knopfvorlage.h"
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
using Layout::GridLength;

namespace {

const Farbe UmschaltknopfAn{u"Theme.UmschaltknopfAn", Farben::Akzent};
const Farbe Trennerfarbe{u"Theme.KlappknopfTrenner", Farben::Rand};
// One value chooses between two looks: at 0 a line of width 1 divides the halves; above 0 that
// much space stays empty between them.
const Mass<double> TrennerAbstand{u"Theme.KlappknopfTrennerAbstand", 0},
    PfeilBreite{u"Theme.KlappknopfPfeilBreite", 36};

/// One half. Switched on, it is drawn in the accent colour, whatever the pointer does.
class Knopfhaelfte final : public Button {
    TERVAN_KLASSE(Knopfhaelfte, Button, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(bool, IstAn)
    bool IstHervorgehoben() const override { return IstAn(); }
};
TERVAN_DEFINIERE(Knopfhaelfte, IstAnProperty);

double Luecke(const Control& knopf) { return Suche(knopf, TrennerAbstand); }

/// The corners of one half: between the halves they are square, unless there is a gap.
template <bool links>
CornerRadius Teilecken(const SplitButton& knopf) {
    // The corners run clockwise from the top left. With a radius of 8 all round and a gap of 2,
    // innen is min(4, 8) = 4, so the left half gets 8, 4, 4, 8 and the right one 4, 8, 8, 4. With
    // a gap of 0, innen is 0 and the left half gets 8, 0, 0, 8.
    const CornerRadius r = knopf.CornerRadius();
    const double innen = Luecke(knopf) > 0 ? std::min(4.0, links ? r.TopLeft : r.TopRight) : 0;
    return links ? CornerRadius{r.TopLeft, innen, innen, r.BottomLeft}
                 : CornerRadius{innen, r.TopRight, r.BottomRight, innen};
}

Pinsel Fuellung(const SplitButton& knopf) {
    return Suche(knopf, knopf.IstHervorgehoben() ? UmschaltknopfAn : Farben::Flaeche);
}
// Must switch on the same condition as Fuellung, or text meant for the accent colour would stand
// on the plain surface.
Pinsel Schrift(const SplitButton& knopf) {
    return Suche(knopf, knopf.IstHervorgehoben() ? Farben::TextAufAkzent : Farben::SchaltflaecheText);
}

template <bool links>
Ref<Button> Haelfte(VorlagenKontext& kontext) {
    auto teil = kontext.Teil(links ? u"PART_PrimaryButton" : u"PART_SecondaryButton", Neu<Knopfhaelfte>());
    teil->SetHorizontalAlignment(HorizontalAlignment::Stretch);
    teil->SetVerticalAlignment(VerticalAlignment::Stretch);
    kontext.Binde(*teil, Control::CornerRadiusProperty, Teilecken<links>);
    // Both halves follow the state of the whole button, so a switched-on ToggleSplitButton lights
    // up on both sides of the divider.
    kontext.Binde(*teil, Knopfhaelfte::IstAnProperty, &SplitButton::IstHervorgehoben);
    kontext.Binde(*teil, Control::BackgroundProperty, Fuellung);
    kontext.Binde(*teil, TextElement::ForegroundProperty, Schrift);
    return teil;
}

Ref<UIElement> Teilknopf(SplitButton&, VorlagenKontext& kontext) {
    auto haupt = Haelfte<true>(kontext);
    kontext.Binde(*haupt, ContentControl::ContentProperty, ContentControl::ContentProperty);
    kontext.Binde(*haupt, Control::PaddingProperty, Control::PaddingProperty);

    auto trenner = Neu<Border>();
    kontext.Binde(*trenner, FrameworkElement::WidthProperty,
                  [](const Control& knopf) { return Luecke(knopf) > 0 ? Luecke(knopf) : 1; });
    kontext.Binde(*trenner, Border::BackgroundProperty, [](const Control& knopf) {
        // A gap gets no brush, so what lies behind it shows through.
        return Luecke(knopf) > 0 ? nullptr : Suche(knopf, Trennerfarbe);
    });

    auto symbol = Neu<PathIcon>();
    symbol->SetData(Symbole::ChevronUnten());
    symbol->SetWidth(12);
    symbol->SetHeight(12);
    auto pfeil = Haelfte<false>(kontext);
    pfeil->SetContent(symbol);
    pfeil->SetPadding({});
    kontext.Binde(*pfeil, FrameworkElement::WidthProperty,
                  [](const Control& knopf) { return Suche(knopf, PfeilBreite); });

    auto wurzel = Neu<Grid>();
    int32_t spalte = 0;
    for (const Ref<UIElement>& teil :
         {Ref<UIElement>(haupt), Ref<UIElement>(trenner), Ref<UIElement>(pfeil)}) {
        auto breite = Neu<Layout::ColumnDefinition>();
        // The larger half takes the width that is left; divider and arrow keep the widths bound
        // above.
        breite->SetWidth(spalte == 0 ? GridLength::Star() : GridLength::Auto());
        wurzel->ColumnDefinitions.Add(breite);
        Grid::SetColumn(*teil, spalte++);
        wurzel->FuegeHinzu(teil);
    }
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

Ref<Style> DropDownButton::Aussehen() {
    return Stil<DropDownButton>(
        {
            {TemplateProperty,
             ControlTemplate::Fuer<DropDownButton>([](DropDownButton&, VorlagenKontext& kontext) {
                 return FluentKnopf(kontext, MitPfeil(kontext));
             })},
        },
        FluentKnopfstil());
}

Ref<Style> SplitButton::Aussehen() {
    return Stil<SplitButton>({
        {TemplateProperty, ControlTemplate::Fuer<SplitButton>(Teilknopf)},
        {PaddingProperty, Masse::Innenabstand},
        {CornerRadiusProperty, Masse::Eckenradius},
        {MinHeightProperty, Masse::Schaltflaechenhoehe},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
    });
}

} // namespace Tervan::UI::Controls
