#pragma once

#include "plattform/csharp/Symbole.h"
#include "plattform/csharp/Vorrat.h"
#include "plattform/csharp/Zerleger.h"

#include <mutex>

/// The declarations of a text, as they stand there. Names are not looked up yet.
namespace Tervan::CSharp {

struct Typausdruck {
    enum class Form : uint8_t { Name, Wort, Feld, Zeiger, Nullbar, Tupel, Verweis, Fehler };
    Form Art = Form::Fehler;
    Schluesselwort Wort = Schluesselwort::None; // "int"
    uint8_t Rang = 1;
    bool Alias = false; // "links::Name"; without `Links` it is "global"
    int32_t Ort = 0;
    std::u16string_view Name;
    const Typausdruck* Links = nullptr;            // what stands before the "."; the type of the elements
    std::span<const Typausdruck* const> Argumente; // also of a tuple; empty ones in "List<>"
};

enum Modifikator : uint32_t {
    ModPublic = 1,
    ModPrivate = 2,
    ModProtected = 4,
    ModInternal = 8,
    ModStatic = 16,
    ModAbstract = 32,
    ModSealed = 64,
    ModVirtual = 128,
    ModOverride = 256,
    ModReadonly = 512,
    ModConst = 1024,
    ModPartial = 2048,
    ModExtern = 4096,
    ModFile = 8192,
    ModRef = 16384,
    ModNew = 32768,
    ModSonst = 65536,
};

struct Attributausdruck {
    const Typausdruck* Typ;
    std::u16string_view Ziel; // "return" of [return: …]
    int32_t Argumente = -1;   // where the "(" stands
};

struct Typparametererklaerung {
    enum class Varianz : uint8_t { Keine, In, Out };
    std::u16string_view Name;
    TextSpan Ort;
    Varianz Richtung = Varianz::Keine;
    std::span<const Attributausdruck> Attribute;
};

struct Grenzerklaerung { // "where T : class, I, new()"
    std::u16string_view Name;
    bool Klasse = false, Wert = false, Konstruktor = false;
    std::span<const Typausdruck* const> Typen;
};

struct Parametererklaerung {
    std::u16string_view Name;
    TextSpan Ort;
    const Typausdruck* Typ;
    CSharp::RefKind Art = RefKind::None;
    bool Params = false, This = false;
    int32_t Vorgabe = -1; // where the expression begins
    std::span<const Attributausdruck> Attribute;
};

struct Zugriff { // an accessor
    bool Da = false, Init = false;
    uint32_t Modifikatoren = 0;
};

struct Typerklaerung;

struct Gliederklaerung {
    MemberDeclaration::Art Art;
    uint32_t Modifikatoren = 0;
    bool Umwandlung = false, Feldartig = false, MitRumpf = false,
         Fest = false;        // operator of conversion; event; "fixed a[3]"
    std::u16string_view Name; // of operators "+", "implicit", "checked -"
    TextSpan Bezeichner;
    TextSpan Ganz;
    const Typausdruck* Typ = nullptr;
    const Typausdruck* Schnittstelle = nullptr; // of explicit ones
    std::span<const Attributausdruck> Attribute;
    std::span<const Typparametererklaerung> Typparameter;
    std::span<const Parametererklaerung> Parameter;
    std::span<const Grenzerklaerung> Bedingungen;
    Zugriff Get, Set;
    int32_t Rumpf = -1;                   // where the code begins: "{", "=>", or ":" of a constructor
    int32_t Wert = -1;                    // where the expression behind "=" begins
    const Typerklaerung* Innen = nullptr; // of nested types
};

struct Usingerklaerung {
    bool Global = false, Statisch = false;
    std::u16string_view Alias;
    const Typausdruck* Ziel;
};

/// The whole file is one, too, without a name.
struct Namensraumerklaerung {
    std::u16string_view Voll; // "A.B.C" of "namespace B.C" in "A"
    const Namensraumerklaerung* Aussen = nullptr;
    TextSpan Ganz;
    std::span<const Usingerklaerung> Usings;
    std::span<const Typerklaerung* const> Typen;
};

struct Typerklaerung {
    TypeKind Art;
    bool Record = false, MitParametern = false; // a primary constructor
    uint32_t Modifikatoren = 0;
    std::u16string_view Name;
    TextSpan Bezeichner;
    TextSpan Ganz;
    int32_t Auf = -1, Zu = -1; // the braces
    const Namensraumerklaerung* Raum = nullptr;
    const Typerklaerung* Aussen = nullptr;
    const Typausdruck* Rueckgabe = nullptr; // of delegates
    std::span<const Attributausdruck> Attribute;
    std::span<const Typparametererklaerung> Typparameter;
    std::span<const Parametererklaerung> Parameter;
    std::span<const Grenzerklaerung> Bedingungen;
    std::span<const Typausdruck* const> Basen;
    std::span<const Gliederklaerung* const> Glieder;
};

struct Quelldatei {
    Quelldatei(std::u16string_view text, const ParseOptions& optionen);

    std::u16string_view Text;
    Vorrat Speicher;
    CSharp::Direktiven Direktiven;
    std::vector<const Namensraumerklaerung*> Raeume; // the file first
    std::vector<const Typerklaerung*> Typen;         // all, by the places of their names
    std::span<const Attributausdruck> Attribute;     // [assembly: …]
    std::vector<Direktiven::Fehler> Fehler;

    /// Offsets at which lines begin.
    const std::vector<int32_t>& Zeilen() const;

private:
    mutable std::once_flag gezaehlt_;
    mutable std::vector<int32_t> zeilen_;
};

} // namespace Tervan::CSharp
