#include "ui/controls/knoepfe/HyperlinkButton.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/knoepfe/ButtonBaseAutomationPeer.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/text/Hyperlink.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

/// Tells where the button leads.
class HyperlinkButtonAutomationPeer final : public ButtonBaseAutomationPeer {
    TERVAN_KLASSE(HyperlinkButtonAutomationPeer, ButtonBaseAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using ButtonBaseAutomationPeer::ButtonBaseAutomationPeer;
    std::u16string GetHelpText() const override {
        const std::u16string hilfe = ButtonBaseAutomationPeer::GetHelpText();
        const std::u16string ziel =
            Controls::Hyperlink::Zieladresse(static_cast<Controls::HyperlinkButton&>(Owner()).NavigateUri());
        return hilfe.empty() ? ziel : ziel.empty() ? hilfe : Verbinde(hilfe, u" (", ziel, u")");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(HyperlinkButton, NavigateUriProperty);
TERVAN_DEFINIERE(HyperlinkButton, IsVisitedProperty);

void HyperlinkButton::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

Ref<Automation::Peers::AutomationPeer> HyperlinkButton::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::HyperlinkButtonAutomationPeer>(*this);
}

void HyperlinkButton::OnClick() {
    constexpr int hoechstens = 16;
    if (tiefe_ >= hoechstens) {
        Anwendung::Melde(std::make_exception_ptr(InvalidOperationException(
            Verbinde(u"Ein Handler löst den HyperlinkButton immer wieder aus (mehr als ", hoechstens,
                     u" Stufen); das weitere Auslösen entfällt."))));
        return;
    }
    SignalArgs::Bereich bereich;
    Sammler fehler;
    tiefe_++;
    Endlich([&] { Folge(fehler); }, [&] { tiefe_--; });
    SignalArgs::Wirf(fehler);
}

/// All steps run, whatever fails.
void HyperlinkButton::Folge(Sammler& fehler) {
    SetIsVisited(true);
    if (const std::u16string uri = NavigateUri(); !uri.empty()) {
        RequestNavigateEventArgs e(uri);
        SignalArgs::Versuche(fehler, [&] { RaiseEvent(e); });
        Hyperlink::Oeffne(e, fehler);
    }
    RoutedEventArgs klick(ClickEvent);
    SignalArgs::Versuche(fehler, [&] { RaiseEvent(klick); });
    SignalArgs::Versuche(fehler, [&] {
        if (auto* command = Command(); command && command->CanExecute(CommandParameter()))
            command->Execute(CommandParameter());
    });
}

} // namespace Tervan::UI::Controls
