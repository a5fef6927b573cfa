#pragma once

#include "global/fonts/Tag.h"
#include "global/text/Script.h"

#include <span>

namespace Tervan::Global::Text {

/// The names under which fonts keep what they have for a script: the latest first.
/// Empty for scripts that nobody asks about.
std::span<const Fonts::Tag> Schriftnamen(Script schrift);

} // namespace Tervan::Global::Text
