#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Studio {

/// What the command of a C or C++ compiler tells of the text that it sees. Only that is safe for language
/// servers: with other switches they write files and load programs, wherever these say.
struct Uebersetzeraufruf {
    std::u16string Uebersetzer; ///< only its name, which also tells for which system; empty if there is none
    std::vector<std::u16string> Schalter, Warnungen, Quellen;

    using Worte = std::vector<std::u16string>;
    static Uebersetzeraufruf Von(std::span<const std::u16string> worte);
    /// The words of the commands in a line, as a shell would take them; an empty one between two commands.
    /// What is to be replaced by the output of others is left out.
    static Worte Zerlege(std::u16string_view zeile);
    /// Whether a word of such a command names a source.
    static bool IstQuelle(std::u16string_view wort);
};

} // namespace Tervan::Studio
