#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tervan::UI::Controls {

/// An address with a scheme, taken apart and in its one usual form: small letters where case does not count,
/// and nothing but ASCII behind the host.
struct Adresse {
    std::u16string Schema;
    std::u16string Benutzer; // what stands before the "@"
    std::u16string Host;     // empty for schemes without one, such as mailto
    std::u16string Rest;

    /// Nothing for relative addresses and for what is none.
    static std::optional<Adresse> Lies(std::u16string_view text);
    std::u16string Text() const;
    /// The host as the net knows it. Letters of other scripts, which may look like those of a known name,
    /// show as "xn--…".
    std::u16string NetzHost() const;
};

} // namespace Tervan::UI::Controls
