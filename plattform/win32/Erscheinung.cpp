#include "plattform/win32/Erscheinung.h"

#include <cmath>

namespace Tervan::Win32 {

namespace {

constexpr const char *Dienst = "org.freedesktop.portal.Desktop", *Pfad = "/org/freedesktop/portal/desktop",
                     *Schnittstelle = "org.freedesktop.portal.Settings",
                     *Gruppe = "org.freedesktop.appearance";

std::optional<bool> LiesDunkel(sd_bus_message* nachricht) {
    uint32_t wert = 0;
    sd_bus_message_read(nachricht, "u", &wert);
    return wert == 1 || wert == 2 ? std::optional(wert == 1) : std::nullopt;
}

/// Red, green and blue from 0 to 1; other numbers stand for no colour.
std::optional<uint32_t> LiesFarbe(sd_bus_message* nachricht) {
    double kanaele[3] = {-1, -1, -1};
    sd_bus_message_read(nachricht, "(ddd)", &kanaele[0], &kanaele[1], &kanaele[2]);
    uint32_t farbe = 0xFF;
    for (const double kanal : kanaele) {
        if (!(kanal >= 0 && kanal <= 1))
            return std::nullopt;
        farbe = farbe << 8 | uint32_t(std::lround(kanal * 255));
    }
    return farbe;
}

} // namespace

Erscheinung::Erscheinung(std::function<void()> geaendert) : geaendert_(std::move(geaendert)) {
    sd_bus* neuer = nullptr;
    if (sd_bus_open_user(&neuer) < 0)
        return;
    bus_.reset(neuer);
    sd_bus_match_signal_async(
        neuer, nullptr, nullptr, Pfad, Schnittstelle, "SettingChanged",
        [](sd_bus_message* signal, void* ich, sd_bus_error*) {
            const char *gruppe = nullptr, *name = nullptr;
            if (sd_bus_message_read(signal, "ss", &gruppe, &name) > 0)
                static_cast<Erscheinung*>(ich)->NimmWert(gruppe, name, signal);
            return 0;
        },
        nullptr, this);
    Frage();
}

/// A service that is there answers before the first window is drawn. One that has to be started first answers
/// when it can.
void Erscheinung::Frage() {
    auto neue = [&] {
        sd_bus_message* frage = nullptr;
        if (sd_bus_message_new_method_call(bus_.get(), &frage, Dienst, Pfad, Schnittstelle, "ReadAll") >= 0)
            sd_bus_message_append(frage, "as", 1, Gruppe);
        return Busnachricht(frage);
    };
    constexpr uint64_t geduld = 80'000; // microseconds
    sd_bus_message* antwort = nullptr;
    const auto frage = WirdBereit(bus_.get(), geduld) ? neue() : nullptr;
    if (frage) {
        sd_bus_message_set_auto_start(frage.get(), false);
        sd_bus_call(bus_.get(), frage.get(), geduld, nullptr, &antwort);
    }
    if (const Busnachricht besitz{antwort})
        return NimmAlle(antwort);
    if (const auto spaete = neue())
        sd_bus_call_async(
            bus_.get(), nullptr, spaete.get(),
            [](sd_bus_message* m, void* ich, sd_bus_error*) {
                static_cast<Erscheinung*>(ich)->NimmAlle(m);
                return 0;
            },
            this, 0);
}

void Erscheinung::NimmAlle(sd_bus_message* antwort) {
    const char *gruppe = nullptr, *name = nullptr;
    if (sd_bus_message_is_method_error(antwort, nullptr) ||
        sd_bus_message_enter_container(antwort, 'a', "{sa{sv}}") <= 0)
        return;
    while (sd_bus_message_enter_container(antwort, 'e', "sa{sv}") > 0) {
        sd_bus_message_read(antwort, "s", &gruppe);
        sd_bus_message_enter_container(antwort, 'a', "{sv}");
        while (sd_bus_message_enter_container(antwort, 'e', "sv") > 0) {
            sd_bus_message_read(antwort, "s", &name);
            NimmWert(gruppe, name, antwort);
            sd_bus_message_exit_container(antwort);
        }
        sd_bus_message_exit_container(antwort);
        sd_bus_message_exit_container(antwort);
    }
}

void Erscheinung::NimmWert(std::string_view gruppe, std::string_view name, sd_bus_message* nachricht) {
    auto nimm = [&](std::string_view gesucht, const char* art, auto lies, auto& ziel) {
        if (gruppe != Gruppe || name != gesucht || sd_bus_message_enter_container(nachricht, 'v', art) <= 0)
            return false;
        ziel = lies(nachricht);
        sd_bus_message_exit_container(nachricht);
        return true;
    };
    if (!nimm("color-scheme", "u", LiesDunkel, stand_.Dunkel) &&
        !nimm("accent-color", "(ddd)", LiesFarbe, stand_.Akzent))
        sd_bus_message_skip(nachricht, "v");
}

int Erscheinung::Deskriptor() const { return bus_ ? sd_bus_get_fd(bus_.get()) : -1; }

void Erscheinung::Lies() {
    const Stand vorher = stand_;
    while (bus_ && sd_bus_process(bus_.get(), nullptr) > 0) {
    }
    if (bus_ && sd_bus_is_open(bus_.get()) <= 0)
        bus_.reset(); // the session ends
    if (stand_ != vorher)
        geaendert_();
}

} // namespace Tervan::Win32
