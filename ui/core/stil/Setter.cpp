/*
 * Checks at creation that a setter's property may be written and that a fixed value fits it, and
 * later supplies the value for a given element. What lies under a key depends on the element and
 * can change, so Lies tests it on each call.
 */
#include "ui/core/stil/Setter.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/stil/Theme.h"

namespace Tervan::UI {

Setter::Setter(const TervanProperty<>& eigenschaft, const RessourcenSchluessel<>* ressource)
    : eigenschaft_(&eigenschaft), ressource_(ressource) {
    if (eigenschaft.ReadOnly())
        throw ArgumentException(
            Formatiere(u"{0} ist nur lesbar und kann nicht von einem Style gesetzt werden.", eigenschaft),
            u"eigenschaft");
}

Setter::Setter(const TervanProperty<>& eigenschaft, Ref<Objekt> wert) : Setter(eigenschaft, nullptr) {
    eigenschaft.PruefeWert(wert);
    wert_ = std::move(wert);
}

/// Applications may put anything under a key, such as a negative size; then the theme's own value counts.
static bool Passt(const TervanProperty<>& eigenschaft, const Ref<Objekt>& wert) {
    try {
        eigenschaft.PruefeWert(wert);
        return true;
    } catch (const Ausnahme&) {
        return false;
    }
}

const Ref<Objekt>* Setter::Lies(const FrameworkElement& element) const {
    if (!ressource_)
        return &wert_;
    const Ref<Objekt>* wert = element.SucheRessource(*ressource_);
    // Without an entry the search ends here with null; the theme is asked only when there is an
    // entry that doesn't fit.
    if (!wert || Passt(*eigenschaft_, *wert))
        return wert;
    wert = element.GeltendesTheme().Ressourcen->Suche(*ressource_);
    return wert && Passt(*eigenschaft_, *wert) ? wert : nullptr;
}

} // namespace Tervan::UI
