/*
 * Compiles small C# sources in memory and compares the symbols, display texts, conversions,
 * references and diagnostics that come back with expected values. Most tests take their
 * compilation from Uebersetze, look up a type with Typ or the type of a field with Feldtyp, and
 * then put one question to it. The compilations are made against the same tiny library, which is
 * itself written as C# source, so a test can name only what stands there or in its own text.
 * Several sources name types that don't exist or contain themselves, because the answer to just
 * that is being tested.
 */
#include "plattform/csharp/Compilation.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Tervan::CSharp {

namespace {

using enum SymbolDisplayFormat;

/// What the language itself needs of its library.
constexpr std::u16string_view System = uR"(
namespace System {
    public class Object { public virtual string? ToString() => null; } public abstract class ValueType { } public abstract class Enum : ValueType { }
    public class Attribute { } public class Type { } public class Delegate { } public class MulticastDelegate : Delegate { } public class Array { }
    public struct Void { } public struct Boolean { } public struct Char { } public struct Byte { } public struct Int32 : IComparable { public const int MaxValue = 2147483647; }
    public struct Int64 { } public struct Double { } public struct Nullable<T> where T : struct { public T Value => default; } public sealed class String : IComparable { }
    public interface IComparable { } public delegate void Action(); public delegate R Func<in T, out R>(T wert);
}
namespace System.Collections.Generic {
    public interface IEnumerable<out T> { } public interface IList<T> : IEnumerable<T> { }
    public class List<T> : IList<T> { public T this[int i] => default; public int Count => 0; public void Add(T wert) { } }
}
namespace Fremd { class Verborgen { } public class Offen { internal int Innen; protected int Geerbt; public int Alle; } }
)";

// Built on the first call and never deleted, so nothing is destroyed at exit while something else
// might still use it. The tests share the one reference object.
const std::vector<Ref<MetadataReference>>& Verweise() {
    static const auto& verweise =
        *new std::vector{MetadataReference::CreateFromSource(u"System", std::u16string(System))};
    return verweise;
}

// Makes a compilation of one tree. Its path "/p/A.cs" is part of the texts that the test of the
// diagnostics expects, so the two have to change together.
Ref<Compilation> Uebersetze(std::u16string_view text, bool nullbar = true) {
    return Compilation::Create(u"Probe", {SyntaxTree::ParseText(std::u16string(text), {}, u"/p/A.cs")},
                               Verweise(), {.Nullable = nullbar});
}

std::string Text(std::u16string_view text) { return NachUtf8(text); }

// Takes metadata names: "+" stands before a nested type, and a backtick with a number gives the
// count of type parameters, as in "A+C`1". A type that isn't found is recorded as a failure, but
// the test runs on with the empty symbol.
INamedTypeSymbol Typ(const Ref<Compilation>& k, std::u16string_view name) {
    INamedTypeSymbol typ = k->GetTypeByMetadataName(name);
    EXPECT_TRUE(typ) << Text(name);
    return typ;
}

/// The type of a field of the class F.
ITypeSymbol Feldtyp(const Ref<Compilation>& k, std::u16string_view name) {
    // The source under test has to declare a class F in the global namespace. With several members
    // of one name the first counts.
    return Typ(k, u"F").GetMembers(name).at(0).As<IFieldSymbol>().Type();
}

} // namespace

