#include "ui/media/raster/Konturen.h"

#include "ui/media/raster/Rundung.h"

namespace Tervan::UI::Raster {

PixelRechteck Konturen::Grenzen() const {
    if (punkte_.empty())
        return {};
    Punkt min = punkte_[0], max = min;
    for (Punkt p : punkte_) {
        min = {std::min(min.X, p.X), std::min(min.Y, p.Y)};
        max = {std::max(max.X, p.X), std::max(max.Y, p.Y)};
    }
    return PixelRechteck::AusKanten(Abgerundet(min.X), Abgerundet(min.Y), Aufgerundet(max.X),
                                    Aufgerundet(max.Y));
}

bool Konturen::SindRechteck(const PixelRechteck& r) const {
    if (teile_.size() != 1 || punkte_.size() != 4)
        return false;
    float links = static_cast<float>(r.X), rechts = static_cast<float>(r.Rechts());
    float oben = static_cast<float>(r.Y), unten = static_cast<float>(r.Unten());
    // Each corner of the rectangle, one after the other.
    for (int32_t i = 0; i < 4; i++) {
        const Punkt &a = punkte_[i], &b = punkte_[(i + 1) % 4];
        if ((a.X != links && a.X != rechts) || (a.Y != oben && a.Y != unten) || (a.X == b.X) == (a.Y == b.Y))
            return false;
    }
    return true;
}

} // namespace Tervan::UI::Raster
