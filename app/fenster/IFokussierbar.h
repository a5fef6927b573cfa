#pragma once

namespace Tervan::Studio::App {

/// A content that knows where the keyboard belongs in it.
class IFokussierbar {
public:
    virtual ~IFokussierbar() = default;
    /// False when that isn't laid out yet.
    virtual bool Fokussiere() = 0;
};

} // namespace Tervan::Studio::App
