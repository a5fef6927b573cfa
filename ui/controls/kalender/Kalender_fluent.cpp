/*
 * Gives the calendar and its parts their Fluent look. Theme entries for colours and measures come
 * first, then small functions that turn the state of a button into brushes, thicknesses and font
 * weights, then template functions that build the element trees and bind those functions to them.
 * The calendar's template builds its first month directly, while further months get the same tree
 * through the template of Kalendermonat. The Aussehen functions at the end put the templates into
 * styles together with default sizes and alignments.
 */
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/kalender/Kalenderteile.h"
#include "ui/controls/kalender/Kalenderthema.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Grid;
using Layout::StackPanel;
using Layout::UniformGrid;

namespace Kalenderthema {

const Mass<int32_t> WochentagLaenge{u"Theme.KalenderWochentagLaenge", 2};
const Mass<bool> WochentagGross{u"Theme.KalenderWochentagGross", false};
const Mass<bool> WochenKopf{u"Theme.KalenderWochenKopf", true};

} // namespace Kalenderthema

namespace {

const Farbe Flaeche{u"Theme.KalenderFlaeche", Farben::FensterHintergrund};
const Farbe Rand{u"Theme.KalenderRand", 0, 0};
const Farbe TitelText{u"Theme.KalenderTitelText", Farben::TextPrimaer};
const Farbe WochentagText{u"Theme.KalenderWochentagText", Farben::TextSekundaer};
const Farbe TagText{u"Theme.KalenderTagText", Farben::TextPrimaer};
const Farbe AndererMonatText{u"Theme.KalenderAndererMonatText", Farben::TextSekundaer};
const Farbe TagUeber{u"Theme.KalenderTagUeber", Farben::AltUeber};
const Farbe TagGedrueckt{u"Theme.KalenderTagGedrueckt", Farben::AltGedrueckt};
// Takes its default from Rand, so Rand has to stay declared above it.
const Farbe AuswahlFlaeche{u"Theme.KalenderAuswahlFlaeche", Rand};
const Farbe AuswahlText{u"Theme.KalenderAuswahlText", Farben::TextPrimaer};
const Farbe AuswahlRand{u"Theme.KalenderAuswahlRand", Farben::Akzent};
const Farbe HeuteFlaeche{u"Theme.KalenderHeuteFlaeche", Farben::Akzent};
const Farbe HeuteText{u"Theme.KalenderHeuteText", Farben::TextAufAkzent};
const Farbe HeuteRand{u"Theme.KalenderHeuteRand", Farben::TextAufAkzent};
const Farbe GesperrtText{u"Theme.KalenderGesperrtText", Farben::TextAus};
const Farbe WocheText{u"Theme.KalenderWocheText", Farben::TextSekundaer};
const Farbe BereichFlaeche{u"Theme.KalenderBereichFlaeche", Akzentfarbe, uint8_t(0x33)};

const Mass<double> Zellgroesse{u"Theme.KalenderZelle", 40};
// The layers of a day have a margin of 2, so in a cell of 40 they are 36 wide. A radius of 20 is
// more than half of that, 18, which leaves no straight edge; a theme that wants visible sides has
// to go below 18.
const Mass<double> ZellRadius{u"Theme.KalenderZellRadius", 20};
const Mass<double> RingDicke{u"Theme.KalenderRingDicke", 2};
const Mass<Thickness> RandDicke{u"Theme.KalenderRandDicke", {}};
const Mass<int32_t> FettGewicht{u"Theme.KalenderFettGewicht", 600};
const Mass<bool> HeuteGefuellt{u"Theme.KalenderHeuteGefuellt", true};
const Mass<bool> HeuteFett{u"Theme.KalenderHeuteFett", false};
const Mass<bool> AuswahlFett{u"Theme.KalenderAuswahlFett", false};
const Mass<bool> GesperrtDurchgestrichen{u"Theme.KalenderGesperrtDurchgestrichen", true};
const Mass<bool> BereichAlsBand{u"Theme.KalenderBereichAlsBand", false};
const Mass<bool> TitelOben{u"Theme.KalenderTitelOben", true};
/// Pointers and ranges are shown by a border and not by a surface.
const Mass<bool> ZustandAlsRand{u"Theme.KalenderZustandAlsRand", false};

// Decides for the whole look whether state is drawn as a border. Zeigerfarbe, Zustandsrand,
// Tagflaeche and the range border in Tagknopf all ask here, so that surface and border don't both
// show the same state.
bool AlsRand(const Control& c) { return Suche<bool>(c, ZustandAlsRand); }
Thickness Kante(double dicke) { return {dicke, dicke, dicke, dicke}; }
Thickness Ring(const Control& c) { return Kante(Suche(c, RingDicke)); }
// Without borders for states the thickness is zero, so that the border takes no room from the
// surface.
Thickness Zustandsrand(const Control& c) { return AlsRand(c) ? Ring(c) : Thickness{}; }

/// What the pointer does to a surface, or to its border.
template <bool RandStattFlaeche>
Pinsel Zeigerfarbe(const ButtonBase& knopf) {
    // Each template binds both variants, one to the background and one to the border brush. For a
    // given theme just one of them gets past this line: with ZustandAlsRand off, the variant for
    // false goes on and the one for true gives null.
    if (AlsRand(knopf) != RandStattFlaeche)
        return nullptr;
    switch (knopf.Bedienzustand()) {
    case Bedienzustand::Gedrueckt:
        return Suche(knopf, TagGedrueckt);
    case Bedienzustand::Ueber:
        return Suche(knopf, TagUeber);
    default:
        return nullptr;
    }
}

Ref<Border> Schicht(Thickness abstand) {
    auto schicht = Neu<Border>();
    schicht->SetMargin(abstand);
    return schicht;
}

// Days --------------------------------------------------------------------------------------------

bool IstVoll(const CalendarDayButton& tag) {
    // A disabled today doesn't count as full, so it falls back to the look of other disabled days.
    return tag.IsToday() && tag.IsEnabled() && Suche<bool>(tag, HeuteGefuellt, true);
}

/// The days of a range lie side by side without a gap.
bool IstBand(const CalendarDayButton& tag) {
    // A full today is left out: it keeps its round corners and its margin and so stands out of the
    // band.
    return tag.IsHighlighted() && tag.IsEnabled() && !IstVoll(tag) && Suche<bool>(tag, BereichAlsBand);
}

Pinsel Tagflaeche(const CalendarDayButton& tag) {
    // The order decides when several states hold. A today that is full keeps its own surface even
    // if it is selected or in the range, and the range goes before the selection. If states are
    // shown as borders, the range case is passed over and a selected day in it gets
    // AuswahlFlaeche; the range itself is then drawn by the border in Tagknopf.
    return !tag.IsEnabled()                       ? nullptr
           : IstVoll(tag)                         ? Suche(tag, HeuteFlaeche)
           : tag.IsHighlighted() && !AlsRand(tag) ? Suche(tag, BereichFlaeche)
           : tag.IsSelected()                     ? Suche(tag, AuswahlFlaeche)
                                                  : nullptr;
}

Pinsel Tagschrift(const CalendarDayButton& tag) {
    // The text follows the surface, so the full today comes first, even before blacked-out days.
    // The selection colour is for days of the shown month: a selected day of a neighbouring month
    // falls through to AndererMonatText. The later case for today is reached only with
    // HeuteGefuellt off, because an enabled today is otherwise caught by the first case and a
    // disabled one by the second.
    return Suche(tag, IstVoll(tag)                             ? HeuteText
                      : tag.IsBlackedOut() || !tag.IsEnabled() ? GesperrtText
                      : tag.IsSelected() && !tag.IsInactive()  ? AuswahlText
                      : tag.IsToday() && !tag.IsInactive()     ? HeuteText
                      : tag.IsInactive()                       ? AndererMonatText
                                                               : TagText);
}

Pinsel Tagring(const CalendarDayButton& tag) {
    // A selected day has a ring in either case. On a full today it takes HeuteRand, as the ring
    // then lies on the colour of HeuteFlaeche and not on that of the selection.
    if (tag.IsSelected())
        return Suche(tag, IstVoll(tag) ? HeuteRand : AuswahlRand);
    // A today that isn't selected needs the ring only if the theme doesn't fill it.
    return tag.IsToday() && !Suche<bool>(tag, HeuteGefuellt, true) ? Suche(tag, HeuteRand) : nullptr;
}

bool IstFett(const CalendarDayButton& tag) {
    if (tag.IsBolded())
        return true;
    // The selection decides alone and hides the setting for today: with AuswahlFett off and
    // HeuteFett on, today is bold until it is selected. Days marked by IsBolded have already been
    // answered above.
    if (tag.IsSelected())
        return !tag.IsInactive() && Suche<bool>(tag, AuswahlFett);
    return tag.IsToday() && Suche<bool>(tag, HeuteFett);
}

/// Blocked days don't ask to be pressed.
template <bool RandStattFlaeche>
Pinsel Tagzustand(const CalendarDayButton& tag) {
    return tag.IsBlackedOut() ? nullptr : Zeigerfarbe<RandStattFlaeche>(tag);
}

// Builds a day from layers in one panel, from bottom to top: pointer state, surface, ring,
// content. Each layer has its own bindings, so that pointer, range and selection can show at the
// same time without one function having to mix their colours.
Ref<UIElement> Tagknopf(CalendarDayButton&, VorlagenKontext& kontext) {
    // Shared by the state and the surface layer, so that both turn square together when the day
    // becomes part of a band.
    auto radius = [](const CalendarDayButton& tag) {
        return Ecken(IstBand(tag) ? 0 : Suche(tag, ZellRadius));
    };

    auto zustand = Schicht(Kante(2));
    kontext.Binde(*zustand, Border::CornerRadiusProperty, radius);
    kontext.Binde(*zustand, Border::BackgroundProperty, Tagzustand<false>, Blende);
    kontext.Binde(*zustand, Border::BorderThicknessProperty, Zustandsrand);
    kontext.Binde(*zustand, Border::BorderBrushProperty, Tagzustand<true>, Blende);

    auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Border>());
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, radius);
    kontext.Binde(*flaeche, FrameworkElement::MarginProperty, [](const CalendarDayButton& tag) {
        // In a band the left and right margins go, so that the surface reaches the edges of the
        // cell and meets that of the next day. The 2 above and below stay, which keeps the band as
        // high as the circles.
        return IstBand(tag) ? Thickness{0, 2, 0, 2} : Kante(2);
    });
    kontext.Binde(*flaeche, Border::BackgroundProperty, Tagflaeche);
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, Zustandsrand);
    // Stands in for the range case that Tagflaeche leaves out when states are borders. In the
    // other mode the brush is null and the thickness zero.
    kontext.Binde(*flaeche, Border::BorderBrushProperty, [](const CalendarDayButton& tag) {
        return tag.IsHighlighted() && tag.IsEnabled() && AlsRand(tag) ? Suche(tag, BereichFlaeche) : nullptr;
    });

    // The ring is a layer of its own because it stays round even where IstBand makes the surface
    // square. Its thickness doesn't change; Tagring hides it by giving no brush.
    auto ring = Schicht(Kante(2));
    kontext.Binde(*ring, Border::CornerRadiusProperty,
                  [](const CalendarDayButton& tag) { return Ecken(Suche(tag, ZellRadius)); });
    kontext.Binde(*ring, Border::BorderThicknessProperty, Ring);
    kontext.Binde(*ring, Border::BorderBrushProperty, Tagring);

    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, Tagschrift);
    // The weight is bound under the condition IstFett, so that other days keep the weight they
    // would have anyway. FettGewicht counts only for days marked by IsBolded; those that are bold
    // as selected or as today get 700.
    kontext.BindeWenn(*inhalt, TextElement::FontWeightProperty, IstFett, [](const CalendarDayButton& tag) {
        return tag.IsBolded() ? Suche<int32_t>(tag, FettGewicht, 700) : 700;
    });

    auto wurzel = Neu<Layout::Panel>();
    for (const Ref<UIElement>& teil :
         {Ref<UIElement>(zustand), Ref<UIElement>(flaeche), Ref<UIElement>(ring), inhalt})
        wurzel->FuegeHinzu(teil);
    // The line through blocked days is put off and tied to IsBlackedOut, as few days need it. It
    // is added to the root after the other layers and so lies above the text.
    kontext.Spaeter(CalendarDayButton::IsBlackedOutProperty, [](VorlagenKontext& k) {
        auto strich = Schicht({10, 0, 10, 0});
        strich->SetHeight(1);
        strich->SetVerticalAlignment(VerticalAlignment::Center);
        // The line crosses the middle of the day and must not take the pointer away from the
        // button.
        strich->SetIsHitTestVisible(false);
        k.Binde(*strich, Border::BackgroundProperty, [](const CalendarDayButton& tag) {
            return Suche(tag, IstVoll(tag) ? HeuteText : GesperrtText);
        });
        // Asks for IsBlackedOut again because the line stays in the tree once it has been added,
        // while the property can change back.
        k.Binde(*strich, Visual::VisibilityProperty, [](const CalendarDayButton& tag) {
            return WennSichtbar(tag.IsBlackedOut() && Suche<bool>(tag, GesperrtDurchgestrichen, true));
        });
        // The cast relies on the root of Tagknopf being a Layout::Panel. Whoever changes the type
        // of the root has to change this too.
        static_cast<Layout::Panel&>(k.Wurzel()).FuegeHinzu(strich);
    });
    ZeigeFokus(kontext);
    return wurzel;
}

