/*
 * Unpacks a WOFF 1.0 file into a plain sfnt font. The header and all directory entries are checked
 * first, and the sizes they claim are summed, so that an oversized font is refused before any
 * table is inflated. Then each table is inflated or passed through as it is, and SfntWriter puts
 * them together.
 */
#include "global/fonts/WoffFont.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Zahl.h"
#include "global/fonts/SfntWriter.h"
#include "global/kompression/Kompression.h"

namespace Tervan::Global::Fonts {

using BigEndian::U16;
using BigEndian::U32;
using Kompression::Ausgang;

namespace {

constexpr size_t HoechstensBytes = 0x8000000;
constexpr size_t HoechstensTabellen = 4096;

struct Packstueck {
    Fonts::Tag Tag;
    std::span<const uint8_t> Gepackt;
    size_t Laenge;
};

std::vector<uint8_t> Entpacke(const Packstueck& stueck) {
    // No deflated byte stands for more: do not allot memory that nothing can fill.
    bool moeglich = stueck.Laenge <= 1032 * stueck.Gepackt.size();
    // Ten packed bytes can yield 10320 at most. A larger claim gets no buffer and ends in the same
    // error as data that prove too short.
    std::vector<uint8_t> tabelle(moeglich ? stueck.Laenge : 0);
    Ausgang ausgang = moeglich ? Kompression::Zlib::Inflate(stueck.Gepackt, tabelle) : Ausgang::ZuKurz;
    if (ausgang == Ausgang::ZuKurz)
        throw InvalidDataException(u"WOFF: dekomprimierte Tabelle hat die falsche Laenge.");
    if (ausgang != Ausgang::Ganz)
        throw InvalidDataException(u"WOFF: Tabelle liess sich nicht dekomprimieren.");
    return tabelle;
}

} // namespace

bool WoffFont::IsWoff(std::span<const uint8_t> daten) {
    return daten.size() >= 4 && U32(daten, 0) == Tag("wOFF").Wert();
}

Bytes WoffFont::Unpack(std::span<const uint8_t> daten) {
    if (daten.size() < 44 || !IsWoff(daten))
        throw InvalidDataException(u"Keine WOFF-1.0-Datei (Signatur fehlt).");
    size_t anzahl = U16(daten, 12);
    if (anzahl == 0 || anzahl > HoechstensTabellen)
        throw InvalidDataException(u"WOFF: ungueltige Tabellenzahl " + ZahlText(anzahl) + u".");
    if (daten.size() < 44 + 20 * anzahl)
        throw InvalidDataException(u"WOFF: Tabellenverzeichnis abgeschnitten.");

    std::vector<Packstueck> stuecke;
    // An sfnt header takes 12 bytes and 16 for each table, against 44 and 20 in WOFF.
    size_t laenge = 12 + 16 * anzahl;
    for (size_t satz = 44; satz < 44 + 20 * anzahl; satz += 20) {
        size_t ort = U32(daten, satz + 4);
        size_t gepackt = U32(daten, satz + 8);
        size_t ganz = U32(daten, satz + 12);
        // Packed data may not be longer than the table itself; equal lengths mean that it was
        // stored unpacked.
        if (ort + gepackt > daten.size() || ganz < gepackt || ganz > INT32_MAX)
            throw InvalidDataException(u"WOFF: ungueltiger Tabelleneintrag.");
        stuecke.push_back({Tag::AusBytes(daten.subspan(satz).first<4>()), daten.subspan(ort, gepackt), ganz});
        laenge += SfntWriter::Aufgerundet(ganz);
    }
    if (laenge > HoechstensBytes)
        throw InvalidDataException(u"WOFF: entpackte sfnt-Datei zu gross.");

    std::vector<std::vector<uint8_t>> entpackt;
    std::vector<SfntWriter::Table> tabellen;
    // Owns the inflated bytes. The choice below yields a mere span in either case, so this must
    // live until Write is done.
    entpackt.reserve(anzahl);
    for (auto& stueck : stuecke) {
        bool unverpackt = stueck.Gepackt.size() == stueck.Laenge;
        tabellen.push_back(
            {stueck.Tag, unverpackt ? stueck.Gepackt : entpackt.emplace_back(Entpacke(stueck))});
    }
    // Bytes 4 to 7 hold the sfnt version of the original font.
    return SfntWriter::Write(U32(daten, 4), std::move(tabellen));
}

} // namespace Tervan::Global::Fonts
