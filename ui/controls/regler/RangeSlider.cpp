/*
 * Lets a user choose a range with two thumbs, by dragging or with the keys. Both ways find out
 * from the event's source which end is meant and go through Setze, which stops that end at the
 * other one. Coercion of the properties then keeps the values within the limits and the upper one
 * at or above the lower, also when code sets them directly. A changed value or limit asks for a
 * new arrangement, and this is where thumbs and bar get their places.
 */
#include "ui/controls/regler/RangeSlider.h"

#include "ui/controls/rollen/Thumb.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

namespace {

// Indexed by the value of Ende, so the order has to match that enum.
constexpr const char16_t* Namen[] = {u"PART_Unten", u"PART_Oben"};

/// The thumbs tell what the slider knows.
void MeldeGriffe(RangeSlider& regler) {
    Automation::AutomationBeobachtung::Geaendert(&regler, Automation::Anlass::Aufbau);
}

} // namespace

TERVAN_DEFINIERE(RangeSlider, MinimumProperty, .Changed = &RangeSlider::GrenzenGeaendert,
                 .Validate = IstEndlich);
TERVAN_DEFINIERE(RangeSlider, MaximumProperty, .DefaultValue = 100, .Changed = &RangeSlider::GrenzenGeaendert,
                 .Validate = IstEndlich);
TERVAN_DEFINIERE(RangeSlider, LowerValueProperty, .Changed = &RangeSlider::WertGeaendert,
                 .Coerce = &RangeSlider::BegrenzeUnten, .Validate = IstEndlich);
TERVAN_DEFINIERE(RangeSlider, UpperValueProperty, .DefaultValue = 100, .Changed = &RangeSlider::WertGeaendert,
                 .Coerce = &RangeSlider::BegrenzeOben, .Validate = IstEndlich);
TERVAN_DEFINIERE(RangeSlider, SmallChangeProperty, .DefaultValue = 1, .Changed = MeldeGriffe,
                 .Validate = IstLaenge);
TERVAN_DEFINIERE(RangeSlider, LargeChangeProperty, .DefaultValue = 10, .Changed = MeldeGriffe,
                 .Validate = IstLaenge);

void RangeSlider::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // the thumbs are
    // The handlers sit on the slider and serve both thumbs; EndeVon tells from the source which
    // one it was.
    Thumb::DragStartedEvent.RegisterClassHandler(Klasse(), &RangeSlider::ZugBegonnen);
    Thumb::DragDeltaEvent.RegisterClassHandler(Klasse(), &RangeSlider::Gezogen);
    KeyDownEvent.RegisterClassHandler(Klasse(), &RangeSlider::BeiTaste);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &RangeSlider::Gedrueckt);
}

void RangeSlider::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    Automation().Geaendert += [this](Automation::AutomationDaten&) { MeldeGriffe(*this); };
}

// Values --------------------------------------------------------------------------------------------

std::pair<double, double> RangeSlider::Grenzen(Ende ende) const {
    // A Maximum below Minimum counts as Minimum: limits of 50 and 20 leave the range from 50 to
    // 50, and the bounds handed to Begrenze never stand the wrong way round.
    const double oben = std::max(Minimum(), Maximum());
    return ende == Ende::Unten ? std::pair(Minimum(), Begrenze(UpperValue(), Minimum(), oben))
                               : std::pair(Begrenze(LowerValue(), Minimum(), oben), oben);
}

// The end is limited before it is set, so it stops at its neighbour: with 20 and 80, a wish of 90
// for the lower end gives 80. Setting LowerValue to 90 directly would push the upper value up to
// 90 instead.
void RangeSlider::Setze(Ende ende, double wert) {
    const auto [von, bis] = Grenzen(ende);
    SetValue(ende == Ende::Unten ? LowerValueProperty : UpperValueProperty, Begrenze(wert, von, bis));
}

// Looks at the limits alone and not at the upper value, which gives way in WertGeaendert.
double RangeSlider::BegrenzeUnten(double wert) const {
    return Begrenze(wert, Minimum(), std::max(Minimum(), Maximum()));
}
double RangeSlider::BegrenzeOben(double wert) const {
    return Begrenze(wert, Grenzen(Ende::Oben).first, std::max(Minimum(), Maximum()));
}

// The lower value goes first, because BegrenzeOben takes it as the bottom of the upper one.
void RangeSlider::GrenzenGeaendert() {
    CoerceValue(LowerValueProperty);
    CoerceValue(UpperValueProperty);
    InvalidateArrange();
}

void RangeSlider::WertGeaendert() {
    // If the lower value pushes the upper one, the change of the upper one comes through here as
    // well, so ValueChanged can be raised twice for one setting. The nested call finds the upper
    // value already in place, which ends the chain.
    CoerceValue(UpperValueProperty); // it stays above the lower one
    InvalidateArrange();
    ValueChanged(*this);
}

// Thumbs --------------------------------------------------------------------------------------------

Thumb* RangeSlider::Griff(Ende ende) const { return GetTemplateChild<Thumb>(Namen[size_t(ende)]); }

