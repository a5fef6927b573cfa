/*
 * Tests the letter search and the palette that is built on it. Two tests call Suchtext directly:
 * one pins points and places for known words, the other compares the points with a slow search on
 * random texts. The rest share a fixture with a window, send it keys and clicks and read back the
 * entries found, the focus and spur. Commands and ItemInvoked both append to spur, so it shows
 * what ran and in which order.
 */
#include "ui/controls/palette/CommandPalette.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>
#include <random>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

// Gives the points, a colon and the places of the letters, so that one comparison covers both. A
// text that isn't found leaves just "-1:".
std::string Bewerte(std::u16string_view getippt, std::u16string_view text) {
    std::vector<int32_t> stellen;
    std::string ergebnis = std::to_string(Suchtext(text).Bewerte(Suchtext::Muster(getippt), stellen)) + ":";
    for (const int32_t stelle : stellen)
        ergebnis += " " + std::to_string(stelle);
    return ergebnis;
}

TEST(Suchtext, BelohntWortanfaengeUndNachbarn) {
    EXPECT_EQ(Bewerte(u"ab", u"ab"), "48: 0 1");
    EXPECT_EQ(Bewerte(u"sp", u"Speichern"), "48: 0 1");
    // The s at place 5 begins a word but starts late: 16 + 8 - 1 = 23. The p beside it takes over
    // the 8 of that beginning: 23 + 16 + 8 = 47.
    EXPECT_EQ(Bewerte(u"SP", u"Alle speichern"), "47: 5 6");
    // Two beginnings of words with a gap between them: 16 + 8 for the d, then 13 + 8 for the s.
    EXPECT_EQ(Bewerte(u"ds", u"Datei: Speichern"), "45: 0 7");
    EXPECT_EQ(Bewerte(u" ds ", u"DateiSpeichern"), "45: 0 5");
    // An o doesn't find an ö, so the o is the one at place 0 and the f follows after a gap: 24 +
    // 13 = 37. The f at place 9 would give as much; the earlier one is kept.
    EXPECT_EQ(Bewerte(u"of", u"Ordner öffnen"), "37: 0 8");
    EXPECT_EQ(Bewerte(u"ÖF", u"Ordner öffnen"), "47: 7 8");
    EXPECT_EQ(Bewerte(u"sd", u"Datei: Speichern"), "-1:");
    // Only blanks leave an empty pattern, which fits any text with one point and no places.
    EXPECT_EQ(Bewerte(u"   ", u"x"), "1:");
    EXPECT_EQ(Bewerte(u"abc", u"ab"), "-1:");
}

/// All ways to choose the letters are tried; of the best ones for each letter, the rule names one.
TEST(Suchtext, FindetWasDieRegelFindet) {
    // The fixed seed gives the same texts in each run, so a failure can be repeated.
    std::mt19937 zufall(7);
    auto wort = [&](size_t laenge) {
        std::u16string text;
        // Few different letters make many repeats, and so many ways to choose. The capitals and
        // the blank make beginnings of words; a typed text of blanks alone gives the empty
        // pattern.
        for (size_t i = 0; i < laenge; i++)
            text += u"abcAB c"[zufall() % 7];
        return text;
    };
    for (int lauf = 0; lauf < 5000; lauf++) {
        const std::u16string text = wort(1 + zufall() % 12), getippt = wort(1 + zufall() % 4);
        const std::u16string muster = Suchtext::Muster(getippt);
        std::u16string klein;
        for (const char16_t c : text)
            klein += c >= u'A' && c <= u'Z' ? char16_t(c + 32) : c;
        // A word begins at the start, after a blank, or at a capital after a small letter. These
        // are all the cases this alphabet can produce.
        auto anfang = [&](size_t j) {
            return j == 0 || text[j - 1] == u' ' || (text[j] < u'a' && text[j] != u' ' && text[j - 1] >= u'a')
                       ? 8
                       : 0;
        };
        // The best points up to letter i at place j, and what its run gives.
        std::function<std::pair<int, int>(int, int)> beste = [&](int i, int j) -> std::pair<int, int> {
            if (j < 0 || klein[j] != muster[i])
                return {-1, 0};
            if (i == 0)
                return {16 + anfang(j) - std::min(j, 10) / 5, anfang(j)};
            std::pair<int, int> ergebnis{-1, 0};
            // Ends before j - 1, since the direct neighbour is counted by the other rule below.
            for (int k = 0; k < j - 1; k++)
                if (const auto [punkte, lauf] = beste(i - 1, k); punkte >= 0)
                    ergebnis = std::max(ergebnis, {punkte + 13 + anfang(j), anfang(j)});
            if (const auto [punkte, lauf] = beste(i - 1, j - 1); punkte >= 0) {
                // The run hands on the largest bonus so far, so a word's beginning also pays for
                // the letters that follow it without a gap.
                const int b = std::max({lauf, 4, anfang(j)});
                // A neighbour wins on equal points, as in Suchtext::Bewerte. The run it hands on
                // differs, so another choice here could change the points of later letters.
                if (punkte + 16 + b >= ergebnis.first)
                    ergebnis = {punkte + 16 + b, b};
            }
            return ergebnis;
        };
        int erwartet = muster.empty() ? 1 : -1;
        for (int j = 0; j < int(text.size()) && !muster.empty(); j++)
            erwartet = std::max(erwartet, beste(int(muster.size()) - 1, j).first);
        std::vector<int32_t> stellen;
        ASSERT_EQ(Suchtext(text).Bewerte(muster, stellen), erwartet)
            << NachUtf8(getippt) << " in " << NachUtf8(text);
        // Different ways can earn the same points, so the places are only checked for holding the
        // right letters.
        for (size_t i = 0; i < stellen.size(); i++)
            ASSERT_EQ(klein[stellen[i]], muster[i]);
    }
}

