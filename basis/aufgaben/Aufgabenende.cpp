#include "basis/aufgaben/Aufgabe.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Ausnahme.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace Tervan {

// Continuations run, or are dropped, one after the other and not inside each other: a long chain of tasks
// that wait for one another may not exhaust the stack.
struct Kette {
    const bool verwirft;
    Fortsetzung* erste = nullptr;
    Fortsetzung** platz = &erste;

    void Haenge(Fortsetzung& f) {
        f.naechste_ = nullptr;
        *platz = &f;
        platz = &f.naechste_;
    }
    Fortsetzung* Nimm() {
        Fortsetzung* f = erste;
        if (f && !(erste = f->naechste_))
            platz = &erste;
        return f;
    }

    /// Deals with `f` and all that follows from it on this thread.
    static void Beginne(Fortsetzung& f, bool verwirf);
    /// The same, after what is being dealt with just now.
    static void SetzeFort(Fortsetzung& f, bool verwirf);
};

namespace {

constinit thread_local Kette* offeneKette = nullptr;

/// A continuation on its way to its thread. Dropped there, it ends the function that waits.
class Gang {
public:
    explicit Gang(Fortsetzung& f) : f_(&f) {}
    Gang(Gang&& g) noexcept : f_(std::exchange(g.f_, nullptr)) {}
    ~Gang() {
        if (f_)
            Kette::SetzeFort(*f_, true);
    }
    // Always a chain of its own: the one that is open may be held up by a modal loop, which runs this.
    void operator()() { Kette::Beginne(*std::exchange(f_, nullptr), false); }

private:
    Fortsetzung* f_;
};

class Nachruf final : public Fortsetzung {
public:
    explicit Nachruf(Einmalruf ruf) : ruf_(std::move(ruf)) {}
    void Laufe() override {
        Einmalruf ruf = std::move(ruf_);
        delete this;
        ruf();
    }
    void Verwirf() noexcept override { delete this; }

private:
    Einmalruf ruf_;
};

} // namespace

void Kette::Beginne(Fortsetzung& f, bool verwirf) {
    Kette kette{verwirf};
    kette.Haenge(f);
    Kette* aussen = std::exchange(offeneKette, &kette);
    Sammler fehler;
    while (Fortsetzung* naechste = kette.Nimm())
        if (verwirf)
            naechste->Verwirf();
        else
            fehler.Versuche([&] { naechste->Laufe(); });
    offeneKette = aussen;
    fehler.Wirf();
}

void Kette::SetzeFort(Fortsetzung& f, bool verwirf) {
    if (offeneKette && offeneKette->verwirft == verwirf)
        offeneKette->Haenge(f);
    else
        Beginne(f, verwirf);
}

Fortsetzung* Aufgabenende::Fertig() noexcept {
    static constinit std::byte marke{};
    return reinterpret_cast<Fortsetzung*>(&marke);
}

bool Aufgabenende::Haenge(Fortsetzung& f) noexcept {
    Fortsetzung* letzte = fortsetzungen_.load(std::memory_order_acquire);
    do {
        if (letzte == Fertig())
            return false;
        f.naechste_ = letzte;
    } while (!fortsetzungen_.compare_exchange_weak(letzte, &f, std::memory_order_release,
                                                   std::memory_order_acquire));
    return true;
}

bool Aufgabenende::Reihe(Fortsetzung& f) noexcept {
    f.kontext_ = SynchronizationContext::Aktuell();
    return Haenge(f);
}

void Aufgabenende::BeiEnde(Einmalruf ruf) {
    auto* nachruf = new Nachruf(std::move(ruf));
    if (!Reihe(*nachruf))
        nachruf->Laufe();
}

void Aufgabenende::BeiEndeSofort(Einmalruf ruf) {
    auto* nachruf = new Nachruf(std::move(ruf));
    nachruf->sofort_ = true;
    if (!Haenge(*nachruf))
        nachruf->Laufe();
}

bool Aufgabenende::Warte(int64_t hoechstens) {
    if (IstFertig())
        return true;
    // No Warteereignis, which takes a descriptor: whoever cleans up waits here, too.
    struct Signal {
        std::mutex sperre;
        std::condition_variable wecker;
    };
    const auto signal = std::make_shared<Signal>();
    BeiEndeSofort([signal] {
        std::lock_guard halt(signal->sperre);
        signal->wecker.notify_all();
    });
    std::unique_lock halt(signal->sperre);
    const auto fertig = [this] { return IstFertig(); };
    if (hoechstens < 0)
        signal->wecker.wait(halt, fertig);
    else
        signal->wecker.wait_for(halt, std::chrono::milliseconds(hoechstens), fertig);
    return IstFertig();
}

bool Aufgabenende::Beanspruche() noexcept {
    if (!beansprucht_.exchange(true, std::memory_order_acq_rel))
        return true;
    while (!IstFertig())
        std::this_thread::yield();
    return false;
}

void Aufgabenende::SetzeFehler(std::exception_ptr fehler) noexcept {
    try {
        std::rethrow_exception(fehler);
    } catch (const OperationCanceledException&) {
        stand_ = Aufgabenstand::Abgebrochen;
    } catch (...) {
        stand_ = Aufgabenstand::Fehlgeschlagen;
    }
    fehler_ = std::move(fehler);
}

void Aufgabenende::SetzeAbbruch() noexcept {
    stand_ = Aufgabenstand::Abgebrochen;
    fehler_ = std::make_exception_ptr(OperationCanceledException());
}

void Aufgabenende::Beende(Ref<Aufgabenende> ende, Weiter weiter) noexcept {
    Fortsetzung* letzte = ende->fortsetzungen_.exchange(Fertig(), std::memory_order_acq_rel);
    ende = nullptr; // who goes on as the only one left may take the result instead of copying it

    Fortsetzung* erste = nullptr;
    while (letzte) {
        Fortsetzung* f = std::exchange(letzte, letzte->naechste_);
        f->naechste_ = std::exchange(erste, f);
    }
    while (erste) {
        Fortsetzung* f = std::exchange(erste, erste->naechste_);
        auto kontext = std::move(f->kontext_);
        if (f->sofort_)
            f->Laufe();
        else if (weiter == Weiter::Hier && kontext == SynchronizationContext::Aktuell())
            Kette::SetzeFort(*f, false);
        else if (kontext)
            kontext->Post(Gang(*f));
        else
            ImHintergrund(Gang(*f));
    }
}

void Aufgabenende::Verlasse(Ref<Aufgabenende> ende) noexcept {
    ende->SetzeAbbruch();
    Beende(std::move(ende), Weiter::Woanders);
}

Aufgabe<> Verzoegerung(int64_t dauer) {
    Aufgabenquelle<> quelle;
    Zeitgeber::Einmal(dauer, [quelle] { quelle.Setze(); });
    return quelle.HoleAufgabe();
}

} // namespace Tervan
