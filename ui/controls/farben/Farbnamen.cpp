/*
 * Gives colours a name in four languages and supplies the standard palette. A name comes from
 * thresholds: brightness and saturation first sort out black and the greys, then the hue picks one
 * of twelve words, which is finally marked as light or dark. The description joins that name, in
 * the current language of the standard texts, to the hex value.
 */
#include "ui/controls/farben/Farbnamen.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/farben/Farbrechnung.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

using Media::Color;
using Media::HsvColor;

namespace {

// The tones follow the colour circle from red on, in the order of the limits in Ton, so neither
// may be reordered alone. Light and dark are functions because languages build them differently:
// "Dunkelrot" is one word, "Rouge foncé" puts the adjective behind.
struct Sprache {
    std::u16string_view Toene[12];
    std::u16string_view Grau[5]; // from the darkest on
    std::u16string (*Hell)(std::u16string_view ton);
    std::u16string (*Dunkel)(std::u16string_view ton);
};

const Sprache Deutsch{{u"Rot", u"Orange", u"Gelb", u"Gelbgrün", u"Grün", u"Türkis", u"Cyan", u"Himmelblau",
                       u"Blau", u"Violett", u"Magenta", u"Rosa"},
                      {u"Schwarz", u"Dunkelgrau", u"Grau", u"Hellgrau", u"Weiss"},
                      [](std::u16string_view ton) { return u"Hell" + NachKlein(ton); },
                      [](std::u16string_view ton) { return u"Dunkel" + NachKlein(ton); }};
const Sprache Englisch{{u"Red", u"Orange", u"Yellow", u"Yellow-green", u"Green", u"Turquoise", u"Cyan",
                        u"Sky blue", u"Blue", u"Violet", u"Magenta", u"Pink"},
                       {u"Black", u"Dark grey", u"Grey", u"Light grey", u"White"},
                       [](std::u16string_view ton) { return u"Light " + NachKlein(ton); },
                       [](std::u16string_view ton) { return u"Dark " + NachKlein(ton); }};
const Sprache Franzoesisch{{u"Rouge", u"Orange", u"Jaune", u"Vert-jaune", u"Vert", u"Turquoise", u"Cyan",
                            u"Bleu ciel", u"Bleu", u"Violet", u"Magenta", u"Rose"},
                           {u"Noir", u"Gris foncé", u"Gris", u"Gris clair", u"Blanc"},
                           [](std::u16string_view ton) { return Verbinde(ton, u" clair"); },
                           [](std::u16string_view ton) { return Verbinde(ton, u" foncé"); }};
const Sprache Italienisch{{u"Rosso", u"Arancione", u"Giallo", u"Verde-giallo", u"Verde", u"Turchese",
                           u"Ciano", u"Azzurro cielo", u"Blu", u"Viola", u"Magenta", u"Rosa"},
                          {u"Nero", u"Grigio scuro", u"Grigio", u"Grigio chiaro", u"Bianco"},
                          [](std::u16string_view ton) { return Verbinde(ton, u" chiaro"); },
                          [](std::u16string_view ton) { return Verbinde(ton, u" scuro"); }};

// Compares the whole code and its case, so "de-CH" and also "EN" end up with German.
const Sprache& Zu(std::u16string_view code) {
    return code == u"en" ? Englisch : code == u"fr" ? Franzoesisch : code == u"it" ? Italienisch : Deutsch;
}

/// The last degrees of the circle are red again.
std::u16string_view Ton(const Sprache& sprache, double grad) {
    // Each number is where the next tone begins, and the limit itself already belongs to that one:
    // 15 is orange. From 345 on the search gives 12, which the remainder turns into 0, red.
    static constexpr double grenzen[] = {15, 40, 65, 90, 150, 170, 195, 220, 255, 285, 320, 345};
    return sprache.Toene[(std::ranges::upper_bound(grenzen, grad) - grenzen) % std::size(grenzen)];
}

} // namespace

std::u16string Farbnamen::Name(const HsvColor& farbe, std::u16string_view code) {
    const Sprache& sprache = Zu(code);
    const auto [a, h, s, v] = farbe;
    // The order counts: something very dark is black whatever its hue, and something pale is grey
    // before the hue is asked. A value of exactly 0.12 or a saturation of exactly 0.15 passes on
    // to the tones.
    if (v < 0.12)
        return std::u16string(sprache.Grau[0]);
    if (s < 0.15)
        return std::u16string(sprache.Grau[v > 0.92 ? 4 : v > 0.7 ? 3 : v > 0.4 ? 2 : 1]);
    const std::u16string_view ton = Ton(sprache, h);
    // Dark wins over light. Hue 80 with saturation 0.5 and value 0.3 becomes "Dunkelgelbgrün".
    if (v < 0.5)
        return sprache.Dunkel(ton);
    return s < 0.45 && v > 0.8 ? sprache.Hell(ton) : std::u16string(ton);
}

std::vector<Color> Farbpalette::Standard() {
    struct Reihe {
        double S, V;
    };
    std::vector<Color> farben;
    farben.reserve(70);
    // Six rows of ten hues: saturation grows first at full value, then the value falls. The tests
    // compare by position, so the order is part of the result.
    for (const auto [s, v] : {Reihe{0.2, 1}, {0.45, 1}, {0.75, 1}, {1, 1}, {1, 0.75}, {1, 0.5}})
        for (const double h : {0, 30, 55, 90, 130, 175, 200, 225, 270, 320})
            farben.push_back(HsvColor{1, h, s, v}.ToColor());
    // Ten greys from white to black in equal steps: 1 - 0/9 is 1, and 1 - 9/9 is 0. They make 70
    // colours in all.
    for (int i = 0; i < 10; i++)
        farben.push_back(HsvColor{1, 0, 0, 1 - i / 9.0}.ToColor());
    return farben;
}

std::u16string Farbpalette::Beschreibung(Color farbe) {
    // Just enough for "#AARRGGBB" without a terminator, so the length has to go along. Alpha is
    // written only when the colour is not opaque.
    char16_t hex[9];
    const size_t laenge = Farbrechnung::Hex(farbe, hex, farbe.A != 255);
    return Verbinde(Farbnamen::Name(HsvColor::FromColor(farbe), Standardtexte::Sprache()), u", ",
                    std::u16string_view(hex, laenge));
}

} // namespace Tervan::UI::Controls
