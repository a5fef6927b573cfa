/*
 * Finds the folders that belong to the user and the program, from environment variables first and
 * fixed places otherwise, and makes private folders and random names. The three XDG folders share
 * one helper that falls back on the home folder. Zwischenordner only chooses a path;
 * PrivaterOrdner creates and checks it.
 */
#include "basis/prozesse/Umgebung.h"

#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <array>
#include <cerrno>
#include <climits>
#include <cstdlib>

#include <pwd.h>
#include <sys/random.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Tervan {

std::optional<std::u16string> Umgebungsvariable(std::u16string_view name) {
    const char* wert = std::getenv(NachUtf8(name).c_str());
    return wert ? std::optional(Pfad::VonSystem(wert)) : std::nullopt;
}

std::u16string Heimordner() {
    // An empty HOME counts as missing; then the user database is asked.
    if (auto heim = Umgebungsvariable(u"HOME"); heim && !heim->empty())
        return *heim;
    passwd eintrag;
    passwd* gefunden = nullptr;
    std::array<char, 16384> platz;
    // The strings of the entry lie in `platz`, so the path is converted before this returns.
    // Without an entry `gefunden` stays null.
    getpwuid_r(geteuid(), &eintrag, platz.data(), platz.size(), &gefunden);
    return gefunden ? Pfad::VonSystem(gefunden->pw_dir) : std::u16string();
}

namespace {

std::u16string Benutzerordner(std::u16string_view variable, std::u16string_view imHeim) {
    std::u16string ordner = Umgebungsvariable(variable).value_or(u"");
    return Pfad::IstVoll(ordner) ? ordner : Pfad::Verbinde(Heimordner(), imHeim);
}

} // namespace

std::u16string Konfigurationsordner() { return Benutzerordner(u"XDG_CONFIG_HOME", u".config"); }
std::u16string Zustandsordner() { return Benutzerordner(u"XDG_STATE_HOME", u".local/state"); }
std::u16string Cacheordner() { return Benutzerordner(u"XDG_CACHE_HOME", u".cache"); }

std::u16string Programmordner() {
    std::array<char, PATH_MAX> pfad;
    // readlink writes no terminating zero, so the length has to go along.
    ssize_t laenge = readlink("/proc/self/exe", pfad.data(), pfad.size());
    if (laenge < 0)
        WirfSystemfehler(errno);
    return std::u16string(Pfad::Ordner(Pfad::VonSystem({pfad.data(), static_cast<size_t>(laenge)})));
}

std::u16string Zwischenordner() {
    std::u16string oben = Umgebungsvariable(u"TMPDIR").value_or(u"");
    // The user id in the name keeps users apart who share /tmp.
    return PrivaterOrdner(
        Pfad::Verbinde(Pfad::IstVoll(oben) ? oben : u"/tmp", u"tervan-" + ZahlText(geteuid())));
}

std::u16string PrivaterOrdner(std::u16string pfad) {
    std::string name = Pfad::FuerSystem(pfad);
    // A folder that exists already is no error yet; the checks below decide about it.
    if (mkdir(name.c_str(), 0700) < 0 && errno != EEXIST)
        WirfSystemfehler(errno, pfad);
    struct stat stand;
    // lstat doesn't follow a symbolic link, so a link is refused as something other than a folder.
    if (lstat(name.c_str(), &stand) < 0)
        WirfSystemfehler(errno, pfad);
    // No rights for group or others: 0700 passes, 0750 leaves 050 and is refused.
    if (!S_ISDIR(stand.st_mode) || stand.st_uid != geteuid() || (stand.st_mode & 077) != 0)
        throw UnauthorizedAccessException(u"Der Ordner gehört nicht allein diesem Benutzer: " + pfad);
    return pfad;
}

std::u16string ZufallsId() {
    uint64_t bits[2];
    if (getrandom(bits, sizeof bits, 0) != sizeof bits)
        WirfSystemfehler(errno);
    return NachKlein(HexText(bits[0], 16) + HexText(bits[1], 16));
}

} // namespace Tervan
