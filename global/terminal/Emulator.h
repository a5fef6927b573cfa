#pragma once

#include "basis/aufgaben/Sperre.h"
#include "basis/objekte/Ereignis.h"
#include "global/terminal/Bildschirm.h"
#include "global/terminal/Folgenleser.h"
#include "global/terminal/Utf8Strom.h"

namespace Tervan::Global::Terminal {

/// A terminal without a window: turns what a program writes into the state of a screen, as DEC VT and
/// ECMA-48 describe it.
///
/// Any thread may write, resize and clear. Whoever reads holds the lock meanwhile. Events are raised on the
/// writing thread under the lock: their handlers must not wait for another thread that needs it.
class Emulator final : public Bildschirm, private Folgenleser::Empfaenger {
public:
    Emulator(int spalten, int zeilen, int maxRueckblick) : Bildschirm(spalten, zeilen, maxRueckblick) {}

    /// Bytes as they come, cut anywhere. Whatever they are, they do no harm.
    void Schreibe(std::string_view bytes);
    void Schreibe(std::u16string_view text);
    void SetzeGroesse(int spalten, int zeilen);
    void LoescheRueckblick();
    /// After the program's end, which may have come in the middle of everything: all text can be read, and
    /// the mouse belongs to the user.
    void RaeumeAuf();

    Tervan::Sperre& Sperre() const { return sperre_; }
    /// Grows with every call that may have changed something.
    int64_t Stand() const { return stand_; }
    const std::u16string& Titel() const { return titel_; }
    const std::u16string& Ordner() const { return ordner_; }
    /// The hyperlinks that cells refer to, by their number less one.
    const std::vector<std::u16string>& Verweise() const { return verweise_; }

    Ereignis<std::string_view> Antwort; ///< bytes for the program's input
    Ereignis<> Klingel;
    Ereignis<std::u16string_view> TitelGeaendert;
    Ereignis<std::u16string_view> OrdnerGeaendert;
    Ereignis<std::u16string_view> Zwischenablage;
    Ereignis<int, int> GroesseVerlangt; ///< columns and rows that the program would like

    // What programs may do

    bool ErlaubeRueckblickLoeschen = true;
    bool ErlaubeMaus = true;
    bool ErlaubeAlternativbildschirm = true;
    bool ErlaubeAnwendungscursor = true;
    bool ErlaubeAnwendungstastatur = true;
    bool ErlaubeFensterbefehle = true;

    // How it behaves

    std::string Rueckmeldetext; ///< the answer to ENQ
    /// It is shown dark on light; programs ask, to choose their colours.
    std::atomic<bool> Hell = false;
    CursorForm StandardCursorForm = CursorForm::Block;
    bool ZeilenvorschubMitWagenruecklauf = false;
    bool WagenruecklaufMitZeilenvorschub = false;

private:
    void Verarbeite(char32_t c);

    void BeiSteuerzeichen(char32_t c) override;
    void BeiEscape(const Steuerfolge& folge, char32_t ende) override;
    void BeiCsi(const Steuerfolge& folge, char32_t ende) override;
    void BeiOsc(std::u16string_view text) override;
    void BeiDcs(std::u16string_view text) override;

    void BeiEscapeMitZwischen(char32_t zwischen, char32_t ende);
    void BeiCsiMitZwischen(const Steuerfolge& folge, char32_t ende);
    void BeiCsiMitMarke(const Steuerfolge& folge, char32_t ende);
    void BeiFensterbefehl(const Steuerfolge& folge);
    void Leere(int teil, bool schonend);

    void SetzeGanzZurueck();
    void SetzeWeichZurueck();
    void SetzeCursorForm(int art);
    void SetzeModus(int modus, bool an);
    void SetzePrivatenModus(int modus, bool an);
    void SetzeMaus(Mausmodus modus, bool an);
    void VerlangeGroesse(int spalten, int zeilen);
    bool* Schalter(int modus);
    int AuskunftModus(int modus, bool privat);

    void OeffneVerweis(std::u16string_view adresse);
    void SetzeOrdner(std::u16string_view adresse);

    mutable Tervan::Sperre sperre_;
    Utf8Strom utf8_;
    Folgenleser leser_{*this};
    int64_t stand_ = 0;
    std::u16string titel_;
    std::u16string ordner_;
    std::vector<std::u16string> verweise_;
};

} // namespace Tervan::Global::Terminal
