/*
 * Gives page sizes in points, as ready constants, from millimetres or by name; a name that isn't
 * known gives an empty optional.
 */
#pragma once

#include <optional>
#include <string_view>

namespace Tervan::Global::Szenen {

/// In points, 72 to the inch.
struct PageSize {
    double Width = 0, Height = 0;
    // Compares the doubles exactly, without a tolerance.
    bool operator==(const PageSize&) const = default;

    // An inch has 25.4 mm: 210 mm give 210 * 72 / 25.4 = 595.2755905511812 points.
    static constexpr PageSize AusMillimetern(double breite, double hoehe) {
        return {breite * 72 / 25.4, hoehe * 72 / 25.4};
    }

    // Only declared here, because the struct is still incomplete inside its own body; the
    // definitions below make them constexpr.
    static const PageSize A0, A1, A2, A3, A4, A5, A6, Letter, Legal, Tabloid, Executive;

    // By their names, in any case: "foto10x15", "B5".

    static std::optional<PageSize> Foto(std::u16string_view name);
    static std::optional<PageSize> Iso(std::u16string_view name);
};

inline constexpr PageSize PageSize::A0 = AusMillimetern(841, 1189);
inline constexpr PageSize PageSize::A1 = AusMillimetern(594, 841);
inline constexpr PageSize PageSize::A2 = AusMillimetern(420, 594);
inline constexpr PageSize PageSize::A3 = AusMillimetern(297, 420);
inline constexpr PageSize PageSize::A4 = AusMillimetern(210, 297);
inline constexpr PageSize PageSize::A5 = AusMillimetern(148, 210);
inline constexpr PageSize PageSize::A6 = AusMillimetern(105, 148);
// Already in points: 612 by 792 is 8.5 by 11 inches.
inline constexpr PageSize PageSize::Letter{612, 792};
inline constexpr PageSize PageSize::Legal{612, 1008};
inline constexpr PageSize PageSize::Tabloid{792, 1224};
inline constexpr PageSize PageSize::Executive{522, 756};

} // namespace Tervan::Global::Szenen
