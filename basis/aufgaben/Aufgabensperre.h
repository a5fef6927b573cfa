#pragma once

#include "basis/aufgaben/Aufgabe.h"

#include <deque>
#include <mutex>

namespace Tervan {

/// A lock that functions await, so that no thread waits for it:
///
///     auto halt = co_await sperre.Nimm();
///
/// Whoever asks first gets it first, and has it until the last copy of `halt` is gone. With more than one
/// place, so many have it at once.
class Aufgabensperre {
public:
    using Halt = std::shared_ptr<const void>;

    explicit Aufgabensperre(int plaetze = 1) { stand_->frei = plaetze; }
    Aufgabe<Halt> Nimm() { return Stand::Nimm(stand_); }

private:
    struct Stand {
        static Aufgabe<Halt> Nimm(const std::shared_ptr<Stand>& ich) {
            Aufgabenquelle<Halt> quelle;
            std::lock_guard halt(ich->sperre);
            if (ich->frei == 0) {
                ich->wartende.push_back(quelle);
            } else {
                ich->frei--;
                quelle.Setze(NeuerHalt(ich));
            }
            return quelle.HoleAufgabe();
        }
        static Halt NeuerHalt(const std::shared_ptr<Stand>& ich) {
            return Halt(ich.get(), [ich](const void*) { Gib(ich); });
        }
        static void Gib(const std::shared_ptr<Stand>& ich) {
            std::unique_lock halt(ich->sperre);
            if (ich->wartende.empty()) {
                ich->frei++;
                return;
            }
            auto naechster = std::move(ich->wartende.front());
            ich->wartende.pop_front();
            halt.unlock();
            naechster.Setze(NeuerHalt(ich));
        }

        std::mutex sperre;
        int frei = 0;
        std::deque<Aufgabenquelle<Halt>> wartende;
    };
    std::shared_ptr<Stand> stand_ = std::make_shared<Stand>();
};

} // namespace Tervan
