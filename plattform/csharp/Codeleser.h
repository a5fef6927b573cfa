#pragma once

#include "plattform/csharp/Quellgruppe.h"
#include "plattform/csharp/Syntaxleser.h"

namespace Tervan::CSharp {

/// Goes through the code of members and notes what one name means there. Types of expressions are followed as
/// far as declarations tell them; nothing is inferred from overloads or lambdas.
class Codeleser : protected Syntaxleser {
protected:
    Codeleser(Quellgruppe& gruppe, const SyntaxTree& baum, std::u16string_view name,
              std::u16string_view anderer)
        : Syntaxleser({baum.Datei().Text, baum.Datei().Direktiven}, eigene_, nullptr), gruppe_(gruppe),
          name_(name), anderer_(anderer) {
        for (size_t i = 0; (i = baum.Text().find(name, i)) != baum.Text().npos; i++)
            stellen_.push_back(static_cast<int32_t>(i));
    }

    bool Enthaelt(TextSpan ort) const;
    void Merke(const Token& t, const Daten* symbol, bool unklar = false);
    void Typnamen(const Typausdruck* a);

    // With the current token their first one ----------------------------------------------------

    void Anweisung();
    /// One expression with all its operators. Answers its type when that is plain to see.
    const Typ* Wert();
    /// "{ Name = 1, Teil = { … }, [2] = 3, { 4, 5 } }"; the names belong to `typ`.
    void Liste(const Typ* typ, bool anonym = false);
    void Klammerliste(char16_t zu);
    void Argument();
    void Argumentname();
    bool IstZuweisung(const Token& t);

    struct Lokal {
        std::u16string_view Name;
        const CSharp::Typ* Typ; // none: not known
    };
    Quellgruppe& gruppe_;
    Bindungsort ort_;
    std::vector<Lokal> lokale_;
    int32_t ende_ = 0; // of the member
    std::vector<Compilation::Verweis> gefunden_;

private:
    void MerkeVerdeckte(size_t abFund, size_t abLokal);
    std::vector<size_t> alleinstehende_; // finds without anything in front that says whose they are

    /// What has been read of an expression.
    struct Stand {
        const CSharp::Typ* Typ = nullptr;
        bool IstKlasse = false; // the type itself, not a value of it
        Raumpaar Raum;
        const CSharp::Typ* Ergebnis = nullptr; // of the method that has been named
    };

    // Declarations of locals
    const Typ* Klammerinhalt();
    void Lambda(size_t davor);
    bool NeuesLokales(const Typ*& typ);
    bool IstDeklarationsende(const Token& t);
    bool KannTypSein(const Typausdruck& a);

    // Expressions
    const Typ* Einzelner();
    const Typ* Grundwert();
    const Typ* MitWort();
    const Typ* Klammerwert();
    Token Klammerzu(Token t);
    void Lambdaparameter();
    const Typ* Neues();
    bool IstVorwort();
    const Typ* NachVorwort();

    // Names
    const Typ* Kette();
    Stand Erster();
    Stand Weiterer(const Stand& von);
    const Typ* Nach(Stand stand);
    bool Bindbar(const Token& t);
    std::vector<const Typ*> Argumente();
    const Daten* SucheGlied(const Typ* typ, std::u16string_view name);
    Stand NachGlied(const Daten* d);
    const Typ* Elementtyp(const Typ* typ);

    // Patterns
    void Arme(const Typ* typ);
    void Muster(const Typ* typ);
    void EinMuster(const Typ* typ);
    void Eigenschaftsmuster(const Typ* typ);

    Vorrat eigene_;
    const std::u16string_view name_, anderer_;
    std::vector<int32_t> stellen_; // where the name stands in the text, also as a part of others
};

} // namespace Tervan::CSharp
