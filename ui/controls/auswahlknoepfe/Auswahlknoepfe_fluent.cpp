/*
 * Builds the looks of chips, their close button, chip groups and segmented controls. Each Aussehen
 * gives a style whose template function creates the parts once and binds them to the control; from
 * then on the small functions for fill, border, text and corners are asked for the value that fits
 * its state. Segmented controls come in two forms, chosen by the theme value
 * SegmentedControl::Schieber. Row and segments both ask for it through Gleitend and have to agree,
 * since one paints the ground that the other leaves out.
 */
#include "ui/controls/auswahlknoepfe/ChipGroup.h"
#include "ui/controls/auswahlknoepfe/SegmentedControl.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using enum Bedienzustand;
using Layout::Dock;
using Layout::DockPanel;

namespace {

// Chips and segments have keys of their own, each paired with a general colour or a size, so one
// kind can be changed without the other.
const Farbe ChipFlaeche{u"Theme.ChipFlaeche", Farben::Flaeche};
const Farbe ChipRand{u"Theme.ChipRand", Farben::Rand};
const Farbe ChipText{u"Theme.ChipText", Farben::TextPrimaer};
const Farbe ChipFlaecheGewaehlt{u"Theme.ChipFlaecheGewaehlt", Farben::Akzent};
const Farbe ChipRandGewaehlt{u"Theme.ChipRandGewaehlt", Farben::Akzent};
const Farbe ChipTextGewaehlt{u"Theme.ChipTextGewaehlt", Farben::TextAufAkzent};
const Mass<double> ChipHoehe{u"Theme.ChipHoehe", 28}, ChipAbstand{u"Theme.ChipAbstand", 8};
const Mass<UI::CornerRadius> ChipRadius{u"Theme.ChipRadius", {4, 4, 4, 4}};

const Farbe SegmentFlaeche{u"Theme.SegmentFlaeche", Farben::Flaeche};
const Farbe SegmentRand{u"Theme.SegmentRand", Farben::Rand};
const Farbe SegmentText{u"Theme.SegmentText", Farben::TextPrimaer};
const Farbe SegmentFlaecheGewaehlt{u"Theme.SegmentFlaecheGewaehlt", Farben::Akzent};
const Farbe SegmentTextGewaehlt{u"Theme.SegmentTextGewaehlt", Farben::TextAufAkzent};
const Farbe SegmentTrenner{u"Theme.SegmentTrenner", Farben::Rand};
const Mass<double> SegmentHoehe{u"Theme.SegmentHoehe", 32};
const Mass<UI::CornerRadius> SegmentRadius{u"Theme.SegmentRadius", {4, 4, 4, 4}};
const Masswert schieber{SegmentedControl::Schieber, false}, haken{SegmentedControl::Haken, false};

/// A check mark for what is selected, else the icon; collapsed without either.
template <typename T>
Ref<PathIcon> Symbol(VorlagenKontext& kontext, bool (*mitHaken)(const T&)) {
    auto symbol = kontext.Teil(u"PART_Symbol", PathIcon::Mit(nullptr, 14));
    symbol->SetVerticalAlignment(VerticalAlignment::Center);
    // The check mark takes precedence: a control with an icon shows the mark while mitHaken holds
    // and its icon again afterwards. With neither, the data is null and the next binding hides the
    // part.
    kontext.Binde(*symbol, PathIcon::DataProperty, [mitHaken](const T& knopf) -> Ref<Media::PathGeometry> {
        return mitHaken(knopf) ? Symbole::Haken() : Ref<Media::PathGeometry>(knopf.Icon());
    });
    kontext.Binde(*symbol, Visual::VisibilityProperty,
                  [mitHaken](const T& knopf) { return WennSichtbar(mitHaken(knopf) || knopf.Icon()); });
    return symbol;
}

/// Inside the padding, which goes around the icon, too. It says its colour itself: on an accent, what is
/// disabled isn't as pale as elsewhere.
template <typename T>
Ref<UIElement> Inhalt(VorlagenKontext& kontext, Pinsel (*schrift)(const T&)) {
    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<ContentPresenter>());
    inhalt->SetVerticalAlignment(VerticalAlignment::Center);
    // Content and its template are passed on from the control unchanged; only the text colour
    // depends on the state.
    kontext.Binde(*inhalt, ContentPresenter::ContentProperty, ContentControl::ContentProperty);
    kontext.Binde(*inhalt, ContentPresenter::ContentTemplateProperty,
                  ContentControl::ContentTemplateProperty);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, schrift);
    return inhalt;
}

