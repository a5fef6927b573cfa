#include "app/host/Erweiterungshost.h"
#include "app/host/Programmsuche.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"

#include <unistd.h>

using namespace Tervan;

/// Becomes the program that the folder's build has made, unless the one that is named exists.
static int Starte(const std::u16string& ordner, std::u16string programm) {
    if (ArtVon(programm) != Dateiart::Datei) {
        const auto programme = Studio::Programmsuche::InOrdner(ordner);
        if (programme.empty()) {
            std::fputs("Im Ordner ist kein Programm.\n", stderr);
            return 1;
        }
        programm = programme[0];
    }
    const std::string name = Pfad::FuerSystem(programm);
    execl(name.c_str(), name.c_str(), nullptr);
    std::perror(name.c_str());
    return 1;
}

/// Speaks with the studio over its standard streams, and ends with them. Or: --starte FOLDER [PROGRAM]
int main(int zahl, char** argumente) {
    if (zahl > 2 && argumente[1] == std::string_view("--starte"))
        return Starte(Pfad::VonSystem(argumente[2]), zahl > 3 ? Pfad::VonSystem(argumente[3]) : u"");
    auto studio = Neu<Global::RpcGegenstelle>(Neu<Strom>(Deskriptor(dup(STDIN_FILENO))),
                                              Neu<Strom>(Deskriptor(dup(STDOUT_FILENO))));
    auto host = Neu<Studio::Erweiterungshost>(studio);
    host->MeldeAn();
    Warteereignis ende(Warteereignis::Bleibend);
    studio->Getrennt += [&] { ende.Setze(); };
    studio->Starte();
    ende.Warte();
    host->Beende();
    _exit(0); // handlers may still be at work
}
