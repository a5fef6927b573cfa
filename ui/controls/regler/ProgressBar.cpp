/*
 * Shows how far something has come, as a bar or as a ring, and offers the number to automation as
 * one that can be read but not set. The bar changes its template parts while it is arranged; the
 * ring draws an arc while it is rendered. Where the end is unknown, both read the phase of their
 * Umlauf instead of the value. That runs in a circle: the element reports itself for animation,
 * Takt invalidates it and asks Weiter for the next phase, and the answer false ends the run until
 * the element reports itself again.
 */
#include "ui/controls/regler/ProgressBar.h"

#include "ui/controls/rollen/RangeBaseAutomationPeer.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/Pen.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"

#include <numbers>

namespace Tervan::UI::Automation::Peers {

namespace {

/// A number that is read, never set; none while nobody knows it.
template <typename T>
class FortschrittAutomationPeer : public RangeBaseAutomationPeer {
public:
    FortschrittAutomationPeer(T& owner, std::u16string_view was)
        : RangeBaseAutomationPeer(owner), was_(was) {}
    // While the progress is unknown the call goes past RangeBaseAutomationPeer straight to its
    // base, so that no range is offered whose number would mean nothing.
    Objekt* GetPattern(PatternInterface muster) override {
        return static_cast<T&>(Owner()).IsIndeterminate() ? UIElementAutomationPeer::GetPattern(muster)
                                                          : RangeBaseAutomationPeer::GetPattern(muster);
    }
    bool IsReadOnly() const override { return true; }
    void SetValue(double) override {
        throw InvalidOperationException(std::u16string(was_) + u" lässt sich nicht setzen.");
    }

private:
    // Just a view: the text has to outlive the peer, as the literals passed by the two classes
    // below do.
    const std::u16string_view was_;
};

} // namespace

class ProgressBarAutomationPeer final : public FortschrittAutomationPeer<Controls::ProgressBar> {
    TERVAN_KLASSE(ProgressBarAutomationPeer, RangeBaseAutomationPeer, u"Tervan.UI.Automation.Peers")
public:
    explicit ProgressBarAutomationPeer(Controls::ProgressBar& owner)
        : FortschrittAutomationPeer(owner, u"Ein Fortschrittsbalken") {}
};
class ProgressRingAutomationPeer final : public FortschrittAutomationPeer<Controls::ProgressRing> {
    TERVAN_KLASSE(ProgressRingAutomationPeer, RangeBaseAutomationPeer, u"Tervan.UI.Automation.Peers")
public:
    explicit ProgressRingAutomationPeer(Controls::ProgressRing& owner)
        : FortschrittAutomationPeer(owner, u"Ein Fortschrittsring") {}
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;

// What goes round ---------------------------------------------------------------------------------

double Umlauf::Phase() const { return Animation::Bewegung::GetReduziert(element_) ? 0.5 : phase_; }

// Without an input manager, out of sight or with reduced motion the run is reset and false
// returned, so the next one starts at phase 0.
bool Umlauf::Weiter(int64_t zeit) {
    constexpr int64_t dauer = 2000;
    const auto* eingabe = EingabeVerwaltung::Von(element_);
    if (!eingabe || !eingabe->IstSichtbar(element_) || Animation::Bewegung::GetReduziert(element_)) {
        BeginneNeu();
        return false;
    }
    // The first frame sets the origin, so the run starts at 0 whatever the clock shows.
    if (!anfang_)
        anfang_ = zeit;
    // The second modulo keeps the phase from 0 to below 1 even for a time before the origin: -500
    // becomes 1500 and so 0.75, while 5000 becomes 1000 and so 0.5.
    phase_ = double(((zeit - *anfang_) % dauer + dauer) % dauer) / dauer;
    return true;
}

namespace {

template <typename T>
void BleibInBewegung(T& control) {
    if (auto* eingabe = EingabeVerwaltung::Von(control);
        eingabe && !Animation::Bewegung::GetReduziert(control))
        eingabe->MeldeAnimation(control);
}

double Anteil(const RangeBase& bereich) {
    // 30 in a range from 0 to 120 gives 0.25. Where value and both limits are equal, 0/0 gives
    // NaN, which fails the comparison with 0 below and so ends as 0.
    const double anteil = (bereich.Value() - bereich.Minimum()) / (bereich.Maximum() - bereich.Minimum());
    return anteil > 0 ? std::min(anteil, 1.0) : 0; // also of no range, or one without end
}

} // namespace

// The bar -------------------------------------------------------------------------------------------

TERVAN_DEFINIERE(ProgressBar, IsIndeterminateProperty, .Changed = &ProgressBar::ArtGeaendert);

void ProgressBar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    MaximumProperty.OverrideMetadata(Klasse(), 100);
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void ProgressBar::Aufbau() {
    RangeBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Fortschritt);
}

Ref<Automation::Peers::AutomationPeer> ProgressBar::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ProgressBarAutomationPeer>(*this);
}

