#pragma once

#include "ui/hosts/IHostWindow.h"
#include "ui/hosts/SystemDarstellung.h"

#include <functional>

namespace Tervan::UI::Hosts {

/// What runs the application: in windows, or without a screen.
class ITervanHost {
public:
    virtual ~ITervanHost() = default;

    /// Runs the start, which opens the first window, and returns when the application is over.
    virtual void Starte(const std::function<void()>& anwendungsStart) = 0;
    /// Makes a window; it isn't shown yet.
    virtual Ref<IHostWindow> ErzeugeFenster(const FensterOptionen& optionen) = 0;
    /// As it is now.
    virtual Hosts::SystemDarstellung SystemDarstellung() const = 0;
};

} // namespace Tervan::UI::Hosts
