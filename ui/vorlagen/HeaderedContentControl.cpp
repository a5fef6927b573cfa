#include "ui/vorlagen/HeaderedContentControl.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(HeaderedContentControl, HeaderProperty, .Changed = &HeaderedContentControl::KopfGeaendert,
                 .Coerce = &HeaderedContentControl::NimmKopf);
TERVAN_DEFINIERE(HeaderedContentControl, HeaderTemplateProperty);
TERVAN_DEFINIERE(HeaderedContentControl, HasHeaderPropertyKey);

void HeaderedContentControl::KopfGeaendert(Objekt*, Objekt* neu) {
    SetHasHeader(neu != nullptr);
    auto* text = Entpacke<std::u16string>(neu);
    Automation().SetName(text ? *text : u"");
}

std::u16string HeaderedContentControl::NameOderKopf() const {
    const std::u16string& name = Automation().Name();
    auto* kopf = Als<UIElement>(Header());
    return name.empty() && kopf
               ? UI::Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*kopf).GetName()
               : name;
}

Ref<UIElement> HeaderedContentControl::Kopfdarsteller(VorlagenKontext& kontext) {
    auto kopf = kontext.Teil(u"PART_Kopf", Neu<ContentPresenter>());
    kontext.Binde(*kopf, ContentPresenter::ContentProperty, HeaderProperty);
    kontext.Binde(*kopf, ContentPresenter::ContentTemplateProperty, HeaderTemplateProperty);
    return kopf;
}

} // namespace Tervan::UI::Controls
