// Reads the fonts installed on this machine and compares what comes out with FreeType.
// A sample of the glyphs of each face by default; all of them with SCHRIFTVERGLEICH=alles.

#include "basis/Text.h"
#include "global/fonts/Testschrift.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <gtest/gtest.h>

namespace Tervan::Global::Fonts {

namespace {

/// Control points and end of a line or a curve.
using Segment = std::vector<double>;
using Kontur = std::vector<Segment>;

/// Gathers contours, each with the segment that closes it, and drops segments of no length.
class Sammelziel final : public IGlyphOutlineSink {
public:
    void MoveTo(double x, double y) override {
        Schliesse();
        konturen_.emplace_back();
        start_ = stift_ = {x, y};
    }
    void LineTo(double x, double y) override {
        if (stift_ != Segment{x, y})
            Haenge({x, y});
    }
    void QuadraticTo(double cx, double cy, double x, double y) override { Haenge({cx, cy, x, y}); }
    void CubicTo(double ax, double ay, double bx, double by, double x, double y) override {
        Haenge({ax, ay, bx, by, x, y});
    }
    std::vector<Kontur> Konturen() {
        Schliesse();
        std::erase_if(konturen_, [](auto& kontur) { return kontur.empty(); });
        return std::move(konturen_);
    }

private:
    void Schliesse() {
        if (!konturen_.empty())
            LineTo(start_[0], start_[1]);
    }
    void Haenge(Segment segment) {
        stift_.assign(segment.end() - 2, segment.end());
        konturen_.back().push_back(std::move(segment));
    }

    std::vector<Kontur> konturen_;
    Segment start_, stift_;
};

bool Gleich(const Segment& a, const Segment& b, double dx) {
    if (a.size() != b.size())
        return false;
    for (size_t i = 0; i < a.size(); i++)
        if (std::abs(a[i] + (i % 2 ? 0 : dx) - b[i]) > 0.51) // FreeType rounds to whole units
            return false;
    return true;
}

/// The two may begin at different points of the same contour.
bool Gleich(const Kontur& a, const Kontur& b, double dx) {
    for (size_t versatz = 0; a.size() == b.size() && versatz < a.size(); versatz++) {
        size_t i = 0;
        while (i < a.size() && Gleich(a[i], b[(i + versatz) % b.size()], dx))
            i++;
        if (i == a.size())
            return true;
    }
    return false;
}

/// Whether each point of `a` lies near one of `b`. FreeType rounds every scaled
/// component, which may swallow short lines.
bool Bedeckt(const Kontur& a, const Kontur& b, double dx) {
    auto nah = [&](double x, double y) {
        for (auto& segment : b)
            for (size_t i = 0; i < segment.size(); i += 2)
                if (std::abs(segment[i] - x) < 2 && std::abs(segment[i + 1] - y) < 2)
                    return true;
        return false;
    };
    for (auto& segment : a)
        for (size_t i = 0; i < segment.size(); i += 2)
            if (!nah(segment[i] + dx, segment[i + 1]))
                return false;
    return true;
}

std::vector<Kontur> Umriss(FT_Outline& umriss) {
    FT_Outline_Funcs funktionen{
        [](const FT_Vector* p, void* ziel) { return static_cast<Sammelziel*>(ziel)->MoveTo(p->x, p->y), 0; },
        [](const FT_Vector* p, void* ziel) { return static_cast<Sammelziel*>(ziel)->LineTo(p->x, p->y), 0; },
        [](const FT_Vector* c, const FT_Vector* p, void* ziel) {
            return static_cast<Sammelziel*>(ziel)->QuadraticTo(c->x, c->y, p->x, p->y), 0;
        },
        [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* p, void* ziel) {
            return static_cast<Sammelziel*>(ziel)->CubicTo(a->x, a->y, b->x, b->y, p->x, p->y), 0;
        },
        0,
        0};
    Sammelziel ziel;
    FT_Outline_Decompose(&umriss, &funktionen, &ziel);
    return ziel.Konturen();
}

/// One installed face, read by both.
class Vergleich {
public:
    Vergleich(FT_Library bibliothek, const std::string& pfad, const Bytes& datei, int nummer)
        : name_(pfad + " #" + std::to_string(nummer)) {
        FT_New_Memory_Face(bibliothek, datei.data(), static_cast<FT_Long>(datei.size()), nummer, &face_);
        size_t verzeichnis = 0;
        if (datei.size() > 16 && BigEndian::U32(datei, 0) == Tag("ttcf").Wert())
            verzeichnis = BigEndian::U32(datei, 12 + 4 * size_t(nummer));
        font_ = TrueTypeFont::Parse(datei, verzeichnis);
    }
    ~Vergleich() { FT_Done_Face(face_); }

