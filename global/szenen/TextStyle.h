#pragma once

#include "basis/objekte/Wert.h"
#include "global/fonts/PhysicalFont.h"

#include <memory>
#include <string>
#include <vector>

namespace Tervan::Global::Szenen {

/// Numbers that a scene shares with whoever drew it. Colours are lists of 1 (grey), 3 (RGB) or 4 (CMYK)
/// components from 0 to 1.
using Zahlen = std::shared_ptr<const std::vector<double>>;

enum class TextAlignment : uint8_t { Left, Center, Right, Justify };
enum class TextCase : uint8_t { None, Uppercase, SmallCaps };
enum class TextRenderMode : uint8_t {
    Fill,
    Stroke,
    FillStroke,
    Invisible,
    FillClip,
    StrokeClip,
    FillStrokeClip,
    Clip
};

/// How a run of text on a page looks. Lengths are in points.
struct TextStyle {
    Fonts::StandardFont Font = Fonts::StandardFont::Helvetica;
    double FontSize = 12;
    Zahlen Color;
    TextAlignment Alignment = TextAlignment::Left;
    double LineHeight = 0;
    double ParagraphSpacing = 0;
    std::shared_ptr<const Fonts::PhysicalFont> EmbeddedFont; ///< goes before the standard font …
    std::u16string FontName;                                 ///< … and a font of the library before both

    double Rise = 0;
    TextRenderMode RenderMode = TextRenderMode::Fill;
    double WordSpacing = 0, CharacterSpacing = 0;
    double HorizontalScaling = 100; ///< in percent
    bool NoWrap = false;
    double TextIndent = 0, LeftIndent = 0, RightIndent = 0, SpaceBefore = 0;
    TextCase Casing = TextCase::None;
    double SmallCapsScale = 0.8;
    bool RespectSoftHyphens = true;
    bool BreakLongWords = false;
    bool OptimalLineBreaking = false;
    Zahlen ParagraphBackgroundColor, RuleAboveColor, RuleBelowColor;
    double RuleAboveWidth = 0.5, RuleBelowWidth = 0.5;
    std::u16string SourceFontName;
    bool Underline = false, LineThrough = false;
    Zahlen TextShadowColor;
    double TextShadowOffsetX = 0, TextShadowOffsetY = 0;
    double BaselineGridStep = 0, BaselineGridOffset = 0;
    bool OpticalMarginAlignment = false;

    bool HasParagraphDecoration() const {
        return ParagraphBackgroundColor || RuleAboveColor || RuleBelowColor;
    }
    bool HasTextDecoration() const { return Underline || LineThrough; }
    bool HasTextShadow() const { return TextShadowColor != nullptr; }
    /// Whether text is set in another way than its font asks for.
    bool HasTextState() const;
    TERVAN_VERBUND(TextStyle, Font, FontSize, Color, Alignment, LineHeight, ParagraphSpacing, EmbeddedFont,
                   FontName, Rise, RenderMode, WordSpacing, CharacterSpacing, HorizontalScaling, NoWrap,
                   TextIndent, LeftIndent, RightIndent, SpaceBefore, Casing, SmallCapsScale,
                   RespectSoftHyphens, BreakLongWords, OptimalLineBreaking, ParagraphBackgroundColor,
                   RuleAboveColor, RuleBelowColor, RuleAboveWidth, RuleBelowWidth, SourceFontName, Underline,
                   LineThrough, TextShadowColor, TextShadowOffsetX, TextShadowOffsetY, BaselineGridStep,
                   BaselineGridOffset, OpticalMarginAlignment)
};

/// A font of a library. It may be made of several, each for the characters that it has.
class CatalogFont {
public:
    virtual ~CatalogFont() = default;
    virtual std::vector<Fonts::FontRun> Runs(std::u16string_view text) const = 0;
    double Measure(std::u16string_view text, double size) const;
};

/// The fonts that text styles name.
class FontLibrary {
public:
    virtual ~FontLibrary() = default;
    /// Raises a KeyNotFoundException for a font that it doesn't have.
    virtual std::shared_ptr<const CatalogFont> Font(std::u16string_view name) const = 0;
};

struct StyleFontResolver {
    /// Without a library, this fails with an InvalidOperationException.
    static std::shared_ptr<const CatalogFont> ResolveCatalogFont(std::u16string_view name,
                                                                 const FontLibrary* library);
    /// The width of text in this style.
    static double Measure(const TextStyle& style, std::u16string_view text, const FontLibrary* library);
};

} // namespace Tervan::Global::Szenen
