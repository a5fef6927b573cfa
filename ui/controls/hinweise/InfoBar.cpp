/*
 * Shows a message bar whose closing the handlers can refuse. Setting IsOpen to true has the text
 * read out; setting it to false, or clicking the close button, leads to Schliesse. That raises
 * Closing, writes the answer back to IsOpen and raises Closed unless a handler cancelled. While it
 * does so, schliesst_ keeps OffenGeaendert from starting a second closing.
 */
#include "ui/controls/hinweise/InfoBar.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(InfoBar, IsOpenProperty, .Changed = &InfoBar::OffenGeaendert);
TERVAN_DEFINIERE(InfoBar, TitleProperty, .Changed = &InfoBar::TextGeaendert);
TERVAN_DEFINIERE(InfoBar, MessageProperty, .Changed = &InfoBar::TextGeaendert);
TERVAN_DEFINIERE(InfoBar, SeverityProperty, .Validate = IstMitglied<InfoBarSeverity>);
TERVAN_DEFINIERE(InfoBar, IsClosableProperty, .DefaultValue = true);
TERVAN_DEFINIERE(InfoBar, IsIconVisibleProperty, .DefaultValue = true);
TERVAN_DEFINIERE(InfoBar, ActionButtonProperty, .Coerce = &InfoBar::NimmKnopf);

void InfoBar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void InfoBar::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Benachrichtigung);
}

void InfoBar::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    if (auto* knopf = GetTemplateChild<ButtonBase>(u"PART_Schliessen"))
        knopf->AddHandler(ButtonBase::ClickEvent, {this, &InfoBar::ZuGeklickt});
}

void InfoBar::TextGeaendert() {
    Automation().SetName(Title());
    Automation().SetHelpText(Message());
}

void InfoBar::OffenGeaendert(bool, bool offen) {
    using enum Automation::AutomationLiveSetting;
    if (offen)
        return Automation().Melde(Message().empty() ? Title() : Verbinde(Title(), u": ", Message()),
                                  Severity() == InfoBarSeverity::Error ? Assertive : Polite);
    if (!schliesst_)
        Schliesse(InfoBarCloseReason::Programm);
}

void InfoBar::ZuGeklickt(UIElement&, RoutedEventArgs& klick) {
    SignalArgs::Bereich bereich;
    klick.Handled = true;
    CloseButtonClick(*this, klick);
    // A click handler may have set IsOpen to false itself, which has already run Schliesse with
    // the reason Programm.
    if (IsOpen())
        Schliesse(InfoBarCloseReason::Schliessknopf);
}

/// The answer of the handlers decides, whatever they do to IsOpen themselves.
void InfoBar::Schliesse(InfoBarCloseReason ursache) {
    SignalArgs::Bereich bereich;
    InfoBarClosingEventArgs e{ursache};
    // After a click IsOpen is still true and gets cleared here; after a change by the program it
    // is already false, and a refusal sets it to true again.
    Solange(schliesst_, [&] {
        Closing(*this, e);
        if (IsOpen() != e.Abbruch)
            SetIsOpen(e.Abbruch);
    });
    // Raised with schliesst_ reset, so a handler can open and close the bar again as usual.
    if (!e.Abbruch)
        Closed(*this, {ursache});
}

} // namespace Tervan::UI::Controls
