/*
 * Exercises the object system from outside: two-phase construction, type queries, strong and weak
 * references, deferred death, class set-up and events. Grund counts its living instances in
 * lebende, so a test of lifetimes must drop its references before it checks that counter, and
 * leave it at zero for the next test. The set-up tests log to einrichtung instead, which fills at
 * the first use of their classes, as set-up happens once.
 */
#include "basis/objekte/Objekt.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Ereignis.h"

#include <gtest/gtest.h>

#include <random>
#include <thread>

namespace Tervan {
namespace {

int lebende = 0;

class Grund : public Objekt {
    TERVAN_KLASSE(Grund, Objekt, u"Test")
public:
    Grund() { lebende++; }
    ~Grund() override { lebende--; }
    std::u16string spur;
    Ref<Objekt> halt;

protected:
    // Runs after the constructors, so GetType() already answers for the derived class; asked in
    // Grund's constructor, it would still say Grund.
    void Aufbau() override { spur = u"Grund sieht " + std::u16string(GetType().Name()); }
};

class Oben : public Grund {
    TERVAN_KLASSE(Oben, Grund, u"Test")
protected:
    void Aufbau() override {
        Grund::Aufbau();
        spur += u", Oben";
    }
};

struct IFarbig {
    virtual ~IFarbig() = default;
    virtual int Farbe() = 0;
};
// Objekt must come first, here through Oben, because the counts are found directly in front of the
// object's address. IFarbig is no Objekt, so Als reaches it by dynamic_cast.
class Bunt : public Oben, public IFarbig {
    TERVAN_KLASSE(Bunt, Oben, u"Test")
public:
    int Farbe() override { return 7; }
};

TEST(Objekt, AufbauSiehtDenEndgueltigenTyp) {
    EXPECT_EQ(Neu<Oben>()->spur, u"Grund sieht Oben, Oben");
    EXPECT_EQ(Neu<Bunt>()->ToString(), u"Test.Bunt");
}

TEST(Objekt, TypenWerdenErfragt) {
    Ref<Objekt> o = Neu<Bunt>();
    EXPECT_TRUE(Als<Grund>(o));
    EXPECT_TRUE(IstGenau<Bunt>(o.get()) && !IstGenau<Oben>(o.get()));
    EXPECT_EQ(Als<IFarbig>(o)->Farbe(), 7);
    EXPECT_FALSE(Als<Bunt>(Ref<Objekt>(Neu<Oben>())));
    EXPECT_FALSE(Als<Bunt>(Ref<Objekt>()));
}

TEST(Objekt, SchwacheReferenzUeberlebtDasObjekt) {
    Ref<Grund> o = Neu<Grund>();
    Schwach<Grund> s(o);
    EXPECT_EQ(s.Hole(), o);
    o = nullptr;
    EXPECT_EQ(lebende, 0);
    EXPECT_FALSE(s.Hole());
}

TEST(Lebensbereich, UnbehalteneWartenBisZumAeusserstenEnde) {
    Schwach<Grund> gerettet;
    Ref<Grund> halt;
    {
        Lebensbereich aussen;
        // The temporary Ref falls at the end of the statement, but the object waits because aussen
        // is open; without that scope roh would dangle.
        Grund& roh = *Neu<Grund>();
        Grund& roh2 = *Neu<Grund>();
        { Lebensbereich innen; }
        EXPECT_EQ(lebende, 2);
        // Holding roh again before aussen closes saves it; roh2 stays unheld and dies there, which
        // leaves 1 of 2.
        halt = &roh;
        gerettet = halt;
        roh2.spur = u"noch da";
    }
    EXPECT_EQ(lebende, 1);
    EXPECT_TRUE(gerettet.Hole());
    halt = nullptr;
    EXPECT_EQ(lebende, 0);
}

// Each object holds the one before it, so nested destructors would go 200,000 deep if deaths were
// not queued.
TEST(Lebensbereich, EineLangeKetteStirbtOhneTiefenStapel) {
    Ref<Grund> kette;
    for (int i = 0; i < 200'000; i++) {
        Ref<Grund> neu = Neu<Grund>();
        neu->halt = std::move(kette);
        kette = neu;
    }
    kette = nullptr;
    EXPECT_EQ(lebende, 0);
}

TEST(Objekt, VieleFaedenTeilenEinObjekt) {
    Ref<Grund> o = Neu<Grund>();
    Schwach<Grund> s(o);
    std::vector<std::thread> faeden;
    for (int i = 0; i < 4; i++)
        faeden.emplace_back([s, r = o]() mutable {
            for (int n = 0; n < 20'000; n++) {
                // Declared before kopie and so destroyed after it: if kopie is the last reference,
                // it falls while the scope is open.
                Lebensbereich bereich;
                Ref<Grund> kopie = s.Hole();
                if (n == 10'000)
                    r = nullptr;
            }
        });
    o = nullptr;
    for (auto& f : faeden)
        f.join();
    EXPECT_EQ(lebende, 0);
    EXPECT_FALSE(s.Hole());
}

// Class set-up ----------------------------------------------------------------

std::vector<std::u16string> einrichtung;

struct Glied : Klassenglied {
    Glied(const Typ& typ, std::u16string name) : Klassenglied(typ), name(std::move(name)) {}
    void Registriere() const override { einrichtung.push_back(name); }
    std::u16string name;
};

class Unten : public Objekt {
    TERVAN_KLASSE(Unten, Objekt, u"Test")
public:
    static void RichteKlasseEin() { einrichtung.push_back(u"Unten"); }
    static const Glied Eins, Zwei;
};
// Inherits RichteKlasseEin from Unten, so the macro finds the same function again; Typ's
// constructor drops it, and "Unten" is logged once.
class Drueber : public Unten {
    TERVAN_KLASSE(Drueber, Unten, u"Test")
    static const Glied Drei;
};
// Defined before its base's members: the order of files must not matter.
const Glied Drueber::Drei{Drueber::Klasse(), u"Drei"};
const Glied Unten::Eins{Unten::Klasse(), u"Eins"};
const Glied Unten::Zwei{Unten::Klasse(), u"Zwei"};

class Kaputt : public Objekt {
    TERVAN_KLASSE(Kaputt, Objekt, u"Test")
    static void RichteKlasseEin() { throw InvalidOperationException(u"kaputt"); }
};

TEST(Typ, KlassenWerdenEinmalUndVonUntenHerEingerichtet) {
    Neu<Drueber>();
    Neu<Unten>();
    EXPECT_EQ(einrichtung, (std::vector<std::u16string>{u"Eins", u"Zwei", u"Unten", u"Drei"}));
}

TEST(Typ, EinFehlschlagBleibtAnDerKlasse) {
    // Stays comparable after the catch because the Typ keeps the exception; the second try
    // rethrows it without running the set-up again.
    const Ausnahme* erster = nullptr;
    for (int i = 0; i < 2; i++)
        try {
            Neu<Kaputt>();
            FAIL();
        } catch (const InvalidOperationException& e) {
            EXPECT_TRUE(!erster || erster == &e);
            erster = &e;
        }
}

// Events ------------------------------------------------------------------------

class Hoerer : public Objekt {
    TERVAN_KLASSE(Hoerer, Objekt, u"Test")
public:
    void Hoere(int n) { summe += n; }
    int summe = 0;
};

int frei = 0;
void Freie(int n) { frei += n; }

TEST(Ereignis, HandlerHabenIdentitaet) {
    Ereignis<int> ereignis;
    Ref<Hoerer> a = Neu<Hoerer>(), b = Neu<Hoerer>();
    ereignis += {a.get(), &Hoerer::Hoere};
    ereignis += {a.get(), &Hoerer::Hoere};
    ereignis += {b.get(), &Hoerer::Hoere};
    ereignis += &Freie;
    // The lambda must capture its own callback by reference, since a copy would be taken before
    // that callback is constructed.
    Rueckruf<int> lambda([&](int) { ereignis -= lambda; });
    ereignis += lambda;
    ereignis(1);
    // A fresh callback, equal by target and method, takes out one of the two entries, so a gets 1
    // + 1 + 10 = 12.
    ereignis -= {a.get(), &Hoerer::Hoere};
    ereignis -= &Freie;
    Schwach<Hoerer> weg(b);
    b = nullptr; // a handler does not hold its target
    EXPECT_FALSE(weg.Hole());
    ereignis(10);
    EXPECT_EQ(a->summe, 12);
    EXPECT_EQ(frei, 1);
}

TEST(Ereignis, EinAufrufGehtUeberDenStandBeiSeinemBeginn) {
    Ereignis<> ereignis;
    std::string spur;
    Rueckruf<> zweiter([&] { spur += "2"; });
    ereignis += [&] {
        spur += "1";
        ereignis -= zweiter;
        ereignis += [&] { spur += "3"; };
    };
    ereignis += zweiter;
    ereignis();
    EXPECT_EQ(spur, "12");
    ereignis -= zweiter;
    ereignis();
    // The second call finds the first handler and one "3", hence "13"; the "3" added during that
    // call comes too late for it.
    EXPECT_EQ(spur, "1213");
}

TEST(Ereignis, VieleHandlerKommenUndGehenInJederReihenfolge) {
    std::vector<int> gerufen, liste;
    std::vector<Rueckruf<>> alle;
    for (int i = 0; i < 90; i++)
        alle.push_back([&gerufen, i] { gerufen.push_back(i); });
    std::mt19937 zufall(4);
    Ereignis<> ereignis;
    for (int runde = 0; runde < 4000; runde++) {
        const int i = static_cast<int>(zufall() % alle.size());
        // The odds of adding alternate between 70% and 30% every 700 rounds, so the list both
        // grows and drains.
        if (zufall() % 1000 < (runde / 700 % 2 ? 300 : 700)) {
            ereignis += alle[i];
            liste.push_back(i);
        } else {
            ereignis -= alle[i];
            // Of equal handlers the latest goes: {5, 2, 5} without 5 is {5, 2}. Stepping on before
            // base() gives the forward iterator to the same element.
            if (auto ort = std::find(liste.rbegin(), liste.rend(), i); ort != liste.rend())
                liste.erase(std::next(ort).base());
        }
        gerufen.clear();
        ereignis();
        ASSERT_EQ(gerufen, liste) << runde;
        ASSERT_EQ(bool(ereignis), !liste.empty());
    }
}

TEST(Ereignis, FaedenAendernUndRufenZugleich) {
    Ereignis<std::atomic<int>&> ereignis;
    std::vector<std::thread> faeden;
    std::atomic<int> summe = 0;
    for (int i = 0; i < 4; i++)
        faeden.emplace_back([&] {
            // Such a lambda is equal only to copies of its callback, so each thread removes just
            // its own handler.
            Rueckruf<std::atomic<int>&> h([](std::atomic<int>& n) { n++; });
            for (int n = 0; n < 3'000; n++) {
                ereignis += h;
                ereignis(summe);
                ereignis -= h;
            }
        });
    for (auto& f : faeden)
        f.join();
    EXPECT_FALSE(ereignis);
    // Each of the 4 × 3,000 calls reaches at least the caller's own handler; those of other
    // threads may add more.
    EXPECT_GE(summe, 12'000);
}

} // namespace
} // namespace Tervan
