/*
 * Mixes thicknesses, colours and brushes for a given progress, and checks the duration and
 * interpolation of a transition. Pinsel passes two plain colours on to Farbe, and Farbe and Dicke
 * reckon each part with Zahl.
 */
#include "ui/core/animation/Uebergang.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/core/Thickness.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Animation {

using Media::Brush;
using Media::Color;
using Media::SolidColorBrush;

void PruefeUebergang(TimeSpan dauer, bool hatInterpolation) {
    constexpr TimeSpan MaxDauer = std::chrono::minutes(1);
    if (!hatInterpolation)
        throw ArgumentNullException(u"interpolation");
    if (dauer < TimeSpan() || dauer > MaxDauer)
        throw ArgumentOutOfRangeException(
            u"dauer", Verbinde(u"Die Dauer muss zwischen 0 und ", MaxDauer, u" liegen."), dauer.ToString());
}

Thickness Interpolationen::Dicke(const Thickness& von, const Thickness& nach, double t) {
    return {Zahl(von.Left, nach.Left, t), Zahl(von.Top, nach.Top, t), Zahl(von.Right, nach.Right, t),
            Zahl(von.Bottom, nach.Bottom, t)};
}

Color Interpolationen::Farbe(const Color& von, const Color& nach, double t) {
    // Keeps alpha within a byte; NaN fails the comparison and becomes 0.
    t = t > 0 ? std::min(t, 1.0) : 0;
    const double alpha = Zahl(von.A, nach.A, t);
    // Nothing is visible, and kanal would divide by zero.
    if (alpha <= 0)
        return {};
    // Weighs each channel by its alpha. From red at alpha 255 to blue at alpha 85, halfway: alpha
    // 170, red 127.5 * 255 / 170 = 191, blue 127.5 * 85 / 170 = 64.
    auto kanal = [&](double a, double b) {
        return Ganz<uint8_t>(RundeGerade(Begrenze(Zahl(a * von.A, b * nach.A, t) / alpha, 0.0, 255.0)));
    };
    return {Ganz<uint8_t>(RundeGerade(alpha)), kanal(von.R, nach.R), kanal(von.G, nach.G),
            kanal(von.B, nach.B)};
}

Ref<Brush> Interpolationen::Pinsel(const Ref<Brush>& von, const Ref<Brush>& nach, double t) {
    if (t >= 1)
        return nach;
    if (t <= 0)
        return von;
    auto* a = Als<SolidColorBrush>(von);
    auto* b = Als<SolidColorBrush>(nach);
    if ((von && !a) || (nach && !b))
        return t < 0.5 ? von : nach;
    if (!a && !b)
        return nullptr;
    auto durchsichtig = [](Color farbe) { return Color{0, farbe.R, farbe.G, farbe.B}; };
    const Color anfang = a ? a->Color() : durchsichtig(b->Color());
    // At most one side is missing here; it borrows the other's colour at alpha 0, so only the
    // opacity changes.
    const Color ende = b ? b->Color() : durchsichtig(anfang);
    return Neu<SolidColorBrush>(Farbe(anfang, ende, t));
}

} // namespace Tervan::UI::Animation
