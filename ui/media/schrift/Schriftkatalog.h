#pragma once

#include "ui/media/schrift/Schriftmerkmale.h"

#include <vector>

namespace Tervan::UI::Media {

/// What the files in the system's font folders hold. Programs keep it from one start to the next, since
/// reading them all takes time.
struct Schriftkatalog {
    struct Schnitt {
        int32_t Nummer = 0; // in its file
        Schriftmerkmale Merkmale;
        TERVAN_VERBUND(Schnitt, Nummer, Merkmale)
    };
    struct Datei {
        std::u16string Pfad;
        int64_t Laenge = 0, Schreibzeit = 0;
        std::vector<Schnitt> Schnitte;
        TERVAN_VERBUND(Datei, Pfad, Laenge, Schreibzeit, Schnitte)
    };
    std::vector<std::u16string> Ordner;
    std::vector<Datei> Dateien; // in the order in which they were found
    TERVAN_VERBUND(Schriftkatalog, Ordner, Dateien)

    /// Empty when there is none that can be used.
    static Schriftkatalog Lies(std::u16string_view pfad);
    void Schreibe(std::u16string_view pfad) const;
};

} // namespace Tervan::UI::Media
