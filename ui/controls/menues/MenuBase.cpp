/*
 * Keeps track of the open menus of a thread and closes them when something else opens or is
 * pressed. A menu signs in through `Angemeldet`, and presses in any window pass through
 * `DruckIrgendwo`, which closes the menus the press doesn't belong to. The list, the last press
 * and the mark for swallowed text are thread-local, so menus of all windows on a thread share
 * them. Menus and press targets are held weakly and can vanish at any time.
 */
#include "ui/controls/menues/MenuBase.h"

#include "ui/controls/menues/Menuefolge.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::FocusManager;

namespace {

/// The menus of this thread of which something may be open, the last opened at the end.
thread_local std::vector<Schwach<MenuBase>> angemeldeteMenues;
// Set by `VerschluckeText` while a key is being handled, it stops the text input that follows. The
// next key going down or up clears it in the preview pass, before an entry can handle that key and
// set it again.
constinit thread_local bool textVerschlucken = false;

struct Druck {
    Schwach<UIElement> Ziel;
    Point Ort;
};
// Written at each press and read at the release by `IstOeffnenderKlick`.
thread_local Druck letzterDruck;

} // namespace

void MenuBase::RichteKlasseEin() {
    const Typ& fenster = Fensterwurzel::Klasse();
    PreviewPointerPressedEvent.RegisterClassHandler(fenster, &MenuBase::DruckIrgendwo, true);
    auto naechsteTaste = [](Fensterwurzel&, RoutedEventArgs&) { textVerschlucken = false; };
    PreviewKeyDownEvent.RegisterClassHandler(fenster, naechsteTaste, true);
    PreviewKeyUpEvent.RegisterClassHandler(fenster, naechsteTaste, true);
    PreviewTextInputEvent.RegisterClassHandler(
        fenster, [](Fensterwurzel&, RoutedEventArgs& e) { e.Handled = textVerschlucken; });

    // What an open menu doesn't know reaches nothing behind it: no default button, no list that scrolls, no
    // next tab stop.
    auto behalte = [](MenuBase& menue, RoutedEventArgs& e) { e.Handled = menue.IstOffen(); };
    KeyDownEvent.RegisterClassHandler(Klasse(), [](MenuBase& menue, Eingabe::KeyEventArgs& e) {
        if (menue.IstOffen())
            e.SchirmeAb();
    });
    TextInputEvent.RegisterClassHandler(Klasse(), behalte);
}

void MenuBase::Aufbau() {
    ItemsControl::Aufbau();
    // `HatFokus` recognises the focus on an entry by this scope.
    FocusManager::SetIsFocusScope(*this, true);
    Automation().SetRolle(Automation::AutomationRolle::Menue);
}

// Entries -----------------------------------------------------------------------------------

bool MenuBase::IsItemItsOwnContainerOverride(Objekt* item) const {
    // These stand in the list as they are; anything else is wrapped in a new `MenuItem`.
    return Als<MenuItem>(item) || Als<Separator>(item);
}

Ref<UIElement> MenuBase::GetContainerForItemOverride() { return Neu<MenuItem>(); }

void MenuBase::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    MenuItem::Vorbereiten(*this, container, item);
}

// Closing -------------------------------------------------------------------------------------

bool MenuBase::HatFokus() const {
    const auto* eingabe = EingabeVerwaltung::Von(*this);
    UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    return fokus && (fokus == this || &FocusManager::GetFocusScope(*fokus) == this);
}

void MenuBase::SchliesseAlle(bool fokusZurueck) {
    SignalArgs::Bereich bereich;
    Menuefolge(*this).SchliesseUntermenues();
    if (fokusZurueck)
        FocusManager::FokusZurueck(*this);
}

// Only open submenus count here, not a focus on the menu itself.
bool MenuBase::IstOffen() const { return Menuefolge(*this).HatOffenes(); }

void MenuBase::Angemeldet() {
    // Taken out and added again, a menu stands in the list once and at the end, as the last
    // opened.
    std::erase(angemeldeteMenues, this);
    angemeldeteMenues.emplace_back(this);
    if (const auto* fenster = Fensterwurzel::Von(*this))
        SchliesseOffene(*fenster, this);
}

bool MenuBase::SchliesseOffene(const Fensterwurzel& fenster, const Visual* ausserVon) {
    std::erase_if(angemeldeteMenues, [](const Schwach<MenuBase>& m) {
        const Ref<MenuBase> menue = m.Hole();
        return !menue || !menue->IstOffen();
    });
    bool geschlossen = false;
    // Closing can run code that signs menus in or out, so the loop goes over a copy. Each weak
    // reference is resolved again, since closing one menu may be the end of another.
    const auto menues = angemeldeteMenues;
    // The last opened closes first.
    for (auto m = menues.rbegin(); m != menues.rend(); ++m)
        if (const Ref<MenuBase> menue = m->Hole();
            menue && Fensterwurzel::Von(*menue) == &fenster && !menue->Umfasst(ausserVon)) {
            menue->SchliesseAlle(true);
            geschlossen = true;
        }
    return geschlossen;
}

void MenuBase::DruckIrgendwo(Fensterwurzel& fenster, Eingabe::PointerEventArgs& e) {
    // Recorded before the early return, so that presses that close nothing are known to
    // `IstOeffnenderKlick` too.
    letzterDruck = {Schwach<UIElement>(e.Source), e.Position};
    // The right button may open the next menu, and lists then have to select what that is for.
    if (!SchliesseOffene(fenster, e.Source) || e.GeaenderteTaste == Eingabe::ZeigerTasten::Rechts)
        return;
    e.Handled = true;
    // What is clicked doesn't act, so the keyboard stays where it was, unless that is a text to write in.
    if (auto* eingabe = EingabeVerwaltung::Von(fenster); eingabe && !eingabe->Texteingabe().Aktiv)
        eingabe->LasseFokus();
}

bool MenuBase::IstOeffnenderKlick(const UIElement& eintrag, const Eingabe::PointerEventArgs& e) {
    constexpr double wackeln = 4;
    const Point weg = e.Position - letzterDruck.Ort;
    // The larger of the two distances counts. From a press at (100, 100), a release at (103, 96)
    // gives 4 and is still the same click; one at (105, 100) gives 5 and is a choice. A press that
    // began inside the entry never counts as the opening click.
    return std::max(std::abs(weg.X), std::abs(weg.Y)) <= wackeln &&
           !eintrag.Enthaelt(letzterDruck.Ziel.Hole().get());
}

Ref<UIElement> MenuBase::Eintragsrolle(VorlagenKontext& kontext) {
    auto rolle = Neu<Layout::ScrollViewer>();
    rolle->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rolle->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
    rolle->SetContent(ElementPanel(kontext));
    return rolle;
}

void MenuBase::VerschluckeText() { textVerschlucken = true; }

} // namespace Tervan::UI::Controls