TEST(Compilation, TypenSindGefuelltUndGleichOhneFrage) {
    // The library has no Dictionary, so the source brings its own in the global namespace. That is
    // why the expected text further down shows it without a namespace, while List has one.
    auto k = Uebersetze(uR"(
        using System.Collections.Generic;
        public interface IWert<T> { T Wert { get; } }
        public class Basis<T> : IWert<List<T>> { public T Eins; public List<T> Wert => null; public class Innen<U> { public Dictionary<T, U> D; } }
        public class Ab : Basis<int> { public string? Name; public string Fest; }
        class Dictionary<A, B> { })");
    INamedTypeSymbol ab = Typ(k, u"Ab"), basis = ab.BaseType();
    EXPECT_EQ(Text(basis.ToDisplayString()), "Basis<int>");
    // T of Basis<T> has to be replaced in the types of the members too: Eins is declared as T and
    // is int when seen through Basis<int>.
    EXPECT_EQ(basis.GetMembers(u"Eins")[0].As<IFieldSymbol>().Type(), k->GetSpecialType(SpecialType::Int32));
    // Ab names no interface itself; it comes from the base class. Two replacements follow each
    // other here: T = int turns IWert<List<T>> into IWert<List<int>>, and so its property Wert has
    // the type List<int>.
    EXPECT_EQ(Text(ab.AllInterfaces().at(0).GetMembers()[0].As<IPropertySymbol>().Type().ToDisplayString()),
              "System.Collections.Generic.List<int>");
    // Innen is taken from Basis<int>, so the argument of the outer type is already there and
    // Construct gets only the one for U. D then needs both: T = int from outside and U = string
    // from inside.
    EXPECT_EQ(Text(basis.GetTypeMembers()[0]
                       .Construct({k->GetSpecialType(SpecialType::String)})
                       .GetMembers()[0]
                       .ToDisplayString(Hover)),
              "public Dictionary<int, string> Basis<int>.Innen<string>.D");
    ITypeSymbol mit = ab.GetMembers(u"Name")[0].As<IFieldSymbol>().Type(),
                ohne = ab.GetMembers(u"Fest")[0].As<IFieldSymbol>().Type();
    // Equality leaves "?" on reference types out of account, while the display below still tells
    // the two apart. Code that compares types therefore can't notice a different annotation.
    EXPECT_EQ(mit, ohne);
    EXPECT_EQ(Text(mit.ToDisplayString(FullyQualified) + u" " + ohne.ToDisplayString(FullyQualified)),
              "string? string");
    EXPECT_EQ(mit.WithNullableAnnotation(NullableAnnotation::NotAnnotated).NullableAnnotation(),
              NullableAnnotation::NotAnnotated);
    // The way back from a filled type ends at the same symbol that a lookup by metadata name
    // finds.
    EXPECT_EQ(basis.OriginalDefinition(), Typ(k, u"Basis`1"));
}

