/*
 * Feeds arbitrary bytes to the font parser and, if they pass as a font, shapes text with it. Bytes
 * that are refused end the run early; behind that point nothing is caught, so an exception during
 * shaping counts as a crash.
 */
#include "global/text/TextShaper.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/TrueTypeFont.h"

using namespace Tervan;
using namespace Tervan::Global;

/// The input is a font file, damaged or not. Besides samples of the scripts it has to show a text
/// made of its own last bytes.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    static constexpr std::u32string_view proben[] = {
        U"Affix ﬁ e\u0301 i\u0307\u0323 (…)",
        U"السَّلام عليكم لا \u2067abc\u2069 ١٢٣",
        U"שָׁלוֹם (12)",
        U"क्षत्रिय र्कि न्‍य हुनेछन् श्री",
        U"র্কো ন্য ক্ষৌ",
        U"இப்போது ஸ்ரீ கௌ",
        U"స్త్రీ క్షై ప్రొ",
        U"ಕರ್ನಾಟಕ ಕ್ಷೋ",
        U"സ്ത്രീ പ്രൌ ല്‍",
        U"กำน้ำที่ปั๊ม",
        U"ស្ត្រី ក្រៅ ម៉ែ",
        U"မြန်မာ ကြေ က္ခ င်္ဂ",
        U"ශ්‍රී ක්‍රෝ",
        U"བྷྲུ་ནའི",
        U"ܠܫܢܐ ܐܒܐ",
        U"ᠮᠣᠩᠭᠣᠯ ᠪᠢᠴᠢᠭ᠋",
    };
    std::shared_ptr<const Fonts::TrueTypeFont> font;
    try {
        font = Fonts::TrueTypeFont::Parse(Bytes(std::vector(daten, daten + laenge)));
        // Called inside the try so that an Ausnahme over the character map also ends the run
        // quietly.
        font->Cmap();
    } catch (const Ausnahme&) {
        return 0;
    }
    for (auto probe : proben)
        Text::TextShaper::ShapeVisual(probe, *font, -1, true);
    std::u32string text;
    // Two bytes make one character, high byte first: 0x05 0xD0 gives U+05D0. At most 100
    // characters result, and an odd last byte is dropped.
    for (size_t i = laenge - std::min<size_t>(laenge, 200); i + 1 < laenge; i += 2)
        text += static_cast<char32_t>(daten[i] << 8 | daten[i + 1]);
    // The length picks the options: 301 bytes give 301 % 3 - 1 = 0, left to right, without
    // features.
    for (auto& glyphe : Text::TextShaper::ShapeVisual(text, *font, int(laenge % 3) - 1, laenge % 2 == 0))
        if (glyphe.Cluster < 0 || size_t(glyphe.Cluster) >= text.size())
            __builtin_trap();
    return 0;
}
