/*
 * Shows a menu on the overlay layer of a window and takes it away again. IsOpen is the switch: its
 * change calls Zeige or Verberge, which put a KontextEintrag on the layer or remove it. The entry
 * holds the menu strongly while the menu knows the entry only weakly, and that weak reference also
 * tells whether there is something to close or to arrange anew. During layout the entry asks Lage
 * for the place. BeiTaste and BeiText bring the focus from the menu itself to its entries.
 */
#include "ui/controls/menues/ContextMenu.h"

#include "ui/controls/menues/Menuefolge.h"
#include "ui/controls/menues/NativeEintraege.h"
#include "ui/controls/ueberlagerung/Nebeneintrag.h"
#include "ui/core/Anwendung.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

TERVAN_DEFINIERE(ContextMenu, IsOpenProperty, .Changed = &ContextMenu::IsOpenGeaendert);
TERVAN_DEFINIERE(ContextMenu, PlacementTargetProperty, .Changed = &ContextMenu::OrtGeaendert);
TERVAN_DEFINIERE(ContextMenu, PlacementProperty, .DefaultValue = PlacementMode::Absolute,
                 .Changed = &ContextMenu::OrtGeaendert, .Validate = IstMitglied<PlacementMode>);
TERVAN_DEFINIERE(ContextMenu, HorizontalOffsetProperty, .Changed = &ContextMenu::OrtGeaendert);
TERVAN_DEFINIERE(ContextMenu, VerticalOffsetProperty, .Changed = &ContextMenu::OrtGeaendert);

/// Carries the menu on the layer of the window.
class ContextMenu::KontextEintrag final : public Nebeneintrag {
    TERVAN_KLASSE(KontextEintrag, Nebeneintrag, u"Tervan.UI.Controls")

public:
    KontextEintrag(UIElement& ziel, ContextMenu& menue) : Nebeneintrag(ziel), menue_(&menue) {
        SetSchliesstAusserhalb(true);
    }

protected:
    bool HitTestCore(Point) override { return false; } // presses elsewhere are for MenuBase
    Point Platziere(Size ebene, Size& kind) override { return menue_->Lage(ebene, kind); }
    // A request to close goes up one level at a time, while the loss of the owner closes the whole
    // menu.
    void OnSchliessenVerlangt() override { menue_->GeheHinaus(); }
    void OnBesitzerVerloren() override { menue_->SetIsOpen(false); }

private:
    const Ref<ContextMenu> menue_;
};

void ContextMenu::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    KeyDownEvent.RegisterClassHandler(Klasse(), &ContextMenu::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &ContextMenu::BeiText);
}

ControlTemplate* ContextMenu::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<ContextMenu>([](ContextMenu&, VorlagenKontext& kontext) {
            auto rahmen = Border::Fuer(kontext);
            kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
            rahmen->SetChild(Eintragsrolle(kontext));
            return rahmen;
        });
    return vorlage.get();
}

std::vector<Dienste::NativerMenueeintrag> ContextMenu::NativeEintraege() {
    return Controls::NativeEintraege(*this);
}

// Opening and closing ---------------------------------------------------------------------

void ContextMenu::IsOpenGeaendert(bool, bool neu) { neu ? Zeige() : Verberge(); }

void ContextMenu::Zeige() {
    if (eintrag_.Hole())
        return;
    // Held strongly, because opening, focusing and Opened run handlers that may let go of the
    // element.
    const Ref<UIElement> ziel = PlacementTarget().Hole();
    try {
        OverlayEbene* ebene = ziel ? OverlayEbene::Von(*ziel) : nullptr;
        if (!ebene)
            throw InvalidOperationException(u"Das Kontextmenü braucht ein PlacementTarget in einem Fenster.");
        // The target has a layer, but nothing new may open for it now. This is no error of the
        // caller: IsOpen just goes back to false, and Verberge finds no entry to remove.
        if (!OverlayEbene::FuerNeues(*ziel))
            return SetIsOpen(false);
        const Ref<OverlayEintrag> eintrag = Neu<KontextEintrag>(*ziel, *this);
        // Stored before the layer opens it, so that a handler that closes the menu during the
        // opening finds the entry in Verberge.
        eintrag_ = eintrag;
        eintrag->Uebernimm(this);
        ebene->Oeffne(eintrag);
        Angemeldet();
        Focus();
        Opened(*this);
    } catch (...) {
        // Kept before SetIsOpen(false) runs more code. The property has to say closed again
        // whether the exception is reported to the application or goes on to the caller.
        const auto fehler = std::current_exception();
        SetIsOpen(false);
        if (!Anwendung::MeldeAusnahme(fehler))
            throw;
    }
}