// Months and years --------------------------------------------------------------------------------

template <bool RandStattFlaeche>
Pinsel Monatsfarbe(const CalendarButton& knopf) {
    // A disabled button shows neither pointer nor selection, in both variants.
    if (!knopf.IsEnabled())
        return nullptr;
    const Pinsel zeiger = Zeigerfarbe<RandStattFlaeche>(knopf);
    // For the surface, selected days win over the pointer. For the border it is the other way
    // round: the pointer's brush wins if there is one, which is so only when states are shown as
    // borders. With ZustandAlsRand off, a month with selected days therefore keeps AuswahlFlaeche
    // and AuswahlRand while the pointer is over it.
    if (!knopf.HasSelectedDays() || (RandStattFlaeche && zeiger))
        return zeiger;
    return Suche(knopf, RandStattFlaeche ? AuswahlRand : AuswahlFlaeche);
}

// One border is enough here, unlike for days, since Monatsfarbe already settles which of pointer
// and selection is shown.
Ref<UIElement> Monatsknopf(CalendarButton&, VorlagenKontext& kontext) {
    auto flaeche = kontext.Teil(u"PART_Flaeche", Schicht(Kante(2)));
    // Half of the radius of the days, by default 20 / 2 = 10, which gives rounded corners and not
    // a circle on the larger cells.
    kontext.Binde(*flaeche, Border::CornerRadiusProperty,
                  [](const CalendarButton& knopf) { return Ecken(Suche(knopf, ZellRadius) / 2); });
    kontext.Binde(*flaeche, Border::BackgroundProperty, Monatsfarbe<false>);
    // The thickness is the same in all states and only the brush changes, so nothing moves when
    // the pointer enters.
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, Ring);
    kontext.Binde(*flaeche, Border::BorderBrushProperty, Monatsfarbe<true>);
    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, [](const CalendarButton& knopf) {
        return Suche(knopf, !knopf.IsEnabled()        ? GesperrtText
                            : knopf.HasSelectedDays() ? AuswahlText
                            : knopf.IsInactive()      ? AndererMonatText
                                                      : TagText);
    });
    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(inhalt);
    ZeigeFokus(kontext);
    return wurzel;
}

