#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tervan::UI::Designer::Protokoll {

/// The sources that every preview gets besides those of the project: how the host makes the class that it
/// shows, and where it learns from which place of the markup an element comes.
class VorschauEinstieg {
public:
    static constexpr const char16_t* Hinweisname = u"TervanVorschau.Einstieg.g.cs";
    static constexpr const char16_t* Herkunftsname = u"TervanVorschau.Herkunft.g.cs";

    /// Nothing for a name that could not stand there.
    static std::optional<std::u16string> Quelle(std::u16string_view klasse);
    static std::u16string Herkunft();
    /// Whether it is the full name of a class.
    static bool GueltigerName(std::u16string_view name);
};

} // namespace Tervan::UI::Designer::Protokoll
