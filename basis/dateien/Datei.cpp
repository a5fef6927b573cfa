/*
 * Turns the system's calls for files and folders into functions that throw when the system
 * refuses. Lesedatei notes length, time and owner once, on opening; later reads and images go
 * through the same descriptor, so they stay with that file even if its name then leads to another.
 * The free functions keep no state between calls.
 */
#include "basis/dateien/Datei.h"

#include "basis/dateien/Pfad.h"
#include "basis/dateien/Schreiben.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/text/Text.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>

#include <dirent.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Tervan {

namespace {

constexpr int64_t Jahr1970 = 621'355'968'000'000'000; // in steps of 100 ns since the year 1

/// Raises the last error of the system. A file only counts as missing when its folder is there.
[[noreturn]] void Wirf(std::u16string_view pfad) {
    // Saved first, because the look at the folder below makes system calls that may change errno.
    int nummer = errno;
    if (nummer == ENOENT && ArtVon(Pfad::Ordner(Pfad::OhneEndtrenner(Pfad::Voll(pfad)))) != Dateiart::Ordner)
        nummer = ENOTDIR;
    WirfSystemfehler(nummer, pfad);
}

void PruefeRegulaer(const struct stat& stand, std::u16string_view pfad) {
    if (!S_ISREG(stand.st_mode))
        throw IOException(u"Das ist keine gewöhnliche Datei: " + std::u16string(pfad));
}

} // namespace

Dateiart ArtVon(std::u16string_view pfad) {
    struct stat stand;
    // stat follows links, so a link to a folder counts as Ordner and one that leads nowhere as
    // Fehlt.
    if (pfad.empty() || stat(Pfad::FuerSystem(pfad).c_str(), &stand) < 0)
        return Dateiart::Fehlt;
    return S_ISREG(stand.st_mode)   ? Dateiart::Datei
           : S_ISDIR(stand.st_mode) ? Dateiart::Ordner
                                    : Dateiart::Anderes;
}

Lesedatei::Lesedatei(std::u16string_view pfad) : pfad_(pfad) {
    std::string name = Pfad::FuerSystem(pfad);
    struct stat stand;
    if (stat(name.c_str(), &stand) < 0)
        Wirf(pfad);
    PruefeRegulaer(stand, pfad);
    // Even if a pipe takes the place of the file just now, this doesn't block.
    deskriptor_ = Deskriptor(open(name.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY));
    if (!deskriptor_ || fstat(deskriptor_.Nummer(), &stand) < 0)
        Wirf(pfad);
    // The name may have come to lead elsewhere since the first check, so what was really opened is
    // checked again, and the values below come from it.
    PruefeRegulaer(stand, pfad);
    laenge_ = stand.st_size;
    // One second and 500 ns after the start of 1970 gives Jahr1970 + 10'000'000 + 5.
    schreibzeit_ = Jahr1970 + stand.st_mtim.tv_sec * 10'000'000 + stand.st_mtim.tv_nsec / 100;
    // Owned by root and writable by neither group nor others: 0644 passes, 0664 does not.
    bestaendig_ = stand.st_uid == 0 && (stand.st_mode & (S_IWGRP | S_IWOTH)) == 0;
}

Bytes Lesedatei::Lies(int64_t anzahl) {
    Bytes bytes = LiesAb(stelle_, anzahl);
    // Reached only when the read succeeded; after an exception the position is the old one.
    stelle_ += anzahl;
    return bytes;
}

Bytes Lesedatei::LiesAb(int64_t ort, int64_t anzahl) const {
    auto speicher = std::make_shared_for_overwrite<uint8_t[]>(anzahl);
    std::span<uint8_t> ganz(speicher.get(), anzahl);
    // pread may give less than was asked for: if 4 of 10 bytes come, the next round asks for 6
    // from `ort` + 4. An interrupted call counts as 0 bytes and is repeated.
    for (auto rest = ganz; !rest.empty();) {
        ssize_t gelesen = pread(deskriptor_.Nummer(), rest.data(), rest.size(), ort);
        if (gelesen == 0)
            throw EndOfStreamException(u"Die Datei endet zu früh: " + pfad_);
        if (gelesen < 0 && errno != EINTR)
            Wirf(pfad_);
        rest = rest.subspan(std::max<ssize_t>(gelesen, 0));
        ort += std::max<ssize_t>(gelesen, 0);
    }
    return Bytes(ganz, speicher);
}

