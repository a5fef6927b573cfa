#include "plattform/win32/Eingabemethode.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Uhr.h"
#include "plattform/win32/Bus.h"
#include "plattform/win32/XimMethode.h"

#include <cstdlib>
#include <fstream>

namespace Tervan::Win32 {
namespace {

struct Dienst {
    const char *Name, *Pfad, *Schnittstelle, *Kontext;
};

/// What both have in common: a context that takes keys and sends signals.
class Busmethode : public Eingabemethode {
public:
    Busmethode(Bus bus, const Dienst& dienst, std::string pfad)
        : bus_(std::move(bus)), dienst_(dienst), pfad_(std::move(pfad)) {
        sd_bus_match_signal(bus_.get(), nullptr, nullptr, pfad_.c_str(), dienst_.Kontext, nullptr, &Signal,
                            this);
    }

    bool Laeuft() const override { return sd_bus_is_open(bus_.get()) > 0; }
    void Schalte(bool an) override {
        if (an == an_)
            return;
        if (!an)
            Rufe("Reset");
        Rufe(an ? "FocusIn" : "FocusOut");
        NimmMeldungen(); // whatever it says of the last field is over
        an_ = an;
    }
    std::vector<Meldung> NimmMeldungen() override {
        const bool hing = haengt_;
        while (sd_bus_process(bus_.get(), nullptr) > 0) {
        }
        if (hing && !haengt_) {
            Rufe("Reset");
            Rufe(an_ ? "FocusIn" : "FocusOut");
        }
        auto meldungen = std::exchange(meldungen_, {});
        return an_ ? std::move(meldungen) : std::vector<Meldung>();
    }
    int Deskriptor() const override { return sd_bus_get_fd(bus_.get()); }

protected:
    template <typename... Args>
    Busnachricht Rufe(const char* methode, const char* arten = "", Args... args) {
        if (haengt_)
            return nullptr;
        const int64_t ende = JetztMs() + int64_t(Busgeduld / 1000);
        Busnachricht antwort =
            Win32::Rufe(bus_.get(), dienst_.Name, pfad_.c_str(), dienst_.Kontext, methode, arten, args...);
        if (!antwort && JetztMs() >= ende)
            Uebergehe();
        return antwort;
    }
    template <typename... Args>
    bool Frage(const char* methode, const char* arten, Args... args) {
        const Busnachricht antwort = Rufe(methode, arten, args...);
        int ja = 0;
        return antwort && sd_bus_message_read(antwort.get(), "b", &ja) > 0 && ja;
    }

    virtual void BeiSignal(std::string_view name, sd_bus_message* signal) = 0;
    std::vector<Meldung> meldungen_;

private:
    static int Signal(sd_bus_message* signal, void* ich, sd_bus_error*) {
        if (!static_cast<Busmethode*>(ich)->haengt_) // else it is about keys that went on without it
            static_cast<Busmethode*>(ich)->BeiSignal(sd_bus_message_get_member(signal), signal);
        return 0;
    }
    /// It hangs. Until it answers again, the keys don't wait for it.
    void Uebergehe() {
        haengt_ = true;
        meldungen_ = {{Meldung::Entwurf, u""}};
        sd_bus_message* frage = nullptr;
        if (sd_bus_message_new_method_call(bus_.get(), &frage, dienst_.Name, dienst_.Pfad,
                                           "org.freedesktop.DBus.Peer", "Ping") < 0)
            return;
        const Busnachricht besitz(frage);
        sd_bus_call_async(
            bus_.get(), nullptr, frage,
            [](sd_bus_message*, void* ich, sd_bus_error*) {
                static_cast<Busmethode*>(ich)->haengt_ = false;
                return 0;
            },
            this, UINT64_MAX);
    }

    const Bus bus_;
    const Dienst& dienst_;
    const std::string pfad_;
    bool an_ = false, haengt_ = false;
};

/// In microseconds, for a bus that is there but hangs.
constexpr uint64_t Langmut = 3'600'000'000;

// IBus ----------------------------------------------------------------------------------------

constexpr Dienst IBusDienst{"org.freedesktop.IBus", "/org/freedesktop/IBus", "org.freedesktop.IBus",
                            "org.freedesktop.IBus.InputContext"};

class IBus final : public Busmethode {
public:
    using Busmethode::Busmethode;

