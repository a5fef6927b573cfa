#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

/// Arithmetic whose results are the same everywhere and defined for every
/// input. Each rounding rule has one name; pick the one that the matter asks for.
namespace Tervan {

// Minimum, maximum, clamp ---------------------------------------------------

/// NaN if either is NaN, unlike std::min and std::fmin.
template <std::floating_point T>
constexpr T Min(T a, T b) {
    return a != a ? a : (b < a || b != b) ? b : a;
}
template <std::floating_point T>
constexpr T Max(T a, T b) {
    return a != a ? a : (b > a || b != b) ? b : a;
}

/// Tests the lower bound first, so it never fails for lo > hi; NaN stays NaN.
template <typename T>
constexpr T Begrenze(T wert, T unten, T oben) {
    return wert < unten ? unten : wert > oben ? oben : wert;
}

// Lengths ---------------------------------------------------------------------

inline constexpr double Unendlich = std::numeric_limits<double>::infinity();
/// NaN, where it says that nothing was set.
inline constexpr double Unbestimmt = std::numeric_limits<double>::quiet_NaN();

constexpr bool IstEndlich(double x) { return x > -Unendlich && x < Unendlich; }
constexpr bool IstLaenge(double x) { return x >= 0 && x < Unendlich; }
constexpr bool IstLaengeOderUnbestimmt(double x) { return x != x || IstLaenge(x); }
/// A length that one can lay out with: 0 for negative, infinite and NaN values.
constexpr double AlsLaenge(double x) { return x > 0 && x < Unendlich ? x : 0; }
constexpr double EndlichOder0(double x) { return IstEndlich(x) ? x : 0; }

// Rounding ------------------------------------------------------------------

/// Halves go to the even neighbour.
inline double RundeGerade(double x) { return std::nearbyint(x); }
inline float RundeGerade(float x) { return std::nearbyint(x); }

/// Halves go away from zero.
inline double RundeWeg(double x) { return std::round(x); }
inline float RundeWeg(float x) { return std::round(x); }

/// Halves go up: floor(x + 0.5).
inline double RundeAuf(double x) { return std::floor(x + 0.5); }

// Conversion ----------------------------------------------------------------

/// Truncates; what does not fit ends at the nearest bound, NaN gives 0.
template <std::integral I, std::floating_point F>
constexpr I Ganz(F x) {
    if (x != x)
        return 0;
    // As a floating-point number, max() may round up to the first value that does not fit.
    if (x >= static_cast<F>(std::numeric_limits<I>::max()))
        return std::numeric_limits<I>::max();
    if (x <= static_cast<F>(std::numeric_limits<I>::min()))
        return std::numeric_limits<I>::min();
    return static_cast<I>(x);
}
constexpr int32_t GanzInt(double x) { return Ganz<int32_t>(x); }

// Equality ------------------------------------------------------------------

/// The equality of values: NaN equals NaN, 0 equals -0.
template <std::floating_point T>
constexpr bool Gleich(T a, T b) {
    return a == b || (a != a && b != b);
}

} // namespace Tervan
