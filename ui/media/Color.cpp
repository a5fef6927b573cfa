#include "ui/media/Color.h"

namespace Tervan::UI::Media {

namespace {

std::optional<uint32_t> Hexzahl(std::u16string_view ziffern) {
    uint32_t zahl = 0;
    for (char16_t c : ziffern) {
        char16_t klein = c | 0x20;
        if (c >= u'0' && c <= u'9')
            zahl = zahl << 4 | (c - u'0');
        else if (klein >= u'a' && klein <= u'f')
            zahl = zahl << 4 | (klein - u'a' + 10);
        else
            return std::nullopt;
    }
    return zahl;
}

uint8_t Kanal(double anteil) { return static_cast<uint8_t>(RundeWeg(Begrenze(anteil, 0.0, 1.0) * 255)); }

} // namespace

std::optional<Color> Color::TryParse(std::u16string_view text) {
    if (text.empty() || text[0] != u'#' || text.size() > 9)
        return std::nullopt;
    auto zahl = Hexzahl(text.substr(1));
    if (!zahl)
        return std::nullopt;

    auto ziffer = [&](int stelle) { return static_cast<uint8_t>((*zahl >> 4 * stelle & 15) * 17); };
    auto paar = [&](int stelle) { return static_cast<uint8_t>(*zahl >> 8 * stelle); };
    switch (text.size()) {
    case 4:
        return Color{255, ziffer(2), ziffer(1), ziffer(0)};
    case 5:
        return Color{ziffer(3), ziffer(2), ziffer(1), ziffer(0)};
    case 7:
        return Color{255, paar(2), paar(1), paar(0)};
    case 9:
        return Color{paar(3), paar(2), paar(1), paar(0)};
    default:
        return std::nullopt;
    }
}

double HsvColor::Farbton(double grad) {
    if (!std::isfinite(grad))
        return 0;
    double rest = std::fmod(grad, 360);
    if (rest < 0)
        rest += 360;
    return rest < 360 ? rest : 0; // a tiny negative rest rounds up to 360
}

double HsvColor::Anteil(double x) { return std::isfinite(x) ? Begrenze(x, 0.0, 1.0) : 0; }

HsvColor HsvColor::FromColor(Color farbe) {
    double r = farbe.R / 255.0, g = farbe.G / 255.0, b = farbe.B / 255.0;
    double groesster = std::max({r, g, b}), d = groesster - std::min({r, g, b});
    double h = d == 0 ? 0 : groesster == r ? (g - b) / d : groesster == g ? (b - r) / d + 2 : (r - g) / d + 4;
    return {farbe.A / 255.0, Farbton(h * 60), groesster > 0 ? d / groesster : 0, groesster};
}

Color HsvColor::ToColor() const {
    double h = Farbton(H) / 60, v = Anteil(V), c = v * Anteil(S);
    double x = c * (1 - std::abs(std::fmod(h, 2) - 1)), m = v - c;
    const double anteile[6][3] = {{c, x, 0}, {x, c, 0}, {0, c, x}, {0, x, c}, {x, 0, c}, {c, 0, x}};
    const auto& [r, g, b] = anteile[std::min(static_cast<int>(h), 5)];
    return {Kanal(Anteil(A)), Kanal(m + r), Kanal(m + g), Kanal(m + b)};
}

} // namespace Tervan::UI::Media
