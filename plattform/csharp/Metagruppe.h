/*
 * Declares the group of types that comes from a compiled assembly, along with the byte codes of
 * its signatures. The overridden methods are the steps by which a Welt has namespaces, types,
 * bases and members read; the private ones turn single rows and blobs into symbols. Lookups by row
 * share the vectors at the end, which the constructor sizes and the reading steps fill. An Umfeld
 * goes along with each signature, because type parameters appear there only as numbers.
 */
#pragma once

#include "plattform/csharp/Metadaten.h"
#include "plattform/csharp/Welt.h"

namespace Tervan::CSharp {

/// What a type in a signature begins with; below String it is one of Grundtypen.
namespace Signatur {
// These are the values of the metadata format and are compared with raw bytes, so they must not be
// renumbered.
enum Element : uint8_t {
    String = 0x0E,
    Zeiger = 0x0F,
    Verweis = 0x10,
    Wertklasse = 0x11,
    Klasse = 0x12,
    Var = 0x13,
    Feld = 0x14,
    Generisch = 0x15,
    IntPtr = 0x18,
    UIntPtr = 0x19,
    Funktion = 0x1B,
    Object = 0x1C,
    Reihe = 0x1D,
    MVar = 0x1E,
    ModReq = 0x1F,
    ModOpt = 0x20,
    Waechter = 0x41,
    Fest = 0x45,
    Type = 0x50,
    Enum = 0x55,
};
} // namespace Signatur
// The byte from the signature is the index, so order matters: 0x08 is Int32 and 0x0E, the last, is
// String. Entry 0 only fills the place.
inline constexpr SpecialType Grundtypen[] = {
    SpecialType::None,  SpecialType::Void,   SpecialType::Boolean, SpecialType::Char,   SpecialType::SByte,
    SpecialType::Byte,  SpecialType::Int16,  SpecialType::UInt16,  SpecialType::Int32,  SpecialType::UInt32,
    SpecialType::Int64, SpecialType::UInt64, SpecialType::Single,  SpecialType::Double, SpecialType::String};

/// An assembly that is there as bytes. What only itself can use is left out.
class Metagruppe final : public Baugruppe {
public:
    Metagruppe(CSharp::Welt& welt, const Metadaten& daten, std::u16string_view name,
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

private:
    /// Whose type parameters a signature means.
    struct Umfeld {
        // LiesTyp looks for Var from here outwards through Aussen, and for MVar in Methode. The
        // span only borrows its elements and stays empty outside generic methods.
        const Typ* In = nullptr;
        std::span<const Typ* const> Methode;
    };

    Typ* NeuerTyp(uint32_t zeile, const Typ* aussen);
    std::span<const Typ* const> Typparameter(Verweiszeile von, size_t ohne, const Daten& in);
    std::u16string_view Name(Tabelle tabelle, uint32_t zeile, int spalte) const;

    const Typ* TypVon(Verweiszeile ziel, const Umfeld& um);
    const Typ* TypVerweis(uint32_t zeile);
    const Typ* TypDefinition(uint32_t zeile);
    // Moves the reader behind the type it has read; tiefe is passed on by its own recursion only.
    const Typ* LiesTyp(Byteleser& signatur, const Umfeld& um, int tiefe = 0);
    const Typ* Angewandt(const Typ& definition, std::span<const Typ* const> argumente) const;
    /// Over modifiers and "ref"; tells what it saw.
    const Typ* LiesWerttyp(Byteleser& signatur, const Umfeld& um, bool& verweis,
                           std::u16string_view& modifikator);

    Glied* NeuesGlied(SymbolKind art, const Typ& typ, Tabelle tabelle, uint32_t zeile, int namensspalte);
    Glied* LiesMethode(const Typ& typ, uint32_t zeile);
    void LiesParameter(Glied& methode, Byteleser& signatur, uint32_t anzahl, const Umfeld& um);
    void LiesEigenschaft(const Typ& typ, uint32_t zeile, std::vector<const Daten*>& glieder);
    void LiesEreignis(const Typ& typ, uint32_t zeile, std::vector<const Daten*>& glieder);
    Glied* Zugreifer(Verweiszeile von, uint16_t art, const Typ& typ);

    template <typename F>
    void JedesAttribut(Verweiszeile von, F ruf); // (name, blob, row of the constructor)
    bool HatAttribut(Verweiszeile von, std::string_view name);
    const Typ* MitFragen(const Typ* typ, Verweiszeile von, const Typ& in, uint32_t methode = 0);
    uint8_t Fragenkontext(Verweiszeile von);
    const Typ* SetzeFragen(const Typ* typ, std::span<const uint8_t> fragen, size_t& i);
    const Typ* SetzeArgumentfragen(const Typ* typ, std::span<const uint8_t> fragen, size_t& i);
    Festwert LiesAttributwert(Byteleser& blob, const Typ& typ, int tiefe);
    const Typ* LiesAttributtyp(Byteleser& blob, int tiefe);
    const Typ* Typnamens(std::u16string_view name);

    // Only a reference, so the metadata must live at least as long as this group.
    const Metadaten& m_;
    Ref<DocumentationProvider> dokumentation_;
    // The namespaces with the rows of their outer types; Melde hands out the positions as numbers.
    std::vector<std::pair<std::u16string_view, std::vector<uint32_t>>> raeume_;
    // Null until NeuerTyp has made the type, and for good if the type is left out.
    std::vector<Typ*> typen_;                           // by rows
    // 0 marks a type that is not nested; otherwise the value is smaller than the index.
    std::vector<uint32_t> aussen_;                      // rows of the types around them
    std::vector<std::pair<uint32_t, uint32_t>> innere_; // the same by the outer ones
    // Null means not looked up yet; a failed search leaves its Fehlend type here.
    std::vector<const Typ*> verweise_;
    std::optional<std::vector<std::u16string>> freunde_;
};

} // namespace Tervan::CSharp
