#pragma once

namespace Tervan::UI {
class Visual;
}

namespace Tervan::UI::Controls {

/// An element whose menu isn't for everything that stands in it.
class IMenuebereich {
public:
    /// Where it is not, no menu opens.
    virtual bool HatMenueFuer(const Visual& teil) const = 0;

protected:
    ~IMenuebereich() = default;
};

} // namespace Tervan::UI::Controls
