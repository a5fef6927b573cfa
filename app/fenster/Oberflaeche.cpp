/*
 * Brings what other threads want from the studio to the thread of its window, and takes answers
 * back as tasks. A step runs at once when the caller is already there; otherwise it is posted, and
 * runs only if the window still exists by then. States go through a map that keeps the newest step
 * for each name, questions through a task source that the waiting caller holds the other end of.
 * Whatever a step needs is copied into it, because it can outlive the call that made it.
 */
#include "app/fenster/Oberflaeche.h"

#include "app/fenster/Dialoge.h"
#include "app/fenster/Erweiterungsansichten.h"
#include "app/fenster/Werkzeugfenster.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Prozess.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

// So many posts from other threads may wait at one time; the next such caller blocks until one of
// them has run or been dropped.
constexpr int Platzzahl = 100;

Oberflaeche::Oberflaeche(IStudio& studio, Ref<UI::Dispatcher> dispatcher)
    : fenster_(studio.Fenster()), studio_(studio), dispatcher_(std::move(dispatcher)),
      plaetze_(std::make_shared<std::counting_semaphore<>>(Platzzahl)) {}

void Oberflaeche::Auf(std::function<void(IStudio&)> schritt) const {
    // On the window's own thread the step has run when this returns. The window is held meanwhile,
    // because the studio lives only as long as it does.
    if (!IstHier())
        Spaeter(std::move(schritt));
    else if (const auto halt = fenster_.Hole())
        schritt(studio_);
}

void Oberflaeche::Spaeter(std::function<void(IStudio&)> schritt) const {
    std::shared_ptr<void> platz; // goes with the work, whether that runs or not
    // The window's thread never takes a place: it would wait for a queue that only it can empty.
    if (!IstHier()) {
        plaetze_->acquire();
        // Nothing is deleted here: the deleter gives the place back once the last copy of the work
        // is gone. It holds the semaphore itself, so that this object may go first.
        platz = {plaetze_.get(), [plaetze = plaetze_](void*) { plaetze->release(); }};
    }
    try {
        // The reference to the studio is touched only after the weak window could be held. If Post
        // throws, the place is free again as soon as this method ends.
        dispatcher_->Post(UI::DispatcherPrioritaet::Normal,
                          [fenster = fenster_, &studio = studio_, schritt = std::move(schritt), platz] {
                              if (const auto halt = fenster.Hole())
                                  schritt(studio);
                          });
    } catch (const InvalidOperationException&) {
        // The studio is closing; nobody would see it.
    }
}

void Oberflaeche::Neuestes(const std::u16string& name, std::function<void(IStudio&)> schritt) {
    {
        std::lock_guard halt(schloss_);
        // Afterwards the map has the new step, and `schritt` the one that was waiting, or nothing.
        // With three calls for one name before the window gets to it, the first posts, the other
        // two only replace, and the third one's step runs once.
        std::swap(neueste_[name], schritt);
    }
    if (schritt)
        return; // its place in the queue does for this one, too
    Auf([this, name](IStudio& studio) {
        std::function<void(IStudio&)> neuester;
        {
            std::lock_guard halt(schloss_);
            // The entry goes before its step runs, so a state that arrives during the run finds
            // none and is posted anew.
            neuester = std::move(neueste_.extract(name).mapped());
        }
        // Called without the lock, since the step may itself come back to Neuestes and the mutex
        // can't be taken twice.
        neuester(studio);
    });
}

namespace {

// A coroutine with its parameters by value: `frage` stays in its frame, and with it what the
// question has captured, until the answer is there. A failure goes to the waiting caller like a
// result.
template <typename T>
Aufgabe<> Beantworte(std::function<Aufgabe<T>(IStudio&)> frage, IStudio& studio, Aufgabenquelle<T> quelle) {
    const auto halt = studio.Fenster();
    try {
        quelle.Setze(co_await frage(studio));
    } catch (...) {
        quelle.SetzeFehler(std::current_exception());
    }
}

} // namespace