TEST(Compilation, AnzeigenUndKennungen) {
    // The namespace is named with a keyword. The "@" belongs to the spelling and not to the name,
    // so lookups and ids use "N.class", and among the formats tested here only FullyQualified puts
    // it back.
    auto k = Uebersetze(uR"(
        namespace N.@class { public class K<T> {
            public K(int a) { }
            /// <summary>Tut <c>es</c>.</summary>
            [System.Obsolete] public static T M<U>(ref T a, params U[] b) => a;
            public int this[string s] { get => 1; private set { } }
            public event System.Action E; public static implicit operator int(K<T> a) => 1; internal int? P { get; init; } = 1;
        } })");
    // Each row holds the name under which GetMembers finds the member, then the default text, the
    // hover text and the documentation id. Constructors, indexers and operators go by ".ctor",
    // "this[]" and names like "op_Implicit". In the ids `0 is T of the class and ``0 is U of the
    // method, "@" marks a parameter passed by reference, and "~" introduces the result of a
    // conversion.
    struct {
        std::u16string_view name;
        std::string_view vorgabe, hover, kennung;
    } faelle[] = {
        {u".ctor", "N.class.K<T>.K(int)", "public N.class.K<T>.K(int a)",
         "M:N.class.K`1.#ctor(System.Int32)"},
        {u"M", "N.class.K<T>.M<U>(ref T, params U[])", "public T N.class.K<T>.M<U>(ref T a, params U[] b)",
         "M:N.class.K`1.M``1(`0@,``0[])"},
        {u"this[]", "N.class.K<T>.this[string]",
         "public int N.class.K<T>.this[string s] { get; private set; }", "P:N.class.K`1.Item(System.String)"},
        {u"E", "N.class.K<T>.E", "public event System.Action N.class.K<T>.E", "E:N.class.K`1.E"},
        {u"op_Implicit", "N.class.K<T>.implicit operator int(N.class.K<T>)",
         "public N.class.K<T>.implicit operator int(N.class.K<T> a)",
         "M:N.class.K`1.op_Implicit(N.class.K{`0})~System.Int32"},
        {u"P", "N.class.K<T>.P", "internal int? N.class.K<T>.P { get; init; }", "P:N.class.K`1.P"},
    };
    INamedTypeSymbol typ = Typ(k, u"N.class.K`1");
    for (const auto& f : faelle) {
        ISymbol glied = typ.GetMembers(f.name).at(0);
        EXPECT_EQ(Text(glied.ToDisplayString()), f.vorgabe);
        EXPECT_EQ(Text(glied.ToDisplayString(Hover)), f.hover);
        EXPECT_EQ(Text(glied.GetDocumentationCommentId()), f.kennung);
    }
    EXPECT_EQ(Text(typ.ToDisplayString(FullyQualified)), "global::N.@class.K<T>");
    EXPECT_EQ(Text(typ.ToDisplayString(Hover)), "class N.class.K<T>");
    // The text of the comment is wrapped in a member element that carries the id; the tags inside
    // it stay as they were written.
    EXPECT_EQ(
        Text(typ.GetMembers(u"M")[0].GetDocumentationCommentXml()),
        "<member name=\"M:N.class.K`1.M``1(`0@,``0[])\">\n<summary>Tut <c>es</c>.</summary>\n</member>");
}

TEST(Compilation, Umwandlungen) {
    // One field for each type that the table needs. Fehlt is declared nowhere, so x has an error
    // type. ValueTuple is declared here because the library has none, and Tier converts implicitly
    // to double but not back.
    auto k = Uebersetze(uR"(
        using System; using System.Collections.Generic;
        class Tier { public static implicit operator double(Tier t) => 1; } class Hund : Tier { } enum Art { A }
        class F { int i; long l; int? n; object o; string s; Tier t; Hund h; Art a; double d; Fehlt x; IComparable v; Hund[] hf; Tier[] tf;
                  List<Hund> hl; IEnumerable<Tier> te; IList<Tier> tl; Func<Tier, Hund> th; Func<Hund, Tier> ht; Enum e; byte b;
                  nint ni; nuint nu; uint u; dynamic dy; (int, Hund) p; (long, Tier) q; (long, Tier)? qn; (int, int) ii; }
        namespace System { struct ValueTuple<A, B> { } })");
    using enum Conversion::Art;
    // Rows read from, to, expected kind. Variance decides several: List<Hund> goes to
    // IEnumerable<Tier> by reference since that parameter is "out", but needs a cast to
    // IList<Tier>. Func<Tier, Hund> fits Func<Hund, Tier>, not the reverse. The operator of Tier
    // also serves Hund. Tuples go element by element: (int, Hund) fits (long, Tier), while (int,
    // int) fails at int to Tier. An error type converts to nothing, not even to itself.
    struct {
        std::u16string_view von, nach;
        Conversion::Art art;
    } faelle[] = {{u"i", u"i", Identity},    {u"i", u"l", Numeric},     {u"l", u"i", Explicit},
                  {u"i", u"n", Nullable},    {u"n", u"i", Explicit},    {u"i", u"o", Boxing},
                  {u"n", u"v", Boxing},      {u"a", u"e", Boxing},      {u"a", u"i", Explicit},
                  {u"s", u"v", Reference},   {u"h", u"t", Reference},   {u"t", u"h", Explicit},
                  {u"h", u"d", UserDefined}, {u"d", u"t", None},        {u"hf", u"tf", Reference},
                  {u"hf", u"tl", Reference}, {u"hl", u"te", Reference}, {u"hl", u"tl", Explicit},
                  {u"th", u"ht", Reference}, {u"ht", u"th", Explicit},  {u"x", u"o", None},
                  {u"o", u"x", None},        {u"x", u"x", None},        {u"b", u"i", Numeric},
                  {u"s", u"i", None},        {u"i", u"ni", Numeric},    {u"ni", u"l", Numeric},
                  {u"l", u"ni", Explicit},   {u"u", u"nu", Numeric},    {u"i", u"nu", Explicit},
                  {u"dy", u"i", Dynamic},    {u"dy", u"t", Dynamic},    {u"dy", u"o", Identity},
                  {u"i", u"dy", Boxing},     {u"p", u"q", Tuple},       {u"p", u"qn", Nullable},
                  {u"q", u"p", Explicit},    {u"ii", u"q", None}};
    // The names of both fields are printed on failure, since the row can't be told from the kind
    // alone.
    for (const auto& f : faelle)
        EXPECT_EQ(k->ClassifyConversion(Feldtyp(k, f.von), Feldtyp(k, f.nach)).Kind, f.art)
            << Text(f.von) << " " << Text(f.nach);
}

