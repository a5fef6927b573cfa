#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <type_traits>

namespace Tervan::UI {

template <typename T = void>
class RessourcenSchluessel;

/// What every key is, whatever the type of its values.
template <>
class RessourcenSchluessel<void> {
public:
    RessourcenSchluessel(const RessourcenSchluessel&) = delete;
    RessourcenSchluessel& operator=(const RessourcenSchluessel&) = delete;

    std::u16string_view Name() const { return name_; }
    std::u16string ToString() const { return std::u16string(name_); }

protected:
    constexpr explicit RessourcenSchluessel(std::u16string_view name) : name_(name) {
        if (std::is_constant_evaluated() ? name.empty() : IstLeer(name))
            throw ArgumentException(u"Ein Schlüssel braucht einen Namen.", u"name");
    }

private:
    std::u16string_view name_;
};

/// Under what resources hold a value of type T. Keys are told apart by identity, not by name; each is a
/// static member of the class that publishes it:
///
///     static constexpr RessourcenSchluessel<double> Randdicke{u"Theme.Randdicke"};
template <typename T>
class RessourcenSchluessel : public RessourcenSchluessel<> {
public:
    constexpr explicit RessourcenSchluessel(std::u16string_view name) : RessourcenSchluessel<>(name) {}
};

} // namespace Tervan::UI
