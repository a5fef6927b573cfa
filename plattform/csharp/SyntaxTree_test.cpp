#include "plattform/csharp/SyntaxTree.h"

#include "basis/text/Text.h"
#include "plattform/csharp/Syntaxregeln.h"

#include <gtest/gtest.h>

namespace Tervan::CSharp {

namespace {

/// "A(x y) B()": types with their members.
std::string Erklaerungen(std::u16string_view text) {
    std::u16string aus;
    auto baum = SyntaxTree::ParseText(std::u16string(text));
    for (const TypeDeclaration& typ : baum->Types()) {
        aus += (aus.empty() ? u"" : u" ") + std::u16string(typ.Name) + u"(";
        for (size_t i = 0; i < typ.Members.size(); i++)
            (aus += i ? u" " : u"") += typ.Members[i].Name;
        aus += u")";
    }
    return NachUtf8(aus);
}

} // namespace

TEST(SyntaxTree, WaehrendJemandSchreibt) {
    struct {
        std::u16string_view text;
        std::string_view erklaerungen;
    } faelle[] = {
        {u"class A { void F() { if (x) { \n public int B; void C() { } }", "A(F B C)"},
        {u"class A { void F() { g(\n public int B; }\n class C { }", "A(F B) C()"},
        {u"class A { void F(int a, \n public int B; }", "A(F B)"},
        {u"class A { int F = new List<\n private int B; }", "A(F B)"},
        {u"class A { public str \n public int B; public \n private void C() { } }", "A(B C)"},
        {u"class A { int P { get; se \n public int B; }", "A(P B)"},
        {u"class A { string F = \"offen;\n int B = 'c; int C; }", "A(F B C)"},
        {u"class A { string F = $\"{x; \n int B; }", "A(F B)"},
        {u"class A { void F() => x.\n public int B; [Attr( \n public int C; }", "A(F B C)"},
        {u"class A { void F() { } } } class B { int C; }", "A(F) B(C)"},
        {u"class A : \n{ int B; } class \nstruct C { int D; }", "A(B) () C(D)"},
        {u"class A { int B; \n namespace N { class C { int D; } }", "A(B) C(D)"},
        {u"enum E { A, = 3, B, C = , D", "E(A B C D)"},
        {u"using System\nclass A { int B; }", "A(B)"},
        {u"var x = 1; Console.WriteLine(x); class A { int B; }", "A(B)"},
    };
    for (const auto& f : faelle)
        EXPECT_EQ(Erklaerungen(f.text), f.erklaerungen) << NachUtf8(f.text);
}

TEST(SyntaxTree, Orte) {
    auto baum = SyntaxTree::ParseText(u"namespace N;\r\n\r\n/** x */ [A] class K {\u2028 int a, b = 2;\n}");
    TypeDeclaration k = baum->Types().at(0);
    EXPECT_EQ(baum->GetLineSpan(k.Identifier), (LinePositionSpan{2, 19, 2, 20}));
    EXPECT_EQ(baum->GetLineSpan({k.Span.Start, *k.CloseBrace}), (LinePositionSpan{2, 9, 4, 0}));
    EXPECT_EQ(baum->GetLineSpan(k.Members.at(1).Identifier), (LinePositionSpan{3, 8, 3, 9}));
    EXPECT_EQ(baum->Text().substr(static_cast<size_t>(k.Members[1].Span.Start),
                                  static_cast<size_t>(k.Members[1].Span.Length())),
              u"int a, b = 2;");
}

TEST(SyntaxTree, ZeitWaechstMitDerLaenge) {
    // Each of them would take minutes if a reader looked ahead again and again.
    for (std::u16string_view teil :
         {u"a<",      u"(",       u"$\"{",         u"{",      u"[",     u"class A{",   u"x => {",
          u"\"\"\"",  u"#if A\n", u"int a=b<c,",   u"A<B.",   u"(int,", u"delegate*<", u"$\"{a}",
          u"public ", u"/*",      u"namespace N{", u"~",      u"a?",    u"int[]",      u"?\n",
          u"async ",  u"@",       u"ref ",         u"$\"{\n", u"not ]", u"$\"{>@\"\n"}) {
        std::u16string text = u"class K { int f = ";
        while (text.size() < 500'000)
            text += teil;
        EXPECT_GE(SyntaxTree::ParseText(text)->Types().size(), 1u);
        EXPECT_GE(SyntaxTree::ParseText(text.substr(18))->GetDiagnostics().size(), 0u);
    }
    std::u16string offene = u"using X = ";
    for (int i = 0; i < 31; i++)
        offene += u"$\"{\n";
    EXPECT_FALSE(SyntaxTree::ParseText(offene + u";")->GetDiagnostics().empty());
}

TEST(Syntaxregeln, WoerterUndTexte) {
    EXPECT_EQ(SyntaxFacts::GetKeywordKind(u"while"), Schluesselwort::While);
    EXPECT_EQ(SyntaxFacts::GetKeywordKind(u"var"), Schluesselwort::None);
    EXPECT_EQ(SyntaxFacts::Maskiere(u"class"), u"@class");
    for (std::u16string_view gut : {u"a", u"_1", u"Größe", u"class", u"x\u0301", u"ⅷ"})
        EXPECT_TRUE(SyntaxFacts::IsValidIdentifier(gut)) << NachUtf8(gut);
    for (std::u16string_view schlecht : {u"", u"1a", u"a-b", u"@a", u"a b", u"\u0301x"})
        EXPECT_FALSE(SyntaxFacts::IsValidIdentifier(schlecht)) << NachUtf8(schlecht);
    EXPECT_EQ(ObjectDisplay::FormatLiteral(u"a\"'\\\n\x1\u2028ä€\U0001F600\xD800"),
              u"\"a\\\"'\\\\\\n\\u0001\\u2028ä€\U0001F600\\uD800\"");
    EXPECT_EQ(ObjectDisplay::FormatLiteral(u'\''), u"'\\''");
    struct {
        std::u16string_view text;
        int32_t version;
    } versionen[] = {{u"7.3", 73}, {u"8", 80},    {u"10.0", 100}, {u"latest", 120},
                     {u"", 120},   {u"7.9", 120}, {u"99", 120},   {u"ISO-2", 20}};
    for (const auto& v : versionen)
        EXPECT_EQ(ParseOptions::LiesLanguageVersion(v.text), v.version) << NachUtf8(v.text);
}

} // namespace Tervan::CSharp
