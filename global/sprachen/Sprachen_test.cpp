/*
 * Tests the colouring of single lines, the guessing of an SQL dialect, folding, signatures,
 * suggestions, name hints and indentation. Most colour cases go through Pruefe and Farben, which
 * turn the sections of a line and the state behind it into one readable string. A state stands for
 * everything earlier lines left open, so a case can start in the middle of a comment or string by
 * giving its number. These numbers belong to one language: 2 is an open verbatim string in C# but
 * template text in JavaScript. Changing how a language packs its state means changing its numbers
 * here.
 */
#include "global/sprachen/CSharpSprache.h"
#include "global/sprachen/CodeSprachen.h"
#include "global/sprachen/Einrueckung.h"
#include "global/sprachen/RegelSprache.h"
#include "global/sprachen/SqlSprache.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Sprachen {
namespace {

/// The sections of a line as "t:int b:x o:= z:1 o:; >0": first letters of the kinds (k for Zeichenkette, c
/// for Kommentar), and the state behind it.
std::string Farben(const ICodeSprache& sprache, int32_t zustand, std::u16string_view zeile) {
    std::vector<CodeAbschnitt> abschnitte;
    zustand = sprache.Zerlege(zeile, zustand, abschnitte);
    // Text without a section, such as blanks, does not show up in the result, so a missing colour
    // shows as a missing entry.
    std::string text;
    for (auto& [anfang, laenge, art] : abschnitte)
        text += std::string{"?sbkzcotfv"[static_cast<size_t>(art)], ':'} +
                NachUtf8(zeile.substr(anfang, laenge)) + " ";
    return text + ">" + std::to_string(zustand);
}

// Zustand is the state before the line; the state behind it is the number after > in Farben.
struct Fall {
    int32_t Zustand;
    std::u16string_view Zeile;
    const char* Farben;
};

// Each case starts from its own Zustand; nothing is carried over from the case before it. The line
// is printed on failure, since the loop hides which case it was.
void Pruefe(const Ref<ICodeSprache>& sprache, std::initializer_list<Fall> faelle) {
    for (auto& fall : faelle)
        EXPECT_EQ(Farben(*sprache, fall.Zustand, fall.Zeile), fall.Farben) << NachUtf8(fall.Zeile);
}
void Pruefe(std::u16string_view sprache, std::initializer_list<Fall> faelle) {
    Pruefe(CodeSprachen::NachName(sprache), faelle);
}

} // namespace

TEST(Sprachen, CSharp) {
    Pruefe(u"csharp", {
                          {0, u"int x = 0x1F_u;", "t:int b:x o:= z:0x1F_u o:; >0"},
                          {0, u"    #region Daten", "s:#region Daten >0"},
                          {0, u"a #b", "b:a b:b >0"},
                          {0, u"foo (1) if (x) größe", "f:foo z:1 s:if b:x b:größe >0"},
                          {0, u"x/=2//c", "b:x o:/= z:2 c://c >0"},
                          {0, u"x=*/* a", "b:x o:=* c:/* a >1"},
                          {1, u"b */ c", "c:b */ b:c >0"},
                          {1, u"", ">1"},
                          {0, u"@\"a\"\"b\" 1.5e-3f", "k:@\"a\"\"b\" z:1.5e-3f >0"},
                          {0, u"$@\"abc", "k:$@\"abc >2"},
                          {2, u"x\" y", "k:x\" b:y >0"},
                          {0, u"\"\"\"", "k:\"\"\" >771"},
                          {771, u"a\"\"b\"\"\"\" c", "k:a\"\"b\"\"\"\" b:c >0"},
                          {0, u"$$\"\"\"", "k:$$\"\"\" >771"}, // raw and interpolated
                          {0, u"$\"{a}\" '\\'' \"\" @if", "k:$\"{a}\" k:'\\'' k:\"\" s:if >0"},
                      });
}

