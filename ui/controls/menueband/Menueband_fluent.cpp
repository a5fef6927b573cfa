/*
 * Gives the parts of the ribbon their look: the buttons in it, the headers of its tabs and the
 * items of the application menu. Buttons and menu items build on Leistenknopfstil() and state only
 * what differs, while a header brings its own template. That template binds its colours to
 * functions of the header, so its state alone decides what is seen.
 */
#include "ui/controls/leisten/Leistenstil.h"
#include "ui/controls/menueband/Ribbon.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

/// Flat, and as large as its place.
template <typename T>
Ref<Style> Bandknopfstil() {
    // What isn't set here comes from Leistenknopfstil(). Margin and least height are zero, so they
    // add nothing to the place a button is given.
    return Stil<T>(
        {
            {Control::PaddingProperty, {4, 1, 4, 1}},
            {FrameworkElement::MarginProperty, Thickness()},
            {FrameworkElement::MinHeightProperty, 0},
            {FrameworkElement::HorizontalAlignmentProperty, HorizontalAlignment::Stretch},
            {FrameworkElement::VerticalAlignmentProperty, VerticalAlignment::Stretch},
            {Control::HorizontalContentAlignmentProperty, HorizontalAlignment::Stretch},
            {Control::VerticalContentAlignmentProperty, VerticalAlignment::Center},
            {Control::CornerRadiusProperty, Masse::Eckenradius},
            {TextElement::FontSizeProperty, 12},
        },
        Leistenknopfstil());
}

// The headers of the tabs ---------------------------------------------------------------------------

const Farbe Kontextfarbe{u"Theme.RibbonKontext", 0x40F28E2B, 0x40F28E2B};

Pinsel Kopfflaeche(const Reiterkopf& kopf) {
    // The pointer goes before the context colour, so contextual headers react to it as well. A
    // disabled header doesn't react, but it keeps its context colour.
    if (kopf.IsEnabled() && kopf.IsPointerOver())
        return Suche(kopf, Farben::ZeileUeber);
    return kopf.Kontextuell() ? Suche(kopf, Kontextfarbe) : Durchsichtig;
}

Pinsel Kopfschrift(const Reiterkopf& kopf) {
    // Disabled is asked first, so a header that is chosen and disabled looks disabled.
    return Suche(kopf, !kopf.IsEnabled()          ? Farben::TextAus
                       : kopf.IsChecked() == true ? Farben::TextPrimaer
                                                  : Farben::TextSekundaer);
}

Ref<UIElement> Kopfvorlage(Reiterkopf&, VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    flaeche->SetCornerRadius({4, 4, 0, 0});
    kontext.Binde(*flaeche, Border::BackgroundProperty, Kopfflaeche, Blende);
    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, Kopfschrift, Blende);
    // The line under the chosen tab. Its radius of 1.5 is half its height, which makes the ends
    // round, and the 12 at its sides equals the padding in Aussehen().
    auto marke = Neu<Border>();
    marke->SetHeight(3);
    marke->SetMargin({12, 0, 12, 0});
    marke->SetCornerRadius(Ecken(1.5));
    marke->SetVerticalAlignment(VerticalAlignment::Bottom);
    kontext.Binde(*marke, Border::BackgroundProperty, Farben::ZeileMarke);
    kontext.Binde(*marke, Visual::VisibilityProperty, [](const Reiterkopf& kopf) {
        // Hidden still takes its room, unlike collapsed, so choosing a tab doesn't change the size
        // of its header.
        return WennSichtbar(kopf.IsChecked() == true, Visibility::Hidden);
    });
    // The order is from back to front: the surface, the content on it, and the mark above both.
    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(inhalt);
    wurzel->FuegeHinzu(marke);
    ZeigeFokus(kontext);
    return wurzel;
}

} // namespace

Ref<Style> RibbonButton::Aussehen() { return Bandknopfstil<RibbonButton>(); }
Ref<Style> RibbonToggleButton::Aussehen() { return Bandknopfstil<RibbonToggleButton>(); }

Ref<Style> Reiterkopf::Aussehen() {
    return Stil<Reiterkopf>({
        {TemplateProperty, ControlTemplate::Fuer<Reiterkopf>(Kopfvorlage)},
        {PaddingProperty, {12, 6, 12, 6}},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Center},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Style> RibbonApplicationMenuItem::Aussehen() {
    return Stil<RibbonApplicationMenuItem>(
        {
            {PaddingProperty, {16, 6, 32, 6}},
            {HorizontalAlignmentProperty, HorizontalAlignment::Stretch},
            {HorizontalContentAlignmentProperty, HorizontalAlignment::Left},
            {VerticalContentAlignmentProperty, VerticalAlignment::Center},
            {CornerRadiusProperty, Masse::Eckenradius},
        },
        Leistenknopfstil());
}

} // namespace Tervan::UI::Controls
