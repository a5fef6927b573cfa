#pragma once

#include "global/text/Zeichendaten.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Tervan::Global::Text {

/// Neighbouring characters of one script.
struct ScriptRun {
    int Start = 0;
    int Length = 0;
    Text::Script Script = Script::Unknown;

    friend bool operator==(const ScriptRun&, const ScriptRun&) = default;
};

/// Cuts text where the script changes. Spaces, digits, punctuation and marks go with the letters
/// before them, at the start with those behind; a closing bracket goes with its opening one.
class ScriptItemizer {
public:
    static std::vector<ScriptRun> Itemize(std::u32string_view codepoints);
    /// The same for characters already looked up. Fills `laeufe` anew.
    static void Itemize(std::u32string_view codepoints, std::span<const Zeichenart> arten,
                        std::vector<ScriptRun>& laeufe);
};

} // namespace Tervan::Global::Text
