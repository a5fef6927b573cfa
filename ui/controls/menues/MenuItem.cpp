#include "ui/controls/menues/MenuItem.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Unicode.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/Menuefolge.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

using Automation::AutomationAktionen;
using Automation::AutomationZustand;

TERVAN_DEFINIERE(MenuItem, CommandProperty, .Changed = &MenuItem::PruefeCommand);
TERVAN_DEFINIERE(MenuItem, CommandParameterProperty, .Changed = &MenuItem::PruefeCommand);
TERVAN_DEFINIERE(MenuItem, IsCheckableProperty, .Changed = &MenuItem::AutomationNeu);
TERVAN_DEFINIERE(MenuItem, IsCheckedProperty, .Changed = &MenuItem::AutomationNeu);
TERVAN_DEFINIERE(MenuItem, InputGestureTextProperty, .Changed = &MenuItem::AutomationNeu);
TERVAN_DEFINIERE(MenuItem, IsSubmenuOpenProperty, .Changed = &MenuItem::UntermenueGeaendert);
TERVAN_DEFINIERE(MenuItem, RolePropertyKey);
TERVAN_DEFINIERE(MenuItem, AnzeigeKopfPropertyKey);
const RoutedEvent<RoutedEventArgs> MenuItem::ClickEvent{Klasse(), u"Click", RoutingStrategy::Bubble};

void MenuItem::Aufbau() {
    HeaderedItemsControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Menueeintrag);
    Automation().SetAktionen(AutomationAktionen::Ausloesen);
}

// Header ------------------------------------------------------------------------------------

void MenuItem::OnHeaderChanged(Objekt* neu) {
    HeaderedItemsControl::OnHeaderChanged(neu);
    zugriffszeichen_ = 0;
    const auto* text = Entpacke<std::u16string>(neu);
    if (!text) {
        const Ref<Objekt> alter = AnzeigeKopf();
        if (const auto* name = Entpacke<std::u16string>(alter); name && *name == Automation().Name())
            Automation().SetName({});
        return SetAnzeigeKopf(neu);
    }
    const auto beschriftung = Dienste::NativesMenue::Zerlege(*text, text->size());
    zugriffszeichen_ = beschriftung.Zugriffstaste;
    Automation().SetName(beschriftung.Klartext);
    SetAnzeigeKopf(beschriftung.Klartext);
}

bool MenuItem::HatZugriffstaste(char16_t zeichen) const {
    return zugriffszeichen_ && zugriffszeichen_ == NachGross(zeichen);
}

// Place in the menu ---------------------------------------------------------------------------

bool MenuItem::IsItemItsOwnContainerOverride(Objekt* item) const {
    return Als<MenuItem>(item) || Als<Separator>(item);
}

void MenuItem::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    HeaderedItemsControl::PrepareContainerForItemOverride(container, item);
    Vorbereiten(*this, container, item);
}

void MenuItem::Vorbereiten(ItemsControl& besitzer, UIElement& container, Objekt* item) {
    auto* eintrag = Als<MenuItem>(&container);
    if (!eintrag)
        return;
    if (eintrag != item) {
        // In data, underscores are no marks of access keys.
        const auto* text = besitzer.ItemsSource() ? Entpacke<std::u16string>(item) : nullptr;
        eintrag->SetHeader(text ? Verpacke(Dienste::NativesMenue::Woertlich(*text)) : Ref<Objekt>(item));
        eintrag->SetHeaderTemplate(besitzer.ItemTemplate());
    }
    eintrag->AktualisiereRolle(&besitzer);
}

MenuBase* MenuItem::Wurzel() const {
    ItemsControl* besitzer = Besitzer();
    for (int i = 0; i < MaxTiefe && Als<MenuItem>(besitzer); i++)
        besitzer = static_cast<MenuItem*>(besitzer)->Besitzer();
    return Als<MenuBase>(besitzer);
}