/// A window with a field that has the focus, and a palette with a few commands.
struct CommandPaletteTest : testing::Test {
    CommandPaletteTest() {
        wurzel->FuegeHinzu(palette);
        wurzel->FuegeHinzu(feld);
        Fuege(u"Datei", u"Speichern", u"Strg+S");
        Fuege(u"Datei", u"Alle speichern");
        // Replaces the command that Fuege has set by one that can't run, so Beenden must not turn
        // up in any result.
        Fuege(u"", u"Beenden")->SetCommand(Neu<Befehle::RelayCommand>([] {}, [] { return false; }));
        Fuege(u"Ansicht", u"Suchen");
        palette->ItemInvoked +=
            [this](CommandPalette&, CommandPaletteItem& e) { spur += NachUtf8(e.Title()) + "! "; };
        fenster->Bilder();
        feld->Focus();
    }
    Ref<CommandPaletteItem> Fuege(const std::u16string& gruppe, const std::u16string& titel,
                                  const std::u16string& tasten = u"") {
        auto eintrag = Neu<CommandPaletteItem>();
        eintrag->SetGroup(gruppe);
        eintrag->SetTitle(titel);
        eintrag->SetShortcut(tasten);
        eintrag->SetCommand(Neu<Befehle::RelayCommand>([this, titel] { spur += NachUtf8(titel) + " "; }));
        palette->Items().Add(Ref<Objekt>(eintrag));
        return eintrag;
    }
    std::string Gefunden() {
        fenster->Bilder();
        std::string text;
        for (const auto& t : palette->AlleTreffer())
            text += NachUtf8(t->Eintrag->Anzeige()) + ", ";
        return text;
    }

    std::string spur;
    Ref<CommandPalette> palette = Neu<CommandPalette>();
    Ref<TextBox> feld = Neu<TextBox>();
    Ref<Layout::DockPanel> wurzel = Neu<Layout::DockPanel>();
    // Members are built in the order they are declared, so the window has to come after wurzel,
    // which it takes.
    Hosts::Probefenster fenster{wurzel, 640, 300};
};

TEST_F(CommandPaletteTest, FindetBefehleUndFuehrtSieAus) {
    palette->SetIsOpen(true);
    EXPECT_EQ(Gefunden(), "Datei: Speichern, Datei: Alle speichern, Ansicht: Suchen, ");
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Eingabefeld Editierbar [WertSetzen]
  Dialog "Befehlspalette"
    Eingabefeld "Befehl eingeben" Fokussiert, Editierbar [WertSetzen]
      Text "Befehl eingeben"
    Liste
      Listeneintrag "Datei: Speichern" Ausgewaehlt [Aufrufen]
      Listeneintrag "Datei: Alle speichern" [Aufrufen]
      Listeneintrag "Ansicht: Suchen" [Aufrufen]
)");
    // Only "Alle speichern" has an l before its s and p.
    fenster->Tippe(u"lsp");
    EXPECT_EQ(Gefunden(), "Datei: Alle speichern, ");
    fenster->BehalteBild(u"CommandPalette_hell");
    fenster->Taste(Key::Enter);
    // The command writes its title first and the event adds the one with the exclamation mark, so
    // the event comes after the run.
    EXPECT_EQ(spur, "Alle speichern Alle speichern! ");
    EXPECT_FALSE(palette->IsOpen());
    EXPECT_EQ(fenster.Fokus(), feld.get());

    wurzel->SetTheme(&Themes::Fluent::Dunkel());
    // Looked up after the theme is set, so that the dark background is found and not the light
    // one.
    wurzel->SetBackground(wurzel->TryFindResource(Themes::Farben::FensterHintergrund).value());
    palette->SetIsOpen(true);
    EXPECT_EQ(Gefunden(), "Datei: Alle speichern, Datei: Speichern, Ansicht: Suchen, ")
        << "the last one first";
    // With three rows the choice goes from 0 to 1, PageDown stops at the last one, 2, and Up leads
    // back to 1.
    fenster->Taste(Key::Down);
    fenster->Taste(Key::PageDown);
    fenster->Taste(Key::Up);
    EXPECT_EQ(palette->SelectedIndex(), 1);
    fenster->BehalteBild(u"CommandPalette_dunkel");
    Fuege(u"", u"Neu");
    Fuege(u"", u"Neuer");
    EXPECT_EQ(Gefunden(), "Datei: Alle speichern, Datei: Speichern, Ansicht: Suchen, Neu, Neuer, ");
    fenster->Tippe(u"xyz");
    EXPECT_EQ(Gefunden(), "");
    // With nothing found there is nothing to run, and Enter must leave the palette open.
    fenster->Taste(Key::Enter);
    EXPECT_TRUE(palette->IsOpen());
    fenster->Taste(Key::Escape);
    EXPECT_FALSE(palette->IsOpen());
    EXPECT_EQ(fenster.Fokus(), feld.get());

    // Only "Alle speichern" has run so far and stands first, so the second row is "Speichern".
    spur.clear();
    palette->SetIsOpen(true);
    fenster->Bilder();
    fenster->Klicke(Point{320, 110}); // the second row
    EXPECT_EQ(spur, "Speichern Speichern! ");
}

