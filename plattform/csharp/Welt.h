#pragma once

#include "plattform/csharp/Compilation.h"
#include "plattform/csharp/Quelldatei.h"

#include <deque>
#include <unordered_map>
#include <unordered_set>

/// What symbols are made of. All of it lives in the Welt that it belongs to; what is costly is read when it
/// is asked for.
namespace Tervan::CSharp {

class Baugruppe;
struct Namensraum;
struct Typ;

struct Daten : Symboldaten {
    Accessibility Sicht = Accessibility::Public;
    bool Statisch : 1 = false;
    bool Abstrakt : 1 = false;
    bool Versiegelt : 1 = false;
    bool Virtuell : 1 = false;
    bool Ueberschreibt : 1 = false;
    bool Gemacht : 1 = false;  // by the compiler
    bool Verdeckt : 1 = false; // with "new"
    std::u16string_view Name;
    const Daten* In = nullptr; // the type, method or property around it
};

/// A declaration of a type, and where it stands.
struct Typteil {
    const SyntaxTree* Baum;
    const Typerklaerung* Syntax;
};

/// Fields, properties, events, methods and parameters.
struct Glied : Daten {
    const CSharp::Typ* Typ = nullptr; // what it has or gives
    const Glied* Ursprung = nullptr;  // the same member of the definition of a generic type; itself there
    std::span<const Glied* const> Parameter;
    std::span<const CSharp::Typ* const> Typparameter;
    const Glied* Get = nullptr;
    const Glied* Set = nullptr;
    const CSharp::Typ* Schnittstelle = nullptr; // that an explicit one implements

    CSharp::MethodKind Methodenart = MethodKind::Ordinary;
    CSharp::RefKind Verweis = RefKind::None; // of what it gives, too
    bool Konstant : 1 = false;
    bool NurLesbar : 1 = false;
    bool Init : 1 = false;
    bool Indexer : 1 = false;
    bool Params : 1 = false;
    bool This : 1 = false;
    bool Vorgabe : 1 = false; // a parameter that may be left out
    bool Fest : 1 = false;    // a buffer of fixed size

    // Where it comes from: a source …
    const SyntaxTree* Baum = nullptr;
    const Gliederklaerung* Syntax = nullptr;
    const Parametererklaerung* Parametersyntax = nullptr; // also of a record's property
    // … or an assembly.
    uint32_t Token = 0;
};

struct Typ : Daten {
    TypeKind Form = TypeKind::Error;
    CSharp::SpecialType Spezial = SpecialType::None;
    bool MitFrage = false; // "string?"; a Nullable<T> has none
    bool NurDatei = false; // a type of "file"
    bool IstRecord = false;
    bool IstDynamisch = false; // "dynamic"; else the same as object
    uint8_t Rang = 0;
    uint16_t Stelle = 0; // of a type parameter
    const Typ* Definition = nullptr;
    const Typ* OhneFrage = nullptr;        // of one with "?"
    const Typ* Aussen = nullptr;           // the type around it, with its arguments
    std::span<const Typ* const> Argumente; // of a definition its own parameters
    const Typ* Element = nullptr;          // of arrays, pointers and enums
    const CSharp::Baugruppe* Gruppe = nullptr;
    const Namensraum* Raum = nullptr;
    Typ* Naechster = nullptr; // the next one of the same name there

    // Of a type parameter: what "where" says. Types stand in its Schnittstellen.
    bool GrenzeKlasse = false, GrenzeWert = false, GrenzeKonstruktor = false;
    Typparametererklaerung::Varianz Richtung = Typparametererklaerung::Varianz::Keine;

    std::span<const Typteil> Teile;
    uint32_t Token = 0;

    enum class Stand : uint8_t { Offen, Laeuft, Fertig };
    mutable Stand Innerestand = Stand::Offen, Basenstand = Stand::Offen, Gliederstand = Stand::Offen;
    mutable std::span<const Typ*const> Innere, InnereNachName;
    mutable const Typ* Basis = nullptr;
    mutable std::span<const Typ* const> Schnittstellen;
    mutable std::span<const Daten*const> Glieder, NachName;

