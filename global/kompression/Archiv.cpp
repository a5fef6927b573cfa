/*
 * Unpacks a ZIP file through libzip in two passes: every entry is first checked against the limits
 * and the rules for names, and only then is anything written from them. Refusals travel up as
 * text; libzip and system failures are thrown as exceptions and turned into text in EntpackeZip.
 * Archiv::Entpacke wraps this with checks of both paths before and the removal of the target
 * folder after a failure.
 */
#include "global/kompression/Archiv.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/text/Text.h"

#include <cerrno>

#include <zip.h>

namespace Tervan::Global::Kompression {

namespace {

// Turns libzip's error codes into exceptions whose text reaches the user through EntpackeZip.
// Codes not listed count as damage.
[[noreturn]] void WirfZipfehler(int nummer) {
    switch (nummer) {
    case ZIP_ER_NOZIP:
        throw InvalidDataException(u"Das ist kein ZIP-Archiv.");
    case ZIP_ER_NOPASSWD:
    case ZIP_ER_ENCRNOTSUPP:
        throw NotSupportedException(u"Das Archiv ist verschlüsselt.");
    case ZIP_ER_COMPNOTSUPP:
        throw NotSupportedException(u"Das Archiv ist auf eine unbekannte Art gepackt.");
    case ZIP_ER_CRC:
        throw InvalidDataException(u"Eine Prüfsumme stimmt nicht.");
    default:
        throw InvalidDataException(u"Das Archiv ist beschädigt.");
    }
}

/// The relative path of an entry; empty if its name is none.
std::u16string SichererName(std::u16string_view name, size_t maxLaenge) {
    std::u16string pfad(name);
    // Backslashes count as separators too, so "a\..\..\raus" is split into parts and refused like
    // its form with slashes.
    std::ranges::replace(pfad, u'\\', u'/');
    // The length is counted in UTF-16 units and includes a closing slash. The colon rules out
    // names with a drive, such as "C:raus".
    if (pfad.size() > maxLaenge || pfad.starts_with(u'/') || pfad.find(u':') != pfad.npos)
        return {};
    // Drops the closing slash of a folder, or the split would end in an empty part. In an empty
    // name nothing is found, and npos + 1 wraps to 0, so it stays empty.
    pfad.resize(pfad.find_last_not_of(u'/') + 1);
    for (std::u16string_view teil : Teile(pfad, u'/'))
        if (teil.empty() || teil.ends_with(u'.') || teil.ends_with(u' ')) // "." and ".." too
            return {};
    return pfad;
}

class Zip {
public:
    explicit Zip(std::u16string_view datei) {
        int fehler = 0;
        zip_ = zip_open(Pfad::FuerSystem(datei).c_str(), ZIP_RDONLY, &fehler);
        // These two failures come from the system, so errno holds the real reason. It is read at
        // once, before another call can overwrite it.
        if (!zip_ && (fehler == ZIP_ER_OPEN || fehler == ZIP_ER_READ))
            WirfSystemfehler(errno, datei);
        if (!zip_)
            WirfZipfehler(fehler);
    }
    // The object owns the archive handle; a copy would discard it a second time.
    Zip(const Zip&) = delete;
    ~Zip() { zip_discard(zip_); }

    // Meant for one call per object, as summe_ is not reset. Since checking comes before writing,
    // an archive with a bad last entry leaves none of its good ones on disk.
    std::u16string Entpacke(std::u16string_view ziel, const ArchivGrenzen& grenzen) {
        int64_t anzahl = zip_get_num_entries(zip_, 0);
        if (anzahl > grenzen.MaxEintraege)
            return Verbinde(u"Das Archiv hat mehr als ", grenzen.MaxEintraege, u" Einträge.");
        for (int64_t i = 0; i < anzahl; i++)
            if (auto grund = Pruefe(i, grenzen); !grund.empty())
                return grund;
        for (int64_t i = 0; i < anzahl; i++)
            if (!Schreibe(i, ziel, grenzen))
                return Verbinde(u"„", Name(i), u"“ ist grösser als angegeben.");
        return {};
    }

private:
    struct zip_stat Stand(uint64_t ort) {
        struct zip_stat stand;
        // Without a declared size neither the limits nor the count in Schreibe would have anything
        // to compare with, so such an entry is an error.
        if (zip_stat_index(zip_, ort, 0, &stand) < 0 || !(stand.valid & ZIP_STAT_SIZE))
            WirfZipfehler(zip_error_code_zip(zip_get_error(zip_)));
        return stand;
    }

    std::u16string Name(uint64_t ort) { return VonUtf8(Stand(ort).name); }

    /// The upper half is the file mode of Unix, if there is one.
    uint32_t Merkmale(uint64_t ort) {
        uint8_t system;
        // Stays 0 if there are no attributes to read; the entry then counts as neither a link nor
        // executable.
        uint32_t merkmale = 0;
        zip_file_get_external_attributes(zip_, ort, 0, &system, &merkmale);
        return merkmale;
    }

