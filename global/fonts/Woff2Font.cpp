/*
 * Unpacks a WOFF 2.0 file into a plain sfnt file. UnpackCore reads the directory, unpacks the
 * single Brotli stream that holds the data of all tables, and cuts it up by the lengths in the
 * directory. Then it undoes the transformations, `glyf` before `hmtx`, because the missing side
 * bearings are read from the rebuilt glyphs. Until a table is changed, its data is a view into the
 * unpacked stream, which must therefore live until the file is written.
 */
#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Zahl.h"
#include "global/fonts/GlyfData.h"
#include "global/fonts/SfntWriter.h"
#include "global/fonts/Woff2GlyfTransform.h"
#include "global/fonts/WoffFont.h"
#include "global/kompression/Kompression.h"

namespace Tervan::Global::Fonts {

using BigEndian::Haenge;
using BigEndian::S16;
using BigEndian::Speichere;
using BigEndian::U16;
using BigEndian::U32;
using BigEndian::U8;
using Kompression::Ausgang;

namespace {

// 128 MiB, the limit for the unpacked stream, for the rebuilt glyphs and for the finished file.
constexpr size_t HoechstensBytes = 0x8000000;
constexpr size_t HoechstensTabellen = 4096;

/// Tables that are named by their place in this list.
constexpr Tag BekannteTabellen[] = {
    "cmap", "head", "hhea", "hmtx", "maxp", "name", "OS/2", "post", "cvt ", "fpgm", "glyf", "loca", "prep",
    "CFF ", "VORG", "EBDT", "EBLC", "gasp", "hdmx", "kern", "LTSH", "PCLT", "VDMX", "vhea", "vmtx", "BASE",
    "GDEF", "GPOS", "GSUB", "EBSC", "JSTF", "MATH", "CBDT", "CBLC", "COLR", "CPAL", "SVG ", "sbix", "acnt",
    "avar", "bdat", "bloc", "bsln", "cvar", "fdsc", "feat", "fmtx", "fvar", "gvar", "hsty", "just", "lcar",
    "mort", "morx", "opbd", "prop", "trak", "Zapf", "Silf", "Glat", "Gloc", "Feat", "Sill",
};
// The index has six bits, and 63 is the mark for a tag that is written out, which leaves the
// places 0 to 62.
static_assert(std::size(BekannteTabellen) == 63);

struct Tabelle {
    Fonts::Tag Tag;
    bool Umgeformt = false;
    /// Bytes in the unpacked stream.
    size_t Laenge = 0;
    std::span<const uint8_t> Daten;
    /// What `Daten` refers to once the table was changed.
    std::vector<uint8_t> Eigene;

