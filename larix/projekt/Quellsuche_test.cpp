/*
 * Checks that symbols lead to the right places in C# sources, and that a library's documentation
 * is found. Files are written into the fixture's folder first, because Baue reads them when it
 * makes the Projektstand; the places found are then compared as text. Some tests change the files
 * afterwards, to see that the new contents count.
 */
#include "larix/projekt/Quellsuche.h"

#include "basis/proben/Probeordner.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "larix/projekt/CsVerweise.h"
#include "larix/projekt/XmlDoku.h"

namespace Tervan::UI::Larix {
namespace {

class Suche : public Probeordner {
protected:
    Ref<Projektstand> Baue(std::vector<std::u16string> quellen, std::vector<Referenz> referenzen = {}) {
        for (std::u16string& quelle : quellen)
            quelle = In(quelle);
        return Projektbau::Baue({.ProjektDatei = In(u"a.csproj"),
                                 .AssemblyName = u"Probe1",
                                 .Referenzen = std::move(referenzen),
                                 .Quellen = std::move(quellen)},
                                bibliotheken, {});
    }
    // Writes each place as name:line:start-end and a space, as in `A.cs:1:16-17 `; EndZeile isn't
    // shown.
    std::string Text(const std::vector<Quellstelle>& stellen) {
        std::string text;
        for (const Quellstelle& s : stellen)
            text += NachUtf8(Pfad::Name(s.Pfad)) + ":" + std::to_string(s.Zeile) + ":" +
                    std::to_string(s.Spalte) + "-" + std::to_string(s.EndSpalte) + " ";
        return text;
    }
    Bibliotheken bibliotheken;
};

TEST_F(Suche, EigenesStehtImProjekt) {
    Schreibe(u"A.cs", "\n  partial class A { int x; }");
    Schreibe(u"B.cs", "partial class A { }");
    auto stand = Baue({u"A.cs", u"B.cs"});
    const auto typ = stand->Kompilation->GetTypeByMetadataName(u"A");
    EXPECT_EQ(Text(Quellsuche::Fuer(typ, stand.get())), "A.cs:1:16-17 B.cs:0:14-15 ");
    // This place is in the project's own tree, so no Projektstand is needed.
    EXPECT_EQ(Text(Quellsuche::Fuer(typ.GetMembers(u"x")[0], nullptr)), "A.cs:1:24-25 ");
}

/// Probe.dll and its debug file tell of N.M.A<T> with its members F, P and Tu, of the class I in it, and of a
/// source A.cs in a folder with a name of 200 "x".
TEST_F(Suche, BibliothekenNennenIhreQuellen) {
    for (const char16_t* name : {u"Probe.dll", u"Probe.pdb"}) {
        const Bytes bytes = LiesDatei(VonUtf8(Testdaten) + name, 1 << 20);
        std::string inhalt(bytes.begin(), bytes.end()), hier = NachUtf8(ordner);
        // The path lies in a blob with a stored length, so the replacement must keep its 200
        // characters: a folder of 60 gets 140 slashes in front. The folder's own path may not be
        // longer than 200, or the subtraction wraps around.
        if (const size_t x = inhalt.find(std::string(200, 'x')); x != inhalt.npos)
            inhalt.replace(x, 200, std::string(200 - hier.size(), '/') + hier);
        Schreibe(name, inhalt);
    }
    auto stand = Baue({}, {{In(u"Probe.dll"), u""}});
    const auto typ = stand->Kompilation->GetTypeByMetadataName(u"N.M.A`1");
    ASSERT_TRUE(typ);
    const CSharp::ISymbol tu = typ.GetMembers(u"Tu")[0], f = typ.GetMembers(u"F")[0],
                          innen = typ.GetTypeMembers(u"I")[0];
    EXPECT_EQ(Text(Quellsuche::Fuer(typ, stand.get())), ""); // it isn't on this machine
    Schreibe(
        u"A.cs",
        "namespace N.M {\n class B { int F; } class A<T> {\n int G, F;\n void Tu() { }\n class I { } } }");
    EXPECT_EQ(Text(Quellsuche::Fuer(typ, stand.get())), "A.cs:1:26-27 ");
    EXPECT_EQ(Text(Quellsuche::Fuer(f, stand.get())), "A.cs:2:8-9 ");
    EXPECT_EQ(Text(Quellsuche::Fuer(tu, stand.get())), "A.cs:3:6-8 ");
    EXPECT_EQ(Text(Quellsuche::Fuer(innen, stand.get())), "A.cs:4:7-8 ");
    EXPECT_EQ(Text(Quellsuche::Fuer(typ, nullptr)), "");

    // The new write time keeps Finde from returning the pair read before; the new content then
    // fails in Hole, and no documents are left.
    Schreibe(u"Probe.pdb", "BSJB"); // broken meanwhile
    EXPECT_EQ(Text(Quellsuche::Fuer(typ, stand.get())), "");
}

TEST_F(Suche, TexteStehenFuerBibliotheken) {
    // The class B shares its name with a member of the enum; the place must be the member's, at
    // column 13. A text needs no debug file.
    Schreibe(u"L.cs", "namespace N {\n enum E { A, B } class B { int A; } }");
    auto stand = Baue({}, {{In(u"L.cs"), u""}});
    const auto e = stand->Kompilation->GetTypeByMetadataName(u"N.E");
    EXPECT_EQ(Text(Quellsuche::Fuer(e, stand.get())) +
                  Text(Quellsuche::Fuer(e.GetMembers(u"B")[0], stand.get())),
              "L.cs:1:6-7 L.cs:1:13-14 ");
}

TEST_F(Suche, GenerierteFelder) {
    Schreibe(u"A.cs", "namespace N {\n partial class Seite {\n  Seite() { Knopf.Tu(); this.Knopf = null; }\n"
                      "  void F(int Knopf) { Knopf++; }\n  void H(int k) { Knopf.Tu(); this.Knopf.Tu(); }\n"
                      "  void J() { { Knopf.Tu(); int k = 1; } Knopf.Tu(); }\n"
                      "  void G() { var s = Schluessel.Rot; } } }");
    Schreibe(u"B.cs", "namespace N { class B { int Knopf; void F(Seite s) { s.Knopf.Tu(); Knopf = 1; } } }");
    auto stand = Baue({u"A.cs", u"B.cs"});
    // Knopf and Schluessel.Rot are declared in no file, only in this text, which is handed to the
    // search.
    const std::u16string erzeugt =
        u"namespace N { partial class Seite { internal Knopfart Knopf; internal static class "
        u"Schluessel { internal static readonly int Rot; } } class Knopfart { public void Tu() { } } }";
    std::map<std::u16string, std::u16string> offene;
    auto felder = [&](std::u16string_view in, std::u16string_view name) {
        std::string text;
        for (const auto& [stelle, verdeckt] :
             CsVerweise::Felder(*stand, erzeugt, u"N.Seite", in, name, u"k", offene, {}))
            text += Text({stelle}) + (verdeckt ? "verdeckt " : "");
        return text;
    };
    // The parameter Knopf in F and the field of class B only share the name and don't count.
    // `verdeckt` marks places where a parameter or local k would hide a field of that name: in H
    // the plain Knopf but not this.Knopf, in J only the one in the inner block.
    EXPECT_EQ(felder(u"", u"Knopf"), "A.cs:2:12-17 A.cs:2:29-34 A.cs:4:18-23 verdeckt A.cs:4:35-40 "
                                     "A.cs:5:15-20 verdeckt A.cs:5:40-45 B.cs:0:55-60 ");
    EXPECT_EQ(felder(u"Schluessel", u"Rot"), "A.cs:6:32-35 ");
    Schreibe(u"A.cs",
             "namespace N { partial class Seite { object x = Schluessel.Rot; } }"); // nobody has told of it
    EXPECT_EQ(felder(u"Schluessel", u"Rot"), "A.cs:0:58-61 ");
    offene[In(u"A.cs")] = u"// not saved\nnamespace N { partial class Seite { object x = Schluessel.Rot; } }";
    EXPECT_EQ(felder(u"Schluessel", u"Rot"), "A.cs:1:58-61 ");
    EXPECT_EQ(felder(u"Fehlt", u"Rot") + felder(u"", u"Fehlt"), "");
}

TEST_F(Suche, DokumentationVonBibliotheken) {
    Schreibe(u"ref/X.dll", "");
    // Nothing lies beside either assembly yet. The XML written next is beside the implementation
    // only, and that is enough.
    EXPECT_FALSE(XmlDoku::Neben({In(u"ref/X.dll"), In(u"lib/X.dll")}));
    // The text breaks off in the middle of an element; the members before it must still be found.
    Schreibe(u"lib/X.xml",
             "<?xml version='1.0'?><doc><members><member name='T:A'><summary>A &amp; <c>b</c></summary>"
             "</member><member name=\"P:A.B\"/><member name='T:A' neu=''></member><kaputt");
    const auto doku = XmlDoku::Neben({In(u"ref/X.dll"), In(u"lib/X.dll")});
    ASSERT_TRUE(doku);
    EXPECT_EQ(doku->GetDocumentation(u"T:A"), u"<member name='T:A' neu=''></member>"); // the last one counts
    EXPECT_EQ(doku->GetDocumentation(u"P:A.B"), u"<member name=\"P:A.B\"/>");
    EXPECT_EQ(doku->GetDocumentation(u"t:a"), u"");
}

} // namespace
} // namespace Tervan::UI::Larix