void ContextMenu::Verberge() {
    // Emptied first, so a second call from a handler finds nothing and returns.
    const Ref<OverlayEintrag> eintrag = std::exchange(eintrag_, {}).Hole();
    if (!eintrag)
        return;
    SignalArgs::Bereich bereich;
    // Read before the entry leaves the layer. It is null when opening failed before the entry got
    // there, and then Closed isn't raised either.
    auto* ebene = Als<OverlayEbene>(eintrag->VisualParent());
    // Calls the base by name; the override of this class would only set IsOpen to false again.
    MenuBase::SchliesseAlle(false); // the keyboard goes back with the entry
    if (ebene)
        ebene->Schliesse(*eintrag);
    // Frees the menu from the old entry, as the next opening puts it into a new one.
    eintrag->SetChild(nullptr);
    if (ebene)
        Closed(*this);
}

/// One level up; from the outermost one out of the menu.
void ContextMenu::GeheHinaus() {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // With the focus on the menu itself there is no MenuItem to step out of, so the whole menu
    // closes.
    auto* eintrag = HatFokus() ? Als<MenuItem>(eingabe->FokusElement()) : nullptr;
    if (eintrag)
        eintrag->GeheHinaus();
    else
        SetIsOpen(false);
}

// Place -------------------------------------------------------------------------------------

void ContextMenu::OrtGeaendert() {
    // A closed menu has no entry and reads the new values when it opens.
    if (const Ref<OverlayEintrag> eintrag = eintrag_.Hole())
        eintrag->InvalidateArrange();
}

Point ContextMenu::Lage(Size ebene, Size& menue) const {
    const double x = HorizontalOffset(), y = VerticalOffset();
    const bool linkslaeufig = FlowDirection() == UI::FlowDirection::RightToLeft;
    const Ref<UIElement> ziel = PlacementTarget().Hole();
    // The size is changed for the caller too: a menu 500 high on a layer of 300 becomes 300 high.
    // At an element it may shrink further, to the room that is left there.
    menue.Height = std::min(menue.Height, ebene.Height);
    if (ziel && Placement() != PlacementMode::Absolute) {
        menue.Height =
            std::min(menue.Height, Popup::Hoechsthoehe(Placement(), Popup::Huelle(*ziel), y, ebene));
        return Popup::Platz(Placement(), Popup::Huelle(*ziel), {x, y}, linkslaeufig, ebene, menue);
    }
    // From right to left the menu hangs to the left of the point if it fits: with a width of 120,
    // x = 300 becomes 180, while x = 80 stays.
    return {linkslaeufig && x >= menue.Width ? x - menue.Width : x, y};
}

// Keys, while no entry has the focus yet ------------------------------------------------------

void ContextMenu::BeiTaste(Eingabe::KeyEventArgs& e) {
    // Keys that come up from an entry are not for this handler, and combinations such as Alt+D are
    // left to others.
    if (e.Source != this || e.Modifikatoren != ModifierKeys::None)
        return;
    const Menuefolge eintraege(*this);
    if (e.Key == Key::Down) {
        e.Handled = eintraege.FokussiereErsten();
    } else if (e.Key == Key::Up) {
        e.Handled = eintraege.FokussiereLetzten();
    } else if (const char16_t zeichen = MenuItem::Zeichen(e.Key)) {
        e.Handled = eintraege.ZugriffstasteDruecken(zeichen);
    }
    // The key that was just used may also arrive as text, and that character must not count as a
    // second access key.
    if (e.Handled)
        VerschluckeText();
}

void ContextMenu::BeiText(Eingabe::TextInputEventArgs& e) {
    if (e.Source != this || e.Modifikatoren != ModifierKeys::None)
        return;
    const char16_t zeichen = MenuItem::ZeichenAusText(e.Zeichen);
    e.Handled = zeichen && Menuefolge(*this).ZugriffstasteDruecken(zeichen);
}

} // namespace Tervan::UI::Controls
