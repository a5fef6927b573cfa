/*
 * Checks how paths are normalised, how references are resolved against the file they stand in, and
 * which dictionaries Waehle takes, in what order and up to what number. The documents are read
 * from short texts by LarixLeser, while the dictionaries are built by hand with just a path and
 * their references.
 */
#include "larix/dokument/Abhaengigkeiten.h"

#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/dokument/Namensraeume.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

std::u16string Datei(int nummer) { return VonUtf8("/p/" + std::to_string(nummer) + ".larix"); }

/// Reads a window whose resources come from the sources.
Dokument Fenster(std::u16string_view quellen) {
    std::u16string text = u"<Window xmlns='" + std::u16string(MarkupNamensraum) + u"'>";
    for (std::u16string_view quelle : Teile(quellen, u' '))
        text += u"<Window.Resources><ResourceDictionary Source='" + std::u16string(quelle) +
                u"'/></Window.Resources>";
    return LarixLeser::Lies(u"/p/fenster.larix", text + u"</Window>");
}

// Shows the paths as the dictionaries spell them, not normalised, each followed by a space.
std::string Pfade(const Eingabe& eingabe) {
    std::string pfade;
    for (const Woerterbuch& woerterbuch : eingabe.Woerterbuecher)
        pfade += NachUtf8(woerterbuch.Pfad) + " ";
    return pfade;
}

} // namespace

TEST(Abhaengigkeiten, NormalisierenPfade) {
    const std::pair<std::u16string_view, std::u16string_view> faelle[] = {
        {u"C:\\a\\.\\b\\..\\c.larix", u"C:/a/c.larix"},
        {u"../x", u"../x"},
        {u"a/../../../b", u"../../b"},
        {u"/a//b/", u"/a/b"},
        {u"\\\\server\\a", u"//server/a"},
        {u"a/b/a/b", u"a/b/a/b"},
        {u"", u""},
    };
    for (const auto& [pfad, erwartet] : faelle)
        EXPECT_EQ(Abhaengigkeiten::Normalisiere(pfad), erwartet);
}

TEST(Abhaengigkeiten, LoesenNurRelativeVerweiseAuf) {
    EXPECT_EQ(Abhaengigkeiten::Aufloesen(u"C:\\p\\a.larix", u" Farben.larix\n"), u"C:/p/Farben.larix");
    EXPECT_EQ(Abhaengigkeiten::Aufloesen(u"C:/p/a.larix", u"..\\b.larix"), u"C:/b.larix");
    EXPECT_EQ(Abhaengigkeiten::Aufloesen(u"a.larix", u"b.larix"), u"b.larix");
    for (std::u16string_view quelle : {u" ", u"pack://x", u"C:\\x", u"/x", u"\\x"})
        EXPECT_EQ(Abhaengigkeiten::Aufloesen(u"/p/a.larix", quelle), std::nullopt);
}

TEST(Abhaengigkeiten, WaehlenAuchMittelbareWoerterbuecher) {
    // The first names itself and "/p/a.larix", which is known only by a path with backslashes;
    // nothing refers to "/p/c.larix".
    EquatableArray<Woerterbuch> woerterbuecher = std::vector<Woerterbuch>{
        {.Pfad = u"/p/b.larix", .Quellen = std::vector<std::u16string>{u"/p/a.larix", u"/p/b.larix"}},
        {.Pfad = u"/p/c.larix"},
        {.Pfad = u"\\p\\a.larix"},
    };
    // The missing file and the repeated one change nothing. The order is that of the normalised
    // paths, so "a" comes before "b" although it is found later.
    EXPECT_EQ(Pfade(Abhaengigkeiten::Waehle(Fenster(u"b.larix fehlt.larix b.larix"), woerterbuecher)),
              "\\p\\a.larix /p/b.larix ");
    // It can't be included by this name; the translator says so.
    EXPECT_EQ(Pfade(Abhaengigkeiten::Waehle(Fenster(u"A.larix"), woerterbuecher)), "\\p\\a.larix ");
    EXPECT_EQ(Pfade(Abhaengigkeiten::Waehle(LarixLeser::Lies(u"", u""), woerterbuecher)), "");
}

TEST(Abhaengigkeiten, WaehlenHoechstens64) {
    for (int anzahl : {64, 65}) {
        std::vector<Woerterbuch> kette;
        // Each file names the next and the first. Of 64 files the last names 64.larix, which isn't
        // there, so nothing is cut off; of 65 that file exists and is left over. The references
        // back to 0.larix don't count, as it is already taken.
        for (int i = 0; i < anzahl; i++)
            kette.push_back({.Pfad = Datei(i), .Quellen = std::vector{Datei(i + 1), Datei(0)}});
        Eingabe eingabe = Abhaengigkeiten::Waehle(Fenster(u"0.larix"), kette);
        EXPECT_EQ(eingabe.Woerterbuecher.size(), 64u);
        EXPECT_EQ(eingabe.Abgeschnitten, anzahl > 64);
    }
}
