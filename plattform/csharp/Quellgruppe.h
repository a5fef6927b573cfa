#pragma once

#include "plattform/csharp/Welt.h"

namespace Tervan::CSharp {

/// Where a name stands.
struct Bindungsort {
    const SyntaxTree* Baum = nullptr;
    const Namensraumerklaerung* Raum = nullptr;
    const Typ* In = nullptr;                       // the innermost type around it, a definition
    std::span<const Typ* const> Methodenparameter; // type parameters of the method
    bool OhneBasen = false;  // in the list of bases, the members of this very type are not known yet
    bool OhneUsings = false; // nor are, in a "using", the others beside it
};

/// What a name means: a type, or a namespace.
struct Bedeutung {
    const CSharp::Typ* Typ = nullptr;
    Raumpaar Raum;
    explicit operator bool() const { return Typ || Raum; }
};

struct Attributargument {
    std::u16string_view Name; // of "name: …" and "Name = …"
    bool Zuweisung = false;   // the latter
    std::optional<Festwert> Wert;
};

/// An assembly made of sources.
class Quellgruppe final : public Baugruppe {
public:
    Quellgruppe(CSharp::Welt& welt, std::u16string_view name, std::vector<const SyntaxTree*> baeume,
                Ref<DocumentationProvider> dokumentation);

    void Melde() override;
    void LiesTypen(const Namensraum& raum, std::span<const uint32_t> nummern) override;
    void LiesInnere(const Typ& typ) override;
    void LiesBasen(const Typ& typ) override;
    void LiesGlieder(const Typ& typ) override;
    std::vector<AttributeData> Attribute(const Daten& von) override;
    std::optional<Festwert> Wert(const Glied& von) override;
    bool OeffnetSichFuer(std::u16string_view name) override;
    std::u16string Dokumentation(const Daten& von) override;

    // Names ---------------------------------------------------------------------

    const CSharp::Welt& Welt() const { return welt_; }
    /// Never none: what can't be found is a type of its own kind.
    const Typ* Binde(const Typausdruck* ausdruck, const Bindungsort& ort);
    Bedeutung Deute(const Typausdruck& ausdruck, const Bindungsort& ort);
    Bedeutung SucheNamen(std::u16string_view name, size_t stelligkeit, const Bindungsort& ort);
    /// A nested type of `typ` or of its bases, as `ort` may use it.
    const Typ* SucheInneren(const Typ& typ, std::u16string_view name, size_t stelligkeit,
                            const Bindungsort& ort);
    /// The types whose static members a place sees by "using static", nearest first.
    std::vector<const Typ*> StatischeTypen(const Bindungsort& ort);

    static Quellgruppe& Von(const Compilation& kompilation) {
        return *static_cast<Quellgruppe*>(
            const_cast<Daten*>(static_cast<const Daten*>(kompilation.Assembly().Daten())));
    }
    /// What is around an offset of one of the sources.
    Bindungsort OrtBei(const SyntaxTree& baum, int32_t stelle) const;
    const Typ* TypVon(const Typerklaerung& syntax) const;
    static Bindungsort OrtVon(const Typ& typ, const Typteil& teil) {
        return {teil.Baum, teil.Syntax->Raum, &typ};
    }
    static Bindungsort OrtVon(const Daten& glied);

private:
    struct Alias {
        const Usingerklaerung* Syntax;
        Bindungsort Ort;
        Bedeutung Ziel; // once somebody has found it
    };
    struct Usings {
        std::unordered_map<std::u16string_view, Alias> aliase;
        std::vector<Raumpaar> raeume;
        std::vector<const Typ*> statische;
    };

    Typ* NeuerTyp(const std::vector<Typteil>& teile, const Typ* aussen);
    std::vector<Typ*> NeueTypen(const std::vector<Typteil>& teile, const Typ* aussen);
    std::span<const Typ* const> Typparameter(std::span<const Typparametererklaerung> syntax,
                                             std::span<const Grenzerklaerung> grenzen, const Daten& in);
    void LiesGrenzen(const Typ& parameter);
    using Namen = std::unordered_set<std::u16string_view>;
    void LiesTeil(const Typ& typ, const Typteil& teil, const Namen& eigene,
                  std::vector<const Daten*>& glieder);
    Glied* NeuesGlied(SymbolKind art, const Typ& typ, const Typteil& teil, const Gliederklaerung* syntax);
    void LiesMethode(Glied& g, const Bindungsort& ort);
    void LiesSchnittstelle(Glied& g, const Bindungsort& ort);
    void Parameter(Glied& g, std::span<const Parametererklaerung> syntax, const Bindungsort& ort);
    const Glied* Zugreifer(const Glied& eigenschaft, const Zugriff& zugriff, bool setzt);
    void Hauptkonstruktor(const Typ& typ, const Typteil& teil, const Namen& eigene,
                          std::vector<const Daten*>& glieder);
    void Gemachtes(const Typ& typ, std::vector<const Daten*>& glieder);

    Usings& UsingsVon(const SyntaxTree* baum, const Namensraumerklaerung& raum);
    void NimmUsing(Usings& usings, const Usingerklaerung& syntax, const Bindungsort& ort);
    Bedeutung SucheImRaum(const Namensraumerklaerung& raum, std::u16string_view name, size_t stelligkeit,
                          const Bindungsort& ort);
    Bedeutung Wende(Bedeutung was, const Typausdruck& ausdruck, const Bindungsort& ort);
    std::optional<Festwert> LiesWert(const Glied& g);
    Festwert Nachfolger(const Glied& g);
    void LiesAttribute(std::span<const Attributausdruck> syntax, const Bindungsort& ort,
                       std::u16string_view ziel, std::vector<AttributeData>& alle);
    const Typ* Attributklasse(const Typausdruck& ausdruck, const Bindungsort& ort);
    static Festwert Benannter(const Typ& klasse, const Attributargument& arg);
    static void WaehleKonstruktor(const Typ& klasse, const std::vector<Attributargument>& argumente,
                                  AttributeData& daten);
    static bool Verteile(const Glied& konstruktor, const std::vector<const Attributargument*>& gegebene,
                         bool lose, int& rang, std::vector<Festwert>& werte);

    std::vector<const SyntaxTree*> baeume_;
    std::vector<std::pair<const SyntaxTree*, const Namensraumerklaerung*>> raeume_;
    std::vector<std::pair<const Usingerklaerung*, const SyntaxTree*>> globale_;
    std::unordered_map<const Typerklaerung*, const Typ*> typen_; // that were read, by each of their parts
    std::unordered_map<const Namensraumerklaerung*, Usings> usings_;
    std::optional<std::vector<std::u16string>> freunde_;
    std::unordered_map<const Glied*, std::optional<Festwert>> werte_;
    Ref<DocumentationProvider> dokumentation_;
    size_t letzterWert_ = 0; // where to look first for the member before another
    int tiefe_ = 0;
};

} // namespace Tervan::CSharp
