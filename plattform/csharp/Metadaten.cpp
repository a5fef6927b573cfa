/*
 * Finds the tables and heaps inside an assembly or a bare metadata file and answers questions
 * about single cells and ranges of rows. Lies starts at the program headers or directly at the
 * metadata root; LiesWurzel locates the streams, and LiesTabellen then works out from the row
 * counts how wide each column is and where each table begins. After that nothing changes: readers
 * that take a row and a column get the cell through Zahl and follow it into a heap or to another
 * table.
 */
#include "plattform/csharp/Metadaten.h"

#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

// A column holds a number, a place in one of the heaps, the row of one table, or the row of one of several.
enum Spaltenart : uint8_t { U2 = 0xF0, U4, S, G, B, Ende = 0xFF, Mehrere = 0x80 };
// The order has to match Auswahlen, which is indexed with the value less Mehrere. Values below
// 0x80 stand for a table itself.
enum Auswahl : uint8_t {
    TypeDefOrRef = Mehrere,
    HasConstant,
    HasCustomAttribute,
    HasFieldMarshal,
    HasDeclSecurity,
    MemberRefParent,
    HasSemantics,
    MethodDefOrRef,
    MemberForwarded,
    Implementation,
    CustomAttributeType,
    ResolutionScope,
    TypeOrMethodDef,
    HasCustomDebugInformation,
};

constexpr uint8_t Keine = 0xFF;
// The low bits of a cell, as many as given here, pick a place in the list of tables; the bits
// above them are the row.
struct Auswahltabellen {
    uint8_t bits;
    std::initializer_list<uint8_t> tabellen;
};
const Auswahltabellen Auswahlen[] = {
    {2, {0x02, 0x01, 0x1B}},
    {2, {0x04, 0x08, 0x17}},
    {5, {0x06, 0x04, 0x01, 0x02, 0x08, 0x09, 0x0A, 0x00, 0x0E, 0x17, 0x14,
         0x11, 0x1A, 0x1B, 0x20, 0x23, 0x26, 0x27, 0x28, 0x2A, 0x2C, 0x2B}},
    {1, {0x04, 0x08}},
    {2, {0x02, 0x06, 0x20}},
    {3, {0x02, 0x01, 0x1A, 0x06, 0x1B}},
    {1, {0x14, 0x17}},
    {1, {0x06, 0x0A}},
    {1, {0x04, 0x06}},
    {2, {0x26, 0x23, 0x27}},
    {3, {Keine, Keine, 0x06, 0x0A, Keine}},
    {2, {0x00, 0x1A, 0x23, 0x01}},
    {1, {0x02, 0x06}},
    {5, {0x06, 0x04, 0x01, 0x02, 0x08, 0x09, 0x0A, 0x00, 0x0E, 0x17, 0x14, 0x11, 0x1A, 0x1B,
         0x20, 0x23, 0x26, 0x27, 0x28, 0x2A, 0x2C, 0x2B, 0x30, 0x32, 0x33, 0x34, 0x35}},
};