    std::u16string Pruefe(uint64_t ort, const ArchivGrenzen& grenzen) {
        std::u16string name = Name(ort);
        uint64_t groesse = Stand(ort).size;
        if (groesse > static_cast<uint64_t>(grenzen.MaxBytesJeEintrag))
            return Verbinde(u"„", name, u"“ ist grösser als ", grenzen.MaxBytesJeEintrag, u" Bytes.");
        // The sum can't wrap around: with limits that aren't negative, both sides are below 2^63
        // here, because each entry was compared first and an excess ends the checking.
        summe_ += groesse;
        if (summe_ > static_cast<uint64_t>(grenzen.MaxBytes))
            return Verbinde(u"Das Archiv ist entpackt grösser als ", grenzen.MaxBytes, u" Bytes.");
        // The top four bits are the file type of Unix. A link with mode 0120777 is 0xA1FF in the
        // upper half and gives 0b1010; a plain file with 0100644 is 0x81A4 and gives 0b1000.
        if (Merkmale(ort) >> 28 == 0b1010)
            return Verbinde(u"„", name, u"“ ist ein Verweis; Verweise sind nicht erlaubt.");
        if (SichererName(name, grenzen.MaxPfadlaenge).empty())
            return Verbinde(u"„", name, u"“ ist kein erlaubter Pfad im Archiv.");
        return {};
    }

    /// False when more arrives than was declared.
    bool Schreibe(uint64_t ort, std::u16string_view ziel, const ArchivGrenzen& grenzen) {
        std::u16string name = Name(ort);
        std::u16string pfad = Pfad::Verbinde(ziel, SichererName(name, grenzen.MaxPfadlaenge));
        // Asks the original name, since SichererName has removed the slash that marks a folder.
        if (name.ends_with(u'/') || name.ends_with(u'\\')) {
            LegeOrdnerAn(pfad);
            return true;
        }
        // Archives need not list the folders of their files.
        LegeOrdnerAn(Pfad::Ordner(pfad));
        std::unique_ptr<zip_file_t, decltype(&zip_fclose)> quelle(zip_fopen_index(zip_, ort, 0), &zip_fclose);
        if (!quelle)
            WirfZipfehler(zip_error_code_zip(zip_get_error(zip_)));
        // Takes over nothing of the mode but the owner's right to execute: 0100755 has the bit
        // 0100, 0100644 doesn't. A path that exists already makes this throw, which catches two
        // entries of the same name.
        Neudatei datei(pfad, Merkmale(ort) >> 16 & 0100);
        std::vector<uint8_t> block(81'920);
        uint64_t rest = Stand(ort).size;
        // Only 0, the end of the entry, stops the loop. A negative count is true as well and is
        // turned into an exception inside.
        while (int64_t gelesen = zip_fread(quelle.get(), block.data(), block.size())) {
            if (gelesen < 0)
                WirfZipfehler(zip_error_code_zip(zip_file_get_error(quelle.get())));
            // Compared before writing, so the file never grows beyond the declared size, which
            // Pruefe has held against the limits. An entry that declares 3 bytes and brings 4
            // fails here.
            if (static_cast<uint64_t>(gelesen) > rest)
                return false;
            rest -= gelesen;
            datei.Schreibe({block.data(), static_cast<size_t>(gelesen)});
        }
        return true;
    }

    zip_t* zip_;
    uint64_t summe_ = 0;
};

std::u16string EntpackeZip(std::u16string_view datei, std::u16string_view ziel,
                           const ArchivGrenzen& grenzen) {
    std::u16string_view davor = u"Das Archiv liess sich nicht entpacken: ";
    try {
        // Inside the try, so that a target that can't be created is reported as a reason as well.
        LegeOrdnerAn(ziel);
        return Zip(datei).Entpacke(ziel, grenzen);
    } catch (Ausnahme& e) {
        return Verbinde(davor, e.Nachricht());
    }
}

} // namespace

std::u16string Archiv::Entpacke(std::u16string_view datei, std::u16string_view ziel,
                                const ArchivGrenzen& grenzen) {
    if (ArtVon(datei) != Dateiart::Datei)
        return Verbinde(u"Die Datei gibt es nicht: ", datei);
    // Must come before the unpacking: the clean-up below deletes the whole target, and this return
    // is what keeps a folder with contents out of its reach. An empty folder of the caller is
    // deleted on failure.
    if (ArtVon(ziel) == Dateiart::Ordner && !LiesOrdner(ziel).empty())
        return Verbinde(u"Der Zielordner ist nicht leer: ", ziel);
    std::u16string grund = EntpackeZip(datei, ziel, grenzen);
    // If the target is an ordinary file, creating the folder fails and the file is left alone
    // here.
    if (!grund.empty() && ArtVon(ziel) == Dateiart::Ordner) {
        try {
            Loesche(ziel);
        } catch (Ausnahme&) {
            // The reason matters more than what stays behind.
        }
    }
    return grund;
}

} // namespace Tervan::Global::Kompression
