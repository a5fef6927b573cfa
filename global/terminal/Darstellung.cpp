/*
 * Applies a control sequence for colours and text attributes to the pen that later characters are
 * printed with. SetzeDarstellung walks through the parameters, and each step answers the last one
 * it used, so that colours can take several. Parameters marked in Untergeordnet belong to the one
 * before them. Values without a meaning here change nothing.
 */
#include "global/terminal/Darstellung.h"

#include <algorithm>

namespace Tervan::Global::Terminal {
namespace {

// The pen can carry both at once, as 4 and 21 only add theirs; switching underlines off or to
// another form therefore takes both away.
constexpr Merkmal Striche = Merkmal::Unterstrichen | Merkmal::DoppeltUnterstrichen;

// Styles other than none and double, such as the 3 in 4:3, become a single line.
Merkmal StrichVon(int art) {
    return art == 0 ? Merkmal::Keine : art == 2 ? Merkmal::DoppeltUnterstrichen : Merkmal::Unterstrichen;
}

/// What a reset of the attributes leaves: protection and the link.
Zelle OhneDarstellung(const Zelle& stift) {
    return {.Merkmale = stift.Merkmale & Merkmal::Geschuetzt, .Verweis = stift.Verweis};
}

void SetzeMerkmal(Zelle& stift, int wert) {
    constexpr auto Keine = Merkmal::Keine;
    switch (wert) {
    case 0:
        stift = OhneDarstellung(stift);
        return;
    case 1:
        return SetzeMerkmale(stift, Keine, Merkmal::Fett);
    case 2:
        return SetzeMerkmale(stift, Keine, Merkmal::Schwach);
    case 3:
        return SetzeMerkmale(stift, Keine, Merkmal::Kursiv);
    case 4:
        return SetzeMerkmale(stift, Keine, Merkmal::Unterstrichen);
    case 5:
    case 6:
        return SetzeMerkmale(stift, Keine, Merkmal::Blinkend);
    case 7:
        return SetzeMerkmale(stift, Keine, Merkmal::Umgekehrt);
    case 8:
        return SetzeMerkmale(stift, Keine, Merkmal::Verborgen);
    case 9:
        return SetzeMerkmale(stift, Keine, Merkmal::Durchgestrichen);
    case 21:
        return SetzeMerkmale(stift, Keine, Merkmal::DoppeltUnterstrichen);
    case 22:
        return SetzeMerkmale(stift, Merkmal::Fett | Merkmal::Schwach, Keine);
    case 23:
        return SetzeMerkmale(stift, Merkmal::Kursiv, Keine);
    case 24:
        return SetzeMerkmale(stift, Striche, Keine);
    case 25:
        return SetzeMerkmale(stift, Merkmal::Blinkend, Keine);
    case 27:
        return SetzeMerkmale(stift, Merkmal::Umgekehrt, Keine);
    case 28:
        return SetzeMerkmale(stift, Merkmal::Verborgen, Keine);
    case 29:
        return SetzeMerkmale(stift, Merkmal::Durchgestrichen, Keine);
    case 53:
        return SetzeMerkmale(stift, Keine, Merkmal::Ueberstrichen);
    case 55:
        return SetzeMerkmale(stift, Merkmal::Ueberstrichen, Keine);
    }
}

/// The colour that follows a 38, 48 or 58 at `i`, which moves to the last parameter of it: `5;index` or
/// `2;red;green;blue`. With colons, a colour space may stand behind the 2.
Farbe LiesFarbe(const Steuerfolge& folge, int& i) {
    const int anzahl = folge.Anzahl;
    const int art = i + 1 < anzahl ? folge.Werte[i + 1] : 0;
    if (art == 5 && i + 2 < anzahl) {
        i += 2;
        return Farbe::Palette(std::min(folge.Werte[i], 255));
    }
    if (art != 2)
        return {};
    int rot = i + 2;
    // A fifth subordinate parameter shows that a colour space is there: in 38:2:0:10:20:30 red is
    // at position 3, not 2.
    if (folge.Untergeordnet[i + 1] && i + 5 < anzahl && folge.Untergeordnet[i + 5])
        rot++;
    // Moves on even if a component is missing, so that the rest isn't taken for attributes:
    // 38;2;10 ends at the 10 and gives the default colour.
    i = std::min(rot + 2, anzahl - 1);
    return rot + 2 < anzahl ? Farbe::Direkt(folge.Werte[rot], folge.Werte[rot + 1], folge.Werte[rot + 2])
                            : Farbe{};
}

/// Answers the position of the last parameter that it took.
int SetzeEineDarstellung(Zelle& stift, const Steuerfolge& folge, int i) {
    const int wert = folge.Werte[i];
    auto hatEinzelheit = [&] { return i + 1 < folge.Anzahl && folge.Untergeordnet[i + 1]; };
    // 38 and 48 must come before the ranges 30 to 39 and 40 to 49, which hold them. 58 is read
    // just to step over its colour. The bright colours follow the eight basic ones: 97 gives 97 -
    // 90 + 8 = 15.
    if (wert == 38)
        stift.Vordergrund = LiesFarbe(folge, i);
    else if (wert == 48)
        stift.Hintergrund = LiesFarbe(folge, i);
    else if (wert == 58) // for underlines, which have the text's
        LiesFarbe(folge, i);
    else if (wert >= 30 && wert <= 39)
        stift.Vordergrund = wert == 39 ? Farbe{} : Farbe::Palette(wert - 30);
    else if (wert >= 40 && wert <= 49)
        stift.Hintergrund = wert == 49 ? Farbe{} : Farbe::Palette(wert - 40);
    else if (wert >= 90 && wert <= 97)
        stift.Vordergrund = Farbe::Palette(wert - 90 + 8);
    else if (wert >= 100 && wert <= 107)
        stift.Hintergrund = Farbe::Palette(wert - 100 + 8);
    else if (wert == 4 && hatEinzelheit())
        SetzeMerkmale(stift, Striche, StrichVon(folge.Werte[i + 1]));
    else
        SetzeMerkmal(stift, wert);
    // After 4:3 the 3 must be skipped, or it would switch on italics.
    while (hatEinzelheit()) // it says nothing on its own
        i++;
    return i;
}

} // namespace

void SetzeMerkmale(Zelle& stift, Merkmal weg, Merkmal dazu) {
    // Removes first, so that an attribute in both masks ends up set.
    stift.Merkmale = (stift.Merkmale & ~weg) | dazu;
}

void SetzeDarstellung(Zelle& stift, const Steuerfolge& folge) {
    // A sequence without parameters acts like a single 0.
    if (folge.Anzahl == 0)
        SetzeMerkmal(stift, 0);
    for (int i = 0; i < folge.Anzahl; i++)
        i = SetzeEineDarstellung(stift, folge, i);
}

} // namespace Tervan::Global::Terminal
