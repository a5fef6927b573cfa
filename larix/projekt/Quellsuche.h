#pragma once

#include "larix/projekt/Projektstand.h"
#include "larix/projekt/Quellstelle.h"

namespace Tervan::UI::Larix {

/// Where a C# symbol is declared: in the project itself, or in the sources of a library, if they lie on this
/// machine where the library's debug file says.
class Quellsuche {
public:
    static std::vector<Quellstelle> Fuer(const CSharp::ISymbol& symbol, const Projektstand* stand);
};

} // namespace Tervan::UI::Larix
