#pragma once

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include <sys/socket.h>
#include <sys/un.h>
#include <systemd/sd-bus.h>
#include <unistd.h>

namespace Tervan {

/// Plays a bus of the desktop with one program on it, for tests. It must be made
/// before the program looks for it. The program may connect several times.
class Testbus {
public:
    /// `umgebung` is the variable in which the program looks for the address; `antworte` answers what it asks
    /// once it is on the bus, on a thread for each connection.
    Testbus(const char* umgebung, std::function<int(sd_bus_message*)> antworte)
        : umgebung_(umgebung), antworte_(std::move(antworte)) {
        sockaddr_un ort{AF_UNIX, {}};
        const std::string pfad = "/tmp/tervan-bus-" + std::to_string(getpid());
        pfad.copy(ort.sun_path, sizeof ort.sun_path - 1);
        std::filesystem::remove(pfad);
        tuer_ = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
        bind(tuer_, reinterpret_cast<sockaddr*>(&ort), sizeof ort);
        listen(tuer_, 8);
        setenv(umgebung_, ("unix:path=" + pfad).c_str(), 1);
        faden_ = std::thread([this, pfad] {
            std::vector<std::thread> leitungen;
            for (int leitung; (leitung = accept(tuer_, nullptr, nullptr)) >= 0;)
                leitungen.emplace_back([this, leitung] { Diene(leitung); });
            std::filesystem::remove(pfad);
            for (std::thread& l : leitungen)
                l.join();
        });
    }
    ~Testbus() {
        unsetenv(umgebung_);
        ende_ = true;
        shutdown(tuer_, SHUT_RDWR);
        faden_.join();
        close(tuer_);
    }

    std::atomic<bool> Haengt = false; // so that nobody gets onto the bus

    /// Everybody on the bus hears once that a service's properties have changed.
    void MeldeAenderung(const char* dienst, const char* pfad) {
        geaendert_ = {dienst, pfad};
        aenderungen_++;
    }

private:
    void Diene(int leitung) {
        while (Haengt && !ende_)
            usleep(1000);
        sd_bus* bus = nullptr;
        sd_id128_t nummer{};
        sd_id128_randomize(&nummer);
        sd_bus_new(&bus);
        sd_bus_set_fd(bus, leitung, leitung);
        sd_bus_set_server(bus, true, nummer);
        sd_bus_set_anonymous(bus, true);
        sd_bus_add_filter(
            bus, nullptr,
            [](sd_bus_message* frage, void* ich, sd_bus_error*) {
                return static_cast<Testbus*>(ich)->Beantworte(frage);
            },
            this);
        sd_bus_start(bus);
        for (int gemeldet = aenderungen_; !ende_ && sd_bus_is_open(bus) > 0;) {
            if (gemeldet != aenderungen_ && sd_bus_is_ready(bus) > 0) {
                sd_bus_message* m = nullptr;
                sd_bus_message_new_signal(bus, &m, geaendert_.second, "org.freedesktop.DBus.Properties",
                                          "PropertiesChanged");
                sd_bus_message_set_sender(m, geaendert_.first);
                sd_bus_send(bus, m, nullptr);
                sd_bus_message_unref(m);
                gemeldet++;
            }
            if (sd_bus_process(bus, nullptr) == 0)
                sd_bus_wait(bus, 10'000);
        }
        sd_bus_close_unref(bus);
    }
    int Beantworte(sd_bus_message* frage) {
        if (sd_bus_message_is_signal(frage, "org.freedesktop.DBus.Local", nullptr) > 0)
            return 0; // the program has left
        const char* name = sd_bus_message_get_member(frage);
        if (name && std::string_view(name) == "Hello")
            return sd_bus_reply_method_return(frage, "s", ":1.1");
        return antworte_(frage);
    }

    const char* const umgebung_;
    const std::function<int(sd_bus_message*)> antworte_;
    int tuer_;
    std::atomic<bool> ende_ = false;
    std::pair<const char*, const char*> geaendert_{};
    std::atomic<int> aenderungen_ = 0;
    std::thread faden_;
};

/// Plays the desktop's input method for tests: every key is answered as the test
/// wants. It must be made before the program looks for one.
class Testeingabemethode {
public:
    enum Sprache : bool { IBus, Fcitx };
    /// What a key brings about: a draft, a text, and whether the program gets the key as well.
    struct Antwort {
        std::string Entwurf, Text;
        bool Genommen = true;
    };
    Testeingabemethode(Sprache sprache, std::function<Antwort(uint32_t zeichen)> antworte)
        : sprache_(sprache), antworte_(std::move(antworte)) {}

    void Haenge(bool haengt) { bus_.Haengt = haengt; }

private:
    static constexpr const char* Kontext = "/kontext";
    /// Where the program learns of the bus.
    const char* Umgebung() const { return sprache_ == IBus ? "IBUS_ADDRESS" : "DBUS_SESSION_BUS_ADDRESS"; }

    int Beantworte(sd_bus_message* frage) {
        const std::string_view name =
            sd_bus_message_get_member(frage) ? sd_bus_message_get_member(frage) : "";
        if (name == "NameHasOwner")
            return sd_bus_reply_method_return(frage, "b", 1);
        if (name == "CreateInputContext")
            return sd_bus_reply_method_return(frage, "o", Kontext);
        if (name != "ProcessKeyEvent")
            return sd_bus_reply_method_return(frage, "");
        uint32_t zeichen = 0, code = 0, zustand = 0;
        sd_bus_message_read(frage, "uuu", &zeichen, &code, &zustand);
        int losgelassen = int(zustand >> 30 & 1);
        if (sprache_ == Fcitx)
            sd_bus_message_read(frage, "b", &losgelassen);
        const Antwort antwort = losgelassen ? Antwort{"", "", false} : antworte_(zeichen);
        if (!antwort.Text.empty())
            Sende(frage, antwort.Text, false);
        if (antwort.Genommen)
            Sende(frage, antwort.Entwurf, true);
        return sd_bus_reply_method_return(frage, "b", int(antwort.Genommen));
    }
    /// The cursor of a draft stands behind its first character.
    void Sende(sd_bus_message* frage, const std::string& text, bool entwurf) const {
        sd_bus_message* signal = nullptr;
        auto beginne = [&](const char* art, const char* name) {
            sd_bus_message_new_signal(sd_bus_message_get_bus(frage), &signal, Kontext, art, name);
        };
        if (sprache_ == IBus) {
            beginne("org.freedesktop.IBus.InputContext", entwurf ? "UpdatePreeditText" : "CommitText");
            sd_bus_message_append(signal, "v", "(sa{sv}sv)", "IBusText", 0, text.c_str(), "s", "");
            if (entwurf)
                sd_bus_message_append(signal, "ub", 1, int(!text.empty()));
        } else {
            beginne("org.fcitx.Fcitx.InputContext1", entwurf ? "UpdateFormattedPreedit" : "CommitString");
            if (entwurf)
                sd_bus_message_append(signal, "a(si)i", 1, text.c_str(), 0, text.empty() ? 0 : 3);
            else
                sd_bus_message_append(signal, "s", text.c_str());
        }
        sd_bus_send(nullptr, signal, nullptr);
        sd_bus_message_unref(signal);
    }

    const Sprache sprache_;
    const std::function<Antwort(uint32_t)> antworte_;
    Testbus bus_{Umgebung(), [this](sd_bus_message* frage) { return Beantworte(frage); }};
};

} // namespace Tervan
