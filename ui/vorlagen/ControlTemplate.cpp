/*
 * Guards the build of a control's tree at both ends: the constructor refuses an empty function or
 * a type that is no Control, and Baue checks the control before the function runs and its root
 * afterwards.
 */
#include "ui/vorlagen/ControlTemplate.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Controls {

ControlTemplate::ControlTemplate(const Typ& targetType, Bauplan baue)
    : zieltyp_(targetType), baue_(std::move(baue)) {
    if (!baue_)
        throw ArgumentNullException(u"baue");
    if (!zieltyp_.IstEin(Control::Klasse()))
        throw ArgumentException(Formatiere(u"{0} ist kein Control.", zieltyp_.Name()), u"targetType");
}

Ref<UIElement> ControlTemplate::Baue(Control& control, VorlagenKontext& kontext) const {
    // The function made by Fuer casts to T unchecked, so a control of another type has to be
    // stopped here.
    if (!control.GetType().IstEin(zieltyp_))
        throw InvalidCastException();
    Ref<UIElement> wurzel = baue_(control, kontext);
    if (!wurzel)
        throw InvalidOperationException(
            Formatiere(u"Die Vorlage für {0} hat keine Wurzel geliefert.", zieltyp_.Name()));
    return wurzel;
}

} // namespace Tervan::UI::Controls
