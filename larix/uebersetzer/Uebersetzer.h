#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "basis/fehler/Meldung.h"
#include "larix/dokument/Schreiber.h"
#include "larix/uebersetzer/Bindungspfade.h"
#include "larix/uebersetzer/Codeklasse.h"
#include "larix/uebersetzer/Ressourcensuche.h"
#include "larix/uebersetzer/Vorlagentrigger.h"

#include <deque>
#include <unordered_set>

namespace Tervan::UI::Larix {

/// Makes the C# source of a partial class from a document, and tells what is wrong with it. One object
/// translates one document. What it does with elements, attributes, bindings … stands in a source for each.
class Uebersetzer : Befunde {
public:
    /// What the language features need is collected in `buch`, if there is one. With `mitHerkunft` the
    /// program tells the designer from which place each element comes.
    static Ausgabe Uebersetze(const Eingabe& eingabe, const CSharp::Compilation& compilation,
                              const CancellationToken& abbruch = {}, Fundbuch* buch = nullptr,
                              bool mitHerkunft = false);
    /// The name of the generated file, another one for each path.
    static std::u16string Hinweisname(std::u16string_view pfad);
    /// What a document offers to those that include it. It has no class when it is no dictionary.
    static Woerterbuch LiesWoerterbuch(const Dokument& dokument, const CSharp::Compilation& compilation,
                                       const CancellationToken& abbruch = {});

    /// The class that a document becomes, as its first tag says it. None when that isn't well-formed.
    struct Seitenklasse {
        std::u16string Klasse, Ns, Element;
        bool operator==(const Seitenklasse&) const = default;
    };
    static std::optional<Seitenklasse> LiesKlasse(const Dokument& dokument);
    /// C# that declares such classes with their bases. A compilation needs it for pages that use each other.
    static std::u16string Erklaere(std::span<const Seitenklasse> klassen,
                                   const CSharp::Compilation& compilation);

    /// What the type converts, as the interface IValueConverter says it. None if it is no converter.
    static CSharp::INamedTypeSymbol KonverterSchnittstelle(const CSharp::ITypeSymbol& typ);

private:
    friend Stilbau;
    friend Vorlagentrigger;

    Uebersetzer(const Eingabe& eingabe, const CSharp::Compilation& compilation,
                const CancellationToken& abbruch, Fundbuch* buch, bool mitHerkunft);

    // Uebersetzer.cpp: the class --------------------------------------------------------------
    bool Lauf(const LxKnoten& wurzel);
    bool PruefeKlasse(const LxKnoten& wurzel);
    std::u16string Quelltext();
    void SchreibeSchluessel(std::u16string& text) const;

    std::u16string NeueVariable();
    static bool IstBezeichner(std::u16string_view text); // and no keyword
    static bool IstQualifizierterName(std::u16string_view text);

    Rahmen& NeuerRahmen(const Rahmen& eltern) { return rahmen_.emplace_back(eltern, nullptr); }
    /// The same one, unless the element declares namespaces.
    Rahmen& RahmenFuer(const LxKnoten& knoten, Rahmen& eltern);
    const Ref<Namensbereich>& NeuerNamensbereich();

    void MerkeElement(const LxKnoten& knoten, const Steckbrief& typ, const Rahmen& rahmen);
    void MerkeHerkunft(std::u16string_view ausdruck, Ort ort);

    /// An element that can't get its place. The language features know it nevertheless.
    void LassAus(const LxKnoten& kind, Rahmen& rahmen);
    void LassInhaltAus(const LxKnoten& knoten, Rahmen& rahmen);
    void BetrachteAusgelassene();

    // Uebersetzer_typen.cpp ---------------------------------------------------------------------------------
    const Steckbrief* ElementTyp(const LxKnoten& knoten);
    const Steckbrief* LoeseTyp(std::u16string_view text, const Rahmen& rahmen, Ort ort);
    const Steckbrief* LoeseTypImNamensraum(std::u16string_view uri, std::u16string_view name, Ort ort,
                                           size_t laenge);
    void SetzeDatentyp(const LxAttribut& attribut, Rahmen& rahmen);

