#include "ui/core/stil/Setter.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/FrameworkElement.h"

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

const Ref<Objekt>* Setter::Lies(const FrameworkElement& element) const {
    return ressource_ ? element.SucheRessource(*ressource_) : &wert_;
}

} // namespace Tervan::UI