// Chips -------------------------------------------------------------------------------------------

Pinsel Chipfuellung(const Chip& chip) {
    // A selected chip has a colour for each of the four cases. One that isn't selected has none
    // for being disabled and keeps its normal fill; there only the text turns pale.
    const auto zustand = chip.Bedienzustand();
    if (chip.IstGewaehlt())
        return Suche(chip, zustand == Aus         ? Farben::AkzentAus
                           : zustand == Ueber     ? Farben::AkzentUeber
                           : zustand == Gedrueckt ? Farben::AkzentGedrueckt
                                                  : ChipFlaecheGewaehlt);
    return Suche(chip, zustand == Ueber       ? Farben::FlaecheUeber
                       : zustand == Gedrueckt ? Farben::FlaecheGedrueckt
                                              : ChipFlaeche);
}

Pinsel Chiprand(const Chip& chip) {
    // A selected chip that is disabled has no border colour, so just its pale accent fill remains.
    // The thickness is bound separately and doesn't change, so the chip keeps its size.
    if (chip.IstGewaehlt())
        return chip.IsEnabled() ? Suche(chip, ChipRandGewaehlt) : nullptr;
    return Suche(chip, ChipRand);
}

Pinsel Chipschrift(const Chip& chip) {
    // Being disabled is tested first, but the selection still matters: pale text on an accent
    // differs from pale text on the plain fill.
    if (!chip.IsEnabled())
        return Suche(chip, chip.IstGewaehlt() ? Farben::TextAufAkzentAus : Farben::TextAus);
    return Suche(chip, chip.IstGewaehlt() ? ChipTextGewaehlt : ChipText);
}

Ref<UIElement> Chipvorlage(Chip&, VorlagenKontext& kontext) {
    // The type is given by hand because it can't be deduced from a lambda. The lambda must capture
    // nothing, or it wouldn't convert to the plain function pointer that Symbol takes.
    auto symbol = Symbol<Chip>(kontext, [](const Chip& chip) { return chip.HakenSichtbar(); });
    symbol->SetMargin({0, 0, 6, 0});

    auto schliessen = kontext.Teil(u"PART_Schliessknopf", Neu<Schliessknopf>());
    // The negative right margin moves the button into the padding of the chip: of the 10 set in
    // the style, 6 remain at its right. On the left, 4 separate it from the content.
    schliessen->SetMargin({4, 0, -4, 0});
    DockPanel::SetDock(*schliessen, Dock::Right);
    kontext.Binde(*schliessen, Visual::VisibilityProperty,
                  [](const Chip& chip) { return WennSichtbar(chip.IsCloseIconVisible()); });

    auto teile = Neu<DockPanel>();
    teile->SetVerticalAlignment(VerticalAlignment::Center);
    teile->FuegeHinzu(symbol);
    teile->FuegeHinzu(schliessen);
    // Goes in after the symbol and the close button, so it gets the room those two leave.
    teile->FuegeHinzu(Inhalt(kontext, Chipschrift));

    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    flaeche->SetChild(teile);
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, Control::BorderThicknessProperty);
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    kontext.Binde(*flaeche, Border::PaddingProperty, Control::PaddingProperty);
    kontext.Binde(*flaeche, Border::BackgroundProperty, Chipfuellung, Blende);
    kontext.Binde(*flaeche, Border::BorderBrushProperty, Chiprand);
    kontext.Binde(*flaeche, TextElement::ForegroundProperty, Chipschrift);

    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(flaeche);
    ZeigeFokus(kontext);
    return wurzel;
}

