#pragma once

#include "global/lsp/LspServer.h"
#include "larix/dokument/ErweiterungsLeser.h"
#include "larix/server/Analysator.h"
#include "larix/server/Symbole.h"

#include <unordered_set>

namespace Tervan::UI::Larix::Sprachserver {

/// Collects what is offered for one word. Behind "Grid." or "a:" only what begins so makes sense.
class Sammler {
public:
    Sammler(const Schnappschuss& stand, size_t anfang, size_t ende)
        : bereich_(stand.Bereich(std::min(anfang, ende), ende)),
          getippt_(stand.Text, std::min(anfang, ende), ende - std::min(anfang, ende)) {}

    /// Empty texts are absent. `einsetzen` is a snippet if there is a "$" in it; without one the label is
    /// inserted. The first of several with the same label counts.
    void Neu(std::u16string label, int32_t art, std::u16string detail = {}, std::u16string einsetzen = {},
             std::u16string sortierung = {});
    Lsp::CompletionList Liste() && { return std::move(liste_); }
    /// Stands before all labels that get no order of their own.
    void SetzeRang(std::u16string rang) { rang_ = std::move(rang); }

    static std::u16string Maskiere(std::u16string_view text);
    static constexpr size_t Hoechstens = 1000;

private:
    bool IstGemeint(std::u16string_view label) const;

    Lsp::Range bereich_;
    std::u16string getippt_;
    bool gesiebt_ = false;
    std::u16string rang_;
    Lsp::CompletionList liste_;
    std::unordered_set<std::u16string> gesehen_;
};

/// What can stand at the cursor. One object answers one request.
class Vervollstaendigung {
public:
    static Lsp::CompletionList Liste(const Sicht& sicht, const CancellationToken& abbruch);

private:
    using Typ = CSharp::ITypeSymbol;
    using Text = std::u16string_view;

    Vervollstaendigung(const Sicht& sicht, const CancellationToken& abbruch);

    // Vervollstaendigung.cpp: names
    void Elemente();
    void Attribute();
    bool BesondereAttribute(const std::function<bool(Text)>& frei);
    void Eigenschaftsnamen(const Typ& typ, const std::function<bool(Text)>& frei);
    /// Attached ones that such an element takes, with their written names.
    void
    FuerAngehaengte(const Typ& typ,
                    const std::function<void(const LxAngehaengt&, const std::u16string& label)>& nimm) const;
    void Endtag();
    void AttributNeu(const std::u16string& label, int32_t art, std::u16string detail, Text rang);
    template <typename F>
    void FuerTypen(F nimm) const; // in scope, with their written names
    void Typen(Sammler& sammler, const std::function<bool(const CSharp::INamedTypeSymbol&)>& passt) const;
    bool Passt(const Typ& von, const Typ& nach) const { return Symbole::Passt(*kompilation_, von, nach); }
    CSharp::INamedTypeSymbol Elementtyp() const;

    // Vervollstaendigung_werte.cpp: values of attributes
    void Werte();
    std::optional<size_t> OffeneErweiterung() const;
    void Erweiterungsnamen(Sammler& sammler) const;
    void Erweiterungsanfaenge();
    bool Sonderwerte();
    void Zieltypen(Text basis);
    void Setterwerte(bool istWert);
    Typ ZielVonSetter() const;
    Typ GliedTyp(const Typ& typ, Text name) const;
    bool IstSetzend() const;
    struct Attributziel {
        CSharp::ITypeSymbol Typ;
        bool IstEreignis = false;
    };
    Attributziel AttributTyp() const;
    void WerteFuer(const Typ& typ, Text attribut);
    void Farben();
    void Handler();

    // Vervollstaendigung_erweiterungen.cpp: inside markup extensions
    struct Argument {
        std::u16string_view Schluessel, Wert;
        size_t WertAnfang; // in the document
        bool Erstes;
    };
    void InErweiterung(size_t klammer);
    static Argument LetztesArgument(Text text, size_t anfang);
    void ArgumentNeu(Text name, std::u16string detail, std::u16string sortierung);
    Sammler Ab(size_t anfang) const { return {*sicht_.Analyse->Stand, anfang, sicht_.Offset}; }
    const ElementKontext* NaechsterKontext() const { return sicht_.Element ? sicht_.Element : Umgebung(); }
    const ElementKontext* Umgebung() const;
    void Statisches(const Argument& argument);
    void Namen(const Argument& argument);
    void Ressourcen(const Argument& argument, bool dynamisch, Text wofuer);
    void Vorlagenwerte(const Argument& argument);
    void RelativeQuelle(const Argument& argument);
    void Bindung(const Argument& argument);
    void Pfadglieder(const Argument& argument);
    void Quellen(const Argument& argument);
    Typ Bindungsquelle() const;
    Typ RelativerTyp(const Erweiterung& quelle) const;
    Typ Datentyp() const;
    Typ BenannterTyp(Text name) const;
    Typ GehePfad(Typ typ, Text pfad) const;
    std::vector<std::pair<std::u16string_view, CSharp::ITypeSymbol>> Lesbare(const Typ& typ) const;

    const Sicht& sicht_;
    const Kontext& kontext_;
    const CSharp::Compilation* const kompilation_;
    const CancellationToken& abbruch_;
    const std::optional<std::u16string_view> haupt_, x_; // prefixes of the two namespaces of the markup
    Sammler sammler_;
};

/// Kinds of items, as the protocol numbers them.
enum Vorschlagsart : int32_t {
    VorschlagMethode = 2,
    VorschlagFeld = 5,
    VorschlagVariable = 6,
    VorschlagKlasse = 7,
    VorschlagEigenschaft = 10,
    VorschlagWert = 12,
    VorschlagWort = 14,
    VorschlagFarbe = 16,
    VorschlagAufzaehlungswert = 20,
    VorschlagKonstante = 21,
    VorschlagEreignis = 23,
};

} // namespace Tervan::UI::Larix::Sprachserver
