/*
 * Runs the application's loop in real windows. Starte sets up a dispatcher where there is none and
 * the tray service, calls the application's start and then repeats EineRunde while windows are
 * open; the teardown also runs when something throws. Exceptions kept while a window handled a
 * message are thrown again by WirfAusstehende between the messages. The count fenster_ goes up in
 * ErzeugeFenster and down when a window reports Geschlossen, and the last one ends the loop.
 * Changes in the system's look are compared with the last known state before listeners hear of
 * them.
 */
#include "ui/hosts/windows/WindowsHost.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "plattform/barriere/Barrieredienst.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/SignalArgs.h"
#include "ui/hosts/windows/Systemdarstellung.h"
#include "ui/hosts/windows/WindowsFenster.h"
#include "ui/hosts/windows/WindowsTaskleiste.h"

namespace Tervan::UI::Hosts::Windows {

Win32Exception::Win32Exception(uint32_t fehler)
    : Ausnahme(Verbinde(u"Die Verbindung zur Anzeige ist abgerissen (Fehler ", fehler, u").")),
      fehler_(fehler) {}

void WindowsHost::Starte(const std::function<void()>& anwendungsStart) {
    if (!anwendungsStart)
        throw ArgumentNullException(u"anwendungsStart");
    Ref<Dispatcher> eigener;
    // A dispatcher that already exists is used and left alone; one made here is disposed at the
    // end.
    if (!Dispatcher::Aktuell())
        eigener = Dispatcher::Erzeuge();
    auto taskleiste = std::make_unique<WindowsTaskleiste>(*this);
    std::optional<Barriere::Barrieredienst> barriere(std::in_place);
    Endlich(
        [&] {
            Dienste::TrayIcon::SetDienst(taskleiste.get());
            darstellung_ = SystemDarstellung();
            Anwendung::Starte(anwendungsStart);
            WindowsFenster::WirfAusstehende();
            const Eigenuhr uhr;
            while (fenster_ > 0 && EineRunde(*Dispatcher::Aktuell(), uhr)) {
            }
        },
        [&] {
            // Cleared just when it is still this one, so a service that somebody else has set
            // meanwhile stays.
            if (Dienste::TrayIcon::Dienst() == taskleiste.get())
                Dienste::TrayIcon::SetDienst(nullptr);
            taskleiste.reset();
            barriere.reset();
            if (eigener)
                eigener->Dispose();
        });
}

bool WindowsHost::EineRunde(Dispatcher& dispatcher, const Eigenuhr& uhr) {
    dispatcher.Abarbeiten();
    WindowsFenster::WirfAusstehende();
    for (Win32::MSG msg; Win32::PeekMessageW(msg);) {
        if (msg.message == Win32::WM_QUIT) {
            WindowsFenster::WirfAusstehende();
            return false;
        }
        Win32::TranslateMessage(msg);
        Win32::DispatchMessageW(msg);
        WindowsFenster::WirfAusstehende();
        if (msg.message == Win32::WM_PAINT) // work that was queued runs before the next frame
            return true;
    }
    WindowsFenster::WirfAusstehende(); // of what went to a window without being dispatched
    // The last window may have closed in this pass; sleeping now could wait for a message that
    // never comes.
    if (fenster_ <= 0)
        return true;
    Win32::SetLastError(0);
    // While work is queued the wait is 0, so the next pass follows at once.
    const int64_t rest = dispatcher.Anzahl() > 0 ? 0 : uhr.Rest();
    // Capped before the cast: 5,000,000,000 ms would otherwise shrink to 705,032,704.
    const auto hoechstens =
        uint32_t(std::min<uint64_t>(uint64_t(rest), Win32::INFINITE)); // Endlos is one, too
    if (Win32::MsgWaitForMultipleObjectsEx(dispatcher.Wartegriff(), hoechstens) == Win32::WAIT_FAILED)
        throw Win32Exception(Win32::GetLastError());
    return true;
}

Ref<IHostWindow> WindowsHost::ErzeugeFenster(const FensterOptionen& optionen) {
    auto fenster = Neu<WindowsFenster>(optionen);
    fenster_++;
    fenster->SystemGeaendert += {this, &WindowsHost::PruefeSystemDarstellung};
    fenster->Geaendert += {this, &WindowsHost::BeiAenderung};
    return fenster;
}

void WindowsHost::BeiAenderung(const FensterAenderung& aenderung) {
    // The count drops for Geschlossen alone, since && stops before fenster_-- for other kinds.
    if (aenderung.Art == FensterAenderungsArt::Geschlossen && fenster_-- == 1)
        Win32::PostQuitMessage();
    if (aenderung.Art == FensterAenderungsArt::Aktiviert) // the user may come back from the settings
        PruefeSystemDarstellung();
}

void WindowsHost::PruefeSystemDarstellung() {
    Hosts::SystemDarstellung neue = SystemDarstellung();
    if (darstellung_ == neue)
        return;
    // Stored before the listeners run, so a check started by one of them finds nothing new.
    darstellung_ = std::move(neue);
    SignalArgs::Bereich bereich;
    Sammler fehler;
    SignalArgs::RufeAlle(fehler, DarstellungGeaendert, *darstellung_);
    fehler.Wirf();
}

Hosts::SystemDarstellung WindowsHost::SystemDarstellung() const { return Systemdarstellung::Lies(); }

} // namespace Tervan::UI::Hosts::Windows
