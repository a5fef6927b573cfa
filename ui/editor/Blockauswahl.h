#pragma once

#include "ui/core/eingabe/Tasten.h"
#include "ui/editor/CodeBlock.h"
#include "ui/media/Rect.h"

namespace Tervan::UI::Eingabe {
class KeyEventArgs;
}

namespace Tervan::UI::Controls {

class CodeEditor;

/// The column selection: a rectangle of text that is edited line by line.
class Blockauswahl {
public:
    explicit Blockauswahl(CodeEditor& editor) : editor_(editor) {}

    const std::optional<CodeBlock>& Block() const { return block_; }
    explicit operator bool() const { return block_.has_value(); }
    void Setze(std::optional<CodeBlock> block);
    /// It goes, unless it is being edited.
    void HebeAuf() {
        if (!haelt_)
            Vergiss();
    }
    void Vergiss() { block_ = std::nullopt; }
    /// The pointer draws it.
    void Ziehe(Media::Point ort, bool beginnt);

    std::u16string Text() const;
    bool Tippe(std::u16string_view text);
    /// Each line of the block gets its own of the text, or all of them the only one.
    bool Ersetze(std::u16string_view text);
    bool FuegeEin();
    bool Kopiere();
    bool Taste(const Eingabe::KeyEventArgs& e);

private:
    template <typename F>
    bool Bearbeite(F&& aktion);
    bool Bewege(Eingabe::Key taste);

    CodeEditor& editor_; // owns this
    std::optional<CodeBlock> block_;
    bool haelt_ = false; // what changes now keeps it
};

} // namespace Tervan::UI::Controls
