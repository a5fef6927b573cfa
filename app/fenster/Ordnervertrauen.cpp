#include "app/fenster/Ordnervertrauen.h"

#include "app/fenster/IStudio.h"
#include "app/kern/Zustimmungen.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::Studio::App {

Aufgabe<bool> FrageNachVertrauenAsync(IStudio& studio, std::u16string ordner, std::u16string frage,
                                      Dialoge::Anlass anlass) {
    const auto fenster = studio.Fenster();
    const std::vector<std::u16string> knoepfe{u"Nicht verwenden", u"Verwenden"};
    const auto antwort = co_await Dialoge::MeldungAsync(
        fenster, MeldungsArt::Warnung, frage + u" Verwenden, wenn der Ordner aus sicherer Quelle kommt.",
        knoepfe, anlass);
    if (antwort != knoepfe[1])
        co_return false;
    try {
        co_await studio.Zustimmung().SetzeAsync(ordner, ordner, true);
    } catch (const Ausnahme& fehler) {
        studio.Melde(u"Allgemein",
                     Verbinde(u"Die Zustimmung liess sich nicht speichern: ", fehler.Nachricht()));
    }
    co_return true;
}

} // namespace Tervan::Studio::App
