#include "ui/core/automation/AutomationBeobachtung.h"

#include "ui/core/Anwendung.h"
#include "ui/core/Fensterwurzel.h"

namespace Tervan::UI::Automation {

void AutomationBeobachtung::Zaehle(int32_t aenderung) {
    int32_t alt = beobachter_.load(std::memory_order_relaxed);
    while (!beobachter_.compare_exchange_weak(alt, std::max(alt + aenderung, 0), std::memory_order_relaxed)) {
    }
    if (alt + aenderung < 0)
        Anwendung::MeldeAusnahme(std::make_exception_ptr(
            InvalidOperationException(u"Ein Barrierebaum wurde abgemeldet, der nicht angemeldet war.")));
}

void AutomationBeobachtung::MeldeGeaendert(const Visual& v, Anlass anlass) {
    auto* wurzel = Fensterwurzel::Von(v);
    if (wurzel && wurzel->Beobachter)
        wurzel->Beobachter->Geaendert(v, anlass);
}

void AutomationBeobachtung::Meldung(UIElement& element, std::u16string_view text,
                                    AutomationLiveSetting dringlichkeit) {
    if (beobachter_.load(std::memory_order_relaxed) <= 0)
        return;
    auto* wurzel = Fensterwurzel::Von(element);
    if (wurzel && wurzel->Beobachter)
        wurzel->Beobachter->NimmMeldung(element, text, dringlichkeit);
}

} // namespace Tervan::UI::Automation
