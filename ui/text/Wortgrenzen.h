#pragma once

#include <cstdint>
#include <string_view>

namespace Tervan::UI::Controls {

struct Textbereich {
    int32_t Anfang = 0;
    int32_t Ende = 0;
    bool operator==(const Textbereich&) const = default;
};

/// Where the caret stops: at the edges of what readers take for one character, and of words. Places beyond
/// the text count as its ends. `schritte` counts the characters that were measured.
namespace Wortgrenzen {

enum class Zeichenart : uint8_t { Leerraum, Wort, Zeichen, Zeilenumbruch };
Zeichenart ArtVon(char32_t c);

int32_t NaechsteGrenze(std::u16string_view text, int32_t ort);
int32_t VorigeGrenze(std::u16string_view text, int32_t ort, int64_t& schritte);
/// The next start of a word, or of a run of signs; never beyond a line break.
int32_t NaechstesWort(std::u16string_view text, int32_t ort, int64_t& schritte);
int32_t VorigesWort(std::u16string_view text, int32_t ort, int64_t& schritte);
/// The word at a place, or before it at the end of a line; spaces and signs are words of their own.
Textbereich WortBei(std::u16string_view text, int32_t ort, int64_t& schritte);

/// So far around their answer do these functions read.
constexpr int32_t Reichweite = 1030;

} // namespace Wortgrenzen
} // namespace Tervan::UI::Controls
