/*
 * Writes archives by hand with SchreibeProbearchiv, unpacks them and compares both the reason
 * given and what is then on disk. The fixture keeps to two names in its folder, a.zip and ziel, so
 * counting the folder's entries shows whether a failure left something behind or wrote next to the
 * target.
 */
#include "global/kompression/Archiv.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "global/kompression/Probearchiv.h"

#include <filesystem>

#include <unistd.h>

#include <gtest/gtest.h>

namespace Tervan::Global::Kompression {

class Archive : public Probeordner {
protected:
    std::u16string Entpacke(const std::vector<Probeeintrag>& eintraege) {
        SchreibeProbearchiv(In(u"a.zip"), eintraege);
        // The limits are 1000 bytes in all, 5 entries, 600 bytes per entry and 40 characters per
        // path. The cases below sit right at these numbers or one past them.
        return Archiv::Entpacke(In(u"a.zip"), In(u"ziel"), {1000, 5, 600, 40});
    }
};

TEST_F(Archive, EntpacktOrdnerUndDateien) {
    LegeOrdnerAn(In(u"ziel"));
    // Together with the 400 bytes of "d" this meets both limits exactly, 600 per entry and 1000 in
    // all; reaching a limit is still allowed.
    std::string gross(600, 'x');
    EXPECT_EQ(
        Entpacke(
            {{"süß/leer/", ""}, {"a\\b\\c.txt", gross}, {"d", std::string(400, 'y')}, {"lauf", "", 0100755}}),
        u"");
    EXPECT_EQ(ArtVon(In(u"ziel/süß/leer")), Dateiart::Ordner);
    Bytes inhalt = LiesDatei(In(u"ziel/a/b/c.txt"), 1000);
    EXPECT_EQ(std::string(inhalt.begin(), inhalt.end()), gross);
    EXPECT_EQ(access(NachUtf8(In(u"ziel/lauf")).c_str(), X_OK), 0);
    EXPECT_NE(access(NachUtf8(In(u"ziel/d")).c_str(), X_OK), 0);
    // The refused second call must not delete what the first one unpacked. The 4 entries counted
    // next are süß, a, d and lauf.
    EXPECT_EQ(Entpacke({{"neu", ""}}), u"Der Zielordner ist nicht leer: " + In(u"ziel"));
    EXPECT_EQ(LiesOrdner(In(u"ziel")).size(), 4u);
}

TEST_F(Archive, LaesstNichtsZurueck) {
    std::u16string kaputt = u"Das Archiv liess sich nicht entpacken: ";
    // Most cases are refused by the check, before any entry is written. The two with a false size
    // and the two with a repeated name fail only while writing; the latter pair carries the prefix
    // because its reason comes from an exception.
    struct {
        std::vector<Probeeintrag> eintraege;
        std::u16string grund;
    } faelle[] = {
        {{{"gut", "x"}, {"../raus", "x"}}, u"„../raus“ ist kein erlaubter Pfad im Archiv."},
        {{{"a\\..\\..\\raus", "x"}}, u"„a\\..\\..\\raus“ ist kein erlaubter Pfad im Archiv."},
        {{{"/tmp/raus", "x"}}, u"„/tmp/raus“ ist kein erlaubter Pfad im Archiv."},
        {{{"C:raus", "x"}}, u"„C:raus“ ist kein erlaubter Pfad im Archiv."},
        {{{"a//b", "x"}}, u"„a//b“ ist kein erlaubter Pfad im Archiv."},
        {{{"a. /b", "x"}}, u"„a. /b“ ist kein erlaubter Pfad im Archiv."},
        {{{"", "x"}}, u"„“ ist kein erlaubter Pfad im Archiv."},
        {{{std::string(41, 'a'), "x"}},
         u"„" + std::u16string(41, u'a') + u"“ ist kein erlaubter Pfad im Archiv."},
        {{{"gut", "x"}, {"weg", "/etc", 0120777}, {"weg/passwd", "x"}},
         u"„weg“ ist ein Verweis; Verweise sind nicht erlaubt."},
        {{{"bombe", std::string(10'000'000, '0'), 0100644, 600}}, u"„bombe“ ist grösser als angegeben."},
        {{{"eins", "zwei", 0100644, 3}}, u"„eins“ ist grösser als angegeben."},
        {{{"viel", std::string(601, 'x')}}, u"„viel“ ist grösser als 600 Bytes."},
        {{{"a", std::string(600, 'x')}, {"b", std::string(401, 'x')}},
         u"Das Archiv ist entpackt grösser als 1000 Bytes."},
        {{{"1", ""}, {"2", ""}, {"3", ""}, {"4", ""}, {"5", ""}, {"6", ""}},
         u"Das Archiv hat mehr als 5 Einträge."},
        {{{"gleich", "x"}, {"gleich", "y"}}, kaputt + u"Das gibt es schon: " + In(u"ziel/gleich")},
        {{{"gleich", "x"}, {"gleich/innen", "y"}}, kaputt + u"Das gibt es schon: " + In(u"ziel/gleich")},
    };
    for (auto& f : faelle) {
        EXPECT_EQ(Entpacke(f.eintraege), f.grund);
        // The one entry left is a.zip. The target is gone, even where "gut" came before the bad
        // entry, and "../raus" would have shown up here as a second one.
        EXPECT_EQ(LiesOrdner(ordner).size(), 1u);
    }
}

TEST_F(Archive, BeschaedigteUndFehlende) {
    SchreibeProbearchiv(In(u"a.zip"), {{"a", "viele Bytes, die sich kaum packen lassen"}});
    Bytes gut = LiesDatei(In(u"a.zip"), 10'000);
    // Cuts the archive at every seventh byte, from nothing at all up to just short of its full
    // length. Each piece must end in a reason, not in an exception.
    for (size_t laenge = 0; laenge < gut.size(); laenge += 7) {
        ErsetzeDatei(In(u"b.zip"), gut.Teil(0, laenge));
        EXPECT_TRUE(Archiv::Entpacke(In(u"b.zip"), In(u"ziel"), {1000, 5, 600, 40})
                        .starts_with(u"Das Archiv liess sich nicht"));
    }
    std::vector<uint8_t> falsch(gut.begin(), gut.end());
    // Falls into the packed bytes: 30 bytes of header and 1 of name come first, so this is the
    // tenth of them. The archive still opens, and the error comes out only when the entry is read.
    falsch[40] ^= 1;
    ErsetzeDatei(In(u"b.zip"), falsch);
    EXPECT_TRUE(Archiv::Entpacke(In(u"b.zip"), In(u"ziel"), {1000, 5, 600, 40})
                    .starts_with(u"Das Archiv liess sich nicht"));
    // The limits are all 0 here and play no part, because the missing file is noticed first.
    EXPECT_EQ(Archiv::Entpacke(In(u"c.zip"), In(u"ziel"), {}), u"Die Datei gibt es nicht: " + In(u"c.zip"));
    EXPECT_NE(Archiv::Entpacke(In(u"a.zip"), In(u"b.zip"), {1000, 5, 600, 40}), u"") << "there is a file";
    // Both archives are still there, including b.zip, which was given as the target and must not
    // be deleted for it.
    EXPECT_EQ(LiesOrdner(ordner).size(), 2u);
}

} // namespace Tervan::Global::Kompression
