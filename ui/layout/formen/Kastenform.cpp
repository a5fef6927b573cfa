#include "ui/layout/formen/Kastenform.h"

namespace Tervan::UI::Shapes {

Size Kastenform::MesseForm(Size verfuegbar, double dicke) {
    if (Stretch() != Media::Stretch::UniformToFill)
        return {dicke, dicke};
    const auto [breite, hoehe] = verfuegbar;
    const double groessere = Max(breite, hoehe);
    const double seite = std::isfinite(groessere) ? groessere : Min(breite, hoehe);
    return std::isfinite(seite) ? Size{seite, seite} : Size{dicke, dicke};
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
    return Umriss({dicke / 2, dicke / 2, breite, hoehe});
}

} // namespace Tervan::UI::Shapes
