/*
 * Compares the bytes written for each kind of PDF value with the text expected in a file, then
 * checks the order of dictionary entries, encryption and packing. The values are built in place,
 * without any files.
 */
#include "global/pdf/PdfObjectWriter.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::Global::Pdf {
namespace {

Bytes AusText(std::string_view text) { return Bytes({text.begin(), text.end()}); }

TEST(PdfObjectWriter, WritesEachKindOfObject) {
    // Among the cases are an empty name, bytes that need octal or # escapes, and a stream whose
    // given length of 99 gives way to the true 3.
    const struct {
        PdfObject Wert;
        std::string_view Text;
    } faelle[] = {
        {PdfInteger{-5}, "-5"},
        {PdfInteger{0}, "0"},
        {PdfName("A B#"), "/A#20B#23"},
        {PdfName("é(%)"), "/#C3#A9#28#25#29"},
        {PdfName(""), "/"},
        {PdfString{"(A\n\xFF\\"}, "(\\(A\\012\\377\\\\)"},
        {PdfReference{{12, 0}}, "12 0 R"},
        {PdfArray{}, "[]"},
        {PdfArray{{PdfInteger{1}, PdfArray{{PdfInteger{2}, PdfInteger{3}}}}}, "[1 [2 3]]"},
        {PdfDictionary{}, "<<>>"},
        {PdfDictionary{{"Type", PdfName("Font")}, {"X Y", PdfInteger{1}}}, "<</Type /Font/X#20Y 1>>"},
        {PdfStream{}, "<</Length 0>>\nstream\n\nendstream"},
        {PdfStream{{{"Length", PdfInteger{99}}, {"Filter", PdfName("F")}}, AusText("abc")},
         "<</Filter /F/Length 3>>\nstream\nabc\nendstream"},
    };
    for (auto& fall : faelle)
        EXPECT_EQ(PdfObjectWriter::ToBytes(fall.Wert), fall.Text);
    EXPECT_THROW(PdfName("/Type"), ArgumentException);
}

TEST(PdfObjectWriter, AKeySetAgainKeepsItsPlace) {
    PdfDictionary d{{"A", PdfInteger{1}}, {"B", PdfInteger{2}}};
    // Setting A again finds its entry, while C is new and goes to the end.
    d["A"] = PdfInteger{3};
    d["C"] = PdfName("x");
    EXPECT_EQ(PdfObjectWriter::ToBytes(d), "<</A 3/B 2/C /x>>");
}

TEST(PdfObjectWriter, EncryptsTextsAndStreamsAtAnyDepth) {
    // Adds a slash and the object number instead of hiding anything, so the expected text shows
    // which bytes went through it and for which object.
    struct : IPdfEncryptor {
        std::string Transform(std::string_view bytes, PdfObjectId object) const override {
            return std::string(bytes) + "/" + std::to_string(object.ObjectNumber);
        }
    } geheim;
    PdfEncryption schutz{geheim, {7, 0}};
    std::string bytes;
    // "b" grows to "b/7", and the length has to be that of the result, 3.
    PdfObjectWriter::Write(PdfStream{{{"T", PdfArray{{PdfString{"a"}}}}}, AusText("b")}, bytes, &schutz);
    EXPECT_EQ(bytes, "<</T [(a/7)]/Length 3>>\nstream\nb/7\nendstream");
}

TEST(FlateEncoder, PacksWhatHasNoFilter) {
    Bytes daten = AusText(std::string(1000, 'x'));
    auto gepackt = FlateEncoder::CompressStream({{"Subtype", PdfName("OpenType")}}, daten);
    std::string bytes = PdfObjectWriter::ToBytes(gepackt);
    EXPECT_TRUE(bytes.starts_with("<</Subtype /OpenType/Filter /FlateDecode/Length ")) << bytes;
    // The 1000 equal bytes have to shrink until dictionary and data together take less than 120.
    EXPECT_LT(bytes.size(), 120u);
    EXPECT_EQ(FlateEncoder::CompressStream({{"Filter", PdfName("DCTDecode")}}, daten).Data, daten);
}

} // namespace
} // namespace Tervan::Global::Pdf
