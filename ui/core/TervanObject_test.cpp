/*
 * Checks through GoogleTest how a TervanObject stores property values, reports their changes and
 * passes them down a tree. Regler logs value changes in spur and counts calls in wechsel, and its
 * Wert depends on its Maximum: a changed Maximum has Wert coerced again. Pinsel serves as a
 * reference value, and Knoten builds the trees for the inheritance tests. The thread that creates
 * an object owns it, so the tests write there and start further threads to show what those may do.
 */
#include "ui/core/TervanObject.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>
#include <thread>

namespace Tervan::UI {
namespace {

class Pinsel;

class Regler : public TervanObject {
    TERVAN_KLASSE(Regler, TervanObject, u"Test")
public:
    TERVAN_EIGENSCHAFT(double, Wert)
    TERVAN_EIGENSCHAFT(double, Maximum)
    TERVAN_EIGENSCHAFT(Ref<Pinsel>, Flaeche)
    TERVAN_LESBARE_EIGENSCHAFT(bool, Gezogen)

    void Ziehe(bool an) { SetGezogen(an); }
    void BeimWechsel() { wechsel++; }
    int wechsel = 0;
    std::u16string spur;

private:
    void WertGeaendert(double alt, double neu) { spur += Verbinde(alt, u">", neu, u" "); }
    double Begrenzt(double wert) const { return std::min(wert, Maximum()); }
    // Begrenzt reads Maximum but belongs to Wert, so without this call Wert would keep its old cap
    // after Maximum changes.
    void MaximumGeaendert() { CoerceValue(WertProperty); }
};
class Pinsel : public Objekt {
    TERVAN_KLASSE(Pinsel, Objekt, u"Test")
};

TERVAN_DEFINIERE(
    Regler, WertProperty, .Changed = &Regler::WertGeaendert, .Coerce = &Regler::Begrenzt,
    .Validate = [](double wert) { return wert >= 0; });
TERVAN_DEFINIERE(Regler, MaximumProperty, .DefaultValue = 100, .Changed = &Regler::MaximumGeaendert);
TERVAN_DEFINIERE(
    Regler, FlaecheProperty, .Changed = [](Regler& regler, Pinsel* alt, Pinsel* neu) {
        regler.spur += Verbinde(alt ? u"Pinsel" : u"nichts", u">", neu ? u"Pinsel" : u"nichts", u" ");
    });
TERVAN_DEFINIERE(Regler, GezogenPropertyKey);

// Values ------------------------------------------------------------------------------

TEST(TervanObject, WasGeschriebenWurdeBleibtBekannt) {
    auto regler = Neu<Regler>();
    regler->SetWert(150);
    EXPECT_EQ(regler->Wert(), 100);
    EXPECT_EQ(regler->TryReadLocalValue(Regler::WertProperty), 150);
    // Coercion starts again from the written 150, not from the capped 100: min(150, 120) gives
    // 120. Had only the 100 been kept, Wert would stay there.
    regler->SetMaximum(120);
    EXPECT_EQ(regler->spur, u"0>100 100>120 ");
    regler->ClearValue(Regler::WertProperty);
    EXPECT_EQ(regler->TryReadLocalValue(Regler::WertProperty), std::nullopt);

    regler->SetFlaeche(Neu<Pinsel>());
    regler->SetFlaeche(nullptr);
    EXPECT_EQ(regler->spur, u"0>100 100>120 120>0 nichts>Pinsel Pinsel>nichts ");
}

TEST(TervanObject, AndereKlassenTragenDieEigenschaftOhneIhreRueckrufe) {
    auto objekt = Neu<TervanObject>();
    // Begrenzt is a method of Regler and cannot run on a plain TervanObject, so 150 is not capped
    // at 100.
    objekt->SetValue(Regler::WertProperty, 150);
    EXPECT_EQ(objekt->GetValue(Regler::WertProperty), 150);
}

TEST(TervanObject, SchreibenPrueftDerReiheNach) {
    auto regler = Neu<Regler>();
    // Writes without the key, so each call is refused; the message tells which check came first:
    // the thread, then the level, then read-only.
    auto schreibe = [&](Vorrang stufe) {
        return Fehlertext([&] { regler->SetValue(Regler::GezogenProperty, true, stufe); });
    };
    const std::string stufenfehler = "ArgumentOutOfRangeException stufe: Setzbar sind die Stufen Theme bis "
                                     "Lokal; „Geerbt“ verwaltet der Baum.";
    // besitzer is taken before the new thread starts, since FadenId() inside it names that other
    // thread.
    std::thread([&, besitzer = FadenId()] {
        EXPECT_EQ(
            schreibe(Vorrang::Geerbt),
            NachUtf8(Formatiere(u"InvalidOperationException: Dieses Objekt gehört Thread {0}; Thread {1} "
                                u"darf es nicht ändern.",
                                besitzer, FadenId())));
        EXPECT_FALSE(regler->Gezogen());
    }).join();
    EXPECT_EQ(schreibe(Vorrang::Geerbt), stufenfehler);
    EXPECT_EQ(schreibe(Vorrang(0)), stufenfehler);
    EXPECT_EQ(schreibe(Vorrang(7)), stufenfehler);
    EXPECT_EQ(schreibe(Vorrang::Theme), "InvalidOperationException: Regler.Gezogen ist nur lesbar; schreiben "
                                        "kann nur der Besitzer des Schlüssels.");
    EXPECT_EQ(Fehlertext([&] { regler->SetWert(-1); }),
              "ArgumentException wert: Der Wert „-1“ ist für Regler.Wert ungültig.");
    EXPECT_FALSE(regler->IstGesetzt(Regler::WertProperty));
    regler->Ziehe(true);
    EXPECT_TRUE(regler->Gezogen());
}

TEST(TervanObject, AndereFaedenLesenWaehrendDerBesitzerSchreibt) {
    auto regler = Neu<Regler>();
    // The reader counts up and both loops end by this number, so writing goes on for as long as
    // there are reads.
    std::atomic<int> gelesen = 0;
    std::thread leser([&] {
        for (; gelesen < 20'000; gelesen++) {
            const Pinsel* pinsel = regler->Flaeche();
            // Asking for the type touches the object itself, so a Pinsel freed during the read
            // could show up here.
            EXPECT_TRUE(!pinsel || &pinsel->GetType() == &Pinsel::Klasse());
        }
    });
    while (gelesen < 20'000) {
        regler->SetFlaeche(Neu<Pinsel>());
        regler->spur.clear();
    }
    leser.join();
}

// Subscriptions -------------------------------------------------------------------------

TEST(TervanObject, EinAbonnementEndetNurAufWunsch) {
    auto regler = Neu<Regler>();
    int rufe = 0;
    regler->Abonniere(Regler::GezogenProperty, [&] { rufe++; }); // nobody keeps the handle
    Ref<Griff> griff = regler->Abonniere(Regler::GezogenProperty,
                                         [&](TervanObject&, bool, bool neu) { rufe += neu ? 10 : 0; });
    // The subscription is still active, so ending it from another thread is refused and both
    // observers remain: 1 + 10 = 11 below.
    std::thread([&] { EXPECT_NE(Fehlertext([&] { griff->Dispose(); }), ""); }).join();
    regler->Ziehe(true);
    EXPECT_EQ(rufe, 11);
    griff->Dispose();
    std::thread([&] { griff->Dispose(); }).join(); // ended already: harmless everywhere
    // Only the first observer is left and adds 1 for each of the two changes: 11 + 2 = 13.
    regler->Ziehe(false);
    regler->Ziehe(true);
    EXPECT_EQ(rufe, 13);
}

TEST(TervanObject, AbonnementsHaltenNiemandenAmLeben) {
    auto regler = Neu<Regler>(), hoerer = Neu<Regler>();
    Schwach<Regler> reglerLebt(regler), hoererLebt(hoerer);
    regler->Abonniere(Regler::WertProperty, {hoerer.get(), &Regler::BeimWechsel});
    // Here the object listens to itself; a strong reference in the subscription would be a cycle
    // and keep it alive for good.
    Ref<Griff> griff = regler->Abonniere(Regler::WertProperty, {regler.get(), &Regler::BeimWechsel});
    regler->SetWert(1);
    EXPECT_EQ(hoerer->wechsel, 1);
    hoerer = nullptr;
    EXPECT_FALSE(hoererLebt.Hole());
    regler->SetWert(2);
    EXPECT_EQ(regler->wechsel, 2);
    regler = nullptr;
    EXPECT_FALSE(reglerLebt.Hole());
    griff->Dispose();
}

TEST(TervanObject, EinBeobachterDarfDasObjektLoslassen) {
    auto regler = Neu<Regler>();
    Schwach<Regler> lebt(regler);
    int nachher = 0;
    // Drops the last strong reference of the test while SetWert is still running; the object has
    // to last until the other observer has read the new value.
    regler->Abonniere(Regler::WertProperty, [&] { regler = nullptr; });
    regler->Abonniere(Regler::WertProperty, [&](TervanObject& objekt, double, double neu) {
        nachher = objekt.GetValue(Regler::WertProperty) == neu;
    });
    regler->SetWert(1);
    EXPECT_TRUE(nachher);
    EXPECT_FALSE(lebt.Hole());
}

// Inheritance -----------------------------------------------------------------------------

class Knoten : public TervanObject {
    TERVAN_KLASSE(Knoten, TervanObject, u"Test")
public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int, Tiefe)

