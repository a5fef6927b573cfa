/*
 * Writes to an emulator and copies its state into a buffer, skipping the copy while the emulator's
 * change number stays the same.
 */
#include "ui/controls/terminal/TerminalSpiegel.h"

namespace Tervan::UI::Controls {

TerminalSpiegel::TerminalSpiegel(Global::Terminal::Emulator& emulator, Ref<TerminalPuffer> puffer)
    : emulator_(emulator), puffer_(std::move(puffer)) {
    Uebertrage();
}

void TerminalSpiegel::Schreibe(std::u16string_view text) {
    emulator_.Schreibe(text);
    Uebertrage();
}

void TerminalSpiegel::Uebertrage() {
    std::lock_guard halter(emulator_.Sperre());
    if (const auto stand = emulator_.Stand(); std::exchange(stand_, stand) == stand)
        return;
    // Taken after the emulator's lock and released before it: handlers of the change run with that
    // one still held.
    TerminalPuffer::Zugriff zugriff(*puffer_);
    puffer_->GleicheAn(emulator_);
}

} // namespace Tervan::UI::Controls
