/*
 * Tests the limits of Fundbuch with books so small that the second or third entry already goes
 * beyond them.
 */
#include "larix/dokument/Fundbuch.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

struct Namensbereich : Objekt {};

} // namespace

TEST(Fundbuch, NimmtJedenFundEinmalBisZurGrenze) {
    Fundbuch buch(2, 1);
    buch.Neu({.Art = FundArt::Typ, .Ort = {3, 7}, .Text = u"erster"});
    // Same kind and place as the first, so it is dropped and does not count towards the limit of
    // 2. The Name after it differs in kind and is kept.
    buch.Neu({.Art = FundArt::Typ, .Ort = {3, 7}, .Text = u"zweiter"});
    buch.Neu({.Art = FundArt::Name, .Ort = {3, 7}});
    ASSERT_EQ(buch.Funde().size(), 2u);
    EXPECT_EQ(buch.Funde()[0].Text, u"erster");
    EXPECT_FALSE(buch.Voll() || buch.Abgeschnitten());

    buch.Neu({.Art = FundArt::Name, .Ort = {3, 8}});
    EXPECT_EQ(buch.Funde().size(), 2u);
    EXPECT_TRUE(buch.Voll() && buch.Abgeschnitten());
}

TEST(Fundbuch, ZaehltElementeUndBereiche) {
    Fundbuch buch(2, 1);
    buch.Element({.Ort = {1, 2}});
    EXPECT_FALSE(buch.Abgeschnitten());
    buch.Element({.Ort = {1, 3}});
    EXPECT_EQ(buch.Elemente().size(), 1u);
    EXPECT_TRUE(buch.Abgeschnitten());
    EXPECT_FALSE(buch.Voll());

    Ref<Objekt> a = Neu<Namensbereich>(), b = Neu<Namensbereich>();
    EXPECT_EQ(buch.Bereich(a), 1);
    EXPECT_EQ(buch.Bereich(b), 2);
    EXPECT_EQ(buch.Bereich(a), 1);
    // Scopes share the limit of finds, here 2, so a third object gets 0. Below, a limit of -1
    // counts as 0 and refuses even the first.
    EXPECT_EQ(buch.Bereich(Neu<Namensbereich>()), 0);
    EXPECT_EQ(Fundbuch(-1, 200'000).Bereich(a), 0);
}
