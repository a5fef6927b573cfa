#include "basis/dateien/Notablage.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <algorithm>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

namespace Tervan {

namespace {

std::u16string Ordner() {
    const std::u16string eigener = Pfad::Verbinde(Zustandsordner(), u"Tervan");
    LegeOrdnerAn(eigener);
    return PrivaterOrdner(Pfad::Verbinde(eigener, u"Notablage"));
}

} // namespace

/// The path comes first and ends with a NUL, which no path has.
Notablage Notablage::Lege(std::u16string_view pfad, std::span<const uint8_t> inhalt) {
    const std::string kopf = NachUtf8(pfad);
    std::vector<uint8_t> ganzes(kopf.begin(), kopf.end());
    ganzes.push_back(0);
    ganzes.insert(ganzes.end(), inhalt.begin(), inhalt.end());
    const std::u16string datei = Pfad::Verbinde(Ordner(), ZufallsId());
    ErsetzeDatei(datei, ganzes);
    return Nimm(datei).value_or(Notablage());
}

std::vector<Notablage> Notablage::Verwaiste() {
    std::vector<Notablage> verwaiste;
    for (const Ordnereintrag& eintrag : LiesOrdner(Ordner()))
        if (auto ablage = Nimm(eintrag.pfad))
            verwaiste.push_back(std::move(*ablage));
    return verwaiste;
}

std::optional<Notablage> Notablage::Nimm(const std::u16string& datei) {
    Notablage ablage;
    ablage.sperre_ = Deskriptor(open(Pfad::FuerSystem(datei).c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW));
    struct stat stand;
    if (!ablage.sperre_ || flock(ablage.sperre_.Nummer(), LOCK_EX | LOCK_NB) < 0 ||
        fstat(ablage.sperre_.Nummer(), &stand) < 0 || stand.st_nlink == 0)
        return std::nullopt;
    const Bytes ganzes = LiesDatei(datei, INT64_MAX);
    const auto ende = std::find(ganzes.begin(), ganzes.end(), 0);
    if (ende == ganzes.end())
        return std::nullopt;
    ablage.datei_ = datei;
    ablage.pfad_ = VonUtf8(std::string(ganzes.begin(), ende));
    const size_t anfang = ende - ganzes.begin() + 1;
    ablage.inhalt_ = ganzes.Teil(anfang, ganzes.size() - anfang);
    return ablage;
}

void Notablage::Verwirf() {
    if (!datei_.empty())
        Loesche(datei_);
}

} // namespace Tervan
