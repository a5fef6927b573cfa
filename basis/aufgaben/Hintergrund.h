#pragma once

#include "basis/objekte/Einmalruf.h"

namespace Tervan {

/// Runs `arbeit` on a thread of the process's pool. Work that blocks does not hold up the rest: as long as
/// all threads are busy, more are started, up to a generous limit. `arbeit` has to deal with its errors
/// itself.
void ImHintergrund(Einmalruf arbeit);

/// Starts a thread of its own, for work that lives long or waits for the outside. Nobody waits for it, the
/// end of the process neither. The name, of at most 15 bytes, shows in debuggers.
void StarteFaden(const char* name, Einmalruf lauf);

} // namespace Tervan
