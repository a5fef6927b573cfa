#include "basis/proben/Testfehler.h"
#include "ui/core/TervanObject.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

// Registration ------------------------------------------------------------------------

class Tier : public TervanObject {
    TERVAN_KLASSE(Tier, TervanObject, u"Test")
public:
    TERVAN_EIGENSCHAFT(int, Beine)
    TERVAN_EIGENSCHAFT(std::optional<double>, Gewicht)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(std::u16string, Rufname)
};
class Vogel : public Tier {
    TERVAN_KLASSE(Vogel, Tier, u"Test")
public:
    TERVAN_EIGENSCHAFT(Ref<Tier>, Kueken)
    TERVAN_EIGENSCHAFT(Schwach<Tier>, Mutter)
    TERVAN_LESBARE_EIGENSCHAFT(bool, Fliegt)
    static void RichteKlasseEin() { BeineProperty.OverrideMetadata(Klasse(), 2); }
};
class Spatz : public Vogel {
    TERVAN_KLASSE(Spatz, Vogel, u"Test")
};

// The derived class first: the order of definitions in files must not matter.
TERVAN_DEFINIERE(Vogel, KuekenProperty);
TERVAN_DEFINIERE(Vogel, MutterProperty);
TERVAN_DEFINIERE(Vogel, FliegtPropertyKey, .DefaultValue = true);
TERVAN_DEFINIERE(
    Tier, BeineProperty, .DefaultValue = 4, .Validate = [](int wert) { return wert >= 0; });
TERVAN_DEFINIERE(Tier, GewichtProperty);
TERVAN_DEFINIERE(Tier, RufnameProperty, .Attached = true);

TEST(TervanProperty, KlassenHabenIhreEigenschaftenUndDieIhrerBasis) {
    auto eigenschaften = TervanProperty<>::Fuer(Spatz::Klasse());
    std::u16string namen;
    for (size_t i = 0; i < eigenschaften.size(); i++) {
        namen += eigenschaften[i]->ToString() + u" ";
        EXPECT_TRUE(i == 0 || eigenschaften[i - 1]->Index() < eigenschaften[i]->Index());
    }
    EXPECT_EQ(namen, u"Tier.Beine Tier.Gewicht Vogel.Kueken Vogel.Mutter Vogel.Fliegt ");
}

bool Nie(int) { return false; }
class Namenlos : public TervanObject {
    TERVAN_KLASSE(Namenlos, TervanObject, u"Test")
    static const TervanProperty<int> Leer;
};
const TervanProperty<int> Namenlos::Leer{Klasse(), u" "};
class Doppelt : public TervanObject {
    TERVAN_KLASSE(Doppelt, TervanObject, u"Test")
public:
    static const TervanProperty<int> Eins, Zwei;
};
const TervanProperty<int> Doppelt::Eins{Klasse(), u"Zahl"};
const TervanProperty<int> Doppelt::Zwei{Klasse(), u"Zahl"};
class Widerspruch : public TervanObject {
    TERVAN_KLASSE(Widerspruch, TervanObject, u"Test")
    static const TervanProperty<int> Zahl;
};
const TervanProperty<int> Widerspruch::Zahl{Klasse(), u"", {.Validate = Nie}};
class Danach : public TervanObject {
    TERVAN_KLASSE(Danach, TervanObject, u"Test")
public:
    static const TervanProperty<int> Zahl;
};
const TervanProperty<int> Danach::Zahl{Klasse(), u"Zahl"};

TEST(TervanProperty, FalscheAngabenBrauchenKeineNummer) {
    EXPECT_EQ(Fehlertext([] { Neu<Namenlos>(); }),
              "ArgumentException name: Eine Eigenschaft braucht einen Namen.");
    EXPECT_EQ(Fehlertext([] { Neu<Doppelt>(); }),
              "ArgumentException name: Die Eigenschaft „Zahl“ ist für Doppelt bereits registriert.");
    EXPECT_EQ(Fehlertext([] { Neu<Widerspruch>(); }),
              "ArgumentException metadata: Der Standardwert von „“ besteht die eigene Validierung nicht.");
    Neu<Danach>();
    EXPECT_EQ(Danach::Zahl.Index(), Doppelt::Eins.Index() + 1);
}