// The template for all kinds of Kalenderknopf: title, arrows and the button for today. The content
// sits inside the border, and the panel around it is the root.
Ref<UIElement> Kopfknopf(Kalenderknopf&, VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    flaeche->SetCornerRadius(Ecken(4));
    kontext.Binde(*flaeche, Border::BackgroundProperty, Zeigerfarbe<false>, Blende);
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, Zustandsrand);
    kontext.Binde(*flaeche, Border::BorderBrushProperty, Zeigerfarbe<true>, Blende);
    auto inhalt = ContentControl::Darsteller(kontext);
    kontext.Binde(*inhalt, TextElement::ForegroundProperty, [](const Control& knopf) {
        return Suche(knopf, knopf.IsEnabled() ? TitelText : GesperrtText);
    });
    flaeche->SetChild(inhalt);
    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(flaeche);
    ZeigeFokus(kontext);
    return wurzel;
}

// The month ---------------------------------------------------------------------------------------

Ref<UIElement> Pfeil(VorlagenKontext& kontext, Calendar& kalender, int32_t block, Knopfart art) {
    auto glyphe = Neu<FluentGlyphe>();
    glyphe->SetForm(art == Knopfart::Vor ? GlyphenForm::PfeilRechts : GlyphenForm::PfeilLinks);
    glyphe->SetWidth(20);
    glyphe->SetHeight(20);
    // The kind chooses the name of the part as well as the glyph, and the button keeps the block
    // so that a click tells which month's header it came from.
    auto knopf = kontext.Teil(art == Knopfart::Vor ? u"PART_Vor" : u"PART_Zurueck",
                              Neu<Kalenderknopf>(kalender, art, block));
    kontext.Binde(*glyphe, FluentGlyphe::FuellungProperty, WochentagText);
    knopf->SetContent(glyphe);
    knopf->SetWidth(32);
    knopf->SetHeight(32);
    // Replaces the padding of 8 left and right from the style. With it, 32 - 16 = 16 would be left
    // for a glyph that is 20 wide.
    knopf->SetPadding({});
    return knopf;
}

