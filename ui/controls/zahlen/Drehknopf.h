#pragma once

#include "ui/controls/knoepfe/RepeatButton.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

/// A flat button inside a field, for one step up or down.
class Drehknopf : public RepeatButton {
    TERVAN_KLASSE(Drehknopf, RepeatButton, u"Tervan.UI.Controls")

public:
    explicit Drehknopf(bool mehr = true) : Mehr(mehr) {}

    const bool Mehr;
    /// Themes may show these signs instead of arrows.
    static constexpr RessourcenSchluessel<bool> PlusMinus{u"Theme.DrehknopfPlusMinus"};

private:
    static void RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }
    static Ref<UI::Style> Aussehen();
};

/// For templates: PART_Hoch or PART_Runter, a raised button with an arrow at the right of a field. Its width
/// and margin are the field's business.
Ref<RepeatButton> Pfeilknopf(VorlagenKontext& kontext, bool mehr);

} // namespace Tervan::UI::Controls
