#pragma once

#include "plattform/win32/Win32.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/dienste/TrayIcon.h"
#include "ui/hosts/IHostWindow.h"

#include <unordered_map>

namespace Tervan::UI::Hosts::Windows {

/// Shows the icons of the program beside the system's clock, 64 at most. A window
/// that is never shown hears what the user does with them.
class WindowsTaskleiste final : public Dienste::ITaskleistendienst {
public:
    explicit WindowsTaskleiste(ITervanHost& host) : host_(host) {}
    WindowsTaskleiste(const WindowsTaskleiste&) = delete;
    ~WindowsTaskleiste();

    void Zeige(Dienste::TrayIcon& symbol) override;
    void Entferne(Dienste::TrayIcon& symbol) override;

    /// Shows a menu, the upper left corner at a place of the screen, in pixels. Set by the menus, which hosts
    /// need not know.
    static inline void (*OeffneMenue)(ITervanHost& host, Dienste::INativesMenue& menue, Point ort) = nullptr;
    /// The same for the tip beside the pointer; an empty one takes it away.
    static inline void (*ZeigeHinweis)(ITervanHost& host, std::u16string_view text, Point ort) = nullptr;

private:
    bool OeffneFenster();
    static intptr_t Fensterprozedur(Win32::HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam);
    void Rueckmeldung(uintptr_t ort, uint32_t was, uint32_t id);

    ITervanHost& host_; // it has this
    std::unordered_map<Ref<Dienste::TrayIcon>, uint32_t> nummern_;
    uint32_t naechste_ = 1; // numbers are never used again
    Win32::HWND fenster_ = nullptr;
};

} // namespace Tervan::UI::Hosts::Windows