std::optional<RangeSlider::Ende> RangeSlider::EndeVon(const UIElement* griff) const {
    // The test for null comes before the comparison, since a thumb missing from the template is
    // null too and would match.
    for (const Ende ende : {Ende::Unten, Ende::Oben})
        if (griff && griff == Griff(ende))
            return ende;
    return std::nullopt;
}

// 200 wide with two thumbs of 20 leaves 160. Without both thumbs it is 0, which Gezogen takes as
// nowhere to go.
double RangeSlider::Frei() const {
    const auto *unten = Griff(Ende::Unten), *oben = Griff(Ende::Oben);
    return unten && oben ? std::max(0.0, ActualWidth() - unten->ActualWidth() - oben->ActualWidth()) : 0;
}

/// The thumbs stand side by side where the values are equal, so that both can be taken.
Size RangeSlider::ArrangeOverride(Size endgueltig) {
    const Size groesse = Control::ArrangeOverride(endgueltig);
    auto *unten = Griff(Ende::Unten), *oben = Griff(Ende::Oben);
    auto* balken = GetTemplateChild<FrameworkElement>(u"PART_Bereich");
    if (!unten || !oben || !balken)
        return groesse;
    const double spanne = Maximum() - Minimum();
    // Reckoned like Frei, but from the size of this very pass.
    const double frei = std::max(0.0, groesse.Width - unten->ActualWidth() - oben->ActualWidth());
    auto weg = [&](double wert) { return spanne > 0 ? (wert - Minimum()) / spanne * frei : 0; };
    // With 160 free, limits 0 and 100 and thumbs of 20, the values 20 and 80 give 32 and 148. If
    // both are 50, the lower thumb covers 80 to 100 and the upper one starts at 100.
    const double a = weg(LowerValue()), b = unten->ActualWidth() + weg(UpperValue());
    unten->Arrange({a, 0, unten->ActualWidth(), groesse.Height});
    oben->Arrange({b, 0, oben->ActualWidth(), groesse.Height});
    // The bar runs from the middle of one thumb to the middle of the other if both are equally
    // wide, here from 42 to 158.
    const double von = a + unten->ActualWidth() / 2, bis = von + std::max(0.0, b - a);
    balken->Arrange({von, 0, bis - von, groesse.Height});
    if (auto* davor = GetTemplateChild<FrameworkElement>(u"PART_Davor"))
        davor->Arrange({0, 0, von, groesse.Height});
    if (auto* danach = GetTemplateChild<FrameworkElement>(u"PART_Danach"))
        danach->Arrange({bis, 0, std::max(0.0, groesse.Width - bis), groesse.Height});
    return groesse;
}

/// Who presses the rail means the slider: the keyboard doesn't stay elsewhere.
void RangeSlider::Gedrueckt(Eingabe::PointerEventArgs& e) {
    auto *unten = Griff(Ende::Unten), *oben = Griff(Ende::Oben);
    if (!unten || !oben || e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    // The middle of the gap between the thumbs decides: for a gap from 52 to 148 it is 100. The
    // press moves the focus and leaves the values alone.
    const double x = e.PositionIn(*this).X, mitte = (unten->Lage().Right() + oben->Lage().X) / 2;
    (x < mitte ? unten : oben)->Focus();
}

void RangeSlider::ZugBegonnen(ZiehArgs& e) {
    if (const auto ende = EndeVon(e.Source)) {
        e.Handled = true;
        anfang_ = Wert(*ende);
    }
}

void RangeSlider::Gezogen(ZiehArgs& e) {
    const auto ende = EndeVon(e.Source);
    if (!ende)
        return;
    e.Handled = true;
    // The way counts from the start of the drag and is added to the value remembered there; adding
    // it to the current value would count it again with each event. With 160 free and a span of
    // 100, 40 to the right turn 20 into 45.
    if (const double frei = Frei(); frei > 0)
        Setze(*ende, anfang_ + e.WegIn(*this).X / frei * (Maximum() - Minimum()));
}

void RangeSlider::BeiTaste(Eingabe::KeyEventArgs& e) {
    const auto ende = EndeVon(e.Source);
    if (!ende || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    const double wert = Wert(*ende);
    double ziel;
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::Left:
    case Key::Down:
        ziel = wert - SmallChange();
        break;
    case Key::Right:
    case Key::Up:
        ziel = wert + SmallChange();
        break;
    case Key::PageDown:
        ziel = wert - LargeChange();
        break;
    case Key::PageUp:
        ziel = wert + LargeChange();
        break;
    case Key::Home:
        // Setze still stops the end at its neighbour: with 20 and 80, Home takes the upper thumb
        // to 20 and End the lower one to 80.
        ziel = Minimum();
        break;
    case Key::End:
        ziel = Maximum();
        break;
    default:
        return;
    }
    // Also set when the value is already at its limit, so that the key doesn't act elsewhere as
    // well.
    e.Handled = true;
    Setze(*ende, ziel);
}

} // namespace Tervan::UI::Controls
