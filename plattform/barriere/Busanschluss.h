#pragma once

#include "plattform/barriere/Busbaum.h"
#include "plattform/win32/Bus.h"

namespace Tervan::Barriere {

/// The program on the accessibility bus. Belongs to one thread, whose loop serves it.
class Busanschluss {
public:
    /// Null when there is no such bus. `bereit` hears when the desktop knows the program.
    static std::unique_ptr<Busanschluss> Verbinde(const char* adresse, sd_event* schleife,
                                                  std::function<void()> bereit);

    /// False once the bus has ended.
    bool Steht() const { return sd_bus_is_open(bus_.get()) > 0; }
    Busbaum& Baum() { return baum_; }
    /// Hears of every question.
    std::function<void()> Gefragt;
    /// Whether a reader wants to hear of changes.
    void FrageZuhoerer(std::function<void(bool)> antwort);
    /// Asks readers whether a key is for one of them. `antwort` hears it, or nothing when nobody answers in
    /// time.
    void FrageTaste(const Win32::Begleiter::Taste& taste, std::function<void(std::optional<bool>)> antwort);

private:
    Busanschluss(Win32::Bus bus, std::function<void()> bereit);
    void StelleVor();

    const Win32::Bus bus_;
    const std::function<void()> bereit_;
    Busbaum baum_;
    Verweis schreibtisch_;
};

} // namespace Tervan::Barriere
