/*
 * Reads names, weight, width and slant from a font's tables, with defaults for what is missing or
 * out of range, and converts between width classes and per cent.
 */
#include "ui/media/schrift/Schriftmerkmale.h"

#include "global/fonts/TrueTypeFont.h"

namespace Tervan::UI::Media {

using BigEndian::U16;

namespace {

constexpr double Prozente[] = {50, 62.5, 75, 87.5, 100, 112.5, 125, 150, 200};

int LiesGewicht(std::span<const uint8_t> os2) {
    int gewicht = os2.size() >= 6 ? U16(os2, 4) : 0;
    // A 7 becomes 700, while 0 and values above 1000 end up as 400.
    if (gewicht >= 1 && gewicht <= 9) // as old fonts count
        return gewicht * 100;
    return gewicht >= 1 && gewicht <= 1000 ? gewicht : 400;
}

int LiesBreite(std::span<const uint8_t> os2) {
    int breite = os2.size() >= 8 ? U16(os2, 6) : 0;
    return breite >= 1 && breite <= 9 ? breite : 5;
}

bool LiesKursiv(std::span<const uint8_t> os2, std::span<const uint8_t> head) {
    constexpr int kursiv = 1, geneigt = 1 << 9, imKopf = 1 << 1;
    // If OS/2 is long enough it decides alone, even when head says otherwise.
    if (os2.size() >= 64)
        return U16(os2, 62) & (kursiv | geneigt);
    return head.size() >= 46 && U16(head, 44) & imKopf;
}

} // namespace

Schriftmerkmale Schriftmerkmale::Lies(const Global::Fonts::TrueTypeFont& font) {
    auto os2 = font.Tabelle("OS/2");
    return {font.FamilyName().value_or(u""), font.SubfamilyName().value_or(u""), LiesGewicht(os2),
            LiesBreite(os2), LiesKursiv(os2, font.Tabelle("head"))};
}

double Schriftmerkmale::BreiteInProzent(int klasse) { return Prozente[std::clamp(klasse, 1, 9) - 1]; }

int Schriftmerkmale::BreiteAusProzent(double prozent) {
    int beste = 5;
    // Only a strictly nearer class replaces the best so far: 110 gives 6, while 106.25, midway
    // between 5 and 6, stays 5, as does NaN.
    for (int klasse = 1; klasse <= 9; klasse++)
        if (std::abs(Prozente[klasse - 1] - prozent) < std::abs(Prozente[beste - 1] - prozent))
            beste = klasse;
    return beste;
}

} // namespace Tervan::UI::Media
