#pragma once

#include "ui/controls/terminal/TerminalPuffer.h"

namespace Tervan::UI::Controls {

/// Carries the state of an emulator into the buffer that a view shows.
class TerminalSpiegel {
public:
    TerminalSpiegel(Global::Terminal::Emulator& emulator, Ref<TerminalPuffer> puffer);

    void Schreibe(std::u16string_view text);
    /// Cheap when nothing has been written since the last time.
    void Uebertrage();

private:
    Global::Terminal::Emulator& emulator_;
    const Ref<TerminalPuffer> puffer_;
    int64_t stand_ = -1;
};

} // namespace Tervan::UI::Controls
