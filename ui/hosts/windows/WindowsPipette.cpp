#include "ui/hosts/windows/WindowsPipette.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/hosts/windows/Systemdarstellung.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Win32;

Aufgabe<WindowsPipette::Farbwahl> WindowsPipette::WaehleAsync(CancellationToken abbruch) {
    const Ref ich(this);
    abbruch.Pruefe();
    if (Waehlt() || (hakende_ && hakende_ != this))
        co_return std::nullopt;
    if (!hakende_ && !SetWindowsHookExW([this](uint32_t message, POINT ort) { Maus(message, ort); }))
        throw InvalidOperationException(
            Verbinde(u"Der Maushaken liess sich nicht einhängen (Fehler ", GetLastError(), u")."));
    hakende_ = this;
    const auto wahl = wahl_.emplace();
    const auto anmeldung = abbruch.BeiAbbruch([wahl] { wahl.BrichAb(); });
    std::exception_ptr fehler;
    Farbwahl farbe;
    try {
        farbe = co_await wahl.HoleAufgabe();
    } catch (...) { // cancelled, perhaps on another thread; here it is the window's again
        fehler = std::current_exception();
    }
    LoeseUnbenutzten();
    if (fehler)
        std::rethrow_exception(fehler);
    co_return farbe;
}

void WindowsPipette::Maus(uint32_t message, POINT ort) {
    if (message == ausstehend_) {
        ausstehend_ = 0;
        return LoeseUnbenutzten();
    }
    if (!Waehlt() || (message != WM_LBUTTONDOWN && message != WM_RBUTTONDOWN))
        return;
    const bool links = message == WM_LBUTTONDOWN;
    const uint32_t pixel = links ? GetPixel(ort) : CLR_INVALID;
    ausstehend_ = links ? WM_LBUTTONUP : WM_RBUTTONUP;
    wahl_->Setze(pixel == CLR_INVALID ? Farbwahl() : Systemdarstellung::AusColorref(pixel));
}

bool WindowsPipette::Abbrechen() {
    if (!Waehlt())
        return false;
    wahl_->Setze(std::nullopt);
    LoeseUnbenutzten();
    return true;
}

void WindowsPipette::Dispose() {
    Abbrechen();
    Loese();
}

void WindowsPipette::LoeseUnbenutzten() {
    if (!Waehlt() && !ausstehend_)
        Loese();
}

void WindowsPipette::Loese() {
    ausstehend_ = 0;
    if (hakende_ != this)
        return;
    hakende_ = nullptr;
    UnhookWindowsHookEx();
}

} // namespace Tervan::UI::Hosts::Windows
