// Opens whatever it is given as a font and asks it for everything that a font can give.

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/ColorBitmapFont.h"
#include "global/fonts/ColorFont.h"
#include "global/fonts/ColorFontV1.h"
#include "global/fonts/GlyphBoundsReader.h"
#include "global/fonts/GlyphKerning.h"
#include "global/fonts/GlyphSubstitution.h"
#include "global/fonts/TrueTypeFont.h"
#include "global/fonts/VariableFont.h"

using namespace Tervan;
using namespace Tervan::Global::Fonts;

namespace {

// Drops what it receives; the reader still has to walk the whole outline to call it.
struct Leerziel final : IGlyphOutlineSink {
    void MoveTo(double, double) override {}
    void LineTo(double, double) override {}
    void QuadraticTo(double, double, double, double) override {}
    void CubicTo(double, double, double, double, double, double) override {}
};

// The answers are thrown away, as it only matters how the calls end. The first exception skips all
// questions after it.
void Frage(const std::shared_ptr<const TrueTypeFont>& font) {
    font->FamilyName();
    font->SubfamilyName();
    font->IsCidKeyedCff();
    font->MeasureText(u"Tervan fi", 12);
    GlyphSubstitution(*font).Apply(font->GlyphIdsForText(u"affin"));
    ColorFont::Palettes(*font);
    ColorFont::RawLayers(*font);
    ColorBitmapFont::StrikePpems(*font);

    auto leser = GlyphBoundsReader::Create(font);
    Leerziel ziel;
    const double koordinaten[] = {0.5, -0.25};
    // At most 16 glyphs are asked for, spread over the font, which bounds the time for one input.
    // 65535 glyphs give a step of 4096; up to 15 give a step of 1 and thus all of them.
    int schritt = 1 + font->GlyphCount() / 16;
    for (int glyphe = 0; glyphe < font->GlyphCount(); glyphe += schritt) {
        leser.TryGetOutline(glyphe, ziel);
        leser.TryGetBounds(glyphe);
        font->CompositeParts(glyphe);
        font->LeftSideBearing(glyphe);
        ColorFontV1::Layers(*font, glyphe, 0, koordinaten);
        ColorBitmapFont::TryGetGlyphBitmap(*font, glyphe, 64);
    }
}

} // namespace

// Exceptions of other types pass through `versuche` and end the run as a finding.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    // What is refused must be refused with an error of this system.
    auto versuche = [](auto&& schritt) {
        try {
            schritt();
        } catch (const Ausnahme&) {
        }
    };
    versuche([&] {
        auto font = TrueTypeFont::Parse(Bytes({daten, daten + laenge}));
        // Caught on its own, so that a font refused halfway through the questions still goes on to
        // be instantiated.
        versuche([&] { Frage(font); });
        Frage(TrueTypeFont::Parse(VariableFont::Instantiate(*font, {{"wght", 700}, {"slnt", 5}})));
    });
    return 0;
}
