#include "app/fenster/Anliegen.h"
#include "app/fenster/Dialoge.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Hauptfenster.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/IstVerwehrt.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "ui/controls/dateidialog/Dateidialog.h"
#include "ui/controls/fenster/TervanApp.h"
#include "ui/controls/seiten/Druckdialog.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/Nebenbei.h"
#include "ui/text/Systemschriften.h"
#include "ui/text/TextElement.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include <malloc.h>
#include <unistd.h>

namespace Tervan::Studio::App {
namespace {

/// By which a session or a user ends programs.
class Endsignale {
public:
    /// Before there are other threads: none of them is to get these signals.
    static void Halte() { pthread_sigmask(SIG_BLOCK, &Menge(), nullptr); }

    /// Calls `beende` on this thread when one has come. A studio that can't follow is ended all the same.
    static void Folge(std::function<void()> beende) {
        constexpr unsigned Frist = 15; // seconds
        StarteFaden("Signale", [dispatcher = Ref(UI::Dispatcher::Aktuell()), beende] {
            int signal = 0;
            sigwait(&Menge(), &signal);
            try {
                dispatcher->Post(UI::DispatcherPrioritaet::Eingabe, beende);
                sleep(Frist);
            } catch (const Ausnahme&) {
                // The studio is ending already.
            }
            _exit(128 + signal);
        });
    }

private:
    static const sigset_t& Menge() {
        static const sigset_t menge = [] {
            sigset_t m;
            sigemptyset(&m);
            for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
                struct sigaction jetzt;
                if (sigaction(signal, nullptr, &jetzt) == 0 && jetzt.sa_handler != SIG_IGN) // as nohup has it
                    sigaddset(&m, signal);
            }
            return m;
        }();
        return menge;
    }
};

class Anwendung final : public UI::TervanAnwendung {
public:
    explicit Anwendung(std::span<char*> argumente)
        : name_(argumente[0]), pfade_(Pfade(argumente.subspan(1))), ordner_(SucheOrdnerAsync(pfade_)) {
        UI::Controls::Systemschriften::Merke(Pfad::Verbinde(Cacheordner(), u"Tervan.Studio/schriften"));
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
        Endsignale::Folge([f = &fenster_] {
            if (*f)
                (*f)->BeendeSofort();
        });
    }

    Ref<UI::Controls::Window> ErzeugeHauptfenster() override {
        constexpr int64_t Geduld = 500; // where the disk takes longer, the folder comes into the open window
        const auto ordner = ordner_.Warte(Geduld) ? ordner_.Ergebnis() : std::u16string();
        const auto& fenster = fenster_ = Neu<Hauptfenster>(StudioOptionen::Standard(ordner, system_));
        UI::Anwendung::UnhandledException +=
            [f = Schwach<Hauptfenster>(fenster)](UI::UnbehandelteAusnahmeEventArgs& e) {
                if (const auto fenster = f.Hole()) { // on any thread
                    e.Handled = true;
                    fenster->Bruecke()->Schreibe(
                        u"Allgemein",
                        Verbinde(u"Unerwarteter Fehler: ", Beschreibe(e.Ausnahme).Nachricht, u"\r\n"));
                }
            };
        UI::Dispatcher::Aktuell()->Post(UI::DispatcherPrioritaet::Hintergrund, [this, fenster] {
            const auto wurzel = UI::Fensterwurzel::Von(*fenster);
            if (!wurzel) // closed meanwhile
                return;
            wurzel->NachLayout += [this, f = Schwach<Hauptfenster>(fenster)] {
                if (const auto fenster = f.Hole(); fenster && !std::exchange(begonnen_, true))
                    Beginne(fenster);
            };
            fenster->InvalidateArrange();
        });
        return fenster;
    }

    void Rette() {
        if (fenster_)
            fenster_->Rette();
    }

    void SchreibeRest() {
        if (fenster_)
            fenster_->SchreibeRest();
    }

    /// The new studio takes the place of this one, if the user wants that. Comes back if not.
    void StarteNeu() const {
        const auto ordner = fenster_ ? fenster_->Neustart() : std::nullopt;
        if (!ordner)
            return;
        const std::string pfad = Pfad::NachSystem(*ordner);
        execl("/proc/self/exe", name_.c_str(), pfad.empty() ? nullptr : pfad.c_str(), nullptr);
    }

private:
    /// What takes its time waits until the window stands there.
    void Beginne(const Ref<Hauptfenster>& fenster) {
        UI::Dispatcher::Aktuell()->Post(
            UI::DispatcherPrioritaet::Hintergrund,
            [fenster, ordner = ordner_, pfade = pfade_] { Nebenbei(BeginneAsync(fenster, ordner, pfade)); });
    }

