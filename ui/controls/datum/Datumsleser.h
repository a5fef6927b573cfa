#pragma once

#include "ui/controls/datum/Kalenderformat.h"

namespace Tervan::UI::Controls {

enum class Leseart : uint8_t {
    Gelesen,
    Leer,
    ZuLang,
    KeinDatum,
    TagFalsch,
    MonatFalsch,
    JahrFalsch,
    KeineZeit
};
TERVAN_AUFZAEHLUNG(Leseart, Gelesen, Leer, ZuLang, KeinDatum, TagFalsch, MonatFalsch, JahrFalsch, KeineZeit)

/// How far a text could be read as a date or a time.
struct Leseergebnis {
    bool IstZeit = false;
    Leseart Art = Leseart::Gelesen;
    int32_t Stelle = 0; // where it failed; the end of a text that was read
    TERVAN_VERBUND(Leseergebnis, IstZeit, Art, Stelle)

    explicit operator bool() const { return Art == Leseart::Gelesen; }
    /// What the user is told; empty for a text that was read.
    std::u16string Text() const;
};

/// Reads dates and times as people type them: "24.12.", "241226", "Do, 24. Dez 2026", "14h30", "2:30 pm".
struct Datumsleser {
    /// The pattern, by default that of the short date, says in which order day, month and year come. Today
    /// gives the year where none is typed, and the century of two digits.
    static Leseergebnis LiesDatum(std::u16string_view text, const Kalenderformat& format,
                                  std::u16string_view muster, DateTime heute, DateTime& ergebnis);
    static Leseergebnis LiesZeit(std::u16string_view text, const Kalenderformat& format, TimeSpan& ergebnis);
    /// A date, a time, or one behind the other. A time alone is one of today.
    static std::optional<DateTime> LiesBeides(std::u16string_view text, const Kalenderformat& format,
                                              DateTime heute, std::u16string_view muster = {});

    /// The year within the hundred that began 80 years before today.
    static int32_t ZweistelligesJahr(int32_t jahr, int32_t tag, int32_t monat, DateTime heute);

    static constexpr size_t MaxText = 256;
};

} // namespace Tervan::UI::Controls
