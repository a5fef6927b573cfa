/*
 * Holds the colour arithmetic and the checks behind the brushes. A gradient's stops are checked
 * and sorted once in the constructor, and ColorAt relies on that order whenever it looks up a
 * position. A solid colour stays fixed unless the brush came from Veraenderlicher.
 */
#include "ui/media/Brush.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Media {

namespace {

uint8_t Zwischen(uint8_t a, uint8_t b, double anteil) {
    // Next to such a number, the last bits count ones: the sum is rounded, halves to the even neighbour.
    constexpr double einer = 0x1.8p52;
    // Only the low byte is kept: from 0 to 255 at 0.5 the sum is 127.5, stored as 128.
    return static_cast<uint8_t>(std::bit_cast<uint64_t>(a + (b - a) * anteil + einer));
}

} // namespace

Ref<SolidColorBrush> SolidColorBrush::Veraenderlicher(Media::Color farbe) {
    auto pinsel = Neu<SolidColorBrush>(farbe);
    pinsel->veraenderlich_ = true;
    return pinsel;
}

void SolidColorBrush::SetColor(Media::Color farbe) {
    if (!veraenderlich_)
        throw InvalidOperationException();
    farbe_ = farbe;
}

GradientBrush::GradientBrush(std::vector<GradientStop> stops, Verlaufsenden enden)
    : stops_(std::move(stops)), enden_(enden) {
    if (stops_.empty())
        throw ArgumentException(u"Ein Verlauf braucht mindestens einen Farbstopp.", u"stops");
    // NaN would leave the sort without a valid order, and infinite offsets would spoil the
    // division in ColorAt.
    for (const GradientStop& stopp : stops_)
        if (!std::isfinite(stopp.Offset))
            throw ArgumentException(u"Die Position eines Farbstopps muss endlich sein.", u"stops");
    std::ranges::stable_sort(stops_, {}, &GradientStop::Offset);
}

Color GradientBrush::ColorAt(double t) const {
    // Written as a negation so that NaN ends here too.
    if (!(t > stops_.front().Offset))
        return stops_.front().Color;
    if (t >= stops_.back().Offset)
        return stops_.back().Color;

    // Past both checks there is a stop on either side. Of several stops at t the last becomes a,
    // so the divisor is above zero.
    auto rechts = std::ranges::upper_bound(stops_, t, {}, &GradientStop::Offset);
    const GradientStop &a = rechts[-1], &b = *rechts;
    double anteil = (t - a.Offset) / (b.Offset - a.Offset);
    return {Zwischen(a.Color.A, b.Color.A, anteil), Zwischen(a.Color.R, b.Color.R, anteil),
            Zwischen(a.Color.G, b.Color.G, anteil), Zwischen(a.Color.B, b.Color.B, anteil)};
}

} // namespace Tervan::UI::Media