    void Laufe(bool alles) {
        SCOPED_TRACE(name_);
        ASSERT_TRUE(face_);
        if (!FT_IS_SCALABLE(face_))
            return;
        EXPECT_EQ(font_->UnitsPerEm(), face_->units_per_EM);
        EXPECT_EQ(font_->GlyphCount(), face_->num_glyphs);
        EXPECT_EQ(NachUtf8(font_->FamilyName().value_or(u"")), face_->family_name);
        Zeichen(alles);
        auto leser = GlyphBoundsReader::Create(font_);
        int schritt = alles ? 1 : 1 + font_->GlyphCount() / 16;
        for (int glyphe = 0; glyphe < font_->GlyphCount(); glyphe += schritt)
            Glyphe(leser, glyphe);
    }

private:
    void Zeichen(bool alles) {
        FT_UInt glyphe = 0;
        size_t anzahl = 0;
        for (FT_ULong zeichen = FT_Get_First_Char(face_, &glyphe); glyphe != 0 && (alles || anzahl < 100);
             zeichen = FT_Get_Next_Char(face_, zeichen, &glyphe), anzahl++)
            EXPECT_EQ(font_->GidForCodepoint(static_cast<char32_t>(zeichen)), int(glyphe)) << zeichen;
        size_t eigene = 0;
        font_->Cmap().FuerAlle([&](char32_t, int) { eigene++; });
        EXPECT_TRUE(eigene == anzahl || !alles) << eigene << " characters, not " << anzahl;
    }

    void Glyphe(const GlyphBoundsReader& leser, int glyphe) {
        ASSERT_EQ(FT_Load_Glyph(face_, FT_UInt(glyphe), FT_LOAD_NO_SCALE | FT_LOAD_NO_HINTING), 0);
        EXPECT_EQ(font_->AdvanceWidth(glyphe), face_->glyph->metrics.horiAdvance) << "glyph " << glyphe;
        auto ihre = Umriss(face_->glyph->outline);
        Sammelziel ziel;
        leser.TryGetOutline(glyphe, ziel);
        auto unsere = ziel.Konturen();
        ASSERT_EQ(unsere.size(), ihre.size()) << "glyph " << glyphe;
        bool zusammengesetzt = !font_->CompositeParts(glyphe).empty();
        double dx = Versatz(leser, glyphe);
        for (size_t i = 0; i < unsere.size(); i++)
            ASSERT_TRUE(zusammengesetzt ? Bedeckt(unsere[i], ihre[i], dx) && Bedeckt(ihre[i], unsere[i], -dx)
                                        : Gleich(unsere[i], ihre[i], dx))
                << "glyph " << glyphe << " contour " << i;
    }

    /// FreeType moves a TrueType glyph to where its side bearing says it begins.
    double Versatz(const GlyphBoundsReader& leser, int glyphe) {
        auto rahmen = leser.TryGetBounds(glyphe);
        return rahmen && !font_->HasCffOutlines() ? font_->LeftSideBearing(glyphe) - rahmen->XMin : 0;
    }

    std::string name_;
    FT_Face face_ = nullptr;
    std::shared_ptr<const TrueTypeFont> font_;
};

} // namespace

TEST(Schriftvergleich, InstallierteSchriften) {
    const char* wahl = std::getenv("SCHRIFTVERGLEICH");
    bool alles = wahl && std::string_view(wahl) == "alles";
    FT_Library bibliothek;
    ASSERT_EQ(FT_Init_FreeType(&bibliothek), 0);
    int anzahl = 0;
    for (auto& eintrag : std::filesystem::recursive_directory_iterator("/usr/share/fonts")) {
        auto endung = eintrag.path().extension();
        if (endung != ".ttf" && endung != ".otf" && endung != ".ttc")
            continue;
        Bytes datei = LiesDatei(eintrag.path());
        int gesichter = endung == ".ttc" && alles ? static_cast<int>(BigEndian::U32(datei, 8)) : 1;
        for (int i = 0; i < gesichter; i++, anzahl++)
            Vergleich(bibliothek, eintrag.path(), datei, i).Laufe(alles);
    }
    FT_Done_FreeType(bibliothek);
    EXPECT_GT(anzahl, 0) << "no fonts on this machine";
    RecordProperty("faces", anzahl);
}

} // namespace Tervan::Global::Fonts
