#pragma once

#include "basis/zahlen/Uhr.h"

#include <algorithm>
#include <memory>

#include <systemd/sd-bus.h>

/// The services of the desktop.
namespace Tervan::Win32 {

constexpr uint64_t Busgeduld =
    500'000; // microseconds; a service that hangs must not take the program with it

struct Busschliesser {
    /// What isn't on its way yet waits for somebody who hangs.
    void operator()(sd_bus* bus) const { sd_bus_close_unref(bus); }
    void operator()(sd_bus_message* nachricht) const { sd_bus_message_unref(nachricht); }
};
using Bus = std::unique_ptr<sd_bus, Busschliesser>;
using Busnachricht = std::unique_ptr<sd_bus_message, Busschliesser>;

/// Whether a connection that was started stands within so many microseconds. As long as it doesn't, a call
/// would wait without an end.
inline bool WirdBereit(sd_bus* bus, uint64_t geduld) {
    const int64_t ende = JetztMs() + int64_t(geduld / 1000);
    while (sd_bus_is_ready(bus) == 0) {
        const int getan = sd_bus_process(bus, nullptr);
        const int64_t rest = ende - JetztMs();
        if (getan < 0 || (getan == 0 && rest <= 0))
            return false;
        if (getan == 0)
            sd_bus_wait(bus, uint64_t(rest) * 1000);
    }
    return true;
}

/// Null when nobody answers in time.
template <typename... Args>
Busnachricht Rufe(sd_bus* bus, const char* dienst, const char* pfad, const char* schnittstelle,
                  const char* methode, const char* arten, Args... args) {
    sd_bus_message *frage = nullptr, *antwort = nullptr;
    if (sd_bus_message_new_method_call(bus, &frage, dienst, pfad, schnittstelle, methode) < 0)
        return nullptr;
    const Busnachricht besitz(frage);
    if constexpr (sizeof...(Args) > 0)
        if (sd_bus_message_append(frage, arten, args...) < 0)
            return nullptr;
    sd_bus_call(bus, frage, Busgeduld, nullptr, &antwort);
    return Busnachricht(antwort);
}

} // namespace Tervan::Win32
