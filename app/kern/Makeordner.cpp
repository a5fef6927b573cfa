/*
 * Follows the output of make line by line and keeps a list of folders from it. An entered folder
 * moves to the front and one that was left to the end, so Alle gives the current one first. The
 * list starts with one folder and doesn't become empty, which Folge relies on when it joins names
 * to the first.
 */
#include "app/kern/Makeordner.h"

#include "basis/dateien/Pfad.h"

#include <algorithm>
#include <optional>

namespace Tervan::Studio {

namespace {

/// What stands in quotes between the two parts of a line.
std::optional<std::u16string_view> Zwischen(std::u16string_view zeile, std::u16string_view davor,
                                            std::u16string_view danach) {
    const size_t anfang = zeile.find(davor);
    if (anfang == zeile.npos || !zeile.ends_with(danach))
        return std::nullopt;
    zeile = zeile.substr(anfang + davor.size());
    // After the first part, '/a/b' remains with its quotes, six characters; dropping one in front
    // and the ending leaves the four of /a/b. Empty quotes give nothing. The opening quote may be
    // any character.
    return zeile.size() > danach.size() + 1 ? std::optional(zeile.substr(1, zeile.size() - danach.size() - 1))
                                            : std::nullopt;
}

} // namespace

void Makeordner::Folge(std::u16string_view zeile) {
    constexpr size_t Hoechstens = 100;
    constexpr struct {
        std::u16string_view Davor, Danach;
        bool Betritt;
    } Saetze[] = {
        {u": Entering directory ", u"'", true},
        {u": Leaving directory ", u"'", false},
        {u": Verzeichnis ", u"“ wird betreten", true},
        {u": Verzeichnis ", u"“ wird verlassen", false},
    };
    for (const auto& satz : Saetze)
        if (const auto ordner = Zwischen(zeile, satz.Davor, satz.Danach)) {
            std::lock_guard halt(sperre_);
            const std::u16string pfad = Pfad::Verbinde(ordner_[0], *ordner);
            // Removed before it is put in again, so each folder stands there once: from /a,
            // entering /a/b gives /a/b, /a, and leaving it gives /a, /a/b.
            std::erase(ordner_, pfad);
            ordner_.insert(satz.Betritt ? ordner_.begin() : ordner_.end(), pfad);
            if (ordner_.size() > Hoechstens)
                ordner_.pop_back();
            return;
        }
}

std::vector<std::u16string> Makeordner::Alle() const {
    std::lock_guard halt(sperre_);
    return ordner_;
}

} // namespace Tervan::Studio
