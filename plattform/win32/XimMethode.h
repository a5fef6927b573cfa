#pragma once

#include "plattform/win32/Eingabemethode.h"

namespace Tervan::Win32 {

/// An input method that speaks the display's old protocol, for desktops where
/// neither IBus nor Fcitx answers. Null without one.
std::unique_ptr<Eingabemethode> VerbindeXim();

} // namespace Tervan::Win32
