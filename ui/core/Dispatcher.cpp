/*
 * Carries work from any thread to the one that owns the dispatcher. Stelle puts it into one of
 * five rings under schloss_ and sets the wait handle; the owner then calls Abarbeiten, which takes
 * entries out one by one and runs them without the lock. Timers wait in a plan sorted by due time
 * and enter the same rings once due. Erzeuge ties the dispatcher to its thread through a registry,
 * a thread-local pointer and the synchronization context; Dispose undoes these ties on that same
 * thread.
 */
#include "ui/core/Dispatcher.h"

#include "basis/aufgaben/SynchronizationContext.h"
#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/Eigenuhr.h"
#include "ui/core/SignalArgs.h"

#include <unordered_map>

namespace Tervan::UI {

constinit Ereignis<Dispatcher&> Dispatcher::DispatcherBeendet;

/// Brings what is awaited back to the owner thread. Never fails: what the dispatcher no longer takes is
/// dropped.
struct Dispatcher::Kontext final : SynchronizationContext {
    explicit Kontext(Dispatcher* dispatcher) : dispatcher_(dispatcher) {}

    void Post(Einmalruf arbeit) override {
        if (!arbeit)
            throw ArgumentNullException(u"d");
        // An ended dispatcher is passed over in silence; only a full queue is worth a report.
        if (dispatcher_->Stelle(DispatcherPrioritaet::Normal, arbeit) != Ergebnis::Voll)
            return;
        {
            std::lock_guard wache(dispatcher_->schloss_);
            // One report for each time the queue fills up: the flag stays set until Nimm takes an
            // entry out. The lock is released before Melde, so that the report runs without it.
            if (std::exchange(dispatcher_->vollGemeldet_, true))
                return;
        }
        Anwendung::Melde(std::make_exception_ptr(InvalidOperationException(Verbinde(
            u"Mehr als ", MaxEintraege, u" Arbeiten eingereiht; weitere Lieferungen werden verworfen."))));
    }
    void Send(Einmalruf arbeit) override { dispatcher_->Invoke(std::move(arbeit)); }

    // Keeps the dispatcher alive as long as someone holds the context, for example an awaiting
    // coroutine that goes on late.
    const Ref<Dispatcher> dispatcher_;
};

namespace {

/// The dispatchers by their threads, for objects that must die at home.
struct Verzeichnis {
    std::mutex schloss;
    std::unordered_map<int32_t, Ref<Dispatcher>> dispatcher;

