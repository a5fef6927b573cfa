/*
 * Carries drags through a window, from the pressed pointer to the drop or the end without one.
 * DoDragDrop finds the input manager of the source's window, whose Ziehfuehrung creates a
 * ZiehVorgang in Beginne. Pointer events then pass Nimmt and reach the drag through Fuehre, while
 * drags from outside arrive at NimmAblage and get a second ZiehVorgang. Targets hear of it through
 * Melde, whose handlers may end the drag, so aktiv_ is checked again after such calls. Ende gives
 * up the slot in Ziehfuehrung, settles the result and raises Beendet.
 */
#include "ui/core/eingabe/DragDrop.h"

#include "ui/core/Anwendung.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/Handlerbilanz.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/Ziehzeiger.h"

namespace Tervan::UI::Eingabe {

namespace {

// Stands in for a pointer id in drags from outside. Nimmt compares ids for the window's own drag
// alone, so this one is not matched against real pointers.
constexpr uint32_t VonAussen = std::numeric_limits<uint32_t>::max();

/// One effect out of several: Move before Copy before Link.
DragDropEffects Erste(DragDropEffects wirkungen) {
    // The order of this list is the preference: Move | Copy gives Move, Copy | Link gives Copy.
    for (DragDropEffects w : {DragDropEffects::Move, DragDropEffects::Copy, DragDropEffects::Link})
        if (Hat(wirkungen, w))
            return w;
    return DragDropEffects::None;
}

} // namespace

Point DragEventArgs::GetPosition(const Visual& element) const { return VomFensterIn(element, Position); }

ZiehenBeginntEventArgs::ZiehenBeginntEventArgs(Ref<DataObject> daten, std::vector<Ref<Objekt>> eintraege,
                                               DragDropEffects erlaubt)
    : Daten(std::move(daten)), Eintraege(std::move(eintraege)), Erlaubt(erlaubt) {
    // The member is tested, because the parameter has already been moved from.
    if (!Daten)
        throw ArgumentNullException(u"daten");
}

Ref<ZiehVorgang> DragDrop::DoDragDrop(UIElement& quelle, Ref<DataObject> daten, DragDropEffects erlaubt,
                                      Ref<UIElement> abbild) {
    if (!daten)
        throw ArgumentNullException(u"daten");
    // Data is checked before this, so a null throws even where no drag could begin. An element
    // without an input manager yields null instead of an exception.
    quelle.PruefeZugriff();
    auto* eingabe = EingabeVerwaltung::Von(quelle);
    return eingabe ? eingabe->Ziehen().Beginne(quelle, std::move(daten), erlaubt & DragDropEffects::All,
                                               std::move(abbild))
                   : nullptr;
}

// A drag -----------------------------------------------------------------------------------------

ZiehVorgang::ZiehVorgang(EingabeVerwaltung& eingabe, UIElement* quelle, Ref<DataObject> daten,
                         DragDropEffects erlaubt, uint32_t zeigerId)
    : eingabe_(&eingabe), quelle_(quelle), daten_(std::move(daten)), erlaubt_(erlaubt), zeigerId_(zeigerId) {}

// Without a picture, a living source or an overlay layer the drag simply goes on without one.
void ZiehVorgang::ZeigeAbbild(Ref<UIElement> abbild) {
    const Ref<UIElement> quelle = quelle_.Hole();
    auto* ebene = abbild && quelle ? OverlayEbene::Von(*quelle) : nullptr;
    if (!ebene)
        return;
    // Both the picture and its entry are taken out of hit testing, or ZielBei would find them
    // instead of the element beneath.
    abbild->SetIsHitTestVisible(false);
    abbild_ = Neu<OverlayEintrag>(*quelle);
    abbild_->SetChild(std::move(abbild));
    abbild_->SetOpacity(0.7);
    abbild_->SetIsHitTestVisible(false);
    ebene->Oeffne(abbild_);
}

// Emptying abbild_ first makes a second call harmless: Uebergib closes the picture, and Ende comes
// here again later.
void ZiehVorgang::SchliesseAbbild() {
    const Ref<OverlayEintrag> abbild = std::exchange(abbild_, nullptr);
    if (!abbild)
        return;
    if (auto* ebene = Als<OverlayEbene>(abbild->VisualParent()))
        ebene->Schliesse(*abbild);
    abbild->SetChild(nullptr);
}

void ZiehVorgang::Bewege(Point ort, ModifierKeys modifikatoren) {
    if (!aktiv_)
        return;
    // Melde reads both members, so they must be current before any handler is told.
    ort_ = ort;
    modifikatoren_ = modifikatoren;
    // The picture stands a little off the pointer: at {50, 50} it is placed at {52, 52}.
    if (abbild_ && std::exchange(abbild_->Position, ort + Point{2, 2}) != abbild_->Position)
        abbild_->InvalidateArrange();

    UIElement* neu = ZielBei(ort);
    // The old target hears DragLeave before the new one hears DragEnter. An old target that has
    // died counts as null and is told nothing.
    if (const Ref<UIElement> alt = ziel_.Hole(); alt != neu) {
        VerlasseZiel();
        if (!aktiv_) // handlers may cancel the drag
            return;
        ziel_ = Schwach<UIElement>(neu);
        if (neu)
            Melde(*neu, UIElement::PreviewDragEnterEvent, UIElement::DragEnterEvent);
    }
    // Read again, since a DragEnter handler may have cancelled and Ende then clears ziel_. The
    // effect of DragEnter is dropped; what DragOver answers is what counts.
    const Ref<UIElement> ziel = ziel_.Hole();
    const auto wirkung = ziel ? Melde(*ziel, UIElement::PreviewDragOverEvent, UIElement::DragOverEvent)
                              : DragDropEffects::None;
    // If a handler ended the drag, Ende has already set wirkung_ to the final result, which must
    // not be overwritten.
    if (!aktiv_)
        return;
    wirkung_ = wirkung;
    eingabe_->AktualisiereCursor();
}

// The target is cleared before its handlers run, so a DragLeave handler that calls Abbrechen does
// not cause a second DragLeave.
void ZiehVorgang::VerlasseZiel() {
    if (const Ref<UIElement> ziel = std::exchange(ziel_, {}).Hole())
        Melde(*ziel, UIElement::PreviewDragLeaveEvent, UIElement::DragLeaveEvent);
}

void ZiehVorgang::Lasse(Point ort, ModifierKeys modifikatoren) {
    if (!aktiv_)
        return;
    // Stays None unless Melde returns from the drop with something else, so a drag that fails on
    // the way does not report a move.
    DragDropEffects ergebnis = DragDropEffects::None;
    Endlich(
        [&] {
            // When place or keys differ from the last move, or the target is no longer visible,
            // the move is made up for first. With Control let go just before the release, the
            // target gets another DragOver with Move and then the Drop. ort_ starts as NaN, which
            // equals nothing, so a drop without an earlier move also comes through here.
            const Ref<UIElement> bisher = ziel_.Hole();
            if (ort != ort_ || modifikatoren != modifikatoren_ || (bisher && !eingabe_->IstSichtbar(*bisher)))
                Bewege(ort, modifikatoren);
            const Ref<UIElement> ziel = ziel_.Hole();
            // A target that refused gets DragLeave instead of Drop.
            if (ziel && wirkung_ != DragDropEffects::None)
                ergebnis = Melde(*ziel, UIElement::PreviewDropEvent, UIElement::DropEvent);
            else
                VerlasseZiel();
        },
        [&] { Ende(ergebnis); });
}

void ZiehVorgang::Abbrechen() {
    if (aktiv_)
        Endlich([&] { VerlasseZiel(); }, [&] { Ende(DragDropEffects::None); });
}

void ZiehVorgang::Ende(DragDropEffects wirkung) {
    // The first end wins. A host that answers after Abbrechen changes nothing any more.
    if (!std::exchange(aktiv_, false))
        return;
    // Emptying the slot below may release the last other reference to this drag.
    Ref<ZiehVorgang> halt(this);
    wirkung_ = wirkung;
    ziel_ = {};
    SchliesseAbbild();
    if (eingabe_) {
        Ziehfuehrung& ziehen = eingabe_->Ziehen();
        // The slots are free before Beendet is raised, so a handler there is not refused for a
        // drag that is already over. The cursor is updated after that, because Zeiger reads
        // eigener_.
        for (auto* platz : {&ziehen.eigener_, &ziehen.fremder_})
            if (*platz == this)
                *platz = nullptr;
        eingabe_->AktualisiereCursor();
    }
    // The task is settled first, so handlers of Beendet already find the result.
    ende_.Setze(wirkung);
    Anwendung::Versuche([&] { Beendet(*this, wirkung); });
}

// The nearest enabled element that allows drops wins, going up from the one hit; disabled ones are
// passed over in favour of their ancestors.
UIElement* ZiehVorgang::ZielBei(Point ort) const {
    UIElement* wurzel = eingabe_->Wurzel();
    for (auto& element : Aufwaerts<UIElement>(wurzel ? wurzel->HitTest(ort) : nullptr))
        if (element.AllowDrop() && element.IsEnabled())
            return &element;
    return nullptr;
}

// Raises the preview event and, unless it was handled, the main event with the same args, so a
// Wirkung set in the preview carries on.
DragDropEffects ZiehVorgang::Melde(UIElement& ziel, const RoutedEvent<DragEventArgs>& vorab,
                                   const RoutedEvent<DragEventArgs>& danach) {
    DragEventArgs args(vorab);
    args.Modifikatoren = modifikatoren_;
    args.Daten = daten_;
    args.Erlaubt = erlaubt_;
    args.Wirkung = Vorgabe();
    args.Position = ort_;
    ziel.RaiseEvent(args);
    // Successes and failures of both events are added up for the drop. Two handlers that succeed
    // and one that fails still make the drop None.
    Handlerbilanz bilanz = Handlerbilanz::Letzte();
    if (!args.Handled) {
        args.Wechsle(danach);
        ziel.RaiseEvent(args);
        bilanz.Gelungene += Handlerbilanz::Letzte().Gelungene;
        bilanz.Gescheiterte += Handlerbilanz::Letzte().Gescheiterte;
    }
    // Of what nobody has, the source must not think that it was moved.
    if (&danach == &UIElement::DropEvent && (bilanz.Gelungene == 0 || bilanz.Gescheiterte > 0))
        return DragDropEffects::None;
    // Answers outside the allowed effects vanish: Move, where Copy | Link is allowed, becomes
    // None.
    return Erste(args.Wirkung & erlaubt_);
}

/// Control copies, with Shift it links; otherwise things are moved, where that is allowed.
DragDropEffects ZiehVorgang::Vorgabe() const {
    const bool strg = Hat(modifikatoren_, ModifierKeys::Control),
               shift = Hat(modifikatoren_, ModifierKeys::Shift);
    // Shift counts only together with Control. If the wish is not allowed, the first allowed
    // effect takes its place: no keys with Copy | Link gives Copy.
    const auto gewollt = !strg   ? DragDropEffects::Move
                         : shift ? DragDropEffects::Link
                                 : DragDropEffects::Copy;
    return Hat(erlaubt_, gewollt) ? gewollt : Erste(erlaubt_);
}

/// The host takes the drag to other windows; it tells the end.
bool ZiehVorgang::Uebergib(IHostZiehen* host) {
    // False leaves the drag in the window, and the caller carries on with it; true means the
    // caller has nothing more to do. Drags from outside have no source and therefore stay.
    if (!aktiv_ || uebergeben_ || !host || !host->KannHinausziehen() || !quelle_.Hole() ||
        !daten_->HatSystemformat())
        return false;
    Sammler fehler; // the drag goes on all the same
    fehler.Versuche([&] { VerlasseZiel(); });
    // A DragLeave handler cancelled the drag, so the host is not asked at all.
    if (!aktiv_) {
        fehler.Wirf();
        return true;
    }
    wirkung_ = DragDropEffects::None;
    // Set before the host is called: from here on Fuehre ignores the pointer and NimmAblage
    // accepts the drag when it comes back.
    uebergeben_ = true;
    fehler.Versuche([&] { SchliesseAbbild(); });
    fehler.Versuche([&] { eingabe_->AktualisiereCursor(); });
    auto scheitere = [](Ref<ZiehVorgang> vorgang, std::exception_ptr fehler) {
        if (fehler)
            Anwendung::MeldeAusnahme(fehler);
        vorgang->Ende(DragDropEffects::None);
    };
    try {
        Aufgabe<DragDropEffects> draussen = host->ZieheHinausAsync(daten_, erlaubt_);
        // The callback holds a reference, so the drag lives until the host has answered, even when
        // its handle and the window are gone.
        draussen.BeiEnde([vorgang = Ref<ZiehVorgang>(this), draussen, scheitere] {
            if (draussen.Stand() == Aufgabenstand::Erfuellt)
                vorgang->Ende(Erste(draussen.Ergebnis() & vorgang->erlaubt_));
            else
                scheitere(vorgang,
                          draussen.Stand() == Aufgabenstand::Fehlgeschlagen ? draussen.Fehler() : nullptr);
        });
    } catch (...) {
        // A host that throws at once is treated like one whose task fails: the exception is
        // reported and the drag ends with None.
        scheitere(this, std::current_exception());
    }
    // Exceptions from DragLeave handlers surface only now, when the drag is already outside.
    fehler.Wirf();
    return true;
}

// The drags of a window ------------------------------------------------------------------------------

Ziehfuehrung::~Ziehfuehrung() {
    // Handles that outlive the window find their drag ended. One that is outside ends there.
    for (const auto& vorgang : {eigener_, fremder_})
        if (vorgang) {
            // A drag that was handed over stays active, so that the host's answer can still end
            // it. The null eingabe_ keeps Ende away from the window.
            vorgang->aktiv_ = vorgang->uebergeben_;
            vorgang->eingabe_ = nullptr;
        }
}

void Ziehfuehrung::SetzeHost(IHostZiehen* host) {
    if (host_)
        host_->Fuehrung = nullptr;
    host_ = host;
    if (host_)
        host_->Fuehrung = this;
}

Ref<ZiehVorgang> Ziehfuehrung::Beginne(UIElement& quelle, Ref<DataObject> daten, DragDropEffects erlaubt,
                                       Ref<UIElement> abbild) {
    Sammler fehler;
    // With a drag already running, the pressed pointer is not taken.
    const auto gedrueckt = eigener_ ? std::nullopt : eingabe_.NimmGedrueckten(fehler);
    if (!gedrueckt)
        return nullptr;
    Ref<ZiehVorgang> vorgang =
        Neu<ZiehVorgang>(eingabe_, &quelle, std::move(daten), erlaubt, gedrueckt->ZeigerId);
    vorgang->ZeigeAbbild(std::move(abbild));
    // Entered before the first move, because handlers may cancel during it and Ende must find the
    // slot to empty it. The drag returned may therefore be over already.
    eigener_ = vorgang;
    vorgang->Bewege(gedrueckt->Position, gedrueckt->Modifikatoren);
    fehler.Wirf();
    return vorgang;
}

bool Ziehfuehrung::Nimmt(const EingabeEreignis& e) {
    if (!eigener_ || eigener_->zeigerId_ != e.ZeigerId || e.Art == EingabeArt::ZeigerRad)
        return false;
    // Once the drag is outside, a new press or a move without buttons shows that the release has
    // happened. The pointer then belongs to the window again, though the drag may still await its
    // result. A release itself is still swallowed here.
    if (eigener_->uebergeben_ && (e.Art == EingabeArt::ZeigerGedrueckt ||
                                  (e.Art == EingabeArt::ZeigerBewegt && e.Tasten == ZeigerTasten::Keine)))
        eigener_->losgelassen_ = true;
    return !eigener_->losgelassen_;
}

void Ziehfuehrung::Fuehre(const EingabeEreignis& e) {
    // Nimmt must have returned true, so eigener_ is set. The local reference is needed because
    // Ende empties the slot.
    const Ref<ZiehVorgang> vorgang = eigener_;
    if (vorgang->uebergeben_)
        return;
    const UIElement* wurzel = eingabe_.Wurzel();
    switch (e.Art) {
    case EingabeArt::ZeigerBewegt: {
        if (e.Tasten == ZeigerTasten::Keine) { // the release was lost
            vorgang->Abbrechen();
            break;
        }
        // Leaving the window's bounds offers the drag to the host; if it is not handed over, it
        // moves on here with positions outside.
        const bool drinnen =
            wurzel && Rect{0, 0, wurzel->Lage().Width, wurzel->Lage().Height}.Contains(e.Position);
        if (drinnen || !vorgang->Uebergib(host_))
            vorgang->Bewege(e.Position, e.Modifikatoren);
        break;
    }
    case EingabeArt::ZeigerLosgelassen:
        vorgang->Lasse(e.Position, e.Modifikatoren);
        break;
    case EingabeArt::ZeigerVerlassen:
        if (!vorgang->Uebergib(host_))
            vorgang->Abbrechen();
        break;
    case EingabeArt::ZeigerAbgebrochen:
        vorgang->Abbrechen();
        break;
    default:
        break;
    }
}

bool Ziehfuehrung::NimmAblage(const EingabeEreignis& e) {
    // While the window's own drag is inside, events from outside are refused. After the handover
    // the same data may return as a foreign drag.
    if (eigener_ && !eigener_->uebergeben_)
        return false;
    if (e.Art == EingabeArt::AblageVerlassen) {
        if (const Ref<ZiehVorgang> fremder = fremder_)
            fremder->Abbrechen();
        ablageergebnis_ = DragDropEffects::None;
        return false;
    }
    // The first event creates the drag, with an empty DataObject if it brought none. Later events
    // may replace the data, but the allowed effects stay those of the first.
    if (!fremder_)
        fremder_ =
            Neu<ZiehVorgang>(eingabe_, nullptr, e.Daten ? e.Daten : Neu<DataObject>(), e.Erlaubt, VonAussen);
    else if (e.Daten)
        fremder_->daten_ = e.Daten;
    // Lasse empties fremder_, and the effect is read from the drag afterwards.
    const Ref<ZiehVorgang> fremder = fremder_;
    if (e.Art == EingabeArt::AblageDarueber) {
        fremder->Bewege(e.Position, e.Modifikatoren);
    } else {
        fremder->Lasse(e.Position, e.Modifikatoren);
        ablageergebnis_ = fremder->Wirkung();
    }
    return fremder->Wirkung() != DragDropEffects::None;
}

bool Ziehfuehrung::BrichAb() {
    const Ref<ZiehVorgang> vorgang = eigener_;
    if (vorgang)
        vorgang->Abbrechen();
    // Also true for a drag that was outside and is ended here.
    return bool(vorgang);
}

void Ziehfuehrung::SetzeZurueck() {
    // A drag that was handed over is left alone, since the host still tells its end.
    if (const Ref<ZiehVorgang> vorgang = eigener_; vorgang && !vorgang->uebergeben_)
        vorgang->Abbrechen();
}

Cursor* Ziehfuehrung::Zeiger() const {
    return eigener_ && !eigener_->losgelassen_ ? &Ziehzeiger(eigener_->Wirkung()) : nullptr;
}

} // namespace Tervan::UI::Eingabe
