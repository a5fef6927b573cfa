#include "larix/server/Sprachserver.h"

#include <malloc.h>
#include <unistd.h>

using namespace Tervan;

/// Speaks the language server protocol over its standard streams.
int main() {
    // What a translation needs, the next one needs again: getting the memory anew would take longer than the
    // work.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    auto ein = Neu<Strom>(Deskriptor(dup(STDIN_FILENO)));
    auto aus = Neu<Strom>(Deskriptor(dup(STDOUT_FILENO)));
    // The protocol alone uses the standard output: what anybody else prints goes where errors go.
    dup2(STDERR_FILENO, STDOUT_FILENO);
    int32_t ergebnis;
    {
        UI::Larix::Sprachserver::Sprachserver server(ein, aus, {.Verwaist = [] { _exit(1); }});
        ergebnis = server.Lauf();
    }
    _exit(ergebnis); // other threads may still be at work
}
