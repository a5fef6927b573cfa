#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Tervan::UI::Themes {

enum class Plattform : uint8_t { Windows = 1 };

/// What the environment says about the desktop that the program runs on.
struct PlattformMerkmale {
    std::optional<std::u16string> Desktop;
    std::optional<std::u16string> ThemeAngabe; // TERVAN_UI_THEME as it stands
    /// The windows of the system, whatever lies beneath them.
    Themes::Plattform Plattform = Themes::Plattform::Windows;

    static PlattformMerkmale Aktuell();
};

} // namespace Tervan::UI::Themes
