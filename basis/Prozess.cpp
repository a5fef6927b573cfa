/*
 * Starts a program with pipes as its three standard streams and reports its end as a task. The
 * constructor gathers arguments, environment and pipe ends, starts the child and hands its Kind to
 * a thread that waits. That thread and the Prozess share the Kind: waiting leaves the child
 * unreaped, and the last holder reaps it. Destroying a Prozess whose child still runs ends the
 * child with all its descendants.
 */
#include "basis/Prozess.h"

#include "basis/Ausnahme.h"
#include "basis/Datei.h"
#include "basis/Hintergrund.h"
#include "basis/Pfad.h"
#include "basis/Systemfehler.h"
#include "basis/Text.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Tervan {

namespace {

/// Texts as the system takes them: an array of pointers that ends in null.
class Zeiger {
public:
    // The system reads each text up to its first zero, so one inside would silently cut it.
    void Haenge(std::u16string_view text) {
        if (text.find(u'\0') != text.npos)
            throw ArgumentException(u"Argumente und Umgebung dürfen kein Nullzeichen enthalten.", u"start");
        texte_.push_back(NachUtf8(text));
    }
    void Haenge(std::string text) { texte_.push_back(std::move(text)); }
    // The pointers lead into texte_. They are collected anew on each call and hold only until the
    // next Haenge.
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

// The inherited variables, overlaid by those of start. Names and values of the own environment
// stay bytes, so they pass through unchanged even if they are not UTF-8.
Zeiger UmgebungFuer(const Prozessstart& start) {
    std::map<std::string, std::string, std::less<>> werte;
    for (char** eintrag = environ; eintrag && *eintrag && !start.OhneEigeneUmgebung; eintrag++) {
        std::string_view text = *eintrag;
        size_t gleich = std::min(text.find('='), text.size());
        // The value keeps its equals sign: "A=1" is stored as "A" and "=1", and an entry without
        // the sign comes out as it went in.
        werte.insert_or_assign(std::string(text.substr(0, gleich)), std::string(text.substr(gleich)));
    }
    Zeiger umgebung;
    for (auto& [name, wert] : start.Umgebung) {
        if (name.empty() || name.find(u'=') != name.npos)
            throw ArgumentException(u"So kann keine Umgebungsvariable heißen: „" + name + u"“.", u"start");
        umgebung.Haenge(name + u"=" + wert);
        // Otherwise the name would stand in the environment twice.
        werte.erase(NachUtf8(name));
    }
    for (auto& [name, wert] : werte)
        umgebung.Haenge(name + wert);
    return umgebung;
}

class Startangaben {
public:
    Startangaben() {
        posix_spawn_file_actions_init(&schritte);
        posix_spawnattr_init(&art);
        // A group of its own, so that it can be ended as a whole, and the signals as a program expects them.
        sigset_t keine, alle;
        sigemptyset(&keine);
        sigfillset(&alle);
        posix_spawnattr_setsigmask(&art, &keine);
        posix_spawnattr_setsigdefault(&art, &alle);
        // With 0, the child's own number becomes the number of its group; Toete relies on that.
        posix_spawnattr_setpgroup(&art, 0);
        posix_spawnattr_setflags(&art,
                                 POSIX_SPAWN_SETPGROUP | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    }
    ~Startangaben() {
        posix_spawn_file_actions_destroy(&schritte);
        posix_spawnattr_destroy(&art);
    }
    posix_spawn_file_actions_t schritte;
    posix_spawnattr_t art;
};

/// All processes of the system, under their parents.
std::multimap<pid_t, pid_t> Kinder() {
    std::multimap<pid_t, pid_t> kinder;
    std::error_code egal;
    // If /proc can't be opened, the loop has nothing to visit and the result is empty.
    for (auto& ordner : std::filesystem::directory_iterator("/proc", egal)) {
        pid_t id = std::atoi(ordner.path().filename().c_str()), vater = 0;
        std::string zeile;
        // Entries that are no process give 0 or less, and a process may end before its file is
        // read; both are passed over.
        if (id <= 0 || !std::getline(std::ifstream(ordner.path() / "stat"), zeile, '\n'))
            continue;
        // The name in parentheses may hold anything, parentheses too.
        size_t hinterName = zeile.rfind(')');
        // Behind the name come the state and the parent: "42 (a) b) S 7" gives 7.
        if (hinterName != zeile.npos && std::sscanf(&zeile[hinterName], ") %*c %d", &vater) == 1)
            kinder.emplace(vater, id);
    }
    return kinder;
}

} // namespace

/// The child as the system knows it. It is reaped when nobody refers to it any more; until then its number
/// belongs to nobody else.
struct Prozess::Kind {
    explicit Kind(pid_t id) : id(id) {}
    ~Kind() {
        // The kill comes first, as waitpid would block for as long as the child runs. Not yet
        // reaped, its number can't have passed to another process.
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }
    void Warte() {
        siginfo_t angaben{};
        // WNOWAIT leaves the child to be reaped by the destructor, so its number stays valid for
        // Toete. An interrupted wait is repeated.
        while (waitid(P_PID, static_cast<id_t>(id), &angaben, WEXITED | WNOWAIT) < 0 && errno == EINTR)
            ;
        // As in shells: exit code 3 gives 3, an end by signal 9 gives 137.
        quelle.Setze(angaben.si_code == CLD_EXITED ? angaben.si_status : 128 + angaben.si_status);
    }