    // Uebersetzer_objekte.cpp: elements and their names ------------------------------------------------
    /// Where a new object belongs.
    struct Anschluss {
        const Wert& Objekt;
        const Larix::Ziel& Ziel;
        bool AlsEintrag; // of a collection
    };
    std::optional<Wert> BaueObjekt(const LxKnoten& knoten, Rahmen& eltern,
                                   const Anschluss* anschluss = nullptr);
    bool BaueBesonderes(const LxKnoten& knoten, Rahmen& rahmen, std::optional<Wert>& objekt);
    static bool IstTextwert(const LxKnoten& knoten, const Steckbrief& typ);
    void Haenge(const Anschluss* an, const Wert& kind, const LxKnoten& knoten);
    void Befuelle(const LxKnoten& knoten, const Wert& objekt, const Rahmen& eltern, bool istWurzel);
    void NimmSpracheintrag(const LxAttribut& attribut, const Wert& objekt, Rahmen& rahmen, bool istWurzel);
    void Zuweisen(const Wert& objekt, const Ziel& ziel, std::u16string_view wert, Ort ort, size_t laenge);
    /// False for an element's own style or template that is for other ones, which the program would refuse.
    bool PasstStil(const Steckbrief* stilziel, const Wert& objekt, const Ziel& ziel, Ort ort, size_t laenge);
    /// One of those that a style is for. As a page, it may be of a class that derives from the type.
    static Wert Irgendeins(const Ziel& ziel) { return {.Ausdruck = u"this", .Typ = ziel.Besitzer}; }
    /// Whether others than its owner may set the registered property.
    bool PruefeFeld(const Ziel& ziel, Ort ort, size_t laenge);
    /// Gives a value a variable of its own.
    std::u16string Hebe(std::u16string ausdruck, const Steckbrief& typ, Ort ort, size_t laenge);
    void SetzeName(const LxAttribut& attribut, const Wert& objekt, Rahmen& rahmen);

    // Uebersetzer_attribute.cpp: attributes and events -------------------------------------------------
    void SetzeAttribut(const LxAttribut& attribut, const Wert& objekt, Rahmen& rahmen);
    static bool HatBesitzer(const LxAttribut& attribut);
    static std::u16string_view OhneBesitzer(std::u16string_view name);
    const Steckbrief* Besitzer(const LxAttribut& attribut, const Wert& objekt, const Rahmen& rahmen);
    const Ziel* SucheAttributziel(const LxAttribut& attribut, const Wert& objekt,
                                  const Steckbrief& besitzer) const;
    /// Parses the value; the result lives as long as the translation.
    const Erweiterung* LiesErweiterung(const LxAttribut& attribut);
    /// Whether it names an event, which is then connected or reported.
    bool SetzeEreignis(const LxAttribut& attribut, const Wert& objekt, const Steckbrief& besitzer,
                       const Rahmen& rahmen);

    // Uebersetzer_inhalt.cpp: property elements and content --------------------------------------------
    using Gesetzt = std::vector<std::u16string_view>;
    static bool MerkeGesetzt(const LxKnoten& knoten, std::u16string_view name, Gesetzt& gesetzt);
    void SetzeEigenschaftselement(const LxKnoten& eltern, const LxKnoten& kind, const Wert& objekt,
                                  Rahmen& rahmen, Gesetzt& gesetzt);
    bool SetztTrigger(const LxKnoten& eltern, const LxKnoten& kind, const Wert& objekt, const Ziel& ziel,
                      const Rahmen& rahmen);
    void SetzeRessourcen(const LxKnoten& kind, const Wert& objekt, const Ziel& ziel, Rahmen& rahmen,
                         Rahmen& innerer);
    using Knotenfolge = std::span<const LxKnoten* const>;
    void SetzeInhalt(const LxKnoten& knoten, Knotenfolge inhalt, const Wert& objekt, Rahmen& rahmen,
                     Gesetzt& gesetzt);
    void Fuelle(Knotenfolge kinder, const Wert& objekt, const Ziel& ziel, Rahmen& rahmen);
    void FuelleSammlung(Knotenfolge kinder, const Wert& objekt, const Ziel& ziel, Rahmen& rahmen);
    std::optional<std::u16string> TextAlsEintrag(std::u16string_view text,
                                                 const Steckbrief& elementtyp) const;

