/*
 * Checks what the program knows about its classes at run time: finding a type by name, making an
 * object of it, and reaching its members without knowing the C++ class. Members come in two kinds,
 * plain ones and registered properties, and Glied and HatEigenschaft look up one kind each. Values
 * go through the plain ones as boxed objects, so a wrong type shows itself as an exception when
 * the test runs.
 */
#include "basis/objekte/Klassenliste.h"
#include "ui/layout/Panel.h"
#include "ui/vorlagen/Border.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

// The search goes from the class up to its bases, so the nearest member of that name wins; null
// when there is none.
const EinfachesGlied* Glied(const Typ& typ, std::u16string_view name) {
    for (const Typ* t = &typ; t; t = t->Basis())
        for (const EinfachesGlied& glied : t->EinfacheGlieder())
            if (glied.Name == name)
                return &glied;
    return nullptr;
}
bool HatEigenschaft(const Typ& typ, std::u16string_view name) {
    auto eigenschaften = TervanProperty<>::Fuer(typ);
    return std::any_of(eigenschaften.begin(), eigenschaften.end(),
                       [&](auto* eigenschaft) { return eigenschaft->Name() == name; });
}

TEST(Klassen, AuchUngenannteSindImProgramm) {
    const Typ* typ = Typ::Finde(u"FlexLayout"); // only markup asks for it
    ASSERT_TRUE(typ);
    EXPECT_EQ(typ, Typ::Finde(u"Tervan.UI.Layout.FlexLayout"));
    EXPECT_TRUE(HatEigenschaft(*typ, u"Direction"));
    EXPECT_EQ(typ->Erzeuge()->GetType(), *typ);
    EXPECT_EQ(typ->Inhalt(), u"Children"); // from its base

    // Two claims in one: a Panel has no attributes for the designer, and an unknown name gives
    // null rather than an exception.
    EXPECT_FALSE(Typ::Finde(u"Panel")->Ablage().size() || Typ::Finde(u"Gibtsnicht"));
    EXPECT_EQ(Typ::Finde(u"Ellipse")->Ablage(), uR"(Width="100" Height="60" Fill="#0078D4")");
    EXPECT_FALSE(Typ::Finde(u"Control")->Inhalt().size());
}

TEST(Klassen, DerInhaltIstEinGlied) {
    for (const Typ* typ : Typ::Alle())
        if (typ->IstErzeugbar() && !typ->Inhalt().empty()) {
            // Markup puts nested content into the member named here, so a name found in neither
            // kind would lead nowhere.
            EXPECT_TRUE(Glied(*typ, typ->Inhalt()) || HatEigenschaft(*typ, typ->Inhalt()))
                << testing::PrintToString(typ->VollerName());
        }
}

TEST(Klassen, EinfacheGliederNehmenWerteInKisten) {
    auto rahmen = Neu<Controls::Border>();
    const EinfachesGlied& kind = *Glied(rahmen->GetType(), u"Child");
    EXPECT_EQ(kind.Werttyp(), UIElement::Klasse());
    auto feld = Typ::Finde(u"Canvas")->Erzeuge();
    kind.Setze(*rahmen, feld);
    EXPECT_EQ(kind.Lies(*rahmen), feld);
    // A boxed number is no UIElement; the setter has to notice this itself, as its parameter
    // accepts any object.
    EXPECT_THROW(kind.Setze(*rahmen, Verpacke(1)), ArgumentException);

    const EinfachesGlied& kinder = *Glied(feld->GetType(), u"Children");
    kinder.Fuege(*feld, Neu<Controls::Border>());
    EXPECT_EQ(Als<Layout::Panel>(feld)->Children.Count(), 1);
    EXPECT_THROW(kinder.Fuege(*feld, Verpacke(1)), ArgumentException);

    int gerufen = 0;
    // The second call comes after Dispose and must not be counted, so the sum stays at 1.
    auto griff = Glied(rahmen->GetType(), u"Angeordnet")->Abonniere(*rahmen, [&] { gerufen++; });
    rahmen->Angeordnet();
    griff->Dispose();
    rahmen->Angeordnet();
    EXPECT_EQ(gerufen, 1);
}

TEST(Klassen, AufzaehlungenNennenIhreMitglieder) {
    const Typ& typ = TypVon<Layout::Orientation>();
    ASSERT_TRUE(typ.Mitglieder());
    // The name is given in lower case on purpose: reading must find Vertical all the same.
    auto zahl = typ.Mitglieder()->Lies(u"vertical");
    EXPECT_EQ(*Entpacke<Layout::Orientation>(typ.Mitglied(*zahl)), Layout::Orientation::Vertical);
}

} // namespace
} // namespace Tervan::UI
