/*
 * Tests of Listenquelle and SortierteQuelle, mostly over short lists of boxed integers. Text and
 * Basisorte turn a source into something that can be compared, Mitschrift records the changes it
 * tells, and Fehlerzaehler counts the exceptions that reach the application. The tests change the
 * list beneath, or let a comparison, a filter or a handler interfere, and then check the order,
 * the notices and the number of failures. Expected positions count either in the sorted source or
 * in its base, so the two must be kept apart.
 */
#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/controls/tabellendaten/SortierteQuelle.h"
#include "ui/controls/tabellendaten/Zellbindung.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/daten/ObservableCollection.h"

#include <numeric>
#include <thread>

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Art = ZeilenAenderungsArt;

Ref<ObservableCollection> Zahlen(std::initializer_list<int> werte) {
    auto liste = Neu<ObservableCollection>();
    for (int wert : werte)
        liste->Add(wert);
    return liste;
}

/// The rows as they are shown; "-" where one cannot be read.
std::string Text(const Zeilenquelle& quelle) {
    std::string text;
    for (int32_t i = 0; i < quelle.Anzahl(); i++) {
        const auto zeile = quelle.Zustand(i);
        // A row that failed has no element, hence no integer to unpack, and becomes "-".
        const int* wert = Entpacke<int>(zeile.Element);
        text += (i ? " " : "") + (wert ? std::to_string(*wert) : "-");
    }
    return text;
}

// The handler holds `this` and is never taken off: the object must stay where it is, and the
// source may tell nothing once it is gone.
struct Mitschrift {
    std::vector<ZeilenAenderung> Aenderungen;
    explicit Mitschrift(Zeilenquelle& quelle) {
        quelle.Geaendert += [this](const ZeilenAenderung& a) { Aenderungen.push_back(a); };
    }
};

// Counts only while it is in scope, so each block that creates one begins at 0.
struct Fehlerzaehler {
    int Anzahl = 0;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> Horcher = [this](auto&) { Anzahl++; };
    Fehlerzaehler() { Anwendung::UnhandledException += Horcher; }
    ~Fehlerzaehler() { Anwendung::UnhandledException -= Horcher; }
};

// Row 1 always fails to be read; counting fails as soon as Zaehlbar is false.
class Kaputt final : public IList {
    TERVAN_KLASSE(Kaputt, IList, u"Test")
public:
    int32_t Count() const override { return Zaehlbar ? 3 : throw IOException(); }
    Ref<Objekt> Item(int32_t i) const override { return i == 1 ? throw IOException() : Verpacke(i); }
    bool Zaehlbar = true;
};

TEST(Listenquelle, SagtWasInDerListeGeschieht) {
    auto liste = Zahlen({1, 2, 3});
    auto quelle = Neu<Listenquelle>(liste);
    // Subscribed before the recorder, so the recorder hears anything only if a failing handler
    // doesn't stop the others.
    quelle->Geaendert += [](const ZeilenAenderung&) { throw IOException(); };
    Mitschrift mitschrift(*quelle);
    Fehlerzaehler fehler;
    quelle->Neugelesen(); // so far nobody knows whether the list tells itself
    liste->Add(4);
    liste->RemoveAt(0);
    liste->Move(0, 2);
    liste->Clear();
    // Tells nothing, as the list has told of its changes by now. The Add after Trenne isn't heard
    // either.
    quelle->Neugelesen();
    quelle->Trenne();
    liste->Add(1);
    EXPECT_EQ(mitschrift.Aenderungen,
              (std::vector<ZeilenAenderung>{
                  {}, {Art::Eingefuegt, 3, 1}, {Art::Entfernt, 0, 1}, {Art::Bewegt, 0, 1, 2}, {}}));
    // One for each of the five recorded changes, since the first handler throws every time.
    EXPECT_EQ(fehler.Anzahl, 5);
}

