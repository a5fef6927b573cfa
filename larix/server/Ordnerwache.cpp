/*
 * Finds .cs and .larix files that were created or deleted by comparing folder listings with those
 * of the last look. The public Sieh starts the walk, the private one descends and keeps a listing
 * per folder in ordner_. A listing is read again only when the folder's time differs or is too
 * fresh, but subfolders are visited either way, since a folder's time says nothing of changes
 * deeper down.
 */
#include "larix/server/Ordnerwache.h"

#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"

#include <ctime>

#include <sys/stat.h>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

bool ZaehltAls(std::u16string_view pfad) {
    return Endet(pfad, u".cs", GrossKlein::Egal) || Endet(pfad, u".larix", GrossKlein::Egal);
}

/// In nanoseconds; 0 for what is missing, and for what may change again within the same tick.
int64_t Ruhezeit(const std::u16string& pfad) {
    struct stat angaben;
    // A folder changed in second 100 gives 0 at 101 and its time from 102 on, so a listing taken
    // too early is read once more.
    if (stat(Pfad::FuerSystem(pfad).c_str(), &angaben) != 0 || angaben.st_mtim.tv_sec + 1 >= time(nullptr))
        return 0;
    return angaben.st_mtim.tv_sec * 1'000'000'000 + angaben.st_mtim.tv_nsec;
}

} // namespace

std::vector<Ordnerwache::Aenderung> Ordnerwache::Sieh(const std::u16string& projektordner) {
    // Asked before the walk, which enters the folder into the map.
    const bool erstmals = !ordner_.contains(projektordner);
    std::vector<Aenderung> neue;
    Sieh(projektordner, projektordner, neue);
    return erstmals ? std::vector<Aenderung>() : neue;
}

bool Ordnerwache::Sieh(const std::u16string& projektordner, const std::u16string& pfad,
                       std::vector<Aenderung>& neue) {
    // True, so that the parent keeps the folder and tries it again at the next look.
    if (ordner_.size() >= MaxOrdner && !ordner_.contains(pfad))
        return true;
    bool da = true;
    Ordner& ordner = ordner_[pfad]; // stays where it is
    // Taken before the listing, so that a change during it shows as another time later.
    const int64_t zeit = Ruhezeit(pfad);
    if (zeit == 0 || zeit != ordner.Zeit) {
        Ordner jetzt{.Zeit = zeit};
        try {
            for (const Ordnereintrag& eintrag : LiesOrdner(pfad)) {
                if (!eintrag.istOrdner && ZaehltAls(eintrag.pfad))
                    jetzt.Dateien.insert(eintrag.pfad);
                if (eintrag.istOrdner && !eintrag.istVerweis && !Pfad::Name(eintrag.pfad).starts_with(u'.') &&
                    Arbeitsbereich::GehoertDazu(projektordner, eintrag.pfad + u"/x"))
                    jetzt.Unterordner.insert(eintrag.pfad);
            }
        } catch (const Ausnahme&) {
            da = ArtVon(pfad) == Dateiart::Ordner; // if it is gone, so is all that was in it
        }
        for (const std::u16string& datei : jetzt.Dateien)
            if (!ordner.Dateien.contains(datei))
                neue.push_back({datei, DateiAenderung::Erzeugt});
        for (const std::u16string& datei : ordner.Dateien)
            if (!jetzt.Dateien.contains(datei))
                neue.push_back({datei, DateiAenderung::Geloescht});
        jetzt.Unterordner.insert(ordner.Unterordner.begin(),
                                 ordner.Unterordner.end()); // the lost ones once more
        ordner = std::move(jetzt);
    }
    // A lost folder is visited one last time to report its files as deleted; then its entry goes
    // and makes room under MaxOrdner.
    std::erase_if(ordner.Unterordner, [&](const std::u16string& unterordner) {
        return !Sieh(projektordner, unterordner, neue) && ordner_.erase(unterordner);
    });
    return da;
}

} // namespace Tervan::UI::Larix::Sprachserver
