/*
 * Checks who wins when two extensions declare the same thing, and how a file finds its language.
 * The first test fills a register with two manifests that clash; the second one teaches it about
 * files without an ending.
 */
#include "app/kern/SprachRegister.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

TEST(SprachRegister, WerZuerstKommt) {
    Manifest a{.Id = u"a"}, b{.Id = u"b"};
    a.Beitraege.Sprachen = {{.Id = u"larix", .Name = u"Larix", .Endungen = {u"larix", u"lx"}}};
    // The second larix is refused with its ending neu. Of z, only the ending lx is refused; z
    // itself and gz stay.
    b.Beitraege.Sprachen = {{.Id = u"larix", .Endungen = {u"neu"}}, {.Id = u"z", .Endungen = {u"lx", u"gz"}}};
    auto sprachen = Neu<SprachRegister>();
    EXPECT_TRUE(sprachen->Trage(a).empty());
    EXPECT_EQ(
        sprachen->Trage(b),
        (std::vector<std::u16string>{u"Die Sprache „larix“ meldet schon „a“ an; die von „b“ wird übergangen.",
                                     u"Die Endung .lx gehört schon zu „larix“; „b“ (z) bekommt sie nicht."}));
    // Endings ignore case, only the last dot counts, and a dot in a folder's name doesn't.
    struct {
        const char16_t* pfad;
        const char16_t* sprache;
    } faelle[] = {
        {u"C:\\Projekte\\Seite.LARIX", u"larix"},
        {u"dir/sub.d/seite.lx", u"larix"},
        {u"a.tar.gz", u"z"},
        {u".gz", u"z"},
        {u"x.neu", nullptr},
        {u"a.gz/x", nullptr},
        {u"x.", nullptr},
        {u"", nullptr},
    };
    for (auto& f : faelle) {
        auto* sprache = sprachen->NachPfad(f.pfad);
        EXPECT_EQ(sprache ? sprache->Id : u"", f.sprache ? f.sprache : u"");
    }
    EXPECT_EQ(*sprachen->Erweiterung(u"larix"), u"a");
    // Unlike endings, ids heed case.
    EXPECT_EQ(sprachen->Erweiterung(u"Larix"), nullptr);
    // z has no name, so its id stands in: Larix and z make Larixz.
    EXPECT_EQ(sprachen->Anzeigename(u"larix") + sprachen->Anzeigename(u"z"), u"Larixz");
}

TEST(SprachRegister, OhneEndung) {
    Manifest a{.Id = u"a"};
    a.Beitraege.Sprachen = {{.Id = u"cpp", .Endungen = {u"h"}, .Kennworte = {u"c++"}},
                            {.Id = u"py", .Endungen = {u"py"}}};
    const auto sprachen = Neu<SprachRegister>();
    sprachen->Trage(a);
    const auto id = [](const SprachBeitrag* sprache) { return sprache ? sprache->Id : u""; };
    // A known ending wins over the first line.
    EXPECT_EQ(id(sprachen->NachText(u"/i/a.py", u"# -*- C++ -*-\n")), u"py");
    EXPECT_EQ(id(sprachen->NachText(u"/i/README", u"Text\n-*- C++ -*-\n")), u"");
    EXPECT_EQ(id(sprachen->NachText(u"/i/optional", u"// <optional> -*- C++ -*-\n")), u"cpp");
    // NachText has remembered what it found, so the path alone is now enough.
    EXPECT_EQ(id(sprachen->NachPfad(u"/i/optional")), u"cpp");
    sprachen->MerkeZiel(u"/i/QString", u"cpp");
    sprachen->MerkeZiel(u"/i/a.txt", u"cpp");
    // Only QString was remembered; a.txt adds nothing to the sum.
    EXPECT_EQ(id(sprachen->NachPfad(u"/i/QString")) + id(sprachen->NachPfad(u"/i/a.txt")), u"cpp");
}

} // namespace Tervan::Studio
