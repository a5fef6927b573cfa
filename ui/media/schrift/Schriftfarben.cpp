/*
 * Turns a font's colour data into what can be drawn: for a glyph, either layers of outlines with
 * brushes, or a decoded PNG picture. Lies gives an object only if the font has one of three colour
 * formats, and the constructor settles where layers come from. Ebenen and Bild get each glyph's
 * result through a Glyphentafel and turn an empty one into null. The font is held by reference and
 * must outlive the object.
 */
#include "ui/media/schrift/Schriftfarben.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/ColorBitmapFont.h"
#include "global/fonts/ColorFontV1.h"
#include "global/fonts/TrueTypeFont.h"
#include "ui/media/Bilddatei.h"

namespace Tervan::UI::Media {

using Global::Fonts::ColorBitmapFont;
using Global::Fonts::ColorFont;
using Global::Fonts::ColorFontV1;
using Global::Fonts::ColorV1Fill;
using Global::Fonts::ColorV1FillKind;

// Brushes -----------------------------------------------------------------------------------

namespace {

/// A colour, or a stop of a gradient, as fonts give them: each part from 0 to 1.
template <typename T>
Color Farbe(const T& f) {
    auto byte = [](double anteil) { return Ganz<uint8_t>(RundeGerade(anteil * 255)); };
    return {byte(f.A), byte(f.R), byte(f.G), byte(f.B)};
}

// Never returns an empty list, which Pinsel relies on when it takes the middle stop.
std::vector<GradientStop> Stufen(const ColorV1Fill& fuellung) {
    std::vector<GradientStop> stufen;
    for (auto& stop : fuellung.Stops)
        stufen.push_back({stop.Offset, Farbe(stop)});
    if (stufen.empty())
        stufen.push_back({0, Farbe(fuellung)});
    return stufen;
}

/// The colours run across the line from the first point to the third.
Ref<Brush> Linear(const ColorV1Fill& f) {
    Point p0{f.X0, f.Y0}, ende{f.X1, f.Y1};
    // This is the vector from the first point to the third, turned by 90 degrees; the second point
    // is projected onto it. With (0,0), (10,0) and (10,10) it is (-10,10), t is -100 / 200 = -0.5
    // and the end is (5,-5). If the first and third coincide, the second stays the end.
    Point quer{f.Y0 - f.Y2, f.X2 - f.X0};
    if (double quadrat = quer.X * quer.X + quer.Y * quer.Y; quadrat > 0) {
        double t = ((f.X1 - f.X0) * quer.X + (f.Y1 - f.Y0) * quer.Y) / quadrat;
        ende = p0 + t * quer;
    }
    return Neu<LinearGradientBrush>(Stufen(f), p0, ende);
}

Ref<Brush> Radial(const ColorV1Fill& f) {
    // The brush gets one centre, that of the second circle, so the inner radius goes into the
    // stops: with R0 = 2 and R1 = 10, a stop at 0.5 moves to (8 * 0.5 + 2) / 10 = 0.6. The lower
    // bound keeps the division defined.
    double aussen = std::max(1e-9, f.R1), innen = std::clamp(f.R0, 0.0, aussen);
    auto stufen = Stufen(f);
    for (auto& stufe : stufen)
        stufe.Offset = ((aussen - innen) * stufe.Offset + innen) / aussen;
    return Neu<RadialGradientBrush>(std::move(stufen), Point{f.X1, f.Y1}, aussen, aussen);
}

Ref<Brush> Pinsel(const ColorV1Fill& fuellung) {
    switch (fuellung.Kind) {
    case ColorV1FillKind::LinearGradient:
        return Linear(fuellung);
    case ColorV1FillKind::RadialGradient:
        return Radial(fuellung);
    case ColorV1FillKind::SweepGradient: {
        // A sweep is drawn in a single colour, that of its middle stop: of three stops the second,
        // of four the third.
        auto stufen = Stufen(fuellung);
        return Neu<SolidColorBrush>(stufen[stufen.size() / 2].Color);
    }
    default:
        return Neu<SolidColorBrush>(Farbe(fuellung));
    }
}

} // namespace

// The font ------------------------------------------------------------------------------------

std::unique_ptr<Schriftfarben> Schriftfarben::Lies(const Global::Fonts::TrueTypeFont& font,
                                                   Umrissquelle umrisse) {
    if (!ColorFont::IsColor(font) && !ColorFontV1::IsColorV1(font) && !ColorBitmapFont::IsColorBitmap(font))
        return nullptr;
    return std::unique_ptr<Schriftfarben>(new Schriftfarben(font, std::move(umrisse)));
}

Schriftfarben::Schriftfarben(const Global::Fonts::TrueTypeFont& font, Umrissquelle umrisse)
    : font_(font), umrisse_(std::move(umrisse)), malgraph_(ColorFontV1::IsColorV1(font)),
      ebenen_(font.GlyphCount()) {
    // Version 1 data takes precedence: rohe_ and palette_ then stay empty. Of several palettes,
    // the first is used.
    if (!malgraph_ && ColorFont::IsColor(font)) {
        rohe_ = ColorFont::RawLayers(font);
        if (auto paletten = ColorFont::Palettes(font); !paletten.empty())
            palette_ = std::move(paletten[0]);
    }
    for (int ppem : ColorBitmapFont::StrikePpems(font))
        if (ppem > 0)
            bilder_.try_emplace(ppem, font.GlyphCount());
}

bool Schriftfarben::Zeichnet(int glyphe) const {
    return Ebenen(glyphe) ||
           (!bilder_.empty() && ColorBitmapFont::TryGetGlyphBitmap(font_, glyphe, bilder_.begin()->first));
}

// Pictures ----------------------------------------------------------------------------------------

const Farbbild* Schriftfarben::Bild(int glyphe, double ppem) const {
    if (bilder_.empty())
        return nullptr;
    // Takes the smallest size not below ppem, or else the largest: with sizes 20, 40 and 109, 32.5
    // is rounded up to 33 and finds 40, while 200 finds 109.
    auto groesse = bilder_.lower_bound(GanzInt(std::ceil(ppem)));
    if (groesse == bilder_.end())
        --groesse;
    auto& bild = groesse->second.Hole(glyphe, [&] { return BaueBild(glyphe, groesse->first); });
    return bild.Bild ? &bild : nullptr;
}

/// Whether a glyph's picture is of a size that text has use for. Few bytes can hold a picture of any size.
static bool HatMass(std::span<const uint8_t> png) {
    constexpr uint32_t hoechstens = 1024;
    constexpr size_t breite = 16, hoehe = 20;
    // A PNG holds its width at byte 16 and its height at byte 20, four bytes each, so more than 24
    // bytes must be there before they are read.
    return png.size() > hoehe + 4 && png[0] == 0x89 && BigEndian::U32(png, breite) <= hoechstens &&
           BigEndian::U32(png, hoehe) <= hoechstens;
}

Farbbild Schriftfarben::BaueBild(int glyphe, int ppem) const {
    auto fund = ColorBitmapFont::TryGetGlyphBitmap(font_, glyphe, ppem);
    if (!fund || !(fund->Ppem > 0) || !HatMass(fund->Png))
        return {};
    try {
        auto bild = Bilddatei::Dekodiere(fund->Png);
        // Font units per picture pixel: 2048 units at 128 ppem make 16, so a width of 136 pixels
        // becomes 2176. Where the font gives no size, that of the decoded picture counts.
        double einheit = font_.UnitsPerEm() / fund->Ppem;
        double breite = fund->Width > 0 ? fund->Width : bild->PixelWidth();
        double hoehe = fund->Height > 0 ? fund->Height : bild->PixelHeight();
        return {std::move(bild),
                {fund->OffsetX * einheit, fund->OffsetY * einheit, breite * einheit, hoehe * einheit}};
    } catch (const Ausnahme&) {
        return {}; // damaged: like a glyph without a picture
    }
}

// Layers ------------------------------------------------------------------------------------------

const std::vector<Farbebene>* Schriftfarben::Ebenen(int glyphe) const {
    // Without version 1 data, rohe_ knows which glyphs have layers; BaueEbenen can then call at()
    // without it throwing.
    if (!malgraph_ && !rohe_.contains(glyphe))
        return nullptr;
    auto& ebenen =
        ebenen_.Hole(glyphe, [&] { return malgraph_ ? BaueMalebenen(glyphe) : BaueEbenen(glyphe); });
    return ebenen.empty() ? nullptr : &ebenen;
}

/// Each is drawn whenever the glyph is. Emoji have some dozens.
constexpr size_t HoechstensEbenen = 2000;

std::vector<Farbebene> Schriftfarben::BaueEbenen(int glyphe) const {
    std::vector<Farbebene> ebenen;
    for (auto& rohe : rohe_.at(glyphe))
        if (ebenen.size() == HoechstensEbenen)
            break;
        else if (auto umriss = umrisse_(rohe.GlyphId)) {
            // An index beyond the palette leaves the brush null, so the layer has no colour of its
            // own. OpenType's 0xFFFF, which stands for the text colour, is such an index.
            bool inPalette = rohe.PaletteIndex < int(palette_.size());
            Ref<Brush> pinsel =
                inPalette ? Neu<SolidColorBrush>(Farbe(palette_[size_t(rohe.PaletteIndex)])) : nullptr;
            ebenen.push_back({std::move(umriss), std::move(pinsel)});
        }
    return ebenen;
}

std::vector<Farbebene> Schriftfarben::BaueMalebenen(int glyphe) const {
    std::vector<Farbebene> ebenen;
    for (auto& ebene : ColorFontV1::Layers(font_, glyphe, 0))
        if (ebenen.size() == HoechstensEbenen)
            break;
        else if (auto umriss = umrisse_(ebene.GlyphId)) {
            auto& t = ebene.Transform;
            ebenen.push_back({std::move(umriss), Pinsel(ebene.Fill), {t.XX, t.YX, t.XY, t.YY, t.Dx, t.Dy}});
        }
    return ebenen;
}

} // namespace Tervan::UI::Media
