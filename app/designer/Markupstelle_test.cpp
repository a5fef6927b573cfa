#include "app/designer/Markupstelle.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {

TEST(Markupstelle, FindetDasEndeDesElements) {
    for (const char16_t* element : {u"<A/>", u"<A B='>' C=\"/>\" />", u"<A></A>", u"<A>x<B/><A>y</A></A >",
                                    u"<A><!-- </A> --><![CDATA[</A>]]></A>"}) {
        const std::u16string text = u"<C>" + std::u16string(element) + u"<A/></C>";
        const auto [von, bis] = Elementbereich(text, 4);
        EXPECT_EQ(NachUtf8(text.substr(von, bis - von)), NachUtf8(element));
    }
    EXPECT_EQ(Elementbereich(u"<Ab C='1'><D>", 1), std::pair(size_t(1), size_t(3))) << "not closed: the name";
    EXPECT_EQ(Elementbereich(u"<Ab", 1), std::pair(size_t(1), size_t(3)));
}

TEST(Markupstelle, FindetDieWurzel) {
    EXPECT_TRUE(Wurzeltag(u"<?xml version='1.0'?>\n<!-- <A> -->\n<B C='>'><D/></B>") == u"B C='>'");
    EXPECT_TRUE(Wurzeltag(u"<B") == u"B");
    EXPECT_TRUE(Wurzeltag(u"<!-- <A>").empty());
}

} // namespace Tervan::Studio::App
