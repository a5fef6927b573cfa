#pragma once

#include "basis/text/Ausdruck.h"

namespace Tervan {

/// One walk of an engine through one text.
class Ausdruckgang {
public:
    virtual ~Ausdruckgang() = default;
    /// Fills `stellen` with the first hit at or behind `ab`. From call to call `ab` only grows.
    virtual bool Finde(size_t ab, std::vector<Treffer::Stelle>& stellen) = 0;

protected:
    using Stelle = Treffer::Stelle;
};

/// What stands behind an expression: a translated pattern in one of two engines.
class Ausdruckwerk {
public:
    virtual ~Ausdruckwerk() = default;
    virtual std::unique_ptr<Ausdruckgang> Beginne(std::u16string_view text) const = 0;
    /// The number of a named group, or 0.
    virtual size_t Gruppe(std::u16string_view name) const = 0;
};

/// Knows the whole dialect and tries one way after the other, until the time is up.
std::shared_ptr<const Ausdruckwerk> BaueVollesWerk(std::u16string_view muster, const Ausdruck::Regeln& regeln,
                                                   std::u16string& grund);
/// Follows all ways at once.
std::shared_ptr<const Ausdruckwerk> BaueLinearesWerk(std::u16string_view muster,
                                                     const Ausdruck::Regeln& regeln, std::u16string& grund);

} // namespace Tervan
