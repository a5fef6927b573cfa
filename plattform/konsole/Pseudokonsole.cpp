/*
 * Runs a program on a pseudoterminal and keeps the controlling end. The constructor opens the
 * terminal, sets its size, gives the stream a descriptor of its own and then starts the process on
 * the terminal's device. Ending takes two steps: Beende hangs up and leaves the killing to a
 * background task, while DisposeAsync also waits a limited time and then lets go of the terminal,
 * the stream and the process. The mutex guards the terminal's descriptor, which resizing and
 * releasing both use.
 */
#include "plattform/konsole/Pseudokonsole.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>

#include <fcntl.h>
#include <sys/ioctl.h>
#include <termios.h>

namespace Tervan::Global::Terminal {
namespace {

constexpr int64_t Auflegefrist = 200; // for shells to write their history
constexpr int64_t Freigabefrist = 2000;

Deskriptor NeuesTerminal() {
    Deskriptor terminal(posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC));
    if (!terminal || grantpt(terminal.Nummer()) < 0 || unlockpt(terminal.Nummer()) < 0)
        WirfSystemfehler(errno);
    termios art;
    if (tcgetattr(terminal.Nummer(), &art) == 0) {
        art.c_iflag |= IUTF8; // the backspace key takes a character back, not a byte
        tcsetattr(terminal.Nummer(), TCSANOW, &art);
    }
    return terminal;
}

std::u16string GeraetVon(const Deskriptor& terminal) {
    char name[64];
    if (int fehler = ptsname_r(terminal.Nummer(), name, sizeof name))
        WirfSystemfehler(fehler);
    return VonUtf8(name);
}

} // namespace

Pseudokonsole::Pseudokonsole(Prozessstart start, int spalten, int zeilen) {
    if (IstLeer(start.Programm))
        throw ArgumentException(u"Es ist kein Programm angegeben.", u"programm");
    if (!start.Ordner.empty() && ArtVon(start.Ordner) != Dateiart::Ordner)
        throw DirectoryNotFoundException(u"Arbeitsordner nicht gefunden: " + start.Ordner);
    terminal_ = NeuesTerminal();
    // The size is set before the program starts, so its first question about it already gets the
    // right answer.
    SetzeGroesse(spalten, zeilen);
    strom_ = Neu<Strom>(Deskriptor(fcntl(terminal_.Nummer(), F_DUPFD_CLOEXEC, 0)));

    start.Terminal = GeraetVon(terminal_);
    // A TERM given by the caller wins; the default is added only when there is none.
    if (std::ranges::none_of(start.Umgebung, [](auto& eintrag) { return eintrag.first == u"TERM"; }))
        start.Umgebung.emplace_back(u"TERM", u"xterm-256color");
    try {
        prozess_ = Neu<Prozess>(start);
    } catch (const FileNotFoundException&) {
        throw FileNotFoundException(u"Programm nicht gefunden: " + start.Programm, std::current_exception());
    }
}

Pseudokonsole::~Pseudokonsole() { GibFrei(); }

Prozessstart Pseudokonsole::StandardShell() {
    auto shell = Umgebungsvariable(u"SHELL");
    return {.Programm = shell && ArtVon(*shell) == Dateiart::Datei ? *shell : u"/bin/sh"};
}

void Pseudokonsole::SetzeGroesse(int spalten, int zeilen) {
    winsize groesse{};
    groesse.ws_col = static_cast<unsigned short>(std::clamp(spalten, 1, 2000));
    groesse.ws_row = static_cast<unsigned short>(std::clamp(zeilen, 1, 1000));
    std::lock_guard halter(sperre_);
    if (terminal_)
        ioctl(terminal_.Nummer(), TIOCSWINSZ, &groesse); // tells the program only when the size has changed
}

void Pseudokonsole::Beende() {
    if (Ende().IstFertig())
        return;
    // The negative number addresses the whole process group, not just the one process.
    kill(-prozess_->Id(), SIGHUP);
    // The task holds its own reference to the process, so this object may go before the 200 ms are
    // over.
    ImHintergrund([prozess = prozess_] {
        prozess->Ende().Warte(Auflegefrist);
        prozess->Toete();
    });
}

Aufgabe<> Pseudokonsole::DisposeAsync() {
    // Keeps the object alive while the coroutine is suspended, even if the caller drops its
    // reference.
    const Ref ich(this);
    Beende();
    if (!Ende().IstFertig())
        co_await Erste(Ende(), Verzoegerung(Freigabefrist));
    GibFrei();
}

void Pseudokonsole::GibFrei() noexcept {
    {
        std::lock_guard halter(sperre_);
        // DisposeAsync and the destructor both come here; an empty descriptor tells the second
        // call that everything is done.
        if (!terminal_)
            return;
        terminal_ = Deskriptor();
    }
    strom_->Schliesse();
    prozess_->Toete(); // what was started in the background outlives a shell
}

} // namespace Tervan::Global::Terminal
