/*
 * Picks compiler calls out of build output and keeps one entry for each source that exists on
 * disk. Each line is split into a call, and its sources are then looked up in the folders that
 * Makeordner offers.
 */
#include "app/kern/Baubefehle.h"

#include "app/protokoll/Baudaten.h"
#include "app/protokoll/Uebersetzeraufruf.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"

namespace Tervan::Studio {

void Baubefehle::Lies(std::u16string_view zeile, const Makeordner& ordner) {
    constexpr size_t MaxZeile = 65'536, MaxQuellen = 20'000;
    // Cheap tests first, since every line of output comes through here.
    if (zeile.size() > MaxZeile || zeile.find(u".c") == zeile.npos || eintraege_.size() > MaxQuellen)
        return;
    const auto aufruf = Uebersetzeraufruf::Von(Uebersetzeraufruf::Zerlege(zeile));
    for (const std::u16string& quelle : aufruf.Quellen)
        for (const std::u16string& einer : ordner.Alle()) {
            std::u16string pfad = Pfad::Voll(Pfad::Verbinde(einer, quelle));
            if (ArtVon(pfad) != Dateiart::Datei)
                continue;
            // The first folder that has the file wins, and a later call for the same source
            // replaces the earlier one.
            eintraege_.insert_or_assign(pfad, Baudaten::Gebaut(einer, pfad, aufruf.Schalter));
            break;
        }
}

Json::Liste Baubefehle::Eintraege() const {
    Json::Liste alle;
    for (const auto& [quelle, eintrag] : eintraege_)
        alle.push_back(eintrag);
    return alle;
}

} // namespace Tervan::Studio
