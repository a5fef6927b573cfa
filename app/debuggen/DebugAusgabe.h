#pragma once

#include "app/kern/Drossel.h"
#include "app/kern/IStudioOberflaeche.h"

namespace Tervan::Studio {

/// What debuggers and their programs write, on its way to the output window. It comes in pieces that may end
/// anywhere in a line, and may have no end: 10,000 lines a minute pass. Any thread may write.
class DebugAusgabe {
public:
    static constexpr std::u16string_view Kanal = u"Debuggen";

    DebugAusgabe(std::shared_ptr<IStudioOberflaeche> oberflaeche, std::function<int64_t()> uhr)
        : oberflaeche_(std::move(oberflaeche)), drossel_(std::move(uhr)) {}

    /// Only who began a line goes on with it.
    void Schreibe(const void* wer, std::u16string_view text);

private:
    const std::shared_ptr<IStudioOberflaeche> oberflaeche_;
    Drossel drossel_;

    std::mutex sperre_;             // guards what follows
    const void* letzter_ = nullptr; // who wrote
    size_t offene_ = 0;             // length of the line that has no end yet
    bool durch_ = true;             // the current line
};

} // namespace Tervan::Studio
