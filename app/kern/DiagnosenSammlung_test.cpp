/*
 * Checks what replaces what, which documents are reported as changed, and how the two limits cut.
 * Both tests count through Alle(), so they see what is stored and not just what was returned.
 */
#include "app/kern/DiagnosenSammlung.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

namespace {

Global::Lsp::Diagnosenliste Liste(std::u16string uri, size_t anzahl) {
    return {.Uri = std::move(uri), .Diagnostics = std::vector<Global::Lsp::Diagnostic>(anzahl)};
}

size_t Anzahl(const DiagnosenSammlung& sammlung) {
    size_t anzahl = 0;
    for (const auto& funde : sammlung.Alle())
        anzahl += funde->size();
    return anzahl;
}

} // namespace

TEST(DiagnosenSammlung, ErsetztJeDokumentUndQuelle) {
    auto sammlung = Neu<DiagnosenSammlung>();
    std::vector<std::u16string> geaendert;
    sammlung->Geaendert += [&](const std::u16string& uri) { geaendert.push_back(uri); };

    auto liste = Liste(u"file:///a%20b", 2);
    liste.Diagnostics[0] = {.Severity = 7, .Code = u"", .Message = u"m"};
    sammlung->Setze(u"c", liste);
    // The four findings fall into three documents. SetzeQuelle overwrites the "?" with make.
    sammlung->SetzeQuelle(
        u"make",
        {{.Uri = u"file:///x"}, {}, {.Uri = u"file:///a b", .Sprache = u"?"}, {.Uri = u"file:///x"}});
    // Two from c and one from make: the path is resolved and %20 equals a space. Upper case stays
    // different, as shown below.
    EXPECT_EQ(sammlung->Von(u"file:///x/../a b").size(), 3u);
    EXPECT_EQ(sammlung->Von(u"file:///a%20b")[0],
              (SprachDiagnose{u"file:///a%20b", u"c", {}, DiagnoseSchwere::Meldung, std::nullopt, u"m"}));
    EXPECT_EQ(Anzahl(*sammlung), 6u);
    EXPECT_TRUE(sammlung->Von(u"file:///A%20B").empty());

    sammlung->Setze(u"c", Liste(u"file:///a%20b", 0));
    // A list without a URI stores nothing and raises no event.
    sammlung->Setze(u"c", Liste(u"", 3));
    sammlung->SetzeQuelle(u"make", {{.Uri = u"file:///x"}});
    EXPECT_EQ(Anzahl(*sammlung), 1u);
    sammlung->LoescheSprache(u"make");
    EXPECT_TRUE(sammlung->Alle().empty());
    // Documents are kept in an unordered map, so the order of events within one call isn't fixed.
    std::ranges::sort(geaendert);
    EXPECT_EQ(geaendert,
              (std::vector<std::u16string>{u"", u"", u"file:///a b", u"file:///a b", u"file:///a%20b",
                                           u"file:///a%20b", u"file:///x", u"file:///x", u"file:///x"}));
}

TEST(DiagnosenSammlung, Grenzen) {
    auto sammlung = Neu<DiagnosenSammlung>();
    auto viele = Liste(u"a", 12'000);
    viele.Verworfen = 3;
    // 12,000 less the 10,000 that fit, plus the 3 dropped earlier.
    EXPECT_EQ(sammlung->Setze(u"c", viele), 2'003);
    for (auto uri : {u"b", u"c", u"d"})
        EXPECT_EQ(sammlung->Setze(u"c", Liste(uri, 10'000)), 0);
    EXPECT_EQ(sammlung->Setze(u"c", Liste(u"e", 5'000)), 0);
    // 45,000 are held by now, so only half of these find room. Together with the 2,003 that makes
    // 7,003.
    EXPECT_EQ(sammlung->Setze(u"c", Liste(u"f", 10'000)), 5'000);
    EXPECT_EQ(sammlung->Setze(u"c", Liste(u"a", 10'000)), 0);
    EXPECT_EQ(Anzahl(*sammlung), 50'000u);
    EXPECT_EQ(sammlung->Gekuerzt(), 7'003);
}

} // namespace Tervan::Studio
