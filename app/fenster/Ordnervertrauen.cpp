/*
 * Asks the user whether what a folder brings along may be used, remembers a yes, and offers a
 * command that takes it back. The question passes an agreement on to StimmeZuAsync, which can also
 * be called by itself for a single file. When the agreement or its withdrawal can't be saved, the
 * user reads the reason in a message, and the caller gets no exception of that kind.
 */
#include "app/fenster/Ordnervertrauen.h"

#include "app/fenster/Baustein.h"
#include "app/fenster/EditorDokument.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/Zustimmungen.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"

namespace Tervan::Studio::App {

// The command's title and the question share this text, so the question names the command just as
// the user finds it.
static constexpr std::u16string_view Ruecknahme = u"Zustimmung zu diesem Ordner zurücknehmen";

// True means that the user has agreed, even if saving that failed: StimmeZuAsync reports such a
// failure itself.
Aufgabe<bool> FrageNachVertrauenAsync(IStudio& studio, std::u16string ordner, std::u16string frage,
                                      Dialoge::Anlass anlass) {
    // Held across the waits below, because the studio lives only as long as its window.
    const auto fenster = studio.Fenster();
    const std::vector<std::u16string> knoepfe{u"Nicht verwenden", u"Verwenden"}; // Enter changes nothing
    const std::u16string text = Verbinde(
        frage,
        u"\n\n„Verwenden“ gilt für alles, was dieser Ordner jetzt und später an Einstellungen, "
        u"Programmen und Umgebungen mitbringt:\n",
        Namenszeile(ordner), u"\nVerwenden, wenn er aus sicherer Quelle kommt. Zurück nimmt es der Befehl „",
        Ruecknahme, u"“.");
    const auto antwort = co_await Dialoge::MeldungAsync(fenster, MeldungsArt::Warnung, text, knoepfe, anlass);
    // Compared with the text of the second button, so the order above matters. A dialog that ends
    // without an answer counts as a no.
    if (antwort != knoepfe[1])
        co_return false;
    // The folder is both what is agreed to and the limit for it.
    co_await StimmeZuAsync(studio, ordner, ordner);
    co_return true;
}

Aufgabe<> StimmeZuAsync(IStudio& studio, std::u16string pfad, std::u16string grenze) {
    const auto fenster = studio.Fenster();
    try {
        // Only an Ausnahme becomes a message; anything else still reaches the caller.
        co_await studio.Zustimmung().StimmeZuAsync(pfad, grenze);
    } catch (const Ausnahme& fehler) {
        studio.Melde(u"Allgemein",
                     Verbinde(u"Die Zustimmung liess sich nicht speichern: ", fehler.Nachricht()));
    }
}

/// Takes back what the user has agreed to in the open folder, and for the file in front.
class Vertrauensbefehl final : public Objekt {
    TERVAN_KLASSE(Vertrauensbefehl, Objekt, u"Tervan.Studio.App")

public:
    explicit Vertrauensbefehl(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override {
        studio_.Biete({.Id = u"studio.zustimmung.zuruecknehmen",
                       .Titel = std::u16string(Ruecknahme),
                       .Kategorie = u"Datei"},
                      this, &Vertrauensbefehl::NimmZurueck);
    }

private:
    Aufgabe<> NimmZurueck();

    IStudio& studio_; // owns this
};

static const Baustein<Vertrauensbefehl> baustein;

Aufgabe<> Vertrauensbefehl::NimmZurueck() {
    const auto editor = studio_.AktiverEditor();
    // Without an editor in front, an empty path goes along with the folder.
    const std::u16string datei = editor ? editor->Pfad() : std::u16string(); // named, see Aufgabe.h
    try {
        const bool gab = co_await studio_.Zustimmung().NimmZurueckAsync(studio_.Ordner().Ordner(), datei);
        // `gab` tells whether there was anything to take back, so the user isn't told of a
        // withdrawal that never happened.
        studio_.SetzeZustand(gab ? u"Die Zustimmung ist zurückgenommen." : u"Hier gibt es keine Zustimmung.");
    } catch (const Ausnahme& fehler) {
        studio_.Melde(u"Allgemein",
                      Verbinde(u"Die Rücknahme liess sich nicht speichern: ", fehler.Nachricht()));
        // The message above holds the reason, while the state says what follows from it: the
        // withdrawal lasts only until the next start.
        studio_.SetzeZustand(
            u"Die Zustimmung gilt beim nächsten Start wieder: Die Rücknahme liess sich nicht speichern.");
    }
}

} // namespace Tervan::Studio::App
