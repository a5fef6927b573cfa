#pragma once

namespace Tervan::UI {

/// What became of the handlers of one event.
struct Handlerbilanz {
    int Gelungene = 0, Gescheiterte = 0;

    /// Of the event that was raised last on this thread.
    static const Handlerbilanz& Letzte();
};

} // namespace Tervan::UI
