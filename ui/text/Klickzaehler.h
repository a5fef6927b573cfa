#pragma once

#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

/// Tells double and triple clicks by where and how soon they follow each other.
class Klickzaehler {
public:
    /// 1 to 3, for a press.
    int Zaehle(const Eingabe::PointerEventArgs& e) {
        constexpr int64_t pause = 500;
        constexpr double abstand = 4;
        const Media::Point weg = e.Position - ort_;
        const bool folgt = zahl_ > 0 && e.Zeit - zeit_ >= 0 && e.Zeit - zeit_ <= pause &&
                           std::abs(weg.X) <= abstand && std::abs(weg.Y) <= abstand;
        zahl_ = folgt ? std::min(zahl_ + 1, 3) : 1;
        zeit_ = e.Zeit;
        ort_ = e.Position;
        return zahl_;
    }

private:
    int zahl_ = 0;
    int64_t zeit_ = 0;
    Media::Point ort_;
};

} // namespace Tervan::UI::Controls
