/*
 * Makes fixed and weighted track lengths from checked numbers and writes a length out as text,
 * together with what its kind tests say.
 */
#include "ui/layout/GridLength.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Layout {

namespace {

// Zero passes, so a weight may be zero; NaN and infinity are refused along with negative values.
// The parameter name goes into the error to tell which argument was wrong.
double Pruefe(double wert, const char16_t* parameter) {
    if (!std::isfinite(wert) || wert < 0)
        throw ArgumentException(Verbinde(u"Der Wert ", wert, u" ist keine gültige Länge (endlich, ≥ 0)."),
                                parameter);
    return wert;
}

} // namespace

GridLength GridLength::Pixel(double einheiten) {
    return {Pruefe(einheiten, u"einheiten"), Layout::GridUnitType::Pixel};
}

GridLength GridLength::Star(double gewicht) {
    return {Pruefe(gewicht, u"gewicht"), Layout::GridUnitType::Star};
}

std::u16string GridLength::ToString() const {
    return Verbinde(u"GridLength { Value = ", Value, u", GridUnitType = ", GridUnitType, u", IsAbsolute = ",
                    IsAbsolute(), u", IsAuto = ", IsAuto(), u", IsStar = ", IsStar(), u" }");
}

} // namespace Tervan::UI::Layout
