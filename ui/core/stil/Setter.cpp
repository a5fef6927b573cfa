#include "ui/core/stil/Setter.h"

#include "basis/Meldung.h"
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

namespace {

// A template only until FrameworkElement has
//     const Ref<Objekt>* SucheRessource(const RessourcenSchluessel<>& schluessel) const;
// which walks up the tree with ResourceDictionary::Suche and ends in the theme.
template <typename T>
const Ref<Objekt>* Suche(const T& element, const RessourcenSchluessel<>& schluessel) {
    if constexpr (requires { element.SucheRessource(schluessel); })
        return element.SucheRessource(schluessel);
    else
        return nullptr;
}

} // namespace

const Ref<Objekt>* Setter::Lies(const FrameworkElement& element) const {
    return ressource_ ? Suche(element, *ressource_) : &wert_;
}

} // namespace Tervan::UI
