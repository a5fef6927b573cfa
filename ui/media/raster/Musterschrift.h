#pragma once

#include "global/fonts/GlyphBoundsReader.h"
#include "ui/media/GlyphRun.h"
#include "ui/media/PathBuilder.h"

#include <fstream>
#include <iterator>

namespace Tervan::UI::Raster {

/// A face read from an installed font file, for tests and benchmarks.
class Musterschrift final : public Media::IGlyphTypeface {
    TERVAN_KLASSE(Musterschrift, Media::IGlyphTypeface, u"Tervan.UI.Raster")

public:
    static constexpr const char* Datei = "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf";

    Musterschrift()
        : leser_(Global::Fonts::GlyphBoundsReader::Create(font_)), umrisse_(font_->GlyphCount()) {}

    int32_t UnitsPerEm() const override { return font_->UnitsPerEm(); }
    const Media::PathGeometry* TryGetGlyphOutline(int32_t glyph) override {
        if (glyph < 0 || glyph >= static_cast<int32_t>(umrisse_.size()))
            return nullptr;
        if (!umrisse_[glyph]) {
            Sammler sammler;
            leser_.TryGetOutline(glyph, sammler);
            umrisse_[glyph] = sammler.Form.Build(Media::FillRule::Nonzero);
        }
        return umrisse_[glyph].get();
    }

    int32_t Glyphe(char32_t zeichen) const { return font_->GidForCodepoint(zeichen); }
    /// One line of text, as wide as the advances say.
    Ref<Media::GlyphRun> Setze(std::u16string_view text, double groesse, Media::Point ursprung) {
        std::vector<int32_t> glyphen;
        std::vector<Media::Point> orte;
        double x = 0;
        for (char16_t zeichen : text) {
            glyphen.push_back(Glyphe(zeichen));
            orte.push_back({x, 0});
            x += font_->AdvanceWidth(glyphen.back()) * groesse / UnitsPerEm();
        }
        return Neu<Media::GlyphRun>(this, groesse, ursprung, glyphen, orte);
    }

private:
    struct Sammler final : Global::Fonts::IGlyphOutlineSink {
        Media::PathBuilder Form;
        void MoveTo(double x, double y) override { Form.MoveTo(x, y); }
        void LineTo(double x, double y) override { Form.LineTo(x, y); }
        void QuadraticTo(double cx, double cy, double x, double y) override {
            Form.QuadraticTo(cx, cy, x, y);
        }
        void CubicTo(double ax, double ay, double bx, double by, double x, double y) override {
            Form.CubicTo(ax, ay, bx, by, x, y);
        }
    };
    static Bytes LiesDatei() {
        std::ifstream datei(Datei, std::ios::binary);
        return Bytes(std::vector<uint8_t>(std::istreambuf_iterator<char>(datei), {}));
    }

    std::shared_ptr<const Global::Fonts::TrueTypeFont> font_ =
        Global::Fonts::TrueTypeFont::Parse(LiesDatei());
    Global::Fonts::GlyphBoundsReader leser_;
    std::vector<Ref<Media::PathGeometry>> umrisse_;
};

} // namespace Tervan::UI::Raster
