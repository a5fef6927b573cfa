/*
 * Checks the reader by writing its result as one line: the tree with the offset of each argument,
 * or the position and message of the fault. One table holds what can be read, the other mainly
 * faults. A few checks beside them look at how a leading "{}" is treated.
 */
#include "larix/dokument/ErweiterungsLeser.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

/// "prefix:name[offset text, name=offset text]", nested ones inside.
std::string Aufbau(const Erweiterung& erweiterung) {
    std::string text = NachUtf8(erweiterung.Praefix) + ":" + NachUtf8(erweiterung.Name) + "[";
    const auto zeige = [&text](const std::u16string& name, const ErwArgument& argument) {
        // A bracket at the end means that no argument has been written yet. An empty argument
        // still leaves the space behind its offset, so the next one gets its comma.
        text += (text.back() == '[' ? "" : ", ") + (name.empty() ? "" : NachUtf8(name) + "=") +
                std::to_string(argument.Anfang) + " " +
                (argument.Erweiterung ? Aufbau(*argument.Erweiterung) : NachUtf8(argument.Text));
    };
    for (const ErwArgument& argument : erweiterung.Positionen)
        zeige(u"", argument);
    for (const auto& [name, argument] : erweiterung.Benannt)
        zeige(name, argument);
    return text + "]";
}

std::string Ergebnis(std::u16string_view text) {
    Textfehler fehler;
    std::optional<Erweiterung> erweiterung = ErweiterungsLeser::Lies(text, fehler);
    return erweiterung ? Aufbau(*erweiterung) : std::to_string(fehler.Stelle) + " " + NachUtf8(fehler.Text);
}

} // namespace

TEST(ErweiterungsLeser, LiestNamenUndArgumente) {
    // In the case with "b= ," the value of b is empty and its offset is 14, the place of the
    // comma, because spaces behind "=" are skipped first. The quoted values beside it begin behind
    // their quotes, at 4 and 19, and keep their spaces.
    const std::pair<std::u16string_view, std::string_view> faelle[] = {
        {u"{Binding}", ":Binding[]"},
        {u"{\u00A0Binding } ", ":Binding[]"},
        {u"{x:Static a.B}", "x:Static[10 a.B]"},
        {u"{Binding Path=Name, Mode = TwoWay }", ":Binding[Path=14 Name, Mode=27 TwoWay]"},
        {u"{Binding 'a, b'}", ":Binding[10 a, b]"},
        {u"{Binding a\\, b}", ":Binding[9 a, b]"},
        {u"{A \" \\\"}\", b= , c=' '}", ":A[4  \"}, b=14 , c=19  ]"},
        {u"{A ''}", ":A[4 ]"},
        {u"{A {x:B c}, d={E}}", ":A[3 x:B[8 c], d=14 :E[]]"},
        {u"{A a b = c}", ":A[3 a b = c]"},
        {u"{Größe1 ä=1}", ":Größe1[ä=10 1]"},
    };
    for (const auto& [text, aufbau] : faelle)
        EXPECT_EQ(Ergebnis(text), aufbau) << NachUtf8(text);
    // Only the beginning is looked at, so a lone brace counts as an extension although Lies would
    // refuse it.
    EXPECT_TRUE(ErweiterungsLeser::IstErweiterung(u"{"));
    EXPECT_FALSE(ErweiterungsLeser::IstErweiterung(u"{}Text"));
    EXPECT_EQ(ErweiterungsLeser::Woertlich(u"{}Text"), u"Text");
}

TEST(ErweiterungsLeser, NenntDenErstenFehlerMitSeinerStelle) {
    // A doubled name is reported at its second use, an open quote where it begins. The last two
    // cases lie on either side of the depth limit: eight levels are read, and the ninth fails at
    // its own brace, at 24, since each "{A " before it takes three characters.
    const std::pair<std::u16string_view, std::string_view> faelle[] = {
        {u"", "0 „{“ erwartet."},
        {u"{ }", "2 Name der Markup-Erweiterung erwartet."},
        {u"{ a:b:c}", "2 Ungültiger Name „a:b:c“."},
        {u"{x:}", "1 Ungültiger Name „x:“."},
        {u"{A x=1", "6 „}“ fehlt."},
        {u"{A 'x' y}", "7 „,“ oder „}“ erwartet."},
        {u"{A ,x}", "3 Ein Positionsargument darf nicht leer sein."},
        {u"{A x=1, 2}", "8 Positionsargumente stehen vor benannten."},
        {u"{A x=1, x=2}", "8 „x“ steht doppelt."},
        {u"{A 'x\\'}", "3 Das Anführungszeichen wird nicht geschlossen."},
        {u"{A b{C}}", "4 Eine Klammer „{“ mitten im Text muss mit „\\“ maskiert werden."},
        {u"{A} x", "4 Nach der schliessenden Klammer darf nichts mehr stehen."},
        {u"{A {A {A {A {A {A {A {A}}}}}}}}", ":A[3 :A[6 :A[9 :A[12 :A[15 :A[18 :A[21 :A[]]]]]]]]"},
        {u"{A {A {A {A {A {A {A {A {A}}}}}}}}}",
         "24 Markup-Erweiterungen dürfen höchstens 8 Stufen tief geschachtelt sein."},
    };
    for (const auto& [text, fehler] : faelle)
        EXPECT_EQ(Ergebnis(text), fehler) << NachUtf8(text);
}
