/*
 * Checks the reading and printing of chords and the rules of KuerzelTabelle for two strokes,
 * conditions and refusals.
 */
#include "app/kern/KuerzelTabelle.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

TEST(Tastenkuerzel, LiestUndSchreibt) {
    // Each text is read and printed again. Refused input gives no strokes and so prints as empty,
    // which lets one comparison serve both kinds of case.
    struct {
        std::u16string eingabe, text; // empty: refused
    } faelle[] = {
        {u"shift+CTRL+p", u"Strg+Umschalt+P"},
        {u"  strg+k   strg+ö ", u"Strg+K Strg+Ö"},
        {u"Strg+Alt+Umschalt+x", u"Strg+Umschalt+Alt+X"},
        {u"Strg++", u"Strg++"},
        {u"f05", u"F5"},
        {u"Cmd+DEL", u"Meta+Entf"},
        {u"rücktaste", u"Rücktaste"},
        {u"Strg+", u""},
        {u"F25", u""},
        {u"F0", u""},
        {u"F+1", u""},
        {u"F-1", u""},
        {u"Hyper+A", u""},
        {u"Strg+\t", u""},
        {u"A B C", u""},
        {u"  ", u""},
        {u"Strg+A" + std::u16string(59, u' '), u""},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Tastenkuerzel::Text(Tastenkuerzel::Lies(f.eingabe)), f.text);
    // "Strg+A" has 6 characters, so 58 blanks make exactly 64, the longest text allowed; the case
    // above with 59 is one too many.
    EXPECT_EQ(Tastenkuerzel::Lies(u"Strg+A" + std::u16string(58, u' ')).size(), 1u);
}

TEST(KuerzelTabelle, ZweiAnschlaege) {
    KuerzelTabelle tabelle;
    KontextWerte kontext;
    EXPECT_TRUE(tabelle.Belege(u"ordner", u"Strg+K Strg+O"));
    // Refused because Strg+K already begins a longer chord; "Strg+O X" below fails the other way
    // round, as Strg+O is a command by then.
    EXPECT_FALSE(tabelle.Belege(u"x", u"strg+k"));
    EXPECT_TRUE(tabelle.Belege(u"oeffnen", u"Strg+O"));
    EXPECT_FALSE(tabelle.Belege(u"x", u"Strg+O X"));

    Taste k = Tastenkuerzel::Lies(u"Strg+K")[0], o = Tastenkuerzel::Lies(u"Strg+O")[0];
    auto wartet = tabelle.Druecke(k, kontext);
    EXPECT_EQ(wartet.Art, KuerzelErgebnis::Wartet);
    EXPECT_EQ(wartet.Erste, k);
    // The same key gives another command with and without a first stroke: "ordner" here, "oeffnen"
    // in the last check.
    EXPECT_EQ(tabelle.Druecke(o, kontext, k).Id, u"ordner");
    EXPECT_EQ(tabelle.Druecke(k, kontext, k).Art, KuerzelErgebnis::Keines); // and no new beginning
    EXPECT_EQ(tabelle.Druecke(o, kontext).Id, u"oeffnen");
}

TEST(KuerzelTabelle, DieLetzteGeltendeGewinnt) {
    KuerzelTabelle tabelle;
    KontextWerte kontext;
    EXPECT_TRUE(tabelle.Belege(u"starten", u"F5", u"!laeuft"));
    EXPECT_TRUE(tabelle.Belege(u"weiter", u"F5", u"angehalten"));
    EXPECT_FALSE(tabelle.Belege(u"anderes", u"F5", u"angehalten"));
    EXPECT_FALSE(tabelle.Belege(u"anderes", u"F6", u"&&"));
    EXPECT_TRUE(tabelle.Belege(u"starten", u"F7"));
    EXPECT_FALSE(tabelle.Belege(u"anderes", u"F7"));
    // F7 was bound to the command as well, but the first chord stays.
    EXPECT_EQ(tabelle.KuerzelVon(u"starten"), u"F5");

    auto f5 = [&] { return tabelle.Druecke({Modifikator::Keine, u"F5"}, kontext).Id; };
    EXPECT_EQ(f5(), u"starten");
    kontext.Setze(u"angehalten", true);
    // Both conditions hold now, since laeuft is not set, and the later binding wins.
    EXPECT_EQ(f5(), u"weiter");
    kontext.Setze(u"angehalten", false);
    kontext.Setze(u"laeuft", true);
    // With laeuft true and angehalten false neither condition holds, so the bound key runs
    // nothing.
    EXPECT_EQ(f5(), u"");
}

} // namespace Tervan::Studio