// With the padding of 2 from the style, the icon of 12 makes a square of 16. The button has a fill
// only while the pointer is over it or presses it.
Ref<UIElement> Kreuz(Schliessknopf&, VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    flaeche->SetCornerRadius(Ecken(4));
    flaeche->SetChild(PathIcon::Mit(Symbole::Schliessen(), 12));
    kontext.Binde(*flaeche, Border::PaddingProperty, Control::PaddingProperty);
    kontext.Binde(*flaeche, Border::BackgroundProperty, [](const Schliessknopf& knopf) {
        const auto zustand = knopf.Bedienzustand();
        return zustand == Ueber       ? Suche(knopf, Farben::ZeileUeber)
               : zustand == Gedrueckt ? Suche(knopf, Farben::ZeileGewaehltUeber)
                                      : Durchsichtig;
    });
    return flaeche;
}

/// Room for the frame of the focus, which the view would cut off.
constexpr double Luft = 3;

Ref<UIElement> Gruppenvorlage(ChipGroup&, VorlagenKontext& kontext) {
    using Layout::ScrollBarVisibility;
    auto chips = ItemsControl::ElementPanel(kontext);
    // This margin lies inside the scrolled area, so the focus frame of a chip at the edge isn't
    // cut off. The margin of the view below takes it back.
    chips->SetValue(FrameworkElement::MarginProperty, {Luft, Luft, Luft, Luft});
    auto roller = kontext.Teil(u"PART_ScrollViewer", Neu<Layout::ScrollViewer>());
    // The chips are to take the focus, not the view around them.
    roller->SetFocusable(false);
    roller->SetContent(chips);
    roller->SetVerticalScrollBarVisibility(ScrollBarVisibility::Disabled);
    kontext.Binde(
        *roller, Layout::ScrollViewer::HorizontalScrollBarVisibilityProperty, [](const ChipGroup& gruppe) {
            // On a single line the chips may run past the edge and be scrolled to. Otherwise
            // sideways scrolling is off, which holds them to the width of the view.
            return gruppe.IsSingleLine() ? ScrollBarVisibility::Auto : ScrollBarVisibility::Disabled;
        });
    // The padding of the group is applied here, less the room already given to the chips. A
    // padding of 8 gives a margin of 5, and with the 3 inside the chips stand at 8 again. A
    // padding of 0 gives -3, so the view reaches beyond the group and the chips still start at 0.
    kontext.Binde(*roller, FrameworkElement::MarginProperty, [](const Control& c) {
        const Thickness p = c.Padding();
        return Thickness{p.Left - Luft, p.Top - Luft, p.Right - Luft, p.Bottom - Luft};
    });
    return roller;
}

// Segments ----------------------------------------------------------------------------------------

bool Gleitend(const Control& c) { return Suche(c, SegmentedControl::Schieber); }

