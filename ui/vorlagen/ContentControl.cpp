#include "ui/vorlagen/ContentControl.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/HeaderedContentControl.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(ContentControl, ContentProperty, .Changed = &ContentControl::InhaltGeaendert,
                 .Coerce = &ContentControl::NimmInhalt);
TERVAN_DEFINIERE(ContentControl, ContentTemplateProperty);
TERVAN_DEFINIERE(ContentControl, HasContentPropertyKey);

void ContentControl::InhaltGeaendert(Objekt* alt, Objekt* neu) {
    SetHasContent(neu != nullptr);
    if (auto* text = Entpacke<std::u16string>(alt);
        text && IstVorgestellt() && Automation().Name() == *text && !Als<HeaderedContentControl>(this))
        Automation().SetName({});
    OnContentChanged(neu);
}

void ContentControl::OnContentChanged(Objekt* neu) {
    if (auto* text = Entpacke<std::u16string>(neu); text && IstVorgestellt())
        Automation().SetName(*text);
}

void ContentControl::StelleVor(UI::Automation::AutomationDaten& daten) {
    if (auto* text = Entpacke<std::u16string>(Content()))
        daten.SetName(*text);
}

Visual* ContentControl::InhaltAnderswo() const { return Als<Visual>(Content()); }

ControlTemplate* ContentControl::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<ContentControl>(
        [](ContentControl&, VorlagenKontext& kontext) { return Darsteller(kontext); });
    return vorlage.get();
}

Ref<UIElement> ContentControl::Darsteller(VorlagenKontext& kontext) {
    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<ContentPresenter>());
    kontext.Binde(*inhalt, ContentPresenter::ContentProperty, ContentProperty);
    kontext.Binde(*inhalt, ContentPresenter::ContentTemplateProperty, ContentTemplateProperty);
    kontext.Binde(*inhalt, MarginProperty, PaddingProperty);
    kontext.Binde(*inhalt, HorizontalAlignmentProperty, HorizontalContentAlignmentProperty);
    kontext.Binde(*inhalt, VerticalAlignmentProperty, VerticalContentAlignmentProperty);
    return inhalt;
}

} // namespace Tervan::UI::Controls
