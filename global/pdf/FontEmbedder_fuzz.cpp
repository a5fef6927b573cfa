// Puts whatever it is given as a font into a PDF file, cut down to some of its glyphs.

#include "basis/fehler/Ausnahme.h"
#include "global/pdf/FontEmbedder.h"
#include "global/pdf/PdfObjectWriter.h"

using namespace Tervan;
using namespace Tervan::Global;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    try {
        auto font = Fonts::TrueTypeFont::Parse(Bytes({daten, daten + laenge}));
        std::vector<int> glyphen;
        for (int glyphe = 1; glyphe < font->GlyphCount(); glyphe += 1 + font->GlyphCount() / 16)
            glyphen.push_back(glyphe);
        for (auto& [id, objekt] : Pdf::FontEmbedder::Embed(*font, glyphen, 1, false).Objects)
            Pdf::PdfObjectWriter::ToBytes(objekt);
    } catch (const Ausnahme&) {
        // What is refused must be refused with an error of this system.
    }
    return 0;
}
