#pragma once

#include "ui/controls/terminal/TerminalPuffer.h"

namespace Tervan::UI::Controls {

/// The whole text of a terminal, as it is read out. Offsets count UTF-16 units. All calls with a buffer need
/// its lock.
class TerminalText {
public:
    /// Reads the text anew when the buffer has changed.
    void Lies(const TerminalPuffer& puffer);
    const std::u16string& Text() const { return text_; }

    struct Zelle {
        int Zeile = 0, Spalte = 0; ///< the line counts from the oldest one
    };
    int32_t OrtVon(const TerminalPuffer& puffer, Zelle zelle) const;
    Zelle ZelleBei(const TerminalPuffer& puffer, int32_t ort) const;

private:
    std::u16string text_;
    std::vector<int32_t> anfaenge_;
    const TerminalPuffer* puffer_ = nullptr;
    int64_t stand_ = -1;
};

} // namespace Tervan::UI::Controls
