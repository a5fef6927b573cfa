#pragma once

#include "larix/dokument/Fundbuch.h"
#include "larix/server/Schnappschuss.h"

namespace Tervan::UI::Larix::Sprachserver {

/// Offsets in a text; the end is behind it.
struct Spanne {
    size_t Von, Bis;
    size_t Laenge() const { return Bis - Von; }
};

/// Where the translator's finds lie in the text as it is now.
class Fundstellen {
public:
    static Sprachserver::Spanne Spanne(const Schnappschuss& stand, const Fund& fund);
    /// Whether the text there is still what was found.
    static bool Stimmt(const Schnappschuss& stand, const Fund& fund, Sprachserver::Spanne spanne);
    /// The narrowest one around the cursor, else one that ends at it. Null if there is none.
    static const Fund* An(const Schnappschuss& stand, const Fundbuch& funde, size_t offset);
};

} // namespace Tervan::UI::Larix::Sprachserver
