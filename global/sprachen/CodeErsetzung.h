#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Global::Sprachen {

/// Puts `Text` in place of the range from `Von` up to `Bis`.
struct CodeErsetzung {
    int32_t Von;
    int32_t Bis;
    std::u16string Text;
    bool operator==(const CodeErsetzung&) const = default;
};

/// Joins replacements of one text, all in its old offsets, into one that does the same. At the same place the
/// order given counts. It covers whole surrogate pairs, also where only one half of them changes. Nothing
/// when they overlap, lie outside the text or leave half a pair alone, or when the new text would be longer
/// than `hoechstens`.
std::optional<CodeErsetzung> Fasse(std::u16string_view text, std::vector<CodeErsetzung> ersetzungen,
                                   int64_t hoechstens);

/// Where an offset of the old text lies in the new one; within a replaced range it keeps its
/// distance to the start as far as the new text reaches.
int32_t Verschiebe(int32_t ort, const std::vector<CodeErsetzung>& ersetzungen);

/// What makes `neu` of `alt`, line by line. Lines that stand in both of them once tie the two together.
std::vector<CodeErsetzung> Unterschied(std::u16string_view alt, std::u16string_view neu);

} // namespace Tervan::Global::Sprachen
