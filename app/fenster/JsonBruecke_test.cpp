#include "app/fenster/JsonBruecke.h"

#include "basis/objekte/Kiste.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {
namespace {

TEST(JsonBruecke, HinUndZurueck) {
    const std::string text = R"({"a":"x","b":[1,2.5,true,null,{"c":{}}],"d":-9007199254740993})";
    EXPECT_EQ(JsonBruecke::Roh(JsonBruecke::Wandle(Json::Lies(text)).get()).Schreibe(), text);

    Json tief = Json::Objekt{};
    for (int i = 0; i < 32; i++)
        tief = Json::Liste{tief};
    EXPECT_NO_THROW(JsonBruecke::Roh(JsonBruecke::Wandle(tief).get()));
    EXPECT_THROW(JsonBruecke::Roh(JsonBruecke::Wandle(Json::Liste{tief}).get()), ArgumentException);
}

TEST(JsonBruecke, SetztAnPfaden) {
    const auto wurzel = Neu<JsonBruecke::LarixObjekt>();
    const struct {
        const char16_t* Pfad;
        const char* Wert;
        bool Geht;
        const char* Danach;
    } schritte[] = {
        {u"a.b.c", "1", true, R"({"a":{"b":{"c":1}}})"}, {u"a.b", "2", true, R"({"a":{"b":2}})"},
        {u"a.b.c", "3", true, R"({"a":{"b":{"c":3}}})"}, {u"a..c", "4", false, R"({"a":{"b":{"c":3}}})"},
        {u"", "5", false, R"({"a":{"b":{"c":3}}})"},     {u"", R"({"d":[]})", true, R"({"a":null,"d":[]})"},
    };
    for (const auto& [pfad, wert, geht, danach] : schritte) {
        EXPECT_EQ(JsonBruecke::Setze(*wurzel, pfad, JsonBruecke::Wandle(Json::Lies(wert))), geht);
        EXPECT_EQ(JsonBruecke::Roh(wurzel.get()).Schreibe(), danach);
    }
}

} // namespace
} // namespace Tervan::Studio::App
