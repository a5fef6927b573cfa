/*
 * Shows content through a view that may be smaller and moves it: wheel, fingers, bars, requests to
 * be seen and motion that goes on by itself end in ScrolleZu. That keeps the target within the
 * sizes of the last arrange, then hands it to content that scrolls itself or stores it in offset_
 * and asks for a new arrange. ArrangeOverride settles the sizes, places the content, sets the bars
 * and reports the change, in that order. A touch lives in finger_ from press to release; if it
 * leaves fast enough, schwung_ takes over, and Takt moves the view until it is too slow or can't
 * go on.
 */
#include "ui/controls/rollen/ScrollViewer.h"

#include "ui/controls/rollen/ScrollBar.h"
#include "ui/controls/rollen/ScrollViewerAutomationPeer.h"
#include "ui/controls/rollen/Thumb.h"
#include "ui/controls/rollen/Track.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/IWirktBeimLoslassen.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Layout {

using Controls::ScrollBar;
using Eingabe::EingabeVerwaltung;

TERVAN_DEFINIERE(ScrollViewer, HorizontalScrollBarVisibilityProperty,
                 .Changed = &ScrollViewer::InvalidateMeasure, .Validate = IstMitglied<ScrollBarVisibility>);
TERVAN_DEFINIERE(ScrollViewer, VerticalScrollBarVisibilityProperty,
                 .DefaultValue = ScrollBarVisibility::Visible, .Changed = &ScrollViewer::InvalidateMeasure,
                 .Validate = IstMitglied<ScrollBarVisibility>);
const RoutedEvent<ScrollChangedEventArgs> ScrollViewer::ScrollChangedEvent{Klasse(), u"ScrollChanged",
                                                                           RoutingStrategy::Bubble};

void ScrollViewer::RichteKlasseEin() {
    ClipToBoundsProperty.OverrideMetadata(Klasse(), true);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &ScrollViewer::Rad);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &ScrollViewer::FingerAuf, true);
    // Before the elements inside learn of it, so that they don't act on a move that scrolls.
    PreviewPointerMovedEvent.RegisterClassHandler(Klasse(), &ScrollViewer::FingerBewegt, true);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &ScrollViewer::FingerAb, true);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &ScrollViewer::FangVerloren, true);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &ScrollViewer::FingerHinaus, true);
    RequestBringIntoViewEvent.RegisterClassHandler(Klasse(), &ScrollViewer::BringeInSicht);
}

// Set while static variables are initialised, so Flyout can wrap an element in a viewer without
// anyone here being called first. The variable is there for the sake of its initialiser.
[[maybe_unused]] static const auto rollend = Controls::Flyout::Rollend = [](Ref<UIElement> inhalt) {
    auto ansicht = Neu<ScrollViewer>();
    ansicht->SetVerticalScrollBarVisibility(ScrollBarVisibility::Auto);
    ansicht->SetContent(std::move(inhalt));
    return Ref<UIElement>(ansicht);
};

ScrollViewer::ScrollViewer() = default;
ScrollViewer::~ScrollViewer() = default;

Ref<Automation::Peers::AutomationPeer> ScrollViewer::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ScrollViewerAutomationPeer>(*this);
}

void ScrollViewer::SetContent(Ref<UIElement> inhalt) {
    // Keeps the old content alive until the comparison below, so that a new element can't have the
    // same address by chance. Setting the same content again leaves the offset as it was.
    const Ref<UIElement> alt = inhalt_;
    Endlich([&] { TauscheKind(inhalt_, std::move(inhalt)); },
            [&] {
                if (inhalt_ != alt)
                    offset_ = {};
            });
}

// If there is one, the content owns the offset and offset_ isn't read. It is asked anew each time,
// so replacing the content needs no further bookkeeping.
IScrollInhalt* ScrollViewer::Selbstroller() const { return Als<IScrollInhalt>(inhalt_); }

// Scrolling -----------------------------------------------------------------------------

namespace {

bool Rollt(ScrollBarVisibility sichtbarkeit) { return sichtbarkeit != ScrollBarVisibility::Disabled; }

Point AlsStelle(Point p) { return {AlsLaenge(p.X), AlsLaenge(p.Y)}; }

} // namespace

