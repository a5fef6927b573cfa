#pragma once

#include "ui/core/stil/Style.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

/// The Fluent look of a button around its content, which holds PART_Inhalt.
Ref<UIElement> FluentKnopf(VorlagenKontext& kontext, const Ref<UIElement>& inhalt);

/// That of all buttons, for styles that change a little of it.
Ref<Style> FluentKnopfstil();

/// No more than a text in the accent colour, or in one of the button's own.
Ref<Style> FluentTextknopfstil();

} // namespace Tervan::UI::Controls
