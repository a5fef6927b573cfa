#pragma once

#include "global/text/ShapedGlyph.h"

#include <string_view>
#include <vector>

namespace Tervan::Global::Fonts {
class TrueTypeFont;
}

namespace Tervan::Global::Text {

/// Makes placed glyphs out of text in one font.
class TextShaper {
public:
    /// Fills `glyphs` anew with the glyphs of one line, from the left. `direction` is that of the
    /// paragraph: 0 left to right, 1 right to left, any other value lets the text decide. Without
    /// `applyFeatures` scripts that can be read without them get plain glyphs. Keeps its working
    /// memory for the thread's next call.
    static void ShapeVisual(std::u32string_view codepoints, const Fonts::TrueTypeFont& font, int direction,
                            bool applyFeatures, std::vector<ShapedGlyph>& glyphs);
    static std::vector<ShapedGlyph> ShapeVisual(std::u32string_view codepoints,
                                                const Fonts::TrueTypeFont& font, int direction,
                                                bool applyFeatures) {
        std::vector<ShapedGlyph> glyphs;
        ShapeVisual(codepoints, font, direction, applyFeatures, glyphs);
        return glyphs;
    }

    /// The same for text whose direction is known: a piece of one level out of a paragraph.
    static void ShapeRun(std::u32string_view codepoints, const Fonts::TrueTypeFont& font,
                         bool rechtsNachLinks, std::vector<ShapedGlyph>& glyphs);

    /// Whether the text by itself runs from right to left.
    static bool ResolveParagraphBaseDirection(std::u32string_view codepoints);
};

} // namespace Tervan::Global::Text
