#pragma once

#include "basis/fehler/Ausnahme.h"

#include <map>
#include <string>
#include <string_view>

namespace Tervan::Dotnet {

/// Something in a project file that only MSBuild itself can do. The message says what.
class Unmoeglich : public Ausnahme {
public:
    using Ausnahme::Ausnahme;
};

/// The properties of a project. Names have no case. What can't be computed fails when somebody asks for it,
/// not before: most of what projects say matters to nobody here.
class Projektwerte {
public:
    /// Those of the environment are there from the beginning; the caller's win over all that projects say.
    void SetzeFest(std::u16string_view name, std::u16string wert);
    void Setze(std::u16string_view name, std::u16string wert);
    void SetzeUnmoeglich(std::u16string_view name, std::u16string grund);
    /// Empty when there is none.
    std::u16string Hole(std::u16string_view name) const;

    /// With the value of each $(Name) in its place.
    std::u16string Ersetze(std::u16string_view text) const;
    /// `'$(Configuration)' == 'Debug' and Exists('x.props')`; an empty one holds. Paths are seen from
    /// `ordner`.
    bool Gilt(std::u16string_view bedingung, std::u16string_view ordner) const;

private:
    struct Wert {
        std::u16string Text, Grund; // one of them
        bool Fest = false;
    };
    void Lege(std::u16string_view name, Wert wert);
    std::u16string Rechne(std::u16string_view ausdruck) const;
    std::map<std::u16string, Wert> werte_;
    size_t laenge_ = 0;           // of all texts
    mutable size_t ersetzte_ = 0; // characters that were put into others
};

} // namespace Tervan::Dotnet
