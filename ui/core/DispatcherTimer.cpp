/*
 * A repeating timer whose state lives under the lock of its dispatcher. Start, Stop and
 * SetInterval change the flag and the plan together; once due, the dispatcher queues a call of
 * Feuere, which plans the next tick and then raises the event on the owner thread. After the
 * dispatcher has ended, starting and stopping do nothing.
 */
#include "ui/core/DispatcherTimer.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::UI {

namespace {

constexpr int64_t MaxMillisekunden = std::numeric_limits<int32_t>::max();

Dispatcher& AktuellerDispatcher() {
    if (auto* dispatcher = Dispatcher::Aktuell())
        return *dispatcher;
    throw InvalidOperationException(
        u"Kein Dispatcher auf diesem Thread. Erzeuge ihn mit Dispatcher.Erzeuge() oder "
        u"starte die Anwendung über einen Host.");
}

} // namespace

DispatcherTimer::DispatcherTimer(DispatcherPrioritaet prioritaet)
    : DispatcherTimer(&AktuellerDispatcher(), prioritaet) {}

DispatcherTimer::DispatcherTimer(Ref<Dispatcher> dispatcher, DispatcherPrioritaet prioritaet)
    : dispatcher_(std::move(dispatcher)), prioritaet_(prioritaet) {
    // Checks the member, since the parameter is empty after the move.
    if (!dispatcher_)
        throw ArgumentNullException(u"dispatcher");
    PruefePrioritaet(prioritaet);
}

TimeSpan DispatcherTimer::Interval() const {
    std::lock_guard wache(dispatcher_->schloss_);
    return interval_;
}

void DispatcherTimer::SetInterval(TimeSpan interval) {
    // Rounds up, so that a tick does not come early: 0.4 ms becomes 1 ms, and only 0 stays 0.
    const auto millisekunden = std::chrono::ceil<std::chrono::milliseconds>(interval).count();
    if (interval < TimeSpan() || interval > std::chrono::milliseconds(MaxMillisekunden))
        throw ArgumentOutOfRangeException(
            u"value",
            Verbinde(u"Das Intervall muss zwischen 0 und ", MaxMillisekunden, u" Millisekunden liegen."),
            interval.ToString());
    std::lock_guard wache(dispatcher_->schloss_);
    interval_ = interval;
    millisekunden_ = millisekunden;
    // A running timer begins its wait again from now: started at 0 and set to 500 ms at time 80,
    // it ticks at 580.
    if (laeuft_ && !dispatcher_->beendet_) {
        dispatcher_->Streiche(*this);
        dispatcher_->Plane(*this);
    }
}

void DispatcherTimer::Start() {
    std::lock_guard wache(dispatcher_->schloss_);
    if (laeuft_ || dispatcher_->beendet_)
        return;
    // Checked before anything is changed, so a refused timer stays stopped and can be started
    // later.
    if (dispatcher_->laufende_ >= Dispatcher::MaxZeitgeber)
        throw InvalidOperationException(Verbinde(u"Mehr als ", Dispatcher::MaxZeitgeber,
                                                 u" Timer laufen gleichzeitig; ein weiterer startet nicht."));
    laeuft_ = true;
    dispatcher_->laufende_++;
    dispatcher_->Plane(*this);
}

void DispatcherTimer::Stop() {
    // The plan may hold the last reference, and it must not fall under the lock.
    Ref<DispatcherTimer> halt(this);
    std::lock_guard wache(dispatcher_->schloss_);
    // Dispose has already set the count to 0, so counting down after it would make it negative.
    if (!laeuft_ || dispatcher_->beendet_)
        return;
    laeuft_ = false;
    dispatcher_->laufende_--;
    dispatcher_->Streiche(*this);
    dispatcher_->StelleUhr();
}

bool DispatcherTimer::IsEnabled() const {
    std::lock_guard wache(dispatcher_->schloss_);
    return laeuft_ && !dispatcher_->beendet_;
}

// The next tick is planned before the handlers run, so their work does not delay it. A tick whose timer was
// stopped or set anew in the meantime raises nothing.
void DispatcherTimer::Feuere() {
    {
        std::lock_guard wache(dispatcher_->schloss_);
        if (dispatcher_->beendet_ || stand_ != Stand::Eingereiht)
            return;
        // With an interval of 0 the next tick is due at once, yet it waits for the next
        // Abarbeiten, so such a timer cannot hold the loop.
        dispatcher_->Plane(*this);
    }
    // Raised without the lock, because handlers may call Stop or SetInterval, which take the same
    // non-recursive mutex.
    Tick(*this);
}

} // namespace Tervan::UI