template <typename T>
Aufgabe<T> Oberflaeche::AufAsync(std::function<Aufgabe<T>(IStudio&)> frage) const {
    Aufgabenquelle<T> quelle;
    // The task is taken first, because the source then moves into the step. A step that is dropped
    // takes the source with it, without an answer.
    auto antwort = quelle.HoleAufgabe();
    Auf([frage = std::move(frage), quelle = std::move(quelle)](IStudio& studio) {
        // The step only starts the question. The window's thread doesn't wait for the user here.
        Nebenbei(Beantworte<T>(frage, studio, quelle));
    });
    return antwort;
}

void Oberflaeche::Schreibe(std::u16string_view kanal, std::u16string_view text) {
    Auf([kanal = std::u16string(kanal), text = std::u16string(text)](IStudio& studio) {
        studio.Werkzeug<Ausgabe>().Schreibe(kanal, text);
    });
}

Aufgabe<Wahltext> Oberflaeche::ZeigeMeldungAsync(MeldungsArt art, std::u16string text,
                                                 std::vector<std::u16string> knoepfe) {
    return AufAsync<Wahltext>([=](IStudio& studio) {
        // Who has run an extension's command waits for its question. What only tells something, such as that
        // extensions have crashed, comes by itself.
        const auto befehl = knoepfe.empty() ? std::nullopt : std::optional(Anliegen(studio));
        return Dialoge::MeldungAsync(studio.Fenster(), art, text, knoepfe, Dialoge::Anlass::VonSelbst,
                                     befehl);
    });
}

void Oberflaeche::BaumGeaendert(std::u16string_view ansicht, std::optional<std::u16string> knoten) {
    // The name tells a whole tree from one of its nodes: view "a" gives "baum a", and its node "b"
    // gives "baum a", a line break and "b". Neither replaces the other while both wait.
    const std::u16string name = Verbinde(u"baum ", ansicht, knoten ? u"\n" + *knoten : u"");
    Neuestes(name, [id = std::u16string(ansicht), knoten](IStudio& studio) {
        if (const auto baum = studio.Ansichten().Baum(id))
            Nebenbei(baum->LadeNeuAsync(knoten));
    });
}

void Oberflaeche::SetzeStatus(std::u16string_view id, std::u16string_view text) {
    Neuestes(Verbinde(u"status ", id), [id = std::u16string(id), text = std::u16string(text)](
                                           IStudio& studio) { studio.SetzeStatus(id, text); });
}

Aufgabe<Wahltext> Oberflaeche::WaehleOrdnerAsync(std::u16string titel) {
    return AufAsync<Wahltext>([=](IStudio& studio) { return Dialoge::OrdnerAsync(studio.Fenster(), titel); });
}

Aufgabe<Wahltext> Oberflaeche::FrageAsync(std::u16string titel, std::u16string vorgabe) {
    return AufAsync<Wahltext>(
        [=](IStudio& studio) { return Dialoge::EingabeAsync(studio.Fenster(), titel, vorgabe); });
}

Aufgabe<Wahltext> Oberflaeche::OeffneAnsichtAsync(OeffnenParameter parameter) {
    // Nothing is awaited here; as a coroutine it puts the id into the kind of task that AufAsync
    // expects.
    return AufAsync<Wahltext>([parameter](IStudio& studio) -> Aufgabe<Wahltext> {
        co_return studio.Ansichten().OeffneDokument(parameter);
    });
}

Aufgabe<std::optional<int32_t>>
Oberflaeche::StarteImTerminalAsync(std::u16string titel, std::vector<std::u16string> befehlszeile,
                                   std::u16string ordner,
                                   std::map<std::u16string, std::optional<std::u16string>> umgebung) {
    Prozessstart start{.Ordner = std::move(ordner)};
    // The first part is the program: {"git", "log"} starts "git" with the one argument "log". An
    // empty command line leaves both unset.
    if (!befehlszeile.empty()) {
        start.Programm = befehlszeile[0];
        start.Argumente.assign(befehlszeile.begin() + 1, befehlszeile.end());
    }
    for (const auto& [name, wert] : umgebung)
        if (wert)
            start.Umgebung.emplace_back(name, *wert);
    return AufAsync<std::optional<int32_t>>([titel, start](IStudio& studio) {
        return studio.Werkzeug<Terminals>().StarteAsync(titel, start, true);
    });
}

} // namespace Tervan::Studio::App
