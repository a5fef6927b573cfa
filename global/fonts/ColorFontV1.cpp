/*
 * Turns the graph of paints of a coloured glyph into a flat list of layers, the lowest first.
 * Layers tests the tables, builds a graph object for that one call and looks up the glyph's root
 * paint. Walk goes down from there with the map and the composite mode gathered so far. At a glyph
 * paint it hands over to TryResolveFill, which begins with a fresh map, so that the fill stays in
 * the space of the outline. Numbers are read through Felder, which adds the changes of the
 * instance in reading order. Limits on depth, visits and steps make loops and wide graphs come to
 * an end.
 */
#include "global/fonts/ColorFontV1.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/ColorFont.h"
#include "global/fonts/Festkomma.h"
#include "global/fonts/ItemVariationStore.h"
#include "global/fonts/TrueTypeFont.h"

#include <cmath>
#include <numbers>

namespace Tervan::Global::Fonts {

using BigEndian::S16;
using BigEndian::U16;
using BigEndian::U24;
using BigEndian::U32;
using BigEndian::U8;

namespace {

// Depth 32 itself is still followed, so a path has at most 33 paints. Walk and TryResolveFill each
// count from zero.
constexpr int HoechsteTiefe = 32;
constexpr int HoechstensBesuche = 200'000;
/// Colour stops and deltas that one glyph may ask for.
constexpr size_t HoechstensSchritte = 1'000'000;
/// Stands for a list that the table does not have.
constexpr size_t Keine = 0;

// Affine maps ---------------------------------------------------------------------------

/// `b` applies first.
ColorV1Affine Compose(const ColorV1Affine& a, const ColorV1Affine& b) {
    // The offset of b goes through the whole of a: if a scales by 2 and shifts by 10, an offset of
    // 3 becomes 2 · 3 + 10 = 16.
    auto [dx, dy] = a.Apply(b.Dx, b.Dy);
    // The values follow the member order XX, YX, XY, YY, so the second one is YX.
    return {a.XX * b.XX + a.XY * b.YX,
            a.YX * b.XX + a.YY * b.YX,
            a.XX * b.XY + a.XY * b.YY,
            a.YX * b.XY + a.YY * b.YY,
            dx,
            dy};
}

// Moves the centre to the origin, applies the map and moves back. Scaling by 2 about (10, 0)
// leaves x = 10 in place and takes x = 12 to 14.
ColorV1Affine AroundCenter(const ColorV1Affine& karte, double x, double y) {
    return Compose(Compose({1, 0, 0, 1, x, y}, karte), {1, 0, 0, 1, -x, -y});
}

/// Angles come in half turns.
ColorV1Affine Rotate(double winkel) {
    // A value of 0.5 is a quarter turn: (1, 0) goes to (0, 1), counter-clockwise with y upwards.
    double c = std::cos(winkel * std::numbers::pi), s = std::sin(winkel * std::numbers::pi);
    return {c, s, -s, c, 0, 0};
}

// Angles are in half turns here too. The x angle leans towards negative x: with 0.25 the point (0,
// 1) goes to (-1, 1).
ColorV1Affine Skew(double x, double y) {
    return {1, std::tan(y * std::numbers::pi), -std::tan(x * std::numbers::pi), 1, 0, 0};
}

// The paint graph --------------------------------------------------------------------------

class Malgraph {
public:
    Malgraph(const TrueTypeFont& font, int palette, std::span<const double> koordinaten)
        : daten_(font.Bytes()), koordinaten_(koordinaten),
          palette_(ColorFont::ReadPalette(daten_, font.TableOffset("CPAL"), palette)) {
        // Not null, because Layers asks IsColorV1 before it builds the graph.
        auto* colr = font.TryGetTable("COLR");
        size_t ort = colr->Offset;
        // Offsets count from the start of the table; 0 means that the list is missing.
        auto liste = [&](size_t feld) {
            return U32(daten_, ort + feld) == 0 ? Keine : ort + U32(daten_, ort + feld);
        };
        glyphen_ = liste(14);
        ebenen_ = liste(18);
        // The fields at 26 and 30 end at byte 34, so a shorter table cannot hold them. Without
        // coordinates no store is set up and all deltas are 0.
        if (colr->Length >= 34 && !koordinaten.empty() && liste(30) != Keine)
            speicher_.emplace(daten_, liste(30), liste(26));
    }

