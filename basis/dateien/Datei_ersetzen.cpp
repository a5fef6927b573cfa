#include "basis/dateien/TauscheDatei.h"

#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Notablage.h"
#include "basis/dateien/Pfad.h"
#include "basis/dateien/Schreiben.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <array>
#include <cerrno>
#include <climits>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <mutex>
#include <set>

#include <dirent.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace Tervan {

namespace {

using Inhalt = std::span<const uint8_t>;

constexpr const char* Zugriffsliste = "system.posix_acl_access";

using Bedingung = std::function<bool()>;
constexpr int Ueberholt = ECANCELED; // it doesn't hold any more

std::string HinterVerweisen(std::string name) {
    std::unique_ptr<char, decltype(&std::free)> ziel(realpath(name.c_str(), nullptr), &std::free);
    if (ziel)
        return ziel.get();
    constexpr int meiste = 40; // as many as the system follows
    std::string verweis(PATH_MAX, '\0');
    for (int i = 0; i < meiste; i++) {
        const ssize_t laenge = readlink(name.c_str(), verweis.data(), verweis.size());
        if (laenge <= 0)
            break;
        const std::string weiter = verweis.substr(0, laenge);
        name = weiter.starts_with('/') ? weiter : name.substr(0, name.rfind('/') + 1) + weiter;
    }
    return name;
}

struct Ziel {
    explicit Ziel(std::u16string_view pfad)
        : Angabe(pfad), Ganz(HinterVerweisen(Pfad::FuerSystem(pfad))), GabEs(stat(Ganz.c_str(), &Alt) == 0) {
        if (GabEs && !S_ISREG(Alt.st_mode))
            throw IOException(u"Das ist keine gewöhnliche Datei: " + Angabe);
    }

