#pragma once

#include "ui/media/ImageSource.h"

#include <atomic>
#include <mutex>

namespace Tervan::UI::Raster {

struct Bildstufe {
    std::span<const uint32_t> Pixel;
    int32_t Breite = 0, Hoehe = 0;
};

/// A picture and its copies, each half as large as the one before, down to a single
/// pixel. They are made when first needed. Ask the picture for them:
/// `bild.Abgeleitet<Bildstufen>()`.
class Bildstufen {
public:
    explicit Bildstufen(const Media::BitmapSource& bild);

    int32_t Anzahl() const { return static_cast<int32_t>(stufen_.size()); }
    const Bildstufe& Hole(int32_t stufe) const;

private:
    mutable std::vector<Bildstufe> stufen_;
    mutable std::vector<Feld<uint32_t>> pixel_; // of all but the first
    mutable std::atomic<int32_t> fertig_ = 1;
    mutable std::mutex sperre_;
};

} // namespace Tervan::UI::Raster
