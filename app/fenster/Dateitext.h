#pragma once

#include "app/protokoll/Baudaten.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Tervan::Studio::App {

/// By what a file shows that somebody has written it.
struct Dateistand {
    int64_t Zeit = 0, Laenge = -1; ///< -1: it isn't there
    /// When anything was done to it; copies can have the time of another file. 0 when that was just now:
    /// then the next change may leave no trace.
    int64_t Beruehrt = 0;
    uint32_t Rechte = 0;
    uint64_t Summe = 0; ///< of what it holds
    bool operator==(const Dateistand&) const = default;

    bool IstDa() const { return Laenge >= 0; }
    /// Who writes a file or gives it another place need not have changed it.
    bool HaeltDasselbe(const Dateistand& anderer) const {
        return Laenge == anderer.Laenge && Summe == anderer.Summe;
    }
    /// What it holds, in a word. Empty when it isn't there.
    std::u16string Kennung() const;

    /// Reads the file only where that may decide whether it holds the same as before.
    static Dateistand Von(std::u16string_view pfad, const Dateistand& bekannter);
    /// Of a file with that content, wherever it is.
    static Dateistand Mit(std::string_view inhalt);
};

/// A text as it stands in its file. Disks may be slow, or not answer at all: what reads them here is for
/// threads that can wait.
struct Dateitext {
    static constexpr int64_t HoechsteGroesse = 64 * 1024 * 1024;

    std::u16string Text;
    bool HatMarke = false; ///< the file begins with a byte-order mark
    bool IstUtf8 = true;   ///< else it can't be written again as it was
    Dateistand Stand;
    std::u16string Ort;         ///< of the file itself, behind all links
    std::u16string Programmort; ///< as other programs name it, which know no link to its folder
    Baudaten::Umfeld Umfeld;    ///< where the user trusts nobody; only of what is to be edited

    /// Fails with the reason, for people.
    static Dateitext Lies(std::u16string_view pfad);
    static Dateitext Von(std::string_view inhalt);
    /// What is to stand in the file.
    std::string Inhalt() const;
};

} // namespace Tervan::Studio::App
