#include "basis/aufgaben/Warteereignis.h"

#include "basis/fehler/Systemfehler.h"

#include <algorithm>
#include <cerrno>
#include <limits>
#include <vector>

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace Tervan {

namespace {

/// Counts a time-out down.
class Frist {
public:
    explicit Frist(int64_t dauer) : ende_(dauer < 0 ? Endlos : JetztMs() + dauer) {}
    int64_t Rest() const { return ende_ == Endlos ? Endlos : std::max<int64_t>(ende_ - JetztMs(), 0); }

private:
    int64_t ende_;
};

} // namespace

Warteereignis::Warteereignis(Art art) : art_(art), deskriptor_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    if (!deskriptor_)
        WirfSystemfehler(errno);
}

void Warteereignis::Setze() noexcept {
    int deskriptor = Deskriptor();
    setzungen_.fetch_add(1, std::memory_order_release);
    // Whoever is woken may destroy the event before this call returns. That is sound, but the thread
    // sanitizer would take it for a race if it knew the call.
    uint64_t eins = 1;
    syscall(SYS_write, deskriptor, &eins, sizeof eins);
}

bool Warteereignis::Loesche() noexcept {
    eventfd_t zahl;
    return eventfd_read(Deskriptor(), &zahl) == 0;
}

bool Warteereignis::Warte(int64_t hoechstens) {
    int deskriptor = Deskriptor();
    Frist frist(hoechstens);
    // An event that was seen set may be unset by a faster thread: the reset alone lets one pass.
    bool gesetzt = art_ == SelbstLoeschend && Loesche();
    while (!gesetzt) {
        if (WarteAufEinen({&deskriptor, 1}, frist.Rest()) < 0)
            return false;
        gesetzt = art_ == Bleibend || Loesche();
    }
    // The kernel passed on the signal; this passes on what was written before it.
    setzungen_.load(std::memory_order_acquire);
    return true;
}

int WarteAufEinen(std::span<const int> deskriptoren, int64_t hoechstens) {
    std::vector<pollfd> fragen;
    for (int deskriptor : deskriptoren)
        fragen.push_back({deskriptor, POLLIN, 0});
    Frist frist(hoechstens);
    int bereit;
    do {
        auto rest = std::min<int64_t>(frist.Rest(), std::numeric_limits<int>::max());
        bereit = poll(fragen.data(), fragen.size(), static_cast<int>(rest));
        if (bereit < 0 && errno != EINTR)
            WirfSystemfehler(errno);
    } while (bereit <= 0 && frist.Rest() != 0);
    auto erste = std::find_if(fragen.begin(), fragen.end(), [](const pollfd& f) { return f.revents != 0; });
    return bereit > 0 ? static_cast<int>(erste - fragen.begin()) : -1;
}

} // namespace Tervan
