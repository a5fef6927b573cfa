/*
 * Decodes the custom attributes and constants of a compiled assembly from its metadata tables.
 * JedesAttribut walks the attribute rows of one element and hands name, blob, class and
 * constructor to a callback; the questions about nullability, friends and decimal constants are
 * built on it. Attribute and Wert lead to LiesAttributwert, which reads one value by its type from
 * a Byteleser. Reading moves that Byteleser forward, so the order of the calls has to follow the
 * format.
 */
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "plattform/csharp/Dokumentation.h"
#include "plattform/csharp/Metagruppe.h"

#include <algorithm>

/// Constants and attributes of assemblies.
namespace Tervan::CSharp {

using namespace Signatur;

namespace {
constexpr int MaxTiefe = 50; // of arrays in values
} // namespace

// The rows of one parent lie together, so Suche gives a half-open range. The name comes without
// its namespace and is empty for a class given as TypeSpec, so callbacks that look for a fixed
// name pass over generic attributes.
template <typename F>
void Metagruppe::JedesAttribut(Verweiszeile von, F ruf) {
    if (!von)
        return;
    auto [erste, ende] = m_.Suche(Tabelle::CustomAttribute, 0, von);
    for (uint32_t i = erste; i < ende; i++) {
        Verweiszeile konstruktor = m_.Ziel(Tabelle::CustomAttribute, i, 1), klasse;
        if (konstruktor.Tabelle == Tabelle::MemberRef) {
            klasse = m_.Ziel(Tabelle::MemberRef, konstruktor.Zeile, 0);
        } else if (konstruktor.Tabelle == Tabelle::MethodDef) {
            // TypeDef rows hold just the first of their methods, so the owner is searched by
            // halves. With first methods 1, 4, 4, 9 and constructor 5, mitte 3 moves a to 3, then
            // mitte 4 moves b to 3: row 3, as row 2 has no methods. Rounding mitte up keeps a =
            // mitte from standing still.
            uint32_t a = 1, b = m_.Zeilen(Tabelle::TypeDef); // the last type whose methods begin before it
            while (a < b) {
                uint32_t mitte = (a + b + 1) / 2;
                if (m_.Zahl(Tabelle::TypeDef, mitte, 5) <= konstruktor.Zeile)
                    a = mitte;
                else
                    b = mitte - 1;
            }
            klasse = {Tabelle::TypeDef, a};
        }
        std::string_view name =
            klasse.Tabelle == Tabelle::TypeSpec ? "" : m_.Utf8(klasse.Tabelle, klasse.Zeile, 1);
        ruf(name, m_.Blob(Tabelle::CustomAttribute, i, 2), klasse, konstruktor);
    }
}

bool Metagruppe::HatAttribut(Verweiszeile von, std::string_view gesucht) {
    bool hat = false;
    JedesAttribut(von, [&](std::string_view name, auto&&...) { hat |= name == gesucht; });
    return hat;
}

uint8_t Metagruppe::Fragenkontext(Verweiszeile von) {
    uint8_t wert = 0;
    JedesAttribut(von, [&](std::string_view name, std::span<const uint8_t> blob, auto&&...) {
        if (name == "NullableContextAttribute" && blob.size() > 2)
            wert = blob[2];
    });
    return wert;
}

/// Which references may be null stands in an attribute, a byte for each; or once for a whole method or type.
const Typ* Metagruppe::MitFragen(const Typ* typ, Verweiszeile von, const Typ& in, uint32_t methode) {
    std::vector<uint8_t> fragen;
    JedesAttribut(von, [&](std::string_view name, std::span<const uint8_t> blob, auto&&...) {
        if (name != "NullableAttribute" || blob.size() < 3)
            return;
        // One byte, or a counted array of them; then the number of named arguments.
        if (blob.size() == 5)
            fragen = {blob[2]};
        else if (blob.size() > 8)
            fragen.assign(blob.begin() + 6, blob.end() - 2);
    });
    // Without an attribute of its own, the element takes the context of the method, else of the
    // nearest type outwards that has one. The single byte then stands for every reference in the
    // type.
    if (fragen.empty()) {
        uint8_t kontext = methode ? Fragenkontext({Tabelle::MethodDef, methode}) : 0;
        for (const Typ* t = &in; t && !kontext; t = t->Aussen)
            kontext = Fragenkontext({Tabelle::TypeDef, t->Token});
        fragen = {kontext};
    }
    if (std::ranges::find(fragen, 2) == fragen.end())
        return typ;
    size_t i = 0;
    return SetzeFragen(typ, fragen, i);
}

// Walks the type in the order in which the bytes were written: the type itself, then its element
// or arguments, with i shared by the whole recursion. A lone byte counts for all positions. For
// string[]? the bytes 2, 1 mark the array and leave the string.
const Typ* Metagruppe::SetzeFragen(const Typ* typ, std::span<const uint8_t> fragen, size_t& i) {
    const bool wert = typ->Form == TypeKind::Struct || typ->Form == TypeKind::Enum;
    bool frage = false;
    // A generic struct takes a byte although it cannot be marked; leaving it out would shift the
    // bytes behind it. Plain structs, enums and Nullable<T> take none.
    if (!wert || (typ->IstGenerisch() && typ->Spezial != SpecialType::NullableT)) {
        uint8_t f = fragen.size() == 1 ? fragen[0] : i < fragen.size() ? fragen[i] : 0;
        i++;
        frage = f == 2 && !wert;
    }
    typ = typ->Form == TypeKind::Array ? Welt::Feld(*SetzeFragen(typ->Element, fragen, i), typ->Rang)
                                       : SetzeArgumentfragen(typ, fragen, i);
    return Welt::MitFrage(*typ, frage);
}

/// Those of the types around it come first.
const Typ* Metagruppe::SetzeArgumentfragen(const Typ* typ, std::span<const uint8_t> fragen, size_t& i) {
    if (!typ || !typ->IstGenerisch())
        return typ;
    // The outer type takes no byte of its own, just its arguments do, which is why this calls
    // itself and not SetzeFragen.
    const Typ* aussen = SetzeArgumentfragen(typ->Aussen, fragen, i);
    std::vector<const Typ*> argumente;
    for (const Typ* a : typ->Argumente)
        argumente.push_back(SetzeFragen(a, fragen, i));
    return Welt::Wende(*typ->Definition, aussen, argumente);
}

std::vector<AttributeData> Metagruppe::Attribute(const Daten& von) {
    Verweiszeile ziel;
    if (von.Art == SymbolKind::Assembly) {
        ziel = {Tabelle::Assembly, 1};
    } else if (von.Art == SymbolKind::NamedType) {
        ziel = {Tabelle::TypeDef, static_cast<const Typ&>(von).Definition->Token};
    } else if (von.Art != SymbolKind::TypeParameter) {
        Tabelle tabelle = von.Art == SymbolKind::Field      ? Tabelle::Field
                          : von.Art == SymbolKind::Property ? Tabelle::Property
                          : von.Art == SymbolKind::Event    ? Tabelle::Event
                          : von.Art == SymbolKind::Method   ? Tabelle::MethodDef
                                                            : Tabelle::Param;
        ziel = {tabelle, static_cast<const Glied&>(von).Token};
    }
    std::vector<AttributeData> alle;
    JedesAttribut(ziel, [&](std::string_view, std::span<const uint8_t> blob, Verweiszeile klasse,
                            Verweiszeile konstruktor) {
        const Typ* typ = TypVon(klasse, {});
        if (typ->Form == TypeKind::Error)
            return;
        AttributeData a{.AttributeClass = INamedTypeSymbol(typ)};
        bool eigen = konstruktor.Tabelle == Tabelle::MethodDef;
        // The signature tells how to read the values, so both are walked in step, behind the
        // calling convention and the prolog. For Obsolete("x", true) the signature 20 02 01 0E 02
        // gives two parameters, void, string, bool, and the blob 01 00 01 78 01 00 00 gives "x",
        // true and no named arguments.
        Byteleser signatur(m_.Blob(konstruktor.Tabelle, konstruktor.Zeile, eigen ? 4 : 2), 1), werte(blob, 2);
        uint32_t anzahl = signatur.Gepackt();
        LiesTyp(signatur, {typ, {}});
        for (; anzahl && !signatur.IstEnde(); anzahl--)
            a.ConstructorArguments.push_back(
                AlsKonstante(LiesAttributwert(werte, *LiesTyp(signatur, {typ, {}}), 0)));
        for (uint16_t n = werte.U16(); n && !werte.IstEnde(); n--) {
            werte.U8();
            const Typ* art = LiesAttributtyp(werte, 0);
            auto name = werte.Teil(werte.Gepackt());
            std::u16string text = VonUtf8(AlsZeichen(name));
            a.NamedArguments.emplace_back(std::move(text), AlsKonstante(LiesAttributwert(werte, *art, 0)));
        }
        alle.push_back(std::move(a));
    });
    return alle;
}

// The assembly behind the comma is dropped, so "N.A+B, X" is looked up as N.A+B. What is not found
// is handed to Fehlend with its full text.
const Typ* Metagruppe::Typnamens(std::u16string_view name) {
    // "N.A+B, Assembly, Version=…"; those with type arguments are not looked up.
    const Typ* typ =
        name.find(u'[') == name.npos ? welt_.SucheMetaname(Trimme(name.substr(0, name.find(u',')))) : nullptr;
    return typ ? typ : welt_.Fehlend(welt_.Speicher().Text(name));
}

const Typ* Metagruppe::LiesAttributtyp(Byteleser& blob, int tiefe) {
    uint8_t art = blob.U8();
    if (art == Reihe && tiefe < MaxTiefe)
        return Welt::Feld(*LiesAttributtyp(blob, tiefe + 1), 1);
    if (art == Enum) {
        auto name = blob.Teil(blob.Gepackt());
        return Typnamens(VonUtf8(AlsZeichen(name)));
    }
    if (art == Type)
        return Typnamens(u"System.Type");
    return art && art < std::size(Grundtypen) ? welt_.Spezial(Grundtypen[art])
                                              : welt_.Spezial(SpecialType::Object);
}

Festwert Metagruppe::LiesAttributwert(Byteleser& blob, const Typ& typ, int tiefe) {
    if (tiefe > MaxTiefe || blob.IstEnde())
        return {&typ, {}};
    auto text = [&]() -> std::optional<std::u16string> {
        // 0xFF at the front means null and is consumed; another first byte belongs to the packed
        // length, so it is tried on a copy.
        Byteleser vorn = blob;
        if (vorn.U8() == 0xFF) {
            blob = vorn;
            return std::nullopt;
        }
        auto bytes = blob.Teil(blob.Gepackt());
        return VonUtf8(AlsZeichen(bytes));
    };
    if (typ.Form == TypeKind::Array) {
        uint32_t anzahl = blob.U32();
        if (anzahl == 0xFFFF'FFFF)
            return {&typ, {}};
        std::vector<Festwert> werte;
        for (; anzahl && !blob.IstEnde(); anzahl--)
            werte.push_back(LiesAttributwert(blob, *typ.Element, tiefe + 1));
        return {&typ, std::move(werte)};
    }
    if (typ.Form == TypeKind::Enum) {
        // Called for its effect: the underlying type in Element is set when the bases are read.
        // The number keeps the enum as its type.
        Welt::Basis(typ);
        return {&typ, LiesAttributwert(blob, *typ.Element, tiefe + 1).Wert};
    }
    switch (typ.Spezial) {
    case SpecialType::Boolean:
        return {&typ, blob.U8() != 0};
    case SpecialType::Char:
        return {&typ, static_cast<char16_t>(blob.U16())};
    case SpecialType::SByte:
        return {&typ, int64_t{blob.Lies<int8_t>()}};
    case SpecialType::Byte:
        return {&typ, uint64_t{blob.U8()}};
    case SpecialType::Int16:
        return {&typ, int64_t{blob.Lies<int16_t>()}};
    case SpecialType::UInt16:
        return {&typ, uint64_t{blob.U16()}};
    case SpecialType::Int32:
        return {&typ, int64_t{blob.Lies<int32_t>()}};
    case SpecialType::UInt32:
        return {&typ, uint64_t{blob.U32()}};
    case SpecialType::Int64:
        return {&typ, blob.Lies<int64_t>()};
    case SpecialType::UInt64:
        return {&typ, blob.Lies<uint64_t>()};
    case SpecialType::Single:
        return {&typ, blob.Lies<float>()};
    case SpecialType::Double:
        return {&typ, blob.Lies<double>()};
    case SpecialType::Object:
        return LiesAttributwert(blob, *LiesAttributtyp(blob, tiefe + 1), tiefe + 1);
    default:
        break;
    }
    std::optional<std::u16string> wert = text();
    if (!wert)
        return {&typ, {}};
    if (typ.Spezial == SpecialType::String)
        return {&typ, std::move(*wert)};
    return {&typ, Typnamens(*wert)};
}

// Strings and constants of primitive type stand in the Constant table; decimals have no code there
// and come from an attribute. Nothing is returned when neither is present, which differs from a
// Festwert without content, as for null.
std::optional<Festwert> Metagruppe::Wert(const Glied& g) {
    Verweiszeile von{g.Art == SymbolKind::Parameter ? Tabelle::Param : Tabelle::Field, g.Token};
    auto [zeile, ende] = m_.Suche(Tabelle::Constant, 1, von);
    if (zeile < ende) {
        auto blob = m_.Blob(Tabelle::Constant, zeile, 2);
        uint8_t art = static_cast<uint8_t>(m_.Zahl(Tabelle::Constant, zeile, 0));
        // Strings here are UTF-16 without a length, unlike those in attributes; so the size of the
        // blob decides, and an odd last byte is dropped.
        if (art == String) {
            std::u16string text(blob.size() / 2, u'\0');
            if (!text.empty())
                std::memcpy(text.data(), blob.data(), text.size() * 2);
            return Festwert{g.Typ, std::move(text)};
        }
        Byteleser leser(blob);
        if (art == Klasse || !art || art >= std::size(Grundtypen))
            return Festwert{g.Typ, {}};
        return Festwert{g.Typ, LiesAttributwert(leser, *welt_.Spezial(Grundtypen[art]), 0).Wert};
    }
    std::optional<Festwert> wert;
    JedesAttribut(von, [&](std::string_view name, std::span<const uint8_t> blob, auto&&...) {
        if (name != "DecimalConstantAttribute")
            return;
        Byteleser b(blob, 2);
        Dezimalwert d{.Stellen = b.U8(), .Minus = b.U8() != 0};
        d.Hoch = b.U32();
        // Read into a variable first, since the two sides of | have no fixed order. 1.5 comes as
        // scale 1, sign 0, high 0, middle 0, low 15.
        uint64_t mitte = b.U32();
        d.Niedrig = mitte << 32 | b.U32();
        wert = Festwert{g.Typ, d};
    });
    return wert;
}

std::u16string Metagruppe::Dokumentation(const Daten& von) {
    std::u16string id = dokumentation_ ? DokuId(von) : u"";
    return id.empty() ? id : dokumentation_->GetDocumentation(id);
}

bool Metagruppe::OeffnetSichFuer(std::u16string_view name) {
    if (!freunde_) {
        // Created before the search, so an assembly without friends is also searched just once.
        // "Probe, PublicKey=…" is kept as "Probe" and compared without regard to ASCII case.
        freunde_.emplace();
        JedesAttribut(
            {Tabelle::Assembly, 1}, [&](std::string_view art, std::span<const uint8_t> blob, auto&&...) {
                if (art != "InternalsVisibleToAttribute")
                    return;
                Byteleser b(blob, 2);
                auto text = b.Teil(b.Gepackt());
                std::u16string freund = VonUtf8(AlsZeichen(text));
                freunde_->emplace_back(Trimme(std::u16string_view(freund).substr(0, freund.find(u','))));
            });
    }
    return std::ranges::any_of(*freunde_,
                               [&](const auto& f) { return Gleich(f, name, GrossKlein::EgalAscii); });
}

} // namespace Tervan::CSharp
