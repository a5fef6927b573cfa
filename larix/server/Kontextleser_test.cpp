/*
 * Tests how the place of the cursor is read, and how unfinished documents are repaired around it.
 * Each case is a text with a "|" for the cursor, which is taken out before the text is cut into
 * pieces. The tables for `OhneHalbes` and the last test but one have no cursor, as they work on
 * the whole text.
 */
#include "larix/server/Kontextleser.h"

#include "basis/text/Text.h"
#include "larix/server/Reparatur.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Larix::Sprachserver {
namespace {

// The result holds views of `text`, so the caller's string has to live on.
Kontext Lies(const std::u16string& text, size_t stelle) {
    return Kontextleser::Lies(text, XmlZerleger::Zerlege(text), stelle);
}

/// What the cursor, "|", is on: the kind of the place, what was typed there, and the elements around.
std::string Beschreibe(std::u16string text) {
    const size_t stelle = text.find(u'|');
    text.erase(stelle, 1);
    const Kontext k = Lies(text, stelle);
    std::string ergebnis = std::to_string(static_cast<int>(k.Art)) + " " + NachUtf8(k.Getippt);
    for (const Tag& tag : k.Offen)
        ergebnis += "/" + NachUtf8(tag.Name);
    return ergebnis;
}

std::string Repariere(std::u16string text) {
    const size_t stelle = text.find(u'|');
    text.erase(stelle, 1);
    return NachUtf8(Reparatur::Repariere(text, XmlZerleger::Zerlege(text), Lies(text, stelle), stelle));
}

TEST(Kontextleser, WeissWoDerCursorIst) {
    // The number is the `KontextArt`: 0 nothing, 1 content, 2 start tag, 3 end tag, 4 attribute, 5
    // value. Then come the typed part and the open elements, outermost first.
    const std::pair<const char16_t*, const char*> faelle[] = {
        {u"|", "1 "},
        {u"<Grid><But|ton", "2 But/Grid"},
        {u"<Grid><|", "2 /Grid"},
        {u"<Grid><Button Content=\"Hal|", "5 Hal/Grid"},
        {u"<Grid><Button Content='Hal'| /></Grid>", "4 /Grid"},
        {u"<Grid><Button |", "4 /Grid"},
        {u"<Grid><Button Con|tent='1' />", "4 Con/Grid"},
        {u"<Grid><Button Width= |", "0 /Grid"},
        {u"<Grid></Gr|", "3 Gr/Grid"},
        {u"<Grid></Grid |>", "0 /Grid"},
        {u"<Grid></Grid>|", "1 "},
        {u"<A><B></A>|", "1 "},
        {u"<A><br/><B x='1'|", "4 /A"},
        {u"<A><!-- a <b|", "0 /A"},
        {u"<A><!-- a -->|", "1 /A"},
        {u"<a b=\"x<y z='|'>", "5 "},
        {u"<A><Bu|</A>", "2 Bu/A"},
        {u"<A><B C|<D/></A>", "4 C/A"},
    };
    for (const auto& [text, soll] : faelle)
        EXPECT_EQ(Beschreibe(text), soll) << NachUtf8(text);
}

TEST(Kontextleser, InnereNamensraeumeVerdecken) {
    const std::u16string text = u"<A xmlns:a='u1' xmlns='h'><B xmlns:a='u2' ";
    const Kontext k = Lies(text, text.size());
    EXPECT_EQ(k.Namensraum(u"a"), u"u2");
    EXPECT_EQ(k.Namensraum(u"b"), std::nullopt);
    // The outer "a" is missing from the list because the inner one hides it.
    EXPECT_EQ(k.Namensraeume(), (std::vector<Kontext::Praefix>{{u"a", u"u2"}, {u"", u"h"}}));
}

TEST(Reparatur, SchliesstWasOffenIstUndBehaeltDenRest) {
    // The tag at the cursor is written anew with double quotes, and open elements get their end
    // tags. Other tags keep their form, such as <C x='1'/>. In the last case the three breaks move
    // behind the new tag, so <C/> stays on its line.
    const std::pair<const char16_t*, const char*> faelle[] = {
        {u"<Grid><Button Content=\"x\" |", "<Grid><Button Content=\"x\" /></Grid>"},
        {u"<Grid><Butt|", "<Grid>     </Grid>"},
        {u"<A>x &am|p; y</A>", "<A>x </A>"},
        {u"<A b='\"' c='1' d='2|", "<A b=\"&quot;\" c=\"1\" />"},
        {u"<A xmlns='u|' b='1' b='2'/>", "<A xmlns=\"u\" b=\"1\" />     "},
        {u"<A><Halb\n<B a='|<C x='1'/><D></A>", "<A>     \n<B /> <C x='1'/><D></D></A>"},
        {u"<A><B>&<C |</B></E><F/>", "<A><B> <C /></B>    <F/></A>"},
        {u"<A b='1' c|><B d/></A>", "<A b=\"1\">  <B  /></A>"},
        {u"<A><B c='1'\nd='2'\n|e\n<C/></A>", "<A><B c=\"1\" d=\"2\" />\n\n\n<C/></A>"},
    };
    for (const auto& [text, soll] : faelle)
        EXPECT_EQ(Repariere(text), soll) << NachUtf8(text);
    // Offset 12 is directly in front of the open comment, which is dropped.
    const std::u16string text = u"<A><B c='1' <!-- open";
    EXPECT_EQ(NachUtf8(Reparatur::Repariere(text, XmlZerleger::Zerlege(text), Lies(text, 12), 12, false)),
              "<A><B c=\"1\" /></A>");
}

TEST(Reparatur, LaesstAllesAnSeinemOrt) {
    // Results are as long as their inputs, with blanks for what is removed. In the last case
    // "</B>" and "<C x='" leave 4 + 6 = 10 of them.
    const std::pair<const char16_t*, const char*> faelle[] = {
        {u"<A><B/><But\n<C></C></A>", "<A><B/>    \n<C></C></A>"},
        {u"<A><B><C x='1' y=/><D/></A>", "<A>   <C x='1'   /><D/></A>"},
        {u"<A x='1' y x='2'><B z='></B></A>", "<A x='1'        ><B    ></B></A>"},
        {u"<A></B><C x='</A>", "<A>          </A>"},
    };
    for (const auto& [text, soll] : faelle)
        EXPECT_EQ(NachUtf8(Reparatur::OhneHalbes(text, XmlZerleger::Zerlege(text))), soll) << NachUtf8(text);
}

TEST(Reparatur, LoeschtWoranDerLeserScheitert) {
    // What goes depends on the place: a tag and its end tag but not the content, one attribute,
    // only the "&", or a whole comment.
    const std::pair<const char16_t*, const char*> faelle[] = {
        {u"<A><w:| b='1'><C/></w:></A>", "<A>          <C/>     </A>"},
        {u"<A b='1'|c='2'/>", "<A b='1'     />"},
        {u"<A>x |&nbsp;</A>", "<A>x  nbsp;</A>"},
        {u"<A><!-- a |-- b --></A>", "<A>               </A>"},
    };
    for (const auto& [markiert, soll] : faelle) {
        std::u16string text = markiert;
        const size_t ort = text.find(u'|');
        // `erase` returns a reference to `text`, so the deletion happens in the string that is
        // compared below.
        EXPECT_TRUE(Reparatur::LoescheAn(text.erase(ort, 1), ort));
        EXPECT_EQ(NachUtf8(text), soll) << NachUtf8(markiert);
    }
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
