#pragma once

#include <cstdint>

namespace Tervan::UI {

template <typename T>
class TervanProperty;

/// Properties in a single word, for those who would rather look once too often than keep a list: it may
/// claim to hold one that it doesn't, never the other way round.
class Eigenschaftsmenge {
public:
    constexpr Eigenschaftsmenge() = default;
    explicit constexpr Eigenschaftsmenge(uint64_t bits) : bits_(bits) {}

    void Nimm(const TervanProperty<void>& eigenschaft) { bits_ |= Bit(eigenschaft); }
    void Nimm(Eigenschaftsmenge weitere) { bits_ |= weitere.bits_; }
    bool Enthaelt(const TervanProperty<void>& eigenschaft) const { return bits_ & Bit(eigenschaft); }
    bool IstLeer() const { return !bits_; }
    uint64_t Bits() const { return bits_; }

private:
    // By its address: the index may still be missing.
    static uint64_t Bit(const TervanProperty<void>& eigenschaft) {
        return uint64_t(1) << (reinterpret_cast<uintptr_t>(&eigenschaft) * 0x9E37'79B9'7F4A'7C15 >> 58);
    }
    uint64_t bits_ = 0;
};

} // namespace Tervan::UI
