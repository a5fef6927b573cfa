/*
 * Paints the elements of a display list into a drawing list. Each kind of content goes to its own
 * `Male`, and painting happens within MitStil, which pushes mask, matrix, blend mode and opacity
 * and pops them again. Clips differ: they stay open across elements until a group end or
 * Schliesse. The page counts y from below and the recording from above, so coordinates are turned
 * over on their way in. Patterns, masks and SVGs are recorded by runs of their own that add to the
 * same findings, while brushes, recordings and decoded pictures are kept for reuse.
 */
#include "ui/media/seiten/Seitenlauf.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "global/svg/SvgZeichnung.h"
#include "ui/media/Bilddatei.h"

namespace Tervan::UI::Media {

using namespace Global::Szenen;

void Seitenlauf::Zeichne(std::span<const Element> elemente) {
    for (const Element& element : elemente)
        std::visit([&](const auto& inhalt) { Male(element.Stil, inhalt); }, element.Inhalt);
}

Ref<DrawingList> Seitenlauf::Schliesse() {
    // Elements may leave clips open at their end, and the pushes of a recording have to be
    // balanced before it is closed.
    for (; offeneSchnitte_ > 0; offeneSchnitte_--)
        dc_.Pop();
    return dc_.Close();
}

// Style ---------------------------------------------------------------------------

/// Turned over, moved as on the page, and turned back: shapes are drawn with the y axis pointing down
/// already.
Matrix Seitenlauf::Abbildung(const Stil& stil) const {
    if (stil.Matrix.IsIdentity())
        return {};
    // `wende` maps y to Height - y and undoes itself. With height 100, moving up by 10 takes y 90
    // on the screen to 10 on the page, then to 20, and back to 80.
    const Matrix wende{1, 0, 0, -1, 0, seite_.Height};
    return wende * stil.Matrix * wende;
}

void Seitenlauf::MitStil(const Stil& stil, const std::function<void()>& zeichne) {
    if (stil.Maske) {
        Stil ohneMaske = stil;
        ohneMaske.Maske = nullptr;
        // The mask goes outermost, in page coordinates, so the matrix of the style does not move
        // it. Its elements bring their own.
        dc_.PushOpacityMask({Unterliste(stil.Maske.get(), stil.Maske->Elemente),
                             stil.Maske->Helligkeit ? OpacityMaskKind::Luminosity : OpacityMaskKind::Alpha});
        MitStil(ohneMaske, zeichne);
        dc_.Pop();
        return;
    }
    int offen = 0;
    if (const Matrix m = Abbildung(stil); !m.IsIdentity()) {
        dc_.PushTransform(m);
        offen++;
    }
    if (!stil.Mischmodus.empty()) {
        // A name that BlendMode lacks falls back to value 0.
        const auto modus = BeschreibeAufzaehlung(BlendMode()).Lies(stil.Mischmodus);
        dc_.PushBlendMode(static_cast<BlendMode>(modus.value_or(0)));
        offen++;
    }
    if (stil.Deckkraft < 1) {
        dc_.PushOpacity(stil.Deckkraft);
        offen++;
    }
    zeichne();
    while (offen-- > 0)
        dc_.Pop();
}

Ref<Brush> Seitenlauf::Pinsel(AnzeigeFarbe f) {
    // One brush per colour: red 255, green 128, blue 0 has the key 0xFF8000.
    Ref<Brush>& pinsel = pinsel_[uint32_t{f.R} << 16 | uint32_t{f.G} << 8 | f.B];
    if (!pinsel)
        pinsel = Neu<SolidColorBrush>(Color{255, f.R, f.G, f.B});
    return pinsel;
}

/// Null where the line has no width that one can draw.
Ref<Pen> Seitenlauf::Stift(const Stil& stil) {
    const double breite = stil.Linienbreite;
    if (!IstLaenge(breite) || breite == 0)
        return nullptr;
    // Pens count their dashes in line widths.
    std::vector<double> striche;
    // A width of zero is ruled out above, so it can be divided by. Dashes of 6 and 3 at width 2
    // become 3 and 1.5.
    if (stil.Strichelung)
        for (double strich : *stil.Strichelung)
            striche.push_back(AlsLaenge(strich) / breite);
    const PenLineJoin stoss = stil.Linienstoss == LineJoin::Round   ? PenLineJoin::Round
                              : stil.Linienstoss == LineJoin::Bevel ? PenLineJoin::Bevel
                                                                    : PenLineJoin::Miter;
    const PenLineCap ende = stil.Linienende == LineCap::Round    ? PenLineCap::Round
                            : stil.Linienende == LineCap::Square ? PenLineCap::Square
                                                                 : PenLineCap::Flat;
    return Neu<Pen>(Pinsel(stil.Kontur), breite, stoss, ende, 10, std::move(striche),
                    EndlichOder0(stil.StrichPhase) / breite);
}

// Shapes ----------------------------------------------------------------------------

void Seitenlauf::Male(const Stil& stil, const AnzeigeForm& form) {
    bool fuellen = form.Fuellen;
    if (fuellen && (stil.FuellVerlauf || stil.FuellMuster)) {
        // Both lie on the page, wherever the shape does.
        const auto pinsel = stil.FuellVerlauf ? Verlaufspinsel(*stil.FuellVerlauf) : nullptr;
        // The shape is moved here, since a matrix pushed later would move gradient or pattern with
        // it. A line encloses nothing to fill.
        const auto umriss =
            form.Umriss.Art == AnzeigeFormArt::Linie ? nullptr : Geometrie(form.Umriss, Abbildung(stil));
        Stil aufDerSeite = stil;
        // The shape is moved already; leaving the matrix in would move it twice.
        aufDerSeite.Matrix = {};
        // A gradient without extent fills nothing, and doesn't give way to a pattern.
        if (umriss && (pinsel || !stil.FuellVerlauf))
            MitStil(aufDerSeite, [&] {
                if (pinsel)
                    dc_.DrawGeometry(pinsel, nullptr, umriss);
                else
                    Kachle(*stil.FuellMuster, umriss);
            });
        fuellen = false;
    }
    const auto pinsel = fuellen ? Pinsel(stil.Fuellung) : nullptr;
    const auto stift = form.Konturieren ? Stift(stil) : nullptr;
    // Here the matrix is pushed instead, so that it stretches the pen too.
    if (pinsel || stift)
        MitStil(stil, [&] { dc_.DrawGeometry(pinsel, stift, Geometrie(form.Umriss, {})); });
}

void Seitenlauf::Male(const Stil& stil, const AnzeigeBeschneidung& beschneidung) {
    // The matrix goes into the outline, so a clip is a single push and one Pop ends it.
    dc_.PushClip(Geometrie(beschneidung.Umriss, Abbildung(stil)));
    offeneSchnitte_++;
}

void Seitenlauf::Male(const Stil&, const AnzeigeGruppenEnde&) {
    // Without an open clip of this run, there is no push that the Pop could match.
    if (offeneSchnitte_ == 0)
        return;
    dc_.Pop();
    offeneSchnitte_--;
}

/// On the screen. A negative width or height leads back.
Rect Seitenlauf::Rechteck(double x, double y, double w, double h) const {
    // The upper edge is the higher y, turned over. On a page 4 high, x 2, y 4, width -1, height -2
    // gives x 1, y 0, width 1, height 2.
    return {w < 0 ? x + w : x, seite_.Height - (h < 0 ? y : y + h), std::abs(w), std::abs(h)};
}

Ref<PathGeometry> Seitenlauf::Geometrie(const Umriss& umriss, const Matrix& m) const {
    // Position and extent for rectangles and ellipses, the two ends for lines.
    const auto [a, b, c, d] = umriss.Werte;
    switch (umriss.Art) {
    case AnzeigeFormArt::Rechteck:
        return PathGeometry::Rectangle(Rechteck(a, b, c, d))->Transformiert(m);
    case AnzeigeFormArt::Ellipse: {
        const Rect r = Rechteck(a, b, c, d);
        const Point mitte{r.X + r.Width / 2, r.Y + r.Height / 2};
        return PathGeometry::Ellipse(mitte, r.Width / 2, r.Height / 2)->Transformiert(m);
    }
    case AnzeigeFormArt::Linie:
        return PathGeometry::Linie({a, seite_.Height - b}, {c, seite_.Height - d})->Transformiert(m);
    default:
        return Pfad(umriss, m);
    }
}

Ref<PathGeometry> Seitenlauf::Pfad(const Umriss& umriss, const Matrix& m) const {
    std::vector<PathVerb> verben;
    std::vector<Point> punkte;
    verben.reserve(umriss.Pfad.size());
    punkte.reserve(3 * umriss.Pfad.size());
    Point start;
    bool offen = false;
    for (const PfadSchritt& s : umriss.Pfad) {
        auto ort = [&](double x, double y) { return m.Transform({x, seite_.Height - y}); };
        // Transformed at once, so `start` can be put in again later as it is.
        const Point ziel = ort(s.X3, s.Y3);
        if (s.Art == PfadSchrittArt::MoveTo)
            start = ziel;
        else if (!offen) { // goes on where the last figure began
            // A path that begins without MoveTo starts at the target of its first step.
            if (verben.empty())
                start = ziel;
            verben.push_back(PathVerb::MoveTo);
            punkte.push_back(start);
        }
        // MoveTo, ClosePath, LineTo becomes MoveTo, Close, MoveTo, LineTo, with the same start
        // twice.
        offen = s.Art != PfadSchrittArt::ClosePath;
        switch (s.Art) {
        case PfadSchrittArt::MoveTo:
            verben.push_back(PathVerb::MoveTo);
            punkte.push_back(ziel);
            break;
        case PfadSchrittArt::LineTo:
            verben.push_back(PathVerb::LineTo);
            punkte.push_back(ziel);
            break;
        case PfadSchrittArt::CurveTo:
            verben.push_back(PathVerb::CubicTo);
            punkte.insert(punkte.end(), {ort(s.X1, s.Y1), ort(s.X2, s.Y2), ziel});
            break;
        case PfadSchrittArt::ClosePath:
            verben.push_back(PathVerb::Close);
            break;
        }
    }
    return Neu<PathGeometry>(std::move(verben), std::move(punkte),
                             umriss.GeradeUngerade ? FillRule::EvenOdd : FillRule::Nonzero);
}

// Gradients and patterns ----------------------------------------------------------------

Ref<Brush> Seitenlauf::Verlaufspinsel(const Verlauf& verlauf) {
    // Kept by address, so the gradient must stay in place while this run lasts. A null result is
    // kept too and not tried again.
    const auto [eintrag, neu] = verlaeufe_.try_emplace(&verlauf);
    if (neu)
        eintrag->second = MacheVerlauf(verlauf);
    return eintrag->second;
}

/// Null for a gradient without any extent.
Ref<Brush> Seitenlauf::MacheVerlauf(const Verlauf& verlauf) const {
    std::vector<GradientStop> stopps;
    for (const AnzeigeHalt& halt : verlauf.Halte)
        stopps.push_back({halt.Position, {255, halt.Farbe.R, halt.Farbe.G, halt.Farbe.B}});
    auto ort = [&](double x, double y) { return Point{x, seite_.Height - y}; };

    if (auto* achse = std::get_if<AnzeigeAchsenVerlauf>(&verlauf.Form))
        return Neu<LinearGradientBrush>(std::move(stopps), ort(achse->X0, achse->Y0),
                                        ort(achse->X1, achse->Y1),
                                        Verlaufsenden{verlauf.ErweiterungAnfang, verlauf.ErweiterungEnde});
    if (auto* gitter = std::get_if<AnzeigeGitterVerlauf>(&verlauf.Form)) {
        std::vector<MeshTriangle> dreiecke;
        auto farbe = [](const Global::Grafik::GitterPunkt& p) { return Color{255, p.R, p.G, p.B}; };
        for (auto& [a, b, c] : gitter->Dreiecke)
            dreiecke.push_back({ort(a.X, a.Y), farbe(a), ort(b.X, b.Y), farbe(b), ort(c.X, c.Y), farbe(c)});
        return Neu<MeshGradientBrush>(std::move(dreiecke));
    }

    // The brush is built around the outer circle, or around the one that there is.
    const auto& k = std::get<AnzeigeKreisVerlauf>(verlauf.Form);
    // The inner radius counts as a part of the outer one: 2 within 8 gives 0.25.
    if (k.R1 > 0)
        return Neu<RadialGradientBrush>(std::move(stopps), ort(k.X1, k.Y1), k.R1, k.R1, ort(k.X0, k.Y0),
                                        k.R0 / k.R1,
                                        Verlaufsenden{verlauf.ErweiterungAnfang, verlauf.ErweiterungEnde});
    if (!(k.R0 > 0))
        return nullptr;
    // The circles change places, so the gradient runs backwards: a stop at 0.2 moves to 0.8, and
    // the extensions swap as well. Reversing the list keeps rising offsets rising.
    std::ranges::reverse(stopps);
    for (GradientStop& stopp : stopps)
        stopp.Offset = 1 - stopp.Offset;
    return Neu<RadialGradientBrush>(std::move(stopps), ort(k.X0, k.Y0), k.R0, k.R0, ort(k.X1, k.Y1), 0,
                                    Verlaufsenden{verlauf.ErweiterungEnde, verlauf.ErweiterungAnfang});
}

void Seitenlauf::Male(const Stil& stil, const AnzeigeVerlaufsFlaeche& flaeche) {
    const auto pinsel = flaeche.Verlauf ? Verlaufspinsel(*flaeche.Verlauf) : nullptr;
    const auto umkehrung = Abbildung(stil).TryInvert();
    if (!pinsel || !umkehrung)
        return;
    // MitStil moves this rectangle along with the gradient; undoing the matrix beforehand makes it
    // cover the page. Without an inverse, nothing is painted.
    const auto seite =
        PathGeometry::Rectangle({0, 0, seite_.Width, seite_.Height})->Transformiert(*umkehrung);
    MitStil(stil, [&] { dc_.DrawGeometry(pinsel, nullptr, seite); });
}

namespace {

/// Whether the element fills the cell of a pattern, and nothing else, with a colour.
bool IstZellengrund(const AnzeigeElement& element, const AnzeigeMuster& muster) {
    const AnzeigeStil& stil = element.Stil;
    const auto* form = std::get_if<AnzeigeForm>(&element.Inhalt);
    // Compared exactly: a rectangle a little smaller than its cell must show its gaps, and a
    // translucent or blended one could differ if painted in one piece.
    return form && form->Fuellen && !form->Konturieren && form->Umriss.Art == AnzeigeFormArt::Rechteck &&
           form->Umriss.Werte == std::array{muster.X, muster.Y, muster.SchrittX, muster.SchrittY} &&
           stil.Deckkraft == 1 && stil.Mischmodus.empty() && stil.Matrix.IsIdentity() && !stil.FuellVerlauf &&
           !stil.FuellMuster && !stil.Maske;
}

} // namespace

void Seitenlauf::Kachle(const Muster& muster, const Ref<PathGeometry>& umriss) {
    constexpr double Hoechstens = 20'000;
    const Rect r = umriss->EngeGrenzen();
    if (r.IsEmpty() || !(muster.SchrittX > 0 && muster.SchrittY > 0))
        return;
    // Cells are numbered from the pattern's origin, both ends included. With origin 0 and step 2,
    // a shape from 1 to 8 takes cells 0 to 4.
    const double links = std::floor((r.X - muster.X) / muster.SchrittX);
    const double rechts = std::floor((r.Right() - muster.X) / muster.SchrittX);
    const double unten = std::floor((seite_.Height - r.Bottom() - muster.Y) / muster.SchrittY);
    const double oben = std::floor((seite_.Height - r.Y - muster.Y) / muster.SchrittY);
    // Written with a negation so that NaN is refused too. The limit also keeps the differences
    // within int for the loops below.
    if (!((rechts - links + 1) * (oben - unten + 1) <= Hoechstens)) {
        Fund(u"Kachelmuster mit zu vielen Kacheln in der Vorschau nicht gezeigt");
        return;
    }
    std::span elemente = muster.Elemente;
    dc_.PushClip(umriss);
    // In one piece: where cells meet within a pixel, something of what lies below would be seen.
    if (!elemente.empty() && IstZellengrund(elemente[0], muster)) {
        // A little larger than the shape, so that the clip alone forms the edges.
        dc_.DrawRectangle(Pinsel(elemente[0].Stil.Fuellung), nullptr,
                          {r.X - 1, r.Y - 1, r.Width + 2, r.Height + 2});
        elemente = elemente.subspan(1);
    }
    // Whether the first element is left out depends on the pattern alone, so the kept recording
    // fits other shapes with the same pattern.
    const Ref<DrawingList> kachel = Unterliste(&muster, elemente);
    // Counted from zero: far out, one more is no other double.
    for (int zeile = 0; zeile <= int(oben - unten); zeile++)
        for (int spalte = 0; spalte <= int(rechts - links); spalte++) {
            // The elements already contain the pattern's origin, so just the steps are added; up
            // on the page is minus here.
            dc_.PushTransform(Matrix::CreateTranslation((links + spalte) * muster.SchrittX,
                                                        -(unten + zeile) * muster.SchrittY));
            dc_.DrawDrawing(*kachel);
            dc_.Pop();
        }
    dc_.Pop();
}

/// What is painted several times is recorded once.
Ref<DrawingList> Seitenlauf::Unterliste(const void* schluessel, std::span<const Element> elemente) {
    const auto [eintrag, neu] = unterlisten_.try_emplace(schluessel);
    if (neu) {
        // Findings are counted while recording, thus once for a tile that is drawn many times.
        Seitenlauf lauf(seite_, funde_, schriften_);
        lauf.Zeichne(elemente);
        eintrag->second = lauf.Schliesse();
    }
    return eintrag->second;
}

// Pictures --------------------------------------------------------------------------------

void Seitenlauf::Male(const Stil& stil, const AnzeigeBild& bild) {
    const Ref<BitmapSource> pixel = Dekodiere(bild.Datei);
    const ImagePlacement& ort = bild.Platzierung;
    if (!pixel || !(ort.FrameWidth > 0 && ort.FrameHeight > 0))
        return;
    const Rect r = ort.Compute(static_cast<double>(pixel->PixelWidth()) / pixel->PixelHeight());
    constexpr double Rest = 0.001;
    // The tolerance spares a clip where the picture exceeds its frame by rounding alone.
    const bool ragtHeraus = r.X < ort.FrameX - Rest || r.Y < ort.FrameY - Rest ||
                            r.Right() > ort.FrameX + ort.FrameWidth + Rest ||
                            r.Bottom() > ort.FrameY + ort.FrameHeight + Rest;
    MitStil(stil, [&] {
        if (ragtHeraus)
            dc_.PushClip(Rechteck(ort.FrameX, ort.FrameY, ort.FrameWidth, ort.FrameHeight));
        // Asked within MitStil, as the style's matrix may be what mirrors. Turning the rows over
        // beforehand cancels the recording's own correction.
        dc_.DrawImage(dc_.IstGespiegelt() ? Gespiegelt(*pixel) : pixel, Rechteck(r.X, r.Y, r.Width, r.Height),
                      BitmapScalingMode::HighQuality);
        if (ragtHeraus)
            dc_.Pop();
    });
}

/// Recordings keep pictures upright where they are mirrored; on a page, they go with the rest.
Ref<BitmapSource> Seitenlauf::Gespiegelt(const BitmapSource& bild) {
    // A copy, since the decoded picture is kept for its other uses. A row 1 2 3 becomes 3 2 1.
    auto pixel = Feld<uint32_t>::Kopie(bild.Pixels());
    const int32_t breite = bild.PixelWidth();
    for (int32_t y = 0; y < bild.PixelHeight(); y++) {
        uint32_t* zeile = pixel.data() + static_cast<ptrdiff_t>(y) * breite;
        std::reverse(zeile, zeile + breite);
    }
    return Neu<BitmapSource>(breite, bild.PixelHeight(), std::move(pixel), bild.DpiX(), bild.DpiY());
}

/// Null for a picture that can't be shown. All of a page together may be as large as one alone.
Ref<BitmapSource> Seitenlauf::Dekodiere(const Bytes& datei) {
    const auto [eintrag, neu] = bilder_.try_emplace(datei.data());
    Gelesenes& bild = eintrag->second;
    // A failed picture is not decoded again, but counted at each use.
    if (!neu && !bild.Fund.empty())
        Fund(bild.Fund);
    if (!neu)
        return bild.Bild;
    try {
        auto gelesenes = Bilddatei::Dekodiere(datei);
        // Added up over the pictures decoded in this run. Too many in sum end in the catch below,
        // like an unreadable file.
        bildpunkte_ += static_cast<int64_t>(gelesenes->Pixels().size());
        if (bildpunkte_ > BitmapSource::HoechstePixelzahl)
            throw NotSupportedException();
        bild.Bild = std::move(gelesenes);
    } catch (const Ausnahme& fehler) {
        bild.Fund = u"Bild nicht lesbar, ausgelassen: " + VonUtf8(fehler.Typname());
        Fund(bild.Fund);
    }
    return bild.Bild;
}

void Seitenlauf::Male(const Stil& stil, const AnzeigeSvg& svg) {
    Ref<DrawingList> zeichnung;
    // The drawing is done before MitStil pushes anything, so a failure in here leaves no push
    // open.
    try {
        const Anzeigeliste inhalt = Global::Svg::SvgAnzeige::Inhalt(svg);
        for (auto& [fund, anzahl] : inhalt.Funde)
            funde_[fund] += anzahl;
        // A run of its own keeps the SVG's clips apart from those of the page.
        Seitenlauf lauf(seite_, funde_, schriften_);
        lauf.Zeichne(inhalt.Elemente);
        zeichnung = lauf.Schliesse();
    } catch (const Ausnahme&) {
        Fund(u"SVG-Grafik nicht lesbar, nur ihr Rahmen gezeigt");
    }
    MitStil(stil, [&] {
        if (zeichnung)
            dc_.DrawDrawing(*zeichnung);
        else
            dc_.DrawRectangle(nullptr, Stift(stil), Rechteck(svg.X, svg.Y, svg.Breite, svg.Hoehe));
    });
}

} // namespace Tervan::UI::Media