    // Daten is set after the move, so that it points at the new buffer. Moving a Tabelle keeps
    // that buffer, while a copy would still point at the one of its source.
    void Ersetze(std::vector<uint8_t> daten) {
        Eigene = std::move(daten);
        Daten = Eigene;
        Umgeformt = false;
    }
};

// Reads seven bits per byte, the highest first; a set top bit announces another byte. 0x83 0x10
// gives 3 * 128 + 16 = 400. `ort` ends up behind the number.
size_t ReadBase128(std::span<const uint8_t> daten, size_t& ort) {
    uint32_t wert = 0;
    for (int i = 0; i < 5; i++) {
        uint8_t byte = U8(daten, ort++);
        if (i == 0 && byte == 0x80)
            throw InvalidDataException(u"WOFF2: UIntBase128 mit fuehrender Null.");
        // No table is longer than 31 bits can say.
        if (wert >= 0x80000000 >> 7)
            throw InvalidDataException(u"WOFF2: UIntBase128 zu gross.");
        // The check above keeps the value below 2^24 here, so the shift stays within 31 bits.
        wert = wert << 7 | (byte & 0x7F);
        if (!(byte & 0x80))
            return wert;
    }
    throw InvalidDataException(u"WOFF2: UIntBase128 laenger als 5 Byte.");
}

/// Reads the directory and moves `ort` behind it.
std::vector<Tabelle> LiesVerzeichnis(std::span<const uint8_t> datei, size_t anzahl, size_t& ort) {
    std::vector<Tabelle> tabellen;
    for (size_t i = 0; i < anzahl; i++) {
        Tabelle tabelle;
        int flags = U8(datei, ort++);
        // The upper two bits give the form of the transformation, the lower six the name of the
        // table.
        int form = flags >> 6;
        if ((flags & 0x3F) == 63) {
            tabelle.Tag = Tag::AusBytes(Ausschnitt(datei, ort, 4).first<4>());
            ort += 4;
        } else {
            tabelle.Tag = BekannteTabellen[flags & 0x3F];
        }
        // Glyphs are transformed unless the file says otherwise, all other tables only if it says so.
        bool glyphen = tabelle.Tag == Tag("glyf") || tabelle.Tag == Tag("loca");
        // For `glyf` and `loca`, form 0 means transformed and any other does not; for `hmtx`, form
        // 0 means plain and form 1 transformed.
        tabelle.Umgeformt = glyphen == (form == 0);
        // The first length is that of the finished table. A transformed one has a second length,
        // which is what it takes up in the stream, so it replaces the first.
        tabelle.Laenge = ReadBase128(datei, ort);
        if (tabelle.Umgeformt)
            tabelle.Laenge = ReadBase128(datei, ort);
        tabellen.push_back(std::move(tabelle));
    }
    return tabellen;
}

std::vector<uint8_t> Entpacke(std::span<const uint8_t> gepackt) {
    std::vector<uint8_t> daten;
    switch (Kompression::Brotli::Decompress(gepackt, HoechstensBytes, daten)) {
    case Ausgang::Ganz:
        break;
    case Ausgang::ZuKurz:
        throw InvalidDataException(u"WOFF2: unvollstaendiger Brotli-Datenstrom.");
    case Ausgang::ZuGross:
        throw InvalidDataException(u"WOFF2: dekomprimierte Daten zu gross.");
    case Ausgang::Beschaedigt:
        throw IOException();
    }
    return daten;
}

Tabelle* Finde(std::vector<Tabelle>& tabellen, Tag tag) {
    // Searched from the back, so of several tables with the same tag the last is found. The
    // pointer holds as long as the list does not grow or shrink.
    for (size_t i = tabellen.size(); i-- > 0;)
        if (tabellen[i].Tag == tag)
            return &tabellen[i];
    return nullptr;
}

void ReconstructGlyf(std::vector<Tabelle>& tabellen) {
    Tabelle* glyf = Finde(tabellen, "glyf");
    // An untransformed `glyf` still fits its own `loca` and `head`, so all three stay as they are.
    if (!glyf || !glyf->Umgeformt)
        return;
    auto neu = Woff2GlyfTransform::Rebuild(glyf->Daten, HoechstensBytes);
    glyf->Ersetze(std::move(neu.Glyf));
    if (Tabelle* loca = Finde(tabellen, "loca"))
        loca->Ersetze(std::move(neu.Loca));
    // The rebuilt `loca` may have another offset size than before, and `head` states it in bytes
    // 50 and 51. Tables too short to have them are passed over.
    for (auto& tabelle : tabellen) {
        if (tabelle.Tag != Tag("head") || tabelle.Daten.size() <= 51)
            continue;
        // The bytes in the stream are read-only here, so the table gets its own copy before it is
        // patched.
        tabelle.Ersetze({tabelle.Daten.begin(), tabelle.Daten.end()});
        Speichere<uint16_t>(&tabelle.Eigene[50], static_cast<uint16_t>(neu.IndexFormat));
    }
}

/// The side bearings that `hmtx` leaves out are the left ends of the glyphs.
void ReconstructHmtx(std::vector<Tabelle>& tabellen) {
    Tabelle* hmtx = Finde(tabellen, "hmtx");
    if (!hmtx || !hmtx->Umgeformt)
        return;
    auto daten = [&](Tag tag) {
        Tabelle* tabelle = Finde(tabellen, tag);
        return tabelle ? tabelle->Daten : std::span<const uint8_t>();
    };
    // `maxp` gives the number of glyphs and `hhea` the number of those with a width of their own;
    // the glyphs after them have just a side bearing.
    size_t glyphen = U16(daten("maxp"), 4);
    size_t breiten = U16(daten("hhea"), 34);
    GlyfTables umrisse{daten("glyf"), daten("loca"), U16(daten("head"), 50) != 0, static_cast<int>(glyphen)};
    auto linkesEnde = [&](size_t i) -> int16_t {
        // The left end is the second number in the glyph's header. A glyph without data has none
        // and gets 0.
        auto glyf = umrisse.Locate(static_cast<int>(i));
        return glyf && !glyf->empty() ? S16(*glyf, 2) : 0;
    };

    // Bit 0 says that the side bearings of the glyphs with their own width are missing, bit 1 the
    // same for the rest.
    int fehlende = U8(hmtx->Daten, 0);
    size_t breite = 1;
    // All widths stand behind the flag byte, followed by the side bearings that are present, so
    // two places are kept: with 3 widths, they start at 1 and 7.
    size_t abstand = 1 + 2 * breiten;
    std::vector<uint8_t> neu;
    for (size_t i = 0; i < glyphen; i++) {
        if (i < breiten) {
            Haenge<uint16_t>(neu, U16(hmtx->Daten, breite));
            breite += 2;
        }
        // With a flag byte of 1 and 3 widths, glyphs 0 to 2 take their left ends and the later
        // ones are read from the table.
        if (fehlende & (i < breiten ? 1 : 2)) {
            Haenge<int16_t>(neu, linkesEnde(i));
        } else {
            Haenge<int16_t>(neu, S16(hmtx->Daten, abstand));
            abstand += 2;
        }
    }
    // Replaced after the loop, since the loop still reads the transformed data.
    hmtx->Ersetze(std::move(neu));
}

Bytes UnpackCore(std::span<const uint8_t> datei) {
    if (datei.size() < 48 || !Woff2Font::IsWoff2(datei))
        throw InvalidDataException(u"Keine WOFF-2.0-Datei (Signatur fehlt).");
    size_t anzahl = U16(datei, 12);
    if (anzahl == 0 || anzahl > HoechstensTabellen)
        throw InvalidDataException(u"WOFF2: ungueltige Tabellenzahl " + ZahlText(anzahl) + u".");
    size_t ort = 48;
    auto tabellen = LiesVerzeichnis(datei, anzahl, ort);
    // The packed stream begins right behind the directory; its length stands at byte 20 of the
    // header.
    auto daten = Entpacke(Ausschnitt(datei, ort, U32(datei, 20)));

    ort = 0;
    for (auto& tabelle : tabellen) {
        // `ort` never passes the end of the data, so the subtraction can't wrap round.
        if (tabelle.Laenge > daten.size() - ort)
            throw InvalidDataException(u"WOFF2: Tabellendaten abgeschnitten.");
        tabelle.Daten = std::span(daten).subspan(ort, tabelle.Laenge);
        ort += tabelle.Laenge;
    }
    ReconstructGlyf(tabellen);
    ReconstructHmtx(tabellen);

    // The size is worked out before writing, so that too large a file is refused first. The header
    // and the directory of 10 tables take 12 + 160 = 172 bytes.
    size_t laenge = 12 + 16 * anzahl;
    std::vector<SfntWriter::Table> fertig;
    for (auto& tabelle : tabellen) {
        laenge += SfntWriter::Aufgerundet(tabelle.Daten.size());
        fertig.push_back({tabelle.Tag, tabelle.Daten});
    }
    if (laenge > HoechstensBytes)
        throw InvalidDataException(u"WOFF2: entpackte sfnt-Datei zu gross.");
    // Byte 4 holds the sfnt version of the packed font, which the finished file keeps.
    return SfntWriter::Write(U32(datei, 4), std::move(fertig));
}

} // namespace

bool Woff2Font::IsWoff2(std::span<const uint8_t> daten) {
    // The length is checked first, so data of fewer than 4 bytes is answered with false.
    return daten.size() >= 4 && U32(daten, 0) == Tag("wOF2").Wert();
}

Bytes Woff2Font::Unpack(std::span<const uint8_t> daten) {
    try {
        return UnpackCore(daten);
    } catch (const InvalidDataException&) {
        // These already say what is wrong with the file and pass unchanged; other errors are
        // wrapped below with their cause, so callers have one type to handle.
        throw;
    } catch (const Ausnahme&) {
        throw InvalidDataException(u"WOFF2: fehlerhafter Aufbau.", std::current_exception());
    }
}

} // namespace Tervan::Global::Fonts
