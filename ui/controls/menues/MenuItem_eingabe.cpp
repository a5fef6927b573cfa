#include "basis/text/Unicode.h"
#include "ui/controls/menues/MenuBase.h"
#include "ui/controls/menues/Menuefolge.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

void MenuItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &MenuItem::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &MenuItem::BeiText);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &MenuItem::BeimDruck);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &MenuItem::BeimLoslassen);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &MenuItem::BeiBewegung);
    GotFocusEvent.RegisterClassHandler(Klasse(), [](MenuItem& eintrag, RoutedEventArgs& e) {
        if (e.Source == &eintrag)
            eintrag.BringIntoView(); // long menus scroll
    });
}

// Keys ----------------------------------------------------------------------------------------

char16_t MenuItem::Zeichen(Key taste) {
    if (taste >= Key::D0 && taste <= Key::D9)
        return u'0' + (int(taste) - int(Key::D0));
    if (taste >= Key::A && taste <= Key::Z)
        return u'A' + (int(taste) - int(Key::A));
    return 0;
}

char16_t MenuItem::ZeichenAusText(char32_t zeichen) {
    const bool ausserhalb = zeichen < 0x80 || zeichen > 0xFFFF; // the others come as keys
    return !ausserhalb && (IstBuchstabe(zeichen) || IstZiffer(zeichen)) ? char16_t(zeichen) : 0;
}

void MenuItem::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Source != this || e.Modifikatoren != ModifierKeys::None)
        return;
    const ItemsControl* besitzer = Besitzer();
    const char16_t zeichen = Zeichen(e.Key);
    e.Handled = (zeichen && besitzer && Menuefolge(*besitzer).ZugriffstasteDruecken(zeichen)) ||
                NimmTaste(Eingabe::Schreibrichtung::Waagrecht(*this, e.Key));
    if (e.Handled)
        MenuBase::VerschluckeText();
}

bool MenuItem::NimmTaste(Key taste) {
    switch (taste) {
    case Key::Enter:
    case Key::Space:
        Betaetige(true);
        return true;
    case Key::Escape:
        GeheHinaus();
        return true;
    case Key::Up:
    case Key::Down:
        if (IstInLeiste()) {
            if (HasItems())
                Betaetige(true);
        } else if (const ItemsControl* besitzer = Besitzer()) {
            if (auto* nachbar = Menuefolge(*besitzer).Nachbar(*this, taste == Key::Down ? 1 : -1))
                nachbar->Focus();
        }
        return true;
    case Key::Left:
    case Key::Right:
        return GeheSeitwaerts(taste);
    default:
        return false;
    }
}

void MenuItem::GeheHinaus() {
    if (IsSubmenuOpen())
        SetIsSubmenuOpen(false);
    else if (auto* eltern = Elterneintrag())
        eltern->HoleZurueck();
    else if (MenuBase* menue = Wurzel())
        menue->SchliesseAlle(true);
}

void MenuItem::HoleZurueck() {
    SetIsSubmenuOpen(false);
    Focus();
}

/// Through the levels of a submenu, and from its edges along the bar.
bool MenuItem::GeheSeitwaerts(Key taste) {
    MenuItem* eltern = Elterneintrag();
    if (taste == Key::Right && !IstInLeiste() && HasItems()) {
        Betaetige(true);
        return true;
    }
    if (taste == Key::Left && eltern && !eltern->IstInLeiste()) {
        eltern->HoleZurueck();
        return true;
    }
    MenuItem* kopf = this;
    for (int i = 0; i < MaxTiefe && kopf && !kopf->IstInLeiste(); i++)
        kopf = kopf->Elterneintrag();
    if (kopf)
        kopf->WechsleLeiste(taste == Key::Right ? 1 : -1);
    return kopf != nullptr;
}

/// To the neighbour in the bar; an open menu moves along.
void MenuItem::WechsleLeiste(int richtung) {
    const ItemsControl* leiste = Besitzer();
    MenuItem* nachbar = leiste ? Menuefolge(*leiste).Nachbar(*this, richtung) : nullptr;
    if (!nachbar)
        return;
    const bool warOffen = IsSubmenuOpen();
    SetIsSubmenuOpen(false);
    nachbar->Focus();
    if (warOffen && nachbar->HasItems())
        nachbar->Betaetige(true);
}

void MenuItem::BeiText(Eingabe::TextInputEventArgs& e) {
    if (e.Source != this || e.Modifikatoren != ModifierKeys::None)
        return;
    const ItemsControl* besitzer = Besitzer();
    const char16_t zeichen = ZeichenAusText(e.Zeichen);
    e.Handled = zeichen && besitzer && Menuefolge(*besitzer).ZugriffstasteDruecken(zeichen);
}

// Pointers --------------------------------------------------------------------------------------

/// Whether the event belongs to this entry and not to one of its submenu.
bool MenuItem::GehoertHierher(const Eingabe::PointerEventArgs& e) const {
    return e.Source && e.Source->Naechstes<MenuItem>() == this;
}

bool MenuItem::IstGetroffen(const Eingabe::PointerEventArgs& e) const {
    return e.GeaenderteTaste == ZeigerTasten::Links && GehoertHierher(e);
}

void MenuItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (!IstGetroffen(e))
        return;
    e.Handled = true;
    if (!HasItems())
        return; // clicks when the button is released
    // Others have opened already when the pointer came, and whoever clicks then wants to see them.
    SetIsSubmenuOpen(!IstInLeiste() || !IsSubmenuOpen());
    if (MenuBase* menue = Wurzel(); menue && !IsSubmenuOpen())
        menue->SchliesseAlle(true);
}

/// The press may have begun elsewhere, as on the entry that opened the menu.
void MenuItem::BeimLoslassen(Eingabe::PointerEventArgs& e) {
    if (HasItems() || !IstGetroffen(e))
        return;
    e.Handled = true;
    if (!MenuBase::IstOeffnenderKlick(*this, e))
        OnClick();
}

/// Not with PointerEntered: an entry may come under a pointer that rests, while the keys lead through the
/// menu.
void MenuItem::BeiBewegung(Eingabe::PointerEventArgs& e) {
    const ItemsControl* besitzer = Besitzer();
    if (!IsEnabled() || !besitzer || !GehoertHierher(e))
        return;
    const Menuefolge geschwister(*besitzer);
    if (IstInLeiste() && !geschwister.HatOffenes())
        return;
    Focus();
    if (HasItems())
        SetIsSubmenuOpen(true);
    else
        geschwister.SchliesseUntermenues();
}

} // namespace Tervan::UI::Controls
