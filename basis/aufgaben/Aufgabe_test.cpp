/*
 * Checks tasks and cancellation: where a waiting function goes on, how results and errors pass
 * through chains, and what becomes of those who wait when their context ends. Several tests
 * install a queue as the context of the running thread. Ending a task then only posts the
 * continuation, and the test decides with Leere when it runs, or with Beende that it is dropped.
 * Without a context the continuations go to the pool, so a test has to wait before it looks at the
 * outcome.
 */
#include "basis/aufgaben/Aufgabe.h"

#include "basis/aufgaben/CancellationToken.h"
#include "basis/aufgaben/Faden.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/Warteereignis.h"
#include "basis/fehler/Ausnahme.h"

#include <deque>
#include <mutex>
#include <thread>

#include <gtest/gtest.h>
#include <sys/resource.h>

using namespace Tervan;

namespace {

/// A queue that its thread empties by hand, and that drops what comes after its end.
class Schlange final : public SynchronizationContext {
public:
    void Post(Einmalruf arbeit) override {
        std::unique_lock sperre(sperre_);
        if (beendet_) {
            sperre.unlock();
            return; // drops the work on the caller's thread
        }
        arbeiten_.push_back(std::move(arbeit));
        sperre.unlock();
        da_.Setze();
    }
    void Send(Einmalruf arbeit) override { arbeit(); }

    // Also runs what the work itself posts meanwhile, and returns how many entries ran. Each entry
    // is taken singly and runs without the lock, so it may post or even call Leere again.
    int Leere() {
        int zahl = 0;
        for (; Einmalruf arbeit = Nimm(); zahl++)
            arbeit();
        return zahl;
    }
    template <typename F>
    void LaufeBis(F&& fertig) {
        // Waits only after a pass that found nothing, and asks `fertig` again after each pass.
        // Work posted between the empty pass and the wait has set the event, so the wait returns
        // at once.
        while (!fertig())
            if (Leere() == 0)
                da_.Warte();
    }
    void Beende() {
        std::unique_lock sperre(sperre_);
        beendet_ = true;
        auto reste = std::move(arbeiten_);
        // Has to come before `reste` dies at the closing brace. Dropping a continuation ends the
        // function that waits, which may post the next one to this queue; Post would then lock the
        // same mutex again on this thread. As `beendet_` is already set, that one is dropped as
        // well.
        sperre.unlock();
    }

private:
    Einmalruf Nimm() {
        std::lock_guard sperre(sperre_);
        // The empty call returned here is what ends the loop in Leere.
        if (arbeiten_.empty())
            return {};
        Einmalruf arbeit = std::move(arbeiten_.front());
        arbeiten_.pop_front();
        return arbeit;
    }