    /// The paint of a coloured glyph, or nothing.
    std::optional<size_t> FindBaseGlyphPaint(int glyphe) const {
        if (glyphen_ == Keine)
            return {};
        // Binary search, which relies on records sorted by glyph. They have 6 bytes each behind a
        // count of 4 bytes, so the middle one of three stands at glyphen_ + 10.
        size_t unten = 0;
        for (size_t oben = U32(daten_, glyphen_); unten < oben;) {
            size_t mitte = (unten + oben) / 2;
            size_t satz = glyphen_ + 4 + 6 * mitte;
            int hier = U16(daten_, satz);
            // The offset in the record counts from the start of the list, not from the record.
            if (hier == glyphe)
                return glyphen_ + U32(daten_, satz + 2);
            hier < glyphe ? unten = mitte + 1 : oben = mitte;
        }
        return {};
    }

    // Appends the layers below one paint in drawing order. `lage` maps the space of this paint to
    // that of the coloured glyph. Where a limit is reached, the branch ends quietly and the layers
    // found so far remain.
    void Walk(size_t ort, const ColorV1Affine& lage, int tiefe, ColorV1CompositeMode modus,
              std::vector<ColorV1Layer>& ziel) {
        // The depth ends loops, but a layer list that names itself twice would still double the
        // calls at each level; the visits, counted over the whole graph, bound that.
        if (tiefe > HoechsteTiefe || besuche_ == 0)
            return;
        besuche_--;
        int format = U8(daten_, ort);
        switch (format) {
        case 1: // layers
            if (ebenen_ == Keine)
                return;
            // Behind the count of 4 bytes stand offsets from the start of the list. With `erste` =
            // 2 and i = 1 the offset is read at ebenen_ + 16.
            for (size_t i = 0, anzahl = U8(daten_, ort + 1), erste = U32(daten_, ort + 2); i < anzahl; i++)
                Walk(ebenen_ + U32(daten_, ebenen_ + 4 + 4 * (erste + i)), lage, tiefe + 1, modus, ziel);
            return;
        case 10: // glyph
            // The fill starts from the identity, since `lage` is kept in the layer and applies to
            // outline and fill together. A child that is no fill gives no layer.
            if (auto fuellung = TryResolveFill(Kind(ort), {}, 0))
                ziel.push_back({U16(daten_, ort + 4), std::move(*fuellung), lage, modus});
            return;
        case 11: // another coloured glyph
            if (auto farbe = FindBaseGlyphPaint(U16(daten_, ort + 1)))
                Walk(*farbe, lage, tiefe + 1, modus, ziel);
            return;
        case 32: // composite
            // The backdrop lies below and so goes first, with the mode handed down. The mode of
            // this paint goes to the layers of the source alone.
            Walk(ort + U24(daten_, ort + 5), lage, tiefe + 1, modus, ziel);
            Walk(Kind(ort), lage, tiefe + 1, static_cast<ColorV1CompositeMode>(U8(daten_, ort + 4)), ziel);
            return;
        }
        // The map of the paint applies before those above it. Formats that are no transform, such
        // as a fill without a glyph, add nothing.
        if (auto karte = TryReadTransform(format, ort))
            Walk(Kind(ort), Compose(lage, *karte), tiefe + 1, modus, ziel);
    }

private:
    /// The numbers of a paint in their order, each changed as the instance has it.
    class Felder {
    public:
        /// `laenge` bytes from `ort` on; behind them, in variable paints, where their changes stand.
        Felder(Malgraph& graph, size_t ort, size_t laenge, bool variabel)
            : graph_(graph), ort_(ort),
              index_(variabel ? U32(graph.daten_, ort + laenge) : ItemVariationStore::NoVariation) {}

        // Each read moves both the position and the number of the delta, so calls must follow the
        // order of the fields. The two operands touch different members, so their order does not
        // matter.
        double Fword() { return S16(graph_.daten_, Weiter(2)) + Delta(); }
        double Ufword() { return U16(graph_.daten_, Weiter(2)) + Delta(); }
        // Deltas are in the raw unit of the field: raw 8192 with a delta of 4096 gives 0.5 + 0.25
        // = 0.75.
        double Bruch() { return F2Dot14(graph_.daten_, Weiter(2)) + Delta() / 16384; }
        // Leaves the number of the delta alone, for fields that cannot vary.
        void Ueberspringe(size_t breite) { ort_ += breite; }
        double Fest() { return Fixed(graph_.daten_, Weiter(4)) + Delta() / 65536; }

