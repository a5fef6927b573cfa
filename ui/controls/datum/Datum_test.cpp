/*
 * Checks writing and reading of dates and times, mostly by tables whose rows name a culture, an
 * input and the expected result. Writing covers patterns, display texts, week numbers and the
 * choice of a culture; reading also checks the place at which a bad text fails. Today is passed in
 * as a fixed day, so the results don't depend on the clock.
 */
#include "basis/objekte/Kiste.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Kultur.h"
#include "ui/controls/datum/Anzeigetext.h"
#include "ui/controls/datum/Datumsleser.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using namespace std::chrono_literals;

TEST(Kalenderformat, SchreibtNachMustern) {
    // The early year 5 shows how years are padded, and half past midnight that hour 0 becomes 12
    // on a twelve-hour clock. A run longer than its field is split: yyyyyy is five digits and then
    // one, 00005 and 5. German has no AM or PM, so tt leaves nothing behind the space.
    const DateTime abends(2026, 12, 24, 14h + 5min + 9s), nachts(5, 5, 1, 30min);
    const struct {
        const char16_t* Kultur;
        DateTime Zeit;
        const char16_t *Muster, *Text;
    } faelle[] = {
        {u"de-CH", abends, u"dddd, d. MMMM yyyy", u"Donnerstag, 24. Dezember 2026"},
        {u"fr-CH", abends, u"ddd d MMM yy", u"jeu. 24 déc. 26"},
        {u"de-AT", DateTime(2026, 1, 1), u"MMMM", u"Jänner"},
        {u"en-US", nachts, u"h:mm tt t", u"12:30 AM A"},
        {u"de-CH", nachts, u"h:mm tt", u"12:30 "},
        {u"de-CH", nachts, u"MMMMM y yy yyy yyyyyy", u"Mai5 5 05 005 000055"},
        {u"de-CH", abends, u"'d'd \\d d'offen d", u"d24 d 24offen d"},
        {u"de-CH", abends, u"HHmmss x\\", u"140509 x\\"},
    };
    for (const auto& [kultur, zeit, muster, text] : faelle)
        EXPECT_EQ(Kalenderformat::Fuer(kultur)->Formatiere(zeit, muster), text);
    // With the last argument set, even yy writes the year in four digits.
    EXPECT_EQ(Kalenderformat::Fuer(u"de-CH")->Formatiere(nachts, u"d.M.yy", true), u"1.5.0005");
    // Five characters can't hold the ten of 24.12.2026, so there must be no length at all.
    char16_t kurz[5];
    EXPECT_FALSE(Kalenderformat::Fuer(u"de-CH")->Formatiere(abends, u"dd.MM.yyyy", std::span(kurz)));
}

TEST(Anzeigetext, FolgtDerKultur) {
    const DateTime tag(2026, 12, 24);
    const struct {
        Ref<Objekt> Wert;
        const char16_t *Deutsch, *Amerikanisch;
    } faelle[] = {
        {Verpacke(DateTime(2026, 12, 24, 14h)), u"24.12.2026 14:00:00", u"12/24/2026 2:00:00 PM"},
        {Verpacke(tag), u"24.12.2026", u"12/24/2026"},
        {Verpacke(DateOnly{tag}), u"24.12.2026", u"12/24/2026"},
        {Verpacke(TimeOnly{14h + 5min}), u"14:05", u"2:05 PM"},
        {Verpacke(TimeOnly{14h + 5s}), u"14:00:05", u"2:00:05 PM"},
        {Verpacke(1.5), u"1,5", u"1.5"},
        {nullptr, u"", u""},
    };
    for (const auto& [wert, deutsch, amerikanisch] : faelle) {
        // The temporary Kulturwechsel lives until the full expression ends, so it still exists
        // while Anzeigetext runs.
        EXPECT_EQ((Kulturwechsel(u"de-DE"), Anzeigetext(wert.get())), deutsch);
        EXPECT_EQ((Kulturwechsel(u"en-US"), Anzeigetext(wert.get())), amerikanisch);
    }
}

TEST(Kalenderformat, ZaehltWochenUeberDenJahreswechsel) {
    const auto schweiz = Kalenderformat::Fuer(u"de-CH"), amerika = Kalenderformat::Fuer(u"en-US");
    // 27 December 2020 is a Sunday: it ends week 52 in Switzerland but opens the American week
    // that holds 1 January. The last row has its deciding day beyond the year 9999, where Woche
    // falls back to 1.
    const struct {
        DateTime Tag;
        int32_t Schweiz, Amerika;
    } faelle[] = {{{2021, 1, 1}, 53, 1},  {{2020, 12, 27}, 52, 1}, {{2020, 12, 26}, 52, 52},
                  {{2024, 12, 30}, 1, 1}, {{1, 1, 1}, 1, 1},       {{9999, 12, 31}, 52, 1}};
    for (const auto& [tag, iso, erster] : faelle) {
        EXPECT_EQ(schweiz->Woche(tag), iso) << NachUtf8(tag.ToString());
        EXPECT_EQ(amerika->Woche(tag), erster) << NachUtf8(tag.ToString());
    }
}

