/*
 * Copies a key's name into a string of its own, and refuses names that IstLeer finds empty with an
 * ArgumentException.
 */
#include "ui/core/stil/RessourcenSchluessel.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

namespace Tervan::UI {

std::u16string RessourcenSchluessel<>::ToString() const { return std::u16string(name_); }

void RessourcenSchluessel<>::PruefeName(std::u16string_view name) {
    if (IstLeer(name))
        throw ArgumentException(u"Ein Schlüssel braucht einen Namen.", u"name");
}

} // namespace Tervan::UI
