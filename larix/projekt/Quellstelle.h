#pragma once

#include <cstdint>
#include <string>

namespace Tervan::UI::Larix {

/// A name in a C# source. Lines and columns count from 0.
struct Quellstelle {
    std::u16string Pfad;
    int32_t Zeile = 0, Spalte = 0, EndZeile = 0, EndSpalte = 0;
    bool operator==(const Quellstelle&) const = default;
};

} // namespace Tervan::UI::Larix
