#pragma once

#include "basis/fehler/Ausnahme.h"

#include <cstddef>

namespace Tervan::Global::Fonts {

/// Bounds the work that one request may cost. Parts of a font file may lie over one
/// another and call each other, so a small hostile file can describe endless work.
class Arbeitsvorrat {
public:
    explicit Arbeitsvorrat(size_t schritte,
                           const char16_t* meldung = u"Die Schrift verlangt zu viele Schritte.")
        : rest_(schritte), meldung_(meldung) {}
    void Nimm(size_t schritte = 1) {
        if (schritte > rest_) [[unlikely]]
            throw InvalidDataException(meldung_);
        rest_ -= schritte;
    }
    size_t Rest() const { return rest_; }

private:
    size_t rest_;
    const char16_t* meldung_;
};

} // namespace Tervan::Global::Fonts
