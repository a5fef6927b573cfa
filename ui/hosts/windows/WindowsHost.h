#pragma once

#include "basis/fehler/Ausnahme.h"
#include "ui/core/Eigenuhr.h"
#include "ui/hosts/IHostWindow.h"
#include "ui/hosts/SystemDarstellung.h"

namespace Tervan::UI {
class Dispatcher;
}

namespace Tervan::UI::Hosts::Windows {

/// A call of the platform failed in a way that nobody can go on from.
class Win32Exception : public Ausnahme {
public:
    explicit Win32Exception(uint32_t fehler);
    uint32_t Fehler() const { return fehler_; }
    const char* Typname() const noexcept override { return "Win32Exception"; }

private:
    uint32_t fehler_;
};

/// Runs the application in real windows: the work of the dispatcher and the
/// messages of the system take turns until the last window is closed. Sleeps while
/// there is neither.
class WindowsHost final : public ITervanHost {
    TERVAN_KLASSE(WindowsHost, ITervanHost, u"Tervan.UI.Hosts.Windows")

public:
    void Starte(const std::function<void()>& anwendungsStart) override;
    Ref<IHostWindow> ErzeugeFenster(const FensterOptionen& optionen) override;
    Hosts::SystemDarstellung SystemDarstellung() const override;

private:
    /// One pass: queued work, then all messages up to a paint. False ends the loop.
    bool EineRunde(Dispatcher& dispatcher, const Eigenuhr& uhr);
    void BeiAenderung(const FensterAenderung& aenderung);
    void PruefeSystemDarstellung();

    int32_t fenster_ = 0; // that are open
    std::optional<Hosts::SystemDarstellung> darstellung_;
};

} // namespace Tervan::UI::Hosts::Windows
