#pragma once

#include <string_view>

namespace Tervan::Studio {

constexpr bool IstKleinbuchstabe(char16_t c) { return c >= u'a' && c <= u'z'; }
constexpr bool IstAsciiZiffer(char16_t c) { return c >= u'0' && c <= u'9'; }

/// Names of extensions, commands, views and settings: 1 to 128 letters, digits and "_", with single "." and
/// "-" between them, such as "studio.ordnerOeffnen".
constexpr bool IstKennung(std::u16string_view text) {
    bool trenner = true; // none may stand at the beginning
    for (char16_t c : text) {
        bool diesmal = c == u'.' || c == u'-';
        if (diesmal ? trenner
                    : !IstKleinbuchstabe(c) && !(c >= u'A' && c <= u'Z') && !IstAsciiZiffer(c) && c != u'_')
            return false;
        trenner = diesmal;
    }
    return !trenner && text.size() <= 128;
}

} // namespace Tervan::Studio
