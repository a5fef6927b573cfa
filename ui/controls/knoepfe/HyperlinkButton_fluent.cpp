#include "ui/controls/knoepfe/HyperlinkButton.h"
#include "ui/layout/Grid.h"
#include "ui/text/Hyperlink.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using enum Bedienzustand;

namespace {

const Mass<bool> Unterstrichen{u"Theme.VerweisKnopfUnterstrichen", false};

Pinsel Schrift(const HyperlinkButton& knopf) {
    if (knopf.HasLocalValue(TextElement::ForegroundProperty))
        if (auto* eigene = TextElement::GetForeground(knopf))
            return eigene;
    const auto zustand = knopf.Bedienzustand();
    const Pinsel farbe = Suche(knopf, zustand == Aus         ? Farben::TextAus
                                      : zustand == Gedrueckt ? Hyperlink::VerweisfarbeGedrueckt
                                      : knopf.IsVisited()    ? Hyperlink::VerweisfarbeBesucht
                                      : zustand == Ueber     ? Hyperlink::VerweisfarbeUeber
                                                             : Hyperlink::Verweisfarbe);
    return farbe ? farbe : Suche(knopf, Farben::TextPrimaer);
}

Ref<UIElement> Verweis(HyperlinkButton&, VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    kontext.Binde(*flaeche, Border::BackgroundProperty, Control::BackgroundProperty);
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Control::CornerRadiusProperty);

    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, Schrift, Blende);

    auto linie = kontext.Teil(u"PART_Linie", Neu<Border>());
    linie->SetHeight(1);
    linie->SetVerticalAlignment(VerticalAlignment::Bottom);
    linie->SetIsHitTestVisible(false);
    kontext.Binde(*linie, Border::BackgroundProperty, Schrift, Blende);
    kontext.Binde(*linie, Visual::VisibilityProperty,
                  [](const HyperlinkButton& knopf) { return WennSichtbar(Suche(knopf, Unterstrichen)); });
    kontext.Binde(*linie, FrameworkElement::MarginProperty, [](const HyperlinkButton& knopf) {
        const Thickness innen = knopf.Padding();
        return Thickness{innen.Left, 0, innen.Right, innen.Bottom};
    });

    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(inhalt);
    wurzel->FuegeHinzu(linie);
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

Ref<Style> HyperlinkButton::Aussehen() {
    return Stil<HyperlinkButton>({
        {TemplateProperty, ControlTemplate::Fuer<HyperlinkButton>(Verweis)},
        {BackgroundProperty, Durchsichtig},
        {TextElement::ForegroundProperty, Hyperlink::Verweisfarbe},
        {PaddingProperty, {4, 2, 4, 3}},
        {CornerRadiusProperty, Masse::Eckenradius},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Center},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

} // namespace Tervan::UI::Controls
