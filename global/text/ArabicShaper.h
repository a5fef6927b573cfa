#pragma once

#include "global/text/Satzplan.h"
#include "global/text/Schriftlauf.h"

#include <array>
#include <vector>

namespace Tervan::Global::Text {

/// The shape of a letter in a cursive script.
enum class JoiningForm : uint8_t { None, Isolated, Initial, Medial, Final };

/// Finds out which letters join. One form for each character; marks and joiners have none.
struct ArabicJoiner {
    static void Join(std::span<const Zeichenart> arten, std::vector<JoiningForm>& formen);
};

/// Joins the letters of Arabic text in one font: `font.Abgeleitet<ArabicShaper>()`.
class ArabicShaper {
public:
    explicit ArabicShaper(const Fonts::TrueTypeFont& font);

    void BildeGlyphen(const Schriftlauf& lauf, std::vector<JoiningForm>& formen,
                      Glyphenpuffer& glyphen) const;
    void Platziere(std::span<ShapedGlyph> glyphen) const { plan_.Platziere(glyphen, true); }

private:
    /// What the font has in place of its glyphs from `Erste` on; 0 for no other glyph.
    struct Formen {
        size_t Erste = 0;
        std::vector<uint16_t> Glyphen;
    };

    Satzplan plan_;
    std::array<Formen, 5> formen_;
};

} // namespace Tervan::Global::Text