TEST(Compilation, NeueSiehtNeuesAlteBleibt) {
    // A is split over both trees, and B stands only in the second. Replacing that one tree
    // therefore changes a member list and a base type at once.
    Ref<SyntaxTree> a = SyntaxTree::ParseText(u"partial class A : B { int Eins; }", {}, u"a"),
                    b = SyntaxTree::ParseText(u"class B { } partial class A { int Zwei; }", {}, u"b");
    Ref<Compilation> alt = Compilation::Create(u"P", {a, b}, Verweise());
    struct Tafel {
        std::vector<ISymbol> symbole; // they hold what they need, but not the compilation
    };
    INamedTypeSymbol typ = Typ(alt, u"A"), text = alt->GetSpecialType(SpecialType::String);
    // What is hung on a compilation belongs to that one alone. The check after the replacement
    // wants an empty table in the new one; symbols carried over would belong to the old sources.
    alt->Beiwerk<Tafel>().symbole = {typ};
    Ref<Compilation> neu = alt->ReplaceSyntaxTree(b, SyntaxTree::ParseText(u"class B { int Drei; }"));
    EXPECT_EQ(neu->Beiwerk<Tafel>().symbole.size(), 0u);
    // Eins and the constructor are left, since Zwei went with the old second tree.
    EXPECT_EQ(Typ(neu, u"A").GetMembers().size(), 2u); // with its constructor
    // The tree that says "A : B" hasn't changed, but its base still has to be resolved again, or A
    // would keep the B without Drei.
    EXPECT_EQ(Typ(neu, u"A").BaseType().GetMembers(u"Drei").size(), 1u);
    // Symbols of the library outlive the change of a tree and stay equal, in contrast to those of
    // the sources, which the next check expects to differ.
    EXPECT_EQ(neu->GetSpecialType(SpecialType::String), text);
    EXPECT_FALSE(Typ(neu, u"A") == typ);
    // The old symbol has to go on answering after this handle is given up: Eins, Zwei and the
    // constructor make three members, and the two partial declarations give two locations.
    alt = nullptr;
    EXPECT_EQ(typ.GetMembers().size(), 3u);
    EXPECT_EQ(typ.Locations().size(), 2u);
    // Only the first tree still declares A here, so without it the name is gone. The call answers
    // a new compilation and leaves neu as it was.
    EXPECT_FALSE(neu->RemoveSyntaxTree(a)->GetTypeByMetadataName(u"A"));
    // The old second tree brings a second class B along, yet A must still be found.
    EXPECT_TRUE(neu->AddSyntaxTrees({b})->GetTypeByMetadataName(u"A"));
}

