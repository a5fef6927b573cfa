/*
 * Leads the keyboard into the menu bar of a window and out again, and finds the bar that a system
 * with its own menu bar takes over. The handlers are registered on the window class and look for
 * the bar anew with each key, so no menu has to sign in with its window. Alt works in two steps
 * that share `altWartet`: the key going down sets it, another key or a press clears it, and the
 * release uses it up and switches. F10 leaves a menu in the preview pass, but enters one only when
 * the key comes through unhandled.
 */
#include "ui/controls/menues/Menu.h"

#include "ui/controls/menues/Menuefolge.h"
#include "ui/controls/menues/NativeEintraege.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Automation::Peers {

// Only `OnCreateAutomationPeer` of `Menu` creates this peer here, and the unchecked cast of the
// owner relies on that.
class MenuAutomationPeer final : public UIElementAutomationPeer {
    TERVAN_KLASSE(MenuAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;
    AutomationRolle GetRolle() const override {
        return static_cast<Controls::Menu&>(Owner()).IsMainMenu() ? AutomationRolle::Menueleiste
                                                                  : UIElementAutomationPeer::GetRolle();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

TERVAN_DEFINIERE(Menu, IsMainMenuProperty, .DefaultValue = true);
TERVAN_DEFINIERE(Menu, SystemleisteProperty, .DefaultValue = true, .Changed = &Menu::InvalidateMeasure);

namespace {

/// An Alt key went down, and nothing else has been pressed since.
constinit thread_local bool altWartet = false;

bool IstAlt(Key taste) { return taste == Key::LeftAlt || taste == Key::RightAlt; }

// What a check wants done with the visual it was given. `Vorbei` drops everything beneath that
// visual as well.
enum class Suchschritt : uint8_t {
    Gefunden,
    Hinein, // it may stand further down
    Vorbei,
};

/// Looks through the content of a window from the outside in; `pruefe` says for each visual how to go on.
template <typename F>
Menu* SucheMenue(const Fensterwurzel& fenster, F&& pruefe) {
    // Bounds the queue, not only the visits: once it holds this many visuals, no more children are
    // added, and a menu among those left out isn't found.
    constexpr size_t maxBesuche = 100'000;
    std::vector<Visual*> reihe;
    if (fenster.Inhalt())
        reihe.push_back(fenster.Inhalt());
    // The queue grows inside the loop, so it goes by index; an iterator would dangle after a
    // reallocation. Children go to the end, which makes the menu nearest to the window's content
    // win, and the first one among those of equal depth.
    for (size_t i = 0; i < reihe.size(); i++) {
        Visual& v = *reihe[i];
        const Suchschritt schritt = pruefe(v);
        // The cast is unchecked: `pruefe` may answer `Gefunden` only for a visual that is a
        // `Menu`.
        if (schritt == Suchschritt::Gefunden)
            return static_cast<Menu*>(&v);
        if (schritt == Suchschritt::Hinein)
            for (size_t k = 0; k < v.VisualChildrenCount() && reihe.size() < maxBesuche; k++)
                reihe.push_back(&v.GetVisualChild(k));
    }
    return nullptr;
}

} // namespace

void Menu::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // its entries can have the focus
    ItemsPanelProperty.OverrideMetadata(Klasse(), Neu<ItemsPanelTemplate>([] {
                                            auto panel = Neu<Layout::StackPanel>();
                                            panel->SetOrientation(Layout::Orientation::Horizontal);
                                            return panel;
                                        }));
    const Typ& fenster = Fensterwurzel::Klasse();
    // `TasteImFenster` looks at `e.Handled` itself, because a key that is already handled must
    // still end the wait for Alt. `TasteUebrig` and `TextImFenster` assign `e.Handled` outright
    // and would take back a true if they were registered in the same way.
    PreviewKeyDownEvent.RegisterClassHandler(fenster, &Menu::TasteImFenster, true);
    KeyDownEvent.RegisterClassHandler(fenster, &Menu::TasteUebrig);
    PreviewKeyUpEvent.RegisterClassHandler(fenster, &Menu::TasteLosImFenster, true);
    PreviewPointerPressedEvent.RegisterClassHandler(fenster, &Menu::DruckImFenster, true);
    PreviewTextInputEvent.RegisterClassHandler(fenster, &Menu::TextImFenster);
    Dienste::ISystemmenue::Suche = [](const Fensterwurzel& f) { return Ref<Objekt>(Systemmenue(f)); };
}

ControlTemplate* Menu::StandardVorlage() const {
    // One template serves all menus. The static reference keeps it alive, which the raw pointer
    // returned below depends on.
    static const auto vorlage = ControlTemplate::Fuer<Menu>([](Menu&, VorlagenKontext& kontext) {
        auto rahmen = Neu<Border>();
        kontext.Binde(*rahmen, Border::BackgroundProperty, BackgroundProperty);
        kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
        rahmen->SetChild(ElementPanel(kontext));
        return rahmen;
    });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> Menu::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::MenuAutomationPeer>(*this);
}

// The keys of the window ------------------------------------------------------------------

void Menu::VergissAlt() { altWartet = false; }

/// Others that are held, such as Shift, have their own meaning together with Alt.
void Menu::TasteImFenster(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e) {
    // True with no modifier or with Alt alone, so it doesn't matter whether the event counts the
    // Alt key just pressed: None | Alt is Alt, but Shift | Alt isn't.
    const bool allein = (e.Modifikatoren | ModifierKeys::Alt) == ModifierKeys::Alt;
    // Runs for each key, ahead of the early return, so any other key ends the wait. A repeat ends
    // it too: after Alt was held long enough to repeat, its release does nothing.
    altWartet = IstAlt(e.Key) && allein && !e.Wiederholung;
    if (IstAlt(e.Key) || e.Handled)
        return;
    // Only the way out is taken here. Handling the key keeps `TasteUebrig` from leading straight
    // back in; with no menu to leave, F10 goes on to the focused element first.
    if (e.Key == Key::F10 && e.Modifikatoren == ModifierKeys::None)
        e.Handled = VerlasseMenuemodus(fenster);
    else if (e.Modifikatoren == ModifierKeys::Alt)
        e.Handled = ZugriffstasteImFenster(fenster, MenuItem::Zeichen(e.Key));
}

/// F10 leads into the menu when nobody else has a use for it; terminals and debuggers have.
void Menu::TasteUebrig(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e) {
    if (e.Key == Key::F10 && e.Modifikatoren == ModifierKeys::None)
        e.Handled = UmschaltenMenuemodus(fenster);
}

void Menu::TasteLosImFenster(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e) {
    const bool gilt =
        !e.Abgebrochen && !Hat(e.Modifikatoren, ModifierKeys::Alt); // else it is meant for the next key
    // The order of the conditions matters. The release of another key leaves `altWartet` alone,
    // while that of an Alt key uses it up even when `gilt` is false, so a cancelled release can't
    // take effect later.
    if (IstAlt(e.Key) && std::exchange(altWartet, false) && gilt && UmschaltenMenuemodus(fenster))
        e.Handled = true;
}

void Menu::TextImFenster(Fensterwurzel& fenster, Eingabe::TextInputEventArgs& e) {
    if (e.Modifikatoren == ModifierKeys::Alt)
        e.Handled = ZugriffstasteImFenster(fenster, MenuItem::ZeichenAusText(e.Zeichen));
}

bool Menu::ZugriffstasteImFenster(const Fensterwurzel& fenster, char16_t zeichen) {
    // A zero character stands for a key without an access key and ends the search before it
    // starts.
    const Menu* menue = zeichen ? Hauptmenue(fenster) : nullptr;
    return menue && Menuefolge(*menue).ZugriffstasteDruecken(zeichen);
}

/// A press beside the menu bar leads out of it, also where nothing else takes the focus.
void Menu::DruckImFenster(Fensterwurzel& fenster, Eingabe::PointerEventArgs& e) {
    // Alt held during a click belongs to the click, so its release must not lead into the menu.
    VergissAlt();
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(fenster);
    const UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    // The press isn't marked as handled here, so it still reaches what was pressed.
    if (auto* menue = fokus ? fokus->Naechstes<Menu>() : nullptr; menue && !menue->Umfasst(e.Source))
        menue->SchliesseAlle(true);
}

/// Into the menu bar, or out of it.
bool Menu::UmschaltenMenuemodus(const Fensterwurzel& fenster) {
    // Leaving comes first: a key that has closed something must not open the bar in the same
    // stroke.
    if (VerlasseMenuemodus(fenster))
        return true;
    Menu* menue = Hauptmenue(fenster);
    return menue && Menuefolge(*menue).FokussiereErsten();
}

/// False when nobody is in a menu.
bool Menu::VerlasseMenuemodus(const Fensterwurzel& fenster) {
    // This takes in every registered menu of the window, not just the bar. What remains for the
    // lines below is a bar that has the focus with nothing open, which `SchliesseOffene` doesn't
    // count as open.
    if (SchliesseOffene(fenster))
        return true;
    Menu* menue = Hauptmenue(fenster);
    if (!menue || !menue->HatFokus())
        return false;
    menue->SchliesseAlle(true);
    return true;
}

Menu* Menu::Hauptmenue(const Fensterwurzel& fenster) {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(fenster);
    // A hidden visual rules out all that stands in it. A menu that is disabled or out of reach of
    // the keys is merely passed over, and the search goes on to the next. Without an input manager
    // nothing qualifies.
    return SucheMenue(fenster, [&](const Visual& v) {
        if (v.Visibility() != UI::Visibility::Visible)
            return Suchschritt::Vorbei;
        const auto* menue = Als<Menu>(&v);
        return menue && menue->IsMainMenu() && menue->IsEnabled() && eingabe && eingabe->ErreichenTasten(v)
                   ? Suchschritt::Gefunden
                   : Suchschritt::Hinein;
    });
}

// The bar of the system -------------------------------------------------------------------

Menu* Menu::Systemmenue(const Fensterwurzel& fenster) {
    // Unlike `Hauptmenue`, this asks neither for an enabled menu nor for one the keys can reach.
    // `SetzeImSystem` collapses the bar, so visibility alone would lose it as soon as it had
    // moved. A local value for the visibility means that the hiding has another cause, and then
    // the bar doesn't count.
    return SucheMenue(fenster, [](const Visual& v) {
        const bool sichtbar = v.Visibility() == UI::Visibility::Visible;
        const auto* menue = Als<Menu>(&v);
        // One that only its place in the system has hidden still counts.
        if (menue && menue->IsMainMenu() && menue->Systemleiste() &&
            (sichtbar || (menue->imSystem_ && !menue->HasLocalValue(VisibilityProperty))))
            return Suchschritt::Gefunden;
        return sichtbar ? Suchschritt::Hinein : Suchschritt::Vorbei;
    });
}

void Menu::SetzeImSystem(bool imSystem) {
    // Repeated calls with the same value end here, without touching the visibility.
    if (std::exchange(imSystem_, imSystem) == imSystem)
        return;
    // The theme level keeps this apart from a visibility set locally, which `Systemmenue` tells by
    // `HasLocalValue`. Clearing the same level takes back only what was set here.
    if (imSystem)
        SetValue(VisibilityProperty, UI::Visibility::Collapsed, Vorrang::Theme);
    else
        ClearValue(VisibilityProperty, Vorrang::Theme);
}

// The qualified name reaches the free function; unqualified, the call would find this member.
std::vector<Dienste::NativerMenueeintrag> Menu::NativeEintraege() { return Controls::NativeEintraege(*this); }

} // namespace Tervan::UI::Controls
