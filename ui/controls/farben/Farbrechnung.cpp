/*
 * Reads and changes single parts of a colour that is held both as bytes and as hue, saturation and
 * value. A change in one form is carried over to the other, and hue and saturation that the bytes
 * cannot express are taken from the previous values. Callers should therefore pass on the pair
 * they got back and not derive one form from the other.
 */
#include "ui/controls/farben/Farbrechnung.h"

#include "basis/zahlen/Arithmetik.h"

namespace Tervan::UI::Controls {

using Media::Color;
using Media::HsvColor;

namespace {

/// The byte of alpha or of a colour channel.
template <typename F>
auto& Kanal(F& farbe, ColorComponent teil) {
    // Answers with a reference, so Setze can write through it. Hue, saturation and value would
    // fall through to alpha, hence the callers sort them out beforehand.
    switch (teil) {
    case ColorComponent::Red:
        return farbe.R;
    case ColorComponent::Green:
        return farbe.G;
    case ColorComponent::Blue:
        return farbe.B;
    default:
        return farbe.A;
    }
}

// Writes the upper half of the byte first, 0xAB as "AB", and moves the position on by two. The
// caller has checked the room.
void Schreibe(uint8_t byte, std::span<char16_t> ziel, size_t& ort) {
    constexpr std::u16string_view ziffern = u"0123456789ABCDEF";
    ziel[ort++] = ziffern[byte >> 4];
    ziel[ort++] = ziffern[byte & 15];
}

} // namespace

auto Farbrechnung::Bereich(ColorComponent teil) -> Grenzen {
    switch (teil) {
    case ColorComponent::Hue:
        // Ends at 359, because 360 would be the same red as 0.
        return {0, 359};
    case ColorComponent::Saturation:
    case ColorComponent::Value:
        return {0, 100};
    default:
        return {0, 255};
    }
}

double Farbrechnung::Lies(Color farbe, const HsvColor& hsv, ColorComponent teil) {
    switch (teil) {
    case ColorComponent::Hue:
        return hsv.H;
    case ColorComponent::Saturation:
        return hsv.S * 100;
    case ColorComponent::Value:
        return hsv.V * 100;
    default:
        return Kanal(farbe, teil);
    }
}

auto Farbrechnung::Setze(Color farbe, const HsvColor& hsv, ColorComponent teil, double wert) -> Farbpaar {
    const auto [minimum, maximum] = Bereich(teil);
    // Infinity is no finite number either and becomes 0, not the maximum.
    wert = std::isfinite(wert) ? Begrenze(wert, minimum, maximum) : 0;
    // Relies on the order of the enumeration: alpha and the channels stand behind hue, saturation
    // and value.
    if (teil >= ColorComponent::Alpha) {
        const auto byte = uint8_t(RundeWeg(wert));
        Kanal(farbe, teil) = byte;
        return {farbe, teil == ColorComponent::Alpha ? HsvColor{byte / 255.0, hsv.H, hsv.S, hsv.V}
                                                     : Mitgenommen(farbe, hsv)};
    }
    // Alpha comes from the bytes and not from the passed HSV value, so the bytes decide if the two
    // differ.
    HsvColor neu = Begrenzt({farbe.A / 255.0, hsv.H, hsv.S, hsv.V});
    if (teil == ColorComponent::Hue)
        neu.H = HsvColor::Farbton(wert);
    else
        (teil == ColorComponent::Saturation ? neu.S : neu.V) = HsvColor::Anteil(wert / 100);
    return {neu.ToColor(), neu};
}

HsvColor Farbrechnung::Begrenzt(const HsvColor& hsv) {
    return {HsvColor::Anteil(hsv.A), HsvColor::Farbton(hsv.H), HsvColor::Anteil(hsv.S),
            HsvColor::Anteil(hsv.V)};
}

HsvColor Farbrechnung::Mitgenommen(Color neue, const HsvColor& alte) {
    HsvColor hsv = HsvColor::FromColor(neue);
    // Black has lost saturation and hue, so both come from the old colour. Grey really has a
    // saturation of 0, which stays; only its hue is restored.
    if (hsv.V == 0)
        hsv.S = alte.S;
    if (hsv.V == 0 || hsv.S == 0)
        hsv.H = alte.H;
    return hsv;
}

size_t Farbrechnung::Hex(Color farbe, std::span<char16_t> ziel, bool mitAlpha) {
    // Checked before the first character, so a target that is too small stays untouched.
    if (ziel.size() < (mitAlpha ? 9u : 7u))
        return 0;
    size_t ort = 0;
    ziel[ort++] = u'#';
    if (mitAlpha)
        Schreibe(farbe.A, ziel, ort);
    for (const uint8_t kanal : {farbe.R, farbe.G, farbe.B})
        Schreibe(kanal, ziel, ort);
    return ort;
}

} // namespace Tervan::UI::Controls
