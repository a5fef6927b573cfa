/*
 * Splits a stream of characters into control characters, escape sequences and strings with a state
 * machine that keeps its place between calls. Lies routes characters by state to LiesKette,
 * LiesCsi or BeginneNach, which collect into the shared folge_ and report a finished sequence only
 * after going back to Grund. While IstImText() holds, the caller must keep printable text to
 * itself and hand over only control characters.
 */
#include "global/terminal/Folgenleser.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <utility>

namespace Tervan::Global::Terminal {
namespace {

constexpr char32_t Bel = 0x07, Can = 0x18, Sub = 0x1A, Esc = 0x1B, Del = 0x7F;
constexpr char32_t Ss2 = 0x8E, Ss3 = 0x8F, St = 0x9C;
constexpr int MaxWert = 99'999;
constexpr size_t MaxText = 1'048'576;
constexpr size_t MaxAufgehoben = 65'536;

bool IstZwischenzeichen(char32_t c) { return c >= 0x20 && c <= 0x2F; }
bool IstCsiEnde(char32_t c) { return c >= 0x40 && c <= 0x7E; }

} // namespace

void Folgenleser::Lies(char32_t c) {
    if (c == Esc) {
        if (IstInKette())
            escInKette_ = true;
        else
            Beginne(Zustand::Escape);
        return;
    }
    if (escInKette_) { // it ends the string, and begins a sequence unless it was the terminator's
        escInKette_ = false;
        // The string goes out before Beginne, which clears its text. In OSC, ESC, '[' the OSC is
        // reported here, and '[' then opens a CSI.
        BeendeKette();
        if (c == '\\')
            return;
        Beginne(Zustand::Escape);
    }
    if (IstInKette())
        return LiesKette(c);
    if (c < 0x20 || c == Del) { // works inside a sequence, too, which then goes on
        if (c == Can || c == Sub)
            zustand_ = Zustand::Grund;
        else if (c != Del)
            empfaenger_.BeiSteuerzeichen(c);
        return;
    }
    switch (zustand_) {
    case Zustand::Grund: // a C1 control stands for ESC and the character 0x40 below it
        if (c == Ss2 || c == Ss3)
            return;
        Beginne(Zustand::Escape);
        // For CSI, 0x9B - 0x40 = 0x5B, which is '['.
        return BeginneNach(c - 0x40);
    case Zustand::Escape:
        if (IstZwischenzeichen(c)) {
            folge_.Zwischen = c;
            zustand_ = Zustand::EscapeZwischen;
            return;
        }
        return BeginneNach(c);
    case Zustand::EscapeZwischen:
        if (IstZwischenzeichen(c))
            return;
        zustand_ = Zustand::Grund;
        return empfaenger_.BeiEscape(folge_, c);
    default:
        return LiesCsi(c);
    }
}

void Folgenleser::Beginne(Zustand zustand) {
    zustand_ = zustand;
    folge_.Anzahl = 0;
    folge_.Marke = folge_.Zwischen = 0;
    folge_.Text.clear();
    // clear() keeps the memory, so one huge string would otherwise hold on to it.
    if (folge_.Text.capacity() > MaxAufgehoben)
        folge_.Text.shrink_to_fit();
}

/// `c` stands behind an ESC.
void Folgenleser::BeginneNach(char32_t c) {
    switch (c) {
    case '[':
        zustand_ = Zustand::CsiAnfang;
        return;
    case ']':
        zustand_ = Zustand::Osc;
        return;
    case 'P':
        zustand_ = Zustand::Dcs;
        return;
    case 'X':
    case '^':
    case '_':
        zustand_ = Zustand::Zeichenkette;
        return;
    default:
        zustand_ = Zustand::Grund;
        return empfaenger_.BeiEscape(folge_, c);
    }
}

void Folgenleser::LiesKette(char32_t c) {
    if (c == Bel || c == St)
        return BeendeKette();
    if (c == Can || c == Sub) {
        zustand_ = Zustand::Grund;
        return;
    }
    // Past the limit characters are dropped, but the string still ends normally and is reported
    // with what fitted.
    if (zustand_ != Zustand::Zeichenkette && folge_.Text.size() < MaxText)
        HaengeSkalarAn(folge_.Text, c);
}

void Folgenleser::BeendeKette() {
    Zustand art = std::exchange(zustand_, Zustand::Grund);
    if (art == Zustand::Osc)
        empfaenger_.BeiOsc(folge_.Text);
    else if (art == Zustand::Dcs)
        empfaenger_.BeiDcs(folge_.Text);
}

void Folgenleser::LiesCsi(char32_t c) {
    if (IstCsiEnde(c)) {
        if (std::exchange(zustand_, Zustand::Grund) != Zustand::CsiIgnorieren)
            empfaenger_.BeiCsi(folge_, c);
        return;
    }
    if (zustand_ == Zustand::CsiIgnorieren)
        return;
    if (IstZwischenzeichen(c)) {
        if (zustand_ != Zustand::CsiZwischen)
            folge_.Zwischen = c;
        zustand_ = Zustand::CsiZwischen;
    } else if (zustand_ == Zustand::CsiZwischen || c > '?') {
        // A parameter character after an intermediate, or anything from 0x80 up, spoils the
        // sequence. It is then swallowed up to its final character, so that the rest doesn't pass
        // for text.
        zustand_ = Zustand::CsiIgnorieren;
    } else if (c <= ';') {
        zustand_ = Zustand::CsiParameter;
        NimmParameter(c);
    } else if (zustand_ == Zustand::CsiAnfang) {
        folge_.Marke = c;
    } else {
        zustand_ = Zustand::CsiIgnorieren;
    }
}

/// A digit, a colon or a semicolon.
void Folgenleser::NimmParameter(char32_t c) {
    // The names bind by position and must match the fields of Steuerfolge in number and order.
    auto& [werte, untergeordnet, anzahl, marke, zwischen, text] = folge_;
    if (anzahl == 0) {
        anzahl = 1;
        werte[0] = 0;
        untergeordnet[0] = false;
    }
    if (c <= '9') {
        int& wert = werte[anzahl - 1];
        // The cap keeps the next step within int: 99,999 * 10 + 9 = 999,999.
        wert = std::min(wert * 10 + static_cast<int>(c - '0'), MaxWert);
    } else if (anzahl < Steuerfolge::MaxParameter) {
        // Beginne resets only the count, so a slot is zeroed when it opens. "4:3;1" gives 4, 3 and
        // 1, with only the 3 marked as subordinate.
        werte[anzahl] = 0;
        untergeordnet[anzahl++] = c == ':';
    }
}

} // namespace Tervan::Global::Terminal
