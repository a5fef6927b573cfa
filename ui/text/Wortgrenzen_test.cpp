#include "ui/text/Wortgrenzen.h"

#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <sstream>
#include <unicode/brkiter.h>

namespace Tervan::UI::Controls::Wortgrenzen {
namespace {

int64_t Schritte = 0;

// Each line is a text with ÷ at every edge; here they make one, so that every search meets foreign
// neighbours.
TEST(Wortgrenzen, ZeichenVorwaertsUndRueckwaerts) {
    std::filesystem::path hier(Testdaten);
    std::ifstream datei((hier / "../../../basis/testdaten/GraphemeBreakTest.txt").lexically_normal());
    std::u16string text;
    std::vector<int32_t> grenzen;
    for (std::string zeile; std::getline(datei, zeile); text += u'\n') {
        std::istringstream worte(zeile);
        for (std::string wort; worte >> wort;)
            if (wort == "÷")
                grenzen.push_back(static_cast<int32_t>(text.size()));
            else if (wort != "×")
                HaengeSkalarAn(text, std::stoul(wort, nullptr, 16));
        if (text.ends_with(u'\r')) // joins the line feed
            text += u'x', grenzen.push_back(static_cast<int32_t>(text.size()));
    }
    ASSERT_GT(grenzen.size(), 2000u);
    grenzen.push_back(static_cast<int32_t>(text.size()));
    for (size_t i = 1; i < grenzen.size(); i++) {
        EXPECT_EQ(NaechsteGrenze(text, grenzen[i - 1]), grenzen[i]);
        EXPECT_EQ(VorigeGrenze(text, grenzen[i], Schritte), grenzen[i - 1]);
    }
}

// Of letters, digits, marks and spaces the two agree what a word is.
TEST(Wortgrenzen, WorteWieIcu) {
    UErrorCode fehler = U_ZERO_ERROR;
    std::unique_ptr<icu::BreakIterator> icu(icu::BreakIterator::createWordInstance("de", fehler));
    ASSERT_TRUE(U_SUCCESS(fehler));
    std::mt19937 zufall(1);
    const std::u16string zeichen[] = {u"a", u"ß", u"Ж", u"ω", u"e\x301", u"7", u"_", u"𐐷", u" ", u" "};
    for (int lauf = 0; lauf < 200; lauf++) {
        std::u16string text;
        for (int i = 0; i < 60; i++)
            text += zeichen[zufall() % std::size(zeichen)];
        const icu::UnicodeString gelesen(false, text.data(), static_cast<int32_t>(text.size()));
        icu->setText(gelesen); // keeps no copy
        int32_t ende = static_cast<int32_t>(text.size());
        for (int32_t ort = 0; ort < ende; ort = NaechsteGrenze(text, ort)) {
            int32_t bis = icu->following(ort), von = icu->preceding(bis);
            if (text[ort] == u' ')
                continue; // a run of them is one word here
            EXPECT_EQ(WortBei(text, ort, Schritte), (Textbereich{von, bis}));
            EXPECT_EQ(VorigesWort(text, bis, Schritte), von);
            size_t naechstes = text.find_first_not_of(u' ', static_cast<size_t>(bis));
            EXPECT_EQ(NaechstesWort(text, ort, Schritte), naechstes == text.npos ? ende : naechstes);
        }
    }
}

TEST(Wortgrenzen, SatzzeichenUndZeilen) {
    struct {
        std::u16string_view text;
        int32_t ort, naechstes, voriges;
        Textbereich wort;
    } faelle[] = {
        {u"a, b", 1, 3, 0, {1, 2}},     {u"ab\r\ncd", 2, 4, 0, {0, 2}},
        {u"ab\r\ncd", 4, 6, 2, {4, 6}}, {u"ab  \ncd", 2, 4, 0, {2, 4}},
        {u"a\n  cd", 4, 6, 2, {4, 6}},  {u"a\n\nb", 2, 3, 1, {2, 2}}, // an empty line has no word
        {u"a\n", 2, 2, 1, {2, 2}},      {u"a\r\n\r\nb", 4, 5, 3, {3, 3}},
        {u"ab c", 99, 4, 3, {3, 4}},    {u"ab c", -5, 3, 0, {0, 2}},
        {u"", 0, 0, 0, {0, 0}},
    };
    for (auto& f : faelle) {
        SCOPED_TRACE(NachUtf8(f.text) + " " + std::to_string(f.ort));
        EXPECT_EQ(NaechstesWort(f.text, f.ort, Schritte), f.naechstes);
        EXPECT_EQ(VorigesWort(f.text, f.ort, Schritte), f.voriges);
        EXPECT_EQ(WortBei(f.text, f.ort, Schritte), f.wort);
    }
}

} // namespace
} // namespace Tervan::UI::Controls::Wortgrenzen
