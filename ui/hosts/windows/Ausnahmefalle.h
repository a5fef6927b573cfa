#pragma once

#include "basis/Ausnahme.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Hosts::Plattform {

namespace Ausnahmefalle {

/// Raises a notification so that every handler is called, whatever the others do. The first failure that the
/// application doesn't take is raised afterwards.
template <typename... Args>
void Rufe(const Ereignis<Args...>& ereignis, std::type_identity_t<Args>... args) {
    Sammler fehler;
    ereignis.FuerJeden([&](const auto& handler) {
        fehler.Versuche([&] {
            try {
                handler(args...);
            } catch (...) {
                if (!Anwendung::MeldeAusnahme(std::current_exception()))
                    throw;
            }
        });
    });
    fehler.Wirf();
}

} // namespace Ausnahmefalle

} // namespace Tervan::UI::Hosts::Plattform
