#pragma once

#include "basis/zahlen/TimeSpan.h"
#include "ui/core/Dispatcher.h"

namespace Tervan::UI {

/// Refuses what is none.
void PruefePrioritaet(DispatcherPrioritaet prioritaet);

/// Raises Tick again and again on the thread of its dispatcher. Any thread may
/// start and stop it. A running timer is kept alive.
class DispatcherTimer final : public Objekt {
    TERVAN_KLASSE(DispatcherTimer, Objekt, u"Tervan.UI")
    TERVAN_STANDARDEREIGNIS(Tick)

public:
    explicit DispatcherTimer(DispatcherPrioritaet prioritaet = DispatcherPrioritaet::Normal);
    DispatcherTimer(Ref<Dispatcher> dispatcher, DispatcherPrioritaet prioritaet);

    TimeSpan Interval() const;
    /// From 0 to 2,147,483,647 milliseconds; begins anew if the timer runs.
    void SetInterval(TimeSpan interval);

    /// The first tick comes one interval from now. Does nothing if the timer runs already.
    void Start();
    void Stop();
    bool IsEnabled() const;

    Ereignis<DispatcherTimer&> Tick;

private:
    friend class Dispatcher;
    void Feuere();

    enum class Stand : uint8_t { Ruht, Geplant, Eingereiht };

    // All but the first two are guarded by the dispatcher's lock.
    const Ref<Dispatcher> dispatcher_;
    const DispatcherPrioritaet prioritaet_;
    Stand stand_ = Stand::Ruht;
    bool laeuft_ = false;
    TimeSpan interval_{};
    int64_t millisekunden_ = 0;
    int64_t faellig_ = 0; // with folge_ its place in the plan
    int64_t folge_ = 0;
};

} // namespace Tervan::UI
