/*
 * Looks up page sizes by name in two fixed tables, one for photos and one for ISO paper, and
 * converts the millimetres found there into a PageSize.
 */
#include "global/szenen/PageSize.h"

#include "basis/text/Text.h"

namespace Tervan::Global::Szenen {

namespace {

struct Format {
    std::u16string_view Name;
    double Breite, Hoehe; // in millimetres
};

// Upright, never wider than high. The PHOTO names count inches, so 4 × 6 is 101.6 × 152.4, while a
// FOTO name is only near its size: FOTO10X15 is 102 × 152.
constexpr Format Fotoformate[] = {
    {u"PASSFOTO", 35, 45},       {u"PASSPORT", 35, 45},       {u"PASSFOTO_US", 51, 51},
    {u"PASSPORT_US", 51, 51},    {u"FOTO9X13", 89, 127},      {u"FOTO10X15", 102, 152},
    {u"FOTO13X18", 127, 178},    {u"FOTO15X20", 152, 203},    {u"FOTO15X21", 152, 216},
    {u"FOTO20X30", 203, 305},    {u"PHOTO4X6", 101.6, 152.4}, {u"PHOTO5X7", 127, 177.8},
    {u"PHOTO6X8", 152.4, 203.2}, {u"PHOTO8X10", 203.2, 254},
};

// Upright as well; A4 is 210 wide, half the height of A3.
constexpr Format Isoformate[] = {
    {u"A0", 841, 1189}, {u"A1", 594, 841},   {u"A2", 420, 594},  {u"A3", 297, 420}, {u"A4", 210, 297},
    {u"A5", 148, 210},  {u"A6", 105, 148},   {u"A7", 74, 105},   {u"A8", 52, 74},   {u"A9", 37, 52},
    {u"A10", 26, 37},   {u"B0", 1000, 1414}, {u"B1", 707, 1000}, {u"B2", 500, 707}, {u"B3", 353, 500},
    {u"B4", 250, 353},  {u"B5", 176, 250},   {u"B6", 125, 176},  {u"B7", 88, 125},  {u"B8", 62, 88},
    {u"B9", 44, 62},    {u"B10", 31, 44},    {u"C0", 917, 1297}, {u"C1", 648, 917}, {u"C2", 458, 648},
    {u"C3", 324, 458},  {u"C4", 229, 324},   {u"C5", 162, 229},  {u"C6", 114, 162}, {u"C7", 81, 114},
    {u"C8", 57, 81},    {u"C9", 40, 57},     {u"C10", 28, 40},
};

// Ignores ASCII case, so "a4" finds A4. An unknown name gives nullopt, not a default size.
template <size_t N>
std::optional<PageSize> Finde(const Format (&formate)[N], std::u16string_view name) {
    for (const Format& f : formate)
        if (Gleich(f.Name, name, GrossKlein::EgalAscii))
            return PageSize::AusMillimetern(f.Breite, f.Hoehe);
    return std::nullopt;
}

} // namespace

// The tables stay apart: Foto doesn't know A4, nor Iso PASSFOTO.
std::optional<PageSize> PageSize::Foto(std::u16string_view name) { return Finde(Fotoformate, name); }
std::optional<PageSize> PageSize::Iso(std::u16string_view name) { return Finde(Isoformate, name); }

} // namespace Tervan::Global::Szenen
