/*
 * Moves bytes through a non-blocking descriptor for several threads at once; one mutex guards the
 * flags, the count of readers and the backlog. While nothing waits, Schreibe sends directly; what
 * the descriptor refuses is queued, and a single background thread in Spuele empties the queue.
 * Schliesse merely sets a flag, starts a deadline and wakes whoever waits. The descriptor is given
 * up by whoever leaves last: a reader, the sending thread or the closer.
 */
#include "basis/prozesse/Strom.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Systemfehler.h"

#include <cerrno>
#include <csignal>

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

namespace Tervan {

namespace {

constexpr int64_t Nachfrist = 1000; // for a closed stream, since the other side has taken something

/// Away from the numbers of the standard streams, in case the process was started without them.
Deskriptor Hoch(Deskriptor d) {
    if (d.Nummer() > STDERR_FILENO)
        return d;
    // The lowest free number from 3 upwards. A plain duplicate would lose the close-on-exec flag.
    return Deskriptor(fcntl(d.Nummer(), F_DUPFD_CLOEXEC, STDERR_FILENO + 1));
}

} // namespace

std::pair<Deskriptor, Deskriptor> NeuesRohr() {
    int enden[2];
    // The flag is set as the pipe is made, so a child forked by another thread in between cannot
    // inherit the ends.
    if (pipe2(enden, O_CLOEXEC) < 0)
        WirfSystemfehler(errno);
    Deskriptor lesen(enden[0]), schreiben(enden[1]);
    return {Hoch(std::move(lesen)), Hoch(std::move(schreiben))};
}

Rohr::Rohr() {
    auto [lesen, schreiben] = NeuesRohr();
    Ausgang = Neu<Strom>(std::move(lesen));
    Eingang = Neu<Strom>(std::move(schreiben));
}

Strom::Strom(Deskriptor deskriptor) : deskriptor_(std::move(deskriptor)) {
    // Writing to somebody who has gone is an error like others, not the end of this process.
    static const auto vorher [[maybe_unused]] = std::signal(SIGPIPE, SIG_IGN);
    int marken = fcntl(deskriptor_.Nummer(), F_GETFL);
    if (marken < 0 || fcntl(deskriptor_.Nummer(), F_SETFL, marken | O_NONBLOCK) < 0)
        WirfSystemfehler(errno);
}

size_t Strom::Lies(std::span<uint8_t> ziel) {
    int enden[2];
    {
        std::lock_guard halt(sperre_);
        if (zu_)
            return 0;
        // While counted here, a reader can use the number without the lock: Raeume won't close it,
        // so it cannot come to mean another file.
        lesende_++;
        enden[0] = geschlossen_.Deskriptor();
        enden[1] = deskriptor_.Nummer();
    }
    ssize_t gelesen;
    // Reads first and waits only when nothing is there. The 1 is the place of the stream's own
    // descriptor in `enden`; any other answer ends the loop with `gelesen` negative, which becomes
    // 0.
    do
        gelesen = read(enden[1], ziel.data(), ziel.size());
    while (gelesen < 0 && (errno == EINTR || (errno == EAGAIN && WarteAufEinen(enden) == 1)));
    std::lock_guard halt(sperre_);
    lesende_--;
    Raeume();
    return gelesen > 0 ? static_cast<size_t>(gelesen) : 0;
}

bool Strom::IstBereit(int64_t hoechstens) {
    std::array<int, 2> enden;
    {
        std::lock_guard halt(sperre_);
        if (zu_)
            return true;
        lesende_++;
        enden = {geschlossen_.Deskriptor(), deskriptor_.Nummer()};
    }
    // A close while waiting counts as ready too, since Lies would then answer 0 at once.
    const bool bereit = WarteAufEinen(enden, hoechstens) >= 0;
    std::lock_guard halt(sperre_);
    lesende_--;
    Raeume();
    return bereit;
}

/// How much went out at once.
size_t Strom::Sende(std::span<const uint8_t> daten) {
    size_t gesendet = 0;
    while (gesendet < daten.size()) {
        ssize_t n = write(deskriptor_.Nummer(), daten.data() + gesendet, daten.size() - gesendet);
        if (n >= 0)
            gesendet += static_cast<size_t>(n);
        else if (errno != EINTR) {
            // EAGAIN only means that there is no room now. Callers hold the lock and have seen
            // `kaputt_` false, so this never wipes out an earlier failure.
            kaputt_ = errno != EAGAIN;
            break;
        }
    }
    return gesendet;
}

bool Strom::Schreibe(std::span<const uint8_t> daten) {
    std::lock_guard halt(sperre_);
    if (zu_ || kaputt_)
        return false;
    // With a backlog, new bytes must queue behind it or they would overtake it. Of 100 bytes sent
    // directly, of which 60 go out, the last 40 are kept.
    if (rueckstand_.empty())
        daten = daten.subspan(Sende(daten));
    if (rueckstandslaenge_ + daten.size() > Rueckstandsgrenze)
        kaputt_ = true; // whoever waits for room hears of it from the thread that sends
    if (kaputt_ || daten.empty())
        return !kaputt_;
    rueckstand_.emplace_back(daten.begin(), daten.end());
    rueckstandslaenge_ += daten.size();
    // At most one sending thread runs per stream, and its Ref keeps the stream alive until Spuele
    // returns.
    if (!std::exchange(spuelt_, true))
        StarteFaden("Strom", [ich = Ref(this)] { ich->Spuele(); });
    return true;
}

void Strom::WarteAufPlatz() {
    constexpr size_t Wenig = 1 << 20;
    std::unique_lock halt(sperre_);
    platz_.wait(halt, [&] { return rueckstandslaenge_ <= Wenig || zu_ || kaputt_; });
}

/// Sends what waits, on a thread of its own that ends with the last byte.
void Strom::Spuele() {
    while (true) {
        pollfd frage{-1, POLLOUT, 0};
        {
            std::lock_guard halt(sperre_);
            while (!rueckstand_.empty() && !kaputt_) {
                auto& erster = rueckstand_.front();
                size_t gesendet = Sende(std::span(erster).subspan(gesendet_));
                // Progress moves the deadline, so a closed stream goes on sending to a slow reader
                // and gives up only after a second without any.
                if (gesendet > 0)
                    frist_ = JetztMs() + Nachfrist;
                gesendet_ += gesendet;
                rueckstandslaenge_ -= gesendet;
                // A chunk sent in part stays in front, and `gesendet_` remembers where to go on.
                if (gesendet_ < erster.size())
                    break;
                rueckstand_.pop_front();
                gesendet_ = 0;
            }
            platz_.notify_all();
            if (rueckstand_.empty() || kaputt_ || (zu_ && JetztMs() >= frist_)) {
                rueckstand_.clear();
                // Cleared under the same lock as the check above, so a later Schreibe starts a new
                // thread and no chunk is left lying.
                spuelt_ = false;
                Raeume();
                return;
            }
            frage.fd = deskriptor_.Nummer();
        }
        poll(&frage, 1, 100); // looks up now and then whether the stream was closed
    }
}

void Strom::Schliesse() noexcept {
    std::lock_guard halt(sperre_);
    if (std::exchange(zu_, true))
        return;
    // Without this, `frist_` could lie in the past and the backlog would be dropped at once.
    frist_ = JetztMs() + Nachfrist;
    geschlossen_.Setze();
    platz_.notify_all();
    Raeume();
}

// Called with the lock held, after each change that may make the last of the three conditions
// true.
void Strom::Raeume() {
    if (zu_ && lesende_ == 0 && !spuelt_)
        deskriptor_ = Deskriptor();
}

} // namespace Tervan