Point ScrollViewer::Offset() const {
    auto* selbst = Selbstroller();
    return selbst ? AlsStelle(selbst->Offset()) : offset_;
}

Point ScrollViewer::Erreichbar(Point ziel) const {
    const Point jetzt = Offset();
    auto begrenze = [](double ziel, double jetzt, double weg) {
        // NaN is unequal to itself, and so stands for the present offset. With 1000 of content in
        // a view of 300, the range is 0 to 700: 900 becomes 700, and -50 becomes 0. If the content
        // is smaller than the view, only 0 is left.
        return Begrenze(ziel == ziel ? ziel : jetzt, 0.0, std::max(0.0, weg));
    };
    return {begrenze(ziel.X, jetzt.X, ganz_.Width - ausschnitt_.Width),
            begrenze(ziel.Y, jetzt.Y, ganz_.Height - ausschnitt_.Height)};
}

void ScrollViewer::ScrolleZu(Point ziel) {
    PruefeZugriff();
    const Point stelle = Erreichbar(ziel);
    if (auto* selbst = Selbstroller())
        return selbst->SetOffset(stelle);
    if (stelle == offset_)
        return;
    // From here until the next arrange, Offset() is ahead of geordnet_, which still says where the
    // content stands. Moving it needs no new measuring.
    offset_ = stelle;
    InvalidateArrange();
}

void ScrollViewer::ScrolleUm(double dx, double dy) { ScrolleZu(Offset() + Point{dx, dy}); }

void ScrollViewer::ScrollIntoView(const Rect& bereich) {
    const Point jetzt = Offset();
    // With a view of 300 at offset 100, a part from 350 to 450 gives max(100, 150) = 150, so its
    // end just fits. One from 50 to 90 gives min(50, 100) = 50. One from 350 to 750 gives min(350,
    // 450) = 350, its beginning.
    ScrolleZu({Min(bereich.X, Max(jetzt.X, bereich.Right() - ausschnitt_.Width)),
               Min(bereich.Y, Max(jetzt.Y, bereich.Bottom() - ausschnitt_.Height))});
}

void ScrollViewer::BringeInSicht(RequestBringIntoViewEventArgs& e) {
    constexpr int maxWeitergaben = 24;
    static constinit thread_local int weitergaben = 0;
    // The request passed on below names this viewer itself, which isn't inside its own content. So
    // it is left unhandled here for the viewers further out.
    if (!inhalt_ || !inhalt_->Enthaelt(&e.Ziel))
        return;
    const auto zuLokal = LokalZuWurzel().TryInvert();
    if (!zuLokal)
        return;
    Rect bereich = Transformiere(e.Bereich, e.Ziel.LokalZuWurzel() * *zuLokal);
    if (!bereich.IstEndlich())
        return;
    // The transform knows where the content was last arranged, not where it has been scrolled to
    // since. If it was arranged at 100 and the offset is 250 by now, a part seen at 40 lies at 140
    // in the content, not at 290.
    bereich.X += geordnet_.X;
    bereich.Y += geordnet_.Y;
    ScrollIntoView(bereich);
    e.Handled = true;

    // The viewers around this one bring the same part of it into their view.
    if (weitergaben >= maxWeitergaben)
        return;
    // Read again after scrolling: the viewers outside need the place where the part will stand
    // after the next arrange.
    const Point jetzt = Offset();
    // Each viewer further out passes the request on from within this call, so the count is the
    // depth of the nesting on this thread. At the limit, a viewer still scrolls itself but tells
    // no one further.
    weitergaben++;
    Endlich(
        [&] {
            BringIntoView({bereich.X - jetzt.X, bereich.Y - jetzt.Y, bereich.Width, bereich.Height});
        },
        [] { weitergaben--; });
}

// Layout --------------------------------------------------------------------------------

namespace {

/// Who drags the thumb may leave the bar meanwhile.
bool WirdBedient(const ScrollBar& leiste) {
    const auto* bahn = leiste.GetTemplateChild<Controls::Track>(u"PART_Track");
    return leiste.IsPointerOver() || (bahn && bahn->Thumb() && bahn->Thumb()->IsDragging());
}

} // namespace

