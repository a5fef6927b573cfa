/*
 * Keeps the lines, cursor and modes that a terminal view shows. They either follow an emulator
 * through GleicheAn, which takes over size, lines and cursor in that order, or are set directly by
 * the methods further down. Changes are marked on the way, and each changed line gets the current
 * stand_ so that a view can tell it from the one it drew. Ende gives the lock back and reports the
 * marked changes once, after the outermost access.
 */
#include "ui/controls/terminal/TerminalPuffer.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/core/Anwendung.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using Global::Terminal::Emulator;
using Global::Terminal::Zeilenspeicher;

namespace {

constexpr int Rueckblickgrenze = 1'000'000;

} // namespace

TerminalPuffer::TerminalPuffer(int spalten, int zeilen, int maxRueckblick)
    : speicher_(std::clamp(spalten, 1, Zeilenspeicher::MaxSpalten),
                std::clamp(zeilen, 1, Zeilenspeicher::MaxZeilen),
                std::clamp(maxRueckblick, 0, Rueckblickgrenze)) {}

void TerminalPuffer::Ende() {
    bool melde = false;
    // An inner access leaves the flag for the outer one. It is read and cleared while the lock is
    // still held, since others may set it right after.
    if (sperre_.Tiefe() == 1)
        melde = std::exchange(geaendert_, false);
    sperre_.unlock();
    if (!melde)
        return;
    try {
        // Called without the lock, so a handler may take its time or access the buffer again.
        Geaendert();
    } catch (...) {
        // Where another failure is on its way out, this one can only be reported.
        if (!Anwendung::MeldeAusnahme(std::current_exception()) && std::uncaught_exceptions() == 0)
            throw;
    }
}

const Ref<TerminalZeile>& TerminalPuffer::ZeileGesamt(int i) const {
    const int imRueckblick = RueckblickLaenge();
    if (i < 0)
        throw ArgumentOutOfRangeException(u"index");
    // Index 0 is the oldest line kept. With 100 lines in the scrollback, 100 is the top row of the
    // screen.
    return i < imRueckblick ? speicher_.Rueckblick()[i] : Bildschirmzeile(i - imRueckblick);
}

void TerminalPuffer::SetzeGroesse(int spalten, int zeilen) {
    spalten = std::clamp(spalten, 1, Zeilenspeicher::MaxSpalten);
    zeilen = std::clamp(zeilen, 1, Zeilenspeicher::MaxZeilen);
    if (spalten == Spalten() && zeilen == Zeilen())
        return;
    auto verschiebung = speicher_.SetzeMasse(spalten, zeilen, IstAlternativ() ? 0 : zeile_);
    // The cursor row follows its line to where the resize has put it; the column is only cut to
    // the new width.
    zeile_ = std::clamp(verschiebung.Zeile(zeile_), 0, zeilen - 1);
    spalte_ = std::min(spalte_, spalten - 1);
    Markiere();
}

void TerminalPuffer::GleicheAn(const Emulator& emulator) {
    // Comes first, as the rows are compared one by one afterwards and both sides need the same
    // number of them.
    SetzeGroesse(emulator.Spalten(), emulator.Zeilen());
    GleicheZeilenAn(emulator.Speicher());
    if (spalte_ != emulator.CursorSpalte() || zeile_ != emulator.CursorZeile() || !(modi_ == emulator.Modi()))
        Markiere();
    spalte_ = emulator.CursorSpalte();
    zeile_ = emulator.CursorZeile();
    modi_ = emulator.Modi();
}

void TerminalPuffer::GleicheZeilenAn(const Zeilenspeicher& vorbild) {
    const int64_t hinaus = vorbild.Ende() - speicher_.Ende();
    // Has to be read before SetzeAlternativ makes both sides equal.
    const bool gewechselt = vorbild.IstAlternativ() != IstAlternativ();
    if (gewechselt || hinaus != 0 || vorbild.Verworfen() != Verworfen())
        Markiere();
    speicher_.SetzeAlternativ(vorbild.IstAlternativ());
    if (MaxRueckblick() != std::min(vorbild.MaxRueckblick(), Rueckblickgrenze))
        speicher_.SetzeMaxRueckblick(std::min(vorbild.MaxRueckblick(), Rueckblickgrenze));
    speicher_.GleicheRueckblickAn(vorbild);

    // Lines that have only moved up stay the same lines, and nobody has to draw them again.
    auto& schirm = speicher_.Schirm();
    // With 24 rows and 3 gone up, rows 3 to 23 become 0 to 20, and the old top three end up below
    // to be filled anew. After a full screen or more, no row is left to keep.
    if (!IstAlternativ() && hinaus > 0 && hinaus < Zeilen())
        std::rotate(schirm.begin(), schirm.begin() + hinaus, schirm.end());
    // GleicheAn stands before the "or" because it does the copying; the other way round, a switch
    // of screens would skip it.
    for (int i = 0; i < Zeilen(); i++)
        if (schirm[i]->GleicheAn(*vorbild.Schirm()[i]) || gewechselt) {
            Markiere();
            schirm[i]->Stand = stand_;
        }
}

// Without an emulator ---------------------------------------------------------------------------

void TerminalPuffer::Markiere(TerminalZeile& zeile) {
    Markiere();
    zeile.Stand = stand_;
}

// Always a new object, so a line that is still held elsewhere keeps its content.
Ref<TerminalZeile> TerminalPuffer::LeereZeile() {
    auto zeile = Neu<TerminalZeile>(Spalten());
    zeile->Erneuere(LeerHintergrund);
    Markiere(*zeile);
    return zeile;
}

void TerminalPuffer::SetzeCursor(int spalte, int zeile) {
    spalte_ = std::clamp(spalte, 0, Spalten() - 1);
    zeile_ = std::clamp(zeile, 0, Zeilen() - 1);
    Markiere();
}

void TerminalPuffer::SetzeMaxRueckblick(int anzahl) {
    speicher_.SetzeMaxRueckblick(std::clamp(anzahl, 0, Rueckblickgrenze));
    Markiere();
}

void TerminalPuffer::HaengeAnRueckblick(Ref<TerminalZeile> zeile) {
    // Must happen before the move, which gives the reference away.
    Markiere(*zeile);
    speicher_.HaengeAn(std::move(zeile));
}

void TerminalPuffer::LoescheRueckblick() {
    speicher_.LeereRueckblick();
    Markiere();
}

void TerminalPuffer::WechsleBildschirm(bool alternativ, bool leer) {
    if (alternativ == IstAlternativ())
        return;
    // Has to come before the loop, which then works on the rows of the new screen. All of them are
    // marked, since different lines now stand in the same places.
    speicher_.SetzeAlternativ(alternativ);
    for (auto& zeile : speicher_.Schirm()) {
        // Clearing applies only on the way in; on the way back the rows of the main screen stay as
        // they were.
        if (alternativ && leer)
            zeile = LeereZeile();
        Markiere(*zeile);
    }
}

} // namespace Tervan::UI::Controls
