/*
 * Turns the host's pointer events into routed events for the elements of a window. Each pointer
 * gets a place in a fixed array; Verarbeite stores the event there, picks the target (a capturer
 * comes before what was hit), updates what is hovered and raises the preview and main events. A
 * finger's press on something that scrolls may be put off, and a later event or Takt decides
 * whether it is told or dropped. Handlers can change captures, places and the tree at nearly every
 * step, so state is written before they run and places are checked again by pointer id afterwards.
 * Their errors gather in a Sammler that is passed on at the end.
 */
#include "ui/core/eingabe/Zeigertafel.h"

#include "ui/core/Baumlauf.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/IFingerschieber.h"
#include "ui/core/eingabe/IWirktBeimLoslassen.h"

namespace Tervan::UI::Eingabe {

namespace {

// Treffer sets this just for the length of one hit test and then puts Maus back, so whoever asks
// at another time gets Maus.
constinit thread_local ZeigerArt trefferArt = ZeigerArt::Maus;

UIElement* NaechstesElement(Visual* v) { return v ? v->Naechstes<UIElement>() : nullptr; }

/// The elements from `v` up to `bis`, which is left out.
std::vector<UIElement*> Kette(Visual* v, const Visual* bis) {
    // Innermost first. The list is complete before a handler runs, so changes to the tree don't
    // alter which elements are visited.
    std::vector<UIElement*> kette;
    for (auto& element : Aufwaerts<UIElement>(v, bis))
        kette.push_back(&element);
    return kette;
}

// Climbs from `a` until the element holds `b`; an element holds itself. From a button to the panel
// around it the answer is the panel, which is thus neither left nor entered. Null when either is
// null, and then the chains run up to the root.
Visual* GemeinsamerVorfahr(Visual* a, const Visual* b) {
    while (a && b && !a->Enthaelt(b))
        a = a->VisualParent();
    return b ? a : nullptr;
}

} // namespace

ZeigerArt TrefferZeigerArt() { return trefferArt; }

// One event -----------------------------------------------------------------------------------

bool Zeigertafel::Verarbeite(const EingabeEreignis& e) {
    // Must come first: while a drag has the pointer, no element may hear of its moves and release
    // as ordinary events.
    if (eingabe_.Ziehen().Nimmt(e)) {
        VerarbeiteGezogenen(e);
        return true;
    }
    Sammler fehler;
    int platz = Finde(e.ZeigerId);
    if (e.Wiederholung) { // the pointer rests, but something else may stand under it now
        if (platz >= 0)
            WechsleUeber(platz, Schwebt(platz, Treffer(e, fehler)), fehler);
        // A repeat is neither stored nor told as a move; it only updates what is hovered and the
        // cursor.
        fehler.Versuche([&] { eingabe_.AktualisiereCursor(); });
        SignalArgs::Wirf(fehler);
        return false;
    }
    // Has to be asked before Merke overwrites the old event, because the held buttons in it are
    // what gives the orphan away.
    if (platz >= 0 && e.Art == EingabeArt::ZeigerGedrueckt && IstVerwaist(zeiger_[platz], e)) {
        Raeume(platz, fehler);
        platz = -1;
    }
    // No place means that the pointer is leaving anyway or that all 16 are taken. The event is
    // then dropped.
    if (platz < 0 && (platz = Belege(e)) < 0) {
        SignalArgs::Wirf(fehler);
        return false;
    }
    Zeiger& zeiger = zeiger_[platz];
    // Entscheide measures from the put-off press to the last event, so this one has to be stored
    // first.
    zeiger.Merke(e);
    if (zeiger.Aufgeschoben)
        Entscheide(platz, e, fehler);

    const bool verlaesst = e.Art == EingabeArt::ZeigerVerlassen || e.Art == EingabeArt::ZeigerAbgebrochen;
    const bool losgelassen = e.Art == EingabeArt::ZeigerLosgelassen;
    // A mouse is still there after its release. A finger or pen is gone, and its place can be
    // given up.
    const bool endet = verlaesst || (losgelassen && e.ZeigerArt != ZeigerArt::Maus);
    UIElement* treffer = verlaesst ? nullptr : Treffer(e, fehler);
    // Read after Entscheide, which may just have told the press: if a handler captured the pointer
    // then, this very event goes to the capturer.
    const Ref<UIElement> faenger = zeiger.Faenger.Hole();
    UIElement* ziel = faenger ? faenger.get() : treffer;

    bool behandelt = false;
    // The wheel leaves hover and focus alone. A capturer gets the turns too; otherwise Radziel may
    // keep them with an earlier target.
    if (e.Art == EingabeArt::ZeigerRad) {
        if (!faenger)
            ziel = Radziel(zeiger, e, treffer);
        if (ziel)
            fehler.Versuche([&] {
                PointerWheelEventArgs args(UIElement::PreviewPointerWheelChangedEvent);
                args.Uebernimm(e);
                args.RadX = e.RadX;
                args.RadY = e.RadY;
                behandelt = Melde(*ziel, args, UIElement::PreviewPointerWheelChangedEvent,
                                  UIElement::PointerWheelChangedEvent);
            });
        SignalArgs::Wirf(fehler);
        return behandelt;
    }

    // On a release this waits until further down, so the element hears of the release, and of its
    // lost capture, before it is left.
    if (!losgelassen)
        WechsleUeber(platz, Schwebt(platz, treffer), fehler);
    // A swallowed press reaches neither focus nor gestures nor elements. A press on nothing takes
    // the focus away; one that is put off counts as handled. When nobody is left to tell of a
    // release or departure, the gestures still have to forget the pointer.
    if (IstDoppelklickrest(zeiger, ziel, e))
        behandelt = true;
    else if (!ziel && e.Art == EingabeArt::ZeigerGedrueckt)
        eingabe_.FokusFolgt(nullptr, fehler);
    else if (e.Art == EingabeArt::ZeigerGedrueckt)
        behandelt = SchiebeAuf(platz, *ziel, e, fehler) || MeldeDruck(platz, *ziel, e, fehler);
    else if (ziel && !verlaesst)
        behandelt = MeldePaar(*ziel, e, fehler);
    else if (endet || losgelassen)
        fehler.Versuche([&] { eingabe_.Gestenerkennung().Verschwunden(e.ZeigerId); });

    // Handlers may have reset the pointers, or the place may belong to another one by now.
    if (((losgelassen && e.Tasten == ZeigerTasten::Keine) || e.Art == EingabeArt::ZeigerAbgebrochen) &&
        Gehoert(platz, e.ZeigerId))
        GibFrei(platz, fehler);
    // Looks again for what is hit, since the release may have opened, closed or moved something,
    // and the capture no longer narrows what can be entered.
    if (losgelassen && Gehoert(platz, e.ZeigerId))
        WechsleUeber(platz, endet ? nullptr : Schwebt(platz, Treffer(e, fehler)), fehler);
    // A captured pen that merely leaves keeps its place, so that its capture can still be given
    // back later. Only a cancel ends the capture by itself.
    if (endet && e.ZeigerArt != ZeigerArt::Maus && Gehoert(platz, e.ZeigerId) && !zeiger.Faenger.Hole())
        zeiger = {};
    fehler.Versuche([&] { eingabe_.AktualisiereCursor(); });
    SignalArgs::Wirf(fehler);
    return behandelt;
}

/// A drag takes the event. What the pointer is over counts again once it is released.
void Zeigertafel::VerarbeiteGezogenen(const EingabeEreignis& e) {
    if (const int platz = Finde(e.ZeigerId); platz >= 0)
        zeiger_[platz].Merke(e); // who is told of the drop finds no button pressed
    Sammler fehler;
    fehler.Versuche([&] { eingabe_.Ziehen().Fuehre(e); });
    const bool weg = e.Art == EingabeArt::ZeigerVerlassen || e.Art == EingabeArt::ZeigerAbgebrochen;
    // The place is searched again because Fuehre may have run handlers that reset the pointers.
    if (const int platz = Finde(e.ZeigerId); platz >= 0 && (weg || e.Art == EingabeArt::ZeigerLosgelassen)) {
        WechsleUeber(platz, weg ? nullptr : Schwebt(platz, Treffer(e, fehler)), fehler);
        if (e.ZeigerArt != ZeigerArt::Maus && Gehoert(platz, e.ZeigerId))
            Raeume(platz, fehler);
    }
    SignalArgs::Wirf(fehler);
}

// First means the lowest place, not the earliest press. The place itself stays taken, with its
// buttons still noted as pressed.
std::optional<EingabeEreignis> Zeigertafel::NimmGedrueckten(Sammler& fehler) {
    for (int i = 0; i < Anzahl; i++)
        if (zeiger_[i].Belegt && zeiger_[i].Letztes.Tasten != ZeigerTasten::Keine) {
            // A copy, because the handlers of the lost capture may empty or reuse the place before
            // it is returned.
            const EingabeEreignis letztes = zeiger_[i].Letztes;
            GibFrei(i, fehler);
            fehler.Versuche([&] { eingabe_.Gestenerkennung().Verschwunden(letztes.ZeigerId); });
            return letztes;
        }
    return std::nullopt;
}

/// Some double-click where one click is enough. When the first one has closed what it was on, such as a menu,
/// the second one isn't meant for what comes to light there.
bool Zeigertafel::IstDoppelklickrest(Zeiger& zeiger, const UIElement* ziel, const EingabeEreignis& e) {
    if (e.GeaenderteTaste != ZeigerTasten::Links)
        return false;
    // A release is swallowed exactly when its press was, and the flag is cleared with it, so the
    // next click counts again.
    if (e.Art != EingabeArt::ZeigerGedrueckt)
        return e.Art == EingabeArt::ZeigerLosgelassen && std::exchange(zeiger.Verschluckt, false);
    // Counted before anything is decided: each press of the main button must reach the counter, or
    // the next one would be judged against an old click.
    const bool folgt = klicks_.Zaehle(e.Position, e.Zeit) > 1;
    // Three states matter here: no value means the last press was in no entry, a reference that
    // still leads somewhere means the entry lives, and one that leads nowhere means it is gone.
    const auto vorher = std::exchange(gedrueckterEintrag_, std::nullopt);
    auto* eintrag = ziel ? ziel->Naechstes<OverlayEintrag>() : nullptr;
    if (eintrag && eintrag != ziel) // else beside what it shows
        gedrueckterEintrag_ = eintrag;
    const Ref<OverlayEintrag> offener = vorher ? vorher->Hole() : nullptr;
    // Click 1 on a menu item closes the menu, so its entry has no parent any more; click 2 counts
    // as 2 and is swallowed. Had the menu stayed open, the parent would be there and click 2 would
    // go through.
    zeiger.Verschluckt = folgt && vorher && !(offener && offener->VisualParent());
    return zeiger.Verschluckt;
}

// Presses that may scroll -----------------------------------------------------------------------

/// Answers whether somebody has handled it.
bool Zeigertafel::MeldeDruck(int platz, UIElement& ziel, const EingabeEreignis& e, Sammler& fehler) {
    PointerEventArgs args(UIElement::PointerPressedEvent);
    args.Uebernimm(e);
    // SchiebeAuf has already told the gestures of a press that waited; telling them twice would
    // count one finger as two presses.
    const bool wartete = zeiger_[platz].Aufgeschoben.has_value();
    zeiger_[platz].Aufgeschoben.reset(); // whoever loses the focus may let time pass
    eingabe_.FokusFolgt(&ziel, fehler);
    if (!wartete) // else they know of it
        fehler.Versuche([&] { eingabe_.Gestenerkennung().Gedrueckt(ziel, args); });
    fehler.Versuche(
        [&] { Melde(ziel, args, UIElement::PreviewPointerPressedEvent, UIElement::PointerPressedEvent); });
    return args.Handled;
}

/// A finger that is put down on something that scrolls presses nothing, as long as it may come to scroll.
bool Zeigertafel::SchiebeAuf(int platz, UIElement& ziel, const EingabeEreignis& e, Sammler& fehler) {
    // Mouse, pen and other buttons are never put off.
    if (e.ZeigerArt != ZeigerArt::Touch || e.GeaenderteTaste != ZeigerTasten::Links)
        return false;
    PointerEventArgs args(UIElement::PointerPressedEvent);
    args.Uebernimm(e);
    // These arguments don't go through RaiseEvent here, so the source is filled in by hand for the
    // scrollers and gestures.
    args.Source = &ziel;
    bool erwartet = false, sofort = false;
    Visual* v = &ziel;
    for (int i = 0; v && i < Visual::MaxTiefe; i++, v = v->RoutenEltern()) {
        auto* objekt = static_cast<Objekt*>(v);
        // Counts only inside the innermost scroller that expects the finger. If such an element
        // takes effect on release, the press is told at once. The walk goes on regardless, so that
        // each scroller on the way hears FingerAuf.
        if (const auto* spaet = Als<IWirktBeimLoslassen>(objekt); spaet && !erwartet)
            sofort |= spaet->WirktBeimLoslassen();
        if (auto* schieber = Als<IFingerschieber>(objekt)) {
            schieber->FingerAuf(args);
            erwartet |= schieber->ErwartetFinger(e.ZeigerId, {});
        }
    }
    if (!erwartet || sofort)
        return false;
    // Gestures hear of the finger right away, although the elements have to wait.
    fehler.Versuche([&] { eingabe_.Gestenerkennung().Gedrueckt(ziel, args); });
    zeiger_[platz].Aufgeschoben = e;
    // A finger that rests sends no events; without the beat its press would wait for ever.
    eingabe_.TaktAngefordert();
    return true;
}

/// How far the finger has gone since; nothing while it only trembles.
std::optional<Media::Point> Zeigertafel::WegSeitDruck(const Zeiger& zeiger) {
    // In window units and straight across: 5 and 6 make about 7.8 and still count as trembling, 6
    // and 6 make about 8.5 and are a way.
    constexpr double schwelle = 8;
    const Media::Point weg = zeiger.Letztes.Position - zeiger.Aufgeschoben->Position;
    return std::hypot(weg.X, weg.Y) <= schwelle ? std::nullopt : std::optional(weg);
}

/// What the next event makes of such a press.
void Zeigertafel::Entscheide(int platz, const EingabeEreignis& e, Sammler& fehler) {
    Zeiger& zeiger = zeiger_[platz];
    const auto weg = WegSeitDruck(zeiger);
    // A capture taken meanwhile, a departure, a cancel or a turn of the wheel ends the wait, and
    // the press is never told.
    if (zeiger.Faenger.Hole() ||
        (e.Art != EingabeArt::ZeigerBewegt && e.Art != EingabeArt::ZeigerLosgelassen)) {
        zeiger.Aufgeschoben.reset(); // it scrolls, or is gone
    } else if (!weg) {
        // A tap: the press is told now, and Verarbeite goes on to tell the release. A move within
        // the threshold changes nothing and the press keeps waiting.
        if (e.Art == EingabeArt::ZeigerLosgelassen)
            HoleNach(platz, fehler);
    } else {
        bool erwartet = false;
        // Searches where the finger was put down, not where it is now; the way is what counts from
        // there.
        Visual* v = Treffer(*zeiger.Aufgeschoben, fehler);
        for (int i = 0; v && i < Visual::MaxTiefe; i++, v = v->RoutenEltern()) {
            const auto* objekt = static_cast<Objekt*>(v);
            // From the inside out, the first to want this direction wins. A handle that follows
            // the finger ends the walk, so the press is told to it; a scroller that comes first
            // keeps the press for itself.
            if (const auto* zug = Als<IFingerzug>(objekt);
                zug && !erwartet && zug->FolgtFinger(WegIn(*v, *weg)))
                break;
            if (const auto* schieber = Als<IFingerschieber>(objekt))
                erwartet |= schieber->ErwartetFinger(e.ZeigerId, WegIn(*v, *weg));
        }
        if (erwartet)
            zeiger.Aufgeschoben.reset();
        else
            HoleNach(platz, fehler);
    }
}

/// Tells of a press, and of those of other fingers that rest: who hears of one must know that there are more.
void Zeigertafel::HoleNach(int platz, Sammler& fehler) {
    // Other fingers that have moved beyond the threshold are left out: their own next event
    // decides about them.
    std::vector<int> reihe;
    for (int i = 0; i < Anzahl; i++)
        if (zeiger_[i].Aufgeschoben && (i == platz || !WegSeitDruck(zeiger_[i])))
            reihe.push_back(i);
    // In the order in which they were put down. With presses at 120 in place 0 and at 100 in place
    // 1, place 1 is told first; equal times keep the order of places.
    std::ranges::stable_sort(reihe, {}, [&](int i) { return zeiger_[i].Aufgeschoben->Zeit; });
    for (const int i : reihe) {
        if (!zeiger_[i].Aufgeschoben) // handlers may have done anything
            continue;
        // A copy, since MeldeDruck clears the original before it uses the event.
        const EingabeEreignis druck = *zeiger_[i].Aufgeschoben;
        // The target is looked for anew, as the tree may have changed while the press waited. If
        // nothing is there now, the press is dropped.
        if (UIElement* ziel = Treffer(druck, fehler))
            MeldeDruck(i, *ziel, druck, fehler);
        else
            zeiger_[i].Aufgeschoben.reset();
    }
}

void Zeigertafel::BewegeErneut(uint32_t zeigerId) {
    if (const int platz = Finde(zeigerId); platz >= 0) {
        // Only a mark: several calls before the next beat make one move, and no handler is called
        // from within the caller.
        zeiger_[platz].Erneut = true;
        eingabe_.TaktAngefordert();
    }
}

bool Zeigertafel::Takt(int64_t zeit) {
    constexpr int64_t dauer = 400; // then the finger is there to stay; holding it means something, too
    constexpr int64_t schritt = 50;
    Sammler fehler;
    bool wartet = false;
    for (int i = 0; i < Anzahl; i++) {
        // With the last event at 1000, a beat at 1030 still waits and one at 1050 sends the move.
        if (zeiger_[i].Erneut && zeit - zeiger_[i].Letztes.Zeit >= schritt) {
            // Cleared before the move is told, because its handler may ask for the next one. That
            // request then keeps the beat going through `wartet`.
            zeiger_[i].Erneut = false;
            EingabeEreignis e = zeiger_[i].Letztes;
            // The stored event may be a press. Made into a move without a changed button, it can't
            // press again, and its new time starts the next 50.
            e.Art = EingabeArt::ZeigerBewegt;
            e.GeaenderteTaste = ZeigerTasten::Keine;
            e.Zeit = zeit;
            fehler.Versuche([&] { Verarbeite(e); });
        }
        wartet |= zeiger_[i].Erneut;
        auto& druck = zeiger_[i].Aufgeschoben;
        if (zeiger_[i].Faenger.Hole()) // a gesture of several fingers needs no move of this one
            druck.reset();
        if (!druck)
            continue;
        // A press at 1000 still waits at 1399 and is told at 1400, even if the finger has never
        // moved.
        if (zeit - druck->Zeit >= dauer)
            HoleNach(i, fehler);
        else
            wartet = true;
    }
    SignalArgs::Wirf(fehler);
    return wartet;
}

/// The two events of a move or release; gestures see them first and last.
bool Zeigertafel::MeldePaar(UIElement& ziel, const EingabeEreignis& e, Sammler& fehler) {
    Gesten& gesten = eingabe_.Gestenerkennung();
    PointerEventArgs args(UIElement::PointerMovedEvent);
    args.Uebernimm(e);
    switch (e.Art) {
    case EingabeArt::ZeigerLosgelassen:
        // Each step is tried on its own, so an error in a handler doesn't keep the gestures from
        // hearing that the release is complete.
        fehler.Versuche([&] { gesten.Losgelassen(args); });
        fehler.Versuche([&] {
            Melde(ziel, args, UIElement::PreviewPointerReleasedEvent, UIElement::PointerReleasedEvent);
        });
        fehler.Versuche([&] { gesten.Abgeschlossen(args); });
        break;
    default:
        fehler.Versuche([&] { gesten.Bewegt(args); });
        fehler.Versuche(
            [&] { Melde(ziel, args, UIElement::PreviewPointerMovedEvent, UIElement::PointerMovedEvent); });
    }
    return args.Handled;
}

template <typename Args>
bool Zeigertafel::Melde(UIElement& element, Args& args, const RoutedEvent<Args>& vorab,
                        const RoutedEvent<Args>& danach) {
    // Both events share the arguments, so what a handler sets during the preview is there for the
    // main event. The second is raised whatever the first has brought.
    args.Wechsle(vorab);
    element.RaiseEvent(args);
    args.Wechsle(danach);
    element.RaiseEvent(args);
    return args.Handled;
}

// Callers change the place's capturer first. A handler that asks who holds the pointer, or
// captures it again, thus finds the new state.
void Zeigertafel::VerliertFang(UIElement& element, int platz) {
    eingabe_.Gestenerkennung().FangVerloren(element, zeiger_[platz].Letztes.ZeigerId);
    MeldeRand(element, UIElement::PointerCaptureLostEvent, platz);
}

void Zeigertafel::MeldeRand(UIElement& element, const RoutedEvent<PointerEventArgs>& ereignis, int platz) {
    PointerEventArgs args(ereignis);
    // There may be no current event, as when a subtree is taken out, so the last stored one says
    // where the pointer is.
    args.Uebernimm(zeiger_[platz].Letztes);
    element.RaiseEvent(args);
}

/// Turns belong to what they began with, even when it has scrolled on: what comes below the pointer then,
/// such as a calendar on a page, must not get in the way.
UIElement* Zeigertafel::Radziel(Zeiger& zeiger, const EingabeEreignis& e, UIElement* treffer) const {
    constexpr int64_t Pause = 500;
    constexpr double Ruck = 8; // a hand at the wheel isn't quite still
    const Ref<UIElement> bisher = zeiger.Radziel.Hole();
    // After a turn at (100, 100), one at (103, 104) that comes 400 later is 5 away and goes to the
    // same element. The time is renewed with each turn but the place isn't, so slow drift adds up
    // until the target is chosen anew. A target that was disabled or can't be reached any more is
    // given up at once.
    const bool weiter = bisher && e.Zeit - zeiger.Radzeit < Pause &&
                        std::hypot(e.Position.X - zeiger.Radort.X, e.Position.Y - zeiger.Radort.Y) < Ruck &&
                        eingabe_.ErreichenTasten(*bisher) && bisher->IsEnabled();
    zeiger.Radzeit = e.Zeit;
    if (weiter)
        return bisher.get();
    zeiger.Radziel = treffer;
    zeiger.Radort = e.Position;
    return treffer;
}

/// Turns of the wheel say nothing of the buttons: those stay as they were.
void Zeigertafel::Zeiger::Merke(const EingabeEreignis& e) {
    const ZeigerTasten gehalten = Letztes.Tasten;
    Letztes = e;
    if (e.Art == EingabeArt::ZeigerRad)
        Letztes.Tasten = gehalten;
}

// Places ----------------------------------------------------------------------------------------

int Zeigertafel::Finde(uint32_t zeigerId) const {
    for (int i = 0; i < Anzahl; i++)
        if (Gehoert(i, zeigerId))
            return i;
    return -1;
}

bool Zeigertafel::Gehoert(int platz, uint32_t zeigerId) const {
    // The id is known only from the stored event, so Merke must be given nothing but events of the
    // place's own pointer.
    return zeiger_[platz].Belegt && zeiger_[platz].Letztes.ZeigerId == zeigerId;
}

int Zeigertafel::Belege(const EingabeEreignis& e) {
    if (e.Art == EingabeArt::ZeigerVerlassen || e.Art == EingabeArt::ZeigerAbgebrochen)
        return -1;
    for (int i = 0; i < Anzahl; i++)
        if (!zeiger_[i].Belegt) {
            // Replaces the whole place, so no put-off press, swallowed click or wheel target of an
            // earlier pointer lives on.
            zeiger_[i] = {.Belegt = true, .Ueber = {}, .Faenger = {}, .Letztes = e};
            return i;
        }
    return -1;
}

/// The host has used the id of an old pointer again, or its release was lost.
bool Zeigertafel::IstVerwaist(const Zeiger& zeiger, const EingabeEreignis& e) {
    // Either the kind has changed, a finger or pen is pressed while a button is still noted, or a
    // mouse presses a button that it already holds. A right press while left is held is ordinary.
    const EingabeEreignis& letztes = zeiger.Letztes;
    return letztes.ZeigerArt != e.ZeigerArt ||
           (e.ZeigerArt != ZeigerArt::Maus && letztes.Tasten != ZeigerTasten::Keine) ||
           (e.GeaenderteTaste & letztes.Tasten) != ZeigerTasten::Keine;
}

void Zeigertafel::Raeume(int platz, Sammler& fehler) {
    // The place is emptied last: gestures, lost capture and exit events all read the pointer's id
    // and position from it.
    fehler.Versuche([&] { eingabe_.Gestenerkennung().Verschwunden(zeiger_[platz].Letztes.ZeigerId); });
    GibFrei(platz, fehler);
    WechsleUeber(platz, nullptr, fehler);
    zeiger_[platz] = {};
}

void Zeigertafel::SetzeZurueck(Sammler& fehler) {
    for (int i = 0; i < Anzahl; i++)
        if (zeiger_[i].Belegt)
            Raeume(i, fehler);
}

// What a pointer is over --------------------------------------------------------------------------

UIElement* Zeigertafel::Treffer(const EingabeEreignis& e, Sammler& fehler) const {
    UIElement* wurzel = eingabe_.Wurzel();
    Visual* v = nullptr;
    trefferArt = e.ZeigerArt;
    fehler.Versuche([&] { v = wurzel ? wurzel->HitTest(e.Position) : nullptr; });
    // Put back even when the hit test has failed, or later questions on this thread would get the
    // wrong kind.
    trefferArt = ZeigerArt::Maus;
    // A disabled element passes the hit on to the nearest enabled one around it.
    for (auto& element : Aufwaerts<UIElement>(v))
        if (element.IsEnabled())
            return &element;
    return nullptr;
}

/// While a pointer is captured, only the capturer and what stands around it can be entered.
UIElement* Zeigertafel::Schwebt(int platz, UIElement* treffer) const {
    const Ref<UIElement> faenger = zeiger_[platz].Faenger.Hole();
    if (!faenger)
        return treffer;
    // The capturer itself is the answer even when a child of it was hit, so its children are left
    // for as long as the capture lasts.
    return faenger->Enthaelt(treffer) ? faenger.get() : nullptr;
}

void Zeigertafel::WechsleUeber(int platz, UIElement* neu, Sammler& fehler) {
    Zeiger& zeiger = zeiger_[platz];
    const Ref<UIElement> alt = zeiger.Ueber.Hole();
    // Handlers may have taken the element out since the hit test; what isn't in the window can't
    // be entered.
    if (neu && !(eingabe_.Wurzel() && eingabe_.Wurzel()->Enthaelt(neu)))
        neu = nullptr;
    if (alt == neu)
        return;
    // Written before anybody is told, so that a handler which moves the pointer on starts from the
    // new element, and the loops below notice it.
    zeiger.Ueber = Schwach<UIElement>(neu);
    const Visual* gemeinsam = GemeinsamerVorfahr(alt.get(), neu);

    // From the inside out, then from the outside in. Handlers may move the pointer on, so what it is over
    // counts anew for each element.
    for (UIElement* element : Kette(alt.get(), gemeinsam))
        if (!element->Enthaelt(zeiger.Ueber.Hole().get()))
            Verlasse(*element, platz, fehler);
    const auto hinein = Kette(neu, gemeinsam);
    for (auto element = hinein.rbegin(); element != hinein.rend(); ++element)
        if ((*element)->Enthaelt(zeiger.Ueber.Hole().get()))
            Betritt(**element, platz, fehler);
}

void Zeigertafel::Betritt(UIElement& element, int platz, Sammler& fehler) {
    const uint16_t bit = 1 << platz;
    // One bit for each place. With pointers in places 0 and 2 the mask is 1 + 4 = 5; when the
    // latter leaves, 1 remains and the element still counts as hovered. Enter and exit events are
    // nevertheless raised for each pointer.
    uint16_t& maske = element.MitSeltenem().Zeigermaske;
    if (maske & bit)
        return;
    maske |= bit;
    fehler.Versuche([&] { element.SetIsPointerOver(true); });
    fehler.Versuche([&] { MeldeRand(element, UIElement::PointerEnteredEvent, platz); });
}

void Zeigertafel::Verlasse(UIElement& element, int platz, Sammler& fehler) {
    const uint16_t bit = 1 << platz;
    uint16_t& maske = element.MitSeltenem().Zeigermaske;
    // Already left, perhaps by a handler that ran in between; a second exit event would have no
    // matching enter.
    if (!(maske & bit))
        return;
    maske &= ~bit;
    fehler.Versuche([&] { element.SetIsPointerOver(maske != 0); });
    fehler.Versuche([&] { MeldeRand(element, UIElement::PointerExitedEvent, platz); });
}

UIElement* Zeigertafel::Ueber(uint32_t zeigerId) const {
    const int platz = Finde(zeigerId);
    return platz < 0 ? nullptr : zeiger_[platz].Ueber.Hole().get();
}

// Capture -------------------------------------------------------------------------------------------

bool Zeigertafel::Fange(UIElement& element, uint32_t zeigerId) {
    const int platz = Finde(zeigerId);
    // Only a pointer that has a place can be captured, and only by an element that is enabled and
    // visible. A refusal leaves the present capturer as it is.
    if (platz < 0 || !element.IsEnabled() || !eingabe_.IstSichtbar(element))
        return false;
    const Ref<UIElement> vorher = zeiger_[platz].Faenger.Hole();
    if (vorher == &element)
        return true;
    zeiger_[platz].Faenger = Schwach<UIElement>(&element);
    if (vorher)
        VerliertFang(*vorher, platz);
    return Faenger(zeigerId) == &element; // who has lost it may have taken the element out
}

void Zeigertafel::GibFrei(UIElement& element, uint32_t zeigerId) {
    const int platz = Finde(zeigerId);
    // Only the present capturer can let go. A late call by a former one does nothing to whoever
    // holds the pointer now.
    if (platz < 0 || zeiger_[platz].Faenger.Hole() != &element)
        return;
    zeiger_[platz].Faenger = {};
    VerliertFang(element, platz);
}

void Zeigertafel::GibFrei(int platz, Sammler& fehler) {
    // Emptied before the old capturer hears of it, so a capture that its handler takes isn't wiped
    // out again.
    const Ref<UIElement> faenger = std::exchange(zeiger_[platz].Faenger, {}).Hole();
    if (faenger)
        fehler.Versuche([&] { VerliertFang(*faenger, platz); });
}

UIElement* Zeigertafel::Faenger(uint32_t zeigerId) const {
    const int platz = Finde(zeigerId);
    return platz < 0 ? nullptr : zeiger_[platz].Faenger.Hole().get();
}

void Zeigertafel::Verlasse(Visual& teilbaum, Visual* neuerOrt, Sammler& fehler) {
    for (int i = 0; i < Anzahl; i++) {
        Zeiger& zeiger = zeiger_[i];
        if (!zeiger.Belegt)
            continue;
        if (teilbaum.Enthaelt(zeiger.Faenger.Hole().get()))
            GibFrei(i, fehler);
        // Read after the capture is given up, whose handlers may have moved the pointer elsewhere.
        const Ref<UIElement> ueber = zeiger.Ueber.Hole();
        if (!teilbaum.Enthaelt(ueber.get()))
            continue;
        // What stands above has been entered already, so it learns nothing.
        zeiger.Ueber = Schwach<UIElement>(NaechstesElement(neuerOrt));
        for (UIElement* element : Kette(ueber.get(), teilbaum.VisualParent()))
            Verlasse(*element, i, fehler);
    }
}

UIElement* Zeigertafel::Cursorelement() const {
    for (const Zeiger& zeiger : zeiger_)
        if (zeiger.Belegt && zeiger.Letztes.ZeigerArt != ZeigerArt::Touch) {
            const Ref<UIElement> faenger = zeiger.Faenger.Hole();
            const Ref<UIElement> element = faenger ? faenger : zeiger.Ueber.Hole();
            if (element) // a mouse that has left keeps its place
                return element.get();
        }
    return nullptr;
}

// Arguments -------------------------------------------------------------------------------------------

void PointerEventArgs::Uebernimm(const EingabeEreignis& e) {
    ZeigerArt = e.ZeigerArt;
    Tasten = e.Tasten;
    GeaenderteTaste = e.GeaenderteTaste;
    ZeigerId = e.ZeigerId;
    Zeit = e.Zeit;
    Druck = e.Druck;
    Modifikatoren = e.Modifikatoren;
    Position = e.Position;
}

Media::Point VomFensterIn(const Visual& element, Media::Point punkt) {
    constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
    const auto zuLokal = element.LokalZuWurzel().TryInvert();
    // An element scaled to nothing has no inverse. NaN fails each comparison, so such a point lies
    // within no bounds, whereas 0, 0 could look like a hit.
    return zuLokal ? zuLokal->Transform(punkt) : Media::Point{NaN, NaN};
}

} // namespace Tervan::UI::Eingabe
