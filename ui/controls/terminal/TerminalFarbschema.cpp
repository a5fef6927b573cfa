/*
 * Holds the dark and the light colour scheme and works out what a cell's colour looks like. Both
 * schemes share the sixteen base colours and differ in foreground, background, cursor and
 * selection. Von takes direct colours as they are, looks up the low indexes and calculates the
 * rest.
 */
#include "ui/controls/terminal/TerminalFarbschema.h"

namespace Tervan::UI::Controls {

using Media::Color;

namespace {

constexpr Color Deckend(uint32_t rgb) { return {255, uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb)}; }

// The second eight are the bright partners of the first, in the same order; Von relies on that
// distance of 8.
constexpr std::array<Color, 16> Grundfarben{
    Deckend(0x0C0C0C), Deckend(0xC50F1F), Deckend(0x13A10E), Deckend(0xC19C00),
    Deckend(0x0037DA), Deckend(0x881798), Deckend(0x3A96DD), Deckend(0xCCCCCC),
    Deckend(0x767676), Deckend(0xE74856), Deckend(0x16C60C), Deckend(0xF9F1A5),
    Deckend(0x3B78FF), Deckend(0xB4009E), Deckend(0x61D6D6), Deckend(0xF2F2F2),
};

} // namespace

const Ref<TerminalFarbschema>& TerminalFarbschema::Dunkel() {
    // Built at the first call and shared by all callers from then on.
    static const auto schema = Neu<TerminalFarbschema>(Grundfarben, Deckend(0xCCCCCC), Deckend(0x0C0C0C),
                                                       Deckend(0x00C800), Deckend(0x264F78));
    return schema;
}

const Ref<TerminalFarbschema>& TerminalFarbschema::Hell() {
    static const auto schema = Neu<TerminalFarbschema>(Grundfarben, Deckend(0x1E1E1E), Deckend(0xFFFFFF),
                                                       Deckend(0x000000), Deckend(0xADD6FF));
    return schema;
}

Color TerminalFarbschema::Von(TerminalFarbe farbe, Color vorgabe, bool hell) const {
    if (farbe.IstRgb())
        return Deckend(farbe.Rgb());
    if (!farbe.IstPalette())
        return vorgabe;
    const int i = farbe.Index();
    if (i < 16)
        return Palette[i < 8 && hell ? i + 8 : i];
    // A grey ramp in steps of 10, from 8 at index 232 to 238 at 255. It has to be handled first,
    // as the cube below has no room for these indexes.
    if (i >= 232) {
        auto grau = uint8_t(8 + 10 * (i - 232));
        return {255, grau, grau, grau};
    }
    // A cube with six steps per channel: 0, 95, 135, 175, 215, 255. Index 208 is 192 in the cube,
    // so 5, 2 and 0, which gives 255, 135, 0.
    auto stufe = [](int v) { return uint8_t(v == 0 ? 0 : 55 + 40 * v); };
    return {255, stufe((i - 16) / 36), stufe((i - 16) / 6 % 6), stufe((i - 16) % 6)};
}

} // namespace Tervan::UI::Controls
