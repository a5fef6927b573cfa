#pragma once

#include "app/protokoll/WennAusdruck.h"
#include "basis/objekte/Ereignis.h"

#include <map>

namespace Tervan::Studio {

/// The state of the studio as conditions see it. Belongs to the UI thread.
class KontextWerte {
public:
    /// After every change.
    Ereignis<> Geaendert;

    /// An empty value removes the key.
    void Setze(std::u16string_view schluessel, Kontextwert wert);
    Kontextwert Lies(std::u16string_view schluessel) const;

    bool Gilt(const WennAusdruck& ausdruck) const {
        return ausdruck.Gilt([this](std::u16string_view schluessel) { return Lies(schluessel); });
    }

private:
    std::map<std::u16string, Kontextwert, std::less<>> werte_;
};

} // namespace Tervan::Studio