    /// It has a bus of its own, whose address it leaves in a file named after the display.
    static std::string Adresse() {
        if (const char* gesetzte = std::getenv("IBUS_ADDRESS"))
            return gesetzte;
        auto umgebung = [](const char* name) {
            const char* wert = std::getenv(name);
            return std::string(wert ? wert : "");
        };
        std::string ordner = umgebung("XDG_CONFIG_HOME");
        if (ordner.empty())
            ordner = umgebung("HOME") + "/.config";
        std::string anzeige = umgebung("DISPLAY");
        anzeige = anzeige.substr(0, anzeige.find('.', anzeige.find(':')));
        const size_t doppelpunkt = anzeige.find(':');
        const std::string rechner = doppelpunkt == 0 ? "unix" : anzeige.substr(0, doppelpunkt);
        std::string maschine;
        std::getline(std::ifstream("/etc/machine-id"), maschine);
        if (maschine.empty())
            std::getline(std::ifstream("/var/lib/dbus/machine-id"), maschine);

        std::ifstream datei(ordner + "/ibus/bus/" + maschine + "-" + rechner + "-" +
                            anzeige.substr(std::min(doppelpunkt + 1, anzeige.size())));
        constexpr std::string_view schluessel = "IBUS_ADDRESS=";
        for (std::string zeile; std::getline(datei, zeile);)
            if (zeile.starts_with(schluessel))
                return zeile.substr(schluessel.size());
        return {};
    }

    static std::unique_ptr<Eingabemethode> Verbinde() {
        const std::string adresse = Adresse();
        sd_bus* neuer = nullptr;
        if (adresse.empty() || sd_bus_new(&neuer) < 0)
            return nullptr;
        Bus bus(neuer);
        sd_bus_set_address(neuer, adresse.c_str());
        sd_bus_set_bus_client(neuer, true);
        if (sd_bus_start(neuer) < 0 || !WirdBereit(neuer, Langmut))
            return nullptr;
        const Busnachricht antwort =
            Win32::Rufe(neuer, IBusDienst.Name, IBusDienst.Pfad, IBusDienst.Schnittstelle,
                        "CreateInputContext", "s", "tervan");
        const char* pfad = nullptr;
        if (!antwort || sd_bus_message_read(antwort.get(), "o", &pfad) <= 0)
            return nullptr;
        auto methode = std::make_unique<IBus>(std::move(bus), IBusDienst, pfad);
        constexpr uint32_t zeigtEntwurf = 1, hatFokus = 8;
        methode->Rufe("SetCapabilities", "u", zeigtEntwurf | hatFokus);
        return methode;
    }

    void SetzeCaret(const RECT& ort) override {
        Rufe("SetCursorLocation", "iiii", ort.left, ort.top, ort.right - ort.left, ort.bottom - ort.top);
    }
    bool Nimm(const Taste& taste) override {
        return Frage("ProcessKeyEvent", "uuu", taste.Zeichen, taste.Code - ErsterCode,
                     taste.Zustand | (taste.Gedrueckt ? 0 : Losgelassen));
    }

private:
    static constexpr uint32_t ErsterCode = 8, Losgelassen = 1u << 30;

    void BeiSignal(std::string_view name, sd_bus_message* signal) override {
        if (name == "CommitText") {
            meldungen_.push_back({Meldung::Text, LiesText(signal)});
        } else if (name.starts_with("UpdatePreeditText")) {
            entwurf_ = LiesText(signal);
            uint32_t cursor = 0;
            int sichtbar = 0;
            sd_bus_message_read(signal, "ub", &cursor, &sichtbar);
            size_t ort = 0; // it counts characters
            for (; cursor > 0 && ort < entwurf_.size(); cursor--)
                NimmSkalar(entwurf_, ort);
            cursor_ = int32_t(ort);
            MeldeEntwurf(sichtbar);
        } else if (name == "ShowPreeditText" || name == "HidePreeditText") {
            MeldeEntwurf(name == "ShowPreeditText");
        } else if (name == "ForwardKeyEvent") {
            Taste t{};
            sd_bus_message_read(signal, "uuu", &t.Zeichen, &t.Code, &t.Zustand);
            t.Code += ErsterCode;
            t.Gedrueckt = !(t.Zustand & Losgelassen);
            t.Zustand &= ~Losgelassen;
            meldungen_.push_back({Meldung::Taste, {}, 0, t});
        }
    }
    void MeldeEntwurf(bool sichtbar) {
        meldungen_.push_back({Meldung::Entwurf, sichtbar ? entwurf_ : u"", sichtbar ? cursor_ : 0});
    }
    /// A text comes as an object with a name, attachments, the text itself and its attributes.
    static std::u16string LiesText(sd_bus_message* signal) {
        const char *klasse = nullptr, *text = "";
        sd_bus_message_enter_container(signal, 'v', "(sa{sv}sv)");
        sd_bus_message_enter_container(signal, 'r', "sa{sv}sv");
        sd_bus_message_read(signal, "s", &klasse);
        sd_bus_message_skip(signal, "a{sv}");
        sd_bus_message_read(signal, "s", &text);
        const std::u16string gelesen = VonUtf8(text);
        sd_bus_message_skip(signal, "v");
        sd_bus_message_exit_container(signal);
        sd_bus_message_exit_container(signal);
        return gelesen;
    }