TEST(Kalenderformat, FindetDieNaechsteKultur) {
    // The search goes from the exact name, whatever its case, to the Swiss format of the language
    // and at last to en-CH.
    for (const auto& [gesucht, gefunden] : {std::pair(u"FR-fr", u"fr-FR"),
                                            {u"fr-BE", u"fr-CH"},
                                            {u"de", u"de-CH"},
                                            {u"sv-SE", u"en-CH"},
                                            {u"", u"en-CH"}})
        EXPECT_EQ((*Kalenderformat::Fuer(gesucht))->Name, gefunden);
}

TEST(Datumsleser, LiestWasMenschenTippen) {
    // The hundred years for two digits begin on 24 December 1946: that very day stays in 1946,
    // while the 23rd moves on to 2046.
    const DateTime heute(2026, 12, 24);
    const struct {
        const char16_t *Kultur, *Text, *Tag;
        // Counted in characters from 0. In the last row below, sixteen numbers of two characters
        // each come before the one too many, hence 32.
        int32_t Stelle = 0; // where it fails
    } faelle[] = {
        {u"de-CH", u"24.12.", u"2026-12-24"},
        {u"de-CH", u"24/12/46", u"1946-12-24"},
        {u"de-CH", u"23.12.46", u"2046-12-23"},
        {u"de-CH", u"241226", u"2026-12-24"},
        {u"de-CH", u"Do, 24. Dezember 2026", u"2026-12-24"},
        {u"de-CH", u"Dez. 24", u"2026-12-24"},
        {u"de-CH", u"2026-12-24", u"2026-12-24"},
        {u"en-US", u"12/24/2026", u"2026-12-24"},
        {u"it-CH", u"mar 3 mar", u"2026-03-03"}, // a Tuesday in March
        {u"it-CH", u"mar 3", u"2026-03-03"},
        {u"de-CH", u"31.02.2026", u"", 0},
        {u"de-CH", u"10.13.2026", u"", 3},
        {u"de-CH", u"1.1.10000", u"", 4},
        {u"de-CH", u"24.12.2026 12:00", u"", 13},
        {u"de-CH", u"3. Foo", u"", 3},
        {u"de-CH", u"1 2 3 4 5 6 7 8 9 0 1 2 3 4 5 6 7", u"", 32},
    };
    for (const auto& [kultur, text, tag, stelle] : faelle) {
        DateTime gelesen;
        // The empty pattern leaves the order of day and month to the short date of the culture.
        const auto ergebnis = Datumsleser::LiesDatum(text, *Kalenderformat::Fuer(kultur), {}, heute, gelesen);
        EXPECT_EQ(ergebnis ? gelesen.ToString() : u"", tag) << NachUtf8(text);
        if (!ergebnis) {
            EXPECT_EQ(ergebnis.Stelle, stelle) << NachUtf8(text);
        }
    }
}

TEST(Datumsleser, LiestUhrzeiten) {
    const struct {
        const char16_t* Text;
        TimeSpan Zeit;
        // Negative marks a text that must be read.
        int32_t Stelle = -1;
    } faelle[] = {{u"14h30", 14h + 30min},     {u"930", 9h + 30min}, {u"093005", 9h + 30min + 5s},
                  {u"2:30 p.m.", 14h + 30min}, {u"12 am", 0h},       {u"12pm", 12h},
                  {u"13 pm", {}, 0},           {u"14:60", {}, 3},    {u"p.m. 3", {}, 0},
                  {u"24:00", {}, 0},           {u"12345", {}, 0}};
    for (const auto& [text, zeit, stelle] : faelle) {
        TimeSpan gelesen;
        const auto ergebnis = Datumsleser::LiesZeit(text, *Kalenderformat::Fuer(u"de-CH"), gelesen);
        EXPECT_EQ(bool(ergebnis), stelle < 0) << NachUtf8(text);
        // The rows that fail hold the default time, so this also checks that a failed reading
        // leaves its output alone.
        EXPECT_EQ(gelesen, zeit) << NachUtf8(text);
        if (!ergebnis) {
            EXPECT_EQ(ergebnis.Stelle, stelle) << NachUtf8(text);
        }
    }
    const auto format = Kalenderformat::Fuer(u"de-CH");
    EXPECT_EQ(Datumsleser::LiesBeides(u" 24.12.2026 14:05", *format, {}), DateTime(2026, 12, 24, 14h + 5min));
    EXPECT_EQ(Datumsleser::LiesBeides(u"2026-12-24T14:05", *format, {}), DateTime(2026, 12, 24, 14h + 5min));
    // The 20 could be a year or an hour; the split at the last space makes it the year 2020.
    EXPECT_EQ(Datumsleser::LiesBeides(u"24. 12. 20 10:30", *format, DateTime(2026, 1, 1)),
              DateTime(2020, 12, 24, 10h + 30min));
    EXPECT_EQ(Datumsleser::LiesBeides(u"14:05", *format, DateTime(2026, 12, 24)),
              DateTime(2026, 12, 24, 14h + 5min));
}

} // namespace
} // namespace Tervan::UI::Controls
