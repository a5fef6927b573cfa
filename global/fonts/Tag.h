#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>

namespace Tervan::Global::Fonts {

/// The four letters that name a table, a feature, a script or an axis. Orders like its text.
class Tag {
public:
    constexpr Tag() = default;
    /// Short names are written with their blanks: "cvt ".
    constexpr Tag(const char (&text)[5])
        : wert_(uint32_t(uint8_t(text[0])) << 24 | uint32_t(uint8_t(text[1])) << 16 |
                uint32_t(uint8_t(text[2])) << 8 | uint8_t(text[3])) {}
    /// As it stands in a file; bytes beyond ASCII become "?".
    static constexpr Tag AusBytes(std::span<const uint8_t, 4> bytes) {
        Tag tag;
        for (uint8_t b : bytes)
            tag.wert_ = tag.wert_ << 8 | (b < 128 ? b : '?');
        return tag;
    }

    constexpr uint32_t Wert() const { return wert_; }
    std::u16string Text() const {
        std::u16string text;
        for (int stelle = 24; stelle >= 0; stelle -= 8)
            text += static_cast<char16_t>(wert_ >> stelle & 0xFF);
        return text;
    }

    friend constexpr auto operator<=>(Tag, Tag) = default;

private:
    uint32_t wert_ = 0;
};

} // namespace Tervan::Global::Fonts
