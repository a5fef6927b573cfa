/*
 * Plays a recording of drawing commands into a pixel surface. Zeichne checks its input and hands a
 * starting state to Spiele, which plans the commands once and then replays them strip by strip.
 * Pushes save the state on a stack and change its matrix, limits, mask or target; Pop restores it
 * and, after a group, merges the group's surface into the outer one. Shapes and pictures are
 * flattened into shared contour buffers and end in Fuelle, which produces coverage for a colour or
 * a picture. Because state and buffers are members, the drawing of an opacity mask needs an object
 * of its own.
 */
#include "ui/media/raster/Rasterisierer.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/media/Pen.h"
#include "ui/media/raster/Abflacher.h"

namespace Tervan::UI::Raster {

using Media::DrawingCommandKind;
using Media::Matrix;

namespace {

constexpr int64_t Glyphenbudget = 4 << 20;
constexpr size_t HoechsteMaskenzahl = 8;
constexpr int32_t Streifengroesse = 1 << 21; // pixels that fit into the processor's cache

/// Calls `f` for the parts of `r` around what is covered.
template <typename F>
void FuerUnbedeckte(const PixelRechteck& r, const PixelRechteck& decke, F&& f) {
    const PixelRechteck d = r.Schnitt(decke);
    if (d.IstLeer())
        return f(r);
    // The parts don't overlap, so a translucent colour is laid on just once. For r at 0, 0 with
    // 100 x 50 and a cover at 20, 10 with 30 x 20 they are 100 x 10, 20 x 20, 50 x 20 and 100 x
    // 20. If the cover takes in all of r, f isn't called.
    for (const PixelRechteck& teil :
         {PixelRechteck{r.X, r.Y, r.Breite, d.Y - r.Y}, PixelRechteck{r.X, d.Y, d.X - r.X, d.Hoehe},
          PixelRechteck{d.Rechts(), d.Y, r.Rechts() - d.Rechts(), d.Hoehe},
          PixelRechteck{r.X, d.Unten(), r.Breite, r.Unten() - d.Unten()}})
        if (!teil.IstLeer())
            f(teil);
}

} // namespace

Rasterisierer::Rasterisierer() : Rasterisierer(std::make_shared<Glyphencache>(Glyphenbudget)) {}

void Rasterisierer::Zeichne(const Media::DrawingList& liste, PixelFlaeche& ziel, double skalierung,
                            const PixelRechteck& bereich) {
    // Written as a negation so that NaN is refused too.
    if (!(skalierung > 0 && std::isfinite(skalierung)))
        throw ArgumentOutOfRangeException(
            u"skalierung", u"Die Skalierung muss endlich und grösser als 0 sein.", WertText(skalierung));
    PixelRechteck sichtbar = bereich.Schnitt(ziel.Gesamt());
    // Spiele divides by the width, so an empty area has to end here.
    if (!sichtbar.IstLeer())
        Spiele(liste, {Matrix::CreateScale(skalierung, skalierung), {&ziel}, sichtbar});
}

void Rasterisierer::Spiele(const Media::DrawingList& liste, const Zustand& anfang) {
    const PixelRechteck& bereich = anfang.Grenze;
    ablauf_.Plane(liste.Commands(), anfang.Matrix, bereich);
    // Large frames in strips: what one command has drawn is still at hand for the next.
    int32_t hoehe = std::max(Streifengroesse / bereich.Breite, 1);
    // At a width of 3840 a strip has 546 rows, so 2160 rows take four strips; at 1920 it has 1092,
    // enough for 1080 rows at once. The lower bound of 1 keeps the loop moving when one row alone
    // exceeds Streifengroesse.
    for (int32_t y = bereich.Y; y < bereich.Unten(); y += hoehe) {
        zustand_ = anfang;
        zustand_.Grenze = PixelRechteck{bereich.X, y, bereich.Breite, hoehe}.Schnitt(bereich);
        SpieleStreifen(liste.Commands());
    }
}

void Rasterisierer::SpieleStreifen(std::span<const Befehl> befehle) {
    stapel_.clear();
    for (size_t i = 0; i < befehle.size();) {
        PixelRechteck bereich = ablauf_[i].Bereich.Schnitt(zustand_.Grenze);
        // A Pop runs even when nothing is visible, because it restores the state. For a skipped
        // push Danach has to lie behind the matching Pop, or that Pop would take the entry of
        // another push.
        if (bereich.IstLeer() && befehle[i].Kind != DrawingCommandKind::Pop) {
            i = ablauf_[i].Danach;
            continue;
        }
        decke_ = ablauf_[i].Decke;
        FuehreAus(befehle[i], bereich);
        i++;
    }
}

void Rasterisierer::GibVorraeteFrei() {
    flaechen_.Leere();
    masken_.clear();
    glyphen_->Leere();
}

void Rasterisierer::FuehreAus(const Befehl& befehl, const PixelRechteck& bereich) {
    switch (befehl.Kind) {
    case DrawingCommandKind::DrawGeometry:
        return ZeichneGeometrie(befehl);
    case DrawingCommandKind::DrawGlyphRun:
        return ZeichneGlyphen(*befehl.GlyphRun, befehl.Brush.get());
    case DrawingCommandKind::DrawImage:
        return ZeichneBild(befehl);
    case DrawingCommandKind::Pop:
        return Nimm();
    default:
        return Lege(befehl, bereich);
    }
}

// State ---------------------------------------------------------------------------

void Rasterisierer::Lege(const Befehl& push, const PixelRechteck& bereich) {
    // Saves the state before it changes. The reference holds only until the stack grows again, so
    // nothing called below may push.
    Eintrag& eintrag = stapel_.emplace_back(Eintrag{&push, zustand_});
    if (push.Kind == DrawingCommandKind::PushTransform)
        zustand_.Matrix = push.Transform * zustand_.Matrix;
    else if (push.Kind == DrawingCommandKind::PushClip)
        Beschneide(*push.Geometry, eintrag);
    else
        BeginneGruppe(bereich, eintrag);
}

void Rasterisierer::Nimm() {
    Eintrag eintrag = std::move(stapel_.back());
    stapel_.pop_back();
    // The outer state returns first, because BeendeGruppe draws into its target; bisher keeps what
    // the group used. This also drops the pointer to the clip's mask before that mask is put to
    // rest.
    Zustand bisher = std::exchange(zustand_, eintrag.Davor);
    if (eintrag.EigeneFlaeche) {
        BeendeGruppe(*eintrag.Push, bisher);
        flaechen_.GibFrei(std::move(eintrag.EigeneFlaeche));
    }
    if (eintrag.EigeneMaske && masken_.size() < HoechsteMaskenzahl)
        masken_.push_back(std::move(eintrag.EigeneMaske));
}

void Rasterisierer::Beschneide(const Media::PathGeometry& form, Eintrag& eintrag) {
    if (!Abflacher::Flache(form, zustand_.Matrix, fuellkonturen_)) {
        zustand_.Grenze = {};
        return;
    }
    PixelRechteck grenzen = fuellkonturen_.Grenzen();
    zustand_.Grenze = grenzen.Schnitt(zustand_.Grenze);
    // A rectangle that fills its pixel bounds is fully described by the limits. A mask from an
    // outer clip stays in force.
    if (zustand_.Grenze.IstLeer() || fuellkonturen_.SindRechteck(grenzen))
        return;
    if (masken_.empty())
        masken_.push_back(std::make_unique<Schnittmaske>());
    eintrag.EigeneMaske = std::move(masken_.back());
    masken_.pop_back();
    // The outer mask goes in because the new one replaces it below and has to stand for both
    // clips.
    eintrag.EigeneMaske->Erzeuge(fuellkonturen_, form.FillRule(), zustand_.Grenze, zustand_.Maske,
                                 akkumulator_);
    zustand_.Maske = eintrag.EigeneMaske.get();
}

// Groups --------------------------------------------------------------------------

void Rasterisierer::BeginneGruppe(const PixelRechteck& bereich, Eintrag& eintrag) {
    eintrag.EigeneFlaeche = flaechen_.Hole(bereich.Breite, bereich.Hoehe);
    zustand_.Ziel = {eintrag.EigeneFlaeche.get(), bereich.X, bereich.Y};
    zustand_.Grenze = bereich;
    // A surface from the store may still hold the pixels of an earlier use, so it is made
    // transparent first.
    Pixelreihen::Beste().Fuelle(zustand_.Ziel.Block(bereich), 0);
}

void Rasterisierer::BeendeGruppe(const Befehl& push, const Zustand& gruppe) {
    std::vector<float> anteile;
    if (push.Mask.Drawing)
        anteile = Maskenwerte(push.Mask, gruppe.Grenze);
    // No clip mask is passed: the outer one stayed in the state during the group and has already
    // acted on what was drawn.
    Verschmelze(gruppe.Ziel, zustand_.Ziel, gruppe.Grenze, static_cast<float>(push.Opacity), push.Blend,
                anteile);
}

std::vector<float> Rasterisierer::Maskenwerte(const Media::OpacityMask& maske, const PixelRechteck& r) {
    Ref<PixelFlaeche> flaeche = flaechen_.Hole(r.Breite, r.Hoehe);
    Ebene ebene{flaeche.get(), r.X, r.Y};
    Pixelreihen::Beste().Fuelle(ebene.Block(r), 0);
    // The stack, plan and buffers of this object are in use, so another one draws, sharing the
    // glyph cache. Nimm has already restored the state, so the matrix is the one from before the
    // push.
    Rasterisierer(glyphen_).Spiele(*maske.Drawing, {zustand_.Matrix, ebene, r});

    bool alpha = maske.Kind == Media::OpacityMaskKind::Alpha;
    std::vector<float> werte;
    werte.reserve(r.Flaeche());
    for (int32_t y = r.Y; y < r.Unten(); y++)
        for (uint32_t pixel : std::span(ebene.Ort(r.X, y), r.Breite)) {
            // An opaque green pixel, 0xFF00FF00, gives 1 by alpha and 0.59 by brightness.
            auto kanal = [&](int stelle) { return static_cast<float>(pixel >> stelle & 255); };
            werte.push_back((alpha ? kanal(24) : kanal(16) * 0.3f + kanal(8) * 0.59f + kanal(0) * 0.11f) /
                            255);
        }
    flaechen_.GibFrei(std::move(flaeche));
    return werte;
}

// Shapes ----------------------------------------------------------------------------

void Rasterisierer::ZeichneGeometrie(const Befehl& befehl) {
    const Media::PathGeometry& form = *befehl.Geometry;
    if (!Abflacher::Flache(form, zustand_.Matrix, fuellkonturen_))
        return;
    if (befehl.Brush)
        Fuelle(fuellkonturen_, form.FillRule(), befehl.Brush.get(), zustand_.Matrix);
    if (const Media::Pen* stift = befehl.Pen.get(); stift && stift->Thickness() > 0) {
        Konturiere(*stift);
        // The outline of a stroke can overlap itself, and even-odd would leave holes there.
        Fuelle(strichkonturen_, Media::FillRule::Nonzero, stift->Brush().get(), zustand_.Matrix);
    }
}

/// Makes the outline of a stroke along the contours, which are lost.
void Rasterisierer::Konturiere(const Media::Pen& stift) {
    const Matrix& m = zustand_.Matrix;
    const double massstab = std::sqrt(std::abs(m.Determinant()));
    // Where one direction is stretched more than the other, the stroke is, too: it is drawn without that
    // first.
    const double ungleich = std::abs(m.M11 * m.M21 + m.M12 * m.M22) +
                            std::abs(m.M11 * m.M11 + m.M12 * m.M12 - m.M21 * m.M21 - m.M22 * m.M22);
    // For a scale of 2 across and 8 down massstab is 4, and verzerrung scales by 0.5 and 2. A pen
    // of 3 is drawn 12 wide and then becomes 6 and 24, just as the matrix asks.
    const Matrix verzerrung{m.M11 / massstab, m.M12 / massstab, m.M21 / massstab, m.M22 / massstab, 0, 0};
    // The threshold grows with the square of the scale, so zooming doesn't change the choice.
    // Turning and even scaling leave ungleich at 0 apart from rounding.
    const auto zurueck = ungleich > 1e-6 * massstab * massstab ? verzerrung.TryInvert() : std::nullopt;
    if (zurueck)
        fuellkonturen_.Transformiere(*zurueck);
    strichzieher_.Erzeuge(fuellkonturen_, stift, stift.Thickness() * massstab, strichkonturen_);
    if (zurueck)
        strichkonturen_.Transformiere(verzerrung);
}

void Rasterisierer::ZeichneBild(const Befehl& befehl) {
    auto* bild = Als<Media::BitmapSource>(befehl.Image);
    if (!bild || !Abflacher::Flache(*befehl.Geometry, zustand_.Matrix, fuellkonturen_))
        return;
    // Works from left to right: picture pixels to the unit square, then to the command's place,
    // then to the target. Column 50 of a picture 200 wide becomes 0.25.
    Matrix matrix = Matrix::CreateScale(1.0 / bild->PixelWidth(), 1.0 / bild->PixelHeight()) *
                    befehl.Transform * zustand_.Matrix;
    if (auto auftrag = Bildauftrag::Erzeuge(zustand_.Ziel, *bild, matrix, befehl.Scaling))
        Fuelle(fuellkonturen_, Media::FillRule::Nonzero, *auftrag);
}

void Rasterisierer::Fuelle(const Konturen& konturen, Media::FillRule regel, const Media::Brush* pinsel,
                           const Matrix& matrix) {
    auto abtaster = Abtaster::Erzeuge(pinsel, matrix);
    if (!abtaster)
        return;
    Farbauftrag auftrag(zustand_.Ziel, *abtaster);
    Fuelle(konturen, regel, auftrag);
}

void Rasterisierer::Fuelle(const Konturen& konturen, Media::FillRule regel, Deckungsziel& auftrag) {
    PixelRechteck grenzen = konturen.Grenzen(), r = grenzen.Schnitt(zustand_.Grenze);
    if (r.IstLeer())
        return;
    auto fuelle = [&](Deckungsziel& ziel) {
        // Tests the full bounds and not r, so a rectangle cut by the limits still takes the quick
        // way. Only this way leaves out the covered part.
        if (konturen.SindRechteck(grenzen))
            FuerUnbedeckte(r, decke_, [&](const PixelRechteck& teil) { ziel.Block(teil, 1); });
        else
            akkumulator_.Fuelle(konturen, regel, r, ziel);
    };
    if (!zustand_.Maske)
        return fuelle(auftrag);
    Maskierung maskierung(*zustand_.Maske, auftrag);
    fuelle(maskierung);
}

} // namespace Tervan::UI::Raster