/// Each would go on until there is no memory.
TEST(Compilation, WasSichSelbstEnthaeltEndet) {
    // The base of C<T> is C<C<T>>, whose base is C<C<C<T>>>, and so on without end. The enum asks
    // for arithmetic on null, which has no number.
    auto k = Uebersetze(u"class A { protected class C<T> : C<C<T>> { } public C<int> P { get; set; } } "
                        u"enum E { X = ~null, Y = -null }");
    // The circle is cut by giving the type object as its base.
    EXPECT_EQ(Text(Typ(k, u"A+C`1").BaseType().ToDisplayString()), "object");
    // Only coming back counts; the value isn't compared with anything.
    Typ(k, u"E").GetMembers(u"X").at(0).As<IFieldSymbol>().ConstantValue();

    std::u16string tief = u"namespace A";
    // Makes a name of 50,001 parts, which opens as many namespaces inside one another. Work that
    // calls itself once for each part would need a very deep stack.
    for (int i = 0; i < 50'000; i++)
        tief += u".A";
    EXPECT_EQ(Uebersetze(tief + u" { class B { } }")->GetDiagnostics().size(), 0u);

    std::u16string doppelt = u"class D<S, T> { } ", name = u"D";
    // Each alias names the one before it twice: DX is D<D, D>, DXX is D<DX, DX>. After 40 rounds
    // the type written out would have 2^40 ends, so it must not be walked or printed in full. The
    // name grows only after the round, which lets each alias refer to the shorter one.
    for (int i = 0; i < 40; i++, name += u'X')
        doppelt += u"namespace N { using " + name + u"X = D<" + name + u", " + name + u">; ";
    // The class stands in the innermost namespace, where the last alias is visible; the 40 braces
    // close the namespaces opened by the loop.
    doppelt += u"class A : " + name + u" { } " + std::u16string(40, u'}');
    EXPECT_EQ(Uebersetze(doppelt)->GetDiagnostics().size(), 0u);
}

TEST(Compilation, Zugriff) {
    // Fremd lies in the library and thus in another assembly. Ab derives from Offen and F doesn't,
    // which is the whole difference between the two as places to look from.
    auto k = Uebersetze(
        u"class Ab : Fremd.Offen { private class P { } } class F { Fremd.Verborgen v; Fremd.Offen o; }");
    INamedTypeSymbol ab = Typ(k, u"Ab"), f = Typ(k, u"F"), offen = Typ(k, u"Fremd.Offen");
    auto darf = [&](std::u16string_view name, const INamedTypeSymbol& von) {
        return k->IsSymbolAccessibleWithin(offen.GetMembers(name)[0], von);
    };
    // Protected is open to Ab through inheritance and closed to F. Internal stays closed even to
    // the derived class, because the assembly is a different one.
    EXPECT_TRUE(darf(u"Alle", f) && darf(u"Geerbt", ab) && !darf(u"Geerbt", f) && !darf(u"Innen", ab));
    EXPECT_TRUE(k->IsSymbolAccessibleWithin(Typ(k, u"Ab+P"), ab) &&
                !k->IsSymbolAccessibleWithin(Typ(k, u"Ab+P"), f));
    // Verborgen has no modifier and is therefore internal to the library. Naming it from here
    // gives an error type, as if it didn't exist.
    EXPECT_EQ(Feldtyp(k, u"v").TypeKind(), TypeKind::Error);
    EXPECT_TRUE(offen.ContainingAssembly().GivesAccessTo(offen.ContainingAssembly()) &&
                !offen.ContainingAssembly().GivesAccessTo(k->Assembly()));
}

TEST(Compilation, KuerzesterName) {
    // The two remarks mark the places to ask from. The same text is compiled and searched, so the
    // offsets found in it fit the tree.
    std::u16string text = uR"(
namespace A.B { public class Ding { public class Innen { } } public class Anderes { } }
namespace A.C { using A.B; class Ding { } class Hier { /*1*/ } }
namespace D { class B { } class Hier {
#nullable disable
/*2*/ } })";
    auto k = Uebersetze(text);
    auto baum = k->SyntaxTrees()[0];
    auto kurz = [&](std::u16string_view typ, std::u16string_view stelle) {
        // The type is always handed over with its "?". Whether that is shown depends on the place
        // alone: it disappears behind "#nullable disable".
        ITypeSymbol mitFrage = Typ(k, typ).WithNullableAnnotation(NullableAnnotation::Annotated);
        return Text(mitFrage.ToMinimalDisplayString(*k, *baum, static_cast<int32_t>(text.find(stelle))));
    };
    // Inside A.C the name Ding means the class declared there, which wins over the one from the
    // using. One step more is enough, since B is found through the surrounding namespace A.
    EXPECT_EQ(kurz(u"A.B.Ding", u"/*1*/"), "B.Ding?");
    EXPECT_EQ(kurz(u"A.B.Ding+Innen", u"/*1*/"), "B.Ding.Innen?");
    EXPECT_EQ(kurz(u"A.B.Anderes", u"/*1*/"), "Anderes?");
    // In D the name B means a class and there is no using, so the whole name is needed.
    EXPECT_EQ(kurz(u"A.B.Anderes", u"/*2*/"), "A.B.Anderes");
    EXPECT_EQ(kurz(u"System.String", u"/*2*/"), "string");
}

