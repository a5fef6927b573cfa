/*
 * Turns pointer presses, moves and releases into taps, double taps, swipes and manipulations that
 * move, scale or rotate an element and may run on by inertia. Two records run side by side:
 * kontakte_ follows single pointers for taps and swipes, while element_, finger_ and the grips
 * describe the one manipulation at a time. A press picks the element, moves past a threshold start
 * it, and each later move is a step measured from the last grip. Handlers may end or replace the
 * manipulation during an event, so code that goes on afterwards compares nummer_ with the value it
 * had before.
 */
#include "ui/core/eingabe/Gesten.h"

#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/IFingerschieber.h"

#include <numbers>

namespace Tervan::UI::Eingabe {

namespace {

constexpr double Schwelle = 8; // units that a finger moves before it means something
// Milliseconds: speeds below are formed as way * 1000 / duration, which makes them units per
// second.
constexpr int64_t Tippdauer = 500, Doppeltippzeit = 500, Frisch = 100;
constexpr double Doppeltippweg = 16, Wischtempo = 500;
constexpr double MaxTempo = 20'000, MaxDrehtempo = 36'000, MaxDehntempo = 50;
constexpr int MaxLeertakte = 16;

// NaN is the one value unequal to itself; it becomes 0 here, so it can't spread into speeds.
double Begrenzt(double x, double grenze) { return x == x ? Begrenze(x, -grenze, grenze) : 0; }
double Quadrat(Point p) { return p.X * p.X + p.Y * p.Y; }

/// The way from b to a in degrees, from -180 to 180.
double Winkeldifferenz(double a, double b) {
    // For a = 170 and b = -170 fmod gives 340 and the result is -20, the short way round. Exactly
    // -180 comes out as 180.
    const double r = std::fmod(a - b, 360);
    return r > 180 ? r - 360 : r <= -180 ? r + 360 : r;
}

// Decides both whether inertia begins and when it ends. One part that is fast enough suffices; the
// stretch is a logarithm per second, so 0.02 is about 2 percent a second.
bool IstSchnell(const ManipulationVelocities& v) {
    return std::max(std::abs(v.LinearX), std::abs(v.LinearY)) >= 20 || std::abs(v.Winkel) >= 5 ||
           std::abs(v.Dehnung) >= 0.02;
}

} // namespace

// Contacts ------------------------------------------------------------------------------------

Gesten::Kontakt* Gesten::Finde(uint32_t zeigerId) {
    for (Kontakt& kontakt : kontakte_)
        if (kontakt.Aktiv && kontakt.ZeigerId == zeigerId)
            return &kontakt;
    return nullptr;
}

void Gesten::Gedrueckt(UIElement& ziel, PointerEventArgs& e) {
    if (e.GeaenderteTaste != ZeigerTasten::Links)
        return;
    // A pointer that is still listed gets its old slot again, so no id is listed twice.
    Kontakt* kontakt = Finde(e.ZeigerId);
    if (!kontakt)
        kontakt = std::find_if(kontakte_.begin(), kontakte_.end(), [](const Kontakt& k) { return !k.Aktiv; });
    // With every slot taken the press goes unrecorded, and Abgeschlossen then finds nothing to
    // make a tap or swipe from.
    if (kontakt != kontakte_.end())
        *kontakt = {.Aktiv = true,
                    .ZeigerId = e.ZeigerId,
                    .ZeigerArt = e.ZeigerArt,
                    .Element = Schwach<UIElement>(&ziel),
                    .Druckzeit = e.Zeit,
                    .Bewegzeit = e.Zeit,
                    .Start = e.Position,
                    .Letzte = e.Position};

    Ref<UIElement> element = element_.Hole();
    if (element && traegheit_) {
        // A press elsewhere leaves the inertia running and starts no manipulation of its own.
        if (!element->Umfasst(&ziel))
            return;
        Schliesse(true); // and whoever has stopped it may move it on
        element = element_.Hole();
    }
    if (element) {
        // A second finger joins only on the same element or inside it, and never with a mouse.
        // Other presses during a manipulation stay plain contacts.
        const bool zweiter = finger_.size() == 1 && e.ZeigerArt != ZeigerArt::Maus &&
                             zeigerArt_ != ZeigerArt::Maus && finger_[0] != e.ZeigerId &&
                             element->Umfasst(&ziel);
        if (!zweiter)
            return;
        finger_.push_back(e.ZeigerId);
        if (gestartet_) {
            if (!eingabe_.Fange(*element, e.ZeigerId)) {
                finger_.pop_back();
                return;
            }
            if (kontakt != kontakte_.end())
                kontakt->Verbraucht = true;
        }
        // The middle jumps when a finger joins: from x = 100 to 150 if the second lands at 200.
        // The new reference keeps these 50 units out of the next step; before the start it also
        // restarts the threshold.
        SetzeBezug(!gestartet_);
        return;
    }
    UIElement* kandidat = Kandidat(ziel, e.ZeigerArt);
    if (!kandidat)
        return;
    // Marks a new manipulation, so callers further up the stack notice that theirs is gone.
    nummer_++;
    element_ = Schwach<UIElement>(kandidat);
    modi_ = kandidat->ManipulationMode();
    zeigerArt_ = e.ZeigerArt;
    finger_ = {e.ZeigerId};
    verschiebung_ = {};
    skalierung_ = 1;
    drehung_ = 0;
    geschwindigkeit_ = {};
    schrittzeit_ = e.Zeit;
    SetzeBezug(true);
}

// The nearest element with a manipulation mode decides alone. If it is disabled or doesn't take
// the mouse, the answer is null and its ancestors aren't asked.
UIElement* Gesten::Kandidat(UIElement& element, ZeigerArt art) const {
    Visual* v = &element;
    for (int i = 0; v && i < Visual::MaxTiefe; i++, v = v->RoutenEltern()) {
        auto* e = Als<UIElement>(v);
        if (!e || e->ManipulationMode() == ManipulationModes::None)
            continue;
        const bool darf = art != ZeigerArt::Maus || Hat(e->ManipulationMode(), ManipulationModes::Maus);
        return darf && e->IsEnabled() ? e : nullptr;
    }
    return nullptr;
}

void Gesten::Bewegt(PointerEventArgs& e) {
    if (Kontakt* kontakt = Finde(e.ZeigerId)) {
        // Keeps the greatest distance, not the current one: a finger that goes 20 units away and
        // comes back is no tap.
        kontakt->Weg2 = Max(kontakt->Weg2, Quadrat(e.Position - kontakt->Start));
        // Without time passing there is no speed to compute. 5 units in 10 ms give 500 units per
        // second.
        if (const double dauer = double(e.Zeit - kontakt->Bewegzeit); dauer > 0) {
            const Point weg = e.Position - kontakt->Letzte;
            kontakt->Geschwindigkeit = {Begrenzt(weg.X * 1000 / dauer, MaxTempo),
                                        Begrenzt(weg.Y * 1000 / dauer, MaxTempo)};
            kontakt->Bewegzeit = e.Zeit;
        }
        kontakt->Letzte = e.Position;
    }
    if (!element_.Hole() || traegheit_ || !IstFinger(e.ZeigerId))
        return;
    // The element may have been disabled, moved to another tree or lost its mode since the last
    // event.
    if (!Gueltig())
        return Schliesse(false);
    const Griff griff = Greife();
    if (!griff.Mitte.IstEndlich())
        return;
    if (!gestartet_) {
        // If the holder of the capture already slides with this finger, the manipulation gives
        // way. Nothing has started yet, so no event is owed.
        if (auto* schieber = Als<IFingerschieber>(static_cast<Objekt*>(eingabe_.Fang(e.ZeigerId)));
            schieber && schieber->SchiebtFinger(e.ZeigerId))
            return Vergiss();
        // Something that scrolls between the finger and the element goes first.
        const Kontakt* kontakt = Finde(e.ZeigerId);
        const Ref<UIElement> finger = kontakt ? kontakt->Element.Hole() : nullptr;
        // The order matters: Starte captures the fingers and raises an event, so it must come
        // after both questions.
        if (!Beansprucht(griff) || IFingerschieber::InnererUebernimmt(finger.get(), *element_.Hole(), e) ||
            !Starte(e))
            return;
    }
    // Before the start letzter_ stays at the reference, so the first step also contains the way
    // spent on the threshold. Starte has just set schrittzeit_ to this time, so that way yields no
    // speed.
    Schritt(griff, e.Zeit, false);
    e.Handled = true;
}

void Gesten::Losgelassen(PointerEventArgs& e) {
    if (Kontakt* kontakt = Finde(e.ZeigerId)) {
        const Ref<UIElement> element = kontakt->Element.Hole();
        kontakt->Verbraucht |=
            element && !element->IsEnabled(); // what handlers disable now was pressed still
    }
    if (!element_.Hole() || traegheit_ || !IstFinger(e.ZeigerId))
        return;
    if (gestartet_)
        e.Handled = true;
    // The manipulation continues with the other finger; only the last one to lift can lead to
    // inertia.
    if (finger_.size() == 2)
        return NimmFinger(e.ZeigerId);
    if (!gestartet_)
        return Vergiss();
    // A finger that rested before lifting must not fling. With the last step at 1000, a release at
    // 1100 keeps the speed and one at 1101 drops it.
    if (e.Zeit - schrittzeit_ > Frisch)
        geschwindigkeit_ = {};
    if (!BeginneTraegheit(e.Zeit))
        Schliesse(false);
}

void Gesten::Abgeschlossen(PointerEventArgs& e) {
    Kontakt* platz = Finde(e.ZeigerId);
    if (!platz)
        return;
    // The slot is emptied before any event is raised, and the copy stays valid whatever handlers
    // do to the contacts.
    const Kontakt k = std::exchange(*platz, {});
    const Ref<UIElement> element = k.Element.Hole();
    if (e.GeaenderteTaste != ZeigerTasten::Links || k.Verbraucht || !element ||
        EingabeVerwaltung::Von(*element) != &eingabe_)
        return;
    // Both sides are squared, so up to 8 units count as still. A mouse may hold as long as it
    // likes; a finger taps at 499 ms but not at 500, and a longer hold raises nothing here.
    if (k.Weg2 <= Schwelle * Schwelle) {
        if (k.ZeigerArt == ZeigerArt::Maus || e.Zeit - k.Druckzeit < Tippdauer)
            Tippe(*element, k, e.Zeit);
        return;
    }
    const Point tempo = e.Zeit - k.Bewegzeit <= Frisch ? k.Geschwindigkeit : Point();
    const Point weg = e.Position - k.Start;
    // The squares are compared to save a root: a speed of (300, 400) is exactly 500 and passes.
    if (k.ZeigerArt == ZeigerArt::Maus || e.Handled || Quadrat(tempo) < Wischtempo * Wischtempo ||
        !weg.IstEndlich())
        return;
    GewischtEventArgs args(UIElement::GewischtEvent);
    // The longer axis wins and a tie is horizontal, so a way of (-30, 30) is Links.
    args.Richtung = std::abs(weg.X) >= std::abs(weg.Y)
                        ? (weg.X < 0 ? Wischrichtung::Links : Wischrichtung::Rechts)
                        : (weg.Y < 0 ? Wischrichtung::Oben : Wischrichtung::Unten);
    args.ZeigerArt = k.ZeigerArt;
    args.GeschwindigkeitX = tempo.X;
    args.GeschwindigkeitY = tempo.Y;
    args.Start = k.Start;
    element->RaiseEvent(args);
}

void Gesten::Tippe(UIElement& element, const Kontakt& k, int64_t zeit) {
    // Time runs from the end of the first tap to the press of the second: after a tap ending at
    // 1000, a press at 1500 still counts.
    const bool doppelt = tippElement_.Hole() == &element && k.Druckzeit - tippZeit_ <= Doppeltippzeit &&
                         Quadrat(k.Start - tippOrt_) <= Doppeltippweg * Doppeltippweg;
    // Forgetting the element after a double tap makes a third quick tap a single one again. This
    // is stored before the event, since a handler may cause further input.
    tippElement_ = doppelt ? Schwach<UIElement>() : Schwach<UIElement>(&element);
    tippOrt_ = k.Start;
    tippZeit_ = zeit;
    TappedEventArgs args(doppelt ? UIElement::DoubleTappedEvent : UIElement::TappedEvent);
    args.ZeigerArt = k.ZeigerArt;
    args.Position = k.Start;
    element.RaiseEvent(args);
}

// The contact is dropped without tap or swipe. Unlike a normal release, losing one of two fingers
// ends a manipulation that has started.
void Gesten::Verschwunden(uint32_t zeigerId) {
    if (Kontakt* kontakt = Finde(zeigerId))
        *kontakt = {};
    if (!element_.Hole() || traegheit_ || !IstFinger(zeigerId))
        return;
    if (finger_.size() == 2 && !gestartet_)
        NimmFinger(zeigerId);
    else
        Schliesse(false);
}

// Fingers of a manipulation ---------------------------------------------------------------------

bool Gesten::IstFinger(uint32_t zeigerId) const {
    return std::find(finger_.begin(), finger_.end(), zeigerId) != finger_.end();
}

bool Gesten::Gueltig() const {
    const Ref<UIElement> element = element_.Hole();
    return element && EingabeVerwaltung::Von(*element) == &eingabe_ && element->IsEnabled() &&
           element->ManipulationMode() != ManipulationModes::None;
}

// Without a contact the first finger falls back to the last middle, so a missing one causes no
// jump. Fingers at (0, 0) and (30, 40) give the middle (15, 20) and the distance 50.
Gesten::Griff Gesten::Greife() {
    const Kontakt* a = finger_.empty() ? nullptr : Finde(finger_[0]);
    const Point p = a ? a->Letzte : letzter_.Mitte;
    if (finger_.size() < 2)
        return {p};
    const Kontakt* b = Finde(finger_[1]);
    const Point q = b ? b->Letzte : p, linie = q - p;
    return {0.5 * (p + q), std::hypot(linie.X, linie.Y),
            std::atan2(linie.Y, linie.X) * 180 / std::numbers::pi};
}

/// What follows is measured from here; a new reference also moves where the gesture began.
void Gesten::SetzeBezug(bool neu) {
    letzter_ = Greife();
    if (neu)
        anfang_ = letzter_;
}

void Gesten::NimmFinger(uint32_t zeigerId) {
    std::erase(finger_, zeigerId);
    SetzeBezug(!gestartet_);
}

void Gesten::FangVerloren(UIElement& element, uint32_t zeigerId) {
    if (HaeltFinger(element, zeigerId))
        Schliesse(false);
}

// False before the start and during inertia, so capture changes at those times don't close
// anything.
bool Gesten::HaeltFinger(const UIElement& element, uint32_t zeigerId) const {
    return gestartet_ && !traegheit_ && element_.Hole() == &element && IstFinger(zeigerId);
}

// The manipulation ----------------------------------------------------------------------------------

bool Gesten::Beansprucht(const Griff& griff) const {
    const Point weg = griff.Mitte - anfang_.Mitte;
    const double x = std::abs(weg.X), y = std::abs(weg.Y);
    const bool waagrecht = Hat(modi_, ManipulationModes::TranslateX),
               senkrecht = Hat(modi_, ManipulationModes::TranslateY);
    // With one axis allowed, the movement must mainly follow it: for TranslateX alone, 9 across
    // and 10 down claims nothing. With both, the direct distance counts.
    if (waagrecht && senkrecht
            ? Quadrat(weg) > Schwelle * Schwelle
            : (waagrecht && x > Schwelle && x >= y) || (senkrecht && y > Schwelle && y >= x))
        return true;
    if (finger_.size() < 2)
        return false;
    // The angle becomes the arc that each finger travels, comparable with the threshold in units.
    // At a distance of 200, 5 degrees are about 8.7 units and claim; 4 degrees are about 7 and
    // don't.
    const double bogen =
        std::abs(Winkeldifferenz(griff.Winkel, anfang_.Winkel)) * std::numbers::pi / 180 * griff.Abstand / 2;
    return (Hat(modi_, ManipulationModes::Scale) && std::abs(griff.Abstand - anfang_.Abstand) > Schwelle) ||
           (Hat(modi_, ManipulationModes::Rotate) && bogen > Schwelle);
}

bool Gesten::Starte(PointerEventArgs& e) {
    const Ref<UIElement> element = element_.Hole();
    const int nummer = nummer_;
    // A copy, because capturing and the event below may change finger_ while the loops run.
    const auto finger = finger_;
    for (uint32_t id : finger)
        if (!eingabe_.Fange(*element, id) || nummer_ != nummer) {
            if (nummer_ == nummer)
                Schliesse(false);
            return false;
        }
    // Set before the event, so that closing from within a handler still raises the completed
    // event.
    gestartet_ = true;
    for (uint32_t id : finger)
        if (Kontakt* kontakt = Finde(id))
            kontakt->Verbraucht = true;
    ManipulationStartedEventArgs args(UIElement::ManipulationStartedEvent);
    Fuelle(args);
    // Reports where the gesture began, not where it crossed the threshold.
    args.Position = anfang_.Mitte;
    element->RaiseEvent(args);
    if (nummer_ != nummer)
        return false;
    if (args.Abgebrochen) {
        Schliesse(false);
        return false;
    }
    schrittzeit_ = e.Zeit;
    return true;
}

void Gesten::Schritt(const Griff& griff, int64_t zeit, bool traege) {
    const Point weg = griff.Mitte - letzter_.Mitte;
    const Point d{Hat(modi_, ManipulationModes::TranslateX) ? weg.X : 0,
                  Hat(modi_, ManipulationModes::TranslateY) ? weg.Y : 0};
    // finger_ is empty during inertia, so the count alone would stop a rotation from running on.
    const bool zwei = traege || finger_.size() == 2;
    double s = 1, r = 0;
    if (zwei && Hat(modi_, ManipulationModes::Scale) && letzter_.Abstand > 0)
        s = griff.Abstand / letzter_.Abstand;
    // Two fingers on one point have the distance 0; such a factor would wipe out the total scale.
    if (!std::isfinite(s) || s <= 0)
        s = 1;
    if (zwei && Hat(modi_, ManipulationModes::Rotate))
        r = EndlichOder0(Winkeldifferenz(griff.Winkel, letzter_.Winkel));
    letzter_ = griff;
    // schrittzeit_ stays as it was, which is how Losgelassen recognises a finger at rest.
    if (d == Point() && s == 1 && r == 0)
        return;
    verschiebung_ = verschiebung_ + d;
    skalierung_ = Begrenze(skalierung_ * s, 1e-6, 1e6);
    drehung_ += r;
    // During inertia Takt alone changes the speed. The logarithm makes scaling additive over time:
    // a factor of 1.02 in 10 ms is about 1.98 per second, and exp(0.01 * 1.98) gives 1.02 back.
    if (const double dauer = double(zeit - schrittzeit_); !traege && dauer > 0) {
        geschwindigkeit_ = {Begrenzt(d.X * 1000 / dauer, MaxTempo), Begrenzt(d.Y * 1000 / dauer, MaxTempo),
                            Begrenzt(r * 1000 / dauer, MaxDrehtempo),
                            Begrenzt(std::log(s) * 1000 / dauer, MaxDehntempo)};
        schrittzeit_ = zeit;
    }
    const int nummer = nummer_;
    ManipulationDeltaEventArgs args(UIElement::ManipulationDeltaEvent);
    Fuelle(args);
    args.Traege = traege;
    args.DeltaVerschiebung = d;
    args.DeltaSkalierung = s;
    args.DeltaDrehung = r;
    args.Geschwindigkeiten = geschwindigkeit_;
    element_.Hole()->RaiseEvent(args);
    if (args.Abschliessen && nummer_ == nummer)
        Schliesse(traege);
}

// Applied to the measured speeds and again to those a handler sets, so both obey the modes and
// limits. Values that aren't finite become 0.
ManipulationVelocities Gesten::Erlaubt(ManipulationVelocities v) const {
    using enum ManipulationModes;
    auto teil = [&](double tempo, ManipulationModes bewegung, ManipulationModes schwung, double grenze) {
        return Hat(modi_, bewegung | schwung) ? Begrenzt(EndlichOder0(tempo), grenze) : 0;
    };
    return {teil(v.LinearX, TranslateX, TranslateInertia, MaxTempo),
            teil(v.LinearY, TranslateY, TranslateInertia, MaxTempo),
            teil(v.Winkel, Rotate, RotateInertia, MaxDrehtempo),
            teil(v.Dehnung, Scale, ScaleInertia, MaxDehntempo)};
}

/// True when it goes on by itself, or when a handler has ended it.
bool Gesten::BeginneTraegheit(int64_t zeit) {
    const auto schwung = Erlaubt(geschwindigkeit_);
    if (!IstSchnell(schwung))
        return false;
    const int nummer = nummer_;
    ManipulationInertiaStartingEventArgs args(UIElement::ManipulationInertiaStartingEvent);
    Fuelle(args);
    args.Geschwindigkeiten = schwung;
    element_.Hole()->RaiseEvent(args);
    if (nummer_ != nummer)
        return true;
    geschwindigkeit_ = Erlaubt(args.Geschwindigkeiten);
    // False leaves the closing to Losgelassen.
    if (!IstSchnell(geschwindigkeit_) || !Gueltig())
        return false;
    // The rate of an exponential decay per second. At 4, a speed of 1000 falls below 20 after
    // about 0.98 seconds.
    verzoegerung_ = std::isfinite(args.Verzoegerung) ? Begrenze(args.Verzoegerung, 0.1, 100.0) : 4;
    traegheit_ = true;
    taktzeit_ = zeit;
    leertakte_ = 0;
    finger_.clear();
    eingabe_.TaktAngefordert();
    return true;
}

bool Gesten::Takt(int64_t zeit) {
    if (!traegheit_)
        return false;
    if (!Gueltig()) {
        Schliesse(true);
        return traegheit_;
    }
    // After a stall of 0.5 seconds only 0.1 are made up, so 1000 units per second move the element
    // by 100, not 500. A clock that runs backwards counts as 0.
    const double dauer = Begrenze((zeit - taktzeit_) / 1000.0, 0.0, 0.1);
    if (dauer == 0) {
        // Time that stands still would keep the inertia alive forever; the 17th empty tick in a
        // row ends it.
        if (++leertakte_ > MaxLeertakte)
            Schliesse(true);
        // Not simply false, since a handler of the completed event may have set off new inertia.
        return traegheit_;
    }
    leertakte_ = 0;
    taktzeit_ = zeit;
    const int nummer = nummer_;
    // Builds the grip that fingers would have reached by now, so inertia takes the same path as a
    // real move.
    Schritt({letzter_.Mitte + dauer * Point{geschwindigkeit_.LinearX, geschwindigkeit_.LinearY},
             letzter_.Abstand * std::exp(dauer * geschwindigkeit_.Dehnung),
             letzter_.Winkel + dauer * geschwindigkeit_.Winkel},
            zeit, true);
    if (nummer_ != nummer)
        return traegheit_;
    const double bremse = std::exp(-verzoegerung_ * dauer);
    geschwindigkeit_ = {geschwindigkeit_.LinearX * bremse, geschwindigkeit_.LinearY * bremse,
                        geschwindigkeit_.Winkel * bremse, geschwindigkeit_.Dehnung * bremse};
    if (!IstSchnell(geschwindigkeit_))
        Schliesse(true);
    return traegheit_;
}

void Gesten::Fuelle(ManipulationEventArgs& args) const {
    args.ZeigerArt = zeigerArt_;
    args.Position = letzter_.Mitte;
    args.Verschiebung = verschiebung_;
    args.Skalierung = skalierung_;
    args.Drehung = drehung_;
}

// The arguments are filled first because Vergiss clears the speed. Vergiss then runs before
// release and event, so calls coming back from either find no manipulation to close a second time.
void Gesten::Schliesse(bool traege) {
    const Ref<UIElement> element = element_.Hole();
    ManipulationCompletedEventArgs args(UIElement::ManipulationCompletedEvent);
    Fuelle(args);
    args.Traege = traege;
    args.Geschwindigkeiten = geschwindigkeit_;
    const bool gestartet = gestartet_;
    const auto finger = finger_;
    Vergiss();
    if (!element || !gestartet)
        return;
    for (uint32_t id : finger)
        eingabe_.GibFrei(*element, id);
    element->RaiseEvent(args);
}

// Ends silently, without event or release of captures. The contacts remain, so a finger that gave
// up its manipulation can still tap or swipe.
void Gesten::Vergiss() {
    nummer_++;
    element_ = {};
    finger_.clear();
    gestartet_ = traegheit_ = false;
    geschwindigkeit_ = {};
}

} // namespace Tervan::UI::Eingabe
