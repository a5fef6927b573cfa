/*
 * Turns what the user does in a suggestion box into search notices. A text change restarts a
 * timer, and SearchChanged comes once the text rests; with a delay of 0, or without a dispatcher,
 * it comes at once. Keys go through VorTaste, where Enter submits and Escape closes the list or
 * clears. The clear button ends in the same Leere as Escape, which reports the empty text itself
 * because BeiText stays silent about it.
 */
#include "ui/controls/suche/SearchBox.h"

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

TERVAN_DEFINIERE(
    SearchBox, SearchDelayProperty, .DefaultValue = 150,
    .Coerce = [](int32_t ms) { return std::clamp(ms, 0, 10'000); });
TERVAN_DEFINIERE(SearchBox, FeldFokussiertPropertyKey);

void SearchBox::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &SearchBox::BeimKlick);
    GotFocusEvent.RegisterClassHandler(Klasse(), &SearchBox::FokusGewechselt, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &SearchBox::FokusGewechselt, true);
}

void SearchBox::Aufbau() {
    AutoCompleteBox::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Suchfeld);
    TextChanged += Rueckruf<AutoCompleteBox&>(this, &SearchBox::BeiText);
}

SearchBox::~SearchBox() {
    if (ruhe_) // a running one lives on
        ruhe_->Stop();
}

std::u16string SearchBox::Platzhalter() const {
    return PlaceholderText().empty() ? Standardtexte::Text(Standardtext::Suchen) : PlaceholderText();
}

void SearchBox::BeiText(AutoCompleteBox&) {
    if (ruhe_)
        ruhe_->Stop();
    if (Text().empty())
        return;
    if (!SearchDelay() || !Dispatcher::Aktuell())
        return SearchChanged(*this);
    if (!ruhe_) {
        ruhe_ = Neu<DispatcherTimer>();
        ruhe_->Tick += Rueckruf<DispatcherTimer&>(this, &SearchBox::RuheVorbei);
    }
    // Set anew on each start, so a changed SearchDelay counts from the next text change on.
    ruhe_->SetInterval(std::chrono::milliseconds(SearchDelay()));
    ruhe_->Start();
}

void SearchBox::RuheVorbei(DispatcherTimer& ruhe) {
    ruhe.Stop();
    if (Eingabe::EingabeVerwaltung::Von(*this))
        SearchChanged(*this);
}

void SearchBox::Leere() {
    SetText({});
    SearchCleared(*this);
    SearchChanged(*this);
}

bool SearchBox::VorTaste(const Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren != Eingabe::ModifierKeys::None)
        return false;
    if (e.Key == Key::Enter) {
        // Held in a Ref before Uebernimm runs, so the event carries this suggestion whatever
        // closing the list does to SelectedItem.
        const Ref<Objekt> vorschlag = HatHervorgehobenen() ? SelectedItem() : nullptr;
        if (vorschlag)
            Uebernimm();
        else
            SetIsDropDownOpen(false);
        BrichLieferungAb(); // nothing drops down after the answer
        QuerySubmitted(*this, {Text(), vorschlag});
        return true;
    }
    // With the list closed and no text, Escape is left to others, such as a flyout around the box.
    if (e.Key != Key::Escape || (!IsDropDownOpen() && Text().empty()))
        return false;
    IsDropDownOpen() ? Breche() : Leere();
    return true;
}

void SearchBox::BeimKlick(RoutedEventArgs& e) {
    // Without the null check, a click with no source would match a template that has no such
    // button, and clear the text.
    if (!e.Source || e.Source != GetTemplateChild<ButtonBase>(u"PART_Loeschknopf"))
        return;
    e.Handled = true;
    Leere();
    if (Feld())
        Feld()->Focus();
}

void SearchBox::FokusGewechselt(RoutedEventArgs&) { SetFeldFokussiert(Feld() && Feld()->IsFocused()); }

} // namespace Tervan::UI::Controls
