/*
 * Measures how long it takes to embed a Latin and a Japanese font for a short text each, and sets
 * beside it the time HarfBuzz needs to cut the same fonts. Both report the size of the resulting
 * font in KB, packed in the first case and unpacked in the second, so the sizes do not compare
 * directly.
 */
#include "global/pdf/FontEmbedder.h"

#include "global/fonts/Testschrift.h"

#include <benchmark/benchmark.h>
#include <hb-subset.h>

namespace Tervan::Global::Pdf {
namespace {

struct Schrift {
    const char* Datei;
    int Nummer; // in the collection
    std::u16string_view Text;
};
constexpr Schrift Lateinisch{"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0,
                             u"Zwölf Boxkämpfer jagen Viktor quer über den großen Sylter Deich."};
constexpr Schrift Japanisch{"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", 0,
                            u"吾輩は猫である。名前はまだ無い。どこで生れたか頓と見当がつかぬ。"};

// Where the table directory of the face starts: at the front of a plain font, or for a collection
// at the offset of its first face, which stands at byte 12 after the tag, the version and the
// count.
size_t Verzeichnis(const Bytes& datei) {
    return BigEndian::U32(datei, 0) == Fonts::Tag("ttcf").Wert() ? BigEndian::U32(datei, 12) : 0;
}

/// From the font in memory to the packed objects of the PDF file.
void Einbetten(benchmark::State& zustand, const Schrift& schrift) {
    Bytes datei = Fonts::LiesDatei(schrift.Datei);
    auto font = Fonts::TrueTypeFont::Parse(datei, Verzeichnis(datei));
    auto glyphen = font->GlyphIdsForText(schrift.Text);
    size_t bytes = 0;
    // Reading, parsing and the lookup of glyphs are done by now, so they are not measured.
    for (auto _ : zustand) {
        auto ergebnis = FontEmbedder::Embed(*font, glyphen, 1, true);
        // Object 3 is the stream with the font itself.
        bytes = std::get<PdfStream>(ergebnis.Objects[3].Object).Data.size();
    }
    zustand.counters["KB"] = static_cast<double>(bytes) / 1024;
}
BENCHMARK_CAPTURE(Einbetten, Lateinisch, Lateinisch)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Einbetten, Japanisch, Japanisch)->Unit(benchmark::kMillisecond);

/// Only the cut font, not packed.
void ZuschneidenHarfBuzz(benchmark::State& zustand, const Schrift& schrift) {
    hb_blob_t* blob = hb_blob_create_from_file(schrift.Datei);
    hb_face_t* face = hb_face_create(blob, 0);
    hb_subset_input_t* wunsch = hb_subset_input_create_or_fail();
    // Takes each UTF-16 unit for a character, which holds because neither text has surrogate
    // pairs.
    for (char16_t c : schrift.Text)
        hb_set_add(hb_subset_input_unicode_set(wunsch), c);
    size_t bytes = 0;
    for (auto _ : zustand) {
        hb_face_t* teil = hb_subset_or_fail(face, wunsch);
        hb_blob_t* daten = hb_face_reference_blob(teil);
        bytes = hb_blob_get_length(daten);
        // Each round gives back its own blob and face, while wunsch and the original face serve
        // all rounds.
        hb_blob_destroy(daten);
        hb_face_destroy(teil);
    }
    zustand.counters["KB"] = static_cast<double>(bytes) / 1024;
    hb_subset_input_destroy(wunsch);
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}
BENCHMARK_CAPTURE(ZuschneidenHarfBuzz, Lateinisch, Lateinisch)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ZuschneidenHarfBuzz, Japanisch, Japanisch)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::Global::Pdf
