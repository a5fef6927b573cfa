/*
 * Leads the user through the pages. The state is index_, the error text and what each page
 * remembers, and whatever changes it ends in Aktualisiere, which derives steps, content, texts and
 * buttons from it anew. Buttons and keys both go through the public methods; GoNext and Finish ask
 * the page first through Pruefe, and moves in either direction end in WechsleZu. Event handlers
 * run in the middle of all this and may change the pages, so page and index are looked up again
 * after them.
 */
#include "ui/controls/assistent/Wizard.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/TeileCollection.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Automation::Peers {

class WizardAutomationPeer final : public PeerFuer<Controls::Wizard> {
    TERVAN_KLASSE(WizardAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    // A name given to the wizard itself wins; otherwise the title of the current page stands in,
    // and without pages the name stays empty.
    std::u16string GetName() const override {
        const std::u16string eigener = PeerFuer::GetName();
        const auto* seite = Element().CurrentPage();
        return eigener.empty() && seite ? seite->Title() : eigener;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Eingabe::ModifierKeys;
using Themes::WennSichtbar;

TERVAN_DEFINIERE(Wizard, ShowStepListProperty, .DefaultValue = true, .Changed = &Wizard::Aktualisiere);

void Wizard::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    // The wizard is no focus stop itself; its key handler serves the keys pressed in the elements
    // inside it.
    FocusableProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Wizard::BeiTaste);
}

void Wizard::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

Ref<Automation::Peers::AutomationPeer> Wizard::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::WizardAutomationPeer>(*this);
}

// From page to page -------------------------------------------------------------------------------

/// The next page on the way that takes part; -1 for none.
int32_t Wizard::Nachbar(int32_t index, int32_t schritt) const {
    // Works in both directions with a step of 1 or -1; zero would never end. If page 2 of 0 to 3
    // is left out, going on from 1 gives 3. Without pages index_ is -1 and the answer is -1 either
    // way.
    for (int32_t i = index + schritt; i >= 0 && i < int32_t(Pages.Count()); i += schritt)
        if (Pages[size_t(i)].IsIncluded())
            return i;
    return -1;
}

bool Wizard::GoNext() {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    // The neighbour is looked for before Pruefe, so that a page with nothing after it isn't asked
    // to validate for a move that can't happen.
    if (!CurrentPage() || !CurrentPage()->CanGoNext() || Nachbar(index_, 1) < 0 || !Pruefe(false))
        return false;
    const int32_t ziel = Nachbar(index_, 1); // the page may have decided what comes next
    return ziel >= 0 && WechsleZu(ziel);
}

bool Wizard::GoBack() {
    PruefeZugriff();
    // Going back doesn't validate, so a half-filled page holds nobody; only a PageChanging handler
    // can refuse.
    const int32_t ziel = Nachbar(index_, -1);
    return ziel >= 0 && WechsleZu(ziel);
}

bool Wizard::GoBackTo(WizardPage& page) {
    PruefeZugriff();
    const int32_t ziel = Pages.IndexOf(&page);
    // A page of another wizard has no index here and is refused, as are the current page and those
    // after it.
    return ziel >= 0 && ziel < index_ && page.IsIncluded() && WechsleZu(ziel);
}

bool Wizard::Finish() {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    const WizardPage* seite = CurrentPage();
    if (!seite || !seite->CanGoNext() || !(IsLastPage() || seite->CanFinish()) || !Pruefe(true))
        return false;
    // Takes away the error of an earlier attempt before the handlers of Finished run.
    Melde({});
    Finished(*this);
    return true;
}

bool Wizard::Cancel() {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    CancelEventArgs e;
    Cancelling(*this, e);
    if (e.Cancel)
        return false;
    Cancelled(*this);
    return true;
}

/// Whether the page lets the user go on.
bool Wizard::Pruefe(bool zumEnde) {
    // Both callers have made sure that there is a page. The reference keeps it alive even if its
    // own handler removes it from the wizard.
    const Ref<WizardPage> seite = CurrentPage();
    WizardValidatingEventArgs e;
    e.IsFinishing = zumEnde;
    seite->Validating(*seite, e);
    if (e.Cancel)
        Melde(e.ErrorMessage);
    // Also false when the handler has moved to another page itself, since the caller's move was
    // meant for the old one.
    return !e.Cancel && CurrentPage() == seite;
}

// An empty text clears the error and is not read out. The display is refreshed before the
// announcement, so both agree.
void Wizard::Melde(std::u16string fehler) {
    fehler_ = std::move(fehler);
    Aktualisiere();
    if (!fehler_.empty())
        Automation().Melde(fehler_, Automation::AutomationLiveSetting::Assertive);
}