// State 2 is template text and 3 is code inside ${ }, plus 256 for an inner brace still open,
// hence 259. Brackets get no section, so in b:2} }` only the second brace is coloured, the one
// that ends the ${. 83886082 is 5 * 16777216 + 2: the low byte says template text, and the rest
// must hold the outer level, because closing the inner literal has to lead back to 259. State 16
// is a quoted string continued by a backslash at the end of the line.
TEST(Sprachen, JavaScriptUndTypeScript) {
    Pruefe(u"javascript",
           {
               {0, u"x = /ab+c/gi.test(s)", "b:x o:= k:/ab+c/gi o:. f:test b:s >0"},
               {0, u"(a)/2/b; return /[/]/;", "b:a o:/ z:2 o:/ b:b o:; s:return k:/[/]/ o:; >0"},
               {0, u"`a ${b} c`", "k:` k:a  o:${ b:b o:} k: c` >0"},
               {0, u"`abc", "k:` k:abc >2"},
               {2, u"def`;", "k:def` o:; >0"},
               {0, u"`x ${ {a:1,", "k:` k:x  o:${ b:a o:: z:1 o:, >259"},
               {259, u"b:2} }`", "b:b o:: z:2 o:} k:` >0"},
               {3, u"`in` /* offen", "k:`in` c:/* offen >3"},
               {259, u"return `<li>", "s:return k:` k:<li> >83886082"}, // a literal in a literal
               {83886082, u"${a}</li>`", "o:${ b:a o:} k:</li>` >259"},
               {259, u"})}` + 'it\\", "o:} k:` o:+ k:'it\\ >16"},
               {16, u"s' + 1", "k:s' o:+ z:1 >0"},
               {0, u"#!/usr/bin/env node's", "c:#!/usr/bin/env node's >0"},
               {0, u"let n: number = # 1n", "s:let b:n o:: b:number o:= b:# z:1n >0"},
           });
    // After the colon number is a type here, while the JavaScript case above expects a plain name
    // for the same text.
    Pruefe(u"typescript", {{0, u"let n: number; @Component({}) #priv",
                            "s:let b:n o:: t:number o:; t:@Component b:#priv >0"}});
    // Each slash looks for its end in vain; that must not take the square of the length.
    std::u16string lang;
    while (lang.size() < 1'000'000)
        lang += u"/[";
    // Only the end is compared: the last slash finds no partner and stays an operator. Searching
    // the rest of the line for each of the 500000 slashes would take about 500000 * 500000 steps,
    // which shows as running time and not as a failed expectation.
    EXPECT_TRUE(Farben(*CodeSprachen::NachName(u"javascript"), 0, lang).ends_with("o:/ >0"));
}

// In the second case the backslash takes the first of three quotes, so only two are left and the
// text block goes on until the three behind c.
TEST(Sprachen, Java) {
    Pruefe(u"java",
           {
               {0, u"String s = \"\"\"", "b:String b:s o:= k:\"\"\" >2"},
               {2, u"a\\\"\"\"c\"\"\";", "k:a\\\"\"\"c\"\"\" o:; >0"},
               {0, u"@Override int f() {x>>>=1_000L}", "t:@Override t:int f:f b:x o:>>>= z:1_000L >0"},
           });
}

// The state counts open braces in steps of 256, and the low part tells what is open inside them:
// 513 is two braces plus a comment. In the last case three braces close a depth of two, and the
// state stops at 0 instead of going below it. Inside a block color before a colon is a property,
// but a in a:hover { is a selector. #fff counts as a value, while #abcde with its five digits does
// not.
TEST(Sprachen, Css) {
    Pruefe(
        u"css",
        {
            {0, u"a:hover, .btn > #main {", "b:a f::hover o:, b:.btn o:> b:#main o:{ >256"},
            {256, u"  color: #fff !IMPORTANT; #abcde", "t:color o:: z:#fff s:!IMPORTANT o:; b:#abcde >256"},
            {256, u"margin: -10px 0 .5em 50%", "t:margin o:: z:-10px z:0 b:.5em z:50% >256"},
            {256, u"a:hover { top: 0 }", "b:a f::hover o:{ t:top o:: z:0 o:} >256"},
            {0, u"'a\\", "k:'a\\ >4"},
            {4, u"b' c", "k:b' b:c >0"},
            {0, u"@media (max-width: 600px) {", "s:@media o:( b:max-width f:: z:600px o:) o:{ >256"},
            {512, u"/* a", "c:/* a >513"},
            {513, u"b */ }}}", "c:b */ o:} o:} o:} >0"},
        });
}

