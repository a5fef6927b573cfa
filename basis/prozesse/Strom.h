#pragma once

#include "basis/aufgaben/Warteereignis.h"
#include "basis/objekte/Objekt.h"
#include "basis/prozesse/Deskriptor.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <span>
#include <vector>

namespace Tervan {

/// One end of a pipe or a connection. Any thread may use it, and any thread may close it, also while another
/// one reads. Its owner has to close it: bytes that wait for a slow reader keep it alive.
class Strom final : public Objekt {
public:
    /// Makes the descriptor non-blocking, for all who share it.
    explicit Strom(Deskriptor deskriptor);

    /// Waits until there are bytes and gives their number. 0 means that there will be no more, for whatever
    /// reason.
    size_t Lies(std::span<uint8_t> ziel);
    /// Whether Lies would answer at once, or comes to that within so many milliseconds.
    bool IstBereit(int64_t hoechstens = 0);

    /// Never waits: what the other side doesn't take yet is kept and follows later, in order. False once the
    /// other side is gone, or hasn't read for so long that more than `Rueckstandsgrenze` bytes would wait;
    /// then the stream is closed.
    bool Schreibe(std::span<const uint8_t> daten);
    size_t Rueckstandsgrenze = 64 << 20; ///< set by its owner, before he writes
    /// Waits until little of what was written is still on its way: for those who only hand on what others say
    /// without end.
    void WarteAufPlatz();

    /// Ends reading at once. What was written has one more second to go out.
    void Schliesse() noexcept;

private:
    size_t Sende(std::span<const uint8_t> daten);
    void Spuele();
    void Raeume();

    std::mutex sperre_;
    std::condition_variable platz_;
    Deskriptor deskriptor_; // stays open while somebody reads or flushes
    Warteereignis geschlossen_{Warteereignis::Bleibend};
    bool zu_ = false;
    bool kaputt_ = false;
    bool spuelt_ = false;
    int32_t lesende_ = 0;
    int64_t frist_ = 0; // of the bytes that wait when the stream is closed
    std::deque<std::vector<uint8_t>> rueckstand_;
    size_t rueckstandslaenge_ = 0;
    size_t gesendet_ = 0; // of the first of them
};

/// A pipe within the process.
struct Rohr {
    Rohr();
    Ref<Strom> Ausgang; ///< to read from
    Ref<Strom> Eingang; ///< to write to
};

/// Both ends of a new pipe, first the one to read from. No child inherits them.
std::pair<Deskriptor, Deskriptor> NeuesRohr();

} // namespace Tervan
