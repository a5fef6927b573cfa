#pragma once

#include "global/text/ScriptShaper.h"

namespace Tervan::Global::Text {

/// The shape of a letter in a cursive script. The last three are for the Alaph of Syriac, which looks at what
/// stands before it.
enum class JoiningForm : uint8_t { None, Isolated, Initial, Medial, Final, Final2, Final3, Medial2 };

/// Finds out which letters join. One form for each character; marks and joiners have none.
struct ArabicJoiner {
    static std::vector<JoiningForm> Join(std::span<const Zeichen> zeichen);

    /// The features of the forms, and the bit of each for glyphs that have it.
    static uint32_t Maske(JoiningForm form) { return form == JoiningForm::None ? 0 : 1u << (8 + int(form)); }
    static Fonts::Tag Feature(JoiningForm form);
};

/// Joins the letters of Arabic and Syriac.
class ArabicShaper : public ScriptShaper {
public:
    ArabicShaper(const Fonts::TrueTypeFont& font, Script schrift);

private:
    void Forme(std::span<const Zeichen> zeichen, Glyphenpuffer& glyphen) const override;

    void FormeMitZeichen(std::span<const Zeichen> zeichen, std::span<const JoiningForm> formen,
                         Glyphenpuffer& glyphen) const;

    std::vector<Lookupfolge> stufen_;
    /// The font has no rules for shapes. Perhaps it has characters for them.
    bool ohneFormen_ = true;
};

} // namespace Tervan::Global::Text