    private:
        size_t Weiter(size_t breite) { return std::exchange(ort_, ort_ + breite); }
        double Delta() {
            if (index_ == ItemVariationStore::NoVariation || !graph_.speicher_)
                return 0;
            // The deltas of a paint stand in a row: with a base index of 40 the second number
            // takes 41.
            return graph_.speicher_->Delta(index_ + nummer_++, graph_.koordinaten_, graph_.vorrat_);
        }

        Malgraph& graph_;
        size_t ort_;
        uint32_t index_;
        uint32_t nummer_ = 0;
    };

    /// The paint below this one.
    size_t Kind(size_t ort) const { return ort + U24(daten_, ort + 1); }

    // An index beyond the palette, such as 0xFFFF, gives opaque black. The alpha of the palette
    // and that of the paint multiply.
    PaletteColor Farbe(size_t index, double deckung) const {
        PaletteColor farbe = index < palette_.size() ? palette_[index] : PaletteColor{0, 0, 0, 1};
        farbe.A *= deckung;
        return farbe;
    }

    /// The map of a transform paint. Odd formats are the variable forms of the even ones before them.
    std::optional<ColorV1Affine> TryReadTransform(int format, size_t ort) {
        bool variabel = format & 1;
        if (format < 12 || format > 31)
            return {};
        if (format <= 13) {
            // The matrix stands apart from the paint. Its six numbers come in the member order of
            // the affine map, and braces guarantee reading from left to right.
            Felder f(*this, ort + U24(daten_, ort + 4), 24, variabel);
            return ColorV1Affine{f.Fest(), f.Fest(), f.Fest(), f.Fest(), f.Fest(), f.Fest()};
        }
        if (format <= 15) {
            Felder f(*this, ort + 4, 4, variabel);
            return ColorV1Affine{1, 0, 0, 1, f.Fword(), f.Fword()};
        }
        // Four kinds of maps, each about the origin and about a centre of its own.
        enum { Skalierung, GleicheSkalierung, Drehung, Scherung } art = decltype(art)((format - 16) / 4);
        // Format 27, for example, has (27 - 16) / 4 = 2, a rotation; bit 2 is set, so it has a
        // centre, and bit 1 makes it variable.
        bool umMitte = format & 2;
        bool zweiZahlen = art == Skalierung || art == Scherung;
        // The length must be exact, because the index of the deltas is read right behind the
        // fields: a rotation about a centre has 2 + 4 bytes.
        Felder f(*this, ort + 4, (zweiZahlen ? 4 : 2) + (umMitte ? 4 : 0), variabel);
        double a = f.Bruch();
        double b = zweiZahlen ? f.Bruch() : a;
        ColorV1Affine karte = art == Drehung    ? Rotate(a)
                              : art == Scherung ? Skew(a, b)
                                                : ColorV1Affine{a, 0, 0, b, 0, 0};
        if (!umMitte)
            return karte;
        // Read in a statement of its own, because the order in which function arguments are
        // evaluated is not fixed and y would otherwise possibly be read first.
        double x = f.Fword();
        return AroundCenter(karte, x, f.Fword());
    }

    /// What the paint fills a glyph with; nothing for paints that are no fill. `karte` maps
    /// the fill's space to that of the glyph.
    std::optional<ColorV1Fill> TryResolveFill(size_t ort, const ColorV1Affine& karte, int tiefe) {
        if (tiefe > HoechsteTiefe)
            return {};
        int format = U8(daten_, ort);
        bool variabel = format & 1;
        switch (format & ~1) {
        case 2: {
            Felder f(*this, ort + 3, 2, variabel);
            auto farbe = Farbe(U16(daten_, ort + 1), f.Bruch());
            return ColorV1Fill{.R = farbe.R, .G = farbe.G, .B = farbe.B, .A = farbe.A};
        }
        case 4: {
            Felder f(*this, ort + 4, 12, variabel);
            auto fuellung = Verlauf(ColorV1FillKind::LinearGradient, ort);
            LiesPunkt(f, karte, fuellung.X0, fuellung.Y0);
            LiesPunkt(f, karte, fuellung.X1, fuellung.Y1);
            LiesPunkt(f, karte, fuellung.X2, fuellung.Y2);
            return fuellung;
        }
        case 6: {
            Felder f(*this, ort + 4, 12, variabel);
            auto fuellung = Verlauf(ColorV1FillKind::RadialGradient, ort);
            LiesPunkt(f, karte, fuellung.X0, fuellung.Y0);
            // A radius has no direction to map, so it grows by the mean scale. The radius stands
            // between the two centres and must be read there.
            fuellung.R0 = f.Ufword() * karte.MeanScale();
            LiesPunkt(f, karte, fuellung.X1, fuellung.Y1);
            fuellung.R1 = f.Ufword() * karte.MeanScale();
            return fuellung;
        }
        case 8: {
            Felder f(*this, ort + 4, 8, variabel);
            auto fuellung = Verlauf(ColorV1FillKind::SweepGradient, ort);
            LiesPunkt(f, karte, fuellung.X0, fuellung.Y0);
            // Angles are stored in half turns less one: -1 gives 0 degrees, 0 gives 180 and 0.5
            // gives 270.
            fuellung.X1 = (f.Bruch() + 1) * 180;
            fuellung.Y1 = (f.Bruch() + 1) * 180;
            return fuellung;
        }
        }
        // Transforms below the glyph are gathered into `karte` until a fill is reached; the deeper
        // one applies first.
        auto weitere = TryReadTransform(format, ort);
        return weitere ? TryResolveFill(Kind(ort), Compose(karte, *weitere), tiefe + 1) : std::nullopt;
    }

