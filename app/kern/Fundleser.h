#pragma once

#include "app/kern/Fehlerleser.h"
#include "app/kern/Makeordner.h"

namespace Tervan::Studio {

/// Finds errors and warnings in one stream of a task's output, with what the lines around them tell: how a
/// compiler counts columns, and for an error in a library, which of the user's own lines has led there.
class Fundleser {
public:
    /// What is in `projekt` is the user's own; without one, everything.
    Fundleser(const Fehlerleser& muster, const Makeordner& ordner, std::u16string quelle,
              std::u16string projekt, std::function<void(const SprachDiagnose&)> melde)
        : muster_(muster), ordner_(ordner), quelle_(std::move(quelle)), projekt_(std::move(projekt)),
          melde_(std::move(melde)) {}

    void Lies(std::u16string_view zeile);
    /// The stream has ended.
    void Schliesse();

private:
    std::optional<SprachDiagnose> Suche(const Fehlerleser& leser, std::u16string_view zeile) const;
    bool IstEigen(const SprachDiagnose& fund) const;
    void SiehPfeil(std::u16string_view zeile);
    int32_t Stelle(const SprachDiagnose& fund);

    const Fehlerleser& muster_;
    const Makeordner& ordner_;
    const std::u16string quelle_, projekt_;
    const std::function<void(const SprachDiagnose&)> melde_;

    std::optional<SprachDiagnose> offener_; // to whom the next lines belong
    int32_t spalte_ = 0, zeilenSeither_ = 0;
    enum class Zaehlung : uint8_t { Unbekannt, Bytes, Sichtbares } zaehlung_ = Zaehlung::Unbekannt;

    std::optional<SprachDiagnose> herkunft_; // the nearest of the user's own lines
    bool liestHerkunft_ = false;
    std::u16string uri_, text_; // of the last file that was looked at
    std::vector<std::u16string_view> zeilen_;
};

} // namespace Tervan::Studio
