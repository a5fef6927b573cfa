#include "ui/media/raster/Ablauf.h"

#include "ui/media/GlyphRun.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Raster {

using Media::DrawingCommand;
using Media::DrawingCommandKind;
using Media::Matrix;

namespace {

bool IstPush(DrawingCommandKind art) {
    return art != DrawingCommandKind::DrawGeometry && art != DrawingCommandKind::DrawGlyphRun &&
           art != DrawingCommandKind::DrawImage && art != DrawingCommandKind::Pop;
}

bool IstDeckend(const DrawingCommand& befehl) {
    auto* farbe =
        befehl.Kind == DrawingCommandKind::DrawGeometry ? Als<Media::SolidColorBrush>(befehl.Brush) : nullptr;
    return farbe && farbe->Color().A == 255;
}

PixelRechteck Um(const PixelRechteck& a, const PixelRechteck& b) {
    if (a.IstLeer())
        return b;
    if (b.IstLeer())
        return a;
    return PixelRechteck::AusKanten(std::min(a.X, b.X), std::min(a.Y, b.Y), std::max(a.Rechts(), b.Rechts()),
                                    std::max(a.Unten(), b.Unten()));
}

} // namespace

void Ablauf::Plane(std::span<const DrawingCommand> befehle, const Matrix& matrix,
                   const PixelRechteck& bereich) {
    abschnitte_.resize(befehle.size());
    stapel_.assign(1, {-1, matrix, bereich, {}, bereich});
    decken_.clear();
    kleinste_ = bereich.Flaeche() / 16;
    for (size_t i = 0; i < befehle.size(); i++) {
        int32_t nummer = static_cast<int32_t>(i);
        abschnitte_[i] = {{}, nummer + 1};
        if (befehle[i].Kind == DrawingCommandKind::Pop) {
            Stufe stufe = stapel_.back();
            stapel_.pop_back();
            abschnitte_[size_t(stufe.Push)] = {stufe.Inhalt, nummer + 1};
            stapel_.back().Inhalt = Um(stapel_.back().Inhalt, stufe.Inhalt);
        } else if (IstPush(befehle[i].Kind)) {
            Beginne(befehle[i], nummer);
        } else {
            abschnitte_[i].Bereich = BereichVon(befehle[i]);
            stapel_.back().Inhalt = Um(stapel_.back().Inhalt, abschnitte_[i].Bereich);
            if (stapel_.back().Offen.Flaeche() >= kleinste_ && IstDeckend(befehle[i]))
                MerkeDecke({nummer, GanzePixel(*befehle[i].Geometry)});
        }
    }
    DeckeZu();
}

void Ablauf::Beginne(const DrawingCommand& push, int32_t nummer) {
    Stufe neu = stapel_.back();
    neu.Push = nummer;
    neu.Inhalt = {};
    if (push.Kind == DrawingCommandKind::PushTransform) {
        neu.Matrix = push.Transform * neu.Matrix;
    } else if (push.Kind == DrawingCommandKind::PushClip) {
        neu.Grenze = Sichtbar(push.Geometry->Grenzen(), 0);
        neu.Offen = GanzePixel(*push.Geometry);
    } else {
        neu.Offen = {};
        if (push.Opacity == 0)
            neu.Grenze = {};
    }
    stapel_.push_back(neu);
}

/// Those of the open ones that an upright rectangle covers. Other shapes cover none.
PixelRechteck Ablauf::GanzePixel(const Media::PathGeometry& form) const {
    const Stufe& stufe = stapel_.back();
    const Matrix& m = stufe.Matrix;
    if (!form.IstForm(Media::PathGeometry::Form::Rechteck) || m.M12 != 0 || m.M21 != 0)
        return {};
    const Media::Point a = m.Transform(form.Punkte()[0]), b = m.Transform(form.Punkte()[2]);
    // In floats, as the rectangle will be drawn.
    auto anfang = [](double a, double b) { return GanzInt(std::ceil(float(std::min(a, b)))); };
    auto ende = [](double a, double b) { return GanzInt(std::floor(float(std::max(a, b)))); };
    return PixelRechteck::AusKanten(anfang(a.X, b.X), anfang(a.Y, b.Y), ende(a.X, b.X), ende(a.Y, b.Y))
        .Schnitt(stufe.Offen);
}

