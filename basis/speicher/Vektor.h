#pragma once

#include <type_traits>
#include <utility>

namespace Tervan {

#if defined(__x86_64__)
template <typename F>
__attribute__((target("avx2"), flatten)) void MitAvx2(F arbeit) {
    arbeit(std::integral_constant<int, 8>{});
}
#endif

/// Runs `arbeit` as compiled for the widest vectors that this processor has, for
/// loops over pixels and samples. It is told, as a constant, how many floats a
/// vector holds. Wider vectors do the same arithmetic, so the results are the
/// same on every machine. Capture by value: the compiler must see that the loop
/// does not write to its own bounds.
///
///     Vektorisiert([=](auto) {
///         for (int i = 0; i < anzahl; i++)
///             ziel[i] = quelle[i] * faktor;
///     });
template <typename F>
void Vektorisiert(F arbeit) {
#if defined(__x86_64__)
    static const bool hatAvx2 = __builtin_cpu_supports("avx2");
    if (hatAvx2)
        return MitAvx2(arbeit);
#endif
    arbeit(std::integral_constant<int, 4>{});
}

} // namespace Tervan