    std::u16string entwurf_;
    int32_t cursor_ = 0;
};

// Fcitx ---------------------------------------------------------------------------------------

constexpr Dienst FcitxDienst{"org.fcitx.Fcitx5", "/org/freedesktop/portal/inputmethod",
                             "org.fcitx.Fcitx.InputMethod1", "org.fcitx.Fcitx.InputContext1"};

class Fcitx final : public Busmethode {
public:
    using Busmethode::Busmethode;

    static std::unique_ptr<Eingabemethode> Verbinde(Bus bus) {
        sd_bus* neuer = bus.get();
        const Busnachricht laeuft =
            Win32::Rufe(neuer, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus",
                        "NameHasOwner", "s", FcitxDienst.Name);
        int ja = 0; // asking the service itself would start it
        if (!laeuft || sd_bus_message_read(laeuft.get(), "b", &ja) <= 0 || !ja)
            return nullptr;
        const Busnachricht antwort =
            Win32::Rufe(neuer, FcitxDienst.Name, FcitxDienst.Pfad, FcitxDienst.Schnittstelle,
                        "CreateInputContext", "a(ss)", 1, "program", "tervan");
        const char* pfad = nullptr;
        if (!antwort || sd_bus_message_read(antwort.get(), "o", &pfad) <= 0)
            return nullptr;
        auto methode = std::make_unique<Fcitx>(std::move(bus), FcitxDienst, pfad);
        constexpr uint64_t zeigtEntwurf = 1 << 1, mitForm = 1 << 4;
        methode->Rufe("SetCapability", "t", zeigtEntwurf | mitForm);
        return methode;
    }

    void SetzeCaret(const RECT& ort) override {
        Rufe("SetCursorRect", "iiii", ort.left, ort.top, ort.right - ort.left, ort.bottom - ort.top);
    }
    bool Nimm(const Taste& taste) override {
        return Frage("ProcessKeyEvent", "uuubu", taste.Zeichen, taste.Code, taste.Zustand,
                     int(!taste.Gedrueckt), taste.Zeit);
    }

private:
    void BeiSignal(std::string_view name, sd_bus_message* signal) override {
        if (name == "CommitString") {
            const char* text = "";
            sd_bus_message_read(signal, "s", &text);
            meldungen_.push_back({Meldung::Text, VonUtf8(text)});
        } else if (name == "UpdateFormattedPreedit") {
            std::string text;
            const char* stueck = nullptr;
            int32_t form = 0, cursor = 0; // it counts bytes
            sd_bus_message_enter_container(signal, 'a', "(si)");
            while (sd_bus_message_read(signal, "(si)", &stueck, &form) > 0)
                text += stueck;
            sd_bus_message_exit_container(signal);
            sd_bus_message_read(signal, "i", &cursor);
            const size_t davor = std::min(size_t(std::max(cursor, 0)), text.size());
            meldungen_.push_back(
                {Meldung::Entwurf, VonUtf8(text), int32_t(VonUtf8({text.data(), davor}).size())});
        } else if (name == "ForwardKey") {
            Taste t{};
            int losgelassen = 0;
            sd_bus_message_read(signal, "uub", &t.Zeichen, &t.Zustand, &losgelassen);
            t.Gedrueckt = !losgelassen;
            meldungen_.push_back({Meldung::Taste, {}, 0, t});
        }
    }
};

} // namespace

std::unique_ptr<Eingabemethode> Eingabemethode::Suche() {
    if (auto ibus = IBus::Verbinde())
        return ibus;
    sd_bus* neuer = nullptr;
    sd_bus_open_user(&neuer);
    Bus sitzung(neuer);
    if (sitzung && WirdBereit(neuer, Busgeduld))
        if (auto fcitx = Fcitx::Verbinde(std::move(sitzung)))
            return fcitx;
    if (auto xim = VerbindeXim())
        return xim;
    return sitzung && WirdBereit(neuer, Langmut) ? Fcitx::Verbinde(std::move(sitzung)) : nullptr;
}

} // namespace Tervan::Win32