Ref<UIElement> Reihenvorlage(SegmentedControl&, VorlagenKontext& kontext) {
    auto rahmen = Neu<Border>();
    rahmen->SetChild(ItemsControl::ElementPanel(kontext));
    kontext.Binde(*rahmen, Border::BorderThicknessProperty, Control::BorderThicknessProperty);
    kontext.Binde(*rahmen, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
    // In the sliding form the row paints the ground and unselected segments are left without a
    // fill, so it shows through. In the joined form the row has none and each segment paints its
    // own.
    kontext.Binde(*rahmen, Border::BackgroundProperty,
                  [](const Control& c) { return Gleitend(c) ? Suche(c, SegmentFlaeche) : nullptr; });
    kontext.Binde(*rahmen, Border::BorderBrushProperty, SegmentRand);
    // The 2 set the segments off from the frame in the sliding form. Segmentecken reckons with
    // this number, so the two have to change together.
    kontext.Binde(*rahmen, Border::PaddingProperty, [](const Control& c) {
        return Gleitend(c) ? Thickness{2, 2, 2, 2} : Thickness();
    });
    return rahmen;
}

Pinsel Segmentfuellung(const SegmentedControlItem& segment) {
    const auto zustand = segment.Bedienzustand();
    // The order decides. Selection comes first, so a selected segment looks the same under the
    // pointer or pressed. Pressing shows in both forms, but hovering only in the joined one, since
    // the sliding form returns before it is asked for.
    if (Selector::GetIsSelected(segment))
        return Suche(segment, zustand == Aus ? Farben::AkzentAus : SegmentFlaecheGewaehlt);
    if (zustand == Gedrueckt)
        return Suche(segment, Farben::FlaecheGedrueckt);
    if (Gleitend(segment))
        return nullptr;
    return Suche(segment, zustand == Ueber ? Farben::FlaecheUeber : SegmentFlaeche);
}

Pinsel Segmentschrift(const SegmentedControlItem& segment) {
    // As with the chips, a disabled segment still tells selected from unselected, because its text
    // stands on an accent or on the plain ground.
    const bool gewaehlt = Selector::GetIsSelected(segment);
    if (!segment.IsEnabled())
        return Suche(segment, gewaehlt ? Farben::TextAufAkzentAus : Farben::TextAus);
    return Suche(segment, gewaehlt ? SegmentTextGewaehlt : SegmentText);
}

/// They lie inside the frame of the row, whose corners they know.
UI::CornerRadius Segmentecken(const SegmentedControlItem& segment) {
    const bool gleitend = Gleitend(segment);
    // An inner corner is rounder by less the further in it lies: 1 for the frame of the row, or 3
    // with the padding of 2 in the sliding form. A radius of 4 thus becomes 3 or 1, and a radius
    // of 2 in the sliding form stops at 0 instead of -1. The top left corner stands for all four.
    const double r = std::max(0.0, segment.CornerRadius().TopLeft - (gleitend ? 3 : 1));
    if (gleitend || segment.Lage() == SegmentLage::Einzeln)
        return Ecken(r);
    // In the joined form only the outer ends are round. With r = 3 the first segment gets 3, 0, 0,
    // 3, clockwise from the top left, the last one 0, 3, 3, 0, and one in between stays square.
    const double links = segment.Lage() == SegmentLage::Erstes ? r : 0,
                 rechts = segment.Lage() == SegmentLage::Letztes ? r : 0;
    return {links, rechts, rechts, links};
}

/// Inside the segment: around it, its neighbours and the corners of the row would hide a part.
void ZeigeFokusInnen(VorlagenKontext& kontext) {
    // Two borders, one in the other: 2 of the outer colour along the edge, then 1 of the inner
    // colour. Together they cover 3 of the segment and take no room from its content, since they
    // lie over it.
    kontext.Spaeter(Control::IsFocusVisibleProperty, [](VorlagenKontext& k) {
        auto innen = Neu<Border>();
        innen->SetBorderThickness({1, 1, 1, 1});
        k.Binde(*innen, Border::BorderBrushProperty, Farben::FokusInnen);
        auto aussen = k.Teil(u"PART_Fokus", Neu<Border>());
        aussen->SetBorderThickness({2, 2, 2, 2});
        aussen->SetChild(innen);
        k.Binde(*aussen, Border::BorderBrushProperty, Farben::FokusAussen);
        k.Binde(*aussen, Border::CornerRadiusProperty, Segmentecken);
        k.Binde(*aussen, Visual::VisibilityProperty,
                [](const Control& c) { return WennSichtbar(c.IsFocusVisible(), Visibility::Hidden); });
        // The cast is unchecked, so a template that uses this function must return a Layout::Panel
        // as its root. Added after the surface, the frame lies on top of it.
        static_cast<Layout::Panel&>(k.Wurzel()).FuegeHinzu(aussen);
    });
}

Ref<UIElement> Segmentvorlage(SegmentedControlItem&, VorlagenKontext& kontext) {
    // The mark needs both the selection and the theme value Haken. Without that value a selected
    // segment goes on showing its icon, if it has one.
    auto symbol = Symbol<SegmentedControlItem>(kontext, [](const SegmentedControlItem& segment) {
        return Selector::GetIsSelected(segment) && Suche(segment, SegmentedControl::Haken);
    });
    // The gap of 6 is there only if content follows; a segment with just an icon would otherwise
    // sit 3 off the centre.
    kontext.Binde(*symbol, FrameworkElement::MarginProperty, [](const SegmentedControlItem& segment) {
        return Thickness{0, 0, segment.HasContent() ? 6.0 : 0.0, 0};
    });
    DockPanel::SetDock(*symbol, Dock::Left);
    auto teile = Neu<DockPanel>();
    teile->SetHorizontalAlignment(HorizontalAlignment::Center);
    teile->SetVerticalAlignment(VerticalAlignment::Center);
    teile->FuegeHinzu(symbol);
    teile->FuegeHinzu(Inhalt(kontext, Segmentschrift));

    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    flaeche->SetChild(teile);
    kontext.Binde(*flaeche, Border::PaddingProperty, Control::PaddingProperty);
    kontext.Binde(*flaeche, Border::BackgroundProperty, Segmentfuellung, Blende);
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Segmentecken);
    // The separator is the left border of a segment, from Mitte on in the order of SegmentLage;
    // reordering that enumeration would move the lines. As only left edges are drawn, two
    // neighbours never put two lines at their common edge. The sliding form has no separators.
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, [](const SegmentedControlItem& segment) {
        return Thickness{segment.Lage() >= SegmentLage::Mitte && !Gleitend(segment) ? 1.0 : 0.0, 0, 0, 0};
    });
    kontext.Binde(*flaeche, Border::BorderBrushProperty, SegmentTrenner);
    kontext.Binde(*flaeche, TextElement::ForegroundProperty, Segmentschrift);

    // A panel, because ZeigeFokusInnen casts the root to one and adds the focus frame to it.
    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(flaeche);
    ZeigeFokusInnen(kontext);
    return wurzel;
}

} // namespace