    std::mutex sperre_;
    std::deque<Einmalruf> arbeiten_;
    bool beendet_ = false;
    Warteereignis da_{Warteereignis::SelbstLoeschend};
};

/// Makes the running thread one with a context.
struct MitSchlange {
    // The member is initialised before this body runs, although it is declared below. Construct
    // and destroy the object on the same thread, since both change the context of the thread they
    // run on.
    MitSchlange() { SynchronizationContext::SetzeAktuell(schlange); }
    ~MitSchlange() { SynchronizationContext::SetzeAktuell(nullptr); }
    std::shared_ptr<Schlange> schlange = std::make_shared<Schlange>();
};

// An error in `zahl` comes out of the co_await and becomes the error of this task, so nested calls
// show how errors and cancellation travel.
Aufgabe<int> Verdopple(Aufgabe<int> zahl) { co_return 2 * co_await zahl; }

std::exception_ptr FehlerVon(const Aufgabe<int>& aufgabe) {
    try {
        aufgabe.Ergebnis();
        return nullptr;
    } catch (...) {
        return std::current_exception();
    }
}

TEST(Aufgabe, LaeuftSofortUndGehtAufDemWartendenFadenWeiter) {
    MitSchlange hier;
    Aufgabenquelle<int> quelle;
    std::vector<int32_t> faeden;
    auto laufe = [](Aufgabe<int> zahl, std::vector<int32_t>& faeden) -> Aufgabe<int> {
        faeden.push_back(FadenId());
        int ergebnis = co_await Verdopple(zahl);
        faeden.push_back(FadenId());
        co_return ergebnis;
    };
    auto aufgabe = laufe(quelle.HoleAufgabe(), faeden);
    EXPECT_EQ(faeden.size(), 1u);

    // Ends the task from a foreign thread, which merely posts the continuation; hence the task is
    // still open after the join. Leere then runs it here and 21 becomes 42.
    std::thread([&] { EXPECT_TRUE(quelle.Setze(21)); }).join();
    EXPECT_FALSE(aufgabe.IstFertig());
    EXPECT_EQ(hier.schlange->Leere(), 1); // the outer function goes on within the same entry
    EXPECT_EQ(aufgabe.Ergebnis(), 42);
    EXPECT_EQ(faeden, std::vector<int32_t>(2, FadenId()));
}

TEST(Aufgabe, WerBeendetRuftNieDieWartendenUndNurDerErsteZaehlt) {
    MitSchlange hier;
    Aufgabenquelle<int> quelle;
    auto aufgabe = Verdopple(quelle.HoleAufgabe());
    bool gerufen = false;
    quelle.HoleAufgabe().BeiEnde([&] { gerufen = true; });

    EXPECT_TRUE(quelle.Setze(1));
    EXPECT_FALSE(quelle.Setze(2));
    EXPECT_FALSE(quelle.BrichAb());
    // Even though Setze ran on the thread whose context they belong to, both continuations still
    // lie in the queue.
    EXPECT_FALSE(aufgabe.IstFertig() || gerufen);
    hier.schlange->Leere();
    EXPECT_TRUE(gerufen);
    EXPECT_EQ(aufgabe.Ergebnis(), 2);

    // Without a context the pool takes over, not the caller and not a thread that has a context.
    Aufgabenquelle<int> andere;
    // Zero means that the callback has not run. The loop below also keeps this variable alive
    // until the pool has written to it.
    std::atomic<int32_t> faden = 0;
    std::thread([&] { andere.HoleAufgabe().BeiEnde([&] { faden = FadenId(); }); }).join();
    andere.Setze(1);
    while (faden == 0)
        std::this_thread::yield();
    EXPECT_NE(faden, FadenId());
}

TEST(Aufgabe, FehlerBleibenDasselbeObjekt) {
    auto fehler = std::make_exception_ptr(InvalidDataException(u"kaputt"));
    Aufgabenquelle<int> quelle;
    auto aufgabe = Verdopple(Verdopple(quelle.HoleAufgabe()));
    quelle.SetzeFehler(fehler);
    // Has to precede the next two checks: there is no context, so the chain goes on in the pool.
    // Ergebnis waits for its end, whereas Fehler would return null and Stand would say Offen if
    // asked too early.
    EXPECT_EQ(FehlerVon(aufgabe), fehler);
    EXPECT_EQ(aufgabe.Fehler(), fehler);
    EXPECT_EQ(aufgabe.Stand(), Aufgabenstand::Fehlgeschlagen);

    Aufgabenquelle<int> abgebrochen;
    auto zweite = Verdopple(abgebrochen.HoleAufgabe());
    abgebrochen = {}; // nobody is left who could end it otherwise
    EXPECT_THROW(zweite.Ergebnis(), OperationCanceledException);
    EXPECT_EQ(zweite.Stand(), Aufgabenstand::Abgebrochen);
}

TEST(Aufgabe, EinErgebnisWirdKopiertSolangeEsAndereHalten) {
    // A hundred characters exceed the usual small-string buffer, so a result moved out by the
    // first co_await would show up as a difference in the second.
    auto gib = []() -> Aufgabe<std::string> { co_return std::string(100, 'x'); };
    auto nimm = [](auto gib) -> Aufgabe<bool> {
        auto gehalten = gib();
        std::string erste = co_await gehalten;
        std::string zweite = co_await gehalten;
        co_return erste == zweite && (co_await gib()) == erste;
    };
    EXPECT_TRUE(nimm(gib).Ergebnis());

    // A unique_ptr cannot be copied, so this works only if a result that nobody else holds is
    // moved out.
    auto einziges = []() -> Aufgabe<std::unique_ptr<int>> { co_return std::make_unique<int>(7); };
    EXPECT_EQ(*einziges().Ergebnis(), 7);
}

TEST(Aufgabe, EinBeendeterKontextGibtDieWartendenFrei) {
    // Each `warte` keeps a copy in its coroutine frame. The count is 3 while both wait and returns
    // to 1 only when both frames are destroyed.
    auto halter = std::make_shared<int>();
    auto warte = [](Aufgabe<int> zahl, std::shared_ptr<int>) -> Aufgabe<int> { co_return co_await zahl; };
    Aufgabenquelle<int> quelle, spaet;
    std::optional<Aufgabe<int>> eingereiht, spaeter;
    {
        MitSchlange hier;
        eingereiht = Verdopple(warte(quelle.HoleAufgabe(), halter));
        spaeter = Verdopple(warte(spaet.HoleAufgabe(), halter));
        quelle.Setze(1);
        hier.schlange->Beende();
    }
    // The waiting function still holds the ended queue as its context. Post drops the continuation
    // on this thread, so the outcome can be checked right away.
    spaet.Setze(1);
    EXPECT_EQ(halter.use_count(), 1);
    EXPECT_EQ(eingereiht->Stand(), Aufgabenstand::Abgebrochen);
    EXPECT_EQ(spaeter->Stand(), Aufgabenstand::Abgebrochen);
}

TEST(Aufgabe, LangeKettenBrauchenKeinenStapel) {
    // Takes the same chain through both ways out, running and dropping, as either could recurse
    // once per link.
    for (bool beende : {false, true}) {
        MitSchlange hier;
        Aufgabenquelle<int> quelle;
        auto ende = quelle.HoleAufgabe();
        for (int i = 0; i < 20'000; i++)
            ende = [](Aufgabe<int> vorige) -> Aufgabe<int> { co_return 1 + co_await vorige; }(ende);
        // Each of the 20,000 links adds 1 to this 0, which gives the 20,000 expected below.
        quelle.Setze(0);
        if (beende)
            hier.schlange->Beende();
        hier.schlange->Leere();
        EXPECT_EQ(ende.Stand(), beende ? Aufgabenstand::Abgebrochen : Aufgabenstand::Erfuellt);
        if (!beende) {
            EXPECT_EQ(ende.Ergebnis(), 20'000);
        }
    }
}

// A modal dialog runs a loop of its own inside the work of the outer one.
TEST(Aufgabe, GehtInEinerInnerenSchleifeWeiter) {
    MitSchlange hier;
    Aufgabenquelle<int> aussen, innen;
    auto inneres = Verdopple(Verdopple(innen.HoleAufgabe()));
    auto zeigeDialog = [](Aufgabe<int> aussen, Schlange& schlange, Aufgabe<int> inneres) -> Aufgabe<bool> {
        co_await aussen;
        // Runs the entry for `innen` while the entry for `aussen` is still being dealt with. Both
        // Verdopple must finish within this call; if they were put behind the work already open,
        // `inneres` would still be unfinished on the next line.
        schlange.Leere();
        co_return inneres.IstFertig();
    };
    auto dialog = zeigeDialog(aussen.HoleAufgabe(), *hier.schlange, inneres);
    // Ended first so that the dialog is first in the queue and finds the entry for `innen` still
    // waiting.
    aussen.Setze(1);
    innen.Setze(1);
    hier.schlange->Leere();
    EXPECT_TRUE(dialog.Ergebnis());
}

// Threads with a context wait, over and over, for what the pool ends or fails.
TEST(Aufgabe, VieleFaedenWartenAufDenPool) {
    constexpr int Faeden = 8, Runden = 2'000;
    auto runden = [](int32_t heimat) -> Aufgabe<> {
        auto fehler = std::make_exception_ptr(InvalidDataException());
        for (int i = 0; i < Runden; i++) {
            Aufgabenquelle<int> quelle;
            // Every fourth round fails, beginning with 0: 500 of the 2,000 rounds on each thread.
            // The copy of `quelle` keeps the source alive until the pool gets to it.
            ImHintergrund([=] { i % 4 == 0 ? quelle.SetzeFehler(fehler) : quelle.Setze(i); });
            auto doppelt = Verdopple(quelle.HoleAufgabe());
            // Either task may be seen first, so index 0 and index 1 are both right.
            EXPECT_LE(co_await Erste(doppelt, quelle.HoleAufgabe()), 1u);
            try {
                EXPECT_EQ(co_await doppelt, 2 * i);
            } catch (const InvalidDataException&) {
                EXPECT_EQ(std::current_exception(), fehler);
                EXPECT_EQ(i % 4, 0);
            }
            EXPECT_EQ(FadenId(), heimat);
        }
    };
    std::vector<std::thread> faeden;
    for (int i = 0; i < Faeden; i++)
        faeden.emplace_back([&] {
            MitSchlange hier;
            auto aufgabe = runden(FadenId());
            hier.schlange->LaufeBis([&] { return aufgabe.IstFertig(); });
            EXPECT_EQ(aufgabe.Fehler(), nullptr);
        });
    for (auto& faden : faeden)
        faden.join();
}

/// Whoever cleans up waits, and may do so because too much is open.
TEST(Aufgabe, WartetOhneFreienDeskriptor) {
    Aufgabenquelle<> nie;
    rlimit vorher, keiner;
    getrlimit(RLIMIT_NOFILE, &vorher);
    // Lowers only the soft limit, so that no new descriptor can be opened; the unchanged hard
    // limit allows the old value to be restored.
    keiner = {0, vorher.rlim_max};
    setrlimit(RLIMIT_NOFILE, &keiner);
    EXPECT_NO_THROW(EXPECT_FALSE(nie.HoleAufgabe().Warte(1)));
    setrlimit(RLIMIT_NOFILE, &vorher);
}

TEST(Aufgabe, VerzoegerungUndErste) {
    Aufgabenquelle<> nie;
    int64_t anfang = JetztMs();
    // Index 0 never ends and index 2 takes a minute, so the delay of 20 ms at index 1 wins.
    EXPECT_EQ(Erste(nie.HoleAufgabe(), Verzoegerung(20), Verzoegerung(60'000)).Ergebnis(), 1u);
    EXPECT_GE(JetztMs() - anfang, 20);
    EXPECT_FALSE(nie.HoleAufgabe().Warte(5));
}

TEST(CancellationToken, RuftWerNochAngemeldetIst) {
    CancellationTokenSource quelle;
    std::string gerufen;
    // Declared before the first callback, which captures it by reference and disposes of it during
    // the cancellation.
    CancellationToken::Anmeldung dritte;
    auto erste = quelle.Token().BeiAbbruch([&] {
        gerufen += "1";
        dritte.Dispose();
        throw InvalidOperationException(u"erste");
    });
    auto zweite = quelle.Token().BeiAbbruch([&] { gerufen += "2"; });
    dritte = quelle.Token().BeiAbbruch([&] { gerufen += "3"; });
    auto vierte = quelle.Token().BeiAbbruch([&] { gerufen += "4"; });
    zweite.Dispose();

    EXPECT_NO_THROW(quelle.Token().Pruefe());
    EXPECT_THROW(quelle.BrichAb(), InvalidOperationException);
    EXPECT_NO_THROW(quelle.BrichAb());
    auto fuenfte = quelle.Token().BeiAbbruch([&] { gerufen += "5"; });
    // The first callback adds 1, removes the third and throws; the second was removed beforehand.
    // The fourth runs despite the error, and the fifth is called at once because it registers
    // after the cancellation.
    EXPECT_EQ(gerufen, "145");
    EXPECT_THROW(quelle.Token().Pruefe(), OperationCanceledException);
    EXPECT_FALSE(CancellationToken().KannAbbrechen());
}

TEST(CancellationToken, BrichtNachEinerFristAb) {
    CancellationTokenSource quelle;
    Warteereignis abgebrochen(Warteereignis::Bleibend);
    auto anmeldung = quelle.Token().BeiAbbruch([&] { abgebrochen.Setze(); });
    quelle.BrichAbNach(60'000);
    // Replaces the minute set before; if the first time-out still held, the wait of ten seconds
    // below would fail.
    quelle.BrichAbNach(10);
    EXPECT_TRUE(abgebrochen.Warte(10'000));
    EXPECT_TRUE(quelle.Token().IstAbgebrochen());
}

} // namespace
