#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tervan::Studio::App {

/// By what a file shows that somebody has written it.
struct Dateistand {
    int64_t Zeit = 0, Laenge = -1; // -1: it isn't there
    bool operator==(const Dateistand&) const = default;

    bool IstDa() const { return Laenge >= 0; }
    static Dateistand Von(std::u16string_view pfad);
};

/// A text as it stands in its file. Disks may be slow, or not answer at all: what reads them here is for
/// threads that can wait.
struct Dateitext {
    static constexpr int64_t HoechsteGroesse = 64 * 1024 * 1024;

    std::u16string Text;
    bool HatMarke = false; ///< the file begins with a byte-order mark
    bool IstUtf8 = true;   ///< else it can't be written again as it was
    Dateistand Stand;
    std::u16string Ort; ///< of the file itself, behind all links

    /// Fails with the reason, for people.
    static Dateitext Lies(std::u16string_view pfad);
    static Dateitext Von(std::string_view inhalt);
    /// What is to stand in the file.
    std::string Inhalt() const;
};

} // namespace Tervan::Studio::App