Ref<UIElement> Kopf(VorlagenKontext& kontext, Calendar& kalender, int32_t block) {
    auto titel = kontext.Teil(u"PART_Titel", Neu<Kalenderknopf>(kalender, Knopfart::Titel, block));
    Grid::SetColumn(*titel, 1);
    kontext.Binde(*titel, FrameworkElement::HorizontalAlignmentProperty, [](const Control& c) {
        return Suche(c, TitelOben, false) ? HorizontalAlignment::Left : HorizontalAlignment::Stretch;
    });
    auto zurueck = Pfeil(kontext, kalender, block, Knopfart::Zurueck);
    auto vor = Pfeil(kontext, kalender, block, Knopfart::Vor);
    // The places of both arrows depend on TitelOben. If it is on, they stand together at the right
    // in columns 2 and 3 and column 0 stays empty; if it is off, they stand around the title in
    // columns 0 and 2 and column 3 stays empty. An empty column with automatic width takes no
    // room.
    kontext.Binde(*zurueck, Grid::ColumnProperty,
                  [](const Control& c) { return Suche(c, TitelOben, false) ? 2 : 0; });
    kontext.Binde(*vor, Grid::ColumnProperty,
                  [](const Control& c) { return Suche(c, TitelOben, false) ? 3 : 2; });

    auto kopf = Neu<Grid>();
    // Only column 1, that of the title, takes the remaining width. The others are as wide as their
    // content, which lets one grid serve both arrangements.
    for (const bool anteil : {false, true, false, false}) {
        auto spalte = Neu<Layout::ColumnDefinition>();
        spalte->SetWidth(anteil ? Layout::GridLength::Star(1) : Layout::GridLength::Auto());
        kopf->ColumnDefinitions.Add(spalte);
    }
    kopf->FuegeHinzu(zurueck);
    kopf->FuegeHinzu(titel);
    kopf->FuegeHinzu(vor);
    return kopf;
}

