#pragma once

#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

/// Content under a header, which may be anything that content may be.
class HeaderedContentControl : public ContentControl {
    TERVAN_KLASSE(HeaderedContentControl, ContentControl, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Header)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, HeaderTemplate)
    TERVAN_LESBARE_EIGENSCHAFT(bool, HasHeader)

    /// What is read out as the control's name: its accessible name, else what the header shows.
    std::u16string NameOderKopf() const;

    /// For templates: the place of the header, PART_Kopf.
    static Ref<UIElement> Kopfdarsteller(VorlagenKontext& kontext);

protected:
    /// The header names the control, not the content.
    void OnContentChanged(Objekt*) override {}
    void StelleVor(UI::Automation::AutomationDaten& daten) override { Control::StelleVor(daten); }
    ControlTemplate* StandardVorlage() const override;

private:
    Ref<Objekt> NimmKopf(Objekt* neu) { return PruefeInhalt(neu), neu; }
    void KopfGeaendert(Objekt* alt, Objekt* neu);
};

} // namespace Tervan::UI::Controls
