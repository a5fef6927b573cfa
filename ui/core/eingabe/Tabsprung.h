#pragma once

namespace Tervan::UI::Eingabe {

/// Whether Tab is moving the focus at this moment. Who gets it otherwise was clicked, or a program wanted it.
bool IstTabsprung();

} // namespace Tervan::UI::Eingabe