void Ablauf::MerkeDecke(const Decke& decke) {
    const int64_t flaeche = decke.Bereich.Flaeche();
    if (flaeche == 0 || flaeche < kleinste_)
        return;
    while (!decken_.empty() && decken_.back().Bereich.Flaeche() <= flaeche)
        decken_.pop_back(); // it covers less, and less lies below it
    decken_.push_back(decke);
}

/// Every command is told of the largest rectangle that comes after it.
void Ablauf::DeckeZu() {
    size_t i = 0;
    for (const Decke& decke : decken_)
        for (; i < size_t(decke.Befehl); i++) {
            Abschnitt& abschnitt = abschnitte_[i];
            abschnitt.Decke = decke.Bereich;
            if (abschnitt.Danach <= decke.Befehl && decke.Bereich.Enthaelt(abschnitt.Bereich))
                abschnitt.Bereich = {};
        }
}

PixelRechteck Ablauf::BereichVon(const DrawingCommand& befehl) const {
    const PixelRechteck& grenze = stapel_.back().Grenze;
    if (grenze.IstLeer())
        return {};
    if (befehl.Kind == DrawingCommandKind::DrawGlyphRun) {
        auto grenzen = befehl.GlyphRun->Grenzen();
        // Masks stand up to half a pixel beside the glyphs.
        return !grenzen ? grenze : grenzen->IsEmpty() ? PixelRechteck() : Sichtbar(*grenzen, 1);
    }
    Media::Rect grenzen = befehl.Geometry->Grenzen();
    if (befehl.Pen) {
        // Joins reach as far as the miter limit allows, caps to the corners of a square. The transform
        // stretches them like the shape.
        const double rand = befehl.Pen->Thickness() / 2 * std::max(befehl.Pen->MiterLimit(), 1.5);
        grenzen = {grenzen.X - rand, grenzen.Y - rand, grenzen.Width + 2 * rand, grenzen.Height + 2 * rand};
    }
    return Sichtbar(grenzen, 0);
}

/// The pixels of a shape that lies within `flaeche` and stands out by so many pixels: never too few.
PixelRechteck Ablauf::Sichtbar(const Media::Rect& flaeche, double rand) const {
    const Matrix& m = stapel_.back().Matrix;
    const PixelRechteck& grenze = stapel_.back().Grenze;
    Media::Point ecke = m.Transform({flaeche.X, flaeche.Y});
    double xx = m.M11 * flaeche.Width, xy = m.M12 * flaeche.Width;
    double yx = m.M21 * flaeche.Height, yy = m.M22 * flaeche.Height;
    double links = ecke.X + std::min(xx, 0.0) + std::min(yx, 0.0) - rand;
    double oben = ecke.Y + std::min(xy, 0.0) + std::min(yy, 0.0) - rand;
    double rechts = ecke.X + std::max(xx, 0.0) + std::max(yx, 0.0) + rand;
    double unten = ecke.Y + std::max(xy, 0.0) + std::max(yy, 0.0) + rand;
    // Far away, widths lose what matters here; and what is no number is no place.
    constexpr double weit = 1e9;
    if (!(links > -weit && oben > -weit && rechts < weit && unten < weit))
        return grenze;
    // Truncation rounds by less than a pixel.
    return PixelRechteck::AusKanten(GanzInt(links - 1), GanzInt(oben - 1), GanzInt(rechts + 1),
                                    GanzInt(unten + 1))
        .Schnitt(grenze);
}

} // namespace Tervan::UI::Raster
