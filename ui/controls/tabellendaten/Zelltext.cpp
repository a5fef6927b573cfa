#include "ui/controls/tabellendaten/Zelltext.h"

namespace Tervan::UI::Controls {

using Media::TextAusrichtung;

TERVAN_DEFINIERE(
    Zelltext, TextAlignmentProperty, .DefaultValue = TextAusrichtung::Anfang,
    .Changed = &Zelltext::InvalidateVisual,
    .Validate = [](TextAusrichtung wert) { return wert < TextAusrichtung::Blocksatz; });

void Zelltext::SetzeText(std::u16string_view text) { text_ = text.substr(0, MaxLaenge); }

} // namespace Tervan::UI::Controls