// Builds one month with its header. It runs once for each template, for block 0 in Kalender and
// for further blocks in that of Kalendermonat, so the names of the parts are registered in a
// separate context each time.
Ref<UIElement> Monat(VorlagenKontext& kontext, Calendar& kalender, int32_t block) {
    auto gitter = kontext.Teil(u"PART_Gitter", Neu<Kalendergitter>(kalender, block));
    auto wochentage = kontext.Teil(u"PART_Wochentage", Neu<UniformGrid>());
    wochentage->SetRows(1);
    wochentage->SetHeight(32);
    // Set on the panel, from where the names of the days inherit it, as they do the foreground
    // below.
    TextElement::SetFontSize(*wochentage, 12);
    auto tage = kontext.Teil(u"PART_Tage", Neu<StackPanel>());
    kontext.Binde(*wochentage, TextElement::ForegroundProperty, WochentagText);
    kontext.Binde(*tage, TextElement::ForegroundProperty, WocheText);
    gitter->FuegeHinzu(wochentage);
    gitter->FuegeHinzu(tage);
    auto inhalt = Neu<Layout::Panel>();
    inhalt->FuegeHinzu(gitter);
    // Only the first block can switch to months or years, so only it has the raster for them. It
    // lies in the same panel as the days; 4 columns by 3 rows give 12 cells, one for each month of
    // a year.
    if (block == 0) {
        auto monate = kontext.Teil(u"PART_Monate", Neu<Kalenderraster>(kalender));
        monate->SetColumns(4);
        monate->SetRows(3);
        // Hidden and not collapsed, so that it still counts when the panel is measured and the
        // size stays the same when the two views are exchanged.
        monate->SetVisibility(Visibility::Hidden);
        inhalt->FuegeHinzu(monate);
    }
    auto stapel = Neu<StackPanel>();
    stapel->FuegeHinzu(Kopf(kontext, kalender, block));
    stapel->FuegeHinzu(inhalt);
    return stapel;
}