    static void LiesPunkt(Felder& felder, const ColorV1Affine& karte, double& x, double& y) {
        double u = felder.Fword();
        auto punkt = karte.Apply(u, felder.Fword());
        x = punkt.X;
        y = punkt.Y;
    }

    /// A fill with the colour line of the paint.
    ColorV1Fill Verlauf(ColorV1FillKind art, size_t farbe) {
        ColorV1Fill fuellung{.Kind = art};
        bool variabel = U8(daten_, farbe) & 1;
        // `farbe` is the position of the paint, from which the offset of its colour line counts.
        size_t ort = farbe + U24(daten_, farbe + 1);
        int extend = U8(daten_, ort);
        if (extend == 1 || extend == 2)
            fuellung.Extend = static_cast<ColorV1Extend>(extend);
        int anzahl = U16(daten_, ort + 1);
        // A stop has offset, palette index and alpha of 2 bytes each, and 4 more for the index of
        // its deltas in variable paints.
        for (ort += 3; anzahl > 0; anzahl--, ort += variabel ? 10 : 6) {
            vorrat_.Nimm();
            // The colour stands between the two numbers that can vary.
            Felder stelle(*this, ort, 6, variabel);
            double offset = stelle.Bruch();
            stelle.Ueberspringe(2);
            auto [r, g, b, a] = Farbe(U16(daten_, ort + 2), stelle.Bruch());
            fuellung.Stops.push_back({offset, r, g, b, a});
        }
        return fuellung;
    }

    // Must stand before palette_, whose initialiser reads it. It is a view, so the font has to
    // outlive the graph.
    std::span<const uint8_t> daten_;
    std::span<const double> koordinaten_;
    std::vector<PaletteColor> palette_;
    /// Where the paints of the coloured glyphs and the shared layers are listed.
    size_t glyphen_ = Keine;
    size_t ebenen_ = Keine;
    std::optional<ItemVariationStore> speicher_;
    int besuche_ = HoechstensBesuche;
    Arbeitsvorrat vorrat_{HoechstensSchritte};
};

} // namespace

// The root of the area's growth: scales of 2 and 8 give 4. Mirroring does not count, and a
// flattened map gives 0.
double ColorV1Affine::MeanScale() const { return std::sqrt(std::abs(XX * YY - XY * YX)); }

bool ColorFontV1::IsColorV1(const TrueTypeFont& font) {
    auto* colr = font.TryGetTable("COLR");
    // Length and position are tested first, because this read is not covered by the fault handling
    // in Layers.
    return colr && colr->Length >= 2 && colr->Offset + 2 <= font.Bytes().size() &&
           U16(font.Bytes(), colr->Offset) != 0;
}

std::vector<ColorV1Layer> ColorFontV1::Layers(const TrueTypeFont& font, int glyphe, int palette,
                                              std::span<const double> koordinaten) {
    std::vector<ColorV1Layer> ebenen;
    if (!IsColorV1(font) || !font.TryGetTable("CPAL"))
        return ebenen;
    // What was gathered before a fault stays.
    Sammler().Versuche([&] {
        // Built inside the guarded call, as the constructor already reads from the tables. A new
        // graph for each call also renews the limits.
        Malgraph graph(font, palette, koordinaten);
        if (auto farbe = graph.FindBaseGlyphPaint(glyphe))
            graph.Walk(*farbe, {}, 0, ColorV1CompositeMode::SrcOver, ebenen);
    });
    return ebenen;
}

} // namespace Tervan::Global::Fonts
