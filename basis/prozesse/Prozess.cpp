#include "basis/prozesse/Prozess.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <tuple>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Tervan {

namespace {

/// Texts as the system takes them: an array of pointers that ends in null.
class Zeiger {
public:
    void Haenge(std::u16string_view text) {
        if (text.find(u'\0') != text.npos)
            throw ArgumentException(u"Argumente und Umgebung dürfen kein Nullzeichen enthalten.", u"start");
        texte_.push_back(Pfad::NachSystem(text)); // it may name a file
    }
    void Haenge(std::string text) { texte_.push_back(std::move(text)); }
    char** Feld() {
        feld_.clear();
        for (auto& text : texte_)
            feld_.push_back(text.data());
        feld_.push_back(nullptr);
        return feld_.data();
    }

private:
    std::vector<std::string> texte_;
    std::vector<char*> feld_;
};

/// Empty parts stand for the current folder, too.
std::string OhneRelative(std::string_view suchpfad, std::string_view trenner) {
    std::string volle;
    for (size_t anfang = 0, ende; anfang <= suchpfad.size(); anfang = ende + 1) {
        ende = std::min(suchpfad.find_first_of(trenner, anfang), suchpfad.size());
        if (const auto teil = suchpfad.substr(anfang, ende - anfang); teil.starts_with('/'))
            volle.append(volle.empty() ? "" : ":").append(teil);
    }
    return volle;
}

Zeiger UmgebungFuer(const Prozessstart& start) {
    std::map<std::string, std::string, std::less<>> werte;
    for (char** eintrag = environ; eintrag && *eintrag && !start.OhneEigeneUmgebung; eintrag++) {
        std::string_view text = *eintrag;
        size_t gleich = std::min(text.find('='), text.size());
        werte.insert_or_assign(std::string(text.substr(0, gleich)), std::string(text.substr(gleich)));
    }
    // Between libraries, a semicolon separates as well.
    for (const auto& [name, trenner] :
         {std::pair("PATH", ":"), {"PYTHONPATH", ":"}, {"LD_LIBRARY_PATH", ":;"}})
        if (const auto suchpfad = werte.find(name); start.NurVolleSuchpfade && suchpfad != werte.end()) {
            const std::string volle = OhneRelative(std::string_view(suchpfad->second).substr(1), trenner);
            if (volle.empty()) // as a value, that would be a relative part itself
                werte.erase(suchpfad);
            else
                suchpfad->second = "=" + volle;
        }
    Zeiger umgebung;
    for (auto& [name, wert] : start.Umgebung) {
        if (name.empty() || name.find(u'=') != name.npos)
            throw ArgumentException(u"So kann keine Umgebungsvariable heissen: „" + name + u"“.", u"start");
        umgebung.Haenge(name + u"=" + wert);
        werte.erase(NachUtf8(name));
    }
    for (auto& [name, wert] : werte)
        umgebung.Haenge(name + wert);
    return umgebung;
}

/// Without relative folders of the search path: the program begins in a folder that may come from elsewhere,
/// and they would lead to what lies there.
std::string FindeProgramm(std::u16string_view name) {
    if (name.empty() || name.find(u'/') != name.npos)
        return Pfad::FuerSystem(name);
    const std::u16string suchpfad = Umgebungsvariable(u"PATH").value_or(u"/usr/bin:/bin");
    for (std::u16string_view ordner : Teile(suchpfad, u':'))
        if (const std::u16string pfad = Pfad::Verbinde(ordner, name);
            Pfad::IstVoll(ordner) && ArtVon(pfad) == Dateiart::Datei &&
            access(Pfad::FuerSystem(pfad).c_str(), X_OK) == 0)
            return Pfad::FuerSystem(pfad);
    WirfSystemfehler(ENOENT, name);
}

class Startangaben {
public:
    explicit Startangaben(short eigenes) {
        posix_spawn_file_actions_init(&schritte);
        posix_spawnattr_init(&art);
        // A group or session of its own, so that it can be ended as a whole, and the signals as a program
        // expects them.
        sigset_t keine, alle;
        sigemptyset(&keine);
        sigfillset(&alle);
        posix_spawnattr_setsigmask(&art, &keine);
        posix_spawnattr_setsigdefault(&art, &alle);
        posix_spawnattr_setpgroup(&art, 0);
        posix_spawnattr_setflags(&art, eigenes | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    }
    ~Startangaben() {
        posix_spawn_file_actions_destroy(&schritte);
        posix_spawnattr_destroy(&art);
    }
    posix_spawn_file_actions_t schritte;
    posix_spawnattr_t art;
};

struct Eintrag {
    pid_t id, vater, gruppe, sitzung;
    char zustand;
    bool IstWach() const { return zustand == 'R' || zustand == 'S'; }
};

/// All processes of the system.
std::vector<Eintrag> Prozesse() {
    std::vector<Eintrag> alle;
    std::error_code egal;
    for (auto& ordner : std::filesystem::directory_iterator("/proc", egal)) {
        Eintrag e{std::atoi(ordner.path().filename().c_str())};
        std::string zeile;
        if (e.id <= 0 || !std::getline(std::ifstream(ordner.path() / "stat"), zeile, '\n'))
            continue;
        // The name in parentheses may hold anything, parentheses too.
        size_t hinterName = zeile.rfind(')');
        if (hinterName != zeile.npos && std::sscanf(&zeile[hinterName], ") %c %d %d %d", &e.zustand, &e.vater,
                                                    &e.gruppe, &e.sitzung) == 4)
            alle.push_back(e);
    }
    return alle;
}

/// The process with all that descends from it or belongs to its group or session.
std::map<pid_t, Eintrag> Familie(pid_t id) {
    auto alle = Prozesse();
    std::map<pid_t, Eintrag> familie;
    for (size_t vorher = 1; vorher != familie.size();) {
        vorher = familie.size();
        for (auto& e : alle)
            if (e.id == id || e.gruppe == id || e.sitzung == id || familie.contains(e.vater))
                familie.emplace(e.id, e);
    }
    return familie;
}

/// The same, at rest: nobody gives birth any more, or dies and leaves children that nobody knows.
std::set<pid_t> HalteAn(pid_t id) {
    constexpr int Hoechstens = 1000; // somebody may wake them again and again
    std::set<pid_t> bekannte;
    bool ruhig = false;
    for (int i = 0; i < Hoechstens && !ruhig; i++) {
        ruhig = true;
        for (auto& [mitglied, e] : Familie(id))
            if (bekannte.insert(mitglied).second || e.IstWach())
                ruhig &= kill(mitglied, SIGSTOP) < 0; // those of other users cannot be had
    }
    return bekannte;
}

} // namespace

/// The child as the system knows it. It is reaped when nobody refers to it any more; until then its number
/// belongs to nobody else.
struct Prozess::Kind {
    explicit Kind(pid_t id) : id(id) {}
    ~Kind() {
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }
    void Warte() {
        siginfo_t angaben{};
        while (waitid(P_PID, static_cast<id_t>(id), &angaben, WEXITED | WNOWAIT) < 0 && errno == EINTR)
            ;
        quelle.Setze(angaben.si_code == CLD_EXITED ? angaben.si_status : 128 + angaben.si_status);
    }

