#pragma once

namespace Tervan::UI::Hosts {

/// The content of a window can tell that the window belongs to another one.
class IDialogfenster {
public:
    virtual bool HatBesitzer() const = 0;
    /// The owner takes no input while the window is open.
    virtual bool IstModal() const = 0;

protected:
    ~IDialogfenster() = default;
};

} // namespace Tervan::UI::Hosts
