#pragma once

#include "ui/controls/listen/ItemsControl.h"
#include "ui/core/dienste/NativesMenue.h"

namespace Tervan::UI::Controls {

/// What a menu holds, for menus that the system draws. At most 4096 entries on 32 levels.
std::vector<Dienste::NativerMenueeintrag> NativeEintraege(ItemsControl& menue);

} // namespace Tervan::UI::Controls
