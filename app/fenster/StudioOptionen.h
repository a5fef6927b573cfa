#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/hosts/SystemDarstellung.h"

#include <functional>

namespace Tervan::Studio::App {

/// Where the studio finds what belongs to it, and what it opens first.
struct StudioOptionen {
    /// Of the user: settings, layout, which extensions are off.
    std::u16string Konfiguration;
    /// Searched in this order; the last one is the user's own.
    std::vector<std::u16string> Erweiterungsordner;
    /// The program that runs the extensions.
    std::u16string Host;
    /// Empty for none.
    std::u16string Arbeitsordner;
    /// How many milliseconds the window waits for what that folder says. Then it comes into the open window.
    int64_t Ordnergeduld = Endlos;
    std::optional<UI::Hosts::SystemDarstellung> System;
    /// Takes the place of starting the program again.
    std::function<Aufgabe<>()> Neustart;

    static StudioOptionen Standard(std::u16string arbeitsordner,
                                   std::optional<UI::Hosts::SystemDarstellung> system);
};

} // namespace Tervan::Studio::App
