/*
 * Opens a face with just a few of its tables, so that a large font file need not be read whole.
 * The constructor reads the start of the file; Oeffne finds the directory, fetches the wanted
 * tables through Teil and writes them into a small font of their own for the parser. Teil takes
 * from the start what lies wholly within it and reads the rest from the file.
 */
#include "ui/media/schrift/Schriftauszug.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/SfntWriter.h"
#include "global/fonts/WoffFont.h"
#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Media {

using BigEndian::U16;
using BigEndian::U32;
using Global::Fonts::SfntWriter;
using Global::Fonts::Tag;
using Global::Fonts::TrueTypeFont;

// Enough for the table directory, and often for all that is asked.
constexpr int64_t Anfangsbytes = 4096;
constexpr Tag Gefragte[] = {"head", "hhea", "maxp", "OS/2", "name"};

Schriftauszug::Schriftauszug(const Lesedatei& datei)
    : datei_(datei), anfang_(datei.LiesAb(0, std::min(datei.Laenge(), Anfangsbytes))) {}

int Schriftauszug::Anzahl() const { return Schrift::AnzahlInSammlung(anfang_); }

Bytes Schriftauszug::Teil(int64_t ort, int64_t anzahl) const {
    // Offsets and lengths come from 32-bit fields, so their sum can't overflow here.
    if (ort + anzahl > datei_.Laenge())
        throw InvalidDataException(u"Eine Tabelle liegt ausserhalb der Datei.");
    return ort + anzahl <= int64_t(anfang_.size()) ? anfang_.Teil(size_t(ort), size_t(anzahl))
                                                   : datei_.LiesAb(ort, anzahl);
}

std::shared_ptr<const TrueTypeFont> Schriftauszug::Oeffne(int nummer) const {
    return Oeffne(nummer, Gefragte);
}

std::shared_ptr<const TrueTypeFont> Schriftauszug::OeffneZeichen(int nummer) const {
    constexpr Tag tabellen[] = {"head", "hhea", "maxp", "cmap"};
    return Oeffne(nummer, tabellen);
}

std::shared_ptr<const TrueTypeFont> Schriftauszug::Oeffne(int nummer, std::span<const Tag> gefragte) const {
    // WOFF files pack their tables and have another directory, so they are read whole.
    if (Global::Fonts::WoffFont::IsWoff(anfang_) || Global::Fonts::Woff2Font::IsWoff2(anfang_))
        return TrueTypeFont::Parse(datei_.LiesAb(0, datei_.Laenge()));

    // `nummer` must be less than Anzahl(). With at most 256 faces the offsets end by byte 12 + 4 *
    // 256 = 1036, inside the first 4096.
    int64_t ort = Schrift::IstSammlung(anfang_) ? U32(anfang_, 12 + 4 * size_t(nummer)) : 0;
    Bytes kopf = Teil(ort, 12);
    size_t anzahl = U16(kopf, 4);
    Bytes verzeichnis = Teil(ort + 12, 16 * int64_t(anzahl));
    // Holds the bytes of the tables until Write has run.
    std::vector<Bytes> teile;
    std::vector<SfntWriter::Table> tabellen;
    for (Tag tag : gefragte)
        // Of several entries the last one counts. Reading all would let a small file ask for any amount.
        for (size_t i = anzahl; i-- > 0;) {
            auto satz = std::span(verzeichnis).subspan(16 * i).first<16>();
            if (Tag::AusBytes(satz.first<4>()) != tag)
                continue;
            teile.push_back(Teil(U32(satz, 8), U32(satz, 12)));
            tabellen.push_back({tag, teile.back()});
            break;
        }
    return TrueTypeFont::Parse(SfntWriter::Write(U32(kopf, 0), std::move(tabellen)));
}

} // namespace Tervan::UI::Media
