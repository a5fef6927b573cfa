#pragma once

#include "basis/speicher/Bytes.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

/// Assemblies and their portable debug files, as bytes. Everything that they claim is checked: what points
/// outside reads as 0 or nothing.
namespace Tervan::CSharp {

/// Reads on and on. Behind the end there are zeros.
class Byteleser {
public:
    explicit Byteleser(std::span<const uint8_t> daten, size_t ab = 0) : daten_(daten), stelle_(ab) {}

    size_t Stelle() const { return stelle_; }
    bool IstEnde() const { return stelle_ >= daten_.size(); }
    void Ueberspringe(size_t n) { stelle_ += n; }
    template <typename T>
    T Lies() { // least significant byte first
        T wert{};
        if (stelle_ <= daten_.size() && daten_.size() - stelle_ >= sizeof(T))
            std::memcpy(&wert, daten_.data() + stelle_, sizeof(T));
        stelle_ += sizeof(T);
        return wert;
    }
    uint8_t U8() { return Lies<uint8_t>(); }
    uint16_t U16() { return Lies<uint16_t>(); }
    uint32_t U32() { return Lies<uint32_t>(); }
    uint32_t Gepackt(); // of one, two or four bytes
    std::span<const uint8_t> Teil(size_t n);

private:
    std::span<const uint8_t> daten_;
    size_t stelle_;
};

using Guid = std::array<uint8_t, 16>;

// clang-format off
enum class Tabelle : uint8_t {
    Module, TypeRef, TypeDef, FieldPtr, Field, MethodPtr, MethodDef, ParamPtr, Param, InterfaceImpl, MemberRef, Constant,
    CustomAttribute, FieldMarshal, DeclSecurity, ClassLayout, FieldLayout, StandAloneSig, EventMap, EventPtr, Event,
    PropertyMap, PropertyPtr, Property, MethodSemantics, MethodImpl, ModuleRef, TypeSpec, ImplMap, FieldRVA, EncLog, EncMap,
    Assembly, AssemblyProcessor, AssemblyOS, AssemblyRef, AssemblyRefProcessor, AssemblyRefOS, File, ExportedType,
    ManifestResource, NestedClass, GenericParam, MethodSpec, GenericParamConstraint,
    Document = 0x30, MethodDebugInformation, LocalScope, LocalVariable, LocalConstant, ImportScope, StateMachineMethod,
    CustomDebugInformation, Anzahl
};
// clang-format on

/// A row of some table; 0 is none.
struct Verweiszeile {
    CSharp::Tabelle Tabelle = CSharp::Tabelle::Module;
    uint32_t Zeile = 0;
    explicit operator bool() const { return Zeile != 0; }
    bool operator==(const Verweiszeile&) const = default;
};

/// The tables of an assembly or of a portable debug file. Rows count from 1, columns from 0, both in the
/// order of the published standards.
class Metadaten {
public:
    /// `daten` is an assembly, or a debug file. Nothing when it is neither.
    static std::optional<Metadaten> Lies(Bytes daten);

    uint32_t Zeilen(Tabelle tabelle) const { return Kopf(tabelle).zeilen; }
    uint32_t Zahl(Tabelle tabelle, uint32_t zeile, int spalte) const;
    std::string_view Utf8(Tabelle tabelle, uint32_t zeile, int spalte) const;
    std::u16string Text(Tabelle tabelle, uint32_t zeile, int spalte) const;
    std::span<const uint8_t> Blob(Tabelle tabelle, uint32_t zeile, int spalte) const;
    std::span<const uint8_t> Blob(uint32_t ort) const; // some blobs name others
    std::optional<Guid> LiesGuid(Tabelle tabelle, uint32_t zeile, int spalte) const;
    /// Of columns that lead to one of several tables.
    Verweiszeile Ziel(Tabelle tabelle, uint32_t zeile, int spalte) const;

    struct Bereich {
        uint32_t Von = 1, Bis = 1; // without the last one
    };
    /// The rows whose column leads to `ziel`, in a table that is ordered by it.
    Bereich Suche(Tabelle tabelle, int spalte, Verweiszeile ziel) const;
    /// The rows of another table that belong to one, up to those of the next: fields of a type, parameters of
    /// a method.
    Bereich Liste(Tabelle tabelle, uint32_t zeile, int spalte, Tabelle in) const;

    /// Of a debug file its own, of an assembly that of the one which belongs to it.
    const std::optional<Guid>& Kennung() const { return kennung_; }
    bool IstDebugdatei() const { return debug_; }

private:
    struct Tabellenkopf {
        uint32_t zeilen = 0;
        uint32_t breite = 0;
        size_t ort = 0;
        std::array<uint8_t, 10> spalten{}; // where they begin
    };
    const Tabellenkopf& Kopf(Tabelle t) const { return tabellen_[static_cast<size_t>(t)]; }
    bool LiesAssembly();
    bool LiesWurzel(std::span<const uint8_t> wurzel);
    bool LiesTabellen(std::span<const uint8_t> strom, const std::array<uint32_t, 64>& fremde);
    void LiesKennung(std::span<const uint8_t> verzeichnis, auto&& ort);
    uint8_t Breite(uint8_t art, const std::array<uint32_t, 64>& zeilen) const;

    Bytes daten_;
    std::span<const uint8_t> tabellenstrom_, texte_, blobs_, guids_;
    uint8_t heapgroessen_ = 0;
    bool debug_ = false;
    std::optional<Guid> kennung_;
    std::array<Tabellenkopf, static_cast<size_t>(Tabelle::Anzahl)> tabellen_{};
};

} // namespace Tervan::CSharp
