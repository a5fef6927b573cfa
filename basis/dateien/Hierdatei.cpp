#include "basis/dateien/Hierdatei.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"

#include <sys/stat.h>

namespace Tervan {

namespace {

/// Itself, not what it leads to; without a kind when there is nothing.
struct stat StandOhneVerweis(std::u16string_view pfad) {
    struct stat stand;
    return lstat(Pfad::FuerSystem(pfad).c_str(), &stand) == 0 ? stand : (struct stat){};
}

} // namespace

bool IstUmgeleitet(std::u16string_view pfad) {
    return S_ISLNK(StandOhneVerweis(pfad).st_mode) || S_ISLNK(StandOhneVerweis(Pfad::Ordner(pfad)).st_mode);
}

void ErsetzeDateiHier(std::u16string_view pfad, std::span<const uint8_t> inhalt) {
    if (S_ISLNK(StandOhneVerweis(Pfad::Ordner(pfad)).st_mode))
        throw UnauthorizedAccessException(u"Der Ordner ist ein Verweis: " +
                                          std::u16string(Pfad::Ordner(pfad)));
    const struct stat stand = StandOhneVerweis(pfad);
    if (S_ISLNK(stand.st_mode) || stand.st_nlink > 1) // by its other names, it may be any file, too
        Loesche(pfad);
    ErsetzeDatei(pfad, inhalt);
}

} // namespace Tervan
