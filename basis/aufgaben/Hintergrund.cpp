#include "basis/aufgaben/Hintergrund.h"

#include <condition_variable>
#include <csignal>
#include <deque>
#include <mutex>
#include <system_error>
#include <thread>

#include <pthread.h>

namespace Tervan {

namespace {

class Pool {
public:
    void Stelle(Einmalruf arbeit) {
        {
            std::lock_guard sperre(sperre_);
            // A thread that was woken but has not taken its work yet still counts as free.
            if (arbeiten_.size() >= frei_ && zahl_ < Hoechstens)
                StarteWeiteren();
            arbeiten_.push_back(std::move(arbeit));
        }
        geweckt_.notify_one();
    }

private:
    static constexpr size_t Hoechstens = 256;

    /// Where the system gives no further thread, those that run do the work; without any it is an error.
    void StarteWeiteren() {
        try {
            StarteFaden("Hintergrund", [this] { Laufe(); });
            zahl_++;
        } catch (const std::system_error&) {
            if (zahl_ == 0)
                throw;
        }
    }

    [[noreturn]] void Laufe() {
        std::unique_lock sperre(sperre_);
        for (;;) {
            frei_++;
            geweckt_.wait(sperre, [this] { return !arbeiten_.empty(); });
            frei_--;
            Einmalruf arbeit = std::move(arbeiten_.front());
            arbeiten_.pop_front();
            sperre.unlock();
            arbeit();
            sperre.lock();
        }
    }

    std::mutex sperre_;
    std::condition_variable geweckt_;
    std::deque<Einmalruf> arbeiten_;
    size_t frei_ = 0;
    size_t zahl_ = 0;
};

} // namespace

void ImHintergrund(Einmalruf arbeit) {
    // Never destroyed: its threads run until the process is gone.
    static Pool& pool = *new Pool;
    pool.Stelle(std::move(arbeit));
}

void StarteFaden(const char* name, Einmalruf lauf) {
    // Signals to the process belong to the main thread.
    sigset_t alle, vorher;
    sigfillset(&alle);
    pthread_sigmask(SIG_SETMASK, &alle, &vorher);
    struct Zurueck {
        sigset_t& vorher;
        ~Zurueck() { pthread_sigmask(SIG_SETMASK, &vorher, nullptr); }
    } zurueck{vorher};
    std::thread([name, lauf = std::move(lauf)]() mutable noexcept {
        pthread_setname_np(pthread_self(), name);
        lauf();
    }).detach();
}

} // namespace Tervan
