/*
 * Remembers which projects and folders the user has agreed to, in a settings file that maps a path
 * to a mark of the folder found there. Sieh turns a path into such a key and its mark; an
 * agreement holds only while the stored mark equals the present one, so a new folder under an old
 * name has to be agreed to again. Questions first read the file anew, and work on the disk runs in
 * the background. Terminals and expressions share the file, under keys with a word in front.
 */
#include "app/kern/Zustimmungen.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/dotnet/Projektsuche.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/statvfs.h>

namespace Tervan::Studio {

namespace {

/// Tells the folder of a project from any other one that has ever had its name.
std::u16string Kennzeichen(const std::u16string& projekt) {
    // For a project file its folder is marked, so saving the project as a new file doesn't end the
    // agreement.
    const std::u16string ordner =
        ArtVon(projekt) == Dateiart::Ordner ? projekt : std::u16string(Pfad::Ordner(projekt));
    struct statx angaben;
    // Flags of 0 follow links: a link gets the mark of the folder it leads to, which
    // GiltDarueberAsync relies on.
    if (statx(AT_FDCWD, Pfad::FuerSystem(ordner).c_str(), 0, STATX_INO | STATX_BTIME, &angaben) != 0)
        return {};
    // The mask says what the file system really filled in. An inode number may be given again
    // after a folder is deleted; with the time of birth, the two differ. Inode 42 born at
    // 1700000000 s and 5 ns gives "42 1700000000 5".
    if (angaben.stx_mask & STATX_BTIME)
        return Verbinde(angaben.stx_ino, u" ", angaben.stx_btime.tv_sec, u" ", angaben.stx_btime.tv_nsec);
    // Few disks don't know when. On another one in its place, the same number may be another folder.
    struct statvfs platte;
    if (statvfs(Pfad::FuerSystem(ordner).c_str(), &platte) != 0)
        return {};
    return Verbinde(angaben.stx_ino, u" ", HexText(platte.f_fsid, 16));
}

/// What is agreed to, and what stands there now.
struct Gegenstand {
    // Name is the key in the file; an empty Kennzeichen means that the folder couldn't be
    // examined.
    std::u16string Name, Kennzeichen;
    bool IstProjekt = false;
};

/// Where there is no project, the file's own folder counts.
Aufgabe<Gegenstand> Sieh(std::u16string pfad, std::u16string grenze) {
    return ImHintergrundAsync([pfad = std::move(pfad), grenze = std::move(grenze)] {
        const bool istOrdner = ArtVon(pfad) == Dateiart::Ordner;
        const std::u16string ordner(istOrdner ? std::u16string_view(pfad) : Pfad::Ordner(pfad));
        std::u16string name = istOrdner ? std::u16string() : Dotnet::SucheProjekt(ordner, {&grenze, 1});
        const bool istProjekt = !name.empty();
        if (!istProjekt)
            name = ordner;
        std::u16string kennzeichen = Kennzeichen(name);
        return Gegenstand{std::move(name), std::move(kennzeichen), istProjekt};
    });
}

} // namespace

// Returns before the file is loaded; datei_ is the task that yields it. Work in the background
// takes its own share of the file and so doesn't need this object.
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
    // Without the first test, an empty stored text would match a folder that can't be examined.
    co_return !was.Kennzeichen.empty() && gesehen.AlsText() == was.Kennzeichen;
}

// Goes from the folder up through its parents until one has been agreed to. The path has to come
// with its links resolved, as resolved keys are compared with it. If /link leads to /srv/p and was
// agreed to, /srv/p/src is covered in the second round.
Aufgabe<bool> Zustimmungen::GiltDarueberAsync(std::u16string ordner) {
    if (ordner.empty())
        co_return false;
    co_await LiesNeuAsync();
    const auto gilt = [ordner, datei = datei_.Ergebnis()] {
        const auto schluessel = datei->Schluessel();
        for (std::u16string_view oberer = ordner; !oberer.empty(); oberer = Pfad::Ordner(oberer)) {
            const std::u16string kennzeichen = Kennzeichen(std::u16string(oberer));
            // It may have been opened through a link. Keys with a word in front are about something else.
            const auto istDieser = [&](const std::u16string& name) {
                return name.starts_with(u'/') && datei->Finde(name).AlsText() == kennzeichen &&
                       EchterPfad(name) == oberer;
            };
            if (!kennzeichen.empty() && std::ranges::any_of(schluessel, istDieser))
                return true;
        }
        return false;
    };
    co_return co_await ImHintergrundAsync(gilt);
}

// Empty if a project was found; otherwise the folder that StimmeZuAsync would use as the key.
Aufgabe<std::u16string> Zustimmungen::OrdnerFuerAsync(std::u16string datei, std::u16string grenze) {
    const Gegenstand was = co_await Sieh(std::move(datei), std::move(grenze));
    co_return was.IstProjekt ? std::u16string() : was.Name;
}

