/*
 * Checks the search for elements, parents, tags and attributes on short pages, mostly with input
 * that would mislead a plain search: a ">" in quotes, a closing tag in a comment, markup that
 * breaks off. Expected places are looked up in the text or given as indices.
 */
#include "app/designer/Markupstelle.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {

TEST(Markupstelle, FindetDasEndeDesElements) {
    for (const char16_t* element : {u"<A/>", u"<A B='>' C=\"/>\" />", u"<A></A>", u"<A>x<B/><A>y</A></A >",
                                    u"<A><!-- </A> --><![CDATA[</A>]]></A>"}) {
        // Index 4 is the name behind "<C><". The sibling behind would show in the result if the
        // range came out too long.
        const std::u16string text = u"<C>" + std::u16string(element) + u"<A/></C>";
        const auto [von, bis] = Elementbereich(text, 4);
        EXPECT_EQ(NachUtf8(text.substr(von, bis - von)), NachUtf8(element));
    }
    EXPECT_EQ(Elementbereich(u"<Ab C='1'><D>", 1), std::pair(size_t(1), size_t(3))) << "not closed: the name";
    EXPECT_EQ(Elementbereich(u"<Ab", 1), std::pair(size_t(1), size_t(3)));
}

TEST(Markupstelle, FindetDasElementZuEinerStelle) {
    const std::u16string_view text = u"<A>\n  <B C='1'\n     D='2'/>\n  <E/>\n</A>";
    const auto ort = [&](std::u16string_view stelle) { return text.find(stelle); };
    const std::pair<size_t, std::optional<size_t>> faelle[] = {
        {ort(u"  <B"), ort(u"B C")}, // where the line begins
        {ort(u"   D="), ort(u"B C")},
        {ort(u"<E") - 1, ort(u"E/")},
        {ort(u"</A") + 2, std::nullopt},
    };
    for (const auto& [stelle, name] : faelle)
        EXPECT_EQ(Elementname(text, stelle), name) << stelle;
    EXPECT_EQ(Elternname(text, ort(u"E/")), ort(u"A>"));
    EXPECT_EQ(Elternname(text, ort(u"A>")), std::nullopt) << "the page itself";
    // The A.B at 4 is a property, so the parent of the C at 9 is the A at 1.
    EXPECT_EQ(Elternname(u"<A><A.B><C/></A.B></A>", 9), 1u);

    const auto [von, bis] = MitZeile(text, Elementbereich(text, ort(u"B C")));
    EXPECT_EQ(NachUtf8(std::u16string(text).erase(von, bis - von)), "<A>\n  <E/>\n</A>");
    // With other tags on the same line the range from 3 to 7 has to stay as it is.
    EXPECT_EQ(MitZeile(u"<A><B/></A>", {3, 7}), std::pair(size_t(3), size_t(7)));
}

TEST(Markupstelle, FindetDieWurzel) {
    EXPECT_TRUE(Wurzeltag(u"<?xml version='1.0'?>\n<!-- <A> -->\n<B C='>'><D/></B>") == u"B C='>'");
    EXPECT_TRUE(Wurzeltag(u"<B") == u"B");
    EXPECT_TRUE(Wurzeltag(u"<!-- <A>").empty());
}

TEST(Markupstelle, MerktObEinTagGanzIst) {
    for (const char16_t* ganz : {u"A", u"A /", u"A b=\"1\"", u"x:A\n  b='\"' x:c = \"= d\"/"})
        EXPECT_TRUE(IstGanzerTag(ganz)) << NachUtf8(ganz);
    // In the last case the quote behind b closes only before the 1, and what is left has no "=".
    for (const char16_t* halb :
         {u"", u"A b", u"A b=", u"A b=\"", u"A b c=\"1\"", u"A b= c=\"1\"", u"A b=\" c=\"1\""})
        EXPECT_FALSE(IstGanzerTag(halb)) << NachUtf8(halb);
}

TEST(Markupstelle, LiestAttribute) {
    const std::u16string_view tag = u"A\n\tB='1=\"2\"'\n\tWidth = \"300\" MinWidth=\"4\"";
    // The blanks around "=" belong neither to the name nor to the value.
    EXPECT_TRUE(Attributwert(tag, u"Width") == u"300");
    EXPECT_TRUE(Attributwert(tag, u"B") == u"1=\"2\"");
    EXPECT_FALSE(Attributwert(tag, u"A") || Attributwert(u"A B", u"B") || Attributwert(u"A B=\"", u"B"));
}

TEST(Markupstelle, FolgtDemText) {
    const std::u16string_view damals = u"<A B='1'/><C/>";
    EXPECT_EQ(Spaeter(damals, u"<A B='234'/><C/>", 1), 1u);
    // The value has grown by two characters, which push the C from 11 to 13.
    EXPECT_EQ(Spaeter(damals, u"<A B='234'/><C/>", 11), 13u);
    EXPECT_EQ(Spaeter(damals, u"<A B=''/><C/>", 11), 10u);
    EXPECT_EQ(Spaeter(damals, damals, 11), 11u);
    // The C itself is gone, so there is no place for it, not even a near one.
    EXPECT_EQ(Spaeter(damals, u"<A B='1'/>", 11), std::nullopt);
}

} // namespace Tervan::Studio::App
