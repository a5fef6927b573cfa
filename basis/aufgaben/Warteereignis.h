#pragma once

#include "basis/prozesse/Deskriptor.h"
#include "basis/zahlen/Uhr.h"

#include <atomic>
#include <span>

namespace Tervan {

/// Something that threads wait for until another one sets it. Its descriptor can be waited for together with
/// those of pipes, sockets and the display.
class Warteereignis {
public:
    enum Art : bool {
        SelbstLoeschend, ///< lets one waiting thread pass, then it is unset
        Bleibend,        ///< stays set until Loesche()
    };
    explicit Warteereignis(Art art);
    Warteereignis(const Warteereignis&) = delete;
    Warteereignis& operator=(const Warteereignis&) = delete;

    void Setze() noexcept;
    /// False when the event was not set.
    bool Loesche() noexcept;
    /// False when the time is over.
    bool Warte(int64_t hoechstens = Endlos);

    /// Readable while the event is set. Whoever saw that calls Warte(0) to pass; that alone unsets a
    /// SelbstLoeschend one.
    int Deskriptor() const { return deskriptor_.Nummer(); }

private:
    const Art art_;
    const Tervan::Deskriptor deskriptor_;
    std::atomic<uint32_t> setzungen_ = 0;
};

/// Waits until one of the descriptors is readable, closed or broken. Its position, or -1 when the time is
/// over.
int WarteAufEinen(std::span<const int> deskriptoren, int64_t hoechstens = Endlos);

} // namespace Tervan
