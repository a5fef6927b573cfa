#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI::Markup {

/// What pages say of an element to assistive programs: `Automation.Name="Suchen"`. Code calls
/// `element->Automation().SetName(…)`. The name also stays when the control finds another one in its content.
class Automation : public Objekt {
    TERVAN_KLASSE(Automation, Objekt, u"Tervan.UI")

public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(std::u16string, Name)

private:
    static void NameGeaendert(UIElement& element, const std::u16string& alt, const std::u16string& neu);
};

} // namespace Tervan::UI::Markup
