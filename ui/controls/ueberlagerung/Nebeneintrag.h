#pragma once

#include "ui/core/OverlayEintrag.h"

namespace Tervan::UI::Controls {

/// Stands beside its owner without being a part of it: a click that nothing inside
/// takes is none on the owner.
class Nebeneintrag : public OverlayEintrag {
    TERVAN_KLASSE(Nebeneintrag, OverlayEintrag, u"Tervan.UI.Controls")

public:
    using OverlayEintrag::OverlayEintrag;

private:
    static void RichteKlasseEin();
};

} // namespace Tervan::UI::Controls
