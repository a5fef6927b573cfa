#pragma once

#include "basis/aufgaben/Faden.h"
#include "basis/aufgaben/Warteereignis.h"
#include "basis/objekte/Einmalruf.h"
#include "basis/objekte/Ereignis.h"
#include "basis/zahlen/Uhr.h"
#include "ui/core/DispatcherPrioritaet.h"

#include <mutex>
#include <set>

namespace Tervan {
class SynchronizationContext;
}

namespace Tervan::UI {

class DispatcherTimer;

/// The work queue of a thread that owns framework objects. Any thread may post;
/// only the owner runs what was posted, in its host's loop. What is awaited on the
/// owner thread goes on there through the dispatcher, too.
class Dispatcher final : public Objekt {
    TERVAN_KLASSE(Dispatcher, Objekt, u"Tervan.UI")

public:
    /// Makes the dispatcher of the calling thread, which has none yet.
    static Ref<Dispatcher> Erzeuge();
    /// That of the calling thread, or null.
    static Dispatcher* Aktuell();

    /// Queues work, from any thread. Fails when the dispatcher has ended or its queue is full. Work that will
    /// never run is dropped on the owner thread.
    void Post(DispatcherPrioritaet prioritaet, Einmalruf arbeit);
    /// Runs work on the owner thread and waits for its end; its error goes to the caller. On the owner thread
    /// it runs at once.
    void Invoke(Einmalruf arbeit, DispatcherPrioritaet prioritaet = DispatcherPrioritaet::Normal);

    // For the host's loop, on the owner thread ------------------------------------------

    /// Runs what is queued at `minimum` or above, highest priority first, but not more entries than there
    /// were at the beginning: work that posts itself again cannot hold up input and painting. Answers how
    /// many ran.
    int Abarbeiten(DispatcherPrioritaet minimum = DispatcherPrioritaet::Hintergrund);
    int Anzahl() const;
    /// Set when there is something to do; the host waits for it together with its own sources.
    Warteereignis& Wartegriff() { return wartegriff_; }

    /// Ends the dispatcher: drops what is queued, stops all timers. Who waits in Invoke gets an error.
    void Dispose();
    /// Raised with every dispatcher that has ended.
    static constinit Ereignis<Dispatcher&> DispatcherBeendet;

    static constexpr int MaxEintraege = 1'048'576;
    static constexpr int MaxZeitgeber = 100'000;

private:
    friend class DispatcherTimer;
    struct Kontext;

    /// A queue in an array that is used in a circle; it grows and never shrinks.
    class Ring {
    public:
        void Stelle(Einmalruf arbeit);
        bool Nimm(Einmalruf& arbeit);

    private:
        std::vector<Einmalruf> eintraege_ = std::vector<Einmalruf>(16);
        size_t erster_ = 0;
        size_t anzahl_ = 0;
    };

    enum class Ergebnis { Eingereiht, Beendet, Voll };
    Ergebnis Stelle(DispatcherPrioritaet prioritaet, Einmalruf& arbeit);
    bool Nimm(DispatcherPrioritaet minimum, Einmalruf& arbeit);
    void PruefeZugriff() const;
    static void BringeHeim();

    // Timers; all with the lock held.
    struct Faelligkeit {
        int64_t Zeit;
        int64_t Folge; // in the order of planning, for those due at the same time
        Ref<DispatcherTimer> Timer;
        bool operator<(const Faelligkeit& f) const {
            return std::tie(Zeit, Folge) < std::tie(f.Zeit, f.Folge);
        }
    };
    void Plane(DispatcherTimer& timer);
    void Streiche(DispatcherTimer& timer);
    void StelleUhr();
    void ReiheFaelligeEin();

    const int32_t besitzer_ = FadenId();
    Warteereignis wartegriff_{Warteereignis::SelbstLoeschend};
    std::shared_ptr<SynchronizationContext> vorherigerKontext_;

    mutable std::mutex schloss_;
    std::array<Ring, 5> ringe_;
    int anzahl_ = 0;
    bool beendet_ = false;
    bool vollGemeldet_ = false;

    std::set<Faelligkeit> plan_;
    int laufende_ = 0;
    int64_t folge_ = 0;
    int64_t gestelltAuf_ = Nie;
    static constexpr int64_t Nie = std::numeric_limits<int64_t>::max();
    std::unique_ptr<Zeitgeber> uhr_;
};

} // namespace Tervan::UI
