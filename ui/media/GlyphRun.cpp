/*
 * Holds glyphs with their places and finds, when first asked, the rectangle that their outlines
 * cover. The filling constructor and the refill share one path that checks, copies and drops the
 * bounds found before. Long runs join their bounds from those of ranges of 256 glyphs, which also
 * serve the search for visible glyphs.
 */
#include "ui/media/GlyphRun.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Grossseiten.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Media {

namespace {

class LeeresSchriftbild final : public IGlyphTypeface {
    TERVAN_KLASSE(LeeresSchriftbild, IGlyphTypeface, u"Tervan.UI.Media")

    const PathGeometry* TryGetGlyphOutline(int32_t) override { return nullptr; }
};

// Asks for at least twice the old capacity, so that a run that grows bit by bit seldom allocates:
// with room for 100, filling in 101 values asks for 200.
template <typename T>
void Fuelle(std::vector<T>& feld, std::span<const T> werte) {
    if (feld.capacity() < werte.size())
        ReserviereGross(feld, std::max(werte.size(), 2 * feld.capacity()));
    feld.assign(werte.begin(), werte.end());
}

} // namespace

const Ref<IGlyphTypeface>& GlyphRun::OhneUmrisse() {
    static const Ref<IGlyphTypeface> schrift = Neu<LeeresSchriftbild>();
    return schrift;
}

GlyphRun::GlyphRun(Ref<IGlyphTypeface> typeface, double emSize, Point origin,
                   std::span<const int32_t> glyphIds, std::span<const Point> positions, Wortlaut wortlaut)
    : wortlaut_(std::move(wortlaut)) {
    Uebernimm(std::move(typeface), emSize, origin, glyphIds, positions);
}

// The face must not be null even while there are no glyphs, because BerechneGrenzen asks it for
// its units before it looks at the first glyph.
GlyphRun::GlyphRun(size_t kapazitaet) : typeface_(OhneUmrisse()), wiederverwendbar_(true) {
    glyphen_.reserve(kapazitaet);
    positionen_.reserve(kapazitaet);
}

void GlyphRun::Setze(Ref<IGlyphTypeface> typeface, double emSize, Point origin,
                     std::span<const int32_t> glyphIds, std::span<const Point> positions) {
    if (!wiederverwendbar_)
        throw InvalidOperationException(u"Ein öffentlich erzeugter GlyphRun ist unveränderlich.");
    Uebernimm(std::move(typeface), emSize, origin, glyphIds, positions);
}

void GlyphRun::Uebernimm(Ref<IGlyphTypeface> typeface, double emSize, Point origin,
                         std::span<const int32_t> glyphIds, std::span<const Point> positions) {
    // All checks stand before the first assignment, so refused arguments leave the run as it was.
    if (!typeface)
        throw ArgumentNullException(u"typeface");
    // Written as a negation so that NaN is refused too.
    if (!(emSize > 0 && std::isfinite(emSize)))
        throw ArgumentOutOfRangeException(u"emSize", u"Die Em-Grösse muss endlich und grösser als 0 sein.",
                                          WertText(emSize));
    if (glyphIds.size() != positions.size())
        throw ArgumentException(u"Je Glyphe ist genau eine Position nötig.", u"positions");
    typeface_ = std::move(typeface);
    emSize_ = emSize;
    origin_ = origin;
    Fuelle(glyphen_, glyphIds);
    Fuelle(positionen_, positions);
    // Both kept results depend on face, size, origin and glyphs; without this a refilled run would
    // answer with the bounds of its last content.
    grenzen_.Vergiss();
    abschnitte_.Vergiss();
}

std::optional<Rect> GlyphRun::Grenzen() const {
    return grenzen_.Hole([this]() -> std::optional<Rect> {
        if (Count() <= Abschnitt)
            return BerechneGrenzen(0, Count());
        Rect grenzen;
        const auto abschnitte = Abschnitte();
        // One range with a coloured glyph is enough to leave the bounds of the whole run unknown.
        for (const auto& teil : *abschnitte)
            if (!teil)
                return {};
            else
                grenzen = grenzen.Union(*teil);
        return grenzen;
    });
}

std::shared_ptr<const GlyphRun::Teilgrenzen> GlyphRun::Abschnitte() const {
    return abschnitte_.Hole([this] {
        auto teile = std::make_shared<Teilgrenzen>();
        // 600 glyphs give the ranges 0 to 256, 256 to 512 and 512 to 600. FuerSichtbare works out
        // the same limits from the index, so both must use the same step.
        for (size_t i = 0; i < Count(); i += Abschnitt)
            teile->push_back(BerechneGrenzen(i, std::min(i + Abschnitt, Count())));
        return std::shared_ptr<const Teilgrenzen>(std::move(teile));
    });
}

// Scales font units to the size and turns y over, so that the outline's greatest y becomes the top
// edge. With 1000 units, size 10 and the place (5, 20), an outline {100, 0, 500, 800} gives {6,
// 12, 5, 8}: 5 + 100 × 0.01 and 20 - 800 × 0.01.
std::optional<Rect> GlyphRun::BerechneGrenzen(size_t von, size_t bis) const {
    Rect grenzen;
    double einheit = emSize_ / typeface_->UnitsPerEm();
    for (size_t i = von; i < bis; i++) {
        if (typeface_->TryGetFarbebenen(glyphen_[i]) || typeface_->TryGetFarbbild(glyphen_[i], emSize_))
            return {};
        const PathGeometry* umriss = typeface_->TryGetGlyphOutline(glyphen_[i]);
        // A glyph without an outline, such as a space, adds nothing, but does not make the bounds
        // unknown.
        if (!umriss)
            continue;
        Rect r = umriss->Grenzen();
        Point ort = origin_ + positionen_[i];
        grenzen = grenzen.Union(
            {ort.X + r.X * einheit, ort.Y - r.Bottom() * einheit, r.Width * einheit, r.Height * einheit});
    }
    return grenzen;
}

} // namespace Tervan::UI::Media
