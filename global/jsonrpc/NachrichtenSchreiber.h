#pragma once

#include "basis/prozesse/Strom.h"

#include <atomic>
#include <string_view>

namespace Tervan::Global {

/// Writes messages as frames with a Content-Length header. Any thread may write; frames never mix, and a
/// reader that doesn't read holds up nobody.
class NachrichtenSchreiber {
public:
    explicit NachrichtenSchreiber(Ref<Strom> ziel) : ziel_(std::move(ziel)) {}

    void Schreibe(std::string_view inhalt);
    /// Whether the stream is known to be gone; nothing is written any more then.
    bool Getrennt() const { return getrennt_; }

private:
    Ref<Strom> ziel_;
    std::atomic<bool> getrennt_ = false;
};

} // namespace Tervan::Global
