#pragma once

#include "ui/editor/CodeDokument.h"

#include <functional>

namespace Tervan::UI::Controls {

/// A rectangle of lines and of columns on the screen, from the corner where it began to the one with the
/// caret.
struct CodeBlock {
    static constexpr int32_t HoechsteSpalte = 10'000;

    Textstelle Anker, Caret;

    int32_t ErsteZeile() const { return std::min(Anker.Zeile, Caret.Zeile); }
    int32_t LetzteZeile() const { return std::max(Anker.Zeile, Caret.Zeile); }
    int32_t Links() const { return std::min(Anker.Spalte, Caret.Spalte); }
    int32_t Rechts() const { return std::max(Anker.Spalte, Caret.Spalte); }
    int32_t Zeilen() const { return LetzteZeile() - ErsteZeile() + 1; }
    bool operator==(const CodeBlock&) const = default;
};

/// Edits a block of a text, in one change. Each edit leaves a block without width, or none when there was
/// nothing to do or no room.
class Blocksatz {
public:
    Blocksatz(CodeDokument& dokument, const CodeBlock& block, int32_t tabSize)
        : dokument_(dokument), block_(block), tabSize_(tabSize) {}

    std::u16string Text() const;
    /// Lines that end before the block are filled up with spaces.
    std::optional<CodeBlock> Ersetze(const std::function<std::u16string_view(int32_t zeile)>& textFuer);
    /// What the block covers; without width, the character before or behind it on each line.
    std::optional<CodeBlock> Loesche(bool rueckwaerts);
    /// Up to where the longest of its lines reaches.
    int32_t LaengsteZeile() const;
    /// The offset of a column on a line.
    int32_t Ort(int32_t zeile, int32_t sichtSpalte) const;

private:
    int32_t Sicht(int32_t ort) const;
    std::optional<CodeBlock> Nimm(const std::vector<CodeErsetzung>& ersetzungen, int32_t spalte);

    CodeDokument& dokument_;
    const CodeBlock block_;
    const int32_t tabSize_;
};

} // namespace Tervan::UI::Controls