    const pid_t id;
    Aufgabenquelle<int32_t> quelle;
    const Aufgabe<int32_t> ende = quelle.HoleAufgabe();
};

Prozess::Prozess(const Prozessstart& start) {
    // Checked beforehand so that the error names the folder; a failed start below names the
    // program.
    if (!start.Ordner.empty() && ArtVon(start.Ordner) != Dateiart::Ordner)
        WirfSystemfehler(ENOTDIR, start.Ordner);
    Zeiger argumente, umgebung = UmgebungFuer(start);
    // By convention, the first argument is the program itself.
    argumente.Haenge(start.Programm);
    for (auto& argument : start.Argumente)
        argumente.Haenge(argument);

    // The reading end comes first in each pair. The child gets the reading end of the first pipe
    // and the writing ends of the other two.
    auto [eingabe, schreiben] = NeuesRohr();
    auto [lesen, ausgabe] = NeuesRohr();
    auto [fehlerLesen, fehlerausgabe] = NeuesRohr();
    Startangaben angaben;
    if (!start.Ordner.empty())
        posix_spawn_file_actions_addchdir_np(&angaben.schritte, Pfad::FuerSystem(start.Ordner).c_str());
    posix_spawn_file_actions_adddup2(&angaben.schritte, eingabe.Nummer(), STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&angaben.schritte, ausgabe.Nummer(), STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&angaben.schritte, fehlerausgabe.Nummer(), STDERR_FILENO);
    // The steps run in the order they were added. This one must follow the dup2 steps, since it
    // closes the descriptors they copy from, along with everything else the child would inherit.
    posix_spawn_file_actions_addclosefrom_np(&angaben.schritte, STDERR_FILENO + 1);

    eingabe_ = Neu<Strom>(std::move(schreiben));
    ausgabe_ = Neu<Strom>(std::move(lesen));
    fehlerausgabe_ = Neu<Strom>(std::move(fehlerLesen));
    pid_t id;
    if (int fehler = posix_spawnp(&id, Pfad::FuerSystem(start.Programm).c_str(), &angaben.schritte,
                                  &angaben.art, argumente.Feld(), umgebung.Feld()))
        WirfSystemfehler(fehler, start.Programm);
    kind_ = std::make_shared<Kind>(id);
    // The thread holds the Kind and not the Prozess, which may be gone before the child has ended.
    StarteFaden("Prozessende", [kind = kind_] { kind->Warte(); });
}

Prozess::~Prozess() {
    // Once the program itself has ended, descendants that still run are left alone.
    if (!kind_->ende.IstFertig())
        Toete();
    for (auto* strom : {&eingabe_, &ausgabe_, &fehlerausgabe_})
        (*strom)->Schliesse();
}

int32_t Prozess::Id() const { return kind_->id; }
const Aufgabe<int32_t>& Prozess::Ende() const { return kind_->ende; }

void Prozess::Toete() noexcept {
    // First collected, then ended: whoever loses its parent belongs to another one.
    auto kinder = Kinder();
    std::vector<pid_t> alle{kind_->id};
    // The list grows while it is walked: if 10 has the child 11 and that one the child 12, it
    // becomes 10, 11, 12.
    for (size_t i = 0; i < alle.size(); i++)
        for (auto [von, bis] = kinder.equal_range(alle[i]); von != bis; von++)
            alle.push_back(von->second);
    // The group also reaches children born since the collection; the single kills reach
    // descendants that moved to another group.
    kill(-kind_->id, SIGKILL);
    for (pid_t id : alle)
        kill(id, SIGKILL);
}

} // namespace Tervan
