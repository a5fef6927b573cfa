/*
 * Answers for a page with the state of its nearest project, or with a message why there is none.
 * Fuer goes from the file's folder to the project file, then to a fresh state, then to a
 * remembered error, and loads only when neither exists. Reported changes either edit a state in
 * place, as for a known source, or mark it Veraltet so that the next Fuer loads it anew. All of
 * this rests on maps without a lock, and event handlers may call back in, so the maps are brought
 * up to date before an event is raised.
 */
#include "larix/projekt/Arbeitsbereich.h"

#include "basis/dateien/Datei.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "plattform/dotnet/Projektsuche.h"

#include <sys/stat.h>
#include <unistd.h>

namespace Tervan::UI::Larix {

namespace {

constexpr size_t MaxGrenzen = 64, MaxOrdner = 10'000;

bool HatEndung(std::u16string_view name, std::u16string_view endung) {
    return Endet(name, endung, GrossKlein::Egal);
}
bool IstProjektweit(std::u16string_view name) {
    return HatEndung(name, u".csproj") || HatEndung(name, u".props") || HatEndung(name, u".targets") ||
           Gleich(name, u"project.assets.json", GrossKlein::Egal);
}
// Compares whole folder names: "/a" contains "/a/b" but not "/ab". The root needs its own case,
// because after "/" the rest of the path no longer starts with a slash.
bool LiegtIn(std::u16string_view ordner, std::u16string_view pfad) {
    ordner = Pfad::OhneEndtrenner(ordner);
    return pfad.starts_with(ordner) && (ordner == u"/" || pfad.substr(ordner.size()).starts_with(u'/'));
}

/// Whether a file or folder belongs to the user or to the system. What doesn't exist belongs to nobody else.
bool GehoertUns(const std::u16string& pfad) {
    struct stat angaben;
    return stat(Pfad::FuerSystem(pfad).c_str(), &angaben) != 0 || angaben.st_uid == 0 ||
           angaben.st_uid == geteuid();
}

/// What decides how MSBuild evaluates a project: also some files that it finds by itself in the folders
/// above.
std::vector<std::u16string> Projektdateien(const std::u16string& projekt) {
    // The project file stays first, as Fremdes inserts right behind it. For each name the walk
    // goes upwards from the project's folder and takes the nearest file only, so
    // "/w/p/Directory.Build.props" hides the one in "/w".
    std::vector<std::u16string> dateien{projekt};
    for (const char16_t* name : {u"Directory.Build.props", u"Directory.Build.targets", u"Directory.Build.rsp",
                                 u"Directory.Packages.props", u"global.json"})
        for (std::u16string_view ordner = Pfad::Ordner(projekt); !ordner.empty();
             ordner = Pfad::Ordner(ordner))
            if (std::u16string pfad = Pfad::Verbinde(ordner, name); ArtVon(pfad) != Dateiart::Fehlt) {
                dateien.push_back(std::move(pfad));
                break; // those above count only where this one names them
            }
    return dateien;
}

/// MSBuild runs what they say. The first that somebody else could have put there.
std::u16string Fremdes(const std::u16string& projekt) {
    std::vector<std::u16string> dateien = Projektdateien(projekt);
    // The folder counts too, since its owner could put files there that the evaluation would pick
    // up. It comes second, so a foreign project file is the one named in the message.
    dateien.insert(dateien.begin() + 1, std::u16string(Pfad::Ordner(projekt)));
    const auto fremdes = std::ranges::find_if_not(dateien, GehoertUns);
    return fremdes == dateien.end() ? std::u16string() : *fremdes;
}

/// Another text whenever one of them, or the packages of the project, have changed.
std::u16string Stempel(const std::u16string& projekt) {
    std::vector<std::u16string> dateien = Projektdateien(projekt);
    dateien.push_back(Pfad::Verbinde(Pfad::Ordner(projekt), u"obj/project.assets.json"));
    std::u16string text;
    for (const std::u16string& datei : dateien) {
        // The zeros stand for a file that is missing, since stat then leaves them as they are. So
        // the stamp changes when such a file appears, and also when a nearer Directory.Build.props
        // takes the place of another, because the path is part of the text.
        struct stat s {};
        stat(Pfad::FuerSystem(datei).c_str(), &s);
        text += Verbinde(datei, u":", s.st_ino, u":", s.st_size, u":", s.st_mtim.tv_sec, u":",
                         s.st_mtim.tv_nsec, u"\n");
    }
    return text;
}

} // namespace

void Arbeitsbereich::SetzeGrenzen(std::vector<std::u16string> grenzen) {
    if (grenzen.size() > MaxGrenzen)
        grenzen.resize(MaxGrenzen);
    grenzen_ = std::move(grenzen);
    // The remembered searches ended at the old limits. States and errors may stay, as they are
    // kept by project file and not by folder.
    ordner_.clear();
}

// The project of a file -----------------------------------------------------------------------

std::u16string Arbeitsbereich::Projektdatei(const std::u16string& pfad) {
    std::u16string ordner;
    try {
        ordner = Pfad::Ordner(Pfad::Voll(pfad));
    } catch (const Ausnahme&) {
        return {};
    }
    // An empty entry is an answer as well: it spares the search for folders without a project
    // until ordner_ is cleared or SiehNach notices a new one.
    if (auto bekannt = ordner_.find(ordner); bekannt != ordner_.end())
        return bekannt->second;
    std::u16string projekt = Dotnet::SucheProjekt(ordner, grenzen_);
    // A full map only costs speed: further folders are searched on disk at each call.
    if (ordner_.size() < MaxOrdner)
        ordner_.emplace(std::move(ordner), projekt);
    return projekt;
}

/// Whoever has opened a folder inside of the project hears which one would help.
std::u16string Arbeitsbereich::KeinProjekt(const std::u16string& pfad) const {
    // With no limit, or with the root as limit, there is no higher folder that the user could
    // open, so the message leaves out that advice.
    const std::u16string_view grenze = Dotnet::GrenzeFuer(Pfad::Ordner(Pfad::Voll(pfad)), grenzen_);
    if (grenze.empty() || grenze == u"/")
        return u"Zu dieser Datei gibt es kein C#-Projekt (*.csproj) in ihrem Ordner oder darüber; nur die "
               u"Form wird geprüft.";
    return Verbinde(
        u"Zu dieser Datei gibt es kein C#-Projekt (*.csproj) von ihrem Ordner hinauf bis „", grenze,
        u"“, dem geöffneten Ordner; nur die Form wird geprüft. Liegt das Projekt darüber, hilft es, "
        u"dessen Ordner zu öffnen.");
}

Arbeitsbereich::Antwort Arbeitsbereich::Fuer(const std::u16string& pfad, const CancellationToken& ct) {
    const std::u16string projekt = Projektdatei(pfad);
    if (projekt.empty())
        return {{}, KeinProjekt(pfad)};
    // Work done with the compilation since the last call may have become too expensive. It is
    // dealt with here, before the state is handed out again.
    if (auto stand = staende_.find(projekt); stand != staende_.end() && !stand->second->Veraltet &&
                                             !stand->second->Kompilation->ZuAufwendiges().empty())
        LassAus(stand->second);
    // Looked up a second time because LassAus may have removed the entry, which leaves the
    // iterator above invalid. In that case the error it has stored is found below.
    if (auto stand = staende_.find(projekt); stand != staende_.end() && !stand->second->Veraltet)
        return {stand->second, {}};
    if (auto fehler = fehler_.find(projekt); fehler != fehler_.end())
        return {{}, fehler->second};
    return Lade(projekt, ct);
}

Arbeitsbereich::Antwort Arbeitsbereich::Lade(const std::u16string& projekt, const CancellationToken& ct) {
    // Taken before the load, so that a file which changes meanwhile differs from its stamp and
    // SiehNach notices it. If the load is cancelled by an exception, neither a state nor an error
    // is stored and the next Fuer tries again.
    stempel_[projekt] = Stempel(projekt);
    const std::u16string fremdes = Fremdes(projekt);
    Projektantwort antwort;
    // The source is asked only when the project's files belong to us, because evaluating them
    // already runs what they say.
    if (fremdes.empty())
        antwort = quelle_->Lade(projekt, ct);
    else
        antwort.Fehler =
            u"„" + fremdes +
            u"“ gehört einem anderen Benutzer, und was dort steht, würde beim Auswerten ausgeführt.";
    if (antwort.Info) {
        Ref<Projektstand> stand = Projektbau::Baue(*std::move(antwort.Info), bibliotheken_, ct);
        // Stored before the event, so that a handler which calls Fuer gets this state instead of
        // starting another load.
        staende_[projekt] = stand;
        Geaendert(*stand);
        return {stand, {}};
    }
    const std::u16string meldung =
        u"Das Projekt " + std::u16string(Pfad::Name(projekt)) + u" liess sich nicht laden: " + antwort.Fehler;
    fehler_[projekt] = meldung;
    // An outdated state of the same project goes as well; otherwise it would stay in the map
    // beside the error.
    staende_.erase(projekt);
    ProjektGeaendert();
    return {{}, meldung};
}

void Arbeitsbereich::LassAus(Ref<Projektstand> stand) {
    // If Projektbau found something to leave out, the state goes on with the rest. Otherwise the
    // whole project is given up below.
    if (Projektbau::LassAus(*stand))
        return Geaendert(*stand);
    // A reference into the state, which stays valid after the erase below because stand is taken
    // by value and holds the state.
    const std::u16string& projekt = stand->Info.ProjektDatei;
    fehler_[projekt] = u"Das C# des Projekts " + std::u16string(Pfad::Name(projekt)) +
                       u" zu lesen dauert zu lange; nur die Form wird geprüft.";
    // The sources are kept apart from the state, which goes now, so that VersucheWieder can tell
    // whether a changed file concerns this project.
    aufgegebene_[projekt] = stand->Info.Quellen;
    staende_.erase(projekt);
    ProjektGeaendert();
}

void Arbeitsbereich::Erlaube(const std::u16string& pfad, bool erlaubt) {
    const std::u16string projekt = Projektdatei(pfad);
    // Reloads only if the source reports that the permission made a difference; what was loaded
    // before was evaluated under the old one.
    if (!projekt.empty() && quelle_->Erlaube(projekt, erlaubt))
        Veralte();
}

// Changed files -------------------------------------------------------------------------------

bool Arbeitsbereich::GehoertDazu(std::u16string_view ordner, std::u16string_view pfad) {
    if (!Pfad::IstVoll(pfad) || pfad.find(u'\0') != pfad.npos)
        return false;
    const std::u16string voll = Pfad::Voll(pfad);
    ordner = Pfad::OhneEndtrenner(ordner);
    if (!LiegtIn(ordner, voll) || voll.size() <= ordner.size())
        return false;
    // What is left after the folder and its slash; for the root just the one slash is cut. With
    // folder "/p", the path "/p/obj/E.cs" leaves "obj/E.cs" and is refused, while
    // "/p/neu/obj/E.cs" belongs to it, as only the topmost bin and obj count.
    const std::u16string_view rest = std::u16string_view(voll).substr(ordner == u"/" ? 1 : ordner.size() + 1);
    return !rest.starts_with(u"bin/") && !rest.starts_with(u"obj/");
}

std::vector<Ref<Projektstand>> Arbeitsbereich::FrischeStaende() const {
    std::vector<Ref<Projektstand>> frische; // held: handlers may replace them
    for (const auto& [projekt, stand] : staende_)
        if (!stand->Veraltet)
            frische.push_back(stand);
    return frische;
}

void Arbeitsbereich::DateiGeaendert(const std::u16string& gemeldet, DateiAenderung art) {
    if (gemeldet.empty() || gemeldet.find(u'\0') != gemeldet.npos)
        return;
    // The maps and lists are searched by exact text, so the reported path is first brought into
    // its full form.
    const std::u16string pfad = Pfad::Voll(gemeldet);
    const std::u16string_view name = Pfad::Name(pfad);
    if (IstProjektweit(name))
        Veralte();
    else if (HatEndung(name, u".larix"))
        LarixGeaendert(pfad, art);
    else if (HatEndung(name, u".cs")) {
        // A project that was given up has no state and is not reached by this loop; that is why
        // VersucheWieder follows.
        for (const Ref<Projektstand>& stand : FrischeStaende())
            QuelleGeaendert(*stand, pfad, art);
        VersucheWieder(pfad);
    }
}

// Repeats each remembered search and each stamp and compares them with the disk. One difference
// makes everything outdated, since a change to a shared file can concern several projects.
void Arbeitsbereich::SiehNach() {
    const auto andererOrdner = [&](const auto& e) {
        return Dotnet::SucheProjekt(e.first, grenzen_) != e.second;
    };
    const auto geaendert = [](const auto& e) { return Stempel(e.first) != e.second; };
    if (std::ranges::any_of(ordner_, andererOrdner) || std::ranges::any_of(stempel_, geaendert))
        Veralte();
}

void Arbeitsbereich::Veralte() {
    stempel_.clear();
    fehler_.clear();
    aufgegebene_.clear();
    ordner_.clear();
    quelle_->Verwirf();
    // Marked rather than removed, so that whoever still holds such a state can see that it is
    // outdated. Lade later puts the new one in its place.
    for (const auto& [projekt, stand] : staende_)
        stand->Veraltet = true;
    ProjektGeaendert();
}

void Arbeitsbereich::QuelleGeaendert(Projektstand& stand, const std::u16string& pfad, DateiAenderung art) {
    auto baum = stand.Baeume.find(pfad);
    if (art == DateiAenderung::Geloescht) {
        if (baum == stand.Baeume.end())
            return;
        // The compilation has to let go of the tree first, because the entry that names it is
        // erased next.
        stand.Kompilation = stand.Kompilation->RemoveSyntaxTree(baum->second.Baum);
        stand.Baeume.erase(baum);
    } else if (baum != stand.Baeume.end()) {
        Projektbau::Ersetze(stand, baum->second, Projektbau::LiesQuelle(pfad, baum->second.Baum->Options()));
    } else if (art == DateiAenderung::Erzeugt && GehoertDazu(stand.Info.Ordner(), pfad)) {
        stand.Veraltet = true; // only the project itself knows whether it wants the source
        return ProjektGeaendert();
    } else {
        // A changed file that the project doesn't have says nothing about the project, so state
        // and version stay as they are.
        return;
    }
    // Raised before the event, so that handlers see the new version together with the new sources.
    stand.Version++;
    Geaendert(stand);
}

void Arbeitsbereich::VersucheWieder(const std::u16string& quelle) {
    const size_t anzahl = std::erase_if(aufgegebene_, [&](const auto& aufgegebenes) {
        const auto& [projekt, quellen] = aufgegebenes;
        // Erases the error only for projects that list this source. With error and list gone, and
        // no state left since LassAus, the next Fuer loads the project again.
        return std::ranges::find(quellen, quelle) != quellen.end() && fehler_.erase(projekt);
    });
    if (anzahl > 0)
        ProjektGeaendert();
}

void Arbeitsbereich::LarixGeaendert(const std::u16string& pfad, DateiAenderung art) {
    bool geaendert = false;
    for (const Ref<Projektstand>& stand : FrischeStaende()) {
        // A reference to the state's own list: a deleted page is taken out in place, without a
        // reload.
        std::vector<std::u16string>& dateien = stand->Info.LarixDateien;
        if (!GehoertDazu(stand->Info.Ordner(), pfad))
            continue;
        const auto platz = std::find(dateien.begin(), dateien.end(), pfad);
        if (art == DateiAenderung::Geloescht && platz != dateien.end()) {
            dateien.erase(platz);
            geaendert = true;
        } else if (art == DateiAenderung::Erzeugt && platz == dateien.end()) {
            // The flag also collects the event, which is raised once after the loop however many
            // projects are concerned.
            stand->Veraltet = geaendert = true; // only the project itself knows whether it wants the page
        }
    }
    if (geaendert)
        ProjektGeaendert();
}

} // namespace Tervan::UI::Larix
