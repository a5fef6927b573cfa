#pragma once

#include "ui/core/stil/Style.h"
#include "ui/editor/CodeEditor.h"
#include "ui/themes/Farben.h"

namespace Tervan::Studio::App {

/// Texts stand on white or near black, for which the colours of code are made; between the panes around them
/// the usual surface would be grey.
inline const Ref<UI::Style>& Lesestil() {
    static const Ref<UI::Style> stil = UI::Stil<UI::Controls::CodeEditor>(
        {{UI::Controls::Control::BackgroundProperty, UI::Themes::Farben::EingabeAktiv}});
    return stil;
}

} // namespace Tervan::Studio::App
