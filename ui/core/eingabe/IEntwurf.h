#pragma once

namespace Tervan::UI::Eingabe {

/// An element in which something can be typed that doesn't count yet. Escape takes that back, and closes what
/// the element stands in only when pressed again.
class IEntwurf {
public:
    virtual bool HatEntwurf() const = 0;

protected:
    ~IEntwurf() = default;
};

} // namespace Tervan::UI::Eingabe
