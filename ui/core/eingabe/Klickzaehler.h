#pragma once

#include "ui/media/Rect.h"

namespace Tervan::UI::Eingabe {

/// Tells double and triple clicks by where and how soon they follow each other.
class Klickzaehler {
public:
    /// 1 to 3, for a press.
    int Zaehle(Media::Point ort, int64_t zeit) {
        constexpr int64_t pause = 500;
        constexpr double abstand = 4;
        const Media::Point weg = ort - ort_;
        const bool folgt = zahl_ > 0 && zeit - zeit_ >= 0 && zeit - zeit_ <= pause &&
                           std::abs(weg.X) <= abstand && std::abs(weg.Y) <= abstand;
        zahl_ = folgt ? std::min(zahl_ + 1, 3) : 1;
        zeit_ = zeit;
        ort_ = ort;
        return zahl_;
    }

private:
    int zahl_ = 0;
    int64_t zeit_ = 0;
    Media::Point ort_;
};

} // namespace Tervan::UI::Eingabe
