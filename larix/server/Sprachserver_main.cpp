#include "larix/server/Sprachserver.h"

#include <unistd.h>

using namespace Tervan;

/// Speaks the language server protocol over its standard streams.
int main() {
    auto ein = Neu<Strom>(Deskriptor(dup(STDIN_FILENO)));
    auto aus = Neu<Strom>(Deskriptor(dup(STDOUT_FILENO)));
    // The protocol alone uses the standard output: what anybody else prints goes where errors go.
    dup2(STDERR_FILENO, STDOUT_FILENO);
    int32_t ergebnis;
    {
        UI::Larix::Sprachserver::Sprachserver server(ein, aus);
        ergebnis = server.Lauf();
    }
    _exit(ergebnis); // other threads may still be at work
}