// Indexed by table number. Ten places suffice, as the longest rows have nine columns and Ende.
// Tables 2D to 2F have no layout here, and LiesTabellen turns them down.
constexpr uint8_t Spalten[][10] = {
    {U2, S, G, G, G, Ende},                             // 00 Module
    {ResolutionScope, S, S, Ende},                      // 01 TypeRef
    {U4, S, S, TypeDefOrRef, 0x04, 0x06, Ende},         // 02 TypeDef
    {0x04, Ende},                                       // 03 FieldPtr
    {U2, S, B, Ende},                                   // 04 Field
    {0x06, Ende},                                       // 05 MethodPtr
    {U4, U2, U2, S, B, 0x08, Ende},                     // 06 MethodDef
    {0x08, Ende},                                       // 07 ParamPtr
    {U2, U2, S, Ende},                                  // 08 Param
    {0x02, TypeDefOrRef, Ende},                         // 09 InterfaceImpl
    {MemberRefParent, S, B, Ende},                      // 0A MemberRef
    {U2, HasConstant, B, Ende},                         // 0B Constant
    {HasCustomAttribute, CustomAttributeType, B, Ende}, // 0C CustomAttribute
    {HasFieldMarshal, B, Ende},                         // 0D FieldMarshal
    {U2, HasDeclSecurity, B, Ende},                     // 0E DeclSecurity
    {U2, U4, 0x02, Ende},                               // 0F ClassLayout
    {U4, 0x04, Ende},                                   // 10 FieldLayout
    {B, Ende},                                          // 11 StandAloneSig
    {0x02, 0x14, Ende},                                 // 12 EventMap
    {0x14, Ende},                                       // 13 EventPtr
    {U2, S, TypeDefOrRef, Ende},                        // 14 Event
    {0x02, 0x17, Ende},                                 // 15 PropertyMap
    {0x17, Ende},                                       // 16 PropertyPtr
    {U2, S, B, Ende},                                   // 17 Property
    {U2, 0x06, HasSemantics, Ende},                     // 18 MethodSemantics
    {0x02, MethodDefOrRef, MethodDefOrRef, Ende},       // 19 MethodImpl
    {S, Ende},                                          // 1A ModuleRef
    {B, Ende},                                          // 1B TypeSpec
    {U2, MemberForwarded, S, 0x1A, Ende},               // 1C ImplMap
    {U4, 0x04, Ende},                                   // 1D FieldRVA
    {U4, U4, Ende},                                     // 1E EncLog
    {U4, Ende},                                         // 1F EncMap
    {U4, U2, U2, U2, U2, U4, B, S, S, Ende},            // 20 Assembly
    {U4, Ende},                                         // 21 AssemblyProcessor
    {U4, U4, U4, Ende},                                 // 22 AssemblyOS
    {U2, U2, U2, U2, U4, B, S, S, B, Ende},             // 23 AssemblyRef
    {U4, 0x23, Ende},                                   // 24 AssemblyRefProcessor
    {U4, U4, U4, 0x23, Ende},                           // 25 AssemblyRefOS
    {U4, S, B, Ende},                                   // 26 File
    {U4, U4, S, S, Implementation, Ende},               // 27 ExportedType
    {U4, U4, S, Implementation, Ende},                  // 28 ManifestResource
    {0x02, 0x02, Ende},                                 // 29 NestedClass
    {U2, U2, TypeOrMethodDef, S, Ende},                 // 2A GenericParam
    {MethodDefOrRef, B, Ende},                          // 2B MethodSpec
    {0x2A, TypeDefOrRef, Ende},                         // 2C GenericParamConstraint
    {Ende},
    {Ende},
    {Ende},
    {B, G, B, G, Ende},                      // 30 Document
    {0x30, B, Ende},                         // 31 MethodDebugInformation
    {0x06, 0x35, 0x33, 0x34, U4, U4, Ende},  // 32 LocalScope
    {U2, U2, S, Ende},                       // 33 LocalVariable
    {S, B, Ende},                            // 34 LocalConstant
    {0x35, B, Ende},                         // 35 ImportScope
    {0x06, 0x06, Ende},                      // 36 StateMachineMethod
    {HasCustomDebugInformation, G, B, Ende}, // 37 CustomDebugInformation
};
static_assert(std::size(Spalten) == static_cast<size_t>(Tabelle::Anzahl));

// Clips to what is there: 5 bytes from 8 on out of 10 give 2, and a start behind the end gives
// none.
std::span<const uint8_t> Teil(std::span<const uint8_t> daten, size_t ab, size_t anzahl) {
    return ab <= daten.size() ? daten.subspan(ab, std::min(anzahl, daten.size() - ab))
                              : std::span<const uint8_t>();
}

} // namespace

// The top bits of the first byte tell the length: 0x03 is 3, 0x81 0x02 is 0x102, and 0xC0 0x00
// 0x40 0x00 is 0x4000. The earlier bytes are taken in statements of their own, since the operands
// of | have no fixed order of evaluation.
uint32_t Byteleser::Gepackt() {
    uint32_t a = U8();
    if (a < 0x80)
        return a;
    uint32_t b = U8();
    if (a < 0xC0)
        return (a & 0x3F) << 8 | b;
    uint32_t c = U8();
    return (a & 0x1F) << 24 | b << 16 | c << 8 | U8();
}

std::span<const uint8_t> Byteleser::Teil(size_t n) {
    auto teil = CSharp::Teil(daten_, stelle_, n);
    stelle_ += n;
    return teil;
}

std::optional<Metadaten> Metadaten::Lies(Bytes daten) {
    Metadaten m;
    // Has to come first: the streams found below are views into these bytes.
    m.daten_ = std::move(daten);
    bool gelesen = Byteleser(m.daten_).U32() == 0x424A'5342 ? m.LiesWurzel(m.daten_) : m.LiesAssembly();
    return gelesen ? std::optional(std::move(m)) : std::nullopt;
}

