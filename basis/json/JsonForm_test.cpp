/*
 * Converts C++ values to Json and back, using an enum, a small struct and a struct that holds
 * text, a flag, an optional, a list, a map, the enum and raw Json. One test compares with exact
 * text in both directions; the other settles which odd input is tolerated and which throws.
 */
#include "basis/json/JsonForm.h"

#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>

namespace Tervan {

enum class Wetter : uint8_t { Sonne, Regen };
TERVAN_AUFZAEHLUNG(Wetter, Sonne, Regen)

struct Ort {
    std::u16string Name;
    TERVAN_VERBUND(Ort, Name)
};

struct Reise {
    std::u16string ZielOrt;
    bool Bald = false;
    std::optional<int32_t> Tage;
    std::vector<Ort> Halte;
    std::map<std::u16string, std::u16string> Gepaeck;
    Tervan::Wetter Wetter = Wetter::Sonne;
    Json Rest;
    TERVAN_VERBUND(Reise, ZielOrt, Bald, Tage, Halte, Gepaeck, Wetter, Rest)
};

TEST(JsonForm, HinUndZurueck) {
    // 1.50 has to come back with its zero, so Rest must keep the digits as read.
    Reise reise{
        u"Köln", true, 3, {{u"Bonn"}, {u""}}, {{u"Hut", u"rot"}}, Wetter::Regen, Json::Lies("[1.50]")};
    std::string text = R"({"zielOrt":"Köln","bald":true,"tage":3,"halte":[{"name":"Bonn"},{"name":""}],)"
                       R"("gepaeck":{"Hut":"rot"},"wetter":"Regen","rest":[1.50]})";
    EXPECT_EQ(NachJson(reise).Schreibe(), text);
    EXPECT_EQ(VonJson<Reise>(Json::Lies(text)), reise);
    // The empty optional and the undefined Json leave no member, whereas an empty text, list or
    // map is written.
    EXPECT_EQ(NachJson(Reise()).Schreibe(),
              R"({"zielOrt":"","bald":false,"halte":[],"gepaeck":{},"wetter":"Sonne"})");
}

TEST(JsonForm, NachsichtigMitFehlendemUndStrengMitFalschem) {
    auto lies = [](std::string_view text) { return VonJson<Reise>(Json::Lies(text)); };
    // Names are case-sensitive, null counts as the default, and 1 is the index of Regen.
    EXPECT_EQ(lies(R"({"ZielOrt":"x","zielOrt":null,"mehr":1,"wetter":1,"halte":[null]})"),
              (Reise{.Halte = {{}}, .Wetter = Wetter::Regen}));
    EXPECT_EQ(lies("null"), Reise());
    EXPECT_EQ(Fehlertext([&] { lies(R"({"halte":[{"name":7}]})"); }),
              "FormatException: „halte“: „name“: Der Wert hat die falsche Art.");
    // 3000000000 does not fit int32_t, and index 2 is one past Regen.
    for (auto text : {R"({"tage":2.5})", R"({"tage":3000000000})", R"({"halte":{}})",
                      R"({"wetter":"Schnee"})", R"({"wetter":2})", "[]"})
        EXPECT_THROW(lies(text), FormatException) << text;
}

} // namespace Tervan
