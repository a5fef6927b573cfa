/*
 * Checks the printed PDF on two levels. The first tests search the bytes that Pdf collects from
 * the sink for names, counts and offsets; this works for dictionaries, as these are not
 * compressed, but not for page contents. The later ones write a file into the temporary directory
 * and let pdftoppm and pdftotext read it: one compares the picture with Seitenraster field by
 * field, the other looks for the text that was laid out. They need both programs on the path, and
 * the fonts at the fixed places named below.
 */
#include "ui/hosts/druck/PdfDruck.h"

#include "basis/dateien/Datei.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "global/fonts/Testschrift.h"
#include "ui/hosts/druck/PdfVektor.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/media/schrift/TextZeichner.h"

#include <filesystem>
#include <fstream>

namespace Tervan::UI::Hosts::Drucken {
namespace {

using Dienste::Druckauftrag;
using Dienste::Seitenformat;
using Media::Brush;
using Media::Color;
using Media::DrawingContext;
using Media::DrawingList;
using Media::GradientStop;
using Media::Matrix;
using Media::PathGeometry;
using Media::Point;
using Media::Rect;

// Alpha comes first, then red, green and blue. Klar has the colour of Blau with alpha 0, so a
// gradient from Rot to Klar changes its hue while it fades.
constexpr Color Rot{255, 230, 30, 30}, Blau{255, 30, 60, 230}, Klar{0, 30, 60, 230};

Ref<Brush> Farbe(Color farbe) { return Neu<Media::SolidColorBrush>(farbe); }

constexpr int32_t Leerzeichen = 3; // its glyph in this font
const Ref<Media::Schrift>& DejaVu() {
    // Loaded at the first call and kept until the program ends, so the tests that use it share one
    // face.
    static const auto schrift =
        Media::Schrift::Laden(LiesDatei(u"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 1 << 30));
    return schrift;
}

void Schreibe(DrawingContext& dc, std::u16string_view text, const Ref<Brush>& pinsel, Point ort) {
    auto layout =
        Media::TextFormatierer{}.Formatiere(text, DejaVu(), 24, 1000, Media::TextAusrichtung::Links);
    Media::TextZeichner::DrawTextLayout(dc, pinsel, *layout, ort);
}

std::string Pdf(const Druckauftrag& auftrag) {
    std::string pdf;
    PdfDruck::Schreibe(auftrag, [&](std::string_view teil) { pdf += teil; });
    return pdf;
}

// Goes on one character after each hit, so overlapping hits count too: "aa" stands twice in "aaa".
size_t Anzahl(std::string_view text, std::string_view gesucht) {
    size_t anzahl = 0;
    for (size_t ort = 0; (ort = text.find(gesucht, ort)) != std::string_view::npos; ort++)
        anzahl++;
    return anzahl;
}

// Numbers and objects -----------------------------------------------------------------

TEST(PdfVektor, NumbersHaveUpToFourDecimals) {
    // Covers the rounding and the limits: a negative zero loses its sign, 0.00025 lies halfway and
    // goes to the even digit, huge values stop at 32 million, and infinity becomes 0, since a PDF
    // has no way to write it.
    const std::pair<double, std::string_view> faelle[] = {
        {0, "0"},
        {-0.0, "0"},
        {0.00004, "0"},
        {1.23456, "1.2346"},
        {-0.5, "-0.5"},
        {0.00025, "0.0002"},
        {10.01, "10.01"},
        {1e9, "32000000"},
        {-1e300, "-32000000"},
        {INFINITY, "0"},
    };
    for (auto& [zahl, text] : faelle)
        EXPECT_EQ(PdfVektor::Z(zahl), text);
    // The alpha of 0 is left out; 128 / 255 = 0.50196 rounds to 0.5020 and loses its last zero.
    EXPECT_EQ(PdfVektor::Rgb({0, 128, 64, 255}), "0.502 0.251 1");
}

TEST(PdfSchreiber, EveryObjectStandsWhereTheFileSaysAndSharedOnesStandOnce) {
    // The second pixel has alpha 0x80, with its red already multiplied by it. One pixel that isn't
    // opaque is enough for the picture to need a mask.
    auto bild = Media::BitmapSource::Create(2, 1, std::array{0xFFFF0000u, 0x80800000u}, 96, 96);
    DrawingContext dc;
    dc.DrawImage(bild, {0, 0, 10, 10});
    dc.PushOpacity(0.5);
    Schreibe(dc, u"Ja", Farbe(Rot), {0, 0});
    dc.Pop();
    Ref<DrawingList> seite = dc.Close();
    // The same list serves as both pages, so whatever both use must be written once. The size
    // breaks both limits: 20000 units are 15000 points, cut to 14400, and a height of 0 becomes 1.
    // The title has characters to escape and a line break, which turns into a blank.
    std::string pdf = Pdf(*Neu<Druckauftrag>(u"a(b)\\\n", Media::Size{20'000, 0}, std::vector{seite, seite}));

    EXPECT_TRUE(pdf.starts_with("%PDF-1.4\n%"));
    EXPECT_EQ(Anzahl(pdf, "/Subtype /Image"), 2u) << "the picture and its mask";
    EXPECT_EQ(Anzahl(pdf, "/ca 0.5"), 1u);
    EXPECT_EQ(Anzahl(pdf, "/Type /FontDescriptor"), 1u);
    EXPECT_EQ(Anzahl(pdf, "/MediaBox [0 0 14400 1]"), 2u);
    EXPECT_NE(pdf.find("/Title (a\\(b\\)\\\\ )"), std::string::npos);

    // Follows the file as a reader does, from its end: the number after "startxref\n" (10
    // characters) is the place of the table, and 7 characters into that, after "xref\n0 ", stands
    // the number of entries.
    size_t verzeichnis = std::stoul(pdf.substr(pdf.rfind("startxref\n") + 10));
    size_t anzahl = std::stoul(pdf.substr(verzeichnis + 7));
    for (size_t nummer = 1; nummer < anzahl; nummer++) {
        // The search from verzeichnis + 5 skips "xref" and its line break and finds the end of the
        // line with the count. Entry 0 follows there, and as each entry has 20 bytes, entry 3
        // starts 60 bytes later. Its first ten digits are the offset at which the head of object 3
        // must stand.
        size_t zeile = pdf.find('\n', verzeichnis + 5) + 1 + 20 * nummer;
        std::string kopf = std::to_string(nummer) + " 0 obj\n";
        EXPECT_EQ(pdf.substr(std::stoul(pdf.substr(zeile, 10)), kopf.size()), kopf);
    }
}

TEST(PdfSchreiber, TakesFontsWithoutGlyphs) {
    auto leere = Media::Schrift::Laden(Global::Fonts::Testschrift(0).Datei());
    DrawingContext dc;
    // Glyph 0 must be accepted even here: the writer keeps room for at least one glyph in each
    // font.
    dc.DrawGlyphRun(Farbe(Rot), Neu<Media::GlyphRun>(leere, 12, Point(), std::array{0}, std::array{Point()}));
    auto auftrag = Neu<Druckauftrag>(u"", Media::Size{10, 10}, std::vector{dc.Close()});
    EXPECT_NE(Pdf(*auftrag).find("/F0"), std::string::npos);
}

TEST(PdfVektor, BlanksShowNothingOfAGradient) {
    DrawingContext dc;
    // A blank has no outline to fill, so the gradient must not even reach the resources.
    dc.DrawGlyphRun(
        Neu<Media::LinearGradientBrush>(std::vector<GradientStop>{{0, Rot}, {1, Blau}}, Point(), Point{9, 9}),
        Neu<Media::GlyphRun>(DejaVu(), 24, Point(), std::array{Leerzeichen}, std::array{Point()}));
    auto auftrag = Neu<Druckauftrag>(u"", Media::Size{10, 10}, std::vector{dc.Close()});
    EXPECT_EQ(Pdf(*auftrag).find("/Shading"), std::string::npos);
}

TEST(PdfSchreiber, NeedsPagesAndTakesNoneAfterTheEnd) {
    std::string pdf;
    PdfSchreiber schreiber([&](std::string_view teil) { pdf += teil; }, u"Ü");
    // The refusal leaves the writer open, so that a page can still be added and the file closed.
    EXPECT_THROW(schreiber.Schliesse(), InvalidOperationException);
    schreiber.FuegeVektorSeiteHinzu(*DrawingList::LeereListe(), 100, 100);
    schreiber.Schliesse();
    size_t laenge = pdf.size();
    // Closing again must add no second end to the file.
    schreiber.Schliesse();
    EXPECT_EQ(pdf.size(), laenge);
    EXPECT_NE(pdf.find("/Title <FEFF00DC>"), std::string::npos);
    EXPECT_THROW(schreiber.FuegeVektorSeiteHinzu(*DrawingList::LeereListe(), 1, 1),
                 InvalidOperationException);
}

TEST(PdfDruck, StopsWhenCancelled) {
    CancellationTokenSource quelle;
    // Cancelled before it starts, the job throws at the check in front of page one, though the
    // sink has the header by then.
    quelle.BrichAb();
    auto auftrag = Neu<Druckauftrag>(u"", Media::Size{10, 10}, std::vector{DrawingList::LeereListe()});
    EXPECT_THROW(PdfDruck::Schreibe(
                     *auftrag, [](std::string_view) {}, quelle.Token()),
                 OperationCanceledException);
}

// What readers see ------------------------------------------------------------------------

/// Everything that a page can be made of, in fields of 100 units.
Ref<DrawingList> Musterseite() {
    DrawingContext dc;
    using Stopps = std::vector<GradientStop>;
    // Moves the origin to the corner of a field, with a margin of 10: column 2, row 1 starts at
    // (210, 110). The transform is taken back afterwards, so fields don't affect each other.
    auto in = [&](int spalte, int zeile, auto&& zeichne) {
        dc.PushTransform(Matrix::CreateTranslation(10 + 100 * spalte, 10 + 100 * zeile));
        zeichne();
        dc.Pop();
    };
    const Rect feld{0, 0, 80, 80};
    auto fuelle = [&](Ref<Brush> pinsel) { dc.DrawRectangle(std::move(pinsel), nullptr, feld); };
    in(0, 0, [&] {
        fuelle(Neu<Media::LinearGradientBrush>(Stopps{{0, Rot}, {1, Blau}}, Point(), Point{80, 80}));
    });
    in(1, 0, [&] { // a hard edge, and an end beyond which there is nothing
        // The line runs from x = 10 to 60, so the two stops at 0.5 make the colour jump at x = 35,
        // and from there blue fades out until 60.
        fuelle(Neu<Media::LinearGradientBrush>(Stopps{{0, Rot}, {0.5, Rot}, {0.5, Blau}, {1, Klar}},
                                               Point{10, 0}, Point{60, 0},
                                               Media::Verlaufsenden{true, false}));
    });
    in(2, 0, [&] { // stops beyond the ends count where colours go on
        // The line is 20 long, so offset -1 lies at x = 10 and offset 2 at x = 70. Cutting the
        // stops off at 30 and 50 would give a much steeper change.
        fuelle(Neu<Media::LinearGradientBrush>(Stopps{{-1, Rot}, {2, Blau}}, Point{30, 0}, Point{50, 0}));
    });
    in(3, 0, [&] {
        fuelle(Neu<Media::RadialGradientBrush>(Stopps{{0, Rot}, {1, Klar}}, Point{40, 40}, 40, 25,
                                               Point{30, 35}));
    });
    in(4, 0, [&] {
        fuelle(Neu<Media::MeshGradientBrush>(
            std::vector<Media::MeshTriangle>{{{0, 0}, Rot, {80, 0}, Blau, {40, 80}, Rot}}));
    });
    in(0, 1, [&] { // together half transparent, not each by itself
        dc.PushOpacity(0.5);
        // The squares overlap from 30 to 50. Faded as a group, only blue shows there; faded one by
        // one, red would shine through.
        dc.DrawRectangle(Farbe(Rot), nullptr, {0, 0, 50, 50});
        dc.DrawRectangle(Farbe(Blau), nullptr, {30, 30, 50, 50});
        dc.Pop();
    });
    in(1, 1, [&] {
        // Yellow below and cyan above multiply to green, a colour that neither has by itself.
        fuelle(Farbe({255, 255, 255, 0}));
        dc.PushBlendMode(Media::BlendMode::Multiply);
        dc.DrawRectangle(Farbe({255, 0, 255, 255}), nullptr, {20, 20, 40, 40});
        dc.Pop();
    });
    in(2, 1, [&] {
        dc.PushClip(PathGeometry::Ellipse({40, 40}, 40, 20));
        fuelle(Farbe(Blau));
        dc.Pop();
        dc.PushClip(Rect{0, 0, 0, 80}); // leaves nothing
        fuelle(Farbe(Rot));
        dc.Pop();
    });
    for (auto art : {Media::OpacityMaskKind::Alpha, Media::OpacityMaskKind::Luminosity})
        in(3 + (art == Media::OpacityMaskKind::Luminosity), 1, [&] {
            // White up to 40, opaque black up to 60, nothing beyond. By alpha, red shows up to 60,
            // since black covers as well as white; by luminosity only up to 40, since black lets
            // nothing through. So the two kinds can't be mistaken for each other.
            DrawingContext maske;
            maske.DrawRectangle(Farbe({255, 255, 255, 255}), nullptr, {0, 0, 40, 80});
            maske.DrawRectangle(Farbe({255, 0, 0, 0}), nullptr, {40, 0, 20, 80});
            dc.PushOpacityMask({maske.Close(), art});
            fuelle(Farbe(Rot));
            dc.Pop();
        });
    in(0, 2, [&] { // dashes and caps, and a line in a gradient
        dc.DrawLine(Neu<Media::Pen>(Farbe(Rot), 10, Media::PenLineJoin::Miter, Media::PenLineCap::Square, 10,
                                    std::vector<double>{2, 3}),
                    {5, 10}, {75, 10});
        auto verlauf = Neu<Media::LinearGradientBrush>(Stopps{{0, Rot}, {1, Blau}}, Point(), Point{80, 0});
        dc.DrawGeometry(nullptr, Neu<Media::Pen>(verlauf, 12), PathGeometry::Parse(u"M0 40 Q40 90 80 40"));
    });
    in(1, 2, [&] {
        // Each pixel fills 40 by 40 units with hard edges. The last one is a half transparent
        // blue, again already multiplied.
        std::vector<uint32_t> pixel = {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0x80000080};
        dc.DrawImage(Media::BitmapSource::Create(2, 2, pixel, 96, 96), feld,
                     Media::BitmapScalingMode::NearestNeighbor);
    });
    // The lines of this star cross each other, so its middle shows which fill rule was used.
    in(2, 2,
       [&] { dc.DrawGeometry(Farbe(Blau), nullptr, PathGeometry::Parse(u"M0 80L40 0 80 80 0 25H80Z")); });
    // The texts stand in the fourth row, outside any transform, so the gradient below is given in
    // page coordinates, from 310 to 370.
    Schreibe(dc, u"Größe, Ω und mehr", Farbe(Blau), {10, 320});
    Schreibe(dc, u"Bunt",
             Neu<Media::LinearGradientBrush>(Stopps{{0, Rot}, {1, Blau}}, Point{310, 0}, Point{370, 0}),
             {310, 320});
    return dc.Close();
}

/// Pixels of a PPM file.
std::vector<uint8_t> LiesPpm(const std::string& pfad, int& breite, int& hoehe) {
    std::ifstream datei(pfad, std::ios::binary);
    std::string art;
    int hoechster = 0;
    // The header is the kind, width, height and highest value, then exactly one white space.
    // Reading numbers leaves that one in the stream, so it is taken out by itself; otherwise all
    // channels would shift by one byte.
    datei >> art >> breite >> hoehe >> hoechster;
    datei.get();
    return {std::istreambuf_iterator<char>(datei), {}};
}

TEST(PdfDruck, ReadersSeeWhatTheScreenShows) {
    auto auftrag = Neu<Druckauftrag>(u"Muster", Media::Size{510, 360}, std::vector{Musterseite()});
    // The process number keeps test runs at the same time out of each other's folder.
    auto ordner = std::filesystem::temp_directory_path() / ("druck" + std::to_string(getpid()));
    std::filesystem::create_directory(ordner);
    std::string ort = ordner.string();
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before the programs read it.
    std::ofstream(ort + "/muster.pdf", std::ios::binary) << Pdf(*auftrag);
    // At 96 dots per inch a unit is one pixel, as in the raster below. With -singlefile the
    // picture is called bild.ppm, without a page number.
    std::string befehl =
        "cd " + ort + " && pdftoppm -r 96 -singlefile muster.pdf bild && pdftotext muster.pdf";
    ASSERT_EQ(std::system(befehl.c_str()), 0);

    auto flaeche = Seitenraster::Rastere(*auftrag, 0, 96);
    int breite = 0, hoehe = 0;
    auto ihre = LiesPpm(ort + "/bild.ppm", breite, hoehe);
    std::ifstream textdatei(ort + "/muster.txt");
    std::string text(std::istreambuf_iterator<char>(textdatei), {});
    // All results are in memory by now, so the folder goes before the checks below, which may
    // leave the test early.
    std::filesystem::remove_all(ordner);

    EXPECT_NE(text.find("Größe, Ω und mehr"), std::string::npos) << text;
    ASSERT_EQ(breite, flaeche->Breite());
    ASSERT_EQ(hoehe, flaeche->Hoehe());
    // Edges may differ by a pixel, areas by a shade. So each field must agree nearly everywhere.
    for (int feld = 0; feld < 20; feld++) {
        // Field 7 is column 2, row 1, and starts at pixel (200, 100). The last row ends with the
        // page, at 360.
        int links = feld % 5 * 100, oben = feld / 5 * 100, andere = 0;
        for (int y = oben; y < std::min(oben + 100, hoehe); y++)
            for (int x = links; x < links + 100; x++)
                for (int kanal = 0; kanal < 3; kanal++) {
                    // Red lies in bits 16 to 23, so the channels come out in the order of the PPM
                    // file. The paper is opaque, so the multiplied colours are the plain ones.
                    int wir = flaeche->Zeile(y)[x] >> (16 - 8 * kanal) & 255;
                    andere += std::abs(wir - ihre[size_t(3 * (y * breite + x) + kanal)]) > 24;
                }
        // A full field has 100 * 100 * 3 = 30000 values, of which 600 are 2 percent.
        EXPECT_LT(andere, 600) << "field " << feld % 5 << ", " << feld / 5;
    }
}

/// Readers copy what was written, whatever became of it on paper.
TEST(PdfDruck, TextLaesstSichKopieren) {
    const std::u16string ordner = u"/usr/share/fonts/truetype/noto/";
    // Here glyphs and characters don't match one to one: "ffi" can be a single ligature, the Hindi
    // sign for i is drawn before the consonant it follows in the text, and Arabic runs from right
    // to left.
    const std::pair<const char16_t*, std::u16string_view> zeilen[] = {
        {u"NotoSans-Regular.ttf", u"Affig führt Käse"},
        {u"NotoSansDevanagari-Regular.ttf", u"हिन्दी की क्षमता"},
        {u"NotoSansTamil-Regular.ttf", u"கொடுமை"},
        {u"NotoSansKhmer-Regular.ttf", u"ប្រភេទ"},
        {u"NotoSansMyanmar-Regular.ttf", u"မြောက်ပိုင်း"},
        {u"NotoNaskhArabic-Regular.ttf", u"لا إله سلام"},
    };
    DrawingContext dc;
    double y = 0;
    for (auto& [datei, text] : zeilen) {
        auto schrift = Media::Schrift::Laden(LiesDatei(ordner + datei, 1 << 30));
        auto layout =
            Media::TextFormatierer{}.Formatiere(text, schrift, 24, 1000, Media::TextAusrichtung::Links);
        // y grows before it is used, so the lines stand at 80, 160 and so on up to 480.
        Media::TextZeichner::DrawTextLayout(dc, Farbe(Rot), *layout, {10, y += 80});
    }
    auto pdf = Pdf(*Neu<Druckauftrag>(u"", Media::Size{600, 700}, std::vector{dc.Close()}));
    auto ort =
        (std::filesystem::temp_directory_path() / ("text" + std::to_string(getpid()) + ".pdf")).string();
    std::ofstream(ort, std::ios::binary) << pdf;
    auto* strom = popen(("pdftotext " + ort + " -").c_str(), "r");
    std::string kopiert(10'000, 0);
    // fread returns what really came, and the resize cuts off the rest of the zeros.
    kopiert.resize(fread(kopiert.data(), 1, kopiert.size(), strom));
    pclose(strom);
    std::filesystem::remove(ort);
    for (auto& zeile : zeilen)
        EXPECT_NE(kopiert.find(NachUtf8(zeile.second)), std::string::npos) << NachUtf8(zeile.second) << "\n"
                                                                           << kopiert;
}

} // namespace
} // namespace Tervan::UI::Hosts::Drucken
