#pragma once

#include "ui/vorlagen/Control.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Controls {

/// A control that shows one piece of content of any kind: an element, a text,
/// data. Most controls are such: buttons, list items, tabs, dialogs.
class ContentControl : public Control {
    TERVAN_KLASSE(ContentControl, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Content)

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Content)
    /// Shows content that is no element.
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ContentTemplate)
    TERVAN_LESBARE_EIGENSCHAFT(bool, HasContent)

    /// For templates: the place of the content, PART_Inhalt, inside the control's padding.
    static Ref<UIElement> Darsteller(VorlagenKontext& kontext);

protected:
    /// A text becomes the control's accessible name.
    virtual void OnContentChanged(Objekt* neu);
    void StelleVor(UI::Automation::AutomationDaten& daten) override;
    ControlTemplate* StandardVorlage() const override;
    Visual* InhaltAnderswo() const override;

private:
    Ref<Objekt> NimmInhalt(Objekt* neu) { return PruefeInhalt(neu), neu; }
    void InhaltGeaendert(Objekt* alt, Objekt* neu);
};

} // namespace Tervan::UI::Controls
