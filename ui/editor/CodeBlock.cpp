/*
 * Edits a rectangle of columns whose lines may be shorter than it, or have tabs across its edges.
 * `Ort` and `Sicht` translate between columns on the screen and offsets. An edit gathers at most
 * one replacement for each line, at offsets of the unchanged text, and `Nimm` applies them
 * together and returns the block that is left.
 */
#include "ui/editor/CodeBlock.h"

#include <algorithm>

namespace Tervan::UI::Controls {

int32_t Blocksatz::Ort(int32_t zeile, int32_t sichtSpalte) const {
    const int32_t spalte = dokument_.ZeichenBeiSichtSpalte(zeile, sichtSpalte, tabSize_);
    return dokument_.Puffer().Ausgerichtet(dokument_.Anfang(zeile) + spalte);
}

int32_t Blocksatz::Sicht(int32_t ort) const {
    const auto [zeile, spalte] = dokument_.Position(ort);
    return dokument_.SichtSpalte(zeile, spalte, tabSize_);
}

int32_t Blocksatz::LaengsteZeile() const {
    int32_t laengste = 0;
    for (int32_t z = block_.ErsteZeile(); z <= block_.LetzteZeile(); z++)
        laengste = std::max(laengste, Sicht(dokument_.ZeilenEnde(z)));
    return std::min(laengste, CodeBlock::HoechsteSpalte);
}

std::u16string Blocksatz::Text() const {
    std::u16string text;
    for (int32_t z = block_.ErsteZeile(); z <= block_.LetzteZeile(); z++) {
        // A line that the block doesn't reach still gets its break, so the text has as many lines
        // as the block.
        if (z > block_.ErsteZeile())
            text += dokument_.Zeilenumbruch();
        text += dokument_.Text(Ort(z, block_.Links()), Ort(z, block_.Rechts()));
    }
    return text;
}

/// The block that stands behind the change, at a column.
std::optional<CodeBlock> Blocksatz::Nimm(const std::vector<CodeErsetzung>& ersetzungen, int32_t spalte) {
    if (!dokument_.ErsetzeMehrere(ersetzungen))
        return {};
    // The rows are taken over as they were, so the texts put in must not contain line breaks.
    return CodeBlock{{block_.Anker.Zeile, spalte}, {block_.Caret.Zeile, spalte}};
}

std::optional<CodeBlock>
Blocksatz::Ersetze(const std::function<std::u16string_view(int32_t zeile)>& textFuer) {
    std::vector<CodeErsetzung> ersetzungen;
    int32_t spalte = block_.Links();
    for (int32_t z = block_.ErsteZeile(); z <= block_.LetzteZeile(); z++) {
        const int32_t von = Ort(z, block_.Links()), bis = std::max(von, Ort(z, block_.Rechts()));
        const auto text = textFuer(z);
        // A line that is 3 columns wide gets 5 spaces for a block that starts at 8. Without text
        // nothing is filled up, which would leave blanks at its end.
        const int32_t fehlen = text.empty() ? 0 : std::max(block_.Links() - Sicht(von), 0);
        if (z == block_.Caret.Zeile) {
            // Seen from a tab stop, a text is as wide as behind so many spaces.
            const auto davor = std::u16string(size_t(block_.Links()), u' ') + std::u16string(text);
            spalte = Global::Sprachen::SichtSpalte(davor, int32_t(davor.size()), tabSize_);
        }
        ersetzungen.push_back({von, bis, std::u16string(size_t(fehlen), u' ') + std::u16string(text)});
    }
    return Nimm(ersetzungen, spalte);
}

std::optional<CodeBlock> Blocksatz::Loesche(bool rueckwaerts) {
    if (block_.Links() < block_.Rechts())
        return Ersetze([](int32_t) { return std::u16string_view(); });
    const int32_t hier = block_.Links();
    // Stands when the caret's line has nothing to delete but another line has.
    int32_t spalte = rueckwaerts ? std::max(hier - 1, 0) : hier;
    std::vector<CodeErsetzung> ersetzungen;
    for (int32_t z = block_.ErsteZeile(); z <= block_.LetzteZeile(); z++) {
        int32_t von = Ort(z, hier), bis = von;
        if (Sicht(von) != hier) // the line is shorter, or has a tab there
            continue;
        const auto& puffer = dokument_.Puffer();
        if (rueckwaerts && von > dokument_.Anfang(z))
            von = puffer.VorigeGrenze(von);
        else if (!rueckwaerts && bis < dokument_.ZeilenEnde(z))
            bis = puffer.NaechsteGrenze(bis);
        if (von == bis)
            continue;
        // The caret's line decides, as its character may be wider than one column: deleting a tab
        // from column 0 to 4 takes the block back to 0.
        if (rueckwaerts && z == block_.Caret.Zeile)
            spalte = Sicht(von);
        ersetzungen.push_back({von, bis, u""});
    }
    return ersetzungen.empty() ? block_ : Nimm(ersetzungen, spalte);
}

} // namespace Tervan::UI::Controls
