#pragma once

#include "ui/media/schrift/Schrift.h"

#include <deque>
#include <functional>

namespace Tervan::UI::Media {

/// How a character wants to be shown that can be a letter or a picture in colours: "❤" or "❤️".
enum class Zeichendarstellung : uint8_t { NachZeichen, AlsText, AlsEmoji };

/// The faces that help out, one after the other, where another lacks a character. May be used on any thread.
class Ersatzkette {
public:
    /// Gives a face if it has the character. Asked until it does, so that files are only read for texts that
    /// need them.
    using Quelle = std::function<Ref<Schrift>(char32_t zeichen)>;
    struct Glied {
        Glied(Ref<Media::Schrift> schrift) : Schrift(std::move(schrift)) {}
        Glied(Quelle quelle) : Hole(std::move(quelle)) {}
        Ref<Media::Schrift> Schrift;
        Quelle Hole;
    };
    /// Looks for a face beyond the chain; nothing if it can't tell now. Asked a few times for each script, so
    /// it may take its time.
    using Suche = std::function<std::optional<Ref<Schrift>>(char32_t zeichen)>;
    explicit Ersatzkette(std::vector<Glied> glieder, Suche suche = {});

    /// The face for a character of text in `gewaehlt`. That stays where nobody has the character.
    const Ref<Schrift>& Fuer(char32_t zeichen, const Ref<Schrift>& gewaehlt,
                             Zeichendarstellung darstellung = Zeichendarstellung::NachZeichen) const;
    /// One face for all letters of a word, so that they match and join; null if nobody has them all.
    const Ref<Schrift>* FuerWort(std::u32string_view wort, const Ref<Schrift>& gewaehlt) const;

    static bool KannAlles(const Schrift& schrift, std::u32string_view wort);
    /// Whether readers expect a picture in colours, of characters that have it by themselves.
    static bool IstEmojiDarstellung(char32_t zeichen);
    static constexpr char32_t ErstesEmoji = 0x231A;

private:
    struct Platz {
        Quelle Hole;
        Ref<Media::Schrift> Schrift;
        std::atomic<bool> Da = false;
    };
    struct Fund {
        char32_t Zeichen;
        Ref<Media::Schrift> Schrift; // null where no face has the character
    };
    const Ref<Schrift>* Finde(Platz& platz, char32_t zeichen) const;
    const Ref<Schrift>& Aushilfe(char32_t zeichen, const Ref<Schrift>& gewaehlt) const;

    mutable std::deque<Platz> glieder_;
    const Suche suche_;
    mutable std::recursive_mutex sperre_;
    mutable std::map<uint32_t, std::deque<Fund>> funde_; // by groups of characters
};

} // namespace Tervan::UI::Media
