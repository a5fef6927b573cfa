#pragma once

#include "ui/media/schrift/Schrift.h"

#include <deque>
#include <functional>

namespace Tervan::UI::Media {

/// The faces that help out, one after the other, where another lacks a character. May be used on any thread.
class Ersatzkette {
public:
    /// Looks for a face beyond the chain. Asked a few times for each script, so it may take its time.
    using Suche = std::function<Ref<Schrift>(char32_t zeichen)>;
    explicit Ersatzkette(std::vector<Ref<Schrift>> glieder, Suche suche = {})
        : glieder_(std::move(glieder)), suche_(std::move(suche)) {}

    /// The face for a character of text in `gewaehlt`. That stays where nobody has the character.
    const Ref<Schrift>& Fuer(char32_t zeichen, const Ref<Schrift>& gewaehlt) const;

    /// Whether readers expect a picture in colours, of characters that have it by themselves.
    static bool IstEmojiDarstellung(char32_t zeichen);
    static constexpr char32_t ErstesEmoji = 0x231A;

private:
    struct Fund {
        char32_t Zeichen;
        Ref<Media::Schrift> Schrift; // null where no face has the character
    };
    const Ref<Schrift>& Aushilfe(char32_t zeichen, const Ref<Schrift>& gewaehlt) const;

    const std::vector<Ref<Schrift>> glieder_;
    const Suche suche_;
    mutable std::mutex sperre_;
    mutable std::map<uint32_t, std::deque<Fund>> funde_; // by groups of characters
};

} // namespace Tervan::UI::Media