// The length of the indicator is worked out in ArrangeOverride, so a new value needs an
// arrangement, not just a repaint.
void ProgressBar::OnValueChanged(double alt, double neu) {
    InvalidateArrange();
    RangeBase::OnValueChanged(alt, neu);
}

void ProgressBar::OnApplyTemplate() {
    for (const char16_t* teil : {u"PART_Track", u"PART_Indicator"})
        GetTemplateChild<FrameworkElement>(teil, true);
}

void ProgressBar::ArtGeaendert() {
    umlauf_.BeginneNeu();
    Automation::AutomationBeobachtung::Geaendert(this);
    InvalidateArrange();
}

// Weiter ended the run while the bar was out of sight. The new arrangement reports the bar again
// and so brings the frames back.
void ProgressBar::SichtbarWieder() {
    umlauf_.BeginneNeu();
    InvalidateArrange();
}

bool ProgressBar::Takt(int64_t zeit) {
    InvalidateArrange();
    // The order matters: Weiter would start a run, so it isn't asked while the progress is known.
    return IsIndeterminate() && umlauf_.Weiter(zeit);
}

/// The part that moves is 0.4 wide and runs from wholly before the track to wholly behind it.
Size ProgressBar::ArrangeOverride(Size endgueltig) {
    // The base comes first, because the width of the track is read after it.
    const Size groesse = RangeBase::ArrangeOverride(endgueltig);
    auto* bahn = GetTemplateChild<FrameworkElement>(u"PART_Track");
    auto* anzeiger = GetTemplateChild<FrameworkElement>(u"PART_Indicator");
    if (!bahn || !anzeiger)
        return groesse;
    // The moving part lies partly or wholly outside the track at both ends of its way; a known
    // share is at most 1 and needs no clipping.
    bahn->SetClipToBounds(IsIndeterminate());
    const double breite = bahn->ActualWidth();
    // On a track 200 wide the moving part is 80 long, and a share of 0.25 gives 50.
    const double laenge = (IsIndeterminate() ? 0.4 : Anteil(*this)) * breite;
    anzeiger->SetWidth(laenge);
    Thickness rand = anzeiger->Margin();
    rand.Right = -laenge; // so that the bar doesn't want to be as long as it was
    anzeiger->SetMargin(rand);
    // With a width of 200, phase 0 shifts the part by -80, just before the track, phase 0.5 by 60,
    // which centres it, and phase 1 would put it at 200, just behind. Reduced motion holds the
    // phase at 0.5, so the part rests in the middle. The identity matrix removes an earlier shift
    // once the progress is known.
    anzeiger->SetRenderTransform(
        IsIndeterminate() ? Matrix{1, 0, 0, 1, (umlauf_.Phase() * 1.4 - 0.4) * breite, 0} : Matrix{});
    if (IsIndeterminate())
        BleibInBewegung(*this);
    return groesse;
}

// The ring ------------------------------------------------------------------------------------------

TERVAN_DEFINIERE(ProgressRing, IsActiveProperty, .DefaultValue = true,
                 .Changed = &ProgressRing::ArtGeaendert);
// Active and of unknown length from the start, a ring goes round without a property being set.
TERVAN_DEFINIERE(ProgressRing, IsIndeterminateProperty, .DefaultValue = true,
                 .Changed = &ProgressRing::ArtGeaendert);