    // Uebersetzer_werte.cpp: texts as values -----------------------------------------------------------
    using Ausdruck = std::optional<std::u16string>;
    Ausdruck Wandle(std::u16string_view text, const Steckbrief& typ, const Ziel* ziel, const Rahmen& rahmen,
                    Ort ort);
    static Ausdruck WandleNachArt(std::u16string_view text, std::u16string_view getrimmt,
                                  const Steckbrief& typ, const Ziel* ziel, std::u16string& grund);
    void MeldeUnpassend(std::u16string_view text, const Steckbrief& typ, Ort ort, std::u16string_view grund);
    std::u16string OhneKonverter(const Steckbrief& typ) const;
    void MeldeElementOhneKonverter(std::u16string_view text, const Steckbrief& typ, const Rahmen& rahmen,
                                   Ort ort);

    // Uebersetzer_erweiterungen.cpp: markup extensions -------------------------------------------------
    std::optional<Wert> WertAusErweiterung(const Erweiterung& erweiterung, const Wertstelle& stelle,
                                           const Steckbrief& zieltyp, const Rahmen& rahmen);
    /// Either of them as an expression that has its type by itself: the text where there is no extension.
    Ausdruck FesterWert(const Erweiterung* erweiterung, const LxAttribut& attribut, const Steckbrief& typ,
                        const Ziel* ziel, const Rahmen& rahmen);
    static bool IstX(const Erweiterung& erweiterung, std::u16string_view name, const Rahmen& rahmen);
    static bool IstDynamisch(const Erweiterung& erweiterung);
    const ErwArgument* EinArgument(const Erweiterung& erweiterung, const LxAttribut& attribut);
    std::optional<Wert> LoeseStatisch(std::u16string_view text, const Rahmen& rahmen, Ort ort);
    std::optional<Wert> WertRessource(const Erweiterung& erweiterung, const LxAttribut& attribut,
                                      const Rahmen& rahmen);
    bool NimmElement(Ressource& ressource, std::u16string_view schluessel, Ort ort, const Rahmen& rahmen);
    const Wert* SucheBenannt(std::u16string_view name, const Rahmen& rahmen, Ort ort);
    /// Those that set a property in ways of their own. They answer whether the extension is theirs.
    bool ZielReferenz(const Erweiterung& erweiterung, const LxAttribut& attribut, const Wert& objekt,
                      const Ziel& ziel, const Rahmen& rahmen);
    bool ZielRessource(const Erweiterung& erweiterung, const LxAttribut& attribut, const Wert& objekt,
                       const Ziel& ziel, const Rahmen& rahmen);
    bool ZielVorlage(const Erweiterung& erweiterung, const LxAttribut& attribut, const Wert& objekt,
                     const Ziel& ziel, const Rahmen& rahmen);
    void Verweise(std::u16string_view name, Ort ort, const LxAttribut& attribut, const Wert& objekt,
                  const Ziel& ziel, const Rahmen& rahmen);

    // Uebersetzer_bindungen.cpp, Uebersetzer_bindungsquellen.cpp ---------------------------------------
    bool ZielBindung(const Erweiterung& erweiterung, const LxAttribut& attribut, const Wert& objekt,
                     const Ziel& ziel, const Rahmen& rahmen);
    void BindeJetzt(const Erweiterung& erweiterung, const LxAttribut& attribut, const Wert& objekt,
                    const Ziel& ziel, const Rahmen& rahmen);
    void BindeZelle(const Erweiterung& erweiterung, const LxAttribut& attribut, const Wert& objekt,
                    const Ziel& ziel, const Rahmen& rahmen);
    static bool IstZellbindung(const Steckbrief& typ);
    void MeldeFuerZelle(const Erweiterung& erweiterung, const LxAttribut& attribut, const Ziel& ziel);

    struct Quellangabe {
        std::u16string Ausdruck; // empty: the data of the element
        const Steckbrief* Typ = nullptr;
        std::u16string Stufe; // of an ancestor
    };
    std::optional<Quellangabe> Quelle(const Erweiterung& erweiterung, const LxAttribut& attribut,
                                      const Wert& objekt, const Rahmen& rahmen);
    std::optional<Quellangabe> QuelleRelativ(const ErwArgument& argument, const LxAttribut& attribut,
                                             const Wert& objekt, const Rahmen& rahmen);
    std::optional<Quellangabe> Vorfahr(const Erweiterung& erweiterung, Ort ort, const LxAttribut& attribut,
                                       const Wert& objekt, const Rahmen& rahmen);

