#include "app/vorschau/Vorschauseite.h"
#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"

#include <iostream>

#include <unistd.h>

using namespace Tervan;
using namespace Tervan::UI;
using namespace Tervan::UI::Designer;
using Protokoll::VorschauRahmen;

/// Shows pages for the language server, which asks over the standard streams.
int main() {
    auto ein = Neu<Strom>(Deskriptor(dup(STDIN_FILENO)));
    auto aus = Neu<Strom>(Deskriptor(dup(STDOUT_FILENO)));
    // The protocol alone uses the standard output.
    dup2(STDERR_FILENO, STDOUT_FILENO);
    Anwendung::UnhandledException += [](UnbehandelteAusnahmeEventArgs& e) {
        std::cerr << NachUtf8(Beschreibe(e.Ausnahme).Nachricht) << std::endl;
        e.Handled = true;
    };
    try {
        const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
        Vorschauseite seite;
        while (const auto frage = VorschauRahmen::Lies(*ein)) {
            if (frage->Kopf.Art == u"ende")
                break;
            const VorschauInhalt antwort = seite.Beantworte(frage->Kopf, frage->Nutzlast);
            VorschauRahmen::Schreibe(*aus, antwort.Kopf, antwort.Nutzlast);
        }
    } catch (const Ausnahme& fehler) {
        std::cerr << fehler.what() << std::endl;
        _exit(1);
    }
    _exit(0); // other threads may still be at work
}