// State 1 is a comment, 2 a CDATA section, 3 the inside of a tag, 4 a double-quoted attribute
// value and 8 the content of a script. In state 8 nothing is coloured until </script>, so the
// quote in don't opens no string. A < or & followed by a blank is plain text, and so is an entity
// name that is too long.
TEST(Sprachen, XmlUndHtml) {
    Pruefe(u"html",
           {
               {0, u"<a href=\"x\">text</a>", "o:< s:a b:href o:= k:\"x\" o:> o:</ s:a o:> >0"},
               {0, u"<img src=\"a", "o:< s:img b:src o:= k:\"a >4"},
               {4, u"b\" alt=1/>", "k:b\" b:alt o:= b:1 o:/> >0"},
               {3, u"class='x'>", "b:class o:= k:'x' o:> >0"},
               {0, u"<!-- a", "c:<!-- a >1"},
               {1, u"b --> c<![CDATA[", "c:b --> k:<![CDATA[ >2"},
               {0, u"<script>", "o:< s:script o:> >8"}, // nothing is a tag there
               {8, u"i < n; i<b; // don't", ">8"},
               {8, u"</script>a < b's", "o:</ s:script o:> >0"},
               {0, u"<!DOCTYPE html> &amp; & b &zu-lang-fuer-x;", "o:<! t:DOCTYPE b:html o:> o:&amp; >0"},
           });
}

TEST(Sprachen, JsonUndYaml) {
    // A string before a colon is a key and gets t, even with a blank between them; other strings
    // get k.
    Pruefe(u"json", {
                        {0, u"{\"n\" : -1.5e3, \"ok\": true}",
                         "o:{ t:\"n\" o:: z:-1.5e3 o:, t:\"ok\" o:: s:true o:} >0"},
                        {0, u"[\"a\", abc123 😀] /* x", "o:[ k:\"a\" o:, b:abc z:123 o:😀 o:] c:/* x >1"},
                    });
    // A colon makes a key only with a blank behind it, and # starts a comment only at the start or
    // after a blank, so key:value and a#b stay uncoloured. The word on is a key before its colon,
    // though yes is a keyword as a value.
    Pruefe(u"yaml", {
                        {0, u"key: value # note", "t:key o:: c:# note >0"},
                        {0, u"- - on: yes", "o:- o:- t:on o:: s:yes >0"},
                        {0, u"ratio: -1.5e-3, ~ +", "t:ratio o:: z:-1.5e-3 o:, s:~ >0"},
                        {0, u"ref: *base |", "t:ref o:: v:*base o:| >0"},
                        {0, u"# a: b", "c:# a: b >0"},
                        {0, u"\"a b\": 'c'", "k:\"a b\" o:: k:'c' >0"},
                        {0, u"key:value a#b ## x", "c:## x >0"},
                        {0, u"---", "o:--- >0"},
                        {0, u"a: [1, {b: no}]", "t:a o:: o:[ z:1 o:, o:{ s:no o:} o:] >0"},
                    });
}

TEST(Sprachen, SqlDialekte) {
    using enum SqlDialekt;
    auto sql = [](SqlDialekt dialekt, std::initializer_list<Fall> faelle) {
        Pruefe(SqlSprache::Gemeinsame(dialekt), faelle);
    };
    // Block comments nest here: after two openings and one end the state is 257, which is 256 for
    // the extra level plus 1 for the comment.
    sql(TSql, {
                  {0, u"SELECT @@ROWCOUNT,@x FROM [my ]]t] -- x",
                   "s:SELECT f:@@ROWCOUNT o:, v:@x s:FROM b:[my ]]t] c:-- x >0"},
                  {0, u"/* a /* b */", "c:/* a /* b */ >257"},
                  {1, u"*/ N'It''s' #temp 0x1F", "c:*/ k:N'It''s' b:#temp z:0x1F >0"},
                  {0, u"left sysdatetime() nvarchar 1.", "s:left f:sysdatetime o:() t:nvarchar z:1. >0"},
              });
    // A dollar-quoted text ends only at its own tag, so $$ inside $body$ is content. 0x1F is no
    // number in this dialect and falls apart into 0 and a name.
    sql(PostgreSql, {
                        {0, u"$1 $body$ a", "v:$1 k:$body$ a >260"},
                        {260, u"$$ $body$ x::text", "k:$$ $body$ b:x o::: t:text >0"},
                        {0, u"E'a\\'b' 0x1F \"Name\"", "k:E'a\\'b' z:0 b:x1F b:\"Name\" >0"},
                    });
    sql(MySql, {
                   {0, u"\"a\\\"b\" `t` /* /* */ # note", "k:\"a\\\"b\" b:`t` c:/* /* */ c:# note >0"},
                   {0, u"'a\\", "k:'a\\ >2"},
               });
    sql(Sqlite, {{0, u"a=? AND b=:b", "b:a o:= v:? s:AND b:b o:= v::b >0"}});
}

