/*
 * Presents each handle of a range slider to assistive programs as a slider of its own. Aufbau
 * makes the handle focusable and gives it the role, and OnCreateAutomationPeer pairs it with a
 * peer that stores no values. The peer asks the slider through Regler() on each call, and the
 * handle's Ende picks the value and the limits that are meant.
 */
#include "ui/controls/regler/Bereichsgriff.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Automation::Peers {

class BereichsGriffAutomationPeer final
    : public PeerFuer<Controls::Bereichsgriff, Provider::IRangeValueProvider> {
    TERVAN_KLASSE(BereichsGriffAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    // A name given to the handle itself wins. Otherwise a slider named "Preis" gives "Preis, " and
    // the text for this end; without a name for the slider, that text stands alone.
    std::u16string GetName() const override {
        const std::u16string eigener = PeerFuer::GetName();
        if (!eigener.empty())
            return eigener;
        const std::u16string regler = Regler().Automation().Name();
        const std::u16string ende = Controls::Standardtexte::Text(
            Element().Ende == Controls::RangeSlider::Ende::Unten ? Controls::Standardtext::Untergrenze
                                                                 : Controls::Standardtext::Obergrenze);
        return regler.empty() ? ende : Verbinde(regler, u", ", ende);
    }
    double Value() const override { return Regler().Wert(Element().Ende); }
    double Minimum() const override { return Regler().Grenzen(Element().Ende).first; }
    double Maximum() const override { return Regler().Grenzen(Element().Ende).second; }
    double SmallChange() const override { return Regler().SmallChange(); }
    double LargeChange() const override { return Regler().LargeChange(); }
    bool IsReadOnly() const override { return !Element().IsEnabled(); }
    void SetValue(double wert) override {
        Aktives(u"Wert setzen");
        // Written as a negation so that NaN, for which both comparisons are false, is refused too.
        // The limits themselves are allowed.
        if (!(wert >= Minimum() && wert <= Maximum()))
            throw ArgumentOutOfRangeException(
                u"value", Verbinde(u"Der Wert liegt nicht zwischen ", Minimum(), u" und ", Maximum(), u"."),
                WertText(wert));
        Regler().Setze(Element().Ende, wert);
    }

private:
    // The handle holds the slider only weakly, so it can outlive it; a call that needs the slider
    // then throws.
    Controls::RangeSlider& Regler() const {
        if (const Ref<Controls::RangeSlider> regler = Element().Regler.Hole())
            return *regler;
        throw InvalidOperationException(u"Der Regler besteht nicht mehr.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

void Bereichsgriff::Aufbau() {
    Thumb::Aufbau();
    SetFocusable(true);
    Automation().SetRolle(Automation::AutomationRolle::Schieberegler);
}

Ref<Automation::Peers::AutomationPeer> Bereichsgriff::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::BereichsGriffAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
