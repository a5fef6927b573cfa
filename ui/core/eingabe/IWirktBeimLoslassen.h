#pragma once

namespace Tervan::UI::Eingabe {

/// An element that may do something when a finger is lifted from it, but never before. It learns at once of a
/// press that may become a scroll; all others when it can't any more.
class IWirktBeimLoslassen {
public:
    virtual bool WirktBeimLoslassen() const = 0;

protected:
    ~IWirktBeimLoslassen() = default;
};

} // namespace Tervan::UI::Eingabe
