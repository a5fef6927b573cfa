#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Packing and unpacking of bytes in memory, by the libraries zlib and Brotli.
namespace Tervan::Global::Kompression {

/// How unpacking ended.
enum class Ausgang {
    Ganz,
    ZuKurz,      // the packed data end too early, or hold less than was wanted
    ZuGross,     // they hold more than was allowed
    Beschaedigt, // they are no such data at all
};

/// Data with a zlib header in front and a checksum behind.
class Zlib {
public:
    static std::vector<uint8_t> Deflate(std::span<const uint8_t> daten);
    /// Fills `ziel`; what the data hold beyond it is not looked at.
    static Ausgang Inflate(std::span<const uint8_t> gepackt, std::span<uint8_t> ziel);
};

class Brotli {
public:
    /// Unpacks everything into `ziel`, which grows with what really arrives.
    static Ausgang Decompress(std::span<const uint8_t> gepackt, size_t hoechstens,
                              std::vector<uint8_t>& ziel);
};

} // namespace Tervan::Global::Kompression
