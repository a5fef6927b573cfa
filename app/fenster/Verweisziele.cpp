#include "app/fenster/Baustein.h"
#include "app/fenster/Oberflaeche.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Prozess.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

/// Links on the pages of extensions lead to the user's browser or mail program.
class Verweisziele final : public Objekt {
    TERVAN_KLASSE(Verweisziele, Objekt, u"Tervan.Studio.App")

public:
    explicit Verweisziele(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override {
        UI::Anwendung::Verweisoeffner = [ui = studio_.Bruecke()](const std::u16string& ziel) {
            ui->Auf([ziel](IStudio& studio) { Nebenbei(OeffneAsync(studio, ziel)); });
        };
    }

private:
    /// The shell leaves the other program alone: it may stay longer than the studio, and write what it likes.
    static Aufgabe<> OeffneAsync(IStudio& studio, std::u16string ziel) {
        constexpr const char16_t* Befehl =
            u"command -v xdg-open >/dev/null || exit; xdg-open \"$0\" >/dev/null 2>&1 &";
        const auto fenster = studio.Fenster();
        const auto starte = [ziel] {
            return Neu<Prozess>(Prozessstart{.Programm = u"sh", .Argumente = {u"-c", Befehl, ziel}});
        };
        const auto shell = co_await ImHintergrundAsync(starte); // the search path may lead to a slow disk
        if (co_await shell->Ende() != 0)
            studio.SetzeZustand(Verbinde(u"Nichts öffnet hier ", ziel));
    }

    IStudio& studio_; // owns this
};

static const Baustein<Verweisziele> baustein;

} // namespace Tervan::Studio::App
