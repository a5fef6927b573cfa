#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Studio {

/// How the C and C++ in a folder is compiled.
struct Quellordner {
    /// For sources of which no build tells: where the headers are, and which language that is.
    std::vector<std::u16string> Schalter;
    /// The folder of the last build that tells more, where nobody would look for it; mostly empty.
    std::u16string Baudaten;
    /// The sources, unless a build tells of them.
    std::vector<std::u16string> Quellen;
    std::set<std::u16string> Makeordner; ///< what is built by itself
    bool IstGemischt = false;            ///< from C and C++

    static Quellordner Von(std::u16string_view ordner);
    /// Writes down what a build would tell. Without that, language servers know only the files that are open,
    /// and rename nothing in the others.
    void LegeBaudatenAn(std::u16string_view ordner);
};

} // namespace Tervan::Studio
