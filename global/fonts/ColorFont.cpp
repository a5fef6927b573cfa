/*
 * Reads the palettes of `CPAL` and the layered glyphs of `COLR`. The two are read apart from each
 * other: RawLayers returns pairs of a glyph and a colour index, and matching them with a palette
 * is left to the caller. Each reading has its own Arbeitsvorrat, because small tables can name the
 * same records many times.
 */
#include "global/fonts/ColorFont.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Fonts {

using BigEndian::U16;
using BigEndian::U32;

/// Of colours or layers in all; palettes and glyphs may share their records.
constexpr size_t HoechstensEintraege = 1'000'000;

bool ColorFont::IsColor(const TrueTypeFont& font) {
    return font.TryGetTable("COLR") && font.TryGetTable("CPAL");
}

std::vector<PaletteColor> ColorFont::ReadPalette(std::span<const uint8_t> daten, size_t cpal, int palette) {
    size_t anzahl = U16(daten, cpal + 2);
    // An unknown palette number falls back to the first palette.
    if (palette < 0 || palette >= U16(daten, cpal + 4))
        palette = 0;
    // Palettes are windows of equal length on one list of colours and may overlap. With erste = 6
    // and 3 colours, the bytes 24 to 35 of that list are read.
    size_t erste = U16(daten, cpal + 12 + 2 * size_t(palette));
    auto saetze = Ausschnitt(daten, cpal + U32(daten, cpal + 8) + 4 * erste, 4 * anzahl);
    std::vector<PaletteColor> farben;
    farben.reserve(anzahl);
    // The bytes are stored as blue, green, red, alpha: 0, 0, 255, 255 becomes opaque red.
    for (size_t i = 0; i < saetze.size(); i += 4)
        farben.push_back(
            {saetze[i + 2] / 255.0, saetze[i + 1] / 255.0, saetze[i] / 255.0, saetze[i + 3] / 255.0});
    return farben;
}

std::vector<std::vector<PaletteColor>> ColorFont::Palettes(const TrueTypeFont& font) {
    std::vector<std::vector<PaletteColor>> paletten;
    size_t cpal = font.TableOffset("CPAL");
    if (cpal == 0)
        return paletten;
    Sammler().Versuche([&] {
        Arbeitsvorrat vorrat(HoechstensEintraege);
        int anzahl = U16(font.Bytes(), cpal + 4);
        for (int i = 0; i < anzahl; i++) {
            // Paid before reading; the extra 1 makes palettes without colours cost something too.
            vorrat.Nimm(1 + size_t{U16(font.Bytes(), cpal + 2)});
            paletten.push_back(ReadPalette(font.Bytes(), cpal, i));
        }
    });
    return paletten;
}

std::unordered_map<int, std::vector<ColorGlyphLayer>> ColorFont::RawLayers(const TrueTypeFont& font) {
    std::unordered_map<int, std::vector<ColorGlyphLayer>> glyphen;
    size_t colr = font.TableOffset("COLR");
    if (colr == 0)
        return glyphen;
    Sammler().Versuche([&] {
        Arbeitsvorrat vorrat(HoechstensEintraege);
        auto& daten = font.Bytes();
        size_t ebenen = colr + U32(daten, colr + 8);
        size_t ebenenzahl = U16(daten, colr + 12);
        size_t satz = colr + U32(daten, colr + 4);
        for (int anzahl = U16(daten, colr + 2); anzahl > 0; anzahl--, satz += 6) {
            size_t erste = U16(daten, satz + 2);
            // Layers beyond the end of the list are cut off: 10 layers from 5 on in a list of 8
            // leave 5 to 7.
            size_t ende = std::min(erste + U16(daten, satz + 4), ebenenzahl);
            std::vector<ColorGlyphLayer> liste;
            for (size_t i = erste; i < ende; i++) {
                vorrat.Nimm();
                liste.push_back({U16(daten, ebenen + 4 * i), U16(daten, ebenen + 4 * i + 2)});
            }
            // Entered only when complete, so an error among the layers leaves no partial glyph. If
            // a glyph is listed twice, the later record counts.
            glyphen[U16(daten, satz)] = std::move(liste);
        }
    });
    return glyphen;
}

} // namespace Tervan::Global::Fonts