Ref<UIElement> Kalender(Calendar& kalender, VorlagenKontext& kontext) {
    auto raster = kontext.Teil(u"PART_Raster", Neu<UniformGrid>());
    // Starts with a single cell for the first month. Showing further months takes more columns or
    // rows.
    raster->SetColumns(1);
    raster->SetRows(1);
    raster->FuegeHinzu(kontext.Teil(u"PART_Monat", Monat(kontext, kalender, 0)));
    auto heute = kontext.Teil(u"PART_Heute", Neu<Kalenderknopf>(kalender, Knopfart::Heute, 0));
    heute->SetHorizontalContentAlignment(HorizontalAlignment::Left);
    auto stapel = Neu<StackPanel>();
    stapel->FuegeHinzu(raster);
    stapel->FuegeHinzu(heute);
    auto rahmen = Border::Fuer(kontext);
    kontext.Binde(*rahmen, Border::PaddingProperty, Control::PaddingProperty);
    rahmen->SetChild(stapel);
    return rahmen;
}

} // namespace

Ref<Style> Calendar::Aussehen() {
    return Stil<Calendar>({{TemplateProperty, ControlTemplate::Fuer<Calendar>(Kalender)},
                           {BackgroundProperty, Flaeche},
                           {BorderBrushProperty, Rand},
                           {BorderThicknessProperty, RandDicke},
                           {PaddingProperty, Thickness{8, 8, 8, 8}},
                           {TextElement::ForegroundProperty, TagText},
                           {HorizontalAlignmentProperty, HorizontalAlignment::Left},
                           {VerticalAlignmentProperty, VerticalAlignment::Top}});
}

Ref<Style> Kalendermonat::Aussehen() {
    return Stil<Kalendermonat>(
        {{TemplateProperty,
          ControlTemplate::Fuer<Kalendermonat>([](Kalendermonat& monat, VorlagenKontext& kontext) {
              return Monat(kontext, *monat.Kalender(), monat.Block);
          })}});
}

Ref<Style> CalendarDayButton::Aussehen() {
    return Stil<CalendarDayButton>({{TemplateProperty, ControlTemplate::Fuer<CalendarDayButton>(Tagknopf)},
                                    {WidthProperty, Zellgroesse},
                                    {HeightProperty, Zellgroesse},
                                    {HorizontalAlignmentProperty, HorizontalAlignment::Center},
                                    {HorizontalContentAlignmentProperty, HorizontalAlignment::Center},
                                    {VerticalContentAlignmentProperty, VerticalAlignment::Center}});
}

Ref<Style> CalendarButton::Aussehen() {
    return Stil<CalendarButton>({{TemplateProperty, ControlTemplate::Fuer<CalendarButton>(Monatsknopf)},
                                 {HorizontalContentAlignmentProperty, HorizontalAlignment::Center},
                                 {VerticalContentAlignmentProperty, VerticalAlignment::Center}});
}

Ref<Style> Kalenderknopf::Aussehen() {
    // The padding is meant for the title and the button for today; the arrows clear it. The
    // minimum height of 32 matches the fixed height of the arrows, so that the header stays level.
    return Stil<Kalenderknopf>({{TemplateProperty, ControlTemplate::Fuer<Kalenderknopf>(Kopfknopf)},
                                {PaddingProperty, Thickness{8, 0, 8, 0}},
                                {MinHeightProperty, 32},
                                {HorizontalContentAlignmentProperty, HorizontalAlignment::Center},
                                {VerticalContentAlignmentProperty, VerticalAlignment::Center}});
}

} // namespace Tervan::UI::Controls
