#pragma once

namespace Tervan {

/// The folder with the fixtures of the running test or benchmark, ending in "/".
extern const char* const Testdaten;

} // namespace Tervan
