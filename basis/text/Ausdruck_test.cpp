/*
 * Checks regular expressions from the outside: which hits they find, what groups and templates
 * yield, why a pattern is refused and when a search gives up. A pattern goes through Baue, which
 * throws if it is refused; Alle then walks a text and writes the hits into one string to compare.
 * Cases that set Linear go to the engine that follows all ways at once, the others to the one that
 * tries them in turn.
 */
#include "basis/text/Ausdruck.h"

#include "basis/proben/Testfehler.h"
#include "basis/zahlen/Uhr.h"

#include <gtest/gtest.h>

namespace Tervan {
namespace {

// Throws the reason instead of returning nothing, so a mistyped pattern fails its test with an
// explanation and callers can use the result at once.
Ausdruck Baue(std::u16string_view muster, const Ausdruck::Regeln& regeln = {}) {
    std::u16string grund;
    auto ausdruck = Ausdruck::Baue(muster, regeln, &grund);
    if (!ausdruck)
        throw ArgumentException(grund, std::u16string(muster));
    return *ausdruck;
}

// The angle brackets make an empty hit visible as <>. Group 0 is the whole hit, so it can be read
// without asking whether it took part.
std::u16string Alle(const Ausdruck& ausdruck, std::u16string_view text, size_t ab = 0) {
    std::u16string alle;
    Suchlauf lauf(ausdruck, text, ab);
    while (auto* treffer = lauf.Weiter())
        alle += u"<" + std::u16string(*treffer->Gruppe(0)) + u">";
    return alle;
}

} // namespace

TEST(Ausdruck, BeideWerkeFindenDasselbe) {
    // With a* on the second text the walk finds nothing before b, then aa, then nothing before the
    // face and nothing at the end. That makes four hits, because the pair is stepped over as one
    // character.
    struct {
        const char16_t *muster, *text, *alle;
        bool egal = false;
    } faelle[] = {
        {u"\\w+", u"Größe 12, 😀x", u"<Größe><12><x>"},
        {u"a*", u"baa😀", u"<><aa><><>"},
        {u"GRÖßE|ärger", u"größe ÄRGER", u"<größe><ÄRGER>", true},
        {u"[^\\s(]+\\s*$", u"f(x) ende\xA0", u"<ende\xA0>"},
        {u"[]\\d]+", u"a]1]b", u"<]1]>"},
        {u"\\w+\\(.*\\) {|^};?$|x{}|{\\d,}", u"f(a) { x{} {1,}",
         u"<f(a) {><x{}><{1,}>"}, // braces that count nothing
        {u"[^[{&&]{1,2}\\p{L}[[:digit:]}]", u"[&ab1 -cd}", u"<ab1><-cd}>"},
    };
    for (bool linear : {false, true})
        for (auto& f : faelle)
            EXPECT_EQ(Alle(Baue(f.muster, {.GrossKleinEgal = f.egal, .Linear = linear}), f.text), f.alle)
                << NachUtf8(f.muster) << linear;
}

TEST(Ausdruck, LiestMeldungenEinesUebersetzers) {
    auto muster =
        Baue(u"^\\s*(?:\\d+>)?(?<datei>[^\\s(][^(]*?)\\((?<zeile>\\d+)(?:,(?<spalte>\\d+))?(?:,\\d+,\\d+)?\\)"
             u"\\s*:\\s*(?<schwere>error|warning)\\s+(?<code>[\\w.-]*\\d+)\\s*:\\s*(?<meldung>.*?)"
             u"(?:\\s+\\[[^\\]]*\\])?\\s*$",
             {.GrossKleinEgal = true, .Linear = true});
    // The face before the later groups takes two units in UTF-16 but four bytes in UTF-8, so
    // wrongly converted places would shift the message.
    auto treffer = muster.Finde(u" 12>Öde 😀/a.cs(7): ERROR CS1002: „;“ fehlt [/x/y.csproj]");
    ASSERT_TRUE(treffer);
    EXPECT_EQ(treffer->Gruppe(u"datei"), u"Öde 😀/a.cs");
    EXPECT_EQ(treffer->Gruppe(u"spalte"), std::nullopt);
    EXPECT_EQ(treffer->Gruppe(u"meldung"), u"„;“ fehlt");
}

TEST(Ausdruck, ZeilenEndenAnJedemUmbruch) {
    Ausdruck::Regeln regeln{.Mehrzeilig = true};
    // CR LF is one break: $ holds before the CR, and no further line begins between the two.
    EXPECT_EQ(Alle(Baue(u"o+$", regeln), u"foo\r\nfo\rfooo\nfo"), u"<oo><o><ooo><o>");
    EXPECT_EQ(Alle(Baue(u"^\\w", regeln), u"ab\r\ncd\ref\ngh"), u"<a><c><e><g>");
}

TEST(Ausdruck, SiehtDenTextVorDemAnfang) {
    // The search begins at the first b, yet the look-behind still sees the a at 0. In the next
    // case the c at 1 has another c before it, so only the one at 3 stands at a word boundary.
    EXPECT_EQ(Alle(Baue(u"(?<=a)b|\\bc|^d"), u"ab ab", 1), u"<b><b>");
    EXPECT_EQ(Alle(Baue(u"\\bc"), u"cc c", 1), u"<c>");
    EXPECT_EQ(Alle(Baue(u"."), u"😀a", 1), u"<a>"); // never half a pair
    EXPECT_EQ(Alle(Baue(u"."), u"a", 5), u"");
}

TEST(Ausdruck, ErsatzFuelltGruppenEin) {
    std::u16string_view text = u"Länge=12";
    auto treffer = Baue(u"(?<name>\\w+)=(\\d+)(x)?").Finde(text);
    ASSERT_TRUE(treffer);
    EXPECT_EQ(treffer->Ersatz(u"$2=$1 ${name}${2} $0"), u"12=Länge Länge12 Länge=12");
    // Group 3 exists but took no part and becomes empty, while 4 is no group and stays as written.
    // So does a number too large for 32 bits.
    EXPECT_EQ(treffer->Ersatz(u"$$1 [$3] $4 $99999999999 ${x} ${ $"), u"$1 [] $4 $99999999999 ${x} ${ $");
    EXPECT_EQ(treffer->Gruppe(u"name"), u"Länge");
    EXPECT_EQ(treffer->Gruppe(3), std::nullopt);
    EXPECT_EQ(treffer->Gruppe(u"fehlt"), std::nullopt);
}

TEST(Ausdruck, FalscheMusterWerdenErklaert) {
    std::u16string grund;
    for (auto muster : {u"(", u"\\", u"\\x{", u"[a", u"a{2,1}", u"*", u"(?<=a+)b"}) {
        EXPECT_FALSE(Ausdruck::Baue(muster, {}, &grund)) << NachUtf8(muster);
        EXPECT_FALSE(Ausdruck::Baue(muster, {.Linear = true}, &grund)) << NachUtf8(muster);
    }
    EXPECT_FALSE(Ausdruck::Baue(u"(a)\\1", {.Linear = true}, &grund));
    EXPECT_EQ(grund, u"ungültig bei „\\1“");
    // Valid but costly: 900 groups make the factor 950 in the linear engine's estimate, so 158
    // instructions already pass its bound of 150,000.
    std::u16string tief = std::u16string(900, u'(') + u"a";
    for (int i = 0; i < 900; i++)
        tief += u"+)";
    EXPECT_FALSE(Ausdruck::Baue(tief, {.Linear = true}, &grund));
    EXPECT_EQ(grund, u"zu aufwendig");
}

TEST(Ausdruck, EndloseSuchenHoerenAuf) {
    std::u16string text(2'000'000, u'a');
    Ausdruck::Regeln regeln{.Frist = 50};
    // Too many ways; the square of the length; one slow hit after another; more ways than memory.
    for (auto muster : {u"(a+)+b", u"(?>a*)b", u"(?=(?:a{1,12}){1,4}b)|a", u"(?:a|c)*b"}) {
        auto beginn = JetztMs();
        EXPECT_EQ(Fehlertext([&] { Alle(Baue(muster, regeln), text); }),
                  "TimeoutException: Der reguläre Ausdruck braucht zu lange.")
            << NachUtf8(muster);
        EXPECT_LT(JetztMs() - beginn, 5000) << NachUtf8(muster);
    }
    // The pattern that ran out of time above simply finds no b here, without an exception.
    auto beginn = JetztMs();
    EXPECT_FALSE(Baue(u"(a+)+b", {.Linear = true}).Finde(text));
    EXPECT_LT(JetztMs() - beginn, 5000);
}

} // namespace Tervan
