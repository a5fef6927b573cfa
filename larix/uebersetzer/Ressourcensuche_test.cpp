/*
 * Checks the search with two nested frames and two dictionary files, one of which includes the
 * other: which declaration wins, what happens to an entry without a known type, and which keys are
 * listed as visible.
 */
#include "larix/uebersetzer/Ressourcensuche.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

// The key gets the same type as the resource, so a name unknown to the project makes both
// unresolvable.
WoerterbuchEintrag Eintrag(const char16_t* name, const char16_t* typ = u"N.T") {
    return {.Name = name, .Typ = typ, .SchluesselTyp = typ};
}

TEST(Ressourcensuche, NaeheresVerdecktFerneres) {
    const auto projekt = CSharp::Compilation::Create(
        u"P", {CSharp::SyntaxTree::ParseText(u"namespace N { public class T { } }")}, {});
    const std::vector<Woerterbuch> tabellen{
        {.Pfad = u"/p/Aussen.larix",
         .Klasse = u"N.Aussen",
         .Eintraege = std::vector{Eintrag(u"A"), Eintrag(u"Falsch", u"N.Fehlt")},
         .Quellen = std::vector<std::u16string>{u"/p/Innen.larix"}},
        {.Pfad = u"/p/Innen.larix",
         .Klasse = u"N.Innen",
         .Eintraege = std::vector{Eintrag(u"A"), Eintrag(u"B")}}};
    // The search keeps pointers into this array, so it has to be declared before it.
    const EquatableArray<Woerterbuch> alle(tabellen);
    Typkunde& kunde = Typkunde::Zu(*projekt);
    Ressourcensuche suche(alle, kunde, {});
    ASSERT_TRUE(suche.Tabelle(u"/p/Aussen.larix"));
    EXPECT_EQ(suche.InAndererSchreibung(u"/P/innen.larix"), suche.Tabelle(u"/p/Innen.larix"));

    Rahmen aussen;
    aussen.Ressourcen = std::make_unique<Ressourcen>();
    // Folge gives Aussen.larix before Innen.larix, which is why A comes from the former below.
    aussen.Ressourcen->Woerterbuecher.push_back(
        {.Variable = u"e0", .Dateien = suche.Folge(*suche.Tabelle(u"/p/Aussen.larix"))});
    Rahmen innen(aussen, nullptr);
    innen.Ressourcen = std::make_unique<Ressourcen>();
    // Sichtbare looks up the keys of Reihe in Eigene, so both have to be filled.
    innen.Ressourcen->Reihe = {u"B"};
    innen.Ressourcen->Eigene[u"B"] = {
        .Variable = u"e1", .Typ = kunde.Finde(u"N.T"), .SchluesselTyp = kunde.Finde(u"N.T")};

    EXPECT_EQ(suche.Suche(u"A", innen)->Datei, u"/p/Aussen.larix");
    EXPECT_EQ(suche.Suche(u"B", innen)->Variable, u"e1");
    EXPECT_EQ(suche.Suche(u"B", aussen)->Datei, u"/p/Innen.larix");
    // The entry exists, but N.Fehlt isn't declared. Ungeloest has to be read before the next Suche
    // resets it.
    EXPECT_FALSE(suche.Suche(u"Falsch", innen));
    EXPECT_EQ(suche.Ungeloest(), suche.Tabelle(u"/p/Aussen.larix"));
    std::u16string namen;
    for (const SchluesselInfo& s : suche.Sichtbare(innen).Alle())
        namen += s.Name + u":" + s.Datei + u" ";
    // The B of the inner frame has no file. The A and B of Innen.larix are hidden by nearer ones,
    // and Falsch is left out for want of a type.
    EXPECT_EQ(NachUtf8(namen), "B: A:/p/Aussen.larix ");
}

} // namespace