bool Wizard::WechsleZu(int32_t index) {
    SignalArgs::Bereich bereich;
    const Ref<WizardPage> alte = CurrentPage(), neue = &Pages[size_t(index)];
    WizardPageChangingEventArgs e(alte, neue);
    PageChanging(*this, e);
    // The handler may have added or removed pages. If the target was 2 and page 0 is gone, it is
    // now 1; if the target itself is gone, the result is -1 and nothing changes.
    index = Pages.IndexOf(neue.get());
    if (e.Cancel || index < 0)
        return false;

    auto* eingabe = EingabeVerwaltung::Von(*this);
    // Asked before Aktualisiere, which takes the old page out and may take the focus with it.
    const bool fokus = eingabe && Enthaelt(eingabe->FokusElement());
    index_ = index;
    fehler_.clear();
    Aktualisiere();
    Automation().Melde(neue->Description().empty() ? neue->Title()
                                                   : Verbinde(neue->Title(), u": ", neue->Description()),
                       Automation::AutomationLiveSetting::Polite);
    if (fokus &&
        !Enthaelt(eingabe->FokusElement())) // it was in the old page, or on a button that is disabled now
        eingabe->SucheFokus(*neue);
    PageChanged(*this, {alte, CurrentPage()});
    return true;
}

// The pages change --------------------------------------------------------------------------------

void Wizard::SeiteDazu(int32_t index) {
    // A page put at or before the current one pushes it back: with index_ 1 and a new page at 1,
    // the same page is current at 2. The first page of all turns -1 into 0 and becomes current.
    if (index_ < 0 || index <= index_)
        index_++;
    Aktualisiere();
}

/// The next one takes the place of the current page, or else the one before.
void Wizard::SeiteWeg(int32_t index) {
    if (index < index_ || (index == index_ && index > 0))
        index_--;
    // When the last page has gone this gives -1, which CurrentPage reports as null.
    index_ = std::min(index_, int32_t(Pages.Count()) - 1);
    Aktualisiere();
}

// What is seen ------------------------------------------------------------------------------------

void Wizard::OnApplyTemplate() {
    Control::OnApplyTemplate();
    const auto beiKlick = [this](std::u16string_view name, auto tu) {
        // A template may leave out a button; the others still work.
        if (auto* knopf = GetTemplateChild<ButtonBase>(name))
            knopf->AddHandler(ButtonBase::ClickEvent,
                              [this, tu](UIElement&, RoutedEventArgs& e) { // in its tree
                                  e.Handled = true;
                                  tu(*this);
                              });
    };
    beiKlick(u"PART_Zurueck", [](Wizard& w) { w.GoBack(); });
    // Decided at the click, not when the template is applied, because pages can come, go or be
    // left out in between. ZeigeKnoepfe changes the caption by the same test.
    beiKlick(u"PART_Weiter", [](Wizard& w) { w.IsLastPage() ? w.Finish() : w.GoNext(); });
    beiKlick(u"PART_Fertig", [](Wizard& w) { w.Finish(); });
    beiKlick(u"PART_Abbrechen", [](Wizard& w) { w.Cancel(); });
    Aktualisiere();
}

// Can run at any time, even before there is a template, because each part is checked for null.
// Running it twice changes nothing more.
void Wizard::Aktualisiere() {
    WizardPage* seite = CurrentPage();
    // Must come before FuelleSchritte, which reads it. It is never reset here, so a page the user
    // has gone back from still counts as completed.
    if (seite)
        seite->besucht_ = true;
    FuelleSchritte();
    if (auto* inhalt = GetTemplateChild<Border>(u"PART_Inhalt"); inhalt && inhalt->Child() != seite) {
        if (auto* frueherer = seite ? Als<Border>(seite->VisualParent()) : nullptr;
            frueherer && IstAbgeloest(*frueherer)) // the page outlives the templates that it is shown in
            frueherer->SetChild(nullptr);
        inhalt->SetChild(seite);
    }
    ZeigeTexte();
    ZeigeKnoepfe();
}

Size Wizard::ArrangeOverride(Size endgueltig) {
    const Size groesse = Control::ArrangeOverride(endgueltig);
    // The exchange notes the index on each pass and is true only after a change, so the user's own
    // scrolling isn't undone by later layouts. It waits for the arrangement because the step needs
    // a position before it can be scrolled to.
    if (const WizardPage* seite = CurrentPage(); std::exchange(gezeigter_, index_) != index_ && seite)
        seite->schritt_->BringIntoView(); // a long list scrolls
    return groesse;
}

std::vector<Ref<WizardStepItem>> Wizard::Schritte() const {
    std::vector<Ref<WizardStepItem>> schritte;
    // The current page is listed even if it has been left out meanwhile, so that the list still
    // shows where the user is.
    for (size_t i = 0; i < Pages.Count(); i++)
        if (Pages[i].IsIncluded() || int32_t(i) == index_)
            schritte.push_back(Pages[i].schritt_);
    return schritte;
}

