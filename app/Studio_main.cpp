#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Nebenbei.h"
#include "basis/dateien/Datei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/dateidialog/Dateidialog.h"
#include "ui/controls/fenster/TervanApp.h"
#include "ui/controls/seiten/Druckdialog.h"
#include "ui/core/Fensterwurzel.h"

#include <cstdio>
#include <cstdlib>

#include <unistd.h>

namespace Tervan::Studio::App {
namespace {

class Anwendung final : public UI::TervanAnwendung {
public:
    /// What begins with "-" is no path; there are no options.
    explicit Anwendung(std::span<char*> argumente) : name_(argumente[0]) {
        for (const char* argument : argumente.subspan(1))
            if (*argument != '-')
                pfade_.push_back(VonUtf8(argument));
    }

    void BeimStart(UI::Hosts::ITervanHost& host) override {
        system_ = host.SystemDarstellung();
        host.DarstellungGeaendert += [this](const UI::Hosts::SystemDarstellung& neue) {
            system_ = neue;
            if (fenster_)
                fenster_->FolgeSystem(neue);
        };
        UI::Controls::Dateiauswahl::Biete();
        UI::Controls::Druckdialog::Biete();
    }

    Ref<UI::Controls::Window> ErzeugeHauptfenster() override {
        const auto ordner = std::ranges::find(pfade_, Dateiart::Ordner, ArtVon);
        const auto& fenster = fenster_ =
            Neu<Hauptfenster>(StudioOptionen::Standard(ordner == pfade_.end() ? u"" : *ordner, system_));
        UI::Anwendung::UnhandledException +=
            [f = Schwach<Hauptfenster>(fenster)](UI::UnbehandelteAusnahmeEventArgs& e) {
                if (const auto fenster = f.Hole()) {
                    e.Handled = true;
                    fenster->Melde(u"Allgemein", u"Unerwarteter Fehler: " + Grund(e.Ausnahme));
                }
            };
        UI::Dispatcher::Aktuell()->Post(UI::DispatcherPrioritaet::Hintergrund, [this, fenster] {
            UI::Fensterwurzel::Von(*fenster)->NachLayout += [this, f = Schwach<Hauptfenster>(fenster)] {
                if (const auto fenster = f.Hole(); fenster && !std::exchange(begonnen_, true))
                    Beginne(fenster);
            };
            fenster->InvalidateArrange();
        });
        return fenster;
    }

    /// The new studio takes the place of this one, if the user wants that. Comes back if not.
    void StarteNeu() const {
        const auto pfade = fenster_ ? fenster_->Neustart() : std::nullopt;
        if (!pfade)
            return;
        std::vector<std::string> texte{name_};
        for (const std::u16string& pfad : *pfade)
            texte.push_back(NachUtf8(pfad));
        std::vector<char*> argumente;
        for (std::string& text : texte)
            argumente.push_back(text.data());
        argumente.push_back(nullptr);
        execv("/proc/self/exe", argumente.data());
    }

private:
    /// What takes its time waits until the window stands there.
    void Beginne(const Ref<Hauptfenster>& fenster) {
        UI::Dispatcher::Aktuell()->Post(UI::DispatcherPrioritaet::Hintergrund, [fenster, pfade = pfade_] {
            for (const std::u16string& pfad : pfade)
                if (ArtVon(pfad) == Dateiart::Datei)
                    fenster->OeffneDatei(pfad);
            Nebenbei(fenster->StarteErweiterungenAsync());
        });
    }

    const std::string name_; // of the program, as it was called
    Ref<Hauptfenster> fenster_;
    bool begonnen_ = false;
    std::vector<std::u16string> pfade_;
    std::optional<UI::Hosts::SystemDarstellung> system_;
};

} // namespace
} // namespace Tervan::Studio::App

int main(int anzahl, char** argumente) {
    using namespace Tervan;
    const auto art = UI::Hostwahl::Aktuell();
    if (art == UI::HostArt::Windows && !std::getenv("DISPLAY")) {
        std::fputs(
            "Tervan Studio braucht einen Bildschirm: Die Umgebungsvariable DISPLAY ist nicht gesetzt.\n"
            "Ohne Fenster startet es mit TERVAN_UI_HOST=headless.\n",
            stderr);
        return 1;
    }
    try {
        Studio::App::Anwendung studio(std::span(argumente, size_t(anzahl)));
        const int ergebnis = UI::TervanApp::Starte(studio, art);
        studio.StarteNeu();
        return ergebnis;
    } catch (const std::exception& fehler) {
        std::fprintf(stderr, "Tervan Studio ist gescheitert: %s\n", fehler.what());
        return 1;
    }
}