    bool IstDefinition() const { return Definition == this; }
    bool IstGenerisch() const { return !Argumente.empty() || (Aussen && Aussen->IstGenerisch()); }
    const Typ* Kerntyp() const { return static_cast<const Typ*>(Kern); }
};

inline bool Gleich(const Typ* a, const Typ* b) { return a == b || (a && b && a->Kern == b->Kern); }
bool IstTupel(const Typ& typ);
bool IstVerweistyp(const Typ& typ);
bool IstWerttyp(const Typ& typ);

/// The value of a constant, as TypedConstant, but without holding anything.
struct Festwert {
    const CSharp::Typ* Typ = nullptr; // none for null itself
    std::variant<std::monostate, bool, char16_t, int64_t, uint64_t, float, double, Dezimalwert,
                 std::u16string, const CSharp::Typ*, std::vector<Festwert>>
        Wert;
};
TypedConstant AlsKonstante(const Festwert& wert);

/// One namespace in one Welt.
struct Namensraum {
    std::u16string_view Voll, Name;
    const Namensraum* In = nullptr;
    std::unordered_map<std::u16string_view, Namensraum*> Kinder;
    std::vector<Namensraum*> Kinderreihe;

    struct Teil {
        Baugruppe* Gruppe;
        uint32_t Nummer;
    };
    mutable std::vector<Teil> Offen; // whose types are not read yet
    mutable std::unordered_map<std::u16string_view, Typ*> Typen;
    mutable std::vector<Typ*> Reihe;
};

/// A namespace as seen from a compilation: that of the sources together with that of the references.
struct Raumpaar {
    const Namensraum* Oben = nullptr;
    const Namensraum* Unten = nullptr;
    explicit operator bool() const { return Oben || Unten; }
    bool operator==(const Raumpaar&) const = default;
};

struct Raumsicht : Daten {
    Raumpaar Raum;
    const Baugruppe* Nur = nullptr; // none: of all
};

/// An assembly: the sources, or a reference. It reads what it is asked for into the objects of its Welt.
class Baugruppe : public Daten {
public:
    virtual ~Baugruppe() = default;

    /// Tells the Welt its namespaces.
    virtual void Melde() = 0;
    /// All types of a namespace; `nummern` is what it told of it.
    virtual void LiesTypen(const Namensraum& raum, std::span<const uint32_t> nummern) = 0;
    virtual void LiesInnere(const Typ& typ) = 0;
    virtual void LiesBasen(const Typ& typ) = 0;
    virtual void LiesGlieder(const Typ& typ) = 0;
    virtual std::vector<AttributeData> Attribute(const Daten& von) = 0;
    /// Of a constant field, or of a parameter that may be left out.
    virtual std::optional<Festwert> Wert(const Glied& von) = 0;
    virtual bool OeffnetSichFuer(std::u16string_view name) = 0;
    /// `<member name="…">…</member>`, or nothing.
    virtual std::u16string Dokumentation(const Daten&) { return {}; }

protected:
    Baugruppe(class Welt& welt, std::u16string_view name);
    CSharp::Welt& welt_;
};

/// The references, or the sources above them.
class Welt final : public Objekt {
    TERVAN_KLASSE(Welt, Objekt, u"Tervan.CSharp")
public:
    explicit Welt(std::vector<Ref<MetadataReference>> verweise);
    Welt(Ref<Welt> unten, std::u16string name, std::vector<Ref<SyntaxTree>> baeume);
    ~Welt() override;

    const Ref<Welt>& Unten() const { return unten_; }
    const std::vector<Ref<SyntaxTree>>& Baeume() const { return baeume_; }
    const std::vector<std::unique_ptr<Baugruppe>>& Gruppen() const { return gruppen_; }
    const Baugruppe* Quellen() const { return unten_ ? gruppen_[0].get() : nullptr; }

    const std::vector<Ref<MetadataReference>>& Verweise() const { return verweise_; }

    /// Reading this symbol has cost too much; so whoever knows more than this Welt can do without it.
    void Beschuldige(const Daten& was) const;
    /// The path of its source, or the name of its library; empty while all is well.
    const std::u16string& Schuld() const { return schuld_; }

    // Finding ---------------------------------------------------------------

