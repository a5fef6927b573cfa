/*
 * Compares the glyphs and positions that TextShaper produces with expected ones. For words and
 * paragraphs the expectation comes from a Referent, which also supplies the font; for the variable
 * font it is written out by hand. Both sides go through Bild, so that two glyph rows count as
 * equal when they draw the same picture, even if offsets and advances are shared out differently.
 */
#include "basis/proben/Testdaten.h"
#include "global/fonts/Testschrift.h"
#include "global/fonts/VariableFont.h"
#include "global/text/Referent.h"
#include "global/text/TextShaper.h"
#include "global/text/Textproben.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Text {

/// Glyphs and where they are drawn, seen from the start of the line. An advance may stand at either of
/// two glyphs in one place.
static std::string Bild(const std::vector<ShapedGlyph>& glyphen) {
    std::string bild;
    // The pen turns relative offsets into places on the line: an "A" 500 wide and then a mark with
    // XOffset -450 give the mark 500 - 450 = 50.
    int stift = 0;
    for (auto& g : glyphen) {
        bild += std::to_string(g.Glyph) + '@' + std::to_string(stift + g.XOffset) + ',' +
                std::to_string(g.YOffset) + ' ';
        stift += g.XAdvance;
    }
    // The total width closes the string, so that a wrong advance on the last glyph shows too.
    return bild + std::to_string(stift);
}

/// Words that show what is special in a script: joiners, stacks, signs on all sides.
// clang-format off
constexpr struct {
    const char* Schrift;
    std::u32string_view Woerter;
} Wortproben[] = {
    {"NotoSansDevanagari", U"कुप्\u200Cर्याइ र्\u200Cवाण्डाली क्वार्ट्स पुनर्स्वरूपित हल्बि पीढ़ियों अ\u200Dॅप"},
    {"NotoSansBengali", U"মর্মোদ্ঘাটন লেপ্\u200Cটাইবেন চিম্\u200Cটচ্ছিলে ওঠাচ্ছিস গছাইয়াছ"},
    {"NotoSansGurmukhi", U"ਪ੍ਰਕਾਸ਼ਕ ਪ੍ਰਭਾਸ਼ਿਤ ਵਰ੍ਹਾ ਗੂੜ੍ਹਾ"},
    {"NotoSansGujarati", U"કીર્તિવાળું સર્વિસીઝ વિજ્ઞપ્તિપત્ર રિસ્ટ્રિક્શન ઍરોસ્ટોક્રસી"},
    {"NotoSansOriya", U"କ୍ୟାଲେଣ୍ଡର୍\u200C ତୁର୍କୀ ରୋଥେରା ଫୋର୍ସ୍ ଉପଯୋଗକର୍ତ୍ତା"},
    {"NotoSansTelugu", U"ఫ్రైయింగ్ బ్రైన్ ఆంధ్రరాష్ట్రం పిట్\u200Cకైర్న్ క్రిస్\u200Cమస్"},
    {"NotoSansKannada", U"ಸಂಪೂರ್ಣ ಪ್ರೋಗ್ರಾಂ ಕನ್ಸೋಲ್ ಎನ್\u200Cಕೊಂಗೊ"},
    {"NotoSansMalayalam", U"ഇന്ദ്രന്\u200D ശ്രീരാജ് കണക്കാക്കാന്\u200D ദമ്യം മൌനരോദനം"},
    {"NotoSansSinhala", U"ප්\u200Dරත්\u200Dයාස්ථ ක්\u200Dරියා සන්ග්\u200Dරෝ රොනාල්ඩෝ වර්\u200Dගය"},
    {"NotoSansLao", U"ນ້ຳ ຈືຈຳ ຕ່ຳແໜ່ງ"},
    {"NotoSerifTibetan", U"འབྲུག། བྷྲུ་ནའི ལོའུ ཅ་མཛོད"},
    {"NotoSansMyanmar", U"သင်္ကေတ မြောက်ပိုင်း နေရောင်ခြည်"},
    {"NotoSerifMyanmar", U"မို့ခ်ရှာ"}, // syllables keep their distance
    {"NotoSansKhmer", U"ជ្រើស។ ដែលបានបង្កើត អាកទូប៊ី អ៊កហែម ម៉ោងនៅនេប៉ាល់"},
    {"NotoNastaliqUrdu", U"پاکستان سلیمان چھوٹے سعودی زمبابوے"},
    {"NotoNaskhArabic", U"السّلام گی\u200Cئزی قره\u200Cچایی يتآكل"},
    {"NotoSansSyriac", U"ܠܫܢܐ ܣܘܪܝܝܐ ܐܒܐ ܕܐܪܐ"},
    {"NotoSansNKo", U"ߒߞߏ ߞߊ߲ߜߍ"},
    {"NotoSansAdlam", U"𞤂𞤭𞤵𞥅𞤴𞤵𞤫𞥅 𞤘𞤢𞤲𞤶𞤭𞤴𞤮𞥅"},
    {"NotoSansMongolian", U"ᠮᠣᠩᠭᠣᠯ ᠪᠢᠴᠢᠭ᠋ ᠫᠯᠳᠷᠻ"},
    {"NotoSansChakma", U"𑄢𑄢𑄮𑄑𑄮𑄁𑄉𑄚𑄴 𑄟𑄧𑄢𑄨𑄥𑄥𑄴"},
    {"NotoSansJavanese", U"ꦲꦏ꧀ꦱꦫꦗꦮ ꦥꦿꦢꦺꦱ"},
    {"NotoSansBalinese", U"ᬏᬄᬌᬾᬝᬂᬝᬹᬘᬸᬎᭀ"},
    {"NotoSansTamil", U"ஞொஙூஉௌஜுடாஒெஐே"},
    {"NotoSansThai", U"ซ้ตฺต๋ซึง๎ฎูฆี"},
    {"NotoSansLepcha", U"ᰕᰮᰍᰩᰓᰨᰈᰴᰗᰬᰐᰳᰎᰲ"},
    {"NotoSansLimbu", U"ᤆᤣᤇᤩᤘᤰᤖᤧᤑ᤺ᤆᤠᤌᤸ"},
    {"NotoSansCham", U"ꨈꨲꨊꨬꨒꩍꨐꨭꨉꩌꨆꨪꨒꨵ"},
    {"NotoSansTaiTham", U"ᨮᩜᨯᩯᨪ᩸ᨷᩰᨥᩡᨴᩭᨶᩛ"},
    {"NotoSansSundanese", U"ᮖ᮫ᮓᮀᮒᮁᮘᮡᮌᮤᮘᮩᮍᮂ"},
    {"NotoSansBuginese", U"ᨇᨗᨒᨚᨊᨛᨕᨙᨒᨘ"},
    {"NotoSansBatak", U"ᯆᯫᯔᯨᯌᯱᯊᯬᯆᯭᯉ᯲ᯈᯧ"},
    {"NotoSansRejang", U"ꤻꥈꤼꥑꥀꥋꤵ꥓ꥀꥒꥁꥍꤽꥐ"},
    {"NotoSansSaurashtra", U"ꢙꢀꢘꢸꢒ꣄ꢕꣂꢋꢹꢌꢴꢚꢼ"},
    {"NotoSansKayahLi", U"ꤚ꤫ꤏꤦꤛꤨꤒ꤭ꤙꤧꤡꤩꤢꤪ"},
    {"NotoSansKaithi", U"𑂔𑂀𑂍𑂴𑂛𑂱𑂛𑂹𑂐𑂺𑂑𑂰𑂗𑂁"},
    {"NotoSansBrahmi", U"𑀙𑀻𑀙𑀹𑀐𑀺𑀗𑁀𑀉𑁁𑀏𑁃"},
    {"NotoSansThaana", U"ޅާމަގެގޫޖްޏީޘޮ"},
    {"NotoSansMeeteiMayek", U"ꯍꯩꯖ꯭ꯓꯪꯈꯤꯖꯨꯋꯥꯅꯦ"},
    {"NotoSansTaiViet", U"ꪋꪰꪎꪳꪓꪲꪇꪸꪎꪴꪅ꪿ꪒꪷ"},
    {"NotoSansBamum", U"ꚠ꛰ꚣ꛱"},
};
// clang-format on

