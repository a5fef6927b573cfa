/*
 * Stores the values that conditions read. Setze checks the key, skips values that are already
 * there, and raises Geaendert last, so a refused call changes nothing and listeners read the new
 * state.
 */
#include "app/kern/KontextWerte.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::Studio {

constexpr size_t MaxSchluessel = 4096, MaxLaenge = 256;

void KontextWerte::Setze(std::u16string_view schluessel, Kontextwert wert) {
    if (schluessel.empty() || schluessel.size() > MaxLaenge)
        throw ArgumentException(u"Der Schlüssel ist leer oder zu lang.", u"schluessel");
    auto gefunden = werte_.find(schluessel);
    if (Lies(schluessel) == wert)
        return;
    // An empty value gets here only for an existing key, since Lies returns the same empty value
    // for a missing one; gefunden can therefore be erased.
    if (wert.index() == 0)
        werte_.erase(gefunden);
    else if (gefunden != werte_.end())
        gefunden->second = std::move(wert);
    else if (werte_.size() == MaxSchluessel)
        throw ArgumentException(u"Zu viele Kontextschlüssel.", u"schluessel");
    else
        werte_.emplace(schluessel, std::move(wert));
    Geaendert();
}

Kontextwert KontextWerte::Lies(std::u16string_view schluessel) const {
    auto gefunden = werte_.find(schluessel);
    return gefunden == werte_.end() ? Kontextwert() : gefunden->second;
}

} // namespace Tervan::Studio
