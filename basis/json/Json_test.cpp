/*
 * Checks Json as a whole: reading and writing back, numbers at the limits of their types, access
 * to missing things, repeated names, halves of surrogate pairs, places of errors and changes to a
 * value. Most tests read a short text and compare values or the exact text written again.
 */
#include "basis/json/Json.h"

#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Json, HinUndZurueck) {
    // Written back byte for byte, so -0, 1.50, 1e3 and the number above int64_t must keep their
    // digits.
    const char* text =
        R"({"a":[1,-0,1.50,1e3,18446744073709551615,-9223372036854775808],"ä\"\\\n":{"x":null,"y":true},"z":""})";
    Json wert = Json::Lies(text);
    EXPECT_EQ(wert.Schreibe(), text);
    EXPECT_EQ(Json::Lies(wert.SchreibeEingerueckt()), wert);
    EXPECT_EQ(Json(Json::Objekt{{u"a", Json::Liste{1, u"b"}}, {u"c", Json::Objekt()}}).SchreibeEingerueckt(),
              "{\n  \"a\": [\n    1,\n    \"b\"\n  ],\n  \"c\": {}\n}");
}

TEST(Json, ZahlenNurWennSiePassen) {
    // The second number is 2^63, one too many for int64_t but fine for uint64_t and exact as a
    // double. 1e400 is too large for a double and gives nothing, while 1e-400 becomes 0.
    Json zahlen = Json::Lies("[9223372036854775807, 9223372036854775808, 2.0, 1e400, 300, -1, 1e-400]");
    EXPECT_EQ(zahlen[0].AlsGanzzahl(), INT64_MAX);
    EXPECT_EQ(zahlen[0].AlsGanzzahl<int32_t>(), std::nullopt);
    EXPECT_EQ(zahlen[1].AlsGanzzahl(), std::nullopt);
    EXPECT_EQ(zahlen[1].AlsGanzzahl<uint64_t>(), 9223372036854775808u);
    EXPECT_EQ(zahlen[1].AlsZahl(), 9223372036854775808.0);
    EXPECT_EQ(zahlen[2].AlsGanzzahl(), std::nullopt);
    EXPECT_EQ(zahlen[2].AlsZahl(), 2.0);
    EXPECT_EQ(zahlen[3].AlsZahl(), std::nullopt);
    EXPECT_EQ(zahlen[4].AlsGanzzahl<uint8_t>(), std::nullopt);
    EXPECT_EQ(zahlen[5].AlsGanzzahl<uint64_t>(), std::nullopt);
    EXPECT_EQ(zahlen[6].AlsZahl(), 0.0);
    EXPECT_EQ(Json(0.1).Schreibe(), "0.1");
    EXPECT_EQ(Json(UINT64_MAX).Schreibe(), "18446744073709551615");
    EXPECT_THROW(Json(std::numeric_limits<double>::infinity()), ArgumentException);
}

TEST(Json, FremdesFuehrtNieInsLeere) {
    Json wert = Json::Lies(R"({"a":{"b":[{"c":"d"}]}})");
    EXPECT_EQ(wert[u"a"][u"b"][0][u"c"].AlsText(), u"d");
    // A missing name or index yields an undefined value that can be asked further, so a chain
    // needs no checks in between.
    EXPECT_FALSE(wert[u"a"][u"x"][7][u"c"].IstDa());
    EXPECT_EQ(wert[u"a"].AlsText(), std::nullopt);
    EXPECT_TRUE(wert[u"a"].AlsListe().empty());
}

TEST(Json, DerLetzteGleicherNamenGilt) {
    EXPECT_EQ(Json::Lies(R"({"a":1,"b":2,"a":3,"a":4})").Schreibe(), R"({"a":4,"b":2})");
    std::string viele = "{";
    // 300 members share 100 names, enough to take the way that sorts. The last n7 is number 207,
    // and the order of first appearance has to remain. The comma after the last member needs the
    // lenient rules.
    for (int i = 0; i < 300; i++)
        viele += "\"n" + std::to_string(i % 100) + "\":" + std::to_string(i) + ",";
    Json wert = Json::Lies(viele + "}", {.Nachsichtig = true});
    ASSERT_EQ(wert.AlsObjekt().size(), 100u);
    EXPECT_EQ(wert.AlsObjekt()[99].Name, u"n99");
    EXPECT_EQ(wert[u"n7"].AlsGanzzahl(), 207);
}

TEST(Json, HalbePaareWerdenErsetzt) {
    // In order: a whole pair, a lone high half, a lone low half, an escaped backslash before plain
    // letters, and a high half before another escape.
    Json wert = Json::Lies(R"(["\ud83d\ude00", "\ud83d", "\udE00x", "\\ud83d", "\uD83D\n"])");
    EXPECT_EQ(wert, Json(Json::Liste{u"\U0001F600", u"\uFFFD", u"\uFFFDx", u"\\ud83d", u"\uFFFD\n"}));
    // Writing replaces a lone half too; the three bytes are U+FFFD in UTF-8.
    EXPECT_EQ(Json(std::u16string{u'a', char16_t(0xD800)}).Schreibe(), "\"a\xEF\xBF\xBD\"");
}

TEST(Json, FehlerNennenDieStelle) {
    struct {
        const char* text;
        int32_t zeile, spalte;
    } faelle[] = {
        {"", 1, 1},           {"{\"a\":1,}", 1, 8},  {"{\n \"ä\" 1}", 2, 6}, {"[1] 2", 1, 5},
        {"// x\n1", 1, 1},    {"[01]", 1, 3},        {"[\"\xFF\"]", 1, 3},   {"[\"abc", 1, 2},
        {"[\"a\nb\"]", 1, 2}, {"\"\\u12x4\"", 1, 4}, {"[[[[1]]]]", 1, 4},    {"[1.]", 1, 4},
        {"[1,", 1, 4},
    };
    // Comments are refused here, as Nachsichtig is not set, and Tiefe 3 makes the fourth bracket
    // fail. A text without an end is reported at its opening quote.
    for (auto& f : faelle) {
        try {
            Json::Lies(f.text, {.Tiefe = 3});
            ADD_FAILURE() << f.text;
        } catch (const JsonException& e) {
            EXPECT_EQ(e.Zeile(), f.zeile) << f.text << e.what();
            EXPECT_EQ(e.Spalte(), f.spalte) << f.text << e.what();
        }
    }
    EXPECT_EQ(Json::Lies("\xEF\xBB\xBF// x\n[1, /* y */ 2,]", {.Nachsichtig = true}).Schreibe(), "[1,2]");
}

TEST(Json, WerteWachsen) {
    Json wert;
    wert.Setze(u"a", 1);
    // An empty optional counts as undefined, so b does not show up in the text, whereas the
    // undefined entry of the list does as null.
    wert.Setze(u"b", std::optional<int32_t>());
    wert.Setze(u"c", Json::Liste{Json()});
    // Replaces the value where it stands: a stays before c.
    wert.Setze(u"a", u"x");
    EXPECT_EQ(wert.Schreibe(), R"({"a":"x","c":[null]})");
    // Nimm takes the value but leaves the member, which is why the first Entferne still finds
    // something.
    EXPECT_EQ(wert.Nimm(u"a").AlsText(), u"x");
    EXPECT_TRUE(wert.Entferne(u"a"));
    EXPECT_FALSE(wert.Entferne(u"a"));
}

} // namespace Tervan
