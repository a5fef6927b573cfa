/*
 * Gives the grid, its column headers, row headers and rows their look, through named colours and
 * sizes and the styles that use them. The template of a column header stacks four parts in one
 * panel, each built by a helper function: background, content, sort arrow and separator. Bindings
 * work out colours, margins and visibility from the header's state, so the helpers keep nothing
 * themselves. The header text comes from a separate content template, which follows the data
 * context of its block.
 */
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenkoepfe.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI {

namespace Themes::Tabelle {

const Farbe Flaeche{u"Theme.GitterFlaeche", 0xFFFFFFFF, 0xFF272727};
const Farbe ZeileAbwechselnd{u"Theme.GitterZeileAbwechselnd", 0x07000000, 0x0BFFFFFF};
const Farbe KopfText{u"Theme.GitterKopfText", 0x9E000000, 0xC5FFFFFF};
const Farbe KopfUeber{u"Theme.GitterKopfUeber", 0x0F000000, 0x0BFFFFFF};
const Farbe KopfGedrueckt{u"Theme.GitterKopfGedrueckt", 0x18000000, 0x12FFFFFF};
const Mass<double> ZeileHoehe{u"Theme.GitterZeileHoehe", 32};
const Mass<double> KopfHoehe{u"Theme.GitterKopfHoehe", 32};
const Mass<Thickness> ZellAbstand{u"Theme.GitterZellAbstand", {12, 0, 12, 0}};

} // namespace Themes::Tabelle

namespace Controls {

using namespace Themes;

namespace {

// Sets both the size of the arrow and the room that Kopfinhalt keeps free for it, so the two
// change together.
constexpr double PfeilGroesse = 12;

Ref<UIElement> Kopfflaeche(VorlagenKontext& kontext) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    kontext.Binde(
        *flaeche, Border::BackgroundProperty,
        [](const DataGridColumnHeader& kopf) {
            // Pressed is tested before pointer-over, since both usually hold at once and the hover
            // colour would otherwise win. A disabled header stays transparent in either state.
            if (kopf.IsEnabled() && kopf.IsPressed())
                return Suche(kopf, Tabelle::KopfGedrueckt);
            return kopf.IsEnabled() && kopf.IsPointerOver() ? Suche(kopf, Tabelle::KopfUeber) : Durchsichtig;
        },
        Blende);
    return flaeche;
}

Ref<UIElement> Kopfinhalt(VorlagenKontext& kontext) {
    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(
        *inhalt, TextElement::ForegroundProperty,
        [](const DataGridColumnHeader& kopf) {
            // Hovered and pressed share one text colour; only the background tells them apart. In
            // the other states the text takes the foreground of the header itself, so a value set
            // there shows.
            const bool aktiv = kopf.IsEnabled() && (kopf.IsPointerOver() || kopf.IsPressed());
            return aktiv ? Suche(kopf, Farben::ZeileFokusText)
                         : kopf.GetValue(TextElement::ForegroundProperty);
        },
        Blende);
    auto platz = Neu<Border>(); // clear of the arrow
    kontext.Binde(*platz, Border::PaddingProperty, [](const DataGridColumnHeader& kopf) {
        // A sorted header keeps 12 + 8 = 20 free on the right, an unsorted one nothing, so its
        // text can use the full width.
        return Thickness{0, 0, kopf.SortDirection() ? PfeilGroesse + 8 : 0, 0};
    });
    platz->SetChild(inhalt);
    return platz;
}

Ref<UIElement> Sortierpfeil(VorlagenKontext& kontext) {
    auto pfeil = Neu<PathIcon>();
    pfeil->SetWidth(PfeilGroesse);
    pfeil->SetHeight(PfeilGroesse);
    pfeil->SetHorizontalAlignment(HorizontalAlignment::Right);
    pfeil->SetVerticalAlignment(VerticalAlignment::Center);
    // The arrow lies over the header and must not catch the pointer, so that a click on it still
    // counts as one on the header.
    pfeil->SetIsHitTestVisible(false);
    // The margin follows the header's padding but stops at 8: the style's 12 gives 8, a padding of
    // 4 gives 4. The arrow thus never reaches further in than the 20 that Kopfinhalt reserves.
    kontext.Binde(*pfeil, FrameworkElement::MarginProperty, [](const Control& kopf) {
        return Thickness{0, 0, std::min(8.0, kopf.Padding().Right), 0};
    });
    kontext.Binde(*pfeil, PathIcon::DataProperty, [](const DataGridColumnHeader& kopf) {
        // Without a sort direction there is no geometry to choose; the visibility binding below
        // hides the icon in the same case.
        if (!kopf.SortDirection())
            return Ref<Media::PathGeometry>();
        return kopf.SortDirection() == ListSortDirection::Ascending ? Symbole::ChevronOben()
                                                                    : Symbole::ChevronUnten();
    });
    kontext.Binde(*pfeil, Visual::VisibilityProperty, [](const DataGridColumnHeader& kopf) {
        return WennSichtbar(kopf.SortDirection().has_value());
    });
    return pfeil;
}

// The line stops 6 short of the top and bottom edges, so in a header 32 high it is 20 long. Like
// the arrow, it lets the pointer through.
Ref<UIElement> Trenner(VorlagenKontext& kontext) {
    auto trenner = Neu<Border>();
    trenner->SetWidth(1);
    trenner->SetHorizontalAlignment(HorizontalAlignment::Right);
    trenner->SetMargin({0, 6, 0, 6});
    trenner->SetIsHitTestVisible(false);
    kontext.Binde(*trenner, Border::BackgroundProperty, Tabelle::Linie);
    return trenner;
}

/// Ends with "…" where the column is too narrow.
Ref<UIElement> Kopftext(Objekt*) {
    auto text = Neu<TextBlock>();
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    // The text is set from the data context and not from the factory's argument, so a header value
    // that changes later reaches the existing block. The cast holds because the handler is
    // registered on a TextBlock.
    text->Abonniere(FrameworkElement::DataContextProperty, [](TervanObject& block, Objekt*, Objekt* kopf) {
        static_cast<TextBlock&>(block).SetText(WertText(Ref<Objekt>(kopf)));
    });
    return text;
}

} // namespace

Ref<Style> DataGridColumnHeader::Aussehen() {
    return Stil<DataGridColumnHeader>({
        {TemplateProperty,
         ControlTemplate::Fuer<DataGridColumnHeader>([](DataGridColumnHeader&, VorlagenKontext& kontext) {
             auto wurzel = Neu<Layout::Panel>(); // one behind the other
             // The order decides what covers what: the background goes in first, behind the
             // content, and the arrow and separator lie over both.
             wurzel->FuegeHinzu(Kopfflaeche(kontext));
             wurzel->FuegeHinzu(Kopfinhalt(kontext));
             wurzel->FuegeHinzu(Sortierpfeil(kontext));
             wurzel->FuegeHinzu(Trenner(kontext));
             return wurzel;
         })},
        {ContentTemplateProperty, Neu<DataTemplate>(Kopftext)},
        {TextElement::ForegroundProperty, Tabelle::KopfText},
        {TextElement::FontWeightProperty, 600},
        {PaddingProperty, Tabelle::ZellAbstand},
        {MinHeightProperty, Tabelle::KopfHoehe},
        {HorizontalAlignmentProperty, HorizontalAlignment::Stretch},
        {VerticalAlignmentProperty, VerticalAlignment::Stretch},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

// Uses the same colour entry as the text of the column headers, so both kinds of header stay
// alike.
Ref<Style> DataGridZeilenkoepfe::Aussehen() {
    return Stil<DataGridZeilenkoepfe>({{TextElement::ForegroundProperty, Tabelle::KopfText}});
}

Ref<Style> DataGrid::Aussehen() {
    return Stil<DataGrid>({
        {BackgroundProperty, Tabelle::Flaeche},
        {BorderBrushProperty, Farben::Trennlinie},
        {BorderThicknessProperty, Thickness{1, 1, 1, 1}},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

// The colour hangs on a trigger, so it applies only while the row is selected; this style sets no
// foreground for other rows.
Ref<Style> DataGridRow::Aussehen() {
    auto stil = Neu<UI::Style>(Klasse());
    stil->Triggers.Add(Neu<Trigger>()
                           ->Und(IsSelectedProperty, true)
                           ->Setze(TextElement::ForegroundProperty, Farben::ZeileGewaehltText));
    return stil;
}

} // namespace Controls
} // namespace Tervan::UI
