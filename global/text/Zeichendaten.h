#pragma once

#include "global/text/Script.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace Tervan::Global::Text {

// clang-format off

/// What a character does to the direction of text, by its short names in the Unicode database.
enum class BidiClass : uint8_t {
    L, R, AL, EN, ES, ET, AN, CS, NSM, BN, B, S, WS, ON, LRE, LRO, RLE, RLO, PDF, LRI, RLI, FSI, PDI,
};

/// How a letter of a cursive script joins its neighbours.
enum class JoiningType : uint8_t {
    NonJoining, RightJoining, LeftJoining, DualJoining, JoinCausing, Transparent,
};

/// The part a character plays in a syllable of an Indic script.
enum class Silbenrolle : uint8_t {
    Other, Consonant, Consonant_Dead, Consonant_Placeholder, Consonant_Preceding_Repha,
    Consonant_Succeeding_Repha, Consonant_Subjoined, Consonant_Medial, Consonant_Final, Consonant_Head_Letter,
    Consonant_Initial_Postfixed, Consonant_With_Stacker, Consonant_Prefixed, Consonant_Killer, Vowel,
    Vowel_Independent, Vowel_Dependent, Virama, Pure_Killer, Invisible_Stacker, Nukta, Bindu, Visarga,
    Avagraha, Cantillation_Mark, Gemination_Mark, Syllable_Modifier, Tone_Mark, Tone_Letter, Register_Shifter,
    Modifying_Letter, Number, Number_Joiner, Brahmi_Joining_Number, Non_Joiner, Joiner,
};

/// Where a dependent sign of an Indic script stands around its base.
enum class Silbenlage : uint8_t {
    NA, Left, Right, Top, Bottom, Left_And_Right, Top_And_Bottom, Top_And_Right, Top_And_Left,
    Top_And_Left_And_Right, Bottom_And_Right, Bottom_And_Left, Top_And_Bottom_And_Right, Overstruck,
    Visual_Order_Left, Top_And_Bottom_And_Left,
};

// clang-format on

/// All that bidirectional text and shaping ask about a character, found in one
/// step. Code that walks a text looks each character up once and passes this on.
class Zeichenart {
public:
    constexpr Zeichenart() = default;
    constexpr explicit Zeichenart(uint32_t merkmale) : merkmale_(merkmale) {}
    /// Values beyond U+10FFFF are left-to-right and of unknown script.
    static Zeichenart Von(char32_t zeichen);
    /// One entry for each character of the text.
    static void Lies(std::u32string_view text, std::vector<Zeichenart>& arten);

    constexpr BidiClass Richtung() const { return BidiClass(merkmale_ & 31); }
    constexpr Script Schrift() const { return Script(merkmale_ >> 5 & 255); }
    constexpr JoiningType Verbindung() const { return JoiningType(merkmale_ >> 13 & 7); }
    constexpr Silbenrolle Rolle() const { return Silbenrolle(merkmale_ >> 16 & 63); }
    constexpr Silbenlage Lage() const { return Silbenlage(merkmale_ >> 22 & 15); }
    /// A mark of any kind: it belongs to the character before it.
    constexpr bool IstKombinierend() const { return merkmale_ >> 26 & 1; }
    /// Half of a pair of brackets. The other half is the mirror image.
    constexpr bool IstOeffnend() const { return merkmale_ >> 27 & 1; }
    constexpr bool IstSchliessend() const { return merkmale_ >> 28 & 1; }
    constexpr bool HatSpiegelbild() const { return merkmale_ >> 29 & 1; }
    /// Has no ink of its own: joiners, variation selectors, directional controls.
    constexpr bool IstUnsichtbar() const { return merkmale_ >> 30 & 1; }

private:
    uint32_t merkmale_ = 0;
};

/// The character that shows the same in right-to-left text: ")" for "(". Others are their own image.
char32_t Spiegelbild(char32_t zeichen);

// Single lookups. All of them give 0, the first value, beyond U+10FFFF.

struct BidiClassTable {
    static BidiClass Of(char32_t zeichen) { return Zeichenart::Von(zeichen).Richtung(); }
};
struct ScriptTable {
    static Script Of(char32_t zeichen) { return Zeichenart::Von(zeichen).Schrift(); }
};
struct JoiningTypeTable {
    static JoiningType Of(char32_t zeichen) { return Zeichenart::Von(zeichen).Verbindung(); }
};
struct IndicCategory {
    /// The role in the low 6 bits, the position in the 4 bits above.
    static uint16_t Raw(char32_t zeichen) {
        auto art = Zeichenart::Von(zeichen);
        return static_cast<uint16_t>(int(art.Rolle()) | int(art.Lage()) << 6);
    }
};

} // namespace Tervan::Global::Text
