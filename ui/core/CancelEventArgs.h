#pragma once

namespace Tervan::UI {

/// Asked before something happens; any handler may prevent it.
struct CancelEventArgs {
    bool Cancel = false;
};

} // namespace Tervan::UI
