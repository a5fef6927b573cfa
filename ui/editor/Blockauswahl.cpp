/*
 * Keeps a column selection and turns keys, text, the clipboard and the pointer into changes of it.
 * Edits run through Bearbeite, which hands a Blocksatz made from the current document and block to
 * an action and takes the block that comes back. Setze stores a block and moves the editor's caret
 * along. While either works, haelt_ is set, so that a HebeAuf on the way doesn't drop the block.
 * Editing methods dereference block_ and need one to be there.
 */
#include "ui/editor/Blockauswahl.h"

#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Codeablage.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::KeyEventArgs;
using Eingabe::ModifierKeys;

std::u16string Blockauswahl::Text() const {
    return Blocksatz(editor_.Document(), *block_, editor_.TabSize()).Text();
}

void Blockauswahl::Setze(std::optional<CodeBlock> block) {
    block_ = block;
    if (block) {
        // Only the line for the editor's caret is clamped; block_ keeps the lines it was given.
        const int32_t zeile = std::clamp(block->Caret.Zeile, 0, editor_.Document().Zeilenzahl() - 1);
        const int32_t ort =
            Blocksatz(editor_.Document(), *block, editor_.TabSize()).Ort(zeile, block->Caret.Spalte);
        // Putting back the former value instead of false lets calls nest: an inner one doesn't end
        // the hold of an outer one.
        const bool vorher = std::exchange(haelt_, true);
        Endlich([&] { editor_.Waehle(ort, ort, true); }, [&] { haelt_ = vorher; });
    }
    if (editor_.Ansicht())
        editor_.Ansicht()->Aktualisiere();
}

/// Runs an edit of the block; what it answers becomes the new one.
template <typename F>
bool Blockauswahl::Bearbeite(F&& aktion) {
    std::optional<CodeBlock> neu;
    const bool vorher = std::exchange(haelt_, true);
    Endlich(
        [&] {
            editor_.Bearbeite([&] {
                return (neu = aktion(Blocksatz(editor_.Document(), *block_, editor_.TabSize()))).has_value();
            });
        },
        [&] { haelt_ = vorher; });
    // block_ is replaced only when the action gave a block; otherwise the old one stays and the
    // answer is false.
    if (neu) // unless a handler has taken lines away
        Setze(neu->LetzteZeile() < editor_.Document().Zeilenzahl() ? neu : std::nullopt);
    return neu.has_value();
}

bool Blockauswahl::Tippe(std::u16string_view text) {
    return Bearbeite([&](Blocksatz satz) { return satz.Ersetze([&](int32_t) { return text; }); });
}

bool Blockauswahl::FuegeEin() {
    const auto text = editor_.IsReadOnly() ? std::nullopt : Codeablage::Lies(editor_);
    if (!text)
        return false;
    // For a block of 3 lines, a text of 1 or 3 lines keeps the block, while 2 or 4 lines drop it
    // before the text is inserted.
    const size_t zeilen = Codeablage::Zeilen(*text).size();
    if (zeilen != 1 && zeilen != size_t(block_->Zeilen()))
        Setze({});
    return editor_.ReplaceSelection(*text);
}

bool Blockauswahl::Ersetze(std::u16string_view text) {
    auto zeilen = Codeablage::Zeilen(text);
    if (zeilen.size() == 1)
        return Tippe(zeilen[0]);
    // With a block of 2 lines and the text a, b, c, the second line gets b, a line break and c.
    // With fewer lines than the block has, resize adds empty ones, so the remaining lines get an
    // empty text.
    const auto anzahl = size_t(block_->Zeilen());
    for (size_t i = anzahl; i < zeilen.size(); i++) // the last one takes what is left over
        zeilen[anzahl - 1] += editor_.Document().Zeilenumbruch() + zeilen[i];
    zeilen.resize(anzahl);
    const int32_t erste = block_->ErsteZeile();
    return Bearbeite([&](Blocksatz satz) {
        return satz.Ersetze([&](int32_t z) -> std::u16string_view { return zeilen[size_t(z - erste)]; });
    });
}

