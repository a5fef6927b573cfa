/*
 * Draws the rows of a terminal view and the cursor above them. A row keeps the state it was last
 * shown with and asks for a new drawing only if that differs; the cursor chooses between its own
 * shape and the text of an input method. Both find their view by going up the tree and draw
 * nothing without one. They use the view's drawing helper, and take the buffer's lock where they
 * read lines or modes.
 */
#include "ui/controls/terminal/TerminalBilder.h"

#include "ui/controls/terminal/TerminalView.h"
#include "ui/media/Pen.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using Media::DrawingContext;

namespace {

Ref<Media::Brush> Pinsel(Media::Color farbe) { return Neu<Media::SolidColorBrush>(farbe); }

} // namespace

void TerminalZeilenBild::Zeige(Stand stand) {
    const auto& zellen = stand.Zeile->Zellen;
    blinkt_ = std::ranges::any_of(zellen, [](auto& z) { return Hat(z.Merkmale, TerminalMerkmal::Blinkend); });
    // A row without blinking cells ignores the phase; otherwise it would be drawn again at each
    // change of it.
    stand.BlinktAus = stand.BlinktAus && blinkt_;
    if (stand == stand_)
        return;
    stand_ = std::move(stand);
    InvalidateVisual();
}

void TerminalZeilenBild::OnRender(DrawingContext& ziel) {
    auto* ansicht = Naechstes<TerminalView>();
    if (!ansicht || !stand_.Zeile)
        return;
    // The line is shared with the buffer and is read as it is now, so it must not change while it
    // is drawn.
    TerminalPuffer::Zugriff zugriff(ansicht->Puffer());
    ansicht->zeichner_.ZeichneZeile(ziel, *stand_.Zeile, stand_.Auswahl);
}

void TerminalCursorBild::OnRender(DrawingContext& ziel) {
    auto* ansicht = Naechstes<TerminalView>();
    if (!ansicht)
        return;
    // Unfinished input goes first: it is shown even while the cursor is hidden or blinked away.
    if (!Vorlaeufig.empty())
        ZeichneVorlaeufig(ziel, *ansicht);
    else if (Sichtbar && !Ausgeblendet)
        ZeichneCursor(ziel, *ansicht);
}

void TerminalCursorBild::ZeichneCursor(DrawingContext& ziel, TerminalView& ansicht) const {
    auto& zeichner = ansicht.zeichner_;
    auto& puffer = ansicht.Puffer();
    const auto farbe = Pinsel(zeichner.Farbschema->Cursor);
    const double breite = Lage().Width, hoehe = Lage().Height;
    TerminalPuffer::Zugriff zugriff(puffer);
    switch (puffer.Modi().Form) {
    case TerminalCursorForm::Unterstrich:
        return ziel.DrawRectangle(farbe, nullptr, {0, hoehe - 2, breite, 2});
    case TerminalCursorForm::Balken:
        return ziel.DrawRectangle(farbe, nullptr, {0, 0, 2, hoehe});
    case TerminalCursorForm::Block:
        // A stroke lies half on each side of its edge. Moved in by 0.5, a pen of 1 stays inside
        // the cell: in one 10 wide it covers 0 to 10.
        if (!ansicht.IsFocused())
            return ziel.DrawRectangle(nullptr, Neu<Media::Pen>(farbe, 1), {0.5, 0.5, breite - 1, hoehe - 1});
        ziel.DrawRectangle(farbe, nullptr, {0, 0, breite, hoehe});
        const TerminalZeile& zeile = *puffer.Bildschirmzeile(puffer.CursorZeile());
        // The full block has covered the character, so it is drawn again in the background colour,
        // from the first cell of its span.
        zeichner.ZeichneZelle(ziel, zeile, TerminalSpanne::Zeichen(zeile, puffer.CursorSpalte()).Von,
                              zeichner.Hintergrund());
    }
}

void TerminalCursorBild::ZeichneVorlaeufig(DrawingContext& ziel, TerminalView& ansicht) const {
    auto& zeichner = ansicht.zeichner_;
    const double breite = Lage().Width, hoehe = Lage().Height;
    // Hides the cells underneath first, or their characters would show through the new text.
    ziel.DrawRectangle(Pinsel(zeichner.Hintergrund()), nullptr, {0, 0, breite, hoehe});
    zeichner.ZeichneText(ziel, Vorlaeufig, zeichner.Vordergrund());
    // The line sits just below the baseline, but never under the lower edge: with a height of 16
    // and a baseline of 15 it starts at 15, not 16.
    ziel.DrawRectangle(Pinsel(zeichner.Vordergrund()), nullptr,
                       {0, std::min(zeichner.Schrift.Grundlinie + 1, hoehe - 1), breite, 1});
}

} // namespace Tervan::UI::Controls