    /// Files belong to the folder, so that comes first; they may lie on another disk, so not for ever.
    static Aufgabe<> BeginneAsync(Ref<Hauptfenster> fenster, Aufgabe<std::u16string> ordner,
                                  std::vector<std::u16string> pfade) {
        constexpr int64_t Geduld = 2'000;
        const auto oeffnung = OeffneOrdnerAsync(fenster, ordner);
        Nebenbei(oeffnung);
        if (!oeffnung.IstFertig())
            co_await Erste(oeffnung, Verzoegerung(Geduld));
        // This shows the folder, so the files come after it.
        Nebenbei(fenster->StarteErweiterungenAsync());
        Nebenbei(OeffneAsync(fenster, pfade));
        Nebenbei(PruefeSchriftenAsync(Schwach<Hauptfenster>(fenster)));
    }

    /// What begins with "-" is no path; there are no options.
    static std::vector<std::u16string> Pfade(std::span<char*> argumente) {
        std::vector<std::u16string> pfade;
        for (const char* argument : argumente)
            if (*argument != '-')
                pfade.push_back(Pfad::VonSystem(argument));
        return pfade;
    }

    static Aufgabe<std::u16string> SucheOrdnerAsync(const std::vector<std::u16string>& pfade) {
        return ImHintergrundAsync([pfade] {
            const auto ordner = std::ranges::find(pfade, Dateiart::Ordner, ArtVon);
            return ordner == pfade.end() ? std::u16string() : *ordner;
        });
    }

    static Aufgabe<> OeffneOrdnerAsync(Ref<Hauptfenster> fenster, Aufgabe<std::u16string> ordner) {
        const std::u16string pfad = co_await ordner;
        if (fenster->Ordner().Ordner().empty())
            co_await fenster->WechsleOrdnerAsync(pfad);
    }

    static Aufgabe<> PruefeSchriftenAsync(Schwach<Hauptfenster> studio) {
        const auto neue = co_await UI::Controls::Systemschriften::PruefeAsync();
        const auto fenster = studio.Hole();
        if (neue && fenster)
            UI::Controls::TextElement::SetSchriftbibliothek(*fenster, neue);
    }

    /// The first file is shown at once, and then the last one. Those between them open behind it: their
    /// previews would begin and end again before anybody sees them.
    static Aufgabe<> OeffneAsync(Ref<Hauptfenster> fenster, std::vector<std::u16string> pfade) {
        std::optional<Anliegen> anliegen; // since the first one stands there
        Ref<EditorDokument> letztes;
        std::u16string fehlende, verwehrte;
        for (const std::u16string& pfad : pfade) {
            const auto sieh = [pfad] { return std::pair(ArtVon(pfad), IstVerwehrt(pfad)); };
            const auto [art, verwehrt] = co_await ImHintergrundAsync(sieh);
            if (art == Dateiart::Fehlt)
                (verwehrt ? verwehrte : fehlende) += u"\n" + Pfad::Voll(pfad);
            if (art != Dateiart::Datei)
                continue;
            const auto dokument = co_await fenster->OeffneDateiAsync(pfad, anliegen.has_value());
            if (dokument)
                letztes = dokument;
            if (dokument && !anliegen && fenster->Andockung().ActiveContent() == dokument.get())
                anliegen.emplace(*fenster);
        }
        if (anliegen && anliegen->Gilt())
            fenster->Zeige(letztes);
        if (!fehlende.empty())
            co_await Dialoge::MeldungAsync(fenster, MeldungsArt::Fehler, u"Das gibt es nicht:" + fehlende);
        if (!verwehrte.empty())
            co_await Dialoge::MeldungAsync(fenster, MeldungsArt::Fehler,
                                           u"Der Zugriff wurde verweigert:" + verwehrte);
    }

    const std::string name_; // of the program, as it was called
    const std::vector<std::u16string> pfade_;
    const Aufgabe<std::u16string> ordner_; // the first among them
    Ref<Hauptfenster> fenster_;
    bool begonnen_ = false;
    std::optional<UI::Hosts::SystemDarstellung> system_;
};

} // namespace
} // namespace Tervan::Studio::App

int main(int anzahl, char** argumente) {
    using namespace Tervan;
    // Builds with CMake tell language servers how they compile. All that the studio starts inherits this.
    setenv("CMAKE_EXPORT_COMPILE_COMMANDS", "ON", 0);
    // What a big file has taken goes back to the system with it, whichever thread has read it.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 4 << 20);
    const auto art = UI::Hostwahl::Aktuell();
    if (art == UI::HostArt::Windows && !std::getenv("DISPLAY")) {
        std::fputs(
            "Tervan Studio braucht einen Bildschirm: Die Umgebungsvariable DISPLAY ist nicht gesetzt.\n",
            stderr);
        return 1;
    }
    Studio::App::Endsignale::Halte();
    try {
        Studio::App::Anwendung studio(std::span(argumente, size_t(anzahl)));
        int ergebnis = 0;
        try {
            ergebnis = UI::TervanApp::Starte(studio, art);
        } catch (...) { // the display is gone
            studio.Rette();
            throw;
        }
        studio.Rette(); // somebody else may have closed the window, as sessions do
        studio.SchreibeRest();
        studio.StarteNeu();
        return ergebnis;
    } catch (const std::exception&) {
        const std::string grund = NachUtf8(Beschreibe(std::current_exception()).Nachricht);
        std::fprintf(stderr, "Tervan Studio ist gescheitert: %s\n", grund.c_str());
        return 1;
    }
}
