/*
 * Lets a box shape ask for little more than its outline when measured, and later fits its box into
 * the place it was given, leaving the form itself to Umriss.
 */
#include "ui/layout/formen/Kastenform.h"

namespace Tervan::UI::Shapes {

Size Kastenform::MesseForm(Size verfuegbar, double dicke) {
    if (Stretch() != Media::Stretch::UniformToFill)
        return {dicke, dicke};
    const auto [breite, hoehe] = verfuegbar;
    const double kleinere = Min(breite, hoehe);
    // The smaller side stands in for an infinite one: 200 by infinity asks for 200 by 200.
    if (!std::isfinite(kleinere))
        return {dicke, dicke};
    return {std::isfinite(breite) ? breite : kleinere, std::isfinite(hoehe) ? hoehe : kleinere};
}

Ref<PathGeometry> Kastenform::BaueGerendert(Size& groesse, double dicke) {
    double breite = Max(0.0, groesse.Width - dicke), hoehe = Max(0.0, groesse.Height - dicke);
    switch (Stretch()) {
    case Media::Stretch::None:
        return nullptr;
    case Media::Stretch::Fill:
        break;
    case Media::Stretch::Uniform:
        breite = hoehe = Min(breite, hoehe);
        break;
    case Media::Stretch::UniformToFill:
        breite = hoehe = Max(breite, hoehe);
        break;
    }
    // Begins half an outline inside, so a place 100 wide with an outline of 4 gives a box from 2
    // to 98.
    return Umriss({dicke / 2, dicke / 2, breite, hoehe});
}

} // namespace Tervan::UI::Shapes
