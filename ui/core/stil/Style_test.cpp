#include "ui/core/stil/StilZustand.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/stil/Theme.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

class Feld : public FrameworkElement {
    TERVAN_KLASSE(Feld, FrameworkElement, u"Test")
public:
    TERVAN_EIGENSCHAFT(int, Farbe)
    TERVAN_EIGENSCHAFT(bool, Ueber)
    TERVAN_EIGENSCHAFT(bool, Gedrueckt)

    StilZustand* zustand = nullptr; // told of changes as the element's own ones are

protected:
    void Aufbau() override {
        FrameworkElement::Aufbau();
        HoereMit();
    }
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override {
        if (zustand)
            zustand->Geaendert(eigenschaft);
    }
};
TERVAN_DEFINIERE(
    Feld, FarbeProperty, .Validate = [](int wert) { return wert >= 0; });
TERVAN_DEFINIERE(Feld, UeberProperty);
TERVAN_DEFINIERE(Feld, GedruecktProperty);

class Sonderfeld : public Feld {
    TERVAN_KLASSE(Sonderfeld, Feld, u"Test")
};

Ref<Trigger> Wenn(const TervanProperty<bool>& eigenschaft, int farbe) {
    auto trigger = Neu<Trigger>()->Und(eigenschaft, true);
    trigger->Setters.Add({Feld::FarbeProperty, farbe});
    return trigger;
}

/// A style with triggers, built on another one that has some, too.
Ref<Style> Mehrstufig() {
    auto grund = Neu<Style>(Feld::Klasse())->Setze(Feld::FarbeProperty, 1)->Setze(Feld::WidthProperty, 10);
    grund->Triggers.Add(Wenn(Feld::GedruecktProperty, 11));
    auto stil = Neu<Style>(Sonderfeld::Klasse(), grund)->Setze(Feld::FarbeProperty, 2);
    stil->Triggers.Add(Wenn(Feld::UeberProperty, 22));
    return stil;
}

TEST(Style, SpaetereTriggerGewinnenAufJederStufe) {
    struct Fall {
        Vorrang basis, trigger;
    };
    for (Fall fall : {Fall{Vorrang::Style, Vorrang::Trigger}, Fall{Vorrang::Theme, Vorrang::Theme}}) {
        auto feld = Neu<Sonderfeld>();
        auto zustand = Neu<StilZustand>(*feld, Mehrstufig(), fall.basis, fall.trigger);
        feld->zustand = zustand.get();
        zustand->Wende();
        std::vector<int> farben{feld->Farbe()};
        auto nach = [&](const TervanProperty<bool>& eigenschaft, bool wert) {
            feld->SetValue(eigenschaft, wert);
            farben.push_back(feld->Farbe());
        };
        nach(Feld::GedruecktProperty, true);
        nach(Feld::UeberProperty, true);
        nach(Feld::GedruecktProperty, false);
        nach(Feld::UeberProperty, false);
        EXPECT_EQ(farben, (std::vector{2, 11, 22, 22, 2}));

        // What the next style sets stays for it to overwrite.
        zustand->Loese(Neu<Style>(Feld::Klasse())->Setze(Feld::FarbeProperty, 5).get());
        EXPECT_EQ(feld->Farbe(), 2);
        EXPECT_FALSE(feld->IstGesetzt(Feld::WidthProperty));
        feld->SetUeber(true);
        EXPECT_EQ(feld->Farbe(), 2);
    }
}

TEST(Style, VersiegeltMitDemErstenGebrauch) {
    const std::string versiegelt =
        "InvalidOperationException: Ein angewendeter Style ist versiegelt und kann "
        "nicht mehr geändert werden.";
    auto stil = Mehrstufig();
    stil->Versiegle();
    EXPECT_TRUE(stil->Setzt(Feld::FarbeProperty));
    EXPECT_FALSE(stil->Setzt(Feld::HeightProperty));
    EXPECT_EQ(Fehlertext([&] { stil->BasedOn()->Setze(Feld::FarbeProperty, 3); }), versiegelt);
    EXPECT_EQ(Fehlertext([&] { stil->Triggers.Clear(); }), versiegelt);
    EXPECT_EQ(Fehlertext([&] { stil->Triggers[0]->Und(Feld::UeberProperty, false); }), versiegelt);

    auto falsch = Neu<Style>(FrameworkElement::Klasse())->Setze(Feld::FarbeProperty, 1);
    for (int i = 0; i < 2; i++)
        EXPECT_EQ(
            Fehlertext([&] { falsch->Versiegle(); }),
            "InvalidOperationException: Feld.Farbe gehört nicht zu FrameworkElement; der Style kann sie "
            "nicht setzen.");
    falsch->Setters.Clear(); // still open
    falsch->Versiegle();
}

