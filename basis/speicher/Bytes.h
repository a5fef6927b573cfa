#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace Tervan {

/// Immutable bytes in shared ownership: the content of a file, a picture, a font.
/// Copies and parts refer to the same memory and keep all of it alive. Converts
/// to std::span, which is what functions that only read should take.
class Bytes {
public:
    Bytes() = default;
    explicit Bytes(std::vector<uint8_t> daten);
    /// Memory that belongs to somebody else, such as a mapped file; `halter` keeps it alive.
    Bytes(std::span<const uint8_t> daten, std::shared_ptr<const void> halter)
        : halter_(std::move(halter)), daten_(daten) {}

    const uint8_t* data() const { return daten_.data(); }
    size_t size() const { return daten_.size(); }
    bool empty() const { return daten_.empty(); }
    auto begin() const { return daten_.begin(); }
    auto end() const { return daten_.end(); }
    uint8_t operator[](size_t ort) const { return daten_[ort]; }

    /// Never copies. A part that reaches beyond the end is a range error.
    Bytes Teil(size_t ab, size_t anzahl) const;

    /// Equal are the same stretch of the same memory; the content is not compared.
    friend bool operator==(const Bytes& a, const Bytes& b) {
        return a.data() == b.data() && a.size() == b.size();
    }

private:
    std::shared_ptr<const void> halter_;
    std::span<const uint8_t> daten_;
};

/// The same memory as what the other side calls it: files, pipes and pictures have bytes, UTF-8 has
/// characters.
inline std::string_view AlsZeichen(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline std::span<const uint8_t> AlsBytes(std::string_view zeichen) {
    return {reinterpret_cast<const uint8_t*>(zeichen.data()), zeichen.size()};
}

/// Raises the range error of every checked read.
[[noreturn]] void WirfLesenJenseits();

/// The part [ab, ab + anzahl) of `daten`, or a range error.
inline std::span<const uint8_t> Ausschnitt(std::span<const uint8_t> daten, size_t ab, size_t anzahl) {
    if (ab > daten.size() || daten.size() - ab < anzahl) [[unlikely]]
        WirfLesenJenseits();
    return daten.subspan(ab, anzahl);
}

/// Numbers stored most significant byte first. Every read is checked, in release
/// builds too, and raises an ArgumentOutOfRangeException beyond the end; so does an
/// offset that "went negative". Do sums of offsets in size_t: they cannot wrap there.
namespace BigEndian {

/// The same number with its bytes in the order of the file.
template <std::unsigned_integral T>
constexpr T Getauscht(T wert) {
    if constexpr (std::endian::native == std::endian::big || sizeof(T) == 1)
        return wert;
    else if constexpr (sizeof(T) == 2)
        return __builtin_bswap16(wert);
    else if constexpr (sizeof(T) == 4)
        return __builtin_bswap32(wert);
    else
        return __builtin_bswap64(wert);
}

/// Without a check, for loops that have tested their whole stretch before.
template <std::integral T>
inline T Lade(const uint8_t* stelle) {
    std::make_unsigned_t<T> wert;
    std::memcpy(&wert, stelle, sizeof(T));
    return static_cast<T>(Getauscht(wert));
}
template <std::integral T>
inline void Speichere(uint8_t* stelle, std::type_identity_t<T> wert) {
    auto bytes = Getauscht(static_cast<std::make_unsigned_t<T>>(wert));
    std::memcpy(stelle, &bytes, sizeof(T));
}

/// Appends a number to bytes that are being written.
template <std::integral T>
inline void Haenge(std::vector<uint8_t>& ziel, std::type_identity_t<T> wert) {
    ziel.resize(ziel.size() + sizeof(T));
    Speichere<T>(&ziel[ziel.size() - sizeof(T)], wert);
}

template <std::integral T>
inline T Lies(std::span<const uint8_t> daten, size_t ort) {
    return Lade<T>(Ausschnitt(daten, ort, sizeof(T)).data());
}

inline uint8_t U8(std::span<const uint8_t> daten, size_t ort) { return Lies<uint8_t>(daten, ort); }
inline int8_t S8(std::span<const uint8_t> daten, size_t ort) { return Lies<int8_t>(daten, ort); }
inline uint16_t U16(std::span<const uint8_t> daten, size_t ort) { return Lies<uint16_t>(daten, ort); }
inline int16_t S16(std::span<const uint8_t> daten, size_t ort) { return Lies<int16_t>(daten, ort); }
inline uint32_t U32(std::span<const uint8_t> daten, size_t ort) { return Lies<uint32_t>(daten, ort); }
inline int32_t S32(std::span<const uint8_t> daten, size_t ort) { return Lies<int32_t>(daten, ort); }
inline uint32_t U24(std::span<const uint8_t> daten, size_t ort) {
    auto drei = Ausschnitt(daten, ort, 3);
    return uint32_t{drei[0]} << 16 | uint32_t{drei[1]} << 8 | drei[2];
}

} // namespace BigEndian

} // namespace Tervan
