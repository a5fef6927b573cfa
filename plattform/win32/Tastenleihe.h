#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include <xcb/xcb.h>

namespace Tervan::Win32 {

/// Keyboards on the screen lend a spare key the letter that they want to type, for some milliseconds. Who is
/// busy then would ask too late what the key means, so a thread with a connection of its own does it at once.
class Tastenleihe {
public:
    Tastenleihe();
    ~Tastenleihe();
    Tastenleihe(const Tastenleihe&) = delete;

    /// An event about this many keys is about a loan.
    static constexpr int Hoechstens = 8;
    struct Stand {
        xcb_timestamp_t Zeit = 0; // of the event that told of it
        xcb_keycode_t Erste = 0;
        uint8_t JeTaste = 0; // signs of each key: without Shift, with Shift …
        std::vector<uint32_t> Zeichen{};
    };
    /// What the keys meant when the display told of that change. Empty when nobody knows.
    Stand Hole(xcb_timestamp_t zeit, xcb_keycode_t erste);

private:
    struct Lauf;
    const std::shared_ptr<Lauf> lauf_;
};

} // namespace Tervan::Win32
