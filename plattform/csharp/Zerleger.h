#pragma once

#include "plattform/csharp/Direktiven.h"
#include "plattform/csharp/Syntaxregeln.h"

namespace Tervan::CSharp {

bool IstNamensanfang(char16_t c);
bool IstNamensteil(char16_t c);

enum class Tokenart : uint8_t { Ende, Name, Wort, Zahl, Zeichen, Text, Satz };

struct Token {
    Tokenart Art = Tokenart::Ende;
    Schluesselwort Wort = Schluesselwort::None;
    char16_t Satz = 0; // a single character, or one of the two pairs below
    bool AmZeilenanfang = false;
    bool Offen = false; // a text without its last quote
    int32_t Start = 0, End = 0;

    static constexpr char16_t Pfeil = u'\u21D2';        // =>
    static constexpr char16_t Doppelpunkte = u'\u2237'; // ::
    bool operator==(char16_t satz) const { return Art == Tokenart::Satz && Satz == satz; }
    bool operator==(Schluesselwort wort) const { return Art == Tokenart::Wort && Wort == wort; }
};

/// Cuts a text into words and signs. It remembers nothing of the text before, so it can begin at any of them.
class Zerleger {
public:
    /// The first reading learns the directives on its way.
    Zerleger(std::u16string_view text, Direktiven& neue) : text_(text), neue_(&neue), direktiven_(&neue) {}
    Zerleger(std::u16string_view text, const Direktiven& gelesene) : text_(text), direktiven_(&gelesene) {}

    std::u16string_view Text() const { return text_; }
    /// The first one that begins at `ort` or behind it.
    Token Naechstes(int32_t ort);
    /// `ort` lies behind a "{". Answers where its "}" stands, or where it should have stood: before a
    /// declaration that no block can hold, or at the end of the text.
    int32_t Blockende(int32_t ort);
    /// The expressions in a text literal, without their formats.
    std::vector<TextSpan> Loecher(const Token& text);

private:
    char16_t Bei(int32_t i) const { return static_cast<size_t>(i) < text_.size() ? text_[i] : u'\0'; }
    bool IstEnde(int32_t i) const { return static_cast<size_t>(i) >= text_.size(); }
    int32_t Zeilenschluss(int32_t i) const;
    int32_t UeberspringeLuecken(int32_t i, bool& zeilenanfang);
    int32_t Kommentarende(int32_t i) const;
    bool IstTextanfang(int32_t i) const;
    int32_t Textende(int32_t i, int tiefe);
    int32_t Rohtextende(int32_t i, int32_t dollar, int tiefe);
    int32_t Lochende(int32_t i, int tiefe);
    int32_t Zeichenende(int32_t i) const;
    int32_t Namensende(int32_t i) const;
    int32_t Zahlenende(int32_t i) const;
    bool BeginntErklaerung(int32_t i) const;

    std::u16string_view text_;
    Direktiven* neue_ = nullptr;
    const Direktiven* direktiven_;
    std::vector<TextSpan>* loecher_ = nullptr; // where to note them
    bool offenerText_ = false;
    bool offenesLoch_ = false; // one was not closed before the text's end: from now on they end on their line
};

} // namespace Tervan::CSharp
