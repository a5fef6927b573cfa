#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::KeyEventArgs;
using Eingabe::ModifierKeys;

// The column selection: a rectangle of text that is edited line by line.

void CodeEditor::SetzeBlock(std::optional<CodeBlock> block) {
    block_ = block;
    if (block) {
        const int32_t zeile = std::clamp(block->Caret.Zeile, 0, dokument_->Zeilenzahl() - 1);
        const int32_t ort = Blocksatz(*dokument_, *block, TabSize()).Ort(zeile, block->Caret.Spalte);
        const bool vorher = std::exchange(setztBlock_, true);
        Endlich([&] { Waehle(ort, ort, true); }, [&] { setztBlock_ = vorher; });
    }
    if (ansicht_)
        ansicht_->Aktualisiere();
}

/// Runs an edit of the block; what it answers becomes the new one.
template <typename F>
bool CodeEditor::BearbeiteBlock(F&& aktion) {
    std::optional<CodeBlock> neu;
    const bool vorher = std::exchange(setztBlock_, true);
    Endlich(
        [&] {
            Bearbeite([&] { return (neu = aktion(Blocksatz(*dokument_, *block_, TabSize()))).has_value(); });
        },
        [&] { setztBlock_ = vorher; });
    if (neu) // unless a handler has taken lines away
        SetzeBlock(neu->LetzteZeile() < dokument_->Zeilenzahl() ? neu : std::nullopt);
    return neu.has_value();
}

bool CodeEditor::TippeInBlock(std::u16string_view text) {
    return BearbeiteBlock([&](Blocksatz satz) { return satz.Ersetze([&](int32_t) { return text; }); });
}

bool CodeEditor::FuegeInBlockEin() {
    const auto text = IsReadOnly() ? std::nullopt : LiesAblage();
    if (!text)
        return false;
    const auto zeilen = Zeilen(*text);
    if (zeilen.size() == 1)
        return TippeInBlock(zeilen[0]);
    if (zeilen.size() != size_t(block_->Zeilen())) {
        SetzeBlock({});
        return ReplaceSelection(*text);
    }
    const int32_t erste = block_->ErsteZeile();
    return BearbeiteBlock([&](Blocksatz satz) {
        return satz.Ersetze([&](int32_t z) -> std::u16string_view { return zeilen[size_t(z - erste)]; });
    });
}

bool CodeEditor::Blocktaste(const KeyEventArgs& e) {
    if (e.Modifikatoren == (ModifierKeys::Alt | ModifierKeys::Shift) && BewegeBlock(e.Key))
        return true;
    if (!block_)
        return false;
    const bool strg = e.Modifikatoren == ModifierKeys::Control,
               umschalt = e.Modifikatoren == ModifierKeys::Shift;
    const bool allein = e.Modifikatoren == ModifierKeys::None;
    auto loesche = [&](bool rueckwaerts) {
        BearbeiteBlock([&](Blocksatz satz) { return satz.Loesche(rueckwaerts); });
    };
    if (allein && e.Key == Key::Escape)
        SetzeBlock({});
    else if (strg && (e.Key == Key::C || e.Key == Key::Insert))
        Copy();
    else if ((strg && e.Key == Key::X) || (umschalt && e.Key == Key::Delete))
        Cut();
    else if ((strg && e.Key == Key::V) || (umschalt && e.Key == Key::Insert))
        Paste();
    else if (allein && (e.Key == Key::Back || e.Key == Key::Delete))
        loesche(e.Key == Key::Back);
    else if (allein && e.Key == Key::Tab)
        TippeInBlock(InsertSpaces() ? std::u16string(size_t(TabSize() - block_->Links() % TabSize()), u' ')
                                    : u"\t");
    else
        return false;
    return true;
}

/// Nothing is copied where nothing is selected, so that the clipboard keeps what it has.
bool CodeEditor::KopiereBlock() {
    return block_->Links() < block_->Rechts() && SchreibeAblage(SelectedText());
}

bool CodeEditor::BewegeBlock(Key taste) {
    if (taste != Key::End && taste != Key::Home && (taste < Key::Left || taste > Key::Down))
        return false;
    const auto [zeile, spalte] = dokument_->Position(Puffer().Caret());
    const Textstelle hier{zeile, dokument_->SichtSpalte(zeile, spalte, TabSize())};
    CodeBlock block = block_.value_or(CodeBlock{hier, hier});
    auto& caret = block.Caret;
    switch (taste) {
    case Key::Home:
        caret.Spalte = 0;
        break;
    case Key::End:
        caret.Spalte = Blocksatz(*dokument_, block, TabSize()).LaengsteZeile();
        break;
    case Key::Left:
        caret.Spalte = std::max(caret.Spalte - 1, 0);
        break;
    case Key::Right:
        caret.Spalte = std::min(caret.Spalte + 1, CodeBlock::HoechsteSpalte);
        break;
    default:
        caret.Zeile = std::clamp(caret.Zeile + (taste == Key::Up ? -1 : 1), 0, dokument_->Zeilenzahl() - 1);
    }
    SetzeBlock(block);
    return true;
}

void CodeEditor::ZieheBlock(Point ort, bool beginnt) {
    Textstelle stelle = ansicht_->SpalteBei(ort);
    stelle.Spalte = std::min(stelle.Spalte, CodeBlock::HoechsteSpalte);
    if (beginnt || block_)
        SetzeBlock(CodeBlock{beginnt ? stelle : block_->Anker, stelle});
}

} // namespace Tervan::UI::Controls