/// One file extension for all dialects.
TEST(Sprachen, MySqlVerraetSich) {
    // The first text looks like MySQL in three places that must not count: a backslash before a
    // closing quote, backticks in a comment and ENGINE in brackets. The others show that backticks
    // or ENGINE= alone are enough.
    const std::pair<std::u16string_view, SqlDialekt> faelle[] = {
        {u"SELECT 'C:\\temp\\'; -- `a`\nSELECT [ENGINE] = 1", SqlDialekt::TSql},
        {u"-- x\nCREATE TABLE `a` (b INT);", SqlDialekt::MySql},
        {u"CREATE TABLE a (b INT) ENGINE=InnoDB;", SqlDialekt::MySql},
    };
    for (auto& [text, dialekt] : faelle)
        EXPECT_EQ(SqlSprache::Fuer(text), SqlSprache::Gemeinsame(dialekt)) << NachUtf8(text);
}

TEST(Sprachen, SqlFaltetUndKenntSignaturen) {
    auto sprache = SqlSprache::Gemeinsame(SqlDialekt::TSql);
    std::vector<CodeFaltbereich> bereiche;
    sprache->Faltbereiche(
        u"BEGIN TRAN\n--#Region x\r\nBEGIN (\rCASE\n END CASE\n)\nEND\n/* a\n*/\n--#endregion", bereiche);
    EXPECT_EQ(bereiche, (std::vector<CodeFaltbereich>{{1, 9}, {2, 6}, {2, 5}, {3, 4}, {7, 8}}));

    std::vector<CodeSignatur> signaturen;
    sprache->Signaturen(u"convert", signaturen);
    ASSERT_EQ(signaturen.size(), 2u);
    EXPECT_EQ(signaturen[1].ToString(), u"CONVERT(data_type, expression, style)");
}

TEST(Sprachen, Regeln) {
    std::u16string meldung;
    CodeRegeln regeln{.Name = u"Ini", .Schluesselwoerter = {u"if"}, .Zeilenkommentar = u";"};
    regeln.Blockkommentar = {u"(*", u"*)"};
    // Given with the short mark first, yet the triple quote must win. As the longest marks are
    // tried first it becomes kind 0, so its open state is 2.
    regeln.Zeichenketten = {{u"\""}, {u"\"\"\"", true}};
    Pruefe(RegelSprache::Baue(regeln, meldung), {
                                                    {0, u"x = \"\"\"abc", "b:x o:= k:\"\"\"abc >2"},
                                                    {2, u"def\"\"\" y", "k:def\"\"\" b:y >0"},
                                                    {0, u"a = \"b ; \\\"c", "b:a o:= k:\"b ; \\\"c >0"},
                                                    {0, u"IF if(* b", "b:IF s:if c:(* b >1"},
                                                    {1, u"c *) d ; e", "c:c *) b:d c:; e >0"},
                                                });
    regeln.Zeilenkommentar = u"--";
    regeln.Blockkommentar = {u"--[[", u"]]"};
    // Both marks are equally long and keep their order, so the double quote is kind 0. It may not
    // span lines, but a backslash at the end of the line still carries it over as state 2. The
    // quote in 10'000 belongs to the number, although it is also a string mark.
    regeln.Zeichenketten = {{u"\""}, {u"'"}};
    Pruefe(RegelSprache::Baue(regeln, meldung), {
                                                    {0, u"a --[[ b", "b:a c:--[[ b >1"},
                                                    {0, u"x = 10'000; y", "b:x o:= z:10'000 o:; b:y >0"},
                                                    {0, u"\"a\\", "k:\"a\\ >2"},
                                                    {2, u"b\" c", "k:b\" b:c >0"},
                                                });
    regeln.Zeichenketten = {{u"\""}, {u"R\"", false, true}};
    const auto roh = RegelSprache::Baue(regeln, meldung);
    Pruefe(roh, {{0, u"R\"(a \" \\)\" b", "k:R\"(a \" \\)\" b:b >0"}});
    std::vector<CodeAbschnitt> egal;
    // The state is taken from a first run because it depends on the mark sql. With it, )" stays
    // content and only )sql" closes.
    const int32_t offen = roh->Zerlege(u"x = R\"sql(a", 0, egal);
    Pruefe(roh, {{offen, u"b)\" )\" c )sql\" d", "k:b)\" )\" c )sql\" b:d >0"}});
    regeln.Blockkommentar = {u"(*", u"*)"};
    regeln.GrossKleinEgal = true;
    // A comment mark made of letters must end as a word does: rem x is a comment, remote is not.
    // Without an escape character the quote after the backslash closes the string.
    regeln.Zeilenkommentar = u"REM";
    regeln.Fluchtzeichen.reset();
    Pruefe(RegelSprache::Baue(regeln, meldung),
           {{0, u"IF \"a\\\" rem x", "s:IF k:\"a\\\" c:rem x >0"}, {0, u"remote", "b:remote >0"}});

    // With three characters the length is fine; it is the blank inside that breaks the rule.
    regeln.Blockkommentar->second = u"* )";
    EXPECT_FALSE(RegelSprache::Baue(regeln, meldung));
    EXPECT_EQ(meldung, u"Der Blockkommentar braucht Anfang und Ende mit 1 bis 8 Zeichen.");
    // Together with the keyword if this makes 5001 words. The block comment is still broken, so
    // this also fixes that the number of words is checked first.
    regeln.Typen.assign(5000, u"x");
    EXPECT_EQ(RegelSprache::Pruefe(regeln), u"Mehr als 5000 Wörter.");
}

