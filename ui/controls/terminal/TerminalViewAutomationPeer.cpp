/*
 * Answers questions about a terminal's text by translating between three ways of naming a place:
 * an offset in the text, a row counted from the oldest line still in the buffer, and a line number
 * that also counts discarded lines. Methods that read the buffer hold a Zugriff while they call
 * Text(), which refreshes the view's shared text_ before any offset is looked up.
 */
#include "ui/controls/terminal/TerminalViewAutomationPeer.h"

#include "basis/fehler/Ausnahme.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using Automation::PatternInterface;
using Automation::Provider::Textspanne;
using Zugriff = TerminalPuffer::Zugriff;

Objekt* TerminalViewAutomationPeer::GetPattern(PatternInterface muster) {
    if (muster == PatternInterface::Text || muster == PatternInterface::Value)
        return this;
    return UIElementAutomationPeer::GetPattern(muster);
}

const TerminalText& TerminalViewAutomationPeer::Text() const {
    Ansicht().text_.Lies(Ansicht().Puffer());
    return Ansicht().text_;
}

std::u16string TerminalViewAutomationPeer::ValueText() const {
    Zugriff zugriff(Ansicht().Puffer());
    return Text().Text();
}

void TerminalViewAutomationPeer::SetValueText(std::u16string_view) {
    throw InvalidOperationException(u"Der Text eines Terminals lässt sich nicht ersetzen.");
}

int32_t TerminalViewAutomationPeer::TextLength() const {
    Zugriff zugriff(Ansicht().Puffer());
    return static_cast<int32_t>(Text().Text().size());
}

int32_t TerminalViewAutomationPeer::CaretIndex() const {
    auto& puffer = Ansicht().Puffer();
    Zugriff zugriff(puffer);
    // The cursor's row is relative to the screen, so the scrollback is added: with 500 lines of
    // it, screen row 3 is row 503.
    return Text().OrtVon(puffer, {puffer.RueckblickLaenge() + puffer.CursorZeile(), puffer.CursorSpalte()});
}

Textspanne TerminalViewAutomationPeer::Auswahl() const {
    auto& puffer = Ansicht().Puffer();
    auto& auswahl = Ansicht().auswahl_;
    if (!auswahl)
        return {CaretIndex(), CaretIndex()};
    Zugriff zugriff(puffer);
    auto ortVon = [&](int64_t nummer, int spalte) {
        return Text().OrtVon(puffer, {int(std::max<int64_t>(nummer - puffer.Verworfen(), 0)), spalte});
    };
    const int32_t anfang = ortVon(auswahl.Von().Zeile, auswahl.Von().Spalte);
    // Bis names the last selected cell, and the column after it makes the end exclusive. The
    // maximum keeps the length from becoming negative.
    return {anfang, std::max(anfang, ortVon(auswahl.Bis().Zeile, auswahl.Bis().Spalte + 1))};
}

void TerminalViewAutomationPeer::Select(int32_t start, int32_t laenge) {
    auto& puffer = Ansicht().Puffer();
    auto& auswahl = Ansicht().auswahl_;
    if (laenge <= 0)
        return Ansicht().EntferneAuswahl();
    Zugriff zugriff(puffer);
    auto stelle = [&](int32_t ort) {
        auto zelle = Text().ZelleBei(puffer, ort);
        return TerminalStelle{puffer.Verworfen() + zelle.Zeile, zelle.Spalte};
    };
    // Both ends are inclusive here, so start 5 with length 3 selects the characters at 5 to 7.
    auswahl.Waehle(puffer, stelle(start), stelle(start + laenge - 1));
    Ansicht().InvalidateArrange();
}

Media::Rect TerminalViewAutomationPeer::GetCharacterBounds(int32_t index) const {
    auto& puffer = Ansicht().Puffer();
    auto& schrift = Ansicht().zeichner_.Schrift;
    Zugriff zugriff(puffer);
    const auto zelle = Text().ZelleBei(puffer, index);
    // With 500 lines of scrollback and the view scrolled back 10, row 495 is drawn in row 5. Rows
    // out of view get an empty rectangle.
    const int zeile = zelle.Zeile - puffer.RueckblickLaenge() + Ansicht().Versatz();
    if (zeile < 0 || zeile >= puffer.Zeilen())
        return {};
    return {zelle.Spalte * schrift.Breite, zeile * schrift.Hoehe, schrift.Breite, schrift.Hoehe};
}

} // namespace Tervan::UI::Controls