Bytes Lesedatei::Abbild() const {
    // mmap refuses a length of 0.
    if (laenge_ == 0)
        return {};
    size_t laenge = static_cast<size_t>(laenge_);
    void* anfang = mmap(nullptr, laenge, PROT_READ, MAP_PRIVATE, deskriptor_.Nummer(), 0);
    if (anfang == MAP_FAILED)
        Wirf(pfad_);
    // A mapping outlives the closing of its descriptor; it ends when the last owner of this
    // pointer lets go.
    std::shared_ptr<const void> halter(anfang, [laenge](void* abbild) { munmap(abbild, laenge); });
    return Bytes({static_cast<const uint8_t*>(anfang), laenge}, std::move(halter));
}

Bytes LiesDatei(std::u16string_view pfad, int64_t hoechstens) {
    Lesedatei datei(pfad);
    if (datei.Laenge() > hoechstens)
        throw IOException(u"Die Datei ist zu gross: " + std::u16string(pfad));
    // Reads the length noted on opening: what is appended later is left out, and a file that
    // shrank gives an EndOfStreamException.
    return datei.Lies(datei.Laenge());
}

// O_EXCL checks and creates in one step, so a name that exists fails, even a link that leads
// nowhere.
Neudatei::Neudatei(std::u16string_view pfad, bool ausfuehrbar)
    : pfad_(pfad), deskriptor_(open(Pfad::FuerSystem(pfad).c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC,
                                    ausfuehrbar ? 0777 : 0666)) {
    if (!deskriptor_)
        Wirf(pfad);
}

void Neudatei::Schreibe(std::span<const uint8_t> daten) {
    if (!SchreibeGanz(deskriptor_.Nummer(), daten))
        Wirf(pfad_);
}

std::vector<Ordnereintrag> LiesOrdner(std::u16string_view pfad) {
    auto schliesse = [](DIR* offen) { closedir(offen); };
    std::unique_ptr<DIR, decltype(schliesse)> ordner(opendir(Pfad::FuerSystem(pfad).c_str()));
    if (!ordner)
        WirfSystemfehler(errno == ENOENT ? ENOTDIR : errno, pfad);
    auto frage = [&](const dirent& eintrag, int wie) -> mode_t {
        struct stat stand;
        return fstatat(dirfd(ordner.get()), eintrag.d_name, &stand, wie) == 0 ? stand.st_mode & S_IFMT : 0;
    };
    std::vector<Ordnereintrag> eintraege;
    // readdir returns null both at the end and on an error. Only errno tells them apart, so it is
    // cleared before each call; the questions in the loop may have left something in it.
    while (dirent* eintrag = (errno = 0, readdir(ordner.get()))) {
        std::string_view name = eintrag->d_name;
        if (name == "." || name == "..")
            continue;
        // Not every file system says at once what an entry is.
        mode_t art =
            eintrag->d_type == DT_UNKNOWN ? frage(*eintrag, AT_SYMLINK_NOFOLLOW) : DTTOIF(eintrag->d_type);
        // A link is followed to learn what it leads to. If it is broken, the answer is 0, and the
        // entry counts as a link but not as a folder.
        mode_t ziel = art == S_IFLNK ? frage(*eintrag, 0) : art;
        eintraege.push_back({Pfad::Verbinde(pfad, Pfad::VonSystem(name)), ziel == S_IFDIR, art == S_IFLNK});
    }
    if (errno)
        Wirf(pfad);
    std::ranges::sort(eintraege, {}, &Ordnereintrag::pfad);
    return eintraege;
}

void LegeOrdnerAn(std::u16string_view pfad) {
    std::string name = Pfad::FuerSystem(pfad);
    if (mkdir(name.c_str(), 0777) == 0)
        return;
    int fehler = errno;
    std::u16string_view darueber = Pfad::Ordner(Pfad::OhneEndtrenner(pfad));
    // Goes up only when something above is missing. For a/b/c with only a there, the call for a/b
    // makes b, then c is tried again.
    if (fehler == ENOENT && !darueber.empty()) {
        LegeOrdnerAn(darueber);
        fehler = mkdir(name.c_str(), 0777) == 0 ? 0 : errno;
    }
    // Whoever made the folder first, it is there: EEXIST is an error only if something else has
    // the name.
    if (fehler && ArtVon(pfad) != Dateiart::Ordner)
        WirfSystemfehler(fehler, pfad);
}

void Loesche(std::u16string_view pfad) {
    std::error_code fehler;
    std::filesystem::remove_all(Pfad::FuerSystem(pfad), fehler);
    if (fehler)
        WirfSystemfehler(fehler.value(), pfad);
}

void Verschiebe(std::u16string_view von, std::u16string_view nach) {
    // The exception gets `von` as its path, even where `nach` is the cause.
    if (rename(Pfad::FuerSystem(von).c_str(), Pfad::FuerSystem(nach).c_str()) < 0)
        WirfSystemfehler(errno, von);
}

} // namespace Tervan
