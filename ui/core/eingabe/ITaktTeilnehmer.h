#pragma once

#include <cstdint>

namespace Tervan::UI::Eingabe {

/// Something that moves with the frames of its window.
class ITaktTeilnehmer {
public:
    /// The time of the frame in milliseconds. False when nothing moves any more.
    virtual bool Takt(int64_t zeit) = 0;

protected:
    ~ITaktTeilnehmer() = default;
};

} // namespace Tervan::UI::Eingabe
