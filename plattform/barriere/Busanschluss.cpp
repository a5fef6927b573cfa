/*
 * Puts the program on the accessibility bus and keeps it known there. Verbinde opens the
 * connection on the caller's loop, the constructor hooks up the answers for object paths and the
 * watch on the registry, and StelleVor then offers the root object to the registry. The reply
 * fills schreibtisch_, which the answers and the watch both use. Questions to the registry go
 * through NeuerRuf and Rufe without waiting; replies come later from the same loop.
 */
#include "plattform/barriere/Busanschluss.h"

#include "plattform/barriere/Busfragen.h"

#include <xkbcommon/xkbcommon.h>

namespace Tervan::Barriere {

namespace {

constexpr const char* Verzeichnis = "org.a11y.atspi.Registry";
constexpr uint64_t Geduld =
    300'000; // microseconds, for keys; the registry itself gives a reader half a second

bool IstFehler(sd_bus_message* m) { return !m || sd_bus_message_is_method_error(m, nullptr); }

/// Sends a call; `antwort` gets the reply, which may be an error, or null.
template <typename F>
void Rufe(sd_bus* bus, sd_bus_message* frage, uint64_t geduld, F antwort) {
    // On the heap, since the reply comes after Rufe has returned. Either the branch below or the
    // slot frees it.
    auto* halter = new F(std::move(antwort));
    sd_bus_slot* platz = nullptr;
    const int gesendet = sd_bus_call_async(
        bus, &platz, frage,
        [](sd_bus_message* m, void* daten, sd_bus_error*) {
            (*static_cast<F*>(daten))(m);
            return 0;
        },
        halter, geduld);
    // No slot exists then, so the holder is freed here, and `antwort` hears null before Rufe
    // returns.
    if (gesendet < 0) {
        const std::unique_ptr<F> besitz(halter);
        return (*halter)(nullptr);
    }
    // The order matters: floating ties the slot to the bus, and after that our own reference may
    // go. Dropped earlier, it would be the last one and cancel the call. The destroy callback
    // frees the holder even when the bus ends without a reply.
    sd_bus_slot_set_destroy_callback(platz, [](void* daten) { delete static_cast<F*>(daten); });
    sd_bus_slot_set_floating(platz, true);
    sd_bus_slot_unref(platz);
}

Win32::Busnachricht NeuerRuf(sd_bus* bus, const char* pfad, const char* schnittstelle, const char* methode) {
    sd_bus_message* frage = nullptr;
    sd_bus_message_new_method_call(bus, &frage, Verzeichnis, pfad, schnittstelle, methode);
    return Win32::Busnachricht(frage);
}

/// What readers call a key: the sign that it writes, or a name such as "Left".
std::string Tastenname(uint32_t zeichen) {
    for (const auto& [eines, name] : {std::pair(XKB_KEY_Prior, "Page_Up"),
                                      {XKB_KEY_Next, "Page_Down"},
                                      {XKB_KEY_KP_Prior, "KP_Page_Up"},
                                      {XKB_KEY_KP_Next, "KP_Page_Down"}})
        if (zeichen == uint32_t(eines))
            return name;
    char text[64] = "";
    // The length counts the closing zero, so "a" gives 2 and stays "a". Left gives no text, Return
    // a control character and the space bar a blank, so these get their names. The cast keeps the
    // first byte of "ä" from being negative and passing for a control character.
    if (xkb_keysym_to_utf8(zeichen, text, sizeof text) <= 1 || uint8_t(text[0]) <= ' ' || text[0] == 0x7F)
        xkb_keysym_get_name(zeichen, text, sizeof text);
    return text;
}

} // namespace

std::unique_ptr<Busanschluss> Busanschluss::Verbinde(const char* adresse, sd_event* schleife,
                                                     std::function<void()> bereit) {
    sd_bus* neuer = nullptr;
    if (sd_bus_new(&neuer) < 0)
        return nullptr;
    Win32::Bus bus(neuer);
    // Address and client mode must be set before the start.
    if (sd_bus_set_address(neuer, adresse) < 0 || sd_bus_set_bus_client(neuer, true) < 0 ||
        sd_bus_start(neuer) < 0 || sd_bus_attach_event(neuer, schleife, SD_EVENT_PRIORITY_NORMAL) < 0)
        return nullptr;
    std::unique_ptr<Busanschluss> anschluss(new Busanschluss(std::move(bus), std::move(bereit)));
    anschluss->StelleVor();
    return anschluss;
}

Busanschluss::Busanschluss(Win32::Bus bus, std::function<void()> bereit)
    : bus_(std::move(bus)), bereit_(std::move(bereit)), baum_(bus_.get()) {
    sd_bus_add_fallback(
        bus_.get(), nullptr, "/org/a11y/atspi",
        [](sd_bus_message* frage, void* ich, sd_bus_error*) {
            auto* anschluss = static_cast<Busanschluss*>(ich);
            // Must be set before the loop delivers the first question: an empty std::function
            // throws.
            anschluss->Gefragt();
            return Beantworte(anschluss->baum_, anschluss->schreibtisch_, frage);
        },
        this);
    // A registry that was started anew knows nobody.
    sd_bus_add_match_async(
        bus_.get(), nullptr,
        "type='signal',sender='org.freedesktop.DBus',member='NameOwnerChanged',arg0='org.a11y.atspi."
        "Registry'",
        [](sd_bus_message* m, void* ich, sd_bus_error*) {
            const char *name = nullptr, *alter = nullptr, *neuer = nullptr;
            auto* anschluss = static_cast<Busanschluss*>(ich);
            // An empty path means that the first Embed is still unanswered, so no second one is
            // sent. An empty new owner means that the registry has just gone; its return comes as
            // a signal of its own.
            if (!anschluss->schreibtisch_.Pfad.empty() &&
                sd_bus_message_read(m, "sss", &name, &alter, &neuer) > 0 && *neuer)
                anschluss->StelleVor();
            return 0;
        },
        nullptr, this);
}

/// The desktop learns where the program's objects begin, and answers with its own, which is their parent.
void Busanschluss::StelleVor() {
    const auto frage =
        NeuerRuf(bus_.get(), "/org/a11y/atspi/accessible/root", "org.a11y.atspi.Socket", "Embed");
    Schreibe(frage.get(), Verweis{{}, Busbaum::Pfad(Busbaum::Programm)});
    Rufe(bus_.get(), frage.get(), 0, [this](sd_bus_message* antwort) {
        const char *bus = nullptr, *pfad = nullptr;
        if (IstFehler(antwort) || sd_bus_message_read(antwort, "(so)", &bus, &pfad) <= 0)
            return;
        schreibtisch_ = {bus, pfad};
        // Runs again after each renewed Embed, so `bereit` must bear repeated calls.
        bereit_();
    });
}

void Busanschluss::FrageZuhoerer(std::function<void(bool)> antwort) {
    const auto frage = NeuerRuf(bus_.get(), "/org/a11y/atspi/registry", Verzeichnis, "GetRegisteredEvents");
    Rufe(bus_.get(), frage.get(), 0, [antwort = std::move(antwort)](sd_bus_message* m) {
        // One entry in the array is enough. An error, a timeout or an empty list gives false.
        antwort(!IstFehler(m) && sd_bus_message_enter_container(m, 'a', "(ss)") > 0 &&
                sd_bus_message_at_end(m, false) == 0);
    });
}

void Busanschluss::FrageTaste(const Win32::Begleiter::Taste& taste,
                              std::function<void(std::optional<bool>)> antwort) {
    const auto frage = NeuerRuf(bus_.get(), "/org/a11y/atspi/registry/deviceeventcontroller",
                                "org.a11y.atspi.DeviceEventController", "NotifyListenersSync");
    // Not what the published descriptions say; those are refused.
    Schreibe(frage.get(),
             Verbund(uint32_t(taste.Gedrueckt ? 0 : 1), int32_t(taste.Zeichen), int16_t(taste.Code),
                     int16_t(taste.Zustand), int32_t(taste.Zeit), Tastenname(taste.Zeichen), true));
    Rufe(bus_.get(), frage.get(), Geduld, [antwort = std::move(antwort)](sd_bus_message* m) {
        bool vergeben = false;
        const bool da = !IstFehler(m) && Lies(m, vergeben);
        // false means that the key was left to the program; nothing means an error or no reply
        // within Geduld, 0.3 seconds.
        antwort(da ? std::optional(vergeben) : std::nullopt);
    });
}

} // namespace Tervan::Barriere
