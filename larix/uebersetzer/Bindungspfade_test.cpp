/*
 * Runs Baue over paths in a small class A and compares the generated C# or the reports. No target
 * type is given, so the last step keeps the property's own type, and each call has its own Befunde
 * so that no report carries over.
 */
#include "larix/uebersetzer/Bindungspfade.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

TEST(Bindungspfade, MachtAusJedemGliedEineStufe) {
    const auto projekt = CSharp::Compilation::Create(
        u"P",
        {CSharp::SyntaxTree::ParseText(
            u"class A { public A B { get; set; } public string N { get; } public int Z; }")},
        {});
    const Steckbrief& quelle = *Typkunde::Zu(*projekt).Finde(u"A");
    const auto baue = [&](std::u16string_view pfad, Bindungspfade::Schreibt schreibt) {
        Befunde befunde(nullptr);
        const auto stufen =
            Bindungspfade(befunde).Baue({pfad, {1, 10}}, quelle, nullptr, schreibt, u"TwoWay");
        std::string ergebnis = stufen ? NachUtf8(stufen->Ausdruck) : "";
        // Reports are appended to a successful expression too, so an unexpected one breaks the
        // comparison.
        for (const DiagnoseInfo& d : befunde.NimmDiagnosen())
            ergebnis += std::to_string(d.Ort.Spalte) + " " + NachUtf8(d.Text);
        return ergebnis;
    };
    const std::string p = "global::Tervan.UI.Bindung.BindingPath.",
                      b = p + "Stufe<global::A, global::A?>(\"B\", q => q.B)",
                      n = p + "Stufe<global::A, string>(\"N\", q => q.N)";
    using enum Bindungspfade::Schreibt;
    // N has no setter, which WennMoeglich accepts: the step gets no lambda for writing.
    EXPECT_EQ(baue(u"N", WennMoeglich), n);
    EXPECT_EQ(baue(u"B.B.N", Nein), p + "Dann(" + p + "Dann(" + b + ", " + b + "), " + n + ")");
    EXPECT_EQ(baue(u"B.N", Ja),
              "12 „N“ ist nicht beschreibbar; Mode=TwoWay braucht einen öffentlichen Setter.");
    // Z is public, but a field and not a property.
    EXPECT_EQ(baue(u"B.Z", Nein), "12 A hat keine öffentliche lesbare Eigenschaft „Z“.");
}
