/*
 * Builds the default look of the sliders and progress controls: functions in the unnamed namespace
 * put together trees of elements, and the members at the end hand them out as templates and
 * styles. Colours and sizes are looked up by theme key through the control, and bindings work them
 * out from the control's state. The slider and the range slider share one thumb template. The
 * styles set the foreground and background that the templates read, so both have to change
 * together. Elements registered under a PART name are those that the controls look up again, so
 * these names have to stay the same on both sides.
 */
#include "ui/controls/regler/Bereichsgriff.h"
#include "ui/controls/regler/ProgressBar.h"
#include "ui/controls/regler/Slider.h"
#include "ui/controls/rollen/ScrollBar.h"
#include "ui/controls/rollen/Thumb.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/themes/Wahlfarbe.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;

namespace {

// Has no fallback, unlike the sizes below, so a lookup can come back empty. The ring of the thumb
// tests for that.
const Wahlfarbe GriffRand{u"Theme.GriffRand"};
// The number beside a key is the value that holds when no theme resource replaces it.
const Mass<double> GriffGroesse{u"Theme.GriffGroesse", 20}, ReglerPunkt{u"Theme.ReglerPunkt", 12};
const Mass<double> BereichsreglerGriff{u"Theme.BereichsreglerGriffGroesse", 20},
    BereichsreglerDicke{u"Theme.BereichsreglerDicke", 4};
const Farbe BereichsreglerSpur{u"Theme.BereichsreglerSpur", Farben::Akzent};
const Farbe BereichsreglerSpurAus{u"Theme.BereichsreglerSpurAus", Farben::TextAus};
const Farbe BereichsreglerBahn{u"Theme.BereichsreglerBahn", Farben::RandStark};
const Mass<double> BalkenLinie{u"Theme.BalkenLinie", 1}, BalkenAnzeiger{u"Theme.BalkenAnzeiger", 3};

// Takes any control, so it serves as the binding for the dot of the thumb and the progress
// indicator, and colours the filled half of the rail. While enabled it follows the foreground in
// effect, so setting that on a slider recolours its accent. The disabled colour comes from the
// theme alone.
Pinsel Akzent(const Control& control) {
    return control.IsEnabled() ? TextElement::WirksamerVordergrund(control)
                               : Suche(control, Farben::AkzentAus);
}
double Groesse(const Control& control) { return Suche(control, GriffGroesse); }

// The thumb -----------------------------------------------------------------------------------------

/// The dot in it grows under the pointer and shrinks while it is dragged.
double Punkt(const Thumb& griff) {
    // With the default of 12 the dot is 12 at rest, 14 under the pointer and 10 while dragged.
    // Dragging is tested first, as the pointer is usually over the thumb then, too. A theme can
    // set 0 to leave the dot out: it stays 0 under the pointer, and the maximum keeps it from
    // going negative.
    const double d = AlsLaenge(griff.TryFindResource(ReglerPunkt).value_or(ReglerPunkt.Wert()));
    return griff.IsDragging() ? std::max(d - 2, 0.0) : griff.IsPointerOver() && d > 0 ? d + 2 : d;
}

// Lays a ring and a centred dot over each other. All sizes come from the thumb itself, so the same
// tree fits any thumb whose width is set.
Ref<UIElement> Griff(Thumb&, VorlagenKontext& kontext) {
    auto ring = Neu<Border>();
    ring->SetBorderThickness({1, 1, 1, 1});
    // Half the width makes a circle of a square thumb: 20 wide gives a radius of 10.
    kontext.Binde(*ring, Border::CornerRadiusProperty,
                  [](const Thumb& griff) { return Ecken(griff.Width() / 2); });
    kontext.Binde(*ring, Border::BackgroundProperty, Farben::KnopfFlaeche);
    kontext.Binde(*ring, Border::BorderBrushProperty, [](const Thumb& griff) {
        // A border brush meant for thumbs wins, and without one the general border colour steps
        // in.
        const Pinsel eigener = Suche(griff, GriffRand);
        return eigener ? eigener : Suche(griff, Farben::Rand);
    });

    auto punkt = Neu<Border>();
    punkt->SetHorizontalAlignment(HorizontalAlignment::Center);
    punkt->SetVerticalAlignment(VerticalAlignment::Center);
    // Width, height and radius all come from the same function, so the dot stays round while it
    // grows and shrinks.
    kontext.Binde(*punkt, FrameworkElement::WidthProperty, Punkt);
    kontext.Binde(*punkt, FrameworkElement::HeightProperty, Punkt);
    kontext.Binde(*punkt, Border::CornerRadiusProperty,
                  [](const Thumb& griff) { return Ecken(Punkt(griff) / 2); });
    kontext.Binde(*punkt, Border::BackgroundProperty, Akzent);

    auto wurzel = Neu<Layout::Grid>();
    // The ring goes in first, so that the dot is drawn over it.
    wurzel->FuegeHinzu(ring);
    wurzel->FuegeHinzu(punkt);
    ZeigeFokus(kontext); // that of a range slider can have it
    return wurzel;
}

// The slider ----------------------------------------------------------------------------------------

constexpr double Schienendicke = 4;

bool IstSenkrecht(const Slider& regler) { return regler.Orientation() == Layout::Orientation::Vertical; }
/// A vertical one grows upwards.
bool Umgekehrt(const Slider& regler) { return regler.IsDirectionReversed() != IstSenkrecht(regler); }

/// One half of the rail. It takes presses beside the line, too.
Ref<RepeatButton> Schienenknopf(VorlagenKontext& kontext, Pinsel (*farbe)(const Slider&)) {
    // One template serves both halves of every slider. It knows only its button, so whatever
    // depends on the slider has to reach it through properties of that button: the colour as its
    // background, the direction as its content alignments.
    static const auto vorlage = ControlTemplate::Fuer<RepeatButton>([](RepeatButton&, VorlagenKontext& k) {
        auto linie = Neu<Border>();
        // Both minimums are needed, as either direction can be the thin one. The alignment
        // stretches the line along the rail and centres it across, where the minimum of 4 is what
        // gives it its thickness.
        linie->SetMinWidth(Schienendicke);
        linie->SetMinHeight(Schienendicke);
        linie->SetCornerRadius(Ecken(Schienendicke / 2));
        k.Binde(*linie, Border::BackgroundProperty, Control::BackgroundProperty);
        k.Binde(*linie, FrameworkElement::HorizontalAlignmentProperty,
                Control::HorizontalContentAlignmentProperty);
        k.Binde(*linie, FrameworkElement::VerticalAlignmentProperty,
                Control::VerticalContentAlignmentProperty);
        auto flaeche = Neu<Border>();
        // The transparent fill is what catches presses around the thin line.
        flaeche->SetBackground(Durchsichtig);
        flaeche->SetClipToBounds(true); // at its end, nothing is left of the line
        flaeche->SetChild(linie);
        return flaeche;
    });
    auto knopf = ScrollBar::Schaltflaeche();
    knopf->SetTemplate(vorlage);
    kontext.Binde(*knopf, Control::BackgroundProperty, farbe);
    // Content alignment carries the slider's orientation into the template above: a horizontal
    // slider stretches its line sideways and centres it vertically, a vertical one does the
    // reverse.
    kontext.Binde(*knopf, Control::HorizontalContentAlignmentProperty, [](const Slider& regler) {
        return IstSenkrecht(regler) ? HorizontalAlignment::Center : HorizontalAlignment::Stretch;
    });
    kontext.Binde(*knopf, Control::VerticalContentAlignmentProperty, [](const Slider& regler) {
        return IstSenkrecht(regler) ? VerticalAlignment::Stretch : VerticalAlignment::Center;
    });
    return knopf;
}

// Made at the first call and kept from then on, so that all thumbs of both kinds of slider use the
// same template.
const Ref<ControlTemplate>& Griffvorlage() {
    static const auto vorlage = ControlTemplate::Fuer<Thumb>(Griff);
    return vorlage;
}

// Puts the thumb between the two halves of the rail. The slider finds the result again by its part
// name and asks it to turn pointer positions and drag distances into values.
Ref<Track> Bahn(VorlagenKontext& kontext) {
    auto griff = Neu<Thumb>();
    griff->SetTemplate(Griffvorlage());
    kontext.Binde(*griff, FrameworkElement::WidthProperty, Groesse);
    kontext.Binde(*griff, FrameworkElement::HeightProperty, Groesse);

    auto bahn = kontext.Teil(u"PART_Track", Neu<Track>());
    bahn->SetThumb(griff);
    // The half towards the minimum carries the accent and so shows the value as a filled length.
    bahn->SetDecreaseRepeatButton(
        Schienenknopf(kontext, [](const Slider& regler) { return Akzent(regler); }));
    // The half still free shows the slider's background, and once disabled a theme colour instead.
    bahn->SetIncreaseRepeatButton(Schienenknopf(kontext, [](const Slider& regler) {
        return regler.IsEnabled() ? Pinsel(regler.Background()) : Suche(regler, Farben::RandStarkAus);
    }));
    kontext.Binde(*bahn, Track::OrientationProperty, Slider::OrientationProperty);
    // A vertical slider that isn't reversed counts as reversed here, so that its values rise from
    // bottom to top. Reversing it as well cancels that out. The tick marks use the same function
    // and have to, or they would run against the thumb.
    kontext.Binde(*bahn, Track::IsDirectionReversedProperty, Umgekehrt);
    Track::FolgeZahlen(kontext, *bahn);
    return bahn;
}

// Makes the marks for one side of the rail. Both sides are in the tree at all times, and the tick
// placement decides which of them show, so changing it needs no new template.
template <TickPlacement Seite>
Ref<UIElement> Teilstriche(VorlagenKontext& kontext) {
    auto striche = Neu<TickBar>();
    // The centre of the thumb can't reach the ends of the rail, and this tells the marks how much
    // length is lost to that. With a thumb of 20 on a slider of 220, 200 are left for the range.
    kontext.Binde(*striche, TickBar::ReservedSpaceProperty, Groesse);
    // A range may have numbers that no place stands for.
    kontext.Binde(*striche, TickBar::MinimumProperty,
                  [](const Slider& regler) { return IstEndlich(regler.Minimum()) ? regler.Minimum() : 0; });
    kontext.Binde(*striche, TickBar::MaximumProperty,
                  [](const Slider& regler) { return IstEndlich(regler.Maximum()) ? regler.Maximum() : 0; });
    kontext.Binde(*striche, TickBar::TickFrequencyProperty, Slider::TickFrequencyProperty);
    kontext.Binde(*striche, TickBar::OrientationProperty, Slider::OrientationProperty);
    kontext.Binde(*striche, TickBar::IsDirectionReversedProperty, Umgekehrt);
    kontext.Binde(*striche, TickBar::FillProperty, Farben::TextSekundaer);
    kontext.Binde(*striche, Visual::VisibilityProperty, [](const Slider& regler) {
        return WennSichtbar(regler.TickPlacement() == Seite || regler.TickPlacement() == TickPlacement::Both);
    });
    // The bar is 4 thick across the rail, and its length is left open for the layout to decide.
    // Turning the slider swaps the two.
    kontext.Binde(*striche, FrameworkElement::WidthProperty,
                  [](const Slider& regler) { return IstSenkrecht(regler) ? 4 : Unbestimmt; });
    kontext.Binde(*striche, FrameworkElement::HeightProperty,
                  [](const Slider& regler) { return IstSenkrecht(regler) ? Unbestimmt : 4; });
    kontext.Binde(*striche, DockPanel::DockProperty, [](const Slider& regler) {
        // The side is settled at compile time, and only the orientation is looked at later. The
        // top left marks of a slider that is turned upright move from the top to the left edge.
        if constexpr (Seite == TickPlacement::TopLeft)
            return IstSenkrecht(regler) ? Dock::Left : Dock::Top;
        else
            return IstSenkrecht(regler) ? Dock::Right : Dock::Bottom;
    });
    return striche;
}

Ref<UIElement> Regler(Slider&, VorlagenKontext& kontext) {
    auto teile = Neu<DockPanel>();
    // The marks take their edges first, and the rail comes last for the room that remains.
    teile->FuegeHinzu(Teilstriche<TickPlacement::TopLeft>(kontext));
    teile->FuegeHinzu(Teilstriche<TickPlacement::BottomRight>(kontext));
    teile->FuegeHinzu(Bahn(kontext));
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(teile);
    ZeigeFokus(kontext);
    return wurzel;
}

// The range slider ------------------------------------------------------------------------------------

Ref<UIElement> Bereichsregler(RangeSlider& regler, VorlagenKontext& kontext) {
    // The range slider has its own keys for the size of the thumb and the thickness of the line,
    // so a theme can change them without touching the plain slider.
    auto groesse = [](const Control& c) { return Suche(c, BereichsreglerGriff); };
    auto wurzel = Neu<Layout::Grid>();
    // Side by side: what lay below a translucent part would shine through.
    auto linie = [&](const char16_t* name, Pinsel (*farbe)(const RangeSlider&)) {
        // Adds one piece of the line to the tree and returns it, so that the caller can round its
        // corners. The colour is passed as a plain function pointer, so a lambda given here can't
        // capture anything. No horizontal place or width is set at this point.
        auto neue = kontext.Teil(name, Neu<Border>());
        neue->SetVerticalAlignment(VerticalAlignment::Center);
        kontext.Binde(*neue, FrameworkElement::HeightProperty,
                      [](const Control& c) { return Suche(c, BereichsreglerDicke); });
        kontext.Binde(*neue, Border::BackgroundProperty, farbe);
        wurzel->FuegeHinzu(neue);
        return neue;
    };
    auto bahn = [](const RangeSlider& r) {
        return r.IsEnabled() ? Pinsel(r.Background()) : Suche(r, Farben::RandStarkAus);
    };
    auto radius = [](const Control& c) { return Suche(c, BereichsreglerDicke) / 2; };
    // Only the outer end is rounded, with a radius of 2 at the default thickness of 4. The inner
    // end stays square to meet the range without a gap, and the piece after the range mirrors
    // this.
    kontext.Binde(*linie(u"PART_Davor", bahn), Border::CornerRadiusProperty, [radius](const Control& c) {
        return CornerRadius{radius(c), 0, 0, radius(c)};
    });
    kontext.Binde(*linie(u"PART_Danach", bahn), Border::CornerRadiusProperty, [radius](const Control& c) {
        return CornerRadius{0, radius(c), radius(c), 0};
    });
    linie(u"PART_Bereich", [](const RangeSlider& r) {
        return r.IsEnabled() ? TextElement::WirksamerVordergrund(r) : Suche(r, BereichsreglerSpurAus);
    });

    // The thumbs come after all pieces of the line and so lie on top of them. The upper one is
    // added last and covers the lower one where they overlap. Each is given the slider and the end
    // that it moves.
    for (const auto& [name, ende] :
         {std::pair(u"PART_Unten", RangeSlider::Ende::Unten), {u"PART_Oben", RangeSlider::Ende::Oben}}) {
        auto griff = kontext.Teil(name, Neu<Bereichsgriff>(regler, ende));
        griff->SetTemplate(Griffvorlage());
        griff->SetHorizontalAlignment(HorizontalAlignment::Left);
        griff->SetVerticalAlignment(VerticalAlignment::Center);
        kontext.Binde(*griff, FrameworkElement::WidthProperty, groesse);
        kontext.Binde(*griff, FrameworkElement::HeightProperty, groesse);
        kontext.Binde(*griff, Control::CornerRadiusProperty,
                      [](const Control& c) { return Ecken(Suche(c, BereichsreglerGriff) / 2); });
        wurzel->FuegeHinzu(griff);
    }
    return wurzel;
}

// Progress ------------------------------------------------------------------------------------------

Ref<UIElement> Balken(ProgressBar&, VorlagenKontext& kontext) {
    auto hoehe = [](const ProgressBar& balken) { return Suche(balken, BalkenAnzeiger); };
    auto linie = Neu<Border>();
    linie->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*linie, FrameworkElement::HeightProperty,
                  [](const ProgressBar& balken) { return Suche(balken, BalkenLinie); });
    // A hairline of 1 stays square, while a line of 4 would get a radius of 2.
    kontext.Binde(*linie, Border::CornerRadiusProperty, [](const ProgressBar& balken) {
        const double dicke = Suche(balken, BalkenLinie);
        return Ecken(dicke > 1 ? dicke / 2 : 0);
    });
    kontext.Binde(*linie, Border::BackgroundProperty, [](const ProgressBar& balken) {
        return balken.IsEnabled() ? Pinsel(balken.Background()) : nullptr; // it would shine through
    });

