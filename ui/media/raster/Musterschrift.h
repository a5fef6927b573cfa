/*
 * Loads a fixed font file when an object is made and lays out text with it in a single line, each
 * glyph placed by the summed advances of those before it.
 */
#pragma once

#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"
#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Raster {

/// An installed face, for tests and benchmarks.
struct Musterschrift {
    static constexpr const char* Datei = "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf";

    Ref<Media::Schrift> Schrift = Media::Schrift::Laden(LiesDatei(VonUtf8(Datei), 10'000'000));

    int32_t Glyphe(char32_t zeichen) const { return Schrift->Font().GidForCodepoint(zeichen); }
    /// A line of text, glyph after glyph.
    Ref<Media::GlyphRun> Setze(std::u16string_view text, double groesse, Media::Point ursprung) const {
        std::vector<int32_t> glyphen;
        std::vector<Media::Point> orte;
        double x = 0;
        for (char16_t zeichen : text) {
            glyphen.push_back(Glyphe(zeichen));
            orte.push_back({x, 0});
            // Advances are in font units: 1024 of them at size 20 with 2048 units per em move the
            // next glyph by 10.
            x += Schrift->Font().AdvanceWidth(glyphen.back()) * groesse / Schrift->UnitsPerEm();
        }
        return Neu<Media::GlyphRun>(Schrift, groesse, ursprung, glyphen, orte);
    }
};

} // namespace Tervan::UI::Raster
