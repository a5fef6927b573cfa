/*
 * Implements cancellation around one shared state that holds the flag, the registered callbacks
 * and an optional timer. Tokens and sources point to it, and a registration keeps the number under
 * which its callback is stored. Cancelling raises the flag once and then calls the callbacks
 * without holding the lock.
 */
#include "basis/aufgaben/CancellationToken.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Uhr.h"

#include <atomic>
#include <map>
#include <mutex>

namespace Tervan {

class Abbruchstand {
public:
    bool IstAbgebrochen() const { return abgebrochen_.load(std::memory_order_acquire); }

    /// 0 when it is too late: `ruf` stays with the caller.
    uint64_t MeldeAn(Einmalruf& ruf) {
        // The flag is also raised under this lock, so a callback is either stored in time for
        // BrichAb to find it or refused with 0. Numbers start at 1, which keeps 0 free for that.
        std::lock_guard sperre(sperre_);
        if (IstAbgebrochen())
            return 0;
        rufe_.emplace(++nummer_, std::move(ruf));
        return nummer_;
    }

    void MeldeAb(uint64_t nummer) {
        std::unique_lock sperre(sperre_);
        auto ruf = rufe_.extract(nummer);
        sperre.unlock(); // what the callback holds dies outside the lock
    }

    void BrichAb() {
        std::unique_lock sperre(sperre_);
        if (abgebrochen_.exchange(true, std::memory_order_acq_rel))
            return;
        Sammler fehler;
        while (!rufe_.empty()) {
            // Takes out the lowest number, hence the earliest registration, before unlocking.
            // Callbacks may thus register or remove others, and one removed by an earlier callback
            // is not called.
            auto ruf = rufe_.extract(rufe_.begin());
            sperre.unlock();
            fehler.Versuche(ruf.mapped());
            sperre.lock();
        }
        sperre.unlock();
        fehler.Wirf();
    }

    void SetzeFrist(int64_t dauer, std::function<void()> ruf) {
        std::lock_guard sperre(sperre_);
        // Only the first `ruf` is kept; later calls just set the same timer anew.
        if (!frist_)
            frist_ = std::make_unique<Zeitgeber>(std::move(ruf));
        frist_->Stelle(dauer);
    }

private:
    std::atomic<bool> abgebrochen_ = false;
    std::mutex sperre_;
    std::map<uint64_t, Einmalruf> rufe_;
    uint64_t nummer_ = 0;
    std::unique_ptr<Zeitgeber> frist_;
};

CancellationToken::Anmeldung& CancellationToken::Anmeldung::operator=(Anmeldung&& a) noexcept {
    // Gives up the old registration first, as its number would be lost below.
    Dispose();
    stand_ = std::move(a.stand_);
    nummer_ = a.nummer_;
    return *this;
}

void CancellationToken::Anmeldung::Dispose() noexcept {
    if (auto stand = std::exchange(stand_, nullptr))
        stand->MeldeAb(nummer_);
}

bool CancellationToken::IstAbgebrochen() const { return stand_ && stand_->IstAbgebrochen(); }

void CancellationToken::Pruefe() const {
    if (IstAbgebrochen())
        throw OperationCanceledException();
}

CancellationToken::Anmeldung CancellationToken::BeiAbbruch(Einmalruf ruf) const {
    Anmeldung anmeldung;
    if (!stand_)
        return anmeldung;
    anmeldung.nummer_ = stand_->MeldeAn(ruf);
    if (anmeldung.nummer_)
        anmeldung.stand_ = stand_;
    else
        ruf();
    return anmeldung;
}

CancellationTokenSource::CancellationTokenSource() { token_.stand_ = std::make_shared<Abbruchstand>(); }

void CancellationTokenSource::BrichAb() const { token_.stand_->BrichAb(); }

void CancellationTokenSource::BrichAbNach(int64_t dauer) const {
    // The state owns the timer and the timer owns this function, so a shared pointer here would
    // keep the state alive in a circle.
    token_.stand_->SetzeFrist(dauer, [schwach = std::weak_ptr(token_.stand_)] {
        if (auto stand = schwach.lock())
            ImHintergrund([stand] { stand->BrichAb(); });
    });
}

} // namespace Tervan