TEST(Sprachen, Namen) {
    using enum Namensworte::Neuheit;
    // A match from the first list is certain, one from the second only possible. A blank in a
    // pattern matches any run of blanks, and after # also none. ^ demands the very start of the
    // line, so even an indented import does not count. Matches begin at a word, which rules out
    // subclass, and a qualified name such as a::b. may already stand behind them.
    const Namensworte worte{{u"# define"}, {u"class", u"^import", u"create table"}, GrossKlein::Egal};
    for (auto [zeile, neuheit] : {std::pair{u"#define ", Sicher},
                                  {u"  #  define ", Sicher},
                                  {u"enum class ", Moeglich},
                                  {u"subclass ", Bekannt},
                                  {u"import ", Moeglich},
                                  {u"  import ", Bekannt},
                                  {u"from a import ", Bekannt},
                                  {u"Create  Table ", Moeglich},
                                  {u"table ", Bekannt},
                                  {u"class a::b.", Moeglich},
                                  {u"class a : b.", Bekannt},
                                  {u"", Bekannt}})
        EXPECT_EQ(worte.Hinter(zeile), neuheit) << NachUtf8(zeile);
}

TEST(Sprachen, Tafel) {
    EXPECT_EQ(CodeSprachen::NachDateiname(u"C:\\x\\Programm.CS"), CSharpSprache::Gemeinsame());
    // None of these has a usable extension: a dot in a folder, nothing after the dot, nothing
    // before it, an empty path, an unknown ending.
    for (auto pfad : {u"C:\\a.cs\\datei", u"datei.", u".gitignore", u"", u"x.larix"})
        EXPECT_FALSE(CodeSprachen::NachDateiname(pfad));
    EXPECT_EQ(CodeSprachen::NachDateiname(u"/p/GNUmakefile.in"), CodeSprachen::NachName(u"make"));
    EXPECT_TRUE(CodeSprachen::NachName(u"TypeScript"));
    EXPECT_FALSE(CodeSprachen::NachName(u"ts"));
}

TEST(Sprachen, Vorschlaege) {
    auto texte = [](std::u16string_view sprache, std::u16string_view text, size_t hoechstens) {
        auto objekt = CodeSprachen::NachName(sprache);
        std::vector<CodeVorschlag> liste;
        // The cursor is at the end of the text. The result of Als is used unchecked, so only
        // languages that offer suggestions may be named here.
        Als<ICodeVorschlaege>(objekt.get())->Vorschlaege(text, text.size(), liste);
        std::string alle;
        for (auto& vorschlag : std::span(liste).first(std::min(hoechstens, liste.size())))
            alle += NachUtf8(vorschlag.Text) + " ";
        return alle;
    };
    EXPECT_EQ(texte(u"csharp", u"", 3), "abstract add and ");
    // The letter r before the cursor does not filter the list; all values of clear are offered.
    EXPECT_EQ(texte(u"css", u"p { clear : r", 9), "none left right both auto inherit initial unset ");
    EXPECT_EQ(texte(u"css", u"p { dis", 2), "::after ::before ");
    // The innermost open tag is wanted: the commented x, the > in quotes and the closed br must
    // not disturb the search.
    EXPECT_EQ(texte(u"xml", u"<a><!-- <x> --><b c='>'><br/></", 1), "b ");
    EXPECT_EQ(texte(u"html", u"<input id=x TYPE=\"", 2), "text password ");
    // br needs no end tag, and y inside the script is no tag, so div is still open.
    EXPECT_EQ(texte(u"html", u"<div>a<br>b <script>x<y</script></", 1), "div ");
    EXPECT_EQ(texte(u"css", u"@media print { a:", 2), ":hover :focus ");
    // Words of the text follow the fixed ones, each once: alpha occurs twice, and null is already
    // there.
    EXPECT_EQ(texte(u"json", u"alpha beta alpha 3x_ abc null be abc", 9), "true false null alpha beta ");
}

