#pragma once

#include <string>
#include <string_view>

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
    std::u16string ToString() const;

protected:
    constexpr explicit RessourcenSchluessel(std::u16string_view name) : name_(name) {
        // While compiling, a missing name fails as the call of a function that isn't constexpr.
        if (name.empty() || !std::is_constant_evaluated())
            PruefeName(name);
    }

private:
    static void PruefeName(std::u16string_view name);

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