TEST(Satzvergleich, Woerter) {
    for (auto& probe : Wortproben) {
        // The script shapers place glyphs without pair kerning, so the expected side has to leave
        // it out as well.
        Referent referent(probe.Schrift, OhneKerning);
        std::vector<ShapedGlyph> erwartet;
        referent.Forme(probe.Woerter, erwartet);
        EXPECT_EQ(Bild(TextShaper::ShapeVisual(probe.Woerter, *referent.Font, -1, true)), Bild(erwartet))
            << probe.Schrift;
    }
}

/// A font whose "A" is 500 wide at weight 400 and 800 at 900, with the accent 50 and 100 behind its origin.
TEST(Satzvergleich, BreitenUndMarkenFolgenDenAchsen) {
    const auto font = Fonts::TrueTypeFont::Parse(Fonts::LiesDatei(std::string(Testdaten) + "marken.otf"));
    // The middle case checks interpolation: 650 lies halfway between 400 and 900, so the width is
    // 500 + 300 / 2 = 650 and the accent stands at 50 + 50 / 2 = 75.
    for (auto [gewicht, bild] :
         {std::pair{400, "1@0,0 2@50,-50 500"}, {650, "1@0,0 2@75,-50 650"}, {900, "1@0,0 2@100,-50 800"}}) {
        // Each weight becomes a font of its own, so nothing derived from another instance's tables
        // can be reused for it.
        const auto instanz =
            Fonts::TrueTypeFont::Parse(Fonts::VariableFont::Instantiate(*font, {{"wght", gewicht}}));
        EXPECT_EQ(Bild(TextShaper::ShapeVisual(U"A\u0301", *instanz, -1, true)), bild) << gewicht;
    }
}

TEST(Satzvergleich, AbsaetzeInVielenSchriften) {
    for (auto& probe : Textproben) {
        // Here each sample says for itself what the expected side leaves out.
        Referent referent(probe.Schrift, probe.Ohne);
        std::vector<ShapedGlyph> erwartet;
        referent.Forme(probe.Text, erwartet);
        auto glyphen = TextShaper::ShapeVisual(probe.Text, *referent.Font, -1, true);
        EXPECT_EQ(Bild(glyphen), Bild(erwartet)) << probe.Name;

        // Signs change places only within their cluster: carets move through the text in one direction.
        if (TextShaper::ResolveParagraphBaseDirection(probe.Text))
            std::reverse(glyphen.begin(), glyphen.end());
        // Glyphs come from left to right, so clusters fall in right-to-left text until the row is
        // reversed. Equal neighbours pass, as marks share the cluster of their base. A sample with
        // a longer run against its paragraph's direction would fail here.
        auto vorher = [](auto& a, auto& b) { return a.Cluster < b.Cluster; };
        EXPECT_TRUE(std::is_sorted(glyphen.begin(), glyphen.end(), vorher)) << probe.Name;
    }
}

} // namespace Tervan::Global::Text
