#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Studio {

/// How the C and C++ in a folder is compiled. What it says itself counts as it stands only when the user
/// trusts it: with their settings, language servers write files and start programs.
struct Quellordner {
    /// For sources of which no build tells: where the headers are, and which language that is.
    std::vector<std::u16string> Schalter;
    /// The folder of the last build that tells more, where nobody would look for it; mostly empty. Without
    /// trust, and where there are `Quellen`, one of the studio's own.
    std::u16string Baudaten;
    /// The sources of which no build tells.
    std::vector<std::u16string> Quellen;
    std::set<std::u16string> Makeordner; ///< what is built by itself
    bool IstGemischt = false;            ///< from C and C++

    bool IstVertraut = false;
    std::vector<std::u16string> Bauordner; ///< where files of builds may come to lie

    // Where the studio's own are read in their place:
    std::vector<std::u16string> Bauten;     ///< the files in which builds tell of it, the newest last
    std::vector<std::u16string> Ungelesene; ///< files that say too much of it, or can't be read

    std::u16string Einstellungen; ///< a file that doesn't count, for there is no trust; mostly empty

    static Quellordner Von(std::u16string_view ordner, bool vertraut);
    /// Writes down what a build would tell. Without that, language servers know only the files that are open,
    /// and rename nothing in the others.
    void LegeBaudatenAn(std::u16string_view ordner);
    /// Whether a file of this name changes the answer.
    static bool IstBaudatei(std::u16string_view name);
};

} // namespace Tervan::Studio
