#pragma once

#include "larix/projekt/ProjektInfo.h"

namespace Tervan::UI::Larix {

/// Reads what MSBuild answers to -getItem and -getProperty.
class MsBuildAuswertung {
public:
    static Projektantwort Lies(const std::u16string& projektDatei, std::string_view json);
    /// The first of several target frameworks of a project that has settled on none; empty when there is
    /// none.
    static std::u16string ErsterZielrahmen(std::string_view json);
};

} // namespace Tervan::UI::Larix
