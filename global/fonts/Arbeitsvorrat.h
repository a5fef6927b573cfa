#pragma once

#include "basis/Ausnahme.h"

#include <cstddef>

namespace Tervan::Global::Fonts {

/// Bounds the work that one request may cost. Parts of a font file may lie over one
/// another and call each other, so a small hostile file can describe endless work.
class Arbeitsvorrat {
public:
    explicit Arbeitsvorrat(size_t schritte) : rest_(schritte) {}
    void Nimm(size_t schritte = 1) {
        if (schritte > rest_) [[unlikely]]
            throw InvalidDataException(u"Die Schrift verlangt zu viele Schritte.");
        rest_ -= schritte;
    }

private:
    size_t rest_;
};

} // namespace Tervan::Global::Fonts
