/*
 * Turns the bytes of a program into calls on the screen. Schreibe sends runs of printable ASCII
 * straight to Drucke and decodes the rest; Verarbeite prints the decoded characters or hands them
 * to leser_, which calls the Bei… methods back once it has recognised something. These move the
 * cursor, edit lines, change stift_ and modi_, or raise events such as Antwort. The public methods
 * take sperre_ and raise stand_ when done, so the private ones count on the lock being held
 * already.
 */
#include "global/terminal/Emulator.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/text/Base64.h"
#include "basis/text/Text.h"
#include "global/terminal/Darstellung.h"

#include <algorithm>
#include <cstring>

namespace Tervan::Global::Terminal {
namespace {

constexpr size_t MaxTitel = 256;
constexpr size_t MaxVerweis = 2048;
// Cells name a link by a uint16_t in which 0 means none, so 65'535 is the highest number there is.
constexpr size_t MaxVerweise = 65'535;
constexpr int MaxWiederholungen = 65'535;

/// Whether none of the eight bytes is below 0x20 or above 0x7E. May say no to some that are in order.
bool SindAlleDruckbar(const char* acht) {
    constexpr uint64_t Je = 0x0101'0101'0101'0101;
    uint64_t wort;
    std::memcpy(&wort, acht, sizeof wort);
    // The top bit of a byte gives it away: 0x1F - 0x20 is 0xFF, 0x7F + 1 is 0x80, and from 0x80 on
    // it is set anyway. Borrows and carries start only at a byte that is out of range itself, so
    // they cannot hide the lowest one.
    return ((wort | (wort - 0x20 * Je) | (wort + Je)) & 0x80 * Je) == 0;
}

size_t DruckbarerAnfang(std::string_view bytes) {
    size_t n = 0;
    while (n + 8 <= bytes.size() && SindAlleDruckbar(&bytes[n]))
        n += 8;
    // Adds what is left before the first other byte: with eleven good ones before an ESC, the loop
    // above takes eight, this one three. Where char is signed, bytes from 0x80 on are negative and
    // fail the first test, elsewhere the second.
    while (n < bytes.size() && bytes[n] >= 0x20 && bytes[n] < 0x7F)
        n++;
    return n;
}

std::string Zahl(int wert) { return std::to_string(wert); }

// Filters before it shortens, so control characters do not count towards hoechstens: "a\tb"
// becomes "ab".
std::u16string Bereinigt(std::u16string_view text, size_t hoechstens) {
    std::u16string aus;
    for (char16_t c : text)
        if (c >= 0xA0 || (c >= 0x20 && c < 0x7F))
            aus += c;
    return std::u16string(Kuerze(aus, hoechstens));
}

/// What stands before and behind the first semicolon.
std::pair<std::u16string_view, std::u16string_view> TeileAmStrichpunkt(std::u16string_view text) {
    size_t ort = text.find(u';');
    if (ort == text.npos)
        return {text, {}};
    return {text.substr(0, ort), text.substr(ort + 1)};
}

} // namespace

// Input -----------------------------------------------------------------------

void Emulator::Schreibe(std::string_view bytes) {
    std::lock_guard halter(sperre_);
    while (!bytes.empty()) {
        // A character begun in an earlier byte must see the next one, even a plain letter: E2 82
        // followed by z has to give U+FFFD before the z. And inside a sequence, letters are not
        // text.
        if (leser_.IstImText() && !utf8_.IstAngefangen())
            if (size_t laenge = DruckbarerAnfang(bytes)) {
                Drucke(bytes.substr(0, laenge));
                bytes.remove_prefix(laenge);
                continue;
            }
        utf8_.Nimm(bytes.front(), [this](char32_t c) { Verarbeite(c); });
        bytes.remove_prefix(1);
    }
    stand_++;
}

void Emulator::Schreibe(std::u16string_view text) { Schreibe(NachUtf8(text)); }

void Emulator::Verarbeite(char32_t c) {
    // C1 controls go to leser_ like C0: U+009B opens a CSI just as ESC [ does. Inside a sequence
    // everything goes there.
    if (leser_.IstImText() && c >= 0x20 && c != 0x7F && (c < 0x80 || c >= 0xA0))
        Drucke(c);
    else
        leser_.Lies(c);
}

void Emulator::SetzeGroesse(int spalten, int zeilen) {
    std::lock_guard halter(sperre_);
    SetzeMasse(spalten, zeilen);
    stand_++;
}

void Emulator::RaeumeAuf() {
    constexpr char32_t abbruch = 0x18; // of the sequence that the program was writing
    std::lock_guard halter(sperre_);
    utf8_ = {};
    // Cancels an open sequence or string, which would otherwise swallow the text written next.
    leser_.Lies(abbruch);
    // What the program left on the alternate screen joins the main text: 1, 2, 3 there and TUI, x
    // here read 1|2|3|TUI|x afterwards.
    HoleInsHauptbild();
    VergissEinstellungen();
    // Comes after the reset, so that the configured shape holds whatever the reset has put there.
    modi_.Form = StandardCursorForm;
    stand_++;
}

void Emulator::LoescheRueckblick() {
    std::lock_guard halter(sperre_);
    LeereRueckblick();
    stand_++;
}

// Single characters -------------------------------------------------------------

void Emulator::BeiSteuerzeichen(char32_t c) {
    // May be called in the middle of a sequence, which goes on afterwards: ESC [ 1 CR 2 m returns
    // to column 0 and then acts as ESC [ 12 m.
    switch (c) {
    case 0x05: // ENQ
        if (!Rueckmeldetext.empty())
            Antwort(Rueckmeldetext);
        break;
    case '\a':
        Klingel();
        break;
    case '\b':
        GeheZuSpalte(CursorSpalte() - 1);
        break;
    case '\t':
        Tabulator(1);
        break;
    case '\n':
    case '\v':
    case '\f':
        Zeilenvorschub();
        if (modi_.NeueZeile || ZeilenvorschubMitWagenruecklauf)
            GeheZuSpalte(0);
        break;
    case '\r':
        GeheZuSpalte(0);
        if (WagenruecklaufMitZeilenvorschub)
            Zeilenvorschub();
        break;
    case 0x0E: // SO
        saetze_.Gl = 1;
        break;
    case 0x0F: // SI
        saetze_.Gl = 0;
        break;
    }
}

void Emulator::BeiEscape(const Steuerfolge& folge, char32_t ende) {
    // The same final character means something else behind an intermediate one: ESC 8 fetches the
    // cursor, ESC # 8 fills the screen with E.
    if (folge.Zwischen)
        return BeiEscapeMitZwischen(folge.Zwischen, ende);
    switch (ende) {
    case '7':
        return MerkeCursor();
    case '8':
        return HoleCursor();
    case '=':
        modi_.Anwendungstastatur = ErlaubeAnwendungstastatur;
        return;
    case '>':
        modi_.Anwendungstastatur = false;
        return;
    case 'D':
        return Zeilenvorschub();
    case 'E':
        Zeilenvorschub();
        return GeheZuSpalte(0);
    case 'H':
        tabulatoren_[CursorSpalte()] = true;
        return;
    case 'M':
        return ZeilenvorschubRueckwaerts();
    case 'N':
        einzelsatz_ = 2;
        return;
    case 'O':
        einzelsatz_ = 3;
        return;
    case 'n':
        saetze_.Gl = 2;
        return;
    case 'o':
        saetze_.Gl = 3;
        return;
    case 'c':
        return SetzeGanzZurueck();
    }
}

void Emulator::BeiEscapeMitZwischen(char32_t zwischen, char32_t ende) {
    switch (zwischen) {
    case '#':
        // The test for '3' to '6' keeps the index inside the four entries: ESC # 5 takes entry 2,
        // Zeile::Normal.
        if (ende == '8')
            FuelleMitE();
        else if (ende >= '3' && ende <= '6')
            Cursorzeile().Zeilenart = std::array{Zeile::DoppeltHochOben, Zeile::DoppeltHochUnten,
                                                 Zeile::Normal, Zeile::DoppeltBreit}[ende - '3'];
        return;
    case '(':
        saetze_.G[0] = ende;
        return;
    case ')':
    case '-':
        saetze_.G[1] = ende;
        return;
    case '*':
    case '.':
        saetze_.G[2] = ende;
        return;
    case '+':
    case '/':
        saetze_.G[3] = ende;
        return;
    }
}

// CSI ---------------------------------------------------------------------------

void Emulator::BeiCsi(const Steuerfolge& folge, char32_t ende) {
    // Has to be asked first, since CSI ? 7 $ p carries both and BeiCsiMitZwischen looks at the
    // marker itself.
    if (folge.Zwischen)
        return BeiCsiMitZwischen(folge, ende);
    if (folge.Marke)
        return BeiCsiMitMarke(folge, ende);
    const int n = folge.Wert(0, 1);
    const int art = folge.Wert(0, 0);
    switch (ende) {
    case '@':
        return FuegeZellenEin(n);
    case 'F':
        GeheZuSpalte(0);
        [[fallthrough]];
    case 'A':
        return GeheHoch(n);
    case 'E':
        GeheZuSpalte(0);
        [[fallthrough]];
    case 'B':
    case 'e':
        return GeheRunter(n);
    case 'C':
    case 'a':
        return GeheZuSpalte(CursorSpalte() + n);
    case 'D':
        return GeheZuSpalte(CursorSpalte() - n);
    case 'G':
    case '`':
        return GeheZuSpalte(n - 1);
    case 'H':
    case 'f':
        // Programs name the row first and count from 1, SetzeCursor takes the column first and
        // counts from 0: CSI 2;4H becomes SetzeCursor(3, 1).
        return SetzeCursor(folge.Wert(1, 1) - 1, n - 1);
    case 'I':
        return Tabulator(n);
    case 'J':
        return Leere(art, false);
    case 'K':
        return LeereInZeile(art, false);
    case 'L':
        return FuegeZeilenEin(n);
    case 'M':
        return LoescheZeilen(n);
    case 'P':
        return LoescheZellen(n);
    case 'S':
        return RolleHoch(n);
    case 'T':
        // With more parameters the same letter is a mouse command of xterm, not scrolling.
        if (folge.Anzahl <= 1)
            RolleRunter(n);
        return;
    case 'X':
        return LeereZellen(n);
    case 'Z':
        return TabulatorZurueck(n);
    case 'b':
        return Wiederhole(std::min(n, MaxWiederholungen));
    case 'c':
        if (art == 0)
            Antwort("\x1B[?62;1;2;6;22c");
        return;
    case 'd':
        return GeheZuZeile(n - 1);
    case 'g':
        if (art == 0)
            tabulatoren_[CursorSpalte()] = false;
        else if (art == 3)
            tabulatoren_.assign(Spalten(), false);
        return;
    case 'h':
    case 'l':
        for (int i = 0; i < folge.Anzahl; i++)
            SetzeModus(folge.Werte[i], ende == 'h');
        return;
    case 'm':
        return SetzeDarstellung(stift_, folge);
    case 'n':
        // With Ursprung set, the row counts from the upper margin: margins 3 to 9 and CSI 2;4H put
        // the cursor on row index 3, and 3 + 1 - 2 answers 2;4.
        if (art == 5)
            Antwort("\x1B[0n");
        else if (art == 6)
            Antwort("\x1B[" + Zahl(CursorZeile() + 1 - (modi_.Ursprung ? oben_ : 0)) + ";" +
                    Zahl(CursorSpalte() + 1) + "R");
        return;
    case 'r':
        // A missing lower margin means the last row. Impossible pairs change nothing, not even the
        // cursor: 2;1, or 1;200 on four rows.
        if (int unten = folge.Wert(1, Zeilen()); n < unten && unten <= Zeilen()) {
            SetzeRaender(n - 1, unten - 1);
            SetzeCursor(0, 0);
        }
        return;
    case 's':
        return MerkeCursor();
    case 't':
        return BeiFensterbefehl(folge);
    case 'u':
        return HoleCursor();
    }
}

void Emulator::Leere(int teil, bool schonend) {
    constexpr int rueckblick = 3;
    if (teil != rueckblick)
        LeereBildschirm(teil, schonend);
    else if (ErlaubeRueckblickLoeschen)
        LeereRueckblick();
}

void Emulator::BeiCsiMitZwischen(const Steuerfolge& folge, char32_t ende) {
    const int art = folge.Wert(0, 0);
    if (folge.Zwischen == ' ' && ende == 'q')
        SetzeCursorForm(art);
    else if (folge.Zwischen == '!' && ende == 'p')
        SetzeWeichZurueck();
    else if (folge.Zwischen == '"' && ende == 'q')
        SetzeMerkmale(stift_, Merkmal::Geschuetzt, art == 1 ? Merkmal::Geschuetzt : Merkmal::Keine);
    else if (folge.Zwischen == '$' && ende == 'p')
        Antwort((folge.Marke == '?' ? "\x1B[?" : "\x1B[") + Zahl(art) + ";" +
                Zahl(AuskunftModus(art, folge.Marke == '?')) + "$y");
}

void Emulator::BeiCsiMitMarke(const Steuerfolge& folge, char32_t ende) {
    if (folge.Marke != '?') {
        if (ende == 'c' && folge.Marke != '<')
            // A VT220: to newer ones, programs send rectangles and columns that scroll.
            Antwort(folge.Marke == '>' ? "\x1B[>1;380;0c" : "\x1BP!|00000000\x1B\\");
        return;
    }
    const int art = folge.Wert(0, 0);
    switch (ende) {
    case 'h':
    case 'l':
        for (int i = 0; i < folge.Anzahl; i++)
            SetzePrivatenModus(folge.Werte[i], ende == 'h');
        return;
    case 'J':
        return Leere(art, true);
    case 'K':
        return LeereInZeile(art, true);
    case 'n':
        if (art == 6)
            Antwort("\x1B[?" + Zahl(CursorZeile() + 1) + ";" + Zahl(CursorSpalte() + 1) + "R");
        return;
    }
}

void Emulator::BeiFensterbefehl(const Steuerfolge& folge) {
    auto masse = [this] { return Zahl(Zeilen()) + ";" + Zahl(Spalten()) + "t"; };
    switch (folge.Wert(0, 0)) {
    case 8:
        return VerlangeGroesse(folge.Wert(2, Spalten()), folge.Wert(1, Zeilen()));
    case 18:
        return Antwort("\x1B[8;" + masse());
    case 19:
        return Antwort("\x1B[9;" + masse());
    case 21: // the real title could hold what a program wants to see typed
        return Antwort("\x1B]l\x1B\\");
    }
}

// Only asks: the screen keeps its size until somebody calls SetzeGroesse.
void Emulator::VerlangeGroesse(int spalten, int zeilen) {
    if (ErlaubeFensterbefehle)
        GroesseVerlangt(spalten, zeilen);
}

// Modes -------------------------------------------------------------------------

void Emulator::SetzeGanzZurueck() {
    SetzeZurueck();
    modi_.Form = StandardCursorForm;
}

void Emulator::SetzeWeichZurueck() {
    modi_.CursorSichtbar = modi_.Umbruch = true;
    modi_.Ursprung = modi_.Einfuegen = modi_.Anwendungstastatur = modi_.Anwendungscursor = false;
    SetzeRaender(0, Zeilen() - 1);
    stift_ = {.Verweis = stift_.Verweis};
    VergissHauptcursor();
}

void Emulator::SetzeCursorForm(int art) {
    // 1 and 2 give a block, 3 and 4 an underline, all above a bar; the odd ones up to 5 blink, and
    // so does 0 with the configured shape.
    modi_.Form = art == 0   ? StandardCursorForm
                 : art <= 2 ? CursorForm::Block
                 : art <= 4 ? CursorForm::Unterstrich
                            : CursorForm::Balken;
    modi_.CursorBlinkt = art == 0 || art == 1 || art == 3 || art == 5;
}

void Emulator::SetzeModus(int modus, bool an) {
    if (modus == 4)
        modi_.Einfuegen = an;
    else if (modus == 20)
        modi_.NeueZeile = an;
}

/// The flag of a private mode that is nothing but a flag.
bool* Emulator::Schalter(int modus) {
    // Used for setting and for reporting, so a mode listed here gets both. One that needs a
    // permission or moves the cursor must stay out: SetzePrivatenModus returns right after the
    // assignment.
    switch (modus) {
    case 5:
        return &modi_.Umgekehrt;
    case 7:
        return &modi_.Umbruch;
    case 25:
        return &modi_.CursorSichtbar;
    case 1004:
        return &modi_.FokusMelden;
    case 1006:
        return &modi_.MausSgr;
    case 2004:
        return &modi_.KlammerEinfuegen;
    default:
        return nullptr;
    }
}

void Emulator::SetzePrivatenModus(int modus, bool an) {
    if (bool* schalter = Schalter(modus)) {
        *schalter = an;
        return;
    }
    switch (modus) {
    case 1:
        modi_.Anwendungscursor = an && ErlaubeAnwendungscursor;
        return;
    case 3:
        // Clearing and homing happen even if the size is not granted.
        LeereBildschirm(Alles, false);
        SetzeCursor(0, 0);
        return VerlangeGroesse(an ? 132 : 80, Zeilen());
    case 6:
        // Must be set first: the home position is counted from the origin that it chooses.
        modi_.Ursprung = an;
        return SetzeCursor(0, 0);
    case 9:
        return SetzeMaus(Mausmodus::X10, an);
    case 12:
        modi_.CursorBlinkt = an;
        return;
    case 47:
    case 1047:
        return WechsleBildschirm(an && ErlaubeAlternativbildschirm, false);
    case 1000:
        return SetzeMaus(Mausmodus::Normal, an);
    case 1002:
        return SetzeMaus(Mausmodus::MitTaste, an);
    case 1003:
        return SetzeMaus(Mausmodus::Jede, an);
    case 1048:
        return an ? MerkeCursor() : HoleCursor();
    // The cursor is stored before the switch and fetched after the way back, so both concern the
    // main screen: a, on, b, off, c leaves "ac".
    case 1049:
        if (an)
            MerkeCursor();
        WechsleBildschirm(an && ErlaubeAlternativbildschirm, true);
        if (!an)
            HoleCursor();
        return;
    }
}

void Emulator::SetzeMaus(Mausmodus modus, bool an) {
    modi_.Maus = an && ErlaubeMaus ? modus : Mausmodus::Aus;
}

/// 1 for set, 2 for reset, 0 for modes that are not reported.
int Emulator::AuskunftModus(int modus, bool privat) {
    auto stand = [](bool an) { return an ? 1 : 2; };
    if (!privat)
        return modus == 4 ? stand(modi_.Einfuegen) : modus == 20 ? stand(modi_.NeueZeile) : 0;
    if (bool* schalter = Schalter(modus))
        return stand(*schalter);
    switch (modus) {
    case 1:
        return stand(modi_.Anwendungscursor);
    case 6:
        return stand(modi_.Ursprung);
    case 47:
    case 1047:
    case 1049:
        return stand(Speicher().IstAlternativ());
    case 1000:
        return stand(modi_.Maus == Mausmodus::Normal);
    case 1002:
        return stand(modi_.Maus == Mausmodus::MitTaste);
    case 1003:
        return stand(modi_.Maus == Mausmodus::Jede);
    default:
        return 0;
    }
}

// Strings -----------------------------------------------------------------------

void Emulator::BeiOsc(std::u16string_view text) {
    auto [befehl, argument] = TeileAmStrichpunkt(text);
    if (befehl == u"0" || befehl == u"2") {
        titel_ = Bereinigt(argument, MaxTitel);
        TitelGeaendert(titel_);
    } else if (befehl == u"7") {
        SetzeOrdner(argument);
    } else if (befehl == u"8") {
        // Parameters such as id=1 stand before the address and are dropped; "8;;" leaves nothing,
        // which closes the link.
        OeffneVerweis(TeileAmStrichpunkt(argument).second);
    } else if (befehl == u"10" && argument == u"?") {
        Antwort(Hell ? "\x1B]10;rgb:1e1e/1e1e/1e1e\x1B\\" : "\x1B]10;rgb:cccc/cccc/cccc\x1B\\");
    } else if (befehl == u"11" && argument == u"?") {
        Antwort(Hell ? "\x1B]11;rgb:ffff/ffff/ffff\x1B\\" : "\x1B]11;rgb:0000/0000/0000\x1B\\");
    } else if (befehl == u"52") {
        // The part before the semicolon names the selection and is ignored. Text that is no Base64
        // raises nothing, and a program that asks with "?" gets no answer.
        if (auto daten = VonBase64(TeileAmStrichpunkt(argument).second))
            Zwischenablage(VonUtf8(*daten));
    }
}

/// An empty address closes the link.
void Emulator::OeffneVerweis(std::u16string_view adresse) {
    if (adresse.empty()) {
        stift_.Verweis = 0;
    } else if (verweise_.size() < MaxVerweise) {
        // Numbered after the entry is added, so the first link is 1 and stands at index 0. Entries
        // are not removed, since cells in the scrollback may still refer to them.
        verweise_.push_back(Bereinigt(adresse, MaxVerweis));
        stift_.Verweis = static_cast<uint16_t>(verweise_.size());
    }
}

/// Takes the path out of an address such as "file://rechner/home/ich".
void Emulator::SetzeOrdner(std::u16string_view adresse) {
    constexpr std::u16string_view Anfang = u"file://";
    if (!Beginnt(adresse, Anfang, GrossKlein::EgalAscii))
        return;
    size_t pfad = adresse.find(u'/', Anfang.size());
    if (pfad == adresse.npos)
        return;
    // Cut before decoding, so that an encoded question mark stays part of the path. Without ? or #
    // the length is huge and substr stops at the end.
    ordner_ = Dateiuri::Dekodiere(adresse.substr(pfad, adresse.find_first_of(u"?#", pfad) - pfad));
    OrdnerGeaendert(ordner_);
}

/// Requests for the current settings are answered; other device control strings mean nothing here.
void Emulator::BeiDcs(std::u16string_view text) {
    if (!text.starts_with(u"$q"))
        return;
    text.remove_prefix(2);
    // Stays empty for unknown requests, which chooses the refusal 0$r below. The cursor's shape is
    // worked out backwards from SetzeCursorForm: a steady underline, if Unterstrich is 1, gives 1
    // * 2 + 2 = 4, so the order of CursorForm matters.
    std::string stand;
    if (text == u"r")
        stand = Zahl(oben_ + 1) + ";" + Zahl(unten_ + 1) + "r";
    else if (text == u"m")
        stand = "0m";
    else if (text == u"\"p")
        stand = "65;1\"p";
    else if (text == u" q")
        stand = Zahl(int(modi_.Form) * 2 + (modi_.CursorBlinkt ? 1 : 2)) + " q";
    Antwort((stand.empty() ? "\x1BP0$r" : "\x1BP1$r") + stand + "\x1B\\");
}

} // namespace Tervan::Global::Terminal
