/*
 * Builds a ZIP archive byte by byte, so that tests can give it names, modes and sizes a ZIP
 * library might refuse to write. Headers and packed contents go into one buffer and the directory
 * grows in a second, which is appended at the end, followed by the closing record that says where
 * it starts.
 */
#pragma once

#include "basis/dateien/Datei.h"
#include "global/kompression/Kompression.h"

#include <string>
#include <vector>

#include <zlib.h>

/// For tests: ZIP archives as no decent program writes them.
namespace Tervan::Global::Kompression {

struct Probeeintrag {
    std::string name;
    std::string inhalt;
    uint32_t modus = 0100644; ///< file mode of Unix
    // Changes only the declared size; the contents, their packed length and their checksum stay
    // true.
    int64_t gelogen = -1;     ///< what the archive says of the size, unless it is -1
};

inline void SchreibeProbearchiv(std::u16string_view pfad, const std::vector<Probeeintrag>& eintraege) {
    std::vector<uint8_t> datei, verzeichnis;
    // Appends each number with its lowest byte first, in the given count of bytes: 0x04034B50 in 4
    // becomes 50 4B 03 04.
    auto zahlen = [](std::vector<uint8_t>& ziel, std::initializer_list<std::pair<uint64_t, int>> werte) {
        for (auto [wert, bytes] : werte)
            for (int i = 0; i < bytes; i++)
                ziel.push_back(static_cast<uint8_t>(wert >> 8 * i));
    };
    for (const Probeeintrag& e : eintraege) {
        std::span roh(reinterpret_cast<const uint8_t*>(e.inhalt.data()), e.inhalt.size());
        std::vector<uint8_t> gepackt = Zlib::Deflate(roh);
        // ZIP holds the bare deflate data, so the 2 bytes of header and the 4 of checksum go. The
        // braces build a new vector before the old one is replaced.
        gepackt = {gepackt.begin() + 2, gepackt.end() - 4}; // without zlib's frame
        // The position is taken before the entry's header is appended, since the directory has to
        // point to that header.
        uint64_t ort = datei.size(), groesse = e.gelogen < 0 ? roh.size() : e.gelogen;
        // These fields stand alike in the entry's header and in the directory, so a false size is
        // the same in both.
        auto gemeinsam = [&](std::vector<uint8_t>& ziel) {
            zahlen(ziel, {{20, 2},
                          {0x800, 2},
                          {8, 2},
                          {0, 4},
                          {crc32(0, roh.data(), roh.size()), 4},
                          {gepackt.size(), 4},
                          {groesse, 4},
                          {e.name.size(), 2},
                          {0, 2}});
        };
        zahlen(datei, {{0x04034B50, 4}});
        gemeinsam(datei);
        datei.insert(datei.end(), e.name.begin(), e.name.end());
        datei.insert(datei.end(), gepackt.begin(), gepackt.end());
        zahlen(verzeichnis, {{0x02014B50, 4}, {0x031E, 2}});
        gemeinsam(verzeichnis);
        // The mode goes into the upper half, where Zip::Merkmale finds it: 0120777 becomes
        // 0xA1FF0000.
        zahlen(verzeichnis, {{0, 2}, {0, 2}, {0, 2}, {uint64_t{e.modus} << 16, 4}, {ort, 4}});
        verzeichnis.insert(verzeichnis.end(), e.name.begin(), e.name.end());
    }
    // Must be read before the directory is appended, as it is the place where that begins.
    uint64_t anfang = datei.size(), anzahl = eintraege.size();
    datei.insert(datei.end(), verzeichnis.begin(), verzeichnis.end());
    zahlen(datei,
           {{0x06054B50, 4}, {0, 4}, {anzahl, 2}, {anzahl, 2}, {verzeichnis.size(), 4}, {anfang, 4}, {0, 2}});
    ErsetzeDatei(pfad, datei);
}

} // namespace Tervan::Global::Kompression