// The height is a minimum, so taller content makes the chip grow. Border and vertical padding take
// 6 of the 28, which leaves 22 for the content.
Ref<Style> Chip::Aussehen() {
    return Stil<Chip>({
        {TemplateProperty, ControlTemplate::Fuer<Chip>(Chipvorlage)},
        {CornerRadiusProperty, ChipRadius},
        {MinHeightProperty, ChipHoehe},
        {PaddingProperty, {10, 2, 10, 2}},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Style> Schliessknopf::Aussehen() {
    return Stil<Schliessknopf>({
        {TemplateProperty, ControlTemplate::Fuer<Schliessknopf>(Kreuz)},
        {PaddingProperty, {2, 2, 2, 2}},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
    });
}

// The spacing is a property of the group and not a margin of the chips, so Gruppenvorlage needn't
// allow for it.
Ref<Style> ChipGroup::Aussehen() {
    return Stil<ChipGroup>({
        {TemplateProperty, ControlTemplate::Fuer<ChipGroup>(Gruppenvorlage)},
        {ChipSpacingProperty, ChipAbstand},
    });
}

// Thickness 1 is what Segmentecken subtracts for the frame. Whoever changes it here should adjust
// the corners there.
Ref<Style> SegmentedControl::Aussehen() {
    return Stil<SegmentedControl>({
        {TemplateProperty, ControlTemplate::Fuer<SegmentedControl>(Reihenvorlage)},
        {CornerRadiusProperty, SegmentRadius},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {MinHeightProperty, SegmentHoehe},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
    });
}

// Sets no corner radius: the one a segment carries is read as that of the row, and Segmentecken
// works out its own corners from it.
Ref<Style> SegmentedControlItem::Aussehen() {
    return Stil<SegmentedControlItem>({
        {TemplateProperty, ControlTemplate::Fuer<SegmentedControlItem>(Segmentvorlage)},
        {PaddingProperty, {12, 4, 12, 4}},
    });
}

} // namespace Tervan::UI::Controls
