#pragma once

#include <algorithm>
#include <memory_resource>
#include <string_view>

namespace Tervan::Global::Css {

/// Follows a text character by character and knows what stands in quotes.
class Anfuehrung {
public:
    /// Whether the character belongs to a string; its quotes do.
    bool Nimm(char16_t c) {
        if (maskiert_) {
            maskiert_ = false;
            return true;
        }
        if (zeichen_) {
            maskiert_ = c == u'\\';
            if (c == zeichen_)
                zeichen_ = 0;
            return true;
        }
        if (c == u'"' || c == u'\'')
            zeichen_ = c;
        return zeichen_ != 0;
    }

private:
    char16_t zeichen_ = 0; // that ends the string
    bool maskiert_ = false;
};

/// Room for `laenge` characters that lives as long as the memory.
inline char16_t* HoleText(std::pmr::memory_resource& speicher, size_t laenge) {
    return static_cast<char16_t*>(speicher.allocate(laenge * sizeof(char16_t), alignof(char16_t)));
}

/// The name with small letters for A to Z. Most names have them already.
inline std::u16string_view InKleinschrift(std::u16string_view name, std::pmr::memory_resource& speicher) {
    auto istGross = [](char16_t c) { return c >= u'A' && c <= u'Z'; };
    if (std::ranges::none_of(name, istGross))
        return name;
    char16_t* klein = HoleText(speicher, name.size());
    std::ranges::transform(name, klein,
                           [&](char16_t c) { return istGross(c) ? static_cast<char16_t>(c | 0x20) : c; });
    return {klein, name.size()};
}

} // namespace Tervan::Global::Css