TEST(Sprachen, UnsinnBleibtInDerZeile) {
    // The fixed seed gives the same lines on each run, so a failure can be repeated.
    std::mt19937 zufall(1);
    constexpr std::u16string_view stuecke[] = {
        u"/*", u"*/",     u"//",     u"\"", u"\"\"\"", u"'",  u"`",  u"${", u"}",   u"{",
        u"<",  u"<!--",   u"-->",    u">",  u"&",      u"#",  u"@",  u"$",  u"$a$", u"\\",
        u"/",  u"[",      u"]",      u":",  u"- ",     u"1.", u"0x", u"1e", u"if",  u"ä",
        u" ",  u"\xD83D", u"\xDE00", u"\t", u"END",    u"--", u"~",  u"٣",  u"(",   u"."};
    std::vector<Ref<ICodeSprache>> sprachen;
    for (auto name : {u"csharp", u"css", u"html", u"javascript", u"java", u"json", u"yaml"})
        sprachen.push_back(CodeSprachen::NachName(name));
    for (auto dialekt : {0, 1, 2, 3})
        sprachen.push_back(SqlSprache::Gemeinsame(static_cast<SqlDialekt>(dialekt)));
    for (auto& sprache : sprachen) {
        int32_t zustand = 0;
        for (int n = 0; n < 3000; n++) {
            std::u16string zeile;
            for (size_t i = zufall() % 12; i > 0; i--)
                zeile += stuecke[zufall() % std::size(stuecke)];
            std::vector<CodeAbschnitt> abschnitte;
            // The state is carried on, so the 3000 lines act as one text and also reach states
            // that no single line leads to.
            zustand = sprache->Zerlege(zeile, zustand, abschnitte);
            int32_t ende = 0;
            for (auto& abschnitt : abschnitte) {
                // Sections must be in order, not empty and free of overlaps; gaps are allowed.
                ASSERT_TRUE(abschnitt.Anfang >= ende && abschnitt.Laenge > 0) << NachUtf8(zeile);
                ende = abschnitt.Anfang + abschnitt.Laenge;
            }
            ASSERT_LE(static_cast<size_t>(ende), zeile.size()) << NachUtf8(zeile);
        }
    }
}

TEST(Einrueckung, WieDieMeistenZeilen) {
    using E = Einrueckung;
    // The flag is true for blanks and false for tabs; the number is the width, with 0 when none is
    // given. In the text with d behind a tab, blanks win by three lines to one. Attributes aligned
    // at column 8 do not spoil the width of 4.
    const std::pair<std::u16string_view, std::optional<E>> faelle[] = {
        {u"", std::nullopt},
        {u"a\n b\n/*\n * c\n */\n", std::nullopt}, // a single blank is none
        {u"def f(a):\n    if a:\n        x = 1\n", E{true, 4}},
        {u"a:\n  b:\n    c: 1\n  d: 2\n", E{true, 2}},
        {u"all:\n\tcc a.c\n\tcc b.c\n", E{false, 0}},
        {u"{\n  a\n    b\n      c\n\td\n", E{true, 0}},
        {u"<A B='1'\n        C='1'\n        D='2'>\n    <E />\n</A>\n", E{true, 4}},
    };
    for (const auto& [text, einzug] : faelle)
        EXPECT_EQ(E::Von(text), einzug) << NachUtf8(text);
    const auto c = CodeSprachen::NachName(u"java");
    // Three comment lines start with blanks and only one code line with a tab. Knowing the
    // language leaves the comments out, so the tab decides.
    EXPECT_EQ(
        E::Von(u"/* A licence\n   of three\n   lines */\n   // and one\nint f() {\n\treturn 1;\n", c.get()),
        (E{false, 0}));
    const auto make = CodeSprachen::NachDateiname(u"/p/Makefile");
    // The only indented line uses blanks, yet the answer for make is tabs.
    EXPECT_EQ(E::Von(u"OBJS = a.o \\\n       b.o\n", make.get()), (E{false, 0}));
}

} // namespace Tervan::Global::Sprachen