int MenuItem::Tiefe() const {
    int tiefe = 1;
    for (auto* eintrag = Elterneintrag(); eintrag && tiefe < MaxTiefe; eintrag = eintrag->Elterneintrag())
        tiefe++;
    return tiefe;
}

void MenuItem::AktualisiereRolle(const ItemsControl* besitzer) {
    if (Als<Menu>(besitzer))
        SetRole(HasItems() ? MenuItemRole::TopLevelHeader : MenuItemRole::TopLevelItem);
    else
        SetRole(HasItems() ? MenuItemRole::SubmenuHeader : MenuItemRole::SubmenuItem);
    AutomationNeu();
}

void MenuItem::AutomationNeu() {
    auto zustand = Automation().Zustand() & ~(AutomationZustand::Angekreuzt | AutomationZustand::Aufgeklappt);
    if (IsCheckable() && IsChecked())
        zustand |= AutomationZustand::Angekreuzt;
    if (IsSubmenuOpen())
        zustand |= AutomationZustand::Aufgeklappt;
    Automation().SetZustand(zustand);
    Automation().SetAktionen(HasItems()      ? AutomationAktionen::AufZuklappen
                             : IsCheckable() ? AutomationAktionen::Umschalten
                                             : AutomationAktionen::Ausloesen);
}

// Clicks ----------------------------------------------------------------------------------------

void MenuItem::Betaetige(bool fokussiereErsten) {
    SignalArgs::Bereich bereich;
    if (!IsEnabled())
        return;
    if (!HasItems())
        return OnClick();
    ApplyTemplate();
    SetIsSubmenuOpen(true);
    if (fokussiereErsten && IsSubmenuOpen())
        Menuefolge(*this).FokussiereErsten();
}

void MenuItem::WaehleNativ() {
    if (!HasItems())
        Betaetige(false);
}

void MenuItem::OnClick() {
    SignalArgs::Bereich bereich;
    if (!IsEnabled())
        return;
    // What the menu's closing and the handlers change no longer counts for this click.
    const Ref<Befehle::ICommand> befehl = Command();
    const Ref<Objekt> parameter = CommandParameter();
    if (IsCheckable())
        SetIsChecked(!IsChecked());
    if (MenuBase* menue = Wurzel())
        menue->SchliesseAlle(true);
    RoutedEventArgs e(ClickEvent);
    RaiseEvent(e);
    Anwendung::Versuche([&] {
        if (befehl && befehl->CanExecute(parameter.get()))
            befehl->Execute(parameter.get());
    });
}

void MenuItem::PruefeCommand() {
    PruefeZugriff(); // commands may tell of changes on any thread
    if (befehl_.Pruefe(Command(), CommandParameter(), {this, &MenuItem::PruefeCommand}))
        AktualisiereIsEnabled();
}

// The submenu ------------------------------------------------------------------------------------

void MenuItem::OnApplyTemplate() {
    if (auto* popup = GetTemplateChild<Popup>(u"PART_Popup"))
        popup->Closed += {this, &MenuItem::PopupGeschlossen};
    AktualisiereRolle(Besitzer());
}

void MenuItem::PopupGeschlossen(Popup&) { SetIsSubmenuOpen(false); }

void MenuItem::UntermenueGeaendert(bool, bool offen) {
    constexpr int maxEbenen = 32;
    if (offen && Tiefe() > maxEbenen) {
        SetIsSubmenuOpen(false);
        return Anwendung::MeldeGrenze(Verbinde(u"Untermenüs sind höchstens ", maxEbenen, u" Ebenen tief."));
    }
    AutomationNeu();
    if (!offen)
        return Menuefolge(*this).SchliesseUntermenues();
    if (const auto* besitzer = Besitzer())
        Menuefolge(*besitzer).SchliesseUntermenues(this);
    if (MenuBase* menue = Wurzel())
        menue->Angemeldet();
}

} // namespace Tervan::UI::Controls