    std::u16string Angabe;
    std::string Ganz;
    struct stat Alt;
    bool GabEs;
};

// Protection ----------------------------------------------------------------------------------------

/// The administrator may write everything; for him, it counts that nobody else may.
bool IstGeschuetzt(const Ziel& ziel) {
    return ziel.GabEs && ((ziel.Alt.st_mode & 0222) == 0 ||
                          (faccessat(AT_FDCWD, ziel.Ganz.c_str(), W_OK, AT_EACCESS) < 0 && errno == EACCES));
}

bool DarfSchutzAufheben(const Ziel& ziel) { return geteuid() == 0 || geteuid() == ziel.Alt.st_uid; }

// Another file takes the place ------------------------------------------------------------------------

/// Labels, notes, and the list of those who may do more than others, if it still fits.
void UebernimmMerkmale(int neu, const Ziel& ziel, bool mitListe) {
    std::string namen(XATTR_LIST_MAX, '\0'), wert(XATTR_SIZE_MAX, '\0');
    const ssize_t laenge = listxattr(ziel.Ganz.c_str(), namen.data(), namen.size());
    for (const char* name = namen.data(); name < namen.data() + laenge; name += strlen(name) + 1) {
        const std::string_view n = name;
        if (!n.starts_with("user.") && n != "security.selinux" && !(mitListe && n == Zugriffsliste))
            continue;
        if (const ssize_t l = getxattr(ziel.Ganz.c_str(), name, wert.data(), wert.size()); l >= 0)
            fsetxattr(neu, name, wert.data(), l, 0);
    }
}

/// Who may write a file may not always give it away. It then belongs to its last writer, whose group sees no
/// more of it than everybody. Some disks, such as those that a desktop reaches over a network, know no giving
/// away, but have the right group from the beginning.
void UebernimmRechte(int neu, const Ziel& ziel) {
    struct stat stand;
    const bool gruppe =
        fchown(neu, -1, ziel.Alt.st_gid) == 0 || (fstat(neu, &stand) == 0 && stand.st_gid == ziel.Alt.st_gid);
    [[maybe_unused]] const int egal = fchown(neu, ziel.Alt.st_uid, -1);
    mode_t rechte = ziel.Alt.st_mode & 07777;
    if (!gruppe)
        rechte &= 05707 | (rechte & 07) << 3;
    fremovexattr(neu, Zugriffsliste); // from the folder
    fchmod(neu, rechte);
    UebernimmMerkmale(neu, ziel, gruppe);
}

// What a new file is called until it takes its place: no user has such a name.

constexpr std::string_view Vorsilbe = ".tervan-";

std::string Zwischenname() { return std::string(Vorsilbe) + NachUtf8(ZufallsId()); }

bool IstZwischenname(std::string_view name) {
    constexpr size_t laenge = 32;
    return name.starts_with(Vorsilbe) && name.size() == Vorsilbe.size() + laenge &&
           name.find_first_not_of("0123456789abcdef", Vorsilbe.size()) == name.npos;
}

/// A folder that was made anew often has the number of the old one.
bool IstErsterBesuch(int ordner) {
    static std::mutex schloss;
    static auto& besuchte = *new std::set<std::array<uint64_t, 5>>(); // threads may outlive statics
    struct statx s {};
    const std::lock_guard sperre(schloss);
    return statx(ordner, "", AT_EMPTY_PATH, STATX_INO | STATX_BTIME, &s) == 0 &&
           besuchte
               .insert({s.stx_dev_major, s.stx_dev_minor, s.stx_ino, uint64_t(s.stx_btime.tv_sec),
                        s.stx_btime.tv_nsec})
               .second;
}

/// Who dies between the last two steps of saving leaves the new file under the name that it had meanwhile.
/// Once for each folder is enough: reading a long one on a slow share takes its time.
void RaeumeAuf(int ordner) {
    constexpr time_t lange = 60;
    if (!IstErsterBesuch(ordner))
        return;
    auto schliesse = [](DIR* d) { closedir(d); };
    std::unique_ptr<DIR, decltype(schliesse)> offen(
        fdopendir(openat(ordner, ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC)));
    while (const dirent* eintrag = offen ? readdir(offen.get()) : nullptr) {
        struct stat stand;
        if (IstZwischenname(eintrag->d_name) &&
            fstatat(ordner, eintrag->d_name, &stand, AT_SYMLINK_NOFOLLOW) == 0 && S_ISREG(stand.st_mode) &&
            stand.st_mtim.tv_sec + lange < time(nullptr))
            unlinkat(ordner, eintrag->d_name, 0);
    }
}

/// Puts a new file into the place of the old one, all at once. Until it is whole it has no name, where the
/// disk can do that, so that nothing of it is left when the program dies. False with errno if that doesn't
/// go.
bool Tausche(const Ziel& ziel, Inhalt inhalt, const Bedingung& gilt) {
    const size_t trenner = ziel.Ganz.rfind('/') + 1;
    const Deskriptor oben(
        open(trenner ? ziel.Ganz.substr(0, trenner).c_str() : ".", O_PATH | O_DIRECTORY | O_CLOEXEC));
    if (!oben)
        return false;
    const int ordner = oben.Nummer();
    const std::string name = Zwischenname();
    const mode_t rechte = ziel.GabEs ? 0600 : 0666;

    Deskriptor neu(openat(ordner, ".", O_TMPFILE | O_WRONLY | O_CLOEXEC, rechte));
    const bool namenlos = bool(neu);
    if (!neu && (errno == EOPNOTSUPP || errno == EISDIR || errno == EINVAL))
        neu = Deskriptor(openat(ordner, name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, rechte));
    if (!neu)
        return false;
    if (ziel.GabEs)
        UebernimmRechte(neu.Nummer(), ziel);
    const std::string hier = "/proc/self/fd/" + std::to_string(neu.Nummer());
    if (SchreibeGanz(neu.Nummer(), inhalt) && fsync(neu.Nummer()) == 0 &&
        (!namenlos || linkat(AT_FDCWD, hier.c_str(), ordner, name.c_str(), AT_SYMLINK_FOLLOW) == 0) &&
        gilt() && renameat(ordner, name.c_str(), ordner, ziel.Ganz.c_str() + trenner) == 0) {
        fsync(Deskriptor(openat(ordner, ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC)).Nummer());
        RaeumeAuf(ordner);
        return true;
    }
    const int fehler = errno;
    unlinkat(ordner, name.c_str(), 0);
    errno = fehler;
    return false;
}

/// The file itself may still be written: the folder is protected, or belongs to somebody else who lets others
/// only change what is in his files, or the file is mounted there.
bool LiegtAmOrdner(int fehler) {
    return fehler == EACCES || fehler == EPERM || fehler == EROFS || fehler == EBUSY || fehler == EXDEV;
}

// The file itself is written --------------------------------------------------------------------------

Deskriptor OeffneZumSchreiben(const Ziel& ziel) {
    const char* name = ziel.Ganz.c_str();
    constexpr int art = O_WRONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY;
    Deskriptor datei(open(name, art));
    if (!datei && errno == EACCES && DarfSchutzAufheben(ziel) &&
        chmod(name, (ziel.Alt.st_mode & 07777) | 0200) == 0) {
        datei = Deskriptor(open(name, art));
        chmod(name, ziel.Alt.st_mode & 07777);
    }
    if (!datei)
        WirfSystemfehler(errno, ziel.Angabe);
    return datei;
}

/// Programs that save here take turns. One that only holds the file can't keep others from saving.
void WarteAufAndere(int datei) {
    constexpr int versuche = 200;
    for (int i = 0; i < versuche && flock(datei, LOCK_EX | LOCK_NB) < 0; i++)
        usleep(10'000);
}

bool Ueberschreibe(int datei, Inhalt inhalt) {
    return lseek(datei, 0, SEEK_SET) == 0 && SchreibeGanz(datei, inhalt) &&
           ftruncate(datei, static_cast<off_t>(inhalt.size())) == 0 && fsync(datei) == 0;
}

/// What was there comes back after a failure. If the program dies, the new content is in the Notablage.
bool SchreibeHinein(const Ziel& ziel, Inhalt inhalt, const Bedingung& gilt) {
    const Deskriptor datei = OeffneZumSchreiben(ziel);
    WarteAufAndere(datei.Nummer());
    if (!gilt())
        return false;
    const Bytes alt = LiesDatei(ziel.Angabe, INT64_MAX);
    Notablage ablage = Notablage::Lege(Pfad::VonSystem(ziel.Ganz), inhalt);
    if (Ueberschreibe(datei.Nummer(), inhalt)) {
        ablage.Verwirf();
        return true;
    }
    const int fehler = errno;
    if (Ueberschreibe(datei.Nummer(), alt))
        ablage.Verwirf();
    WirfSystemfehler(fehler, ziel.Angabe);
}

} // namespace

std::u16string EchterPfad(std::u16string_view pfad) {
    return pfad.empty() ? std::u16string() : Pfad::VonSystem(HinterVerweisen(Pfad::FuerSystem(pfad)));
}

std::u16string OhneOrdnerverweise(std::u16string_view pfad) {
    const std::u16string_view name = Pfad::Name(pfad);
    return name.empty() ? EchterPfad(pfad) : Pfad::Verbinde(EchterPfad(Pfad::Ordner(pfad)), name);
}

bool IstSchreibgeschuetzt(std::u16string_view pfad) {
    if (ArtVon(pfad) != Dateiart::Datei)
        return false;
    const Ziel ziel(pfad);
    return IstGeschuetzt(ziel) && DarfSchutzAufheben(ziel);
}

bool IstNurLesbar(std::u16string_view pfad) {
    if (ArtVon(pfad) != Dateiart::Datei)
        return false;
    const Ziel ziel(pfad);
    return IstGeschuetzt(ziel) || faccessat(AT_FDCWD, ziel.Ganz.c_str(), W_OK, AT_EACCESS) < 0;
}

void ErsetzeDatei(std::u16string_view pfad, Inhalt inhalt, Schreibschutz schutz) {
    TauscheDatei(pfad, inhalt, schutz, [] { return true; });
}

bool TauscheDatei(std::u16string_view pfad, Inhalt inhalt, Schreibschutz schutz, const Bedingung& gilt) {
    const Ziel ziel(pfad);
    if (IstGeschuetzt(ziel) && (schutz == Schreibschutz::Achten || !DarfSchutzAufheben(ziel)))
        throw UnauthorizedAccessException(u"Die Datei ist schreibgeschützt: " + ziel.Angabe);
    // The other names of a file with several would keep the old content.
    const bool einName = !ziel.GabEs || ziel.Alt.st_nlink <= 1;
    const auto frage = [&] {
        const bool ja = gilt();
        errno = ja ? errno : Ueberholt;
        return ja;
    };
    if (einName && Tausche(ziel, inhalt, frage))
        return true;
    if (einName && errno == Ueberholt)
        return false;
    if (einName && !(ziel.GabEs && LiegtAmOrdner(errno)))
        WirfSystemfehler(errno == ENOENT ? ENOTDIR : errno, pfad); // only the folder can be missing
    return SchreibeHinein(ziel, inhalt, gilt);
}

} // namespace Tervan