bool Blockauswahl::Taste(const KeyEventArgs& e) {
    // This comes before the test for a block, because these keys can begin one.
    if (e.Modifikatoren == (ModifierKeys::Alt | ModifierKeys::Shift) && Bewege(e.Key))
        return true;
    if (!block_)
        return false;
    const bool strg = e.Modifikatoren == ModifierKeys::Control,
               umschalt = e.Modifikatoren == ModifierKeys::Shift;
    const bool allein = e.Modifikatoren == ModifierKeys::None;
    auto loesche = [&](bool rueckwaerts) {
        Bearbeite([&](Blocksatz satz) { return satz.Loesche(rueckwaerts); });
    };
    if (allein && e.Key == Key::Escape)
        Setze({});
    else if (strg && (e.Key == Key::C || e.Key == Key::Insert))
        editor_.Copy();
    else if ((strg && e.Key == Key::X) || (umschalt && e.Key == Key::Delete))
        editor_.Cut();
    else if ((strg && e.Key == Key::V) || (umschalt && e.Key == Key::Insert))
        editor_.Paste();
    else if (allein && (e.Key == Key::Back || e.Key == Key::Delete))
        loesche(e.Key == Key::Back);
    else if (allein && e.Key == Key::Tab)
        Tippe(editor_.Befehle().TabulatorAb(block_->Links()));
    else
        return false;
    return true;
}

/// Nothing is copied where nothing is selected, so that the clipboard keeps what it has.
bool Blockauswahl::Kopiere() {
    return block_->Links() < block_->Rechts() && Codeablage::Schreibe(editor_, editor_.SelectedText());
}

bool Blockauswahl::Bewege(Key taste) {
    // The range relies on the arrow keys having neighbouring values; in the switch, what isn't
    // named and isn't Up counts as Down.
    if (taste != Key::End && taste != Key::Home && (taste < Key::Left || taste > Key::Down))
        return false;
    editor_.UebernimmKomposition();
    const auto [zeile, spalte] = editor_.Document().Position(editor_.Puffer().Caret());
    const Textstelle hier{zeile, editor_.Document().SichtSpalte(zeile, spalte, editor_.TabSize())};
    // Without a block, one of no width begins at the caret. Its columns are those seen, with tabs
    // widened, and from then on only its caret moves while the anchor stays.
    CodeBlock block = block_.value_or(CodeBlock{hier, hier});
    auto& caret = block.Caret;
    switch (taste) {
    case Key::Home:
        caret.Spalte = 0;
        break;
    case Key::End:
        caret.Spalte = Blocksatz(editor_.Document(), block, editor_.TabSize()).LaengsteZeile();
        break;
    case Key::Left:
        caret.Spalte = std::max(caret.Spalte - 1, 0);
        break;
    case Key::Right:
        // The end of the line is no limit here, so a block can reach into the empty space behind
        // the text.
        caret.Spalte = std::min(caret.Spalte + 1, CodeBlock::HoechsteSpalte);
        break;
    default:
        caret.Zeile =
            std::clamp(caret.Zeile + (taste == Key::Up ? -1 : 1), 0, editor_.Document().Zeilenzahl() - 1);
    }
    Setze(block);
    return true;
}

void Blockauswahl::Ziehe(Point ort, bool beginnt) {
    Textstelle stelle = editor_.Ansicht()->SpalteBei(ort);
    stelle.Spalte = std::min(stelle.Spalte, CodeBlock::HoechsteSpalte);
    // A drag whose block has gone in the meantime does nothing until a new one begins.
    if (beginnt || block_)
        Setze(CodeBlock{beginnt ? stelle : block_->Anker, stelle});
}

} // namespace Tervan::UI::Controls