    bool LiesKonverter(const ErwArgument& argument, const LxAttribut& attribut, const Rahmen& rahmen,
                       const Steckbrief*& pfadtyp, std::u16string& ausdruck);
    bool LiesZusaetze(const Erweiterung& erweiterung, const LxAttribut& attribut, const Ziel& ziel,
                      const Rahmen& rahmen, std::vector<std::u16string>& zusaetze);

    // Uebersetzer_ressourcen.cpp, Uebersetzer_woerterbuecher.cpp ---------------------------------------
    void TrageEin(const EquatableArray<LxKnoten>& kinder, std::u16string_view woerterbuch, Rahmen& rahmen,
                  Rahmen& innerer);
    void TrageEin(const LxKnoten& kind, std::u16string_view woerterbuch, Ressourcen& ressourcen,
                  Rahmen& innerer);
    const Steckbrief& SchluesselTyp(const Steckbrief& typ) const;
    static bool IstMerged(const LxKnoten& knoten);
    static const LxKnoten* AusdruecklichesWoerterbuch(const LxKnoten& knoten);
    void BefuelleWoerterbuch(const LxKnoten& wurzel, Rahmen& rahmen);
    void BindeEin(const LxKnoten& knoten, std::u16string_view woerterbuch, Ressourcen& ressourcen);
    const Woerterbuch* SucheEinzubindendes(const LxAttribut& source);
    void SchliesseBereich(Namensbereich& bereich);
    std::u16string Stelle(Ort ort) const;

    void MeldeFehlendeRessource(std::u16string_view schluessel, Ort ort, std::u16string_view text);
    struct Schluesselwert {
        std::u16string Ausdruck;
        const Steckbrief* Typ;
        Larix::Ort Ort; // where the key stands
        size_t Laenge;
    };
    std::optional<Schluesselwert> Schluessel(std::u16string_view text, const Rahmen& rahmen, Ort ort);
    /// The one that {DynamicResource …} names.
    std::optional<Schluesselwert> Schluessel(const Erweiterung& erweiterung, const LxAttribut& attribut,
                                             const Rahmen& rahmen);
    bool PasstSchluessel(const Steckbrief& schluesseltyp, const Steckbrief& zieltyp) const;
    void MerkeSchluesselVerweis(Ort ort, std::u16string_view schluessel, const Ressource& ressource);

    void LiesTabelle(const LxKnoten& wurzel, Woerterbuch& tabelle);
    void LiesStileintrag(const LxKnoten& stil, const Rahmen& rahmen, WoerterbuchEintrag& eintrag);

    // Uebersetzer_vorlagen.cpp -------------------------------------------------------------------------
    std::optional<Wert> BaueControlTemplate(const LxKnoten& knoten, Rahmen& eltern);
    std::optional<Wert> BaueDatenvorlage(const LxKnoten& knoten, Rahmen& eltern, bool istPanel);
    void SchreibeLambda(const LxKnoten& wurzel, Rahmen& rahmen, const Steckbrief* wurzeltyp,
                        const LxKnoten* trigger);
    const LxKnoten* EinzigesKind(const LxKnoten& knoten, Knotenfolge kinder, Rahmen& rahmen);

    // What a translation knows -------------------------------------------------------------------------
    const Eingabe eingabe_;
    const std::u16string eigenerPfad_;
    const Ref<const CSharp::Compilation> compilation_;
    Typkunde& kunde_;
    const CancellationToken abbruch_;
    Codeklasse klasse_{*compilation_};
    Ressourcensuche suche_{eingabe_.Woerterbuecher, kunde_, abbruch_};
    Bindungspfade pfade_{*this};
    Stilbau stile_{*this};
    Vorlagentrigger trigger_{*this, stile_};
    const bool mitHerkunft_;

    Schreiber schreiber_;
    std::vector<std::u16string> felder_;
    uint32_t variablenzaehler_ = 0;

    bool istWoerterbuch_ = false;
    const LxAttribut* schluesselname_ = nullptr; // names an element like the class of the keys

    std::vector<std::pair<std::u16string_view, const Steckbrief*>>
        schluessel_;                                   // of resources, with their types
    std::unordered_set<std::u16string_view> vergeben_; // their names

    std::vector<std::pair<const LxKnoten*, Rahmen*>> ausgelassene_;
    std::deque<Rahmen> rahmen_;
    std::deque<Ref<Namensbereich>> bereiche_;
    std::deque<Vorlagenrahmen> vorlagen_;
    std::deque<Erweiterung> erweiterungen_;
};

} // namespace Tervan::UI::Larix
