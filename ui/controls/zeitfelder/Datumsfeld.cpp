/*
 * Keeps a field with a drop-down in step with a single property, IsDropDownOpen. Keys, the button,
 * a popup that closes by itself and the disabling of the control just set that property; its
 * change callback then prepares the content, opens or closes the popup and settles the focus.
 * Derived classes supply the part that is typed into, the button's name and what happens around
 * opening. Template parts may be missing, so they are tested before use, and applying a template
 * catches up on an open state that was set earlier.
 */
#include "ui/controls/zeitfelder/Datumsfeld.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

using Automation::AutomationZustand;
using Eingabe::Key;
using Eingabe::ModifierKeys;

// While the field is disabled, coercion turns true into false, so a key, the button or automation
// can't open it then.
TERVAN_DEFINIERE(
    Datumsfeld, IsDropDownOpenProperty, .Changed = &Datumsfeld::OffenGeaendert,
    .Coerce = [](Datumsfeld& feld, bool offen) { return offen && feld.IsEnabled(); });
TERVAN_DEFINIERE(Datumsfeld, KalenderformatProperty, .Changed = &Datumsfeld::FormatGeaendert);

void Datumsfeld::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false); // the part that is typed into has it
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(), &Datumsfeld::VorTaste);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &Datumsfeld::BeimKlick);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Datumsfeld::BeimDruck);
}

void Datumsfeld::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Datumsfeld);
    Kalenderformat::Folge(*this, {this, &Datumsfeld::KulturGeaendert});
}

Ref<Kalenderformat> Datumsfeld::GeltendesFormat() const {
    const Ref<Controls::Kalenderformat> eigenes = Kalenderformat();
    return eigenes ? eigenes : Kalenderformat::Aktuell();
}

void Datumsfeld::Beschrifte() {
    if (knopf_)
        knopf_->Automation().SetName(Knopfname());
}

// The button's name follows the language in any case; the format does so only as long as the field
// has none of its own.
void Datumsfeld::KulturGeaendert() {
    Beschrifte();
    if (!Kalenderformat())
        FormatGeaendert();
}

void Datumsfeld::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty && !IsEnabled())
        SetIsDropDownOpen(false);
}

Ref<UIElement> Datumsfeld::Rollend(const Ref<UIElement>& kalender) {
    auto roller = Neu<Layout::ScrollViewer>();
    roller->SetFocusable(false);
    roller->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    roller->SetContent(kalender);
    return roller;
}

// The part's name must match the one that OnApplyTemplate looks up. Because the popup doesn't stay
// open by itself, its Closed event has to write the state back, which PopupZu does.
Ref<Popup> Datumsfeld::Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche, Ref<UIElement> inhalt) {
    flaeche->SetChild(std::move(inhalt));
    auto popup = kontext.Teil(u"PART_Klappe", Neu<Popup>());
    popup->SetChild(flaeche);
    popup->SetStaysOpen(false);
    popup->SetPlacementTarget(&kontext.Ziel());
    return popup;
}

void Datumsfeld::OnApplyTemplate() {
    // The old popup is let go before popup_ is overwritten; otherwise its Closed event could still
    // close the field.
    if (popup_)
        popup_->Closed -= {this, &Datumsfeld::PopupZu};
    popup_ = GetTemplateChild<Popup>(u"PART_Klappe");
    knopf_ = GetTemplateChild<Button>(u"PART_Knopf");
    if (knopf_) {
        Beschrifte();
        knopf_->Automation().SetZustand(AutomationZustand::HatPopup, true);
    }
    if (popup_) {
        popup_->Closed += {this, &Datumsfeld::PopupZu};
        popup_->SetDurchlass(knopf_.get()); // which closes it, too
        // If the property became true before there was a popup, OffenGeaendert stopped halfway, so
        // it runs again here.
        if (IsDropDownOpen())
            OffenGeaendert();
    }
}

void Datumsfeld::OffenGeaendert() {
    const bool offen = IsDropDownOpen();
    Automation().SetZustand(AutomationZustand::Aufgeklappt, offen);
    if (offen)
        BereiteKlappe();
    // BereiteKlappe is virtual and may change the property again. The nested call has then dealt
    // with the newer state, and going on with the old one would undo it.
    if (!popup_ || IsDropDownOpen() != offen)
        return;
    popup_->SetIsOpen(offen);
    if (offen) {
        if (auto* fenster = Fensterwurzel::Von(*this)) // only then everything has its place
            fenster->NachLayout += {this, &Datumsfeld::ZeigeFokus};
        return Aufgeklappt();
    }
    // What had the focus has it again; after a press elsewhere nobody may have it.
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (UIElement* feld = Feld(); feld && eingabe && !eingabe->FokusElement())
        feld->Focus();
    Zugeklappt();
}

/// The day with the focus may stand in the part of the calendar that one has to scroll to.
void Datumsfeld::ZeigeFokus() {
    // Unsubscribes first, so that one opening scrolls once and not after each later layout.
    if (auto* fenster = Fensterwurzel::Von(*this))
        fenster->NachLayout -= {this, &Datumsfeld::ZeigeFokus};
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (auto* ziel = Als<FrameworkElement>(eingabe ? eingabe->FokusElement() : nullptr);
        ziel && IsDropDownOpen())
        ziel->BringIntoView();
}

void Datumsfeld::VorTaste(Eingabe::KeyEventArgs& e) {
    const bool pfeil = e.Key == Key::Up || e.Key == Key::Down;
    // Alt+Up, Alt+Down and plain F4 toggle. Alt+F4 fails the second test and passes through
    // unhandled, as do arrows without Alt.
    if (pfeil ? !Hat(e.Modifikatoren, ModifierKeys::Alt)
              : e.Key != Key::F4 || e.Modifikatoren != ModifierKeys::None)
        return;
    e.Handled = true;
    SetIsDropDownOpen(!IsDropDownOpen());
}

void Datumsfeld::BeimKlick(RoutedEventArgs& e) {
    // Clicks of other buttons inside the field arrive here as well and must stay unhandled.
    if (!knopf_ || e.Source != knopf_.get())
        return;
    e.Handled = true;
    if (UIElement* feld = IsDropDownOpen() ? nullptr : Feld())
        feld->Focus(); // so that it comes back there
    SetIsDropDownOpen(!IsDropDownOpen());
}

/// Also beside the text.
void Datumsfeld::BeimDruck(Eingabe::PointerEventArgs&) {
    if (UIElement* feld = Feld())
        feld->Focus();
}

} // namespace Tervan::UI::Controls