/// Through the headers of the program file to its tables.
bool Metadaten::LiesAssembly() {
    std::span<const uint8_t> daten = daten_;
    if (Byteleser(daten).U16() != 0x5A4D)
        return false;
    size_t kopf = Byteleser(daten, 0x3C).U32();
    Byteleser pe(daten, kopf);
    if (pe.U32() != 0x4550)
        return false;
    pe.Ueberspringe(2);
    uint16_t abschnitte = pe.U16();
    pe.Ueberspringe(12);
    uint16_t groesse = pe.U16();
    // The optional header begins 24 bytes on, behind 4 of signature and 20 of file header. 0x20B
    // marks the 64-bit form, whose wider fields push the directories from 96 to 112.
    size_t wahl = kopf + 24, verzeichnisse = wahl + (Byteleser(daten, wahl).U16() == 0x20B ? 112 : 96);
    // From an address in the loaded program to a place in the file: with a section at 0x2000
    // stored at 0x200, 0x2010 becomes 0x210. An address in no section becomes the file's end, from
    // where Teil gives nothing. Comparing the distance to the section's start avoids a sum that
    // could overflow.
    auto ort = [&](uint32_t adresse) -> size_t {
        for (uint16_t i = 0; i < abschnitte; i++) {
            Byteleser a(daten, wahl + groesse + i * size_t{40} + 8);
            uint32_t laenge = a.U32(), beginn = a.U32(), rohlaenge = a.U32(), roh = a.U32();
            if (adresse >= beginn && adresse - beginn < std::max(laenge, rohlaenge))
                return size_t{roh} + (adresse - beginn);
        }
        return daten.size();
    };
    auto verzeichnis = [&](size_t nummer) {
        Byteleser v(daten, verzeichnisse + nummer * 8);
        uint32_t adresse = v.U32(), laenge = v.U32();
        return laenge ? Teil(daten, ort(adresse), laenge) : std::span<const uint8_t>();
    };
    auto cli = verzeichnis(14);
    if (cli.size() < 16)
        return false;
    LiesKennung(verzeichnis(6), ort);
    Byteleser c(cli, 8);
    uint32_t adresse = c.U32(), laenge = c.U32();
    return LiesWurzel(Teil(daten, ort(adresse), laenge));
}

