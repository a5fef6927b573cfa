#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Tervan {

/// A number that nobody else has, for things that need a name.
struct Guid {
    static constexpr std::u16string_view Typname = u"Guid";
    std::array<uint8_t, 16> Bytes{}; // as they are written
    constexpr auto operator<=>(const Guid&) const = default;

    /// "01234567-89ab-cdef-0123-456789abcdef"
    std::u16string ToString() const;
    /// The same in any case, also in braces or parentheses, or 32 digits alone; nothing for any other text.
    static std::optional<Guid> Lies(std::u16string_view text);
};

} // namespace Tervan

template <>
struct std::hash<Tervan::Guid> {
    size_t operator()(const Tervan::Guid& guid) const {
        return std::hash<std::string_view>{}(
            {reinterpret_cast<const char*>(guid.Bytes.data()), guid.Bytes.size()});
    }
};