    // Returns a counted reference, so the dispatcher outlives the lock even if its owner removes
    // it from the registry right afterwards.
    Ref<Dispatcher> Finde(int32_t faden) {
        std::lock_guard wache(schloss);
        auto ort = dispatcher.find(faden);
        return ort == dispatcher.end() ? nullptr : ort->second;
    }
};
Verzeichnis& AlleDispatcher() {
    // Deliberately left undestroyed, so that objects released while the program's statics are torn
    // down still find a usable mutex and map.
    static auto& verzeichnis = *new Verzeichnis;
    return verzeichnis;
}

constinit thread_local Dispatcher* aktueller = nullptr;

/// Work for which another thread waits.
struct Auftrag {
    Einmalruf Arbeit;
    Warteereignis Fertig{Warteereignis::Bleibend};
    std::exception_ptr Fehler;
};

/// The queued half of it. Dropped without having run, it wakes the waiting thread with an error.
class Ausfuehrung {
public:
    explicit Ausfuehrung(std::shared_ptr<Auftrag> auftrag) : auftrag_(std::move(auftrag)) {}
    // Moving empties the source's pointer, so the destructor of a moved-from half does not report
    // an error for work that is still queued.
    Ausfuehrung(Ausfuehrung&&) = default;
    ~Ausfuehrung() {
        if (auftrag_)
            Beende(std::make_exception_ptr(ObjectDisposedException(
                u"Dispatcher", u"Der Dispatcher wurde beendet, bevor die Arbeit lief.")));
    }
    // An error is not thrown into the owner's loop but kept for the thread that waits in Invoke.
    void operator()() {
        std::exception_ptr fehler;
        try {
            auftrag_->Arbeit();
        } catch (...) {
            fehler = std::current_exception();
        }
        Beende(fehler);
    }

private:
    void Beende(std::exception_ptr fehler) {
        // Taking the pointer out marks the work as ended, so the destructor does not end it again.
        // The local copy also keeps the event alive while it is being set, since the waiting
        // thread may leave Invoke at once. The error must be stored before the event is set, as
        // the waiter reads it without a lock.
        auto auftrag = std::move(auftrag_);
        auftrag->Fehler = std::move(fehler);
        auftrag->Fertig.Setze();
    }
    std::shared_ptr<Auftrag> auftrag_;
};

/// An object on its way to the thread where it must die. Wherever it ends, the object is let go there.
class Heimweg {
public:
    explicit Heimweg(Objekt* objekt) : objekt_(objekt) {}
    Heimweg(Heimweg&& h) noexcept : objekt_(std::exchange(h.objekt_, nullptr)) {}
    ~Heimweg() {
        if (objekt_)
            Lebensbereich::Uebernimm(objekt_);
    }
    // Empty on purpose: whether the entry runs or is dropped, the destructor hands the object
    // over.
    void operator()() {}

private:
    Objekt* objekt_;
};

} // namespace

// Life ----------------------------------------------------------------------------------

Ref<Dispatcher> Dispatcher::Erzeuge() {
    if (aktueller)
        throw InvalidOperationException(u"Dieser Thread hat schon einen Dispatcher.");
    Ref<Dispatcher> dispatcher = Neu<Dispatcher>();
    dispatcher->vorherigerKontext_ = SynchronizationContext::Aktuell();
    SynchronizationContext::SetzeAktuell(std::make_shared<Kontext>(dispatcher.get()));
    // The callback holds a weak reference, because the dispatcher owns the clock and a strong one
    // would keep both alive for good. It runs no timer itself but wakes the owner, whose next
    // Abarbeiten finds what is due.
    dispatcher->uhr_ = std::make_unique<Zeitgeber>([d = Schwach<Dispatcher>(dispatcher)] {
        if (auto dispatcher = d.Hole())
            dispatcher->wartegriff_.Setze();
    });
    {
        std::lock_guard wache(AlleDispatcher().schloss);
        AlleDispatcher().dispatcher[dispatcher->besitzer_] = dispatcher;
    }
    BringeHeim();
    // A plain pointer is enough: the registry holds a reference until Dispose, which clears this
    // pointer as well.
    aktueller = dispatcher.get();
    return dispatcher;
}

Dispatcher* Dispatcher::Aktuell() { return aktueller; }

void Dispatcher::BringeHeim() {
    Lebensbereich::SetzeHeimbringer([](int32_t faden, Objekt* objekt) noexcept {
        Ref<Dispatcher> dispatcher = AlleDispatcher().Finde(faden);
        // False tells the caller that no dispatcher is registered for that thread, so the object
        // has not been taken over.
        if (!dispatcher)
            return false;
        Einmalruf weg = Heimweg(objekt);
        dispatcher->Stelle(DispatcherPrioritaet::Hintergrund, weg);
        return true;
    });
}

void Dispatcher::PruefeZugriff() const {
    if (FadenId() != besitzer_)
        throw InvalidOperationException(Verbinde(u"Der Dispatcher gehört Thread ", besitzer_, u"; Thread ",
                                                 FadenId(), u" darf ihn nicht abarbeiten."));
}

void Dispatcher::Dispose() {
    PruefeZugriff();
    // The registry and the thread's context may hold the last references, and both are given up
    // below; this one keeps the object alive up to the final event.
    Ref<Dispatcher> halt(this);
    std::array<Ring, 5> reste;
    std::set<Faelligkeit> plan;
    {
        std::lock_guard wache(schloss_);
        if (std::exchange(beendet_, true))
            return;
        // The swap empties the queue and the plan in one step with beendet_, so nothing can slip
        // in afterwards: Stelle refuses, and timers check the flag under the same lock.
        std::swap(reste, ringe_);
        std::swap(plan, plan_);
        anzahl_ = 0;
        laufende_ = 0;
        uhr_ = nullptr;
        wartegriff_.Setze();
    }
    // Dropped outside the lock, lowest priority first: the ends of coroutines and objects run here.
    for (Ring& ring : reste)
        for (Einmalruf arbeit; ring.Nimm(arbeit);)
            arbeit = {};
    plan.clear();

    // Puts the earlier context back only if ours is still the current one; a context that someone
    // set later stays.
    if (auto* kontext = dynamic_cast<Kontext*>(SynchronizationContext::Aktuell().get());
        kontext && kontext->dispatcher_ == this)
        SynchronizationContext::SetzeAktuell(std::move(vorherigerKontext_));
    if (aktueller == this)
        aktueller = nullptr;
    {
        std::lock_guard wache(AlleDispatcher().schloss);
        AlleDispatcher().dispatcher.erase(besitzer_);
    }
    DispatcherBeendet(*this);
}

// The queue -------------------------------------------------------------------------------

void Dispatcher::Ring::Stelle(Einmalruf arbeit) {
    // The ring is full, so the index wraps at anzahl_, which equals the capacity here. Copying
    // starts at the oldest entry: with 16 entries and erster_ = 5, slots 5 to 15 come first and
    // then 0 to 4, which keeps the order.
    if (anzahl_ == eintraege_.size()) {
        std::vector<Einmalruf> groesser(eintraege_.size() * 2);
        for (size_t i = 0; i < anzahl_; i++)
            groesser[i] = std::move(eintraege_[(erster_ + i) % anzahl_]);
        eintraege_ = std::move(groesser);
        erster_ = 0;
    }
    eintraege_[(erster_ + anzahl_++) % eintraege_.size()] = std::move(arbeit);
}

bool Dispatcher::Ring::Nimm(Einmalruf& arbeit) {
    if (anzahl_ == 0)
        return false;
    arbeit = std::move(eintraege_[erster_]);
    erster_ = (erster_ + 1) % eintraege_.size();
    anzahl_--;
    return true;
}

// Work is moved from only when it is queued. On the other two results the caller still holds it
// and drops it after the lock is released.
Dispatcher::Ergebnis Dispatcher::Stelle(DispatcherPrioritaet prioritaet, Einmalruf& arbeit) {
    std::lock_guard wache(schloss_);
    if (beendet_)
        return Ergebnis::Beendet;
    if (anzahl_ >= MaxEintraege)
        return Ergebnis::Voll;
    ringe_[size_t(prioritaet)].Stelle(std::move(arbeit));
    // The owner is awake while it posts, and finds what lies behind other entries by itself.
    if (anzahl_++ == 0 || FadenId() != besitzer_)
        wartegriff_.Setze();
    return Ergebnis::Eingereiht;
}

void PruefePrioritaet(DispatcherPrioritaet prioritaet) {
    // Eingabe is the highest value and also the last index of ringe_, so a larger one would reach
    // past the array.
    if (prioritaet > DispatcherPrioritaet::Eingabe)
        throw ArgumentOutOfRangeException(u"prioritaet", u"Unbekannter Vorrang.", WertText(int(prioritaet)));
}

void Dispatcher::Post(DispatcherPrioritaet prioritaet, Einmalruf arbeit) {
    if (!arbeit)
        throw ArgumentNullException(u"arbeit");
    PruefePrioritaet(prioritaet);
    switch (Stelle(prioritaet, arbeit)) {
    case Ergebnis::Eingereiht:
        return;
    case Ergebnis::Beendet:
        throw ObjectDisposedException(u"Dispatcher", u"Der Dispatcher ist beendet.");
    case Ergebnis::Voll:
        throw InvalidOperationException(Verbinde(u"Mehr als ", MaxEintraege, u" Arbeiten eingereiht."));
    }
}

void Dispatcher::Invoke(Einmalruf arbeit, DispatcherPrioritaet prioritaet) {
    if (!arbeit)
        throw ArgumentNullException(u"arbeit");
    // The owner must not queue and wait, as it would wait for itself. The priority plays no part
    // here, and an error goes straight to the caller.
    if (FadenId() == besitzer_)
        return arbeit();
    auto auftrag = std::make_shared<Auftrag>();
    auftrag->Arbeit = std::move(arbeit);
    // If Post throws, Invoke is left before the wait. Once queued, the work ends the wait in
    // either case: by running or by being dropped in Dispose.
    Post(prioritaet, Ausfuehrung(auftrag));
    auftrag->Fertig.Warte();
    if (auftrag->Fehler)
        std::rethrow_exception(auftrag->Fehler);
}

bool Dispatcher::Nimm(DispatcherPrioritaet minimum, Einmalruf& arbeit) {
    std::lock_guard wache(schloss_);
    // The index is signed because it has to fall below 0 to end the loop when the minimum is
    // Hintergrund.
    for (int i = int(DispatcherPrioritaet::Eingabe); i >= int(minimum); i--)
        if (ringe_[i].Nimm(arbeit)) {
            anzahl_--;
            vollGemeldet_ = false;
            return true;
        }
    return false;
}

int Dispatcher::Abarbeiten(DispatcherPrioritaet minimum) {
    PruefeZugriff();
    Ref<Dispatcher> halt(this);
    int hoechstens;
    {
        std::lock_guard wache(schloss_);
        ReiheFaelligeEin();
        // Counts entries of all priorities, also those below the minimum, so it is an upper limit;
        // Nimm ends the loop earlier when nothing suitable is left. Timers that fall due during
        // the run wait for the next call.
        hoechstens = anzahl_;
    }
    int gelaufen = 0;
    for (Einmalruf arbeit; gelaufen < hoechstens && Nimm(minimum, arbeit); gelaufen++) {
        SignalArgs::Bereich bereich;
        try {
            arbeit();
        } catch (...) {
            // An error that is not accepted here leaves the loop; the entries behind it stay
            // queued for a later call.
            if (!SignalArgs::MeldeEinmal(std::current_exception()))
                throw;
        }
    }
    return gelaufen;
}

int Dispatcher::Anzahl() const {
    std::lock_guard wache(schloss_);
    return anzahl_;
}

// Timers ------------------------------------------------------------------------------------

void Dispatcher::Plane(DispatcherTimer& timer) {
    int64_t jetzt = JetztMs();
    // The comparison is arranged so that the sum cannot overflow. The latest possible time is Nie
    // - 1, because Nie itself means that nothing is planned.
    timer.faellig_ = timer.millisekunden_ < Nie - 1 - jetzt ? jetzt + timer.millisekunden_ : Nie - 1;
    timer.folge_ = ++folge_;
    timer.stand_ = DispatcherTimer::Stand::Geplant;
    plan_.insert({timer.faellig_, timer.folge_, Ref<DispatcherTimer>(&timer)});
    StelleUhr();
}

void Dispatcher::Streiche(DispatcherTimer& timer) {
    // The order of the plan looks at time and sequence number only, so an empty timer reference
    // finds the entry. A tick already in a ring stays there, and Feuere ignores it because of the
    // new state. The clock is left as it is; callers plan anew or call StelleUhr.
    if (timer.stand_ == DispatcherTimer::Stand::Geplant)
        plan_.erase({timer.faellig_, timer.folge_, nullptr});
    timer.stand_ = DispatcherTimer::Stand::Ruht;
}

void Dispatcher::StelleUhr() {
    int64_t naechste = plan_.empty() ? Nie : plan_.begin()->Zeit;
    const bool eigene = Eigenuhr::faden_ == besitzer_;
    if (eigene)
        Eigenuhr::naechste_ = naechste;
    // The clock is touched only when the earliest time has changed. With timers due at 100 and
    // 200, planning one for 300 does nothing here.
    if (std::exchange(gestelltAuf_, naechste) == naechste || !uhr_)
        return;
    // Such a thread reads the time from naechste_ instead of using uhr_. A change from another
    // thread must wake it, or it would go on waiting for the old time.
    if (eigene)
        return FadenId() == besitzer_ ? void() : wartegriff_.Setze();
    if (naechste == Nie)
        uhr_->Halte();
    else
        uhr_->Stelle(std::max<int64_t>(0, naechste - JetztMs()));
}

void Dispatcher::ReiheFaelligeEin() {
    if (plan_.empty())
        return;
    const int64_t jetzt = JetztMs();
    // When the queue is full, due timers stay in the plan and are tried again later, so no tick is
    // lost.
    while (!plan_.empty() && plan_.begin()->Zeit <= jetzt && anzahl_ < MaxEintraege) {
        Ref<DispatcherTimer> timer = std::move(plan_.extract(plan_.begin()).value().Timer);
        timer->stand_ = DispatcherTimer::Stand::Eingereiht;
        // The ring is chosen first, because the next line moves the timer into the entry and
        // leaves the variable empty.
        Ring& ring = ringe_[size_t(timer->prioritaet_)];
        ring.Stelle([timer = std::move(timer)] { timer->Feuere(); });
        anzahl_++;
    }
    gestelltAuf_ = Nie; // the clock may have rung; set it again
    StelleUhr();
}

} // namespace Tervan::UI
