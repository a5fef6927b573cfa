/*
 * Keeps a compile_commands.json for each folder outside of that folder and fills it from three
 * sources: guesses, builds, and copies of what the folder brings along. Lies loads the whole list
 * into a map by source file, and Schreibe puts the whole map back. Who wrote an entry is read from
 * the entry itself, and that decides who may replace whom: SetzeUngebaute renews guesses and
 * copies, Ergaenze adds what a build has told. Kopiert, Ganz and LiesSchalter read the folder's
 * own files and make their paths full.
 */
#include "app/protokoll/Baudaten.h"

#include "app/protokoll/Uebersetzeraufruf.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <map>

#include <sys/stat.h>
#include <unistd.h>

namespace Tervan::Studio {

namespace {

// Who has written an entry: the compiler's name tells it, and what a copied one calls its output.
constexpr std::u16string_view Vermuter = u"clang", Bauender = u"cc", Kopie = u"kopie";
// 64 MiB, for a list of entries.
constexpr int64_t MaxBytes = 64 << 20;

using Eintraege = std::map<std::u16string, Json, std::less<>>; // by source

std::u16string Datei(std::u16string_view ordner) {
    return Pfad::Verbinde(Baudaten::Ablage(ordner), u"compile_commands.json");
}

// The compiler has to stand first, because IstVermutet and HatEigene read it there. For example
// "cc", "-O2", "/p/a.c".
Json Eintrag(std::u16string_view ordner, std::u16string_view quelle, std::u16string_view uebersetzer,
             const Baudaten::Schalter& schalter) {
    Json::Liste aufruf{uebersetzer};
    aufruf.insert(aufruf.end(), schalter.begin(), schalter.end());
    aufruf.emplace_back(quelle);
    return Json::Objekt{{u"directory", ordner}, {u"file", quelle}, {u"arguments", aufruf}};
}

Json AlsKopie(Json eintrag) {
    eintrag.Setze(u"output", Kopie);
    return eintrag;
}
// The mark alone makes a copy, whatever compiler it names. A copied call of "clang" would also
// pass as a guess, so whoever must tell them apart asks for this as well.
bool IstKopie(const Json& eintrag) { return eintrag[u"output"].AlsText() == Kopie; }
bool IstVermutet(const Json& eintrag) { return eintrag[u"arguments"][0].AlsText() == Vermuter; }

std::u16string Quelle(const Json& eintrag) {
    return std::u16string(eintrag[u"file"].AlsText().value_or(u""));
}

/// "a" of "/p/a.c".
std::u16string_view Stamm(std::u16string_view pfad) {
    // The ending includes its dot: "/p/a.c" loses two letters, and the name of "/p/a" is left.
    return Pfad::Name(pfad.substr(0, pfad.size() - Pfad::Endung(pfad).size()));
}

Json LiesListe(std::u16string_view datei) {
    try {
        return Json::Lies(LiesDatei(datei, MaxBytes));
    } catch (const Ausnahme&) { // there is none, or a damaged one
        return {};
    }
}

// If a list names a source twice, the first entry stays. No list or a damaged one gives an empty
// map.
Eintraege Lies(std::u16string_view ordner) {
    Eintraege alle;
    const Json json = LiesListe(Datei(ordner));
    for (const Json& eintrag : json.AlsListe())
        alle.emplace(Quelle(eintrag), eintrag);
    return alle;
}

// The map is sorted by source, so the same entries give the same order in the file. Failures go to
// the caller.
void Schreibe(std::u16string_view ordner, const Eintraege& alle) {
    Json::Liste liste;
    for (const auto& [quelle, eintrag] : alle)
        liste.push_back(eintrag);
    LegeOrdnerAn(Baudaten::Ablage(ordner));
    ErsetzeDatei(Datei(ordner), AlsBytes(Json(std::move(liste)).Schreibe()));
}

/// For graphics cards, clang runs a program to learn which one is in this machine, and the folder may bring
/// that. The card can be named in another file than these switches, or by the compiler's name. Much code asks
/// what the processor can, so one like this machine's is named instead.
void OhneHiesiges(Baudaten::Schalter& schalter) {
#ifdef __x86_64__
    // AVX-512 is asked for first, since processors that have it have AVX2, too. With neither, the
    // switch stays "-march=native" and is removed below.
    const std::u16string aehnlicher = __builtin_cpu_supports("avx512vl") ? u"-march=skylake-avx512"
                                      : __builtin_cpu_supports("avx2")   ? u"-march=skylake"
                                                                         : u"-march=native";
    // With "--target=" the code is for another machine, about which this processor says nothing;
    // the switch is then just removed.
    if (std::ranges::none_of(schalter, [](const auto& s) { return s.starts_with(u"--target="); }))
        std::ranges::replace(schalter, std::u16string(u"-march=native"), aehnlicher);
#endif
    std::erase_if(schalter, [](const auto& s) { return s == u"-march=native" || s == u"-mcpu=native"; });
}

/// Such as "arm-none-eabi-gcc": the headers of boards without a system are found by that compiler alone.
bool HatEigeneKoepfe(std::u16string_view uebersetzer) {
    // The second form fits names like "riscv64-unknown-elf-gcc".
    return uebersetzer.find(u"-none-") != uebersetzer.npos || uebersetzer.find(u"-elf-") != uebersetzer.npos;
}

/// Where the entry's folder and source are, seen from the file that tells of them.
std::pair<std::u16string, std::u16string> Orte(const Json& eintrag, std::u16string_view neben) {
    // An entry without a folder gets that of the list. The source is seen from the entry's folder,
    // which therefore has to be worked out first.
    const std::u16string ordner =
        Pfad::Voll(Pfad::Verbinde(neben, eintrag[u"directory"].AlsText().value_or(u".")));
    return {ordner, OhneOrdnerverweise(Pfad::Voll(Pfad::Verbinde(ordner, Quelle(eintrag))))};
}

/// What is safe in an entry of the folder's own; nothing where it names no source.
Json Kopiere(const Json& eintrag, std::u16string_view neben) {
    // An entry may hold its call as one line or as a list of words; both end up here.
    std::vector<std::u16string> worte;
    if (const auto zeile = eintrag[u"command"].AlsText())
        worte = Uebersetzeraufruf::Zerlege(*zeile);
    for (const Json& wort : eintrag[u"arguments"].AlsListe())
        worte.emplace_back(wort.AlsText().value_or(u""));
    if (worte.empty() || Quelle(eintrag).empty())
        return {};
    auto aufruf = Uebersetzeraufruf::Von(worte);
    if (aufruf.Uebersetzer.empty()) {
        // Just the first word is replaced, so the switches are then read as those of "cc".
        worte.front() = u"cc"; // one that nobody here knows
        aufruf = Uebersetzeraufruf::Von(worte);
    }
    OhneHiesiges(aufruf.Schalter);
    // Without the system's headers such code needs none of that compiler's own, so it keeps its
    // name. Otherwise "cc" steps in, and switches like "-mcpu=cortex-m4" or "--specs=nano.specs"
    // go, as they are meant for the other compiler.
    if (HatEigeneKoepfe(aufruf.Uebersetzer) && !std::ranges::count(aufruf.Schalter, u"-ffreestanding")) {
        aufruf.Uebersetzer = u"cc";
        std::erase_if(aufruf.Schalter,
                      [](const auto& s) { return s.starts_with(u"-m") || s.starts_with(u"--"); });
    }
    const auto [ordner, quelle] = Orte(eintrag, neben);
    // "c++" would take C files, too, of which no build tells.
    if (const auto endung = Pfad::Endung(quelle); endung != u".c" && endung != u".h")
        aufruf.Schalter.insert(aufruf.Schalter.begin(), u"--driver-mode=gcc");
    // Uebersetzeraufruf holds the warnings apart from the other switches; without this line the
    // copy would lose them.
    aufruf.Schalter.insert(aufruf.Schalter.end(), aufruf.Warnungen.begin(), aufruf.Warnungen.end());
    return AlsKopie(Eintrag(ordner, quelle, aufruf.Uebersetzer, aufruf.Schalter));
}

} // namespace

// The path's hash serves as the folder's name; 16 hex digits have room for 64 bits. An empty
// `ordner` has a place as well, which KopiereFuer uses.
std::u16string Baudaten::Ablage(std::u16string_view ordner) {
    const std::u16string name = HexText(std::hash<std::u16string_view>()(ordner), 16);
    return Pfad::Verbinde(Zustandsordner(), u"Tervan.Studio/quellen/" + name);
}

Json Baudaten::Vermutet(std::u16string_view ordner, std::u16string_view quelle, const Schalter& schalter) {
    return Eintrag(ordner, quelle, Vermuter, schalter);
}

// Has neither the mark of a copy nor the compiler of a guess, so SetzeUngebaute leaves it in the
// list.
Json Baudaten::Gebaut(std::u16string_view ordner, std::u16string_view quelle, const Schalter& schalter) {
    return Eintrag(ordner, quelle, Bauender, schalter);
}

Json::Liste Baudaten::Kopiert(std::u16string_view datei, std::u16string_view stamm) {
    Json::Liste kopien;
    const Json json = LiesListe(datei);
    for (const Json& eintrag : json.AlsListe())
        try {
            // With a stem, the first entry that can be copied is taken whatever its name, and
            // after it those that fit. For "a" and the sources x.c, y.c, a.c that gives x.c and
            // a.c, so a file of which no build tells still gets something.
            if (!stamm.empty() && !kopien.empty() && Stamm(Quelle(eintrag)) != stamm)
                continue;
            // The try is inside the loop, so an entry with an impossible path costs itself and not
            // the list.
            if (Json kopie = Kopiere(eintrag, Pfad::Ordner(datei)); kopie.IstDa())
                kopien.push_back(std::move(kopie));
        } catch (const Ausnahme&) { // what it names can be no path
        }
    return kopien;
}

// Unlike Kopiert, it leaves the compiler and the switches as they are; the paths become full and
// the mark is set.
Json::Liste Baudaten::Ganz(std::u16string_view datei) {
    Json::Liste alle;
    const Json json = LiesListe(datei);
    for (Json eintrag : json.AlsListe())
        try {
            if (Quelle(eintrag).empty())
                continue;
            // Has to come before the two changes, because it reads the old values of both.
            const auto [ordner, quelle] = Orte(eintrag, Pfad::Ordner(datei));
            eintrag.Setze(u"directory", ordner);
            eintrag.Setze(u"file", quelle);
            alle.push_back(AlsKopie(std::move(eintrag)));
        } catch (const Ausnahme&) { // what it names can be no path
        }
    return alle;
}

/// Folders are seen from that of the file, which nobody who reads the switches knows.
std::optional<Baudaten::Schalter> Baudaten::LiesSchalter(std::u16string_view datei) {
    constexpr int64_t MaxLaenge = 1 << 16;
    constexpr size_t MaxWorte = 2'000;
    // Uebersetzeraufruf expects a compiler in front. It counts towards MaxWorte, so 1,999 switches
    // fit.
    Uebersetzeraufruf::Worte worte{u"cc"};
    try {
        const std::u16string text = VonUtf8(AlsZeichen(LiesDatei(datei, MaxLaenge)));
        for (std::u16string_view zeile : Teile(text, u'\n'))
            if (zeile = Trimme(zeile); !zeile.empty())
                worte.emplace_back(zeile);
    } catch (const Ausnahme&) {
        return std::nullopt;
    }
    if (worte.size() > MaxWorte)
        return std::nullopt;
    auto schalter = Uebersetzeraufruf::Von(worte).Schalter;
    OhneHiesiges(schalter);
    const auto voll = [&](std::u16string_view pfad) {
        return Pfad::Voll(Pfad::Verbinde(Pfad::Ordner(datei), pfad));
    };
    // Folders come in two spellings. In /p/compile_flags.txt, "-Iinc" becomes "-I/p/inc"; after a
    // line "-isystem", the next line "inc" becomes "/p/inc". A bare "-I" is left alone here, and
    // the word after it is changed in the next round.
    for (size_t i = 0; i < schalter.size(); i++)
        if (schalter[i].starts_with(u"-I") && schalter[i].size() > 2)
            schalter[i] = u"-I" + voll(schalter[i].substr(2));
        else if (i > 0 && (schalter[i - 1] == u"-I" || schalter[i - 1] == u"-isystem" ||
                           schalter[i - 1] == u"-iquote"))
            schalter[i] = voll(schalter[i]);
    return schalter;
}

// Climbs from the source's folder upwards until one folder yields something, so the nearest wins.
// Of its entries, the one closest to the source goes into the list that belongs to no folder.
void Baudaten::KopiereFuer(std::u16string_view quelle) {
    // 2 for the source itself, 1 for one with the same stem, such as a.c for a.h, 0 for others.
    // Among equals, max_element takes the first.
    const auto naehe = [&](const Json& eintrag) {
        const std::u16string andere = Quelle(eintrag);
        return andere == quelle ? 2 : int(Stamm(andere) == Stamm(quelle));
    };
    Json::Liste kopien;
    for (auto ordner = Pfad::Ordner(quelle); kopien.empty() && !ordner.empty();
         ordner = Pfad::Ordner(ordner)) {
        for (std::u16string_view name : {u"compile_commands.json", u"build/compile_commands.json"})
            if (kopien.empty())
                kopien = Kopiert(Pfad::Verbinde(ordner, name), Stamm(quelle));
        // The entry made here is for the source itself. Flags that can't be read still give one,
        // without switches, and end the search.
        if (const auto schalter = Pfad::Verbinde(ordner, u"compile_flags.txt");
            kopien.empty() && ArtVon(schalter) == Dateiart::Datei)
            kopien.push_back(
                AlsKopie(Eintrag(ordner, quelle, Bauender, LiesSchalter(schalter).value_or(Schalter()))));
    }
    Eintraege alle = Lies({});
    // Stored under the source that was found: for a.h that may be a.c. Entries for other sources
    // stay.
    if (const auto naechste = std::ranges::max_element(kopien, {}, naehe); naechste != kopien.end())
        alle.insert_or_assign(Quelle(*naechste), *naechste);
    try {
        Schreibe({}, alle); // even without any: servers don't look soon again for a file that wasn't there
    } catch (const Ausnahme&) { // there is less help then
    }
}

// Looks for the nearest folder with settings and the nearest with build data; they may be
// different ones. The home folder and what lies above it don't count. Its real path is compared as
// text, so `quelle` has to be a real path, too.
Baudaten::Umfeld Baudaten::SucheUmfeld(std::u16string_view quelle) {
    const auto hat = [](std::u16string_view ordner, std::u16string_view name) {
        // stat follows links, and what it finds has to be a regular file. One that belongs to root
        // counts only if this program runs as root.
        struct stat stand;
        return stat(Pfad::FuerSystem(Pfad::Verbinde(ordner, name)).c_str(), &stand) == 0 &&
               S_ISREG(stand.st_mode) && (stand.st_uid != 0 || geteuid() == 0);
    };
    Umfeld umfeld;
    const std::u16string heim = EchterPfad(Heimordner());
    for (auto ordner = Pfad::Ordner(quelle); !ordner.empty() && ordner != heim;
         ordner = Pfad::Ordner(ordner)) {
        if (umfeld.Einstellungen.empty() && hat(ordner, u".clangd"))
            umfeld.Einstellungen = ordner;
        if (umfeld.Bau.empty() &&
            (hat(ordner, u"compile_commands.json") || hat(ordner, u"build/compile_commands.json") ||
             hat(ordner, u"compile_flags.txt")))
            umfeld.Bau = ordner;
    }
    return umfeld;
}

// Has to name the same files as SucheUmfeld. The one in "build" has the same last name and needs
// no case of its own.
bool Baudaten::IstUmfeld(std::u16string_view name) {
    return name == u".clangd" || name == u"compile_commands.json" || name == u"compile_flags.txt";
}

void Baudaten::SetzeUngebaute(std::u16string_view ordner, const Json::Liste& eintraege) {
    Eintraege alle = Lies(ordner);
    // Old copies and guesses go first, so those missing from `eintraege` vanish. What a build has
    // told stays.
    std::erase_if(alle, [](const auto& e) { return IstKopie(e.second) || IstVermutet(e.second); });
    // A copy replaces what a build has told of the same source; a guess goes in just where there
    // is nothing yet.
    for (const Json& eintrag : eintraege)
        if (IstKopie(eintrag))
            alle.insert_or_assign(Quelle(eintrag), eintrag);
        else
            alle.emplace(Quelle(eintrag), eintrag);
    Schreibe(ordner, alle);
}

// True if the list has changed and could be written.
bool Baudaten::Ergaenze(std::u16string_view ordner, const Json::Liste& gebaute) {
    Eintraege alle = Lies(ordner);
    bool neu = false;
    for (const Json& eintrag : gebaute) {
        // A new source gets an empty value here. That is no copy and differs from the entry, so it
        // counts as new below.
        Json& alter = alle[Quelle(eintrag)];
        // A copy outranks the build, as in SetzeUngebaute.
        if (IstKopie(alter))
            continue;
        neu |= alter != eintrag;
        alter = eintrag;
    }
    try {
        if (neu)
            Schreibe(ordner, alle);
    } catch (const Ausnahme&) { // there is less help then
        return false;
    }
    return neu;
}

// Whether the list has an entry that was guessed or built here. Copies are ruled out first, as
// they may name the same compilers.
bool Baudaten::HatEigene(std::u16string_view ordner) {
    return std::ranges::any_of(Lies(ordner), [](const auto& e) {
        return !IstKopie(e.second) &&
               (IstVermutet(e.second) || e.second[u"arguments"][0].AlsText() == Bauender);
    });
}

} // namespace Tervan::Studio
