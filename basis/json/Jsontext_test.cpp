/*
 * Sets or removes one member per case and compares the whole text, so that any unwanted change to
 * comments, spaces or line ends shows.
 */
#include "basis/json/Jsontext.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(JsontextTest, AendertNurWasGesetztWird) {
    const Json liste = Json::Liste{1, u"x"};
    // Covers Windows line ends, a comment with a comma and a bracket in it, a name written with an
    // escape, and repeated names. Removing a takes out both, and the comma after b stays.
    struct {
        std::string_view Vorher;
        const char16_t* Name;
        Json Wert;
        std::string_view Nachher;
    } const faelle[] = {
        {"{\n  // why\n  \"a\": 1.50, // and so on\n  \"b\": [1,   2]\n}\n", u"a", 2,
         "{\n  // why\n  \"a\": 2, // and so on\n  \"b\": [1,   2]\n}\n"},
        {"{\r\n\t\"a\": {\"b\": 1} // last\r\n}", u"b", liste,
         "{\r\n\t\"a\": {\"b\": 1}, // last\r\n\t\"b\": [\r\n\t  1,\r\n\t  \"x\"\r\n\t]\r\n}"},
        {"{\n    \"a\": 1, /* , } */\n}", u"b", true, "{\n    \"a\": 1, /* , } */\n    \"b\": true\n}"},
        {"{ /* none */ }", u"b", 1, "{ /* none */\n  \"b\": 1\n }"},
        {"{\"\\u0061:}\": \"\\\"//\", \"b\": 1}", u"a:}", nullptr, "{\"\\u0061:}\": null, \"b\": 1}"},
        {"{\n  \"a\": 1,\n  // of b\n  \"b\": 2, // this\n  \"a\": 3\n}",
         u"a",
         {},
         "{\n  // of b\n  \"b\": 2, // this\n}"},
        {"{\"a\": 1, \"a\": 2}", u"a", 3, "{\"a\": 1, \"a\": 3}"},
        {"{\"a\": 1}", u"b", {}, "{\"a\": 1}"},
    };
    for (const auto& fall : faelle) {
        Jsontext text{std::string(fall.Vorher)};
        // The same change is made to the parsed value, which the changed text must equal when read
        // again.
        Json soll = Json::Lies(fall.Vorher, {.Nachsichtig = true});
        text.Setze(fall.Name, fall.Wert);
        EXPECT_EQ(text.Text(), fall.Nachher);
        if (fall.Wert.IstDa())
            soll.Setze(fall.Name, fall.Wert);
        else
            soll.Entferne(fall.Name);
        EXPECT_EQ(Json::Lies(text.Text(), {.Nachsichtig = true}), soll) << fall.Nachher;
    }
    // Slashes inside a text are no comment, but one behind the object counts.
    EXPECT_FALSE(Jsontext(R"({"a": "//"})").HatKommentare());
    EXPECT_TRUE(Jsontext("{} // c").HatKommentare());
}

} // namespace Tervan