TEST(Style, WeistFalschesZurueck) {
    auto neu = [](const Typ& typ, Ref<Style> grund) { return Neu<Style>(typ, grund); };
    auto grund = Neu<Style>(Sonderfeld::Klasse());
    EXPECT_EQ(Fehlertext([&] { neu(UIElement::Klasse(), nullptr); }),
              "ArgumentException targetType: UIElement ist kein FrameworkElement.");
    EXPECT_EQ(Fehlertext([&] { neu(Feld::Klasse(), grund); }),
              "ArgumentException basedOn: Der Grund-Style für Sonderfeld passt nicht auf Feld.");
    for (int i = 2; i <= 32; i++)
        grund = neu(Sonderfeld::Klasse(), grund);
    EXPECT_EQ(Fehlertext([&] { neu(Sonderfeld::Klasse(), grund); }),
              "ArgumentException basedOn: Die BasedOn-Kette ist länger als 32.");

    EXPECT_EQ(Fehlertext([&] { grund->Setze(UIElement::IsFocusedProperty, true); }),
              "ArgumentException eigenschaft: UIElement.IsFocused ist nur lesbar und kann nicht von einem "
              "Style gesetzt werden.");
    EXPECT_EQ(Fehlertext([&] { grund->Setze(Feld::FarbeProperty, -1); }),
              "ArgumentException wert: Der Wert „-1“ ist für Feld.Farbe ungültig.");
    EXPECT_EQ(Fehlertext([&] { grund->Triggers.Add(nullptr); }),
              "ArgumentNullException item: Der Wert darf nicht fehlen.");
}

TEST(Trigger, OhneBedingungGreiftKeiner) {
    auto feld = Neu<Feld>();
    EXPECT_FALSE(Neu<Trigger>()->IstAktiv(*feld));
    EXPECT_TRUE(Neu<Trigger>()->Und(Feld::UeberProperty, false)->IstAktiv(*feld)); // by its default
}

TEST(Trigger, DieSichSelbstAufhebenHoerenAuf) {
    auto feld = Neu<Feld>();
    auto stil = Neu<Style>(Feld::Klasse());
    for (bool wert : {false, true}) {
        auto trigger = Neu<Trigger>()->Und(Feld::UeberProperty, wert);
        trigger->Setters.Add({Feld::UeberProperty, !wert});
        stil->Triggers.Add(trigger);
    }
    auto zustand = Neu<StilZustand>(*feld, stil, Vorrang::Style, Vorrang::Trigger);
    feld->zustand = zustand.get();
    EXPECT_EQ(Fehlertext([&] { zustand->Wende(); }),
              "InvalidOperationException: Die Trigger des Styles für Feld lösen einander über 16 Stufen aus; "
              "die weitere Auswertung entfällt.");
}

/// The first write of a style makes the element drop it.
TEST(StilZustand, DarfMittenImSchreibenEnden) {
    auto feld = Neu<Feld>();
    feld->SetGedrueckt(true);
    auto zustand = Neu<StilZustand>(*feld, Mehrstufig(), Vorrang::Style, Vorrang::Trigger);
    feld->Abonniere(Feld::FarbeProperty, [&] {
        if (auto alter = std::exchange(zustand, nullptr))
            alter->Loese(nullptr);
    });
    zustand->Wende();
    EXPECT_FALSE(feld->IstGesetzt(Feld::FarbeProperty));
    EXPECT_FALSE(feld->IstGesetzt(Feld::WidthProperty));
}

/// One bad value keeps no other from being written.
TEST(StilZustand, EinFehlerHaeltDieAnderenNichtAuf) {
    auto feld = Neu<Feld>();
    feld->Abonniere(Feld::FarbeProperty, [] { throw InvalidOperationException(u"böse"); });
    auto zustand = Neu<StilZustand>(*feld, Mehrstufig(), Vorrang::Style, Vorrang::Trigger);
    EXPECT_EQ(Fehlertext([&] { zustand->Wende(); }), "InvalidOperationException: böse");
    EXPECT_EQ(feld->Width(), 10);
}

/// Applications may put anything under the key of a theme.
TEST(Setter, UnbrauchbaresAusDenRessourcenGiltNicht) {
    constexpr static RessourcenSchluessel<int> schluessel{u"Test.Farbe"};
    const auto stil = Neu<Style>(Feld::Klasse())->Setze(Feld::FarbeProperty, schluessel);
    const auto theme = Neu<Theme>(u"Test");
    auto feld = Neu<Feld>();
    feld->SetTheme(theme);
    feld->Resources().Setze(schluessel, -1);
    feld->SetStyle(stil);
    EXPECT_FALSE(feld->IstGesetzt(Feld::FarbeProperty));
    theme->Ressourcen->Setze(schluessel, 3);
    feld->SetStyle(nullptr);
    feld->SetStyle(stil);
    EXPECT_EQ(feld->Farbe(), 3);
}

} // namespace
} // namespace Tervan::UI
