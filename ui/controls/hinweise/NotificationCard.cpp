/*
 * Two message controls that report what the user does and leave the reaction to their owner.
 * NotificationCard turns a click on its close button into SchliessenAngefordert, Snackbar one on
 * its action button into AktionGeklickt, and both tell through ZeigerUeber when the pointer comes
 * and goes. Changed texts are passed on to automation, where the type of a card also decides how
 * urgently it is announced.
 */
#include "ui/controls/hinweise/NotificationCard.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Automation::AutomationLiveSetting;
using Automation::AutomationRolle;

TERVAN_DEFINIERE(NotificationCard, TitleProperty, .Changed = &NotificationCard::TextGeaendert);
TERVAN_DEFINIERE(NotificationCard, MessageProperty, .Changed = &NotificationCard::TextGeaendert);
TERVAN_DEFINIERE(NotificationCard, NotificationTypeProperty, .Changed = &NotificationCard::ArtGeaendert,
                 .Validate = IstMitglied<Controls::NotificationType>);

void NotificationCard::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    PointerEnteredEvent.RegisterClassHandler(Klasse(), &NotificationCard::Betreten);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &NotificationCard::Verlassen);
}

void NotificationCard::StelleVor(UI::Automation::AutomationDaten& daten) {
    // Calls Control and not the direct base ButtonBase, then sets the role of a notification. The
    // polite setting is the start value, as ArtGeaendert runs only when the type changes.
    Control::StelleVor(daten);
    daten.SetRolle(AutomationRolle::Benachrichtigung);
    daten.SetLiveSetting(AutomationLiveSetting::Polite);
}

void NotificationCard::TextGeaendert() {
    Automation().SetName(Title());
    Automation().SetHelpText(Message());
}

void NotificationCard::ArtGeaendert() {
    // An error may interrupt what is being read out; the other types wait for their turn.
    Automation().SetLiveSetting(NotificationType() == NotificationType::Error
                                    ? AutomationLiveSetting::Assertive
                                    : AutomationLiveSetting::Polite);
}

void NotificationCard::OnApplyTemplate() {
    ButtonBase::OnApplyTemplate();
    // A template may leave this part out; the card then has no close button of its own.
    if (auto* knopf = GetTemplateChild<ButtonBase>(u"PART_Schliessen"))
        knopf->AddHandler(ClickEvent, {this, &NotificationCard::ZuGeklickt});
}

void NotificationCard::ZuGeklickt(UIElement&, RoutedEventArgs& e) {
    // The cross sits inside a card that is a button itself, so its click must not count as one on
    // the card.
    e.Handled = true;
    SchliessenAngefordert(*this, e);
}

TERVAN_DEFINIERE(Snackbar, MessageProperty, .Changed = &Snackbar::TextGeaendert);
TERVAN_DEFINIERE(Snackbar, ActionTextProperty);

void Snackbar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // its button can have the focus
    PointerEnteredEvent.RegisterClassHandler(Klasse(), &Snackbar::Betreten);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &Snackbar::Verlassen);
}

void Snackbar::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(AutomationRolle::Benachrichtigung);
    Automation().SetLiveSetting(AutomationLiveSetting::Polite);
}

void Snackbar::TextGeaendert() { Automation().SetName(Message()); }

void Snackbar::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The same arrangement as in the card: without this part there is simply no action to click.
    if (auto* knopf = GetTemplateChild<ButtonBase>(u"PART_Aktion"))
        knopf->AddHandler(ButtonBase::ClickEvent, {this, &Snackbar::Geklickt});
}

void Snackbar::Geklickt(UIElement&, RoutedEventArgs& e) {
    e.Handled = true;
    AktionGeklickt(*this, e);
}

} // namespace Tervan::UI::Controls
