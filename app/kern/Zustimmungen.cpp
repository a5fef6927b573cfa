#include "app/kern/Zustimmungen.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

#include <fcntl.h>
#include <sys/stat.h>

namespace Tervan::Studio {

namespace {

/// The nearest project file, as the language server finds it; without one, the file's own folder.
std::u16string Projekt(std::u16string_view pfad) {
    const std::u16string_view eigener = Pfad::Ordner(pfad);
    try {
        for (std::u16string_view ordner = eigener; !ordner.empty(); ordner = Pfad::Ordner(ordner))
            for (const Ordnereintrag& eintrag : LiesOrdner(ordner))
                if (!eintrag.istOrdner && Endet(eintrag.pfad, u".csproj", GrossKlein::Egal))
                    return eintrag.pfad;
    } catch (const Ausnahme&) {
        // Nobody knows what lies in an unreadable folder.
    }
    return std::u16string(eigener);
}

/// Tells the folder of a project from any other one that has ever had its name.
std::u16string Kennzeichen(const std::u16string& projekt) {
    const std::u16string ordner =
        ArtVon(projekt) == Dateiart::Ordner ? projekt : std::u16string(Pfad::Ordner(projekt));
    struct statx angaben;
    if (statx(AT_FDCWD, Pfad::FuerSystem(ordner).c_str(), 0, STATX_INO | STATX_BTIME, &angaben) != 0)
        return {};
    const statx_timestamp geboren =
        angaben.stx_mask & STATX_BTIME ? angaben.stx_btime : statx_timestamp{}; // few disks don't know it
    return Verbinde(angaben.stx_ino, u" ", geboren.tv_sec, u" ", geboren.tv_nsec);
}

} // namespace

bool Zustimmungen::Gilt(std::u16string_view pfad) const {
    const std::u16string projekt = Projekt(pfad);
    const Json* gesehen = datei_.Finde(projekt);
    const auto kennzeichen = gesehen ? gesehen->AlsText() : std::nullopt;
    return kennzeichen && !kennzeichen->empty() && *kennzeichen == Kennzeichen(projekt);
}

void Zustimmungen::Setze(std::u16string_view pfad, bool zugestimmt) {
    const std::u16string projekt = Projekt(pfad);
    datei_.Setze(projekt, zugestimmt ? Json(Kennzeichen(projekt)) : Json());
    datei_.Speichere();
}

} // namespace Tervan::Studio
