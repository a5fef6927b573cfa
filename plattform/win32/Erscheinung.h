#pragma once

#include "plattform/win32/Bus.h"
#include "plattform/win32/Win32.h"

#include <functional>

namespace Tervan::Win32 {

/// What newer desktops tell of the look over the session's bus, now and whenever
/// the user changes it.
class Erscheinung final : public Quelle {
public:
    struct Stand {
        std::optional<bool> Dunkel;     // nothing for a user without a preference
        std::optional<uint32_t> Akzent; // 0xFFRRGGBB
        bool operator==(const Stand&) const = default;
    };

    explicit Erscheinung(std::function<void()> geaendert);

    const Stand& Aktuelle() const { return stand_; }
    int Deskriptor() const override;
    void Lies() override;

private:
    void Frage();
    void NimmAlle(sd_bus_message* antwort);
    void NimmWert(std::string_view gruppe, std::string_view name, sd_bus_message* nachricht);

    const std::function<void()> geaendert_;
    Bus bus_;
    Stand stand_;
};

} // namespace Tervan::Win32