void Wizard::FuelleSchritte() {
    int32_t nummer = 0;
    for (size_t i = 0; i < Pages.Count(); i++) {
        WizardPage& seite = Pages[i];
        // Each page keeps its step item for good; later refreshes only update it.
        if (!seite.schritt_)
            seite.schritt_ = Neu<WizardStepItem>(seite);
        WizardStepItem& schritt = *seite.schritt_;
        const bool jetzt = int32_t(i) == index_;
        schritt.SetTitel(seite.Title());
        // Adds 1 only for steps that are listed, by the same test as in Schritte. With the second
        // of three pages left out the numbers are 1, 1 and 2, and the repeated 1 isn't shown.
        schritt.SetNummer(nummer += seite.IsIncluded() || jetzt);
        schritt.SetFuehrtZurueck(int32_t(i) < index_);
        schritt.SetState(jetzt            ? WizardStepState::Current
                         : seite.besucht_ ? WizardStepState::Completed
                                          : WizardStepState::Upcoming);
    }
    if (auto* rahmen = GetTemplateChild<UIElement>(u"PART_Schritte"))
        rahmen->SetVisibility(WennSichtbar(ShowStepList()));
    if (auto* liste = GetTemplateChild<Layout::Panel>(u"PART_Schrittliste"))
        Layout::StelleIn(*liste, Schritte());
}

void Wizard::ZeigeTexte() {
    const auto zeige = [this](std::u16string_view name, const std::u16string& text) {
        auto* block = GetTemplateChild<TextBlock>(name);
        if (!block)
            return;
        block->SetText(text);
        // An empty text hides its block, so that no gap remains.
        block->SetVisibility(WennSichtbar(!text.empty()));
    };
    const WizardPage* seite = CurrentPage();
    zeige(u"PART_Titel", seite ? seite->Title() : std::u16string());
    zeige(u"PART_Beschreibung", seite ? seite->Description() : std::u16string());
    zeige(u"PART_Fehler", fehler_);
}

void Wizard::ZeigeKnoepfe() {
    const auto zeige = [this](std::u16string_view name, Standardtext text, bool aktiv, bool sichtbar = true) {
        auto* knopf = GetTemplateChild<ButtonBase>(name);
        if (!knopf)
            return;
        knopf->SetContent(Standardtexte::Text(text));
        knopf->SetIsEnabled(aktiv);
        knopf->SetVisibility(WennSichtbar(sichtbar));
    };
    const WizardPage* seite = CurrentPage();
    const bool weiter = seite && seite->CanGoNext();
    zeige(u"PART_Zurueck", Standardtext::Zurueck, CanGoBack());
    zeige(u"PART_Weiter", IsLastPage() ? Standardtext::FertigStellen : Standardtext::Weiter, weiter);
    // On the last page the button for going on already finishes, so a second one appears only
    // where the page allows an early end.
    zeige(u"PART_Fertig", Standardtext::FertigStellen, weiter, seite && seite->CanFinish() && !IsLastPage());
    zeige(u"PART_Abbrechen", Standardtext::Abbrechen, seite);
    // Assistive technology can thus give the reason on the very button that didn't lead on.
    if (auto* knopf = GetTemplateChild<ButtonBase>(u"PART_Weiter"))
        knopf->Automation().SetHelpText(fehler_);
}

void Wizard::BeiTaste(Eingabe::KeyEventArgs& e) {
    const bool ohne = e.Modifikatoren == ModifierKeys::None, alt = e.Modifikatoren == ModifierKeys::Alt;
    // A repeated Enter is swallowed, or holding the key would run through several pages.
    if (ohne && e.Key == Key::Enter && e.Wiederholung) {
        // held a moment too long
    } else if (ohne && e.Key == Key::Enter) {
        const auto* weiter = GetTemplateChild<ButtonBase>(u"PART_Weiter");
        // Returns without marking the key as handled, so that it stays open to others.
        if (!weiter || !weiter->IsEnabled())
            return;
        IsLastPage() ? Finish() : GoNext();
    } else if (ohne && e.Key == Key::Escape) {
        Cancel();
    } else if (alt && e.Key == Key::Left) {
        GoBack();
    } else if (alt && e.Key == Key::Right) {
        // Unlike Enter this never finishes: on the last page GoNext answers false and the user
        // stays there.
        GoNext();
    } else {
        return;
    }
    // Applies even when the move was refused, so that the key doesn't set off something else
    // further out.
    e.Handled = true;
}

} // namespace Tervan::UI::Controls
