/*
 * Gives tool bars, status bars and the items in them their Fluent look. Two control templates draw
 * the flat buttons and the separators, and the styles around them add sizes, margins and colours.
 * The Stilwert constants put these styles into a resource dictionary under the keys of ToolBar and
 * StatusBar, where GibLeistenstil finds them when a bar measures its items. The looks of the bars
 * and of the status fields go another way: their Aussehen methods are handed over when each class
 * is set up.
 */
#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/leisten/StatusBar.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/menues/Separator.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Mass<UI::CornerRadius> LeisteRadius{u"Theme.LeisteRadius", {8, 8, 8, 8}};

/// Flat, until the pointer comes or the button is switched on. The fills of raised buttons would not be seen
/// on a light bar.
Pinsel Fuellung(const ButtonBase& knopf) {
    // Hovering and pressing are looked at before highlighting, so a highlighted button under the
    // pointer shows the hover fill. A disabled one has no fill even when highlighted. Null lets
    // the bar show through.
    switch (knopf.Bedienzustand()) {
    case Bedienzustand::Ueber:
        return Suche(knopf, Farben::ZeileUeber);
    case Bedienzustand::Gedrueckt:
        return Suche(knopf, Farben::ZeileGewaehltUeber);
    case Bedienzustand::Aus:
        return nullptr;
    default:
        return knopf.IstHervorgehoben() ? Suche(knopf, Farben::ZeileGewaehltUeber) : nullptr;
    }
}

Pinsel Schrift(const ButtonBase& knopf) {
    // The disabled colour wins even over a foreground of the button's own. Otherwise that
    // foreground comes first, and the theme's text colour only fills in where there is none.
    if (!knopf.IsEnabled())
        return Suche(knopf, Farben::TextAus);
    const Pinsel eigene = TextElement::GetForeground(knopf);
    return eigene ? eigene : Suche(knopf, Farben::TextPrimaer);
}

Ref<UIElement> Leistenknopf(ButtonBase& knopf, VorlagenKontext& kontext) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    // Fuellung is bound, not called once, because the state of the button changes long after the
    // template has been built. The same holds for Schrift below.
    kontext.Binde(*flaeche, Border::BackgroundProperty, Fuellung, Blende);
    auto inhalt =
        Als<DropDownButton>(&knopf) ? DropDownButton::MitPfeil(kontext) : ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, Schrift, Blende);

    auto wurzel = Neu<Layout::Grid>();
    // Both children share the one cell of the grid. The surface goes in first so that the content
    // is drawn over it.
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(inhalt);
    ZeigeFokus(kontext);
    return wurzel;
}

/// A line as long as the bar is thick. In menus separators lie, here they stand.
Ref<ControlTemplate> Trennlinie() {
    // The line has no size here. Each style sets either its width or its height to 1, and so one
    // template serves both directions.
    static const auto vorlage = ControlTemplate::Fuer<Separator>([](Separator&, VorlagenKontext& kontext) {
        auto linie = Neu<Border>();
        kontext.Binde(*linie, Border::BackgroundProperty, Control::BackgroundProperty);
        return linie;
    });
    return vorlage;
}

// For bars that run horizontally. With its margins a separator takes 4 + 1 + 4 = 9 units along the
// bar.
Ref<Style> Trenner() {
    static const Ref<Style> stil = Stil<Separator>({
        {Control::TemplateProperty, Trennlinie()},
        {FrameworkElement::WidthProperty, 1},
        {FrameworkElement::MarginProperty, {4, 6, 4, 6}},
        {Control::BackgroundProperty, Farben::Rand},
    });
    return stil;
}

// For vertical bars: the thin side is now the height and the margins have changed places, so that
// it again takes 9 units along the bar.
Ref<Style> SenkrechterTrenner() {
    static const Ref<Style> stil = Stil<Separator>({
        {Control::TemplateProperty, Trennlinie()},
        {FrameworkElement::HeightProperty, 1},
        {FrameworkElement::MarginProperty, {6, 4, 6, 4}},
        {Control::BackgroundProperty, Farben::Rand},
    });
    return stil;
}

/// A style under a key, made with the first theme.
class Stilwert : Themenwert {
public:
    // Only references the key, which therefore has to outlive this object. The static keys of the
    // bars do. The function is merely stored, so no style is built while the constants below are
    // initialised.
    Stilwert(const Leistenstil& schluessel, Ref<Style> (*baue)())
        : Themenwert(schluessel), schluessel_(schluessel), baue_(baue) {}

private:
    // The variant plays no part, because the styles name their colours by key and not by value.
    bool Trage(ResourceDictionary& ressourcen, const Variante&) const override {
        ressourcen.Setze(schluessel_, baue_());
        return true;
    }
    const Leistenstil& schluessel_;
    Ref<Style> (*const baue_)();
};

// Buttons and toggle buttons get the same style object under two keys, so that either can be
// replaced alone. The status bar needs just the upright separator, since its fields stand in a
// row.
const Stilwert knopf{ToolBar::Knopfstil, Leistenknopfstil}, schalter{ToolBar::Schalterstil, Leistenknopfstil},
    trenner{ToolBar::Trennerstil, Trenner},
    senkrechterTrenner{ToolBar::SenkrechterTrennerstil, SenkrechterTrenner},
    statustrenner{StatusBar::Trennerstil, Trenner};

} // namespace

Ref<Style> Leistenknopfstil() {
    // Built at the first call and shared from then on, so both keys that use it hold the same
    // object.
    static const Ref<Style> stil = Stil<ButtonBase>({
        {Control::TemplateProperty, ControlTemplate::Fuer<ButtonBase>(Leistenknopf)},
        {Control::PaddingProperty, {8, 4, 8, 4}},
        {Control::BorderThicknessProperty, Thickness()},
        {FrameworkElement::MarginProperty, {1, 1, 1, 1}},
        {FrameworkElement::MinHeightProperty, 28},
    });
    return stil;
}

Ref<Style> ToolBar::Aussehen() {
    return Stil<ToolBar>({
        {BackgroundProperty, Farben::Flaeche},
        {PaddingProperty, {2, 2, 2, 2}},
        {CornerRadiusProperty, LeisteRadius},
    });
}

Ref<Style> StatusBar::Aussehen() {
    // The border is a single line along the top edge, where the bar meets the content of the
    // window above it.
    return Stil<StatusBar>({
        {BackgroundProperty, Farben::Flaeche},
        {BorderBrushProperty, Farben::Rand},
        {BorderThicknessProperty, {0, 1, 0, 0}},
        {PaddingProperty, {4, 2, 4, 2}},
    });
}

Ref<Style> StatusBarItem::Aussehen() {
    return Stil<StatusBarItem>({
        {PaddingProperty, {6, 2, 6, 2}},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

} // namespace Tervan::UI::Controls
