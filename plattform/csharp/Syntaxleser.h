#pragma once

#include "plattform/csharp/Quelldatei.h"

namespace Tervan::CSharp {

bool IstTypwort(Schluesselwort wort);
/// Without "@", and with what \u stands for.
std::u16string_view Klarname(std::u16string_view text, Vorrat& speicher);

/// Goes through a text word by word. It reads types, and finds the end of everything else.
class Syntaxleser {
protected:
    using Wort = Schluesselwort;

    Syntaxleser(Zerleger zerleger, Vorrat& speicher, std::vector<Direktiven::Fehler>* meldungen)
        : zerleger_(zerleger), speicher_(speicher), meldungen_(meldungen) {}
    void Beginne(int32_t ort) { t_ = zerleger_.Naechstes(ort); }

    // Tokens ----------------------------------------------------------------
    void Weiter();
    Token Danach(const Token& t) { return zerleger_.Naechstes(t.End); }
    bool Nimm(char16_t satz);
    bool Nimm(Wort wort);
    bool IstName(const Token& t, std::u16string_view name) const;
    bool IstEnde() const { return t_.Art == Tokenart::Ende; }
    std::u16string_view Text(const Token& t) const {
        return zerleger_.Text().substr(t.Start, t.End - t.Start);
    }
    std::u16string_view Name(const Token& t) { return Klarname(Text(t), speicher_); }
    TextSpan Ort(const Token& t) const { return {t.Start, t.End}; }
    void Erwarte(char16_t satz, const char16_t* id);
    /// One error a place, and not more than anybody reads.
    void Melde(const char16_t* id, std::u16string text);

    // Types as they are named -------------------------------------------------------
    const Typausdruck* LiesTyp();
    Typausdruck* NeuerTyp(Typausdruck::Form art);
    const Typausdruck* Grundtyp();
    const Typausdruck* Tupel();
    void Funktionszeiger();
    const Typausdruck* Namenskette();
    /// False when no ">" ends them.
    bool Typargumente(Typausdruck& typ);
    const Typausdruck* Anhaenge(const Typausdruck* typ);
    /// "[,]" is 2; 0 when something else stands in the brackets, which then stay.
    int Feldrang();
    /// A word that only a declaration begins with: whatever was open before it, was forgotten.
    bool IstErklaerungsanfang() const;

    // What is gone over ---------------------------------------------------------
    /// With the current token "{".
    void Block();
    /// With the current token an opening bracket.
    void Klammer();
    /// Up to one of these signs, outside of brackets.
    void Ausdruck(char16_t ende, char16_t oder = 0);
    /// The ">" that closes a "<", if only types stand between them.
    std::optional<Token> Winkelende(Token t);
    /// In expressions, "<" may compare, or open type arguments. Those are told by what stands behind them:
    /// the ">" if the current token is such a "<".
    std::optional<Token> Typargumentende();

    static constexpr int MaxTiefe = 100; // of types in types, and of type arguments
    static constexpr Typausdruck fehler_{};

    Zerleger zerleger_;
    Vorrat& speicher_;
    std::vector<Direktiven::Fehler>* meldungen_;
    Token t_; // what comes next
    int32_t letztesEnde_ = 0;
    int32_t keineArgumente_ = 0; // no "<" before this place opens type arguments
    int tiefe_ = 0;
};

} // namespace Tervan::CSharp
