/*
 * Tests the document store through its public calls, and the conversion of positions in
 * Schnappschuss. The fixture works on one URI, so opening it again within a test resets that
 * document. Random edits are compared with a plain string, and the limits are tried at and just
 * beyond their edge.
 */
#include "larix/server/Dokumentablage.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

#include <random>

namespace Tervan::UI::Larix::Sprachserver {
namespace {

using Teile = std::vector<Lsp::TextDocumentContentChangeEvent>;

class DokumentablageTest : public testing::Test {
protected:
    // Opens at version 5, so the first change that is accepted needs 6 or more.
    void Oeffne(std::u16string text) { ablage.Oeffne({u"file:///a", u"larix", 5, std::move(text)}); }
    void Aendere(int32_t version, Teile teile) {
        ablage.Aendere({{u"file:///a", version}, std::move(teile)});
    }
    const std::u16string& Text() { return ablage.Hole(u"file:///a")->Stand()->Text; }
    std::string Grund() { return NachUtf8(ablage.Hole(u"file:///a")->Unbrauchbar); }
    Dokumentablage ablage;
};

/// Against the simple way: the whole text, searched from its start each time.
TEST_F(DokumentablageTest, FolgtBeliebigenAenderungen) {
    // A fixed seed makes a failing run repeatable.
    std::mt19937 zufall(7);
    const auto bis = [&](size_t n) { return static_cast<int32_t>(zufall() % n); };
    const std::u16string_view stuecke[] = {
        u"a",    u"\r",     u"\n",
        u"\r\n", u"😀",      u"äö",
        u"",     u"\u2028", u"lang genug, um die Lücke zu sprengen, die ein neuer Text hat, oder?"};
    std::u16string soll = u"eins\r\nzwei\n😀drei";
    Oeffne(soll);
    for (int32_t version = 6; version < 3000; version++) {
        Teile teile;
        for (int i = bis(3); i >= 0; i--) {
            // Lines reach from 0 to 8 and characters from -1 to 11, so negative, reversed and far
            // too large positions all occur.
            const Lsp::Range bereich{{bis(9), bis(12) - 1}, {bis(9), bis(12)}};
            const std::u16string_view neu = stuecke[bis(std::size(stuecke))];
            teile.push_back({bereich, std::u16string(neu)});
            // Built anew for each part, since its range refers to the text after the parts before
            // it.
            const Schnappschuss stand(soll, 0, 0);
            const auto [von, nach] = std::minmax({stand.Offset(bereich.Start), stand.Offset(bereich.End)});
            soll.replace(von, nach - von, neu);
        }
        Aendere(version, teile);
        ASSERT_EQ(Text(), soll) << version;
    }
}

TEST_F(DokumentablageTest, GibtAufWasNichtMehrStimmt) {
    Oeffne(u"x");
    Aendere(5, {{{}, u"neu"}});
    EXPECT_EQ(
        Grund(),
        "Die Version 5 der Änderung steigt nicht über 5; bitte das Dokument schliessen und neu öffnen.");
    // Version 9 would be fine by itself, but the document was given up at the change before, so
    // the text stays "x".
    Aendere(9, {{{}, u"neu"}});
    EXPECT_EQ(Text(), u"x");

    Oeffne(u"x");
    Aendere(6, Teile(1001));
    EXPECT_EQ(
        Grund(),
        "Eine Änderung hatte 1001 Teile, erlaubt sind 1000; bitte das Dokument schliessen und neu öffnen.");

    Oeffne(std::u16string(8'388'608, u'x'));
    EXPECT_EQ(Grund(), "");
    // The text is exactly at the limit, and inserting one character at its start goes over it.
    Aendere(6, {{Lsp::Range{}, u"y"}});
    EXPECT_EQ(Grund(), "Das Dokument würde länger als 8388608 Zeichen; bitte schliessen und neu öffnen.");
    EXPECT_EQ(Text(), u"");
    ablage.MarkiereUnbrauchbar(u"file:///a", u"Andere.");
    EXPECT_TRUE(Grund().starts_with("Das Dokument würde")); // the first reason stays

    Oeffne(std::u16string(8'388'609, u'x'));
    EXPECT_EQ(Grund(), "Das Dokument hat 8388609 Zeichen, der Sprachserver nimmt höchstens 8388608; bitte "
                       "das Dokument schliessen und neu öffnen.");
    ablage.Schliesse(u"file:///a");
    EXPECT_EQ(ablage.Hole(u"file:///a"), nullptr);
}

TEST(Schnappschuss, RechnetStellenUm) {
    const Schnappschuss stand(u"a\r\nb\u2028c😀", 1, 1);
    EXPECT_EQ(stand.Offset(Lsp::Position{0, 5}), 1u);
    EXPECT_EQ(stand.Offset(Lsp::Position{1, 4}), 6u); // before the pair
    // A line past the last one ends up at the end of the text.
    EXPECT_EQ(stand.Offset(Lsp::Position{7, 0}), 8u);
    EXPECT_EQ(stand.Position(2), (Lsp::Position{0, 2}));
    EXPECT_EQ(stand.Ort(5), (Ort{3, 1})); // the reader knows more line ends
    EXPECT_EQ(stand.Offset(Ort{2, 9}), 4u);
    EXPECT_EQ(stand.Offset(Ort{1, 0}), 0u);
    // An end before the start gives an empty range at the start.
    EXPECT_EQ(stand.Bereich(7, 4), (Lsp::Range{{1, 4}, {1, 4}}));
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
