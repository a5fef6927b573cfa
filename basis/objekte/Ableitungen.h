#pragma once

#include <atomic>
#include <memory>
#include <utility>

namespace Tervan {

/// Things that others derive from an object which never changes, kept with it: tables,
/// indexes. Each kind is made by the first who asks for it, shared by all threads, and
/// gone with the object.
class Ableitungen {
public:
    Ableitungen() = default;
    Ableitungen(const Ableitungen&) = delete;
    Ableitungen& operator=(const Ableitungen&) = delete;
    ~Ableitungen() {
        for (const Eintrag* eintrag = erster_.load(); eintrag;)
            delete std::exchange(eintrag, eintrag->Naechster);
    }

    /// T(quelle) may run on two threads at once; one of the two results is kept.
    template <typename T, typename Quelle>
    const T& Hole(const Quelle& quelle) const {
        static char art;
        const void* fund = Finde(&art, erster_.load(std::memory_order_acquire));
        if (!fund)
            fund = Behalte(&art, std::make_shared<const T>(quelle));
        return *static_cast<const T*>(fund);
    }

private:
    struct Eintrag {
        const void* Art;
        std::shared_ptr<const void> Wert;
        const Eintrag* Naechster;
    };

    static const void* Finde(const void* art, const Eintrag* ab) {
        while (ab && ab->Art != art)
            ab = ab->Naechster;
        return ab ? ab->Wert.get() : nullptr;
    }
    const void* Behalte(const void* art, std::shared_ptr<const void> wert) const {
        auto neu = std::make_unique<Eintrag>(Eintrag{art, std::move(wert), erster_.load()});
        do {
            // Another thread may have been quicker.
            if (const void* fund = Finde(art, neu->Naechster))
                return fund;
        } while (!erster_.compare_exchange_weak(neu->Naechster, neu.get()));
        return neu.release()->Wert.get();
    }

    mutable std::atomic<const Eintrag*> erster_ = nullptr;
};

} // namespace Tervan
