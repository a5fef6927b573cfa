#include "ui/text/Standardtexte.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

TEST(Standardtexte, SindDeutschBisEinerUmschaltet) {
    EXPECT_EQ(Standardtexte::Sprache(), u"de");
    EXPECT_EQ(Standardtexte::Text(Standardtext::ZeileBis), u"Zeile (1\u2013{0})");
    EXPECT_EQ(Standardtexte::Text(Standardtext::UngueltigerWert), u"\u201E{0}\u201C ist kein gültiger Wert.");
    EXPECT_EQ(Standardtexte::Text(Standardtext(140)), u"Navigator");
    for (int ausserhalb : {142, 255})
        EXPECT_EQ(Standardtexte::Text(Standardtext(ausserhalb)), u"");

    int gemeldet = 0;
    const Rueckruf<> zaehle = [&] { gemeldet++; };
    Standardtexte::SpracheGeaendert += zaehle;
    Standardtexte::SetzeSprache(u"rm");
    EXPECT_EQ(Standardtexte::Sprache(), u"de");
    Standardtexte::SetzeSprache(u"en");
    EXPECT_EQ(Standardtexte::Text(Standardtext::UngueltigerWert), u"\"{0}\" is not a valid value.");
    Standardtexte::SetzeSprache(u"de");
    Standardtexte::SpracheGeaendert -= zaehle;
    EXPECT_EQ(gemeldet, 2);
}

/// A translation that lost its "{1}" would drop what the caller wants to say.
TEST(Standardtexte, HabenInAllenSprachenDieselbenLuecken) {
    const auto luecken = [](const std::u16string& text) {
        return std::pair(text.find(u"{0}") != text.npos, text.find(u"{1}") != text.npos);
    };
    for (auto code : {u"en", u"fr", u"it"})
        for (int i = 0; i <= 140; i++) {
            Standardtexte::SetzeSprache(u"de");
            const auto deutsch = luecken(Standardtexte::Text(Standardtext(i)));
            Standardtexte::SetzeSprache(code);
            const auto text = Standardtexte::Text(Standardtext(i));
            EXPECT_TRUE(!text.empty() && luecken(text) == deutsch) << i;
        }
    Standardtexte::SetzeSprache(u"de");
}

} // namespace
} // namespace Tervan::UI::Controls
