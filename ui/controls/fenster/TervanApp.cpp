/*
 * Chooses the host and runs an application on it. Hostwahl reads the choice from the environment;
 * Starte makes the host and hands it a function that calls BeimStart first and then shows the main
 * window.
 */
#include "ui/controls/fenster/TervanApp.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "ui/controls/fenster/Symbolmenue.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/windows/WindowsHost.h"
#include "ui/hosts/windows/WindowsTaskleiste.h"

namespace Tervan::UI {

HostArt Hostwahl::Waehle(std::optional<std::u16string_view> wert) {
    constexpr size_t MaxLaenge = 32;
    // A missing, different or longer value means windows. The length is checked before trimming,
    // so blanks count towards the 32.
    const bool ohneFenster =
        wert && wert->size() <= MaxLaenge && Gleich(Trimme(*wert), u"headless", GrossKlein::Egal);
    return ohneFenster ? HostArt::Headless : HostArt::Windows;
}

HostArt Hostwahl::Aktuell() { return Waehle(Umgebungsvariable(u"TERVAN_UI_HOST")); }

int TervanApp::Starte(TervanAnwendung& anwendung, HostArt art) {
    Ref<Hosts::ITervanHost> host;
    if (art == HostArt::Windows) {
        host = Neu<Hosts::Windows::WindowsHost>();
        // Set before the host starts, so that a tray icon can open its menu from the beginning.
        Hosts::Windows::WindowsTaskleiste::OeffneMenue = &Controls::Symbolmenue::Oeffne;
        Hosts::Windows::WindowsTaskleiste::ZeigeHinweis = &Controls::Symbolmenue::ZeigeHinweis;
    } else if (art == HostArt::Headless)
        host = Neu<Hosts::HeadlessHost>();
    else
        throw PlatformNotSupportedException(Verbinde(
            u"Der Host ", art,
            u" läuft nicht auf dieser Plattform (oder ist für diese RuntimeIdentifier abgeschaltet)."));
    host->Starte([&] {
        anwendung.BeimStart(*host);
        anwendung.ErzeugeHauptfenster()->Show(host);
    });
    return 0;
}

} // namespace Tervan::UI
