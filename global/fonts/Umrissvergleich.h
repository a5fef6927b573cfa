/*
 * Collects glyph outlines as lists of contours and compares those of the project's font reader
 * with those of FreeType. VergleicheGlyphe is the entry: it loads one glyph on both sides, lets a
 * Sammelziel gather each outline, and compares contour by contour in the order they arrive. Simple
 * glyphs must agree segment by segment, composite ones merely in where their points lie. The face
 * must already be set to the design coordinates that the font stands for, since nothing here does
 * so.
 */
#pragma once

#include "global/fonts/Testschrift.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <gtest/gtest.h>

/// Compares glyphs with what FreeType makes of them.
namespace Tervan::Global::Fonts {

/// Control points and end of a line or a curve.
using Segment = std::vector<double>;
using Kontur = std::vector<Segment>;

/// Gathers contours, each with the segment that closes it, and drops segments of no length.
class Sammelziel final : public IGlyphOutlineSink {
public:
    void MoveTo(double x, double y) override {
        // The contour before must be closed first, because its start point is overwritten below.
        Schliesse();
        konturen_.emplace_back();
        start_ = stift_ = {x, y};
    }
    void LineTo(double x, double y) override {
        // A line to where the pen already stands is dropped, so a contour closed by an explicit
        // line equals one that is closed implicitly.
        if (stift_ != Segment{x, y})
            Haenge({x, y});
    }
    void QuadraticTo(double cx, double cy, double x, double y) override { Haenge({cx, cy, x, y}); }
    void CubicTo(double ax, double ay, double bx, double by, double x, double y) override {
        Haenge({ax, ay, bx, by, x, y});
    }
    std::vector<Kontur> Konturen() {
        Schliesse();
        // A lone MoveTo leaves a contour without segments, which would upset the comparison of
        // counts.
        std::erase_if(konturen_, [](auto& kontur) { return kontur.empty(); });
        return std::move(konturen_);
    }

private:
    void Schliesse() {
        // Before the first MoveTo there is no start point to read.
        if (!konturen_.empty())
            LineTo(start_[0], start_[1]);
    }
    void Haenge(Segment segment) {
        // The last two numbers are the end point for lines and curves alike; they must be read
        // before the segment is moved away.
        stift_.assign(segment.end() - 2, segment.end());
        konturen_.back().push_back(std::move(segment));
    }

    std::vector<Kontur> konturen_;
    Segment start_, stift_;
};

inline bool Gleich(const Segment& a, const Segment& b, double dx, double toleranz) {
    // The length tells the kind: 2 numbers for a line, 4 for a quadratic curve, 6 for a cubic one.
    if (a.size() != b.size())
        return false;
    // Even places hold x, which is shifted by `dx`; odd places hold y, which is not.
    for (size_t i = 0; i < a.size(); i++)
        if (std::abs(a[i] + (i % 2 ? 0 : dx) - b[i]) > toleranz)
            return false;
    return true;
}

/// The two may begin at different points of the same contour.
inline bool Gleich(const Kontur& a, const Kontur& b, double dx, double toleranz) {
    // With versatz 1, a[0] meets b[1] and the last of `a` meets b[0]. Two empty contours count as
    // different, but a Sammelziel hands out none.
    for (size_t versatz = 0; a.size() == b.size() && versatz < a.size(); versatz++) {
        size_t i = 0;
        while (i < a.size() && Gleich(a[i], b[(i + versatz) % b.size()], dx, toleranz))
            i++;
        if (i == a.size())
            return true;
    }
    return false;
}

/// Whether each point of `a` lies near one of `b`. FreeType rounds every scaled
/// component, which may swallow short lines.
inline bool Bedeckt(const Kontur& a, const Kontur& b, double dx) {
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

inline std::vector<Kontur> Umriss(FT_Outline& umriss) {
    // The comma gives back 0, as any other value would stop FreeType's walk. The two zeros at the
    // end leave the coordinates unscaled and unshifted.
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

/// FreeType moves a TrueType glyph to where its side bearing says it begins.
inline double Versatz(const TrueTypeFont& font, const GlyphBoundsReader& leser, int glyphe) {
    // With a side bearing of 50 and an XMin of 30, FreeType's points lie 20 further right.
    auto rahmen = leser.TryGetBounds(glyphe);
    return rahmen && font.TryGetTable("glyf") ? font.LeftSideBearing(glyphe) - rahmen->XMin : 0;
}

inline void VergleicheGlyphe(FT_Face face, const TrueTypeFont& font, const GlyphBoundsReader& leser,
                             int glyphe, double toleranz) {
    // Without scaling, FreeType answers in font units, which can be compared directly.
    ASSERT_EQ(FT_Load_Glyph(face, FT_UInt(glyphe), FT_LOAD_NO_SCALE | FT_LOAD_NO_HINTING), 0);
    EXPECT_EQ(font.AdvanceWidth(glyphe), face->glyph->metrics.horiAdvance) << "glyph " << glyphe;
    auto ihre = Umriss(face->glyph->outline);
    Sammelziel ziel;
    leser.TryGetOutline(glyphe, ziel);
    auto unsere = ziel.Konturen();
    // The loop below indexes both lists by the size of one, so unequal counts must end here.
    ASSERT_EQ(unsere.size(), ihre.size()) << "glyph " << glyphe;
    bool zusammengesetzt = !font.CompositeParts(glyphe).empty();
    double dx = Versatz(font, leser, glyphe);
    // Covering is checked both ways, or extra points on one side would go unnoticed; the way back
    // needs the opposite shift.
    for (size_t i = 0; i < unsere.size(); i++)
        ASSERT_TRUE(zusammengesetzt ? Bedeckt(unsere[i], ihre[i], dx) && Bedeckt(ihre[i], unsere[i], -dx)
                                    : Gleich(unsere[i], ihre[i], dx, toleranz))
            << "glyph " << glyphe << " contour " << i;
}

} // namespace Tervan::Global::Fonts