TEST(Listenquelle, KommtMitKaputtenListenAus) {
    auto liste = Neu<Kaputt>();
    auto quelle = Neu<Listenquelle>(liste);
    Fehlerzaehler fehler;
    EXPECT_EQ(Text(*quelle), "0 - 2");
    EXPECT_EQ(quelle->Zustand(1).Zustand, ZeilenZustand::Fehlerhaft);
    liste->Zaehlbar = false;
    // Counting fails now, but the 3 from before is still given.
    EXPECT_EQ(quelle->Anzahl(), 3);
    // Row 1 was read twice, once by Text and once directly; the failed count is the third.
    EXPECT_EQ(fehler.Anzahl, 3);
}

std::vector<int32_t> Basisorte(const SortierteQuelle& quelle) {
    std::vector<int32_t> orte;
    for (int32_t i = 0; i < quelle.Anzahl(); i++)
        orte.push_back(quelle.Basisort(i));
    return orte;
}

// Compares the tens only: 31 and 39 are equal, which shows whether equal rows keep their order.
int Zehner(Objekt* a, Objekt* b) { return *Entpacke<int>(a) / 10 - *Entpacke<int>(b) / 10; }

TEST(SortierteQuelle, SortiertStabilUndFiltert) {
    auto liste = Zahlen({31, 12, 25, 11, 39, 13, 22});
    auto basis = Neu<Listenquelle>(liste);
    auto quelle = Neu<SortierteQuelle>(
        basis, &Zehner, [](Objekt* o) { return *Entpacke<int>(o) != 13; }, nullptr);
    // 12 stays before 11 and 25 before 22, as in the list; 13 is filtered out.
    EXPECT_EQ(Text(*quelle), "12 11 25 22 31 39");
    auto positionen = [&] {
        std::vector<int32_t> alle;
        for (int32_t i = 0; i < basis->Anzahl(); i++)
            alle.push_back(quelle->Position(i));
        return alle;
    };
    // Indexed by the row of the base: 31 is its row 0 and shown at 4; 13 has no place and gives
    // -1.
    EXPECT_EQ(positionen(), (std::vector<int32_t>{4, 0, 2, 1, 5, -1, 3}));
    // Six rows are left, 0 to 5, so 6 is the first position without one.
    EXPECT_EQ(quelle->Zustand(6).Zustand, ZeilenZustand::Leer);

    // A single row leaves the others where they are, unless nobody knows any more that they are sorted. Then
    // who hears of it can still tell where they have gone.
    Mitschrift mitschrift(*quelle);
    std::string verbleib;
    // Verbleib answers only while the change is being told, so it is asked in the handler. -1 and
    // the positions past the end are asked too.
    quelle->Geaendert += [&](const ZeilenAenderung& a) {
        for (int32_t i = -1; i < 7 && a.Art == Art::Neu; i++)
            verbleib += std::to_string(quelle->Verbleib()(i)) + " ";
    };
    // Removing 12 takes away position 0. The added 13 is filtered out and tells nothing. Moving 31
    // behind 39 in the list swaps these equal rows, so 31 goes from 3 to 4.
    liste->RemoveAt(1);
    liste->Add(13);
    liste->Move(0, 3);
    // From here the order is no longer relied on: adding 24 orders all rows and is told as a full
    // change, not as an insertion.
    quelle->WerteGeaendert();
    liste->Add(24);
    EXPECT_EQ(mitschrift.Aenderungen,
              (std::vector<ZeilenAenderung>{{Art::Entfernt, 0, 1}, {Art::Bewegt, 3, 1, 4}, {}}));
    EXPECT_EQ(Text(*quelle), "11 25 22 24 39 31");
    // Before, the rows were 11 25 22 39 31. The new 24 comes to 3, so 39 goes from 3 to 4 and 31
    // from 4 to 5; everything outside the old rows gives -1.
    EXPECT_EQ(verbleib, "-1 0 1 2 4 5 -1 -1 ");
    EXPECT_FALSE(quelle->Verbleib());
}

