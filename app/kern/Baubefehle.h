#pragma once

#include "app/kern/Makeordner.h"
#include "basis/json/Json.h"

#include <map>

namespace Tervan::Studio {

/// Finds in the output of a build how it compiles C and C++: what it defines, and where its headers are.
class Baubefehle {
public:
    /// Sources are named from the likeliest folder in which they are.
    void Lies(std::u16string_view zeile, const Makeordner& ordner);
    /// As Baudaten keeps them.
    Json::Liste Eintraege() const;

private:
    std::map<std::u16string, Json> eintraege_; // by source
};

} // namespace Tervan::Studio
