#pragma once

#include "ui/controls/knoepfe/Button.h"

namespace Tervan::UI::Controls {

enum class InfoBarSeverity : uint8_t { Informational, Success, Warning, Error };
TERVAN_AUFZAEHLUNG(InfoBarSeverity, Informational, Success, Warning, Error)

enum class InfoBarCloseReason : uint8_t { Schliessknopf, Programm };
TERVAN_AUFZAEHLUNG(InfoBarCloseReason, Schliessknopf, Programm)

struct InfoBarClosingEventArgs {
    const InfoBarCloseReason Ursache;
    /// Keeps the bar open.
    bool Abbruch = false;
};
struct InfoBarClosedEventArgs {
    const InfoBarCloseReason Ursache;
};

/// A message in the page, which is read out when it opens. Closed, it takes no room.
///
///     leiste->SetTitle(u"Gespeichert");
///     leiste->SetSeverity(InfoBarSeverity::Success);
///     leiste->SetIsOpen(true);
class InfoBar : public ContentControl {
    TERVAN_KLASSE(InfoBar, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Closed)

public:
    TERVAN_EIGENSCHAFT(bool, IsOpen)
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    TERVAN_EIGENSCHAFT(std::u16string, Message)
    TERVAN_EIGENSCHAFT(InfoBarSeverity, Severity)
    TERVAN_EIGENSCHAFT(bool, IsClosable)
    TERVAN_EIGENSCHAFT(bool, IsIconVisible)
    TERVAN_EIGENSCHAFT(Ref<ButtonBase>, ActionButton)

    Ereignis<InfoBar&, RoutedEventArgs&> CloseButtonClick;
    Ereignis<InfoBar&, InfoBarClosingEventArgs&> Closing;
    Ereignis<InfoBar&, const InfoBarClosedEventArgs&> Closed;

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    /// The title names the bar.
    void OnContentChanged(Objekt*) override {}
    void StelleVor(UI::Automation::AutomationDaten& daten) override { Control::StelleVor(daten); }

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<ButtonBase> NimmKnopf(ButtonBase* neu) { return PruefeInhalt(neu), neu; }
    void TextGeaendert();
    void OffenGeaendert(bool alt, bool neu);
    void ZuGeklickt(UIElement&, RoutedEventArgs& e);
    void Schliesse(InfoBarCloseReason ursache);

    bool schliesst_ = false; // has asked whether it may, and will write IsOpen itself
};

} // namespace Tervan::UI::Controls
