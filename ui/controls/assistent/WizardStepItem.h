#pragma once

#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class Wizard;
class WizardPage;

enum class WizardStepState : uint8_t { Upcoming, Current, Completed };
TERVAN_AUFZAEHLUNG(WizardStepState, Upcoming, Current, Completed)

/// A step in the list beside the pages. Those before the current one lead back.
class WizardStepItem : public Control {
    TERVAN_KLASSE(WizardStepItem, Control, u"Tervan.UI.Controls")

public:
    explicit WizardStepItem(WizardPage& seite);

    TERVAN_LESBARE_EIGENSCHAFT(WizardStepState, State)
    TERVAN_LESBARE_EIGENSCHAFT(int32_t, Nummer)
    TERVAN_LESBARE_EIGENSCHAFT(std::u16string, Titel)
    TERVAN_LESBARE_EIGENSCHAFT(bool, FuehrtZurueck)

    Wizard* Assistent() const { return Naechstes<Wizard>(); }
    /// To its page, if it leads back.
    bool Gehe();

    /// Never written; a theme may draw the numbers in circles.
    static constexpr RessourcenSchluessel<bool> Kreise{u"Theme.AssistentKreise"};

protected:
    void Aufbau() override;
    bool HitTestCore(Point lokal) override { return Visual::HitTestCore(lokal); }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class Wizard;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void Gedrueckt(Eingabe::PointerEventArgs& e);

    const Schwach<WizardPage> seite_; // holds this
};

/// What the steps stand in.
class WizardSchrittliste : public Border {
    TERVAN_KLASSE(WizardSchrittliste, Border, u"Tervan.UI.Controls")

protected:
    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
};

} // namespace Tervan::UI::Controls
