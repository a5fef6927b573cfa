/*
 * Finds the text by which a control or its header is named for readers. Inhaltsname picks the
 * source, and both forms of Kopfname end in one rule for a single object.
 */
#include "ui/vorlagen/Kopfname.h"

#include "basis/text/Text.h"
#include "ui/controls/datum/Anzeigetext.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

std::u16string Kopfname(const Ref<Objekt>& inhalt) {
    // An element is asked through its automation peer, so its own naming rules count.
    if (auto* element = Als<UIElement>(inhalt))
        return UI::Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*element).GetName();
    const auto* text = Entpacke<std::u16string>(inhalt);
    return text ? *text : std::u16string();
}

std::u16string Kopfname(const ContentPresenter* darsteller) {
    return darsteller && darsteller->VisualChildrenCount() > 0
               ? Kopfname(Ref<Objekt>(&darsteller->GetVisualChild(0)))
               : std::u16string();
}

std::u16string Inhaltsname(const ContentControl& control) {
    const std::u16string& name = control.Automation().Name();
    const Ref<Objekt> inhalt = control.Content();
    // The order matters: a given name wins, then content that is an element. With a
    // ContentTemplate, the first visual child of PART_Inhalt is asked; without that part the name
    // is empty.
    return !name.empty()               ? name
           : Als<UIElement>(inhalt)    ? Kopfname(inhalt)
           : control.ContentTemplate() ? Kopfname(control.GetTemplateChild<ContentPresenter>(u"PART_Inhalt"))
                                       : Anzeigetext(inhalt.get());
}

} // namespace Tervan::UI::Controls