/// Those that join later take their places among the others, wherever it stands.
TEST(SortierteQuelle, EinStillGeaenderterWertFuehrtNichtIrre) {
    // Each of the nine rows is changed once to a value below all others and once to one above
    // them.
    for (int geaenderter = 10; geaenderter <= 90; geaenderter += 10)
        for (const int neuerWert : {5, 95}) {
            auto liste = Zahlen({10, 20, 30, 40, 50, 60, 70, 80, 90});
            bool geaendert = false;
            auto wert = [&](Objekt* o) {
                const int alter = *Entpacke<int>(o);
                return geaendert && alter == geaenderter ? neuerWert : alter;
            };
            auto quelle = Neu<SortierteQuelle>(
                Neu<Listenquelle>(liste), [&](Objekt* a, Objekt* b) { return wert(a) - wert(b); }, nullptr,
                nullptr);
            // From now on the comparison sees the new value, but the source isn't told, so this
            // row may stand in the wrong place.
            geaendert = true;
            for (const int neuer : {35, 65, 15, 85})
                liste->Add(neuer);
            std::vector<int> andere;
            // The changed row is left out, as its place isn't promised. Of 9 + 4 rows, 12 remain,
            // and these must be in order.
            for (int32_t i = 0; i < quelle->Anzahl(); i++)
                if (const int w = *Entpacke<int>(quelle->Zustand(i).Element); w != geaenderter)
                    andere.push_back(w);
            EXPECT_EQ(andere.size(), 12u);
            EXPECT_TRUE(std::ranges::is_sorted(andere)) << geaenderter << " " << neuerWert;
        }
}

TEST(SortierteQuelle, ZeilenDuerfenBeimLesenVerschwinden) {
    auto liste = Zahlen({31, 12, 25, 11});
    // Takes 12 out of the list while the source is still reading it. With three rows left it does
    // nothing more, so this happens once.
    auto filter = [&](Objekt*) {
        if (liste->Count() > 3)
            liste->RemoveAt(1);
        return true;
    };
    auto quelle = Neu<SortierteQuelle>(Neu<Listenquelle>(liste), nullptr, filter, nullptr);
    // The removal came while rows were being read and had to wait; this call makes it take effect.
    quelle->VerarbeiteEingang();
    EXPECT_EQ(Text(*quelle), "31 25 11");
}

TEST(SortierteQuelle, EinFehlerBeendetDieSortierung) {
    auto liste = Neu<ObservableCollection>();
    // 7 and 200 have no common divisor, so each number from 0 to 199 comes exactly once, out of
    // order.
    for (int i = 0; i < 200; i++)
        liste->Add(i * 7 % 200);
    int gelesen = 0;
    const auto bindung = Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Kiste<int>, int>(u"", [&](Kiste<int>& k) { return gelesen++, k.Wert; }),
        false);
    Sortierlauf lauf;
    auto basis = Neu<Listenquelle>(liste);
    auto sortiere = [&](SortierteQuelle::Vergleich vergleich) {
        return Neu<SortierteQuelle>(basis, std::move(vergleich), nullptr, &lauf);
    };
    auto ganz = sortiere([&](Objekt* a, Objekt* b) { return lauf.Vergleiche(*bindung, a, b); });
    // Each value is read once, although a row takes part in several comparisons.
    EXPECT_EQ(gelesen, 200);
    for (int i = 0; i < 200; i++)
        EXPECT_EQ(*Entpacke<int>(ganz->Zustand(i).Element), i);

    // No row gets lost, wherever it stops.
    for (int bis : {0, 5, 150, 900}) {
        Fehlerzaehler fehler;
        int verglichen = 0;
        auto halb = sortiere([&](Objekt* a, Objekt* b) {
            // Comparison number bis + 1 throws. That `verglichen` ends at just this number shows
            // that nothing is compared after the failure.
            if (verglichen++ == bis)
                throw IOException();
            return Zehner(a, b);
        });
        EXPECT_EQ(verglichen, bis + 1);
        EXPECT_EQ(fehler.Anzahl, 1);
        std::vector<int32_t> positionen = Basisorte(*halb);
        // If the very first comparison fails, nothing is known about the order and the rows must
        // stay as in the base.
        EXPECT_TRUE(bis > 0 || std::ranges::is_sorted(positionen));
        // Sorted, the positions must be 0 to 199 without a gap: no row is missing and none comes
        // twice.
        std::ranges::sort(positionen);
        for (int32_t i = 0; i < 200; i++)
            ASSERT_EQ(positionen[size_t(i)], i);
    }
    // Here reading the value fails, not the comparison itself. One failure is reported, not one
    // for each row, and the order of the base remains.
    const auto kaputt = Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Kiste<int>, int>(u"", [](auto&) -> int { throw IOException(); }), false);
    Fehlerzaehler fehler;
    EXPECT_TRUE(std::ranges::is_sorted(
        Basisorte(*sortiere([&](Objekt* a, Objekt* b) { return lauf.Vergleiche(*kaputt, a, b); }))));
    EXPECT_EQ(fehler.Anzahl, 1);
}