    Raumpaar Wurzel() const;
    Raumpaar Kind(Raumpaar raum, std::u16string_view name) const;
    Raumpaar Raum(std::u16string_view voll) const;
    /// The first type of a namespace with this name; others follow in Naechster.
    static const Typ* Erster(const Namensraum* raum, std::u16string_view name);
    static const std::vector<Typ*>& Typen(const Namensraum& raum);
    /// A top-level type that `von` may use; its own ones first.
    const Typ* Suche(Raumpaar raum, std::u16string_view name, size_t stelligkeit, const Baugruppe* von) const;
    const Typ* SucheMetaname(std::u16string_view name) const;
    const Typ* Spezial(SpecialType typ) const;

    static std::span<const Typ* const> Innere(const Typ& typ);
    static std::span<const Typ* const> Innere(const Typ& typ, std::u16string_view name);
    static const Typ* Basis(const Typ& typ);
    static std::span<const Typ* const> Schnittstellen(const Typ& typ);
    static std::vector<const Typ*> AlleSchnittstellen(const Typ& typ);
    static std::span<const Daten* const> Glieder(const Typ& typ);
    static std::span<const Daten* const> Glieder(const Typ& typ, std::u16string_view name);

    // Making ------------------------------------------------------------------

    static const Typ* Feld(const Typ& element, uint8_t rang);
    static const Typ* Zeiger(const Typ& element);
    const Typ* Nullbar(const Typ& wert) const; // Nullable<T>
    const Typ* Tupel(const std::vector<const Typ*>& teile) const;
    const Typ* Dynamisch() const;
    static const Typ* MitFrage(const Typ& typ, bool frage);
    /// A generic type with arguments. `aussen` is the type around it with its own ones.
    static const Typ* Wende(const Typ& definition, const Typ* aussen,
                            const std::vector<const Typ*>& argumente);
    /// `typ` as it is in `kontext`, whose type arguments take the place of parameters.
    static const Typ* Ersetze(const Typ* typ, const Typ& kontext);
    const Raumsicht* Sicht(Raumpaar raum, const Baugruppe* nur = nullptr) const;
    /// A type that could not be found.
    const Typ* Fehlend(std::u16string_view name) const;

    // For assemblies ------------------------------------------------------------

    Namensraum& LegeRaumAn(std::u16string_view voll);
    static void Nimm(const Namensraum& raum, Typ& typ);
    template <typename T>
    T* Neu(SymbolKind art) const {
        T* neu = vorrat_.Neu<T>();
        neu->Halter = this;
        neu->Kern = neu;
        neu->Art = art;
        return neu;
    }
    Vorrat& Speicher() const { return vorrat_; }

private:
    Namensraum& NeuerRaum(std::u16string_view voll);
    const Typ* Merke(Typ& neu) const;
    const Typ* Ersatztyp(SpecialType typ) const;
    static void LiesBasen(const Typ& typ);

    struct Typhash {
        size_t operator()(const Typ* typ) const;
    };
    struct Typgleich {
        bool operator()(const Typ* a, const Typ* b) const;
    };

    Ref<Welt> unten_;
    std::vector<Ref<SyntaxTree>> baeume_;
    std::vector<Ref<MetadataReference>> verweise_;
    mutable Vorrat vorrat_;
    std::deque<Namensraum> raeume_;
    std::unordered_map<std::u16string_view, Namensraum*> nachNamen_;
    std::vector<std::unique_ptr<Baugruppe>> gruppen_;
    mutable std::unordered_set<const Typ*, Typhash, Typgleich> gebaute_;
    mutable std::vector<const Raumsicht*> sichten_;
    mutable const Typ* spezielle_[static_cast<size_t>(SpecialType::NullableT) + 1] = {};
    mutable int tiefe_ = 0;
    mutable std::u16string schuld_;
};

inline const Welt& WeltVon(const Daten& daten) { return *static_cast<const Welt*>(daten.Halter); }

// What it takes to use something -----------------------------------------------------

bool IstZugreifbar(const Daten& glied, const Typ* von, const Baugruppe* vonGruppe);
bool IstAbgeleitet(const Typ& typ, const Typ& basis); // or the same; definitions count

} // namespace Tervan::CSharp
