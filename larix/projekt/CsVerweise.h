#pragma once

#include "larix/projekt/Projektstand.h"
#include "larix/projekt/Quellstelle.h"

#include <map>

namespace Tervan::UI::Larix {

/// What renaming must know of names that the translator writes into a page's class.
class CsVerweise {
public:
    struct Feldverweis {
        Quellstelle Stelle;
        bool Verdeckt; // under its new name, a local would take its place
    };
    /// Where the project's own sources use a generated field of the class, or of the class `verschachtelt` in
    /// it. `erzeugt` is the generated source; `offene` are sources as editors have them, by path.
    static std::vector<Feldverweis> Felder(Projektstand& stand, std::u16string erzeugt,
                                           std::u16string_view klasse, std::u16string_view verschachtelt,
                                           std::u16string_view name, std::u16string_view neu,
                                           const std::map<std::u16string, std::u16string>& offene,
                                           const CancellationToken& ct);
};

} // namespace Tervan::UI::Larix
