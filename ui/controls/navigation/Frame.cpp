/*
 * Swaps the content of the frame and remembers the way in two stacks, with aktuell_ for the entry
 * on show. Navigate, GoBack and GoForward all pass through Gehe, which bars nested navigation and
 * handles exceptions, and then through Wechsle, which asks the handlers, gets the content and
 * moves the entries.
 */
#include "ui/controls/navigation/Frame.h"

#include "ui/controls/navigation/Page.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Frame, CanGoBackPropertyKey);
TERVAN_DEFINIERE(Frame, CanGoForwardPropertyKey);

void Frame::RichteKlasseEin() {
    UebergangProperty.OverrideMetadata(Klasse(), UebergangsArt::GeteilteAchse);
    HorizontalContentAlignmentProperty.OverrideMetadata(Klasse(), UI::HorizontalAlignment::Stretch);
    VerticalContentAlignmentProperty.OverrideMetadata(Klasse(), UI::VerticalAlignment::Stretch);
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ZurueckEvent.RegisterClassHandler(Klasse(), &Frame::BeiZurueck);
}

void Frame::Aufbau() {
    TransitioningContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    SetClipToBounds(true);
}

bool Frame::Navigate(Ref<Objekt> inhalt, Ref<Objekt> parameter) {
    return Gehe({std::move(parameter), std::move(inhalt), {}}, NavigationMode::New);
}

bool Frame::Navigate(std::function<Ref<Objekt>()> fabrik, Ref<Objekt> parameter) {
    return Gehe({std::move(parameter), nullptr, std::move(fabrik)}, NavigationMode::New);
}

// Hands over a copy of the top entry. Wechsle pops the original only once there is content, so a
// cancelled step leaves the stack as it was.
bool Frame::GoBack() { return !zurueck_.empty() && Gehe(zurueck_.back(), NavigationMode::Back); }

bool Frame::GoForward() { return !vor_.empty() && Gehe(vor_.back(), NavigationMode::Forward); }

bool Frame::Gehe(PageStackEntry eintrag, NavigationMode modus) {
    PruefeZugriff();
    // A handler that navigates during a navigation ends up here. If it lets the exception out, the
    // outer call catches it and reports it through NavigationFailed.
    if (navigiert_)
        throw InvalidOperationException(
            u"Navigieren aus einem Navigationsereignis heraus ist nicht erlaubt.");
    SignalArgs::Bereich bereich;
    navigiert_ = true;
    bool ergebnis = false;
    Endlich(
        [&] {
            try {
                ergebnis = Wechsle(std::move(eintrag), modus);
            } catch (...) {
                NavigationFailedEventArgs e{std::current_exception()};
                NavigationFailed(*this, e);
                if (!e.Handled && !Anwendung::MeldeAusnahme(e.Exception))
                    throw;
            }
        },
        [&] { navigiert_ = false; });
    return ergebnis;
}

bool Frame::Wechsle(PageStackEntry eintrag, NavigationMode modus) {
    NavigatingCancelEventArgs frage;
    frage.Parameter = eintrag.Parameter;
    frage.NavigationMode = modus;
    Navigating(*this, frage);
    if (frage.Cancel)
        return false;
    const Ref<Objekt> alt = Content();
    // A kept instance comes before the factory. The factory runs before the stacks are touched, so
    // they stay intact if it throws or gives null.
    const Ref<Objekt> neu = !eintrag.Instanz && eintrag.Fabrik ? eintrag.Fabrik() : eintrag.Instanz;
    if (!neu)
        return false;

    // Going back from C with A and B behind it pops B and puts C on vor_, leaving A in zurueck_.
    if (modus != NavigationMode::New)
        (modus == NavigationMode::Back ? zurueck_ : vor_).pop_back();
    if (aktuell_)
        Lege(modus == NavigationMode::Back ? vor_ : zurueck_, *std::move(aktuell_), alt);
    if (modus == NavigationMode::New)
        vor_.clear();
    eintrag.Behalte(neu);
    aktuell_ = eintrag;

    // The old page is released before the new one is bound; if both are the same page, it keeps
    // its frame.
    if (auto* seite = Als<Page>(alt))
        seite->frame_ = nullptr;
    if (auto* seite = Als<Page>(neu))
        seite->frame_ = Schwach<Objekt>(this);
    SetIsTransitionReversed(modus == NavigationMode::Back);
    SetContent(neu);
    SetCanGoBack(!zurueck_.empty());
    SetCanGoForward(!vor_.empty());
    Navigated(*this, {neu, eintrag.Parameter, modus});
    return true;
}

/// What can be made anew is kept only when it is a page that asks for that.
void Frame::PageStackEntry::Behalte(const Ref<Objekt>& inhalt) {
    const auto* seite = Als<Page>(inhalt);
    Instanz = !Fabrik || (seite && seite->NavigationCacheMode() != NavigationCacheMode::Disabled) ? inhalt
                                                                                                  : nullptr;
}

void Frame::Lege(Stapel& stapel, PageStackEntry eintrag, const Ref<Objekt>& inhalt) {
    constexpr size_t hoechstens = 100;
    // Decided on leaving, so a cache mode that the page set while it was shown still counts.
    eintrag.Behalte(inhalt);
    stapel.push_back(std::move(eintrag));
    if (stapel.size() > hoechstens)
        stapel.pop_front();
}

} // namespace Tervan::UI::Controls