TEST(SortierteQuelle, SortiertVieleZeilen) {
    std::vector<Ref<Objekt>> zeilen;
    // 100,003 is prime, so all values differ; they run through its range in steps of 79 and wrap
    // around.
    for (int i = 0; i < 100'000; i++)
        zeilen.push_back(Verpacke(i * 79 % 100'003));
    auto wert = [&](int32_t i) { return *Entpacke<int>(zeilen[size_t(i)]); };
    auto bindung = [](int teiler, int rest) {
        return Zellbindung::Aus(Bindung::BindingPath::Stufe<Kiste<int>, int>(
                                    u"", [=](Kiste<int>& k) { return k.Wert / teiler % rest; }),
                                false);
    };
    // Two keys: the hundreds, then even before odd. 158 gives 1 and 0. The remainder by 10,000
    // changes nothing, as the hundreds reach at most 1,000.
    const auto hunderter = bindung(100, 10'000), gerade = bindung(1, 2);
    Sortierlauf lauf;
    // `verglichen` counts up from 0 and never meets -1, so the first run doesn't fail.
    int verglichen = 0, bis = -1;
    auto vergleiche = [&](Objekt* a, Objekt* b) {
        if (verglichen++ == bis)
            throw IOException();
        const int ergebnis = lauf.Vergleiche(*hunderter, a, b);
        return ergebnis ? ergebnis : lauf.Vergleiche(*gerade, a, b);
    };
    std::vector<int32_t> erwartet(zeilen.size());
    std::iota(erwartet.begin(), erwartet.end(), 0);
    // The same two keys, computed straight from the values, serve as an independent check,
    // including the order of equal rows.
    std::ranges::stable_sort(erwartet, {}, [&](int32_t i) { return std::pair(wert(i) / 100, wert(i) % 2); });
    EXPECT_EQ(SortierteQuelle::Sortiere(zeilen, vergleiche, &lauf), erwartet);

    Fehlerzaehler fehler;
    // Resets the counter and lets the second run fail 50,000 comparisons before the number that
    // the first one needed, when much of the work is already done.
    bis = std::exchange(verglichen, 0) - 50'000;
    auto halb = SortierteQuelle::Sortiere(zeilen, vergleiche, &lauf);
    EXPECT_EQ(fehler.Anzahl, 1);
    std::ranges::sort(halb);
    // In sorted order equal neighbours would be a row that comes twice; the last one must still be
    // row 99,999.
    EXPECT_TRUE(std::ranges::adjacent_find(halb) == halb.end() && halb.back() == 99'999);
}

TEST(SortierteQuelle, OrdnetAufDemEigenenThread) {
    // Created before the source, which keeps its way back to this thread in a const member and so
    // needs it when it is constructed.
    const auto dispatcher = Dispatcher::Erzeuge();
    auto liste = Zahlen({2, 1});
    auto basis = Neu<Listenquelle>(liste);
    auto quelle = Neu<SortierteQuelle>(basis, nullptr, nullptr, nullptr);
    const int32_t vorher = quelle->Stand();
    Mitschrift mitschrift(*quelle);
    std::thread([&] {
        // Raises the event directly on the other thread; the list itself doesn't change. After
        // join() all three notices have come in, so what follows doesn't depend on timing.
        for (int i = 0; i < 3; i++)
            basis->Geaendert({Art::Eingefuegt, 0, 1});
    }).join();
    // Nothing is ordered on the other thread; the changes wait until the dispatcher works off its
    // queue.
    EXPECT_EQ(quelle->Stand(), vorher);
    dispatcher->Abarbeiten();
    EXPECT_NE(quelle->Stand(), vorher);
    EXPECT_EQ(mitschrift.Aenderungen.size(), 1u); // ordered once for all
    dispatcher->Dispose();
}

} // namespace
} // namespace Tervan::UI::Controls
