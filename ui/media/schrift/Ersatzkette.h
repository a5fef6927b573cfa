#pragma once

#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Media {

/// The faces that help out, one after the other, where another lacks a character.
class Ersatzkette {
public:
    explicit Ersatzkette(std::vector<Ref<Schrift>> glieder) : glieder_(std::move(glieder)) {}

    /// The face for a character of text in `gewaehlt`. That stays where nobody has the character.
    const Ref<Schrift>& Fuer(char32_t zeichen, const Ref<Schrift>& gewaehlt) const;

    /// Whether readers expect a picture in colours, of characters that have it by themselves.
    static bool IstEmojiDarstellung(char32_t zeichen);
    static constexpr char32_t ErstesEmoji = 0x231A;

private:
    std::vector<Ref<Schrift>> glieder_;
};

} // namespace Tervan::UI::Media
