#pragma once

#include "ui/controls/datum/Kalenderformat.h"

namespace Tervan::UI::Controls {

/// What a part of a date that is typed piece by piece stands for.
enum class Segmentart : uint8_t {
    Text,
    Tag,
    MonatZahl,
    MonatName,
    Jahr,
    JahrLang,
    Stunde,
    Stunde12,
    Minute,
    Sekunde,
    Tageszeit, // 0 before noon, 1 after
    Wochentag,
};
TERVAN_AUFZAEHLUNG(Segmentart, Text, Tag, MonatZahl, MonatName, Jahr, JahrLang, Stunde, Stunde12, Minute,
                   Sekunde, Tageszeit, Wochentag)

struct Segmentteil {
    Segmentart Art = Segmentart::Text;
    std::u16string Muster; // its part of the pattern
    int32_t Anzahl = 0;    // of its letter
};

/// The arithmetic of such parts.
struct Segmente {
    static constexpr size_t Hoechstens = 32;
    /// The parts of a pattern, one more than there may be where it has too many.
    static std::vector<Segmentteil> Zerlege(std::u16string_view muster);

    static bool IstBearbeitbar(Segmentart art) {
        return art != Segmentart::Text && art != Segmentart::Wochentag;
    }
    static bool IstJahr(Segmentart art) { return art == Segmentart::Jahr || art == Segmentart::JahrLang; }
    static bool IstZahl(Segmentart art) {
        return IstBearbeitbar(art) && art != Segmentart::MonatName && art != Segmentart::Tageszeit;
    }

    static int32_t Lies(Segmentart art, DateTime zeit);
    struct Grenzen {
        int32_t Min, Max;
    };
    static Grenzen Bereich(Segmentart art, DateTime zeit);
    /// What is out of range becomes the nearest value. A day that the new month doesn't have becomes its last
    /// one.
    static DateTime Setze(Segmentart art, DateTime zeit, int32_t wert);
    /// One step on; behind the last value comes the first one again, except for years.
    static DateTime Dreh(Segmentart art, DateTime zeit, int32_t schritt);
};

} // namespace Tervan::UI::Controls
