#pragma once

#include "basis/proben/Warten.h"
#include "ui/core/Dispatcher.h"
#include "ui/hosts/HeadlessHost.h"

namespace Tervan::UI::Hosts {

/// For tests: the window lives on until `bis`, or for a minute.
template <typename Bis>
bool WarteBis(HeadlessFenster& fenster, Bis&& bis) {
    return Tervan::WarteBis(bis, [&fenster, halter = Ref(&fenster)] { // it may close meanwhile
        Dispatcher::Aktuell()->Wartegriff().Warte(10);
        Dispatcher::Aktuell()->Abarbeiten();
        fenster.Bilder();
    });
}

} // namespace Tervan::UI::Hosts