Size ScrollViewer::MeasureOverride(Size verfuegbar) {
    const Ref<UIElement> inhalt = inhalt_; // which may be replaced while it is measured
    if (!inhalt)
        return {};
    Size platz = verfuegbar;
    // Without a limit, ordinary content says how large it is as a whole. Content that scrolls
    // itself gets the real room, from which it can tell what is in sight.
    if (!Selbstroller() && Rollt(HorizontalScrollBarVisibility()))
        platz.Width = Unendlich;
    if (!Selbstroller() && Rollt(VerticalScrollBarVisibility()))
        platz.Height = Unendlich;
    inhalt->Measure(platz);
    Size wunsch = inhalt->DesiredSize();
    // Lists are as wide as the rows in sight. Who scrolls with the bar presses it again at the same place,
    // and not what would have come there. At its start, a list may have come anew, and is as wide as it
    // wants.
    if (senkrecht_ && WirdBedient(*senkrecht_) && Offset().Y > 0)
        wunsch.Width = ausschnitt_.Width;
    // Asks for no more than is offered: content 1000 high takes 300 of 300, and the rest is
    // reached by scrolling. If the room is unlimited, the wish stands.
    return {std::min(verfuegbar.Width, wunsch.Width), std::min(verfuegbar.Height, wunsch.Height)};
}

Size ScrollViewer::ArrangeOverride(Size endgueltig) {
    ausschnitt_ = endgueltig;
    ganz_ = {};
    if (auto* selbst = Selbstroller()) {
        geordnet_ = Offset();
        inhalt_->Arrange({0, 0, endgueltig.Width, endgueltig.Height});
        const Size ganz = selbst->ExtentSize();
        ganz_ = {AlsLaenge(ganz.Width), AlsLaenge(ganz.Height)};
        // The content has reckoned with the same room, but not in the same order.
        constexpr double rundungsrest = 1e-6;
        // Needs ganz_ from just above. A tiny difference is left alone, as correcting it could
        // start another layout each time. The negated comparison also lets a NaN through to the
        // correction, which a plain "greater than" would miss.
        const Point stelle = Erreichbar(Offset()), weg = stelle - selbst->Offset();
        if (!(std::abs(weg.X) <= rundungsrest && std::abs(weg.Y) <= rundungsrest))
            selbst->SetOffset(stelle);
    } else if (inhalt_) {
        const Size wunsch = inhalt_->DesiredSize();
        // An axis that doesn't scroll is just as long as the view; one that does is at least that
        // long. A wish of 200 by 1000 in a view of 400 by 300 that scrolls vertically alone gives
        // 400 by 1000.
        ganz_ = endgueltig;
        if (Rollt(HorizontalScrollBarVisibility()))
            ganz_.Width = std::max(endgueltig.Width, wunsch.Width);
        if (Rollt(VerticalScrollBarVisibility()))
            ganz_.Height = std::max(endgueltig.Height, wunsch.Height);
        // The content or the view may have changed since the offset was set: at 700, with content
        // that has shrunk to 800 in a view of 300, it goes back to 500.
        geordnet_ = offset_ = Erreichbar(offset_);
        inhalt_->Arrange({-geordnet_.X, -geordnet_.Y, ganz_.Width, ganz_.Height});
    }
    OrdneLeisten();
    MeldeBildlauf();
    return endgueltig;
}

void ScrollViewer::MeldeBildlauf() {
    const Bildlauf jetzt{Offset(), ganz_, ausschnitt_};
    if (jetzt == gemeldet_)
        return;
    if (jetzt.Extent != gemeldet_.Extent || jetzt.Viewport != gemeldet_.Viewport)
        Automation::AutomationBeobachtung::Geaendert(this, Automation::Anlass::Aufbau);
    // gemeldet_ is renewed before the event is raised, so that a handler that leads back here
    // doesn't get the same change reported twice.
    ScrollChangedEventArgs e(std::exchange(gemeldet_, jetzt), jetzt);
    RaiseEvent(e);
}

// Scroll bars -----------------------------------------------------------------------------

