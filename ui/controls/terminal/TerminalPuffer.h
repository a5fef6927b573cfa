#pragma once

#include "basis/aufgaben/Sperre.h"
#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Typ.h"
#include "global/terminal/Emulator.h"

namespace Tervan::UI::Controls {

using TerminalFarbe = Global::Terminal::Farbe;
using TerminalZelle = Global::Terminal::Zelle;
using TerminalZeile = Global::Terminal::Zeile;
using TerminalMerkmal = Global::Terminal::Merkmal;
using TerminalCursorForm = Global::Terminal::CursorForm;

/// What a terminal view shows: lines that carry the number of their last change, the cursor, and what the
/// program has asked of keyboard and mouse. Threads take turns by the lock.
class TerminalPuffer final : public Objekt {
    TERVAN_KLASSE(TerminalPuffer, Objekt, u"Tervan.UI.Controls")

public:
    TerminalPuffer(int spalten, int zeilen, int maxRueckblick);

    /// Something has changed. Raised without the buffer's lock, on whatever thread made the change, which may
    /// hold other locks: never wait in a handler.
    Ereignis<> Geaendert;

    /// Holds the lock. When the outermost one ends, what has changed meanwhile is reported; what a handler of
    /// that throws comes out there.
    class Zugriff {
    public:
        explicit Zugriff(TerminalPuffer& puffer) : puffer_(puffer) { puffer_.sperre_.lock(); }
        ~Zugriff() noexcept(false) { puffer_.Ende(); }
        Zugriff(const Zugriff&) = delete;

    private:
        TerminalPuffer& puffer_;
    };

    // Everything below needs the lock

    int Spalten() const { return speicher_.Spalten(); }
    int Zeilen() const { return speicher_.Zeilen(); }
    /// Lines above the screen.
    int RueckblickLaenge() const { return speicher_.RueckblickLaenge(); }
    /// How many lines have gone for good: with its index, each line keeps its number.
    int64_t Verworfen() const { return speicher_.Verworfen(); }
    /// The number of the first line of the screen.
    int64_t Bildschirmanfang() const { return speicher_.Ende(); }
    /// A line of the scrollback or, behind that, of the screen.
    const Ref<TerminalZeile>& ZeileGesamt(int i) const;
    const Ref<TerminalZeile>& Bildschirmzeile(int i) const {
        return speicher_.Schirm()[std::clamp(i, 0, Zeilen() - 1)];
    }
    bool IstAlternativ() const { return speicher_.IstAlternativ(); }
    int CursorSpalte() const { return spalte_; }
    int CursorZeile() const { return zeile_; }
    const Global::Terminal::Betriebsarten& Modi() const { return modi_; }
    /// On the alternate screen, the wheel sends arrow keys.
    bool RadAlsPfeiltasten = true;
    /// Grows with every change.
    int64_t Stand() const { return stand_; }

    /// Changes the size as a terminal does, ahead of the program that draws there.
    void SetzeGroesse(int spalten, int zeilen);
    /// Takes over what the emulator shows now. Needs its lock, too.
    void GleicheAn(const Global::Terminal::Emulator& emulator);

    // For who fills the buffer without an emulator. Lines on the screen are changed in place, and marked
    // then.

    /// The background of blank lines.
    TerminalFarbe LeerHintergrund;
    void Markiere(TerminalZeile& zeile);
    Ref<TerminalZeile> LeereZeile();
    void SetzeCursor(int spalte, int zeile);
    template <typename T>
    void Setze(T Global::Terminal::Betriebsarten::*art, std::type_identity_t<T> wert) {
        if (std::exchange(modi_.*art, wert) != wert)
            Markiere();
    }
    int MaxRueckblick() const { return speicher_.MaxRueckblick(); }
    void SetzeMaxRueckblick(int anzahl);
    void HaengeAnRueckblick(Ref<TerminalZeile> zeile);
    void LoescheRueckblick();
    /// With `leer`, the alternate screen begins blank.
    void WechsleBildschirm(bool alternativ, bool leer);

private:
    void Ende();
    void Markiere() {
        stand_++;
        geaendert_ = true;
    }
    void GleicheZeilenAn(const Global::Terminal::Zeilenspeicher& vorbild);

    Sperre sperre_;
    Global::Terminal::Zeilenspeicher speicher_;
    Global::Terminal::Betriebsarten modi_;
    int spalte_ = 0;
    int zeile_ = 0;
    int64_t stand_ = 0;
    bool geaendert_ = false;
};

} // namespace Tervan::UI::Controls