TEST(Compilation, VerweiseAufEinFeld) {
    // Every "feld!" is the field, every "feld" something else.
    std::u16string text = uR"(
using System; using System.Collections.Generic;
class Basis { protected K k; protected K[] viele; internal K Gib(int a) => k; internal List<K> Liste; }
class K : Basis {
    public K feld!; int andere = 1; K(K feld) { this.feld! = feld; base.k.feld! = null; }
    K M(Action<K> ruf) { var x = new K(null) { feld! = k, andere = 2 }; x.feld!.feld! = feld!; if (x is K { feld!: null } y) y.feld! = null; return nameof(feld!) == "feld" ? x : k; }
    void Lokal() { { K feld = null; feld.feld! = feld; } feld! = null; M(feld => feld.ToString()); foreach (var e in viele) e.feld! = Gib(1).feld!; foreach (var e in Liste) Liste[0].feld! = e.feld!; }
    string Text => $"{feld!:feld} {{feld}} {((K)feld!).feld!}"; K E { get { return feld!; } set { feld! = value.feld!; } }
    void Aussen(K a, int feld) { a.feld! = (a as K).feld!; Andere.feld = feld; new Andere { Feld = a.feld! }; int F(K feld) => feld.andere; F(a?.feld!); a!.feld! = null; }
    void Mehr() { try { } catch (Exception feld) when (feld != null) { M(feld); } object o = (feld: feld!, b: 2); T F<T>(T feld) where T : K => feld; F<K>(feld!); }
    class Innen { K o; void N() { o.feld! = null; var (feld, b) = (1, 2); int c = feld; } }
}
class Andere { public static int feld; public K Feld; [Marke(feld = 1)] int f() => feld; }
class Ab : K { Ab() : base(null) { feld! = k.feld!; } }
)";
    std::vector<int32_t> soll;
    // Collects the expected places and takes the marks out in one go. Each "!" is erased before
    // the search goes on, so every offset already fits the finished text: in "a.feld!.feld!" the
    // first is 2 and the second 7.
    for (size_t i; (i = text.find(u"feld!")) != text.npos; text.erase(i + 4, 1))
        soll.push_back(static_cast<int32_t>(i));
    auto k = Uebersetze(text);
    ISymbol feld = Typ(k, u"K").GetMembers(u"feld").at(0);
    // The declaration is the first mark in the text, and only uses are expected from Verweise.
    soll.erase(soll.begin()); // its declaration
    std::vector<int32_t> ist;
    // The search goes by name and also finds locals, parameters and the members of Andere.
    // Comparing the symbol has to sort those out.
    for (const Compilation::Verweis& v : k->Verweise(*k->SyntaxTrees()[0], u"feld"))
        if (v.Symbol == feld)
            ist.push_back(v.Span.Start);
    std::vector<int32_t> anders;
    // Needs both lists in ascending order. The expected one is so by construction, the other only
    // if Verweise answers in the order of the text. What remains is both the uses that were missed
    // and those found wrongly.
    std::ranges::set_symmetric_difference(ist, soll, std::back_inserter(anders));
    // Shows 40 characters, beginning 20 before the place, so that a failure can be found in the
    // source.
    for (int32_t ort : anders)
        ADD_FAILURE() << Text(std::u16string_view(text).substr(static_cast<size_t>(ort) - 20, 40));
}

