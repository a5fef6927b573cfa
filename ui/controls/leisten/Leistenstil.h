#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/core/stil/Style.h"

namespace Tervan::UI::Controls {

/// Styles that a theme has for the items of a bar.
using Leistenstil = RessourcenSchluessel<Ref<UI::Style>>;

/// Flat buttons, as bars have them.
Ref<UI::Style> Leistenknopfstil();

/// Gives an item the style that its bar finds under a key. A style that the application has set keeps
/// winning.
inline void GibLeistenstil(FrameworkElement& element, const FrameworkElement& leiste,
                           const Leistenstil& schluessel) {
    const Ref<UI::Style> stil = leiste.TryFindResource(schluessel).value_or(nullptr);
    if (element.Style() != stil)
        element.SetValue(FrameworkElement::StyleProperty, stil, Vorrang::Theme);
}

} // namespace Tervan::UI::Controls