// Defaults of single classes --------------------------------------------------------------

TEST(TervanProperty, DieNaechsteKlasseBestimmtDenStandard) {
    EXPECT_EQ(Neu<Tier>()->Beine(), 4);
    EXPECT_EQ(Neu<Spatz>()->Beine(), 2);
    EXPECT_EQ(Tier::BeineProperty.GetDefaultValue(Vogel::Klasse()), 2);

    auto& rufname = Tier::RufnameProperty;
    rufname.OverrideMetadata(Spatz::Klasse(), u"Pieps");
    rufname.OverrideMetadata(TervanObject::Klasse(), u"Ding");
    EXPECT_EQ(Tier::GetRufname(*Neu<Spatz>()), u"Pieps");
    EXPECT_EQ(Tier::GetRufname(*Neu<TervanObject>()), u"Ding");
    EXPECT_EQ(Tier::GetRufname(*Neu<Vogel>()), u""); // an animal: the owner's own default
}

TEST(TervanProperty, FremdeStandardwerteWerdenAbgelehnt) {
    auto versuch = [](const Typ& typ, int wert) {
        return Fehlertext([&] { Tier::BeineProperty.OverrideMetadata(typ, wert); });
    };
    EXPECT_EQ(versuch(TervanObject::Klasse(), 1),
              "ArgumentException forType: TervanObject trägt die Eigenschaft Tier.Beine nicht.");
    EXPECT_EQ(versuch(Tier::Klasse(), 1),
              "ArgumentException forType: Für Tier gilt der registrierte Standardwert von Tier.Beine.");
    EXPECT_EQ(versuch(Spatz::Klasse(), -1),
              "ArgumentException defaultValue: Der Standardwert „-1“ ist für Tier.Beine ungültig.");
    EXPECT_EQ(
        versuch(Vogel::Klasse(), 3),
        "InvalidOperationException: Der Standardwert von Tier.Beine ist für Vogel schon überschrieben.");
}

// Without the type ---------------------------------------------------------------------------

TEST(TervanProperty, WerteReisenAuchVerpackt) {
    auto spatz = Neu<Spatz>();
    struct {
        const TervanProperty<>& eigenschaft;
        Ref<Objekt> wert;
        std::string fehler;
    } faelle[] = {
        {Tier::BeineProperty, Verpacke(1), ""},
        {Tier::BeineProperty, Verpacke(1.0),
         "ArgumentException wert: Der Wert passt nicht zu Tier.Beine (Int32)."},
        {Tier::BeineProperty, nullptr, "ArgumentException wert: Der Wert passt nicht zu Tier.Beine (Int32)."},
        {Tier::BeineProperty, Verpacke(-1),
         "ArgumentException wert: Der Wert „-1“ ist für Tier.Beine ungültig."},
        {Tier::GewichtProperty, Verpacke(0.5), ""},
        {Tier::GewichtProperty, nullptr, ""},
        {Tier::RufnameProperty, Verpacke(u"Pieps"), ""},
        {Vogel::KuekenProperty, Neu<Spatz>(), ""},
        {Vogel::KuekenProperty, nullptr, ""},
        {Vogel::KuekenProperty, Neu<TervanObject>(),
         "ArgumentException wert: Der Wert passt nicht zu Vogel.Kueken (Tier)."},
        {Vogel::MutterProperty, spatz, ""},
        {Vogel::FliegtProperty, Verpacke(false),
         "InvalidOperationException: Vogel.Fliegt ist nur lesbar; schreiben kann nur der Besitzer des "
         "Schlüssels."},
    };
    for (auto& f : faelle) {
        Ref<Objekt> vorher = f.eigenschaft.LiesAus(*spatz);
        EXPECT_EQ(Fehlertext([&] { f.eigenschaft.SchreibeIn(*spatz, f.wert); }), f.fehler);
        EXPECT_TRUE(Gleich(f.eigenschaft.LiesAus(*spatz), f.fehler.empty() ? f.wert : vorher));
    }
}

} // namespace
} // namespace Tervan::UI
