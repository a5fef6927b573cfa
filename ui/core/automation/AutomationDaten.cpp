#include "ui/core/automation/AutomationDaten.h"

#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation {

AutomationDaten::~AutomationDaten() = default;

void AutomationDaten::SetLiveSetting(AutomationLiveSetting wert) {
    if (wert > AutomationLiveSetting::Assertive)
        throw ArgumentOutOfRangeException(u"value");
    Setze(live_, wert);
}

void AutomationDaten::MeldeAenderung() {
    AutomationBeobachtung::Geaendert(element_);
    if (!Geaendert)
        return;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    SignalArgs::RufeAlle(fehler, Geaendert, *this);
    fehler.Wirf();
}

void AutomationDaten::Melde(std::u16string_view text, AutomationLiveSetting dringlichkeit) const {
    if (!text.empty() && element_ && dringlichkeit != AutomationLiveSetting::Off &&
        dringlichkeit <= AutomationLiveSetting::Assertive)
        AutomationBeobachtung::Meldung(*element_, text, dringlichkeit);
}

} // namespace Tervan::UI::Automation