TEST_F(CommandPaletteTest, WasEnterAusfuehrtSiehtMan) {
    for (int i = 0; i < 30; i++)
        Fuege(u"", u"Befehl " + ZahlText(i));
    auto zeigtWahl = [&] {
        fenster->Bilder();
        UIElement* zeile = nullptr;
        Baumlauf(fenster.Wurzel().Overlays(), [&](Visual& v) {
            auto* element = Als<UIElement>(&v);
            if (element && element->Automation().Zustand() == Automation::AutomationZustand::Ausgewaehlt)
                zeile = element;
            return !zeile;
        });
        // The selected state alone would also be true of a row that is scrolled out of view. A hit
        // at its middle must land in the row itself, which fails when it is clipped or covered.
        return zeile && zeile->Enthaelt(fenster.Wurzel().HitTest(fenster->Mitte(*zeile)));
    };
    palette->SetIsOpen(true);
    for (int i = 0; i < 3; i++) {
        EXPECT_TRUE(zeigtWahl()) << i;
        fenster->Taste(Key::PageDown);
    }
    EXPECT_TRUE(zeigtWahl()) << "the last one, in a low window";
    // The list is still scrolled down here, so it has to follow the choice back up to the first
    // row.
    fenster->Tippe(u"b");
    EXPECT_TRUE(zeigtWahl()) << "the first of those that are found now";
    fenster->Taste(Key::PageDown);
    EXPECT_TRUE(zeigtWahl());
    fenster->Taste(Key::Escape);
    palette->SetIsOpen(true);
    EXPECT_TRUE(zeigtWahl()) << "the first one again";
}

TEST_F(CommandPaletteTest, SchliesstMitIhremFensterteil) {
    palette->SetIsOpen(true);
    fenster->Bilder();
    wurzel->Entferne(palette.get());
    EXPECT_FALSE(palette->IsOpen());
    // The palette is outside of a window now, so the property goes back to false at once.
    palette->SetIsOpen(true);
    EXPECT_FALSE(palette->IsOpen());
    wurzel->FuegeHinzu(palette);
    palette->SetIsOpen(true);
    // A corner of the window, away from the card: the click closes the palette, and the empty spur
    // shows that it ran nothing.
    fenster->Klicke(Point{5, 290});
    EXPECT_FALSE(palette->IsOpen());
    EXPECT_EQ(spur, "");
}

TEST_F(CommandPaletteTest, ZeigtVonTausendenDieBesten) {
    for (int i = 0; i < 5000; i++)
        Fuege(u"Gruppe " + ZahlText(i % 70),
              u"Befehl " + ZahlText(i) + (i % 3 ? u" oeffnen" : u" Schliessen"));
    palette->SetIsOpen(true);
    // With nothing typed, 5,003 entries could be shown, the new ones and three from the fixture;
    // the list stops at 200.
    EXPECT_EQ(palette->AlleTreffer().size(), 200u);
    // Needs a 4 in the number and the s of "Schliessen", which every third title has. That still
    // leaves hundreds.
    fenster->Tippe(u"b4s");
    fenster->Bilder();
    // Every command, best first
    std::vector<std::tuple<int, int32_t>> alle;
    std::vector<int32_t> stellen;
    for (int32_t i = 0; i < palette->Items().Count(); i++) {
        auto* eintrag = static_cast<CommandPaletteItem*>(palette->Items().Item(i).get());
        if (const int p = Suchtext(eintrag->Anzeige()).Bewerte(u"b4s", stellen);
            p >= 0 && eintrag->KannAusfuehren())
            alle.push_back({-p, i});
    }
    // The negated points put the best first, and the index puts the earlier entry first where
    // points are equal.
    std::sort(alle.begin(), alle.end());
    // Without more than 200 hits the cut wouldn't be tested, and the loop below would read past
    // the end.
    ASSERT_GT(alle.size(), 200u);
    for (size_t i = 0; i < 200; i++)
        ASSERT_EQ(palette->AlleTreffer()[i]->Eintrag, palette->Items().Item(std::get<1>(alle[i]))) << i;
}

} // namespace
} // namespace Tervan::UI::Controls
