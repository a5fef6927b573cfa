/*
 * Turns keys, presses on the rail and drags of the thumb into values of the slider. Keys go
 * through a step that snaps to the ticks, while pointer input is turned into a value by the track
 * from the template. A press on the rail is either taken over at once, and the value then follows
 * the pointer until release, or left to the rail's button, whose click makes a large step. All
 * handlers are registered once for the class, and the pointer and drag handlers do nothing to the
 * value without a track.
 */
#include "ui/controls/regler/Slider.h"

#include "ui/controls/rollen/Thumb.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

TERVAN_DEFINIERE(Slider, OrientationProperty, .DefaultValue = Layout::Orientation::Horizontal,
                 .Changed = &Slider::InvalidateMeasure, .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(Slider, IsDirectionReversedProperty);
TERVAN_DEFINIERE(Slider, TickFrequencyProperty, .DefaultValue = 1, .Validate = IstLaenge);
TERVAN_DEFINIERE(Slider, TickPlacementProperty, .Validate = IstMitglied<Controls::TickPlacement>);
TERVAN_DEFINIERE(Slider, IsSnapToTickEnabledProperty);
TERVAN_DEFINIERE(Slider, IsMoveToPointEnabledProperty, .DefaultValue = true);

void Slider::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    // Changes the default maximum for sliders alone; other range controls keep theirs.
    MaximumProperty.OverrideMetadata(Klasse(), 10);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Slider::BeiTaste);
    // The preview comes before the press reaches the button of the rail, so the slider can take
    // the pointer before the button starts repeating.
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &Slider::AufSchiene);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &Slider::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &Slider::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &Slider::FangVerloren);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &Slider::SchieneGeklickt);
    Thumb::DragStartedEvent.RegisterClassHandler(Klasse(), &Slider::ZugBegonnen);
    Thumb::DragDeltaEvent.RegisterClassHandler(Klasse(), &Slider::Gezogen);
}

void Slider::Aufbau() {
    RangeBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Schieberegler);
    Automation().SetAktionen(Automation::AutomationAktionen::WertSetzen);
}

void Slider::OnApplyTemplate() { GetTemplateChild<Track>(u"PART_Track", true); }

// Values ------------------------------------------------------------------------------------------

/// Ticks count from the minimum.
double Slider::Eingerastet(double wert) const {
    // With ticks of 5 from 0, 12 is 2.4 ticks and gives 10, and 12.5 is halfway and gives 10 as
    // well, the even count. Limiting comes last, so with a maximum of 22 a 24 first becomes 25 and
    // then 22, which is no tick. Infinite or undefined values become the minimum.
    const double weite = TickFrequency();
    if (IsSnapToTickEnabled() && weite > 0 && IstEndlich(wert))
        wert = std::nearbyint((wert - Minimum()) / weite) * weite + Minimum(); // halves to even
    return Begrenze(IstEndlich(wert) ? wert : Minimum(), Minimum(), Maximum());
}

/// A key moves by one tick at least.
void Slider::GeheUm(double schritt) {
    // At 10 with ticks of 5, a step of 1 snaps back to 10. The second try then goes a whole tick
    // in the same direction, to 15. At a limit both tries end where they began.
    double ziel = Eingerastet(Value() + schritt);
    if (ziel == Value() && schritt != 0 && IsSnapToTickEnabled())
        ziel = Eingerastet(Value() + std::copysign(TickFrequency(), schritt));
    SetValue(ziel);
}

// Keys ----------------------------------------------------------------------------------------------

void Slider::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    // Reversing turns the arrow keys around, but not the page keys, Home and End.
    const double pfeil = IsDirectionReversed() ? -SmallChange() : SmallChange();
    // Left and right are swapped first where the writing runs from right to left.
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::Home:
        SetValue(Minimum());
        break;
    case Key::End:
        SetValue(Maximum()); // also where no tick is
        break;
    case Key::PageUp:
        GeheUm(LargeChange());
        break;
    case Key::PageDown:
        GeheUm(-LargeChange());
        break;
    case Key::Right:
    case Key::Up:
        GeheUm(pfeil);
        break;
    case Key::Left:
    case Key::Down:
        GeheUm(-pfeil);
        break;
    default:
        // Leaves the event unhandled, so that other elements can still use the key.
        return;
    }
    e.Handled = true;
}

// The rail and the thumb ----------------------------------------------------------------------------

void Slider::FolgeZeiger(Eingabe::PointerEventArgs& e) {
    e.Handled = true;
    if (const Track* bahn = Bahn())
        GeheZu(bahn->WertBei(e.PositionIn(*bahn)));
}

// Compares the distances along and across the rail without their signs. A finger that went 30
// along and 10 across is followed, one that went 10 and 30 isn't, and a tie goes to the slider.
bool Slider::FolgtFinger(Point weg) const {
    const auto [entlang, quer] = Layout::Richtung(Orientation()).Teile({std::abs(weg.X), std::abs(weg.Y)});
    return entlang >= quer;
}

void Slider::AufSchiene(Eingabe::PointerEventArgs& e) {
    const Track* bahn = Bahn();
    auto trifft = [&](const UIElement* knopf) { return knopf && knopf->Enthaelt(e.Source); };
    // Taking the pointer is the last condition, so it isn't captured for a press that misses the
    // rail. A press on the thumb falls through here and becomes a drag.
    if (IsMoveToPointEnabled() && bahn &&
        (trifft(bahn->DecreaseRepeatButton()) || trifft(bahn->IncreaseRepeatButton())) && zeiger_.Nimm(e))
        FolgeZeiger(e);
}
void Slider::Bewegt(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        FolgeZeiger(e);
}
void Slider::Losgelassen(Eingabe::PointerEventArgs& e) {
    // Other pointers than the one taken are ignored, and their events stay unhandled.
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
}
void Slider::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        zeiger_.Lasse();
}

void Slider::SchieneGeklickt(RoutedEventArgs& e) {
    const Track* bahn = Bahn();
    // Clicks bubble up from any button inside, so only those of the two rail halves count. They
    // matter when the press wasn't taken over before.
    if (!bahn || (e.Source != bahn->DecreaseRepeatButton() && e.Source != bahn->IncreaseRepeatButton()))
        return;
    e.Handled = true;
    GeheZu(Value() + (e.Source == bahn->IncreaseRepeatButton() ? LargeChange() : -LargeChange()));
}

void Slider::ZugBegonnen(ZiehArgs& e) {
    if (const Track* bahn = Bahn(); bahn && e.Source == bahn->Thumb()) {
        e.Handled = true;
        // Kept for the whole drag, as each later change is added to this value and not to the
        // current one. Snapping on the way therefore can't add up: from 50, a distance worth 10
        // gives 60 however many moves it took.
        anfang_ = Value();
    }
}
void Slider::Gezogen(ZiehArgs& e) {
    if (const Track* bahn = Bahn(); bahn && e.Source == bahn->Thumb()) {
        e.Handled = true;
        GeheZu(anfang_ + bahn->WertFuerVerschiebung(e.HorizontalChange, e.VerticalChange));
    }
}

} // namespace Tervan::UI::Controls
