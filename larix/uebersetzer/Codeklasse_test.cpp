/*
 * Checks the lookups on a class Seite and a class Basis, both given as C# text. Seite doesn't name
 * Basis as its base there, so Geerbt and Zahl are found only by way of SetzeBasis.
 */
#include "larix/uebersetzer/Codeklasse.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

TEST(Codeklasse, KenntEigenesUndGeerbtes) {
    const auto projekt = CSharp::Compilation::Create(
        u"P",
        {CSharp::SyntaxTree::ParseText(
            u"namespace N { public class Basis { protected void Geerbt() { } private void "
            u"Verborgen() { } public int Zahl { get; set; } }\n"
            u"partial class Seite { Seite() { } void Klick() { } static void Fest() { } } }")},
        {});
    Codeklasse klasse(*projekt);
    klasse.Nenne(u"N.Seite");
    klasse.SetzeBasis(Typkunde::Zu(*projekt).Finde(u"N.Basis"));
    EXPECT_EQ(klasse.Namensraum(), u"N");
    EXPECT_EQ(klasse.Name(), u"Seite");
    EXPECT_TRUE(klasse.HatKonstruktor());
    for (const char16_t* methode : {u"Klick", u"Geerbt"})
        EXPECT_TRUE(klasse.FindeMethode(methode, false)) << NachUtf8(methode);
    // Fest is static, Verborgen is private in the base, Zahl is a property, and the last one isn't
    // an identifier.
    for (const char16_t* keine : {u"Fest", u"Verborgen", u"Zahl", u"Fehlt", u"kein Name"})
        EXPECT_FALSE(klasse.FindeMethode(keine, false)) << NachUtf8(keine);
    EXPECT_TRUE(klasse.FindeMethode(u"Fest", true));
    for (const char16_t* name : {u"Klick", u"Zahl", u"Seite", u"InitializeComponent"})
        EXPECT_TRUE(klasse.HatMitglied(name)) << NachUtf8(name);
    // A private member of the base leaves its name free for a new field.
    EXPECT_FALSE(klasse.HatMitglied(u"Verborgen"));
}
