/*
 * Turns the bytes of a file into a text and back, and works out the stamp by which others tell
 * whether the file still holds the same. Reading strips the byte-order mark, decodes, and then
 * adds times, length, sum and the place behind all links. A comparison with a known stamp goes
 * from cheap to dear: length first, then times and rights, and the content only where these leave
 * a doubt.
 */
#include "app/fenster/Dateitext.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <ctime>

#include <sys/stat.h>

namespace Tervan::Studio::App {

constexpr std::string_view Marke = "\xEF\xBB\xBF";

/// Some disks keep times in steps of two seconds: whoever writes a file again within one doesn't change them.
static Dateistand StandVon(const Lesedatei& datei, std::u16string_view pfad) {
    constexpr time_t Schritt = 2;
    struct stat stand {};
    stat(Pfad::FuerSystem(pfad).c_str(), &stand);
    // The later of both times counts. A file touched at second 100 is at rest from second 103 on,
    // since 100 + 2 < 103; before that Beruehrt stays 0.
    const bool ruht = std::max(stand.st_mtim.tv_sec, stand.st_ctim.tv_sec) + Schritt < time(nullptr);
    return {datei.Schreibzeit(), datei.Laenge(),
            ruht ? stand.st_ctim.tv_sec * 1'000'000'000 + stand.st_ctim.tv_nsec : 0, stand.st_mode & 0777};
}

Dateistand Dateistand::Von(std::u16string_view pfad, const Dateistand& bekannter) {
    try {
        const Lesedatei datei(pfad);
        Dateistand stand = StandVon(datei, pfad);
        if (stand.Laenge != bekannter.Laenge)
            return stand;
        stand.Summe = bekannter.Summe;
        // The known sum was put in first so that the comparison sees only the other fields. It
        // stands if they agree; otherwise the content is hashed.
        if (stand != bekannter || stand.Beruehrt == 0)
            stand.Summe = Mit(AlsZeichen(datei.LiesAb(0, datei.Laenge()))).Summe;
        return stand;
    } catch (const Ausnahme&) {
        // Laenge is -1 here, so a file that can't be read counts as one that isn't there.
        return {};
    }
}

Dateistand Dateistand::Mit(std::string_view inhalt) {
    return {.Laenge = int64_t(inhalt.size()), .Summe = std::hash<std::string_view>()(inhalt)};
}

std::u16string Dateistand::Kennung() const {
    return IstDa() ? Verbinde(Laenge, u"-", HexText(Summe, 16)) : std::u16string();
}

Dateitext Dateitext::Lies(std::u16string_view pfad) {
    Lesedatei datei(pfad);
    if (datei.Laenge() > HoechsteGroesse)
        throw IOException(Verbinde(Pfad::Name(pfad), u" ist grösser als 64 MB."));
    const Bytes bytes = datei.Lies(datei.Laenge());
    Dateitext text = Von(AlsZeichen(bytes));
    text.Stand = StandVon(datei, pfad);
    text.Stand.Summe = Dateistand::Mit(AlsZeichen(bytes)).Summe;
    text.Ort = EchterPfad(pfad);
    text.Programmort = OhneOrdnerverweise(pfad);
    return text;
}

Dateitext Dateitext::Von(std::string_view inhalt) {
    Dateitext datei{.HatMarke = inhalt.starts_with(Marke)};
    if (datei.HatMarke)
        inhalt.remove_prefix(Marke.size());
    auto text = VonUtf8Streng(inhalt);
    datei.IstUtf8 = text.has_value();
    datei.Text = text ? std::move(*text) : VonUtf8(inhalt);
    return datei;
}

std::string Dateitext::Inhalt() const { return (HatMarke ? std::string(Marke) : "") + NachUtf8(Text); }

} // namespace Tervan::Studio::App
