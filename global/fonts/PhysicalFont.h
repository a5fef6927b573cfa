#pragma once

#include "global/fonts/Standard14Fonts.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Fonts {

/// The font of a piece of text on a page: a standard one, or one that goes into the file.
class PhysicalFont {
public:
    static std::shared_ptr<const PhysicalFont> Standard(StandardFont font);

    /// Null for a standard font.
    const std::shared_ptr<const TrueTypeFont>& Embedded() const { return eingebettet_; }
    StandardFont StandardFace() const { return standard_; }

    // In em, negative below the baseline.

    double Ascent() const { return ascent_; }
    double Descent() const { return descent_; }
    double ExtentTop() const { return extentTop_; }
    double ExtentBottom() const { return extentBottom_; }

    /// Width of the text, in the unit of `size`.
    double Measure(std::u16string_view text, double size) const;
    /// Only for embedded fonts: the others name characters, not glyphs.
    std::vector<int> GlyphIds(std::u16string_view text) const;

private:
    PhysicalFont() = default;

    std::shared_ptr<const TrueTypeFont> eingebettet_;
    StandardFont standard_ = StandardFont::Helvetica;
    double ascent_ = 0, descent_ = 0, extentTop_ = 0, extentBottom_ = 0;
};

/// A stretch of text in one font.
struct FontRun {
    std::shared_ptr<const PhysicalFont> Font;
    std::u16string Text;
    bool operator==(const FontRun&) const = default;
};

/// Fonts that stand in for the standard ones where their glyphs must be drawn.
struct StandardFontOutlineSource {
    /// The name of the resource that looks like a font; nothing for fonts of symbols.
    static std::optional<std::u16string> ResourceFor(std::u16string_view baseFont);
    /// The font file; nothing if there is no such resource.
    static std::optional<Tervan::Bytes> Lies(std::u16string_view resource);
};

} // namespace Tervan::Global::Fonts