    const pid_t id;
    Aufgabenquelle<int32_t> quelle;
    const Aufgabe<int32_t> ende = quelle.HoleAufgabe();
};

Prozess::Prozess(const Prozessstart& start) {
    if (!start.Ordner.empty() && ArtVon(start.Ordner) != Dateiart::Ordner)
        WirfSystemfehler(ENOTDIR, start.Ordner);
    Zeiger argumente, umgebung = UmgebungFuer(start);
    argumente.Haenge(start.Programm);
    for (auto& argument : start.Argumente)
        argumente.Haenge(argument);

    const bool imTerminal = !start.Terminal.empty();
    Startangaben angaben(imTerminal ? POSIX_SPAWN_SETSID : POSIX_SPAWN_SETPGROUP);
    if (!start.Ordner.empty())
        posix_spawn_file_actions_addchdir_np(&angaben.schritte, Pfad::FuerSystem(start.Ordner).c_str());
    Deskriptor eingabe, ausgabe, fehlerausgabe; // the child's ends
    if (imTerminal) {
        // The first one that the leader of a session opens becomes the session's terminal.
        posix_spawn_file_actions_addopen(&angaben.schritte, STDIN_FILENO,
                                         Pfad::FuerSystem(start.Terminal).c_str(), O_RDWR, 0);
        posix_spawn_file_actions_adddup2(&angaben.schritte, STDIN_FILENO, STDOUT_FILENO);
        posix_spawn_file_actions_adddup2(&angaben.schritte, STDIN_FILENO, STDERR_FILENO);
    } else {
        Deskriptor schreiben, lesen, fehlerLesen;
        std::tie(eingabe, schreiben) = NeuesRohr();
        std::tie(lesen, ausgabe) = NeuesRohr();
        std::tie(fehlerLesen, fehlerausgabe) = NeuesRohr();
        posix_spawn_file_actions_adddup2(&angaben.schritte, eingabe.Nummer(), STDIN_FILENO);
        posix_spawn_file_actions_adddup2(&angaben.schritte, ausgabe.Nummer(), STDOUT_FILENO);
        posix_spawn_file_actions_adddup2(&angaben.schritte, fehlerausgabe.Nummer(), STDERR_FILENO);
        eingabe_ = Neu<Strom>(std::move(schreiben));
        ausgabe_ = Neu<Strom>(std::move(lesen));
        fehlerausgabe_ = Neu<Strom>(std::move(fehlerLesen));
    }
    posix_spawn_file_actions_addclosefrom_np(&angaben.schritte, STDERR_FILENO + 1);

    pid_t id;
    if (int fehler = posix_spawn(&id, FindeProgramm(start.Programm).c_str(), &angaben.schritte, &angaben.art,
                                 argumente.Feld(), umgebung.Feld()))
        WirfSystemfehler(fehler, start.Programm);
    kind_ = std::make_shared<Kind>(id);
    StarteFaden("Prozessende", [kind = kind_] { kind->Warte(); });
}

Prozess::~Prozess() {
    if (!kind_->ende.IstFertig())
        Toete();
    for (auto* strom : {&eingabe_, &ausgabe_, &fehlerausgabe_})
        if (*strom)
            (*strom)->Schliesse();
}

int32_t Prozess::Id() const { return kind_->id; }
const Aufgabe<int32_t>& Prozess::Ende() const { return kind_->ende; }

void Prozess::Toete() noexcept {
    for (pid_t id : HalteAn(kind_->id))
        kill(id, SIGKILL);
    kill(-kind_->id, SIGKILL); // without a free descriptor, nobody is found
}

} // namespace Tervan