namespace {

bool IstGezeigt(ScrollBarVisibility sichtbarkeit, double ganz, double ausschnitt) {
    return sichtbarkeit == ScrollBarVisibility::Visible ||
           (sichtbarkeit == ScrollBarVisibility::Auto && ganz > ausschnitt);
}

void Fuehre(ScrollBar& leiste, double ganz, double ausschnitt, double stelle) {
    // The range comes before the value, so that the new value meets the new range. Content of 1000
    // in a view of 300 gives a maximum of 700; if all of it fits, the maximum is 0 and a bar that
    // is visible regardless is disabled.
    leiste.SetMaximum(std::max(0.0, ganz - ausschnitt));
    leiste.SetViewportSize(ausschnitt);
    leiste.SetLargeChange(ausschnitt);
    leiste.SetValue(stelle);
    leiste.SetIsEnabled(leiste.Maximum() > 0);
}

} // namespace

/// Null while the bar is not shown.
ScrollBar* ScrollViewer::ZeigeLeiste(Ref<ScrollBar>& leiste, Orientation richtung, bool gezeigt) {
    // A bar is made once and later merely collapsed, so its handlers are attached a single time.
    if (!leiste && gezeigt) {
        leiste = Neu<ScrollBar>();
        leiste->SetOrientation(richtung);
        leiste->SetSmallChange(16);
        leiste->ValueChanged += {this, &ScrollViewer::LeisteBewegt};
        // MeasureOverride holds the width while the bar is in use. When the pointer comes or goes,
        // or a drag ends, it must measure again to let go of it.
        leiste->Abonniere(IsPointerOverProperty, Rueckruf<>(this, &ScrollViewer::InvalidateMeasure));
        leiste->AddHandler(Controls::Thumb::DragCompletedEvent,
                           [this](UIElement&, Controls::ZiehArgs&) { InvalidateMeasure(); });
        AddVisualChild(leiste);
    }
    if (leiste)
        leiste->SetVisibility(gezeigt ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    if (!gezeigt)
        return nullptr;
    leiste->Measure(ausschnitt_);
    return leiste.get();
}

/// They lie over the content and leave each other room in the corner.
void ScrollViewer::OrdneLeisten() {
    // The bars take no room from the content, so showing one can't make the other necessary, and
    // one pass is enough.
    ScrollBar* senkrecht =
        ZeigeLeiste(senkrecht_, Orientation::Vertical,
                    IstGezeigt(VerticalScrollBarVisibility(), ganz_.Height, ausschnitt_.Height));
    ScrollBar* waagrecht =
        ZeigeLeiste(waagrecht_, Orientation::Horizontal,
                    IstGezeigt(HorizontalScrollBarVisibility(), ganz_.Width, ausschnitt_.Width));
    // Setting a bar can raise ValueChanged, and LeisteBewegt would take that for the user and
    // scroll in the middle of the layout.
    fuehrtLeisten_ = true;
    Endlich(
        [&] {
            const Point stelle = Offset();
            if (senkrecht)
                Fuehre(*senkrecht, ganz_.Height, ausschnitt_.Height, stelle.Y);
            if (waagrecht)
                Fuehre(*waagrecht, ganz_.Width, ausschnitt_.Width, stelle.X);
        },
        [&] { fuehrtLeisten_ = false; });

    const double breite = senkrecht ? senkrecht->DesiredSize().Width : 0,
                 hoehe = waagrecht ? waagrecht->DesiredSize().Height : 0;
    // In a view of 400 by 300 with both bars 12 thick, x is 388 and y is 288, which leaves a
    // corner of 12 by 12 free. If one bar is missing, its thickness is 0 and the other runs the
    // whole length.
    const double x = std::max(0.0, ausschnitt_.Width - breite), y = std::max(0.0, ausschnitt_.Height - hoehe);
    if (senkrecht)
        senkrecht->Arrange({x, 0, breite, y});
    if (waagrecht)
        waagrecht->Arrange({0, y, x, hoehe});
}

void ScrollViewer::LeisteBewegt(Controls::RangeBase& leiste, const Controls::WertGeaendertArgs& e) {
    if (fuehrtLeisten_)
        return;
    const bool senkrecht = &leiste == senkrecht_.get();
    // The axis of the other bar stays undefined, so Erreichbar keeps its present offset.
    ScrolleZu({senkrecht ? Unbestimmt : e.NeuerWert, senkrecht ? e.NeuerWert : Unbestimmt});
}

// The wheel -------------------------------------------------------------------------------

void ScrollViewer::Rad(Eingabe::PointerWheelEventArgs& e) {
    if (Enthaelt(e.Source)) // what an overlay leaves doesn't move the page under it
        Rolle(e);
}

void ScrollViewer::RadBeimZiehen(Eingabe::PointerWheelEventArgs& e) {
    Rolle(e);
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->BewegeErneut(e.ZeigerId);
}

void ScrollViewer::Rolle(Eingabe::PointerWheelEventArgs& e) {
    constexpr double schritt = 48;
    // Turning the wheel by RadY = 1 moves the view up by 48. With Shift, the vertical way becomes
    // the horizontal one, unless the wheel already has a horizontal part of its own.
    Point weg{schritt * e.RadX, -schritt * e.RadY};
    if (Hat(e.Modifikatoren, Eingabe::ModifierKeys::Shift) && e.RadX == 0)
        weg = {weg.Y, 0};
    const Point vorher = Offset();
    ScrolleUm(weg.X, weg.Y);
    // At the end of the content nothing moves and the event stays unhandled, so that a viewer
    // around this one can go on.
    if (Offset() != vorher)
        e.Handled = true;
}

// Fingers -----------------------------------------------------------------------------------

namespace {

constexpr double Schwelle = 8; // a finger must move so far before it scrolls
constexpr double MinTempo = 20, MaxTempo = 20'000;
constexpr int64_t Frisch = 100; // ms for which the speed of a finger holds
constexpr int MaxLeertakte = 16;

/// Whether the content can still follow the finger.
bool HatWeg(double weg, double offset, double spielraum) {
    // The finger moves against the offset: -20 pulls the content up and needs room after the view,
    // 20 needs an offset above 0. Exactly 8 isn't enough either way.
    return weg < -Schwelle ? offset < spielraum : weg > Schwelle && offset > 0;
}

double Begrenzt(double tempo) { return tempo == tempo ? Begrenze(tempo, -MaxTempo, MaxTempo) : 0; }
bool IstSchnell(Point tempo) { return std::max(std::abs(tempo.X), std::abs(tempo.Y)) >= MinTempo; }

/// Only these learn of a press, and so get the keyboard, before it is known whether they are meant.
bool IstKnopf(UIElement* faenger) {
    const auto* knopf = Als<Eingabe::IWirktBeimLoslassen>(static_cast<Objekt*>(faenger));
    return knopf && knopf->WirktBeimLoslassen();
}

/// Who goes on pulling where the content ends doesn't mean the button on which that began.
void LasseKnopf(const ScrollViewer& ansicht, uint32_t zeigerId, Point weg) {
    auto* eingabe = EingabeVerwaltung::Von(ansicht);
    UIElement* faenger = eingabe ? eingabe->Fang(zeigerId) : nullptr;
    // The order matters: without eingabe there is no faenger, and IstKnopf has to turn that away
    // before eingabe is used. Up to the threshold, the press still counts for the button.
    if (!IstKnopf(faenger) || std::max(std::abs(weg.X), std::abs(weg.Y)) <= Schwelle ||
        !ansicht.ErwartetFinger(zeigerId, weg) ||
        eingabe->Gestenerkennung().HaeltFinger(*faenger, zeigerId)) // it is being dragged itself
        return;
    eingabe->GibFrei(*faenger, zeigerId);
    eingabe->LasseFokus();
}

} // namespace

bool ScrollViewer::KannFangen(Point weg) const {
    // Asks for room in the direction of the pull, unlike ErwartetFinger, which asks whether the
    // content is larger along the main direction, even if it is at its end.
    const Point offset = Offset();
    return (Rollt(HorizontalScrollBarVisibility()) &&
            HatWeg(weg.X, offset.X, ganz_.Width - ausschnitt_.Width)) ||
           (Rollt(VerticalScrollBarVisibility()) &&
            HatWeg(weg.Y, offset.Y, ganz_.Height - ausschnitt_.Height));
}

bool ScrollViewer::SchiebtFinger(uint32_t zeigerId) const {
    return finger_ && finger_->Id == zeigerId && finger_->Schiebt;
}

bool ScrollViewer::SchiebtOderFaengt(Eingabe::PointerEventArgs& e) {
    return finger_ && finger_->Id == e.ZeigerId &&
           (finger_->Schiebt || KannFangen(e.PositionIn(*this) - finger_->Anfang));
}

void ScrollViewer::FingerAuf(Eingabe::PointerEventArgs& e) {
    const bool imInhalt = e.Source == this || (inhalt_ && inhalt_->Enthaelt(e.Source));
    // A press on the bars isn't for the content. A second finger replaces one that hasn't scrolled
    // yet, but not one that is scrolling.
    if (e.ZeigerArt != Eingabe::ZeigerArt::Touch || !imInhalt || (finger_ && finger_->Schiebt))
        return;
    // Touching the content stops a view that is still moving.
    schwung_ = std::nullopt;
    const Point ort = e.PositionIn(*this);
    finger_ = {.Id = e.ZeigerId, .Anfang = ort, .Offset = Offset(), .Ort = ort, .Zeit = e.Zeit, .Tempo = {}};
}

bool ScrollViewer::ErwartetFinger(uint32_t zeigerId, Point weg) const {
    // The longer direction decides: (5, -30) needs content that is too high, not too wide. If both
    // are equal, either axis will do.
    const double x = std::abs(weg.X), y = std::abs(weg.Y);
    return finger_ && finger_->Id == zeigerId &&
           ((Rollt(HorizontalScrollBarVisibility()) && ganz_.Width > ausschnitt_.Width && x >= y) ||
            (Rollt(VerticalScrollBarVisibility()) && ganz_.Height > ausschnitt_.Height && y >= x));
}

bool ScrollViewer::NimmFinger(Eingabe::PointerEventArgs& e, Point weg) {
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (!eingabe || !KannFangen(weg) || InnererUebernimmt(e.Source, *this, e))
        return false;
    UIElement* faenger = eingabe->Fang(e.ZeigerId);
    if (faenger && faenger != this && eingabe->Gestenerkennung().HaeltFinger(*faenger, e.ZeigerId))
        return false;
    // Asked before capturing, as the former holder learns of its loss there and may change.
    const bool knopf = IstKnopf(faenger);
    if (!eingabe->Fange(*this, e.ZeigerId))
        return false;
    if (knopf)
        eingabe->LasseFokus();
    return true;
}

void ScrollViewer::FingerBewegt(Eingabe::PointerEventArgs& e) {
    if (!finger_ || finger_->Id != e.ZeigerId)
        return;
    const Point ort = e.PositionIn(*this), weg = ort - finger_->Anfang;
    if (!weg.IstEndlich())
        return;
    if (!finger_->Schiebt && !NimmFinger(e, weg))
        return LasseKnopf(*this, e.ZeigerId, weg);
    if (!finger_) // whoever had captured it before has been told, and may have done anything
        return;
    finger_->Schiebt = true;
    // Two events at the same time would divide by zero. Ort and Zeit then stay, so the next event
    // measures the whole stretch. A finger going from 200 to 190 in 10 ms gives the view a speed
    // of 1000.
    if (const double dauer = double(e.Zeit - finger_->Zeit); dauer > 0) {
        const Point schritt = finger_->Ort - ort;
        finger_->Tempo = {Begrenzt(schritt.X * 1000 / dauer), Begrenzt(schritt.Y * 1000 / dauer)};
        finger_->Ort = ort;
        finger_->Zeit = e.Zeit;
    }
    e.Handled = true;
    // Reckoned from the press and not from step to step, so rounding doesn't add up, and a finger
    // that has gone past the end must come back as far before the content follows.
    ScrolleZu(finger_->Offset - weg);
}

void ScrollViewer::FingerAb(Eingabe::PointerEventArgs& e) {
    if (!finger_ || finger_->Id != e.ZeigerId)
        return;
    const Finger finger = *std::exchange(finger_, std::nullopt);
    if (!finger.Schiebt)
        return;
    e.Handled = true;
    auto* eingabe = EingabeVerwaltung::Von(*this);
    // Zeit is that of the last move: a finger that has rested for 150 ms before it is lifted
    // leaves the view where it is.
    if (!eingabe || e.Zeit - finger.Zeit > Frisch || !IstSchnell(finger.Tempo))
        return;
    schwung_ = {.Eingabe = eingabe, .Tempo = finger.Tempo, .Zeit = e.Zeit};
    eingabe->MeldeAnimation(*this);
}

void ScrollViewer::FangVerloren(Eingabe::PointerEventArgs& e) {
    // While NimmFinger captures, the former holder's loss may arrive here, too. Schiebt is still
    // false then, so the finger is kept.
    if (SchiebtFinger(e.ZeigerId))
        finger_ = std::nullopt;
}

/// Nobody will tell where a finger is lifted that has left and that nobody has captured.
void ScrollViewer::FingerHinaus(Eingabe::PointerEventArgs& e) {
    const auto* eingabe = EingabeVerwaltung::Von(*this);
    if (finger_ && finger_->Id == e.ZeigerId && !(eingabe && eingabe->Fang(e.ZeigerId)))
        finger_ = std::nullopt;
}

void ScrollViewer::RolleBeimZiehen(std::optional<Point> ort) {
    constexpr double Rand = 24, Schnellstens = 600;
    auto tempo = [=](double stelle, double laenge) {
        // At most a quarter of the length, so that a small view keeps a quiet middle. In a height
        // of 300, the place 12 is halfway into the edge of 24 and gives -300; 294 gives 450. At or
        // beyond the border it is 600, and a length of 0 gives no speed.
        const double rand = std::min(Rand, laenge / 4);
        const double drin = std::max(rand - stelle, 0.0) - std::max(stelle - laenge + rand, 0.0);
        return rand > 0 ? -Begrenze(drin / rand, -1.0, 1.0) * Schnellstens : 0;
    };
    auto* eingabe = EingabeVerwaltung::Von(*this);
    const Point neues =
        ort ? Point{tempo(ort->X, ausschnitt_.Width), tempo(ort->Y, ausschnitt_.Height)} : Point();
    const bool rollt = schwung_ && schwung_->BeimZiehen;
    if (!eingabe || neues == Point()) {
        // Ends just the motion that dragging began, not one left by a finger.
        if (rollt)
            schwung_ = std::nullopt;
        return;
    }
    // A running motion keeps its time, so that the next tick covers the whole stretch since the
    // last one. It is also registered already, and mustn't be again.
    schwung_ = {.Eingabe = eingabe, .Tempo = neues, .Zeit = rollt ? schwung_->Zeit : 0, .BeimZiehen = true};
    if (!rollt)
        eingabe->MeldeAnimation(*this);
}

bool ScrollViewer::Takt(int64_t zeit) {
    if (!schwung_ || schwung_->Eingabe != EingabeVerwaltung::Von(*this)) {
        schwung_ = std::nullopt;
        return false;
    }
    // After a pause the view goes on by at most a tenth of a second instead of leaping. A time
    // before the last one counts as none.
    const double dauer = Begrenze((zeit - schwung_->Zeit) / 1000.0, 0.0, 0.1);
    if (dauer == 0) {
        // Without any time passed there is nothing to move. The 17th such tick in a row ends the
        // motion, so it can't wait forever.
        if (++schwung_->Leertakte > MaxLeertakte)
            schwung_ = std::nullopt;
        return schwung_.has_value();
    }
    Schwung schwung = *std::exchange(schwung_, std::nullopt); // ended, if scrolling fails
    const Point vorher = Offset();
    ScrolleUm(dauer * schwung.Tempo.X, dauer * schwung.Tempo.Y);
    const Point jetzt = Offset();
    // The slowing depends on time and not on the number of ticks: 16 ms leave about 94 %, and a
    // speed of 1000 falls below 20 after about a second. An axis that didn't move has reached its
    // end and stops, while the other goes on.
    const double bremse = schwung.BeimZiehen ? 1 : std::exp(-4 * dauer);
    schwung.Tempo = {jetzt.X != vorher.X ? bremse * schwung.Tempo.X : 0,
                     jetzt.Y != vorher.Y ? bremse * schwung.Tempo.Y : 0};
    schwung.Zeit = zeit;
    schwung.Leertakte = 0;
    if (IstSchnell(schwung.Tempo))
        schwung_ = schwung;
    return schwung_.has_value();
}

} // namespace Tervan::UI::Layout
