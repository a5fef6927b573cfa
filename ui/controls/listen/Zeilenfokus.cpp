/*
 * Turns keys and typed text into a row, moves the selection there and lets the focus follow. Ziel
 * or the text search names an index, Navigiere brings it into the list and past disabled rows, and
 * Fokussiere scrolls there. A row that gets its container only in the next layout receives the
 * focus in NachOrdnen, so that must run after each arrange. Until then the list holds the focus
 * and is the tab stop.
 */
#include "ui/controls/listen/Zeilenfokus.h"

#include "ui/controls/listen/Selector.h"
#include "ui/controls/listen/Textergaenzung.h"
#include "ui/controls/listen/Waehlbar.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {

using Automation::Peers::UIElementAutomationPeer;
using Eingabe::Key;

namespace {

constexpr int32_t MaxSuche = 1'000'000; // a fraction of a second

bool IstGewaehlt(UIElement& zeile) {
    // Asked through the automation peer, so it works without knowing the type of the container.
    return Hat(UIElementAutomationPeer::CreatePeerForElement(zeile).GetZustand(),
               Automation::AutomationZustand::Ausgewaehlt);
}

} // namespace

// The current row goes first, then the selected one, then the first of the list.
int32_t Zeilenfokus::Index() const {
    if (auswahl_.Aktuell() >= 0)
        return auswahl_.Aktuell();
    auto* auswaehler = Als<Selector>(&liste_);
    if (auswaehler && auswaehler->SelectedIndex() >= 0)
        return auswaehler->SelectedIndex();
    return liste_.AnzeigeAnzahl() > 0 ? 0 : -1;
}

int32_t Zeilenfokus::ZeilenJeSeite() const {
    auto* roller = liste_.Roller();
    const double hoehe = liste_.ZeilenHoehe(Index());
    // One row less than fit, so that a row stays in sight as a landmark: 200 / 20 gives 9. It is
    // at least 1, also when the height is unknown, so a page key still moves.
    return roller && hoehe > 0 ? std::max(2, GanzInt(roller->ActualHeight() / hoehe)) - 1 : 1;
}

std::optional<int32_t> Zeilenfokus::Ziel(Key taste) const {
    const int64_t fokus = Index();
    // Reckoned in 64 bits, as the sum could overflow near INT32_MAX. Results outside the list are
    // left for Navigiere to clamp.
    auto um = [&](int64_t weit) { return int32_t(Begrenze<int64_t>(fokus + weit, -1, INT32_MAX)); };
    switch (taste) {
    case Key::Up:
        return um(-1);
    case Key::Down:
        return um(1);
    case Key::PageUp:
        return um(-ZeilenJeSeite());
    case Key::PageDown:
        return um(ZeilenJeSeite());
    case Key::Home:
        return 0;
    case Key::End:
        return INT32_MAX;
    default:
        return std::nullopt;
    }
}

void Zeilenfokus::Navigiere(int32_t index, Eingabe::ModifierKeys tasten) {
    const int32_t anzahl = liste_.AnzeigeAnzahl();
    if (anzahl == 0)
        return;
    const int32_t ort = std::clamp(index, 0, anzahl - 1);
    // The search goes on in the direction of the movement, so that a disabled row is passed over
    // and doesn't send the user back.
    const int32_t ziel = Waehlbar::Ab(liste_, ort, ort < Index() ? -1 : 1);
    if (ziel < 0)
        return;
    // Held by a reference, as the selection can run code that removes the row. Its state is noted
    // beforehand, since afterwards nobody could tell what has changed.
    const Ref<UIElement> zeile = liste_.ItemContainerGenerator.ContainerFromIndex(ziel);
    const bool stehtDa = zeile && zeile->IsFocused() && !IstGewaehlt(*zeile);
    const Ref<Objekt> element = liste_.LiesElement(ziel);
    auswahl_.Navigiere(ziel, tasten);
    int32_t jetzt = std::min(ziel, liste_.AnzeigeAnzahl() - 1); // others may have come or gone meanwhile
    // If the current row still shows the same item, its index counts, even when rows inserted
    // above have shifted it.
    if (const int32_t aktuell = auswahl_.Aktuell();
        aktuell >= 0 && aktuell < liste_.AnzeigeAnzahl() && Gleich(liste_.LiesElement(aktuell), element))
        jetzt = aktuell;
    if (jetzt < 0)
        return;
    Fokussiere(jetzt);
    if (stehtDa && IstGewaehlt(*zeile)) // readers only tell where the focus goes
        zeile->Automation().Melde(Textergaenzung::TextVon(liste_.LiesElement(jetzt)),
                                  Automation::AutomationLiveSetting::Polite);
}

