#pragma once

#include "app/protokoll/Manifest.h"

namespace Tervan::Studio {

/// The studio's own commands, menus, bars, keys and settings, declared as extensions declare theirs. They go
/// into the registries first.
const Manifest& StudioManifest();

} // namespace Tervan::Studio
