#include "basis/dateien/Notablage.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>
#include <climits>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

namespace Tervan {

namespace {

constexpr char16_t Halb = u'~'; // ends the name of one that is being written

std::u16string ImHeim() { return Pfad::Verbinde(Zustandsordner(), u"Tervan/Notablage"); }
/// For a home that is full or protected; each has its own. It outlives the machine's end, as /tmp may not.
std::u16string Ausweichordner() {
    const size_t heim = std::hash<std::u16string>()(ImHeim());
    return Verbinde(u"/var/tmp/tervan-notablage-", geteuid(), u"-", HexText(heim, 16));
}

/// Only what can be written can be locked on every disk.
Deskriptor Sperre(const std::u16string& datei) {
    Deskriptor sperre;
    for (const int art : {O_RDWR, O_RDONLY})
        if (!sperre)
            sperre = Deskriptor(open(Pfad::FuerSystem(datei).c_str(), art | O_CLOEXEC | O_NOFOLLOW));
    struct stat stand;
    const bool hier = sperre && flock(sperre.Nummer(), LOCK_EX | LOCK_NB) == 0 &&
                      fstat(sperre.Nummer(), &stand) == 0 && stand.st_nlink > 0;
    return hier ? std::move(sperre) : Deskriptor();
}

} // namespace

Notablage Notablage::Lege(std::u16string_view pfad, std::span<const uint8_t> inhalt,
                          std::u16string_view grundlage) {
    Notablage ablage;
    ablage.pfad_ = pfad;
    ablage.Erneuere(inhalt, grundlage);
    return ablage;
}

void Notablage::Erneuere(std::span<const uint8_t> inhalt, std::u16string_view grundlage) {
    grundlage_ = grundlage;
    try {
        LegeOrdnerAn(Pfad::Ordner(ImHeim()));
        Schreibe(PrivaterOrdner(ImHeim()), inhalt);
    } catch (const Ausnahme&) {
        Schreibe(PrivaterOrdner(Ausweichordner()), inhalt);
    }
}

/// What the file held and its path come first; the path begins with a slash and ends with a NUL. The file is
/// locked before it has its name: nobody else takes it for one that was left behind.
void Notablage::Schreibe(const std::u16string& ordner, std::span<const uint8_t> inhalt) {
    const std::u16string datei =
        Pfad::Verbinde(ordner, datei_.empty() ? ZufallsId() : std::u16string(Pfad::Name(datei_)));
    const std::u16string halb = datei + Halb;
    const std::string kopf = Pfad::NachSystem(grundlage_ + pfad_) + '\0';
    Neudatei neu(halb);
    try {
        Deskriptor sperre = Sperre(halb);
        neu.Schreibe(AlsBytes(kopf));
        neu.Schreibe(inhalt);
        if (fsync(sperre.Nummer()) < 0)
            WirfSystemfehler(errno, halb);
        Verschiebe(halb, datei);
        fsync(
            Deskriptor(open(Pfad::FuerSystem(ordner).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)).Nummer());
        sperre_ = std::move(sperre);
    } catch (const Ausnahme&) {
        Loesche(halb);
        throw;
    }
    const std::u16string alte = std::exchange(datei_, datei);
    if (!alte.empty() && alte != datei)
        Loesche(alte);
}

std::vector<Notablage> Notablage::Verwaiste() {
    std::vector<Notablage> verwaiste;
    for (const std::u16string& ordner : {Ausweichordner(), ImHeim()})
        try {
            if (ArtVon(ordner) != Dateiart::Ordner)
                continue;
            for (const Ordnereintrag& eintrag : LiesOrdner(PrivaterOrdner(ordner)))
                if (auto ablage = Nimm(eintrag.pfad))
                    verwaiste.push_back(std::move(*ablage));
        } catch (const Ausnahme&) {
            // It isn't the user's own.
        }
    std::ranges::stable_sort(verwaiste, std::greater(), &Notablage::Zeit);
    return verwaiste;
}

std::optional<Notablage> Notablage::Nimm(const std::u16string& datei) try {
    Notablage ablage;
    ablage.sperre_ = Sperre(datei);
    if (!ablage.sperre_)
        return std::nullopt;
    if (datei.ends_with(Halb)) { // its program died meanwhile
        Loesche(datei);
        return std::nullopt;
    }
    const Lesedatei offene(datei);
    const Bytes anfang = offene.LiesAb(0, std::min<int64_t>(offene.Laenge(), PATH_MAX * 3));
    const auto ende = std::find(anfang.begin(), anfang.end(), 0);
    if (ende == anfang.end())
        return std::nullopt;
    const std::u16string kopf = Pfad::VonSystem(std::string(anfang.begin(), ende));
    const size_t trenner = std::min(kopf.find(u'/'), kopf.size());
    ablage.datei_ = datei;
    ablage.grundlage_ = kopf.substr(0, trenner);
    ablage.pfad_ = kopf.substr(trenner);
    ablage.zeit_ = offene.Schreibzeit();
    return ablage;
} catch (const Ausnahme&) {
    return std::nullopt; // a damaged one doesn't hide the others
}

Bytes Notablage::Inhalt() const {
    const Bytes ganzes = LiesDatei(datei_, INT64_MAX);
    const size_t anfang = std::find(ganzes.begin(), ganzes.end(), 0) - ganzes.begin() + 1;
    return ganzes.Teil(anfang, ganzes.size() - anfang);
}

void Notablage::Verwirf() {
    try {
        if (!datei_.empty())
            Loesche(datei_);
    } catch (const Ausnahme&) {
        // The content is safe all the same, and the next start asks about it.
    }
}

} // namespace Tervan