Aufgabe<> Zustimmungen::StimmeZuAsync(std::u16string pfad, std::u16string grenze) {
    const Gegenstand was = co_await Sieh(std::move(pfad), std::move(grenze));
    // The agreement stands in memory and Geaendert has run before the file is written.
    datei_.Ergebnis()->Setze(was.Name, was.Kennzeichen);
    Geaendert();
    co_await SpeichereAsync();
}

Aufgabe<> Zustimmungen::SpeichereAsync() const {
    return ImHintergrundAsync([datei = datei_.Ergebnis()] { datei->Speichere(); });
}

/// Keys are paths, some of them behind a word that says what it is about.
Aufgabe<bool> Zustimmungen::NimmZurueckAsync(std::u16string ordner, std::u16string datei) {
    co_await LiesNeuAsync();
    std::u16string eigenes;
    if (!datei.empty())
        eigenes = (co_await Sieh(std::move(datei), ordner)).Name;
    bool gefunden = false;
    for (const std::u16string& schluessel : datei_.Ergebnis()->Schluessel()) {
        // "terminal:/a/b" becomes "/a/b". Without a slash, find gives npos; min turns that into
        // the size, so that substr gives an empty text and doesn't throw.
        const std::u16string pfad = schluessel.substr(std::min(schluessel.find(u'/'), schluessel.size()));
        const bool imOrdner = !ordner.empty() && (pfad == ordner || pfad.starts_with(ordner + u'/'));
        // The added slashes keep /a/b from matching /a/bc. Keys above the file's own project or
        // folder go too, since they would still cover it: for /p/x/x.csproj, also /p/x and /p.
        if (!imOrdner && (pfad.empty() || !(eigenes + u'/').starts_with(pfad + u'/')))
            continue;
        datei_.Ergebnis()->Setze(schluessel, {});
        gefunden = true;
    }
    if (gefunden) {
        Geaendert();
        co_await SpeichereAsync();
    }
    co_return gefunden;
}

// Terminals ------------------------------------------------------------------------

static std::u16string Terminalschluessel(std::u16string_view ordner) {
    return Verbinde(u"terminal:", ordner);
}

Aufgabe<bool> Zustimmungen::KenntTerminalAsync(std::u16string ordner) {
    co_await LiesNeuAsync();
    // The mark of a project file is that of its folder, so a project right in this folder gives
    // the same mark that MerkeTerminal stores.
    const Gegenstand was = co_await Sieh(ordner, ordner);
    const Json gesehen = datei_.Ergebnis()->Finde(Terminalschluessel(ordner));
    co_return !was.Kennzeichen.empty() && gesehen.AlsText() == was.Kennzeichen;
}

// Nothing is stored until the returned function is called; the mark is taken then, and the file is
// written on the thread that calls it. It holds the task and not this object, so it may outlive
// it.
std::function<void()> Zustimmungen::MerkeTerminal(std::u16string ordner) const {
    return [ordner = std::move(ordner), datei = datei_] {
        datei.Ergebnis()->Setze(Terminalschluessel(ordner), Kennzeichen(ordner));
        datei.Ergebnis()->Speichere();
    };
}

// Expressions ----------------------------------------------------------------------

static std::u16string Schluessel(std::u16string_view ordner) { return Verbinde(u"ausdruecke:", ordner); }

Aufgabe<std::vector<std::u16string>> Zustimmungen::AusdrueckeAsync(std::u16string ordner) {
    co_await LiesNeuAsync();
    std::vector<std::u16string> ausdruecke;
    const Json liste = datei_.Ergebnis()->Finde(Schluessel(ordner));
    // Whatever isn't text becomes an empty expression, so number and order stay as stored.
    for (const Json& ausdruck : liste.AlsListe())
        ausdruecke.emplace_back(ausdruck.AlsText().value_or(u""));
    co_return ausdruecke;
}

// The list changes at once; only writing the file is left to the returned function.
std::function<void()> Zustimmungen::MerkeAusdruck(std::u16string_view ordner,
                                                  const std::u16string& ausdruck) {
    constexpr size_t Hoechstens = 1'000;
    const std::u16string schluessel = Schluessel(ordner);
    const Json vorher = datei_.Ergebnis()->Finde(schluessel);
    Json::Liste liste(vorher.AlsListe().begin(), vorher.AlsListe().end());
    // An expression that is known moves to the end, so the list runs from the longest unused to
    // the latest. With 1,000 entries, a known one leaves 999 and makes 1,000 again; a new one
    // makes 1,001, and the first is dropped.
    std::erase(liste, Json(ausdruck));
    liste.emplace_back(ausdruck);
    if (liste.size() > Hoechstens)
        liste.erase(liste.begin());
    datei_.Ergebnis()->Setze(schluessel, std::move(liste), vorher.IstListe() ? vorher : Json::Liste());
    return [datei = datei_.Ergebnis()] { datei->Speichere(); };
}

} // namespace Tervan::Studio