    void FuegeEin(Ref<Knoten> kind) {
        // Comes first because it throws for a cycle or a tree too deep, and kinder_ then stays as
        // it was.
        kind->SetzeVererbungsEltern(this);
        kinder_.FuegeEin(kinder_.size(), kind);
    }

private:
    KinderStand NimmVererbungsStand() const override { return kinder_; }
    KinderStand kinder_;
};
TERVAN_DEFINIERE(Knoten, TiefeProperty, .Inherits = true, .Attached = true);

TEST(Vererbung, EinBaumHatHoechstens1024Ebenen) {
    auto wurzel = Neu<Knoten>();
    Ref<Knoten> unterster = wurzel, vorletzter;
    // wurzel is level 1, so 1023 more nodes put unterster at level 1024 and vorletzter at 1023.
    for (int ebene = 2; ebene <= 1024; ebene++) {
        vorletzter = unterster;
        unterster = Neu<Knoten>();
        vorletzter->FuegeEin(unterster);
    }
    const std::string zuTief = "ArgumentException eltern: Der Baum wäre tiefer als 1024 Ebenen.";
    auto zweig = Neu<Knoten>();
    zweig->FuegeEin(Neu<Knoten>());
    EXPECT_EQ(Fehlertext([&] { unterster->FuegeEin(Neu<Knoten>()); }), zuTief);
    // zweig has two levels, so below level 1023 its child would stand at 1025: the height of the
    // whole branch counts, not only its top.
    EXPECT_EQ(Fehlertext([&] { vorletzter->FuegeEin(zweig); }), zuTief);
    // This would be too deep as well, but the cycle is what gets reported.
    EXPECT_EQ(Fehlertext([&] { wurzel->SetzeVererbungsEltern(unterster.get()); }),
              "InvalidOperationException: Ein Objekt kann nicht von sich selbst oder einem seiner Nachkommen "
              "erben.");
    EXPECT_FALSE(wurzel->VererbungsEltern() || zweig->VererbungsEltern());

    Knoten::SetTiefe(*wurzel, 7);
    EXPECT_EQ(Knoten::GetTiefe(*unterster), 7);
}

TEST(Vererbung, OhneElternteilBleibtWasGeerbtWar) {
    auto kind = Neu<Knoten>();
    {
        auto eltern = Neu<Knoten>();
        Knoten::SetTiefe(*eltern, 3);
        kind->SetzeVererbungsEltern(eltern.get());
    }
    EXPECT_EQ(kind->VererbungsEltern(), nullptr);
    EXPECT_EQ(Knoten::GetTiefe(*kind), 3);
    // VererbungsEltern() is null already, yet the call has an effect: it drops the inherited 3 and
    // brings back the default 0.
    kind->SetzeVererbungsEltern(nullptr);
    EXPECT_EQ(Knoten::GetTiefe(*kind), 0);
}

} // namespace
} // namespace Tervan::UI