TEST(Compilation, VerweiseAufEinenTypMitRaum) {
    // T is used four times behind its namespace: in an expression, behind "global::", as the type
    // of a field and behind "new". Its declaration isn't counted.
    auto k = Uebersetze(u"namespace N.M { class T { public static int F; } }\n"
                        u"class C { int a = N.M.T.F + global::N.M.T.F; N.M.T b = new N.M.T(); }");
    const auto verweise = k->Verweise(*k->SyntaxTrees()[0], u"T");
    EXPECT_EQ(verweise.size(), 4u);
    for (const Compilation::Verweis& v : verweise)
        EXPECT_EQ(v.Symbol, Typ(k, u"N.M.T")) << v.Span.Start;
}

/// New projects begin with a main program that has no class.
TEST(Compilation, HauptprogrammOhneKlasse) {
    // T isn't declared as a function, Console is unknown, and there is no using for List. No
    // diagnostics are expected all the same, so names in these statements must not be reported,
    // and the statements must parse.
    auto k = Uebersetze(
        u"using System;\nusing var x = F();\n(int a, int b) = (1, 2);\nfor (int i = 0; i < 3; i++) a++;\n"
        u"if (a > b) { return 1; } else a = a < b ? 1 : 2;\ntry { await T(); }\n"
        u"catch (Exception e) when (e != null) { throw; }\nstatic List<int> F<T>(T t) { return t; }\n"
        u"Console.WriteLine($\"{a}\");\nclass Da { }");
    EXPECT_TRUE(k->GetTypeByMetadataName(u"Da"));
    EXPECT_EQ(k->GetDiagnostics().size(), 0u);
}

TEST(Compilation, Meldungen) {
    // The text has four stretches: its own numbering, a plain #line, one with a span, and its own
    // numbering again after "default".
    auto k = Uebersetze(u"class A : Fehlt<int> {\n#line 7 \"x.larix\"\n Weg.Da f;\n#line (3, 5) - (3, 9) "
                        u"\"y.larix\"\nNichts M(int a { }\n#line default\n#warning Achtung\n}");
    std::string alle;
    for (const Diagnostic& d : k->GetDiagnostics())
        alle += Text(d.Place.Path) + "(" + std::to_string(d.Place.Span.StartLine) + "," +
                std::to_string(d.Place.Span.StartColumn) + ") " + Text(d.Id) + " " + Text(d.Message) + "\n";
    EXPECT_EQ(alle, "y.larix(2,4) CS1026 ) erwartet.\n"
                    "/p/A.cs(6,0) CS1030 Achtung\n"
                    "/p/A.cs(0,10) CS0246 Den Typ oder Namensraum „Fehlt“ gibt es hier nicht.\n"
                    "x.larix(6,1) CS0246 Den Typ oder Namensraum „Weg“ gibt es hier nicht.\n"
                    "y.larix(2,4) CS0246 Den Typ oder Namensraum „Nichts“ gibt es hier nicht.\n");
    // A has two parts, but a name that isn't found in one of them is reported once, not once for
    // each part.
    EXPECT_EQ(Uebersetze(u"partial class A { Nichts a; } partial class A { }")->GetDiagnostics().size(), 1u);
}

} // namespace Tervan::CSharp
