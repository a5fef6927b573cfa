#pragma once

#include <cstddef>

namespace Tervan {

/// Asks for pages of 2 MB for memory that nobody has touched yet. Does nothing for small blocks.
void ErbitteGrossseiten(void* speicher, size_t bytes) noexcept;

/// Makes room in a vector that may have to hold very much: touching many small pages for the first time can
/// take longer than the work on them.
template <typename V>
void ReserviereGross(V& vektor, size_t anzahl) {
    if (vektor.capacity() >= anzahl)
        return;
    vektor.clear(); // nothing is to be copied
    vektor.reserve(anzahl);
    ErbitteGrossseiten(vektor.data(), vektor.capacity() * sizeof(typename V::value_type));
}

} // namespace Tervan
