/*
 * Fills in the options for an ordinary start: the studio's own folders, the given folder and
 * system look, 200 milliseconds of patience instead of the endless default, and no Neustart
 * function.
 */
#include "app/fenster/StudioOptionen.h"

#include "app/kern/Arbeitsbereich.h"

namespace Tervan::Studio::App {

StudioOptionen StudioOptionen::Standard(std::u16string arbeitsordner,
                                        std::optional<UI::Hosts::SystemDarstellung> system) {
    return {.Konfiguration = StudioOrdner::Konfiguration(),
            .Erweiterungsordner = StudioOrdner::Erweiterungen(),
            .Host = StudioOrdner::Host(),
            .Arbeitsordner = std::move(arbeitsordner),
            .Ordnergeduld = 200,
            .System = std::move(system),
            .Neustart = {}};
}

} // namespace Tervan::Studio::App
