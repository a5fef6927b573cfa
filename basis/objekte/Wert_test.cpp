#include "basis/objekte/Wert.h"

#include "basis/objekte/Kiste.h"

#include <gtest/gtest.h>

namespace Tervan {
namespace {

enum class Seite : uint8_t { Links, Rechts };
TERVAN_AUFZAEHLUNG(Seite, Links, Rechts)

enum class Taste { Keine = 0, Strg = 1, Alt = 2, Umschalt = 4, Beide = 3 };
TERVAN_FLAGGEN(Taste, Keine, Strg, Alt, Umschalt, Beide)

struct Punkt {
    double X, Y;
    TERVAN_VERBUND(Punkt, X, Y)
};
struct Stelle {
    Punkt Ort;
    std::optional<Seite> Wo;
    std::u16string Name;
    TERVAN_VERBUND(Stelle, Ort, Wo, Name)
};

constexpr double NaN = std::numeric_limits<double>::quiet_NaN();

TEST(Wert, VerbundeVergleichenFeldFuerFeld) {
    Stelle a{{0.0, NaN}, Seite::Links, u"a"}, b{{-0.0, NaN}, Seite::Links, u"a"};
    EXPECT_TRUE(a == b);
    EXPECT_EQ(Streuwert(a), Streuwert(b));
    b.Wo = std::nullopt;
    EXPECT_FALSE(a == b);
    static_assert(Punkt{1, 2} == Punkt{1, 2});
}

TEST(Wert, TexteZeigenAlleFelder) {
    EXPECT_EQ(WertText(Stelle{{1, 2}, Seite::Rechts, u"x"}),
              u"Stelle { Ort = Punkt { X = 1, Y = 2 }, Wo = Rechts, Name = x }");
    EXPECT_EQ(WertText(std::optional<int>()), u"");
    EXPECT_EQ(WertText(true), u"True");
}

TEST(Aufzaehlung, NamenHinUndZurueck) {
    struct {
        Taste wert;
        std::u16string text;
    } faelle[] = {{Taste::Keine, u"Keine"},
                  {Taste::Beide, u"Beide"},
                  {Taste(6), u"Alt, Umschalt"},
                  {Taste(7), u"Umschalt, Beide"}};
    for (auto& f : faelle) {
        EXPECT_EQ(AufzaehlungsText(f.wert), f.text);
        EXPECT_EQ(LiesAufzaehlung<Taste>(f.text), f.wert);
    }
    EXPECT_EQ(AufzaehlungsText(Taste(9)), u"9");
    EXPECT_EQ(LiesAufzaehlung<Seite>(u" rechts "), Seite::Rechts);
    EXPECT_EQ(LiesAufzaehlung<Seite>(u"links,rechts"), std::nullopt);
    EXPECT_EQ(LiesAufzaehlung<Seite>(u""), std::nullopt);
    EXPECT_TRUE(IstMitglied(Seite::Rechts) && !IstMitglied(Seite(2)));
}

TEST(Kiste, GleichSindKistenGleichenTypsUndWerts) {
    Ref<Objekt> eins = Verpacke(1), auch = Verpacke(1), lang = Verpacke(int64_t(1));
    EXPECT_TRUE(Gleich(eins, auch) && !Gleich(eins, lang));
    EXPECT_EQ(eins->GetHashCode(), auch->GetHashCode());
    EXPECT_EQ(*Entpacke<int>(eins), 1);
    EXPECT_FALSE(Entpacke<double>(eins));
    EXPECT_EQ(*Entpacke<std::u16string>(Verpacke(u"Text")), u"Text");
    EXPECT_FALSE(Verpacke(std::optional<double>()));
    EXPECT_EQ(Verpacke(Seite::Links)->ToString(), u"Links");
    EXPECT_EQ(eins->GetType().Name(), u"Int32");
}

} // namespace
} // namespace Tervan
