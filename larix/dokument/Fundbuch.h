#pragma once

#include "larix/dokument/Dokument.h"
#include "plattform/csharp/Symbole.h"

#include <algorithm>
#include <unordered_map>

/// What the translator of a document found in it, for completion, search and renaming.
namespace Tervan::UI::Larix {

enum class FundArt : int32_t {
    Klasse,
    Typ,
    Eigenschaft,
    Ereignis,
    Handler,
    Name,
    NameVerweis,
    Schluessel,
    SchluesselVerweis,
    Pfadstufe,
    Mitglied,
};
TERVAN_AUFZAEHLUNG(FundArt, Klasse, Typ, Eigenschaft, Ereignis, Handler, Name, NameVerweis, Schluessel,
                   SchluesselVerweis, Pfadstufe, Mitglied)

/// One thing that the markup names or refers to.
struct Fund {
    FundArt Art = FundArt::Klasse;
    Larix::Ort Ort;
    int32_t Laenge = 0;
    std::u16string Text;
    CSharp::ISymbol Symbol;
    int32_t Bereich = 0;  // from Fundbuch::Bereich; names are unique in it
    std::u16string Datei; // the markup file that defines it, if that is another
    TERVAN_VERBUND(Fund, Art, Ort, Laenge, Text, Symbol, Bereich, Datei)
};

/// The key of a resource.
struct SchluesselInfo {
    std::u16string Name;
    CSharp::ITypeSymbol Typ;
    CSharp::ITypeSymbol SchluesselTyp; // of typed keys
    std::u16string Datei;              // the dictionary that defines it, if any
    TERVAN_VERBUND(SchluesselInfo, Name, Typ, SchluesselTyp, Datei)
};

struct Schluesselliste;

/// The keys that are visible at an element. Elements under the same resources share one list, which grows as
/// it is read; each sees what stood in it then.
class Schluesselsicht {
public:
    Schluesselsicht() = default;
    explicit Schluesselsicht(std::shared_ptr<const Schluesselliste> liste);
    /// The nearest first, each name once.
    std::vector<SchluesselInfo> Alle() const;
    bool operator==(const Schluesselsicht&) const = default;

private:
    std::shared_ptr<const Schluesselliste> liste_;
    size_t eigene_ = 0, eingebundene_ = 0;
};

/// Of one element's resources.
struct Schluesselliste {
    std::vector<SchluesselInfo> Eigene;
    std::vector<std::vector<SchluesselInfo>>
        Eingebundene;       // for each included dictionary; the last one comes first
    Schluesselsicht Aussen; // of the elements around
};

/// What can be used at an element.
struct ElementKontext {
    Larix::Ort Ort;
    CSharp::ITypeSymbol Typ;
    CSharp::ITypeSymbol DatenTyp;     // of bindings
    CSharp::ITypeSymbol VorlagenZiel; // of the template or style around it
    int32_t Bereich = 0;
    Schluesselsicht Schluessel;
};

/// Collects what one translation finds, up to its limits.
class Fundbuch {
public:
    Fundbuch(int grenzeFunde, int grenzeElemente)
        : grenzeFunde_(std::max(grenzeFunde, 0)), grenzeElemente_(std::max(grenzeElemente, 0)) {}

    /// Of several finds of one kind at one place the first counts.
    void Neu(Fund fund);
    void Element(ElementKontext kontext);
    /// Whether Element would take another; asked before a costly context is made.
    bool NimmtElement();
    /// Numbers the scopes of names from 1; 0 beyond the limit.
    int32_t Bereich(const Ref<Objekt>& objekt);

    const std::vector<Fund>& Funde() const { return funde_; }
    const std::vector<ElementKontext>& Elemente() const { return elemente_; }
    /// No more finds are taken.
    bool Voll() const { return voll_; }
    /// Something is missing because of a limit.
    bool Abgeschnitten() const { return abgeschnitten_; }

private:
    size_t grenzeFunde_, grenzeElemente_;
    std::vector<Fund> funde_;
    std::vector<ElementKontext> elemente_;
    /// A kind of find at a place. Files have less than 2^24 characters.
    static uint64_t Stelle(const Fund& fund) {
        return uint64_t(fund.Art) << 48 | uint64_t(fund.Ort.Zeile) << 24 | uint64_t(fund.Ort.Spalte);
    }
    bool IstNeu(uint64_t stelle);
    std::vector<uint64_t> bekannt_; // a hash table with room for twice as many; 0 is a free place
    std::unordered_map<Ref<Objekt>, int32_t, WertHash, WertGleich> bereiche_;
    bool voll_ = false;
    bool abgeschnitten_ = false;
};

} // namespace Tervan::UI::Larix
