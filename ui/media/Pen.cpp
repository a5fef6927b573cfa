/*
 * Checks the values of a pen once, when it is built, and throws on the first that is out of range.
 * As the class has no setters, code that reads a pen later can rely on these ranges.
 */
#include "ui/media/Pen.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Media {

namespace {

void Verlange(bool erfuellt, double wert, std::u16string_view parameter, std::u16string_view nachricht) {
    if (!erfuellt)
        throw ArgumentOutOfRangeException(std::u16string(parameter), std::u16string(nachricht),
                                          WertText(wert));
}

} // namespace

Pen::Pen(Ref<Media::Brush> brush, double thickness, PenLineJoin lineJoin, PenLineCap lineCap,
         double miterLimit, std::vector<double> dashArray, double dashOffset)
    : brush_(std::move(brush)), thickness_(thickness), miterLimit_(miterLimit), dashOffset_(dashOffset),
      dashArray_(std::move(dashArray)), lineJoin_(lineJoin), lineCap_(lineCap) {
    // Tests the member, because the parameter has been moved from by now.
    if (!brush_)
        throw ArgumentNullException(u"brush");
    Verlange(IstLaenge(thickness), thickness, u"thickness",
             u"Die Strichbreite muss endlich und nicht negativ sein.");
    // A miter is at least as long as the line is wide, so ratios start at 1. The isfinite test
    // also turns away NaN.
    Verlange(std::isfinite(miterLimit) && miterLimit >= 1, miterLimit, u"miterLimit",
             u"Die Gehrungsgrenze muss endlich und mindestens 1 sein.");
    Verlange(std::isfinite(dashOffset), dashOffset, u"dashOffset", u"Der Musterversatz muss endlich sein.");
    // Must run over the member: the moved parameter is empty, and a loop over it would check
    // nothing.
    for (double laenge : dashArray_)
        Verlange(IstLaenge(laenge), laenge, u"dashArray",
                 u"Strichlängen müssen endlich und nicht negativ sein.");
}

} // namespace Tervan::UI::Media
