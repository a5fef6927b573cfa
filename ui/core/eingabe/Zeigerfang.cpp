/*
 * Holds at most one pointer for an element, from the press of the main button until Lasse is
 * called. Nimm asks the window's EingabeVerwaltung for the capture and remembers the id; the other
 * methods compare events with that id.
 */
#include "ui/core/eingabe/Zeigerfang.h"

#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Eingabe {

bool Zeigerfang::Nimm(PointerEventArgs& e) {
    if (e.GeaenderteTaste != ZeigerTasten::Links || zeiger_)
        return false;
    e.Handled = true;
    auto* eingabe = EingabeVerwaltung::Von(element_);
    if (!eingabe || !eingabe->Fange(element_, e.ZeigerId))
        return false;
    // Set only once the capture has succeeded, so a failed Nimm leaves this free for the next
    // press.
    zeiger_ = e.ZeigerId;
    return true;
}

/// The element hears that the capture is lost when this has forgotten the pointer already.
void Zeigerfang::Lasse() {
    const auto zeiger = std::exchange(zeiger_, std::nullopt);
    if (auto* eingabe = zeiger ? EingabeVerwaltung::Von(element_) : nullptr)
        eingabe->GibFrei(element_, *zeiger);
}

bool Zeigerfang::Haelt(const PointerEventArgs& e) const { return zeiger_ == e.ZeigerId; }

bool Zeigerfang::Endet(const PointerEventArgs& e) const {
    return Haelt(e) && e.GeaenderteTaste == ZeigerTasten::Links;
}

void Zeigerfang::GeheWeiterAusserhalb(const PointerEventArgs& e, const UIElement& sicht) const {
    const Rect lage = sicht.Lage();
    auto* eingabe = EingabeVerwaltung::Von(element_);
    // The position is relative to the view, so the rectangle starts at 0, 0 and not at the view's
    // place in its parent.
    if (eingabe && !Rect{0, 0, lage.Width, lage.Height}.Contains(e.PositionIn(sicht)))
        eingabe->BewegeErneut(e.ZeigerId);
}

} // namespace Tervan::UI::Eingabe
