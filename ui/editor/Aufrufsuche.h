#pragma once

#include "ui/editor/CodeDokument.h"

namespace Tervan::UI::Controls {

/// The call of a function in whose arguments a place lies.
struct CodeAufruf {
    std::u16string Name;
    int32_t Anfang;    // of the parenthesis
    int32_t Parameter; // the one at the place, from 0

    /// Looks back over at most 50 lines, past texts and comments.
    static std::optional<CodeAufruf> Um(int32_t ort, const CodeDokument& dokument,
                                        Global::Sprachen::CodeHervorhebung& hervorhebung);
};

} // namespace Tervan::UI::Controls
