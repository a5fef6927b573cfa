#include "plattform/barriere/Barrieredienst.h"

#include <sys/epoll.h>

namespace Tervan::Barriere {

using Win32::HWND;

namespace {

constexpr const char *Dienst = "org.a11y.Bus", *Pfad = "/org/a11y/bus",
                     *Eigenschaften = "org.freedesktop.DBus.Properties";
Barrieredienst* hier = nullptr;

} // namespace

// On the thread of the windows ----------------------------------------------------------------

Barrieredienst* Barrieredienst::Hier() { return hier; }

Barrieredienst::Barrieredienst() {
    hier = this;
    Win32::SetzeBegleiter(this);
    faden_ = std::thread([this] { Laufe(); });
}

Barrieredienst::~Barrieredienst() {
    Win32::SetzeBegleiter(nullptr);
    hier = nullptr;
    beendet_ = true;
    wecker_.Setze();
    faden_.join();
}

void Barrieredienst::Stelle(Auftrag auftrag) {
    if (!verbunden_)
        return;
    {
        std::lock_guard sperre(schloss_);
        auftraege_.push_back(std::move(auftrag));
    }
    wecker_.Setze();
}

void Barrieredienst::Nimm(Aenderung aenderung) {
    {
        std::lock_guard sperre(schloss_);
        // What follows each other about one element is read at once: a text before its caret.
        auto* letzte = auftraege_.empty() ? nullptr : std::get_if<Aenderung>(&auftraege_.back());
        if (letzte && letzte->Element == aenderung.Element && letzte->Text.empty()) {
            letzte->Teile |= aenderung.Teile;
            letzte->Text = std::move(aenderung.Text);
            return;
        }
    }
    Stelle(std::move(aenderung));
}

void Barrieredienst::NimmFenster(HWND hwnd, Uia::Element wurzel) {
    Stelle([hwnd, wurzel](Busanschluss& bus) {
        wurzel ? bus.Baum().NimmFenster(hwnd, wurzel) : bus.Baum().VergissFenster(hwnd);
    });
}

void Barrieredienst::BeiFenster(HWND hwnd, Vorgang was) {
    {
        std::lock_guard sperre(schloss_);
        if (was == Gezeigt)
            gezeigte_.push_back(hwnd);
        if (was == Verborgen)
            std::erase(gezeigte_, hwnd);
        if (was == Fokussiert)
            fokus_ = hwnd;
        if (was == Verlassen && fokus_ == hwnd)
            fokus_ = nullptr;
    }
    if (was == Gezeigt && wach_)
        PostMessageW(hwnd, Win32::WM_GETOBJECT, 0, Uia::UiaRootObjectId);
    if (was == Verborgen)
        NimmFenster(hwnd, nullptr);
    if (was == Fokussiert || was == Verlassen)
        Stelle([aktives = fokus_](Busanschluss& bus) { bus.Baum().SetzeAktives(aktives); });
}

bool Barrieredienst::PruefeTaste(const Taste& taste) {
    if (!wach_ || (haengt_ && offeneTasten_ > 0))
        return false;
    // Whatever becomes of the question: when nobody has it any more, the key is free.
    struct Offene {
        Barrieredienst& Dienst;
        const uint32_t Nummer;
        std::optional<bool> Vergeben;
        ~Offene() { Dienst.Beantworte(Nummer, Vergeben); }
    };
    offeneTasten_++;
    Stelle([taste, offene = std::make_shared<Offene>(*this, taste.Nummer)](Busanschluss& bus) {
        bus.FrageTaste(taste, [offene](auto vergeben) { offene->Vergeben = vergeben; });
    });
    return !haengt_;
}

// On the thread of the bus --------------------------------------------------------------------

void Barrieredienst::Laufe() {
    sd_bus* sitzung = nullptr;
    if (sd_event_new(&schleife_) < 0)
        return;
    if (sd_bus_open_user(&sitzung) >= 0) {
        sitzung_.reset(sitzung);
        sd_bus_attach_event(sitzung, schleife_, SD_EVENT_PRIORITY_NORMAL);
        BeobachteSitzung();
        sd_event_add_io(
            schleife_, nullptr, wecker_.Deskriptor(), EPOLLIN,
            [](sd_event_source*, int, uint32_t, void* ich) {
                static_cast<Barrieredienst*>(ich)->Arbeite();
                return 0;
            },
            this);
        sd_event_loop(schleife_);
    }
    Trenne();
    sitzung_.reset();
    sd_event_unref(schleife_);
}

/// The desktop tells when somebody wants in.
void Barrieredienst::BeobachteSitzung() {
    sd_bus_match_signal_async(
        sitzung_.get(), nullptr, Dienst, Pfad, Eigenschaften, "PropertiesChanged",
        [](sd_bus_message*, void* ich, sd_bus_error*) {
            static_cast<Barrieredienst*>(ich)->FrageSitzung();
            return 0;
        },
        nullptr, this);
    FrageSitzung();
}

void Barrieredienst::FrageSitzung() {
    sd_bus_message* frage = nullptr;
    if (sd_bus_message_new_method_call(sitzung_.get(), &frage, Dienst, Pfad, Eigenschaften, "Get") < 0)
        return;
    const Win32::Busnachricht besitz(frage);
    sd_bus_message_append(frage, "ss", "org.a11y.Status", "IsEnabled");
    sd_bus_message_set_auto_start(frage, false); // only readers start the service
    sd_bus_call_async(
        sitzung_.get(), nullptr, frage,
        [](sd_bus_message* m, void* ich, sd_bus_error*) {
            int an = 0;
            if (!sd_bus_message_is_method_error(m, nullptr) && sd_bus_message_read(m, "v", "b", &an) > 0)
                static_cast<Barrieredienst*>(ich)->Schalte(an);
            return 0;
        },
        this, 0);
}

void Barrieredienst::Schalte(bool an) {
    if (!an || (anschluss_ && !anschluss_->Steht())) // there may be a new bus in place of that one
        Trenne();
    if (an && !anschluss_)
        sd_bus_call_method_async(
            sitzung_.get(), nullptr, Dienst, Pfad, Dienst, "GetAddress",
            [](sd_bus_message* m, void* ich, sd_bus_error*) {
                const char* adresse = nullptr;
                if (!sd_bus_message_is_method_error(m, nullptr) && sd_bus_message_read(m, "s", &adresse) > 0)
                    static_cast<Barrieredienst*>(ich)->Verbinde(adresse);
                return 0;
            },
            this, "");
}

void Barrieredienst::Verbinde(const char* adresse) {
    if (anschluss_)
        return;
    anschluss_ = Busanschluss::Verbinde(adresse, schleife_, [this] {
        verbunden_ = true;
        anschluss_->Baum().SetzeAktives((std::lock_guard(schloss_), fokus_));
        Wecke();
    });
    if (anschluss_)
        anschluss_->Gefragt = [this] {
            gefragt_ = true;
            if (verbunden_ && !wach_)
                Wecke();
        };
}

/// Somebody is there: the windows keep track of their elements from now on.
void Barrieredienst::Wecke() {
    if (!wach_.exchange(true))
        StelleUhr();
    SageFenstern(Uia::UiaRootObjectId);
}

void Barrieredienst::SageFenstern(int32_t objekt) {
    std::lock_guard sperre(schloss_);
    for (HWND hwnd : gezeigte_)
        PostMessageW(hwnd, Win32::WM_GETOBJECT, 0, objekt);
}

void Barrieredienst::StelleUhr() {
    constexpr uint64_t Pause = 30'000'000, Spielraum = 5'000'000; // microseconds
    sd_event_add_time_relative(
        schleife_, nullptr, CLOCK_MONOTONIC, Pause, Spielraum,
        [](sd_event_source*, uint64_t, void* ich) {
            static_cast<Barrieredienst*>(ich)->SchaueNach();
            return 0;
        },
        this);
}

/// The desktop doesn't say that the last reader has gone.
void Barrieredienst::SchaueNach() {
    if (anschluss_)
        anschluss_->FrageZuhoerer([this](bool da) {
            if (std::exchange(gefragt_, false) || da)
                return StelleUhr();
            wach_ = false;
            SageFenstern(Uia::UiaNobodyId);
        });
}

void Barrieredienst::Trenne() {
    verbunden_ = wach_ = false;
    anschluss_.reset();
    std::lock_guard sperre(schloss_);
    auftraege_.clear();
}

void Barrieredienst::Arbeite() {
    wecker_.Warte(0);
    if (beendet_) {
        sd_event_exit(schleife_, 0);
        return;
    }
    if (anschluss_ && !anschluss_->Steht())
        return Trenne();
    std::vector<Auftrag> auftraege;
    {
        std::lock_guard sperre(schloss_);
        std::swap(auftraege, auftraege_);
    }
    if (!anschluss_)
        return;
    for (const Auftrag& auftrag : auftraege)
        if (auto* aenderung = std::get_if<Aenderung>(&auftrag))
            anschluss_->Baum().Nimm(*aenderung);
        else
            std::get<1>(auftrag)(*anschluss_);
}

/// After a key without an answer, keys wait for nobody until there is one in time again.
void Barrieredienst::Beantworte(uint32_t nummer, std::optional<bool> vergeben) {
    haengt_ = !vergeben;
    offeneTasten_--;
    Win32::EntscheideTaste(nummer, vergeben.value_or(false));
}

} // namespace Tervan::Barriere
