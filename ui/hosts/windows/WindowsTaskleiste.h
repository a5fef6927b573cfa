#pragma once

#include "plattform/win32/Win32.h"
#include "ui/core/dienste/TrayIcon.h"

#include <unordered_map>

namespace Tervan::UI::Hosts::Windows {

/// Shows the icons of the program beside the system's clock, 64 at most. A window
/// that is never shown hears what the user does with them.
class WindowsTaskleiste final : public Dienste::ITaskleistendienst {
public:
    WindowsTaskleiste() = default;
    WindowsTaskleiste(const WindowsTaskleiste&) = delete;
    ~WindowsTaskleiste();

    void Zeige(Dienste::TrayIcon& symbol) override;
    void Entferne(Dienste::TrayIcon& symbol) override;

private:
    bool OeffneFenster();
    static intptr_t Fensterprozedur(Win32::HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam);
    void Waehle(uint32_t id);

    std::unordered_map<Ref<Dienste::TrayIcon>, uint32_t> nummern_;
    uint32_t naechste_ = 1; // numbers are never used again
    Win32::HWND fenster_ = nullptr;
};

} // namespace Tervan::UI::Hosts::Windows
