/*
 * Runs path texts through PfadPruefer and compares the first fault with a text of offset and
 * message; an empty expectation means no fault. Offsets count UTF-16 units from zero.
 */
#include "larix/dokument/PfadPruefer.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

TEST(PfadPruefer, FindetDenErstenFehler) {
    // A fault about a command letter that was already read points just past it: the second Z of
    // "M0,0 Z Z" stands at 7 and gives 8. Other faults point at the offending place itself, as the
    // flag 2 at 12.
    const std::pair<std::u16string, std::string_view> faelle[] = {
        {u"", ""},
        {u"M0,0 L10,10 Z", ""},
        {u" F 1\fm.5-1 1.5.5 Z h1 A1,1 0 01 5,5e1e", "38 Unbekannter Befehl „e“."},
        {u"F2 M0,0", "1 Nach F muss 0 oder 1 stehen."},
        {u"L1,1", "1 Der Pfad muss mit M beginnen."},
        {u"M0,0 Z Z", "8 Z ohne offene Teilfigur."},
        {u"M0,0 😀", "5 Befehl erwartet, nicht „😀“."},
        {u"M0,0 [", "5 Befehl erwartet, nicht „[“."},
        {u"M0,0 A1,1 0 2 0 5,5", "12 Bogenflagge 0 oder 1 erwartet."},
        {u"M1e999,0", "1 Zahl ausserhalb des Bereichs."},
        {u"M1 +.", "3 Zahl erwartet."},
        {u"M1, ,2", "4 Nach dem Komma fehlt eine Zahl."},
        {std::u16string(1'000'000, u' '), ""},
        {std::u16string(1'000'001, u' '), "0 Pfad zu lang (1000001 Zeichen, erlaubt 1000000)."},
    };
    for (const auto& [text, erwartet] : faelle) {
        std::optional<Textfehler> fehler = PfadPruefer::Pruefe(text);
        EXPECT_EQ(fehler ? std::to_string(fehler->Stelle) + " " + NachUtf8(fehler->Text) : "", erwartet);
    }
}