    // Starts at the left edge and has no width here, since that depends on the progress and not on
    // the theme.
    auto anzeiger = kontext.Teil(u"PART_Indicator", Neu<Border>());
    anzeiger->SetHorizontalAlignment(HorizontalAlignment::Left);
    anzeiger->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*anzeiger, FrameworkElement::HeightProperty, hoehe);
    kontext.Binde(*anzeiger, Border::CornerRadiusProperty,
                  [](const ProgressBar& balken) { return Ecken(Suche(balken, BalkenAnzeiger) / 2); });
    kontext.Binde(*anzeiger, Border::BackgroundProperty, Akzent);

    auto bahn = kontext.Teil(u"PART_Track", Neu<Layout::Grid>());
    // Keeps the track from becoming flatter than the indicator, which is thicker than the line by
    // default: 3 against 1.
    kontext.Binde(*bahn, FrameworkElement::MinHeightProperty, hoehe);
    // The line goes in first, so that the indicator covers it.
    bahn->FuegeHinzu(linie);
    bahn->FuegeHinzu(anzeiger);
    return bahn;
}

} // namespace

// The static reference keeps the template alive, so the plain pointer stays valid after the call.
// All sliders share the one template.
ControlTemplate* Slider::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Slider>(Regler);
    return vorlage.get();
}
// The foreground colours the filled half of the rail and the background the free half, so setting
// either on a slider replaces its theme colour.
Ref<Style> Slider::Aussehen() {
    return Stil<Slider>({{TextElement::ForegroundProperty, Farben::Akzent},
                         {BackgroundProperty, Farben::RandStark},
                         {CornerRadiusProperty, Masse::Eckenradius}});
}
// Here the template comes with the style, where the slider and the progress bar return theirs from
// a method. A style that sets another template therefore replaces it.
Ref<Style> RangeSlider::Aussehen() {
    return Stil<RangeSlider>({{TemplateProperty, ControlTemplate::Fuer<RangeSlider>(Bereichsregler)},
                              {TextElement::ForegroundProperty, BereichsreglerSpur},
                              {BackgroundProperty, BereichsreglerBahn}});
}
ControlTemplate* ProgressBar::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<ProgressBar>(Balken);
    return vorlage.get();
}
// The minimum height follows the same key as the indicator, so a theme that thickens the one makes
// room for it, too.
Ref<Style> ProgressBar::Aussehen() {
    return Stil<ProgressBar>({{TextElement::ForegroundProperty, Farben::Akzent},
                              {BackgroundProperty, Farben::RandStark},
                              {MinHeightProperty, BalkenAnzeiger}});
}
// Sets just a size and a colour, and no template.
Ref<Style> ProgressRing::Aussehen() {
    return Stil<ProgressRing>(
        {{WidthProperty, 32}, {HeightProperty, 32}, {TextElement::ForegroundProperty, Farben::Akzent}});
}

} // namespace Tervan::UI::Controls
