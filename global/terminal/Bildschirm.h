#pragma once

#include "global/terminal/Zeilenspeicher.h"

#include <string_view>

namespace Tervan::Global::Terminal {

enum class CursorForm : uint8_t { Block, Unterstrich, Balken };
enum class Mausmodus : uint8_t { Aus, X10, Normal, MitTaste, Jede };

/// What programs switch on and off.
struct Betriebsarten {
    bool CursorSichtbar = true;
    bool CursorBlinkt = true;
    CursorForm Form = CursorForm::Block;
    bool Umbruch = true;    ///< text beyond the last column goes on in the next line
    bool Ursprung = false;  ///< rows count from the top margin
    bool Einfuegen = false; ///< printing pushes the rest of the line to the right
    bool NeueZeile = false; ///< a line feed returns the carriage, too
    bool Umgekehrt = false; ///< reverse video for the whole screen
    bool Anwendungscursor = false;
    bool Anwendungstastatur = false;
    bool KlammerEinfuegen = false; ///< bracketed paste
    bool FokusMelden = false;
    bool MausSgr = false;
    Mausmodus Maus = Mausmodus::Aus;

    friend bool operator==(const Betriebsarten&, const Betriebsarten&) = default;
};

/// The main and the alternate screen of a terminal with their scrollback, and all operations on them. The
/// emulator calls these; others read, while they hold its lock.
class Bildschirm {
public:
    int Spalten() const { return speicher_.Spalten(); }
    int Zeilen() const { return speicher_.Zeilen(); }
    const Zeilenspeicher& Speicher() const { return speicher_; }
    int CursorSpalte() const { return spalte_; }
    int CursorZeile() const { return zeile_; }
    const Betriebsarten& Modi() const { return modi_; }
    bool BreiteMehrdeutig = false; ///< ambiguous characters count as wide

protected:
    Bildschirm(int spalten, int zeilen, int maxRueckblick);

    // Printing

    void Drucke(char32_t c);
    /// Printable ASCII, all at once.
    void Drucke(std::string_view ascii);
    void Wiederhole(int anzahl);

    // The cursor

    void SetzeCursor(int spalte, int zeile);
    /// Within the line.
    void GeheZuSpalte(int spalte);
    void GeheHoch(int anzahl);
    void GeheRunter(int anzahl);
    void GeheZuZeile(int zeile);
    void Zeilenvorschub();
    void ZeilenvorschubRueckwaerts();
    void Tabulator(int anzahl);
    void TabulatorZurueck(int anzahl);
    void MerkeCursor() { Merkposten() = {spalte_, zeile_, stift_, saetze_, modi_.Ursprung, umbruchOffen_}; }
    void HoleCursor();
    void VergissHauptcursor() { gemerkt_[false] = {}; }

    // Changing what is there

    void RolleHoch(int anzahl);
    void RolleRunter(int anzahl);
    void FuegeZeilenEin(int anzahl);
    void LoescheZeilen(int anzahl);
    void FuegeZellenEin(int anzahl);
    void LoescheZellen(int anzahl);
    void LeereZellen(int anzahl);
    enum Teil { BisEnde, AbAnfang, Alles };
    void LeereInZeile(int teil, bool schonend);
    void LeereBildschirm(int teil, bool schonend);
    void FuelleMitE();
    void LeereRueckblick() { speicher_.LeereRueckblick(); }

    // The whole

    void SetzeRaender(int oben, int unten);
    void WechsleBildschirm(bool alternativ, bool leeren);
    /// Leaves the alternate screen; what it showed stands below the text of the main one then.
    void HoleInsHauptbild();
    void SetzeZurueck();
    /// All that programs can set, but nothing that stands there.
    void VergissEinstellungen();
    void SetzeMasse(int spalten, int zeilen);

    Zeile& Cursorzeile() { return *speicher_.Schirm()[zeile_]; }

    /// Which characters the bytes from 0x21 to 0x7E stand for.
    struct Zeichensaetze {
        std::array<char32_t, 4> G{'B', 'B', 'B', 'B'};
        int Gl = 0;
        char32_t Gewaehlt() const { return G[Gl]; }
    };

    Betriebsarten modi_;
    Zelle stift_; ///< attributes, colours and link of what is printed next
    Zeichensaetze saetze_;
    int einzelsatz_ = 0; ///< 2 or 3: the set for the next character only
    std::vector<bool> tabulatoren_;
    int oben_ = 0; ///< margins: the first and the last row that scroll
    int unten_ = 0;
    bool umbruchOffen_ = false; ///< the last column is written; the next character wraps first

private:
    struct Cursorstand {
        int Spalte = 0;
        int Zeile = 0;
        Zelle Stift;
        Zeichensaetze Saetze;
        bool Ursprung = false;
        bool UmbruchOffen = false;
    };

    Cursorstand& Merkposten() { return gemerkt_[speicher_.IstAlternativ()]; }
    char32_t Uebersetze(char32_t c);
    void Setze(char32_t c, int breite, int anzahl);
    Zelle* Raeume(int breite);
    void Haenge(char32_t c);
    void BrichUm();
    void TrenneBreite(Zeile& zeile, int von, int bis);
    void RueckeVor(int breite);
    /// Whether the line that scrolls out of the margins goes to the scrollback.
    bool BehaeltZeilen() const { return oben_ == 0 && !speicher_.IstAlternativ(); }
    void RolleHoch(int oben, int anzahl, bool behalten);
    void RolleRunter(int oben, int anzahl);
    void SetzeTabulatoren(int ab);
    int LetzteBeschriebene() const;

    Zeilenspeicher speicher_;
    int spalte_ = 0;
    int zeile_ = 0;
    int hauptzeile_ = 0; ///< where the cursor stood when the main screen was left
    char32_t letztes_ = ' ';
    std::array<Cursorstand, 2> gemerkt_;
};

} // namespace Tervan::Global::Terminal
