/*
 * Tests the value lists in two halves: reading from text, with the exact wording and position of
 * each fault, and telling observers, even when these throw, add, leave or die during it. Zaehler
 * is the observer for the second half; it counts its calls and then runs whatever the test has put
 * into `tue`.
 */
#include "ui/media/Werteliste.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

TEST(Werteliste, LiestZahlenUndPunkte) {
    std::u16string fehler;
    EXPECT_EQ(DoubleCollection::Lies(u" 1,2 -3e1\u00A0, .5 ", 4, fehler)->Werte(),
              (std::vector<double>{1, 2, -30, 0.5}));
    EXPECT_EQ(PointCollection::Lies(u"0,1 2 3", 2, fehler)->Werte(), (std::vector<Point>{{0, 1}, {2, 3}}));
    // An empty text gives an empty list, not null.
    EXPECT_EQ(PointCollection::Lies(u"", 2, fehler)->Count(), 0);
    EXPECT_EQ(fehler, u"");
}

TEST(Werteliste, NenntFehlerMitStelle) {
    // The messages expected from a list of doubles and from a list of points, both limited to 3
    // entries. An empty message means that the text is accepted: "1 2 3 4" is one value too many,
    // but only two points.
    struct {
        std::u16string_view text, zahlen, punkte;
    } faelle[] = {
        {u"1,,2", u"Unerwartetes Komma an Stelle 3.", u"Unerwartetes Komma an Stelle 3."},
        {u",1", u"Unerwartetes Komma an Stelle 1.", u"Unerwartetes Komma an Stelle 1."},
        {u"1, ", u"Nach dem Komma an Stelle 3 fehlt eine Zahl.",
         u"Nach dem Komma an Stelle 3 fehlt eine Zahl."},
        {u"1 x", u"Keine endliche Zahl an Stelle 3.", u"Keine endliche Zahl an Stelle 3."},
        {u"1e999", u"Keine endliche Zahl an Stelle 1.", u"Keine endliche Zahl an Stelle 1."},
        {u"1 2 3.5", u"", u"Zu x=3.5 fehlt der y-Wert (Stelle 8)."},
        {u"1 2 3 4", u"Mehr als 3 Werte (Stelle 8).", u""},
        {u"1 2 3 4 5 6 7 8", u"Mehr als 3 Werte (Stelle 9).", u"Mehr als 3 Punkte (Stelle 16)."},
    };
    for (auto& f : faelle) {
        std::u16string zahlen, punkte;
        EXPECT_EQ(!DoubleCollection::Lies(f.text, 3, zahlen), !f.zahlen.empty());
        EXPECT_EQ(!PointCollection::Lies(f.text, 3, punkte), !f.punkte.empty());
        EXPECT_EQ(NachUtf8(zahlen), NachUtf8(f.zahlen));
        EXPECT_EQ(NachUtf8(punkte), NachUtf8(f.punkte));
    }
}

struct Zaehler : Objekt, IWertelistenBeobachter {
    // Counts before it acts, so calls that end in an exception count too. The cast holds because
    // the tests observe nothing but a DoubleCollection.
    void WertelisteGeaendert(Objekt& liste) override {
        rufe++;
        if (tue)
            tue(static_cast<DoubleCollection&>(liste));
    }
    int rufe = 0;
    std::function<void(DoubleCollection&)> tue;
};

TEST(Werteliste, MeldetAuchWennBeobachterStoeren) {
    auto liste = Neu<DoubleCollection>(1000);
    auto wirft = Neu<Zaehler>(), fuegt = Neu<Zaehler>(), geht = Neu<Zaehler>(), letzter = Neu<Zaehler>();
    wirft->tue = [](auto&) { throw FormatException(); };
    fuegt->tue = [](auto& l) { l.Add(0); };
    geht->tue = [&](auto& l) { l.Vergiss(*geht); };
    // `letzter` is entered twice but must be told once a round, hence 64 calls below and not 128.
    for (auto& b : {wirft, fuegt, geht, letzter, letzter})
        EXPECT_TRUE(liste->Beobachte(*b));

    EXPECT_THROW(liste->Add(1), FormatException);
    EXPECT_EQ(liste->Count(), 65); // each of the 64 rounds added one more
    EXPECT_EQ(geht->rufe, 1);
    EXPECT_EQ(letzter->rufe, 64);

    // The list holds observers weakly, so these two die here. The next Add then throws nothing and
    // takes a single round.
    wirft = fuegt = nullptr;
    liste->Add(2);
    EXPECT_EQ(letzter->rufe, 65);
}

TEST(Werteliste, HatPlatzFuer1024Beobachter) {
    auto liste = Neu<DoubleCollection>(1);
    std::vector<Ref<Zaehler>> beobachter;
    for (int i = 0; i < 1024; i++)
        EXPECT_TRUE(liste->Beobachte(*beobachter.emplace_back(Neu<Zaehler>())));
    auto weiterer = Neu<Zaehler>();
    EXPECT_FALSE(liste->Beobachte(*weiterer));
    // The death of one observer frees its place, though nobody called Vergiss for it.
    beobachter.pop_back();
    EXPECT_TRUE(liste->Beobachte(*weiterer));
    liste->Add(1);
    EXPECT_THROW(liste->Add(2), InvalidOperationException);
    EXPECT_THROW((*liste)[1], ArgumentOutOfRangeException);
}

} // namespace
} // namespace Tervan::UI::Media
