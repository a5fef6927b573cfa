#pragma once

#include "ui/controls/fenster/Window.h"

namespace Tervan::Studio {

/// The main window as long as it has nothing but a page of welcome.
Ref<UI::Controls::Window> ErzeugeStartfenster();

} // namespace Tervan::Studio