void Zeilenfokus::Tippe(Eingabe::TextInputEventArgs& e) {
    // Where nothing is selected yet, the row with the focus may be the one that is meant.
    const bool auchDiese = auswahl_.IstLeer() && auswahl_.Modus() != SelectionMode::Multiple;
    // With the focus on row 4 the search is given 3, so that row 4 itself can match.
    if (const int32_t index = tippsuche_.Finde(e, liste_, Index() - (auchDiese ? 1 : 0), MaxSuche);
        index >= 0) {
        e.Handled = true;
        Navigiere(index, Eingabe::ModifierKeys::None);
    }
}

bool Zeilenfokus::GehoertZumTippen(const Eingabe::KeyEventArgs& e) const {
    if (e.Key != Key::Space || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return false;
    return tippsuche_.GehtWeiterMitLeerzeichen(e.Zeit, liste_, MaxSuche);
}

bool Zeilenfokus::GehoertDerListe(const UIElement& liste, const Eingabe::KeyEventArgs& e) {
    if (e.Source == &liste || (e.Source && ItemsControl::ItemsControlFromItemContainer(*e.Source) == &liste))
        return true;
    return e.Key == Key::Up || e.Key == Key::Down || e.Key == Key::PageUp || e.Key == Key::PageDown ||
           e.Key == Key::Home || e.Key == Key::End;
}

void Zeilenfokus::Fokussiere(int32_t index) {
    // Scrolling goes first, as it may be what makes the container exist.
    liste_.BringIndexIntoView(index);
    if (UIElement* zeile = liste_.ItemContainerGenerator.ContainerFromIndex(index))
        zeile->Focus();
    liste_.InvalidateArrange(); // a row that comes only then gets the focus there
}

void Zeilenfokus::ReicheWeiter() {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(liste_);
    const bool zurueck = eingabe && eingabe->LaesstFokus(); // to a list that shows other rows by now
    // haelt_ is set while NachOrdnen gives the focus to the list; handing it on then would undo
    // that.
    if (const int32_t index = Index(); index >= 0 && !haelt_ && !zurueck)
        Fokussiere(index);
}

void Zeilenfokus::Uebernimm(UIElement& zeile) {
    const int32_t index = liste_.ItemContainerGenerator.IndexFromContainer(zeile),
                  aktuell = auswahl_.Aktuell();
    // Compared before letzte_ is overwritten: the same row gets the focus again although a current
    // one exists.
    const bool wieder = letzte_ == &zeile && aktuell >= 0;
    letzte_ = Schwach<UIElement>(&zeile);
    if (index >= 0 && index != aktuell) {
        if (wieder) // a list that was hidden gets it back, and another row has become the current one
            liste_.InvalidateArrange();
        else
            auswahl_.SetzeAktuell(index);
    }
    SetzeTabHalte();
}

void Zeilenfokus::NachOrdnen() {
    SetzeTabHalte();
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(liste_);
    UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    UIElement* zeile = liste_.ItemContainerGenerator.ContainerFromIndex(Index());
    const bool hier =
        fokus && (fokus == &liste_ || ItemsControl::ItemsControlFromItemContainer(*fokus) == &liste_);
    // Also returns when there is neither focus nor row. Focus that lies elsewhere is not pulled
    // into the list.
    if (fokus == zeile || !hier)
        return;
    if (zeile) {
        zeile->Focus();
    } else if (fokus != &liste_) { // that row shows something else by now
        haelt_ = true;
        Endlich([&] { liste_.Focus(); }, [&] { haelt_ = false; });
    }
}

void Zeilenfokus::SetzeTabHalte() {
    const UIElement* fokus = liste_.ItemContainerGenerator.ContainerFromIndex(Index());
    auto setze = [](UIElement& element, bool haelt) {
        element.SetValue(UIElement::IsTabStopProperty, haelt, Vorrang::Theme);
    };
    // Each existing row is set, so the previous stop is cleared. The list is a stop only while the
    // focus row has no container, which leaves one stop in all.
    liste_.FuerContainer([&](UIElement& zeile) { setze(zeile, &zeile == fokus); });
    setze(liste_, !fokus);
}

} // namespace Tervan::UI::Controls
