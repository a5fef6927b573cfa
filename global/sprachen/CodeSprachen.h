#pragma once

#include "global/sprachen/CodeSprache.h"

#include <string>
#include <vector>

namespace Tervan::Global::Sprachen {

/// Finds the built-in languages; null for what none of them reads.
class CodeSprachen {
public:
    static Ref<ICodeSprache> NachDateiname(std::u16string_view pfad);
    /// By full names such as "csharp" or "TypeScript".
    static Ref<ICodeSprache> NachName(std::u16string_view name);

    /// Those that NachName knows.
    static std::vector<std::u16string_view> Namen();

    /// What follows the last dot of a path, in lower case; empty when that belongs to a folder.
    static std::u16string Endung(std::u16string_view pfad);
};

} // namespace Tervan::Global::Sprachen
