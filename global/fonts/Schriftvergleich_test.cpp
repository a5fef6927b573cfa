// Compares what comes out of real fonts with FreeType: a sample of four fonts, or, with
// SCHRIFTVERGLEICH=alles, every glyph of every font on this machine.

#include "basis/text/Text.h"
#include "global/fonts/ColorBitmapFont.h"
#include "global/fonts/Umrissvergleich.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Tervan::Global::Fonts {

namespace {

/// One installed face, read by both.
class Vergleich {
public:
    // FreeType does not copy the bytes, so `datei` must outlive this object. If it cannot open the
    // face, `face_` stays null and Laufe reports it.
    Vergleich(FT_Library bibliothek, const std::string& pfad, const Bytes& datei, int nummer)
        : name_(pfad + " #" + std::to_string(nummer)) {
        FT_New_Memory_Face(bibliothek, datei.data(), static_cast<FT_Long>(datei.size()), nummer, &face_);
        size_t verzeichnis = 0;
        // A collection lists the offsets of its faces from byte 12, four bytes each: face 2 has
        // its offset at byte 20. A single font starts at 0.
        if (datei.size() > 16 && BigEndian::U32(datei, 0) == Tag("ttcf").Wert())
            verzeichnis = BigEndian::U32(datei, 12 + 4 * size_t(nummer));
        font_ = TrueTypeFont::Parse(datei, verzeichnis);
    }
    ~Vergleich() { FT_Done_Face(face_); }

    void Laufe(bool alles) {
        SCOPED_TRACE(name_);
        // Leaves the function on failure, before anything below follows the pointer.
        ASSERT_TRUE(face_);
        // A face of pictures alone has no outlines or scalable measures to compare.
        if (!FT_IS_SCALABLE(face_))
            return Bilder();
        EXPECT_EQ(font_->UnitsPerEm(), face_->units_per_EM);
        EXPECT_EQ(font_->GlyphCount(), face_->num_glyphs);
        EXPECT_EQ(font_->Ascender(), face_->ascender);
        EXPECT_EQ(font_->Descender(), face_->descender);
        EXPECT_EQ(NachUtf8(font_->FamilyName().value_or(u"")), face_->family_name);
        Zeichen(alles);
        auto leser = GlyphBoundsReader::Create(font_);
        // The sample takes at most 200 glyphs, spread over the font: with 6000 the step is 31,
        // with fewer than 200 it is 1.
        int schritt = alles ? 1 : 1 + font_->GlyphCount() / 200;
        for (int glyphe = 0; glyphe < font_->GlyphCount(); glyphe += schritt)
            VergleicheGlyphe(face_, *font_, leser, glyphe, 0.51); // FreeType rounds to whole units
    }

private:
    void Bilder() {
        // FreeType needs a chosen size before it loads pictures; this takes the first one the face
        // offers.
        FT_Select_Size(face_, 0);
        for (int glyphe = 0; glyphe < font_->GlyphCount(); glyphe += 1 + font_->GlyphCount() / 200) {
            auto bild = ColorBitmapFont::TryGetGlyphBitmap(*font_, glyphe, 64);
            bool geladen = FT_Load_Glyph(face_, FT_UInt(glyphe), FT_LOAD_COLOR) == 0;
            // The glyph slot is reused, so each load overwrites what this reference shows.
            auto& ihres = face_->glyph->bitmap;
            // FreeType may load a glyph without a picture successfully, with width 0; that counts
            // as none. Both readers must agree before the fields are compared.
            ASSERT_EQ(bild.has_value(), geladen && ihres.width > 0) << "glyph " << glyphe;
            if (!bild)
                continue;
            EXPECT_EQ(bild->Width, int(ihres.width));
            EXPECT_EQ(bild->Height, int(ihres.rows));
            EXPECT_EQ(bild->OffsetX, face_->glyph->bitmap_left);
            // FreeType gives the top edge above the baseline, while OffsetY is the bottom edge:
            // -20 with a height of 100 means a top of 80.
            EXPECT_EQ(bild->OffsetY + bild->Height, face_->glyph->bitmap_top);
            // FreeType counts the advance in 64ths of a pixel.
            EXPECT_EQ(bild->Advance, face_->glyph->advance.x / 64);
        }
    }

    void Zeichen(bool alles) {
        FT_UInt glyphe = 0;
        size_t anzahl = 0;
        // FreeType sets `glyphe` to 0 after the last character, which ends the loop.
        for (FT_ULong zeichen = FT_Get_First_Char(face_, &glyphe); glyphe != 0 && (alles || anzahl < 1000);
             zeichen = FT_Get_Next_Char(face_, zeichen, &glyphe), anzahl++)
            EXPECT_EQ(font_->GidForCodepoint(static_cast<char32_t>(zeichen)), int(glyphe)) << zeichen;
        size_t eigene = 0;
        font_->Cmap().FuerAlle([&](char32_t, int) { eigene++; });
        // The comparison above goes through FreeType's characters and would miss extra ones on our
        // side; the count reveals them. In a sample the loop may stop at 1000, so the counts need
        // not match.
        EXPECT_TRUE(eigene == anzahl || !alles) << eigene << " characters, not " << anzahl;
    }

    std::string name_;
    FT_Face face_ = nullptr;
    std::shared_ptr<const TrueTypeFont> font_;
};

} // namespace

/// One of each kind: TrueType, two of CFF, pictures.
static const std::vector<std::string> Auswahl = {
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
    "/usr/share/texmf/fonts/opentype/public/tex-gyre/texgyreheros-regular.otf",
    "/usr/share/fonts/opentype/cantarell/Cantarell-Regular.otf",
    "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf",
};

static std::vector<std::string> AlleSchriften() {
    std::vector<std::string> dateien;
    for (auto* ordner : {"/usr/share/fonts", "/usr/share/texmf/fonts/opentype"}) {
        for (auto& eintrag : std::filesystem::recursive_directory_iterator(ordner)) {
            auto endung = eintrag.path().extension();
            // The comparison is case-sensitive, so a file ending in ".TTF" is passed over.
            if (endung == ".ttf" || endung == ".otf" || endung == ".ttc")
                dateien.push_back(eintrag.path().string());
        }
    }
    return dateien;
}

TEST(Schriftvergleich, InstallierteSchriften) {
    const char* wahl = std::getenv("SCHRIFTVERGLEICH");
    // getenv returns null when the variable is not set, and a string_view must not be made from
    // that.
    bool alles = wahl && std::string_view(wahl) == "alles";
    FT_Library bibliothek;
    ASSERT_EQ(FT_Init_FreeType(&bibliothek), 0);
    int anzahl = 0;
    for (auto& pfad : alles ? AlleSchriften() : Auswahl) {
        Bytes datei = LiesDatei(pfad);
        bool sammlung = BigEndian::U32(datei, 0) == Tag("ttcf").Wert();
        // The header of a collection holds the number of its faces at byte 8.
        int gesichter = sammlung ? static_cast<int>(BigEndian::U32(datei, 8)) : 1;
        for (int i = 0; i < gesichter; i++, anzahl++)
            Vergleich(bibliothek, pfad, datei, i).Laufe(alles);
    }
    FT_Done_FreeType(bibliothek);
    RecordProperty("faces", anzahl);
}

} // namespace Tervan::Global::Fonts
