#include "app/host/Erweiterungshost.h"

#include <unistd.h>

using namespace Tervan;

/// Speaks with the studio over its standard streams, and ends with them.
int main() {
    auto studio = Neu<Global::RpcGegenstelle>(Neu<Strom>(Deskriptor(dup(STDIN_FILENO))),
                                              Neu<Strom>(Deskriptor(dup(STDOUT_FILENO))));
    auto host = Neu<Studio::Erweiterungshost>(studio);
    host->MeldeAn();
    Warteereignis ende(Warteereignis::Bleibend);
    studio->Getrennt += [&] { ende.Setze(); };
    studio->Starte();
    ende.Warte();
    _exit(0); // handlers may still be at work
}
