#pragma once

#include <string>
#include <string_view>

namespace Tervan::UI::Controls {

/// A text of the user's as the header of a menu entry, where a single underscore would mark an access key.
inline std::u16string OhneZugriffstaste(std::u16string_view text) {
    std::u16string kopf;
    for (const char16_t c : text)
        kopf.append(c == u'_' ? 2 : 1, c);
    return kopf;
}

} // namespace Tervan::UI::Controls
