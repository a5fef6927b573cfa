#pragma once

#include "plattform/csharp/Welt.h"

namespace Tervan::CSharp {

/// What turns one type into another. Types that are not known turn into nothing.
Conversion Wandle(const Typ& von, const Typ& nach);

} // namespace Tervan::CSharp
