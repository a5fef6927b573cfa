/*
 * Gives windows their default look, which is just the themed window background colour.
 */
#include "ui/controls/fenster/Window.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

Ref<Style> Window::Aussehen() {
    return Stil<Window>({{BackgroundProperty, Themes::Farben::FensterHintergrund}});
}

} // namespace Tervan::UI::Controls
