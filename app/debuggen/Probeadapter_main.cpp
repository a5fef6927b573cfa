/*
 * Runs Probeadapter as a process of its own, over standard input and output or over one connection
 * to a local port. While Laufe serves, the "launch" request brings the file to show and the kind
 * of misbehaviour, which Luege installs as handlers in Bei. When the other side closes, main ends
 * the process.
 */
#include "app/debuggen/Probeadapter.h"

#include <csignal>
#include <iostream>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace Tervan;
using Studio::Probeadapter;

namespace {

/// The connection of the studio to a port of this machine.
Ref<Strom> Horche(int port) {
    const int tuer = socket(AF_INET, SOCK_STREAM, 0), ja = 1;
    setsockopt(tuer, SOL_SOCKET, SO_REUSEADDR, &ja, sizeof ja);
    const sockaddr_in ort{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    if (bind(tuer, reinterpret_cast<const sockaddr*>(&ort), sizeof ort) != 0 || listen(tuer, 1) != 0)
        _exit(1);
    return Neu<Strom>(Deskriptor(accept(tuer, nullptr, nullptr)));
}

template <typename F>
void OhneEnde(F tu) {
    std::thread([tu] {
        for (;;)
            tu();
    }).detach();
}

/// What real adapters don't do, or seldom.
void Luege(Probeadapter& adapter, const std::string& art) {
    const auto schweige = [](const Json&) -> Json { throw Probeadapter::Schweigt(); };
    // With the stream closed, main still waits in pause, and SIGTERM is ignored: it takes SIGKILL
    // to end this one.
    if (art == "taub") {
        std::signal(SIGTERM, SIG_IGN);
        for (const char16_t* befehl : {u"terminate", u"disconnect"})
            adapter.Bei[befehl] = schweige;
    } else if (art == "stumm") {
        // Throws right here, through the handler of "launch" into Beantworte, so "launch" itself
        // gets no answer.
        schweige({});
    } else if (art == "stirbt") {
        adapter.Bei[u"threads"] = [](const Json&) -> Json {
            // Promises 100 bytes and sends 7. The flush is needed because _exit doesn't empty the
            // buffers.
            std::cout << "Content-Length: 100\r\n\r\n{\"type\"" << std::flush;
            _exit(0);
        };
    } else if (art == "flut") {
        // Two threads send without end while Laufe goes on reading.
        adapter.Bei[u"configurationDone"] = [&](const Json&) {
            OhneEnde([&] { adapter.Melde(u"output", Json::Objekt{{u"output", u"Zeile\n"}}); });
            OhneEnde([&] { adapter.Halte(u"step"), adapter.Melde(u"continued"); });
            return Json();
        };
    } else if (art == "fragt") {
        adapter.Bei[u"configurationDone"] = [&](const Json&) {
            OhneEnde([&] {
                adapter.Frage(u"runInTerminal", Json::Lies(R"({"args":["sleep","1000"]})"));
                adapter.Frage(u"startDebugging", Json::Lies(R"({"configuration":{}})"));
            });
            return Json();
        };
    }
}

} // namespace

/// Probeadapter [PORT]: lies as the arguments of "launch" want it.
int main(int zahl, char** argumente) {
    Ref<Strom> ein, aus;
    if (zahl > 1) {
        std::cout << "horcht" << std::endl;
        ein = aus = Horche(std::atoi(argumente[1]));
    } else {
        // Copies, so that descriptors 0 and 1 stay open for std::cout whatever becomes of the
        // streams.
        ein = Neu<Strom>(Deskriptor(dup(STDIN_FILENO)));
        aus = Neu<Strom>(Deskriptor(dup(STDOUT_FILENO)));
    }
    Probeadapter adapter(ein, aus);
    std::string art;
    adapter.Bei[u"launch"] = [&](const Json& angaben) {
        art = NachUtf8(angaben[u"art"].AlsText().value_or(u""));
        adapter.Datei = angaben[u"datei"].AlsText().value_or(u"");
        Luege(adapter, art);
        return Json();
    };
    adapter.Bei[u"evaluate"] = [](const Json& angaben) {
        return Json(
            Json::Objekt{{u"result", u"Wert von " + std::u16string(*angaben[u"expression"].AlsText())}});
    };
    adapter.Laufe();
    while (art == "taub")
        pause();
    // Skips the destructors, since threads from OhneEnde may still be using adapter.
    _exit(0);
}