void Metadaten::LiesKennung(std::span<const uint8_t> verzeichnis, auto&& ort) {
    for (size_t i = 0; i + 28 <= verzeichnis.size(); i += 28) {
        Byteleser eintrag(verzeichnis, i + 12);
        uint32_t art = eintrag.U32(), laenge = eintrag.U32();
        Byteleser inhalt(Teil(daten_, ort(eintrag.U32()), laenge));
        // Reading the signature moves the reader on to the Guid right behind it. With several such
        // entries the last one counts.
        if (art == 2 && inhalt.U32() == 0x5344'5352) // "RSDS"
            kennung_ = inhalt.Lies<Guid>();
    }
}

bool Metadaten::LiesWurzel(std::span<const uint8_t> wurzel) {
    Byteleser kopf(wurzel);
    if (kopf.U32() != 0x424A'5342)
        return false;
    kopf.Ueberspringe(8);
    // The argument is read first, so the skip begins behind the length field.
    kopf.Ueberspringe(kopf.U32());
    kopf.Ueberspringe(2);
    uint16_t stroeme = kopf.U16();
    std::span<const uint8_t> pdb;
    for (uint16_t i = 0; i < stroeme && !kopf.IstEnde(); i++) {
        uint32_t ort = kopf.U32(), laenge = kopf.U32();
        std::string name;
        for (;;) { // filled up to four bytes
            // #Blob comes as #Blo and then b with three zeros, which ends it; #Strings fills two
            // blocks and needs a third of zeros. Behind the end of the data a block is all zeros
            // and ends the name as well.
            auto vier = kopf.Lies<std::array<char, 4>>();
            size_t ende = std::find(vier.begin(), vier.end(), '\0') - vier.begin();
            name.append(vier.data(), ende);
            if (ende < 4 || name.size() > 32)
                break;
        }
        auto strom = Teil(wurzel, ort, laenge);
        if (name == "#~" || name == "#-")
            tabellenstrom_ = strom;
        else if (name == "#Strings")
            texte_ = strom;
        else if (name == "#Blob")
            blobs_ = strom;
        else if (name == "#GUID")
            guids_ = strom;
        else if (name == "#Pdb")
            pdb = strom;
    }
    // Debug tables refer to rows of the assembly they belong to, whose counts the #Pdb stream
    // carries. LiesTabellen needs them for the column widths, so they are gathered before it runs.
    std::array<uint32_t, 64> fremde{};
    if (!pdb.empty()) {
        debug_ = true;
        Byteleser p(pdb);
        kennung_ = p.Lies<Guid>();
        p.Ueberspringe(8);
        auto da = p.Lies<uint64_t>();
        for (size_t t = 0; t < 64; t++)
            if (da >> t & 1)
                fremde[t] = p.U32();
    }
    return LiesTabellen(tabellenstrom_, fremde);
}

uint8_t Metadaten::Breite(uint8_t art, const std::array<uint32_t, 64>& zeilen) const {
    switch (art) {
    case U2:
        return 2;
    case U4:
        return 4;
    case S:
        return heapgroessen_ & 1 ? 4 : 2;
    case G:
        return heapgroessen_ & 2 ? 4 : 2;
    case B:
        return heapgroessen_ & 4 ? 4 : 2;
    default:
        break;
    }
    if (art < Mehrere)
        return zeilen[art] > 0xFFFF ? 4 : 2;
    const Auswahltabellen& wahl = Auswahlen[art - Mehrere];
    // With 2 bits for the choice, 14 remain for the row: 16383 rows still fit two bytes, while
    // 16384 in one of the tables need four.
    return std::ranges::any_of(wahl.tabellen,
                               [&](uint8_t t) { return t != Keine && zeilen[t] >= 1u << (16 - wahl.bits); })
               ? 4
               : 2;
}

bool Metadaten::LiesTabellen(std::span<const uint8_t> strom, const std::array<uint32_t, 64>& fremde) {
    if (strom.size() < 24)
        return false;
    Byteleser kopf(strom, 6);
    heapgroessen_ = kopf.U8();
    kopf.Ueberspringe(1);
    auto da = kopf.Lies<uint64_t>();
    kopf.Ueberspringe(8);
    // Counts from the assembly stay in place for tables that this stream doesn't hold. All counts
    // must be known before the first width is computed, as a column can point to a later table.
    std::array<uint32_t, 64> zeilen = fremde;
    for (size_t t = 0; t < 64; t++)
        if (da >> t & 1)
            zeilen[t] = kopf.U32();
    if (heapgroessen_ & 0x40)
        kopf.Ueberspringe(4);
    size_t ort = kopf.Stelle();
    for (size_t t = 0; t < 64; t++) {
        if (!(da >> t & 1))
            continue;
        // Without the layout of one table the start of those behind it can't be found, so reading
        // fails as a whole.
        if (t >= tabellen_.size())
            return false;
        Tabellenkopf& tabelle = tabellen_[t];
        size_t spalte = 0;
        for (; Spalten[t][spalte] != Ende; spalte++) {
            tabelle.spalten[spalte] = static_cast<uint8_t>(tabelle.breite);
            tabelle.breite += Breite(Spalten[t][spalte], zeilen);
        }
        // Also keeps the division below from dividing by zero.
        if (!tabelle.breite)
            return false;
        // One more start behind the last column, so that Zahl can get a column's width by
        // subtraction.
        tabelle.spalten[spalte] = static_cast<uint8_t>(tabelle.breite);
        tabelle.ort = ort;
        // Rows that don't fit are dropped: 1000 claimed rows of 10 bytes with 95 bytes left become
        // 9. The next table still starts behind the claimed size, thus past the end, and gets 0
        // rows.
        tabelle.zeilen = static_cast<uint32_t>(
            std::min<size_t>(zeilen[t], (strom.size() - std::min(ort, strom.size())) / tabelle.breite));
        ort += size_t{zeilen[t]} * tabelle.breite;
    }
    return true;
}

uint32_t Metadaten::Zahl(Tabelle t, uint32_t zeile, int spalte) const {
    const Tabellenkopf& tabelle = Kopf(t);
    // Row 0 wraps to the largest number and fails this test too.
    if (zeile - 1 >= tabelle.zeilen)
        return 0;
    uint8_t ab = tabelle.spalten[spalte];
    Byteleser zelle(tabellenstrom_, tabelle.ort + (zeile - 1) * size_t{tabelle.breite} + ab);
    return tabelle.spalten[spalte + 1] - ab == 4 ? zelle.U32() : zelle.U16();
}

std::string_view Metadaten::Utf8(Tabelle t, uint32_t zeile, int spalte) const {
    constexpr size_t MaxName = 1023; // of all that compilers write; names may be parts of each other
    auto text = Teil(texte_, Zahl(t, zeile, spalte), MaxName);
    return AlsZeichen(text.first(static_cast<size_t>(std::ranges::find(text, 0) - text.begin())));
}

std::u16string Metadaten::Text(Tabelle t, uint32_t zeile, int spalte) const {
    return VonUtf8(Utf8(t, zeile, spalte));
}

std::span<const uint8_t> Metadaten::Blob(uint32_t ort) const {
    Byteleser leser(blobs_, ort);
    uint32_t laenge = leser.Gepackt();
    return leser.Teil(laenge);
}

std::span<const uint8_t> Metadaten::Blob(Tabelle t, uint32_t zeile, int spalte) const {
    return Blob(Zahl(t, zeile, spalte));
}

std::optional<Guid> Metadaten::LiesGuid(Tabelle t, uint32_t zeile, int spalte) const {
    size_t nummer = Zahl(t, zeile, spalte);
    // Guids count from 1 in steps of 16 bytes, so number 2 begins at byte 16; 0 means none.
    if (!nummer || nummer * 16 > guids_.size())
        return std::nullopt;
    return Byteleser(guids_, nummer * 16 - 16).Lies<Guid>();
}

// In a TypeDefOrRef column 0x0D has 1 in its low two bits, which is TypeRef, and row 3 above them.
// A choice without a table gives row 0. The column must be one that leads to a table.
Verweiszeile Metadaten::Ziel(Tabelle t, uint32_t zeile, int spalte) const {
    uint8_t art = Spalten[static_cast<size_t>(t)][spalte];
    uint32_t wert = Zahl(t, zeile, spalte);
    if (art < Mehrere)
        return {static_cast<Tabelle>(art), wert};
    const Auswahltabellen& wahl = Auswahlen[art - Mehrere];
    size_t nummer = wert & ((1u << wahl.bits) - 1);
    if (nummer >= wahl.tabellen.size() || wahl.tabellen.begin()[nummer] == Keine)
        return {};
    return {static_cast<Tabelle>(wahl.tabellen.begin()[nummer]), wert >> wahl.bits};
}

// Two binary searches find the first row not below the wanted value and the first one above it: 2,
// 5, 5, 9 searched for 5 gives Von 2 and Bis 4, and a missing value gives an empty range. For a
// column with a choice, ziel must lie in one of its tables, as it is packed here the way the cells
// hold it.
Metadaten::Bereich Metadaten::Suche(Tabelle t, int spalte, Verweiszeile ziel) const {
    uint8_t art = Spalten[static_cast<size_t>(t)][spalte];
    uint32_t wert = ziel.Zeile;
    if (art >= Mehrere) {
        const Auswahltabellen& wahl = Auswahlen[art - Mehrere];
        auto nummer =
            std::ranges::find(wahl.tabellen, static_cast<uint8_t>(ziel.Tabelle)) - wahl.tabellen.begin();
        wert = wert << wahl.bits | static_cast<uint32_t>(nummer);
    }
    auto erste = [&](uint64_t grenze) {
        uint32_t von = 1, bis = Zeilen(t) + 1;
        while (von < bis) {
            uint32_t mitte = von + (bis - von) / 2;
            if (Zahl(t, mitte, spalte) < grenze)
                von = mitte + 1;
            else
                bis = mitte;
        }
        return von;
    };
    // In 64 bits, as the largest 32-bit value plus one would become 0.
    return {erste(wert), erste(uint64_t{wert} + 1)};
}

// Cells hold starts but no ends: with starts 1, 4, 4 and six rows in the other table, the ranges
// are 1 to 4, an empty one, and 4 to 7. Clamping keeps Von at or below Bis even when starts run
// backwards. zeile must be an existing row.
Metadaten::Bereich Metadaten::Liste(Tabelle t, uint32_t zeile, int spalte, Tabelle in) const {
    uint32_t ende = Zeilen(in) + 1, von = std::clamp(Zahl(t, zeile, spalte), 1u, ende);
    uint32_t bis = zeile < Zeilen(t) ? std::clamp(Zahl(t, zeile + 1, spalte), von, ende) : ende;
    return {von, bis};
}

} // namespace Tervan::CSharp