void ProgressRing::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    MaximumProperty.OverrideMetadata(Klasse(), 100);
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void ProgressRing::Aufbau() {
    RangeBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Fortschritt);
}

Ref<Automation::Peers::AutomationPeer> ProgressRing::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ProgressRingAutomationPeer>(*this);
}

void ProgressRing::OnValueChanged(double alt, double neu) {
    InvalidateVisual();
    RangeBase::OnValueChanged(alt, neu);
}

// Also serves SichtbarWieder, so a ring that is seen again gets its frames back; the bar leaves
// that to its arrangement.
void ProgressRing::ArtGeaendert() {
    Automation::AutomationBeobachtung::Geaendert(this);
    InvalidateVisual();
    if (IsActive() && IsIndeterminate())
        BleibInBewegung(*this);
}

bool ProgressRing::Takt(int64_t zeit) {
    InvalidateVisual();
    return IsActive() && IsIndeterminate() && umlauf_.Weiter(zeit);
}

// The layout stays that of the base. The ring reports itself here because one left at its defaults
// has no property change that would do so.
Size ProgressRing::ArrangeOverride(Size endgueltig) {
    if (IsActive() && IsIndeterminate())
        BleibInBewegung(*this);
    return RangeBase::ArrangeOverride(endgueltig);
}

/// An arc from the top, clockwise; while nobody knows how far it is, a quarter that goes round.
void ProgressRing::OnRender(Media::DrawingContext& zeichnung) {
    constexpr double voll = 2 * std::numbers::pi;
    // A space of 40 by 60 gives a thickness of 4 and a radius of 18, so the outer edge of the
    // stroke lies at 20 and just touches the sides.
    const double seite = std::min(Lage().Width, Lage().Height), dicke = seite / 10, r = (seite - dicke) / 2;
    const double bogen = IsIndeterminate() ? 0.25 : Anteil(*this);
    // Written as negations so that NaN is turned away too. A share of 0 must stop here, or one
    // piece without length would still be stroked with round caps.
    if (!IsActive() || !(r > 0) || !(bogen > 0))
        return;
    const Point mitte{Lage().Width / 2, Lage().Height / 2};
    // Angle 0 points to the right, hence the quarter turn back to the top; y grows downwards, so
    // growing angles run clockwise.
    const double anfang = (IsIndeterminate() ? umlauf_.Phase() : 0) * voll - voll / 4;
    auto bei = [&](double winkel) {
        return Point{mitte.X + r * std::cos(winkel), mitte.Y + r * std::sin(winkel)};
    };

    Media::PathBuilder pfad;
    const Point von = bei(anfang);
    pfad.MoveTo(von.X, von.Y);
    // A curve covers an eighth of a turn at most, to stay close to the circle: a quarter takes 2
    // pieces, a share of 0.3 takes 3, the full ring 8.
    const int stuecke = std::max(1, int(std::ceil(bogen * 8)));
    // The usual handle length for an arc drawn as a cubic curve, as a share of the radius; for an
    // eighth of a turn it is about 0.265.
    const double schritt = bogen * voll / stuecke, griff = 4.0 / 3 * std::tan(schritt / 4);
    for (int i = 0; i < stuecke; i++) {
        const double a = anfang + i * schritt, b = a + schritt;
        const Point p = bei(a), q = bei(b);
        // Each handle is the radius vector turned by 90 degrees: forwards from the start point,
        // backwards from the end point. That makes neighbouring pieces meet without a kink.
        pfad.CubicTo(p.X - griff * (p.Y - mitte.Y), p.Y + griff * (p.X - mitte.X),
                     q.X + griff * (q.Y - mitte.Y), q.Y - griff * (q.X - mitte.X), q.X, q.Y);
    }
    zeichnung.DrawGeometry(nullptr,
                           Neu<Media::Pen>(TextElement::WirksamerVordergrund(*this), dicke,
                                           Media::PenLineJoin::Round, Media::PenLineCap::Round),
                           pfad.Build(Media::FillRule::Nonzero));
}

} // namespace Tervan::UI::Controls
