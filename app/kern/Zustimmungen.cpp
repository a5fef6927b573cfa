#include "app/kern/Zustimmungen.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "plattform/dotnet/Projektsuche.h"

#include <fcntl.h>
#include <sys/stat.h>

namespace Tervan::Studio {

namespace {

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

/// What is agreed to, and what stands there now.
struct Gegenstand {
    std::u16string Name, Kennzeichen;
};

/// Where there is no project, the file's own folder counts.
Aufgabe<Gegenstand> Sieh(std::u16string pfad, std::u16string grenze) {
    return ImHintergrundAsync([pfad = std::move(pfad), grenze = std::move(grenze)] {
        const bool istOrdner = ArtVon(pfad) == Dateiart::Ordner;
        const std::u16string ordner(istOrdner ? std::u16string_view(pfad) : Pfad::Ordner(pfad));
        std::u16string name = istOrdner ? std::u16string() : Dotnet::SucheProjekt(ordner, {&grenze, 1});
        if (name.empty())
            name = ordner;
        std::u16string kennzeichen = Kennzeichen(name);
        return Gegenstand{std::move(name), std::move(kennzeichen)};
    });
}

} // namespace

Zustimmungen::Zustimmungen(std::u16string datei)
    : datei_(ImHintergrundAsync(
          [datei = std::move(datei)] { return std::make_shared<Einstellungsdatei>(datei); })) {}

Aufgabe<> Zustimmungen::LiesNeuAsync() {
    const auto lies = [datei = datei_] { return datei.Ergebnis()->LiesNeu(); };
    if (co_await ImHintergrundAsync(lies))
        Geaendert();
}

Aufgabe<bool> Zustimmungen::GiltAsync(std::u16string pfad, std::u16string grenze) {
    if (pfad.empty())
        co_return false;
    co_await LiesNeuAsync();
    const Gegenstand was = co_await Sieh(std::move(pfad), std::move(grenze));
    const Json gesehen = datei_.Ergebnis()->Finde(was.Name);
    co_return !was.Kennzeichen.empty() && gesehen.AlsText() == was.Kennzeichen;
}

Aufgabe<> Zustimmungen::SetzeAsync(std::u16string pfad, std::u16string grenze, bool zugestimmt) {
    const Gegenstand was = co_await Sieh(std::move(pfad), std::move(grenze));
    datei_.Ergebnis()->Setze(was.Name, zugestimmt ? Json(was.Kennzeichen) : Json());
    Geaendert();
    const auto speichere = [datei = datei_.Ergebnis()] { datei->Speichere(); };
    co_await ImHintergrundAsync(speichere);
}

// Expressions ----------------------------------------------------------------------

/// No folder has such a name.
static std::u16string Schluessel(std::u16string_view ordner) { return Verbinde(u"ausdruecke:", ordner); }

Aufgabe<std::vector<std::u16string>> Zustimmungen::AusdrueckeAsync(std::u16string ordner) {
    co_await LiesNeuAsync();
    std::vector<std::u16string> ausdruecke;
    const Json liste = datei_.Ergebnis()->Finde(Schluessel(ordner));
    for (const Json& ausdruck : liste.AlsListe())
        ausdruecke.emplace_back(ausdruck.AlsText().value_or(u""));
    co_return ausdruecke;
}

std::function<void()> Zustimmungen::MerkeAusdruck(std::u16string_view ordner,
                                                  const std::u16string& ausdruck) {
    constexpr size_t Hoechstens = 1'000;
    const std::u16string schluessel = Schluessel(ordner);
    const Json vorher = datei_.Ergebnis()->Finde(schluessel);
    Json::Liste liste(vorher.AlsListe().begin(), vorher.AlsListe().end());
    std::erase(liste, Json(ausdruck));
    liste.emplace_back(ausdruck);
    if (liste.size() > Hoechstens)
        liste.erase(liste.begin());
    datei_.Ergebnis()->Setze(schluessel, std::move(liste), vorher.IstListe() ? vorher : Json::Liste());
    return [datei = datei_.Ergebnis()] { datei->Speichere(); };
}

} // namespace Tervan::Studio
